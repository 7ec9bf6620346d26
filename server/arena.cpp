// The arena and the rankings. The other players are the rows of table robot.
#include <algorithm>

#include "server/rules.h"

namespace server {

static constexpr int firstRobot = 2000;  // player id of robot 1 is one higher
static constexpr int freeFights = 5, freeHigherFights = 3;
static constexpr int mostFightsKept = 20;
static constexpr int secondsOfWeek = 7 * 24 * 60 * 60;

using Formation = google::protobuf::RepeatedPtrField<Msg::ArenaDragonEntity>;

// The robot that has this player id, or null.
static const Config::robot::Record* RobotOf(Game& game, int64_t player) {
  return player > firstRobot ? game.tables.Find<Config::robot>(player - firstRobot) : nullptr;
}

static Formation Team(const Config::robot::Record& robot, bool higher) {
  Formation team;
  const auto add = [&](const std::vector<int64_t>& dragon) {
    auto& entry = *team.Add();
    entry.set_id(dragon[0]);
    entry.set_level(int32_t(dragon[1]));
    entry.set_star(int32_t(dragon[2]));
    entry.set_index(team.size());
  };
  if (!higher) {
    add({robot.dragon1id(), robot.dragon1lv(), robot.dragon1star()});
    add({robot.dragon2id(), robot.dragon2lv(), robot.dragon2star()});
    add({robot.dragon3id(), robot.dragon3lv(), robot.dragon3star()});
    return team;
  }
  for (const auto* text :
       {&robot.hdragon1(), &robot.hdragon2(), &robot.hdragon3(), &robot.hdragon4(), &robot.hdragon5(),
        &robot.hdragon6(), &robot.hdragon7(), &robot.hdragon8(), &robot.hdragon9()})
    if (const auto numbers = Numbers(*text); numbers.size() == 3) add({numbers[0], numbers[1], numbers[2]});
  return team;
}

// A plain measure of a team, for display.
static int Power(const Formation& team) {
  int64_t power = 0;
  for (const auto& dragon : team)
    power += 100 * std::clamp(dragon.level(), 1, topDragonLevel) * (std::clamp(dragon.star(), 3, 10) - 2);
  return int(std::min<int64_t>(power, INT32_MAX));
}

static int PointsOf(const Config::robot::Record& robot) { return 900 + 50 * robot.id(); }
static int BestStageOf(const Config::robot::Record& robot) { return 6 * robot.id(); }

static Msg::ArenaPlayerEntity Entry(const Config::robot::Record& robot) {
  Msg::ArenaPlayerEntity entry;
  entry.set_id(firstRobot + robot.id());
  entry.set_name(robot.name());
  entry.set_region(robot.region());
  entry.set_integral(PointsOf(robot));
  entry.set_defensenum(Power(Team(robot, false)));
  return entry;
}

// All players of the arena, best first.
static google::protobuf::RepeatedPtrField<Msg::ArenaPlayerEntity> ArenaRanking(Game& game) {
  google::protobuf::RepeatedPtrField<Msg::ArenaPlayerEntity> ranking;
  for (const auto& robot : game.tables.All<Config::robot>().records()) *ranking.Add() = Entry(robot);
  auto& self = *ranking.Add();
  self.set_id(game.Player().id());
  self.set_name(game.Player().name());
  self.set_region(game.Player().region());
  self.set_integral(game.account.arenapoints());
  self.set_defensenum(Power(game.Player().defensedragons()));
  std::sort(ranking.begin(), ranking.end(),
            [](const auto& one, const auto& other) { return one.integral() > other.integral(); });
  return ranking;
}

template <class List>
static int RankOf(const List& ranking, int64_t player) {
  for (int i = 0; i < ranking.size(); ++i)
    if (ranking[i].id() == player) return i + 1;
  return -1;
}

// Five players whose points lie near the player's own.
template <class Response>
static Response Opponents(Game& game) {
  Response reply;
  const auto ranking = ArenaRanking(game);
  const int own = RankOf(ranking, game.Player().id()) - 1;
  const int begin = std::clamp(own - 2, 0, std::max(0, ranking.size() - 6));
  for (int i = begin; i < std::min(begin + 6, ranking.size()); ++i)
    if (i != own) *reply.add_records() = ranking[i];
  return reply;
}

template <class Response>
static Response Defence(Game& game, int64_t player, bool higher) {
  Response reply;
  if (const auto* robot = RobotOf(game, player))
    *reply.mutable_dragons() = Team(*robot, higher);
  else if (player == game.Player().id())
    *reply.mutable_dragons() = higher ? game.Player().higherdefensedragons() : game.Player().defensedragons();
  return reply;
}

static Msg::ArenaCombatseResponse Fight(Game& game, const Msg::ArenaCombatse& fight) {
  const bool won = fight.result() == 1;
  const bool higher = fight.arenatype() == 1;
  auto& today = *game.account.mutable_today();
  Msg::ArenaCombatseResponse reply;
  const int fights = higher ? today.higherarenafights() : today.arenafights();
  if (fights >= (higher ? freeHigherFights : freeFights))
    *reply.add_itemret() = game.Charge(higher ? higherArenaScrollItem : arenaScrollItem, 1);
  else if (higher)
    today.set_higherarenafights(fights + 1);
  else
    today.set_arenafights(fights + 1);

  reply.set_integral(won ? 20 : -std::min(10, game.account.arenapoints()));
  game.account.set_arenapoints(game.account.arenapoints() + reply.integral());
  if (won) {
    const auto& rewards = game.tables.All<Config::battle_win_rewards>().records();
    int total = 0;
    for (const auto& reward : rewards) total += reward.probability();
    int drawn = total > 0 ? game.Random(total) : 0;
    for (const auto& reward : rewards)
      if ((drawn -= reward.probability()) < 0) {
        game.Give(reply.mutable_itemret(), Numbers(reward.rewards()));
        break;
      }
  }

  if (const auto* robot = RobotOf(game, fight.opponentid())) {
    Msg::ArenaRewardsEntity record;
    record.set_id(fight.opponentid());
    record.set_name(robot->name());
    record.set_region(robot->region());
    record.set_integral(reply.integral());
    record.set_defensenum(Power(Team(*robot, false)));
    record.set_result(fight.result());
    record.set_revengeance(!won);
    record.set_time(game.Now());
    auto& fightsKept = *game.account.mutable_fights();
    *fightsKept.Add() = record;
    std::rotate(fightsKept.begin(), fightsKept.end() - 1, fightsKept.end());
    if (fightsKept.size() > mostFightsKept) fightsKept.RemoveLast();
  }
  game.Did(Deed::arenaFight);
  return reply;
}

static void AddFightRules(Rules& rules) {
  rules.OnNewPlayer([](Game& game) { game.account.set_arenapoints(1000); });

  rules.On<Msg::ArenaPlayerInfo>([](Game& game, const Msg::ArenaPlayerInfo&) {
    Msg::ArenaPlayerInfoResponse reply;
    const auto& today = game.account.today();
    reply.set_integral(game.account.arenapoints());
    reply.set_defensenum(Power(game.Player().defensedragons()));
    reply.set_rank(RankOf(ArenaRanking(game), game.Player().id()));
    reply.set_refreshtime(secondsOfWeek - game.Now() % secondsOfWeek);
    reply.set_acnum(std::max(0, freeFights - today.arenafights()));
    reply.set_senioracnum(std::max(0, freeHigherFights - today.higherarenafights()));
    *reply.mutable_defences() = game.Player().defensedragons();
    *reply.mutable_attacks() = game.Player().attackdragons();
    return reply;
  });
  // The list itself comes as a push.
  rules.On<Msg::ArenaCombatseList>([](Game& game, const Msg::ArenaCombatseList&) {
    Msg::NotifyArenaCombatseList list;
    *list.mutable_records() = ArenaRanking(game);
    game.Push(list);
    Msg::NotifyArenaPlayerInfo own;
    own.set_rank(RankOf(list.records(), game.Player().id()));
    game.Push(own);
    return Msg::ArenaCombatseListResponse();
  });
  rules.On<Msg::NormalArenaCombatseList>([](Game& game, const Msg::NormalArenaCombatseList&) {
    return Opponents<Msg::NormalArenaCombatseListResponse>(game);
  });
  rules.On<Msg::HigherArenaCombatseList>([](Game& game, const Msg::HigherArenaCombatseList&) {
    return Opponents<Msg::HigherArenaCombatseListResponse>(game);
  });
  rules.On<Msg::ArenaDefense>([](Game& game, const Msg::ArenaDefense& request) {
    return Defence<Msg::ArenaDefenseResponse>(game, request.playerid(), false);
  });
  rules.On<Msg::HigherArenaDefense>([](Game& game, const Msg::HigherArenaDefense& request) {
    return Defence<Msg::HigherArenaDefenseResponse>(game, request.playerid(), true);
  });
  rules.On<Msg::ArenaCombatse>(Fight);
  rules.On<Msg::PlayerArenaRewards>([](Game& game, const Msg::PlayerArenaRewards&) {
    Msg::PlayerArenaRewardsResponse reply;
    *reply.mutable_records() = game.account.fights();
    for (auto& record : *reply.mutable_records()) record.set_time(game.Now() - record.time());
    return reply;
  });
}

static void AddFormationRules(Rules& rules) {
  // A first attack formation defends, too, as on the client.
  rules.On<Msg::SaveArenaAttackDragons>([](Game& game, const Msg::SaveArenaAttackDragons& team) {
    auto& player = game.Player();
    *player.mutable_attackdragons() = team.supdragons();
    if (player.defensedragons().empty()) *player.mutable_defensedragons() = team.supdragons();
    Msg::SaveArenaAttackDragonsResponse reply;
    *reply.mutable_supdragons() = team.supdragons();
    return reply;
  });
  rules.On<Msg::SaveArenaDefenseDragons>([](Game& game, const Msg::SaveArenaDefenseDragons& team) {
    *game.Player().mutable_defensedragons() = team.supdragons();
    Msg::SaveArenaDefenseDragonsResponse reply;
    *reply.mutable_supdragons() = team.supdragons();
    reply.set_newdefensepower(Power(team.supdragons()));
    return reply;
  });
  rules.On<Msg::SaveHigherArenaAttackDragons>([](Game& game, const Msg::SaveHigherArenaAttackDragons& team) {
    auto& player = game.Player();
    *player.mutable_higherattackdragons() = team.supdragons();
    if (player.higherdefensedragons().empty()) *player.mutable_higherdefensedragons() = team.supdragons();
    Msg::SaveHigherArenaAttackDragonsResponse reply;
    *reply.mutable_supdragons() = team.supdragons();
    return reply;
  });
  rules.On<Msg::SaveHigherArenaDefenseDragons>(
      [](Game& game, const Msg::SaveHigherArenaDefenseDragons& team) {
        *game.Player().mutable_higherdefensedragons() = team.supdragons();
        Msg::SaveHigherArenaDefenseDragonsResponse reply;
        *reply.mutable_supdragons() = team.supdragons();
        return reply;
      });
}

// The ranking of one map by the best stage reached there.
static google::protobuf::RepeatedPtrField<Msg::RankInfoEntity> StageRanking(Game& game, int map) {
  google::protobuf::RepeatedPtrField<Msg::RankInfoEntity> ranking;
  for (const auto& robot : game.tables.All<Config::robot>().records()) {
    auto& entry = *ranking.Add();
    entry.set_id(firstRobot + robot.id());
    entry.set_name(robot.name());
    entry.set_location(robot.region());
    entry.set_maxstage(BestStageOf(robot));
  }
  const auto& bests = game.Player().mapmaxstagenum();
  if (map >= 1 && map <= bests.size() && bests[map - 1] > 0) {
    auto& self = *ranking.Add();
    self.set_id(game.Player().id());
    self.set_name(game.Player().name());
    self.set_location(game.Player().region());
    self.set_maxstage(bests[map - 1]);
  }
  std::sort(ranking.begin(), ranking.end(),
            [](const auto& one, const auto& other) { return one.maxstage() > other.maxstage(); });
  return ranking;
}

static void AddRankingRules(Rules& rules) {
  rules.On<Msg::RankRecords>([](Game& game, const Msg::RankRecords& request) {
    Msg::NotifyRankRecords list;
    *list.mutable_records() = StageRanking(game, request.stageid());
    game.Push(list);
    return Msg::RankRecordsResponse();
  });
  rules.On<Msg::PlayerCurrentSRank>([](Game& game, const Msg::PlayerCurrentSRank& request) {
    Msg::NotifyPlayerCurrentSRank own;
    const auto ranking = StageRanking(game, request.stageid());
    own.set_rank(RankOf(ranking, game.Player().id()));
    if (own.rank() > 0) own.set_currentstage(ranking[own.rank() - 1].maxstage());
    game.Push(own);
    return Msg::PlayerCurrentSRankResponse();
  });
  rules.On<Msg::PCDragonData>([](Game& game, const Msg::PCDragonData& request) {
    Msg::PCDragonDataResponse reply;
    const auto add = [&](int64_t id, int star, int level) {
      auto& dragon = *reply.add_records();
      dragon.set_id(id);
      dragon.set_star(star);
      dragon.set_level(level);
    };
    if (const auto* robot = RobotOf(game, request.playerid())) {
      for (const auto& dragon : Team(*robot, false)) add(dragon.id(), dragon.star(), dragon.level());
      return reply;
    }
    for (const auto& place : game.Extra().stagesupdragons()) {
      int star = 0, level = 1;
      for (const auto& owned : game.Player().dragons())
        if (owned.id() == place.id() && owned.num() > 0) star = std::max(star, owned.star());
      for (const auto& growth : game.Player().dragonlvs())
        if (growth.id() == place.id()) level = growth.lv();
      if (place.id() > 0) add(place.id(), star, level);
    }
    return reply;
  });
}

void AddArenaRules(Rules& rules) {
  AddFightRules(rules);
  AddFormationRules(rules);
  AddRankingRules(rules);
}

}  // namespace server
