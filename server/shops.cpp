// The shops for gold and gems, scroll draws, adverts, and the daily gifts of purchases and logins.
#include <algorithm>

#include "server/rules.h"

namespace server {

static constexpr int kSecondsOfDay = 24 * 60 * 60;
static constexpr int kScrollPrice = 300, kTenScrollsPrice = 2400;  // gems; the client shows the same
static constexpr int kPowerOfADraw = 10;

// --- shops

struct Shelf {
  google::protobuf::RepeatedField<int32_t>* bought;
  int resets;
  void (Msg::PlayerExtendInfo::*setResets)(int32_t);
  const char* resetPrice;
  const char* resetLimit;
};

static Shelf ShelfOf(Game& game, int shop) {
  using Extra = Msg::PlayerExtendInfo;
  auto& extra = game.Extra();
  switch (shop) {
    case Msg::BlackShop:
      return {extra.mutable_blackshopbuyids(), extra.blackshopresetcnt(), &Extra::set_blackshopresetcnt,
              "BlackShopResetPrice", "BlackShopRestMaxCnt"};
    case Msg::ArenaShop:
      return {extra.mutable_arenashopbuyids(), extra.arenashopresetcnt(), &Extra::set_arenashopresetcnt,
              "ArenaShopResetPrice", "ArenaShopRestMaxCnt"};
    case Msg::GuildShop:
      return {extra.mutable_guildshopbuyids(), extra.guildshopresetcnt(), &Extra::set_guildshopresetcnt,
              "GuildShopResetPrice", "GuildhopRestMaxCnt"};
  }
  throw Refused("TEXT_NET_ERROR");
}

/// Every fifth offer is on discount, others each day.
static bool IsDiscounted(Game& game, const Config::shop::Record& offer) {
  return offer.discount() > 0 && (offer.id() + game.account.today().day()) % 5 == 0;
}

static void AddCurrencyShopRules(Rules& rules) {
  rules.On<Msg::MsgShopReset>([](Game& game, const Msg::MsgShopReset& request) {
    Msg::MsgShopResetResponse reply;
    reply.set_shoptype(request.shoptype());
    reply.set_ispaygem(request.ispaygem());
    if (request.ispaygem()) {
      const Shelf shelf = ShelfOf(game, request.shoptype());
      if (shelf.resets >= game.tables.Define(shelf.resetLimit, 3)) throw Refused("TEXT_ResetMaxNumErr");
      *reply.add_execret() = game.Charge(kGem, int64_t(game.tables.Define(shelf.resetPrice, 10)));
      shelf.bought->Clear();
      (game.Extra().*shelf.setResets)(shelf.resets + 1);
    }
    for (const auto& offer : game.tables.All<Config::shop>().records()) {
      if (!IsDiscounted(game, offer)) continue;
      if (offer.shop_type() == Msg::BlackShop) reply.add_discountblack(offer.id());
      if (offer.shop_type() == Msg::ArenaShop) reply.add_discountarena(offer.id());
      if (offer.shop_type() == Msg::GuildShop) reply.add_discountguild(offer.id());
    }
    return reply;
  });
  rules.On<Msg::MsgShopBuy>([](Game& game, const Msg::MsgShopBuy& request) {
    const auto* offer = game.tables.Find<Config::shop>(request.shopid());
    if (!offer || offer->cost_item_size() < 2) throw Refused("TEXT_NET_ERROR");
    auto& bought = *ShelfOf(game, offer->shop_type()).bought;
    if (std::count(bought.begin(), bought.end(), offer->id())) throw Refused("TEXT_NET_ERROR");
    Msg::MsgShopBuyResponse reply;
    reply.set_shopid(offer->id());
    const int price = IsDiscounted(game, *offer) ? offer->discount() : offer->cost_item(1);
    *reply.add_execret() = game.Charge(offer->cost_item(0), price);
    const int dragon = offer->exec_param().empty() ? 0 : offer->exec_param(0);
    *reply.add_execret() = game.Give(offer->item_id(), offer->item_num(), dragon);
    bought.Add(offer->id());
    return reply;
  });
}

// --- scroll draws

/// One draw: a little dragon that waits to be hatched, or the scroll of a super dragon.
static Msg::ItemEntity Draw(Game& game, Results* results, bool alwaysSuper = false) {
  Msg::ItemEntity drawn;
  drawn.set_num(1);
  if (!alwaysSuper && game.Random(100) < 75) {
    const int little = 3 + game.Random(5);
    drawn.add_paramint(little);
    game.Extra().add_waitgetlitdragonids(little);
  } else {
    const int dragon = game.PickSuperDragon();
    drawn.set_id(game.ItemOfKind(Msg::DynamicDMS));
    drawn.add_paramint(dragon);
    *results->Add() = game.Give(drawn.id(), 1, dragon);
  }
  game.Did(Deed::scrollDraw);
  return drawn;
}

/// So many draws for scrolls when there are enough, else for gems.
static void ChargeDraws(Game& game, Results* results, int draws, int gems) {
  *results->Add() =
      game.Held(kDrawScroll) >= draws ? game.Charge(kDrawScroll, draws) : game.Charge(kGem, gems);
}

static void AddDrawRules(Rules& rules) {
  rules.On<Msg::GetPlayerScrolls>([](Game& game, const Msg::GetPlayerScrolls&) {
    Msg::GetPlayerScrollsResponse reply;
    const int scroll = game.ItemOfKind(Msg::DynamicDMS);
    for (const auto& item : game.Extra().items())
      if (item.id() == scroll && !item.paramint().empty()) *reply.add_items() = item;
    reply.set_gem(game.Player().gem());
    reply.set_scrollnum(game.Held(kDrawScroll));
    reply.set_freenum(game.account.today().freedraws() == 0);
    reply.set_seconds(kSecondsOfDay - game.Now() % kSecondsOfDay);
    return reply;
  });
  rules.On<Msg::DrawOneScroll>([](Game& game, const Msg::DrawOneScroll&) {
    Msg::DrawOneScrollResponse reply;
    if (game.account.today().freedraws() == 0)
      game.account.mutable_today()->set_freedraws(1);
    else
      ChargeDraws(game, reply.mutable_itemret(), 1, kScrollPrice);
    *reply.add_scrolls() = Draw(game, reply.mutable_itemret());
    game.Player().set_mspower(game.Player().mspower() + kPowerOfADraw);
    return reply;
  });
  rules.On<Msg::DrawTenScroll>([](Game& game, const Msg::DrawTenScroll&) {
    Msg::DrawTenScrollResponse reply;
    ChargeDraws(game, reply.mutable_itemret(), 10, kTenScrollsPrice);
    for (int i = 0; i < 10; ++i) *reply.add_scrolls() = Draw(game, reply.mutable_itemret(), i == 9);
    game.Player().set_mspower(game.Player().mspower() + 10 * kPowerOfADraw);
    return reply;
  });
  rules.On<Msg::DrawOneScrollUsePower>([](Game& game, const Msg::DrawOneScrollUsePower&) {
    auto& player = game.Player();
    const int price = int(game.tables.Define("PowerMSNum", 10)) * 10;
    if (player.mspower() < price) throw Refused("TEXT_MERGESCROLL_POWER_NUM_ERR");
    player.set_mspower(player.mspower() - price);
    Msg::DrawOneScrollUsePowerResponse reply;
    reply.set_nowpower(player.mspower());
    *reply.add_scrolls() = Draw(game, reply.mutable_itemret(), true);
    return reply;
  });
}

// --- adverts

/// Gives the rewards of an advert, each written as item, count and dragon.
static void GiveAdvert(Game& game, Results* results, const std::string& rewards) {
  const auto numbers = Numbers(rewards);
  for (size_t i = 0; i + 2 < numbers.size(); i += 3)
    *results->Add() = game.Give(numbers[i], numbers[i + 1], std::max(0, numbers[i + 2]));
}

static std::vector<std::string> Split(const std::string& text, char separator) {
  std::vector<std::string> parts;
  for (size_t begin = 0; begin < text.size();) {
    const size_t end = std::min(text.find(separator, begin), text.size());
    if (end > begin) parts.push_back(text.substr(begin, end - begin));
    begin = end + 1;
  }
  return parts;
}

static void AddAdvertRules(Rules& rules) {
  rules.On<Msg::MsgAdsView>([](Game& game, const Msg::MsgAdsView&) {
    const auto rewards = Split(game.tables.Text("AdRewardList"), ';');
    auto& player = game.Player();
    if (player.adsindex() >= int(rewards.size())) throw Refused("TEXT_NET_ERROR");
    Msg::MsgAdsViewResponse reply;
    GiveAdvert(game, reply.mutable_execret(), rewards[size_t(player.adsindex())]);
    player.set_adsindex(player.adsindex() + 1);
    return reply;
  });
  rules.On<Msg::MsgAdsRadomView>([](Game& game, const Msg::MsgAdsRadomView& request) {
    std::array<std::vector<std::string>, 3> lists;
    for (size_t i = 0; i < lists.size(); ++i)
      lists[i] = Split(game.tables.Text("AdRandom" + std::string(1, char('A' + i))), ',');
    Msg::MsgAdsRadomViewResponse reply;
    reply.set_isonlyrefresh(request.isonlyrefresh());
    const size_t list = size_t(request.curadabc()), index = size_t(request.curadindex());
    if (!request.isonlyrefresh() && list < lists.size() && index < lists[list].size())
      GiveAdvert(game, reply.mutable_execret(), lists[list][index]);
    reply.set_nextadabc(game.Random(int(lists.size())));
    const auto& next = lists[size_t(reply.nextadabc())];
    reply.set_nexadindex(next.empty() ? -1 : game.Random(int(next.size())));
    return reply;
  });
}

// --- purchases and daily gifts. No message reports a purchase, so orders come only from the data file.

struct Product {
  const char* id;
  float price;
  std::vector<int> items;
  int limit;  // most times it can be bought, 0: any
};

void FillCatalogue(Game& game) {
  static const std::vector<Product> products{
      {"android.firstgift", 0.99f, {kGem, 300, kDrawScroll, 5}, 1},
      {"android.sevendaygift", 4.99f, {kGem, 100}, 1},
      {"android.monthlycard", 4.99f, {kGem, 100}, 0},
      {"android.bigmonthlycard", 9.99f, {kGem, 250}, 0},
      {"android.limittimenumgift.1", 2.99f, {kGem, 200, kDragonExp, 2000}, 2},
      {"android.iapgem.1", 0.99f, {kGem, 60}, 0},
      {"android.iapgem.2", 4.99f, {kGem, 330}, 0},
      {"android.iapgem.3", 9.99f, {kGem, 700}, 0},
      {"android.dailygift.free", 0, {kGem, 10}, 1},
      {"android.dailygift.1", 0.99f, {kGem, 80, kEgg, 100}, 1},
      {"android.weeklygift.1", 2.99f, {kGem, 250, kDrawScroll, 3}, 1},
      {"android.moneylygift.1", 9.99f, {kGem, 900, kDrawScroll, 10}, 1},
  };
  auto& catalogue = *game.Player().mutable_iapinfores();
  catalogue.clear_products();
  for (const auto& product : products) {
    auto& entry = *catalogue.add_products();
    entry.set_productid(product.id);
    entry.set_price(product.price);
    entry.set_deathnum(product.limit);
    for (size_t i = 0; i < product.items.size(); i += 2) {
      auto& item = *entry.add_items();
      item.set_id(product.items[i]);
      item.set_num(product.items[i + 1]);
    }
  }
}

static bool IsNewDay(Game& game, int64_t last) { return game.Now() / kSecondsOfDay > last / kSecondsOfDay; }

/// The player's order of a product whose award of the day is due, or null.
static Msg::IAPProductEntity* DueOrder(Game& game, const std::string& product) {
  for (auto& order : *game.Player().mutable_iapinfores()->mutable_order())
    if (order.productid() == product) return IsNewDay(game, order.exectime()) ? &order : nullptr;
  return nullptr;
}

static void AddGiftRules(Rules& rules) {
  rules.On<Msg::GetFirstSevenReward>([](Game& game, const Msg::GetFirstSevenReward&) {
    static const std::vector<std::vector<int>> gifts{
        {kGem, 50},  {kEgg, 100},       {kDrawScroll, 2}, {kDragonExp, 1000},
        {kGem, 100}, {kBreakStone, 50}, {16, 1}};
    auto& state = *game.Player().mutable_loginres();
    Msg::GetFirstSevenRewardResponse reply;
    const size_t index = size_t(state.firstsevenrewardindex());
    if (index < gifts.size() && IsNewDay(game, state.firstsevenrewardtime())) {
      *reply.mutable_itemret() = game.Give(gifts[index][0], gifts[index][1]);
      state.set_firstsevenrewardindex(int32_t(index) + 1);
      state.set_firstsevenrewardtime(game.Now());
    } else {
      reply.mutable_itemret()->set_err("TEXT_IAP_MONEYLY_AWARD_HAS_GET");
    }
    reply.set_firstsevenrewardindex(state.firstsevenrewardindex());
    reply.set_firstsevenrewardtime(state.firstsevenrewardtime());
    return reply;
  });
  rules.On<Msg::GetMonthlyAward>([](Game& game, const Msg::GetMonthlyAward& request) {
    Msg::GetMonthlyAwardResponse reply;
    auto* order = DueOrder(game, request.productid());
    reply.set_reterr(!order || order->deathtime() < game.Now());
    if (reply.reterr()) return reply;
    order->set_exectime(game.Now());
    *reply.mutable_order() = *order;
    *reply.add_itemret() = game.Give(kGem, request.productid() == "android.bigmonthlycard" ? 250 : 100);
    return reply;
  });
  rules.On<Msg::GetIAPSevenDayAward>([](Game& game, const Msg::GetIAPSevenDayAward&) {
    Msg::GetIAPSevenDayAwardResponse reply;
    auto* order = DueOrder(game, "android.sevendaygift");
    reply.set_reterr(!order || order->execindex() > 6);
    if (reply.reterr()) return reply;
    order->set_exectime(game.Now());
    order->set_execindex(order->execindex() + 1);
    *reply.mutable_order() = *order;
    game.Give(reply.mutable_itemret(), {kGem, 100, kDrawScroll, 1});
    return reply;
  });
}

void AddShopRules(Rules& rules) {
  AddCurrencyShopRules(rules);
  AddDrawRules(rules);
  AddAdvertRules(rules);
  AddGiftRules(rules);
}

}  // namespace server
