/*
 * Finds a lesson's record, prices its next level and books what a newly reached level brings to
 * the player's resources.
 */
#include "client/data/graduate_school.h"

#include <cmath>

#include "client/data/data_system.h"

namespace VelGame::GraduateSchool {

// Items count from 0 but records from 1: item 0 is record 1.
RecordPtr<Config::graduate> Record(int32_t id) { return CfgMgr::FindRecord<Config::graduate>(id + 1); }

std::optional<int32_t> NextPrice(int32_t id, int32_t level) {
  const auto item = Record(id);
  if (!item || level >= item->splitcount()) return std::nullopt;
  // A lesson's prices lie in consecutive rows, with the step from level 0 to 1 at costmoneyindex
  // itself.
  const auto next = CfgMgr::FindRecord<Config::graduate_level>(item->costmoneyindex() + level);
  return next ? std::optional(next->cost()) : std::nullopt;
}

void AddGain(int32_t id, int32_t newLevel) {
  const auto add = [&](EPlayerResType resource, double units = 1) {
    // As floats, 1.7 - 1.8 is a hair short of a tenth, which must not cost the player a hundredth.
    const double gain =
        std::round(double(Player().GetGraduateSchoolDelta(id, newLevel)) * units * 1000) / 1000;
    Player().AddRes(resource, int64_t(gain));
  };
  switch (EGraduateSchoolType(id)) {
    case EGraduateSchoolType::DragonLimit:
      return add(EPlayerResType::SmallDragonLimit);
    case EGraduateSchoolType::AutoMergeDragon:
      return add(EPlayerResType::AutoMergeSmallDragonLimit);
    // Booked in hundredths: a delta of -0.1 adds -10.
    case EGraduateSchoolType::HatchEggTime:
      return add(EPlayerResType::HatchEggCD, 100);
    case EGraduateSchoolType::EggTime:
      return add(EPlayerResType::EggCD, 100);
    case EGraduateSchoolType::EggMaxCount:
      return add(EPlayerResType::MaxEgg);
    // One more per call, whatever the delta, so call it once for each level gained.
    case EGraduateSchoolType::QuickBattleCount:
      return Player().AddRes(EPlayerResType::QuickBattleCount, 1);
    default:
      return;
  }
}

int32_t QuickBattleSeconds() {
  // The cast comes before the multiplication, so part of a minute is dropped: 2.5 gives 120.
  return int32_t(Player().GetGraduateSchoolData(int32_t(EGraduateSchoolType::QuickBattleTime))) * 60;
}

}  // namespace VelGame::GraduateSchool
