// The rewards of adverts against the local server, and the phone's way through the two networks.
#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/shop/ad_mediator.h"
#include "client/shop/advert_offers.h"
#include "engine/objects/scene.h"
#include "engine/system/device.h"
#include "platform/stand_ins.h"
#include "tests/support/player.h"

namespace VelGame {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class Adverts : public PlayTest {
 protected:
  static constexpr int listLength = 7;
  static constexpr float window = 300, pause = 600;

  void EnterAt(int index) {
    Enter("player { AdsIndex: " + std::to_string(index) + " }");
    Run(1);
  }
  void Watch() {
    Tap("DlgAds/Watch");
    Await("DlgAwardInfo");
    Tap("DlgAwardInfo/Take");
  }
  void Pass(float seconds) {  // in long frames
    for (float gone = 0; gone < seconds; ++gone) {
      Skip(1);
      world->Tick(1);
      Settle();
    }
  }
};

TEST_F(Adverts, TheListHoldsPastMidnightAndBeginsAnewWithTheNextLogin) {
  EnterAt(0);
  Look("advert_icon");
  Tap("Adverts/List");
  Watch();
  ExpectSameAfterLogin();
  Tap("Adverts/List");
  Look("advert_list");
  SkipToMidnight(1);
  Run(3);
  EXPECT_THAT(Text("DlgAds/Until"), HasSubstr("00:00:00"));
  const int64_t gold = Player().GetRes(EPlayerResType::Gold);
  Watch();
  EXPECT_EQ(Player().GetRes(EPlayerResType::Gold), gold + 600);  // the second row's hour: six wins
  EXPECT_EQ(Count("DlgAds/Taken"), 2u);
  Enter();
  EXPECT_EQ(Player().AdsIndex, 0);
}

TEST_F(Adverts, OnlyAGrantedRowCountsAndClosingLosesNothing) {
  EnterAt(0);
  Tap("Adverts/List");
  Refuse<Msg::MsgAdsView>();
  Tap("DlgAds/Watch");
  Stall<Msg::MsgAdsView>();
  Tap("DlgAds/Watch");
  GetDlg<DlgAds>()->Close();
  Resume();
  Tap("DlgAwardInfo/Take");
  Tap("Adverts/List");
  server.Answer<Msg::MsgAdsView>(
      [](server::Game&, const Msg::MsgAdsView&) { return Parse<Msg::MsgAdsViewResponse>("RetErr: 1"); });
  Alerts();
  Tap("DlgAds/Watch");
  EXPECT_THAT(Alerts(), ElementsAre(HasSubstr(TableText("TEXT_REFUSED"))));
  EXPECT_EQ(Count("DlgAds/Taken"), 1u);
  ExpectSameAfterLogin();
}

TEST_F(Adverts, OffersFollowTheListWithPausesAndOverMidnight) {
  EnterAt(listLength - 1);
  Tap("Adverts/List");
  Look("advert_list_end");
  Watch();
  CloseDialogs();
  EXPECT_FALSE(Sees("Adverts/List"));
  Pass(pause - 10);
  EXPECT_EQ(Sent<Msg::MsgAdsRadomView>(), 0);
  Pass(15);
  EXPECT_THAT(Text("Adverts/Offer/Time/Text"), HasSubstr("00:04:5"));
  Look("advert_offer");

  SkipToMidnight(window / 2);
  Pass(window);  // it runs out unwatched
  EXPECT_EQ(Sent<Msg::MsgAdsRadomView>(), 2);
  EXPECT_FALSE(Sees("Adverts/Offer"));
  Pass(pause);
  engine::Scenes::Get().Load("GamePlayScene");  // the offer is remembered
  Run(3);
  CloseDialogs();
  Tap("Adverts/Offer");
  Tap("DlgAwardInfo/Take");
  EXPECT_FALSE(Sees("Adverts/Offer"));
  EXPECT_EQ(Sent<Msg::MsgAdsRadomView>(), 3);
}

TEST_F(Adverts, OneClaimIsOutAtATimeAndALostOneHoldsNothingUp) {
  EnterAt(listLength);
  Refuse<Msg::MsgAdsRadomView>();
  Tap("Adverts/Offer");
  Run(0.2f);
  for (int taps = 0; taps < 2; ++taps) Get<AdRandom>("Board/Adverts").OnClick(true);
  Await("DlgAwardInfo");
  EXPECT_EQ(Sent<Msg::MsgAdsRadomView>(), 3);
  ExpectSameAfterLogin();
}

TEST_F(Adverts, AnOfferIsPaidOnceThoughItsReplyIsLost) {
  EnterAt(listLength);
  CutReply<Msg::MsgAdsRadomView>();
  Tap("Adverts/Offer");
  Reach("GameMainScene");
  EnterAt(listLength);
  Alerts();
  Tap("Adverts/Offer");
  Run(0.2f);
  EXPECT_FALSE(Sees("DlgAwardInfo"));
  EXPECT_THAT(Alerts(), ElementsAre(HasSubstr(TableText("TEXT_REFUSED"))));
  Skip(-30 * day);  // the clock was ahead
  Enter();          // which begins the day's list
  EnterAt(listLength);
  Pass(pause + 5);
  EXPECT_TRUE(Sees("Adverts/Offer"));
}

TEST_F(Adverts, AnOfferThatIsTurnedDownSaysSo) {
  EnterAt(listLength);
  for (const char* reply : {"RetErr: 1", R"(RetErr: 1 ExecRet { ret: Err err: "TEXT_REFUSED" })"}) {
    server.Answer<Msg::MsgAdsRadomView>(
        [=](server::Game&, auto&) { return Parse<Msg::MsgAdsRadomViewResponse>(reply); });
    Tap("Adverts/Offer");
    Run(0.2f);
    EXPECT_THAT(Alerts(), ElementsAre(HasSubstr(TableText("TEXT_REFUSED")))) << reply;
    EXPECT_FALSE(Sees("DlgAwardInfo")) << reply;
    Pass(pause + 5);
  }
}

class AdvertsOnAPhone : public Adverts {
 protected:
  platform::StandInRewardedAdverts* first = nullptr;
  platform::StandInVideoAdverts* second = nullptr;

  AdvertsOnAPhone() { Renew(); }
  ~AdvertsOnAPhone() override {
    Quit();
    Renew();
    engine::Device::Get().platform = engine::Platform::other;
  }
  void OnLaunch() override { engine::Device::Get().platform = engine::Platform::android; }
  void Renew() {
    auto& services = platform::OutsideServices::Get();
    services.adverts.reset(first = new platform::StandInRewardedAdverts);
    services.moreAdverts.reset(second = new platform::StandInVideoAdverts);
  }
  void WatchInVain() {
    Tap("DlgAds/Watch");
    Run(1);
    EXPECT_FALSE(Sees("DlgAwardInfo"));
  }
};

TEST_F(AdvertsOnAPhone, OnlyOneThatWasWatchedOnEitherNetworkIsRewarded) {
  first->loads = true;
  EnterAt(0);
  Tap("Adverts/List");
  Watch();
  first->rewards = first->loads = false;  // the next is loaded already
  WatchInVain();
  EXPECT_THAT(Alerts(), ElementsAre());
  WatchInVain();
  EXPECT_THAT(Alerts(), ElementsAre(TableText("TEXT_ADS_NOREADY")));

  second->ready = true;
  Watch();
  second->result = platform::VideoAdverts::Result::Skipped;
  WatchInVain();
  EXPECT_EQ(Sent<Msg::MsgAdsView>(), 2);
}

TEST_F(AdvertsOnAPhone, TheAnswerComesAMomentLaterInWhateverSceneAndMayShowTheNext) {
  first->loads = true;
  EnterAt(0);
  int answers = 0;
  AdMediator::instance->DoPlayAd([&](bool) { AdMediator::instance->DoPlayAd([&](bool) { ++answers; }); });
  engine::Scenes::Get().Load("GamePlayScene");
  Run(0.5f);
  EXPECT_EQ(answers, 0);
  Run(3);
  EXPECT_EQ(answers, 1);
  EXPECT_EQ(first->created, 3);  // the new scene has started no network of its own
}

TEST_F(AdvertsOnAPhone, MoreMergesNeedOneToo) {
  EnterAt(0);
  for (const bool ready : {false, true}) {
    second->ready = ready;
    Tap("AutoMerge/None");
    Tap("DlgAddAutoMerge/Free");
    Run(1);
    EXPECT_EQ(Sent<Msg::AddAutoMergeNum>(), ready ? 1 : 0);
  }
}

}  // namespace
}  // namespace VelGame
