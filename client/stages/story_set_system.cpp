/*
 * Listens for deaths in the story's fight and, once a side has fallen, stops the fire and tells
 * the script, which is waiting for that.
 */
#include "client/stages/story_set_system.h"

#include "client/board/scene/dragon_controller.h"
#include "client/stages/story_set_controller.h"
#include "client/stages/story_set_scene.h"

namespace VelGame {

void StorySetSystem::Init() { memStorySet = MemTableBase::CreateTable<MemStorySet>("MemStroySet"); }

void StorySetSystem::OnStroySetEvent(EEventType type, const GEventArg&) {
  const auto scene = StorySetScene::Instance;
  bool allNPCDie, allPlayerDie;
  // The order counts: the fight is judged after the scene is known to exist.
  if (type != EEventType::DragonMapDead || !scene || !CheckBattleEnd(allNPCDie, allPlayerDie)) return;
  scene->Dragon->SetDragonFire(false);
  scene->storySetController->BattleFinish(allNPCDie, allPlayerDie);
}

bool StorySetSystem::CheckBattleEnd(bool& allNPCDie, bool& allPlayerDie) {
  const auto allDead = [](const MemGamePlay::DragonList& list) {
    // An empty list counts as fallen too, as does an empty slot.
    return std::all_of(list.begin(), list.end(), [](auto& dragon) { return !dragon || dragon->GetIsDead(); });
  };
  const auto dragons = StorySetScene::Instance ? StorySetScene::Instance->memData : nullptr;
  allPlayerDie = dragons && allDead(dragons->playerDragonList);
  allNPCDie = dragons && allDead(dragons->npcDragonList);
  if (!dragons) return true;
  if (!allPlayerDie && !allNPCDie) return false;
  // When both sides have fallen, it is a loss.
  battleResult = allPlayerDie ? Msg::Lost : Msg::Win;
  return true;
}

FIELDS(MemStorySet)

}  // namespace VelGame
