#include "server/rivals.h"

#include <cmath>

#include "server/growth.h"

namespace server {

static constexpr int64_t firstRival = 5'000'000'000;  // ids don't fit 32 bits, so that no client relies on it

int64_t PlayerIdOf(const Rival& rival) { return firstRival + rival.id(); }

const Rival* RivalOf(Game& game, int64_t player) {
  return player > firstRival ? game.tables.Find<Config::robot>(player - firstRival) : nullptr;
}

Formation TeamOf(const Rival& rival, bool higher) {
  Formation team;
  const auto add = [&](int64_t id, int level, int star) {
    if (id < 1) return;
    auto& entry = *team.Add();
    entry.set_id(id);
    entry.set_level(level);
    entry.set_star(star);
    entry.set_index(team.size());
  };
  if (!higher) {
    add(rival.dragon1id(), rival.dragon1lv(), rival.dragon1star());
    add(rival.dragon2id(), rival.dragon2lv(), rival.dragon2star());
    add(rival.dragon3id(), rival.dragon3lv(), rival.dragon3star());
    return team;
  }
  for (const auto* text :
       {&rival.hdragon1(), &rival.hdragon2(), &rival.hdragon3(), &rival.hdragon4(), &rival.hdragon5(),
        &rival.hdragon6(), &rival.hdragon7(), &rival.hdragon8(), &rival.hdragon9()})
    if (const auto numbers = Numbers(*text); numbers.size() == 3) add(numbers[0], numbers[1], numbers[2]);
  return team;
}

int Luck(const Rival& rival, int64_t occasion, int below) {
  uint32_t drawn = 0;
  std::seed_seq{int64_t(rival.id()), occasion}.generate(&drawn, &drawn + 1);
  return int(drawn % uint32_t(below));
}

Msg::ArenaDragonEntity OwnDragon(Game& game, int64_t id) {
  Msg::ArenaDragonEntity dragon;
  dragon.set_id(id);
  dragon.set_level(1);
  dragon.set_star(BestStar(game, id));
  for (const auto& growth : game.Player().dragonlvs())
    if (growth.id() == id) dragon.set_level(growth.lv());
  return dragon;
}

static double PowerOf(Game& game, const Msg::ArenaDragonEntity& dragon) {
  const int level = std::clamp(dragon.level(), 1, topDragonLevel);
  const auto* kind = game.tables.Find<Config::dragon_map>(dragon.id());
  const auto& rows = game.tables.All<Config::playerdragon_prop>().records();
  const auto row = std::ranges::find(rows, level, &Config::playerdragon_prop::Record::level);
  if (!kind || row == rows.end()) return 0;
  const auto of = [&](double rare, double legend, double hero) {
    return kind->quality() == 3 ? hero : kind->quality() == 2 ? legend : rare;
  };
  const double attack = of(row->raredps(), row->legenddps(), row->herodps());
  const double defence = of(row->rarehp(), row->legendhp(), row->herohp()) *
                         (1 + of(row->rarearmor(), row->legendarmor(), row->heroarmor()) / 15997.5);
  const int breaks = level / 100 * 3 + 1 + (level % 100 >= 30) + (level % 100 >= 60);
  const double growth = 1 + 0.06 * breaks + 0.2 * (std::clamp(dragon.star(), 3, 10) - 3);
  return growth * (0.5075 * attack + 0.02 * defence);
}

int Power(Game& game, const Formation& team) {
  double power = 0;
  for (const auto& dragon : team) power += std::round(PowerOf(game, dragon));
  return int(std::min<double>(power, INT32_MAX));
}

}  // namespace server
