// What watching an advert brings.
#include <algorithm>
#include <array>

#include "server/rules.h"

namespace server {

// Gives the rewards of an advert, each written as item, count and dragon.
static void GiveAdvert(Game& game, Results* results, const std::string& rewards) {
  const auto numbers = Numbers(rewards);
  for (size_t i = 0; i + 2 < numbers.size(); i += 3)
    *results->Add() = game.Give(numbers[i], numbers[i + 1], std::max(0, numbers[i + 2]));
}

static std::vector<std::string> Split(const std::string& text, char separator) {
  std::vector<std::string> parts;
  for (size_t begin = 0; begin < text.size();) {
    const size_t end = std::min(text.find(separator, begin), text.size());
    if (end > begin) parts.push_back(text.substr(begin, end - begin));
    begin = end + 1;
  }
  return parts;
}

void AddAdvertRules(Rules& rules) {
  // Only a login tells the client where it stands in the list. So the list that it shows holds past
  // midnight, and the day's first login begins the next.
  rules.OnNewPlayer([](Game& game) { game.account.set_advertday(game.Now() / secondsOfDay); });
  rules.OnLogin([](Game& game) {
    const int64_t today = game.account.today().day();
    if (game.account.advertday() == today) return;
    game.account.set_advertday(today);
    game.Player().set_adsindex(0);
  });

  rules.On<Msg::MsgAdsView>([](Game& game, const Msg::MsgAdsView&) {
    const auto rewards = Split(game.tables.Text("AdRewardList"), ';');
    auto& player = game.Player();
    if (player.adsindex() >= int(rewards.size())) throw Refused("TEXT_REFUSED");
    Msg::MsgAdsViewResponse reply;
    GiveAdvert(game, reply.mutable_execret(), rewards[size_t(player.adsindex())]);
    player.set_adsindex(player.adsindex() + 1);
    return reply;
  });
  rules.On<Msg::MsgAdsRadomView>([](Game& game, const Msg::MsgAdsRadomView& request) {
    std::array<std::vector<std::string>, 3> lists;
    for (size_t i = 0; i < lists.size(); ++i)
      lists[i] = Split(game.tables.Text("AdRandom" + std::string(1, char('A' + i))), ',');
    Msg::MsgAdsRadomViewResponse reply;
    reply.set_isonlyrefresh(request.isonlyrefresh());
    const size_t list = size_t(request.curadabc()), index = size_t(request.curadindex());
    // A claim comes again when the reply that paid it was lost.
    const auto& named = game.account.offer();
    const bool isPaid = game.account.has_offer() && (named.curadabc() != request.curadabc() ||
                                                     named.curadindex() != request.curadindex());
    reply.set_reterr(!request.isonlyrefresh() && isPaid);
    if (!request.isonlyrefresh() && !isPaid && list < lists.size() && index < lists[list].size())
      GiveAdvert(game, reply.mutable_execret(), lists[list][index]);
    reply.set_nextadabc(int((list + 1 + size_t(game.Random(2))) % lists.size()));  // never the same again
    const auto& next = lists[size_t(reply.nextadabc())];
    reply.set_nexadindex(next.empty() ? -1 : game.Random(int(next.size())));
    game.account.mutable_offer()->set_curadabc(reply.nextadabc());
    game.account.mutable_offer()->set_curadindex(reply.nexadindex());
    return reply;
  });
}

}  // namespace server
