#include "client/stages/select_stage_scene.h"

#include "client/core/sound_effect_controller.h"
#include "client/startup/game_loading_scene.h"
#include "engine/objects/scene.h"

namespace VelGame {

void SelectStageScene::OnStarted() {
  GameLoadingScene::LoadData = LoadData;
  GameLoadingScene::LoadType = EGameLoadingType::EnterGame;
  BGMController::PlayTrack(0);
  engine::Scenes::Get().Load("GameLoadingScene");
}

FIELDS(SelectStageScene)

}  // namespace VelGame
