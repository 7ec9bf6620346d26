/*
 * Creates the guide record that the gates read, and switches the scene's merge area if there is
 * one.
 */
#include "client/tutorial/guide_system.h"

#include "client/board/scene/game_play_scene.h"
#include "client/core/game_cfg.h"

namespace VelGame {

void GuideSystem::Init() { memData = MemTableBase::CreateTable<MemGuide>("MemGuide"); }

// At the configured step itself the gate is still shut.
bool GuideSystem::IsShowAutoMerge() const { return Step() > GameCfg::ShowAutoMergeCountGuideID; }

void GuideSystem::ShowMergeArea(bool isShow) {
  if (GamePlayScene::Guide && GamePlayScene::Guide->mergeArea)
    GamePlayScene::Guide->mergeArea->SetActive(isShow);
}

}  // namespace VelGame
