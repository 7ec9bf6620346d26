// Who the player is: name, country and head, and how they are changed.
#pragma once
#include "client/team/dragon_card_small.h"
#include "client/ui/dialog.h"
#include "client/ui/small_widgets.h"

namespace VelGame {

class DlgPlayerInfoChange;
class DlgPlayerInfoHead;

// The profile, with the stage team and the best stage of each map.
class DlgPlayerInfo : public Dialog {
  COMPONENT(DlgPlayerInfo)
 public:
  static constexpr std::string_view DlgName = "DlgPlayerInfo";
  engine::Ref<engine::Text> playerName, playerID, teamPower;
  engine::Ref<engine::Image> playerCountry;
  engine::Ref<PlayerHeadIcon> HeadIcon;
  std::vector<engine::Ref<UIDragonCardSmall>> teamCard;
  std::vector<engine::Ref<engine::Image>> imageMapCampIcon;  // by map
  std::vector<engine::Ref<engine::Text>> textMapStageNum;
  engine::Ref<engine::Object> imageEdit, imageViewRank;
  engine::Ref<DlgPlayerInfoChange> dlg;

  void InitData();
  void InitHead();
  void OnClickHeadIcon();

 protected:
  void OnCreated() override;
  void OnEnabled() override;

 private:
  void ShowTeam();
  void ShowMaps();
};

// --- name and country ---

// A row of the list of countries. The panel fills it anew whenever it is used for another one.
class DlgPlayerCountryItem : public engine::Component {
  COMPONENT(DlgPlayerCountryItem)
 public:
  engine::Ref<engine::Text> itemName;
  engine::Ref<engine::Image> itemBg, itemCountry;
  std::vector<engine::PictureName> bgList;  // not selected, selected
  engine::Ref<TouchController> touch;

  void Selected(bool isSelected) { itemBg->sprite = bgList.at(isSelected); }
};

// A panel of the profile. The first change is free, each later one costs gems; the server judges the name.
class DlgPlayerInfoChange : public engine::Component {
  COMPONENT(DlgPlayerInfoChange)
 public:
  struct ItemCountryData {
    std::string id, name;
  };
  static constexpr int32_t costNum = 200;

  engine::Ref<engine::ScrollList> tScroll;
  engine::Ref<engine::InputField> inputPName;
  engine::Ref<TouchController> btnTouch, closeTouch;
  engine::Ref<engine::Text> textCostGem;
  engine::Ref<engine::Object> gemObj, freeObj;
  engine::Ref<DlgPlayerInfo> dlg;

  engine::Routine InitData();
  void OnRenderItem(engine::Object& row, const ItemCountryData& data, bool isFresh);
  void ResetShowItem() { tScroll->RefreshAll(); }
  void ReqSend();

 protected:
  void OnCreated() override;
  void OnEnabled() override { Start(InitData()); }

 private:
  void OnNameTyped(std::string name);
  bool IsChanged() const;
  void ShowCost();

  std::string seletedIdx_, playerName_;  // as they are to become
  bool isAsking_ = false;
};

// --- the head ---

struct EventHeadSelect {
  int32_t dragon_id = 0, dragon_star = 0, dragon_color = 0;
};

// One dragon among the heads. A tap takes the dialog's mark and tells it the choice; nothing is stored yet.
class DlgPlayerInfoHeadItem : public engine::Component {
  COMPONENT(DlgPlayerInfoHeadItem)
 public:
  engine::Ref<DlgPlayerInfoHead> dlg;
  engine::Ref<UIDragonCardSmall> dragon_icon;

  void Init(int32_t dragonId, int32_t dragonStar);
  void OnSelect();

 private:
  EventHeadSelect head_;
};

// Offers each of the player's dragons as the head.
class DlgPlayerInfoHead : public Dialog {
  COMPONENT(DlgPlayerInfoHead)
 public:
  static constexpr std::string_view DlgName = "DlgPlayerInfoHead";
  engine::Ref<PlayerHeadIcon> HeadIcon;
  engine::Ref<engine::Object> IconGrid, DragonIconPrefab;
  engine::Ref<engine::Object> SelectSpr;  // moves into the chosen cell
  engine::Ref<engine::Object> emptyNote;
  int32_t CurDragonId = 1, CurDragonStar = 1;

  void InitData();
  void InitHead();
  void OnHeadSelect(engine::Ref<engine::Entity> sender, const engine::Args& e);
  void OnClickConfirm();

 protected:
  void OnCreated() override;
  void OnEnabled() override { InitData(); }
  void OnDestroyed() override;
};

}  // namespace VelGame
