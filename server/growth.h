#pragma once
#include "server/game.h"

namespace server {

// Of the copies that the player has; 0 for a dragon of which none is left.
int BestStar(Game& game, int64_t dragon);

// What an item of the graduate school, counted from 0, is worth at the player's level; 0 for an unknown one.
float LessonValue(Game& game, int index);

}  // namespace server
