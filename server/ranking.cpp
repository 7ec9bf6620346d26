// The rankings by the best stage reached, one for each map.
#include "server/rivals.h"
#include "server/rules.h"

namespace server {

using Ranking = google::protobuf::RepeatedPtrField<Msg::RankInfoEntity>;

static constexpr int teamSize = 6;

// Later maps are harder. Each rival moves on at his own pace, for the account's first two months.
static int BestStageOf(Game& game, const Rival& rival, int map, int64_t day) {
  const int days = int(std::clamp<int64_t>(day - game.account.firstday() + 1, 0, 60));
  const int start = (rival.id() + rival.dragon1lv() / 2) * 4 / (3 + map) + Luck(rival, -map, 5);
  return start + days * Luck(rival, map, 4) / 2;
}

static Ranking RankingOn(Game& game, int map, int64_t day,
                         const google::protobuf::RepeatedField<int>& bests) {
  Ranking ranking;
  const auto add = [&](int64_t id, const std::string& name, const std::string& region, int best) {
    if (best < 1) return;
    auto& entry = *ranking.Add();
    entry.set_id(id);
    entry.set_name(name);
    entry.set_location(region);
    entry.set_maxstage(best);
  };
  const auto& player = game.Player();
  if (map < 1 || map > player.mapmaxstagenum_size()) return ranking;
  if (map <= bests.size()) add(player.id(), player.name(), player.region(), bests[map - 1]);
  for (const auto& rival : game.tables.All<Config::robot>().records())
    add(PlayerIdOf(rival), rival.name(), rival.region(), BestStageOf(game, rival, map, day));
  std::ranges::sort(ranking, std::greater(), [](auto& one) { return std::pair(one.maxstage(), -one.id()); });
  return ranking;
}

static Ranking RankingOf(Game& game, int map) {
  const auto& today = game.account.today();
  return WithChanges(RankingOn(game, map, today.day(), game.Player().mapmaxstagenum()),
                     RankingOn(game, map, today.day() - 1, today.beststagesatdawn()));
}

static Msg::PCDragonDataResponse StageTeam(Game& game, const Msg::PCDragonData& request) {
  Formation team;
  if (const auto* rival = RivalOf(game, request.playerid()))
    team = StageTeamOf(*rival);
  else if (request.playerid() == game.Player().id())
    for (const auto& place : game.Extra().stagesupdragons())
      if (place.id() > 0) *team.Add() = OwnDragon(game, place.id());
  Msg::PCDragonDataResponse reply;
  for (int slot = 0; slot < std::min(teamSize, team.size()); ++slot) {
    auto& dragon = *reply.add_records();
    dragon.set_id(team[slot].id());
    dragon.set_star(team[slot].star());
    dragon.set_level(team[slot].level());
  }
  return reply;
}

void AddRankingRules(Rules& rules) {
  rules.OnNewDay([](Game& game) {
    auto& today = *game.account.mutable_today();
    if (const int64_t first = game.account.firstday(); first == 0 || first > today.day())
      game.account.set_firstday(today.day());
    *today.mutable_beststagesatdawn() = game.Player().mapmaxstagenum();
  });

  // What these two ask for comes as a push.
  rules.On<Msg::RankRecords>([](Game& game, const Msg::RankRecords& request) {
    Msg::NotifyRankRecords list;
    *list.mutable_records() = RankingOf(game, request.stageid());
    game.Push(list);
    return Msg::RankRecordsResponse();
  });
  rules.On<Msg::PlayerCurrentSRank>([](Game& game, const Msg::PlayerCurrentSRank& request) {
    Msg::NotifyPlayerCurrentSRank own;
    const int map = request.stageid();
    const auto& bests = game.Player().mapmaxstagenum();
    own.set_rank(RankOf(RankingOf(game, map), game.Player().id()));
    own.set_currentstage(map >= 1 && map <= bests.size() ? bests[map - 1] : -1);
    game.Push(own);
    return Msg::PlayerCurrentSRankResponse();
  });
  rules.On<Msg::PCDragonData>(StageTeam);
}

}  // namespace server
