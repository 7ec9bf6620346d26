#pragma once

#include "server/game.h"

namespace server {

// Takes a little dragon off the board.
void RemoveLittle(Game& game, const Msg::DragonPosEntity& place);

// Gives a super dragon a free place of the stage's team, and returns its cell. -1: it has one already, or
// none is free.
int JoinTeam(Game& game, int dragon);

}  // namespace server
