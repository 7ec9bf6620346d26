// Achievements, daily tasks, and the notice that they have opened.
#include "client/services/dlg_daily_task.h"
#include "client/services/dlg_function_unlock.h"
#include "client/ui/panel_dialog_controller.h"
#include "tests/services/services.h"

namespace VelGame {
namespace {

class Goals : public ServicesTest {
 protected:
  // The point is taken once, before the first tap, because that tap may move or remove the thing.
  // The second then lands where an impatient finger would.
  void TapTwice(const Thing& thing) {
    const Vec2 point = Middle(thing);
    TapAt(point);
    TapAt(point);
  }
  // Takes functions off the player's open list. Each must be on it, since erasing at the end of
  // the list is undefined. The tests call it before Enter, so that the login already brings the
  // locked state.
  void Lock(std::vector<Msg::EUnlockFuncType> functions) {
    server.Change([&](server::Account& account) {
      auto& open = *account.mutable_player()->mutable_unlockfunctypes();
      for (const auto function : functions) open.erase(std::ranges::find(open, function));
    });
  }
};

TEST_F(Goals, AnAchievementIsClaimedOnce) {
  Enter("player { gem: 7 } deeds { key: 4 value: 1 } deeds { key: 2 value: 60 }");
  EXPECT_TRUE(HasDot("Achievements") && HasPopup(Popup::Achievement));
  OpenFromMenu("Achievements");
  Look("achievements");
  TapTwice("achievement_row[0]/Button");
  Run(1);
  Look("achievements_claimed");
  EXPECT_EQ(Sent<Msg::GetAchievementRewards>(), 1);
  // The finished deed pays 50 gems on top of 7, and only once for the two taps. The unfinished
  // one, at 60 of 100, then moves up to the first row.
  EXPECT_EQ(Gems(), 57);
  EXPECT_THAT(Text("achievement_row[0]"), HasSubstr("60/100"));
  EXPECT_FALSE(HasDot("Achievements") || HasPopup(Popup::Achievement));
  ExpectSameAfterLogin();
  EXPECT_FALSE(HasDot("Achievements"));
}

TEST_F(Goals, TwoAchievementsTappedInOneBreathAreBothClaimed) {
  Enter("player { gem: 0 } deeds { key: 4 value: 1 } deeds { key: 2 value: 100 }");
  OpenFromMenu("Achievements");
  Tap("achievement_row[0]/Button");
  Run(0.15f);
  // After 0.15 seconds the first row hasn't given up its place, so the second claim is still at
  // index 1. The two pay 50 and 10.
  Tap("achievement_row[1]/Button");
  Run(1);
  EXPECT_EQ(Gems(), 60);
  EXPECT_FALSE(HasDot("Achievements"));
}

TEST_F(Goals, ADeedBringsItsDotsAndPopups) {
  Enter();
  EXPECT_FALSE(HasDot("Achievements") || HasDot("Tasks"));
  server.WithGame([](server::Game& game) { game.Did(server::Deed::stageReturn); });
  Run(1);
  EXPECT_TRUE(HasDot("Achievements") && HasPopup(Popup::Achievement));
  EXPECT_TRUE(HasDot("Tasks") && HasPopup(Popup::DailyTask));
}

TEST_F(Goals, AchievementsStandInOrderWhateverTheServerSays) {
  server.Answer<Msg::PlayerAchievement>([](server::Game&, auto&) {
    return Parse<Msg::PlayerAchievementResponse>(R"(
        records { id: 1 num: 5 needNum: 5 status: 2 }      records { id: 2 num: 1 needNum: 3 items { id: 999 } }
        records { id: 3 num: 1 needNum: 2 }                records { id: 4 num: 4 needNum: 0 status: 1 }
        records { id: 5 num: 250 needNum: 100 status: 1 }  records { id: 5 }  records { id: 6 status: 3 })");
  });
  Enter();
  OpenFromMenu("Achievements");
  Look("achievements_odd");
  std::vector<std::string> bars;
  for (size_t i = 0; i < Count("achievement_row"); ++i)
    bars.push_back(Text(engine::Format("achievement_row[{0}]/Bar", i)));
  // Claimable ones come first, then the running ones by how far they are, 1/2 before 1/3, and the
  // claimed one last. The second record with id 5 and the one with status 3 are left out. An
  // unknown item and a need of 0 must do no harm.
  EXPECT_THAT(bars, ElementsAre("250/100", "4/0", "1/2", "1/3", "5/5"));
}

TEST_F(Goals, ATaskAndItsBoxAreClaimedOnce) {
  Enter("player { gold: 5 } today { points: 30 deeds { key: 1 value: 30 } deeds { key: 2 value: 7 } }");
  EXPECT_TRUE(HasDot("Tasks") && HasPopup(Popup::DailyTask));
  OpenFromMenu("Tasks");
  Tap("Boxes/1");
  // At 30 points the box only shows what it holds. The task below adds 10, and at 40 the same tap
  // takes it.
  EXPECT_TRUE(Sees("DlgAwardPreview"));
  Back();
  // Holds the reply back so that both taps fall before it; only one claim may go out.
  Stall<Msg::GetDailyTaskRewards>();
  TapTwice("task_row[0]/Button");
  Resume();
  Run(0.7f);
  Look("tasks");
  EXPECT_EQ(Sent<Msg::GetDailyTaskRewards>(), 1);
  EXPECT_EQ(Text("DlgDailyTask/Now") + Text("DlgDailyTask/Total"), "40/100");
  EXPECT_TRUE(HasDot("Tasks")) << "a box is ready";
  ExpectSameAfterLogin();
  EXPECT_TRUE(HasDot("Tasks"));

  // The check above logs in again, so the dialog has to be opened anew.
  OpenFromMenu("Tasks");
  Tap("Boxes/1");
  Tap("DlgAwardInfo/Take");
  Tap("Boxes/1");
  EXPECT_THAT(Alerts(), ElementsAre("You have taken this already."));
  EXPECT_EQ(Account().player().gold(), 605) << "an hour of gold is six wins";
  EXPECT_FALSE(HasDot("Tasks") || HasPopup(Popup::DailyTask));
  ExpectSameAfterLogin();
}

TEST_F(Goals, TheDayTurnsWhileTheTasksAreOpen) {
  // The two refusals belong to the two claims below, the box and the task. The dialog still shows
  // yesterday's progress when it is tapped, and afterwards must show the new day's 0 points.
  ExpectError("Not enough points");
  ExpectError("not finished");
  for (const char* claim : {"Boxes/1", "task_row[0]/Button"}) {
    Enter("today { points: 40 deeds { key: 1 value: 30 } }");
    OpenFromMenu("Tasks");
    SkipToMidnight();
    Run(1);
    Tap(claim);
    Run(0.7f);
    EXPECT_EQ(Alerts().size(), 1);
    EXPECT_EQ(Text("DlgDailyTask/Now"), "0");
    EXPECT_FALSE(HasDot("Tasks"));
    ExpectSameAfterLogin();
  }
}

TEST_F(Goals, ARunningTaskLeadsToWhereItIsDone) {
  Enter();
  OpenFromMenu("Tasks");
  Tap("task_row[5]/Button");
  EXPECT_THAT(OpenDialogs(), ElementsAre("DlgChallengeTower"));
}

TEST_F(Goals, NoTaskLeadsToWhatIsStillLocked) {
  Lock({Msg::EUFTower, Msg::EUFRetrun});
  Enter();
  OpenFromMenu("Tasks");
  Look("tasks_early");
  // Rows for locked functions are left out and the rest close up, so the index of a row depends on
  // what is open.
  EXPECT_EQ(Count("task_row"), 6u) << "neither the tower nor the return";
  Tap("task_row[4]/Button");
  EXPECT_THAT(OpenDialogs(), ElementsAre("DlgArena"));
}

TEST_F(Goals, WhatWasDoneBeforeTheyOpenedBringsItsDots) {
  Lock({Msg::EUFAchievement, Msg::EUFDailyQeust});
  Enter("deeds { key: 2 value: 100 } today { deeds { key: 1 value: 30 } }");
  for (const auto function : {Msg::EUFAchievement, Msg::EUFDailyQeust}) {
    DataSystem::Instance().UnlockFunc(function);
    GetDlg<DlgFunctionUnlock>()->Show(function);
    // Long enough for one notice to run to its end, so the next function is shown by itself.
    Run(3.3f);
  }
  EXPECT_TRUE(HasDot("Achievements"));
  EXPECT_TRUE(HasDot("Tasks"));
}

// Every box is a quarter of the bar, however many points lie between. 50 points are halfway
// between the boxes at 40 and 60, so 0.25 + 0.125 = 0.375; beyond 100 the bar stays full.
TEST(TaskPoints, MoveTheBarAQuarterFromBoxToBox) {
  for (auto [points, part] :
       {std::pair{20, 0.125f}, {50, 0.375f}, {60, 0.5f}, {70, 0.625f}, {100, 1}, {140, 1}})
    EXPECT_EQ(DlgDailyTask::BarFraction(points), part) << points;
}

TEST_F(Goals, FunctionsAreAnnouncedOneAfterTheOther) {
  Enter();
  const auto notice = GetDlg<DlgFunctionUnlock>();
  notice->SetShowFuncs({Msg::EUFAchievement, Msg::EUFDailyQeust, Msg::EUFTower});
  notice->Show(Msg::EUFAchievement);
  Run(1);
  Look("unlock");
  EXPECT_EQ(Text("DlgFunctionUnlock/Name"), "Medals");
  // Asks for another dialog while the first notice still stands. It has to wait for the whole row
  // of notices, and is seen only at the end.
  UISystem::Instance().panelDlg->ToOpenDlg("DlgMailList", 0);
  Run(2);
  EXPECT_THAT(OpenDialogs(), ElementsAre("DlgFunctionUnlock")) << "nothing slips in between two";
  EXPECT_EQ(Text("DlgFunctionUnlock/Name"), "Tasks");
  EXPECT_TRUE(HasPopup(Popup::Achievement));
  Back();  // this one is cut short
  Run(3.3f);
  EXPECT_FALSE(Sees("DlgFunctionUnlock") || HasPopup(Popup::DailyTask));
  EXPECT_TRUE(HasDot("Tower") && Sees("DlgMailList"));
}

}  // namespace
}  // namespace VelGame
