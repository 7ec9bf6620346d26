/*
 * Wires the two-button prompt so that either button hides it, and makes the first one quit the
 * game where a DlgCloseGame sits beside it. The quit prompt is reached through a canvas that is
 * kept across scenes.
 */
#include "client/ui/dlg_prompt.h"

#include "engine/objects/scene.h"
#include "engine/system/device.h"

namespace VelGame {

void DlgPrompt::OnStarted() {
  for (auto& touch : {touchOk, touchCancel})
    if (touch) touch->onClick.Add(this, &DlgPrompt::Hide);
}

void DlgCloseGame::OnStarted() {
  const auto prompt = object().Find<DlgPrompt>();
  // Takes off the Hide() that DlgPrompt may have added; the second button keeps its own.
  prompt->touchOk->onClick.RemoveAll();
  prompt->touchOk->onClick.Add(this, &DlgCloseGame::Quit);
}
void DlgCloseGame::Quit() { engine::Device::Get().Exit(0); }
void DlgCloseGame::OpenDlg() {
  const auto canvas = AllSceneCanvasController::Instance;
  if (canvas && canvas->dlgColseGame) canvas->dlgColseGame->Show();
}

void AllSceneCanvasController::OnCreated() {
  // A later copy destroys itself and leaves Instance with the first.
  if (Instance) return engine::Destroy(object());
  Instance = this;
  engine::Scenes::Get().KeepForever(object());
}

FIELDS(DlgPrompt, textTitle, textInfo, textOk, textCancel, touchOk, touchCancel, Hide)
FIELDS(DlgCloseGame)
FIELDS(AllSceneCanvasController, dlgColseGame)

}  // namespace VelGame
