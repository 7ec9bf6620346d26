// The service of purchases for real money.
#pragma once
#include "client/core/game_cfg.h"
#include "client/core/singleton.h"
#include "client/data/mem_iap.h"
#include "engine/objects/routine.h"
#include "platform/services.h"

namespace VelGame {

// What a purchase or a free gift has brought; the value of IAPBuyFinish.
struct IAPGrantResult {
  int32_t retErr = 0;  // 0: granted
  std::vector<Msg::IAPProductEntity> order;
  std::vector<Msg::ItemExecRet> itemRet;

  // For a listener of MemIAP: the result when the event tells of a grant, else none.
  static const IAPGrantResult* Of(EEventType type, const GEventArg& arg);
};

// Has a purchase booked by whoever keeps the account; the client never grants by itself. A receipt that was
// booked before is granted without items: the login has brought them.
class PurchaseGrant {
 public:
  virtual ~PurchaseGrant() = default;
  // A free gift has no receipt. The answer is none when nobody could be reached.
  virtual engine::Answer<IAPGrantResult> Ask(const std::string& productID, const std::string& receipt) = 0;
};

// Keeps the server's catalogue, offers it at the machine's store, and hands over what was bought. A purchase
// is confirmed to the store only when its items are with the player. On a machine without a store it says so
// whenever somebody wants to buy.
//
// Events on memData: IAPBuyFinish: IAPGrantResult; IAPPurchaseFailed, IAPInitBillingFailed: int32_t reason
class IAPSystem : public Singleton<IAPSystem>, public platform::Store::Listener {
 public:
  using Product = platform::Store::Product;

  engine::Ref<MemIAP> memData;
  std::unique_ptr<PurchaseGrant> grant;  // without one, purchases stay with the store

  void Init() override;
  void InitProducts(const Msg::IAPInfoResponse& res);  // at each login
  void InitializePurchasing();
  bool IsInitialized() const { return isInitialized_; }
  std::optional<Product> GetProductData(const std::string& productID) const;  // its price above all

  void BuyProductID(const std::string& productID) { memData->Start(IE_IAPBuy(productID)); }
  engine::Routine IE_IAPBuy(std::string productID);
  void ClaimDailyFreeGift();
  bool IsGranting() const;
  // Applies the daily award of a card or of the seven-day gift; `after` is its order as the server has it
  // now.
  void TakeDailyAward(std::string_view productID, const Msg::IAPProductEntity& after,
                      const google::protobuf::RepeatedPtrField<Msg::ItemExecRet>& items);

  // What the shop's red dot asks.
  static bool IsAwardDue(const Msg::IAPProductEntity& order);  // none was taken today
  bool IsCanGetDailyFreeGift() const;
  bool IsCanGetMonthlyCard() const { return IsCanGetCard(GameCfg::MonthlyCardID); }
  bool IsCanGetBigMonthlyCard() const { return IsCanGetCard(GameCfg::BigMonthlyCardID); }
  bool IsCanGetIAPSeventDay() const;

  // Tell the outside services of a purchase.
  void ThirdCount(const Product& product) const;
  static void BuyIapEvent(const std::string& currency, double price, const std::string& itemType,
                          const std::string& itemId, const std::string& receipt, const std::string& signature,
                          const std::string& cartType);

  // What the store tells.
  void OnInitialized() override;
  void OnInitializeFailed(platform::Store::StartFailure reason) override;
  void ProcessPurchase(const Product& product) override;
  void OnPurchaseFailed(const std::string& productID, int reason) override;
  void OnDeferred(const std::string& productID) override;
  static void OnTransactionsRestored(bool success);

 private:
  engine::Routine ReleaseAllUnfinishedTransactionsOnFirstRunEnumerator();
  void BeginGrant(const std::string& productID, const std::optional<Product>& paid);
  engine::Routine IE_Grant(std::string productID, std::optional<Product> paid, engine::Running before);
  void HandOver(const IAPGrantResult& result);
  bool IsCanGetCard(std::string_view productID) const;

  bool isInitialized_ = false;
  std::vector<std::string> managedProducts_;
  std::map<std::string, Product> testProducts_;      // the catalogue, shown while the store isn't ready
  std::map<std::string, engine::Running> granting_;  // by product
  engine::Running lastGrant_;
  std::set<std::string> unheard_;  // paid products whose claim got no answer since the login
};

}  // namespace VelGame
