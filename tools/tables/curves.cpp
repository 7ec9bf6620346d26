// The rows of the long tables. After a change of a number, look at what the balance program says about it.
#include "tools/tables/curves.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <iterator>

namespace tables {
namespace {

constexpr int topLevel = 800;        // of a super dragon
constexpr int topPricedLevel = 500;  // later levels cost as much
constexpr int topEnemyLevel = 505;   // what stage 1000 is folded to
constexpr int topLittleStep = 20;
constexpr int topFloor = 600;

// Grows evenly at first and like the fourth power later, so that each hundred levels counts.
double Growth(int level, double start, double even, double square, double fourth) {
  double below = level - 1;
  return start + even * below + square * (level - 2) * below * level / 6 +
         fourth * (level - 2) * below * below * level / 12;
}

void AddPlayerDragons(Config::playerdragon_prop& table) {
  for (int level = 1; level <= topLevel; ++level) {
    double dps = Growth(level, 340, 30, 0.015, 0.0000177);
    double hp = Growth(level, 8122, 400, 0.15, 0.00018);
    double armor = 653 + 10.4 * (level - 1) + 0.0083 * level * (level - 1) / 2;
    auto& row = *table.add_records();
    row.set_level(level);
    row.set_raredps(dps * 0.5);
    row.set_legenddps(dps);
    row.set_herodps(dps * 1.5);
    row.set_rarehp(hp * 0.5);
    row.set_legendhp(hp);
    row.set_herohp(hp * 1.5);
    row.set_rarearmor(armor / 1.2);
    row.set_legendarmor(armor * 1.2);
    row.set_heroarmor(armor * 1.2);
  }
  // Two little dragons of the ninth step are worth a little less than the super dragon that they become.
  for (int step = 1; step <= topLittleStep; ++step) {
    auto& row = *table.add_records();
    row.set_level(10000 + step);
    row.set_raredps(5 * std::pow(1.45, step - 1));
    row.set_rarehp(150 * std::pow(1.5, step - 1));
  }
}

void AddEnemies(Config::npcdragon_prop& table) {
  for (int level = 1; level <= topEnemyLevel; ++level) {
    // Beyond the tutorial's stages they gain on the player, so that the later maps take weeks to open.
    double lead = std::clamp(1 + (level - 45) / 35.0, 1.0, 2.5);
    double hp = lead * Growth(level, 40, 65, 0.2, 0.0014);
    auto armor = [level](double start, double even, double square) {
      return start + even * (level - 1) + square * level * (level - 1) / 2;
    };
    auto& row = *table.add_records();
    row.set_level(level);
    row.set_smallnpchp(hp * 2 / 3);
    row.set_normalnpchp(hp);
    row.set_bignpchp(hp * 5 / 3);
    // The stages' bosses have every fifth row. This one is the opening story's: he falls soon after his
    // guards, and none of them can fell a dragon who still has lines to speak.
    constexpr int storyLevel = 63;
    row.set_bosshp(hp * (level == storyLevel ? 4.5 : 9));
    row.set_smallnpcarmor(armor(0, 15, 0.14));
    row.set_normalnpcarmor(armor(0, 20, 0.15));
    row.set_bignpcarmor(armor(0, 30, 0.15));
    row.set_bossnpcarmor(armor(1400, 50, 0.15));
    // The bosses of stages 50 and 60 hit hard: at the second even a lucky team has to level. Stages 55 and 65
    // share their rows, but those enemies fall too soon to do much harm.
    double bite = level == 30 ? 3 : level == 35 ? 4 : level == storyLevel ? 0.5 : 1;
    row.set_npcdps(lead * bite * Growth(level, 3, 1.2, 0, 0.000076));
  }
}

// Legend dragons cost half as much again as rare ones, heroes twice as much.
void AddLevelPrices(Workbook& book) {
  for (int level = 1; level <= topPricedLevel; ++level) {
    int gold = 80 + 50 * (level - 1) + 4 * level * level;
    auto& coins = *book.Get<Config::dragon_lv_coin>().add_records();
    coins.set_id(level);
    coins.set_rarecoin(gold);
    coins.set_legendcoin(gold * 3 / 2);
    coins.set_herocoin(gold * 2);

    // Experience is as scarce as gold, of which he earns nine times as much. What a level costs beyond
    // that uses up the stock of his first days.
    int experience = std::min(10 + 2 * level * level / 3, gold / 9 + 150);
    auto& efforts = *book.Get<Config::dragon_lv_exp>().add_records();
    efforts.set_id(level);
    efforts.set_rarelv(experience);
    efforts.set_legendlv(experience * 3 / 2);
    efforts.set_herolv(experience * 2);
  }
  for (int hundred = 0; hundred < topLevel; hundred += 100)
    for (int step : {30, 60, 100}) {
      int level = hundred + step;
      auto& row = *book.Get<Config::dragon_break_exp>().add_records();
      row.set_id(level);
      row.set_exp(5 * level);
      row.set_stone(11 * level / 2 - 65);  // what one or two days bring, at any level
    }
}

// Every lesson of the school gets dearer with its level; a lesson of few levels is dear from the start. The
// first half is learnt within days, the second lasts for more than a month, and no level takes more than two
// or three days' coins.
void AddSchoolPrices(Workbook& book) {
  for (const auto& lesson : book.Get<Config::graduate>().records())
    for (int level = 1; level <= lesson.splitcount(); ++level) {
      auto& row = *book.Get<Config::graduate_level>().add_records();
      row.set_id(lesson.costmoneyindex() + level - 1);
      row.set_itemid(lesson.id());
      row.set_level(level);
      const double late = std::max(0.0, 2.0 * level / lesson.splitcount() - 1);
      row.set_cost(
          std::min(600, int(level * (4 + 40 / std::min(10, lesson.splitcount())) * (1 + 8 * late * late))));
      // Not in floats: a login cuts seconds off at hundredths, and 1.7 must not come a hair short.
      row.set_quantity(std::lerp(double(lesson.quantitymin()), double(lesson.quantitymax()),
                                 double(level) / lesson.splitcount()));
    }
}

// The highest level at which a guard is no stronger than this, with the stars and breaks that the level
// brings.
int GuardLevel(const Config::playerdragon_prop& table, int quality, double strength) {
  const auto at = [&](int level) {
    const auto& row = table.records(level - 1);
    const double dps = quality == 1 ? row.raredps() : quality == 2 ? row.legenddps() : row.herodps();
    const int rest = level % 100;
    return dps * (1 + 0.4 * (level / 100) + (rest < 30 ? 0.06 : rest < 60 ? 0.14 : 0.22));
  };
  int level = 1;
  while (level < topLevel && at(level + 1) <= strength) ++level;
  return level;
}

// The tower's guards: one at the first floor, and by the tenth six that match the best team a player has when
// it opens; rare ones first, then legends, then heroes. From there on a day's training wins about five
// floors, and then the tower stops the team: a guard of a better quality comes at a lower level, and they are
// of all camps, which gives them no aura. Each place keeps its camp: who preys on whom is worth several
// floors, so a change of camps would be a wall.
void AddTowerFloors(Workbook& book) {
  constexpr int camps = 5;
  std::vector<int> guards[4][camps];  // by quality and camp
  for (const auto& dragon : book.Get<Config::dragon_map>().records())
    if (dragon.quality() >= 1 && dragon.quality() <= 3 && dragon.id() < 1000 && dragon.camp() >= 0 &&
        dragon.camp() < camps)
      guards[dragon.quality()][dragon.camp()].push_back(dragon.id());
  for (int quality = 1; quality <= 3; ++quality)
    if (std::ranges::any_of(guards[quality], [](auto& kinds) { return kinds.empty(); })) return;

  constexpr int fullFrom[] = {1, 2, 3, 5, 7, 9};  // the floor from which a place is taken
  constexpr int order[] = {1, 4, 0, 2, 3, 5};     // front centre, back centre, then the sides
  for (int floor = 1; floor <= topFloor; ++floor) {
    // A guard's damage a second. The last floors are steep: on the top one stand heroes of nearly the last
    // level, so that even the best of the made-up players have floors before them.
    const double height = double(floor) / topFloor;
    double strength = 200 + 40 * floor + 0.8 * std::pow(std::max(0, floor - 10), 2) +
                      1e6 * std::pow(height, 10) + 11e6 * std::pow(height, 25);
    int ids[6], levels[6];
    for (int place = 0; place < 6; ++place) {
      int quality = floor < 40 + 30 * place ? 1 : floor < 240 + 30 * place ? 2 : 3;
      const auto& kinds = guards[quality][place % camps];
      double share = 1.15 - 0.06 * place;  // so that they don't all gain a star on one floor
      bool taken = floor >= fullFrom[place];
      ids[order[place]] = taken ? kinds[(floor + place) % kinds.size()] : -1;
      levels[order[place]] =
          taken ? GuardLevel(book.Get<Config::playerdragon_prop>(), quality, strength * share) : 0;
    }
    auto& row = *book.Get<Config::challenge_tower>().add_records();
    row.set_id(floor);
    row.set_frontl(ids[0]), row.set_frontlevell(levels[0]);
    row.set_frontc(ids[1]), row.set_frontlevelc(levels[1]);
    row.set_frontr(ids[2]), row.set_frontlevelr(levels[2]);
    row.set_backl(ids[3]), row.set_backlevell(levels[3]);
    row.set_backc(ids[4]), row.set_backlevelc(levels[4]);
    row.set_backr(ids[5]), row.set_backlevelr(levels[5]);
    // Dragon experience, school coins and break stones; every tenth floor from the fifth has gems in the
    // stones' place.
    for (int reward : {38, 20 + 10 * floor, 28, 2 + floor / 10}) row.add_rewards(reward);
    for (int reward : floor % 10 == 5 ? std::array{2, 10} : std::array{39, 5 + floor / 8})
      row.add_rewards(reward);
  }
}

}  // namespace

void AddCurves(Workbook& book) {
  AddPlayerDragons(book.Get<Config::playerdragon_prop>());
  AddEnemies(book.Get<Config::npcdragon_prop>());
  AddLevelPrices(book);
  AddSchoolPrices(book);
  AddTowerFloors(book);
  // Each map has ten stage ids, which its stages use over and over.
  for (const auto& map : book.Get<Config::stage_map>().records())
    for (int stage = 0; stage < 10; ++stage)
      book.Get<Config::stage_chapter>().add_records()->set_id(map.id() * 1000 + stage);
  int number = 0;
  for (auto& text : *book.Get<Config::string_resource>().mutable_records()) text.set_id(++number);
}

}  // namespace tables
