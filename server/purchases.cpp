// The catalogue of purchases, their grant, and the daily gifts of purchases and logins.
#include "server/purchases.h"

#include <algorithm>
#include <chrono>

#include "server/rules.h"

namespace server {
namespace {

// How long an order lasts. An offer comes in rounds of some days, a card's days count from its purchase.
enum class Term { ever, day, week, month, offer, card };
constexpr int daysOfOffer = 3, daysOfCard = 30;

struct Product {
  std::string id;
  float price;
  // Pairs in a flat list, an item id and then its number, so the length must be even. `daily` and
  // `sevenDays` are laid out alike.
  std::vector<int> items;
  int limit;  // most times it can be bought within its term, 0: any
  Term term = Term::ever;
  std::vector<int> daily = {};  // a card's award
};

constexpr int firstGiftDragon = 15, sevenDayDragon = 16, legendShardItem = 41, heroShardItem = 42;

// The texts of the cards (shop.tsv) and the cells of DlgIAPSevenDay tell the player these figures.
const std::vector<Product> products{
    {"android.firstgift", 0.99f, {gemItem, 300, drawScrollItem, 5, firstGiftDragon, 1}, 1},
    {"android.sevendaygift", 4.99f, {gemItem, 100}, 1},
    {"android.monthlycard", 4.99f, {gemItem, 300}, 1, Term::card, {gemItem, 100}},
    {"android.bigmonthlycard", 9.99f, {gemItem, 600}, 1, Term::card, {gemItem, 250}},
    {"android.limittimenumgift.1",
     2.99f,
     {gemItem, 400, dragonExpItem, 20000, breakStoneItem, 50},
     2,
     Term::offer},
    {"android.iapgem.1", 0.99f, {gemItem, 100}, 0},
    {"android.iapgem.2", 4.99f, {gemItem, 550}, 0},
    {"android.iapgem.3", 9.99f, {gemItem, 1200}, 0},
    {"android.iapgem.4", 19.99f, {gemItem, 2500}, 0},
    {"android.iapgem.5", 49.99f, {gemItem, 6500}, 0},
    {"android.iapgem.6", 99.99f, {gemItem, 14000}, 0},
    {"android.dailygift.free", 0, {gemItem, 10}, 1, Term::day},
    {"android.dailygift.1", 0.99f, {gemItem, 120, eggItem, 100}, 1, Term::day},
    {"android.dailygift.2", 2.99f, {gemItem, 330, drawScrollItem, 1, dragonExpItem, 10000}, 3, Term::day},
    {"android.weeklygift.1", 2.99f, {gemItem, 330, drawScrollItem, 3}, 1, Term::week},
    {"android.weeklygift.2", 9.99f, {gemItem, 1200, legendShardItem, 30, breakStoneItem, 100}, 2, Term::week},
    {"android.moneylygift.1", 9.99f, {gemItem, 1200, drawScrollItem, 10}, 1, Term::month},
    {"android.moneylygift.2",
     19.99f,
     {gemItem, 2500, heroShardItem, 60, dragonExpItem, 100000},
     2,
     Term::month},
};
const std::vector<std::vector<int>> sevenDays{
    {sevenDayDragon, 1},   {gemItem, 200}, {drawScrollItem, 2}, {dragonExpItem, 30000},
    {breakStoneItem, 100}, {gemItem, 400}, {drawScrollItem, 10}};

}  // namespace

static const Product* FindProduct(const std::string& id) {
  const auto found = std::ranges::find(products, id, &Product::id);
  return found == products.end() ? nullptr : &*found;
}

// The midnight (UTC) at which the term that holds today is over.
static int64_t EndOf(Term term, int64_t now) {
  using namespace std::chrono;
  const sys_days today{days(now / secondsOfDay)};
  const year_month_day date(today);
  sys_days end = today + days(1);
  // Adds the 0 to 6 days from tomorrow to the next Monday: none on a Sunday, six on a Monday.
  if (term == Term::week) end += Monday - weekday(end);
  if (term == Term::month) end = date.year() / date.month() / 1 + months(1);
  // Rounds are counted from 1970 and not from a purchase: days 19998, 19999 and 20000 all end at
  // 20001, since 20000 + 3 - 20000 % 3 = 20001.
  if (term == Term::offer) end = today + days(daysOfOffer) - today.time_since_epoch() % daysOfOffer;
  if (term == Term::card) end = today + days(daysOfCard);
  return sys_seconds(end).time_since_epoch().count();
}

static auto& Orders(Game& game) { return *game.Player().mutable_iapinfores()->mutable_order(); }
static Msg::IAPProductEntity* OrderOf(Game& game, const std::string& product) {
  for (auto& order : Orders(game))
    if (order.productid() == product) return &order;
  return nullptr;
}
static void DropOrdersThatRanOut(Game& game) {
  auto& orders = Orders(game);
  // A time of 0 marks an order without an end. Otherwise it is the last second of the order, which
  // still holds while the clock reads just that.
  const auto ranOut = [&](auto& order) { return order.deathtime() != 0 && order.deathtime() < game.Now(); };
  // Kept by product before the erase, so that TakeUpOrdersThatStillHold can bring an order back
  // once the clock has been set right.
  for (const auto& order : orders)
    if (ranOut(order)) (*game.account.mutable_endedorders())[order.productid()] = order;
  orders.erase(std::remove_if(orders.begin(), orders.end(), ranOut), orders.end());
}
// A card that was paid for must not end because the clock was ahead once.
static void TakeUpOrdersThatStillHold(Game& game) {
  // An order made meanwhile for the same product wins, which keeps it at one order for each.
  for (const auto& [product, order] : game.account.endedorders())
    if (order.deathtime() >= game.Now() && !OrderOf(game, product)) *Orders(game).Add() = order;
}
// What was bought and taken while the clock was ahead must not close the offers of the days until then.
static void ForgetLaterRounds(Game& game) {
  auto& gifts = *game.Player().mutable_loginres();
  // A time in the future would make IsNewDay false until that day has passed. With 0 the next gift
  // is due at once.
  if (gifts.firstsevenrewardtime() > game.Now()) gifts.set_firstsevenrewardtime(0);
  auto& orders = Orders(game);
  for (auto& order : orders)
    if (order.exectime() > game.Now()) order.set_exectime(0);
  // An order that ends after the present term must come from a later round. Cards are exempt, as
  // their end depends on the day of purchase, and orders without an end have a time of 0, which is
  // never later.
  const auto isLater = [&](auto& order) {
    const auto* product = FindProduct(order.productid());
    return product && product->term != Term::card && order.deathtime() > EndOf(product->term, game.Now());
  };
  orders.erase(std::remove_if(orders.begin(), orders.end(), isLater), orders.end());
}

static void FillCatalogue(Game& game) {
  auto& catalogue = *game.Player().mutable_iapinfores();
  // Built anew at each login, so that the present prices and the end of the current offer replace
  // what the account had stored.
  catalogue.clear_products();
  for (const auto& product : products) {
    auto& entry = *catalogue.add_products();
    entry.set_productid(product.id);
    entry.set_price(product.price);
    entry.set_deathnum(product.limit);
    if (product.term == Term::offer) entry.set_deathtime(EndOf(product.term, game.Now()));
    for (size_t i = 0; i < product.items.size(); i += 2) {
      auto& item = *entry.add_items();
      item.set_id(product.items[i]);
      item.set_num(product.items[i + 1]);
    }
  }
}

// False when the player has had all that he may.
static bool Book(Game& game, const Product& product, Results* results) {
  auto* order = OrderOf(game, product.id);
  if (!order) {
    order = Orders(game).Add();
    order->set_productid(product.id);
    order->set_deathnum(product.limit);
    if (product.term != Term::ever) {
      order->set_producttype(Msg::GiftLimitTimeNum);
      order->set_deathtime(EndOf(product.term, game.Now()) - 1);  // its last second
    }
  }
  if (product.limit != 0 && order->num() >= product.limit) return false;
  // A copy, so that doubling leaves the catalogue as it is. The first purchase of a gem pack
  // counts twice: android.iapgem.1 gives 200 gems, later 100. The order's number has to be read
  // before it is raised.
  auto items = product.items;
  if (product.id.starts_with("android.iapgem.") && order->num() == 0) items[1] *= 2;
  order->set_num(order->num() + 1);
  game.Give(results, items);
  return true;
}

Grant::Verdict GrantPurchase(Game& game, const Grant::Claim& claim) {
  constexpr size_t longestReceipt = 1000;
  // An order that ran out would still count against the limit, so it has to go before Book looks.
  DropOrdersThatRanOut(game);
  Grant::Verdict verdict;
  const auto* product = FindProduct(claim.productid());
  const std::string& receipt = claim.receipt();
  // A receipt that was granted before brings nothing new, yet the verdict is no error and still
  // carries the orders, so a claim may be repeated.
  if (std::ranges::count(game.account.receipts(), receipt) == 0) {
    const bool isPaid = product && (product->price == 0 || !receipt.empty());
    // Book changes the account, so it stands last and runs only for a known product, a paid claim
    // and a receipt that isn't too long.
    verdict.set_reterr(!isPaid || receipt.size() > longestReceipt ||
                       !Book(game, *product, verdict.mutable_itemret()));
    if (verdict.reterr()) return verdict;
    // Noted only after a grant, so a receipt that was refused can be claimed again.
    if (!receipt.empty()) game.account.add_receipts(receipt);
  }
  *verdict.mutable_order() = Orders(game);
  return verdict;
}

// Compares days in UTC and not spans of 24 hours: after a gift shortly before midnight the next is
// due shortly after it.
static bool IsNewDay(Game& game, int64_t last) { return game.Now() / secondsOfDay > last / secondsOfDay; }

// The player's order of a product whose award of the day is due, or null.
static Msg::IAPProductEntity* DueOrder(Game& game, const std::string& product) {
  // A new order has an exectime of 0, so its first award is due on the day of purchase.
  auto* order = OrderOf(game, product);
  return order && IsNewDay(game, order->exectime()) ? order : nullptr;
}

void AddPurchaseRules(Rules& rules) {
  rules.OnNewPlayer([](Game& game) { game.Player().mutable_loginres(); });
  // ForgetLaterRounds has to follow: an order that is taken up here may belong to a later round,
  // and then it must go again.
  rules.OnNewDay(TakeUpOrdersThatStillHold);
  rules.OnNewDay(ForgetLaterRounds);
  rules.OnLogin(DropOrdersThatRanOut);
  rules.OnLogin(FillCatalogue);

  rules.On<Msg::GetFirstSevenReward>([](Game& game, const Msg::GetFirstSevenReward&) {
    static const std::vector<std::vector<int>> gifts{
        {gemItem, 50},  {eggItem, 100},       {drawScrollItem, 2}, {dragonExpItem, 1000},
        {gemItem, 100}, {breakStoneItem, 50}, {sevenDayDragon, 1}};
    auto& state = *game.Player().mutable_loginres();
    Msg::GetFirstSevenRewardResponse reply;
    const size_t index = size_t(state.firstsevenrewardindex());
    // The index moves only when a gift is taken, so a missed day delays the rest and skips none.
    // After the seventh it is 7, and nothing more is given.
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
    const auto* card = FindProduct(request.productid());
    // Orders are dropped only at logins and purchases, so a card may run out while the player
    // stays connected; hence the look at its end.
    reply.set_reterr(!card || card->term != Term::card || !order || order->deathtime() < game.Now());
    if (reply.reterr()) return reply;
    order->set_exectime(game.Now());
    *reply.mutable_order() = *order;
    game.Give(reply.mutable_itemret(), card->daily);
    return reply;
  });
  rules.On<Msg::GetIAPSevenDayAward>([](Game& game, const Msg::GetIAPSevenDayAward&) {
    Msg::GetIAPSevenDayAwardResponse reply;
    auto* order = DueOrder(game, "android.sevendaygift");
    // The index starts at 0 and is raised after each award, so at 7, the size of the list, further
    // requests fail.
    reply.set_reterr(!order || size_t(order->execindex()) >= sevenDays.size());
    if (reply.reterr()) return reply;
    game.Give(reply.mutable_itemret(), sevenDays[size_t(order->execindex())]);
    order->set_exectime(game.Now());
    order->set_execindex(order->execindex() + 1);
    *reply.mutable_order() = *order;
    return reply;
  });
}

}  // namespace server
