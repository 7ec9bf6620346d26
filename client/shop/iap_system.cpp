/*
 * Brings what was bought for real money from the store to the player. InitProducts takes over the
 * catalogue at login, starts the store if it isn't ready and has unconfirmed purchases reported
 * again. ProcessPurchase and ClaimDailyFreeGift both lead to BeginGrant, which queues one IE_Grant
 * behind another; each asks the grant service, hands over the items and, for a paid product,
 * confirms to the store at the very end. The orders in memData->iapRes are the shared state:
 * grants and daily awards write them, and the IsCanGet questions read them.
 */
#include "client/shop/iap_system.h"

#include <charconv>

#include "client/core/time_system.h"
#include "client/data/item_system.h"
#include "client/shop/attribution_mediator.h"
#include "client/ui/dialog.h"
#include "client/ui/ui_system.h"
#include "engine/objects/json.h"
#include "engine/system/text_format.h"

namespace VelGame {

using engine::Log;
using platform::OutsideServices;

static platform::Store& Store() { return *OutsideServices::Get().store; }

// The type is tested before the value is read, because the failure events carry an int32_t in the
// same place. A refused result counts as none.
const IAPGrantResult* IAPGrantResult::Of(EEventType type, const GEventArg& arg) {
  const auto* result = type == EEventType::IAPBuyFinish ? arg.Get<IAPGrantResult>(0) : nullptr;
  return result && result->retErr == 0 ? result : nullptr;
}

void IAPSystem::Init() { memData = MemTableBase::CreateTable<MemIAP>("MemIAP"); }

// --- the catalogue ---

// The price as it was written: 69.99 travels as 69.989998.
static double AsDecimal(float price) {
  char digits[32];
  double decimal = 0;
  // The shortest digits that still name this float are read again as a double: 4.99f is written as
  // "4.99" and comes back as the double nearest to 4.99, where a plain cast would give 4.98999977.
  std::from_chars(digits, std::to_chars(std::begin(digits), std::end(digits), price).ptr, decimal);
  return decimal;
}

void IAPSystem::InitProducts(const Msg::IAPInfoResponse& res) {
  // What they would bring may be in this login already. The store reports them again.
  for (auto& [id, asking] : granting_) asking.Stop();
  // With a new login these products may be claimed again: if an unanswered claim was booked after
  // all, its items have come with the login.
  unheard_.clear();
  memData->iapRes = res;
  testProducts_.clear();
  for (auto& entry : res.products()) {
    const std::string& id = entry.productid();
    // Ids of earlier logins stay in this list and none is entered twice, while testProducts_ is
    // rebuilt and holds the present catalogue only.
    if (std::ranges::count(managedProducts_, id) == 0) managedProducts_.push_back(id);
    Product& product = testProducts_[id];
    // The id serves for every text. GetProductData hands this entry out only until the store is
    // ready.
    product.id = product.title = product.description = product.currency = id;
    product.price = AsDecimal(entry.price());
    product.priceText = engine::Format("${0}", entry.price());
  }
  // Comes after the catalogue is filled, since a store may call OnInitialized from within Start,
  // and that looks the products up at once. LocalStore does so and finds them in memData.
  InitializePurchasing();
  memData->Start(ReleaseAllUnfinishedTransactionsOnFirstRunEnumerator());
}
void IAPSystem::InitializePurchasing() {
  // A store that is ready stays so over later logins. One that failed to start gets another try at
  // the next login.
  if (!IsInitialized()) Store().Start(managedProducts_, *this);
}
engine::Routine IAPSystem::ReleaseAllUnfinishedTransactionsOnFirstRunEnumerator() {
  // Runs after each login, not just the first. If the store never gets ready, the routine stays
  // here and nothing is restored.
  co_await engine::Until([this] { return IsInitialized(); });
  Store().RestorePurchases(&OnTransactionsRestored);
}
void IAPSystem::OnTransactionsRestored(bool success) {
  Log::Info(engine::Format("Transactions restored.{0}", success));
}

std::optional<IAPSystem::Product> IAPSystem::GetProductData(const std::string& productID) const {
  // Once the store is ready its answer is final: a product that it doesn't know gives none, even
  // if the catalogue has it.
  if (IsInitialized()) return Store().Find(productID);
  const auto known = testProducts_.find(productID);
  return known == testProducts_.end() ? std::nullopt : std::optional(known->second);
}

void IAPSystem::OnInitialized() {
  // From here on purchases are let through, prices come from the store, and the routine that waits
  // to restore purchases goes on.
  isInitialized_ = true;
  Log::Info("Available items:");
  for (auto& id : managedProducts_)
    if (const auto product = Store().Find(id); product && product->isAvailable)
      Log::Info(id + " " + product->title + " " + product->priceText);
}
void IAPSystem::OnInitializeFailed(platform::Store::StartFailure reason) {
  using enum platform::Store::StartFailure;
  Log::Info("Billing failed to initialize!");
  if (reason == PurchasingUnavailable) Log::Info("Billing disabled!");
  if (reason == NoProductsAvailable) Log::Info("No products available for purchase!");
  if (reason == AppNotKnown) Log::Error("Is your App correctly uploaded on the relevant publisher console?");
  memData->SendEvent(EEventType::IAPPurchaseFailed, int32_t(reason));
}

// --- a purchase ---

engine::Routine IAPSystem::IE_IAPBuy(std::string productID) {
  if (!IsInitialized()) co_return UISystem::Instance().ShowAlertTableText("TEXT_IAP_NOT_INIT");
  const auto product = Store().Find(productID);
  if (!product || !product->isAvailable)
    co_return Log::Error(
        "[IAPSystem] >>>>>> BuyProductID: FAIL. Not purchasing product, either is not found or is not "
        "available for purchase");
  Log::Info(engine::Format("[IAPSystem] <<<<<< Purchasing product asychronously: '{0}'", productID));
  // Only begins the purchase. How it ends is told later through ProcessPurchase, OnPurchaseFailed
  // or OnDeferred.
  Store().Buy(productID);
}
void IAPSystem::OnPurchaseFailed(const std::string& productID, int reason) {
  Log::Info("Purchase failed: " + productID);
  Log::Info(std::to_string(reason));
  memData->SendEvent(EEventType::IAPInitBillingFailed, int32_t(reason));
}
void IAPSystem::OnDeferred(const std::string& productID) { Log::Info("Purchase deferred: " + productID); }

void IAPSystem::ProcessPurchase(const Product& product) {
  // Returning without a Confirm leaves the receipt with the store, which can report it again after
  // a later login.
  if (!grant) return Log::Error("Nobody can check the purchase of " + product.id + ": it waits.");
  BeginGrant(product.id, product);
}
void IAPSystem::ClaimDailyFreeGift() {
  if (!grant) return UISystem::Instance().ShowAlertTableText("TEXT_IAP_NOT_INIT");
  // Having no product marks the gift as free: IE_Grant then sends an empty receipt, reports
  // nothing to the outside services and confirms nothing to the store.
  BeginGrant(std::string(GameCfg::DailyFreeGiftID), std::nullopt);
}

// --- its grant ---

void IAPSystem::BeginGrant(const std::string& productID, const std::optional<Product>& paid) {
  // It may be booked by now. Another claim would only confirm it: the next login has its items.
  if (paid && unheard_.contains(productID))
    return UISystem::Instance().ShowAlertTableText("TEXT_IAP_NOT_GRANTED");
  // A claim that still runs for this product swallows the second one. Otherwise the new routine
  // gets the latest one to wait for and becomes the latest itself: with A running, B waits for A
  // and C waits for B, so the results are applied in the order A, B, C.
  if (auto& asking = granting_[productID]; !asking)
    lastGrant_ = asking = memData->Start(IE_Grant(productID, paid, lastGrant_));
}
bool IAPSystem::IsGranting() const {
  // Entries stay in the map after their routine has ended, so the handle is asked and not the size
  // of the map.
  return std::ranges::any_of(granting_, [](auto& entry) { return bool(entry.second); });
}

// The parameters are copies, because the routine outlives the call that started it and with it the
// caller's references.
engine::Routine IAPSystem::IE_Grant(std::string productID, std::optional<Product> paid,
                                    engine::Running before) {
  // One at a time: each result has the whole list of orders, so an older one must not come after a newer one.
  if (before) co_await before;
  // One that is restored while the game loads waits for the scene that shows what it brings.
  if (!SceneHooks::board) co_await engine::Until([] { return bool(SceneHooks::board); });
  // Created after both waits, so it covers the claim alone and not the time in the queue. Each
  // co_return below ends it.
  const WaitScreen wait;
  const auto result = co_await grant->Ask(productID, paid ? paid->receipt : "");
  // No answer leaves open whether the purchase was booked, so BeginGrant turns further claims away
  // until the next login. A refusal is a clear answer and isn't noted here, so that product may be
  // claimed again.
  if (paid && !result) unheard_.insert(productID);
  // A free gift is refused when it was booked before and the answer was lost: the next login has it, too.
  if (!result || result->retErr != 0)
    co_return UISystem::Instance().ShowAlertTableText(paid || result ? "TEXT_IAP_NOT_GRANTED"
                                                                     : "TEXT_IAP_NOT_INIT");
  // From here on the server has booked it: nothing may keep the items or the confirmation back.
  if (paid) engine::Guarded("the report of a purchase", [&] { ThirdCount(*paid); });
  engine::Guarded("a purchase", [&] { HandOver(*result); });
  // Must stay behind HandOver. If the program ends before this line, the store still has the
  // receipt and reports it again, and the server then grants it without items.
  if (paid) Store().Confirm(productID);
  if (paid && result->itemRet.empty()) UISystem::Instance().ShowGreenTableText("TEXT_IAP_BOOKED");
}

// The orders are replaced before the event goes out, because listeners such as OfferShop rebuild
// their rows from them at once.
void IAPSystem::HandOver(const IAPGrantResult& result) {
  ItemSystem::Instance().ExecItems(result.itemRet);
  if (memData->iapRes) memData->iapRes->mutable_order()->Assign(result.order.begin(), result.order.end());
  memData->SendEvent(EEventType::IAPBuyFinish, result);
}

// --- its report ---

// The text of one member; none when the text around it is no such record.
static std::optional<std::string> Member(const std::string& text, std::string_view name) {
  try {
    const engine::Document document("receipt", text);
    const auto* member = document.Root().Find(name);
    // The text is copied, since the document that it was read from ends with this block. A member
    // of another kind than text counts as missing.
    if (member && member->kind == engine::Json::text) return std::string(member->value);
  } catch (const engine::JsonError&) {  // its words could quote the receipt, which belongs in no log
  }
  return {};
}
static std::optional<std::string> SignatureOf(const std::string& receipt) {
  const auto store = Member(receipt, "Store"), payload = Member(receipt, "Payload");
  if (!store || !payload) return {};
  // Three outcomes: none when the receipt can't be read, an empty text when it is from another
  // store, else the signature, which lies in a second JSON text inside Payload.
  return store->find("GooglePlay") == std::string::npos ? "" : Member(*payload, "signature");
}

void IAPSystem::ThirdCount(const Product& product) const {
  AppsFlyerMediator::Instance().LogEventPurchase(product.id, product.currency, float(product.price));
  OutsideServices::Get().social->ReportPurchase(float(product.price), product.currency, product.id);
  // The two services above get the store's price and currency. Analytics gets the catalogue's
  // price in dollars, so a product that has left the catalogue isn't reported there.
  const auto known = testProducts_.find(product.id);
  if (known == testProducts_.end()) return;
  const auto signature = SignatureOf(product.receipt);
  if (!signature)
    return Log::Warning("The receipt of " + product.id + " can't be read: analytics isn't told.");
  BuyIapEvent("USD", known->second.price, "iap", product.id, product.receipt, *signature, "shop");
}
void IAPSystem::BuyIapEvent(const std::string& currency, double price, const std::string& itemType,
                            const std::string& itemId, const std::string& receipt,
                            const std::string& signature, const std::string& cartType) {
  const double cents = price * 100 + 1e-6;  // 19.99 x 100 falls just short of 1999
  // Converting a double beyond the range of int is undefined. The limit of 2e9 lies just under the
  // largest int, 2147483647; a price of 20000000 or more, or one that is no number, goes out as 0.
  OutsideServices::Get().analytics->Report(
      {currency, itemType, itemId, cartType, receipt, signature, std::abs(cents) < 2e9 ? int(cents) : 0});
}

// --- what waits to be claimed ---

bool IAPSystem::IsAwardDue(const Msg::IAPProductEntity& order) {
  // A time of 0 means that no award was taken yet, so a new order is due at once.
  return order.exectime() <= 0 || TimeSystem::NowNewDay(order.exectime());
}
bool IAPSystem::IsCanGetDailyFreeGift() const {
  if (!grant || !memData->GetProduct(GameCfg::DailyFreeGiftID)) return false;  // nobody would give it
  const auto* order = memData->GetProductByOrder(GameCfg::DailyFreeGiftID);
  // With num 1 and deathnum 1 the gift is used up until its order times out; with num 0 it can
  // still be had.
  return !order || memData->IsTimeOut(GameCfg::DailyFreeGiftID) || order->num() < order->deathnum();
}
bool IAPSystem::IsCanGetCard(std::string_view productID) const {
  const auto* order = memData->GetProductByOrder(productID);
  // Without an order the answer is no. A card that has run out answers yes, even when its last
  // award was taken today.
  return order && (memData->IsTimeOut(productID) || IsAwardDue(*order));
}
bool IAPSystem::IsCanGetIAPSeventDay() const {
  const auto* order = memData->GetProductByOrder(GameCfg::SevenDayGiftID);
  // Lets the indices 0 to 6 through, which makes seven awards. From 7 on nothing is due, whatever
  // the day.
  return order && order->execindex() <= 6 && IsAwardDue(*order);
}

void IAPSystem::TakeDailyAward(std::string_view productID, const Msg::IAPProductEntity& after,
                               const google::protobuf::RepeatedPtrField<Msg::ItemExecRet>& items) {
  // The items are applied even when there is no catalogue to note the award in.
  ItemSystem::Instance().ExecItems(items);
  if (!memData->iapRes) return;
  for (auto& order : *memData->iapRes->mutable_order()) {
    if (order.productid() != productID) continue;
    // Without the new time IsAwardDue would go on saying yes. No event is sent here, unlike in
    // HandOver, so the caller has to refresh what it shows.
    order.set_exectime(after.exectime());
    order.set_execindex(after.execindex());
  }
}

}  // namespace VelGame
