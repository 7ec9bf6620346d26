// Pictures, colours and names that screens pick by camp, quality, map or step.
#pragma once
#include "engine/scene/sprite.h"

namespace VelGame {

// One file, data/MyCfg/UICfg.json. Each list is in the order of what it is picked by.
class UICfg : public engine::Asset {
  ASSET(UICfg)
 public:
  // The scale at which one dragon's model is shown in the interface.
  class Scale3DDragon : public engine::Asset {
    ASSET(Scale3DDragon)
   public:
    int32_t id = 0;
    float scale = 1;
  };

  using Pictures = std::vector<engine::PictureName>;

  // By camp.
  Pictures dragonCampIco;
  std::vector<std::string> dragonCampName;  // text keys
  // 0: an empty star, 1: one of the first five, 2: one above them.
  Pictures dragonStarIco;
  // By quality.
  std::vector<engine::Colour> dragonQualityColor;
  std::vector<std::string> dragonQualityName;
  Pictures dragonQualityLight, dragonQualityBg1, dragonQualityBg2, dragonQualityBg3, dragonQualityBg4,
      dragonShardIcon1, dragonShardIcon2;
  // By merge step, from 0.
  Pictures mergeDragonItemBg, mergeDragonItemHead, mergeDragonItemCircle;
  std::vector<Scale3DDragon> scale3DImageList;
  // 0: a reward that can be claimed, 1: one that can't.
  std::vector<engine::Colour> BtnTextColor;
  // By map.
  Pictures mapOpenBg, mapCloseBg, mapFrameBg, mapCamp;
  std::vector<std::string> mapName;
  std::vector<engine::Colour> mapColor;
};

}  // namespace VelGame
