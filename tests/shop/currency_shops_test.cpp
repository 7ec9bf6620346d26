// The shops that take gold and gems, against the local server.
#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/shop/dlg_shop.h"
#include "engine/objects/scene.h"
#include "tests/support/player.h"

namespace VelGame {
namespace {

using testing::ElementsAre;

class CurrencyShops : public PlayTest {
 protected:
  void EnterShop(const std::string& change = "player { gem: 1000 gold: 100000 }") {
    Enter(change);
    Open();
  }
  void Open() {
    Tap("Menu/Open/Button");
    Tap("Menu/Market");
    Run(0.5f);
  }
  static int64_t Held(int32_t item) {
    return Player().GetRes(item == 1 ? EPlayerResType::Gold : EPlayerResType::Gem);
  }
  static const ShopItemData& Special() { return *GetDlg<DlgShop>()->SpecialItemAry[0]->shop_data; }
  static std::string View(const ShopItemData& offer) { return "DlgShop/" + std::to_string(offer.cfg_id); }

  void ExpectToPay(const ShopItemData& offer, int64_t price) {
    const int32_t currency = offer.cfg_shop->cost_item(0);
    const int64_t before = Held(currency);
    EXPECT_EQ(Text(View(offer) + "/Buy"), engine::NumberText(price, "N0"));
    Tap(View(offer) + "/Buy");
    Tap("DlgAwardInfo/Take");
    EXPECT_EQ(Held(currency), before - price);
    EXPECT_TRUE(Sees(View(offer) + "/SoldOut"));
  }
};

TEST_F(CurrencyShops, EachSellsAnOfferOnceAtThePriceThatItShows) {
  EnterShop();
  for (const std::string page : {"1", "2", "3"}) {
    Tap("DlgShop/Panel/" + page);
    const auto& plain = *Get<DlgShopItem>("DlgShop/Goods").shop_data;
    ExpectToPay(plain, plain.cfg_shop->cost_item(1));
    ExpectToPay(Special(), Special().cfg_shop->discount());
    Tap(View(plain) + "/Buy");
    Run(2);
    Look("shop_" + page);
  }
  EXPECT_EQ(Sent<Msg::MsgShopBuy>(), 6);
  EXPECT_EQ(Sent<Msg::MsgShopReset>(), 1);
  ExpectSameAfterLogin();
  Open();
  EXPECT_EQ(Count("DlgShop/SoldOut"), 2u);
}

TEST_F(CurrencyShops, ShardsWearTheBadgeOfTheirDragonsQuality) {
  EnterShop();
  for (const auto& [offer, quality] : {std::pair{"109", 1}, {"111", 2}, {"112", 3}})
    EXPECT_EQ(*Get<DlgShopItem>(std::string("DlgShop/") + offer).DragonCorner->Find<engine::Image>()->sprite,
              engine::Format("quality/shard_small_{0}", quality));
}

TEST_F(CurrencyShops, WhatWasNotSoldStaysOnSale) {
  EnterShop();
  const std::string view = View(Special());
  Refuse<Msg::MsgShopBuy>();
  Tap(view + "/Buy");
  EXPECT_EQ(Alerts().size(), 1u);
  for (const char* reply : {"RetErr: 1", "RetErr: 1 ExecRet { err: 'TEXT_GOLD_NUM_ERR' }"}) {
    server.Answer<Msg::MsgShopBuy>(
        [reply](server::Game&, const Msg::MsgShopBuy&) { return Parse<Msg::MsgShopBuyResponse>(reply); });
    Tap(view + "/Buy");
    EXPECT_EQ(Alerts().size(), 1u) << reply;
  }
  EXPECT_EQ(Sent<Msg::MsgShopBuy>(), 3);
  EXPECT_FALSE(Sees(view + "/SoldOut"));
  EXPECT_THAT(OpenDialogs(), ElementsAre("DlgShop"));
  EXPECT_TRUE(Player().extInfo.blackshopbuyids().empty());
}

TEST_F(CurrencyShops, AsksNothingThatThePlayerCannotPay) {
  EnterShop("player { gem: 0 gold: 0 }");
  Press("DlgShop/101/Icon");
  EXPECT_THAT(Text("Canvas/Tooltip"), testing::HasSubstr(TableText("TEXT_ITEM_INFO_38")));
  Release();
  Tap("DlgShop/101/Buy");
  Tap("DlgShop/Reset");
  EXPECT_THAT(Alerts(), ElementsAre(TableText("TEXT_GOLD_NUM_ERR"), TableText("TEXT_MERGESCROLL_NUM_ERR")));
  EXPECT_EQ(Sent<Msg::MsgShopBuy>() + Sent<Msg::MsgShopReset>(), 1);
}

TEST_F(CurrencyShops, APaidResetRestocksOneShopUpToTheDaysLimit) {
  EnterShop("player { gem: 100 } extra { BlackShopBuyIDs: 101 GuildShopBuyIDs: 301 GuildShopResetCnt: 2 }");
  Tap("DlgShop/Panel/3");
  EXPECT_TRUE(Sees("DlgShop/301/SoldOut"));
  Tap("DlgShop/Reset");
  EXPECT_FALSE(Sees("DlgShop/SoldOut"));
  Tap("DlgShop/Reset");
  EXPECT_THAT(Alerts(), ElementsAre(TableText("TEXT_ResetMaxNumErr")));
  EXPECT_EQ(Held(2), 90);
  Tap("DlgShop/Panel/1");
  EXPECT_TRUE(Sees("DlgShop/101/SoldOut"));
  for (int taps = 0; taps < 2; ++taps) Tap("DlgShop/Reset");
  EXPECT_THAT(Alerts(), ElementsAre(TableText("TEXT_SHOP_FULL")));
  EXPECT_EQ(Held(2), 80) << "a full shelf costs nothing";
  ExpectSameAfterLogin();

  server.Answer<Msg::MsgShopReset>([](server::Game&, const Msg::MsgShopReset& request) {
    return Parse<Msg::MsgShopResetResponse>(request.ispaygem() ? "RetErr: 1 IsPayGem: true" : "");
  });
  EnterShop("extra { BlackShopBuyIDs: 101 }");
  Tap("DlgShop/Reset");
  EXPECT_THAT(Alerts(), ElementsAre(testing::HasSubstr(TableText("TEXT_REFUSED"))));
}

TEST_F(CurrencyShops, MidnightAddsDiscountsAndThoseShownStillHold) {
  EnterShop();
  const auto& yesterdays = Special();
  const size_t before = Count("DlgShop/OldPrice");
  SkipToMidnight(1);
  Run(4);
  EXPECT_EQ(Sent<Msg::MsgShopReset>(), 2);
  EXPECT_GT(Count("DlgShop/OldPrice"), before);
  EXPECT_EQ(Count("DlgShop/Specials/OldPrice"), 3u);
  Look("shop_next_day");
  ExpectToPay(yesterdays, yesterdays.cfg_shop->discount());
}

TEST_F(CurrencyShops, MidnightRestocksThemInAGameThatIsLeftOpen) {
  EnterShop("player { gem: 100 gold: 50000 } extra { BlackShopBuyIDs: 101 BlackShopResetCnt: 3 }");
  int64_t gems = 100;
  for (const bool isOpen : {true, false, true}) {
    EXPECT_TRUE(Sees("DlgShop/101/SoldOut"));
    if (!isOpen) CloseDialogs();
    SkipToMidnight(0.2);
    Run(2);
    if (!isOpen) Open();
    EXPECT_FALSE(Sees("DlgShop/SoldOut"));
    Tap("DlgShop/Reset");
    EXPECT_THAT(Alerts(), ElementsAre(TableText("TEXT_SHOP_FULL")));
    for (const bool isFirst : {true, false}) {
      Tap("DlgShop/101/Buy");
      Tap("DlgAwardInfo/Take");
      if (isFirst) Tap("DlgShop/Reset");
    }
    EXPECT_EQ(Held(2), gems -= 10);
  }
  ExpectSameAfterLogin();
  Open();
  EXPECT_TRUE(Sees("DlgShop/101/SoldOut"));
}

TEST_F(CurrencyShops, OneWithoutOffersSaysThatItOpensSoon) {
  EnterShop();
  DlgShopMediator::instance->ShopDataMap.erase(Msg::GuildShop);
  Tap("DlgShop/Panel/3");
  Look("shop_coming_soon");
  EXPECT_TRUE(Sees("DlgShop/ComingSoon"));
  EXPECT_FALSE(Sees("DlgShop/Reset") || Sees("DlgShop/Buy"));
  Tap("DlgShop/Panel/1");
  EXPECT_FALSE(Sees("DlgShop/ComingSoon"));
  EXPECT_TRUE(Sees("DlgShop/Time"));
}

TEST_F(CurrencyShops, ClosingWhileARequestIsOutLosesNothing) {
  Refuse<Msg::MsgShopReset>();
  EnterShop();
  CloseDialogs();
  Open();  // asks again
  const std::string view = View(Special());
  Stall<Msg::MsgShopBuy>();
  Tap(view + "/Buy");
  GetDlg<DlgShop>()->Close();
  Resume();
  Tap("DlgAwardInfo/Take");
  Open();
  EXPECT_TRUE(Sees(view + "/SoldOut"));

  engine::Scenes::Get().Load("GamePlayScene");
  Run(3);
  CloseDialogs();
  Open();
  EXPECT_TRUE(Sees(view + "/SoldOut"));
  ExpectSameAfterLogin();
}

}  // namespace
}  // namespace VelGame
