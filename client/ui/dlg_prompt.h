// The prompt with two buttons, and the one that asks whether to quit.
#pragma once
#include "client/ui/touch_controller.h"
#include "engine/ui/graphic.h"

namespace VelGame {

// Either button hides it. Whoever gives the first one a meaning removes its listeners and adds an own one.
class DlgPrompt : public engine::Component {
  COMPONENT(DlgPrompt)
 public:
  engine::Ref<engine::Text> textTitle, textInfo, textOk, textCancel;
  engine::Ref<TouchController> touchOk, touchCancel;
  void Hide() { object().Hide(); }

 protected:
  void OnStarted() override;
};

// Beside a DlgPrompt: its first button ends the game.
class DlgCloseGame : public engine::Component {
  COMPONENT(DlgCloseGame)
 public:
  static void OpenDlg();

 protected:
  void OnStarted() override;

 private:
  void Quit();
};

// The canvas that lies over all scenes and outlives them. The first one stays.
class AllSceneCanvasController : public engine::Component {
  COMPONENT(AllSceneCanvasController)
 public:
  static inline engine::Ref<AllSceneCanvasController> Instance;
  engine::Ref<engine::Object> dlgColseGame;

 protected:
  void OnCreated() override;
};

}  // namespace VelGame
