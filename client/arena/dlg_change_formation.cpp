/*
 * Edits a copy of the tower team, which InitBattleDragon fetches anew at each opening. A dragon
 * picked from the list goes into the first empty slot, a dropped card trades places with another,
 * and a slot can be emptied. These changes all go through Put, which redraws the slot and then
 * whatever depends on the whole team. Only SaveFormation sends the copy off.
 */
#include "client/arena/dlg_change_formation.h"

#include "client/arena/dlg_challenge_tower_info.h"
#include "client/data/data_system.h"
#include "client/data/tower.h"

namespace VelGame {

void DlgChangeFormation::Init() {
  // ShowTeam comes last, as it marks the list's cards by the team, and so needs both to be there.
  InitBattleDragon();
  InitDragonList();
  ShowTeam();
}

void DlgChangeFormation::SaveFormation() {
  Tower::Save(nowStageSupDragon).Then(this, [this](auto saved) {
    // Without a reply the dialog stays open and the edits are kept.
    if (!saved) return;
    // The floor's dialog passes its own list to the fight, so it has to read the new team.
    if (const auto floor = GetDlg<DlgChallengeTowerInfo>()) floor->InitPlayerCards();
    Close();
  });
}

std::vector<int32_t> DlgChangeFormation::Ids() const {
  std::vector<int32_t> ids;
  for (const auto& slot : nowStageSupDragon) ids.push_back(int32_t(slot.id()));
  return ids;
}

// --- the slots ---

void DlgChangeFormation::InitBattleDragon() {
  nowStageSupDragon = Tower::SavedTeam();
  for (auto& slot : nowStageSupDragon) {
    // This frees the slot in the copy alone; the stored team changes only with a save.
    if (!FormationList::IsUsable(slot.id())) slot.set_id(-1);
    InitEnterDragonCardUnEquip(slot.gridindex());
    ChangeBattleDragonInfo(slot.gridindex());
  }
}

void DlgChangeFormation::InitEnterDragonCardUnEquip(int32_t index) {
  const auto card = battleCardList.at(size_t(index));
  FormationSlot::Bind(
      card, this, [this, index] { Put(index, -1); }, [this, card] { ChangeTeamController(card); });
}

void DlgChangeFormation::Put(int32_t index, int32_t id) {
  // Slots are found by position, so each one's gridindex must equal its place in the vector.
  nowStageSupDragon.at(size_t(index)).set_id(id);
  ChangeBattleDragonInfo(index);
  ShowTeam();
}

bool DlgChangeFormation::ChangeTeamController(engine::Ref<UIDragonCardSmall> card) {
  const auto swap = FormationSlot::FindSwap(battleCardList, card);
  if (!swap) return false;
  // Read before the first Put overwrites a slot. If slot 1 holds 7 and is dropped on slot 4 with
  // 9, slot 4 gets 7 and slot 1 gets 9. An empty target works the same way, with -1 moving back.
  const auto ids = Ids();
  Put(int32_t(swap->to), ids.at(swap->from));
  Put(int32_t(swap->from), ids.at(swap->to));
  return true;
}

void DlgChangeFormation::ChangeBattleDragonInfo(int32_t index) {
  const auto id = int32_t(nowStageSupDragon.at(size_t(index)).id());
  FormationSlot::Show(battleCardList.at(size_t(index)), id);
  const auto label = battleDragonLvTxtList.at(size_t(index));
  SetShown(label, id > 0);
  if (id > 0) label->text = "Lv." + std::to_string(GetPlayerDragonLv(id));
}

void DlgChangeFormation::ShowTeam() {
  RefreshDragonList();
  SetCurrFOrmationPower();
  SetAuraInfo();
}

void DlgChangeFormation::SetCurrFOrmationPower() {
  int64_t power = 0;
  for (const int32_t id : Ids())
    if (id != -1) power += GetOneDragonPower(id, GetPlayerDragonLv(id), -1);
  formationPower->text = engine::NumberText(power, "N0");
}
int32_t DlgChangeFormation::GetOneDragonPower(int32_t id, int32_t level, int32_t star) {
  return DlgChallengeTowerInfo::GetOnePlayerDragonPower(id, level, star);
}

void DlgChangeFormation::SetAuraInfo() {
  uiAuraItem->SetAuraImg(DataSystem::Instance().CampTeamBuff(CampsOf(Ids())).pattern);
}

// --- the list ---

void DlgChangeFormation::InitDragonList() {
  FormationList::Fill(cardListContent, uiCardItem, this, [this](const ItemDragonData& dragon) {
    const auto empty = std::ranges::find(nowStageSupDragon, -1, &Msg::DragonPosEntity::id);
    // With all slots taken, the pick does nothing.
    if (empty != nowStageSupDragon.end()) Put(empty->gridindex(), dragon.id);
  });
}

void DlgChangeFormation::RefreshDragonList() {
  FormationList::Mark(cardListContent, [ids = Ids()](int32_t id) { return std::ranges::count(ids, id) > 0; });
}

FIELDS(DlgChangeFormation, battleCardList, battleDragonLvTxtList, formationPower, uiAuraItem, confirmBtn,
       cardListContent, uiCardItem)

}  // namespace VelGame
