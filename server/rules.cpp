#include "server/rules.h"

#include <iostream>

namespace server {

Rules::Rules() {
  for (auto* add : {AddLoginRules, AddBoardRules, AddStageRules, AddGrowthRules, AddScrollRules,
                    AddServiceRules, AddTutorialRules, AddShopRules, AddAdvertRules, AddPurchaseRules,
                    AddTowerRules, AddArenaRules, AddRankingRules})
    add(*this);
}

void Rules::BeginAnew(Game& game) const {
  game.account.Clear();
  for (const auto& step : newPlayer_) step(game);
  BeginDay(game);
}

void Rules::BeginDay(Game& game) const {
  const int64_t day = game.Now() / secondsOfDay, last = game.account.today().day();
  // A clock may be wrong, and then be set right. Who has had tomorrow already gets neither day a second time.
  if (day == last || day == last - 1) return;
  game.account.mutable_today()->Clear();
  game.account.mutable_today()->set_day(day);
  for (const auto& step : newDay_) step(game);
}

// The reply of a request is the next message of the schema and bears the request's name.
static const google::protobuf::Descriptor* ReplyOf(int id) {
  const auto* schema = Msg::Ping::descriptor()->file();
  if (id + 1 >= schema->message_type_count()) return nullptr;
  const auto* next = schema->message_type(id + 1);
  return next->name() == schema->message_type(id)->name() + "Response" ? next : nullptr;
}

std::string Rules::Answer(Game& game, int id, const std::string& content) const {
  const auto* schema = Msg::Ping::descriptor()->file();
  if (id >= schema->message_type_count()) {
    std::cerr << "game server: there is no message " << id << "\n";
    return {};
  }
  game.littleGiven = 0;
  try {
    BeginDay(game);
    if (id == Msg::PlayerLogin1::descriptor()->index())
      for (const auto& step : login_) step(game);
    // These two come before the login, which wants to know how long the player was away.
    if (id != Msg::Ping::descriptor()->index() && id != Msg::DeviceLogin::descriptor()->index())
      game.account.set_lastseenminute(game.Now() / 60);
    if (auto rule = rules_.find(id); rule != rules_.end()) return rule->second(game, content);
  } catch (const Refused& refused) {
    Msg::OprateFailed failed;
    failed.set_msgid(id);
    failed.set_msgname(schema->message_type(id)->name());
    failed.set_errcode(refused.what());
    return Frame(failed);
  }
  const auto* reply = ReplyOf(id);
  if (!reply) return {};
  return Frame(*google::protobuf::MessageFactory::generated_factory()->GetPrototype(reply));
}

}  // namespace server
