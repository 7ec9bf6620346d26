#include "client/shop/iap_system.h"

#include "client/core/time_system.h"
#include "client/data/item_system.h"
#include "client/shop/attribution_mediator.h"
#include "client/ui/ui_system.h"
#include "engine/objects/json.h"
#include "engine/system/text_format.h"

namespace VelGame {

using platform::OutsideServices;

void IAPSystem::Init() { memData = MemTableBase::CreateTable<MemIAP>("MemIAP"); }

// --- the catalogue ---

void IAPSystem::InitProducts(const Msg::IAPInfoResponse& res) {
  memData->iapRes = res;
  catalogueProducts_.clear();
  for (auto& entry : res.products()) {
    const std::string& id = entry.productid();
    managedProducts_.push_back(id);
    Product& product = catalogueProducts_[id];
    product.id = product.title = product.description = product.currency = id;
    product.price = double(entry.price());
    product.priceText = engine::Format("${0}", entry.price());
  }
  if (!IsInitialized()) OutsideServices::Get().store->Start(managedProducts_, *this);
}
bool IAPSystem::IsInitialized() const { return OutsideServices::Get().store->IsStarted(); }

std::optional<IAPSystem::Product> IAPSystem::GetProductData(const std::string& productID) const {
  if (IsInitialized()) return OutsideServices::Get().store->Find(productID);
  const auto known = catalogueProducts_.find(productID);
  return known == catalogueProducts_.end() ? std::nullopt : std::optional(known->second);
}

void IAPSystem::OnInitialized() {
  engine::Log::Info("Available items:");
  for (auto& id : managedProducts_)
    if (const auto product = OutsideServices::Get().store->Find(id); product && product->isAvailable)
      engine::Log::Info(id + " " + product->title + " " + product->priceText);
  OutsideServices::Get().store->RestorePurchases([](bool success) {
    engine::Log::Info(std::string("Transactions restored. ") + (success ? "True" : "False"));
  });
}
void IAPSystem::OnInitializeFailed(platform::Store::StartFailure reason) {
  using enum platform::Store::StartFailure;
  engine::Log::Info("Billing failed to initialize!");
  if (reason == PurchasingUnavailable) engine::Log::Info("Billing disabled!");
  if (reason == NoProductsAvailable) engine::Log::Info("No products available for purchase!");
  if (reason == AppNotKnown)
    engine::Log::Error("Is your App correctly uploaded on the relevant publisher console?");
  memData->SendEvent(EEventType::IAPPurchaseFailed, int32_t(reason));
}

// --- a purchase ---

void IAPSystem::BuyProductID(const std::string& productID) {
  if (!IsInitialized()) return UISystem::Instance().ShowAlertTableText("TEXT_IAP_NOT_INIT");
  const auto product = OutsideServices::Get().store->Find(productID);
  if (product && product->isAvailable) return OutsideServices::Get().store->Buy(productID);
  engine::Log::Error("The store doesn't offer " + productID + " at the moment.");
}
void IAPSystem::OnPurchaseFailed(const std::string& productID, int reason) {
  engine::Log::Info("Purchase failed: " + productID + " " + std::to_string(reason));
  memData->SendEvent(EEventType::IAPInitBillingFailed, int32_t(reason));
}

void IAPSystem::ProcessPurchase(const Product& product) {
  if (!grant) return engine::Log::Error("Nobody can check the purchase of " + product.id + ": it waits.");
  grant(product, [this, product](const IAPGrantResult& result) { HandOver(product, result); });
}
void IAPSystem::HandOver(const Product& product, const IAPGrantResult& result) {
  if (result.retErr != 0) return;
  Report(product);
  ItemSystem::Instance().ExecItems(result.itemRet);
  if (memData->iapRes) memData->iapRes->mutable_order()->Assign(result.order.begin(), result.order.end());
  memData->SendEvent(EEventType::IAPBuyFinish, result);
  OutsideServices::Get().store->Confirm(product.id);
}

// The text of one member; none when the text around it is no such record.
static std::string Member(const std::string& text, std::string_view name) {
  try {
    const engine::Document document("receipt", text);
    const auto* member = document.Root().Find(name);
    return member && member->kind == engine::Json::text ? std::string(member->value) : "";
  } catch (const engine::JsonError&) {
    return "";
  }
}

void IAPSystem::Report(const Product& product) const {
  AttributionMediator::Instance().LogEventPurchase(product.id, product.currency, float(product.price));
  OutsideServices::Get().social->ReportPurchase(float(product.price), product.currency, product.id);
  const auto known = catalogueProducts_.find(product.id);
  if (known == catalogueProducts_.end() || product.receipt.empty()) return;
  platform::Analytics::Purchase purchase;
  purchase.currency = "USD";
  purchase.amount = int(known->second.price * 100 + 1e-4);  // 4.99 is stored as 4.98999
  purchase.itemType = "iap";
  purchase.itemId = product.id;
  purchase.cartType = "shop";
  purchase.receipt = product.receipt;
  if (Member(product.receipt, "Store").find("GooglePlay") != std::string::npos)
    purchase.signature = Member(Member(product.receipt, "Payload"), "signature");
  OutsideServices::Get().analytics->Report(purchase);
}

// --- what waits to be claimed ---

static bool IsNewDay(const Msg::IAPProductEntity& order) {
  return order.exectime() <= 0 || TimeSystem::NowNewDay(order.exectime());
}
bool IAPSystem::IsCanGetDailyFreeGift() const {
  const auto* order = memData->GetProductByOrder(GameCfg::DailyFreeGiftID);
  return !order || memData->IsTimeOut(GameCfg::DailyFreeGiftID) || order->num() < order->deathnum();
}
bool IAPSystem::IsCanGetCard(std::string_view productID) const {
  const auto* order = memData->GetProductByOrder(productID);
  return order && (memData->IsTimeOut(productID) || IsNewDay(*order));
}
bool IAPSystem::IsCanGetIAPSeventDay() const {
  const auto* order = memData->GetProductByOrder(GameCfg::SevenDayGiftID);
  return order && order->execindex() <= 6 && IsNewDay(*order);
}

}  // namespace VelGame
