// What makes an element of the interface answer a finger.
#pragma once
#include "engine/ui/pointer.h"

namespace VelGame {

// Tells of presses, releases and clicks, and shrinks a little while it is pressed. One switch turns all of
// them off while the game scripts the screen.
class TouchController : public engine::Component,
                        public engine::PointerClickHandler,
                        public engine::PointerUpHandler,
                        public engine::PointerDownHandler {
  COMPONENT(TouchController)
 public:
  static inline bool isCanTouch = true;

  engine::Event<engine::PointerEvent&> clickEvent, downEvent, upEvent;
  engine::Event<> onClick, onPointerDown, onPointerUp;
  bool interactable = true;  // false: it takes the finger and does nothing; see SetUsable()
  bool isScale = true;
  engine::Ref<engine::Object> scaleObject;  // what shrinks; its own object when none is named

  void OnPointerClick(engine::PointerEvent& event) override;
  void OnPointerUp(engine::PointerEvent& event) override;
  void OnPointerDown(engine::PointerEvent& event) override;
  void RemoveAllListeners();  // those added at run time

 protected:
  void OnStarted() override;
  void OnDisabled() override { Release(); }

 private:
  void Release();
  float oldScale_ = 1;
  bool pressed_ = false;
  engine::Tween back_;  // while it runs, oldScale_ is still the true one
};

class DialogCommon;

// Closes its dialog when the dialog's own background is tapped, not something that lies on it.
class TouchCloseDlgController : public TouchController {
  COMPONENT(TouchCloseDlgController)
 protected:
  void OnStarted() override;

 private:
  void OnBackground(engine::PointerEvent& event);
  engine::Ref<DialogCommon> dlgCommon_;
};

// One for the whole client: lets each press on a button, a toggle or a TouchController that shrinks be heard.
class TapSound : public engine::Component {
  COMPONENT(TapSound)
 public:
  std::string clip = "tap";

 protected:
  void OnFrame() override;

 private:
  bool wasPressed_ = false;
};

}  // namespace VelGame
