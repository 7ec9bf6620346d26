/*
 * Sets up and takes down what the tower and arena fights share. Publish finds the scene's
 * controllers, sets live and creates the table of dragons; OnEnabled and OnStarted use these, so
 * it has to run before them. During a fight each late frame goes to the judge. ReturnToBoard loads
 * the loading scene, and OnDisabled drops the table and clears live.
 */
#include "client/battle/scenes/fight_scene.h"

#include "client/battle/scenes/fight_grids.h"
#include "client/battle/scenes/fight_system.h"
#include "client/battle/weapons/bullet_system.h"
#include "client/board/scene/dragon_controller.h"
#include "client/board/scenery/map_controller.h"
#include "client/core/quality_controller.h"
#include "client/core/sound_effect_controller.h"
#include "client/data/data_system.h"
#include "client/net/client_system.h"
#include "client/startup/game_loading_scene.h"
#include "client/ui/net_notices.h"
#include "client/ui/ui_system.h"
#include "engine/objects/scene.h"
#include "engine/scene/camera.h"

namespace VelGame {

// --- coming ---

void FightScene::LoadScene(std::string name) {
  engine::Scenes::Get().Load(std::move(name));
  // The sky is added to the fight's scene, so it comes second.
  engine::Scenes::Get().LoadAdditive("StarrySkyScene");
}

void FightScene::Publish(DragonSystem::DragonSceneType sceneType) {
  live = this;
  Dragon = object().Find<DragonController>();
  Map = object().Find<MapController>();
  Bullet = object().Find<BulletController>();
  Quality = object().Find<QualityController>();
  SoundEffect = SoundEffectController::instance;
  SceneHooks::dragons = static_cast<SceneDragons*>(Dragon.Get());
  DragonSystem::Instance().dragonCtrl = Dragon;
  DragonSystem::Instance().sceneType = sceneType;
  memData = MemTableBase::CreateTable<MemGamePlay>("MemGamePlay");
  memData->memType = MemGamePlay::MemGamePlayType::BattleScene;
}

void FightScene::OnEnabled() {
  Player().AddListener(memData.Get(), &MemGamePlay::OnGameDataEvent);
  ClientSystem::Instance().memData->ListenWhileEnabled(this, &FightScene::OnGameNetEvent);
}
void FightScene::OnGameNetEvent(EEventType type, const GEventArg& arg) { AnswerNetEvent(type, arg); }

void FightScene::OnStarted() {
  auto& ui = UISystem::Instance();
  ui.Init();
  // The camera's height above the dragons' root: with the camera at 12 and the root at 2 it is 10.
  ui.dragonCameraHeight =
      engine::Camera::Main()->object().WorldPosition().y - Dragon->dragonMapRoot->WorldPosition().y;
  BGMController::PlayTrack(1);
}

// --- a fight ---

void FightScene::SetAuras(const std::vector<int32_t>& playerIDs, const std::vector<int32_t>& enemyIDs) {
  // Bonuses come in hundredths of a percent: 1500 becomes 0.15. The cast comes first, since
  // whole-number division would turn 1500 into 0.
  const auto share = [](int32_t bonus) { return float(bonus) / 100 / 100; };
  const auto player = DataSystem::Instance().CampTeamBuff(CampsOf(playerIDs));
  const auto enemy = DataSystem::Instance().CampTeamBuff(CampsOf(enemyIDs));
  auto& dragons = DragonSystem::Instance();
  dragons.playDragonDPSAura = share(player.addAtkPer);
  dragons.playDragonHPAura = share(player.addHpPer);
  dragons.npcDragonDPSAura = share(enemy.addAtkPer);
  dragons.npcDragonHPAura = share(enemy.addHpPer);
}

void FightScene::RemoveAllOldDragons() {
  // The braces copy both lists, so removing a dragon from the table doesn't disturb the loop over
  // them.
  for (const auto& side : {memData->npcDragonList, memData->playerDragonList})
    for (auto dragon = side.rbegin(); dragon != side.rend(); ++dragon) memData->RemoveMemDataEvent(*dragon);
}

void FightScene::ShowTitle(const std::string& title) {
  textTitle->text = title;
  // Hides the parent, so whatever else stands around the text goes with it.
  textTitle->object().Parent()->SetActive(!title.empty());
}

void FightScene::OnLateFrame() { Judge().AfterFrame(); }

// A caller that waits for this routine goes on only after the 1.5 seconds and the close.
engine::Routine FightScene::IE_ShowResult(engine::Ref<Dialog> dialog) {
  dialog->Common().Open();
  co_await engine::Seconds(1.5f);
  dialog->Close();
}

// --- going ---

void FightScene::MakeExit(Dialog& dialog, std::function<void()> leave) {
  auto& common = dialog.Common();
  // Drops the handlers added so far, or a tap would run them as well as `leave`. One added later
  // would stay, so call this after the dialog has wired its button.
  common.btnClose->clicked.RemoveAll();
  OnTap(common.btnClose, &dialog, std::move(leave));
  common.isUserCanClose = false;
  if (const auto background = dialog.object().Find<TouchCloseDlgController>())
    dialog.object().Remove(*background);
}

void FightScene::ReturnToBoard() {
  // Read before the load, as OnDisabled resets DragonSystem when this scene goes. Any type but the
  // arena returns to the tower.
  const bool isArena = DragonSystem::Instance().sceneType == DragonSystem::DragonSceneType::ArenaScene;
  GameLoadingScene::LoadType =
      isArena ? EGameLoadingType::ArenaBackScene : EGameLoadingType::BattleChallengeTowerBackScene;
  BGMController::PlayTrack(0);
  engine::Scenes::Get().Load("GameLoadingScene");
}

void FightScene::OnDisabled() {
  // The listener is removed while the table still exists, then the table is deleted. The net
  // listener needs no line here, as it was added only for the time this component is enabled.
  Player().RmListener(memData.Get(), &MemGamePlay::OnGameDataEvent);
  memData->Delete();
  // From here on FightGrid::LineUp returns at once instead of reaching for the deleted table.
  live = nullptr;
  DragonSystem::Instance().Reset();
}

// Dragon and memData are left out, since Publish fills them.
FIELDS(FightScene, npcDragonGrid, playerDragonGrid, litDragonMoveArea, supDragonMoveArea, textTitle)

}  // namespace VelGame
