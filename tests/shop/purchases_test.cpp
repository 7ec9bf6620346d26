#include "client/shop/iap_system.h"
#include "platform/stand_ins.h"
#include "tests/support/rules.h"

namespace VelGame {

struct SellingStore : platform::StandInStore {
  Listener* shop = nullptr;
  std::vector<std::string> confirmed;

  void Start(const std::vector<std::string>&, Listener& listener) override { shop = &listener; }
  bool IsStarted() const override { return shop; }
  std::optional<Product> Find(const std::string& id) const override {
    Product product;
    product.id = id;
    product.isAvailable = true;
    return product;
  }
  void Buy(const std::string& id) override { shop->ProcessPurchase(*Find(id)); }
  void Confirm(const std::string& id) override { confirmed.push_back(id); }
};

class Purchases : public Rules {
 protected:
  IAPSystem& iap = IAPSystem::Instance();
  std::unique_ptr<platform::Store> before = std::move(platform::OutsideServices::Get().store);
  ~Purchases() override { platform::OutsideServices::Get().store = std::move(before); }
  void Open(std::unique_ptr<platform::Store> store) {
    platform::OutsideServices::Get().store = std::move(store);
    iap.InitProducts(Parse<Msg::IAPInfoResponse>("products{productID:'android.gems' price:4.99}"));
  }
};

TEST_F(Purchases, ShowPricesButSellNothingWithoutAStore) {
  EnterPlayScene();
  Open(std::make_unique<platform::StandInStore>());
  EXPECT_EQ(iap.GetProductData("android.gems")->priceText, "$4.99");
  EXPECT_FALSE(iap.GetProductData("android.unknown"));
  iap.BuyProductID("android.gems");
  EXPECT_TRUE(iap.memData->iapRes->order().empty());
}

TEST_F(Purchases, AreConfirmedOnceThePlayerHasThem) {
  EnterPlayScene();
  Login();
  auto store = std::make_unique<SellingStore>();
  auto& sold = store->confirmed;
  Open(std::move(store));
  iap.memData->AddListener(&ear, &Ear::OnEvent);
  IAPGrantResult result;
  result.retErr = 1;
  iap.grant = [&](auto&, auto granted) { granted(result); };
  iap.BuyProductID("android.gems");
  EXPECT_TRUE(sold.empty()) << "the server has refused it";

  result.retErr = 0;
  result.order = {Parse<Msg::IAPProductEntity>("productID:'android.gems' num:1")};
  result.itemRet = {Parse<Msg::ItemExecRet>("ret:Exec staticID:2 num:100 retParam:[100]")};
  iap.BuyProductID("android.gems");
  EXPECT_THAT(sold, testing::ElementsAre("android.gems"));
  EXPECT_EQ(player.GetRes(Res::Gem), 100);
  EXPECT_EQ(iap.memData->GetProductByOrder("android.gems")->num(), 1);
  EXPECT_THAT(ear.heard, testing::ElementsAre(EEventType::IAPBuyFinish));
}

}  // namespace VelGame
