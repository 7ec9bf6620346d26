#pragma once
#include <vector>

#include "server/game.h"

namespace balance {

struct Fighter {
  double dps = 0, hp = 0, armor = 0;
  int camp = 0;
};
using Team = std::vector<Fighter>;

struct Outcome {
  bool won = false;
  double seconds = 0;
};

// Fights, coarsely: strength and waves are those of the tables, but aiming and dodging are replaced by fixed
// shares of hits, which tests/balance holds against real fights. Of the game it reads only tables and chance.
class Fights {
 public:
  explicit Fights(server::Game& game) : game_(game), tables_(game.tables) {}

  Fighter Little(int step);
  // With its stars and its blood's skill. `breakLevel` is that of the next break; 0: as the level implies.
  Fighter Super(int id, int level, int star, int breakLevel = 0);
  // With what the pattern of their camps adds.
  static Team WithAura(Team team);
  // How a player judges a team before the fight: by damage, health and who preys on whom.
  static double Power(const Team& team, const Team& against);
  Team Guards(int floor);  // none above the top

  Outcome Stage(Team team, int stage);  // stages count from 1
  Outcome Floor(const Team& team, int floor);
  Outcome Duel(Team team, Team other);

 private:
  int WaveSet(int stage);
  Fighter Enemy(int stage, int group);  // with the damage that meets a target

  server::Game& game_;
  server::Tables& tables_;
};

}  // namespace balance
