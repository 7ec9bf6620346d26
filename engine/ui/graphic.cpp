/*
 * Gives images their natural size, switches the sweeping light on and off, and measures texts.
 * ShownSize searches for a font size that fits and remembers the last answer.
 */
#include "engine/ui/graphic.h"

#include "engine/scene/camera.h"
#include "engine/scene/material.h"
#include "engine/ui/text_measure.h"

namespace engine {

void Image::SetNativeSize() {
  if (sprite->empty()) return;
  if (const Sprite* picture = Sprites::Find(*sprite)) rect().SetSize(picture->size);
}
void Image::OnLoaded() {
  // Only with both anchors at one place does a zero size mean that none was given; stretched
  // rectangles keep theirs.
  if (rect().SizeDelta() == Vec2(0) && rect().anchorMin == rect().anchorMax) SetNativeSize();
}

void Shine::OnEnabled() {
  if (auto image = object().Find<Image>()) image->shines = true;
}
void Shine::OnDisabled() {
  if (auto image = object().Find<Image>()) image->shines = false;
}

Text::Text() { takesHits = false; }
float Text::PreferredWidth(std::string_view of) const { return TextMeasure::Size(of, size).x; }
float Text::PreferredHeight(std::string_view of) const { return TextMeasure::Size(of, size, WrapWidth()).y; }
float Text::WrapWidth() const { return *flow == Flow::oneLine ? 0 : rect().Width(); }
float Text::ShownSize() const {
  const Vec2 room = rect().Size();
  if (*flow != Flow::shrink || room.x <= 0 || room.y <= 0) return size;
  // The answer depends on text, size and room alone, so it holds until one of them differs.
  if (shrunk_.text == *text && shrunk_.size == *size && shrunk_.room == room) return shrunk_.shown;
  const auto fits = [&](float tried) {
    const Vec2 needed = TextMeasure::Size(*text, tried, room.x);
    return needed.x <= room.x && needed.y <= room.y;
  };
  float low = 1, high = size;
  if (fits(high)) low = high;
  // Halves the range until it is at most 0.5 wide: from 1 to 36 that takes seven tries. The result
  // is the last size that fitted, or 1 if none did.
  while (high - low > 0.5f) {
    const float middle = (low + high) / 2;
    (fits(middle) ? low : high) = middle;
  }
  shrunk_ = {text, size, room, low};
  return low;
}

FIELDS(Graphic, colour, material, takesHits)
FIELDS(Image, sprite, fill, fillFrom, sliced, grey)
FIELDS(Shine)
FIELDS(RawImage, picture, camera, part)
FIELDS(Text, text, size, align, flow, outline, outlineColour, shadow)

}  // namespace engine
