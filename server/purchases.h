#pragma once

#include "client/proto/grant.pb.h"
#include "server/game.h"

namespace server {

// Gives what was bought, or a free gift, and notes it in the player's orders. A receipt counts once. There is
// no store to ask whether it is real: the only one that this server works with takes no money.
Grant::Verdict GrantPurchase(Game& game, const Grant::Claim& claim);

}  // namespace server
