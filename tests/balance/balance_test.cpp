// What the tables promise a player who buys nothing and plays an hour a day. The model of tools/balance plays
// his month, and the scripted player shows that the model can be believed. When a promise fails after a
// change of numbers, `balance` tells where; when the two part, mend the shares of hits in
// tools/balance/fights.cpp.
#include <iostream>

#include "client/data/data_system.h"
#include "client/stages/stage_system.h"
#include "tests/support/settings.h"
#include "tests/tutorial/pupil.h"
#include "tools/balance/player.h"

namespace VelGame {
namespace {

using testing::AllOf;
using testing::Each;
using testing::Ge;
using testing::Le;

// The folder of the tables can be set from outside; otherwise it is the one built in. The scripted
// tests pass their own seed, so that model and script play under the same one.
balance::Player ModelPlayer(uint32_t seed) {
  return {Setting("BAKED_FOLDER", BAKED_FOLDER) + "/Config", seed};
}

// Some promises are checked for each of the eight players, others on their mean after the loop.
// The trace of a failure gives the command that plays the same month again.
TEST(Balance, AnHourADayLastsAMonth) {
  constexpr uint32_t players = 8;
  std::map<size_t, balance::Purse> unused;  // by day, the mean of the players
  std::map<size_t, double> drawnEggs;       // likewise
  for (uint32_t seed = 1; seed <= players; ++seed) {
    SCOPED_TRACE("balance TABLES 30 " + std::to_string(seed));
    auto player = ModelPlayer(seed);
    // Day 0 is an empty entry. It lets days[n] be day n, and gives day 1 something to be compared
    // with.
    std::vector<balance::Day> days(1);  // by their numbers
    for (size_t day = 1; day <= 30; ++day) {
      days.push_back(player.PlayDay());
      EXPECT_TRUE(days[day].best > days[day - 1].best || days[day].floor > days[day - 1].floor)
          << "day " << day << " brings neither a stage nor a floor";
    }
    const auto& firsts = player.firsts();
    EXPECT_THAT(firsts.superDragon, AllOf(Ge(0), Le(10))) << "minutes";
    // A negative number means that it never happened, which is fine for a lack of eggs. For the
    // super dragon above, the lower bound of 0 rules it out.
    EXPECT_TRUE(firsts.noEgg < 0 || firsts.noEgg > 15) << "no egg after " << firsts.noEgg << " minutes";
    EXPECT_GE(days[2].map, 2) << "the first return";
    EXPECT_LT(days[7].map, 5) << "the maps are used up too soon";
    EXPECT_EQ(days[30].map, 5);

    // Whatever he wins is something that he lacks.
    for (const size_t day : {7, 14, 28}) {
      SCOPED_TRACE("day " + std::to_string(day));
      // Every player adds his eighth, so the sum is the mean. One with 5 days unused and seven
      // with 2 give 19 / 8, about 2.4, which is within the limit of 3 checked at the end.
      for (size_t i = 0; i < unused[day].size(); ++i) unused[day][i] += days[day].unused[i] / players;
      drawnEggs[day] += days[day].drawnEggs / players;
      EXPECT_LT(days[day].nest, 1) << "eggs are worth nothing";
      EXPECT_GE(days[day].floorMinutes, 10) << "of idling bring as much as a floor";
      EXPECT_GE(days[day].fightMinutes, 10) << "of idling bring as much as a won arena fight";
      EXPECT_LE(days[day].inARow, 12) << "floors fall before the tower stops him";
    }
    EXPECT_GT(days[14].lessonsLeft, 0);
    EXPECT_GE(days[30].playerLevel, 9);
  }
  for (const auto& [day, currencies] : unused) {
    SCOPED_TRACE("day " + std::to_string(day));
    EXPECT_THAT(currencies, Each(Le(3))) << "days of income lie unused";
    // This currency gets a narrower limit than the others, because experience can be spent at any
    // time.
    EXPECT_LE(currencies[1], 0.6) << "days of experience lie unused, and no level waits for it";
    EXPECT_GE(drawnEggs[day], 50) << "eggs are as good as a little dragon from a draw";
  }
}

// Plays the real client against the tables, where the balance test above only calculates. The
// helpers give him a team and tell whether it wins one given boss or floor.
class ScriptedPlayer : public Pupil {
 protected:
  ScriptedPlayer() { enemies = true; }

  // What a lucky player has when the tower opens, after half an hour: six dragons with a power of 2,700.
  void TakeLuckyTeam() {
    // Pairs of id and level. The cell counts up along the list, so the six stand in cells 0 to 5.
    constexpr std::pair<int, int> team[] = {{22, 18}, {23, 10}, {28, 15}, {27, 11}, {21, 15}, {30, 14}};
    for (int cell = 0; const auto& [id, level] : team)
      Change(engine::Format(
          "player {{ dragons {{ id: {0} star: 3 num: 1 }} dragonLvs {{ id: {0} lv: {1} breakLv: 30 }} }} "
          "extra {{ stageSupDragons {{ id: {0} gridIndex: {2} }} }}",
          id, level, cell++));
    // Stored from zero, so 34 means that 35 stages are won, and Best() returns 35.
    Change([](server::Account& account) { account.mutable_player()->set_mapmaxstagenum(0, 34); });
  }
  void TakeTeamOf(const server::Account& model) {
    Change([&](server::Account& account) {
      *account.mutable_player()->mutable_dragons() = model.player().dragons();
      *account.mutable_player()->mutable_dragonlvs() = model.player().dragonlvs();
      *account.mutable_extra()->mutable_stagesupdragons() = model.extra().stagesupdragons();
      // The tower has a team of its own. Without this, the dragons of a day tested earlier could
      // go on fighting there.
      account.mutable_extra()->clear_challengetowersupdragons();
    });
  }
  int Best() { return Account().player().mapmaxstagenum(0) + 1; }
  // Counts stages from one, while the account counts from zero: boss 40 is entered as 39.
  bool WinsBoss(int stage) {
    Quit();
    Enter(engine::Format("player {{ stageChapterID: 1009 stageChapterNum: {0} }}", stage - 1));
    const auto fight = StageSystem::Instance().memData;
    RunUntil([&] { return fight->isEnd; }, 200);
    return fight->result == Msg::Win;
  }
  // The account's level is set to this floor, and only a victory raises it above. So the level
  // tells the result, whichever report was sent.
  bool WinsFloor(int floor) {
    Quit();
    Enter(engine::Format("player {{ stageChapterID: 1000 stageChapterNum: 0 challengeTowerLevel: {0} }}",
                         floor));
    for (const char* button : {"Menu/Open/Button", "Menu/Tower", "DlgChallengeTower/Go"}) {
      Tap(button);
      Run(0.6f);
    }
    Tap("DlgChallengeTowerInfo/Start");
    Reach("GameBattleScene");
    const auto reports = [&] {
      return Sent<Msg::ChallengeTowerPassLevel>() + Sent<Msg::ChallengeTowerFail>();
    };
    // The counts of sent messages keep growing, so the number from before the fight is kept and
    // any increase ends the wait. A pass and a failure both count.
    RunUntil([&, before = reports()] { return reports() > before; }, 200);
    return Account().player().challengetowerlevel() > floor;
  }
};

TEST_F(ScriptedPlayer, BeginsAsTheModelDoes) {
  Begin();
  const double start = Calendar();
  const auto minutes = [&] { return (Calendar() - start) / minute; };
  double superDragon = -1;
  int64_t least = INT64_MAX;
  // The condition never holds, so he plays the full 15 minutes. It is there to look at every step:
  // when the first super dragon appears, and how low either supply of eggs falls.
  PlayUntil(
      [&] {
        if (superDragon < 0 && !GamePlayScene::Instance->memData->playerSupDragonList.empty())
          superDragon = minutes();
        for (const auto eggs : {EPlayerResType::NowEgg, EPlayerResType::NowHatchEggNum})
          least = std::min(least, Player().GetRes(eggs));
        return false;
      },
      15);
  EXPECT_THAT(superDragon, AllOf(Ge(0), Le(10))) << "minutes";
  EXPECT_GT(least, 0) << "eggs";

  auto model = ModelPlayer(seed);
  // The model plays the same 15 minutes with the same seed, and the two may end up to ten stages
  // apart.
  const int best = Best(), modelled = model.PlayDay(15).best;
  std::cout << "The first super dragon after " << superDragon
            << " minutes (model: " << model.firsts().superDragon << "), stage " << best
            << " after 15 (model: " << modelled << "), never less than " << least << " eggs.\n";
  EXPECT_NEAR(best, modelled, 10);
}

TEST_F(ScriptedPlayer, DrawsTheNestDownWithinAnHourAtAPersonsPace) {
  pause = 1.5f;  // some 18 eggs a minute, as was counted for a player with a mouse
  Begin();
  const double start = Calendar();
  EXPECT_TRUE(PlayUntil(
      [] { return Player().GetRes(EPlayerResType::NowEgg) < Player().GetRes(EPlayerResType::MaxEgg) / 4; },
      60));
  std::cout << Player().GetRes(EPlayerResType::NowEgg) << " eggs are left after "
            << int((Calendar() - start) / minute) << " minutes.\n";
}

TEST_F(ScriptedPlayer, LosesToABossInHisFirstHourUntilHeLevels) {
  pause = 1.5f;
  // He follows only the lesson about tapping and never levels his dragons, so a boss must stop
  // him. The other lesson is added after the defeat, and three minutes must then be enough to beat
  // the same boss.
  followed = {"TEXT_LESSON_TAPS"};
  TakeLuckyTeam();
  Enter("player { stageChapterID: 1005 stageChapterNum: 35 }");
  const double start = Calendar();
  ASSERT_TRUE(PlayUntil([] { return StageSystem::Instance().memData->result == Msg::Lost; }, 20));
  const int boss = StageSystem::Instance().memData->StageNum + 1;
  std::cout << "He loses at stage " << boss << " after " << int((Calendar() - start) / minute)
            << " more minutes.\n";
  EXPECT_THAT(boss, testing::AnyOf(40, 50, 60));

  followed.insert("TEXT_LESSON_LEVEL");
  EXPECT_TRUE(PlayUntil([&] { return Best() >= boss; }, 3)) << "at the next try";
}

TEST_F(ScriptedPlayer, MeetsHisMatchInTheTowersFirstTenFloors) {
  TakeLuckyTeam();
  int floor = 1;
  while (floor <= 10 && WinsFloor(floor)) ++floor;
  std::cout << "The team is stopped at floor " << floor << ".\n";
  // The number is that of the first floor he loses. If he won all ten it would be 11, and the test
  // would fail.
  EXPECT_THAT(floor, AllOf(Ge(5), Le(10)));
}

TEST_F(ScriptedPlayer, GetsAsFarWithTheModelsTeams) {
  auto model = ModelPlayer(seed);
  for (int day = 1; day <= 30; ++day) {
    model.PlayDay();
    // The model has to play the days between as well, since each builds on the one before.
    if (day != 1 && day != 7 && day != 30) continue;
    SCOPED_TRACE("day " + std::to_string(day));
    Quit();
    TakeTeamOf(model.account());
    // High floors are climbed in larger steps to save time. From floor 60 the stride is 1 + 60 /
    // 25 = 3: the search runs from 48 up to 72, and the result may be 9 off.
    const int modelBoss = model.BossInReach(), modelFloor = model.FloorInReach(),
              stride = 1 + modelFloor / 25;
    // Both start below what the model promises and climb until the first defeat. A team that loses
    // at once keeps the starting value, which is too far off to pass.
    int boss = modelBoss - 30, floor = modelFloor - 4 * stride;
    while (boss < modelBoss + 30 && WinsBoss(boss + 10)) boss += 10;
    while (floor < modelFloor + 4 * stride && WinsFloor(floor + stride)) floor += stride;
    std::cout << "The team of day " << day << " beats boss " << boss << " (model: " << modelBoss
              << ") and floor " << floor << " (model: " << modelFloor << ").\n";
    EXPECT_NEAR(boss, modelBoss, 20);
    EXPECT_NEAR(floor, modelFloor, 3 * stride);
  }
}

}  // namespace
}  // namespace VelGame
