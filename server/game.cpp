#include "server/game.h"

#include "client/config/config.pb.h"

namespace server {

std::string Frame(const google::protobuf::Message& message) {
  const std::string content = message.SerializeAsString();
  const size_t length = content.size() + 2;
  const int id = message.GetDescriptor()->index();
  std::string frame;
  for (int shift = 0; shift < 32; shift += 8) frame += char(length >> shift);
  frame += char(id);
  frame += char(id >> 8);
  return frame + content;
}

Game::Game(std::filesystem::path tableFolder, std::function<double()> seconds)
    : tables(std::move(tableFolder)), clock(std::move(seconds)) {
  BeginAnew();
}

void Game::BeginAnew() {
  account.Clear();
  auto& player = Player();
  player.set_id(1001);
  player.set_name("Player");
  player.set_region("CN");
  player.set_lv(1);
  player.set_gold(1000);
  player.set_gem(100);
  player.set_maxlitdragonnum(12);
  player.set_maxsupdragonnum(6);
  player.set_nowhatcheggnm(100);
  player.set_maxhatcheggnum(100);
  player.set_hatcheggcd(2);
  player.set_nowegg(200);
  player.set_maxegg(200);
  player.set_eggcd(2);
  player.set_stagechapterid(1000);
  for (int map = 0; map < 5; ++map) player.add_mapmaxstagenum(-1);
  // No tutorial: the step lies above the last one, and all functions are open but the mark of the used-up
  // free rename.
  player.set_guideid(1000000);
  for (int function = 0; function < Msg::EUFCount; ++function)
    if (function != Msg::EUFChangePlayerName) player.add_unlockfunctypes(function);
  player.mutable_offlinereward();
  player.mutable_iapinfores();
  player.mutable_loginres();
  for (int step = 0; step < 10; ++step) player.add_mergejumpstate(0);
  for (const auto& item : tables.All<Config::graduate>().records())
    player.add_graduateschool()->set_lock(item.unlockcondition() > 0);
  player.set_smalldragonlimit(10);
  player.set_automergesmalldragonlimit(1);
  player.set_quickbattlecount(1);
  player.set_challengetowerlevel(1);
  player.set_dragonlvexp(100);
  player.set_dragonbreakstone(0);
}

}  // namespace server
