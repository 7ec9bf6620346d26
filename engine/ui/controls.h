// What a player presses, switches, shifts and types into.
#pragma once
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"

namespace engine {

// Base of all controls. Shows on the image of its object
// whether it is pressed, and grey when it is switched off.
class Control : public InterfacePart,
                public PointerDownHandler,
                public PointerUpHandler,
                public SelectHandler {
  COMPONENT(Control)
 public:
  // While pressed, "button/orange" becomes "button/orange_down"
  // where there is such a picture, and else it gets this tint.
  Colour pressedTint{0.8f, 0.8f, 0.86f, 1};

  void SetInteractable(bool on);
  bool Answers() const;  // it is interactable, and so are the canvas groups above it

  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;

 protected:
  void OnLoaded() override;
  void OnDisabled() override;

 private:
  void ShowPressed(bool on);
  bool interactable_ = true;
};

// "Button": "Shop.Close" in content.
class Button : public Control, public PointerClickHandler {
  COMPONENT(Button)
 public:
  Event<> clicked;
  void Click();  // as if it was tapped; nothing when it is switched off

  void OnPointerClick(PointerEvent& event) override;
};

class Toggle;

// Of its toggles at most one is on.
class ToggleGroup : public Component {
  COMPONENT(ToggleGroup)
 public:
  bool allowsNone = false;  // a tap may switch off the one that is on

  Ref<Toggle> On();
  void SwitchAllOff();

 private:
  friend class Toggle;
  const std::vector<Ref<Toggle>>& Toggles();
  void Join(Ref<Toggle> toggle);
  std::vector<Ref<Toggle>> toggles_;
  bool gathered_ = false;
};

class Toggle : public Control, public PointerClickHandler {
  COMPONENT(Toggle)
 public:
  Event<bool> changed;
  Ref<Object> mark, offMark;  // to be seen while it is on; while it is off
  Ref<ToggleGroup> group;     // when none is named: the nearest one above, if any

  bool IsOn() const { return on_; }
  // First the group's other toggles go off, with their events. Nothing happens when it is so already.
  void SetOn(bool on);

  void OnPointerClick(PointerEvent& event) override;

 protected:
  void OnLoaded() override;
  void OnCreated() override;

 private:
  friend class ToggleGroup;
  Ref<ToggleGroup> Group() const;
  void ShowMarks();
  bool on_ = false;
};

// Moves its value as the finger moves along its rectangle, from left to right.
class Slider : public Control, public DragHandler {
  COMPONENT(Slider)
 public:
  Event<float> changed;
  float lowest = 0, highest = 1;
  bool wholeNumbers = false;
  Ref<Image> bar;    // filled up to the value
  Ref<Object> knob;  // stands at the value

  float Value() const { return value_; }
  void SetValue(float value);

  void OnPointerDown(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;

 protected:
  void OnLoaded() override;
  void OnCreated() override;

 private:
  void Follow(Vec2 point);
  void ShowValue();
  float value_ = 0;
};

// One line that the player types.
class InputField : public Control {
  COMPONENT(InputField)
 public:
  Event<std::string> ended;  // by the enter key, or by a press elsewhere, before that press is answered
  Event<std::string> changed;
  Ref<Text> label;   // shows what was typed
  Ref<Object> hint;  // to be seen while there is nothing
  int limit = 0;     // most characters; 0: no limit

  const std::string& Content() const { return text_; }
  void SetContent(std::string text);

  void OnSelected(bool on) override;
  void OnTyped(std::string_view text) override;
  void OnKey(Key key) override;

 protected:
  void OnLoaded() override;
  void OnDisabled() override;

 private:
  void Replace(size_t from, size_t to, std::string_view with);
  void ShowText();
  std::string text_;
  size_t caret_ = 0;  // a byte in the text
  bool typing_ = false;
};

}  // namespace engine
