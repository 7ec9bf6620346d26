/*
 * Looks a dialog up by name in the live scene's panel and passes a missing panel or dialog on as
 * null, which the other lookups here build on. It also times banners, by hanging their hiding on
 * the end of a fade.
 */
#include "client/ui/dialog.h"

#include "client/ui/dlg_locked_screen.h"
#include "client/ui/dt_tweens.h"
#include "client/ui/panel_dialog_controller.h"
#include "client/ui/ui_system.h"

namespace VelGame {

void Dialog::ShowForAWhile() {
  object().Show();
  object().Find<DTFade>()->PlayTween().Call([this] { object().Hide(); });
}

void Dialog::ShowForAWhile(float seconds) {
  // Set before the fade is built, since PlayTween() reads showTime then; it stays set for later
  // calls.
  object().Need<DTFade>().showTime = seconds;
  ShowForAWhile();
}

engine::Ref<DialogCommon> FindDlg(std::string_view name) {
  const auto panel = UISystem::Instance().panelDlg;
  return panel ? panel->GetDlg(name) : nullptr;
}
engine::Ref<engine::Object> DialogObject(std::string_view name) {
  if (const auto dialog = FindDlg(name)) return dialog->object();
  engine::Log::Error("Not Find Dialog name:" + std::string(name));
  return nullptr;
}
bool IsDlgOpen(std::string_view name) {
  const auto dialog = FindDlg(name);
  return dialog && dialog->object().IsActive();
}

WaitScreen::WaitScreen() : held_(FindDlg(DlgLockedScreen::DlgName)) {
  if (held_) held_->Open();
}
WaitScreen::~WaitScreen() {
  if (held_ && held_->object().IsActive()) held_->Close();  // a refusal has cleared it already
}

FIELDS(Dialog, Close)

}  // namespace VelGame
