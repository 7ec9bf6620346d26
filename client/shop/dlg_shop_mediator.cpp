#include "client/shop/dlg_shop_mediator.h"

#include "client/core/game_cfg.h"
#include "client/core/lang_system.h"
#include "client/core/notification_center.h"
#include "client/core/time_system.h"
#include "client/data/data_system.h"
#include "client/data/item_system.h"
#include "client/net/requests.h"
#include "client/services/award_dialogs.h"
#include "client/ui/ui_system.h"

namespace VelGame {

static bool Holds(const auto& ids, int32_t id) { return std::ranges::find(ids, id) != ids.end(); }

// What the player has bought and how often he has restocked. The server forgets both at midnight (UTC) and
// tells nobody, so everybody here asks this.
static Msg::PlayerExtendInfo& ShopInfo() {
  auto& player = Player();
  auto& info = player.extInfo;
  if (TimeSystem::NowNewDay(player.shopsTime)) {
    player.shopsTime = engine::Clock::UnixSeconds();
    info.clear_blackshopbuyids();
    info.clear_arenashopbuyids();
    info.clear_guildshopbuyids();
    info.clear_blackshopresetcnt();
    info.clear_arenashopresetcnt();
    info.clear_guildshopresetcnt();
  }
  return info;
}

static google::protobuf::RepeatedField<int32_t>* BoughtIDs(int32_t shopType) {
  auto& info = ShopInfo();
  if (shopType == Msg::BlackShop) return info.mutable_blackshopbuyids();
  if (shopType == Msg::ArenaShop) return info.mutable_arenashopbuyids();
  if (shopType == Msg::GuildShop) return info.mutable_guildshopbuyids();
  return nullptr;
}

static void CountReset(int32_t shopType) {
  auto& info = ShopInfo();
  const int32_t count = DlgShopMediator::GetResetCnt(shopType) + 1;
  if (shopType == Msg::BlackShop) info.set_blackshopresetcnt(count);
  if (shopType == Msg::ArenaShop) info.set_arenashopresetcnt(count);
  if (shopType == Msg::GuildShop) info.set_guildshopresetcnt(count);
}

static std::optional<EPlayerResType> CurrencyOf(int32_t itemID) {
  if (itemID == GameCfg::ItemGoldID) return EPlayerResType::Gold;
  if (itemID == GameCfg::ItemGemID) return EPlayerResType::Gem;
  return {};
}

// None when a reply finds no scene with a shop: the next one reads the player's table anew.
static std::vector<ShopItemDataPtr> LiveOffers(int32_t shopType) {
  const auto mediator = DlgShopMediator::instance;
  return mediator ? mediator->GetShopData(shopType) : std::vector<ShopItemDataPtr>();
}

void DlgShopMediator::OnCreated() {
  if (!instance) instance = this;
}

std::vector<ShopItemDataPtr> DlgShopMediator::GetShopData(int32_t shopType) {
  if (ShopDataMap.empty()) InitData();
  const auto found = ShopDataMap.find(shopType);
  if (found == ShopDataMap.end()) return {};
  if (const auto* bought = BoughtIDs(shopType))
    for (const auto& entry : found->second) entry->is_buy_end = Holds(*bought, entry->cfg_id);
  return found->second;
}
void DlgShopMediator::InitData() {
  ShopDataMap.clear();
  const auto table = CfgMgr::GetTable<Config::shop>();
  for (const auto& record : table->records()) {
    if (!record.is_open()) continue;
    ShopDataMap[record.shop_type()].push_back(std::make_shared<ShopItemData>(
        ShopItemData{.cfg_id = record.id(),
                     .cfg_shop = {table, &record},
                     .cfg_item = CfgMgr::FindRecord<Config::item>(record.item_id())}));
  }
}

int32_t DlgShopMediator::GetResetCnt(int32_t shopType) {
  const auto& info = ShopInfo();
  if (shopType == Msg::BlackShop) return info.blackshopresetcnt();
  if (shopType == Msg::ArenaShop) return info.arenashopresetcnt();
  if (shopType == Msg::GuildShop) return info.guildshopresetcnt();
  return 0;
}
void DlgShopMediator::AddBuyIDs(int32_t shopType, int32_t id) {
  if (auto* bought = BoughtIDs(shopType)) bought->Add(id);
}

bool DlgShopMediator::EnoughResByItemID(int32_t itemID, int64_t amount) {
  const auto currency = CurrencyOf(itemID);
  if (currency && Player().EnoughRes(*currency, amount)) return true;
  const char* lack = currency == EPlayerResType::Gem ? "TEXT_MERGESCROLL_NUM_ERR" : "TEXT_GOLD_NUM_ERR";
  UISystem::Instance().ShowAlertTableText(currency ? lack : "");
  return false;
}

void DlgShopMediator::ExecItemByShop(const Results& results) {
  for (const auto& result : results) {
    const auto currency = CurrencyOf(result.staticid());
    const int64_t num = result.num();
    if (currency && num < 0)
      Player().CostRes(*currency, -num);
    else if (currency)
      Player().AddRes(*currency, num);
    else if (num >= 0)
      engine::Guarded("item result", [&] { ItemSystem::Instance().ExecItem(result); });
  }
}
void DlgShopMediator::ShowGains(const Results& results) {
  if (!FindDlg<DlgAwardInfo>()) return;
  std::vector<Msg::ItemExecRet> gains;
  std::ranges::copy_if(results, std::back_inserter(gains), [](auto& result) { return result.num() > 0; });
  if (const auto award = OpenDlg<DlgAwardInfo>()) award->InitData(gains);
}
void DlgShopMediator::ShowRefusal(const Results& results) {
  for (const auto& result : results)
    if (result.ret() == Msg::Err && !CurrencyOf(result.staticid()) && result.num() >= 0) return;
  UISystem::Instance().ShowAlterText(TableFormat("TEXT_NET_ERROR", TableText("TEXT_REFUSED")));
}

// --- resetting ---

void DlgShopMediator::SendMsgShopReset(int32_t shopType, bool isPayGem) {
  Msg::MsgShopReset request;
  request.set_shoptype(shopType);
  request.set_ispaygem(isPayGem);
  Request(request, &OnResetReply);
}
void DlgShopMediator::OnResetReply(const Msg::MsgShopResetResponse& reply) {
  auto& centre = UINotificationCenter::Instance();
  if (reply.ispaygem()) ExecItemByShop(reply.execret());
  if (reply.ispaygem() && reply.reterr() != 0) ShowRefusal(reply.execret());
  if (reply.ispaygem() && reply.reterr() == 0) {
    CountReset(reply.shoptype());
    if (auto* bought = BoughtIDs(reply.shoptype())) bought->Clear();
    centre.PostNotification(EvnShopResetOk, instance, engine::Args(EventShopResetOk{reply.shoptype()}));
  }
  const auto mark = [](int32_t shopType, const auto& ids) {
    for (const auto& entry : LiveOffers(shopType)) entry->is_discount |= Holds(ids, entry->cfg_id);
  };
  mark(Msg::BlackShop, reply.discountblack());
  mark(Msg::ArenaShop, reply.discountarena());
  mark(Msg::GuildShop, reply.discountguild());
  if (instance) instance->isDisCountOk = true;
  centre.PostNotification(EvnShopDisCount, instance);
}

// --- buying ---

void DlgShopMediator::SendMsgShopBuy(const ShopItemData& entry) {
  Msg::MsgShopBuy request;
  request.set_shopid(entry.cfg_id);
  Request(request, &OnBuyReply);
}
void DlgShopMediator::OnBuyReply(const Msg::MsgShopBuyResponse& reply, const Msg::MsgShopBuy& request) {
  ExecItemByShop(reply.execret());
  if (reply.reterr() != 0) return ShowRefusal(reply.execret());  // nothing was sold
  ShowGains(reply.execret());
  const int32_t id = request.shopid();
  if (const auto record = CfgMgr::FindRecord<Config::shop>(id)) {
    for (const auto& entry : LiveOffers(record->shop_type())) entry->is_buy_end |= entry->cfg_id == id;
    AddBuyIDs(record->shop_type(), id);
  }
  UINotificationCenter::Instance().PostNotification(EvnShopBuyOk, instance, engine::Args(EventShopBuyOk{id}));
}

FIELDS(DlgShopMediator)

}  // namespace VelGame
