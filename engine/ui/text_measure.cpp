#include "engine/ui/text_measure.h"

#include <sstream>

#include "engine/system/log.h"
#include "engine/system/resources.h"
#include "engine/ui/text_layout.h"

namespace engine {

namespace {

// The advances of the first 65,536 characters; the rest are rare Chinese ones, which are all one wide.
std::vector<float> ReadAdvances() {
  std::vector<float> advances(0x10000, 1);
  const auto text = Resources::Text("advances.txt");
  if (!text) Log::Error("No font figures, so texts are laid out wrongly: build the target 'pictures'.");
  std::istringstream file(text.value_or(""));
  size_t first = 0, count = 0;
  float advance = 0;
  while (file >> first >> count >> advance)
    for (size_t i = first; i < std::min(first + count, advances.size()); i++) advances[i] = advance;
  return advances;
}

}  // namespace

float TextMeasure::Advance(char32_t character) {
  static const std::vector<float> advances = ReadAdvances();
  return character < advances.size() ? advances[character] : 1;
}

Vec2 TextMeasure::Size(std::string_view text, float fontSize, float wrapWidth) {
  static TextLayout layout;  // kept for its memory
  layout.Set(text, fontSize, wrapWidth);
  return layout.Size();
}

}  // namespace engine
