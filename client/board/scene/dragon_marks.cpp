/*
 * Puts a dragon's step on its overlay once, at the start, and switches an aura between its stage
 * and its ring on every late frame.
 */
#include "client/board/scene/dragon_marks.h"

#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/data/mem_dragon_map.h"

namespace VelGame {

void DragonStepBadge::OnStarted() {
  constexpr int32_t discs = 10;
  const auto overlay = object().Parent()->Find<PanelDragonMapController>();
  if (!overlay || !overlay->MemData || !overlay->MemData->stData) return object().Hide();
  const int32_t step = overlay->MemData->stData->step();
  // The picture stops at the last disc while the number goes on: step 12 gets merge/step_10 and
  // the text 12.
  disc->sprite = "merge/step_" + std::to_string(std::clamp(step, 1, discs));
  number->text = std::to_string(step);
  object().SetParent(overlay->GetNonRotateObj());
  object().SetRotation(engine::Vec3(0));
}

void DragonAura::OnLateFrame() {
  if (!model) return;
  const auto now = model->Current().now;
  // With stageTime 6, 5.9 seconds still shows the stage and 6.0 does not.
  const bool isOnStage = now.clip && now.clip->name == "debut" && now.time < stageTime;
  stage->SetActive(isOnStage);
  ring->SetActive(!isOnStage && model->colour.a >= 1);  // a fallen dragon has none
}

FIELDS(DragonStepBadge, disc, number)
FIELDS(DragonAura, ring, stage, stageTime)

}  // namespace VelGame
