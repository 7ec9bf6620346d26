/*
 * Finds dragons, their overlays and their cards through the play scene afresh on each call and
 * keeps nothing. A none passes through the look-ups for overlays, cards and areas, so a result of
 * FindPair can be handed on unchecked. Steps and Dragons return references instead, so their data
 * must exist before they are called.
 */
#include "client/tutorial/guide_targets.h"

#include "client/board/drawer/ui_merge_item.h"
#include "client/board/drawer/ui_merge_view.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/data/data_system.h"
#include "client/tutorial/guide_system.h"

namespace VelGame {

using engine::Object;
using engine::Ref;

MemGuide& GuideTargets::Steps() { return *GuideSystem::Instance().memData; }
MemGamePlay& GuideTargets::Dragons() { return *GamePlayScene::Instance->memData; }
Ref<UIMergeView> GuideTargets::Drawer() {
  return GamePlayScene::Instance ? GamePlayScene::Instance->uiMergeView : nullptr;
}

Ref<PanelDragonMapController> GuideTargets::Overlay(Dragon dragon) {
  return dragon ? GamePlayScene::Instance->Dragon->GetDragonUI(dragon) : nullptr;
}
Ref<Object> GuideTargets::OverlayArea(Dragon dragon) {
  const auto overlay = Overlay(dragon);
  return overlay ? overlay->dragonArea : nullptr;
}
Ref<Object> GuideTargets::Card(Dragon dragon) {
  return dragon && Drawer() ? Drawer()->GetmergeDragonObj(dragon) : nullptr;
}
Ref<Object> GuideTargets::CardArea(Dragon dragon) {
  const auto card = Card(dragon);
  return card ? card->Find<UIMergeItem>()->dragonArea : nullptr;
}

std::array<GuideTargets::Dragon, 2> GuideTargets::FindPair(const MemGamePlay::DragonList& dragons) {
  const auto stays = [](auto& dragon) { return dragon && !dragon->toDel; };
  // Steps 1, 2, 2 give the second and third dragon, if the second is lit. Only the first of a pair
  // must be lit; both must be present and not marked toDel.
  for (auto& first : dragons)
    if (stays(first) && first->IsLitDragon())
      for (auto& second : dragons)
        if (second != first && stays(second) && StepOf(second) == StepOf(first)) return {first, second};
  return {};
}

int32_t GuideTargets::FirstStepDragonCount() {
  // Compares ids, not steps; an entry without data has the id -1 and isn't counted.
  return int32_t(std::ranges::count(Dragons().playerLitDragonList, 1, &IdOf));
}
int32_t GuideTargets::LitAndGoldDragonCount() {
  return Dragons().GetPlayerLitDragonCount() + Player().extInfo.goldlitdragonids_size();
}

}  // namespace VelGame
