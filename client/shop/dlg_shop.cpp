#include "client/shop/dlg_shop.h"

#include "client/board/hud/panel_game_play_money_info.h"
#include "client/core/game_cfg.h"
#include "client/core/lang_system.h"
#include "client/core/notification_center.h"
#include "client/core/time_system.h"
#include "client/data/data_system.h"
#include "client/data/mem_game_define.h"
#include "client/team/card_parts.h"
#include "client/team/dragon_card_small.h"
#include "client/ui/dlg_note.h"
#include "client/ui/small_widgets.h"
#include "client/ui/ui_system.h"
#include "engine/ui/layout.h"

namespace VelGame {

using Mediator = DlgShopMediator;

// --- one offer ---

void DlgShopItem::OnCreated() {
  UINotificationCenter::Instance().AddEventHandler(Mediator::EvnShopBuyOk, this, &DlgShopItem::OnShopBuyOk);
}
void DlgShopItem::OnDestroyed() {
  UINotificationCenter::Instance().RemoveEventHandler(Mediator::EvnShopBuyOk, this,
                                                      &DlgShopItem::OnShopBuyOk);
}
void DlgShopItem::OnShopBuyOk(engine::Ref<engine::Entity>, const engine::Args& args) {
  const auto* bought = args.Get<EventShopBuyOk>(0);
  if (bought && shop_data && bought->shop_id == shop_data->cfg_id) SetIsSaleEnd(true);
}

void DlgShopItem::InitData(ShopItemDataPtr entry) {
  if (!entry || !entry->cfg_shop || !entry->cfg_item) return;
  shop_data = std::move(entry);
  const auto& offer = *shop_data->cfg_shop;
  object().name = std::to_string(offer.id());
  Name->text = TableText(shop_data->cfg_item->item_name());
  Icon->sprite = Mediator::GetSpr(offer.item_icon());
  Icon->SetNativeSize();
  Icon->object().Find<engine::Shine>()->SetEnabled(offer.item_id() == GameCfg::ItemDragonQualityShard3);
  NumLabel->text = "x" + engine::NumberText(offer.item_num(), "N0");
  ShowDragon();
  SetIsSaleEnd(shop_data->is_buy_end);
  ShowPrice();
}

void DlgShopItem::ShowDragon() {
  const auto& param = shop_data->cfg_shop->exec_param();
  const bool isShard = shop_data->cfg_item->item_type() == Msg::DynamicDS && !param.empty() && param[0] != 0;
  const auto dragon = isShard ? CfgMgr::FindRecord<Config::dragon_map>(param[0]) : nullptr;
  if (dragon) {
    Name->text = TableFormat(shop_data->cfg_item->item_name(), TableText(dragon->name()));
    if (!dragon_icon_) {
      dragon_icon_ = engine::Clone(GetDlg<DlgShop>()->DrgonPrefab, Icon->object());
      dragon_icon_->object().name = "dragon_icon";
      dragon_icon_->object().SetPosition({4, 7.3f, 0});
      NumLabel->object().SetAsLastSibling();
    }
    dragon_icon_->InitData(dragon->id(), 3);
    dragon_icon_->ShowDragon();
    dragon_icon_->SetTouch(false);
    dragon_icon_->ShowShiny(false);
    CardParts::ShowQuality(DragonCorner->Find<engine::Image>(), UISystem::Instance().uiCfg->dragonShardIcon1,
                           dragon->quality());
    DragonCorner->SetAsLastSibling();
  }
  SetShown(dragon_icon_, bool(dragon));
  SetShown(DragonCorner, bool(dragon));
}

void DlgShopItem::ShowPrice() {
  const bool hasPrice = shop_data->HasPrice();
  const auto line = PriceLabel->object().Parent();
  line->SetActive(hasPrice);
  SetShown(OldNumLable, hasPrice && shop_data->is_discount);
  if (!hasPrice) return;
  const auto& cost = shop_data->cfg_shop->cost_item();
  PriceIcon->sprite = UISystem::GetItemIcon(cost[0]);
  PriceLabel->text = engine::NumberText(shop_data->Price(), "N0");
  if (!OldNumLable || !shop_data->is_discount) return;
  OldNumIcon->sprite = *PriceIcon->sprite;
  OldNumLable->text = engine::NumberText(cost[1], "N0");
  OldNumLine->rect().SetWidth(OldNumLable->PreferredWidth() + 47);  // through the icon, too
}

void DlgShopItem::SetIsSaleEnd(bool isSaleEnd) {
  const auto button = PriceLabel->object().Parent()->Parent();
  SetUsable(button, !isSaleEnd);
  SetShown(button->Child("graybtn"), isSaleEnd);
  SetShown(SaleEndSpr, isSaleEnd);
}

void DlgShopItem::OnCLickBuy() {
  if (!shop_data || !shop_data->HasPrice()) return;
  if (Mediator::EnoughResByItemID(shop_data->cfg_shop->cost_item(0), shop_data->Price()))
    Mediator::instance->SendMsgShopBuy(*shop_data);
}

void DlgShopItem::OnPointDowns() {
  if (shop_data && DlgDetails::instance)
    DlgDetails::instance->ShowDetails(Icon->object(), Name->text,
                                      TableText(shop_data->cfg_item->text_info()));
}
void DlgShopItem::OnPointerUps() {
  if (DlgDetails::instance) DlgDetails::instance->OnClose();
}

// --- the dialog ---

namespace {
struct ResetTerms {
  int32_t most = 1, price = 10;
  explicit ResetTerms(int32_t shopType) { GameCfg::memDefine->GetShopResetMaxCnt(shopType, most, price); }
};
}  // namespace

void DlgShop::OnCreated() {
  auto& centre = UINotificationCenter::Instance();
  centre.AddEventHandler(Mediator::EvnShopResetOk, this, &DlgShop::OnShopResetOk);
  centre.AddEventHandler(Mediator::EvnShopDisCount, this, &DlgShop::OnShopDiscount);
  textTime->endCallBack.Add(this, &DlgShop::OnTimeOk);
}
void DlgShop::OnDestroyed() {
  auto& centre = UINotificationCenter::Instance();
  centre.RemoveEventHandler(Mediator::EvnShopResetOk, this, &DlgShop::OnShopResetOk);
  centre.RemoveEventHandler(Mediator::EvnShopDisCount, this, &DlgShop::OnShopDiscount);
}
void DlgShop::OnEnabled() {
  if (const auto bar = MoneyBar()) bar->ShowGoldGem();
  // The request of an earlier opening was refused, which has left the page blank.
  if (CurShopType != 0 && !Mediator::instance->isDisCountOk) OnChangePage(CurShopType, true);
}
void DlgShop::OnStarted() {
  for (const auto& tab : SheetBtnAry)
    tab->changed.Add(this, [this, type = std::stoi(tab->Name())](bool on) {
      if (on) OnChangePage(type, false);
    });
  OnChangePage(Msg::BlackShop, false);
}

std::vector<engine::Ref<DlgShopItem>> DlgShop::AllViews() const {
  auto views = NormalCon->FindAllBelow<DlgShopItem>(true);
  views.insert(views.end(), SpecialItemAry.begin(), SpecialItemAry.end());
  return views;
}

void DlgShop::OnChangePage(int32_t shopType, bool isMust) {
  if (shopType == CurShopType && !isMust) return;
  if (std::exchange(CurShopType, shopType) != shopType)
    NormalCon->FindAbove<engine::ScrollView>()->ScrollTo(engine::Vec2(0));
  RefreshGemLable->text = std::to_string(ResetTerms(shopType).price);
  ShowTab();
  SpecialCon->Hide();
  for (const auto& view : AllViews()) view->object().Hide();

  const auto offers = Mediator::instance->GetShopData(shopType);
  if (!Mediator::instance->isDisCountOk) return Mediator::instance->SendMsgShopReset(shopType, false);
  SetShown(textTime, !offers.empty());
  SetShown(ComeSoonLable, offers.empty());
  if (offers.empty()) return;
  InitTime();
  ShowOffers(offers);
}

void DlgShop::ShowTab() {
  if (CurShopType < 1 || CurShopType > int32_t(SheetBtnAry.size())) return;
  const auto tab = SheetBtnAry[size_t(CurShopType - 1)];
  tab->SetOn(true);  // its group switches the others off
  ShopTitle->text = TableText(tab->object().Child("Label")->Find<LangTextController>()->langKey);
}

void DlgShop::ShowOffers(const std::vector<ShopItemDataPtr>& offers) {
  constexpr size_t mostSpecials = 3, columns = 3;
  size_t specials = 0, normals = 0;
  for (const auto& offer : offers) {
    if (!offer->cfg_item) continue;  // a view would go on showing its last offer
    engine::Ref<DlgShopItem> view;
    if (offer->is_discount && specials < mostSpecials) {
      view = SpecialItemAry.at(specials++);
    } else {
      if (normals == NormalCon->ChildCount()) AddRow(NormalCon, ItemPrefab);
      view = NormalCon->Child(normals++)->Find<DlgShopItem>();
    }
    view->object().Show();
    view->InitData(offer);
  }
  SpecialCon->SetActive(specials > 0);
  const auto grid = NormalCon->Find<engine::GridLayout>();
  const int rows = int((normals + columns - 1) / columns);
  NormalCon->rect()->SetHeight(
      float(rows * int(grid->cell.y) + std::max(rows - 1, 0) * int(grid->spacing.y)));
}

void DlgShop::InitTime() { textTime->deathTime = TimeSystem::NextUTCDayStamp(); }
void DlgShop::OnTimeOk() {
  Mediator::instance->isDisCountOk = false;  // should this be refused, the next opening asks again
  Mediator::instance->SendMsgShopReset(CurShopType, false);
}

void DlgShop::OnClickResetBtn() {
  const auto& info = Player().extInfo;
  const auto log = [](const char* shop, int32_t resets, const auto& bought) {
    std::string line = engine::Format("{0}: {1} resets, bought", shop, resets);
    for (const int32_t id : bought) line += " " + std::to_string(id);
    engine::Log::Info(line);
  };
  log("market", info.blackshopresetcnt(), info.blackshopbuyids());
  log("arena shop", info.arenashopresetcnt(), info.arenashopbuyids());

  const ResetTerms terms(CurShopType);
  if (!Mediator::EnoughResByItemID(GameCfg::ItemGemID, terms.price)) return;
  if (Mediator::GetResetCnt(CurShopType) >= terms.most)
    return UISystem::Instance().ShowAlertTableText("TEXT_ResetMaxNumErr");
  if (std::ranges::none_of(Mediator::instance->GetShopData(CurShopType), &ShopItemData::is_buy_end))
    return UISystem::Instance().ShowAlertTableText("TEXT_SHOP_FULL");
  Mediator::instance->SendMsgShopReset(CurShopType, true);
}
void DlgShop::OnShopResetOk(engine::Ref<engine::Entity>, const engine::Args& args) {
  const auto* reset = args.Get<EventShopResetOk>(0);
  if (!reset || reset->shop_type != CurShopType) return;
  for (const auto& view : AllViews())
    if (view->shop_data && view->shop_data->cfg_shop->shop_type() == CurShopType) {
      view->shop_data->is_buy_end = false;
      view->SetIsSaleEnd(false);
    }
}

FIELDS(DlgShopItem, Name, NumLabel, PriceLabel, Icon, PriceIcon, SaleEndSpr, DragonCorner, OldNumLable,
       OldNumLine, OldNumIcon, OnCLickBuy, OnPointDowns, OnPointerUps)
FIELDS(DlgShop, SheetBtnAry, SpecialCon, NormalCon, ItemPrefab, SpecialItemAry, DrgonPrefab, textTime,
       RefreshGemLable, ComeSoonLable, ShopTitle, OnClickResetBtn)

}  // namespace VelGame
