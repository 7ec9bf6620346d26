// The editor of the arena's formations.
#pragma once
#include "client/arena/player_parts.h"
#include "client/data/arena.h"
#include "client/team/formation_slots.h"
#include "client/ui/dialog.h"

namespace VelGame {

// Three slots, of one group at a time, over the player's super dragons. It works on a copy of the formation:
// closing it drops what wasn't saved.
class DlgArenaFormationEdit : public Dialog {
  COMPONENT(DlgArenaFormationEdit)
 public:
  static constexpr std::string_view DlgName = "DlgArenaFormationEdit";
  using EArenaFormationType = Arena::EArenaFormationType;
  using ItemDragonData = FormationList::ItemDragonData;

  engine::Ref<engine::Image> countryImg;
  engine::Ref<engine::Text> userName, powerTxt, titleTxt;
  engine::Ref<engine::Object> tabBtnL, tabBtnR, cardListContent, confirmBtn, emptyNote;
  std::vector<engine::Ref<ArenaFormationTabBtn>> tabBtnList;
  std::vector<engine::Ref<UIDragonCardSmall>> cardList;  // the slots
  engine::Ref<UIDragonCardSmallEditFormation> uiCardItem;

  EArenaFormationType formationType = EArenaFormationType::HigherDefense;
  int32_t teamGroupIdx = 1;
  ArenaFormation nowStageSupDragon;  // the copy, with all nine keys; an empty one has the id -1

  void SetArenaFormationType(EArenaFormationType type) { formationType = type; }  // before it opens
  void Init();
  void SaveFormation();
  void CloseView() { Close(); }
  void RefreshFormationAffirm();

  // --- the groups ---
  void TabBtnJump(int32_t id);  // leaves the slots as they are drawn
  void TabBtnClickListener(bool isLeft);
  int32_t GetDragonGroupId(int32_t cardIdInList) const { return Arena::KeyOf(teamGroupIdx, cardIdInList); }

  // --- the slots ---
  void InitBattleDragon();
  void InitEnterDragonCardUnEquip(int32_t index);
  void RefreshSelectDragons();
  // It was dropped. False: near no other slot.
  bool ChangeTeamController(engine::Ref<UIDragonCardSmall> card);
  void ChangeBattleDragonInfo(int32_t index);
  void SetCurrFormationPower();

  // --- the list ---
  void InitDragonList();
  void RefreshDragonList();
  static std::vector<ItemDragonData> SortDragons() { return FormationList::SortDragons(); }
  static int32_t GetPlayerDragonLv(int32_t dragonID) { return FormationList::GetPlayerDragonLv(dragonID); }
  static int32_t GetOneDragonPower(int32_t id, int32_t level, int32_t /*star: the player's own counts*/) {
    return Arena::PowerOf(id, level);
  }

 protected:
  void OnCreated() override;
  void OnEnabled() override { Init(); }

 private:
  GroupTabs Tabs() const { return {tabBtnList, tabBtnL, tabBtnR}; }
  Msg::ArenaDragonEntity& Slot(int32_t index) { return nowStageSupDragon[GetDragonGroupId(index)]; }
  bool IsAttack() const;
  void Place(const ItemDragonData& dragon);
  void Put(int32_t index, int32_t id);
};

}  // namespace VelGame
