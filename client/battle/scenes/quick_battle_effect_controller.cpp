/*
 * Plays the rush of a quick battle while the server works out how far it leads, then takes the
 * stage there. IE_QuickBattle stops the running stage, speeds up map and cameras, and awaits the
 * reply after the effect has played. Every way out of it begins a stage again: the old one if the
 * request failed, else the one reached. PlayEffect and StopEffect work as a pair on the map's
 * speed.
 */
#include "client/battle/scenes/quick_battle_effect_controller.h"

#include "client/battle/ui/carmera_shock_controllr.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scenery/camera_controller.h"
#include "client/board/scenery/map_block_move_controller.h"
#include "client/core/sound_effect_controller.h"
#include "client/data/data_system.h"
#include "client/net/requests.h"
#include "client/stages/level_bar_controller.h"
#include "client/stages/quick_battle_dialogs.h"
#include "client/stages/stage_system.h"
#include "client/ui/dlg_locked_screen.h"
#include "client/ui/drag_controller.h"

namespace VelGame {

namespace {
// While it lives the game takes no finger and shows no wait screen.
struct Cutscene {
  Cutscene() { Hold(true); }
  // Gives input and wait screen back on every way out of the coroutine, the early return included.
  ~Cutscene() { Hold(false); }
  static void Hold(bool on) {
    QuickBattleEffectController::SetInput(!on);
    DlgLockedScreen::isShowLock = !on;
  }
};
}  // namespace

void QuickBattleEffectController::SetInput(bool isTouch) {
  DragController::isCanDrag = TouchController::isCanTouch = isTouch;
}

void QuickBattleEffectController::StartEffect() { Start(IE_QuickBattle()); }

engine::Routine QuickBattleEffectController::IE_QuickBattle() {
  const Cutscene cutscene;
  auto& stages = StageSystem::Instance();
  const auto goOnAt = [&](int32_t stageNum) {
    // The jump sets the stage number, and has to come before the stage begins.
    stages.JumpToStageChapterEvent(stages.memData->StageStepRes, stageNum);
    stages.BeginStage();
  };
  stages.StopStage();
  const auto asked = Request(Msg::QuickBattle());
  co_await engine::Seconds(3);
  PlayEffect();
  co_await engine::Seconds(5);

  // A late reply keeps the effect running until it is there.
  const auto reply = co_await asked;
  if (!reply) {  // the server has not counted it
    StopEffect();
    // Gives the player the try back, and the stage goes on where it stood.
    Player().AddRes(EPlayerResType::QuickBattleCount, 1);
    co_return goOnAt(stages.memData->StageNum);
  }
  // Beyond the map's end it leads only as far as the player has been: there may be no enemies for more.
  const auto& step = stages.memData->StageStepRes;
  const int32_t farthest =
      std::max({GameCfg::StageMaxLevel - 1, stages.memData->StageNum, step ? step->maxstagenum() : 0});
  // With StageMaxLevel 500 and the player at 480, farthest is at least 499; a reply of 620 is cut
  // to 499.
  const int32_t reached = std::clamp(reply->offlinereward().nowstagenum(), 0, farthest);
  GamePlayScene::Instance->levelBarController->GoNextLevel(
      reached - std::clamp(reply->offlinereward().offstagenum(), 0, reached));
  co_await engine::Seconds(1);
  StopEffect();
  co_await engine::Seconds(2);

  // The callback refers to locals of this coroutine, which stay alive because it waits here.
  co_await stages.IE_FetchStep(reached, [&] { goOnAt(reached); });
  // Filled before it opens, so that it doesn't come up without its result.
  if (const auto result = GetDlg<DlgQuickBattleResult>()) result->SetResutl(*reply);
  OpenDlg<DlgQuickBattleResult>();
}

// Shows the look alone: no request is sent, and the stage stays stopped afterwards.
engine::Routine QuickBattleEffectController::IE_Test() {
  co_await engine::NextFrame();
  StageSystem::Instance().StopStage();
  PlayEffect();
  co_await engine::Seconds(5);
  StopEffect();
}

// --- the look ---

void QuickBattleEffectController::PlayEffect() {
  const auto map = CameraController::mapSceneController;
  if (!map) return;
  effectObject->Show();
  SoundEffectController::PlaySound(rushClip);
  // StopEffect divides by the same factor, so each call needs exactly one of the other: at a
  // factor of 4 a speed of 10 goes to 40 and back. The factor must not be 0.
  map->targetSpeed *= mapSpeedBase;
  MoveCameras(-2.5f);
}

void QuickBattleEffectController::StopEffect() {
  const auto map = CameraController::mapSceneController;
  if (!map) return;
  map->targetSpeed /= mapSpeedBase;
  // Brings the cameras back to z = 0, from the -2.5 that PlayEffect sent them to.
  MoveCameras(0);
  effectObject->Hide();
}

void QuickBattleEffectController::MoveCameras(float z) {
  for (const auto& camera : {dragonCamera, TopCamera})
    engine::MoveTo(camera->object(), engine::Axis::z, z, 2);
}

void QuickBattleEffectController::RushMap() {
  // Set from moveSpeed rather than multiplied, so repeated calls don't add up.
  if (const auto map = CameraController::mapSceneController) map->targetSpeed = map->moveSpeed * 2.f;
  if (const auto shock = CarmeraShockControllr::OfMain()) shock->ReturnBackShockLoop();
}

FIELDS(QuickBattleEffectController, mapSpeedBase, dragonCamera, TopCamera, effectObject, rushClip)

}  // namespace VelGame
