// The dragon team's dialog, and the table of camp auras.
#pragma once
#include "client/core/mem_table.h"
#include "client/team/formation_slots.h"
#include "client/ui/dialog.h"
#include "client/ui/tabbed_dialog.h"

namespace VelGame {

class UIAuraItem;
class UIDragonCardBig;

// Shows the stage team above all super dragons of the player. Edits go into a working team, and reach the
// scene and the server only when they are confirmed. Its second tab is DlgTeamInfoShard, on the same object.
class DlgTeamInfo : public Dialog, public TabbedDialog {
  COMPONENT(DlgTeamInfo)
 public:
  static constexpr std::string_view DlgName = "DlgTeamInfo";
  static inline bool isGuide = false;  // the tutorial waits for two slots to be swapped

  using ItemDragonData = FormationList::ItemDragonData;  // here with the best star that is owned
  // A cell of the grid.
  struct TurItemData {
    int32_t idx = 0;
    std::optional<ItemDragonData> data;  // none: it only fills the grid
  };

  std::vector<FormationSlot::Card> teamList;  // by slot, locked ones too
  engine::Ref<engine::Object> panelEditor, panelConfirm, teamEditorBg;
  engine::Ref<engine::Text> powerText;
  engine::Ref<engine::Button> btnClose;
  engine::Ref<UIAuraItem> uiAuraItem;
  std::vector<engine::Ref<engine::Object>> tabImage, tabTouch, tabContext;  // by tab
  engine::Ref<engine::ScrollList> turScrollList;                            // its data are TurItemData
  engine::Ref<engine::Object> content2;
  engine::Ref<engine::Object> emptyHint;  // tells a player without super dragons how to get one
  int32_t maxFillItemNum = 10;

  int32_t actIndex = -1;
  std::vector<Msg::DragonPosEntity> nowStageSupDragon;  // the working team, by unlocked slot; id -1: empty

  void Init();
  void ActionTab(int32_t index) override;  // 0: the team, 1: the shards
  void ResetTeamInfo();
  void InitSupDragon();  // drops all edits
  void SetDragonPowers();
  void SetAuraInfo();

  static std::vector<ItemDragonData> SortDragons();  // the stored team first, then the best
  void OnRenderItem(engine::Object& cell, const TurItemData& item, bool isFresh);
  static void InitCardTips(UIDragonCardBig& card, int32_t dragonID);
  void InitBigCardState(UIDragonCardBig& card, const TurItemData& item);
  void InitBigCardListState();

  bool IsConfirm() const { return panelConfirm->ActiveSelf(); }  // the team is being edited
  bool HasInNowTeam(int32_t dragonID) const;
  bool ChangeTeamController(FormationSlot::Card dropped);  // false: no slot takes it
  void SaveTeam();                                         // a changed team restarts the stage
  void OnClose();

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  engine::Routine IE_InitAllSupDragons();
  void ShowMode(bool isEditing);
  void SwitchMode(bool isEditing);
  void ShowSlot(size_t slot, bool isEditing);
  void OnDragonTapped(int32_t dragonID);
  void SetSlot(size_t slot, int32_t dragonID);

  engine::Running co_AllSupDragons_;
};

// Lists the five patterns of camps and what each adds to a team.
class DlgTeamBuffInfo : public Dialog {
  COMPONENT(DlgTeamBuffInfo)
 public:
  static constexpr std::string_view DlgName = "DlgTeamBuffInfo";
  engine::Ref<engine::Object> content, auraListItem;

  void InitView();

 protected:
  void OnStarted() override { InitView(); }
};

}  // namespace VelGame
