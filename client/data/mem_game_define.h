#pragma once
#include <map>

#include "client/config/cfg_mgr.h"
#include "client/core/mem_table.h"
#include "client/proto/msg.pb.h"

namespace VelGame {

// The game's tuning values, by name, from the table game_define. Everyone reaches it as GameCfg::memDefine. A
// number that is missing or is none reads as -1.
class MemGameDefine : public MemTableBase {
  COMPONENT(MemGameDefine)
 public:
  using Texts = std::vector<std::string>;

  void ResetData();  // after every change of the tables; also renews the limits that GameCfg keeps

  std::string GetValue(std::string_view key) const;
  int32_t GetValueToInt(std::string_view key) const;
  float GetValueToFloat(std::string_view key) const;

  int32_t GetSevenDayGuideStageNum() const { return GetValueToInt("SevenDayStageNum"); }
  int32_t GetPowerMSNum() const { return GetValueToInt("PowerMSNum"); }

  // Seconds between two automatic merges, the same while counted merges are left, between two hatches.
  float GetAutoMergeGCD() const { return GetValueToFloat("AutoMergeGCD"); }
  float GetAutoMergeADCD() const { return GetValueToFloat("AutoMergeADCD"); }
  float GetAutoHatchCD() const { return GetValueToFloat("AutoHatchCD"); }

  // The meter that taps fill and time drains.
  int32_t GetMaxClickSpeed() const { return GetValueToInt("MaxClickSpeed"); }
  int32_t GetAddClickSpeed() const { return GetValueToInt("AddClickSpeed"); }
  int32_t GetSubClickSpeed(int32_t index) const;
  int32_t GetStepClickSpeed(int32_t index) const;
  float GetClickSpeedFireScale() const { return GetValueToFloat("ClickSpeedFireScale"); }
  float GetClickSpeedFireFix() const { return GetValueToFloat("ClickSpeedFireFix"); }

  Texts GetAdRewardList() const;
  Texts AdRandomAry(int32_t listType) const;
  int32_t GetAdRandomResetTime() const { return GetValueToInt("AdRandomResetTime"); }
  int32_t GetAdRandomShowTime() const { return GetValueToInt("AdRandomShowTime"); }

  // Leaves both as they are for a shop that has no resets.
  void GetShopResetMaxCnt(int32_t shopType, int32_t& maxCount, int32_t& resetPrice) const;

  int32_t GetCloseGuideMergeDragonID() const { return GetValueToInt("CloseGuideMergeDragonID"); }
  int32_t GetGoldDragonCost() const { return GetValueToInt("GoldDragonCostNum"); }
  int32_t GetAddAutoMergeGem() const { return GetValueToInt("AddAutoMergeGem"); }
  int32_t GetAddAutoMergeCount() const { return GetValueToInt("AddAutoMergeCount"); }
  int32_t GetAddAutoMergeEgg() const { return GetValueToInt("AddAutoMergeEgg"); }

 private:
  std::map<std::string, std::string, std::less<>> dicData_;
};

}  // namespace VelGame
