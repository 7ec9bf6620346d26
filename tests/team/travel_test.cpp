// The quick battle and the return to the choice of maps, played against the local server.
#include "client/battle/weapons/fire_point_controller.h"
#include "client/board/hud/panel_game_play_menu_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/stages/level_bar_controller.h"
#include "client/stages/stage_system.h"
#include "client/ui/touch_controller.h"
#include "tests/support/player.h"

namespace VelGame {

using testing::ElementsAre;

// Sends the player on by a quick battle or back by a return, and checks stage, gold and messages,
// also when the request or its answer is lost. EnterAt prepares the stage on the server before
// logging in; Rush and OfferReturn then open their dialogs, and Rush also taps Go. Some tests set
// the stage's number or result in the client by hand, to reach a state without playing to it.
class Travel : public PlayTest {
 protected:
  void EnterAt(int stageNum) {
    BeRich();
    Change([=](server::Account& account) {
      // For stage 37 this is 1000 + 7 = 1007, for 160 it is 1000.
      account.mutable_player()->set_stagechapterid(1000 + stageNum % 10);
      account.mutable_player()->set_stagechapternum(stageNum);
    });
    Enter();
  }
  void Rush() {
    Tap("Board/QuickBattle");
    Run(0.6f);
    Tap("DlgQuickBattle/Go");
  }
  void OfferReturn() {
    Tap("Menu/Open/Button");
    Tap(GamePlayScene::Instance->panelMenu->backMenuItem);
    Run(0.6f);
  }
  static MemStageChapter& Stage() { return *StageSystem::Instance().memData; }
  static int64_t Gold() { return Player().GetRes(EPlayerResType::Gold); }
};

TEST_F(Travel, AQuickBattleLeadsAsFarAsTheSchoolHasTaught) {
  Change([](server::Account& account) { account.mutable_player()->mutable_graduateschool(8)->set_level(3); });
  EnterAt(37);
  Look("board");
  const int64_t gold = Gold();
  Rush();
  EXPECT_FALSE(Sees("Board/QuickBattle"));  // the day's only one
  Tap("Menu/Open/Button");                  // nothing may lead out of the scene now
  Run(6);
  EXPECT_FALSE(CanTap(GamePlayScene::Instance->panelMenu->teamMenuItem));
  Look("rush");
  Run(4);
  EXPECT_FALSE(TouchController::isCanTouch);
  Await("DlgQuickBattleResult", 1);
  Look("rush_result");
  // Stage numbers count from 0 and are shown from 1: 37 appears as 38, and the 52 checked at the
  // end as 53.
  EXPECT_EQ(Text("DlgQuickBattleResult/Way"), "Stage (never beyond your best)|38|53|01:30:00");
  EXPECT_EQ(Stage().StageStepRes->beginstagenum(), 50);
  EXPECT_EQ(GamePlayScene::Instance->levelBarController->currLevel(), 53);
  Tap("DlgQuickBattleResult/Take");
  EXPECT_FALSE(Sees("DlgQuickBattleResult"));
  EXPECT_GT(Gold(), gold);
  ExpectSameAfterLogin();
  EXPECT_EQ(Stage().StageNum, 52);
}

TEST_F(Travel, AQuickBattleThatFailsCostsNothing) {
  EnterAt(10);
  Refuse<Msg::QuickBattle>();
  Rush();
  Run(9);
  EXPECT_EQ(Stage().result, Msg::Run);
  Cut<Msg::QuickBattle>();
  Rush();
  Reach("GameMainScene");
  // The quick battle blocks touches, so the way out through a lost connection has to allow them
  // again.
  EXPECT_TRUE(TouchController::isCanTouch);
  Enter();
  EXPECT_EQ(Stage().StageNum, 10);
  EXPECT_EQ(Text("Board/QuickBattle"), "1");
}

TEST_F(Travel, AQuickBattleToTheLargestNumberStillMeetsEnemies) {
  server.Answer<Msg::QuickBattle>([](server::Game&, auto&) {
    return Parse<Msg::QuickBattleResponse>("offlineReward { offStageNum: 10 nowStageNum: 2147483647 }");
  });
  EnterAt(10);
  Rush();
  Await("DlgQuickBattleResult");
  // The number in the answer is far beyond the last stage and is held to it; counted from 0 that
  // is StageMaxLevel - 1.
  EXPECT_EQ(Stage().StageNum, GameCfg::StageMaxLevel - 1);
  enemies = true;
  RunUntil([] { return !GamePlayScene::Instance->memData->npcDragonList.empty(); }, 10);
}

TEST_F(Travel, ABossComesOnceThoughTheTeamIsSavedInHisBanner) {
  EnterAt(18);
  enemies = true;
  StageSystem::Instance().ChallengeBoss();
  Run(1.5f);
  StageSystem::Instance().RestarNowStage();  // begins anew between the banner's end and his coming
  // With the weapons off nobody shoots the boss down, so a second one couldn't hide behind the
  // first one's death.
  for (auto& weapon : world->Root().FindAllBelow<FirePointController>()) weapon->SetEnabled(false);
  Run(9);
  const auto body = [](auto& enemy) { return ENPCBodyType(enemy->stData->npcbodytype()); };
  EXPECT_EQ(std::ranges::count(GamePlayScene::Instance->memData->npcDragonList, ENPCBodyType::Boss, body), 1);
}

TEST_F(Travel, NeitherBeginsTooEarlyNorWhileAStageEnds) {
  EnterAt(9);
  Rush();
  // Stage 9 was too early for a quick battle. 79 isn't, so now the ending stage is what stops it;
  // it is still one short of the 80 that a return takes, which the last alert tells.
  Stage().StageNum = 79;
  Stage().result = Msg::Win;
  Tap("DlgQuickBattle/Go");
  Back();
  OfferReturn();
  Tap("DlgAffirmBack/Return");
  Stage().result = Msg::Run;
  Tap("DlgAffirmBack/Return");
  const std::string ending = TableText("TEXT_STAGE_ENDING");
  EXPECT_THAT(Alerts(), ElementsAre(TableText("TEXT_QUICKBATTLE_STAGE_NUM"), ending, ending,
                                    TableFormat("TEXT_BACK_ERROR", 80)));
  EXPECT_EQ(Sent<Msg::QuickBattle>() + Sent<Msg::StageReturn>(), 0);
}

TEST_F(Travel, AReturnPaysWhatItOffersAndLeadsToAnotherMap) {
  EnterAt(160);
  const int64_t gold = Gold();
  OfferReturn();
  Look("return");
  EXPECT_EQ(Text("DlgAffirmBack/Share/Number"), "60%");
  const std::string offered = Text("DlgAffirmBack/Gold");
  Tap("DlgAffirmBack/Return");
  // The offer is written with separators for thousands, so what was paid is formatted alike before
  // the two are compared.
  EXPECT_EQ(offered, engine::Format("x{0:N0}", Gold() - gold));
  Look("return_1");
  TapAt(screen / 2.f);
  Back();
  At("DlgCloseGame").Hide();  // all that the back key does now
  Run(1);
  Look("return_2");
  Run(4.5f);
  Look("return_3");
  Reach("SelectStageScene");
  Run(2);
  Tap("Maps/Fire");
  Reach("GamePlayScene");
  EXPECT_EQ(Stage().GetChapterID(), 2000);
  EXPECT_EQ(Stage().StageNum, 0);
  ExpectSameAfterLogin();
}

TEST_F(Travel, AReturnWhoseConnectionIsLostPaysOnceOrNotAtAll) {
  EnterAt(80);
  const int64_t gold = Gold();
  OfferReturn();
  // The request never arrives, so nothing may change. Further down only the answer is lost: the
  // server has paid, and gold must grow by the offer once.
  Cut<Msg::StageReturn>();
  Tap("DlgAffirmBack/Return");
  Reach("GameMainScene");
  Enter();
  EXPECT_EQ(Stage().StageNum, 80);
  EXPECT_EQ(Gold(), gold);

  OfferReturn();
  const std::string offered = Text("DlgAffirmBack/Gold");
  CutReply<Msg::StageReturn>();
  Tap("DlgAffirmBack/Return");
  Reach("GameMainScene");
  // Launch and not Enter: after the return no map is chosen, so the way leads to the choice of
  // maps instead of the board.
  Launch();
  Reach("SelectStageScene");
  Run(2);
  Tap("Maps/Fire");
  Reach("GamePlayScene");
  EXPECT_EQ(offered, engine::Format("x{0:N0}", Gold() - gold));
}

TEST_F(Travel, ALostStageLeadsToEveryWayOfGrowing) {
  EnterAt(80);
  for (const auto& [way, dialog] :
       {std::pair{"Upgrade", "DlgTeamInfo"}, {"Advance", "DlgAddStar"}, {"Return", "DlgAffirmBack"}}) {
    // The result is set by hand and StageOver called, so each round shows the failure dialog anew.
    Stage().result = Msg::Lost;
    StageSystem::Instance().StageOver();
    Run(4);
    Tap(std::string("DlgFailureStage/") + way);
    EXPECT_THAT(OpenDialogs(), ElementsAre(dialog));
    CloseDialogs();
  }
}

TEST_F(Travel, ARefusedReturnLeadsBackToTheStage) {
  EnterAt(80);
  OfferReturn();
  Refuse<Msg::StageReturn>();
  Tap("DlgAffirmBack/Return");
  // The refusal leads out to the main scene first and from there into the same stage, which runs
  // again.
  Reach("GameMainScene");
  Reach("GamePlayScene");
  EXPECT_EQ(Stage().StageNum, 80);
  EXPECT_EQ(Stage().result, Msg::Run);
}

}  // namespace VelGame
