// The accounts that the scripted player enters with, and what the client knows of them.
#pragma once
#include <map>
#include <string>

namespace server {
class Account;
struct Game;
}  // namespace server

namespace VelGame {

void EndTutorial(server::Game& game);  // and unlock every function
void MakeRich(server::Game& game);
// No time has passed for the idle-reward box and the stages.
void ForgetAbsence(server::Game& game);

// All that the player owns, as the running client holds it.
class Holdings {
 public:
  static Holdings OfClient();
  // The part of it that neither time nor a login changes, and the same part of what the server keeps.
  Holdings Valuables() const;
  static Holdings ValuablesOf(const server::Account& account);
  void Forget(const std::string& what) { counts_.erase(what); }
  // A line for each thing that differs. What grows back with time may have grown a little.
  std::string ChangesTo(const Holdings& later) const;

 private:
  std::map<std::string, int64_t> counts_;  // what is missing counts 0
};

}  // namespace VelGame
