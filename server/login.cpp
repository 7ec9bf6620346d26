// Staying connected, bringing tables up to date, logging in.
#include <algorithm>
#include <cstdlib>

#include "server/rules.h"

namespace server {

// The client gives up a table after ten chunks, so a chunk is never less than an eighth of it.
static Msg::TableResponse NextChunk(const std::string& table, const Msg::Table& request) {
  Msg::TableResponse reply;
  reply.set_tablename(request.tablename());
  if (request.offset() < 0 || size_t(request.offset()) >= table.size()) return reply;
  reply.set_rlt(Msg::TableResponse::NeedUpdate);
  reply.set_bytedata(table.substr(request.offset(), std::max<size_t>(64 << 10, table.size() / 8 + 1)));
  reply.set_total(int(table.size()));
  return reply;
}

// That of the machine's locale, such as "pt_BR.UTF-8", if a player could choose it; else "World".
static std::string HomeCountry(Game& game) {
  std::string_view locale;
  for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"})
    if (const char* value = std::getenv(variable); value && locale.empty()) locale = value;
  for (const auto& country : game.tables.All<Config::country>().records())
    if (locale.substr(0, locale.find_first_of(".@")).ends_with("_" + country.id())) return country.id();
  return "ZZ";
}

// A login that tells of the idle chest's contents opens it. Until the tutorial shows the chest, they wait in
// it.
static bool SeesChest(Game& game) { return game.Player().guideid() > 13; }

void AddLoginRules(Rules& rules) {
  rules.OnNewPlayer([](Game& game) {
    auto& player = game.Player();
    player.set_id(1001);
    player.set_name("Player");
    player.set_region(HomeCountry(game));
    player.set_lv(1);
    player.set_gold(1000);
    player.set_gem(100);
  });

  rules.On<Msg::Ping>([](Game& game, const Msg::Ping& ping) {
    Msg::Pong pong;
    pong.set_sendtime(ping.sendtime());
    game.Push(pong);
  });
  rules.On<Msg::TestRequest>([](Game&, const Msg::TestRequest& request) {
    Msg::TestRequestResponse reply;
    reply.set_resid(request.reqid());
    return reply;
  });

  rules.On<Msg::TableVersion>([](Game& game, const Msg::TableVersion& held) {
    Msg::TableVersionResponse reply;
    for (const auto& table : held.tabledata())
      if (const int64_t version = game.tables.Version(table.tablename());
          version && version != table.tablever()) {
        *reply.add_tabledata() = table;
        reply.mutable_tabledata()->rbegin()->set_tablever(version);
      }
    return reply;
  });
  rules.On<Msg::Table>([](Game& game, const Msg::Table& request) {
    return NextChunk(game.tables.Bytes(request.tablename()), request);
  });

  // One machine has one player: every device plays the account of the data file.
  rules.On<Msg::DeviceLogin>([](Game& game, const Msg::DeviceLogin&) {
    Msg::DeviceLoginResponse reply;
    reply.set_playerid(game.Player().id());
    reply.set_channelret(1);
    return reply;
  });
  rules.On<Msg::PlayerLogin1>([](Game& game, const Msg::PlayerLogin1&) {
    Msg::PlayerLogin1Response reply;
    *reply.mutable_playerextinfo() = game.Extra();
    if (!SeesChest(game)) reply.mutable_playerextinfo()->clear_srbox();
    return reply;
  });
  rules.On<Msg::PlayerLogin2>([](Game& game, const Msg::PlayerLogin2&) {
    auto reply = game.Player();
    if (!SeesChest(game)) reply.clear_offlinereward();
    return reply;
  });
}

}  // namespace server
