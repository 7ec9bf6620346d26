// The teams that a screen hands to a battle scene.
#pragma once
#include <map>
#include <vector>

#include "client/proto/msg.pb.h"

namespace VelGame {

struct TeamCampNum;

constexpr int32_t towerSlots = 6;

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
enum class EGameArenaType { Null, NorPVP, AdcPvp };  // the arena, the higher arena
struct ArenaFormationData {
  EGameArenaType arenaType = EGameArenaType::Null;
  int64_t opponentID = 0;
  int32_t revengeance = 0;  // 1: it is a revenge
  ArenaFormation playerDragons, enemyDragons;
};

// Who fights in that round, from 1, on the slots 0 to 2. These come from other players: one that this game
// doesn't know stays away, and levels and stars are kept within those that there are.
std::vector<BattleDragonInfo> GroupOf(const ArenaFormation& formation, int32_t round);
std::vector<int32_t> IdsOf(const std::vector<BattleDragonInfo>& team);
TeamCampNum CampsOf(const std::vector<int32_t>& ids);  // empty slots don't count

struct StorySetPlayerDragon {
  int32_t id = 0, star = 0, level = 0, index = 0;
};

}  // namespace VelGame
