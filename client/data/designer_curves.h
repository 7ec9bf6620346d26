#pragma once
#include "engine/objects/object.h"

namespace VelGame {

// A designer's curves for the base stats. While debugMode is on, the formulas use them in place of the
// tables.
struct DesignerCurves {
  static inline engine::Ref<DesignerCurves> current;  // none in the game as it ships
  virtual ~DesignerCurves() = default;

  struct CustomLevelData : engine::Asset {
    ASSET(CustomLevelData)
   public:
    int32_t level = 0, hp = 0, dps = 0;
  };

  bool debugMode = true;

  float npcDragonHpK1 = 1, npcDragonHpK2 = 20, npcDragonHpK3 = 0.0014f;
  float npcDragonDPSK1 = 3, npcDragonDPSK2 = 1.2f, npcDragonDPSK3 = 0.000076f;
  float npcDragonArmorSmallK1 = 15, npcDragonArmorSmallK2 = 0.14f;
  float npcDragonArmorNormalK1 = 20, npcDragonArmorNormalK2 = 0.15f;
  float npcDragonArmorBigK1 = 30, npcDragonArmorBigK2 = 0.15f;
  float npcDragonArmorBossK1 = 1400, npcDragonArmorBossK2 = 50, npcDragonArmorBossK3 = 0.15f;
  float playerHeroDragonDPSK1 = 340, playerHeroDragonDPSK2 = 30, playerHeroDragonDPSK3 = 0.015f,
        playerHeroDragonDPSK4 = 0.0000177f;
  float playerHeroDragonHPK1 = 8122, playerHeroDragonHPK2 = 400, playerHeroDragonHPK3 = 0.15f,
        playerHeroDragonHPK4 = 0.00018f;
  float playerHeroDragonArmorK1 = 653, playerHeroDragonArmorK2 = 10.4f, playerHeroDragonArmorK3 = 0.0083f;

  std::vector<float> topTenPlayerDragonHp, topTenPlayerDragonDPS;  // little dragons, by step
  std::vector<CustomLevelData> customLevelDataList;                // enemies of single stages
  std::map<int32_t, CustomLevelData> customLevelDataDic;           // the same, by level

  void InitCustomLevelDataDic() {
    if (customLevelDataList.empty()) return;
    customLevelDataDic.clear();
    for (auto& custom : customLevelDataList)
      if (!customLevelDataDic.emplace(custom.level, custom).second)
        engine::Log::Error("customLevelDataList has level " + std::to_string(custom.level) +
                           " twice: remove one");
  }
  const CustomLevelData* CustomLevel(int32_t level) const {
    const auto found = customLevelDataDic.find(level);
    return found == customLevelDataDic.end() ? nullptr : &found->second;
  }
};

}  // namespace VelGame
