// The rules of the graduate school. Its items, the lessons, are numbered from 0.
#pragma once
#include <optional>

#include "client/config/cfg_mgr.h"

namespace VelGame {

enum class EGraduateSchoolType : int32_t {
  DragonLimit,
  AutoMergeDragon,
  HatchEggJump,
  MergeJump,
  BattleCoinBuff,
  HatchEggTime,
  EggTime,
  EggMaxCount,
  QuickBattleTime,  // minutes
  QuickBattleCount,
  AutoHatchEgg,
  Back,
  EGraduageSchoolEnterNewStage,
  HatchGiveMergeScroll,
  MergeGiveMergeScroll,
};

namespace GraduateSchool {

RecordPtr<Config::graduate> Record(int32_t id);               // none for an item that this game doesn't know
std::optional<int32_t> NextPrice(int32_t id, int32_t level);  // in graduate coins; none at the last level
void AddGain(int32_t id, int32_t newLevel);  // to the resource that the item improves, if any
int32_t QuickBattleSeconds();                // the idle time that a quick battle is worth

}  // namespace GraduateSchool
}  // namespace VelGame
