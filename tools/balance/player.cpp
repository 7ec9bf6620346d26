/*
 * Plays the game day by day by sending messages to the server's rules within the same process, and
 * measures what they bring. PlayDay goes round until its minutes are spent: the tutorial, every
 * quarter of an hour a round of rewards, growth, tower and arena, then one stage and perhaps a
 * move to another map. The game reads now_ as its clock, and the day's loop ends by it too. Send
 * books each gain as the day's income, by which IdleMinutes and Describe weigh everything else.
 */
#include "tools/balance/player.h"

#include <algorithm>
#include <numeric>

#include "server/rivals.h"

namespace balance {

// A whole number of days plus 28,800 seconds. The start is fixed, so the clock is the same in each
// run, and every further day begins 24 hours after the last.
static constexpr double firstMorning = 20'000.0 * server::secondsOfDay + 8 * 3600;
// Seconds that he spends in dialogs. The stages go on behind them, but he counts them as lost.
static constexpr double lessonTime = 8, collectTime = 30, trainTime = 15, tripTime = 15;
static constexpr double betweenRounds = 15 * 60;  // of rewards, shops and the tower
static constexpr int arenaFights = 5;             // the free ones

// The game gets its clock as a lambda that holds this, so a Player must stay where it was built.
// now_ is declared before game_ and thus has its value before the game can ask for it.
Player::Player(const std::filesystem::path& tables, uint32_t seed)
    : now_(firstMorning), game_(tables, [this] { return now_; }) {
  game_.random.seed(seed);
  rules_.BeginAnew(game_);
}

// An empty answer counts as success and leaves the reply untouched. Otherwise the id must differ
// from OprateFailed, and the content must parse if a reply is wanted.
bool Player::Send(const google::protobuf::Message& request, google::protobuf::Message* reply) {
  const Purse before = Held();
  const std::string frame =
      rules_.Answer(game_, request.GetDescriptor()->index(), request.SerializeAsString());
  game_.pushes.clear();
  CountIncome(before);
  if (frame.empty()) return true;
  constexpr size_t idAt = 4, contentAt = 6;
  // The id stands low byte first: 0x2C and 0x01 give 44 + 256 = 300. Without the casts a byte from
  // 128 up could count as negative.
  const int id = uint8_t(frame[idAt]) | uint8_t(frame[idAt + 1]) << 8;
  return id != Msg::OprateFailed::descriptor()->index() &&
         (!reply || reply->ParseFromString(frame.substr(contentAt)));
}

// The order is that of Purse; the items in IdleMinutes and the columns of main follow it too.
Purse Player::Held() {
  const auto& player = game_.Player();
  return {double(player.gold()), double(player.dragonlvexp()), double(player.dragonbreakstone()),
          double(player.graduatecoin()), double(player.nowegg())};
}

// Counts the net gain of one message: if it takes 30 gold and gives 50, 20 are booked, and a loss
// books nothing. Needs a day in incomes_, which PlayDay adds before its first message.
void Player::CountIncome(const Purse& before) {
  const Purse now = Held();
  for (size_t i = 0; i < now.size(); ++i) incomes_.back()[i] += std::max(0.0, now[i] - before[i]);
}

// The mean of the last days, as returns and bosses come in turns.
Purse Player::DailyIncome() {
  // On the first two days there are fewer than three to average, and today counts as a day however
  // little of it is played.
  const size_t days = std::min<size_t>(incomes_.size(), 3);
  Purse mean{};
  for (auto day = incomes_.end() - int(days); day != incomes_.end(); ++day)
    for (size_t i = 0; i < mean.size(); ++i) mean[i] += (*day)[i] / double(days);
  return mean;
}

// In which idling brings as much as he has gained since then. What comes rarely counts for more: all by its
// share of a day's income.
double Player::IdleMinutes(const Purse& before) {
  constexpr std::array items{server::goldItem, server::dragonExpItem, server::breakStoneItem,
                             server::graduateCoinItem, server::eggItem};
  const auto& player = game_.Player();
  const auto loot = game_.IdleLoot(player.stagechapterid() / 1000, player.stagechapternum());
  const Purse now = Held(), daily = DailyIncome();
  double gained = 0, idle = 0;  // in ten minutes
  for (size_t i = 0; i < items.size(); ++i) {
    gained += std::max(0.0, now[i] - before[i]) / std::max(daily[i], 1.0);
    // The loot is a flat list of pairs, an item and then its amount.
    for (size_t at = 0; at < loot.size(); at += 2)
      if (loot[at] == items.at(i)) idle += loot[at + 1] / std::max(daily[i], 1.0);
  }
  return 10 * gained / idle;
}

int Player::Best() { return std::ranges::max(game_.Player().mapmaxstagenum()) + 1; }

Day Player::PlayDay(double minutes) {
  const double morning = now_, end = now_ + minutes * 60;
  incomes_.emplace_back();
  longestRow_ = 0;
  Send(Msg::PlayerLogin1());
  forNewcomers_ = 0;
  bool beenToArena = false;
  for (double round = now_; now_ < end;) {
    FollowTutorial();
    if (now_ >= round && Knows(idleBox)) {
      // Set before the round's work, so the quarter of an hour runs from the start of the round
      // and not from its end.
      round = now_ + betweenRounds;
      QuickBattles();
      Collect();
      Grow();
      if (Knows(tower)) ClimbTower();
      // The exchange runs only once the arena is known, so a lesson learned later in the day still
      // leads to that day's fights.
      if (Knows(arena) && !std::exchange(beenToArena, true)) FightInArena();
    }
    PlayStage();
    ReturnForRicherMap();
  }
  const Day day = Describe();
  // Whatever time he played, the next day starts 24 hours after this morning. Describe comes first
  // and so sees the evening's state.
  now_ = morning + server::secondsOfDay;
  return day;
}

static double Strength(const Team& team) {
  return std::accumulate(team.begin(), team.end(), 0.0, [](double sum, auto& one) { return sum + one.dps; });
}

// The team is fixed after the opening seconds, and the fight is reckoned at once; the board then
// plays on for the rest of it. A won fight of 42 seconds takes 5 + 39 = 44 in all, a lost one
// 45.5.
void Player::PlayStage() {
  constexpr double opening = 5;  // of a stage: what he hatches in it still counts for the fight
  const auto& player = game_.Player();
  const int number = player.stagechapternum(), stage = number + 1, best = Best();
  PlayBoard(opening);
  const Team dragons = OnBoard();
  const Outcome outcome = fights_.Stage(dragons, stage);
  PlayBoard(outcome.seconds - opening + (outcome.won ? 2 : 3.5));

  Msg::NextStageChapter next;
  next.set_laststageid(player.stagechapterid());
  next.set_laststagenum(number);
  next.set_laststageresult(outcome.won ? Msg::Win : Msg::Lost);
  next.set_newstageid(player.stagechapterid());
  // Numbers count from 0 here: from 12 a win leads to 13 and a defeat back to 11, but never below
  // 0.
  next.set_newstagenum(outcome.won ? number + 1 : std::max(number - 1, 0));
  Send(next);
  if (Best() > best) {
    firsts_.stages.push_back(Minutes());
    lostWith_ = 0;
  }
  if (!outcome.won) lostWith_ = Strength(dragons);

  // The stage before a new boss repeats until he asks for it: after training, and once he is stronger.
  const bool beforeNewBoss = outcome.won && stage % 10 == 9 && stage == Best();
  // Sets the number back past the rules, which have just moved him on to the boss. Beaten with a
  // strength of 500, he repeats stage 19 until he has 510; after a record lostWith_ is 0, and he
  // tries the boss at once.
  if (beforeNewBoss && Strength(dragons) < lostWith_ * 1.02) game_.Player().set_stagechapternum(number);
  if (Knows(team) && (!outcome.won || (beforeNewBoss && Best() > best))) Grow(), Pass(trainTime);
}

// He leaves a map for a richer one: the first time at once, later when he has been beaten.
void Player::ReturnForRicherMap() {
  if ((returns_ > 0 && lostWith_ == 0) || firsts_.tutorialOver < 0) return;
  Msg::SelectedMapSceneInfoResponse maps;
  Send(Msg::SelectedMapSceneInfo(), &maps);
  // The count of open maps serves as the number of the richest, which holds as long as they open
  // in order. Map 3 has the stage id 3000.
  const int richest =
      int(std::ranges::count_if(maps.unlockmap(), [](auto& map) { return map.unlockstate(); }));
  if (richest <= game_.Player().stagechapterid() / 1000 || !Send(Msg::StageReturn())) return;
  Msg::EnterNewStage enter;
  enter.set_stageid(richest * 1000);
  Send(enter);
  ++returns_, lostWith_ = 0;
  Pass(tripTime);
  Grow();
}

// Works through the steps until a quest isn't reached yet or the table has no row for the guide's
// id. A quest holds a goal and its target; any other step holds the lesson's place, which Knows
// asks for.
void Player::FollowTutorial() {
  enum Goal { mergeStep = 0, endStage = 2, ownSuperDragons = 4, hatch = 5 };
  const auto isReached = [&](int goal, int target) {
    if (goal == mergeStep) return highestStep_ >= target;
    if (goal == endStage) return Best() > target;
    if (goal == ownSuperDragons) return std::ssize(Owned()) >= target;
    // A goal of any other number counts as reached and doesn't hold up the tutorial.
    return goal != hatch || (*game_.account.mutable_deeds())[int(server::Deed::hatch)] >= target;
  };
  while (const auto* step = game_.tables.Find<Config::guide_step>(game_.Player().guideid())) {
    const bool isQuest = step->guaid_type() == Msg::Quest;
    if (isQuest && !isReached(step->guaid_param(0), step->guaid_param(1))) return;
    Msg::FinishGuide finish;
    finish.set_guidestepid(step->id());
    Send(finish);
    if (isQuest) {
      Msg::GetGuideReward claim;
      claim.set_guidestepid(step->id());
      Send(claim);
    } else {
      taught_.insert(step->guaid_param(0));
      Pass(lessonTime);
      if (step->guaid_param(0) == team) Grow();  // it has him send his first super dragon to the fight
    }
  }
  if (firsts_.tutorialOver < 0) firsts_.tutorialOver = Minutes();
}

// All that waits to be taken: the idle box, the login's gift, mail, achievements, tasks and their boxes.
void Player::Collect() {
  Send(Msg::ReceiveSRBox());
  Send(Msg::GetFirstSevenReward());
  if (!Knows(gifts)) return;
  Msg::GetMailAttach mails;
  for (const auto& mail : game_.account.mails()) mails.add_mailid(mail.mailid());
  Send(mails);
  // Claims each row again and again until the server refuses, so several rewards due under one id
  // are all taken in one visit.
  const auto claimAll = [&](auto claim, const auto& table) {
    for (const auto& row : table.records())
      for (claim.set_id(row.id()); Send(claim);) continue;
  };
  claimAll(Msg::GetAchievementRewards(), game_.tables.All<Config::achievement_rewards>());
  claimAll(Msg::GetDailyTaskRewards(), game_.tables.All<Config::daily_task_rewards>());
  claimAll(Msg::GetDailyTaskBoxRewards(), game_.tables.All<Config::daily_task_box>());
  Pass(collectTime);
}

void Player::QuickBattles() {
  while (firsts_.tutorialOver >= 0 && Send(Msg::QuickBattle())) Pass(tripTime);
}

void Player::ClimbTower() {
  constexpr int fightsAtOnce = 10, tries = 2;
  Pass(tripTime);
  // Two defeats in all end the climb, even with wins between them.
  for (int fought = 0, lost = 0; fought < fightsAtOnce && lost < tries; ++fought) {
    Msg::ChallengeTowerPassLevel pass;
    pass.set_passlevel(game_.Player().challengetowerlevel());
    const Team dragons = SuperDragons(6, fights_.Guards(pass.passlevel()));
    const Outcome outcome = fights_.Floor(dragons, pass.passlevel());
    Pass(outcome.seconds + 8);
    lost += !outcome.won;
    // Taken after the fight's time has passed, so that only the floor's own reward is weighed.
    const Purse before = Held();
    outcome.won ? Send(pass) : Send(Msg::ChallengeTowerFail());
    // A new value counts for a tenth: a mean of 30 and a floor worth 50 give 32. As the mean
    // starts at 0, the first floors show too low.
    if (outcome.won) floorMinutes_ = std::lerp(floorMinutes_, IdleMinutes(before), lastTen);
    // The row runs on over rounds and days until a defeat; PlayDay resets only the longest.
    inARow_ = outcome.won ? inARow_ + 1 : 0;
    longestRow_ = std::max(longestRow_, inARow_);
  }
}

void Player::FightInArena() {
  Pass(tripTime);
  for (int fought = 0; fought < arenaFights; ++fought) {
    Msg::NormalArenaCombatseListResponse list;
    Send(Msg::NormalArenaCombatseList(), &list);
    if (list.records().empty()) return;
    const int64_t weakest = std::ranges::min(list.records(), {}, &Msg::ArenaPlayerEntity::defensenum).id();
    Team rival;
    for (const auto& dragon : server::TeamOf(*RivalOf(game_, weakest), false))
      rival.push_back(fights_.Super(int(dragon.id()), dragon.level(), dragon.star()));
    const Outcome outcome = fights_.Duel(SuperDragons(3), rival);
    Msg::ArenaCombatse report;
    report.set_opponentid(weakest);
    report.set_result(outcome.won ? 1 : 2);
    const Purse before = Held();
    Send(report);
    if (outcome.won) fightMinutes_ = std::lerp(fightMinutes_, IdleMinutes(before), lastTen);
    Pass(outcome.seconds + tripTime);
  }
}

// With bosses 10 and 20 beaten and 30 lost, the answer is 20; if the first one stops him, 0.
int Player::BossInReach() {
  int boss = 0;
  while (fights_.Stage(SuperDragons(6), boss + 10).won) boss += 10;
  return boss;
}

int Player::FloorInReach() {
  constexpr int tries = 3;
  int floor = 0;
  // Each floor gets three tries, since a win sets the count of defeats back to 0.
  for (int lost = 0; lost < tries;) {
    const bool won = fights_.Floor(SuperDragons(6), floor + 1).won;
    floor += won;
    lost = won ? 0 : lost + 1;
  }
  return floor;
}

Day Player::Describe() {
  const auto& player = game_.Player();
  Day day{.best = Best(),
          .floor = player.challengetowerlevel() - 1,
          .map = player.stagechapterid() / 1000,
          .stage = player.stagechapternum() + 1,
          .returns = returns_,
          .superDragons = int(Owned().size()),
          .playerLevel = player.lv(),
          .unused = Held(),
          .nest = double(player.nowegg()) / player.maxegg(),
          .drawnEggs = drawnEggs_,
          .inARow = longestRow_,
          .floorMinutes = floorMinutes_,
          .fightMinutes = fightMinutes_};
  const Purse daily = DailyIncome();
  // Turns amounts into days: 600 gold at an income of 200 a day become 3.
  for (size_t i = 0; i < daily.size(); ++i) day.unused[i] /= std::max(daily[i], 1.0);
  for (const auto& lesson : player.graduateschool()) day.lessons += lesson.level();
  for (const auto& lesson : game_.tables.All<Config::graduate>().records())
    if (lesson.hide() != 1) day.lessonsLeft += lesson.splitcount();
  day.lessonsLeft -= day.lessons;
  const auto& places = game_.Extra().stagesupdragons();
  // Each dragon adds its share of the mean; without a team the loop doesn't run, and both means
  // stay 0.
  for (const auto& place : places) {
    day.level += double(Growth(int(place.id())).lv()) / places.size();
    day.stars += double(Star(int(place.id()))) / places.size();
  }
  return day;
}

}  // namespace balance
