#pragma once

#include <functional>
#include <map>
#include <string>

#include "server/game.h"

namespace server {

/// What the server does for each message of the client. A request without a rule of its own gets an empty
/// reply, a one-way message without one is accepted.
class Rules {
 public:
  /// The standard rules of all messages.
  Rules();

  /// Sets the rule of one message: a function of the game and the message that returns the reply, or nothing
  /// for a one-way message.
  template <class Message, class Rule>
  void On(Rule rule) {
    rules_[Message::descriptor()->index()] = [rule](Game& game, const std::string& content) -> std::string {
      Message message;
      if (!message.ParseFromString(content)) throw Refused("TEXT_NET_ERROR");
      if constexpr (std::is_void_v<decltype(rule(game, message))>) {
        rule(game, message);
        return {};
      } else {
        return Frame(rule(game, message));
      }
    };
  }

  /// The frame that answers a message, empty for a one-way message.
  std::string Answer(Game& game, int id, const std::string& content) const;

 private:
  std::map<int, std::function<std::string(Game&, const std::string&)>> rules_;
};

// The rules by subject, each group in the file of its name.
void AddLoginRules(Rules& rules);
void AddBoardRules(Rules& rules);
void AddStageRules(Rules& rules);
void AddGrowthRules(Rules& rules);
void AddServiceRules(Rules& rules);
void AddShopRules(Rules& rules);
void AddArenaRules(Rules& rules);

/// Adds the eggs and hatch charges that have grown back while the player was away.
void GrowEggs(Game& game);
/// Takes a little dragon off the board.
void RemoveLittle(Game& game, const Msg::DragonPosEntity& place);
/// Brings the idle-reward box up to the present.
Msg::SaveRewardBox& FillBox(Game& game);
/// Rewards that can be taken now.
int WaitingAchievements(Game& game);
int WaitingTasks(Game& game);
/// Puts the purchase catalogue into the login snapshot.
void FillCatalogue(Game& game);

}  // namespace server
