// The shops for gold and gems.
#include <algorithm>

#include "server/rules.h"

namespace server {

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
  throw Refused("TEXT_REFUSED");
}

// Every fifth offer is on discount, others each day.
static bool IsBargainOfTheDay(Game& game, const Config::shop::Record& offer) {
  return offer.discount() > 0 && (offer.id() + game.account.today().day()) % 5 == 0;
}
// The price is the one that the client shows: it knows of a discount once it is told, and never drops one.
static bool IsDiscounted(Game& game, const Config::shop::Record& offer) {
  return std::ranges::count(game.account.discounts(), offer.id()) > 0;
}

void AddShopRules(Rules& rules) {
  rules.OnLogin([](Game& game) { game.account.clear_discounts(); });
  rules.OnNewDay([](Game& game) {
    for (const int shop : {Msg::BlackShop, Msg::ArenaShop, Msg::GuildShop}) {
      const Shelf shelf = ShelfOf(game, shop);
      shelf.bought->Clear();
      (game.Extra().*shelf.setResets)(0);
    }
  });

  rules.On<Msg::MsgShopReset>([](Game& game, const Msg::MsgShopReset& request) {
    Msg::MsgShopResetResponse reply;
    reply.set_shoptype(request.shoptype());
    reply.set_ispaygem(request.ispaygem());
    // A full shelf costs nothing: midnight has restocked it, and the client doesn't know yet.
    if (request.ispaygem() && !ShelfOf(game, request.shoptype()).bought->empty()) {
      const Shelf shelf = ShelfOf(game, request.shoptype());
      if (shelf.resets >= game.tables.Define(shelf.resetLimit, 3)) throw Refused("TEXT_ResetMaxNumErr");
      *reply.add_execret() = game.Charge(gemItem, int64_t(game.tables.Define(shelf.resetPrice, 10)));
      shelf.bought->Clear();
      (game.Extra().*shelf.setResets)(shelf.resets + 1);
    }
    for (const auto& offer : game.tables.All<Config::shop>().records()) {
      if (IsBargainOfTheDay(game, offer) && !IsDiscounted(game, offer))
        game.account.add_discounts(offer.id());
      if (!IsDiscounted(game, offer)) continue;
      if (offer.shop_type() == Msg::BlackShop) reply.add_discountblack(offer.id());
      if (offer.shop_type() == Msg::ArenaShop) reply.add_discountarena(offer.id());
      if (offer.shop_type() == Msg::GuildShop) reply.add_discountguild(offer.id());
    }
    return reply;
  });
  rules.On<Msg::MsgShopBuy>([](Game& game, const Msg::MsgShopBuy& request) {
    const auto* offer = game.tables.Find<Config::shop>(request.shopid());
    if (!offer || !offer->is_open() || offer->cost_item_size() < 2) throw Refused("TEXT_REFUSED");
    auto& bought = *ShelfOf(game, offer->shop_type()).bought;
    if (std::count(bought.begin(), bought.end(), offer->id())) throw Refused("TEXT_REFUSED");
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

}  // namespace server
