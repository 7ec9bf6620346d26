/*
 * Writes a player's name, flag, place and dragons into widgets that the caller hands in, and draws
 * ranking rows and group tabs. The values come in as arguments, except the own name, which is read
 * from Player(). A row is drawn through ShowRank, which calls the row's setters for its parts.
 * Taps on GroupTabs only reach the callbacks given to Bind, so the dialog has to call Select
 * itself to redraw the tabs.
 */
#include "client/arena/player_parts.h"

#include "client/core/time_system.h"
#include "client/data/arena.h"
#include "client/data/data_system.h"
#include "client/ui/small_widgets.h"
#include "client/ui/ui_system.h"
#include "client/ui/widgets.h"
#include "engine/ui/plain_text.h"

namespace VelGame {

void PlayerParts::ShowName(engine::Ref<engine::Image> flag, engine::Ref<engine::Text> label,
                           const std::string& region, const std::string& name) {
  flag->sprite = UISystem::GetCountryFlag(region);
  label->text = engine::PlainLine(name);
}
void PlayerParts::ShowOwnName(engine::Ref<engine::Image> flag, engine::Ref<engine::Text> label) {
  ShowName(flag, label, Player().playerRegion, Player().playerName);
}

std::string PlayerParts::PlaceText(int32_t rank) { return rank > 999 ? "999+" : std::to_string(rank); }
// Rank -1 or less than one point counts as no place: rank 5 with 0 points gives an empty text,
// rank 1200 with 30 points gives "999+".
std::string PlayerParts::ArenaPlaceText(int32_t rank, int32_t points) {
  return points < 1 || rank == -1 ? "" : PlaceText(rank);
}

void PlayerParts::CountToSeasonEnd(UITextCDTimeController& clock, int64_t seconds) {
  clock.timeZone = UITextCDTimeController::TimeZone::UTC;  // the local clock jumps with summer time
  // Any time below -1 is cut to -1, so -500 gives an end one second ago; the upper bound keeps the
  // distance within 32 bits.
  clock.deathTime = TimeSystem::GetNowUTCTimeStamp() + std::clamp<int64_t>(seconds, -1, INT32_MAX);
  clock.SetEnabled(true);
}

void PlayerParts::ShowDragon(UIDragonCardSmall& card, engine::Text& label, int64_t id, int32_t level,
                             int32_t star) {
  const bool isKnown = Arena::IsKnown(id);
  label.text = isKnown ? "Lv." + std::to_string(level) : "";
  // The label is already blank here, so a reused card keeps nothing of its last dragon.
  if (!isKnown) return card.Emtpy();
  card.ShowDragon();
  card.InitData(int32_t(id), star);
}

// --- a row of a ranking ---

static bool HasMedal(int32_t rank) { return rank >= 1 && rank <= 3; }

void RankRow::ShowRank(int32_t rank, int32_t rankChange, const std::string& country, const std::string& name,
                       int64_t score) {
  setRankIco(rank);
  SetItemBg(rank);
  SetRankChangeView(rankChange);
  setCountryFlag(country);
  rankText->text = std::to_string(rank) + ".";
  userName->text = engine::PlainLine(name);
  rankLevelText->text = std::to_string(score);
}

void RankRow::setRankIco(int32_t rank) {
  SetShown(rankLevelIcoImg, HasMedal(rank));
  // Looked up for ranks 1 to 3 only; for others the old picture stays, but hidden.
  if (HasMedal(rank)) rankLevelIcoImg->sprite = rankIco.at(size_t(rank - 1));
}
void RankRow::SetItemBg(int32_t rank) {
  // Rank 2 takes entry 1, while rank 4, and also 0 or below, takes entry 3; at() throws if the
  // list is shorter.
  backgroundImg->sprite = bgList.at(HasMedal(rank) ? size_t(rank - 1) : 3);
}

void RankRow::SetRankChangeView(int32_t rankChange) {
  SetShown(rankChange1, rankChange != 0);
  SetShown(rankChange2, rankChange == 0);
  // The comparison is the index: a change of -3 takes entry 1, the down arrow, and shows "3".
  rankChangeIco->sprite = rankChangeIcoList.at(rankChange < 0);
  // Widened before abs, as the magnitude of the lowest int32_t doesn't fit in 32 bits.
  rankChangeText->text = std::to_string(std::abs(int64_t(rankChange)));
}

void RankRow::setCountryFlag(const std::string& location) {
  countryImg->sprite = UISystem::GetCountryFlag(location);
}

FIELDS(RankRow, backgroundImg, rankLevelIcoImg, rankChangeIco, countryImg, rankText, rankChangeText, userName,
       rankLevelText, rankChange1, rankChange2, bgList, rankIco, rankChangeIcoList)

// --- the groups of a formation ---

void GroupTabs::Bind(engine::Ref<engine::Entity> owner, std::function<void(bool)> step,
                     std::function<void(int32_t)> jump) const {
  OnTap(left, owner, [step] { step(true); });
  OnTap(right, owner, [step] { step(false); });
  // The handlers hold copies of the callback and of their number, so they don't need this struct
  // to outlive Bind. The first tab gets 1, the second 2.
  for (int32_t group = 1; const auto& tab : tabs)
    OnTap(tab->touchController, owner, [jump, own = group++] { jump(own); });
}

void GroupTabs::Show(bool on) const {
  SetShown(left, on);
  SetShown(right, on);
  for (const auto& tab : tabs) SetShown(tab, on);
}

void GroupTabs::Select(int32_t group) const {
  for (int32_t own = 1; const auto& tab : tabs) tab->SetSelectState(own++ == group);
  SetUsable(left, group != 1);
  SetUsable(right, group != Arena::groups);
}

int32_t GroupTabs::Beside(int32_t group, bool isLeft) {
  // From group 2, left gives 1; from 1, left gives 0, which is raised to 1 again.
  return std::clamp(group + (isLeft ? -1 : 1), 1, Arena::groups);
}

FIELDS(ArenaFormationTabBtn, btnBg, touchController)

}  // namespace VelGame
