// The clock and the end of a fight in the tower or the arena.
#pragma once
#include "client/core/mem_table.h"
#include "client/core/singleton.h"
#include "client/proto/msg.pb.h"

namespace VelGame {

// The state of one fight. Raises StageTimeWarning, with itself as a Ref<MemFight>, in each frame of its last
// five seconds.
class MemFight : public MemTableBase {
  COMPONENT(MemFight)
 public:
  float battleTime = 0;

  virtual Msg::EStageState& Result() = 0;
  virtual int32_t MaxTime() const = 0;
};

// A fight in the tower.
class MemBattle : public MemFight {
  COMPONENT(MemBattle)
 public:
  Msg::EStageState battleResult = Msg::Run;
  int32_t maxBattleime = 180;

  Msg::EStageState& Result() override { return battleResult; }
  int32_t MaxTime() const override { return maxBattleime; }
};

// A round in the arena, and how the match stands.
class MemArena : public MemFight {
  COMPONENT(MemArena)
 public:
  Msg::EStageState arenaResult = Msg::Run;
  int32_t maxBattleTime = 180;
  int32_t arenaStep = 1;  // the round; the higher arena has three
  int32_t successCount = 0, failedCount = 0;

  Msg::EStageState& Result() override { return arenaResult; }
  int32_t MaxTime() const override { return maxBattleTime; }
};

// Decides when a fight is over, and tells the live FightScene. It has no time of its own: that scene calls
// AfterFrame(), so no fight ends in a scene where it didn't begin.
class FightJudge {
 public:
  virtual MemFight& Table() const = 0;

  void AfterFrame();
  bool CheckBattleEnd(bool& allNPCDie, bool& allPlayerDie);  // true only when this call has ended the fight
  bool CheckBattleTime();                                    // false only when this call has ended it

 protected:
  ~FightJudge() = default;
  void BeginFight();
  void JudgeThisFrame() { isVerdictDue_ = true; }
  void OnDragonEvent(EEventType type) { isVerdictDue_ |= type == EEventType::DragonMapDead; }

 private:
  bool isVerdictDue_ = false;  // when the frame is over: who falls with the last enemy has lost
};

// The judge of the tower. It owns the fight's table.
class BattleSystem : public Singleton<BattleSystem>, public FightJudge {
 public:
  engine::Ref<MemBattle> memBattle;

  void Init() override { memBattle = MemTableBase::CreateTable<MemBattle>("MemBattle"); }
  MemFight& Table() const override { return *memBattle; }
  void Reset() { BeginFight(); }
  void OnGameBattleEvent(EEventType type, const GEventArg&) { OnDragonEvent(type); }
};

// The judge of the arena. It owns the match's table, and counts the rounds.
class ArenaSystem : public Singleton<ArenaSystem>, public FightJudge {
 public:
  engine::Ref<MemArena> memArena;

  void Init() override { memArena = MemTableBase::CreateTable<MemArena>("MemArena"); }
  MemFight& Table() const override { return *memArena; }
  void Reset();  // a new match
  void NextWave();
  void OnGameArenaEvent(EEventType type, const GEventArg&) { OnDragonEvent(type); }

 private:
  void BeginRound();
};

}  // namespace VelGame
