// The stages of the five maps: where the player stands, the bests, and what a win brings.
#include "server/rules.h"

namespace server {

static constexpr int kStep = 10;  // stages that the client asks for at once

void AddStageRules(Rules& rules) {
  rules.On<Msg::StageChapterStepInfo>([](Game& game, const Msg::StageChapterStepInfo& request) {
    Msg::StageChapterStepInfoResponse reply;
    reply.set_stageid(request.stageid());
    reply.set_beginstagenum(request.beginstagenum());
    reply.set_endstagenum(request.beginstagenum() + kStep - 1);
    const int map = request.stageid() / 1000;
    const auto& bests = game.Player().mapmaxstagenum();
    for (int stage = 0; stage < kStep; ++stage) {
      const auto& times = game.account.besttimes();
      const auto best = times.find(map * 100000 + request.beginstagenum() + stage);
      reply.add_times(best == times.end() ? -1 : best->second);
      reply.add_stageloots();
      reply.add_firstclearloots();
    }
    reply.set_maxstagenum(map >= 1 && map <= bests.size() ? bests[map - 1] : -1);
    reply.set_playermaxstagenum(bests.empty() ? -1 : *std::max_element(bests.begin(), bests.end()));
    return reply;
  });
}

}  // namespace server
