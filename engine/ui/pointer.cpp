#include "engine/ui/pointer.h"

#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

namespace engine {

static constexpr float dragStart = 16;  // units of the design that a finger moves before it is a drag

void Pointer::Press(Vec2 point) { queue_.push_back({Input::press, point, {}, {}}); }
void Pointer::Move(Vec2 point) { queue_.push_back({Input::move, point, {}, {}}); }
void Pointer::Release(Vec2 point) { queue_.push_back({Input::release, point, {}, {}}); }
void Pointer::PressKey(Key key) { queue_.push_back({Input::pressKey, {}, key, {}}); }
void Pointer::ReleaseKey(Key key) { queue_.push_back({Input::releaseKey, {}, key, {}}); }
void Pointer::Type(std::string text) { queue_.push_back({Input::type, {}, {}, std::move(text)}); }

static void CollectHits(const Object& object, Vec2 point, std::vector<Ref<Object>>& hits) {
  if (!object.ActiveSelf()) return;
  const Rect* rect = object.rect();
  if (rect) {
    if (const auto group = object.Find<CanvasGroup>(); group && group->IsEnabled() && !group->takesHits)
      return;
    if (const auto mask = object.Find<Mask>(); mask && mask->IsEnabled() && !rect->Contains(point)) return;
  }
  for (size_t i = object.ChildCount(); i-- > 0;) CollectHits(*object.Child(i), point, hits);
  if (!rect) return;
  if (const auto graphic = object.Find<Graphic>();
      graphic && graphic->IsEnabled() && graphic->takesHits && rect->Contains(point))
    hits.push_back(const_cast<Object*>(&object));
}
std::vector<Ref<Object>> Pointer::Hits(Vec2 point) {
  std::vector<Ref<Object>> hits;
  const auto& canvases = Canvas::All();
  for (size_t i = canvases.size(); i-- > 0;) CollectHits(canvases[i]->object(), point, hits);
  return hits;
}

void Pointer::BeforeFrame() {
  wentDown_ = backReleased_ = false;
  const auto now = std::exchange(queue_, {});
  for (auto& input : now) Guarded("pointer", [&] { Take(input); });
}
void Pointer::Take(const Input& input) {
  const auto selected = selected_ ? Handlers<SelectHandler>(*selected_) : std::vector<Ref<SelectHandler>>();
  switch (input.kind) {
    case Input::press:
      return Begin(input.point);
    case Input::move:
      return Drag(input.point);
    case Input::release:
      return End(input.point);
    case Input::releaseKey:
      backReleased_ |= input.key == Key::back;
      return;
    case Input::pressKey:
      for (auto& handler : selected)
        if (handler) handler->OnKey(input.key);
      return;
    case Input::type:
      for (auto& handler : selected)
        if (handler) handler->OnTyped(input.text);
      return;
  }
}

void Pointer::Select(Ref<Object> object) {
  if (selected_ == object) return;
  const auto before = std::exchange(selected_, object);
  if (before)
    for (auto& handler : Handlers<SelectHandler>(*before))
      if (handler) handler->OnSelected(false);
  if (object && selected_ == object)
    for (auto& handler : Handlers<SelectHandler>(*object))
      if (handler) handler->OnSelected(true);
}

void Pointer::Begin(Vec2 point) {
  if (pressed_) End(position_);  // its end was lost: the window was left
  position_ = point;
  wentDown_ = pressed_ = true;
  dragging_ = false;
  const auto hits = Hits(point);
  const Ref<Object> hit = hits.empty() ? nullptr : hits[0];
  event_ = {point, Vec2(0), point, hit};
  Select(Nearest<SelectHandler>(hit));
  up_ = Nearest<PointerUpHandler>(hit);
  click_ = Nearest<PointerClickHandler>(hit);
  drag_ = Nearest<DragHandler>(hit);
  Send(Nearest<PointerDownHandler>(hit), &PointerDownHandler::OnPointerDown, event_);
}

void Pointer::Drag(Vec2 point) {
  event_.delta = point - position_;
  event_.position = position_ = point;
  if (!pressed_ || !drag_ || event_.delta == Vec2(0)) return;
  if (!dragging_) {
    const auto& canvases = Canvas::All();
    const float scale = canvases.empty() ? 1 : canvases[0]->ScaleFactor();
    if (glm::distance(point, event_.pressed) < dragStart * scale) return;
    dragging_ = true;
    click_ = nullptr;
    if (up_ != drag_) Send(std::exchange(up_, nullptr), &PointerUpHandler::OnPointerUp, event_);
    Send(drag_, &BeginDragHandler::OnBeginDrag, event_);
  }
  event_.position = point;
  Send(drag_, &DragHandler::OnDrag, event_);
}

void Pointer::End(Vec2 point) {
  if (!pressed_) return;
  if (point != position_) Drag(point);
  event_.delta = Vec2(0);
  event_.position = point;
  Send(up_, &PointerUpHandler::OnPointerUp, event_);
  if (click_ && !dragging_) {
    const auto hits = Hits(point);
    event_.position = point;
    if (!hits.empty() && Nearest<PointerClickHandler>(hits[0]) == click_)
      Send(click_, &PointerClickHandler::OnPointerClick, event_);
  }
  pressed_ = false;
  if (std::exchange(dragging_, false)) {
    event_.position = point;
    Send(drag_, &EndDragHandler::OnEndDrag, event_);
  }
}

}  // namespace engine
