// The steps of the tutorial, their rewards, and the functions that open on the way.
#include <algorithm>

#include "server/rules.h"

namespace server {

static constexpr int afterAllSteps = 1000000;

// The id that follows a step's.
static int After(int step) { return std::min(step, afterAllSteps - 1) + 1; }

void AddTutorialRules(Rules& rules) {
  // No tutorial yet: the step lies above the last one, and every function is open. The mark of the used-up
  // free rename counts as a function, too, and is left out.
  rules.OnNewPlayer([](Game& game) {
    game.Player().set_guideid(afterAllSteps);
    for (int function = 0; function < Msg::EUFCount; ++function)
      if (function != Msg::EUFChangePlayerName) game.Player().add_unlockfunctypes(function);
  });

  // A masked step leads on by itself, a quest when its reward is taken.
  rules.On<Msg::FinishGuide>([](Game& game, const Msg::FinishGuide& finished) {
    const auto* step = game.tables.Find<Config::guide_step>(finished.guidestepid());
    const bool quest = step && step->guaid_type() == Msg::Quest;
    game.Player().set_guideid(quest ? finished.guidestepid() : After(finished.guidestepid()));
    game.Player().set_guidestate(quest);
  });
  rules.On<Msg::GetGuideReward>([](Game& game, const Msg::GetGuideReward& request) {
    Msg::GetGuideRewardResponse reply;
    if (const auto* step = game.tables.Find<Config::guide_step>(request.guidestepid()))
      game.Give(reply.mutable_itemexecret(), {step->reward_item().begin(), step->reward_item().end()});
    reply.set_nextguidestepid(After(request.guidestepid()));
    game.Player().set_guideid(reply.nextguidestepid());
    game.Player().set_guidestate(0);
    return reply;
  });
  rules.On<Msg::NotifyUnlockFunc>([](Game& game, const Msg::NotifyUnlockFunc& unlocked) {
    auto& functions = *game.Player().mutable_unlockfunctypes();
    if (!std::count(functions.begin(), functions.end(), unlocked.functype()))
      functions.Add(unlocked.functype());
  });
}

}  // namespace server
