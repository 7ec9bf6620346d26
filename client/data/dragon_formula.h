#pragma once
#include "client/config/cfg_mgr.h"
#include "client/data/mem_dragon_map.h"

namespace VelGame {

struct AttackInfo {
  float finalAtt = 0;  // damage of the hit; of one frame for damage over time
  bool isCC = false;   // critical
  bool isDotDamage = false;
  float dotShowAttack = 0;  // damage over time as shown, by the second
};

// Shares that come on top of a dragon's damage, hit points and armour.
struct StatAddition {
  float dps = 0, hp = 0, armor = 0;
};

enum class ENPCBodyType : int32_t { SmallNPC, NormalNPC, BigNPC, Boss };

// The one place where combat numbers are made, in single precision. The balance values can be changed by the
// table battle_define. While a designer's curves are in the scene and switched on, they take the place of the
// tables of base stats.
class DragonFormula {
 public:
  static inline float DragonType[5][5] = {
      // by camp of the attacker, then of the target
      {0, 0.3f, 0, 0, 0},
      {0, 0, 0.3f, 0, 0},
      {0.3f, 0, 0, 0, 0},
      {0, 0, 0, 0, 0.3f},
      {0, 0, 0, 0.3f, 0}};
  static inline std::array<float, 4> ProperetySkill = {0.05f, 0.1f, 0.2f, 0.4f};  // by skill level
  static inline std::array<float, 3> BreakAddition = {0.06f, 0.12f,
                                                      0.2f};  // at 30, at 60, per full 100 levels
  static inline float AddStarAddition = 0.2f;                 // per star above 3
  static inline std::array<float, 3> BossLevelAddition = {1.8f, 1.2f, 2.0f};  // damage, armour, hit points
  static inline int32_t FixLevelStart = 11;        // enemies above it grow more slowly
  static inline float EnemyFireDelayScale = 3.0f;  // of the random wait before an enemy's first volley
  static constexpr float DefenseCoefficient = 15997.5f;

  // A stat counts less the higher it is: from each breakpoint on, only by that bracket's rate.
  struct Curve {
    std::array<float, 5> breakpoints, rates = {1, 0.75f, 0.5f, 0.25f, 0.2f};
  };
  static const Curve DragonDPConfig, DragonCCConfig, DragonIMConfig, DragonCDConfig, DragonTDConfig;

  static void InitBattleDefene();
  static void InitOneBattleDefene(const Config::battle_define::Record& record);

  // Base stats. Step counts only for little dragons.
  static float GetPlayerDragonBasicDPS(int32_t level, int32_t quality, int32_t step);
  static float GetPlayerDragonHp(int32_t level, int32_t quality, int32_t step);
  static float GetPlayerDragonArmor(int32_t level, int32_t quality, int32_t step);
  static int32_t GetNPCDragonFixLevel(int32_t level);
  static float GetNPCHp(int32_t level, ENPCBodyType npcBodyType);
  static float GetNPCArmor(int32_t level, ENPCBodyType npcBodyType);
  static float GetNPCBasicDPS(int32_t level);

  static StatAddition GetDragonPropSkillAdd(int32_t skillID, int32_t lv);
  // From breaks, stars and the property skill. Factors, from 1.
  static StatAddition GetPlayerDragonAddition(int32_t dragonID, int32_t breakLv, int32_t star);

  static float GetDragonTypeAdditional(int32_t attackerCamp, int32_t targetCamp);
  static float GetDragonDPS(const MemDragonMap& dragon);
  static float GetDragonDefense(const MemDragonMap& dragon);
  static float GetDragonDefense(float hp, float armor, float immunity);
  static float GetDragonPower(const MemDragonMap& dragon);
  static float GetDragonPower(const MemDragonMap& dragon, float& dps,
                              float& defense);  // and what it is made of
  static void GetBulletFinalAttack(AttackInfo& attackInfo, const MemDragonMap& source,
                                   const MemDragonMap& target);

  static float GetMultiValSum(const Curve& curve, float value);
  static float GetFinalDefensePenetration(float value) { return GetMultiValSum(DragonDPConfig, value); }
  static float GetFinalCriticalChance(float value) { return GetMultiValSum(DragonCCConfig, value); }
  static float GetFinalImmunity(float value) { return GetMultiValSum(DragonIMConfig, value); }
  static float GetFinalCirticalDamage(float value) { return GetMultiValSum(DragonCDConfig, value); }
  static float GetFinalTypeDamage(float value) { return GetMultiValSum(DragonTDConfig, value); }

  // The level that a dragon counts as on the scale of the best qualities: for its stats, and for its prices.
  static int32_t GetPlayerDragonStartLevel(int32_t level, int32_t quality, int32_t step);
  static int32_t GetPlayerDragonStartLevelForCoin(int32_t level, int32_t quality, int32_t step);
  static int32_t GetPlayerLvByMaxStageLevel(int32_t maxLevel) { return maxLevel / 10 + 1; }

  static int32_t GetLevelCoinAward(int32_t level);
  static int32_t GetPlayerDragonLevelUpCoin(int32_t level, int32_t quality, int32_t step);
  struct ReturnReward {
    int32_t gold;
    float K;  // the share that is paid out
  };
  static ReturnReward GetStageReturnReward(int32_t nowStage, int32_t maxStage);
};

}  // namespace VelGame
