#include "client/data/tower.h"

#include "client/arena/dlg_challenge_tower.h"
#include "client/arena/dlg_challenge_tower_info.h"
#include "client/arena/dlg_change_formation.h"
#include "client/arena/team_previews.h"
#include "client/battle/scenes/fight_grids.h"
#include "client/battle/scenes/game_battle_scene.h"
#include "client/board/hud/panel_game_play_menu_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/data/mem_stage_chapter.h"
#include "client/devtools/battle_designer_ctrl.h"
#include "client/net/requests.h"
#include "engine/ui/plain_text.h"
#include "tests/tower/fights.h"

namespace VelGame {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class TowerTest : public FightTest {
 protected:
  void EnterAt(int floor) {
    BeRich();
    Enter("player { challengeTowerLevel: " + std::to_string(floor) + " }");
  }
  void OpenList() {
    Tap(GamePlayScene::Instance->panelMenu->btnMenu);
    Tap("Menu/Tower");
    Run(0.6f);
  }
  void OpenFloor() { Tap("DlgChallengeTower/Go"); }
  void Fight() {
    OpenFloor();
    Tap("DlgChallengeTowerInfo/Start");
    Reach("GameBattleScene");
    Run(0.1f);
  }
  std::vector<int64_t> SavedIds() {
    std::vector<int64_t> ids;
    const auto account = Account();
    for (const auto& slot : account.extra().challengetowersupdragons()) ids.push_back(slot.id());
    return ids;
  }
};

TEST_F(TowerTest, TheFirstVisitCopiesTheStageTeamWhichCanBeEdited) {
  BeRich();
  Change([](server::Account& account) {
    account.mutable_extra()->mutable_stagesupdragons()->DeleteSubrange(1, 1);
  });
  Enter();
  OpenList();
  Look("list");
  EXPECT_EQ(Text("DlgChallengeTower/Number[3]"), "37");
  OpenFloor();
  Look("floor");
  EXPECT_THAT(SavedIds(), ElementsAre(21, -1, 23, 24, 25, 26));
  const std::string before = Text("DlgChallengeTowerInfo/Team/Power");

  Tap("DlgChallengeTowerInfo/Edit");
  Run(0.6f);
  const auto slots = Get<DlgChangeFormation>("DlgChangeFormation").battleCardList;
  const auto chosen = At("DlgChangeFormation/List/Touch[0]").FindAbove<UIDragonCardSmall>();
  Tap(chosen->panelTouch);  // to the first empty slot
  Tap(slots[5]->panelTouch);
  Drag(slots[0]->panelTouch, slots[2]);
  Drag(slots[3]->panelTouch, slots[5]);
  Drag(slots[4]->panelTouch, "DlgChangeFormation/Save");  // near no slot
  Look("editor");
  EXPECT_FALSE(CanTap(chosen->panelTouch));
  const std::string edited = Text("DlgChangeFormation/Power");

  Refuse<Msg::SaveChallengeTowerSupDragon>();
  Tap("DlgChangeFormation/Save");
  EXPECT_THAT(SavedIds(), ElementsAre(21, -1, 23, 24, 25, 26));
  Tap("DlgChangeFormation/Save");
  EXPECT_THAT(SavedIds(), ElementsAre(23, chosen->GetDragonID(), 21, -1, 25, 24));
  EXPECT_FALSE(Sees("DlgChangeFormation"));
  EXPECT_EQ(Text("DlgChallengeTowerInfo/Team/Power"), edited);
  EXPECT_NE(edited, before);
  ExpectSameAfterLogin();
}

TEST_F(TowerTest, TheListComesIntoSightAtThePlayersFloor) {
  EnterAt(10);
  OpenDlg<DlgChallengeTower>();
  const auto list = GetDlg<DlgChallengeTower>()->turScrollList;
  const auto& fade = list->object().Need<engine::CanvasGroup>();
  for (int frame = 0; frame < 5 && list->RowOf(0); ++frame) {
    world->Tick(0.25f);  // a slow machine's frame
    EXPECT_EQ(*fade.alpha, 0) << "the top floors flash up";
  }
  Run(0.5f);
  EXPECT_EQ(*fade.alpha, 1);
  EXPECT_TRUE(list->RowOf(600 - 10));
}

TEST_F(TowerTest, NobodyFightsWithoutATeam) {
  Enter();
  OpenList();
  Look("list_new");
  OpenFloor();
  Tap("DlgChallengeTowerInfo/Start");
  Look("floor_new");
  EXPECT_THAT(Alerts(), ElementsAre(HasSubstr("at least one dragon")));
  EXPECT_FALSE(GameBattleScene::Instance);
  Tap("DlgChallengeTowerInfo/Edit");
  Look("editor_new");
}

TEST_F(TowerTest, AWinPaysAndTheNextFloorIsFoughtInTheSameScene) {
  EnterAt(10);
  const int32_t stones = Account().player().dragonbreakstone();
  OpenList();
  Fight();
  const auto scene = GameBattleScene::Instance;
  Await("DlgBattleSuccess", 180);  // by real shots
  Look("won");
  EXPECT_EQ(Text("DlgBattleSuccess/Count[2]"), "6");
  Back();
  EXPECT_FALSE(Sees("DlgCloseGame"));
  Await("DlgChallengeTower");
  Look("list_after_win");
  EXPECT_EQ(Account().player().dragonbreakstone(), stones + 6);

  Fight();
  EXPECT_EQ(GameBattleScene::Instance, scene);
  EXPECT_EQ(Text("Hud/Title"), "Floor 11");
  EXPECT_LT(BattleSystem::Instance().memBattle->battleTime, 1);
  EXPECT_EQ(scene->Dragon->All().size(), 6 + 6);
  Await("DlgBattleSuccess", 180);
  ExpectSameAfterLogin();
  EXPECT_EQ(Tower::CurrentFloor(), 12);
}

TEST_F(TowerTest, EveryOtherEndIsADefeat) {
  EnterAt(60);
  OpenList();
  const auto expectDefeat = [&](int number) {
    Await("DlgBattleFailed", 180);
    Look("lost");
    Await("DlgChallengeTower");
    EXPECT_EQ(Sent<Msg::ChallengeTowerFail>(), number);
  };
  Fight();
  Run(1.5f);
  Look("fight");
  expectDefeat(1);  // by real shots

  Fight();
  Kill(Enemies());
  Kill(Team());
  expectDefeat(2);

  Fight();
  FightScene::live->Dragon->SetDragonFire(false);
  BattleSystem::Instance().memBattle->battleTime = 174;
  Run(2.1f);
  EXPECT_EQ(Text("Countdown"), "4");
  expectDefeat(3);
  EXPECT_EQ(Sent<Msg::ChallengeTowerPassLevel>(), 0);
}

TEST_F(TowerTest, OnlyThePlayersDragonsChangePlaces) {
  EnterAt(40);
  OpenList();
  Fight();
  const auto& scene = *GameBattleScene::Instance;
  scene.Dragon->SetDragonFire(false);
  const auto first = Team()[0], last = Team()[5];
  const auto overlay = scene.Dragon->GetDragonUI(first);
  Press(overlay->dragonArea);
  MoveTo(Middle(scene.playerDragonGrid->gridList[4]));
  MoveTo(Middle(scene.playerDragonGrid->gridList[5]));
  Look("drag");
  Release();
  Run(0.1f);
  EXPECT_EQ(first->GridId, 5);
  EXPECT_EQ(last->GridId, 0);
  EXPECT_LT(glm::distance(Middle(overlay), Middle(scene.playerDragonGrid->gridList[5])), 1);
  EXPECT_FALSE(scene.Dragon->GetDragonUI(Enemies()[0])->IsTouch());
}

TEST_F(TowerTest, TheStageGoesOnAsItWasLeft) {
  enemies = true;
  EnterAt(1);
  OpenList();
  Fight();
  const int32_t stage = MemStageChapter::running->StageNum;
  FightScene::live->Dragon->SetDragonFire(false);
  Await("DlgChallengeTower", 190);  // longer than a stage may last
  Run(0.6f);
  TapAt({5, 5});
  EXPECT_TRUE(Sees("DlgChallengeTower"));  // nothing lies behind it
  Back();
  Reach("GamePlayScene");
  RunUntil([] { return !GamePlayScene::Instance->memData->npcDragonList.empty(); }, 10);
  EXPECT_EQ(MemStageChapter::running->StageNum, stage);
  EXPECT_EQ(MemStageChapter::running->result, Msg::Run);
}

TEST_F(TowerTest, TheTopFloorPaysOnceWhateverBecomesOfItsReport) {
  BeRich();
  Change([](server::Account& account) {  // or they fall to the first shots
    for (auto& growth : *account.mutable_player()->mutable_dragonlvs()) {
      growth.set_lv(GameCfg::MaxSupDragonLevel);
      growth.set_breaklv(DataSystem::GetDragonFakeBreakLv(growth.lv()));
    }
  });
  Enter("player { challengeTowerLevel: 600 }");
  const int32_t stones = Account().player().dragonbreakstone();
  OpenList();
  Fight();
  Refuse<Msg::ChallengeTowerPassLevel>();
  Kill(Enemies());
  Await("DlgChallengeTower", 3);
  EXPECT_EQ(Alerts().size(), 1);

  Fight();
  CutReply<Msg::ChallengeTowerPassLevel>();
  Kill(Enemies());
  Reach("GameMainScene");
  Enter();
  OpenList();
  Look("list_done");
  EXPECT_FALSE(Sees("DlgChallengeTower/Go"));

  Msg::ChallengeTowerPassLevel again;
  again.set_passlevel(600);
  Request(again, [](auto&) {});
  EXPECT_EQ(Account().player().dragonbreakstone(), stones + 80);
}

TEST_F(TowerTest, ARivalStandsBeforeTheFirstGuardsWhoAreStrongerThanHe) {
  EnterAt(1);
  OpenList();
  Look("tower_leaders");
  const auto ask = [&](const auto& request, auto& reply) {
    Request(request).Then(GamePlayScene::Instance.Get(), [&](auto answer) { reply = *answer; });
    Run(0.1f);
  };
  Msg::ChallengeTowerTop all;
  all.set_num(100);
  Msg::ChallengeTowerTopResponse ranking;
  ask(all, ranking);
  ASSERT_GT(ranking.list_size(), 60);
  EXPECT_LT(ranking.list(0).level(), 600) << "the leaders crowd on the top floor";
  for (const int rank : {0, 20, 40, 60}) {
    Msg::PCDragonData whose;
    whose.set_playerid(ranking.list(rank).playerid());
    Msg::PCDragonDataResponse team;
    ask(whose, team);
    int64_t power = 0;
    for (const auto& dragon : team.records())
      power += DlgPlayerTeamSet::GetOneDragonPower(int32_t(dragon.id()), dragon.level(), dragon.star());
    const auto guards = [](int floor) {
      return GetDlg<DlgChallengeTowerInfo>()->TestGetChallengeTowerLevelPower(floor);
    };
    const int floor = ranking.list(rank).level();
    EXPECT_GE(power, guards(floor - 1)) << rank;
    EXPECT_LT(power, guards(floor)) << rank << " on floor " << floor;
  }
}

TEST_F(TowerTest, OddAnswersAreShownWithoutAnError) {
  BeRich();
  server.Answer<Msg::ChallengeTowerTopThree>([](server::Game&, auto&) {
    Msg::ChallengeTowerTopThreeResponse best;
    best.add_namelist("<b>{0}</b>");
    for (const int floor : {9, 8}) best.add_levellist(floor);
    return best;
  });
  Enter(
      R"(extra { challengeTowerSupDragons { id: 777 gridIndex: 0 } challengeTowerSupDragons { id: 22 gridIndex: 4 }
                   challengeTowerSupDragons { id: 23 gridIndex: -1 } })");
  OpenList();
  EXPECT_EQ(Text("DlgChallengeTower/Best"),
            engine::PlainLine("<b>{0}</b>") + "|9|       ---|    --|       ---|    --");
  Fight();
  ASSERT_EQ(Team().size(), 1);
  EXPECT_EQ(Team()[0]->GridId, 4);
}

TEST_F(TowerTest, ADesignersFightIsNotReported) {
  Enter();
  GameBattleScene::Load();
  Frame();  // it is there, and has not started yet
  auto& designer = *GameBattleScene::Instance->battleDesignerCtrl;
  designer.debugMode = true;
  for (auto* slot : {&designer.playerDragon.at(1), &designer.npcDragon.at(4)}) {
    slot->id = 30;
    slot->level = 101;
  }
  Run(0.1f);
  EXPECT_EQ(Enemies().at(0)->nowStar, 4);
  Kill(Enemies());
  Run(5);
  EXPECT_EQ(Sent<Msg::ChallengeTowerPassLevel>(), 0);
}

TEST_F(TowerTest, TwentyTripsLeaveNoMoreThanOne) {
  EnterAt(40);
  ExpectNothingLeftBy([&] {
    OpenList();
    Fight();
    Run(0.5f);
    Kill(Enemies());
    Await("DlgChallengeTower");
    Run(0.6f);
    Tap("DlgChallengeTower/Close");
  });
}

}  // namespace
}  // namespace VelGame
