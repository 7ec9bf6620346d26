// Merge scrolls: drawing them, filling them with little dragons, and the super dragon of a full one.
#include "server/scrolls.h"

#include <algorithm>

#include "server/board.h"
#include "server/rules.h"

namespace server {

static constexpr int scrollPrice = 300, tenScrollsPrice = 2400;  // gems; the client shows the same
static constexpr int powerOfADraw = 10;

// The steps of the little dragons that a merge scroll needs.
static google::protobuf::RepeatedField<int32_t> Parts(Game& game, int scroll) {
  if (const auto* early = game.tables.Find<Config::merge_scroll>(scroll)) return early->merge_card_param();
  const auto* record = game.tables.Find<Config::merger_dragon_scroll>(scroll);
  if (!record) throw Refused("TEXT_REFUSED");
  return record->merge_card_param();
}

void BeginSmallScroll(Game& game) {
  const auto& scrolls = game.tables.All<Config::merge_scroll>().records();
  if (!game.Player().mergescroll().empty() || scrolls.empty()) return;
  const auto& next = scrolls[int(game.account.smallscrollsbegun() % uint32_t(scrolls.size()))];
  if (game.Held(next.item_id()) < 1) return;
  game.account.set_smallscrollsbegun(game.account.smallscrollsbegun() + 1);
  game.Player().set_mergescroll(std::to_string(next.id()));
  Msg::NotifyActiveMergeScroll begun;
  begun.set_id(next.id());
  game.Push(begun);
}

// A scroll stays in the bag while it is filled, and leaves it for its dragon.
static void AddMergeScrollRules(Rules& rules) {
  rules.On<Msg::ActiveMergeScroll>([](Game& game, const Msg::ActiveMergeScroll& request) {
    Parts(game, request.id());
    if (!game.Player().mergescroll().empty()) throw Refused("TEXT_HAS_MS_ITEM");
    if (game.Held(game.ItemOfKind(Msg::DynamicDMS), request.id()) < 1) throw Refused("TEXT_REFUSED");
    game.Player().set_mergescroll(std::to_string(request.id()));
    Msg::ActiveMergeScrollResponse reply;
    reply.set_id(request.id());
    return reply;
  });
  // The progress is the server's own: the client's text could name any scroll.
  rules.On<Msg::NotifyMergeScrollUnlockPart>([](Game& game, const Msg::NotifyMergeScrollUnlockPart& part) {
    auto& progress = *game.Player().mutable_mergescroll();
    if (progress.empty()) return;
    progress += "," + std::to_string(part.scroll().posentity().id());
    RemoveLittle(game, part.scroll().posentity());
  });
  rules.On<Msg::MergeScroll>([](Game& game, const Msg::MergeScroll& request) {
    const auto progress = Numbers(game.Player().mergescroll());
    if (progress.empty() || progress[0] != request.id() ||
        int(progress.size()) - 1 < Parts(game, request.id()).size())
      throw Refused("TEXT_REFUSED");
    const auto* small = game.tables.Find<Config::merge_scroll>(request.id());
    const int item = small ? small->item_id() : game.ItemOfKind(Msg::DynamicDMS);
    const int named = small ? 0 : request.id();  // the dragon that the stack in the bag names
    game.Player().clear_mergescroll();
    if (game.Held(item, named) < 1) throw Refused("TEXT_REFUSED");
    game.ChangeHeld(item, -1, named);

    // The dragon of the first small scroll waits: the tutorial shows on it how to change the team.
    const bool joinsTeam = !small || game.account.smallscrollsbegun() > 1;
    Msg::MergeScrollResponse reply;
    auto& result = *reply.add_execret() =
        game.Use(item, 1, small ? std::max(small->hatch_dragon(), 0) : named, joinsTeam);
    if (small) result.clear_paramint();
    BeginSmallScroll(game);
    return reply;
  });
}

// One draw: a little dragon that waits to be hatched, or the scroll of a super dragon. A player's very first
// is a rare dragon's scroll, on which the tutorial shows how to begin one.
static Msg::ItemEntity Draw(Game& game, Results* results, bool alwaysSuper = false) {
  constexpr int anyQuality = 0, rare = 1;
  const bool isFirst = (*game.account.mutable_deeds())[int(Deed::scrollDraw)] == 0;
  Msg::ItemEntity drawn;
  drawn.set_num(1);
  if (!alwaysSuper && !isFirst && game.Random(100) < 75) {
    const int lowest = std::min(3 + int(game.BestStage() / 60), 5);  // the further he is, the higher
    const int little = lowest + game.Random(5);
    drawn.add_paramint(little);
    game.Extra().add_waitgetlitdragonids(little);
  } else {
    const int dragon = game.PickSuperDragon(isFirst ? rare : anyQuality);
    drawn.set_id(game.ItemOfKind(Msg::DynamicDMS));
    drawn.add_paramint(dragon);
    *results->Add() = game.Give(drawn.id(), 1, dragon);
  }
  game.Did(Deed::scrollDraw);
  return drawn;
}

// So many draws for scrolls when there are enough, else for gems.
static void ChargeDraws(Game& game, Results* results, int draws, int gems) {
  *results->Add() =
      game.Held(drawScrollItem) >= draws ? game.Charge(drawScrollItem, draws) : game.Charge(gemItem, gems);
}

static void AddDrawRules(Rules& rules) {
  rules.On<Msg::GetPlayerScrolls>([](Game& game, const Msg::GetPlayerScrolls&) {
    Msg::GetPlayerScrollsResponse reply;
    const int scroll = game.ItemOfKind(Msg::DynamicDMS);
    for (const auto& item : game.Extra().items())
      if (item.id() == scroll && !item.paramint().empty()) *reply.add_items() = item;
    reply.set_gem(game.Player().gem());
    reply.set_scrollnum(game.Held(drawScrollItem));
    reply.set_freenum(game.account.today().freedraws() == 0);
    reply.set_seconds(secondsOfDay - game.Now() % secondsOfDay);
    return reply;
  });
  rules.On<Msg::DrawOneScroll>([](Game& game, const Msg::DrawOneScroll&) {
    Msg::DrawOneScrollResponse reply;
    if (game.account.today().freedraws() == 0)
      game.account.mutable_today()->set_freedraws(1);
    else
      ChargeDraws(game, reply.mutable_itemret(), 1, scrollPrice);
    *reply.add_scrolls() = Draw(game, reply.mutable_itemret());
    game.Player().set_mspower(game.Player().mspower() + powerOfADraw);
    return reply;
  });
  rules.On<Msg::DrawTenScroll>([](Game& game, const Msg::DrawTenScroll&) {
    Msg::DrawTenScrollResponse reply;
    ChargeDraws(game, reply.mutable_itemret(), 10, tenScrollsPrice);
    for (int i = 0; i < 10; ++i) *reply.add_scrolls() = Draw(game, reply.mutable_itemret(), i == 9);
    game.Player().set_mspower(game.Player().mspower() + 10 * powerOfADraw);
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

void AddScrollRules(Rules& rules) {
  AddMergeScrollRules(rules);
  AddDrawRules(rules);
}

}  // namespace server
