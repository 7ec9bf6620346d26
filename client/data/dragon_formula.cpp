/*
 * Reckons a dragon's base stats from its level, the shares that breaks, stars and skills add, and
 * from these damage, defence, power, single hits and gold. A base stat comes either from the
 * designer's curves, when Curves() finds them switched on, or from a table row. The balance values
 * are static and shared by the formulas; InitBattleDefene overwrites them from the table, so what
 * is reckoned before it runs uses the defaults in the header.
 */
#include "client/data/dragon_formula.h"

#include "client/core/game_cfg.h"
#include "client/data/data_system.h"
#include "client/data/designer_curves.h"
#include "engine/system/random.h"

namespace VelGame {

// Hero has to stay the highest value: StartLevel reports whatever lies above it as out of range.
enum Quality { littleDragon, rare, legend, hero };

// The designer's curves, or none while the tables count.
static const DesignerCurves* Curves() {
  // Asked anew at each call, so switching debugMode takes effect with the next stat that is
  // reckoned.
  const auto* controller = DesignerCurves::current.Get();
  return controller && controller->debugMode ? controller : nullptr;
}

// --- balance values from the table ---

void DragonFormula::InitBattleDefene() {
  for (auto& record : CfgMgr::GetTable<Config::battle_define>()->records()) InitOneBattleDefene(record);
}

// A key that matches no branch is ignored. With too few values the old setting stays and an error
// is logged; surplus values are dropped.
void DragonFormula::InitOneBattleDefene(const Config::battle_define::Record& record) {
  const std::string_view key = record.def_key();
  const auto& values = record.def_val();
  const auto has = [&](int count) {
    if (values.size() >= count) return true;
    engine::Log::Error("battle_define " + record.def_key() + " needs " + std::to_string(count) + " values");
    return false;
  };
  const auto take = [&](auto& target) {
    if (has(int(target.size()))) std::copy_n(values.begin(), target.size(), target.begin());
  };
  constexpr std::string_view aura = "AuraAddition";
  if (key == "CampAddition") {
    // Only cells that aren't 0 take the new bonus: the table sets its size, while the matrix keeps
    // deciding which camp has the edge over which.
    if (has(1))
      for (auto& row : DragonType)
        for (float& bonus : row)
          if (bonus != 0) bonus = values[0];
  } else if (key == "PropSkillAddition") {
    take(ProperetySkill);
  } else if (key == "BreakAddition") {
    take(BreakAddition);
  } else if (key == "AddStarAddition") {
    if (has(1)) AddStarAddition = values[0];
  } else if (key == "BossLevelAddition") {
    take(BossLevelAddition);
  } else if (key == "FixLevelStart") {
    if (has(1)) FixLevelStart = int32_t(values[0]);
  } else if (key == "EnemyFireDelayScale") {
    if (has(1)) EnemyFireDelayScale = values[0];
  } else if (key.starts_with(aura) && key.size() == aura.size() + 1) {
    // The last character picks the entry: '1' gives 0, '2' gives 1. A '0' would give -1, which
    // wraps to a huge size_t and so fails the bounds check below. The shares are stored as whole
    // ten-thousandths, 0.5 as 5000.
    const size_t pattern = size_t(key.back() - '1');
    auto& teamBuff = DataSystem::Instance().teamBuff;
    if (pattern < teamBuff.size() && has(2))
      teamBuff[pattern] = {int32_t(values[0] * 10000), int32_t(values[1] * 10000)};
  }
}

// --- base stats ---

// Little dragons have rows of their own, by step; they use the columns of the rare ones.
static RecordPtr<Config::playerdragon_prop> PlayerRow(int32_t level, int32_t quality, int32_t step) {
  // The level is ignored for little dragons: step 3 reads row 10003.
  return CfgMgr::GetRecordByLevel<Config::playerdragon_prop>(quality == littleDragon ? 10000 + step : level);
}
// An unknown quality gets 0 here, whereas PlayerCurve gives it the same value as a legend.
static float ByQuality(int32_t quality, float ofRare, float ofLegend, float ofHero) {
  switch (quality) {
    case littleDragon:
    case rare:
      return ofRare;
    case legend:
      return ofLegend;
    case hero:
      return ofHero;
    default:
      return 0;
  }
}

// The curve that both damage and hit points of the player's dragons follow.
static float PlayerCurve(float k1, float k2, float k3, float k4, int32_t level, int32_t quality, int32_t step,
                         const std::vector<float>& littleDragons) {
  const float l = float(level);
  // The factors vanish at low levels, so level 1 gives just k1. With the default damage values,
  // level 2 gives 340 + 30 = 370 and level 3 about 400.015, as the two higher terms set in.
  const float x =
      k1 + k2 * (l - 1) + k3 * (l - 2) * (l - 1) * l / 6 + k4 * (l - 2) * (l - 1) * (l - 1) * l / 12;
  // Steps 1 to 9 read the designer's list directly. A step beyond them, or one the list is too
  // short for, falls through to half the curve at the dragon's level.
  if (quality == littleDragon && step >= 1 && step <= 9 && size_t(step) <= littleDragons.size())
    return littleDragons[size_t(step) - 1];
  if (quality == littleDragon || quality == rare) return 0.5f * x;
  return quality == hero ? 1.5f * x : x;
}

float DragonFormula::GetPlayerDragonBasicDPS(int32_t level, int32_t quality, int32_t step) {
  if (const auto* curves = Curves())
    return PlayerCurve(curves->playerHeroDragonDPSK1, curves->playerHeroDragonDPSK2,
                       curves->playerHeroDragonDPSK3, curves->playerHeroDragonDPSK4, level, quality, step,
                       curves->topTenPlayerDragonDPS);
  const auto row = PlayerRow(level, quality, step);
  return ByQuality(quality, row->raredps(), row->legenddps(), row->herodps());
}
float DragonFormula::GetPlayerDragonHp(int32_t level, int32_t quality, int32_t step) {
  if (const auto* curves = Curves())
    return PlayerCurve(curves->playerHeroDragonHPK1, curves->playerHeroDragonHPK2,
                       curves->playerHeroDragonHPK3, curves->playerHeroDragonHPK4, level, quality, step,
                       curves->topTenPlayerDragonHp);
  const auto row = PlayerRow(level, quality, step);
  return ByQuality(quality, row->rarehp(), row->legendhp(), row->herohp());
}
float DragonFormula::GetPlayerDragonArmor(int32_t level, int32_t quality, int32_t step) {
  if (const auto* curves = Curves()) {
    const float l = float(level);
    // l * (l - 1) / 2 is the sum of 1 to l - 1, so the gain per level grows steadily. Level 3
    // gives 653 + 20.8 + 0.0249, about 673.82; that makes about 561.5 for a rare dragon and 808.6
    // for a legend or hero. Step has no influence on this path.
    const float x = curves->playerHeroDragonArmorK1 + curves->playerHeroDragonArmorK2 * (l - 1) +
                    curves->playerHeroDragonArmorK3 * l * (l - 1) * 0.5f;
    if (quality == littleDragon || quality == rare) return x / 1.2f;
    return quality == legend || quality == hero ? x * 1.2f : x;
  }
  const auto row = PlayerRow(level, quality, step);
  return ByQuality(quality, row->rarearmor(), row->legendarmor(), row->heroarmor());
}

// Above FixLevelStart, a block of ten levels still climbs one by one, but starts only five above
// the block before. Level 20 counts as 15, 21 as 11, 30 as 20 and 31 as 16, so the result isn't
// monotone and can't be turned back into a level.
int32_t DragonFormula::GetNPCDragonFixLevel(int32_t level) {
  if (level <= FixLevelStart) return level;
  return (level - 1) % 10 + 5 * ((level + 9) / 10) - 4;
}

static RecordPtr<Config::npcdragon_prop> EnemyRow(int32_t level) {
  return CfgMgr::GetRecordByLevel<Config::npcdragon_prop>(DragonFormula::GetNPCDragonFixLevel(level));
}
// A negative body type turns into a huge size_t, so the one comparison catches both ends; out of
// range gives 0.
static float ByBody(ENPCBodyType npcBodyType, float ofSmall, float ofNormal, float ofBig, float ofBoss) {
  const float all[] = {ofSmall, ofNormal, ofBig, ofBoss};
  return size_t(npcBodyType) < std::size(all) ? all[size_t(npcBodyType)] : 0;
}
// Takes the real level and slows it itself; a level that is already slowed would be slowed twice.
static float EnemyCurve(float k1, float k2, float k3, int32_t level) {
  const float l = float(DragonFormula::GetNPCDragonFixLevel(level));
  return k1 + k2 * (l - 1) + k3 * (l - 2) * (l - 1) * (l - 1) * l / 12;
}

float DragonFormula::GetNPCHp(int32_t level, ENPCBodyType npcBodyType) {
  if (const auto* curves = Curves()) {
    // Looked up by the real level, before any slowing, and only the normal body's hit points are
    // stored.
    const auto* custom = curves->CustomLevel(level);
    const float normal =
        custom ? float(custom->hp)
               : EnemyCurve(curves->npcDragonHpK1, curves->npcDragonHpK2, curves->npcDragonHpK3, level);
    // Custom hit points are scaled too: 300 become about 200 for a small enemy and 3000 for a
    // boss. An unknown body type has factor 0 and keeps the normal value.
    const float factor = ByBody(npcBodyType, 0.6666667f, 1, 1.6666666f, 10);
    return factor ? normal * factor : normal;
  }
  const auto row = EnemyRow(level);
  return ByBody(npcBodyType, row->smallnpchp(), row->normalnpchp(), row->bignpchp(), row->bosshp());
}
float DragonFormula::GetNPCBasicDPS(int32_t level) {
  if (const auto* curves = Curves()) {
    if (const auto* custom = curves->CustomLevel(level)) return float(custom->dps);
    return EnemyCurve(curves->npcDragonDPSK1, curves->npcDragonDPSK2, curves->npcDragonDPSK3, level);
  }
  return EnemyRow(level)->npcdps();
}
float DragonFormula::GetNPCArmor(int32_t level, ENPCBodyType npcBodyType) {
  if (const auto* curves = Curves()) {
    const float l = float(GetNPCDragonFixLevel(level));
    // Level 1 gives 0, so only a boss starts with armour, its K1. A normal enemy at slowed level 3
    // has 20 * 2 + 0.15 * 3 = 40.45.
    const auto curve = [&](float k1, float k2) { return k1 * (l - 1) + k2 * l * (l - 1) * 0.5f; };
    return ByBody(
        npcBodyType, curve(curves->npcDragonArmorSmallK1, curves->npcDragonArmorSmallK2),
        curve(curves->npcDragonArmorNormalK1, curves->npcDragonArmorNormalK2),
        curve(curves->npcDragonArmorBigK1, curves->npcDragonArmorBigK2),
        curves->npcDragonArmorBossK1 + curve(curves->npcDragonArmorBossK2, curves->npcDragonArmorBossK3));
  }
  const auto row = EnemyRow(level);
  return ByBody(npcBodyType, row->smallnpcarmor(), row->normalnpcarmor(), row->bignpcarmor(),
                row->bossnpcarmor());
}

// --- what breaks, stars and skills add ---

StatAddition DragonFormula::GetDragonPropSkillAdd(int32_t skillID, int32_t lv) {
  // Levels count from 1, the array from 0; a level outside it adds nothing. At level 3 the share
  // is 0.2, which the balance skill splits into 0.1 for damage and 0.1 for hit points.
  if (lv < 1 || size_t(lv) > ProperetySkill.size()) return {};
  const float addition = ProperetySkill[size_t(lv) - 1];
  switch (skillID) {
    case GameCfg::DragonPropSkillBattle:
      return {addition, 0};
    case GameCfg::DragonPropSkillDefense:
      return {0, addition};
    case GameCfg::DragonPropSkillBalance:
      return {addition * 0.5f, addition * 0.5f};
    default:
      return {};
  }
}

// Shares are summed, not multiplied, and armour stays at 1. With the default values, break level
// 260 and 5 stars give 1 + 0.4 + 0.12 + 0.4 = 1.92 before the property skill.
StatAddition DragonFormula::GetPlayerDragonAddition(int32_t dragonID, int32_t breakLv, int32_t star) {
  StatAddition sum{1, 1, 1};
  const auto increase = [&](float share) {
    sum.dps += share;
    sum.hp += share;
  };
  if (breakLv >= 100) increase(BreakAddition[2] * float(breakLv / 100));
  // Matches exactly: within a hundred, 45 earns nothing, and 60 earns its own share without the
  // one for 30.
  if (breakLv % 100 == 30) increase(BreakAddition[0]);
  if (breakLv % 100 == 60) increase(BreakAddition[1]);
  if (star > 3) increase(AddStarAddition * float(star - 3));
  if (const auto skill = DataSystem::Instance().GetDragonPropertySkillAdd(dragonID, breakLv)) {
    sum.dps += skill->dps;
    sum.hp += skill->hp;
  }
  return sum;
}

// --- power and damage ---

float DragonFormula::GetDragonTypeAdditional(int32_t attackerCamp, int32_t targetCamp) {
  // Keeps camps outside 0 to 4 from indexing past the matrix; they get no bonus.
  const auto isCamp = [](int32_t camp) { return camp >= 0 && camp < 5; };
  return isCamp(attackerCamp) && isCamp(targetCamp) ? DragonType[attackerCamp][targetCamp] : 0;
}

// The average over plain and critical hits. Basic damage 100, chance 0.5 and critical damage 2
// give 50 + 100 = 150. Penetration and type damage weigh only on the critical part: a penetration
// of 0.5 raises it by 1.4 to 140.
float DragonFormula::GetDragonDPS(const MemDragonMap& dragon) {
  const float plain = dragon.basicDPS * (1 - dragon.criticalChance);
  return plain + dragon.basicDPS * dragon.criticalChance * dragon.cirticalDamage *
                     (0.8f * dragon.defensePenetration + 1 + 0.3f * dragon.typeDamage);
}
// Hit points stretched by the inverse of the armour cut in GetBulletFinalAttack. Armour equal to
// DefenseCoefficient halves a hit, so here 1000 hit points count as 2000, and as 2200 with an
// immunity of 0.1.
float DragonFormula::GetDragonDefense(float hp, float armor, float immunity) {
  return (1 + immunity) * (hp * (armor + DefenseCoefficient) / DefenseCoefficient);
}
float DragonFormula::GetDragonDefense(const MemDragonMap& dragon) {
  return GetDragonDefense(dragon.HP, dragon.armor, dragon.immunity);
}
float DragonFormula::GetDragonPower(const MemDragonMap& dragon) {
  float dps, defense;
  return GetDragonPower(dragon, dps, defense);
}
float DragonFormula::GetDragonPower(const MemDragonMap& dragon, float& dps, float& defense) {
  dps = GetDragonDPS(dragon);
  defense = GetDragonDefense(dragon);
  // A point of damage weighs as much as 25 points of defence.
  return 0.5f * dps + 0.02f * defense;
}

// Reads finalAtt as the raw hit and overwrites it with the result, so it must run once per hit. A
// raw 100 against armour equal to DefenseCoefficient becomes 50, a critical factor of 2 makes it
// 100, and a camp bonus of 0.3 makes it 130.
void DragonFormula::GetBulletFinalAttack(AttackInfo& attackInfo, const MemDragonMap& source,
                                         const MemDragonMap& target) {
  attackInfo.isCC = engine::Random::Shared().Uniform() <= source.criticalChance;
  float attack = attackInfo.finalAtt * (1 - target.armor / (target.armor + DefenseCoefficient));
  if (attackInfo.isCC) attack *= source.cirticalDamage;
  attackInfo.finalAtt = attack * (1 + GetDragonTypeAdditional(source.GetCamp(), target.GetCamp()));
}

// --- stats that count less and less ---

const DragonFormula::Curve DragonFormula::DragonDPConfig{{0, 0.35f, 0.5f, 0.65f, 0.8f}};
const DragonFormula::Curve DragonFormula::DragonCCConfig{{0, 0.45f, 0.6f, 0.75f, 0.9f}};
const DragonFormula::Curve DragonFormula::DragonIMConfig{{0, 0.3f, 0.4f, 0.5f, 0.6f}};
const DragonFormula::Curve DragonFormula::DragonCDConfig{{0, 2.3f, 2.8f, 3.3f, 3.8f}};
// A copy, so changing the breakpoints of penetration changes those of type damage as well.
const DragonFormula::Curve DragonFormula::DragonTDConfig = DragonDPConfig;

// Works from the top bracket down, cutting value to the breakpoint once the part above it is
// counted; the breakpoints must therefore ascend. On DragonDPConfig, 0.6 gives 0.1 * 0.5 + 0.15 *
// 0.75 + 0.35 * 1 = 0.5125. A negative value gives 0.
float DragonFormula::GetMultiValSum(const Curve& curve, float value) {
  float sum = 0;
  for (size_t i = curve.breakpoints.size(); i-- > 0;)
    if (value >= curve.breakpoints[i]) {
      sum += (value - curve.breakpoints[i]) * curve.rates[i];
      value = curve.breakpoints[i];
    }
  return sum;
}

// --- levels and gold ---

static int32_t StartLevel(int32_t level, int32_t quality, int32_t ofLittle, int32_t ofRare) {
  // Only logs: the level is still returned, without an offset.
  if (quality > hero) engine::Log::Error("GetPlayerDragonStartLevel,品质越界" + std::to_string(quality));
  return level + (quality == littleDragon ? ofLittle : quality == rare ? ofRare : 0);
}
// Step 1 adds nothing and step 10 adds 45, just short of the 49 of a rare dragon.
int32_t DragonFormula::GetPlayerDragonStartLevel(int32_t level, int32_t quality, int32_t step) {
  return StartLevel(level, quality, 5 * (step - 1), 49);
}
int32_t DragonFormula::GetPlayerDragonStartLevelForCoin(int32_t level, int32_t quality, int32_t step) {
  return StartLevel(level, quality, step - 1, 21);
}

int32_t DragonFormula::GetLevelCoinAward(int32_t level) {
  if (level < 10) return 100;
  // The division comes first, so the award rises in jumps: level 19 still gets 100, level 20 gets
  // 105. Level 500 gets 345, 501 gets 362 and 520 gets 365.
  return level > 500 ? (level - 500) / 20 * 3 + 362 : (level - 10) / 10 * 5 + 100;
}

int32_t DragonFormula::GetPlayerDragonLevelUpCoin(int32_t level, int32_t quality, int32_t /*step*/) {
  // Beyond MaxLitDragonLevel the price stays that of the last row. Little dragons end in the
  // default branch and cost 0.
  const auto row = CfgMgr::GetRecordById<Config::dragon_lv_coin>(std::min(level, GameCfg::MaxLitDragonLevel));
  switch (quality) {
    case rare:
      return row->rarecoin();
    case legend:
      return row->legendcoin();
    case hero:
      return row->herocoin();
    default:
      return 0;
  }
}

DragonFormula::ReturnReward DragonFormula::GetStageReturnReward(int32_t nowStage, int32_t maxStage) {
  const float ratio = float(nowStage) / float(maxStage);
  // The 0.8 is compared as a double on purpose of the boundary: 80 of 100 as a float is slightly
  // above 0.8 and pays in full, where 0.8f would make them equal and pay 0.6. Exactly half pays
  // 0.25.
  const float k = ratio > 1 ? 1.2f : double(ratio) > 0.8 ? 1.f : ratio > 0.5f ? 0.6f : 0.25f;
  // The exponent is a whole division and grows every ten stages. Stage 100 of 100 gives 4500 +
  // 15000 + 2.59, paid as 19503.
  const float full = float(nowStage) / 100 * 4500 + 15000 + float(std::pow(1.1, nowStage / 10));
  // Capped while still a double, since converting a value beyond int32_t is undefined.
  return {int32_t(std::min<double>(std::nearbyint(full * k), INT32_MAX)), k};  // the power outgrows any count
}

}  // namespace VelGame
