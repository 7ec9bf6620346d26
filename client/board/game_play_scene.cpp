/*
 * Publishes the scene it belongs to through the static Instance as soon as that is created.
 * Everything else does nothing or answers with false or a zero vector; GetOneEmptyId leaves both
 * of its output arguments as the caller set them.
 */
#include "client/board/game_play_scene.h"

namespace VelGame {

void GamePlayScene::OnCreated() { Instance = this; }
void GamePlayScene::OnEnabled() {}
void GamePlayScene::OnStarted() {}
void GamePlayScene::OnDisabled() {}
bool GamePlayScene::GetOneEmptyId(int32_t&, engine::Vec3&) { return false; }
void GamePlayScene::ResetOnePosInGridState(int32_t) {}
engine::Vec3 GamePlayScene::GetPosInDragonRoot(int32_t) { return engine::Vec3(0); }
engine::Vec3 GamePlayScene::GetSupDragonPos() { return engine::Vec3(0); }
void GamePlayScene::AddMergeJumpEffect(engine::Ref<MemDragonMap>) {}
void GamePlayScene::StopMerge() {}
void GamePlayScene::BeginMerge() {}
void GamePlayScene::OpenBossWarning(engine::Ref<MemStageChapter>) {}
void GamePlayScene::PlayGoldSound() {}

FIELDS(GamePlayScene)

}  // namespace VelGame
