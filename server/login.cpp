// Staying connected, bringing tables up to date, logging in.
#include <algorithm>

#include "server/rules.h"

namespace server {

/// The client gives up a table after ten chunks, so a chunk is never less than an eighth of it.
static Msg::TableResponse NextChunk(const std::string& table, const Msg::Table& request) {
  Msg::TableResponse reply;
  reply.set_tablename(request.tablename());
  if (request.offset() < 0 || size_t(request.offset()) >= table.size()) return reply;
  reply.set_rlt(Msg::TableResponse::NeedUpdate);
  reply.set_bytedata(table.substr(request.offset(), std::max<size_t>(64 << 10, table.size() / 8 + 1)));
  reply.set_total(int(table.size()));
  return reply;
}

void AddLoginRules(Rules& rules) {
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
    GrowEggs(game);
    FillBox(game);
    Msg::PlayerLogin1Response reply;
    *reply.mutable_playerextinfo() = game.Extra();
    return reply;
  });
  rules.On<Msg::PlayerLogin2>([](Game& game, const Msg::PlayerLogin2&) {
    auto& player = game.Player();
    // Gold in the box is what makes the client show how the player fared while away.
    auto& away = *player.mutable_offlinereward();
    away.Clear();
    away.set_offstagenum(player.stagechapternum());
    away.set_nowstagenum(player.stagechapternum());
    for (const auto& item : game.Extra().srbox().items())
      if (item.id() == kGold) away.set_nowgoldnum(item.num());

    const auto& mails = game.account.mails();
    player.set_newmailnum(int32_t(
        std::count_if(mails.begin(), mails.end(), [](const auto& mail) { return mail.readstate() == 0; })));
    player.set_hasachievement(WaitingAchievements(game));
    player.set_hasdailyquest(WaitingTasks(game));
    FillCatalogue(game);
    return player;
  });
}

}  // namespace server
