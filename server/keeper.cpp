/*
 * Loads the account when the keeper is made, stores it on request and turns what went wrong into
 * frames for the player. Three strings carry the state between the calls. While `unreadable_`
 * holds a reason, TurnAway refuses the device login and Store writes nothing. `unwritable_`
 * remembers a failed store until one succeeds, and `damageNote_` waits until NoteAfter can show
 * it.
 */
#include "server/keeper.h"

#include <algorithm>
#include <array>
#include <iostream>
#include <system_error>
#include <utility>

#include "client/proto/msg_type.pb.h"

namespace server {

static constexpr int secondsBetweenWarnings = 5 * 60;

Keeper::Keeper(Game& game, const std::filesystem::path& file) : game_(game), file_(file) { Load(); }

void Keeper::Load() {
  try {
    const auto found = file_.Load(game_.account);
    // Reached only when the read didn't throw, so a failed retry keeps a reason in place.
    unreadable_.clear();
    if (found == AccountFile::Found::previous)
      damageNote_ =
          "Your saved game was damaged, and its last good copy has taken over. Your very last move "
          "may be missing.";
    if (found == AccountFile::Found::damage)
      damageNote_ =
          "Your saved game was damaged and there is no good copy, so a new game has begun. The "
          "damaged file is kept in the game's folder.";
  } catch (const std::system_error& error) {
    std::cerr << "game server: can't read the account: " << error.what() << "\n";
    unreadable_ = error.code().message();
  }
}

std::optional<std::string> Keeper::TurnAway(int id) {
  if (id != Msg::TheDeviceLogin || unreadable_.empty()) return {};
  // If the file can be read this time, the reason is gone and the login goes on as usual.
  Load();
  if (unreadable_.empty()) return {};
  Msg::NoteServerInfo note;
  note.set_notetext("Your saved game can't be opened (" + unreadable_ +
                    "). It is left as it is. Let the game read and write its folder, then tap to try again.");
  Msg::DeviceLoginResponse refusal;
  refusal.set_ret(1);
  refusal.set_channelret(1);
  return Frame(refusal) + Frame(note);
}

bool Keeper::Store() {
  // An account that couldn't be read must not be overwritten with the one in memory.
  if (!unreadable_.empty()) return false;
  try {
    file_.Store(game_.account);
    unwritable_.clear();
  } catch (const std::system_error& error) {
    // Logged once for several failures in a row, since only a success clears the reason.
    if (unwritable_.empty()) std::cerr << "game server: can't store the account: " << error.what() << "\n";
    unwritable_ = error.code().message();
  }
  return unwritable_.empty();
}

std::string Keeper::NoteAfter(int id) {
  // The title and the loading screen drop such a note, so it waits until the player is seen at the board.
  constexpr std::array atTheBoard{Msg::TheHatchEgg, Msg::TheHatchCustomEgg, Msg::TheMergeDragon,
                                  Msg::TheMoveDragon, Msg::TheNextStageChapter};
  if (std::ranges::count(atTheBoard, id) == 0) return {};
  Msg::NotifyCloseServer note;  // without a time: nothing closes
  if (!damageNote_.empty()) {
    // Goes ahead of a warning about storing, and is emptied on the way so that it shows once.
    note.set_notetext(std::exchange(damageNote_, {}));
  } else if (!unwritable_.empty() && game_.Now() >= nextWarning_) {
    nextWarning_ = game_.Now() + secondsBetweenWarnings;
    note.set_notetext("Your progress can't be saved (" + unwritable_ +
                      "). Make room on the disk or let the game write to its folder before you quit.");
  } else {
    return {};
  }
  return Frame(note);
}

}  // namespace server
