// Pictures, colours and names that screens pick by camp, quality, map or step.
#pragma once
#include "engine/objects/fields.h"

namespace VelGame {

// The scale at which one dragon's model is shown in the interface.
class Scale3DDragon : public engine::Asset {
  ASSET(Scale3DDragon)
 public:
  int32_t id = 0;
  float scale = 1;
};

// One file, data/MyCfg/UICfg.json. Each list is in the order of what it is picked by.
class UICfg : public engine::Asset {
  ASSET(UICfg)
 public:
  // By camp.
  std::vector<std::string> dragonCampIco, dragonCampName;
  // 0: an empty star, 1: one of the first five, 2: one above them.
  std::vector<std::string> dragonStarIco;
  // By quality.
  std::vector<engine::Colour> dragonQualityColor;
  std::vector<std::string> dragonQualityName, dragonQualityLight, dragonQualityBg1, dragonQualityBg2,
      dragonQualityBg3, dragonQualityBg4, dragonShardIcon1, dragonShardIcon2;
  // By merge step, from 0.
  std::vector<std::string> mergeDragonItemBg, mergeDragonItemHead, mergeDragonItemCircle;
  std::vector<Scale3DDragon> scale3DImageList;
  // 0: a reward that can be claimed, 1: one that can't.
  std::vector<engine::Colour> BtnTextColor;
  // By map.
  std::vector<std::string> mapOpenBg, mapCloseBg, mapFrameBg, mapCamp, mapName;
  std::vector<engine::Colour> mapColor;
};

}  // namespace VelGame
