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

Formation StageTeamOf(const Rival& rival) {
  constexpr int teamSize = 6;
  auto team = TeamOf(rival, true);
  while (team.size() > teamSize) team.RemoveLast();
  return team;
}

int Luck(const Rival& rival, int64_t occasion, int below) {
  uint32_t drawn = 0;
  std::seed_seq{int64_t(rival.id()), occasion}.generate(&drawn, &drawn + 1);
  return int(drawn % uint32_t(below));
}

static const Msg::DragonLvEntity* GrowthOf(Game& game, int64_t dragon) {
  const auto& all = game.Player().dragonlvs();
  const auto found = std::ranges::find(all, dragon, &Msg::DragonLvEntity::id);
  return found == all.end() ? nullptr : &*found;
}

Msg::ArenaDragonEntity OwnDragon(Game& game, int64_t id) {
  Msg::ArenaDragonEntity dragon;
  dragon.set_id(id);
  const auto* growth = GrowthOf(game, id);
  dragon.set_level(growth ? growth->lv() : 1);
  dragon.set_star(BestStar(game, id));
  return dragon;
}

// --- power: step by step as the client's DragonFormula, and in its single precision ---

static int NextBreakAt(int level) {
  const int rest = level % 100;
  return level - rest + (rest < 30 ? 30 : rest < 60 ? 60 : 100);
}

// What the property skill adds to damage and to health. In the client's fights it works, on either side, only
// for the kinds that the player has had.
static std::pair<float, float> SkillShares(Game& game, int64_t dragon, int nextBreak) {
  constexpr int damageSkill = 3001, healthSkill = 3002, balanceSkill = 3003;
  constexpr std::array shares{0.f, 0.05f, 0.1f, 0.2f, 0.4f};  // by the skill's level
  const auto* skills = game.tables.Find<Config::dragon_skill>(dragon);
  if (!skills || !GrowthOf(game, dragon)) return {};
  const int lastBreak = nextBreak - (nextBreak % 100 == 0 ? 40 : 30);
  const auto level = size_t(
      std::ranges::count_if(skills->property_skill_upgrade(), [&](int at) { return at <= lastBreak; }));
  const float share = level < shares.size() ? shares[level] : 0;
  const int skill = skills->property_skill_id();
  if (skill == balanceSkill) return {share / 2, share / 2};
  return {skill == damageSkill ? share : 0, skill == healthSkill ? share : 0};
}

static float PowerOf(Game& game, const Msg::ArenaDragonEntity& dragon, Whose whose) {
  const int level = std::clamp(dragon.level(), 1, topDragonLevel);
  const auto* kind = game.tables.Find<Config::dragon_map>(dragon.id());
  const auto& rows = game.tables.All<Config::playerdragon_prop>().records();
  const auto row = std::ranges::lower_bound(rows, level, {}, &Config::playerdragon_prop::Record::level);
  if (!kind || row == rows.end()) return 0;
  const auto of = [&](float rare, float legend, float hero) {
    return kind->quality() == 3 ? hero : kind->quality() == 2 ? legend : rare;
  };
  const auto* own = whose == Whose::own ? GrowthOf(game, dragon.id()) : nullptr;
  const int nextBreak = own ? std::clamp(own->breaklv(), 0, NextBreakAt(topDragonLevel)) : NextBreakAt(level);
  float growth = 1 + 0.2f * float(nextBreak / 100);
  growth += nextBreak % 100 == 30 ? 0.06f : nextBreak % 100 == 60 ? 0.12f : 0;
  growth += 0.2f * float(std::clamp(dragon.star(), 3, 10) - 3);
  const auto [toDamage, toHealth] = SkillShares(game, dragon.id(), nextBreak);

  constexpr float criticalChance = 0.05f, criticalDamage = 1.3f, armorScale = 15997.5f;
  const float damage = of(row->raredps(), row->legenddps(), row->herodps()) * (growth + toDamage);
  const float health = of(row->rarehp(), row->legendhp(), row->herohp()) * (growth + toHealth);
  const float armor = of(row->rarearmor(), row->legendarmor(), row->heroarmor());
  const float attack = damage * (1 - criticalChance) + damage * criticalChance * criticalDamage;
  return 0.5f * attack + 0.02f * (health * (armor + armorScale) / armorScale);
}

int Power(Game& game, const Formation& team, Whose whose) {
  double power = 0;
  for (const auto& dragon : team) power += std::nearbyint(PowerOf(game, dragon, whose));
  return int(std::min<double>(power, INT32_MAX));
}

}  // namespace server
