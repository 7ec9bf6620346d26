// The play board: eggs, hatching, merging, moving, gold dragons and the layout of the stage. The client
// decides all of it but the super dragons; the server writes down what it is told, so that the next login
// finds the same board.
#include "server/board.h"

#include <algorithm>

#include "server/rules.h"

namespace server {

static constexpr int topStep = 9, firstSuperDragon = 21;
static constexpr int hatchesToJump = 15;  // every so many hatches the next egg holds a later step
static constexpr int mergesToJump = 12;   // and every so many merges the next one skips a step

using Places = google::protobuf::RepeatedPtrField<Msg::DragonPosEntity>;

static auto At(Places& places, int64_t dragon, int slot) {
  return std::find_if(places.begin(), places.end(), [&](const Msg::DragonPosEntity& place) {
    return place.id() == dragon && place.gridindex() == slot;
  });
}

// Takes copies of cards out of the formation.
static void DropCopies(Game& game, auto test) {
  auto& copies = *game.Extra().mutable_stagevdragons();
  copies.erase(std::remove_if(copies.begin(), copies.end(), test), copies.end());
}
static void DropCopyIn(Game& game, int cell) {
  DropCopies(game, [&](auto& copy) { return copy.gridindex() == cell; });
}
static void DropCopiesWithoutCard(Game& game) {
  auto& cards = *game.Extra().mutable_stagelitdragons();
  DropCopies(game, [&](auto& copy) { return At(cards, copy.id(), copy.targetgridindex()) == cards.end(); });
}

static void AddLittle(Game& game, const Msg::DragonPosEntity& place) {
  *game.Extra().add_stagelitdragons() = place;
  const auto* dragon = game.tables.Find<Config::dragon_map>(place.id());
  game.ChangeDragons(place.id(), dragon ? dragon->max_star() : 1, 1);
}

void RemoveLittle(Game& game, const Msg::DragonPosEntity& place) {
  auto& places = *game.Extra().mutable_stagelitdragons();
  if (auto found = At(places, place.id(), place.gridindex()); found != places.end()) places.erase(found);
  DropCopies(game, [&](auto& copy) {
    return copy.id() == place.id() && copy.targetgridindex() == place.gridindex();
  });
  const auto* dragon = game.tables.Find<Config::dragon_map>(place.id());
  game.ChangeDragons(place.id(), dragon ? dragon->max_star() : 1, -1);
}

static void RemoveGold(Game& game, int slot) {
  auto& places = *game.Extra().mutable_goldlitdragonids();
  if (slot < 0 || slot >= places.size()) return;
  places.DeleteSubrange(slot, 1);
  for (int i = 0; i < places.size(); ++i) places[i].set_gridindex(i);
}

// The client leaves them out of its row, whose places both sides must count alike.
static void DropUnknownGold(Game& game) {
  const auto& places = game.Extra().goldlitdragonids();
  for (int slot = places.size() - 1; slot >= 0; --slot)
    if (places[slot].id() < 1 || places[slot].id() > topStep) RemoveGold(game, slot);
}

// The client counts the time of one more egg (or charge) and then asks. Returns the seconds that it was
// early, and sets when the next one began.
static float Wait(Game& game, double period, int64_t& begunMilliseconds) {
  const double now = game.clock();
  // One asked for early begins up to a period ahead; further ahead, the clock has been set back.
  const double due = std::min(double(begunMilliseconds) / 1000, now + period) + period;
  begunMilliseconds = int64_t(std::max(now, due) * 1000);
  return float(std::max(0.0, due - now));
}

// Adds what has grown back since `begunMilliseconds`.
static int Grown(Game& game, int count, int top, double period, int64_t& begunMilliseconds) {
  const int64_t now = int64_t(game.clock() * 1000);
  const int64_t each = std::max<int64_t>(1, int64_t(period * 1000));
  if (begunMilliseconds == 0 || begunMilliseconds >= now + each)
    begunMilliseconds = now;  // or a clock set back
  const int64_t grown = (now - begunMilliseconds) / each;
  const bool full = count + grown >= top;
  begunMilliseconds = full ? now : begunMilliseconds + grown * each;
  return full ? std::max(count, top) : int(count + grown);
}

// Adds the eggs and hatch charges that have grown back while the player was away.
static void GrowEggs(Game& game) {
  auto& player = game.Player();
  int64_t eggs = game.Extra().lastupdateeggtime(), charges = game.Extra().lastupdatehatcheggtime();
  player.set_nowegg(Grown(game, player.nowegg(), player.maxegg(), player.eggcd(), eggs));
  player.set_nowhatcheggnm(
      Grown(game, player.nowhatcheggnm(), player.maxhatcheggnum(), player.hatcheggcd(), charges));
  game.Extra().set_lastupdateeggtime(eggs);
  game.Extra().set_lastupdatehatcheggtime(charges);
}

int JoinTeam(Game& game, int dragon) {
  auto& team = *game.Extra().mutable_stagesupdragons();
  if (std::any_of(team.begin(), team.end(), [&](const auto& place) { return place.id() == dragon; }))
    return -1;
  // As the client opens them: the front row first, and all six from the third dragon on.
  const auto cells = team.size() < 2 ? std::vector{4, 3, 5} : std::vector{1, 4, 0, 3, 2, 5};
  for (const int slot : cells) {
    const auto stands = [&](const auto& place) { return place.id() > 0 && place.gridindex() == slot; };
    if (std::any_of(team.begin(), team.end(), stands)) continue;
    DropCopyIn(game, slot);  // a copy has its cell on loan
    auto& place = *team.Add();
    place.set_id(dragon);
    place.set_gridindex(slot);
    return slot;
  }
  return -1;
}

// A super dragon for a pair of the top step.
static Msg::ItemExecRet DrawSuperDragon(Game& game) {
  auto result = game.Use(game.ItemOfKind(Msg::SupDragonMap), 1, game.PickSuperDragon());
  game.Did(Deed::superDragon);
  return result;
}

static void AddHatchRules(Rules& rules) {
  rules.On<Msg::HatchEgg>([](Game& game, const Msg::HatchEgg& egg) {
    auto& player = game.Player();
    const int64_t now = int64_t(game.clock() * 1000);
    if (player.nowegg() >= player.maxegg()) game.Extra().set_lastupdateeggtime(now);
    if (player.nowhatcheggnm() >= player.maxhatcheggnum())
      game.Extra().set_lastupdatehatcheggtime(std::max(now, game.Extra().lastupdatehatcheggtime()));
    player.set_nowegg(std::max(0, player.nowegg() - 1));
    // The client's number is lower while a charge is on its way to it, and higher after one for which there
    // was no room here yet.
    player.set_nowhatcheggnm(
        std::max({0, player.nowhatcheggnm() - 1, std::min(egg.hatcheggnum(), player.maxhatcheggnum())}));
    AddLittle(game, egg.newentity());
    if (egg.newentity().id() == player.hatchjumpdragonid()) player.set_hatchjumpdragonid(0);
    game.Did(Deed::hatch);
    if (game.account.deeds().at(int(Deed::hatch)) % hatchesToJump != 0) return;
    Msg::NotifyHatchJumpEgg jump;
    jump.set_nextdragonid(2 + game.Random(3));
    player.set_hatchjumpdragonid(jump.nextdragonid());
    game.Push(jump);
  });
  rules.On<Msg::HatchCustomEgg>([](Game& game, const Msg::HatchCustomEgg& egg) {
    auto& waiting = *game.Extra().mutable_waitgetlitdragonids();
    // Not always the first: the client learns only at a login of those that an item found no place for.
    if (const auto hatched = std::ranges::find(waiting, egg.newentity().id()); hatched != waiting.end())
      waiting.erase(hatched);
    AddLittle(game, egg.newentity());
    game.Did(Deed::hatch);
  });

  // The client adds the egg when the server's count is above its own, and else after the further wait.
  rules.On<Msg::NotifyReqAddEgg>([](Game& game, const Msg::NotifyReqAddEgg&) {
    auto& player = game.Player();
    int64_t begun = game.Extra().lastupdateeggtime(), since = begun;
    // A client that slept with its machine has counted one egg. The others come with this one.
    const int grown = Grown(game, player.nowegg(), player.maxegg(), player.eggcd(), since) - player.nowegg();
    if (grown > 1) {
      Msg::NotifyStageChaperWinLoot others;
      *others.add_itemexecret() = game.Give(eggItem, grown - 1);
      game.Push(others);
    }
    Msg::NotifyResAddEgg answer;
    answer.set_time(Wait(game, player.eggcd(), begun));
    answer.set_nownum(player.nowegg() + (answer.time() == 0));
    game.Extra().set_lastupdateeggtime(begun);
    player.set_nowegg(player.nowegg() + 1);
    game.Push(answer);
  });
  rules.On<Msg::NotifyReqAddHatchEgg>([](Game& game, const Msg::NotifyReqAddHatchEgg&) {
    auto& player = game.Player();
    int64_t begun = game.Extra().lastupdatehatcheggtime();
    Msg::NotifyResAddHatchEgg answer;
    answer.set_time(Wait(game, player.hatcheggcd(), begun));
    answer.set_nownum(player.nowhatcheggnm() + (answer.time() == 0));
    game.Extra().set_lastupdatehatcheggtime(begun);
    player.set_nowhatcheggnm(std::min(player.nowhatcheggnm() + 1, player.maxhatcheggnum()));
    game.Push(answer);
  });
}

static void AddMergeRules(Rules& rules) {
  rules.On<Msg::MergeDragon>([](Game& game, const Msg::MergeDragon& merge) {
    auto& player = game.Player();
    Msg::DragonPosEntity place;
    place.set_id(merge.newid());
    place.set_x(merge.newx());
    place.set_y(merge.newy());
    place.set_gridindex(merge.posentity2().gridindex());
    const auto stands = [&](const Msg::DragonPosEntity& one) {
      auto& places = *game.Extra().mutable_stagelitdragons();
      return At(places, one.id(), one.gridindex()) != places.end();
    };
    // Told a second time.
    if (stands(place) && !stands(merge.posentity1()) && !stands(merge.posentity2())) return;
    RemoveLittle(game, merge.posentity1());
    RemoveLittle(game, merge.posentity2());
    AddLittle(game, place);
    game.Did(Deed::merge);

    if (merge.mergetype() == Msg::EMDTLimitCount) {
      game.Extra().set_hasautomergelimitcount(game.Extra().hasautomergelimitcount() + 1);
      if (game.Extra().hasautomergelimitcount() >= player.automergelimitcount()) {
        game.Extra().set_hasautomergelimitcount(0);
        player.set_automergelimitcount(0);
      }
    }
    const int64_t step = merge.posentity1().id();
    auto& jumps = *player.mutable_mergejumpstate();
    if (step >= 0 && step < jumps.size() && merge.newid() > step + 1) jumps[int(step)] = 0;
    if (game.account.deeds().at(int(Deed::merge)) % mergesToJump != 0) return;
    Msg::NotifyMergeJumpDragon jump;
    jump.set_step(1 + game.Random(3));
    jump.set_mergejumpstate(1);
    if (jump.step() < jumps.size()) jumps[jump.step()] = 1;
    game.Push(jump);
  });
  rules.On<Msg::MergeGetSupDragon>([](Game& game, const Msg::MergeGetSupDragon& pair) {
    Msg::MergeGetSupDragonResponse reply;
    *reply.add_execret() = DrawSuperDragon(game);
    RemoveLittle(game, pair.posentity1());
    RemoveLittle(game, pair.posentity2());
    return reply;
  });
  rules.On<Msg::MergeAllSceneLitDragon>([](Game& game, const Msg::MergeAllSceneLitDragon&) {
    Msg::MergeAllSceneLitDragonResponse reply;
    *reply.add_execret() = DrawSuperDragon(game);
    const Places places = game.Extra().stagelitdragons();
    for (const auto& place : places) RemoveLittle(game, place);
    return reply;
  });
  rules.On<Msg::AddAutoMergeNum>([](Game& game, const Msg::AddAutoMergeNum& request) {
    Msg::AddAutoMergeNumResponse reply;
    reply.set_addtype(request.addtype());
    if (request.addtype() == 1)
      *reply.add_execret() = game.Charge(gemItem, int64_t(game.tables.Define("AddAutoMergeGem", 10)));
    game.Give(reply.mutable_execret(),
              {game.ItemOfKind(Msg::AddAutoMergeCount), int(game.tables.Define("AddAutoMergeCount", 20)),
               eggItem, int(game.tables.Define("AddAutoMergeEgg", 10))});
    return reply;
  });

  // Gold dragons wait in a panel and walk into the scene.
  rules.On<Msg::NotifyAddGoldLitDragon>([](Game& game, const Msg::NotifyAddGoldLitDragon& bought) {
    auto& player = game.Player();
    player.set_gold(
        std::max<int64_t>(0, player.gold() - int64_t(game.tables.Define("GoldDragonCostNum", 100))));
    *game.Extra().add_goldlitdragonids() = bought.newdragon();
  });
  rules.On<Msg::NotifyMergeGoldLitDragon>([](Game& game, const Msg::NotifyMergeGoldLitDragon& merge) {
    auto& places = *game.Extra().mutable_goldlitdragonids();
    if (const int slot = merge.newdragon().gridindex(); slot >= 0 && slot < places.size())
      places[slot].set_id(merge.newdragon().id());
    RemoveGold(game, merge.dragon2().gridindex());
  });
  rules.On<Msg::NotifyAddSceneLitDragon>([](Game& game, const Msg::NotifyAddSceneLitDragon& walk) {
    RemoveGold(game, walk.golddragon().gridindex());
    AddLittle(game, walk.newdragon());
  });
  rules.On<Msg::NotifyMergeSceneLitDragon>([](Game& game, const Msg::NotifyMergeSceneLitDragon& merge) {
    RemoveGold(game, merge.golddragon().gridindex());
    RemoveLittle(game, merge.scenedragon());
    auto place = merge.scenedragon();
    place.set_id(merge.newdragon().id());
    AddLittle(game, place);
  });
}

static void AddLayoutRules(Rules& rules) {
  rules.On<Msg::MoveDragon>([](Game& game, const Msg::MoveDragon& move) {
    const auto& place = move.newposentity();
    auto& places = place.id() < firstSuperDragon ? *game.Extra().mutable_stagelitdragons()
                                                 : *game.Extra().mutable_stagesupdragons();
    auto found = At(places, place.id(), move.oldgrididx() < 0 ? place.gridindex() : move.oldgrididx());
    if (move.oldgrididx() < 0 && place.id() < firstSuperDragon) {  // it has come here from a slot not named
      if (found == places.end()) found = At(places, place.id(), -1);
      if (found == places.end()) found = std::ranges::find(places, place.id(), &Msg::DragonPosEntity::id);
    }
    if (place.id() >= firstSuperDragon) {  // a team has one of each, wherever it stands
      found = std::ranges::find(places, place.id(), &Msg::DragonPosEntity::id);
      DropCopyIn(game, place.gridindex());
    }
    if (found != places.end())
      *found = place;
    else if (move.oldgrididx() == place.gridindex())  // an item has put it there
      *places.Add() = place;
  });
  rules.On<Msg::UpdateStageDragons>([](Game& game, const Msg::UpdateStageDragons& layout) {
    *game.Extra().mutable_stagesupdragons() = layout.supdragons();
    *game.Extra().mutable_stagevdragons() = layout.vdragons();
  });
  rules.On<Msg::NotifySupDragonGridData>([](Game& game, const Msg::NotifySupDragonGridData& change) {
    if (change.targetgrididx() < 0) {
      // Two that swap are told of one after the other, and the second message may never come.
      for (auto& place : *game.Extra().mutable_stagesupdragons())
        if (place.id() == change.dragonid())
          place.set_gridindex(change.newgrididx());
        else if (place.gridindex() == change.newgrididx())
          place.set_gridindex(change.oldgrididx());
      return;
    }
    // A copy of a card: one for each cell and one for each card.
    if (change.oldgrididx() == change.newgrididx()) DropCopyIn(game, change.newgrididx());
    DropCopies(game, [&](auto& copy) { return copy.targetgridindex() == change.targetgrididx(); });
    auto& copy = *game.Extra().add_stagevdragons();
    copy.set_id(change.dragonid());
    copy.set_gridindex(change.newgrididx());
    copy.set_targetgridindex(change.targetgrididx());
  });
}

void AddBoardRules(Rules& rules) {
  rules.OnNewPlayer([](Game& game) {
    auto& player = game.Player();
    player.set_maxlitdragonnum(12);
    player.set_maxsupdragonnum(6);
    player.set_nowhatcheggnm(100);
    player.set_maxhatcheggnum(100);
    for (int step = 0; step < 10; ++step) player.add_mergejumpstate(0);
  });
  rules.OnLogin(GrowEggs);
  rules.OnLogin(DropCopiesWithoutCard);
  rules.OnLogin(DropUnknownGold);
  AddHatchRules(rules);
  AddMergeRules(rules);
  AddLayoutRules(rules);
}

}  // namespace server
