// How wide and high a text is. The font's figures are measured at build time, so that layouts are the same
// with and without a window.
#pragma once
#include <string_view>

#include "engine/objects/types.h"

namespace engine {

class TextMeasure {
 public:
  // The advance of one character at size 1. Bold and plain share the figures.
  static float Advance(char32_t character);
  // Width of the widest line and height of all lines; tags
  // inside the text take no room. wrapWidth 0: never wraps.
  static Vec2 Size(std::string_view text, float fontSize, float wrapWidth = 0);
  static constexpr float lineHeight = 1.2f;
};

}  // namespace engine
