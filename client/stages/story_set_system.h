// How far the story has come, and how its fight ends.
#pragma once
#include "client/core/mem_table.h"
#include "client/core/singleton.h"
#include "client/proto/msg.pb.h"

namespace VelGame {

class MemStorySet : public MemTableBase {
  COMPONENT(MemStorySet)
 public:
  int32_t shotId = 1;  // 1: the raid is told, 2: the fight, 3: the eggs come down; above: it is over
};

// Ends the story's fight as soon as one side has fallen.
class StorySetSystem : public Singleton<StorySetSystem> {
 public:
  engine::Ref<MemStorySet> memStorySet;
  Msg::EStageState battleResult = Msg::Run;

  void Init() override;
  void OnStroySetEvent(EEventType type, const GEventArg& arg);
  bool CheckBattleEnd(bool& allNPCDie, bool& allPlayerDie);
};

}  // namespace VelGame
