// The seven days' awards and the idle-reward box.
#include "client/board/hud/show_loot_item_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/data/mem_stage_chapter.h"
#include "client/services/btn_sr_box_controller.h"
#include "client/services/dlg_save_reward_box.h"
#include "client/stages/stage_system.h"
#include "tests/services/services.h"

namespace VelGame {
namespace {

class TimedRewards : public ServicesTest {
 protected:
  void OweLoginAwards() {
    Change([](server::Account& account) { account.mutable_player()->mutable_loginres()->Clear(); });
  }
};

TEST_F(TimedRewards, SevenDaysWaitForAPlayerWhoLeavesOneOut) {
  OweLoginAwards();
  for (int taken = 1; taken <= 7; ++taken) {
    ComeBackAfter(taken == 3 ? 2 * day : day);
    if (Sees("DlgSaveRewardBox")) Tap("DlgSaveRewardBox/Take");
    Look("seven_days");
    Tap(taken % 2 ? "DlgSevenDayAward/Take" : "DlgSevenDayAward/Close");
    EXPECT_EQ(Account().player().loginres().firstsevenrewardindex(), taken);
    EXPECT_EQ(Sees("DlgAwardInfo"), taken < 7) << "the last one is a dragon";
    if (taken > 1) continue;
    Back();
    OpenFromMenu("Days");
    Look("seven_days_taken");
    Tap("DlgSevenDayAward/Take");
  }
  EXPECT_EQ(Sent<Msg::GetFirstSevenReward>(), 7);
  Skip(day);
  ExpectSameAfterLogin();
  EXPECT_EQ(Sent<Msg::GetFirstSevenReward>(), 7);
}

TEST_F(TimedRewards, NoStageIsLostBehindTheDialogsOfTheEntry) {
  OweLoginAwards();
  enemies = true;
  ComeBackAfter(0);
  MemStageChapter::running->maxStageRecordTime = 2;
  Run(3);
  EXPECT_EQ(MemStageChapter::running->result, Msg::Run);
  Tap("DlgSevenDayAward/Take");
  Run(1);
  EXPECT_NEAR(MemStageChapter::running->stageRecordTime, 1, 0.2);
}

TEST_F(TimedRewards, TheBoxComesBackAfterFiveMinutesWithSomethingInIt) {
  Enter("player { gold: 0 }");
  EXPECT_FALSE(Sees("IdleBox"));
  Await("IdleBox", 301);
  Run(1);
  Look("idle_board");
  Tap("IdleBox");
  Look("idle_box");
  EXPECT_THAT(Text("DlgSaveRewardBox/Time/Text"), testing::StartsWith("00:05:"));
  Back();  // claims as well
  EXPECT_EQ(Player().GetRes(EPlayerResType::Gold), 50);
  EXPECT_FALSE(Sees("IdleBox"));
  ExpectSameAfterLogin();
}

TEST_F(TimedRewards, CollectingOftenLosesNothing) {
  Enter("player { gold: 0 nowEgg: 1000 }");
  for (int i = 0; i < 24; ++i) {
    Skip(300);
    UISystem::Instance().OpenDlg("DlgSaveRewardBox");
    Tap("DlgSaveRewardBox/Take");
  }
  EXPECT_EQ(Account().player().gold(), 12 * 100);
  EXPECT_GE(Account().player().nowegg(), 1000 + 12);
}

TEST_F(TimedRewards, TheBoxPaysTheRateThatItShows) {
  BeRich();
  Enter("player { stageChapterID: 1008 stageChapterNum: 38 }");
  Skip(hour);
  const auto box = OpenDlg<DlgSaveRewardBox>();
  Settle();
  EXPECT_THAT(*box->textDragonLvExpNum->text, testing::MatchesRegex("[0-9]+(\\.[0-9]{1,3})?/m"));
  const double perMinute = std::stod(box->textDragonLvExpNum->text);
  const int64_t before = Account().player().dragonlvexp();
  Tap("DlgSaveRewardBox/Take");
  EXPECT_NEAR(double(Account().player().dragonlvexp() - before), perMinute * 60, 1);
}

TEST_F(TimedRewards, TheGoldOfTheLastEnemyGathersInTheBox) {
  Enter();
  GamePlayScene::Instance->btnSRBox->Show();
  StageSystem::Instance().lastDeathNPCPos = {screen.x / 2, screen.y * 0.7f, 0};
  auto& gold = *GamePlayScene::ShowLootItem;
  gold.Start(gold.IE_TweenToBox());
  Run(1.4f);
  Look("gold_lies");
  ASSERT_EQ(gold.lootItemRoot->ChildCount(), 10);
  Look("gold_gathers");
  Run(0.5f);
  EXPECT_LT(glm::distance(gold.lootItemRoot->Child(0)->WorldPosition(),
                          GamePlayScene::Instance->saveRewardBox->WorldPosition()),
            1);
  Run(0.3f);
  EXPECT_EQ(gold.lootItemRoot->ChildCount(), 0);
}

TEST_F(TimedRewards, ANightFillsTheBoxAndPassesStages) {
  BeRich();
  Enter();
  ComeBackAfter(10 * hour);
  Run(2);
  Look("idle_night");
  EXPECT_EQ(Text("DlgSaveRewardBox/Time/Text"), "08:00:00");
  EXPECT_EQ(Text("Stages/From") + " " + Text("Stages/To"), "25 73");
  EXPECT_EQ(MemStageChapter::running->StageNum, 72);
  const int64_t gold = Player().GetRes(EPlayerResType::Gold);
  Tap("DlgSaveRewardBox/Take");
  Look("idle_flight");
  int64_t due = 0;  // of each stage that was passed
  server.WithGame([&](server::Game& game) {
    for (int stage = 24; stage < 72; ++stage) due += game.IdleLoot(1, stage).at(1);
  });
  EXPECT_EQ(Player().GetRes(EPlayerResType::Gold) - gold, due);
  ExpectSameAfterLogin();
}

}  // namespace
}  // namespace VelGame
