#pragma once

#include "server/game.h"

namespace server {

// Takes a little dragon off the board.
void RemoveLittle(Game& game, const Msg::DragonPosEntity& place);

}  // namespace server
