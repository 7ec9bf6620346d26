/*
 * Hands presses, releases and clicks to listeners while isCanTouch is on, and keeps scaleObject
 * shrunk between a press and its end. A press records the size to return to; Release() restores
 * it, both on a release and when the component is disabled. TouchCloseDlgController hooks into the
 * same clickEvent, while TapSound watches the pointer by itself every frame.
 */
#include "client/ui/touch_controller.h"

#include "client/core/sound_effect_controller.h"
#include "client/ui/dialog_common.h"
#include "engine/ui/controls.h"

namespace VelGame {

void TouchController::OnStarted() {
  if (isScale && !scaleObject) scaleObject = object();
}

void TouchController::OnPointerClick(engine::PointerEvent& event) {
  if (!isCanTouch || !interactable) return;
  clickEvent(event);
  onClick();
}
void TouchController::OnPointerDown(engine::PointerEvent& event) {
  if (!isCanTouch || !interactable) return;
  downEvent(event);
  onPointerDown();
  if (!scaleObject || pressed_) return;
  // Read during the way back, the scale would be a half-grown one, say 0.97, and quick taps would
  // leave the element smaller and smaller.
  if (!back_) oldScale_ = scaleObject->Scale().x;
  back_.Kill();
  pressed_ = true;
  engine::ScaleTo(scaleObject, 0.95f, 0.15f);
}
void TouchController::OnPointerUp(engine::PointerEvent& event) {
  // A press that has begun still gets its release when interactable is turned off before the
  // finger lifts.
  if (isCanTouch && (interactable || pressed_)) {
    upEvent(event);
    onPointerUp();
  }
  Release();
}
void TouchController::Release() {  // also when the switch went off in the meantime: nothing stays shrunk
  if (!std::exchange(pressed_, false) || !scaleObject) return;
  back_ = engine::ScaleTo(scaleObject, oldScale_, 0.15f);
}

void TouchController::RemoveAllListeners() {
  clickEvent.RemoveAll();
  downEvent.RemoveAll();
  upEvent.RemoveAll();
  onClick.RemoveAll();
  onPointerDown.RemoveAll();
  onPointerUp.RemoveAll();
}

void TouchCloseDlgController::OnStarted() {
  isScale = false;
  dlgCommon_ = object().Find<DialogCommon>();
  clickEvent.Add(this, &TouchCloseDlgController::OnBackground);
}
void TouchCloseDlgController::OnBackground(engine::PointerEvent& event) {
  if (dlgCommon_ && event.hit == engine::Ref<engine::Object>(object())) dlgCommon_->Close();
}

void TapSound::OnFrame() {
  const auto& pointer = engine::Pointer::Get();
  // Passes only in the frame where a press begins: not pressed before, pressed now.
  if (std::exchange(wasPressed_, pointer.IsPressed()) || !wasPressed_) return;
  const auto object = engine::Pointer::Nearest<engine::PointerDownHandler>(pointer.PressedObject());
  const auto touch = object ? object->Find<TouchController>() : nullptr;
  // Where there is a TouchController, it alone decides; a Control counts only without one.
  if (object && (touch ? touch->isScale && touch->interactable : bool(object->Find<engine::Control>())))
    SoundEffectController::PlaySound(clip);
}

FIELDS(TouchController, onClick, onPointerDown, onPointerUp, isScale, scaleObject)
FIELDS(TouchCloseDlgController)
FIELDS(TapSound, clip)

}  // namespace VelGame
