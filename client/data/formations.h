// The teams that a screen hands to a battle scene.
#pragma once
#include <map>
#include <vector>

#include "client/proto/msg.pb.h"

namespace VelGame {

struct BattleDragonInfo {
  int32_t index = 0;  // slot
  int32_t id = -1;    // below 1: empty
  int32_t level = 0, star = 0;
  int32_t breakLv = -1;  // -1: the one that the level implies
};

struct ChallengeTowerData {
  int32_t challengeLevel = 0;
  std::vector<BattleDragonInfo> playerCfg, enemyCfg;
};

// By slot: 1 to 3 in the arena, 1 to 9 in the higher arena, three for each of its rounds.
using ArenaFormation = std::map<int32_t, Msg::ArenaDragonEntity>;
struct ArenaFormationData {
  ArenaFormation playerDragons, enemyDragons;
};

struct StorySetPlayerDragon {
  int32_t id = 0, star = 0, level = 0, index = 0;
};

}  // namespace VelGame
