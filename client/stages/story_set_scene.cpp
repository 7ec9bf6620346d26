#include "client/stages/story_set_scene.h"

#include "client/core/sound_effect_controller.h"
#include "client/data/dragon_system.h"
#include "client/startup/game_loading_scene.h"
#include "engine/objects/scene.h"
#include "engine/system/preferences.h"

namespace VelGame {

void StorySetScene::JumpToLoadingScene() {
  engine::Preferences::SetInt("EnterStorySet", 0);
  BGMController::PlayTrack(0);
  GameLoadingScene::LoadType = EGameLoadingType::EnterGame;
  DragonSystem::Instance().Reset();
  engine::Scenes::Get().Load("GameLoadingScene");
}

FIELDS(StorySetScene)

}  // namespace VelGame
