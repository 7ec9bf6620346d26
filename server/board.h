#pragma once

#include "server/game.h"

namespace server {

// Takes a little dragon off the board.
void RemoveLittle(Game& game, const Msg::DragonPosEntity& place);

// Gives the super dragon that the result grants a free place of the stage's team, unless it has one.
void JoinTeam(Game& game, Msg::ItemExecRet& result);

}  // namespace server
