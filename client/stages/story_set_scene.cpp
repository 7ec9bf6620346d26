/*
 * Sets up the story's fight and leads out of it again. OnCreated finds the scene's parts and puts
 * them where the shared systems look for them; OnEnabled then makes the fight's table, loads a
 * stage into StageSystem, starts the script and links the listeners. The script calls back for the
 * player's dragons, and both its end and the skip control lead to JumpToLoadingScene.
 */
#include "client/stages/story_set_scene.h"

#include "client/battle/scenes/npc_controller.h"
#include "client/battle/weapons/bullet_system.h"
#include "client/board/scene/dragon_controller.h"
#include "client/board/scenery/map_controller.h"
#include "client/core/quality_controller.h"
#include "client/core/sound_effect_controller.h"
#include "client/data/data_system.h"
#include "client/data/dragon_system.h"
#include "client/net/client_system.h"
#include "client/stages/panel_stroy_set_dragon_grid_controller.h"
#include "client/stages/select_stage_scene.h"
#include "client/stages/stage_system.h"
#include "client/stages/story_set_controller.h"
#include "client/stages/story_set_system.h"
#include "client/startup/game_loading_scene.h"
#include "client/ui/net_notices.h"
#include "client/ui/ui_system.h"
#include "engine/objects/scene.h"
#include "engine/scene/camera.h"
#include "engine/system/preferences.h"

namespace VelGame {

// Shared by the player's three dragons in this fight.
static constexpr int32_t storyStar = 3, storyLevel = 30;

void StorySetScene::OnCreated() {
  Instance = this;
  Dragon = object().Find<DragonController>();
  Map = object().Find<MapController>();
  Bullet = object().Find<BulletController>();
  SoundEffect = SoundEffectController::instance;
  Quality = object().Find<QualityController>();
  storySetController = object().Find<StorySetController>();
  SceneHooks::dragons = static_cast<SceneDragons*>(Dragon.Get());
  // The systems outlive scenes, so they are pointed at this scene's controllers before InitData
  // and the script work with them.
  DragonSystem::Instance().dragonCtrl = Dragon;
  DragonSystem::Instance().sceneType = DragonSystem::DragonSceneType::StorySetScene;
  StageSystem::Instance().npcController = object().Find<NPCController>();
}

void StorySetScene::InitData() {
  auto& ui = UISystem::Instance();
  ui.Init();
  ui.dragonCameraHeight =
      engine::Camera::Main()->object().WorldPosition().y - Dragon->dragonMapRoot->WorldPosition().y;
  skipTouchController->onClick.Add(this, &StorySetScene::JumpToLoadingScene);
  // Made before the script begins, since the entrances of the dragons and StorySetSystem's verdict
  // rely on it.
  memData = MemTableBase::CreateTable<MemGamePlay>("MemGamePlay");
  memData->memType = MemGamePlay::MemGamePlayType::StorySetScene;
  Dragon->InitStroySetDragon();
  // Stages count from zero, so 49 is the fiftieth.
  constexpr int32_t firstMap = 1000, fiftiethStage = 49;  // whose waves are the raid
  StageSystem::Instance().InitST(firstMap, fiftiethStage);
  // Lowered before the script starts, because its first shot raises it once the lines are told.
  NPCController::playNPCWave = false;
  storySetController->Init();
}

void StorySetScene::OnEnabled() {
  InitData();  // not when it is created: the camera is there only now
  // Linked after InitData, which makes the table. Deaths reach StorySetSystem this way, and
  // without them the second shot would wait for the end of the fight for ever.
  memData->AddListener(&StorySetSystem::Instance(), &StorySetSystem::OnStroySetEvent);
  Player().AddListener(memData.Get(), &MemGamePlay::OnGameDataEvent);
  ClientSystem::Instance().memData->ListenWhileEnabled(this, &StorySetScene::OnGameNetEvent);
}
void StorySetScene::OnDisabled() {
  // The link is cut before the table is deleted, or a later change of the player's data would be
  // sent to a table that is gone.
  Player().RmListener(memData.Get(), &MemGamePlay::OnGameDataEvent);
  memData->Delete();
  // StorySetSystem takes an empty Instance to mean that no story is running.
  Instance = nullptr;
}
void StorySetScene::OnGameNetEvent(EEventType type, const GEventArg& arg) { AnswerNetEvent(type, arg); }

void StorySetScene::OnStarted() {
  BGMController::PlayTrack(3);
  // The name may be left over from a story that a lost connection has cut short.
  auto& scenes = engine::Scenes::Get();
  // A map scene that is still loaded is kept and not loaded twice. Otherwise the exchange below
  // hands over the name and leaves testSceneName empty.
  if (!MapController::sceneName.empty() && scenes.Find(MapController::sceneName)) return;
  MapController::sceneName = std::exchange(Map->testSceneName, "");
  scenes.LoadAdditive(MapController::sceneName);
}

engine::Routine StorySetScene::InitPlayerMainDragon() {
  // The table gets the dragon first and the controller then brings in what the table returned. The
  // script's co_await lasts until that entrance is over.
  const auto dragon = memData->InitOneStroySetDragons({25, storyStar, storyLevel, 1});
  co_await Dragon->IE_CreateEnterDragonForStroySetMain(dragon);
}
engine::Routine StorySetScene::InitPlayerOtherDragon() {
  const auto dragons =
      memData->InitStroySetDragons({{50, storyStar, storyLevel, 3}, {32, storyStar, storyLevel, 5}});
  co_await Dragon->IE_CreateEnterDragonForStroySetOther(dragons);
}

void StorySetScene::JumpToLoadingScene() {
  // The skip control and the end of the script can both come here; the exchange lets the first one
  // through, so the next scene is loaded once.
  if (std::exchange(isOver_, true)) return;
  engine::Preferences::SetInt("EnterStorySet", 0);
  BGMController::PlayTrack(0);
  DragonSystem::Instance().Reset();
  // A stage id of 0 takes this branch. With an id such as 1000, or without login data, the way
  // leads to the loading scene below.
  if (const auto& login = GameLoadingScene::LoadData; login && login->stageStepInfo->stageid() < 1) {
    SelectStageScene::LoadData = login;  // the player has left his map, and then changed the device
    return engine::Scenes::Get().Load("SelectStageScene");
  }
  GameLoadingScene::LoadType = EGameLoadingType::EnterGame;
  engine::Scenes::Get().Load("GameLoadingScene");
}

FIELDS(StorySetScene, supDragonGrid, skipTouchController)

}  // namespace VelGame
