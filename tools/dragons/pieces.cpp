/*
 * Builds single Sprouts: two functions fill a new one, while Flat takes a finished one by value
 * and returns it reshaped, so calls can be nested.
 */
#include "tools/dragons/pieces.h"

namespace dragons {

Sprout Grow(const std::string& bone, Vec3 from, Vec3 way, float width, Vec3 bend) {
  Sprout sprout;
  sprout.bone = bone;
  // The middle point moves against `bend`: a bend of 0.1 upwards puts it 0.1 lower.
  sprout.spine = Curve(from, from + way * 0.5f - bend, from + way, width > 0.15f ? 9 : 5);
  sprout.width = width;
  return sprout;
}

Sprout Flat(Sprout sprout, float thickness, Outline outline, ColourSlot colour, Vec3 across) {
  sprout.thickness = thickness;
  sprout.outline = outline;
  sprout.colour = sprout.tip = colour;
  sprout.across = across;
  return sprout;
}

Sprout Crystal(const std::string& bone, Vec3 from, Vec3 way, float width) {
  Sprout sprout;
  sprout.bone = bone;
  sprout.spine = {from, from + way * 0.66f, from + way * 0.68f, from + way};
  sprout.width = width;
  sprout.outline = Outline::rod;
  sprout.sides = 5;
  return sprout;
}

}  // namespace dragons
