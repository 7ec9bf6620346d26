/*
 * Leads a quick battle from the counter on the board to its result. A tap on the counter opens
 * DlgQuickBattle, whose Confirm checks the count and the stage, starts the effect and spends one.
 * The result dialog draws from resultData, which has to be set before it is enabled. It also
 * copies the reward box into the player's data, and closes once the box has been claimed.
 */
#include "client/stages/quick_battle_dialogs.h"

#include "client/battle/scenes/quick_battle_effect_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/core/sound_effect_controller.h"
#include "client/data/data_system.h"
#include "client/data/graduate_school.h"
#include "client/data/item_system.h"
#include "client/net/requests.h"
#include "client/services/dlg_save_reward_box.h"
#include "client/stages/stage_system.h"
#include "client/ui/dt_tweens.h"

namespace VelGame {

// --- UIQuickBattleTips ---

void UIQuickBattleTips::OnStarted() {
  Player().AddListener(this, &UIQuickBattleTips::OnGameEvent);
  OnTap(touch, this, [] { OpenDlg<DlgQuickBattle>(); });
  ShowLeft();
}
void UIQuickBattleTips::OnGameEvent(EEventType type, const GEventArg& arg) {
  // Other events arrive here too, and their first argument may be of another type, so the pointer
  // is tested before it is read.
  const auto* changed = arg.Get<EPlayerResType>(0);
  if (type == EEventType::UpdatePlayerRes && changed && *changed == EPlayerResType::QuickBattleCount)
    ShowLeft();
}
void UIQuickBattleTips::ShowLeft() {
  // InitCount can show the button but doesn't hide it, so zero has to be dealt with here.
  if (const auto left = int32_t(Player().GetRes(EPlayerResType::QuickBattleCount)); left > 0)
    InitCount(left);
  else
    object().Hide();
}
void UIQuickBattleTips::InitCount(int32_t left) {
  count->text = std::to_string(left);
  if (left > 0) object().Show();
}

// --- DlgQuickBattle ---

void DlgQuickBattle::InitView() {
  time = GraduateSchool::QuickBattleSeconds();
  txtTime->text = engine::TimeText(time);
}

void DlgQuickBattle::Confirm() {
  const auto& stage = *StageSystem::Instance().memData;
  if (!Player().EnoughRes(EPlayerResType::QuickBattleCount, 1))
    return SceneHooks::ShowAlert("TEXT_QUICKBATTLE_COUNT_ERR");
  if (stage.StageNum < GameCfg::StageChapterStep || !stage.StageStepRes ||
      stage.StageStepRes->maxstagenum() < 1)
    return SceneHooks::ShowAlert("TEXT_QUICKBATTLE_STAGE_NUM");
  // A stage that is ending can't be stopped: it would move the player on in the middle of the rush.
  if (stage.result != Msg::Run) return SceneHooks::ShowAlert("TEXT_STAGE_ENDING");
  GamePlayScene::QuickBattleEffect->StartEffect();
  Player().CostRes(EPlayerResType::QuickBattleCount, 1);
  Close();
}

void DlgQuickBattle::PlayMapAnimation() { QuickBattleEffectController::RushMap(); }

// --- DlgQuickBattleResult ---

void DlgQuickBattleResult::OnEnabled() {
  // Placeholders come first: without resultData, InitData returns at once and the question marks
  // stay.
  ClearData();
  InitData();
  SoundEffectController::PlaySound(openAudioClip);
}

void DlgQuickBattleResult::ClearData() {
  ClearRows(content);
  textTime->text = "??:??:??";
  for (auto& text : textStageNum) text->text = "??";
  Player().isSRBoxNewMark = false;
}

void DlgQuickBattleResult::InitData() {
  if (!resultData) return;
  cells_ = ShowItems(content, itemGrid, resultData->srbox().items());
  SetTime();
  SetStageNum();
  *Player().extInfo.mutable_srbox() = resultData->srbox();
}

void DlgQuickBattleResult::SetTime() {
  textTime->text = engine::TimeText(GraduateSchool::QuickBattleSeconds());
}
void DlgQuickBattleResult::SetStageNum() {
  if (!resultData) return;
  // Stages are sent counting from 0 and shown from 1, so 41 reads as 42. Widening to 64 bits first
  // keeps the addition from overflowing.
  textStageNum.at(0)->text = std::to_string(int64_t(resultData->offlinereward().offstagenum()) + 1);
  textStageNum.at(1)->text = std::to_string(int64_t(resultData->offlinereward().nowstagenum()) + 1);
}

void DlgQuickBattleResult::InitOfflineRewardTween() {
  constexpr float delay = 0.85f;
  InitData();
  if (!resultData) return;
  // InitData has just filled cells_. The items start 0.2 seconds apart after the common delay, the
  // third at 0.85 + 0.4 = 1.25. The stage number starts to roll along with the first item.
  for (size_t i = 0; i < cells_.size(); ++i) cells_[i]->ShowTween(float(i) * 0.2f + delay);
  const auto& jump = resultData->offlinereward();
  auto& number = textStageNum.at(1)->object().Need<DTScrollNum>();
  number.SetNum(float(jump.offstagenum()) + 1, float(jump.nowstagenum()) + 1).After(delay);
}

void DlgQuickBattleResult::OnReward() {
  Request(Msg::ReceiveSRBox(), &DlgSaveRewardBox::TakeBox).Then(this, [this](auto reply) {
    // Without a reply the dialog stays open, so the player can tap the button again.
    if (reply) Close();
  });
}

FIELDS(UIQuickBattleTips, touch, count)
FIELDS(DlgQuickBattle, txtTime, btn)
FIELDS(DlgQuickBattleResult, textTime, textStageNum, content, itemGrid, btnReward, openAudioClip)

}  // namespace VelGame
