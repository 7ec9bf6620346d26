#pragma once
#include "client/config/cfg_mgr.h"
#include "client/core/mem_table.h"
#include "client/proto/msg.pb.h"
#include "engine/objects/routine.h"

namespace VelGame {

class MemDragonMap;

// What a quest asks for: the first number of guaid_param; the second one is how much of it.
enum class EGuideQuestType {
  MergeLitDragon,
  MergeAnySupDragon,
  StageNum,
  FinishMS,
  MergeNumSupDragon,
  HatchEggNum
};

// Where the player is in the tutorial: the step at hand, a row of the table guide_step, and whether its goal
// is met. A quest waits for its reward to be claimed, a lesson leads on at once. GuideSystem owns the one
// table.
//
// Its events:
// - BeginGuide, FinishGuideStep: Ref<MemGuide>
// - GetGuideStepReward: Ref<MemGuide>, std::shared_ptr<Msg::GetGuideRewardResponse>
// - GetGuideStepRewardFail: std::string for the player
// - GuideUpdateNowNum: int32_t; GuideMergeScroll, AllGuideOver, GuideReturn: nothing
class MemGuide : public MemTableBase {
  COMPONENT(MemGuide)
 public:
  int32_t nowGuideStepID = 999;          // until the login brings the true one
  bool isGuideStepFish = false;          // the goal is met
  RecordPtr<Config::guide_step> stData;  // of the step; none beyond the last one
  int32_t nowNum = 0;                    // eggs hatched for a quest that counts them; also a preference

  void InitSTData(int32_t id, bool isFinish);  // at login; starts nothing
  void InitSTData(int32_t id);                 // only the record
  static int32_t GuideMaxStep();
  bool GuideOver() const;

  void InitNowID(int32_t id, bool isFinish);                         // begins that step, or ends the tutorial
  void NextGuide(const Msg::GetGuideRewardResponse* res = nullptr);  // none: the next row
  void FinishGuide();
  void AllGuideOver();  // listens no more

  // --- quests ---
  bool CheckCanGetReward();                       // says why not
  void GetReward(std::function<void()> handler);  // then: once the reward is there; one claim at a time
  void CheckGuideState();                         // the goal may be met already
  bool IsHatchNumQuest() const { return IsQuest(EGuideQuestType::HatchEggNum); }
  int32_t Target() const;  // how much of its kind the quest asks for
  void ChangeNowNum(int32_t num);
  void CheckDragonStep(engine::Ref<MemDragonMap> dragonData);  // one that was just merged
  void CheckGuideSupDragonNum(int32_t num);
  void CheckMergeScroll();

  // Listeners that the play scene adds while the tutorial lasts.
  void OnGamePlayEvent(EEventType type, const GEventArg& arg);
  void OnGameStageEvent(EEventType type, const GEventArg& arg);
  void OnGameDataEvent(EEventType type, const GEventArg& arg);

 private:
  engine::Routine IE_GetReward(std::function<void()> handler);
  bool IsQuest() const;
  bool IsQuest(EGuideQuestType kind) const;

  engine::Running claim_;
};

}  // namespace VelGame
