/*
 * Turns pointer and key events into presses, switched toggles, slider values and typed text.
 * Handlers for the player's input first ask Answers, or typing_ in an input field, while SetOn,
 * SetValue and SetContent work on a control that is switched off too. A change is stored and shown
 * before its event goes out, so a listener finds the control up to date and may change it again.
 */
#include "engine/ui/controls.h"

#include "engine/scene/sprite.h"
#include "engine/system/text_format.h"
#include "engine/ui/canvas.h"
#include "engine/ui/plain_text.h"

namespace engine {

// --- all controls ---

bool Control::Answers() const {
  if (!interactable_ || !IsActiveAndEnabled()) return false;
  // Begins at the control's own object and goes up to the root. One enabled group that is not
  // interactable is enough to silence the control, whatever the groups between them say.
  for (Ref<Object> at = object(); at; at = at->Parent())
    if (const auto group = at->Find<CanvasGroup>(); group && group->IsEnabled() && !group->interactable)
      return false;
  return true;
}
void Control::SetInteractable(bool on) {
  if (interactable_ == on) return;
  interactable_ = on;
  if (const auto image = object().Find<Image>()) image->grey = !on;
  if (!on) ShowPressed(false);
}
void Control::OnLoaded() {
  if (!interactable_)
    if (const auto image = object().Find<Image>()) image->grey = true;
}
void Control::OnPointerDown(PointerEvent&) {
  if (Answers()) ShowPressed(true);
}
void Control::OnPointerUp(PointerEvent&) { ShowPressed(false); }
void Control::OnDisabled() { ShowPressed(false); }
void Control::ShowPressed(bool on) {
  const auto image = object().Find<Image>();
  if (!image) return;
  // Picture and tint exclude each other, and both are set on each call, so letting go clears
  // whichever was used.
  const std::string pressed = *image->sprite + "_down";
  const bool drawn = Sprites::Has(pressed);
  image->standIn = on && drawn ? pressed : "";
  image->tint = on && !drawn ? pressedTint : Colour();
}

// --- buttons ---

void Button::Click() {
  if (Answers()) clicked();
}
void Button::OnPointerClick(PointerEvent&) { Click(); }

// --- toggles ---

// Those that were never active count too, so they are looked for once; later ones join by themselves.
const std::vector<Ref<Toggle>>& ToggleGroup::Toggles() {
  // The flag is set before the search, so the search runs once even if this is called again
  // meanwhile. Toggles that joined earlier are not doubled, since Join looks for them first.
  if (!std::exchange(gathered_, true))
    for (auto& toggle : object().SceneRoot().FindAllBelow<Toggle>(true))
      if (toggle->Group() == this) Join(toggle);
  return toggles_;
}
Ref<Toggle> ToggleGroup::On() {
  for (auto& toggle : Toggles())
    if (toggle && toggle->IsOn()) return toggle;
  return nullptr;
}
void ToggleGroup::SwitchAllOff() {
  // Goes through a copy, because SetOn calls Join and listeners, and either may change the group's
  // list.
  for (const auto all = Toggles(); auto& toggle : all)
    if (toggle) toggle->SetOn(false);
}
void ToggleGroup::Join(Ref<Toggle> toggle) {
  std::erase_if(toggles_, [](auto& one) { return !one; });
  if (std::find(toggles_.begin(), toggles_.end(), toggle) == toggles_.end()) toggles_.push_back(toggle);
}

Ref<ToggleGroup> Toggle::Group() const { return group ? group : object().FindAbove<ToggleGroup>(); }
void Toggle::SetOn(bool on) {
  if (on == on_) return;
  // Stored before the others are switched off: a listener of theirs that asks for the same state
  // again then returns at once instead of going round in circles.
  on_ = on;
  ShowMarks();
  if (const auto all = Group()) {
    all->Join(this);
    if (on)
      for (const auto others = all->Toggles(); auto& other : others)
        if (other && other != this) other->SetOn(false);
  }
  if (on_ == on) changed(on);  // an event of another one may have changed it again
}
void Toggle::OnPointerClick(PointerEvent&) {
  if (!Answers()) return;
  const auto all = Group();
  // In a group without allowsNone, a tap on the toggle that is on does nothing, so one stays on.
  if (!on_ || !all || all->allowsNone) SetOn(!on_);
}
void Toggle::OnLoaded() {
  Control::OnLoaded();
  ShowMarks();
}
void Toggle::OnCreated() {
  if (const auto all = Group()) all->Join(this);
  ShowMarks();
}
void Toggle::ShowMarks() {
  if (mark) mark->SetActive(on_);
  if (offMark) offMark->SetActive(!on_);
}

// --- sliders ---

void Slider::SetValue(float value) {
  // The limits are put in order first, as lowest may be the greater one for a slider that runs
  // backwards; clamp needs them sorted.
  value = std::clamp(value, std::min(lowest, highest), std::max(lowest, highest));
  if (wholeNumbers) value = std::nearbyint(value);
  if (value == value_) return;
  value_ = value;
  ShowValue();
  changed(value);
}
void Slider::Follow(Vec2 point) {
  if (!Answers() || rect().Width() <= 0) return;
  // With a left edge at -100 and a width of 200, a point at 50 gives 150 / 200 = 0.75. A finger
  // beyond either end holds the slider at that end.
  const float part = (rect().ToLocalPoint(point).x - rect().Min().x) / rect().Width();
  SetValue(Mix(lowest, highest, std::clamp(part, 0.f, 1.f)));
}
void Slider::OnPointerDown(PointerEvent& event) {
  Control::OnPointerDown(event);
  Follow(event.position);
}
void Slider::OnDrag(PointerEvent& event) { Follow(event.position); }
void Slider::OnLoaded() {
  Control::OnLoaded();
  ShowValue();
}
void Slider::OnCreated() { ShowValue(); }
void Slider::ShowValue() {
  // Equal limits would divide by zero, so the bar is then empty and the knob stands at the left.
  const float part = highest == lowest ? 0 : (value_ - lowest) / (highest - lowest);
  if (bar) bar->fill = part;
  if (knob && knob->rect()) {
    const float x = rect().Min().x + part * rect().Width();
    knob->SetWorldPosition(object().ToWorld({x, object().ToLocal(knob->WorldPosition()).y, 0}));
  }
}

// --- input fields ---

void InputField::SetContent(std::string text) {
  // The limit counts characters, but the caret counts bytes. No changed event is sent from here,
  // unlike for typing.
  text_ = limit > 0 ? std::string(Utf8::First(text, limit)) : std::move(text);
  caret_ = text_.size();
  ShowText();
}
void InputField::OnSelected(bool on) {
  if (on && !Answers()) return;
  if (typing_ == on) return;
  typing_ = on;
  caret_ = text_.size();
  ShowText();
  if (!on) ended(text_);
}
void InputField::OnDisabled() {
  Control::OnDisabled();
  if (Pointer::Get().Selected() == object()) Pointer::Get().Select(nullptr);
  typing_ = false;
}
void InputField::Replace(size_t from, size_t to, std::string_view with) {
  text_.replace(from, to - from, with);
  caret_ = from + with.size();
  ShowText();
  changed(text_);
}
void InputField::OnTyped(std::string_view text) {
  if (!typing_) return;
  if (limit > 0) text = Utf8::First(text, std::max(0, limit - Utf8::Count(text_)));
  if (!text.empty()) Replace(caret_, caret_, text);
}
void InputField::OnKey(Key key) {
  if (!typing_) return;
  // A UTF-8 byte of the form 10xxxxxx continues a character, and the caret must not stop before
  // one. In "aé", three bytes long, a caret at 3 steps over byte 2 to 1, so erase takes both bytes
  // of the é.
  const auto isInside = [&](size_t byte) { return byte < text_.size() && (text_[byte] & 0xC0) == 0x80; };
  size_t before = caret_, after = caret_;  // the neighbouring characters' borders
  while (before > 0 && isInside(--before)) {
  }
  if (after < text_.size()) ++after;
  while (isInside(after)) ++after;
  if (key == Key::erase && before < caret_) return Replace(before, caret_, "");
  if (key == Key::remove && after > caret_) return Replace(caret_, after, "");
  if (key == Key::enter) return Pointer::Get().Select(nullptr);
  if (key == Key::left) caret_ = before;
  if (key == Key::right) caret_ = after;
  if (key == Key::home) caret_ = 0;
  if (key == Key::end) caret_ = text_.size();
  ShowText();
}
void InputField::OnLoaded() {
  Control::OnLoaded();
  ShowText();
}
void InputField::ShowText() {
  if (hint) hint->SetActive(text_.empty() && !typing_);
  if (!label) return;
  const std::string caret = typing_ ? "<color=#FF8A1F>|</color>" : "";  // in ink it would read as an l
  // Only the caret's own tags go in directly; the typed text passes through PlainText on both
  // sides of it.
  label->text = PlainText(text_.substr(0, caret_)) + caret + PlainText(text_.substr(caret_));
}

FIELDS(Control, interactable_, pressedTint)
FIELDS(Button, clicked, Click)
FIELDS(ToggleGroup, allowsNone, SwitchAllOff)
FIELDS(Toggle, changed, on_, mark, offMark, group, SetOn)
FIELDS(Slider, changed, value_, lowest, highest, wholeNumbers, bar, knob, SetValue)
FIELDS(InputField, ended, changed, text_, label, hint, limit)

}  // namespace engine
