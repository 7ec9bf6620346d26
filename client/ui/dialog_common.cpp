/*
 * Opens and closes a dialog by switching its object, and tells listeners through dlgOpen and
 * dlgClose. With isCount, opens and closes are paired without a sound, and the last close does the
 * work.
 */
#include "client/ui/dialog_common.h"

#include "client/core/sound_effect_controller.h"
#include "client/data/data_system.h"
#include "client/ui/touch_controller.h"
#include "engine/ui/ui_tweens.h"

namespace VelGame {

void DialogCommon::OnStarted() {
  if (btnClose) btnClose->clicked.Add(this, &DialogCommon::Close);
  if (isUserCanClose) object().Add<TouchCloseDlgController>();
}

void DialogCommon::Open() {
  object().Show();
  if (isCount)
    ++openCount_;
  else
    SoundEffectController::PlaySound("open");
  dlgOpen();
}

void DialogCommon::Close() {
  // After two opens, the first close leaves 1 and returns, the second reaches 0 and hides. One
  // more gives -1, which still hides and is then set back to 0 below.
  if (isCount && --openCount_ > 0) return;
  if (!isCount && object().IsActive()) SoundEffectController::PlaySound("close");
  dlgClose();
  object().Hide();
  if (openCount_ < 0) {
    engine::Log::Warning("Open Dlg Count Error!");
    openCount_ = 0;
  }
  // The side popups move up when one of the dialogs that they open was closed.
  for (auto* name : {"DlgIAPShopNew", "DlgTeamInfo", "DlgDailyTask", "DlgMailList", "DlgAchievementList"})
    if (Name() == name) Player().SendEvent(EEventType::CloseDlg);
}

void DlgShowTween::PlayTween() {
  if (!tragetObject) tragetObject = object();
  // A pop-up still running would go on changing the scale and alpha that are reset here.
  Stop();
  auto& group = tragetObject->Need<engine::CanvasGroup>();
  tragetObject->SetScale(0.6f);
  group.alpha = 0;
  seq_ = engine::Sequence(this);
  seq_.Append(engine::ScaleTo(tragetObject, 1, 0.5f).With(engine::Ease::outCirc))
      .Join(engine::Fade(engine::Ref<engine::CanvasGroup>(group), 1, 0.5f));
}

FIELDS(DialogCommon, btnClose, dlgClose, dlgOpen, isUserCanClose, isCount, Open, Close)
FIELDS(DlgShowTween, tragetObject)

}  // namespace VelGame
