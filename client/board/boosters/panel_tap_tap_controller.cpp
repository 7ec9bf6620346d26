/*
 * A tap raises a speed, each frame drains it, and what is left sets the bar and the fire bonus
 * handed to BulletSystem. The pane covers other controls, so it first looks up what lies below a
 * press or a drag and forwards the pointer messages there; only a tap whose target is the pane
 * itself counts as a click. The target is chosen once, on the press or at the start of the drag,
 * and kept for the messages that follow. When a stage from closeStageNum on is over, the pane
 * closes an open press and hides.
 */
#include "client/board/boosters/panel_tap_tap_controller.h"

#include "client/battle/weapons/bullet_system.h"
#include "client/core/game_cfg.h"
#include "client/data/mem_game_define.h"
#include "client/data/mem_stage_chapter.h"
#include "client/tutorial/guide_mask_data_controller.h"
#include "client/ui/drag_controller.h"
#include "client/ui/touch_controller.h"

namespace VelGame {

using engine::PointerEvent;

// From closeStageNum on it returns before any handler is added, so a pane hidden here hears no
// touches even if something shows it again.
void PanelTapTapController::OnStarted() {
  const auto stage = MemStageChapter::running;
  if (stage && stage->StageStepRes && stage->StageStepRes->playermaxstagenum() >= closeStageNum)
    return object().Hide();
  const auto& define = *GameCfg::memDefine;
  maxClickSpeed_ = define.GetMaxClickSpeed();
  addClickSpeed_ = define.GetAddClickSpeed();
  for (int32_t band = 0; band < 3; ++band) {
    subClickSpeed_[size_t(band)] = define.GetSubClickSpeed(band);
    stepClickSpeed_[size_t(band)] = define.GetStepClickSpeed(band);
  }
  clickSpeedFireScale_ = define.GetClickSpeedFireScale();
  clickSpeedFireFix_ = define.GetClickSpeedFireFix();

  auto& touch = object().Need<TouchController>();
  touch.isScale = false;
  touch.downEvent.Add(this, &PanelTapTapController::OnDown);
  touch.clickEvent.Add(this, &PanelTapTapController::OnTap);
  touch.upEvent.Add(this, &PanelTapTapController::OnUp);
  auto& drag = object().Need<DragController>();
  drag.beginDragEvent.Add(this, &PanelTapTapController::OnBeginDrag);
  drag.dragEvent.Add(this, &PanelTapTapController::OnDrag);
  drag.endDragEvent.Add(this, &PanelTapTapController::OnEndDrag);
}

void PanelTapTapController::OnEnabled() {
  stage_ = MemStageChapter::running;
  if (stage_) stage_->ListenWhileEnabled(this, &PanelTapTapController::OnGameStageEvent);
}
void PanelTapTapController::OnDisabled() {
  nowClickSpeed_ = 0;
  ShowBar(0);  // it lies elsewhere and would stay
  SetFireSpeed(0);
}
void PanelTapTapController::OnGameStageEvent(EEventType type, const GEventArg& arg) {
  const auto* stage = arg.Get<engine::Ref<MemStageChapter>>(0);
  if (type != EEventType::StageOver || !stage || !*stage || (*stage)->StageNum < closeStageNum) return;
  // A copy, because OnUp resets press_ and both calls take the event by reference.
  if (auto last = press_) {  // hidden, it couldn't pass on the end of this press
    OnUp(*last);
    OnEndDrag(*last);
  }
  object().Hide();
}

// --- the speed ---

void PanelTapTapController::OnClick() {
  // The cap means that tapping on at full speed stores nothing extra: the drain starts from the
  // maximum at once.
  nowClickSpeed_ = std::min(nowClickSpeed_ + float(addClickSpeed_), float(maxClickSpeed_));
  BulletSystem::Instance().FireKeyEvent();
}
// The band is picked by the speed before the drain. With steps of 10 and 20, a speed of 15 falls
// in band 1 and loses subClickSpeed_[1] a second; once it is down to 10 it uses band 0. Times
// delta, the loss doesn't depend on the frame rate.
void PanelTapTapController::OnFrame() {
  const size_t band = nowClickSpeed_ <= float(stepClickSpeed_[0])   ? 0
                      : nowClickSpeed_ <= float(stepClickSpeed_[1]) ? 1
                                                                    : 2;
  nowClickSpeed_ -= engine::Now().delta * float(subClickSpeed_[band]);
  if (nowClickSpeed_ < 0.001f) nowClickSpeed_ = 0;
  float fill = maxClickSpeed_ > 0 ? nowClickSpeed_ / float(maxClickSpeed_) : 0;
  // Within a thousandth of the maximum counts as full, so rounding can't keep the bar just short
  // of its end.
  if (maxClickSpeed_ > 0 && float(maxClickSpeed_) - nowClickSpeed_ <= 0.001f) fill = 1;
  ShowBar(fill);
  SetFireSpeed(clickSpeedFireFix_ + clickSpeedFireScale_ * fill);
}
void PanelTapTapController::ShowBar(float fill) {
  if (!uiBar) return;
  uiBar->fill = fill;
  uiBar->object().Parent()->SetActive(fill > 0);
}
void PanelTapTapController::SetFireSpeed(float bonus) {
  BulletSystem::Instance().SetDragonBullsetSpeedScale(bonus);
}

// --- passing on what is meant for a control below ---

template <class Control>
engine::Ref<engine::Object> PanelTapTapController::FindBelow(engine::Vec2 point) const {
  // Takes the first hit that carries the wanted control. The pane has both kinds itself and a
  // guide mask lies over what it points at, so both are passed over.
  for (auto& hit : engine::Pointer::Hits(point))
    if (!IsOwn(hit) && !hit->Find<GuideMaskDataController>() && hit->Find<Control>()) return hit;
  return &object();
}

void PanelTapTapController::FindTouch(const PointerEvent& event) {
  touchObject_ = FindBelow<TouchController>(event.position);
}
// Where the drag began: a quick finger has left the dragon by now.
void PanelTapTapController::FindDrag(const PointerEvent& event) {
  dragObject_ = FindBelow<DragController>(event.pressed);
}

void PanelTapTapController::OnDown(PointerEvent& event) {
  press_ = event;
  FindTouch(event);
  if (!IsOwn(touchObject_))
    engine::Pointer::Send(touchObject_, &engine::PointerDownHandler::OnPointerDown, event);
}
// IsOwn is false for null, so once OnDrag has cleared the target, a click can't raise the speed.
void PanelTapTapController::OnTap(PointerEvent& event) {
  if (IsOwn(touchObject_))
    OnClick();
  else
    engine::Pointer::Send(touchObject_, &engine::PointerClickHandler::OnPointerClick, event);
}
void PanelTapTapController::OnUp(PointerEvent& event) {
  press_.reset();
  if (!IsOwn(touchObject_))
    engine::Pointer::Send(touchObject_, &engine::PointerUpHandler::OnPointerUp, event);
}
void PanelTapTapController::OnBeginDrag(PointerEvent& event) {
  FindDrag(event);
  if (!IsOwn(dragObject_)) engine::Pointer::Send(dragObject_, &engine::BeginDragHandler::OnBeginDrag, event);
}
void PanelTapTapController::OnDrag(PointerEvent& event) {
  // Keeps the newest position, for OnGameStageEvent to end the press with.
  press_ = event;
  if (!IsOwn(dragObject_)) engine::Pointer::Send(dragObject_, &engine::DragHandler::OnDrag, event);
  touchObject_ = nullptr;  // a drag never ends in a tap
}
void PanelTapTapController::OnEndDrag(PointerEvent& event) {
  // Cleared before the message goes out, so a handler that leads back here finds no drag to end
  // twice.
  if (const auto dragged = std::exchange(dragObject_, nullptr); !IsOwn(dragged))
    engine::Pointer::Send(dragged, &engine::EndDragHandler::OnEndDrag, event);
}

FIELDS(PanelTapTapController, uiBar, closeStageNum)

}  // namespace VelGame
