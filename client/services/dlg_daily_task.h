// The day's tasks, and the four boxes that their points open.
#pragma once
#include "client/services/goal_row.h"
#include "client/ui/dialog.h"

namespace VelGame {

// One task's row, with the points that it brings. The dialog binds its button.
class DailyTaskItem : public GoalListItem {
  COMPONENT(DailyTaskItem)
 public:
  engine::Ref<engine::Text> ptNum;
  engine::Ref<engine::Object> goObj;  // the look of a running one

  void InitView(int32_t id, int32_t num, int32_t needNum, int32_t status, int32_t pt);
};

// The glow that turns behind a box that can be opened.
class DailyTaskBoxLight : public engine::Component {
  COMPONENT(DailyTaskBoxLight)
 protected:
  void OnEnabled() override;
  void OnDisabled() override { seq_.Kill(); }

 private:
  engine::Tween seq_;
};

// Shows what the server reports at each opening and after each claim, and keeps the menu's red dot in step.
class DlgDailyTask : public Dialog {
  COMPONENT(DlgDailyTask)
 public:
  static constexpr std::string_view DlgName = "DlgDailyTask";
  engine::Ref<engine::Object> scrollviewContent, scrollviewItem;
  engine::Ref<engine::Text> totalPtText, nowPtText;
  engine::Ref<engine::Object> box10, box20, box25, box30;  // boxes 1 to 4, each with a text for its points
  engine::Ref<engine::Object> programBar;
  std::vector<engine::PictureName> boxImages;           // ready, not reached, opened
  engine::Ref<engine::Object> LightContent, LightItem;  // lies where the boxes' parent does; a glow

  static float BarFraction(int32_t pt);

 protected:
  void OnCreated() override;
  void OnEnabled() override { Start(GetDailyTasks()); }
  void OnDisabled() override { engine::DestroyChildren(*LightContent); }

 private:
  using BoxStates = std::array<int32_t, 4>;  // 1: opened

  engine::Routine GetDailyTasks();
  void SetListviewData(const google::protobuf::RepeatedPtrField<Msg::DailyTaskEntity>& records);
  void GoTo(int32_t taskId);
  engine::Routine ReceiveRewards(int32_t taskId);

  engine::Ref<engine::Object> Box(int32_t boxId) const {
    return std::array{box10, box20, box25, box30}.at(size_t(boxId - 1));
  }
  void SetBoxesData(const Msg::PlayerDailyTaskResponse& reply);
  void SetBoxImage(BoxStates states);
  bool SetBoxImageDetail(engine::Object& box, int32_t boxStatus, int32_t boxIndex);  // true: it is ready
  void ClickBoxEvent(int32_t boxId);
  engine::Routine ReceiveBoxRewards(int32_t boxId);

  int32_t nowPt_ = 0;
  BoxStates boxStatus_{};  // a box counts as opened from the tap on
  bool haveWaitReceivedPt_ = false;
  engine::Tween bar_;
};

}  // namespace VelGame
