#pragma once
#include <optional>

#include "client/config/cfg_mgr.h"
#include "client/core/mem_table.h"
#include "client/data/mem_buff_manager.h"
#include "client/proto/msg.pb.h"

namespace VelGame {

class TrackEngine;

enum class EBattleUnitCharacter { Player, NPC, MergeDragon };  // the last: a card on the merge board

// One live dragon: in a scene, on the merge board, or an enemy on its path. It computes its own stats for the
// scene it stands in. MemGamePlay makes it; whoever removes its objects deletes it. Its events:
// - UpdateHp: int64_t now, int64_t damage, Ref<MemDragonMap>
// - DragonMapDead: Ref<MemDragonMap>, once for each death
// - ReliveDragon: Ref<MemDragonMap>
class MemDragonMap : public MemTableBase {
  COMPONENT(MemDragonMap)
 public:
  // Little dragons have ids up to 20, super dragons from 20 to 999, enemies from 1000. 20 is both.
  static bool IsLitDragon(int64_t id) { return id < 21; }
  static bool IsSupDragon(int64_t id) { return id >= 20 && id <= 999; }
  bool IsLitDragon() const { return !stData || IsLitDragon(stData->id()); }
  bool IsMainSupDragon() const { return !IsLitDragon() && GridId == 0; }

  // --- what it is ---
  RecordPtr<Config::dragon_map> stData;  // none until initialised
  std::string dragonName;
  EBattleUnitCharacter charater = EBattleUnitCharacter::NPC;
  int32_t level = 1, nowStar = 0, nowBreakLv = 0;
  std::string dragonSkin;       // of an enemy
  int32_t fakeDragonCamp = -1;  // not -1: in place of the record's camp
  bool isMergeDragon = false, isVStageLitDragon = false, isBattleDragon = false, isArenaDragon = false;

  // --- where it is ---
  float x = 0, y = 0;   // in the dragons' root; y is the depth of the scene
  int32_t GridId = -1;  // board slot, scene cell or formation cell
  int32_t teamIndex = -1;
  std::shared_ptr<TrackEngine> trackEngine;  // of an enemy
  engine::Ref<engine::Object> AimConvergeTarget;
  int32_t debugUIIdx = -1;

  // --- its life ---
  int64_t nowHp = 0, nowMaxHp = 0;
  bool isDead = false;
  bool foreverDead = false;  // taken out of the fight: neither dies again nor revives
  bool toDel = false;        // used up by a merge or being removed

  // --- its stats ---
  float nowDPS = 0;            // with the aura
  float basicDPS = 0, HP = 0;  // without
  float armor = 0;
  float criticalChance = 0.05f, cirticalDamage = 1.3f;
  float defensePenetration = 0, typeDamage = 0, immunity = 0;
  float dpsAura = 0, hpAura = 0;
  engine::Ref<MemBuffManager> buffManager;

  // The power of a dragon that the player has or could have; level below 1: its own.
  static int32_t GetBattlePower(int32_t id, int32_t level = -1);
  static engine::Ref<MemDragonMap> Create(int32_t dragonID);
  static int32_t GetPlayerDragonStarByLevel(int32_t level);
  // Breaks come at 30, 60 and 100 of each hundred levels.
  static int32_t GetDragonBreakCount(int32_t currBreakLv) {
    return currBreakLv / 100 * 3 + currBreakLv % 100 / 30;
  }
  static int32_t GetLevelByDragonBreakCount(int32_t count) { return count / 3 * 100 + count % 3 * 30; }

  void InitSTData(int32_t id, bool isMergeDragon);
  // Both sides of a tower, arena or story fight have the stats of a player's dragon.
  void InitSTDataForBattleDragon(int32_t id, int32_t level, int32_t star, int32_t gridIdx,
                                 EBattleUnitCharacter character, int32_t breakLv);
  void InitSTDataForArenaDragon(int32_t id, int32_t level, int32_t star, int32_t gridIdx,
                                EBattleUnitCharacter character, int32_t breakLv);
  // Heals it, too. -1: the player's own star or break level.
  void InitLevel(int32_t newLevel, int32_t fakeStar = -1, int32_t fakeBreakLv = -1);
  void InitAura(EBattleUnitCharacter side);
  void SetHpAura(float per, bool initData = false);  // heals it, too
  void SetDPSAura(float per, bool initData = false);
  void InitStar(int32_t star);
  void DragonBreakLv(int32_t newBreakLv);
  // Each reckons one stat anew, with the buffs of its kind.
  void UpdateDPSAddition();
  void UpdateHPAddition();  // heals it, too
  void UpdateArmorAddition();

  void SubHp(int64_t value) { nowHp = std::max<int64_t>(nowHp - value, 0); }
  void AddHp(int64_t value) { nowHp = std::min(nowHp + value, nowMaxHp); }
  void DamageEvent(int64_t value);
  void CheckDeadEvent();
  bool GetIsDead() const { return isDead || foreverDead; }
  void SetIsDead(bool value) { isDead = value; }
  bool Relive();
  void ReLiveEvent();

  int32_t GetCamp() const;
  std::optional<Msg::DragonPosEntity> ToDragonPosEn() const;

 protected:
  void OnDestroyed() override;

 private:
  void Bind(int32_t id);
  void InitStats(bool isMerge);
  void InitEnemyStats();
  void InitFighter(int32_t id, int32_t newLevel, int32_t star, int32_t gridIdx,
                   EBattleUnitCharacter character, int32_t breakLv);
  void ApplyAdditions();
  float Buffs(MemBuffManager::EBuffType type) const;

  float baseBasicDPS_ = 0, baseHP_ = 0, baseArmor_ = 0;  // from the level alone
  float dpsAddition_ = 1, hpAddition_ = 1,
        armorAddition_ = 1;  // factors from breaks, stars and the property skill
};

}  // namespace VelGame
