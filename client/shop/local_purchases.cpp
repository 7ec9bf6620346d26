/*
 * Plays both the store and the grant service, so that the whole path of a purchase runs without
 * money. LocalStore asks the player through DlgStandInStore, keeps a receipt in the preferences
 * and reports it to IAPSystem, which claims it through LocalGrant at the local server and then
 * calls Confirm. A product is pending exactly as long as its receipt is stored; Buy, Find and
 * RestorePurchases all go by that.
 */
#include "client/shop/local_purchases.h"

#include <chrono>
#include <random>

#include "client/core/lang_system.h"
#include "client/net/tcp_client.h"
#include "client/proto/grant.pb.h"
#include "client/proto/packer.h"
#include "engine/system/preferences.h"

namespace VelGame {
namespace {

using engine::Preferences;

// Sells the catalogue at its own prices. Like a real store, it keeps a receipt, also over the program's end,
// until the purchase is confirmed, and doesn't sell that product again before.
class LocalStore : public platform::Store {
 public:
  // Both fields are set before the listener is told, because OnInitialized calls Find right away
  // and may lead to further calls.
  void Start(const std::vector<std::string>& productIds, Listener& listener) override {
    productIds_ = productIds;
    listener_ = &listener;
    listener.OnInitialized();
  }
  std::optional<Product> Find(const std::string& id) const override {
    const auto* entry = IAPSystem::Instance().memData->GetProduct(id);
    if (!entry) return {};
    return Product{.id = id,
                   .title = TableText(id),
                   .description = "",
                   .priceText = engine::Format("${0:0.00}", entry->price()),
                   .currency = "USD",
                   .receipt = Preferences::GetText(ReceiptKey(id)),
                   .price = double(entry->price()),
                   .isAvailable = true};
  }
  void Buy(const std::string& id) override {
    // A receipt that is still stored is reported again instead of sold a second time.
    if (ReportPending(id)) return;
    // Find is used without a check: the id must be in the catalogue, as IE_IAPBuy makes sure just
    // before it calls Buy.
    if (const auto dialog = OpenDlg<DlgStandInStore>())
      dialog->Ask(*Find(id), [this, id](bool buys) {
        if (!buys) return listener_->OnPurchaseFailed(id, cancelled);
        // Stored before it is reported: ReportPending reads it from there, and if the program ends
        // in between, RestorePurchases finds it at the next start.
        Preferences::SetText(ReceiptKey(id), NewReceipt());
        ReportPending(id);
      });
  }
  void Confirm(const std::string& id) override { Preferences::Delete(ReceiptKey(id)); }
  void RestorePurchases(std::function<void(bool)> then) override {
    for (auto& id : productIds_) ReportPending(id);
    then(true);
  }

 private:
  static constexpr int cancelled = 4;
  static std::string ReceiptKey(const std::string& id) { return "Receipt." + id; }
  static std::string NewReceipt() {
    std::random_device chance;  // not the game's, which a seed repeats
    // Each purchase needs a receipt of its own, since the server grants a known one without items.
    // The Payload is plain text and the Store isn't GooglePlay, so SignatureOf gives an empty
    // signature.
    return R"({"Store":"StandIn","Payload":")" + engine::Format("{0}-{1}", chance(), chance()) + R"("})";
  }
  // True means that the purchase was reported, not that it was granted.
  bool ReportPending(const std::string& id) {
    const auto product = Find(id);
    if (!product || product->receipt.empty()) return false;
    listener_->ProcessPurchase(*product);
    return true;
  }

  std::vector<std::string> productIds_;
  Listener* listener_ = nullptr;
};

// One connection to the local server for each claim.
class LocalGrant : public PurchaseGrant {
 public:
  explicit LocalGrant(int port) : port_(port) {}
  engine::Answer<IAPGrantResult> Ask(const std::string& productID, const std::string& receipt) override {
    Grant::Claim claim;
    claim.set_productid(productID);
    claim.set_receipt(receipt);
    engine::Answer<IAPGrantResult> answer;
    IAPSystem::Instance().memData->Start(IE_Ask(port_, claim, answer));
    // The caller and the routine hold the same answer; the routine fills it in later.
    return answer;
  }

 private:
  static engine::Routine IE_Ask(int port, Grant::Claim claim, engine::Answer<IAPGrantResult> answer) {
    using Clock = std::chrono::steady_clock;
    const auto end = Clock::now() + std::chrono::seconds(15);
    TCPClientEx line;
    line.OnResult = [&](bool connected) {
      if (!connected) return answer.Lose();
      // The message's number is its place in its .proto file, so moving messages there changes
      // what the server understands.
      line.Send(Packer::PackMsg(claim, Msg::MsgType(Grant::Claim::descriptor()->index())));
    };
    line.OnDisconnected = [&] { answer.Lose(); };
    line.OnMsgReceived = [&](const std::string& body) {
      Grant::Verdict verdict;
      Packer::UnpackMsg(body, verdict);
      const auto result = std::make_shared<IAPGrantResult>();
      result->retErr = verdict.reterr();
      result->order.assign(verdict.order().begin(), verdict.order().end());
      result->itemRet.assign(verdict.itemret().begin(), verdict.itemret().end());
      answer.Arrive(result);
    };
    line.BeginConnect("127.0.0.1", port);
    // A failed connection, a broken one, a verdict or the end of the 15 seconds each finish the
    // answer. Without the time limit a silent server would hold up this grant and the ones queued
    // behind it.
    while (!answer.IsOver()) {
      co_await engine::NextFrame();
      line.Update(0);
      if (Clock::now() > end) answer.Lose();
    }
  }

  int port_;
};

}  // namespace

void UseLocalPurchases(int grantPort) {
  platform::OutsideServices::Get().store = std::make_unique<LocalStore>();
  IAPSystem::Instance().grant = std::make_unique<LocalGrant>(grantPort);
}

void DlgStandInStore::OnCreated() {
  Common().dlgClose.Add(engine::Ref<engine::Entity>(this), [this] { Answer(false); });
  OnTap(touchBuy, this, [this] {
    // Answers before closing, because closing answers no.
    Answer(true);
    Close();
  });
}
void DlgStandInStore::Ask(const IAPSystem::Product& product, std::function<void(bool)> answer) {
  textProduct->text = product.title;
  textPrice->text = product.priceText;
  answer_ = std::move(answer);
}
void DlgStandInStore::Answer(bool buys) {
  // The stored function is taken out before it is called, so a question is answered once and the
  // no that follows a yes finds nothing to call.
  if (const auto answer = std::exchange(answer_, nullptr)) answer(buys);
}

FIELDS(DlgStandInStore, textProduct, textPrice, touchBuy)

}  // namespace VelGame
