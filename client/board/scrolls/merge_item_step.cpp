#include "client/board/scrolls/merge_item_step.h"

namespace VelGame {

void UIMergeItemStep::InitData(int32_t step) {
  if (step >= 1 && size_t(step) <= sprStep.size()) bg->sprite = sprStep[size_t(step) - 1];
  textStep->text = std::to_string(step);
}

FIELDS(UIMergeItemStep, bg, mark, textStep, sprStep)

}  // namespace VelGame
