// Achievements: standing goals, each with a reward.
#pragma once
#include "client/services/goal_row.h"
#include "client/ui/dialog.h"

namespace VelGame {

// One achievement's row, with its stage and reward. The list claims it.
class AchievementListItem : public GoalListItem {
  COMPONENT(AchievementListItem)
 public:
  engine::Ref<engine::Object> icon1, icon2;  // before and after the claim
  engine::Ref<engine::Text> Level;
  engine::Ref<engine::Object> rewardObj;  // the look of a running one
  engine::Ref<engine::Object> itemsObj;   // the reward
  engine::Ref<engine::Image> itemImg;
  engine::Ref<engine::Text> itemNum;
  engine::Ref<engine::Image> uiBlinkImg, ImageBar;  // they flash at the claim
  engine::Sequence seq;

  void InitView(int32_t id, int32_t stage, int32_t num, int32_t needNum, int32_t status,
                const Msg::ItemEntity& item);
  static void setItemImage(engine::Ref<engine::Image> image, int32_t itemId);
  void ShowUpdateEffect();  // begins seq
};

// Lists what the server reports at each opening and after each claim, and keeps the menu's red dot in step.
class DlgAchievementList : public Dialog {
  COMPONENT(DlgAchievementList)
 public:
  static constexpr std::string_view DlgName = "DlgAchievementList";
  engine::Ref<engine::Object> scrollviewContent, scrollviewItem;

  static int32_t GetShowLootNum(int32_t nowNum) { return nowNum < 20 ? nowNum : nowNum <= 50 ? 20 : 25; }

 protected:
  void OnEnabled() override { Start(GetAchievements()); }

 private:
  engine::Routine GetAchievements();
  void SetListviewData(const google::protobuf::RepeatedPtrField<Msg::AchievementEntity>& records);
  void ShowUpdateEffect(AchievementListItem& row, int32_t id);
  engine::Routine ReceiveRewards(int32_t achievementId);
  void FlyGems(engine::Ref<engine::Object> from, int32_t num);
  void CreateObject(engine::Object& source, engine::Ref<engine::Object> target, int32_t num, float delayTime);

  std::map<int32_t, engine::Ref<engine::Object>> achievements_;  // where each one's reward is shown
};

// A banner that says that an achievement was reached.
class DlgFinishAchievement : public Dialog {
  COMPONENT(DlgFinishAchievement)
 public:
  static constexpr std::string_view DlgName = "DlgFinishAchievement";
  void ShowNewRecord() { ShowForAWhile(); }
};

}  // namespace VelGame
