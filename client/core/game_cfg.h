// The game's fixed numbers.
#pragma once
#include <string_view>

#include "engine/objects/ref.h"

namespace VelGame {

class MemGameDefine;

struct GameCfg {
  // The shared tuning table; set when the game service starts.
  static inline engine::Ref<MemGameDefine> memDefine;

  // The client's version: sent at the version check, shown on the title, part of the names of downloaded
  // files.
  static inline int32_t main_version = 0;
  static inline int32_t minor_version = 10;
  static inline int32_t build_version = 2;

  static inline int32_t channelType = 1;     // sent at login
  static inline int32_t DefalutSeed = 100;   // start value of the egg button's seed
  static inline int32_t MaxDragonStep = 10;  // highest little-dragon step; a developer panel may lower it
  static inline int32_t ArenaDragonMaxCount = 9;

  // Start values: each reset of the tuning table overwrites them with its keys of the same meaning.
  static inline int32_t MaxSupDragonLevel = 800;
  static inline int32_t StageMaxLevel = 1000;
  static inline int32_t ShowAutoMergeCountGuideID = 14;  // the auto-merge counter shows above this guide step
  static inline int32_t UIQuestTipsLongTimeGuideID =
      16;  // above it the quest tip shows its first, longer sequence

  static constexpr int32_t MaxLitDragonID = 20;
  static constexpr int32_t MaxLitDragonLevel = 500;
  static constexpr int32_t MaxSupDragonStar = 10;
  static constexpr int32_t MinSupDragonStar = 3;
  static constexpr int32_t StageChapterStep = 10;
  static constexpr int32_t StageChapterBeginID = 1000;
  static constexpr int32_t MaxPlayerLevel = 10;
  static constexpr int32_t DragonStarLvStep = 5;
  static constexpr int32_t ItemGoldID = 1;
  static constexpr int32_t ItemGemID = 2;
  static constexpr int32_t ItemEggID = 13;
  static constexpr int32_t ItemGraduateCoin = 28;
  static constexpr int32_t ItemRandomMS = 37;
  static constexpr int32_t ItemDragonLvExp = 38;
  static constexpr int32_t ItemDragonBreakStone = 39;
  static constexpr int32_t ItemDragonQualityShard1 = 40;
  static constexpr int32_t ItemDragonQualityShard2 = 41;
  static constexpr int32_t ItemDragonQualityShard3 = 42;
  static constexpr int32_t ItemDynamicDS = 44;
  static constexpr int32_t PlayerDragonLevelMaxExp = 3;
  static constexpr int32_t GuideBeginStageStep = 7;
  static constexpr int32_t DragonBackMinLevel = 79;
  static constexpr int32_t UnLockAchievementMenuStageNum = 29;
  static constexpr int32_t UnLockDailyQuestMenuStageNum = 29;
  static constexpr int32_t UnLockMailMenuStageNum = 29;
  static constexpr int32_t UnLockDragonMenuStageNum = 9;
  static constexpr int32_t UnLockGraduateMenuStageNum = 19;
  static constexpr float PointDownLevelUpTime = 0.25f;
  static constexpr int32_t FBRewardDragonID = 22;
  static constexpr float MainSupDragonDeadTime = 15.0f;
  static constexpr int32_t ChallengeTowerLevelMax = 600;
  static constexpr std::string_view FirstGiftID = "android.firstgift";
  static constexpr std::string_view SevenDayGiftID = "android.sevendaygift";
  static constexpr std::string_view DailyFreeGiftID = "android.dailygift.free";
  static constexpr std::string_view MonthlyCardID = "android.monthlycard";
  static constexpr std::string_view BigMonthlyCardID = "android.bigmonthlycard";
  static constexpr int32_t SpliceDragonShardMaxNum = 60;
  static constexpr int32_t SmallDragonStepLimit = 10;
  static constexpr int32_t DragonStartBreakLv = 30;
  static constexpr int32_t DragonBreakIndexSkill1 = 1;
  static constexpr int32_t DragonBreakIndexSkill2 = 4;
  static constexpr int32_t DragonBreakIndexSkill3 = 10;
  static constexpr int32_t DragonBreakIndexSkill4 = 16;
  static constexpr int32_t DragonPropSkillBattle = 3001;
  static constexpr int32_t DragonPropSkillDefense = 3002;
  static constexpr int32_t DragonPropSkillBalance = 3003;
  static constexpr int32_t DragonLevelupStep = 3;
};

// Tags of scene objects.
struct GameTag {
  static constexpr std::string_view DragonNPC = "DragonNPC";
  static constexpr std::string_view DragonPlayer = "DragonPlayer";
  static constexpr std::string_view BulletNPC = "BulletNPC";
  static constexpr std::string_view BulletPlayer = "BulletPlayer";
};

}  // namespace VelGame
