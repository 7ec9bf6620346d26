// What a finger or a mouse does to the interface, and the few keys that matter.
//
// A component takes part by deriving from a handler below. An event goes to the nearest object that has one,
// from the object that was hit upwards; components that are disabled don't count.
#pragma once
#include "engine/objects/object.h"

namespace engine {

// What happened. Handlers may change the position for whoever reads the same event after them.
struct PointerEvent {
  Vec2 position{0};  // on the screen
  Vec2 delta{0};     // since the last event
  Vec2 pressed{0};   // where it was pressed
  Ref<Object> hit;   // the object that the press really met, whoever handles the event
};

struct PointerDownHandler {
  virtual ~PointerDownHandler() = default;
  virtual void OnPointerDown(PointerEvent& event) = 0;
};
struct PointerUpHandler {  // comes to the object that was pressed, before its click
  virtual ~PointerUpHandler() = default;
  virtual void OnPointerUp(PointerEvent& event) = 0;
};
struct PointerClickHandler {  // pressed and released on the same object, with no drag between
  virtual ~PointerClickHandler() = default;
  virtual void OnPointerClick(PointerEvent& event) = 0;
};
struct BeginDragHandler {
  virtual ~BeginDragHandler() = default;
  virtual void OnBeginDrag(PointerEvent& event) = 0;
};
struct DragHandler {  // the object that has it gets all three kinds of drag events
  virtual ~DragHandler() = default;
  virtual void OnDrag(PointerEvent& event) = 0;
};
struct EndDragHandler {
  virtual ~EndDragHandler() = default;
  virtual void OnEndDrag(PointerEvent& event) = 0;
};

enum class Key : int { back, enter, erase, remove, left, right, home, end };  // back: also the escape key

// A press selects the nearest object that has one, after the one before was told that it is selected no more.
// What is typed goes to the selected object.
struct SelectHandler {
  virtual ~SelectHandler() = default;
  virtual void OnSelected(bool /*on*/) {}
  virtual void OnTyped(std::string_view /*text*/) {}
  virtual void OnKey(Key) {}
};

// The window or a test tells it what was pressed, moved and typed. That takes effect at the start of the next
// frame, in the order in which it came. There is one pointer: a second finger is ignored by the window.
class Pointer : public WorldPart {
 public:
  static Pointer& Get() { return World::Get().Part<Pointer>(); }

  void Press(Vec2 point);
  void Move(Vec2 point);
  void Release(Vec2 point);
  void PressKey(Key key);
  void ReleaseKey(Key key);
  void Type(std::string text);

  // All objects of the interface that a point on the screen meets, the front-most first.
  static std::vector<Ref<Object>> Hits(Vec2 point);

  // Gives an event to an object's own handlers of that kind, not to its parents. False: it has none.
  //   Pointer::Send(button, &PointerClickHandler::OnPointerClick, event);
  template <class H>
  static bool Send(Ref<Object> object, void (H::*kind)(PointerEvent&), PointerEvent& event);
  // The nearest object, from this one upwards, that has such a handler.
  template <class H>
  static Ref<Object> Nearest(Ref<Object> object);

  Vec2 Position() const { return position_; }
  bool IsPressed() const { return pressed_; }
  bool WentDown() const { return wentDown_; }  // in this frame, even if it is up again
  Ref<Object> PressedObject() const { return pressed_ ? event_.hit : nullptr; }
  bool IsOverInterface() const { return !Hits(position_).empty(); }

  bool BackReleased() const { return backReleased_; }  // in this frame

  Ref<Object> Selected() const { return selected_; }
  void Select(Ref<Object> object);

  void BeforeFrame() override;

 private:
  struct Input {
    enum Kind { press, move, release, pressKey, releaseKey, type } kind;
    Vec2 point{0};
    Key key{};
    std::string text;
  };
  template <class H>
  static std::vector<Ref<H>> Handlers(const Object& object);
  void Take(const Input& input);
  void Begin(Vec2 point);
  void Drag(Vec2 point);
  void End(Vec2 point);

  std::vector<Input> queue_;
  PointerEvent event_;
  Vec2 position_{0};
  Ref<Object> up_, click_, drag_, selected_;  // who gets what of this press
  bool pressed_ = false, wentDown_ = false, dragging_ = false, backReleased_ = false;
};

template <class H>
std::vector<Ref<H>> Pointer::Handlers(const Object& object) {
  std::vector<Ref<H>> found;
  for (auto& component : object.FindAll<Component>())
    if (component->IsActiveAndEnabled())
      if (H* handler = dynamic_cast<H*>(component.Get())) found.push_back(handler);
  return found;
}
template <class H>
bool Pointer::Send(Ref<Object> object, void (H::*kind)(PointerEvent&), PointerEvent& event) {
  if (!object) return false;
  const auto handlers = Handlers<H>(*object);
  for (auto& handler : handlers)
    if (handler) Guarded("pointer", [&] { ((*handler).*kind)(event); });
  return !handlers.empty();
}
template <class H>
Ref<Object> Pointer::Nearest(Ref<Object> object) {
  while (object && Handlers<H>(*object).empty()) object = object->Parent();
  return object;
}

}  // namespace engine
