// The editor of the tower team.
#pragma once
#include "client/team/aura_items.h"
#include "client/team/formation_slots.h"
#include "client/ui/dialog.h"

namespace VelGame {

// Six slots over the player's super dragons. It works on a copy of the team: closing it drops what wasn't
// saved.
class DlgChangeFormation : public Dialog {
  COMPONENT(DlgChangeFormation)
 public:
  static constexpr std::string_view DlgName = "DlgChangeFormation";
  using ItemDragonData = FormationList::ItemDragonData;

  std::vector<engine::Ref<UIDragonCardSmall>> battleCardList;  // by slot
  std::vector<engine::Ref<engine::Text>> battleDragonLvTxtList;
  engine::Ref<engine::Text> formationPower;
  engine::Ref<UIAuraItem> uiAuraItem;
  engine::Ref<engine::Object> confirmBtn, cardListContent;
  engine::Ref<UIDragonCardSmallEditFormation> uiCardItem;

  std::vector<Msg::DragonPosEntity> nowStageSupDragon;  // the copy, by slot; an empty one has the id -1

  void Init();
  void SaveFormation();

  // --- the slots ---
  void InitBattleDragon();
  void InitEnterDragonCardUnEquip(int32_t index);
  // It was dropped. False: near no other slot.
  bool ChangeTeamController(engine::Ref<UIDragonCardSmall> card);
  void ChangeBattleDragonInfo(int32_t index);
  void SetCurrFOrmationPower();
  void SetAuraInfo();

  // --- the list ---
  void InitDragonList();
  void RefreshDragonList();
  static std::vector<ItemDragonData> SortDragons() { return FormationList::SortDragons(); }
  static int32_t GetPlayerDragonLv(int32_t dragonID) { return FormationList::GetPlayerDragonLv(dragonID); }
  static int32_t GetOneDragonPower(int32_t id, int32_t level, int32_t star);  // at the player's own star

 protected:
  void OnCreated() override { OnTap(confirmBtn, this, &DlgChangeFormation::SaveFormation); }
  void OnEnabled() override { Init(); }

 private:
  void Put(int32_t index, int32_t id);
  void ShowTeam();  // all that follows from who is in it
  std::vector<int32_t> Ids() const;
};

}  // namespace VelGame
