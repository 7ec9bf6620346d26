/*
 * Sells two gifts through a dialog each, and advertises them by a tip in the play scene. Whether a
 * gift is on offer is worked out anew from the shared catalogue each time: the product must be
 * listed and have no order yet. A tap starts the purchase; the dialogs and the tip hear of its end
 * through the catalogue's events and then look at the orders again. While one of the dialogs is
 * enabled it keeps the scene's tip hidden.
 */
#include "client/shop/purchase_gifts.h"

#include "client/board/scene/game_play_scene.h"
#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/net/requests.h"
#include "client/services/award_dialogs.h"
#include "client/shop/offer_shops.h"
#include "client/shop/offers.h"
#include "client/startup/game_system.h"
#include "client/team/dragon_card_small.h"
#include "client/ui/ui_system.h"

namespace VelGame {

// productID and dlgName are views, so what they point at must outlive each copy, such as the one
// that the tip's tap keeps.
struct TipsData {
  std::string_view productID;
  int32_t dragonID;
  std::string_view dlgName;
};
static constexpr TipsData firstGift{GameCfg::FirstGiftID, 23, DlgIAPFirstGift::DlgName},
    sevenDayGift{GameCfg::SevenDayGiftID, 25, DlgIAPSevenDay::DlgName};

// Not null once the gift is bought.
static const Msg::IAPProductEntity* OrderOf(const TipsData& gift) {
  return Catalogue().GetProductByOrder(gift.productID);
}
static bool IsOffered(const TipsData& gift) {
  return Catalogue().GetProduct(gift.productID) && !OrderOf(gift);
}
static void Buy(const TipsData& gift) { IAPSystem::Instance().BuyProductID(std::string(gift.productID)); }
static bool IsFirstTime() { return GameSystem::Instance().loginNum == 1; }
static bool HasShop() { return DataSystem::Instance().IsUnlockFunc(Msg::EUFIAP); }
static void ShowTip(bool on) {
  if (GamePlayScene::Instance) SetShown(GamePlayScene::Instance->tipsIAP, on);
}

// --- the first gift ---

bool DlgIAPFirstGift::IsCanGetAward() { return HasShop() && IsFirstTime() && IsOffered(firstGift); }

void DlgIAPFirstGift::OnCreated() {
  item->InitData(firstGift.dragonID);
  item->ShowDragon();
  SetShown(item->imageStar, false);  // the stars on it are those of the copy that the player owns
  SetShown(item, true);
  ShowPrice(*textPrice, firstGift.productID);
  OnTap(touchBtn, this, [this] {
    Buy(firstGift);
    object().Hide();  // the store takes over
  });
}
void DlgIAPFirstGift::OnEnabled() {
  // Comes first, since GoWhenBought may hide the dialog at once, and OnDisabled must have the last
  // word on the tip.
  ShowTip(false);
  Catalogue().ListenWhileEnabled(this, &DlgIAPFirstGift::GoWhenBought, {EEventType::IAPBuyFinish});
  GoWhenBought();
}
void DlgIAPFirstGift::OnDisabled() { ShowTip(true); }
// The player must not pay for it again: the tutorial opens this though he has bought it in the shop, and a
// purchase from the last run is granted while this greets him.
void DlgIAPFirstGift::GoWhenBought() {
  if (!IsOffered(firstGift)) object().Hide();
}

// --- the seven-day gift ---

bool DlgIAPSevenDay::IsCanGetAward() { return HasShop() && IAPSystem::Instance().IsCanGetIAPSeventDay(); }
bool DlgIAPSevenDay::IsCanShow() { return IsFirstTime() && IsCanGetAward(); }

void DlgIAPSevenDay::OnCreated() { Common().dlgClose.Add(this, &DlgIAPSevenDay::GetAward); }
void DlgIAPSevenDay::OnEnabled() {
  Catalogue().ListenWhileEnabled(this, &DlgIAPSevenDay::OnGameIAPEvent);
  InitItem();
  ShowTip(false);
}
void DlgIAPSevenDay::OnDisabled() { ShowTip(true); }
void DlgIAPSevenDay::OnGameIAPEvent(EEventType type, const GEventArg& arg) {
  // Once the order is there, InitItem turns the buying button into the receiving one.
  if (IAPGrantResult::Of(type, arg) && OrderOf(sevenDayGift)) InitItem();
}

void DlgIAPSevenDay::InitItem() {
  using State = DlgSevenDayAwardItem::EState;
  // execindex counts the days already taken, so it is also the index of the next one. With 2, days
  // 0 and 1 are closed and day 2 is selected.
  const auto* order = OrderOf(sevenDayGift);
  for (size_t day = 0; day < items.size(); ++day) {
    SetShown(items[day], day < itemDatas.size());
    if (day >= itemDatas.size()) continue;
    // Set back first, as InitItem runs again on the same items after a purchase and after a claim.
    items[day]->ItemState(State::Open);
    items[day]->SetItem(itemDatas[day].id, itemDatas[day].num);
    if (order && int32_t(day) < order->execindex()) items[day]->ItemState(State::Close);
  }
  if (!order) {
    ShowPrice(*textBtn, sevenDayGift.productID);
    return OnTap(touchBtn, this, [] { Buy(sevenDayGift); });
  }
  InitSelected(order->execindex());
  ShowAvailable(*imageBtn, *textBtn, sprBtnBg, IsCanGetAward());
  textBtn->text = TableText("TEXT_RECEIVE");
  // The tap only closes: dlgClose then runs GetAward, so the button and the other ways of closing
  // share one path.
  OnTap(touchBtn, this, &Dialog::Close);
}
// Once index has reached items.size(), no day is selected.
void DlgIAPSevenDay::InitSelected(int32_t index) {
  for (size_t day = 0; day < items.size(); ++day) items[day]->SetSelected(int32_t(day) == index);
}

void DlgIAPSevenDay::GetAward() {
  // Closing leads here before the purchase too, or when the day's reward is already taken; the
  // server isn't asked then.
  if (!IsCanGetAward()) return;
  // The first callback books the reward and uses nothing of the dialog, which is closing when the
  // request goes out. The second deals with what is on the screen.
  Request(Msg::GetIAPSevenDayAward(), [](auto& reply) {
    if (reply.reterr() == 0)
      IAPSystem::Instance().TakeDailyAward(sevenDayGift.productID, reply.order(), reply.itemret());
  }).Then(this, [this](auto reply) {
    if (!reply || reply->reterr() != 0) return;
    ShowUnlessDragon({reply->itemret().begin(), reply->itemret().end()});
    InitItem();
    // The row that has led here would go on offering the day that was just taken.
    if (IsDlgOpen<DlgIAPShopNew>()) GetDlg<DlgIAPShopNew>()->Rebuild();
    if (IsDlgOpen<DlgIAPShop>()) GetDlg<DlgIAPShop>()->Rebuild();
  });
}

// --- the tip ---

void UIIAPTips::OnCreated() { beginPos_ = object().rect()->Anchored(); }
void UIIAPTips::OnEnabled() {
  Catalogue().ListenWhileEnabled(this, &UIIAPTips::OnGameIAPEvent);
  InitData();
  // InitData may just have hidden the tip, and then there is no entrance to play.
  if (object().IsActive()) Start(ShowTween());
}

void UIIAPTips::InitData() {
  // The first gift goes before the seven-day one, which is tried only when the first isn't on
  // offer.
  const TipsData offer = IsOffered(firstGift) ? firstGift : sevenDayGift;
  if (!IsOffered(offer) || !HasShop()) return object().Hide();
  packageName->text = UISystem::GetText(offer.productID);
  uiItem->InitData(offer.dragonID);
  uiItem->ShowDragon();
  uiItem->panelStar->Hide();
  qualityName->text = UISystem::Instance().GetDragonQualityName(offer.dragonID);
  OnTap(touchBtn, this, [offer] { UISystem::Instance().OpenDlg(offer.dlgName); });
  object().Show();
}

engine::Routine UIIAPTips::ShowTween() {
  // The slide is relative, so it must start at beginPos_ + away to end at beginPos_. With a width
  // of 300 the tip waits 600 to the right, then moves back by 600 in one second.
  const engine::Vec2 away(2 * object().rect()->Size().x, 0);
  slide_.Kill();  // of an entrance that was cut short
  touchBtn->interactable = false;
  object().rect()->SetAnchored(beginPos_ + away);
  co_await engine::Seconds(1);
  // Holds the entrance back while either gift's dialog or a step of the tutorial is active.
  co_await engine::Until([] {
    const auto guide = GamePlayScene::Guide;
    return !IsDlgOpen<DlgIAPFirstGift>() && !IsDlgOpen<DlgIAPSevenDay>() &&
           !(guide && guide->HasGuideActive());
  });
  co_await engine::Seconds(2.5f);
  slide_ = engine::MoveAnchoredBy(object(), -away, 1).Then(this, [this] { touchBtn->interactable = true; });
  // The wiggle loops without end, so a later entrance must not lay a second one over it.
  if (!seqShake_) Wiggle();
}
void UIIAPTips::Wiggle() {
  seqShake_ = engine::Sequence(this);
  // Eight turns of 1/16 second make half a second of wiggling, followed by two seconds of rest.
  for (const float angle : {-2.f, 0.f, 2.f, 0.f, -2.f, 0.f, 2.f, 0.f})
    seqShake_.Append(engine::RotateTo(main, {0, 0, angle}, 0.0625f));
  // A kill can fall in the middle of a turn, so the part is set upright again.
  seqShake_.Interval(2).Loops(-1).OnKill(main, [part = main] { part->SetRotation(engine::Vec3(0)); });
}

void UIIAPTips::OnGameIAPEvent(EEventType type, const GEventArg& arg) {
  // Goes after a grant once either gift is owned; the next OnEnabled lets InitData choose from
  // what is still on offer.
  if (IAPGrantResult::Of(type, arg) && (OrderOf(firstGift) || OrderOf(sevenDayGift))) object().Hide();
}

FIELDS(DlgIAPFirstGift, item, touchBtn, textPrice)
FIELDS(DlgIAPSevenDay, touchBtn, imageBtn, textBtn, sprBtnBg, items, itemDatas)
FIELDS(UIIAPTips, uiItem, touchBtn, packageName, qualityName, main)

}  // namespace VelGame
