/*
 * Ends the run on the current map and takes the player to another scene. DlgOpenEvent shows what
 * the reward would be; a tap runs Return, which checks the stage, locks the dialog and starts two
 * routines side by side. PlayAnimation clears the board and then sets isAnimationFinish.
 * EnterSelectStageScene meanwhile talks to the server, waits for that flag and loads the next
 * scene, so the change comes only when both are through.
 */
#include "client/stages/dlg_affirm_back.h"

#include "client/battle/scenes/quick_battle_effect_controller.h"
#include "client/battle/ui/carmera_shock_controllr.h"
#include "client/board/hud/panel_game_play_menu_controller.h"
#include "client/board/hud/show_loot_item_controller.h"
#include "client/board/scene/dragon_map_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/data/item_system.h"
#include "client/net/requests.h"
#include "client/stages/select_stage_scene.h"
#include "client/stages/stage_system.h"
#include "client/ui/curtain_controller.h"
#include "client/ui/ui_system.h"
#include "engine/objects/scene.h"

namespace VelGame {

void DlgAffirmBack::OnCreated() {
  Common().dlgOpen.Add(this, &DlgAffirmBack::DlgOpenEvent);
  OnTap(rewardBtn, this, [this] {
    if (Return()) FlyRewards();
  });
  OnTap(rewardBtn2, this, [this] { Return(); });
}

void DlgAffirmBack::DlgOpenEvent() {
  const auto& stage = *StageSystem::Instance().memData;
  // Without StageStepRes the best stage counts as 0.
  const int32_t best = stage.StageStepRes ? stage.StageStepRes->maxstagenum() : 0;
  rewardAddition->text =
      engine::Format("{0}%", DragonFormula::GetStageReturnReward(stage.StageNum, best).K * 100);

  // The order matters, as the reply's items are paired with these by index. A question mark stays
  // where no item arrives, and items beyond the third are left out.
  const std::array amounts{rewardCoin, rewardExpNum, rewardBreakStoneNum};
  for (auto& amount : amounts) amount->text = "?";
  Request(Msg::ReturnAwardInfo()).Then(this, [amounts](auto reply) {
    for (int i = 0; reply && i < std::min(reply->items_size(), int(amounts.size())); ++i)
      amounts[size_t(i)]->text = engine::Format("x{0:N0}", reply->items(i).num());
  });
}

bool DlgAffirmBack::Return() {
  const auto& stage = *StageSystem::Instance().memData;
  // Only a stage that is still being fought can be left.
  if (stage.result != Msg::Run) {
    SceneHooks::ShowAlert("TEXT_STAGE_ENDING");
    return false;
  }
  // The lock only warns: the tutorial leads here before it has opened the function.
  const bool isEarly = stage.StageNum < firstStageNum;
  // Stage 79 brings the alert and ends here; stage 80 with the function still locked brings the
  // same alert and goes on.
  if (isEarly || !DataSystem::Instance().IsUnlockFunc(Msg::EUFRetrun))
    UISystem::Instance().ShowAlterText(TableFormat("TEXT_BACK_ERROR", firstStageNum));
  if (isEarly) return false;

  // Neither a tap nor the back key may close it now: its routines would end with it.
  mainObject->Hide();
  if (const auto background = object().Find<TouchCloseDlgController>()) background->SetEnabled(false);
  Common().isUserCanClose = false;
  Common().btnClose = nullptr;
  Start(PlayAnimation());
  Start(EnterSelectStageScene());
  return true;
}

// For show only: the items themselves are booked from the server's reply in EnterSelectStageScene.
void DlgAffirmBack::FlyRewards() {
  const auto& scene = *GamePlayScene::Instance;
  const auto fly = [&](Widget icon, Widget target) {
    icon->rect()->SetSize({70, 70});
    scene.showUILoot->CreateObject(icon, target, 15, 0);
  };
  fly(imageGold, scene.GetMainUIGold());
  fly(imageExp, scene.panelMenu->btnMenu);
  fly(imageBreakStone, scene.panelMenu->btnMenu);
}

// It turns round, braces against the wind for a while, and lets that carry it out of the picture.
static void FlyOff(DragonController& dragons, engine::Ref<MemDragonMap> dragon, float delay) {
  if (const auto overlay = dragons.GetDragonUI(dragon)) {
    overlay->SetEnabled(false);
    overlay->object().Hide();
  }
  if (const auto model = dragons.GetDragonMap(dragon)) {
    model->PlayFlyBack(delay);
    // Without a delay the move lasts from second 4 to second 7. Each dragon starts 0.2 seconds
    // after the one before it, so the sixteenth, with a delay of 3, arrives just as
    // PlayAnimation's ten seconds are over.
    engine::MoveTo(model->object(), engine::Axis::z, -16, 3).With(engine::Ease::inQuad).After(4 + delay);
  }
}

engine::Routine DlgAffirmBack::PlayAnimation() {
  auto& scene = *GamePlayScene::Instance;
  // Merging has to stop first, or dragons could still be joined while the loop below sends them
  // off.
  scene.SetStopAutoMergeIE(true);
  scene.StopMerge();
  // The dialog's own picture turns invisible, but the object stays active for its routines.
  object().Find<engine::Image>()->SetAlpha(0);
  StageSystem::Instance().StopStage();
  for (float turn = 0; const auto& dragon : scene.memData->playerDragonList) {
    FlyOff(*scene.Dragon, dragon, turn++ * 0.2f);
  }
  PlayMapAnimation();
  co_await engine::Seconds(10);
  if (const auto shock = CarmeraShockControllr::OfMain()) shock->StopShock();
  isAnimationFinish = true;
}

void DlgAffirmBack::PlayMapAnimation() {
  QuickBattleEffectController::RushMap();
  GamePlayScene::QuickBattleEffect->PlayEffect();
}

engine::Routine DlgAffirmBack::EnterSelectStageScene() {
  // Shared, because SelectStageScene::LoadData holds on to it after this routine has ended.
  const auto login = std::make_shared<GameMainScene::GameMainLoginMsgData>();
  Msg::PlayerLogin1 first;
  Msg::PlayerLogin2 second;
  first.set_playerid(Player().playerID);
  second.set_playerid(Player().playerID);

  isMsgFinish = false;
  // The reward is booked with this reply, whatever becomes of the logins after it.
  const auto returned = co_await Request(
      Msg::StageReturn(), [](auto& reply) { ItemSystem::Instance().ExecItems(reply.itemret()); });
  // Each request goes out only if the one before it was answered, so loginRes2 stands for the
  // success of the whole chain. Without it LoadData is left alone and GameMainScene is loaded.
  if (returned) login->loginRes1 = co_await Request(first);
  if (login->loginRes1) login->loginRes2 = co_await Request(second);
  if (login->loginRes2) SelectStageScene::LoadData = login;
  isMsgFinish = true;

  while (!isAnimationFinish) co_await engine::NextFrame();
  // Awaited, so that loading the scene doesn't cut the fade short.
  if (const auto curtain = CurtainController::instance) co_await curtain->IE_PlayFadeIn();
  // After a refusal the dragons are gone all the same: a new login finds where the player stands.
  engine::Scenes::Get().Load(login->loginRes2 ? "SelectStageScene" : "GameMainScene");
}

FIELDS(DlgAffirmBack, rewardAddition, rewardCoin, rewardExpNum, rewardBreakStoneNum, rewardBtn, rewardBtn2,
       mainObject, imageGold, imageExp, imageBreakStone)

}  // namespace VelGame
