#include "client/tutorial/guide_finders.h"

#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/data/data_system.h"
#include "client/data/mem_guide.h"
#include "client/shop/dlg_iap_limit_gift.h"
#include "client/team/dlg_add_star.h"
#include "client/team/dlg_team_info.h"
#include "client/team/dragon_card_big.h"
#include "client/team/dragon_card_small.h"
#include "client/tutorial/event_permeate.h"
#include "client/tutorial/guide_targets.h"

namespace VelGame {

using Found = IGuideFindObject::Found;

// --- the team ---

// Scrolling may hand the data to another cell, so that is looked up afterwards.
template <class Card>
static Found ScrollTo(engine::ScrollList& list, size_t index) {
  list.ScrollToRow(int(index));
  const auto cell = list.RowOf(index);
  const auto card = cell ? cell->FindBelow<Card>() : nullptr;
  return card ? Found{card->panelTouch->object()} : Found{};
}

Found GuideTeamFinder::FindInBag(std::optional<int32_t> dragonID) {
  auto rows = dlg->turScrollList->BuiltRows();
  std::ranges::sort(rows, {}, &engine::ScrollList::Row::index);
  for (auto& row : rows) {
    const auto card = row.object->IsActive() ? row.object->FindBelow<UIDragonCardBig>() : nullptr;
    if (!card || (dragonID && card->dragonID != *dragonID)) continue;
    GuideTeamFindInTeam::dragonID = card->dragonID;
    return ScrollTo<UIDragonCardBig>(*dlg->turScrollList, row.index);
  }
  return {};
}

Found GuideTeamFindInBagNotLevelUp::FindObject() {
  int32_t pick = -1;
  for (const auto& [id, level] : Player().dragonLvs) {
    if (MemDragonMap::IsLitDragon(id)) continue;
    if (level->exp() == 0 && level->lv() == 1) return FindInBag(id);
    if (pick == -1) pick = id;
  }
  return FindInBag(pick);
}

template <class Test>
static engine::Ref<UIDragonCardSmall> FirstSlot(const DlgTeamInfo& dialog, Test test) {
  for (auto& card : dialog.teamList)
    if (test(*card)) return card;
  return nullptr;
}

Found GuideTeamFindInTeam::FindObject() {
  const auto card = FirstSlot(*dlg, [](auto& slot) { return slot.HasDragonData(); });
  if (!card) return {};
  dragonID = card->GetDragonID();
  return {card->panelTouch->object()};
}

Found GuideTeamFindChangeTeam::FindObject() {
  Found found;
  for (const auto& card :
       {FirstSlot(*dlg, [](auto& slot) { return slot.GetDragonID() == GuideTeamFindInTeam::dragonID; }),
        FirstSlot(*dlg, [](auto& slot) { return !slot.HasDragonData(); })})
    if (card) found.push_back(card->panelTouch->object());
  return found;
}

// --- stars ---

static DragonEntityPtr FirstThatCanRise() {
  constexpr int32_t highestTaught = 3;
  const auto units = Player().GetAllSuperDragonEntity();
  for (auto& unit : units) {
    auto best = std::make_shared<Msg::DragonEntity>();
    best->set_id(unit->id());
    best->set_star(DataSystem::Instance().GetHasDragonMaxStar(int32_t(unit->id())));
    if (best->star() <= highestTaught && DataSystem::CheckAddStarState(*best, units)) return best;
  }
  return nullptr;
}

Found GuideAddStarFindDragon::FindObject() {
  if (!StarDragon) StarDragon = FirstThatCanRise();
  if (!StarDragon) return {};
  const auto& main = dlg->mainItemData;
  const int64_t id = main ? main->en->id() : StarDragon->id();
  auto& list = *dlg->turScrollList;
  for (size_t i = 0; i < list.Count(); ++i) {
    const auto* copy = list.Data<DlgAddStar::TurItemData>(i);
    if (!copy || !copy->en || copy->en->id() != id || *copy == main) continue;
    const auto found = ScrollTo<UIDragonCardSmall>(list, i);
    if (main && !found.empty()) StarDragon = nullptr;
    return found;
  }
  return {};
}

// --- the shop ---

Found GuideFindFreeGift::FindObject() {
  dlg->ActiveTab(0);  // the day's; the player may have looked at another one
  for (auto& row : dlg->object().FindAllBelow<DlgIAPLimitGiftItem>())
    if (row->redPoint->object().IsActive()) return {row->touchBuy->object()};
  return {};
}

// --- the field ---

Found GuideMoveFindDragonUI::FindObject() {
  auto dragons = GuideTargets::Dragons().playerSupDragonList;
  for (auto& little : GuideTargets::Dragons().playerLitDragonList) dragons.push_back(little);
  std::ranges::sort(dragons, std::greater(), &GuideTargets::StepOf);
  for (auto& dragon : dragons) {
    if (!(watched_ = GuideTargets::Overlay(dragon))) continue;
    watched_->guideMoveDragon = &GuideTargets::Steps();
    GuideTargets::Steps().ListenWhileEnabled(this, &GuideMoveFindDragonUI::OnGuideEvent);
    guide->object().Find<EventPermeate>()->SetEnabled(false);
    guide->object().Find<engine::Image>()->takesHits = false;
    return {watched_->dragonArea};
  }
  return {};
}

void GuideMoveFindDragonUI::OnGuideEvent(EEventType type, const GEventArg& arg) {
  if (!watched_ || type != EEventType::GuideMoveDragon || !arg.Get<engine::Ref<PanelDragonMapController>>(0))
    return;
  StopWatching();
  guide->Next();
}
void GuideMoveFindDragonUI::StopWatching() {
  if (const auto overlay = std::exchange(watched_, nullptr)) overlay->guideMoveDragon = nullptr;
  if (guide) guide->object().Find<engine::Image>()->takesHits = true;
}

FIELDS(GuideTeamFinder, dlg)
FIELDS(GuideTeamFindInTeam)
FIELDS(GuideTeamFindInBag)
FIELDS(GuideTeamFindInBagNotLevelUp)
FIELDS(GuideTeamFindChangeTeam)
FIELDS(GuideAddStarFindDragon, dlg)
FIELDS(GuideFindFreeGift, dlg)
FIELDS(GuideMoveFindDragonUI, guide)

}  // namespace VelGame
