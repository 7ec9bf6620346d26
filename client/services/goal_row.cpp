/*
 * Fills in what goal rows share: the text, the bar and the count.
 */
#include "client/services/goal_row.h"

#include "client/core/lang_system.h"

namespace VelGame {

void GoalListItem::ShowGoal(const std::string& textKey, int32_t num, int32_t needNum) {
  description->Find<LangTextController>()->langKey = textKey;
  // 3 of 4 scales the bar to 0.75 and 6 of 4 to 1.5, while negative progress is held at 0.
  programBar->SetScale({std::max(GoalProgress(num, needNum), 0.f), 1, 1});
  programBarNum->text = engine::Format("{0:N0}/{1:N0}", num, needNum);
}

FIELDS(GoalListItem, description, programBar, programBarNum, rightObj, receiveObj, completeObj)

}  // namespace VelGame
