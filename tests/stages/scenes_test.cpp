// The scenes around the play scene, as a player goes through them.
#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/data/mem_game_play.h"
#include "client/net/client_system.h"
#include "client/stages/select_stage_scene.h"
#include "client/stages/stage_result_dialogs.h"
#include "client/stages/stage_system.h"
#include "client/stages/story_set_scene.h"
#include "client/startup/game_loading_scene.h"
#include "client/ui/ui_system.h"
#include "engine/objects/scene.h"
#include "engine/system/preferences.h"
#include "tests/support/player.h"

using namespace VelGame;

class Ways : public PlayTest {
 protected:
  void ReachTheMaps() {
    server.Change([](auto& account) { account.mutable_player()->set_stagechapterid(0); });
    Launch();
    Reach("SelectStageScene");
    Run(2);
  }
};

TEST_F(Ways, LeadOverTheMapsThatAreOpen) {
  server.Change([](auto& account) {
    auto& player = *account.mutable_player();
    player.set_stagechapterid(0);  // he has left his map
    player.clear_unlockfunctypes();
    player.mutable_mapmaxstagenum()->Clear();
    for (const int best : {90, 8, -1, -1, -1}) player.add_mapmaxstagenum(best);
  });
  Launch();
  Reach("SelectStageScene");
  const auto& scene = *engine::Scenes::Get().FindFirst<SelectStageScene>();
  RunUntil([&] { return scene.guideSelectMap->IsActive(); });  // at the first visit
  EXPECT_EQ(*scene.gressObj->mRecord->text, TableFormat("TEXT_BEST_RECORD", 91));
  int expOfTenMinutes = 0;  // in the idle box: that of one win
  server.WithGame([&](server::Game& game) { expOfTenMinutes = game.WinLoot(1, 90).at(3); });
  for (const auto& tile : {scene.gressObj, scene.fireObj})
    EXPECT_THAT(*tile->textExpNum->text, testing::MatchesRegex("[0-9]+(\\.[0-9]{1,3})?/s"));
  EXPECT_NEAR(std::stod(scene.gressObj->textExpNum->text) * 600, expOfTenMinutes, 1);
  Look("maps");
  EXPECT_TRUE(scene.fireObj->mBgOpen->IsActive());
  EXPECT_FALSE(scene.fireObj->mLockObj->IsActive());
  EXPECT_TRUE(scene.waterObj->mLockObj->IsActive());
  EXPECT_EQ(*scene.waterObj->unlockText->text, TableFormat("TEXT_UNLOCK_MAP_STAGE_NUM", 120));

  Tap("Front/Maps/Water");
  Run(2);
  EXPECT_EQ(engine::Scenes::Get().ActiveName(), "SelectStageScene") << "the server has refused";
  Tap("Front/Maps/Fire");
  Reach("GamePlayScene");
  EXPECT_EQ(StageSystem::Instance().memData->GetChapterID(), 2000);
  EXPECT_THAT(server.State().player().unlockfunctypes(), testing::Contains(Msg::EUFSelectedMap));
}

TEST_F(Ways, AFirstWinPaysTheGoldThatItsBannerShows) {
  Enter("player { stageChapterID: 1002 stageChapterNum: 12 }");
  auto& stages = StageSystem::Instance();
  for (const int stage : {12, 13}) {
    const int64_t before = Player().GetRes(EPlayerResType::Gold);
    stages.memData->result = Msg::Win;
    stages.StageOver();
    Look("won_" + std::to_string(stage));
    const auto& banner = *GetDlg<DlgPassStage>();
    ASSERT_TRUE(banner.firstPassObj->IsActive());
    int64_t shown = std::stoi(banner.winLootText[0]->text);
    if (*banner.firstLootImage[0]->sprite == UISystem::GetItemIcon(server::goldItem))
      shown += std::stoi(banner.firstLootText[0]->text);
    Run(4);
    EXPECT_EQ(Player().GetRes(EPlayerResType::Gold) - before, shown) << stage;
    EXPECT_EQ(stages.mapMaxStageNum[0], Account().player().mapmaxstagenum(0)) << "the profile's best stage";
  }
}

// Whoever leaves while the banner shows its loot: the program ends, the connection breaks, another fight
// begins.
TEST_F(Ways, KeepTheWinOfWhoLeavesJustAfterIt) {
  const auto win = [this](int stage) {
    int gold = int(-Account().player().gold());
    auto& stages = StageSystem::Instance();
    EXPECT_EQ(stages.memData->StageNum, stage);
    stages.memData->result = Msg::Win;
    stages.StageOver();
    Run(0.5f);
    gold += int(Account().player().gold());
    server.WithGame([&](server::Game& game) {
      const auto& loot = stages.memData->StageStepRes->stageloots(stage % 10).items(0);
      EXPECT_EQ(gold, game.WinLoot(1, stage).at(1)) << "of stage " << stage;
      EXPECT_EQ(gold, loot.num()) << "the banner's";
    });
  };
  const std::function<void()> exits[] = {[&] { Launch(); }, [&] { server.CutConnections(); },
                                         [&] {
                                           GameLoadingScene::LoadType = EGameLoadingType::ArenaBackScene;
                                           engine::Scenes::Get().Load("GameLoadingScene");
                                         }};
  for (const int stage : {12, 18, 19})  // one of many, one that repeats, and a boss who ends his step
    for (const auto& leave : exits) {
      Change([&](auto& account) {
        account.mutable_player()->set_stagechapterid(1000 + stage % 10);
        account.mutable_player()->set_stagechapternum(stage);
        account.mutable_player()->set_mapmaxstagenum(0, stage == 18 ? 18 : stage + 1);
      });
      Enter();
      win(stage);
      leave();
      Frame();
      Reach("GamePlayScene");
      Run(1);
      win(stage == 18 ? 18 : stage + 1);
    }
}

TEST_F(Ways, LeadBackToALoopStageWhoseFirstWinIsPaid) {
  Change([](auto& account) {
    account.mutable_player()->set_stagechapterid(1008);
    account.mutable_player()->set_stagechapternum(18);
    account.mutable_player()->set_mapmaxstagenum(0, 17);
  });
  Enter();
  auto& stages = StageSystem::Instance();
  stages.memData->result = Msg::Win;
  stages.StageOver();
  Run(0.5f);
  GameLoadingScene::LoadType = EGameLoadingType::ArenaBackScene;
  engine::Scenes::Get().Load("GameLoadingScene");
  Frame();
  Reach("GamePlayScene");
  ASSERT_EQ(stages.memData->StageNum, 18);
  EXPECT_EQ(stages.memData->StageStepRes->playermaxstagenum(), 18) << "the banner promises its loot again";
}

TEST_F(Ways, LeadOverTheStoryToTheMapsOnANewDevice) {
  engine::Preferences::SetInt("EnterStorySet", 1);
  server.Change([](auto& account) { account.mutable_player()->set_stagechapterid(0); });
  Launch();
  Reach("StorySetScene");
  Run(1);
  Tap("Skip");
  Reach("SelectStageScene");
  Run(2);
  Tap("Front/Maps/Grass");
  Reach("GamePlayScene");
}

TEST_F(Ways, HaveEnemiesBeyondTheLastOnesInTheTables) {
  enemies = true;
  Enter("player { stageChapterID: 1005 stageChapterNum: 1005 }");
  RunUntil([] { return !MemGamePlay::OfPlayScene()->npcDragonList.empty(); }, 15);
}

TEST_F(Ways, LeadIntoTheChosenMapThoughAFurtherLoginIsRefused) {
  for (const bool isFirst : {true, false}) {
    ReachTheMaps();
    // What the server has heard of since the login that led here.
    Change(isFirst ? "extra { stageLitDragons { id: 3 gridIndex: 0 } }" : "player { gold: 77 }");
    isFirst ? Refuse<Msg::PlayerLogin1>() : Refuse<Msg::PlayerLogin2>();
    Tap("Front/Maps/Grass");
    Reach("GamePlayScene");
    EXPECT_EQ(StageSystem::Instance().memData->GetChapterID(), 1000);
    ExpectSameAfterLogin();
  }
}

TEST_F(Ways, LeadToTheTitleWhenTheConnectionEndsAsAnotherSceneIsAskedFor) {
  ReachTheMaps();
  Stall<Msg::StageChapterStepInfo>();
  Tap("Front/Maps/Grass");
  server.Release();  // the last reply that the map choice waits for
  server.Push(Msg::NotifyDisconnected());
  Frame();
  EXPECT_EQ(engine::Scenes::Get().ActiveName(), "GameMainScene");
  Reach("GamePlayScene");
  EXPECT_TRUE(ClientSystem::Instance().Connected());

  engine::Scenes::Get().Load("SelectStageScene");
  Frame();  // it is there, but hasn't started
  ClientSystem::Instance().Disconnect();
  Frame();
  EXPECT_EQ(engine::Scenes::Get().ActiveName(), "GameMainScene");
}

// Its fighters have their strength from the tables of the stages, which are tuned for other ends.
TEST_F(Ways, BeginWithAShortFightThatAllThreeDragonsWinTogether) {
  enemies = true;
  for (const float frame : {1 / 30.f, 1 / 20.f, 1 / 10.f}) {  // other shots hit on a slow machine
    SCOPED_TRACE(frame);
    engine::Preferences::SetInt("EnterStorySet", 1);
    Launch();
    Reach("StorySetScene");
    for (int line = 0; line < 3; ++line) {
      Run(1);
      Tap("Taps");
    }
    const auto& fight = *StorySetScene::Instance->memData;
    const auto comesWithin = [&](float seconds, auto done) {
      for (; seconds > 0 && !done(); seconds -= frame) world->Tick(frame);
      return done();
    };
    ASSERT_TRUE(comesWithin(60, [&] { return fight.playerDragonList.size() == 3; }));
    ASSERT_FALSE(fight.npcDragonList.empty());
    EXPECT_EQ(fight.npcDragonList[0]->stData->id(), 1999) << "their enemy has waited for the other two";
    EXPECT_TRUE(comesWithin(27, [&] { return fight.npcDragonList.empty(); }));
    EXPECT_EQ(fight.playerDragonList.size(), 3u);
  }
}
