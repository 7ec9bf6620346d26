#pragma once

#include "server/game.h"

namespace server {

// The small scrolls of table merge_scroll need no activation: while none is active, one from the bag begins
// by itself, and the client is told. They follow each other in the table's order.
void BeginSmallScroll(Game& game);

}  // namespace server
