/*
 * Edits one of the player's arena formations, for attack or defence. InitBattleDragon copies the
 * stored formation into nowStageSupDragon; taps and swaps change only this copy, and SaveFormation
 * hands it to Arena::Save. The cards show one group at a time, while the power and the marks in
 * the list cover the whole formation.
 */
#include "client/arena/dlg_arena_formation_edit.h"

#include "client/arena/dlg_arena.h"
#include "client/arena/dlg_arena_formation_affirm.h"
#include "client/core/lang_system.h"
#include "client/data/data_system.h"

namespace VelGame {

using enum Arena::EArenaFormationType;

void DlgArenaFormationEdit::OnCreated() {
  OnTap(confirmBtn, this, &DlgArenaFormationEdit::SaveFormation);
  Tabs().Bind(
      this, [this](bool isLeft) { TabBtnClickListener(isLeft); },
      [this](int32_t group) {
        // TabBtnJump only changes the group, so the cards have to be drawn again after it.
        TabBtnJump(group);
        RefreshSelectDragons();
      });
}

void DlgArenaFormationEdit::Init() {
  titleTxt->text = TableText(IsAttack() ? "TEXT_ARENA_ATTACK_TITLE" : "TEXT_ARENA_DEFENCE_TITLE");
  PlayerParts::ShowOwnName(countryImg, userName);
  TabBtnJump(1);
  // The order counts: the slots must be filled before RefreshSelectDragons draws them, and the
  // list must have its cards before RefreshDragonList marks them.
  InitBattleDragon();
  RefreshSelectDragons();
  InitDragonList();
  RefreshDragonList();
  SetCurrFormationPower();
}

bool DlgArenaFormationEdit::IsAttack() const {
  return formationType == Attack || formationType == HigherAttack;
}

void DlgArenaFormationEdit::SaveFormation() {
  Arena::Save(formationType, nowStageSupDragon, this, [this](Arena::Saved saved) {
    // The lobby takes the new defence power straight from the answer, without another request. If
    // the save changed the defence too, its Init asks for the whole standing again.
    if (formationType == Defense) GetDlg<DlgArena>()->SetPlayerPowerTxt(saved.newDefensePower);
    CloseView();
    if (IsAttack()) RefreshFormationAffirm();
    if (saved.defendsToo) GetDlg<DlgArena>()->Init();
  });
}

void DlgArenaFormationEdit::RefreshFormationAffirm() { GetDlg<DlgArenaFormationAffirm>()->InitView(); }

// --- the groups ---

void DlgArenaFormationEdit::TabBtnJump(int32_t id) {
  teamGroupIdx = id;
  Tabs().Select(id);
}

void DlgArenaFormationEdit::TabBtnClickListener(bool isLeft) {
  TabBtnJump(GroupTabs::Beside(teamGroupIdx, isLeft));
  RefreshSelectDragons();
}

// --- the slots ---

// A dragon that the player no longer has would hold a slot that looks empty and takes no tap: it leaves.
void DlgArenaFormationEdit::InitBattleDragon() {
  const auto& stored = Arena::Stored(formationType);
  // Cleared first, since the copy may still hold a formation of another type. Afterwards every key
  // from 1 to the maximum has an entry, and -1 as its id marks an empty slot.
  nowStageSupDragon.clear();
  for (int32_t key = 1; key <= GameCfg::ArenaDragonMaxCount; ++key) {
    auto& entry = nowStageSupDragon[key];
    if (stored.contains(key)) entry = stored.at(key);
    if (!FormationList::IsUsable(entry.id())) entry.set_id(-1);
    entry.set_index(key);
  }
  // The cards are bound once for all groups: a binding knows only the position, and the group is
  // looked up when it is used.
  for (int32_t index = 0; index < Arena::groupSize; ++index) InitEnterDragonCardUnEquip(index);
  Tabs().Show(formationType == HigherAttack || formationType == HigherDefense);
}

void DlgArenaFormationEdit::InitEnterDragonCardUnEquip(int32_t index) {
  const auto card = cardList.at(size_t(index));
  FormationSlot::Bind(
      card, this, [this, index] { Put(index, -1); }, [this, card] { ChangeTeamController(card); });
}

void DlgArenaFormationEdit::RefreshSelectDragons() {
  for (int32_t index = 0; index < Arena::groupSize; ++index) ChangeBattleDragonInfo(index);
}

void DlgArenaFormationEdit::ChangeBattleDragonInfo(int32_t index) {
  FormationSlot::Show(cardList.at(size_t(index)), Slot(index).id());
}

void DlgArenaFormationEdit::Place(const ItemDragonData& dragon) {
  // Takes the first empty slot of the current group: with ids 7 and -1 the dragon goes to index 1.
  // In a full group nothing happens. Level and star are set before Put, which works out the power.
  for (int32_t index = 0; index < Arena::groupSize; ++index) {
    if (Slot(index).id() != -1) continue;
    Slot(index).set_level(GetPlayerDragonLv(dragon.id));
    Slot(index).set_star(DataSystem::Instance().GetHasDragonMaxStar(dragon.id));
    return Put(index, dragon.id);
  }
}

void DlgArenaFormationEdit::Put(int32_t index, int32_t id) {
  // Both placing and removing (with -1) end here, so that card, marks and power keep in step with
  // the slot.
  Slot(index).set_id(id);
  ChangeBattleDragonInfo(index);
  RefreshDragonList();
  SetCurrFormationPower();
}

bool DlgArenaFormationEdit::ChangeTeamController(engine::Ref<UIDragonCardSmall> card) {
  const auto swap = FormationSlot::FindSwap(cardList, card);
  if (!swap) return false;
  const auto from = int32_t(swap->from), to = int32_t(swap->to);
  // The swap moves whole entries, each with its old index. After swapping keys 1 and 2, the entry
  // under 1 still says 2, so both are numbered again. The list's marks stay right, as the same
  // dragons are in the formation.
  std::swap(Slot(from), Slot(to));
  for (const int32_t index : {from, to}) {
    Slot(index).set_index(GetDragonGroupId(index));
    ChangeBattleDragonInfo(index);
  }
  return true;
}

void DlgArenaFormationEdit::SetCurrFormationPower() {
  powerTxt->text = engine::NumberText(Arena::PowerOf(nowStageSupDragon), "N0");
}

// --- the list ---

void DlgArenaFormationEdit::InitDragonList() {
  FormationList::Fill(cardListContent, uiCardItem, this,
                      [this](const ItemDragonData& dragon) { Place(dragon); });
  SetShown(emptyNote, SortDragons().empty());
}

void DlgArenaFormationEdit::RefreshDragonList() {
  FormationList::Mark(cardListContent, [this](int32_t id) {
    // Looks through every group, so a dragon that stands in another group is marked as well.
    return std::ranges::any_of(nowStageSupDragon, [id](auto& entry) { return entry.second.id() == id; });
  });
}

FIELDS(DlgArenaFormationEdit, countryImg, userName, powerTxt, titleTxt, tabBtnL, tabBtnR, cardListContent,
       confirmBtn, emptyNote, tabBtnList, cardList, uiCardItem)

}  // namespace VelGame
