/*
 * Collects the dialogs of a scene by name at creation and opens, lists or closes them from there.
 * It enters itself and two special dialogs in UISystem, where other code reaches them, and takes
 * the locked screen out again when it is destroyed. A delayed opening runs as a routine that waits
 * for board, guide and other dialogs. The back key is read in OnFrame, and the question whether to
 * quit follows in OnLateFrame.
 */
#include "client/ui/panel_dialog_controller.h"

#include "client/net/client_system.h"
#include "client/ui/dlg_locked_screen.h"
#include "client/ui/dlg_note.h"
#include "client/ui/dlg_prompt.h"
#include "client/ui/ui_system.h"

namespace VelGame {

void PanelDialogController::OnCreated() {
  UISystem::Instance().panelDlg = this;
  for (auto& dialog : object().FindAllBelow<DialogCommon>(true))
    if (!dicDlg_.emplace(dialog->Name(), dialog).second)
      engine::Log::Error("two dialogs of this scene are named " + dialog->Name() +
                         ": only the first one opens");
}

// Looks both dialogs up in dicDlg_, so OnCreated must have filled it before.
void PanelDialogController::OnEnabled() {
  auto& ui = UISystem::Instance();
  if (const auto locked = GetDlgMono<DlgLockedScreen>(DlgLockedScreen::DlgName)) {
    ClientSystem::Instance().memData->AddListener(locked.Get(), &DlgLockedScreen::OnGameEvent);
    ui.dlgLocked = locked;
  }
  ui.dlgNote = GetDlgMono<DlgNote>(DlgNote::DlgName);
}
void PanelDialogController::OnDestroyed() {
  auto& ui = UISystem::Instance();
  if (!ui.dlgLocked || !ui.dlgLocked->object().IsBelow(object()))
    return;  // the next scene's may be there already
  ClientSystem::Instance().memData->RmListener(ui.dlgLocked.Get(), &DlgLockedScreen::OnGameEvent);
  ui.dlgLocked = nullptr;
}

engine::Ref<DialogCommon> PanelDialogController::GetDlg(std::string_view name) const {
  const auto found = dicDlg_.find(name);
  return found == dicDlg_.end() ? nullptr : found->second;
}
engine::Ref<DialogCommon> PanelDialogController::OpenDlg(std::string_view name) {
  const auto dialog = GetDlg(name);
  if (dialog)
    dialog->Open();
  else
    engine::Log::Error("Not Find Dialog name:" + std::string(name));
  return dialog;
}

std::vector<engine::Ref<DialogCommon>> PanelDialogController::GetOpenDlgArr(
    const std::vector<std::string_view>& excludeDlgName) const {
  auto open = object().FindAllBelow<DialogCommon>();
  std::erase_if(open, [&](auto& dialog) {
    return !dialog->object().IsActive() ||
           std::find(excludeDlgName.begin(), excludeDlgName.end(), dialog->Name()) != excludeDlgName.end();
  });
  return open;
}
engine::Ref<engine::Object> PanelDialogController::GetOpenDlg() const {
  const auto open = GetOpenDlgArr();
  return open.empty() ? nullptr : engine::Ref<engine::Object>(open[0]->object());
}

// --- opening when the board is idle ---

void PanelDialogController::ToOpenDlg(std::string_view name, float delayTime) {
  // The routine outlives this call, so it gets its own copy of the name instead of the view.
  Start(IE_OpenDlg(std::string(name), delayTime));
}
engine::Routine PanelDialogController::IE_OpenDlg(std::string name, float delayTime) {
  // A guide may begin during the delay, and then both waits start over. With a delay of 2 seconds
  // and a guide that begins after 1, the dialog opens 2 seconds after the board is next idle.
  do {
    co_await engine::Until(&IsBoardIdle);
    co_await engine::Seconds(delayTime);
  } while (activity && activity->IsGuideActive());  // it would cover what that lesson points at
  OpenDlg(name);
}
bool PanelDialogController::IsBoardIdle() {
  if (activity && activity->IsBoardBusy()) return false;
  const auto panel = UISystem::Instance().panelDlg;
  // These three dialogs do not count as open, so one that is asked for while they are shown need
  // not wait for them to close.
  if (panel && !panel->GetOpenDlgArr({"DlgNewRecord", "DlgPassStage", "DlgFailureStage"}).empty())
    return false;
  return !activity || !activity->IsGuideActive();
}

// --- the back key ---

void PanelDialogController::OnFrame() {
  isQuitGame_ = false;
  if (engine::Pointer::Get().BackReleased()) OnBackKey();
}
void PanelDialogController::OnBackKey() {
  if (activity && activity->IsGuideActive()) return;
  const auto canvas = AllSceneCanvasController::Instance;
  if (canvas && canvas->dlgColseGame && canvas->dlgColseGame->IsActive())
    return canvas->dlgColseGame->Hide();  // it lies over all dialogs
  engine::Ref<DialogCommon> top;
  // A higher sibling index is drawn later and so lies in front: of 2 and 5, the dialog at 5 gets
  // the key.
  for (auto& dialog : GetOpenDlgArr())
    if (!top || dialog->object().SiblingIndex() > top->object().SiblingIndex()) top = dialog;
  if (top && top->isUserCanClose)
    top->Close();
  else if (top && top->btnClose)
    top->btnClose->clicked();
  else
    isQuitGame_ = true;
}
void PanelDialogController::OnLateFrame() {
  // The exchange clears the flag as it is read, so one press asks once.
  if (std::exchange(isQuitGame_, false)) DlgCloseGame::OpenDlg();
}

FIELDS(PanelDialogController)

}  // namespace VelGame
