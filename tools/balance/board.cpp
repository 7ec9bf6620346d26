// What the player's hand does on the board: hatching, merging and filling scrolls.
#include <algorithm>

#include "tools/balance/player.h"

namespace balance {

// A person's pace, in seconds, with the look that comes before the move.
static constexpr double tapTime = 0.7, dragTime = 1.2;
// Ordinary merges stop at this step; a pair of it becomes a super dragon instead.
static constexpr int topStep = 9;

static Msg::DragonPosEntity Little(int64_t step) {
  Msg::DragonPosEntity place;
  place.set_id(step);
  return place;
}

// Every move is paid for here: time advances, eggs and hatch charges regrow, and the automatic
// merges that fell due are made.
void Player::Pass(double seconds) {
  auto& player = game_.Player();
  const Purse before = Held();
  now_ += seconds, played_ += seconds;
  // The fraction left in `part` carries over to the next call: 0.9 plus 0.35 of a period adds one
  // and leaves 0.25. At the top, whole periods are used up without adding anything.
  const auto regrown = [&](double& part, int count, int top, double period) {
    for (part += seconds / period; part >= 1; --part) count += count < top;
    return count;
  };
  player.set_nowegg(regrown(egg_, player.nowegg(), player.maxegg(), player.eggcd()));
  player.set_nowhatcheggnm(
      regrown(charge_, player.nowhatcheggnm(), player.maxhatcheggnum(), player.hatcheggcd()));
  CountIncome(before);
  if (!Knows(autoMerge)) return;
  // The limit itself is excluded, since Merge looks only at steps below its argument.
  for (autoMerge_ += seconds / game_.tables.Define("AutoMergeGCD", 1); autoMerge_ >= 1; --autoMerge_)
    Merge(player.automergesmalldragonlimit());
}

// He leaves the pairs to the automatic merge until the board is crowded.
void Player::PlayBoard(double seconds) {
  constexpr int crowded = 9;
  // Every branch passes some time, even when nothing can be done, so the loop ends. The last move
  // may overrun `end`.
  for (const double end = now_ + seconds; now_ < end;) {
    const bool hatchesFirst = Knows(autoMerge) && game_.Extra().stagelitdragons_size() < crowded;
    if (hatchesFirst && Hatch()) {
      Pass(tapTime);
    } else if (Merge(topStep + 1)) {
      Pass(dragTime);
    } else {
      Hatch();
      Pass(tapTime);
    }
    // A negative time means that it has not happened yet. Once the first super dragon is noted,
    // the tutorial is no longer followed.
    if (firsts_.superDragon >= 0) continue;
    FollowTutorial();  // its first quests are over in seconds
    if (!Owned().empty()) firsts_.superDragon = Minutes();
  }
}

bool Player::Hatch() {
  const auto& player = game_.Player();
  if (game_.Extra().stagelitdragons_size() >= player.maxlitdragonnum()) return false;
  // Drawn eggs come first and need neither a regrown egg nor a hatch charge.
  if (const auto& drawn = game_.Extra().waitgetlitdragonids(); !drawn.empty()) {
    Msg::HatchCustomEgg egg;
    *egg.mutable_newentity() = Little(drawn[0]);
    // A running average in dragons of step 1. Two of a step make one of the next, so step 4 counts
    // as 8.
    drawnEggs_ = std::lerp(drawnEggs_, std::exp2(drawn[0] - 1), lastTen);
    return Send(egg);
  }
  if (player.nowegg() < 1 || player.nowhatcheggnm() < 1) {
    if (firsts_.noEgg < 0) firsts_.noEgg = Minutes();
    return false;
  }
  Msg::HatchEgg egg;
  *egg.mutable_newentity() = Little(std::max<int64_t>(1, player.hatchjumpdragonid()));
  // The message carries the charges that remain after this hatch.
  egg.set_hatcheggnum(player.nowhatcheggnm() - 1);
  return Send(egg);
}

// Makes one merge at most, of the lowest step that has a pair. The scroll is served first, before
// a dragon it asks for can be merged away.
bool Player::Merge(int belowStep) {
  FillScroll();
  const auto& board = game_.Extra().stagelitdragons();
  int step = 1;
  while (step < belowStep && std::ranges::count(board, step, &Msg::DragonPosEntity::id) < 2) ++step;
  if (step >= belowStep) return false;
  const auto ofPair = [&](auto message) {
    *message.mutable_posentity1() = *message.mutable_posentity2() = Little(step);
    return message;
  };
  if (step == topStep) return Send(ofPair(Msg::MergeGetSupDragon()));
  auto merge = ofPair(Msg::MergeDragon());
  // A jump can't pass the top: step 8 with a jump of 1 would give 10 and is held at 9.
  merge.set_newid(std::min(topStep, step + 1 + game_.Player().mergejumpstate(step)));
  highestStep_ = std::max(highestStep_, int(merge.newid()));
  return Send(merge);
}

// The active scroll takes the little dragons that it asks for.
void Player::FillScroll() {
  // The first number is the scroll's id, the rest are the steps already handed in.
  const auto progress = server::Numbers(game_.Player().mergescroll());
  if (progress.empty()) return;
  const auto* small = game_.tables.Find<Config::merge_scroll>(progress[0]);
  const auto& parts = small
                          ? small->merge_card_param()
                          : game_.tables.Find<Config::merger_dragon_scroll>(progress[0])->merge_card_param();
  // The id counts as one entry, so with three parts the scroll is full at four numbers.
  if (std::ssize(progress) > parts.size()) {
    Msg::MergeScroll claim;
    claim.set_id(progress[0]);
    Send(claim);
    return;
  }
  // A step may be asked for more than once, so counts are compared: of parts 3, 3, 5 with one 3
  // given, another 3 is still wanted. One part is given per call.
  for (const int step : parts)
    if (std::count(progress.begin() + 1, progress.end(), step) < std::ranges::count(parts, step) &&
        std::ranges::count(game_.Extra().stagelitdragons(), step, &Msg::DragonPosEntity::id) > 0) {
      Msg::NotifyMergeScrollUnlockPart part;
      *part.mutable_scroll()->mutable_posentity() = Little(step);
      Send(part);
      return;
    }
}

Team Player::OnBoard() {
  std::vector<int> placed;
  for (const auto& place : game_.Extra().stagesupdragons()) placed.push_back(int(place.id()));
  Team dragons = TeamOf(placed);
  // Little dragons join after TeamOf has applied the aura, so they neither alter its camp pattern
  // nor gain from it.
  for (const auto& place : game_.Extra().stagelitdragons())
    dragons.push_back(fights_.Little(int(place.id())));
  return dragons;
}

}  // namespace balance
