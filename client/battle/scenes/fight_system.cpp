/*
 * Ends a fight and hands the verdict to the live scene. Each frame first judges a pending death,
 * then advances the clock and checks it against the limit. Both checks work on the table that the
 * derived judge supplies through Table(), and do nothing once its result has left Run, until
 * BeginFight sets it back.
 */
#include "client/battle/scenes/fight_system.h"

#include "client/battle/scenes/fight_scene.h"
#include "client/board/scene/dragon_controller.h"

namespace VelGame {

static void Finish(bool allNPCDie, bool allPlayerDie) {
  if (!FightScene::live) return;
  FightScene::live->Dragon->SetDragonFire(false);
  FightScene::live->BattleFinish(allNPCDie, allPlayerDie);
}

void FightJudge::BeginFight() {
  Table().Result() = Msg::Run;
  Table().battleTime = 0;
  isVerdictDue_ = false;
}

// The clock goes on after the end: the time that the arena reports includes the pause before its report.
void FightJudge::AfterFrame() {
  bool allNPCDie, allPlayerDie;
  // The flag is cleared before the verdict goes out, so one raised while Finish runs is kept for
  // the next frame.
  if (std::exchange(isVerdictDue_, false) && CheckBattleEnd(allNPCDie, allPlayerDie))
    Finish(allNPCDie, allPlayerDie);
  auto& fight = Table();
  fight.battleTime = std::min(fight.battleTime + engine::Now().delta, float(fight.MaxTime()));
  CheckBattleTime();
}

bool FightJudge::CheckBattleEnd(bool& allNPCDie, bool& allPlayerDie) {
  allNPCDie = allPlayerDie = false;
  if (Table().Result() != Msg::Run) return false;
  const auto dragons = FightScene::live ? FightScene::live->memData : nullptr;
  if (!dragons) return true;
  const auto isDead = [](auto& dragon) { return !dragon || dragon->GetIsDead(); };
  // all_of is true for an empty list: a side without dragons counts as dead, which is what
  // BeginRound relies on.
  allNPCDie = std::ranges::all_of(dragons->npcDragonList, isDead);
  allPlayerDie = std::ranges::all_of(dragons->playerDragonList, isDead);
  if (!allNPCDie && !allPlayerDie) return false;
  // If both sides are dead, the player has lost.
  Table().Result() = allPlayerDie ? Msg::Lost : Msg::Win;
  return true;
}

bool FightJudge::CheckBattleTime() {
  constexpr float warning = 5;
  auto& fight = Table();
  if (fight.Result() != Msg::Run) return true;
  if (fight.battleTime >= float(fight.MaxTime())) {
    fight.Result() = Msg::Lost;
    // Running out of time is passed on as the player's death, which the scenes take as a defeat.
    Finish(false, true);
    return false;
  }
  // With a limit of 180 this holds from 175 on.
  if (fight.battleTime + warning >= float(fight.MaxTime()))
    fight.SendEvent(EEventType::StageTimeWarning, engine::Ref<MemFight>(fight));
  return true;
}

void ArenaSystem::BeginRound() {
  BeginFight();
  JudgeThisFrame();  // a side may have nobody who could fall
}
void ArenaSystem::Reset() {
  BeginRound();
  memArena->arenaStep = 1;
  memArena->successCount = memArena->failedCount = 0;
}
void ArenaSystem::NextWave() {
  BeginRound();
  ++memArena->arenaStep;
}

FIELDS(MemFight)
FIELDS(MemBattle)
FIELDS(MemArena)

}  // namespace VelGame
