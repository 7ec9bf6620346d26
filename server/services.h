#pragma once

#include "server/game.h"

namespace server {

// Puts a mail into the player's box and tells the client of it. Its attachments are pairs of item id and
// count.
void SendMail(Game& game, const std::string& title, const std::string& text,
              const std::vector<int>& items = {});

}  // namespace server
