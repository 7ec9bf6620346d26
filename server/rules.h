#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "server/game.h"

namespace server {

// What the server does for each message of the client. A request without a rule of its own gets an empty
// reply, a one-way message without one is accepted.
class Rules {
 public:
  // The standard rules of all messages.
  Rules();

  // Sets the rule of one message: a function of the game and the message that returns the reply, or nothing
  // for a one-way message.
  template <class Message, class Rule>
  void On(Rule rule) {
    rules_[Message::descriptor()->index()] = [rule](Game& game, const std::string& content) -> std::string {
      Message message;
      if (!message.ParseFromString(content)) throw Refused("TEXT_REFUSED");
      if constexpr (std::is_void_v<decltype(rule(game, message))>) {
        rule(game, message);
        return {};
      } else {
        return Frame(rule(game, message));
      }
    };
  }

  bool Has(int id) const { return rules_.contains(id); }

  // A subject's share in setting up a new player, in beginning a day (UTC; `today` is cleared already), and
  // in bringing the two snapshots up to date for a login.
  using Step = std::function<void(Game&)>;
  void OnNewPlayer(Step step) { newPlayer_.push_back(std::move(step)); }
  void OnNewDay(Step step) { newDay_.push_back(std::move(step)); }
  void OnLogin(Step step) { login_.push_back(std::move(step)); }

  // Puts a new player into the account.
  void BeginAnew(Game& game) const;
  // The frame that answers a message, empty for a one-way message.
  std::string Answer(Game& game, int id, const std::string& content) const;

 private:
  void BeginDay(Game& game) const;

  std::map<int, std::function<std::string(Game&, const std::string&)>> rules_;
  std::vector<Step> newPlayer_, newDay_, login_;
};

// The rules by subject, each group in the file of its name. What a subject offers to the others is in a
// header of that name, such as board.h.
void AddLoginRules(Rules& rules);
void AddBoardRules(Rules& rules);
void AddStageRules(Rules& rules);
void AddGrowthRules(Rules& rules);
void AddScrollRules(Rules& rules);
void AddServiceRules(Rules& rules);
void AddTutorialRules(Rules& rules);
void AddShopRules(Rules& rules);
void AddAdvertRules(Rules& rules);
void AddPurchaseRules(Rules& rules);
void AddTowerRules(Rules& rules);
void AddArenaRules(Rules& rules);
void AddRankingRules(Rules& rules);

}  // namespace server
