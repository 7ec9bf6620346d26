// The player's four formations of the arena, and what may be said of other players' dragons.
#pragma once
#include <functional>

#include "client/data/formations.h"
#include "client/net/requests.h"

namespace VelGame::Arena {

enum class EArenaFormationType : int { Attack, Defense, HigherAttack, HigherDefense };
constexpr int32_t groupSize = 3, groups = 3;

// Groups count from 1, their slots from 0.
constexpr int32_t KeyOf(int32_t group, int32_t slot) { return groupSize * (group - 1) + slot + 1; }
// Of two with one index, the later counts.
ArenaFormation ByIndex(const google::protobuf::RepeatedPtrField<Msg::ArenaDragonEntity>& dragons);

ArenaFormation& Stored(EArenaFormationType type);
// How the player stands. The server may have chosen a team for him, which is stored.
Pending<Msg::ArenaPlayerInfoResponse> Standing();
struct Saved {
  bool defendsToo = false;      // an attack formation has become the defence, which was empty
  int32_t newDefensePower = 0;  // only for Defense
};
// Sends the filled slots, and stores what the server answers. done() is left out when it doesn't.
void Save(EArenaFormationType type, const ArenaFormation& formation, engine::Ref<engine::Entity> owner,
          std::function<void(Saved)> done);

int64_t Scrolls(bool isHigher);  // each pays for a fight when the free ones are used up
int32_t FreeFights(const Msg::ArenaPlayerInfoResponse& info, bool isHigher);

// These take any number that a server sends.
bool IsKnown(int64_t dragonID);  // as a dragon that players can have
// 0 for an unknown dragon. A star or break level of -1: the local player's.
int32_t PowerOf(int64_t dragonID, int32_t level, int32_t star = -1, int32_t breakLv = -1);
int64_t PowerOf(const ArenaFormation& formation);  // the player's own, of all its groups
// Another player's dragon, as it fights: with its own star, and the breaks of its level.
int32_t PowerOfAnothers(int64_t dragonID, int32_t level, int32_t star);
int32_t PossibleStar(int32_t star);

}  // namespace VelGame::Arena
