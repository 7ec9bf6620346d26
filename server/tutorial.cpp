// The steps of the tutorial, their rewards, and the functions that open on the way.
#include <algorithm>

#include "server/rules.h"

namespace server {

// None unless the player is at that step: what comes twice, or out of turn, must neither pay nor move him.
static const Config::guide_step::Record* StepAtHand(Game& game, int id) {
  return id == game.Player().guideid() ? game.tables.Find<Config::guide_step>(id) : nullptr;
}

// On to the table's next row. Beyond the last one the tutorial is over, also if the table grows later.
static void MoveOn(Game& game) {
  constexpr int afterAllSteps = 1000000;
  auto& player = game.Player();
  const auto& steps = game.tables.All<Config::guide_step>().records();
  const auto next = std::ranges::find_if(steps, [&](auto& step) { return step.id() > player.guideid(); });
  player.set_guideid(next == steps.end() ? afterAllSteps : next->id());
  player.set_guidestate(0);
}

void AddTutorialRules(Rules& rules) {
  rules.OnNewPlayer([](Game& game) {
    MoveOn(game);
    game.Player().add_unlockfunctypes(Msg::EUFMergeBoard);  // the board itself; all else opens on the way
  });

  // A lesson leads on by itself, a quest when its reward is taken.
  rules.On<Msg::FinishGuide>([](Game& game, const Msg::FinishGuide& finished) {
    const auto* step = StepAtHand(game, finished.guidestepid());
    if (step && step->guaid_type() == Msg::Quest)
      game.Player().set_guidestate(1);
    else if (step)
      MoveOn(game);
  });
  rules.On<Msg::GetGuideReward>([](Game& game, const Msg::GetGuideReward& request) {
    const auto* step = StepAtHand(game, request.guidestepid());
    if (!step || game.Player().guidestate() == 0) throw Refused("TEXT_REFUSED");
    Msg::GetGuideRewardResponse reply;
    game.Give(reply.mutable_itemexecret(), {step->reward_item().begin(), step->reward_item().end()});
    MoveOn(game);
    reply.set_nextguidestepid(game.Player().guideid());
    return reply;
  });
  rules.On<Msg::NotifyUnlockFunc>([](Game& game, const Msg::NotifyUnlockFunc& unlocked) {
    auto& functions = *game.Player().mutable_unlockfunctypes();
    if (!std::count(functions.begin(), functions.end(), unlocked.functype()))
      functions.Add(unlocked.functype());
  });
}

}  // namespace server
