#pragma once

#include <functional>
#include <random>
#include <stdexcept>
#include <string>
#include <vector>

#include "client/config/config.pb.h"
#include "client/proto/msg.pb.h"
#include "server/account.pb.h"
#include "server/tables.h"

namespace server {

// A message as it travels: length, id, content.
std::string Frame(const google::protobuf::Message& message);

// Thrown by a rule that turns a request down. The player reads the text of this key.
struct Refused : std::runtime_error {
  using std::runtime_error::runtime_error;
};

constexpr int secondsOfDay = 24 * 60 * 60;
constexpr int topDragonLevel = 800;

// Items that several subjects name.
enum ItemId {
  goldItem = 1,
  gemItem = 2,
  playerExpItem = 3,
  eggItem = 13,
  graduateCoinItem = 28,
  drawScrollItem = 37,
  dragonExpItem = 38,
  breakStoneItem = 39,
  arenaScrollItem = 52,
  higherArenaScrollItem = 53
};

// What achievements and daily tasks count: the ids of tables achievement_rewards and daily_task_rewards.
enum class Deed {
  hatch = 1,
  merge,
  levelUp,
  stageReturn,
  stageWin,
  towerFight,
  arenaFight,
  scrollDraw,
  superDragon
};

using Results = google::protobuf::RepeatedPtrField<Msg::ItemExecRet>;

// All whole numbers of a table's text, whatever stands between them.
std::vector<int> Numbers(const std::string& text);

// What the rules work on: the account, the tables, the time, and the messages to send besides the reply.
// It holds only what many subjects need; all else is a function of the game in its subject's file.
struct Game {
  Game(std::filesystem::path tableFolder, std::function<double()> seconds);

  Account account;
  Tables tables;
  std::function<double()> clock;  // seconds since 1970
  std::mt19937 random{std::random_device{}()};
  std::string pushes;   // frames that go out behind the reply
  int littleGiven = 0;  // places on the board that the reply takes up; the client reports them one by one

  Msg::PlayerLogin2Response& Player() { return *account.mutable_player(); }
  Msg::PlayerExtendInfo& Extra() { return *account.mutable_extra(); }
  int64_t Now() const { return int64_t(clock()); }
  int Random(int below) { return std::uniform_int_distribution(0, below - 1)(random); }
  void Push(const google::protobuf::Message& message) { pushes += Frame(message); }

  // Scrolls and shards of one dragon carry its id as `dragon`; for all other items it is 0.

  // Gives an item and returns what the client has to do about it: things to hold go into the bag, all others
  // take effect.
  Msg::ItemExecRet Give(int item, int64_t num, int dragon = 0);
  // The same for pairs of item id and count.
  void Give(Results* results, const std::vector<int>& pairs);
  // Lets an item take effect, whether it was held or not. A super dragon joins the stage's team when a place
  // is free.
  Msg::ItemExecRet Use(int item, int64_t num, int dragon = 0, bool joinsTeam = true);
  // Takes the price of something. Refused when the player has less.
  Msg::ItemExecRet Charge(int item, int64_t num);

  // How many of an item lie in the bag.
  int Held(int item, int dragon = 0);
  // Changes that number; a stack that falls to 0 leaves the bag.
  void ChangeHeld(int item, int change, int dragon = 0);
  // The first item of a kind, or 0.
  int ItemOfKind(Msg::EItemType kind);

  // Changes how many copies of a dragon the player owns at this star.
  void ChangeDragons(int64_t id, int star, int change);
  // A super dragon by the weights of the loot table; of one quality, when it is above 0.
  int PickSuperDragon(int quality = 0);

  // The highest ever won on any map; -1: none.
  int64_t BestStage();
  // What a win of this stage brings, as pairs of item id and count; the first win brings its own besides.
  // Maps count from 1, stages from 0.
  std::vector<int> WinLoot(int map, int stage);
  std::vector<int> FirstWinLoot(int map, int stage);
  // What ten minutes away and a win of a quick battle bring there. A boss pays only who beats him: before him
  // they bring what the stage before him does.
  std::vector<int> IdleLoot(int map, int stage);

  // Counts towards achievements and daily tasks.
  void Did(Deed deed, int times = 1);
};

}  // namespace server
