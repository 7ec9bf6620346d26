#pragma once

#include <optional>

#include "server/account_file.h"
#include "server/game.h"

namespace server {

// Keeps a game's account in its file, and tells the player on the screen whatever goes wrong with that.
class Keeper {
 public:
  // Loads the account; the game keeps the one it has when there is none.
  Keeper(Game& game, const std::filesystem::path& file);

  // While the file can't be read nobody is let in, and each login tries it again: the frames that turn this
  // message away, or none.
  std::optional<std::string> TurnAway(int id);
  bool Store();  // false: the disk lacks the newest change
  // The frame of a waiting note, when this message comes from a scene that shows notes; else empty.
  std::string NoteAfter(int id);

 private:
  void Load();

  Game& game_;
  AccountFile file_;
  std::string unreadable_, unwritable_;  // why; empty while all is well
  std::string damageNote_;               // not shown yet
  int64_t nextWarning_ = 0;              // of `unwritable_`, by the game's clock
};

}  // namespace server
