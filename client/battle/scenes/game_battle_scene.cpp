/*
 * Fields one floor of the challenge tower and follows its outcome through to the list of floors.
 * What to fight is read from the statics LoadType and LoadData, which must be set before the scene
 * starts or is reloaded. BattleFinish starts IE_Victory or IE_Defeat; each waits, reports, shows a
 * dialog if the server replied, and ends in JumpToLoadingScene.
 */
#include "client/battle/scenes/game_battle_scene.h"

#include "client/arena/dlg_challenge_tower.h"
#include "client/arena/fight_result_dialogs.h"
#include "client/battle/scenes/fight_system.h"
#include "client/board/scene/dragon_controller.h"
#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/data/item_system.h"
#include "client/devtools/battle_designer_ctrl.h"
#include "client/net/requests.h"

namespace VelGame {

FightJudge& GameBattleScene::Judge() const { return BattleSystem::Instance(); }

void GameBattleScene::OnCreated() {
  Instance = this;
  Publish(DragonSystem::DragonSceneType::BattleScene);
  memData->AddListener(&BattleSystem::Instance(), &BattleSystem::OnGameBattleEvent);
}

void GameBattleScene::OnStarted() {
  FightScene::OnStarted();
  if (HasFloor()) {
    // Puts the table back to Run and the clock to 0 before the dragons are set up.
    BattleSystem::Instance().Reset();
    Field(*LoadData);
  }
  if (battleDesignerCtrl->debugMode && battleDesignerCtrl->battleType == EGameBatleType::ChallengeTower)
    Field(battleDesignerCtrl->GetData());
}

void GameBattleScene::OnDestroyed() {
  // Statics outlive the scene; left as they are, they would field this floor again in the next
  // one.
  LoadData.reset();
  LoadType = EGameBatleType::Null;
}

// --- lining up ---

void GameBattleScene::ReloadChallengeTower() {
  if (!HasFloor()) return;
  BattleSystem::Instance().Reset();
  RemoveAllOldDragons();
  Field(*LoadData);
  // The fight before ended with the fire switched off.
  Dragon->SetDragonFire(true);
}

void GameBattleScene::InitAuraInfo(const ChallengeTowerData& data) {
  SetAuras(IdsOf(data.playerCfg), IdsOf(data.enemyCfg));
}

void GameBattleScene::Field(const ChallengeTowerData& data) {
  InitAuraInfo(data);
  memData->InitGameBattleDragons(data);
  Dragon->InitBattleDragon();
  // A level of 0 or less gets an empty title.
  ShowTitle(data.challengeLevel > 0 ? TableFormat("TEXT_TOWER_FLOOR_N", data.challengeLevel) : "");
}

// --- the outcome. A refused report shows no result, and leads to the list all the same. ---

void GameBattleScene::BattleFinish(bool allNPCDie, bool allPlayerDie) {
  // A double knockout goes to defeat, as in the judge's own verdict.
  if (LoadType == EGameBatleType::ChallengeTower)
    Start(allNPCDie && !allPlayerDie ? IE_Victory() : IE_Defeat());
}

engine::Routine GameBattleScene::IE_Victory() {
  co_await engine::Seconds(pauseAfterFight);
  if (!LoadData) co_return;
  Msg::ChallengeTowerPassLevel report;
  report.set_passlevel(LoadData->challengeLevel);
  // Books the items and takes the tower level from the reply rather than counting it up here.
  const auto reply = co_await Request(report, [](auto& passed) {
    ItemSystem::Instance().ExecItems(passed.itemexecret());
    Player().SetRes(EPlayerResType::ChallengeTowerLevel, passed.nowlevel());
  });
  if (reply) {
    const auto result = GetDlg<DlgBattleSuccess>();
    // Reads the floor from the report, which belongs to this coroutine; LoadData may have changed
    // while the reply was on its way.
    result->InitData(report.passlevel());
    co_await IE_ShowResult(result);
  }
  co_await engine::EndOfFrame();
  JumpToLoadingScene(reply ? reply->nowlevel() : -1);
}

engine::Routine GameBattleScene::IE_Defeat() {
  co_await engine::Seconds(pauseAfterFight);
  // Without a floor nothing is reported, and the list still opens.
  if (LoadData && co_await Request(Msg::ChallengeTowerFail()))
    co_await IE_ShowResult(GetDlg<DlgBattleFailed>());
  co_await engine::EndOfFrame();
  JumpToLoadingScene(-1);
}

void GameBattleScene::JumpToLoadingScene(int32_t forceUpdateIdx) {
  // -1 stands for no floor to update, as after a defeat or a refused report.
  if (forceUpdateIdx != -1) GetDlg<DlgChallengeTower>()->AddForceUpdateIdx(forceUpdateIdx);
  ShowTitle("");
  OpenDlg<DlgChallengeTower>();
}

FIELDS(GameBattleScene, battleDesignerCtrl)

}  // namespace VelGame
