#include "client/services/btn_sr_box_controller.h"

#include "client/board/scene/game_play_scene.h"

namespace VelGame {

void BtnSRBoxController::BeginTime() {
  co_showBox_.Stop();
  co_showBox_ = GamePlayScene::Instance->Start(IE_Show());  // a hidden button can't wait itself
}
void BtnSRBoxController::Show() {
  co_showBox_.Stop();
  SetShown(true);
}
void BtnSRBoxController::SetShown(bool on) {
  object().SetActive(on);
  if (box) box->SetActive(on);
}
engine::Routine BtnSRBoxController::IE_Show() {
  SetShown(false);
  co_await engine::Seconds(300);
  SetShown(true);
}

FIELDS(BtnSRBoxController, box)

}  // namespace VelGame
