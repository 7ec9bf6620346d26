// What the lists of achievements and of daily tasks have in common.
#pragma once
#include "engine/ui/graphic.h"

namespace VelGame {

// As the server reports a goal.
enum GoalStatus : int32_t { goalRunning, goalClaimable, goalClaimed };

// A goal that asks for nothing is reached.
inline float GoalProgress(int32_t num, int32_t needNum) { return needNum ? float(num) / float(needNum) : 1; }

template <class Records>
auto GoalsOfStatus(const Records& records, GoalStatus status) {
  std::vector<typename Records::value_type> goals;
  std::ranges::copy_if(records, std::back_inserter(goals),
                       [=](auto& goal) { return goal.status() == status; });
  return goals;
}

// Base of a row that says what is to be done and how far the player has come.
class GoalListItem : public engine::Component {
  COMPONENT(GoalListItem)
 public:
  engine::Ref<engine::Object> description;  // with a LangTextController
  engine::Ref<engine::Object> programBar;   // scaled, also beyond its length: a mask cuts it off
  engine::Ref<engine::Text> programBarNum;
  engine::Ref<engine::Object> rightObj;                 // the row's button
  engine::Ref<engine::Object> receiveObj, completeObj;  // its looks: claimable, claimed

 protected:
  void ShowGoal(const std::string& textKey, int32_t num, int32_t needNum);
};

}  // namespace VelGame
