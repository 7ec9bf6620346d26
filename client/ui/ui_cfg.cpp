/*
 * Names the members of UICfg and of its Scale3DDragon entries to the engine's FIELDS macro; there
 * is no other logic here.
 */
#include "client/ui/ui_cfg.h"

namespace VelGame {

FIELDS(UICfg::Scale3DDragon, id, scale)
FIELDS(UICfg, dragonCampIco, dragonCampName, dragonStarIco, dragonQualityColor, dragonQualityName,
       dragonQualityLight, dragonQualityBg1, dragonQualityBg2, dragonQualityBg3, dragonQualityBg4,
       dragonShardIcon1, dragonShardIcon2, mergeDragonItemBg, mergeDragonItemHead, mergeDragonItemCircle,
       scale3DImageList, BtnTextColor, mapOpenBg, mapCloseBg, mapFrameBg, mapCamp, mapName, mapColor)

}  // namespace VelGame
