// The purchase service between a scripted store and a scripted grant.
#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/shop/iap_system.h"
#include "engine/system/text_format.h"
#include "platform/stand_ins.h"
#include "tests/support/player.h"

namespace VelGame {
namespace {

using platform::OutsideServices;
using testing::ElementsAre;

struct SellingStore : platform::StandInStore {
  std::string receipt;
  int starts = 0, restores = 0;
  std::vector<std::string> confirmed;

  void Start(const std::vector<std::string>&, Listener& listener) override {
    ++starts;
    listener.OnInitialized();
  }
  std::optional<Product> Find(const std::string& id) const override {
    return Product{id, "", "", "", "EUR", receipt, 5, true};
  }
  void Buy(const std::string& id) override { IAPSystem::Instance().ProcessPurchase(*Find(id)); }
  void Confirm(const std::string& id) override { confirmed.push_back(id); }
  void RestorePurchases(std::function<void(bool)>) override { ++restores; }
};
struct ScriptedGrant : PurchaseGrant {
  IAPGrantResult result;
  bool isHeard = true;
  engine::Answer<IAPGrantResult> Ask(const std::string&, const std::string&) override {
    engine::Answer<IAPGrantResult> answer;
    isHeard ? answer.Arrive(std::make_shared<IAPGrantResult>(result)) : answer.Lose();
    return answer;
  }
};
struct Analytics : platform::StandInAnalytics {
  std::vector<std::string> heard;
  bool fails = false;
  void Report(const Purchase& purchase) override {
    if (fails) throw std::runtime_error("analytics is down");
    heard.push_back(purchase.currency + " " + std::to_string(purchase.amount) + " " + purchase.signature);
  }
};
struct Attribution : platform::StandInAttribution {
  std::vector<std::string> heard;
  void Start(const std::string&, const std::string&, Listener&) override { heard.push_back("start"); }
  void Report(const std::string& event, const std::map<std::string, std::string>& values) override {
    heard.push_back(event + " " + values.at("af_currency") + " " + values.at("af_revenue"));
  }
};

template <class Script, class Service>
Script& Put(std::unique_ptr<Service>& place) {
  place = std::make_unique<Script>();
  return static_cast<Script&>(*place);
}

class PurchaseService : public PlayTest {
 protected:
  OutsideServices& outside = OutsideServices::Get();
  SellingStore& store = Put<SellingStore>(outside.store);
  Analytics& analytics = Put<Analytics>(outside.analytics);
  Attribution& attribution = Put<Attribution>(outside.attribution);

  ~PurchaseService() override {
    Put<platform::StandInStore>(outside.store);
    Put<platform::StandInAnalytics>(outside.analytics);
    Put<platform::StandInAttribution>(outside.attribution);
  }
  void OnLaunch() override { Put<ScriptedGrant>(IAPSystem::Instance().grant); }
  static ScriptedGrant& Grant() { return static_cast<ScriptedGrant&>(*IAPSystem::Instance().grant); }
  IAPGrantResult& Verdict() { return Grant().result; }
  void Buy(const std::string& id) {
    IAPSystem::Instance().BuyProductID(id);
    Run(0.1f);
  }
};

TEST_F(PurchaseService, StartsTheStoreOnceAndRestoresAtEachLogin) {
  Enter();
  IAPSystem::Instance().InitProducts(Account().player().iapinfores());
  Run(0.1f);
  EXPECT_EQ(store.starts, 1);
  EXPECT_EQ(store.restores, 2);
}

TEST_F(PurchaseService, ReportsWholeCentsAndWhatTheReceiptTells) {
  Enter();
  store.receipt = R"({"Store":"GooglePlay","Payload":"{\"signature\":\"s1\"}"})";
  Buy("android.iapgem.2");
  Buy("android.iapgem.4");
  store.receipt = R"({"Store":"Other","Payload":""})";
  Buy("android.iapgem.6");
  store.receipt = "no record";
  Buy("android.iapgem.1");
  EXPECT_THAT(analytics.heard, ElementsAre("USD 499 s1", "USD 1999 s1", "USD 9999 "));
  EXPECT_EQ(store.confirmed.size(), 4u);
  EXPECT_THAT(attribution.heard, testing::Contains("start").Times(1));
  EXPECT_THAT(attribution.heard, testing::Contains("af_purchase EUR 5.00").Times(4));
}

TEST_F(PurchaseService, ConfirmsWhatWasGrantedWhateverFailsOnTheWay) {
  Enter("player { gem: 7 }");
  store.receipt = R"({"Store":"Other","Payload":""})";
  Verdict().itemRet = {Parse<Msg::ItemExecRet>("ret: Exec staticID: 9999 num: 1"),
                       Parse<Msg::ItemExecRet>("ret: Exec staticID: 2 num: 100 retParam: 107")};
  Verdict().retErr = 1;
  Buy("android.iapgem.1");
  EXPECT_THAT(store.confirmed, testing::IsEmpty());

  Verdict().retErr = 0;
  analytics.fails = true;
  ExpectError("analytics is down");
  ExpectError("item result");
  Buy("android.iapgem.1");
  EXPECT_EQ(Player().GetRes(EPlayerResType::Gem), 107);
  EXPECT_THAT(store.confirmed, ElementsAre("android.iapgem.1"));
}

TEST_F(PurchaseService, OneThatWasBookedUnheardWaitsForTheLoginThatHasItsItems) {
  Enter();
  Grant().isHeard = false;
  Buy("android.iapgem.1");
  Grant().isHeard = true;
  Buy("android.iapgem.1");
  EXPECT_THAT(Alerts(), testing::Each(TableText("TEXT_IAP_NOT_GRANTED")));
  EXPECT_THAT(store.confirmed, testing::IsEmpty());
  Enter();
  Alerts();
  Buy("android.iapgem.1");  // as the store reports it
  EXPECT_THAT(Alerts(), ElementsAre(TableText("TEXT_IAP_BOOKED")));
  EXPECT_THAT(store.confirmed, ElementsAre("android.iapgem.1"));
}

// Books each claim as it comes, for 100 gems more than the one before. Its answers wait for the test.
struct SlowGrant : PurchaseGrant {
  IAPGrantResult booked;
  int gems = 0;
  std::vector<std::pair<engine::Answer<IAPGrantResult>, IAPGrantResult>> waiting;

  engine::Answer<IAPGrantResult> Ask(const std::string& productID, const std::string&) override {
    booked.order.emplace_back().set_productid(productID);
    const int more = 100 * int(booked.order.size());
    booked.itemRet = {Parse<Msg::ItemExecRet>(
        engine::Format("ret: Exec staticID: 2 num: {0} retParam: {1}", more, gems += more))};
    return waiting.emplace_back(engine::Answer<IAPGrantResult>(), booked).first;
  }
  void AnswerTheNewest() {
    if (waiting.empty()) return;
    waiting.back().first.Arrive(std::make_shared<IAPGrantResult>(waiting.back().second));
    waiting.pop_back();
  }
};

TEST_F(PurchaseService, HoldsAndShowsAllThatWereRestoredTogether) {
  Enter("player { gem: 0 }");
  auto& service = IAPSystem::Instance();
  auto& grant = Put<SlowGrant>(service.grant);
  for (const char* id : {"android.monthlycard", "android.sevendaygift", "android.dailygift.1"})
    service.ProcessPurchase(*store.Find(id));
  RunUntil([&] { return grant.AnswerTheNewest(), !service.IsGranting(); });
  EXPECT_EQ(service.memData->iapRes->order_size(), 3);
  EXPECT_EQ(Player().GetRes(EPlayerResType::Gem), 600);
  EXPECT_EQ(store.confirmed.size(), 3u);
  for (const char* gems : {"100", "200", "300"}) {
    Await("DlgAwardInfo", 1);
    EXPECT_THAT(Text("DlgAwardInfo"), testing::HasSubstr(gems));
    Tap("DlgAwardInfo/Take");
  }
}

}  // namespace
}  // namespace VelGame
