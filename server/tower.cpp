// The challenge tower. The player's level is the floor that he fights next: 601 once he has passed them all.
#include <algorithm>

#include "server/rivals.h"
#include "server/rules.h"

namespace server {

static constexpr int topFloor = 600, slots = 6;

// Six entries in the order of their slots. What names no slot, no super dragon or one a second time is left
// out.
static Msg::SaveChallengeTowerSupDragonResponse SaveTeam(Game& game,
                                                         const Msg::SaveChallengeTowerSupDragon& wanted) {
  Msg::SaveChallengeTowerSupDragonResponse reply;
  auto& team = *reply.mutable_challengetowersupdragons();
  for (int slot = 0; slot < slots; ++slot) {
    auto& entry = *team.Add();
    entry.set_id(-1);
    entry.set_gridindex(slot);
  }
  for (const auto& entry : wanted.challengetowersupdragons()) {
    const auto* dragon = game.tables.Find<Config::dragon_map>(entry.id());
    const bool isIn = std::ranges::count(team, entry.id(), &Msg::DragonPosEntity::id);
    if (entry.gridindex() >= 0 && entry.gridindex() < slots && dragon && dragon->quality() > 0 && !isIn)
      team[entry.gridindex()].set_id(entry.id());
  }
  *game.Extra().mutable_challengetowersupdragons() = team;
  return reply;
}

// Only the floor that is open pays, so a report that comes twice pays once.
static Msg::ChallengeTowerPassLevelResponse Pass(Game& game, const Msg::ChallengeTowerPassLevel& won) {
  Msg::ChallengeTowerPassLevelResponse reply;
  const auto* floor = game.tables.Find<Config::challenge_tower>(won.passlevel());
  if (floor && won.passlevel() == game.Player().challengetowerlevel()) {
    game.Give(reply.mutable_itemexecret(), {floor->rewards().begin(), floor->rewards().end()});
    game.Player().set_challengetowerlevel(won.passlevel() + 1);
    game.Did(Deed::towerFight);
  }
  reply.set_nowlevel(game.Player().challengetowerlevel());
  return reply;
}

// Each has the stars that his level needs.
static Formation GuardsOf(const Config::challenge_tower::Record& floor) {
  Formation guards;
  for (const auto& [id, level] : {std::pair{floor.frontl(), floor.frontlevell()},
                                  {floor.frontc(), floor.frontlevelc()},
                                  {floor.frontr(), floor.frontlevelr()},
                                  {floor.backl(), floor.backlevell()},
                                  {floor.backc(), floor.backlevelc()},
                                  {floor.backr(), floor.backlevelr()}}) {
    auto& guard = *guards.Add();
    guard.set_id(id);
    guard.set_level(level);
    guard.set_star((level + 99) / 100 + 2);
  }
  return guards;
}

// The player among the rows of table robot, best first. A rival stands before the first guards who are
// stronger than his team.
static std::vector<Msg::ChallengeTowerTopEntity> Best(Game& game, size_t count) {
  std::vector<Msg::ChallengeTowerTopEntity> best;
  const auto add = [&](int64_t id, const std::string& name, int floor) {
    auto& entry = best.emplace_back();
    entry.set_playerid(id);
    entry.set_name(name);
    entry.set_level(std::min(floor, topFloor));
  };
  add(game.Player().id(), game.Player().name(), game.Player().challengetowerlevel());
  std::vector<int> guards;  // their power, from floor 1
  for (const auto& floor : game.tables.All<Config::challenge_tower>().records())
    guards.push_back(Power(game, GuardsOf(floor)));
  for (const auto& rival : game.tables.All<Config::robot>().records()) {
    const int power = Power(game, StageTeamOf(rival));
    const auto tooStrong = std::ranges::find_if(guards, [&](int theirs) { return theirs > power; });
    add(PlayerIdOf(rival), rival.name(), int(tooStrong - guards.begin()) + 1);
  }
  std::ranges::sort(best, std::greater(), [&](auto& one) {  // on one floor: the player, then the stronger
    return std::tuple(one.level(), one.playerid() == game.Player().id(), one.playerid());
  });
  best.resize(std::min(count, best.size()));
  return best;
}

void AddTowerRules(Rules& rules) {
  rules.OnNewPlayer([](Game& game) { game.Player().set_challengetowerlevel(1); });

  rules.On<Msg::SaveChallengeTowerSupDragon>(SaveTeam);
  rules.On<Msg::ChallengeTowerPassLevel>(Pass);
  rules.On<Msg::ChallengeTowerFail>([](Game& game, const Msg::ChallengeTowerFail&) {
    game.Did(Deed::towerFight);
    return Msg::ChallengeTowerFailResponse();
  });
  rules.On<Msg::ChallengeTowerTopThree>([](Game& game, const Msg::ChallengeTowerTopThree&) {
    Msg::ChallengeTowerTopThreeResponse reply;
    for (const auto& one : Best(game, 3)) {
      reply.add_namelist(one.name());
      reply.add_levellist(one.level());
    }
    return reply;
  });
  rules.On<Msg::ChallengeTowerTop>([](Game& game, const Msg::ChallengeTowerTop& wanted) {
    Msg::ChallengeTowerTopResponse reply;
    for (const auto& one : Best(game, wanted.num() > 0 ? size_t(wanted.num()) : 10)) *reply.add_list() = one;
    return reply;
  });
}

}  // namespace server
