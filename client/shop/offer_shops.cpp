/*
 * Shows what is sold for real money as a list of rows and lets the player buy or claim from it.
 * OnEnabled throws the old rows away and calls Rebuild, which runs InitData; that goes through the
 * kinds of offers in a fixed order, and each finds or creates its row through ShowRow. Rows are
 * kept by product id, so later rebuilds refresh or hide them. A rebuild follows a grant, the end
 * of a countdown or a card found to have run out, while a claimed daily award only refreshes its
 * own button.
 */
#include "client/shop/offer_shops.h"

#include "client/board/hud/panel_game_play_menu_controller.h"
#include "client/board/hud/panel_game_play_money_info.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scrolls/dlg_extract_merge_scroll.h"
#include "client/board/scrolls/scroll_draw_panel.h"
#include "client/core/lang_system.h"
#include "client/core/time_system.h"
#include "client/net/requests.h"
#include "client/services/award_dialogs.h"
#include "client/shop/dlg_iap_limit_gift.h"
#include "client/shop/offers.h"
#include "client/shop/purchase_gifts.h"
#include "client/ui/small_widgets.h"
#include "client/ui/ui_system.h"

namespace VelGame {

using engine::Format;

// --- a row ---

void DlgIAPShopItemController::OnCreated() {
  // Calls whatever the button does at the moment of the tap, so the background follows when a
  // card's button changes from buying to claiming.
  if (imageBgTouch && imageTouch) OnTap(imageBgTouch, this, [this] { imageTouch->onClick(); });
}
void DlgIAPShopItemController::OnLateFrame() {
  if (textTime) ShowTimeLeft(*textTime, deathTime - engine::Clock::UnixSeconds());
}

// --- the list ---

void OfferShop::OnCreated() {
  OnTap(touchLimitGift, this, [] { OpenDlg<DlgIAPLimitGift>(); });
}
void OfferShop::OnEnabled() {
  // A rebuild only adds, refreshes or hides rows. Starting empty at each showing keeps rows of
  // products that have left the catalogue from staying behind.
  for (auto& [id, row] : std::exchange(uiProductList_, {})) {
    row->object().Hide();
    engine::Destroy(row->object());
  }
  if (const auto view = context->FindAbove<engine::ScrollView>()) view->ScrollTo(engine::Vec2(0));
  Rebuild();
  Catalogue().ListenWhileEnabled(this, &OfferShop::OnGameIAPEvent);
}
void OfferShop::OnDisabled() {
  // InitData pauses for a frame and would then go on in a closed shop. Its running handle would
  // also make Rebuild do nothing if the shop opened again at once.
  co_init_.Stop();
  if (const auto scene = GamePlayScene::Instance; scene && scene->panelMenu)
    scene->panelMenu->CheckIAPShopUpdatePoint();
}
void OfferShop::OnGameIAPEvent(EEventType type, const GEventArg& arg) {
  if (IAPGrantResult::Of(type, arg)) Rebuild();
}
void OfferShop::Rebuild() {
  // Calls that come while InitData still runs are dropped, so several in one frame build the list
  // once.
  if (!co_init_) co_init_ = Start(InitData());
}

engine::Routine OfferShop::InitData() {
  const auto& catalogue = Catalogue().iapRes;
  for (const auto& part : ofCatalogue) SetShown(part, catalogue && catalogue->products_size() > 0);
  // This marker goes to the front, and ShowRow then puts each row at the marker's place and so
  // pushes it on: the first row gets index 0 and the marker 1, the next row gets 1. The rows thus
  // stand in the order of the calls below.
  listFirst->SetAsFirstSibling();
  ShowFirstGift();
  ShowSevenDayGift();
  ShowCard(Msg::MonthlyCard);
  ShowCard(Msg::BigMonthlyCard);
  ShowLimitedOffers();
  ShowGemPacks();
  co_await engine::NextFrame();
  const bool giftWaits = IAPSystem::Instance().IsCanGetDailyFreeGift();
  redPoint->SetActive(giftWaits);
  textBtnEnterLimitShop->text = TableText(giftWaits ? "TEXT_BTN_FREE_GET" : "TEXT_BTN_GO_BUY");
}

// The product's row, next in the list, with its price and a button that buys it.
OfferShop::Row& OfferShop::ShowRow(Msg::EIAPProductType kind, const std::string& productID) {
  auto& row = uiProductList_[productID];
  if (!row) {
    // The prefabs are picked by the number of the kind, so uiList has to follow the order of
    // EIAPProductType. A kind without an entry makes at() throw.
    row = AddRow(kind == Msg::IAPGem ? gemContext : context, uiList.at(size_t(kind))).Find<Row>();
    row->object().name = productID;
    if (row->textTitle) row->textTitle->text = TableText(productID);
    if (const auto* product = Catalogue().GetProduct(productID); product && row->itemContext)
      ShowItems(row->itemContext, row->itemCell, product->items());
    // Added only when the row is created; at each refresh it would pile up callbacks on the same
    // countdown.
    if (const auto countdown = row->textPrice->object().Find<UITextCDTimeController>())
      countdown->endCallBack.Add(this, &OfferShop::Rebuild);  // the next award is due
  }
  row->object().Show();
  if (kind != Msg::IAPGem) row->object().SetSiblingIndex(listFirst->SiblingIndex());
  // Price and purchase are set at each call, so ShowSevenDayGift and ShowCard must put in their
  // own text and tap after ShowRow, not before.
  ShowPrice(*row->textPrice, productID);
  OnTap(row->imageTouch, this, [this, productID] { BuyProduct(productID); });
  return *row;
}
void OfferShop::HideRow(const std::string& productID) {
  // The row stays in the map, and ShowRow can bring it back when the offer returns.
  if (const auto row = uiProductList_.find(productID); row != uiProductList_.end())
    row->second->object().Hide();
}
void OfferShop::BuyProduct(const std::string& productID) { IAPSystem::Instance().BuyProductID(productID); }

static engine::Ref<engine::Image> ButtonOf(const DlgIAPShopItemController& row) {
  return row.imageTouch->object().Find<engine::Image>();
}
static int32_t TimesBought(const std::string& productID) {
  const auto* order = Catalogue().GetProductByOrder(productID);
  return order ? order->num() : 0;
}

void OfferShop::ShowFirstGift() {
  const std::string id(GameCfg::FirstGiftID);
  // One order of this kind, for whatever product, is enough to take the gift off the list.
  if (!OrdersOfKind(Msg::FirstGift).empty() || !Catalogue().GetProduct(id)) return HideRow(id);
  ShowRow(Msg::FirstGift, id);
}
void OfferShop::ShowSevenDayGift() {
  const std::string id(GameCfg::SevenDayGiftID);
  const auto orders = OrdersOfKind(Msg::SevenDayGift);
  // Before the purchase the catalogue decides, afterwards the number of awards taken. With
  // iapGiftNumDay at 7, index 6 still shows "6/7" and index 7 hides the row, even though the
  // product may still be in the catalogue.
  if (orders.empty() ? !Catalogue().GetProduct(id) : orders[0].execindex() >= iapGiftNumDay)
    return HideRow(id);
  Row& row = ShowRow(Msg::SevenDayGift, id);
  if (!orders.empty()) row.textPrice->text = Format("{0}/{1}", orders[0].execindex(), iapGiftNumDay);
  OnTap(row.imageTouch, this, [] { OpenDlg<DlgIAPSevenDay>(); });
  InitImageBtn(orders.empty() ? id : orders[0].productid(), ButtonOf(row));
}
void OfferShop::ShowCard(Msg::EIAPProductType kind) {
  const auto cards = ProductsOfKind(kind);
  if (cards.empty()) return;
  // Only the first product of the kind gets a row.
  const std::string id = cards[0].productid();
  Row& row = ShowRow(kind, id);
  // While the card runs, its button claims the daily award. Otherwise the price and the purchase
  // that ShowRow has set remain.
  if (!Catalogue().IsTimeOut(id)) {
    row.textPrice->text = TableText("TEXT_RECEIVE");
    OnTap(row.imageTouch, this, [this, id, button = ButtonOf(row)] { GetMoneylyAward(id, button); });
  }
  InitImageBtn(id, ButtonOf(row));
}
void OfferShop::ShowLimitedOffers() {
  for (auto& offer : ProductsOfKind(Msg::LimitTimeNumGift)) {
    const std::string& id = offer.productid();
    if (!Catalogue().CanBuy(id)) {
      HideRow(id);  // else it would take the player's money for what he can't get
      continue;
    }
    Row& row = ShowRow(Msg::LimitTimeNumGift, id);
    // Bought once out of three reads "1/3".
    row.textNum->text = Format("{0}/{1}", TimesBought(id), offer.deathnum());
    row.deathTime = offer.deathtime();
  }
}
void OfferShop::ShowGemPacks() {
  size_t index = 0;
  for (auto& pack : ProductsOfKind(Msg::IAPGem)) {
    Row& row = ShowRow(Msg::IAPGem, pack.productid());
    const int32_t gems = pack.items().empty() ? 0 : pack.items(0).num();
    // Packs beyond the last icon share it: with 6 icons the eighth pack has index 7 and gets icon
    // 5. The list needs at least one icon, since size() - 1 wraps around at 0.
    row.icon->sprite = row.icons.at(std::min(index++, row.icons.size() - 1));
    row.textNum->text = Format("x{0:N0}", gems);
    // The extra is shown until the pack has been bought once. Its number is the same as the pack's
    // own gems.
    row.uiExt->SetActive(TimesBought(pack.productid()) < 1);
    row.textExtNum->text = std::to_string(gems);
  }
}

// --- the daily awards ---

void OfferShop::InitImageBtn(const std::string& productID, engine::Ref<engine::Image> btn) {
  const auto* order = Catalogue().GetProductByOrder(productID);
  const bool claimable = order && IAPSystem::IsAwardDue(*order);
  // The caption has to be the button's first child, and it carries both the text and the
  // countdown.
  const auto caption = btn->object().Child(0);
  if (order) ShowAvailable(*btn, *caption->Find<engine::Text>(), imageBtn, claimable);
  if (const auto countdown = caption->Find<UITextCDTimeController>()) {
    // The countdown runs only when today's award is taken. It ends with the next UTC day, and the
    // callback from ShowRow then rebuilds the list, which makes the button claimable again.
    countdown->SetEnabled(order && !claimable);
    countdown->deathTime = TimeSystem::NextUTCDayStamp();
  }
  SetShown(btn->object().Child("ImageRedPoint"), claimable);
}

void OfferShop::GetMoneylyAward(const std::string& productID, engine::Ref<engine::Image> btn) {
  const auto* order = Catalogue().GetProductByOrder(productID);
  // Checked again at the tap, because the card may have run out since the row was drawn.
  // Rebuilding then puts the purchase back on the button.
  if (!order || order->deathtime() < engine::Clock::UnixSeconds()) {
    UISystem::Instance().ShowAlertTableText("TEXT_IAP_MONEYLY_AWARD_TIMEOUT");
    return Rebuild();
  }
  if (!IAPSystem::IsAwardDue(*order))
    return UISystem::Instance().ShowAlertTableText("TEXT_IAP_MONEYLY_AWARD_HAS_GET");

  Msg::GetMonthlyAward claim;
  claim.set_productid(productID);
  // The first handler uses nothing of the shop, so applying the award doesn't depend on its
  // widgets; the second one only shows the result.
  Request(claim, [](auto& reply, auto& request) {
    if (reply.reterr() == 0)
      IAPSystem::Instance().TakeDailyAward(request.productid(), reply.order(), reply.itemret());
  }).Then(this, [this, btn](auto reply) {
    if (!reply || reply->reterr() != 0) return;
    if (const auto award = reply->itemret().empty() ? nullptr : OpenDlg<DlgAwardInfo>())
      award->InitData({reply->itemret().begin(), reply->itemret().end()});
    // The row may have been destroyed while the request was under way, as happens when the shop is
    // opened anew.
    if (btn) InitImageBtn(reply->order().productid(), btn);
  });
}

// --- the two shops ---

void DlgIAPShopNew::OnEnabled() {
  OfferShop::OnEnabled();
  if (MoneyBar()) MoneyBar()->ShowMergeScrollGem();
}
void DlgIAPShopNew::OnDisabled() {
  OfferShop::OnDisabled();
  // The merge scroll dialog, when open, keeps the bar as it is; otherwise the bar goes back to
  // gold and gems.
  if (MoneyBar() && !IsDlgOpen<DlgExtractMergeScroll>()) MoneyBar()->ShowGoldGem();
}
bool DlgIAPShopNew::CheckMSRedPoint() const { return draws->CheckMSRedPoint(); }

void DlgIAPShop::OnEnabled() {
  OfferShop::OnEnabled();
  if (MoneyBar()) MoneyBar()->ShowGoldGem();
}

void DlgLackDiamond::GoToShop() {
  Close();
  // A shop that is already open is closed and opened anew, which builds its list again and scrolls
  // it to the start.
  if (const auto shop = GetDlg<DlgIAPShopNew>()) shop->Close();
  OpenDlg<DlgIAPShopNew>();
}

FIELDS(DlgIAPShopItemController, textTitle, textPrice, textNum, imageTouch, imageBgTouch, textTime,
       itemContext, itemCell, uiExt, textExtNum, icon, icons)
FIELDS(OfferShop, uiList, context, gemContext, listFirst, ofCatalogue, touchLimitGift, redPoint,
       textBtnEnterLimitShop, imageBtn, iapGiftNumDay)
FIELDS(DlgIAPShopNew, draws)
FIELDS(DlgIAPShop)
FIELDS(DlgLackDiamond, ImageGo)

}  // namespace VelGame
