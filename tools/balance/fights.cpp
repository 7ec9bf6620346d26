/*
 * Builds fighters from table rows and plays their fights out in short frames of fire. Little,
 * Super and Enemy make single fighters, and WithAura then scales a whole team, once. Stage sends
 * in the waves that WaveSet picks, while Floor has Guards build the other side and leaves the
 * fight to Duel. Damage goes through Hit, and the fallen are removed only after both sides have
 * fired in a frame. Chance enters through the game's generator, in the enemies' choice of target
 * and the shuffle before a duel.
 */
#include "tools/balance/fights.h"

#include <algorithm>
#include <array>

namespace balance {
namespace {

// Measured against the scripted player.
constexpr double playerHits = 0.6, enemyHits = 0.55, duelHits = 0.7;  // shots that meet a target
constexpr double bossHits = 0.3;                                      // a boss spreads his shots
constexpr double approach = 1.5;  // seconds from an enemy's appearance until it can be hit
constexpr double flight = 2.5;    // and until its first shot

// As in the client's DragonFormula.
constexpr double armorScale = 15997.5, starShare = 0.2, campShare = 0.3;
// Indexed by the number of skill upgrades reached; more than four would make at() throw.
constexpr std::array skillShares{0.0, 0.05, 0.1, 0.2, 0.4};
constexpr int damageSkill = 3001, healthSkill = 3002;

// In seconds. A fight still undecided at the limit counts as lost.
constexpr double frame = 0.2, timeLimit = 180;

// A level without a row gets the last row, so levels above the table keep its final values. The
// table must not be empty.
template <class Table>
const typename Table::Record& OfLevel(server::Tables& tables, int level) {
  const auto& rows = tables.All<Table>().records();
  const auto row = std::ranges::find(rows, level, &Table::Record::level);
  return row == rows.end() ? *rows.rbegin() : *row;
}

// Camps 0, 1 and 2 prey on each other in a ring, 3 and 4 on one another. The bonus is 1.3 one way;
// the prey gets no penalty when it hits back.
double CampFactor(const Fighter& source, const Fighter& target) {
  constexpr std::array prey{1, 2, 0, 4, 3};  // by camp
  return prey.at(size_t(source.camp)) == target.camp ? 1 + campShare : 1;
}

// Armor equal to armorScale halves the damage. `share` is the part of the shots that hit, and is 1
// where the source's dps already includes it.
void Hit(const Fighter& source, Fighter& target, double share) {
  const double armor = armorScale / (target.armor + armorScale);
  target.hp -= source.dps * share * CampFactor(source, target) * frame * armor;
}

// One frame of fire at the first three of `reach` targets: dragons aim at what is near.
void Fire(const Team& side, Team& targets, size_t reach, double share) {
  // Six fighters with two targets in reach put three on each. The check of `reach` also keeps the
  // modulo from dividing by zero.
  for (size_t i = 0; i < side.size() && reach > 0; ++i)
    Hit(side[i], targets[i % std::min<size_t>(reach, 3)], share);
}

bool HasFallen(const Fighter& fighter) { return fighter.hp <= 0; }

}  // namespace

// Little dragons have their rows in the same table as super dragons, from level 10001 on.
Fighter Fights::Little(int step) {
  const auto& row = OfLevel<Config::playerdragon_prop>(tables_, 10000 + step);
  return {row.raredps(), row.rarehp(), row.rarearmor(), tables_.Find<Config::dragon_map>(step)->camp()};
}

Fighter Fights::Super(int id, int level, int star, int breakLevel) {
  const auto& kind = *tables_.Find<Config::dragon_map>(id);
  const auto& row = OfLevel<Config::playerdragon_prop>(tables_, level);
  Fighter dragon = kind.quality() == 1   ? Fighter{row.raredps(), row.rarehp(), row.rarearmor()}
                   : kind.quality() == 2 ? Fighter{row.legenddps(), row.legendhp(), row.legendarmor()}
                                         : Fighter{row.herodps(), row.herohp(), row.heroarmor()};
  dragon.camp = kind.camp();

  // Level 29 gives 30, level 30 gives 60, and level 130 gives 160: a level that stands at a break
  // is taken to have made it.
  if (breakLevel == 0) breakLevel = level / 100 * 100 + (level % 100 < 30 ? 30 : level % 100 < 60 ? 60 : 100);
  // The break before: 160 gives 130, 130 gives 100, and 100 gives 60, a gap of 40.
  const int rest = breakLevel % 100, lastBreak = breakLevel - (rest == 0 ? 40 : 30);
  // For a next break of 160 and five stars: 1 + 0.2 + 0.12 + 0.4 = 1.72.
  const double grown = 1 + 0.2 * (breakLevel / 100) +
                       (rest == 30   ? 0.06
                        : rest == 60 ? 0.12
                                     : 0) +
                       starShare * (star - 3);
  const auto& skills = *tables_.Find<Config::dragon_skill>(id);
  const double blood = skillShares.at(size_t(
      std::ranges::count_if(skills.property_skill_upgrade(), [&](int at) { return at <= lastBreak; })));
  const int skill = skills.property_skill_id();
  // A damage or health skill puts its whole share into that one value; other skills split it
  // evenly. The share is added to the growth, not multiplied with it, and armor stays as in the
  // table.
  const double toDamage = skill == damageSkill ? 1 : skill == healthSkill ? 0 : 0.5;
  dragon.dps *= grown + blood * toDamage;
  dragon.hp *= grown + blood * (1 - toDamage);
  return dragon;
}

Team Fights::WithAura(Team team) {
  std::array<int, 5> camps{};
  for (const auto& dragon : team) ++camps.at(size_t(dragon.camp));
  // Sorted, the counts show the pattern whichever camps form it: 3+3 and 2+2+2 both give 0.15, and
  // 3+2+1 gives 0.1.
  std::ranges::sort(camps, std::greater());
  const double aura = camps[0] == 6                    ? 0.4
                      : camps[0] == 4 && camps[1] == 2 ? 0.25
                      : camps[1] == 3 || camps[2] == 2 ? 0.15
                      : camps[0] == 3                  ? 0.1
                                                       : 0;
  for (auto& dragon : team) dragon.dps *= 1 + aura, dragon.hp *= 1 + aura;
  return team;
}

// The camp bonus is averaged over the other side: with one prey among two opponents, damage counts
// 1.15 times. An empty `against` leaves both factors at 1. Armor is not weighed.
double Fights::Power(const Team& team, const Team& against) {
  double dps = 0, hp = 0;
  for (const auto& dragon : team) {
    double dealt = 1, taken = 1;
    for (const auto& other : against) {
      dealt += (CampFactor(dragon, other) - 1) / double(against.size());
      taken += (CampFactor(other, dragon) - 1) / double(against.size());
    }
    dps += dragon.dps * dealt, hp += dragon.hp / taken;
  }
  return dps * hp;
}

int Fights::WaveSet(int stage) {
  constexpr std::array easy{6, 8, 9, 10, 11}, hard{1, 2, 4, 5, 7};
  constexpr std::array boss{3, 26, 27};
  if (const auto* early = tables_.Find<Config::early_map>(stage)) return early->method();
  // A stage gets the same set every time. Unless early_map lists it, stage 12 gives 132 + 181981 =
  // 182113, shifted to 5691, and 5691 % 5 = 1 picks set 8.
  const size_t pick = size_t(stage * (stage - 1) + 181981);
  // Must come before the next line, where a remainder of 0 would count as easy.
  if (stage % 10 == 0) return boss[(pick >> 2) % 3];
  return (stage % 10 <= 5 ? easy : hard)[(pick >> 5) % 5];
}

Fighter Fights::Enemy(int stage, int group) {
  // Past stage 11 the level climbs by one a stage and falls back as each ten begins: stage 20
  // gives 9 + 10 - 4 = 15, stage 21 gives 0 + 15 - 4 = 11.
  const int level = stage <= 11 ? stage : (stage - 1) % 10 + 5 * ((stage + 9) / 10) - 4;
  const auto& row = OfLevel<Config::npcdragon_prop>(tables_, level);
  const auto& ids = tables_.Find<Config::enemy_type>(group)->enemy_id();
  const auto& kind = *tables_.Find<Config::dragon_map>(ids[stage / 10 % ids.size()]);
  constexpr size_t bossBody = 3;
  const auto body = size_t(kind.npcbodytype());
  Fighter enemy{
      row.npcdps(), std::array{row.smallnpchp(), row.normalnpchp(), row.bignpchp(), row.bosshp()}.at(body),
      std::array{row.smallnpcarmor(), row.normalnpcarmor(), row.bignpcarmor(), row.bossnpcarmor()}.at(body),
      kind.camp()};
  // The share of hits is already in the dps, so Stage passes 1 to Hit for enemies.
  enemy.dps *= body == bossBody ? bossHits : enemyHits;
  if (stage % 10 == 0) enemy.hp *= 2, enemy.armor *= 1.2, enemy.dps *= 1.8;
  return enemy;
}

Outcome Fights::Stage(Team team, int stage) {
  std::vector<const Config::stage_wave::Record*> waves;
  const int set = WaveSet(stage);
  for (const auto& row : tables_.All<Config::stage_wave>().records())
    if (row.wave_methon() == set) waves.push_back(&row);

  Team enemies;
  // Entry i belongs to enemies[i], so both vectors must be changed together.
  std::vector<double> appearances;  // theirs, rising; some lie ahead
  auto wave = waves.begin();
  double waveDue = (*wave)->enter_delay(), time = 0;
  for (; time < timeLimit && !team.empty(); time += frame) {
    if (enemies.empty() && wave == waves.end()) return {true, time};
    // A cleared field brings the next wave at once. The first wave still waits for its own delay.
    if (enemies.empty() && wave != waves.begin()) waveDue = time;
    while (wave != waves.end() && waveDue <= time) {
      const Fighter enemy = Enemy(stage, (*wave)->enemy_type());
      for (int sent = 0; sent < (*wave)->enemy_num(); ++sent) {
        const double appears = time + sent * (*wave)->enemy_delay();
        // A later wave may overlap the stragglers of an earlier one; inserting by time keeps the
        // order that olderThan searches.
        const auto place = appearances.insert(std::ranges::upper_bound(appearances, appears), appears);
        enemies.insert(enemies.begin() + (place - appearances.begin()), enemy);
      }
      if (++wave != waves.end()) waveDue = time + (*wave)->enter_delay();
    }
    // The oldest stand first, so this count is also how far into `enemies` a shot may reach.
    const auto olderThan = [&](double age) {
      return size_t(std::ranges::upper_bound(appearances, time - age) - appearances.begin());
    };
    Fire(team, enemies, olderThan(approach), playerHits);
    for (size_t i = olderThan(flight); i-- > 0;)
      Hit(enemies[i], team[size_t(game_.Random(int(team.size())))], 1);
    // Enemies are then erased from the back, so that the indexes still to be visited stay valid.
    std::erase_if(team, HasFallen);
    for (auto i = std::ssize(enemies); i-- > 0;)
      if (HasFallen(enemies[size_t(i)]))
        enemies.erase(enemies.begin() + i), appearances.erase(appearances.begin() + i);
  }
  return {false, time};
}

Team Fights::Guards(int floor) {
  const auto* row = tables_.Find<Config::challenge_tower>(floor);
  if (!row) return {};
  // Their stars follow from the level: 1 to 100 gives three, 101 to 200 gives four. A slot without
  // an id stays empty.
  Team guards;
  for (const auto& [id, level] : {std::pair{row->frontl(), row->frontlevell()},
                                  {row->frontc(), row->frontlevelc()},
                                  {row->frontr(), row->frontlevelr()},
                                  {row->backl(), row->backlevell()},
                                  {row->backc(), row->backlevelc()},
                                  {row->backr(), row->backlevelr()}})
    if (id > 0) guards.push_back(Super(id, level, (level + 99) / 100 + 2));
  return WithAura(guards);
}

Outcome Fights::Floor(const Team& team, int floor) {
  const Team guards = Guards(floor);
  // Without guards the result is a loss after 0 seconds. The guards carry their aura already;
  // `team` must bring its own.
  return guards.empty() ? Outcome{} : Duel(team, guards);
}

Outcome Fights::Duel(Team team, Team other) {
  std::ranges::shuffle(team, game_.random);  // each try is made in another formation
  double time = 0;
  for (; time < timeLimit && !team.empty() && !other.empty(); time += frame) {
    Fire(team, other, other.size(), duelHits);
    Fire(other, team, team.size(), duelHits);
    std::erase_if(team, HasFallen);
    std::erase_if(other, HasFallen);
  }
  // If both sides fall in the same frame, it is not a win.
  return {!team.empty() && other.empty(), time};
}

}  // namespace balance
