// The solid pieces that horns, crests, wings and the rest are made of.
#pragma once
#include "tools/dragons/dragon.h"

namespace dragons {

constexpr std::array<int, 2> bothSides = {1, -1};

// One piece from `from` by `way`, bent by `bend`. Round and pointed, in the colour of horn.
Sprout Grow(const std::string& bone, Vec3 from, Vec3 way, float width, Vec3 bend = Vec3(0));

// The same piece in another shape and colour. Thickness 0: round.
Sprout Flat(Sprout sprout, float thickness, Outline outline, ColourSlot colour, Vec3 across = {1, 0, 0});

// Five sides and a short point.
Sprout Crystal(const std::string& bone, Vec3 from, Vec3 way, float width);

}  // namespace dragons
