// What the player spends his earnings on: shops, draws, the school, stars, levels and breaks.
#include <algorithm>

#include "server/rivals.h"
#include "tools/balance/player.h"

namespace balance {

static constexpr int teamSize = 6, firstStar = 3;

const Msg::DragonLvEntity& Player::Growth(int id) {
  return *std::ranges::find(game_.Player().dragonlvs(), id, &Msg::DragonLvEntity::id);
}
int Player::Star(int id) { return OwnDragon(game_, id).star(); }
Fighter Player::AsItIs(int id) { return fights_.Super(id, Growth(id).lv(), Star(id), Growth(id).breaklv()); }

std::vector<int> Player::Owned() {
  std::set<int> ids;
  for (const auto& copies : game_.Player().dragons())
    if (copies.num() > 0 && copies.star() >= firstStar) ids.insert(int(copies.id()));
  return {ids.begin(), ids.end()};
}

// Of his strongest and a few on the bench, those that are best together: an aura, or a camp that preys on the
// other side, can make up for a weaker dragon.
std::vector<int> Player::LineUp(size_t count, const std::function<Fighter(int)>& as, const Team& against) {
  constexpr size_t bench = 5;
  std::vector<std::pair<int, Fighter>> choice;
  for (const int id : Owned()) choice.emplace_back(id, as(id));
  std::ranges::sort(choice, std::greater(), [](auto& one) { return one.second.dps * one.second.hp; });
  choice.resize(std::min(choice.size(), count + bench));

  std::vector<char> plays(choice.size());
  std::fill_n(plays.begin(), std::min(count, plays.size()), true);
  std::vector<int> best, ids;
  Team team;
  double most = 0;
  do {
    ids.clear(), team.clear();
    for (size_t i = 0; i < choice.size(); ++i)
      if (plays[i]) ids.push_back(choice[i].first), team.push_back(choice[i].second);
    team = Fights::WithAura(std::move(team));
    if (const double power = Fights::Power(team, against); power > most) most = power, best = ids;
  } while (std::ranges::prev_permutation(plays).found);
  return best;
}

std::vector<int> Player::Fighters(size_t count, const Team& against) {
  return LineUp(count, [this](int id) { return AsItIs(id); }, against);
}

Team Player::TeamOf(const std::vector<int>& ids) {
  Team dragons;
  for (const int id : ids) dragons.push_back(AsItIs(id));
  return Fights::WithAura(dragons);
}

void Player::Grow() {
  if (Knows(market)) Shop();
  if (Knows(draws)) Draw();
  if (Knows(school)) Learn();

  // His favourites are those that would be best a little above the level of his highest, as far as their
  // stars allow it: so he turns to others when all of his team wait for a star.
  constexpr int foresight = 10;
  int top = 1;
  for (const int id : Owned()) top = std::max(top, Growth(id).lv() + foresight);
  const auto favourites = LineUp(
      teamSize, [&](int id) { return fights_.Super(id, std::min(top, (Star(id) - 2) * 100), Star(id)); });
  AddStars(favourites);
  Train(favourites);

  Msg::UpdateStageDragons layout;
  for (const int id : Fighters(teamSize)) {
    auto& place = *layout.add_supdragons();
    place.set_id(id);
    place.set_gridindex(std::array{4, 3, 5, 1, 0, 2}.at(size_t(layout.supdragons_size() - 1)));
  }
  Send(layout);
}

// For gold whatever is small change to him, for gems the shards of legends and heroes.
void Player::Shop() {
  constexpr int smallChange = 10, legendShards = 41, heroShards = 42;
  for (const auto& offer : game_.tables.All<Config::shop>().records()) {
    const bool wanted = offer.cost_item(0) == server::goldItem
                            ? offer.cost_item(1) * smallChange < game_.Player().gold()
                            : offer.item_id() == legendShards || offer.item_id() == heroShards;
    Msg::MsgShopBuy buy;
    buy.set_shopid(offer.id());
    if (wanted) Send(buy);
  }
  for (const auto bag = game_.Extra().items(); const auto& stack : bag) {
    if (game_.tables.Find<Config::item>(stack.id())->item_type() != Msg::DragonQualityShard) continue;
    Msg::SpliceDragonShard splice;
    *splice.mutable_item() = stack;
    while (Send(splice)) continue;
  }
}

// The free draw, his tickets, and ten at once for the gems that are left; then the next scroll.
void Player::Draw() {
  while (game_.account.today().freedraws() == 0 || game_.Held(server::drawScrollItem) > 0)
    Send(Msg::DrawOneScroll());
  Send(Msg::DrawTenScroll());
  Send(Msg::DrawOneScrollUsePower());
  Msg::GetPlayerScrollsResponse held;
  Send(Msg::GetPlayerScrolls(), &held);
  if (held.items().empty()) return;
  Msg::ActiveMergeScroll begin;
  begin.set_id(held.items(0).paramint(0));
  Send(begin);
}

// A level of each lesson in turn.
void Player::Learn() {
  for (bool learnt = true; std::exchange(learnt, false);)
    for (const auto& lesson : game_.tables.All<Config::graduate>().records()) {
      if (lesson.hide() == 1) continue;
      Msg::GraduateLock open;
      open.set_id(lesson.id() - 1);
      Send(open);
      Msg::LevelUpGraduate up;
      up.set_id(lesson.id() - 1);
      up.set_newlevel(game_.Player().graduateschool(lesson.id() - 1).level() + 1);
      learnt |= Send(up);
    }
}

// Spare copies of a favourite gain a star too: its later stars use them up.
void Player::AddStars(const std::vector<int>& favourites) {
  for (const int id : favourites)
    while (AddStar(id, Star(id), favourites) || (Star(id) > firstStar && AddStar(id, firstStar, favourites)))
      continue;
}

bool Player::AddStar(int id, int star, const std::vector<int>& favourites) {
  const auto* rule = game_.tables.Find<Config::supdragon_add_star>(star);
  if (!rule) return false;
  const int camp = game_.tables.Find<Config::dragon_map>(id)->camp();
  const int needed = camp == Msg::Dark || camp == Msg::Bright ? 1 : rule->material_num();
  Msg::DragonAddStar request;
  request.mutable_maindragone()->set_id(id);
  request.mutable_maindragone()->set_star(star);
  for (const auto& copies : game_.Player().dragons()) {
    const auto& kind = *game_.tables.Find<Config::dragon_map>(copies.id());
    const bool fits = rule->material_type() == Msg::MySelf ? copies.id() == id
                                                           : kind.camp() == camp && kind.quality() == 1 &&
                                                                 !std::ranges::count(favourites, kind.id());
    if (!fits || copies.star() != rule->material_param(0)) continue;
    for (int taken = 0; taken < copies.num() && request.materialdragone_size() < needed; ++taken)
      *request.add_materialdragone() = copies;
  }
  return Send(request);
}

// First who is nearest to a break that he has the stones for, else the lowest. Half of the gold goes to those
// that fight, half to newcomers that have yet to catch up.
void Player::Train(std::vector<int> favourites) {
  const auto fighters = Fighters(teamSize);
  const auto turn = [&](int id) {
    const int level = Growth(id).lv(), nextBreak = Growth(id).breaklv();
    const auto* price = game_.tables.Find<Config::dragon_break_exp>(nextBreak);
    const bool canBreak =
        price && nextBreak < (Star(id) - 2) * 100 && price->stone() <= game_.Player().dragonbreakstone();
    return std::pair(!canBreak, canBreak ? nextBreak - level : level);
  };
  const auto fights = [&](int id) { return std::ranges::count(fighters, id) > 0; };
  while (!favourites.empty()) {
    const int next = std::ranges::min(
        favourites, {}, [&](int id) { return std::pair(fights(id) == (forNewcomers_ > 0), turn(id)); });
    const int64_t gold = game_.Player().gold();
    if (Raise(next))
      forNewcomers_ += (gold - game_.Player().gold()) * (fights(next) ? 1 : -1);
    else if (Growth(next).lv() < Growth(next).breaklv())
      return;  // he saves up for it
    else
      std::erase(favourites, next);
  }
}

// By a level, or by the break that is due.
bool Player::Raise(int id) {
  const int level = Growth(id).lv();
  if (level >= server::topDragonLevel) return false;
  if (level >= Growth(id).breaklv()) {
    const auto& price = *game_.tables.Find<Config::dragon_break_exp>(level);
    Msg::BreakDragon request;
    request.set_id(id);
    request.set_costbreakstone(price.stone());
    request.set_costdragonlvexp(price.exp());
    return Send(request);
  }
  const auto quality = size_t(game_.tables.Find<Config::dragon_map>(id)->quality() - 1);
  const int priced = std::min(level, game_.tables.All<Config::dragon_lv_coin>().records_size());
  const auto& coins = *game_.tables.Find<Config::dragon_lv_coin>(priced);
  const auto& effort = *game_.tables.Find<Config::dragon_lv_exp>(priced);
  Msg::LevelUpDragon up;
  up.set_id(id);
  up.set_newlevel(level + 1);
  up.set_costgold(std::array{coins.rarecoin(), coins.legendcoin(), coins.herocoin()}.at(quality));
  up.set_costdragonlvexp(std::array{effort.rarelv(), effort.legendlv(), effort.herolv()}.at(quality));
  return game_.Player().gold() >= up.costgold() && game_.Player().dragonlvexp() >= up.costdragonlvexp() &&
         Send(up);
}

}  // namespace balance
