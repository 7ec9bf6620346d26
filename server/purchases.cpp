// The catalogue of purchases, and the daily gifts of purchases and logins. No message reports a purchase.
#include <algorithm>

#include "server/rules.h"

namespace server {

struct Product {
  const char* id;
  float price;
  std::vector<int> items;
  int limit;  // most times it can be bought, 0: any
};

static void FillCatalogue(Game& game) {
  static const std::vector<Product> products{
      {"android.firstgift", 0.99f, {gemItem, 300, drawScrollItem, 5}, 1},
      {"android.sevendaygift", 4.99f, {gemItem, 100}, 1},
      {"android.monthlycard", 4.99f, {gemItem, 100}, 0},
      {"android.bigmonthlycard", 9.99f, {gemItem, 250}, 0},
      {"android.limittimenumgift.1", 2.99f, {gemItem, 200, dragonExpItem, 2000}, 2},
      {"android.iapgem.1", 0.99f, {gemItem, 60}, 0},
      {"android.iapgem.2", 4.99f, {gemItem, 330}, 0},
      {"android.iapgem.3", 9.99f, {gemItem, 700}, 0},
      {"android.dailygift.free", 0, {gemItem, 10}, 1},
      {"android.dailygift.1", 0.99f, {gemItem, 80, eggItem, 100}, 1},
      {"android.weeklygift.1", 2.99f, {gemItem, 250, drawScrollItem, 3}, 1},
      {"android.moneylygift.1", 9.99f, {gemItem, 900, drawScrollItem, 10}, 1},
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

static bool IsNewDay(Game& game, int64_t last) { return game.Now() / secondsOfDay > last / secondsOfDay; }

// The player's order of a product whose award of the day is due, or null.
static Msg::IAPProductEntity* DueOrder(Game& game, const std::string& product) {
  for (auto& order : *game.Player().mutable_iapinfores()->mutable_order())
    if (order.productid() == product) return IsNewDay(game, order.exectime()) ? &order : nullptr;
  return nullptr;
}

void AddPurchaseRules(Rules& rules) {
  rules.OnNewPlayer([](Game& game) { game.Player().mutable_loginres(); });
  rules.OnLogin(FillCatalogue);

  rules.On<Msg::GetFirstSevenReward>([](Game& game, const Msg::GetFirstSevenReward&) {
    static const std::vector<std::vector<int>> gifts{
        {gemItem, 50},        {eggItem, 100}, {drawScrollItem, 2}, {dragonExpItem, 1000}, {gemItem, 100},
        {breakStoneItem, 50}, {16, 1}};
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
    *reply.add_itemret() = game.Give(gemItem, request.productid() == "android.bigmonthlycard" ? 250 : 100);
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
    game.Give(reply.mutable_itemret(), {gemItem, 100, drawScrollItem, 1});
    return reply;
  });
}

}  // namespace server
