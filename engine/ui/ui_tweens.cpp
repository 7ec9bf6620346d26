/*
 * Builds tweens by handing Change a way to read a value, a way to write it, a target and a time.
 * Fades, colours and fills run on the shown value itself. Typewrite and RollTo run a helper number
 * up from 0 instead, and work out the text from it at each step.
 */
#include "engine/ui/ui_tweens.h"

#include "engine/system/text_format.h"

namespace engine {

Tween Fade(Ref<Graphic> graphic, float alpha, float seconds) {
  return Change<float>(
      graphic, [graphic] { return graphic->Alpha(); }, [graphic](float value) { graphic->SetAlpha(value); },
      alpha, seconds);
}
Tween Fade(Ref<CanvasGroup> group, float alpha, float seconds) {
  return Change<float>(
      group, [group] { return *group->alpha; }, [group](float value) { group->alpha = value; }, alpha,
      seconds);
}
Tween Fade(Ref<Object> object, float alpha, float seconds) {
  if (!object) return {};
  const auto graphic = object->Find<Graphic>();
  // The graphic's own alpha is enough only when it stands alone. With children or a CanvasGroup
  // the fade goes through the group.
  if (graphic && !object->Find<CanvasGroup>() && !object->ChildCount()) return Fade(graphic, alpha, seconds);
  return Fade(Ref<CanvasGroup>(object->Need<CanvasGroup>()), alpha, seconds);
}

Tween ColourTo(Ref<Graphic> graphic, Colour colour, float seconds) {
  return Change<Colour>(
      graphic, [graphic] { return *graphic->colour; }, [graphic](Colour value) { graphic->colour = value; },
      colour, seconds);
}
Tween FillTo(Ref<Image> image, float fill, float seconds) {
  return Change<float>(
      image, [image] { return *image->fill; }, [image](float value) { image->fill = value; }, fill, seconds);
}

// Where the text may be cut: after each character, and never inside a tag.
static std::vector<size_t> CutsOf(std::string_view whole) {
  std::vector<size_t> cuts{0};
  for (std::string_view rest = whole; !rest.empty();) {
    const auto end = rest[0] == '<' ? rest.find('>') : rest.npos;
    if (end != rest.npos) {
      rest.remove_prefix(end + 1);
      continue;
    }
    Utf8::Next(rest);
    cuts.push_back(whole.size() - rest.size());
  }
  // For "ab" inside a b tag, 9 bytes in all, the cuts are 0, 4 and 9.
  cuts.back() = whole.size();  // with the tags that close at the end
  return cuts;
}
Tween Typewrite(Ref<Text> text, std::string whole, float seconds) {
  // The cuts and their count must be taken before the moves below, which take whole and cuts away.
  auto cuts = CutsOf(whole);
  const float last = float(cuts.size() - 1);
  return Change<float>(
             text, [] { return 0.f; },
             [text, whole = std::move(whole), cuts = std::move(cuts)](float at) {
               // The number is cut down to an index and kept within the list: at 1.5 the text ends
               // after its first character.
               text->text = whole.substr(0, cuts[std::min(size_t(std::max(at, 0.f)), cuts.size() - 1)]);
             },
             last, seconds)
      .With(Ease::linear);
}

Tween RollTo(Ref<Text> text, int64_t from, int64_t to, float seconds, std::string format) {
  return Change<float>(
      text, [] { return 0.f; },
      [=](float part) {  // the whole numbers are too long for a float
        // The fraction is dropped: from 10 to 15, a part of 0.25 gives 11. From 1 on it is exactly
        // the target, whatever the rounding.
        const int64_t value = part >= 1 ? to : from + int64_t(double(to - from) * part);
        text->text = Format(format, value);
      },
      1, seconds);
}

}  // namespace engine
