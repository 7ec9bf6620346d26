/*
 * Lets small dragon cards be tapped, carried and let go over one another, and fills the list of
 * dragons to choose from. Bind ties a card's touch and drag events to its FormationSlot: Carry
 * moves the card, then the owner's drop callback runs, then GoHome puts the card back. FindSwap
 * only works out which two slots a drop concerns; changing the team and showing it again is left
 * to the caller.
 */
#include "client/team/formation_slots.h"

#include "client/data/data_system.h"
#include "client/team/card_parts.h"
#include "client/ui/drag_controller.h"
#include "client/ui/widgets.h"
#include "engine/ui/canvas.h"

namespace VelGame {

// --- a slot ---

void FormationSlot::Bind(Card card, engine::Ref<engine::Entity> owner, std::function<void()> tapped,
                         std::function<void()> dropped) {
  auto& slot = card->object().Need<FormationSlot>();
  slot.touch_ = card->panelTouch;
  OnTap(card->panelTouch, owner, std::move(tapped));
  auto& drag = *card->panelTouch->object().FindBelow<DragController>(true);
  // The card may have been bound before; without this an earlier owner would still hear of each
  // drop.
  drag.RemoveAllListener();
  drag.dragEvent.Add(&slot, &FormationSlot::Carry);
  // Added ahead of GoHome, because FindSwap measures from where the card lies and needs it at the
  // place where it was let go.
  drag.onEndDrag.Add(owner, std::move(dropped));
  drag.onEndDrag.Add(&slot, &FormationSlot::GoHome);
}

void FormationSlot::Carry(engine::PointerEvent& event) {
  // Only the first move of a drag stores the place; a later one would store a point on the way.
  if (!home_) home_ = object().Position();
  touch_->SetEnabled(false);  // letting go is no tap
  object().SetAsLastSibling();
  object().SetWorldPosition(object().WorldPosition() + engine::Vec3(event.delta, 0));
}

void FormationSlot::GoHome() {
  if (!home_) return;
  // Reading home_ also empties it, so a further call, such as the one from OnDisabled after a
  // finished drag, neither moves the card nor switches its touch on.
  object().SetPosition(*std::exchange(home_, std::nullopt));
  touch_->SetEnabled(true);
}

std::optional<FormationSlot::Swap> FormationSlot::FindSwap(const std::vector<Card>& slots, Card dropped) {
  const auto from = size_t(std::ranges::find(slots, dropped) - slots.begin());
  if (from == slots.size()) return std::nullopt;
  std::optional<Swap> swap;
  // World distances are compared, so the design pixels are scaled first: at a scale factor of 1.5
  // the limit is 150. Each hit then lowers the limit to its own distance. With slots at 120, 90
  // and 90 the last one wins, as an equal distance still passes.
  float nearest = changeDis * dropped->object().FindAbove<engine::Canvas>()->ScaleFactor();
  for (size_t to = 0; to < slots.size(); ++to) {
    const float distance =
        glm::distance(slots[to]->object().WorldPosition(), dropped->object().WorldPosition());
    if (to == from || distance > nearest) continue;
    nearest = distance;
    swap = Swap{from, to};
  }
  return swap;
}

void FormationSlot::Show(Card card, int64_t id) {
  card->object().Show();
  if (id < 1) return card->Emtpy();
  card->InitData(int32_t(id));
  card->ShowDragon();
  card->ShowCancel(true);
}

FIELDS(FormationSlot)

// --- the list ---

int32_t FormationList::GetPlayerDragonLv(int32_t dragonID) {
  return std::max(DataSystem::Instance().GetDragonNowLv(dragonID), 1);
}

bool FormationList::IsUsable(int64_t dragonID) {
  const auto& rules = DataSystem::Instance();
  const auto id = int32_t(dragonID);
  // The record is looked up before the star is asked for, so an id unknown to the tables stops
  // here.
  return !MemDragonMap::IsLitDragon(id) && CfgMgr::FindRecord<Config::dragon_map>(id) &&
         rules.CurrStarDragonExit(id, rules.GetHasDragonMaxStar(id));
}

std::vector<FormationList::ItemDragonData> FormationList::SortDragons() {
  std::vector<ItemDragonData> dragons;
  for (const auto& [key, units] : Player().dragons)
    if (const auto id = int32_t(key); IsUsable(id))
      dragons.push_back({.level = DataSystem::Instance().GetDragonNowLv(id),
                         .id = id,
                         .star = DataSystem::GetDragonMaxStar(id),
                         .quality = CardParts::QualityOf(id)});
  // Descending in every part. The id is negated so that of two otherwise equal dragons the smaller
  // id comes first: -7 is greater than -12.
  std::ranges::sort(dragons, std::greater(),
                    [](auto& one) { return std::tuple(one.quality, one.star, one.level, -one.id); });
  return dragons;
}

void FormationList::Fill(engine::Ref<engine::Object> content,
                         engine::Ref<UIDragonCardSmallEditFormation> pattern,
                         engine::Ref<engine::Entity> owner,
                         std::function<void(const ItemDragonData&)> tapped) {
  FillRows<UIDragonCardSmallEditFormation>(content, pattern, SortDragons(), [&](auto& cell, auto& dragon) {
    cell.SetLevel(GetPlayerDragonLv(dragon.id));
    cell.cardSmall->InitData(dragon.id);
    cell.cardSmall->ShowDragon();
    cell.cardSmall->SetTouch(true);
    // The tap comes after Fill has returned, so the handler holds its own copies of both.
    OnTap(cell.cardSmall->panelTouch, owner, [tapped, dragon] { tapped(dragon); });
    // A swipe that begins on a card scrolls the list.
    auto& touch = cell.cardSmall->panelTouch->object();
    if (const auto drag = touch.template Find<DragController>()) touch.Remove(*drag);
  });
}

void FormationList::Mark(engine::Ref<engine::Object> content, const std::function<bool(int32_t)>& isInTeam) {
  for (const auto& card : content->FindAllBelow<UIDragonCardSmall>()) {
    const bool isIn = isInTeam(card->GetDragonID());
    card->inTeamMark->SetActive(isIn);
    card->CanUse(!isIn);
  }
}

}  // namespace VelGame
