// The shops that sell for real money.
#pragma once
#include "client/core/mem_table.h"
#include "client/ui/dialog.h"

namespace VelGame {

class ScrollDrawPanel;

// One row of offers. The shop fills it; a row has only the parts that its kind needs.
class DlgIAPShopItemController : public engine::Component {
  COMPONENT(DlgIAPShopItemController)
 public:
  engine::Ref<engine::Text> textTitle, textPrice, textNum;
  engine::Ref<TouchController> imageTouch, imageBgTouch;  // its button; its ground, which acts as that
  engine::Ref<engine::Text> textTime;                     // counts down to deathTime
  int64_t deathTime = 0;
  engine::Ref<engine::Object> itemContext, itemCell;  // what it holds
  engine::Ref<engine::Object> uiExt;                  // the extra gems of a first purchase
  engine::Ref<engine::Text> textExtNum;
  engine::Ref<engine::Image> icon;
  std::vector<engine::PictureName> icons;  // of gem packs, from the smallest

 protected:
  void OnCreated() override;
  void OnLateFrame() override;
};

// The list of offers that both shops show: gifts, cards, limited offers, gem packs, and the way to the gifts
// of the day, week and month. It is drawn anew at each opening and after each grant.
class OfferShop : public Dialog {
  COMPONENT(OfferShop)
 public:
  std::vector<engine::Ref<engine::Object>> uiList;  // the patterns of its rows, by EIAPProductType
  engine::Ref<engine::Object> context, gemContext;
  engine::Ref<engine::Object> listFirst;                 // in context: the rows stand before it
  std::vector<engine::Ref<engine::Object>> ofCatalogue;  // hidden where the server sells nothing
  engine::Ref<TouchController> touchLimitGift;
  engine::Ref<engine::Object> redPoint;
  engine::Ref<engine::Text> textBtnEnterLimitShop;
  std::vector<engine::PictureName> imageBtn;  // 0: can be claimed, 1: was claimed
  int32_t iapGiftNumDay = 7;

  void Rebuild();  // runs InitData, unless that is running
  engine::Routine InitData();
  void BuyProduct(const std::string& productID);
  void InitImageBtn(const std::string& productID, engine::Ref<engine::Image> btn);
  void GetMoneylyAward(const std::string& productID, engine::Ref<engine::Image> btn);
  void OnGameIAPEvent(EEventType type, const GEventArg& arg);

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  using Row = DlgIAPShopItemController;
  Row& ShowRow(Msg::EIAPProductType kind, const std::string& productID);
  void HideRow(const std::string& productID);
  void ShowFirstGift();
  void ShowSevenDayGift();
  void ShowCard(Msg::EIAPProductType kind);
  void ShowLimitedOffers();
  void ShowGemPacks();

  std::map<std::string, engine::Ref<Row>> uiProductList_;  // by product
  engine::Running co_init_;
};

// The play scene's shop: the offers below the scroll draws.
class DlgIAPShopNew : public OfferShop {
  COMPONENT(DlgIAPShopNew)
 public:
  static constexpr std::string_view DlgName = "DlgIAPShopNew";
  engine::Ref<ScrollDrawPanel> draws;  // asks the server at each opening; has isInitOver and scrollNum

  bool CheckMSRedPoint() const;  // open or not

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
};

// The earlier shop, without draws. Only a developer's scene opens it.
class DlgIAPShop : public OfferShop {
  COMPONENT(DlgIAPShop)
 public:
  static constexpr std::string_view DlgName = "DlgIAPShop";

 protected:
  void OnEnabled() override;
};

// Says that gems are short, and leads to the shop, opened afresh.
class DlgLackDiamond : public Dialog {
  COMPONENT(DlgLackDiamond)
 public:
  static constexpr std::string_view DlgName = "DlgLackDiamond";
  engine::Ref<TouchController> ImageGo;

 protected:
  void OnCreated() override { OnTap(ImageGo, this, &DlgLackDiamond::GoToShop); }

 private:
  void GoToShop();
};

}  // namespace VelGame
