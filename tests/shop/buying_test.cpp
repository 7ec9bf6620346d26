// Buying from the store that takes no money, against the local server.
#include "client/board/hud/panel_game_play_menu_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/shop/local_purchases.h"
#include "client/shop/offer_shops.h"
#include "client/shop/purchase_gifts.h"
#include "client/ui/ui_system.h"
#include "engine/objects/scene.h"
#include "platform/stand_ins.h"
#include "server/purchases.h"
#include "tests/support/accounts.h"
#include "tests/support/calendar.h"
#include "tests/support/network.h"
#include "tests/support/player.h"

namespace VelGame {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class Buying : public PlayTest {
 protected:
  bool hasStore = true;
  int grantPort = server.GrantPort();

  Buying() { Change("player { gem: 0 loginRes { firstSevenRewardIndex: 7 } }"); }
  ~Buying() override {
    platform::OutsideServices::Get().store = std::make_unique<platform::StandInStore>();
    for (const int id : server.Received()) EXPECT_TRUE(id < Msg::TheReserved172 || id > Msg::TheReserved175);
  }
  void OnLaunch() override {
    if (hasStore) UseLocalPurchases(grantPort);
  }

  static int64_t Gems() { return Player().GetRes(EPlayerResType::Gem); }
  static bool Owns(int64_t dragon) {
    return std::ranges::any_of(Player().GetAllSuperDragonEntity(),
                               [&](auto& own) { return own->id() == dragon; });
  }
  void OpenShop() {
    Tap("Menu/Open/Button");
    Tap("Menu/Shop");
    Run(0.6f);
  }
  std::string Offer(const std::string& product) {  // its button, in view
    const std::string button = "DlgIAPShopNew/android." + product + "/Button";
    ScrollTo("DlgIAPShopNew/List", button);
    return button;
  }
  void AwaitGrant() {
    WaitForNetwork([&] { return Frame(), !IAPSystem::Instance().IsGranting(); });
  }
  void Pay() {
    Tap("DlgStandInStore/Buy");
    AwaitGrant();
  }
  void TakeAwards() {
    ASSERT_TRUE(Sees("DlgGetNewDragon") || Sees("DlgAwardInfo"));
    if (Sees("DlgGetNewDragon")) Run(1.1f), Tap("DlgGetNewDragon");
    if (Sees("DlgAwardInfo")) Back();
  }
  void Buy(const std::string& button) {
    Tap(button);
    Pay();
    TakeAwards();
  }
  void Arrive() {  // with the gifts that greet the player
    server.WithGame(ForgetAbsence);
    Launch();
    Reach("GamePlayScene");
    Run(0.7f);
    AwaitGrant();
  }
};

TEST_F(Buying, EachKindOfOfferIsHeldAfterANewLogin) {
  Enter();
  OpenShop();
  Look("shop");
  Buy(Offer("firstgift"));
  EXPECT_FALSE(Sees("android.firstgift"));
  EXPECT_TRUE(Owns(23));
  EXPECT_TRUE(DataSystem::Instance().SupDragonInTeam(23));
  Buy(Offer("monthlycard"));
  Buy(Offer("bigmonthlycard"));
  Buy(Offer("limittimenumgift.1"));
  EXPECT_THAT(Text("android.limittimenumgift.1"), HasSubstr("1/2"));
  Look("shop_bought");
  Buy(Offer("limittimenumgift.1"));
  EXPECT_FALSE(Sees("android.limittimenumgift.1"));
  EXPECT_EQ(Gems(), 300 + 300 + 600 + 2 * 400);

  Buy(Offer("iapgem.5"));
  EXPECT_FALSE(Sees("android.iapgem.5/Extra"));
  Look("shop_gems");
  Buy(Offer("iapgem.5"));
  EXPECT_EQ(Gems(), 2000 + 3 * 6500) << "only the first counts twice";
  ExpectSameAfterLogin();

  Skip(3 * day);
  Enter();
  OpenShop();
  EXPECT_THAT(Text(Offer("limittimenumgift.1")), "$2.99") << "its next round";
}

TEST_F(Buying, ACardPaysOnceADayUntilItEnds) {
  Enter();
  OpenShop();
  const std::string card = Offer("monthlycard");
  Buy(card);
  for (int days = 0; days < 30; ++days) {
    Tap(card);
    TakeAwards();
    Tap(card);
    EXPECT_THAT(Alerts(), ElementsAre(TableText("TEXT_IAP_MONEYLY_AWARD_HAS_GET")));
    Skip(day);
  }
  Tap(card);
  EXPECT_THAT(Alerts(), ElementsAre(TableText("TEXT_IAP_MONEYLY_AWARD_TIMEOUT")));
  EXPECT_EQ(Sent<Msg::GetMonthlyAward>(), 30);
  EXPECT_EQ(Text(card), "$4.99");
  Buy(card);
  EXPECT_EQ(Gems(), 300 + 30 * 100 + 300);
  ExpectSameAfterLogin();
}

TEST_F(Buying, AClaimThatIsRefusedOrOutlivesItsDialogLosesNothing) {
  Enter();
  OpenShop();
  Buy(Offer("monthlycard"));
  Refuse<Msg::GetMonthlyAward>();
  Tap(Offer("monthlycard"));
  EXPECT_EQ(Gems(), 300);

  Stall<Msg::GetMonthlyAward>();
  Tap(Offer("monthlycard"));
  GetDlg<DlgIAPShopNew>()->Close();
  Resume();
  TakeAwards();
  EXPECT_EQ(Gems(), 400);
  EXPECT_FALSE(IAPSystem::Instance().IsCanGetMonthlyCard());
  EXPECT_THAT(OpenDialogs(), IsEmpty());
}

TEST_F(Buying, TheSevenDayGiftGivesWhatItShowsForSevenDays) {
  Enter();
  OpenShop();
  Buy(Offer("firstgift"));
  Tap(Offer("sevendaygift"));
  Back();
  EXPECT_EQ(Sent<Msg::GetIAPSevenDayAward>(), 0);
  Tap(Offer("sevendaygift"));
  Buy("DlgIAPSevenDay/Buy");
  Tap("DlgIAPSevenDay/Buy");
  EXPECT_FALSE(Sees("DlgAwardInfo")) << "a dragon has its own dialog";
  TakeAwards();
  EXPECT_TRUE(Owns(25));
  EXPECT_FALSE(Sees("android.sevendaygift/ImageRedPoint"));

  for (size_t today = 1; today < 7; ++today) {
    Skip(day);
    Arrive();
    Await("DlgIAPSevenDay");
    EXPECT_EQ(Count("DlgIAPSevenDay/Taken"), today);
    if (today == 3) Look("seven_days");
    const auto shown = GetDlg<DlgIAPSevenDay>()->itemDatas[today];
    Back();
    const auto given = Get<UIItemGridController>("DlgAwardInfo").imageIco->sprite;
    EXPECT_EQ(*given, UISystem::GetItemIcon(shown.id));
    EXPECT_THAT(Text("DlgAwardInfo"), HasSubstr(engine::Format("x{0:N0}", shown.num)));
  }
  ExpectSameAfterLogin();
  Skip(day);
  Enter();
  OpenShop();
  EXPECT_FALSE(Sees("android.sevendaygift"));
  EXPECT_EQ(Sent<Msg::GetIAPSevenDayAward>(), 7);
}

TEST_F(Buying, GiftsAreLimitedUntilTheirPeriodEnds) {
  Enter();
  OpenShop();
  Tap("DlgIAPShopNew/Gifts/Button");
  Look("gifts");
  Tap("android.dailygift.free/Button");
  AwaitGrant();
  TakeAwards();
  EXPECT_EQ(Gems(), 10);
  EXPECT_FALSE(IAPSystem::Instance().IsCanGetDailyFreeGift());

  // The calendar begins on a Friday, the 15th of a month of 31 days.
  const struct {
    std::string tab, product, timeLeft;
  } gifts[] = {{"Daily", "dailygift.1", "15:59"},
               {"Weekly", "weeklygift.1", "2 Days"},
               {"Monthly", "moneylygift.1", "16 Days"}};
  for (auto& gift : gifts) {
    Tap("DlgIAPLimitGift/" + gift.tab);
    EXPECT_THAT(Text("DlgIAPLimitGift/Until"), HasSubstr(gift.timeLeft));
    Buy("android." + gift.product + "/Button");
    Tap("android." + gift.product + "/Button");
    EXPECT_THAT(Alerts(), ElementsAre(TableText("TEXT_IAP_PRODUCT_NUM_ERR")));
  }
  Look("gifts_bought");
  for (const int days : {1, 2, 14}) {
    const auto& gift = gifts[days == 14 ? 2 : days - 1];
    Tap("DlgIAPLimitGift/" + gift.tab);
    EXPECT_EQ(Text("android." + gift.product + "/Bought"), "1/1");
    Skip((days - 1) * day);
    SkipToMidnight();
    Run(1.2f);
    Buy("android." + gift.product + "/Button");
  }
  ExpectSameAfterLogin();
}

class BuyingAbroad : public Buying, public testing::WithParamInterface<std::tuple<const char*, bool>> {};
INSTANTIATE_TEST_SUITE_P(InJanuaryAndJuly, BuyingAbroad,
                         testing::Combine(testing::ValuesIn(zones), testing::Bool()));

TEST_P(BuyingAbroad, DeadlinesAndCountdownsEndWithTheServersDay) {
  const auto [zone, inJuly] = GetParam();
  SetZone(zone);
  if (inJuly) Skip(julyMorning - Calendar());
  Skip(day);  // the last one of the limited offer's round
  Enter();
  OpenShop();
  SkipToMidnight(30.9 * minute);
  const std::string card = Offer("monthlycard");
  Buy(card);
  Tap(card);
  TakeAwards();
  EXPECT_THAT(Text(card), HasSubstr("00:30:"));
  EXPECT_THAT(Text("android.limittimenumgift.1"), HasSubstr("00:30:"));
  Tap("DlgIAPShopNew/Gifts/Button");
  Buy("android.dailygift.1/Button");
  EXPECT_EQ(Text("android.dailygift.1/Bought"), "1/1");

  SkipToMidnight();
  Run(1.2f);
  EXPECT_EQ(Text("android.dailygift.1/Bought"), "0/1");
  Back();
  EXPECT_EQ(Text(card), TableText("TEXT_RECEIVE"));
  EXPECT_FALSE(Sees("android.limittimenumgift.1"));

  Skip(28 * day);
  SkipToMidnight(minute);  // of the card's last day
  Tap(Offer("monthlycard"));
  EXPECT_EQ(Gems(), 300 + 100 + 120 + 100);
}

TEST_F(Buying, NothingComesOfACancelledOrARefusedPurchase) {
  Enter();
  OpenShop();
  Tap(Offer("firstgift"));
  TapAt({270, 1100});  // the second tap of a double tap falls beside it
  EXPECT_THAT(Text("DlgStandInStore"), HasSubstr("No money is taken"));
  Tap("DlgStandInStore/Cancel");
  Enter();
  EXPECT_THAT(Account().player().iapinfores().order(), IsEmpty());

  OpenShop();
  Change("player { iapInfoRes { order { productID: 'android.firstgift' num: 1 } } }");
  Tap(Offer("firstgift"));
  Pay();
  EXPECT_THAT(Alerts(), ElementsAre(TableText("TEXT_IAP_NOT_GRANTED")));
  EXPECT_THAT(OpenDialogs(), ElementsAre("DlgIAPShopNew"));
  EXPECT_EQ(Gems(), 0);
  EXPECT_EQ(Account().player().gem(), 0);
}

TEST_F(Buying, APaidPurchaseIsGrantedOnceThoughTheProgramEnds) {
  grantPort = 1;  // nobody listens there
  Arrive();
  Tap("DlgIAPFirstGift/Buy");
  Pay();
  EXPECT_EQ(Account().player().gem(), 0);

  grantPort = server.GrantPort();
  Arrive();
  TakeAwards();
  EXPECT_THAT(OpenDialogs(), IsEmpty()) << "it isn't offered again";
  EXPECT_EQ(Gems(), 300);
  Arrive();
  EXPECT_EQ(Gems(), 300);
}

TEST_F(Buying, ABookedPurchaseIsNotGrantedAgain) {
  Enter();
  OpenShop();
  Tap(Offer("iapgem.1"));
  Run(0.6f);
  Get<TouchController>("DlgStandInStore/Buy").onClick();
  WaitForNetwork([&] {
    if (server.State().player().gem() > 0) return true;
    Frame();  // the verdict is read in one frame and handed over in the next
    return false;
  });
  ASSERT_EQ(Gems(), 0);

  Arrive();
  EXPECT_EQ(Gems(), 200);
  EXPECT_EQ(Account().player().gem(), 200);
  EXPECT_EQ(IAPSystem::Instance().GetProductData("android.iapgem.1")->receipt, "") << "it is confirmed";
}

TEST_F(Buying, TheServerGivesNothingWithoutAReceipt) {
  server.WithGame([](server::Game& game) {
    for (const char* claim : {"productID: 'android.iapgem.1'", "productID: 'android.unknown' receipt: 'r'"})
      EXPECT_NE(server::GrantPurchase(game, Parse<Grant::Claim>(claim)).reterr(), 0) << claim;
  });
}

TEST_F(Buying, WithoutAStoreThePlayerSeesPricesAndIsToldSo) {
  hasStore = false;
  Enter();
  OpenShop();
  EXPECT_EQ(Text(Offer("monthlycard")), "$4.99");
  Tap("DlgIAPShopNew/Gifts/Button");
  Tap("android.dailygift.1/Button");
  Tap("android.dailygift.free/Button");
  EXPECT_THAT(Alerts(), ElementsAre(TableText("TEXT_IAP_NOT_INIT"), TableText("TEXT_IAP_NOT_INIT")));
  EXPECT_FALSE(Sees("android.dailygift.free/ImageRedPoint"));
}

TEST_F(Buying, NothingIsOfferedThatTheServerDoesNotSell) {
  Enter();
  IAPSystem::Instance().InitProducts({});
  engine::Scenes::Get().Load("GamePlayScene");
  Run(3);
  CloseDialogs();
  OpenShop();
  Look("shop_without_catalogue");
  EXPECT_FALSE(Sees("android.firstgift") || Sees("android.sevendaygift") || Sees("DlgIAPShopNew/Gifts"));
  CloseDialogs();
  Run(5);
  EXPECT_FALSE(Sees("Hud/Offer") || GamePlayScene::Instance->panelMenu->iapShop->IsMarked());
}

TEST_F(Buying, TheTipOffersTheNextGiftOnceItHasSlidIn) {
  Enter();
  const auto place = [&] { return Middle("Hud/Offer").x; };
  Run(3.2f);
  EXPECT_GT(place(), screen.x);
  Run(0.5f);
  OpenDlg<DlgIAPFirstGift>();  // while it slides
  Back();
  Run(4.7f);
  EXPECT_NEAR(place(), screen.x - 52, 1);
  Look("tip");
  Tap("Hud/Offer/Main");
  Look("first_gift");
  EXPECT_FALSE(Sees("DlgIAPFirstGift/Stars")) << "they would be those of the copy that he owns";
  Buy("DlgIAPFirstGift/Buy");
  EXPECT_FALSE(Sees("Hud/Offer"));
  OpenDlg<DlgIAPFirstGift>();  // as the tutorial does, whenever its lesson comes
  EXPECT_FALSE(Sees("DlgIAPFirstGift"));

  Enter();
  Run(4.7f);
  Tap("Hud/Offer/Main");
  EXPECT_TRUE(Sees("DlgIAPSevenDay"));
}

TEST_F(Buying, ADrawWithTooFewGemsLeadsToTheShopAndBoughtGemsPayForIt) {
  Enter();
  OpenShop();
  Tap("DlgIAPShopNew/Draws/Ten");
  Tap("DlgLackDiamond/Go");
  EXPECT_THAT(OpenDialogs(), ElementsAre("DlgIAPShopNew"));
  EXPECT_EQ(Count("android.firstgift"), 1u);
  EXPECT_EQ(Sent<Msg::GetPlayerScrolls>(), 2) << "it was opened afresh";

  Buy(Offer("iapgem.3"));
  Back();
  OpenShop();
  Tap("DlgIAPShopNew/Draws/Ten");
  EXPECT_EQ(Gems(), 0);
  EXPECT_TRUE(Sees("DlgGetOneScroll"));
  Look("shop_draw");
}

class OlderShop : public Buying {
  void OnLaunch() override {
    Buying::OnLaunch();
    engine::Scenes::Get().Redirect("GamePlayScene", "OlderShopScene");
  }
};
TEST_F(OlderShop, SellsTheSameOffers) {
  Enter();
  Tap("Hud/OlderShop");
  Buy("DlgIAPShop/android.monthlycard/Icon");  // the whole row is its button
  EXPECT_EQ(Gems(), 300);
}

}  // namespace
}  // namespace VelGame
