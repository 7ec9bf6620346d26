// Tweens of what the interface shows.
#pragma once
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

namespace engine {

// One name for all kinds. An object fades as a whole, with all that is below it.
Tween Fade(Ref<Graphic> graphic, float alpha, float seconds);
Tween Fade(Ref<CanvasGroup> group, float alpha, float seconds);
Tween Fade(Ref<Object> object, float alpha, float seconds);

Tween ColourTo(Ref<Graphic> graphic, Colour colour, float seconds);
Tween FillTo(Ref<Image> image, float fill, float seconds);
Tween Typewrite(Ref<Text> text, std::string whole, float seconds);  // letter by letter
// A whole number that runs to its new value, written by Format(): "{0:N0}".
Tween RollTo(Ref<Text> text, int64_t from, int64_t to, float seconds, std::string format = "{0}");

}  // namespace engine
