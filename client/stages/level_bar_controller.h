// The strip of stage numbers at the top of the play scene.
#pragma once
#include "client/data/mem_stage_chapter.h"
#include "engine/ui/ui_tweens.h"

namespace VelGame {

// One stage: its number, how far it is, and whether a boss waits there.
class LevelBarItemController : public engine::InterfacePart {
  COMPONENT(LevelBarItemController)
 public:
  engine::Ref<engine::Object> bossBg, bossIco, FinalLevelIco;
  engine::Ref<engine::Text> levelTxt, levelTexBg;
  engine::Ref<engine::Image> stageProgressBg;

  void init(int32_t stage);
  void SetProgress(float part) { stageProgressBg->fill = part; }  // 0 to 1
  void SetScale(float scale) { object().SetScale(scale); }
  int32_t level() const { return level_; }

 private:
  int32_t level_ = 0;
};

// Shows the running stage between its neighbours, fills it as enemies die, and slides on by one place when
// the stage changes. It only listens to the stage table. While a slide runs, nothing else moves the bar.
class LevelBarController : public engine::InterfacePart {
  COMPONENT(LevelBarController)
 public:
  static constexpr size_t slotCount = 7, now = 3;  // the running stage stands in the middle
  static constexpr float actionTime = 0.15f;       // of a slide

  engine::Ref<LevelBarItemController> itemController;  // template
  engine::Ref<engine::Object> itemParent, viewRoot;
  std::vector<engine::Vec2> itemPosConfig;  // by slot
  std::vector<float> itemScaleConfig;

  void InitMemStage(engine::Ref<MemStageChapter> memData);
  int32_t currLevel() const { return currLevel_; }
  engine::Ref<LevelBarItemController> Item(size_t slot) const { return itemList_.at(slot); }

  void LevelNextAnim();
  void LevelPrevAnim();
  void GoNextLevel(int32_t count);  // that many slides; of a long run only the last twenty are seen
  void GoBackFiveLevel();           // all the way to stage 1
  bool IsBossStage() const { return currLevel_ % 10 == 0; }
  void ShowRootView() { viewRoot->Show(); }
  void HideRootView() { viewRoot->Hide(); }

  void InitLevelItems(engine::Ref<MemStageChapter> memData);
  void AddOneItem(int32_t level, size_t slot);  // not where one is, nor for a stage that doesn't exist
  void InitStagePercent(
      bool ifShowBar);  // counts the enemies anew; true also empties the running stage's bar
  void InitSetStagePercent(size_t slot) { SetProgress(slot, 1); }
  void HideStagePercent(size_t slot) { SetProgress(slot, 0); }
  void UpdateStagePercent();  // one more has died
  void OnGameEvent(EEventType type, const GEventArg& arg);

  // For a developer's buttons.
  void test1() { LevelNextAnim(); }
  void test2() { LevelPrevAnim(); }
  void test3() { GoBackFiveLevel(); }

 protected:
  void OnFrame() override;

 private:
  using Items = std::array<engine::Ref<LevelBarItemController>, slotCount>;
  void SetProgress(size_t slot, float part);
  void Slide(int32_t by);

  engine::Ref<MemStageChapter> memStage_;
  Items itemList_;
  int32_t currLevel_ = 0;
  engine::Sequence slide_;
  int32_t autoMoveNextCount_ = 0, autoMoveBackCount_ = 0;  // slides still to come
  float actionTimeScale_ = 1;
  int32_t totalEnemyCount_ = 0, dieEnemyCount_ = 0;
};

}  // namespace VelGame
