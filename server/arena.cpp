// The arena. A season is a week from Monday, by UTC; both arenas count towards the same points.
#include <cmath>
#include <numeric>

#include "server/rivals.h"
#include "server/rules.h"
#include "server/services.h"

namespace server {

using Ranking = google::protobuf::RepeatedPtrField<Msg::ArenaPlayerEntity>;

// These are free fights a day, counted apart for the two arenas. Past them Fight charges one
// scroll of the arena's own kind.
static constexpr int freeFights = 5, freeHigherFights = 3;
static constexpr int startPoints = 1000, mostPoints = 1'000'000;
static constexpr int mostFightsKept = 20, opponentsOffered = 5;
// The highest slot that Checked lets through, counted from 1, and also how many dragons BestPower
// adds up.
static constexpr int slots = 3, higherSlots = 9;
// Fight compares the client's number with resultWon, and takes whatever else it sends as a loss.
enum Result { resultWon = 1, resultLost = 2 };

// The 3 moves the change of season to Monday: days 4 to 10 give season 1, and day 11 gives season
// 2.
static int64_t SeasonOf(int64_t day) { return (day + 3) / 7; }  // day 0 was a Thursday
// The Monday on which a season begins, so season 1 begins on day 4. The day before the next
// season's first is the last of this one.
static int64_t FirstDayOf(int64_t season) { return season * 7 - 3; }

// --- formations ---

// Only super dragons that the player has, each once and on a slot of its own, as they are now.
static Formation Checked(Game& game, const Formation& wanted, int slotCount) {
  Formation team;
  for (const auto& entry : wanted) {
    // Null for an id that the table doesn't have; such an entry is dropped below.
    const auto* kind = game.tables.Find<Config::dragon_map>(entry.id());
    // Just the id and the slot come from the entry. The rest is the dragon as the account has it
    // now, so a client can't send a stronger one.
    auto dragon = OwnDragon(game, entry.id());
    dragon.set_index(entry.index());
    // Compares with the entries already accepted: of two with the same id or slot the first stays,
    // and a refused one blocks nobody.
    const bool isTaken = std::ranges::any_of(
        team, [&](const auto& other) { return other.id() == entry.id() || other.index() == entry.index(); });
    if (kind && kind->quality() > 0 && dragon.star() > 0 && entry.index() >= 1 &&
        entry.index() <= slotCount && !isTaken)
      *team.Add() = dragon;
  }
  return team;
}

// Power works on a whole formation, so the dragon is put into one by itself.
static int PowerAlone(Game& game, const Msg::ArenaDragonEntity& own) {
  Formation alone;
  *alone.Add() = own;
  return Power(game, alone, Whose::own);
}

// Dragons grow, and are used up, after they were placed.
static void UpdateFormations(Game& game) {
  // Checked builds a new list and leaves its input alone, so each formation can be read and
  // overwritten in one statement. A dragon that is gone leaves its slot empty; the others don't
  // move up.
  auto& player = game.Player();
  for (auto* team : {player.mutable_attackdragons(), player.mutable_defensedragons()})
    *team = Checked(game, *team, slots);
  for (auto* team : {player.mutable_higherattackdragons(), player.mutable_higherdefensedragons()})
    *team = Checked(game, *team, higherSlots);
}

// A first attack formation defends, too, as on the client.
template <class Response>
static Response Store(const Formation& team, Formation* place, Formation* defence = nullptr) {
  // The response types differ but all have supdragons, hence the template. The reply carries the
  // checked team, which may be smaller than the one the client sent.
  Response reply;
  *reply.mutable_supdragons() = *place = team;
  // A defence that already has dragons is never replaced here. Callers that save a defence pass no
  // third argument.
  if (defence && defence->empty()) *defence = team;
  return reply;
}

// Who comes without an attack formation gets the strongest of his stage's team.
static void FillEmptyFormation(Game& game) {
  auto& player = game.Player();
  if (!player.attackdragons().empty()) return;
  Formation team;
  for (const auto& place : game.Extra().stagesupdragons()) *team.Add() = OwnDragon(game, place.id());
  // Strongest first by the negated power; equal powers go by the lower id, so the choice is the
  // same each time.
  std::ranges::sort(team, {}, [&](const auto& one) { return std::pair(-PowerAlone(game, one), one.id()); });
  // Numbering after the sort is what picks the strongest: of six dragons, those numbered 4 to 6
  // lie beyond the three slots, and Checked drops them.
  for (int i = 0; i < team.size(); ++i) team[i].set_index(i + 1);
  // The reply is thrown away. The call is for its effect on the two formations.
  Store<Msg::SaveArenaAttackDragonsResponse>(Checked(game, team, slots), player.mutable_attackdragons(),
                                             player.mutable_defensedragons());
}

template <class Response>
static Response Defence(Game& game, int64_t player, bool higher) {
  // An id that is neither a rival's nor the player's own gets an empty formation, not an error.
  Response reply;
  if (const auto* rival = RivalOf(game, player))
    *reply.mutable_dragons() = TeamOf(*rival, higher);
  else if (player == game.Player().id())
    *reply.mutable_dragons() = higher ? game.Player().higherdefensedragons() : game.Player().defensedragons();
  return reply;
}

static void AddFormationRules(Rules& rules) {
  rules.OnLogin(UpdateFormations);
  rules.On<Msg::SaveArenaAttackDragons>([](Game& game, const Msg::SaveArenaAttackDragons& team) {
    return Store<Msg::SaveArenaAttackDragonsResponse>(Checked(game, team.supdragons(), slots),
                                                      game.Player().mutable_attackdragons(),
                                                      game.Player().mutable_defensedragons());
  });
  rules.On<Msg::SaveArenaDefenseDragons>([](Game& game, const Msg::SaveArenaDefenseDragons& team) {
    auto reply = Store<Msg::SaveArenaDefenseDragonsResponse>(Checked(game, team.supdragons(), slots),
                                                             game.Player().mutable_defensedragons());
    // Reckoned from the team that was stored, not from the one that was asked for.
    reply.set_newdefensepower(Power(game, reply.supdragons(), Whose::own));
    return reply;
  });
  rules.On<Msg::SaveHigherArenaAttackDragons>([](Game& game, const Msg::SaveHigherArenaAttackDragons& team) {
    return Store<Msg::SaveHigherArenaAttackDragonsResponse>(Checked(game, team.supdragons(), higherSlots),
                                                            game.Player().mutable_higherattackdragons(),
                                                            game.Player().mutable_higherdefensedragons());
  });
  rules.On<Msg::SaveHigherArenaDefenseDragons>(
      [](Game& game, const Msg::SaveHigherArenaDefenseDragons& team) {
        return Store<Msg::SaveHigherArenaDefenseDragonsResponse>(
            Checked(game, team.supdragons(), higherSlots), game.Player().mutable_higherdefensedragons());
      });
  rules.On<Msg::ArenaDefense>([](Game& game, const Msg::ArenaDefense& request) {
    return Defence<Msg::ArenaDefenseResponse>(game, request.playerid(), false);
  });
  rules.On<Msg::HigherArenaDefense>([](Game& game, const Msg::HigherArenaDefense& request) {
    return Defence<Msg::HigherArenaDefenseResponse>(game, request.playerid(), true);
  });
}

// --- the ranking ---

// The stronger gain more each day of the season; luck only lets neighbours pass each other. Who wins all his
// free fights keeps up with the best.
static int PointsOf(const Rival& rival, int64_t season, int64_t day) {
  // Both ends count, so Monday already brings a first gain. Rival 50 gains 43 a day before luck
  // and stands at 1000 + 3 * 43 = 1129 on Wednesday; rival 1 loses 6 a day. From id 100 on the
  // gain stays at 93.
  int points = startPoints;
  for (int64_t played = FirstDayOf(season); played <= day; ++played)
    points += std::min(rival.id(), 100) - 7 + Luck(rival, played, 3);
  return points;
}

static Msg::ArenaPlayerEntity Entry(const Rival& rival, int64_t season, int64_t day) {
  Msg::ArenaPlayerEntity entry;
  entry.set_id(PlayerIdOf(rival));
  entry.set_name(rival.name());
  entry.set_region(rival.region());
  entry.set_integral(PointsOf(rival, season, day));
  return entry;
}

// Best first, without the powers.
static Ranking RankingOn(Game& game, int64_t season, int64_t day, int ownPoints) {
  Ranking ranking;
  auto& self = *ranking.Add();
  self.set_id(game.Player().id());
  self.set_name(game.Player().name());
  self.set_region(game.Player().region());
  self.set_integral(ownPoints);
  for (const auto& rival : game.tables.All<Config::robot>().records())
    *ranking.Add() = Entry(rival, season, day);
  // Pairs compared with greater put more points first and, with equal points, the lower id,
  // because the id is negated. Ranks depend on this order.
  std::ranges::sort(ranking, std::greater(), [](auto& one) { return std::pair(one.integral(), -one.id()); });
  return ranking;
}

// Today's ranking with the changes since yesterday. The player's own place of yesterday comes from
// his points at dawn, which BeginDay stores before the night's attacks, so these show as a change
// of today.
static Ranking RankingNow(Game& game) {
  const auto& today = game.account.today();
  const int64_t season = SeasonOf(today.day());
  auto ranking = RankingOn(game, season, today.day(), game.account.arenapoints());
  // Monday has no day before it in the season: PointsOf would add nothing and put all rivals level
  // at 1000.
  if (today.day() == FirstDayOf(season)) return ranking;
  return WithChanges(ranking, RankingOn(game, season, today.day() - 1, today.arenapointsatdawn()));
}

// The rivals whose teams are nearest to that power, weakest first. Whom the player has beaten today is left
// out, or the weakest would bring him points without end.
static std::vector<const Rival*> RivalsNear(Game& game, int power, bool higher, size_t count) {
  std::vector<std::pair<int, const Rival*>> all;
  for (const auto& rival : game.tables.All<Config::robot>().records())
    if (!std::ranges::count(game.account.today().rivalsbeaten(), rival.id()))
      all.emplace_back(Power(game, TeamOf(rival, higher)), &rival);
  // Nearness is a ratio, not a difference: for a power of 999, rivals of 499 and 1999 are equally
  // far, at half and double. The 1 added to both keeps the logarithm finite when a power is 0.
  std::ranges::sort(all, {},
                    [&](auto& one) { return std::abs(std::log((one.first + 1.0) / (power + 1.0))); });
  all.resize(std::min(count, all.size()));
  // The nearest have been cut out by now, so this second sort may order them by power. Callers
  // rely on the first being the weakest.
  std::ranges::sort(all);
  std::vector<const Rival*> near;
  for (const auto& [itsPower, rival] : all) near.push_back(rival);
  return near;
}

// Of the best dragons that the player could send, whoever stands in his formation.
static int BestPower(Game& game, int slotCount) {
  std::vector<int> powers;
  for (const auto& kind : game.tables.All<Config::dragon_map>().records()) {
    const auto dragon = OwnDragon(game, kind.id());
    if (kind.quality() > 0 && dragon.star() > 0) powers.push_back(PowerAlone(game, dragon));
  }
  std::ranges::sort(powers, std::greater());
  // Cuts the list to the best, or fills it up with zeros when the player has fewer dragons than
  // slots.
  powers.resize(size_t(slotCount));
  // Added up in 64 bits and then capped, since nine large powers could overflow an int.
  return int(std::min<int64_t>(std::accumulate(powers.begin(), powers.end(), int64_t(0)), INT32_MAX));
}

// Each asking draws anew, but keeps the weakest: there is always one to beat.
template <class Response>
static Response Opponents(Game& game, bool higher) {
  // Aims at rivals a little weaker than the player's best, at nine tenths. Dividing first keeps a
  // power near the top of int from overflowing, and costs at most the last digit: 1234 gives 1107.
  const int fitting = BestPower(game, higher ? higherSlots : slots) / 10 * 9;
  // Two more than are offered, so that the draw has a choice: of seven, the weakest is kept and
  // four of the other six are drawn.
  const auto near = RivalsNear(game, fitting, higher, opponentsOffered + 2);
  Response reply;
  // Happens when all rivals have been beaten today; near[0] below needs at least one.
  if (near.empty()) return reply;
  std::vector<const Rival*> offered{near[0]};
  // With fewer rivals than wanted it takes them all. The sample keeps their order, so the reply
  // still runs from weak to strong.
  std::sample(near.begin() + 1, near.end(), std::back_inserter(offered), opponentsOffered - 1, game.random);
  const int64_t day = game.account.today().day();
  for (const auto* rival : offered) {
    auto& entry = *reply.add_records() = Entry(*rival, SeasonOf(day), day);
    entry.set_defensenum(Power(game, TeamOf(*rival, higher)));
  }
  return reply;
}

static Msg::ArenaPlayerInfoResponse Standing(Game& game, const Msg::ArenaPlayerInfo&) {
  // This order matters: the update can empty the attack formation, and the next call then fills it
  // again.
  UpdateFormations(game);
  FillEmptyFormation(game);
  Msg::ArenaPlayerInfoResponse reply;
  const auto& today = game.account.today();
  reply.set_integral(game.account.arenapoints());
  reply.set_defensenum(Power(game, game.Player().defensedragons(), Whose::own));
  reply.set_rank(RankOf(RankingNow(game), game.Player().id()));
  // Seconds until the next season's Monday begins; at noon on a Sunday, half a day.
  reply.set_refreshtime(FirstDayOf(SeasonOf(today.day()) + 1) * secondsOfDay - game.Now());
  // Fight counts the free fights alone. A paid one leaves the count where it is.
  reply.set_acnum(std::max(0, freeFights - today.arenafights()));
  reply.set_senioracnum(std::max(0, freeHigherFights - today.higherarenafights()));
  *reply.mutable_defences() = game.Player().defensedragons();
  *reply.mutable_attacks() = game.Player().attackdragons();
  return reply;
}

// The list itself, and the player's place, come as pushes.
static Msg::ArenaCombatseListResponse Leaders(Game& game, const Msg::ArenaCombatseList&) {
  Msg::NotifyArenaCombatseList list;
  *list.mutable_records() = RankingNow(game);
  for (auto& entry : *list.mutable_records()) {
    // Null for the player's own entry, whose power comes from his stored defence instead.
    const auto* rival = RivalOf(game, entry.id());
    entry.set_defensenum(rival ? Power(game, TeamOf(*rival, false))
                               : Power(game, game.Player().defensedragons(), Whose::own));
  }
  game.Push(list);
  Msg::NotifyArenaPlayerInfo own;
  own.set_rank(RankOf(list.records(), game.Player().id()));
  game.Push(own);
  return {};
}

// --- fights ---

// Changes the player's points, as far as they go, and keeps the fight among the newest.
static Msg::ArenaRewardsEntity& Record(Game& game, const Rival& rival, Result result, int points) {
  // Clamped before use, so that the difference taken below is between two values within the
  // limits.
  const int before = std::clamp(game.account.arenapoints(), 0, mostPoints);
  game.account.set_arenapoints(std::clamp(before + points, 0, mostPoints));
  auto& fights = *game.account.mutable_fights();
  // The newest stands first, so the last is the oldest.
  if (fights.size() >= mostFightsKept) fights.RemoveLast();
  auto& record = *fights.Add();
  record.set_id(PlayerIdOf(rival));
  record.set_name(rival.name());
  record.set_region(rival.region());
  // The change that took place, not the one asked for: a player with 4 points who should lose 10
  // gets -4 here.
  record.set_integral(game.account.arenapoints() - before);
  record.set_defensenum(Power(game, TeamOf(rival, false)));
  record.set_result(result);
  record.set_time(game.Now());
  // Brings the new fight from the end to the front. The elements trade contents, so `record` may
  // now show another fight, and the caller gets fights[0].
  std::rotate(fights.begin(), fights.end() - 1, fights.end());
  return fights[0];
}

// False when the player has none to take on that rival.
static bool UseRevenge(Game& game, int64_t rival) {
  // Searches from the newest and uses up one revenge a call, so two defeats by the same rival
  // allow two.
  for (auto& record : *game.account.mutable_fights())
    if (record.id() == rival && record.revengeance() == 1) {
      record.set_revengeance(0);
      return true;
    }
  return false;
}

static void GiveWinReward(Game& game, Results* results) {
  const auto& rewards = game.tables.All<Config::battle_win_rewards>().records();
  int total = 0;
  for (const auto& reward : rewards) total += reward.probability();
  // A draw by weight: each reward takes its weight off the number, and the one that brings it
  // below zero is given. With weights 5, 3 and 2, a 6 becomes 1 and then -2, which gives the
  // second. If all weights are 0, nothing is given.
  int drawn = total > 0 ? game.Random(total) : 0;
  for (const auto& reward : rewards)
    if ((drawn -= reward.probability()) < 0) return game.Give(results, Numbers(reward.rewards()));
}

// The fight is the client's, and is paid here: one that is never reported costs nothing. The arena's coin is
// its ticket: the day's first win brings one, and so does a won revenge.
static Msg::ArenaCombatseResponse Fight(Game& game, const Msg::ArenaCombatse& fight) {
  Msg::ArenaCombatseResponse reply;
  const auto* rival = RivalOf(game, fight.opponentid());
  // An unknown opponent costs no fight and no scroll, and leaves no record.
  if (!rival) return reply;
  const bool won = fight.result() == resultWon, higher = fight.arenatype() == 1;
  const int scroll = higher ? higherArenaScrollItem : arenaScrollItem;
  auto& today = *game.account.mutable_today();
  const int fights = higher ? today.higherarenafights() : today.arenafights();
  if (fights >= (higher ? freeHigherFights : freeFights))
    *reply.add_itemret() = game.Charge(scroll, 1);
  else if (higher)
    today.set_higherarenafights(fights + 1);
  else
    today.set_arenafights(fights + 1);

  // UseRevenge is asked last because it spends the revenge, and it does so even if this fight was
  // lost.
  const bool isRevenge = fight.revengeance() == 1 && UseRevenge(game, fight.opponentid());
  // Taken before Record changes the player's points.
  const int64_t lead =
      int64_t(PointsOf(*rival, SeasonOf(today.day()), today.day())) - game.account.arenapoints();
  // One point for each 25 that the rival is ahead, up to 5 either way. Against one 100 ahead a win
  // brings 24 and a defeat costs 6; against one 50 behind it is 18 and 12.
  const int stake = int(std::clamp<int64_t>(lead / 25, -5, 5));
  reply.set_integral(Record(game, *rival, won ? resultWon : resultLost, stake + (won ? 20 : -10)).integral());
  if (won) {
    // Must read arenawon before the next line sets it. The condition becomes a count of 1 or 0.
    reply.set_coin(isRevenge || !today.arenawon());
    today.set_arenawon(true);
    today.add_rivalsbeaten(rival->id());
    if (reply.coin() > 0) *reply.add_itemret() = game.Give(scroll, reply.coin());
    GiveWinReward(game, reply.mutable_itemret());
  }
  // EndSeason pays by this mark. The attacks of the night don't set it.
  game.account.set_foughtinseason(true);
  game.Did(Deed::arenaFight);
  return reply;
}

// --- while the player is away ---

// Only who has fought is paid, and for one season however long he stayed away.
static void EndSeason(Game& game) {
  const int64_t season = game.account.season();
  // The ranking of the old season's last day: for season 1 that is day 10, the day before day 11.
  const int rank = RankOf(RankingOn(game, season, FirstDayOf(season + 1) - 1, game.account.arenapoints()),
                          game.Player().id());
  const auto& bands = game.tables.All<Config::arena_rank_rewards>().records();
  // Takes the first band that reaches the rank, so the bands must stand in the table from the best
  // rank down. One with -1 at either end takes any rank, and belongs last.
  const auto band = std::ranges::find_if(
      bands, [&](const auto& one) { return one.start() == -1 || one.end() == -1 || rank <= one.end(); });
  if (game.account.foughtinseason() && band != bands.end())
    SendMail(game, "Arena season reward",
             "The season is over. You came in at number " + std::to_string(rank) + ", with " +
                 std::to_string(game.account.arenapoints()) + " points.",
             Numbers(band->rewards()));
  // The points start again whether or not a reward was sent.
  game.account.set_arenapoints(startPoints);
  game.account.set_foughtinseason(false);
}

// In the night, one of the weaker and one of the stronger rivals try the player's defence. Power decides.
static void SufferAttacks(Game& game) {
  constexpr int hour = 60 * 60;
  UpdateFormations(game);
  const int power = Power(game, game.Player().defensedragons(), Whose::own);
  const auto near = RivalsNear(game, power, false, 8);
  // Without a defence there is nothing to attack, and the player loses no points.
  if (power == 0 || near.empty()) return;
  // `near` runs from weak to strong. With eight rivals the spread is 3, so the first attacker is
  // one of 0 to 2 and the second one of 5 to 7. With a single rival both are the same.
  const int last = int(near.size()) - 1, spread = last / 3 + 1;
  int64_t time = game.Now() - 6 * hour;
  // No attack may be dated before the newest fight on record, or the list would no longer run from
  // new to old.
  if (!game.account.fights().empty()) time = std::max(time, game.account.fights(0).time());
  for (const int which : {game.Random(spread), last - game.Random(spread)}) {
    const Rival& rival = *near[size_t(which)];
    // Equal power is enough to hold.
    const bool holds = power >= Power(game, TeamOf(rival, false));
    auto& record = Record(game, rival, holds ? resultWon : resultLost, holds ? 5 : -10);
    // Only a defeat can be avenged; UseRevenge looks for the 1 that this stores.
    record.set_revengeance(!holds);
    // Each attack comes up to three hours after the one before, but never in the future. The time
    // replaces the one that Record set.
    time = std::min(game.Now(), time + game.Random(3 * hour));
    record.set_time(time);
  }
}

static void BeginDay(Game& game) {
  const int64_t season = SeasonOf(game.account.today().day());
  // A new player has no season yet. EndSeason reads the old number from the account, so it must
  // run before the new one is stored.
  if (game.account.season() > 0 && game.account.season() < season) EndSeason(game);
  game.account.set_season(season);
  // Stored after a possible reset, so that a new season's dawn is at 1000, and before the attacks,
  // so that their points count as today's.
  game.account.mutable_today()->set_arenapointsatdawn(game.account.arenapoints());
  SufferAttacks(game);
}

void AddArenaRules(Rules& rules) {
  AddFormationRules(rules);
  rules.OnNewPlayer([](Game& game) { game.account.set_arenapoints(startPoints); });
  rules.OnNewDay(BeginDay);

  rules.On<Msg::ArenaPlayerInfo>(Standing);
  rules.On<Msg::ArenaCombatseList>(Leaders);
  rules.On<Msg::NormalArenaCombatseList>([](Game& game, const Msg::NormalArenaCombatseList&) {
    return Opponents<Msg::NormalArenaCombatseListResponse>(game, false);
  });
  rules.On<Msg::HigherArenaCombatseList>([](Game& game, const Msg::HigherArenaCombatseList&) {
    return Opponents<Msg::HigherArenaCombatseListResponse>(game, true);
  });
  rules.On<Msg::ArenaCombatse>(Fight);
  rules.On<Msg::PlayerArenaRewards>([](Game& game, const Msg::PlayerArenaRewards&) {
    Msg::PlayerArenaRewardsResponse reply;
    *reply.mutable_records() = game.account.fights();
    // The client gets how many seconds ago each fight was. This changes the reply's copy; the
    // account keeps the moment itself.
    for (auto& record : *reply.mutable_records()) record.set_time(game.Now() - record.time());
    return reply;
  });
}

}  // namespace server
