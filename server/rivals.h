// The other players of the arena and the rankings: the rows of table robot. Nothing of them is stored; how
// they stand follows from the day.
#pragma once

#include <algorithm>

#include "server/game.h"

namespace server {

using Rival = Config::robot::Record;
using Formation = google::protobuf::RepeatedPtrField<Msg::ArenaDragonEntity>;

int64_t PlayerIdOf(const Rival& rival);
const Rival* RivalOf(Game& game, int64_t player);  // null for any other id
Formation TeamOf(const Rival& rival, bool higher);
Formation StageTeamOf(const Rival& rival);  // the six that he takes to the stages and the tower
// From 0 to below - 1, and always the same for one rival and occasion.
int Luck(const Rival& rival, int64_t occasion, int below);

// With the level and the best star that the player has of it; the star is 0 when he has none.
Msg::ArenaDragonEntity OwnDragon(Game& game, int64_t id);
// The very figure that the client shows. The player's own dragons count with the breaks that he has paid for,
// all others with those of their level.
enum class Whose { own, anothers };
int Power(Game& game, const Formation& team, Whose whose = Whose::anothers);

// From 1; -1 when the player isn't in it.
template <class List>
int RankOf(const List& ranking, int64_t player) {
  const auto found = std::ranges::find_if(ranking, [&](const auto& one) { return one.id() == player; });
  return found == ranking.end() ? -1 : int(found - ranking.begin()) + 1;
}

// Tells each how many places he has gained.
template <class List>
List WithChanges(List ranking, const List& before) {
  for (int rank = 1; auto& one : ranking) {
    if (const int old = RankOf(before, one.id()); old > 0) one.set_change(old - rank);
    ++rank;
  }
  return ranking;
}

}  // namespace server
