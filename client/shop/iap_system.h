// The service of purchases for real money.
#pragma once
#include "client/core/game_cfg.h"
#include "client/core/singleton.h"
#include "client/data/mem_iap.h"
#include "platform/services.h"

namespace VelGame {

// What a purchase or a free gift has brought; the value of IAPBuyFinish.
struct IAPGrantResult {
  int32_t retErr = 0;  // 0: granted
  std::vector<Msg::IAPProductEntity> order;
  std::vector<Msg::ItemExecRet> itemRet;
};

// Keeps the server's catalogue, offers it at the machine's store, and hands over what was bought. A purchase
// is confirmed to the store only when its items are with the player. On a machine without a store it says so
// whenever somebody wants to buy.
//
// Events on memData: IAPBuyFinish: IAPGrantResult; IAPPurchaseFailed, IAPInitBillingFailed: int32_t reason
class IAPSystem : public Singleton<IAPSystem>, private platform::Store::Listener {
 public:
  using Product = platform::Store::Product;
  using Granted = std::function<void(const IAPGrantResult&)>;

  engine::Ref<MemIAP> memData;
  // Checks a purchase with the server and answers with what it gives. While there is nobody to do so,
  // purchases stay with the store.
  std::function<void(const Product&, Granted)> grant;

  void Init() override;
  void InitProducts(const Msg::IAPInfoResponse& res);  // at each login
  bool IsInitialized() const;
  void BuyProductID(const std::string& productID);
  std::optional<Product> GetProductData(const std::string& productID) const;  // its price above all

  // What the shop's red dot asks.
  bool IsCanGetDailyFreeGift() const;
  bool IsCanGetMonthlyCard() const { return IsCanGetCard(GameCfg::MonthlyCardID); }
  bool IsCanGetBigMonthlyCard() const { return IsCanGetCard(GameCfg::BigMonthlyCardID); }
  bool IsCanGetIAPSeventDay() const;

 private:
  void OnInitialized() override;
  void OnInitializeFailed(platform::Store::StartFailure reason) override;
  void ProcessPurchase(const Product& product) override;
  void OnPurchaseFailed(const std::string& productID, int reason) override;

  void HandOver(const Product& product, const IAPGrantResult& result);
  void Report(const Product& product) const;
  bool IsCanGetCard(std::string_view productID) const;

  std::vector<std::string> managedProducts_;
  std::map<std::string, Product> catalogueProducts_;  // by id; shown while the store isn't ready
};

}  // namespace VelGame
