#pragma once
#include "server/game.h"

namespace server {

// What an item of the graduate school, counted from 0, is worth at the player's level; 0 for an unknown one.
float LessonValue(Game& game, int index);

}  // namespace server
