/*
 * Turns a held button into repeated steps and collects the levels bought that way until they are
 * reported. HoldRepeat calls its step after a first delay and then at shrinking intervals.
 * LevelUpRun keeps a level and experience ahead of the stored ones and sums up the costs: Begin
 * loads it, Step or StepForGold advances it, Report books the sums.
 */
#include "client/team/level_up_run.h"

#include "client/data/data_system.h"
#include "client/team/card_parts.h"
#include "client/ui/ui_system.h"

namespace VelGame {

// --- HoldRepeat ---

static engine::Routine IE_PointDownCount(HoldRepeat::Step step) {
  constexpr float pointDownTime = 0.25f, shortest = 0.025f;
  co_await engine::Seconds(pointDownTime);
  for (float interval = 0.15f; step();) {
    // Each wait closes a fifth of the gap to the shortest one: 0.125, 0.105, 0.089 seconds and so
    // on, never below 0.025.
    interval += (shortest - interval) * 0.2f;
    co_await engine::Seconds(interval);
  }
}

void HoldRepeat::Press(engine::Component& host, Step step) {
  if (std::exchange(pressed_, true)) return;
  repeats_ = false;
  step_ = std::move(step);
  // The routine calls back through this object, which therefore must stay in place while a press
  // lasts.
  routine_ = host.Start(IE_PointDownCount([this] {
    repeats_ = true;
    return step_();
  }));
}
bool HoldRepeat::Release() {
  if (!Cancel()) return false;
  // Let go after 0.2 seconds, the routine has not stepped yet and the tap's step is taken here;
  // after 0.3 seconds it has, and none is added.
  if (!repeats_) step_();
  return true;
}
bool HoldRepeat::Cancel() {
  routine_.Stop();
  return std::exchange(pressed_, false);
}

// --- LevelUpRun ---

static bool Demand(bool holds, std::string_view alert) {
  if (!holds) UISystem::Instance().ShowAlertTableText(alert);
  return holds;
}

void LevelUpRun::Begin(int32_t id) {
  *this = {};
  dragonID = id;
  nowLevel = DataSystem::Instance().GetDragonNowLv(id);
  nowExp = DataSystem::Instance().GetDragonNowExp(id);
}
float LevelUpRun::Progress() const { return float(nowExp) / float(DataSystem::GetDragonMaxExp(dragonID)); }

int32_t LevelUpRun::NextGold() const { return DataSystem::Instance().GetDragonLvCost(dragonID, nowLevel); }
int32_t LevelUpRun::NextDragonLvExp() const {
  return DataSystem::GetDragonLvCostExp(nowLevel, CardParts::QualityOf(dragonID));
}

bool LevelUpRun::IsOwned() const { return Demand(Player().dragonLvs.Has(dragonID), "TEXT_NOT_FIND_DRAGON"); }
bool LevelUpRun::IsBelow(int32_t level) const { return Demand(nowLevel < level, "TEXT_MAX_LEVEL"); }
bool LevelUpRun::CanPayGold() const {
  return Demand(Player().EnoughRes(EPlayerResType::Gold, NextGold()), "TEXT_GOLD_NUM_ERR");
}
bool LevelUpRun::CanPayDragonLvExp() const {
  return Demand(Player().EnoughRes(EPlayerResType::DragonLvExp, NextDragonLvExp()), "TEXT_DRAGON_EXP_ERR");
}

bool LevelUpRun::Step(int64_t dragonLvExpStock) {
  auto& rules = DataSystem::Instance();
  // Read before the step, since both prices depend on nowLevel, which the step may raise.
  const int32_t gold = NextGold(), dragonLvExp = NextDragonLvExp();
  DataSystem::LevelStock stock{Player().GetRes(EPlayerResType::Gold), nowExp, nowLevel, dragonLvExpStock};
  // A refused step leaves the level, the experience and the sums untouched.
  if (!rules.TryStepLevelUpDragon(dragonID, stock)) return false;
  nowLevel = stock.level;
  nowExp = stock.exp;
  allCostExp_ += GameCfg::DragonLevelupStep;
  allCostGold_ += gold;
  allCostDragonLvExp_ += dragonLvExp;
  return true;
}
bool LevelUpRun::StepForGold() {
  if (!IsOwned() || !IsBelow(GameCfg::MaxLitDragonLevel) || !CanPayGold() || !Step(1)) return false;
  allCostDragonLvExp_ = 0;  // the server looks that up itself
  return true;
}

bool LevelUpRun::Report() {
  // Taken out first: whoever hears of the new level may begin the next run.
  LevelUpRun run = *this;
  // With the sums at zero HasSteps answers false, so a call that comes back here during
  // LevelUpDragon does not report the same steps twice.
  allCostExp_ = allCostGold_ = allCostDragonLvExp_ = 0;
  int32_t newLevel = 0;
  if (DataSystem::Instance().LevelUpDragon(run.allCostGold_, run.allCostExp_, run.allCostDragonLvExp_,
                                           dragonID, newLevel))
    return true;
  *this = run;
  return false;
}

}  // namespace VelGame
