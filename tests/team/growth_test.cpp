// Levels, breaks and stars, played against the local server.
#include "client/board/drawer/ui_merge_view.h"
#include "client/board/scene/game_play_scene.h"
#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/net/requests.h"
#include "client/team/dlg_add_star.h"
#include "client/team/dlg_dragon_map_info.h"
#include "client/team/dlg_get_new_dragon.h"
#include "client/team/dragon_3d_image.h"
#include "client/team/dragon_card_small.h"
#include "engine/objects/scene.h"
#include "tests/support/parse.h"
#include "tests/support/player.h"

namespace VelGame {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Sets up dragons on the local server, logs in, and then plays the details and star dialogs by
// taps and holds. Own changes the server's game, so it comes before Enter, through which the
// client gets its copy. Purchases are checked on the screen, in the client's data, in the count of
// messages and in the server's account. Refuse, Cut, CutReply and Stall are set before the tap
// whose request they are to meet.
class Growth : public PlayTest {
 protected:
  static constexpr int brook = 21, pebble = 26, mare = 31, hero = 32;  // the first three are of one camp

  // Level and break are stored by id and not by star, so a second call for the same dragon
  // overwrites those of the first. Without an entry for that id the loop changes nothing.
  void Own(int id, int star, int copies, int level = 1, int breakLevel = 30) {
    server.WithGame([=](server::Game& game) {
      game.ChangeDragons(id, star, copies);
      for (auto& growth : *game.Player().mutable_dragonlvs())
        if (growth.id() == id) {
          growth.set_lv(level);
          growth.set_breaklv(breakLevel);
        }
    });
  }
  void EnterWithMeans() { Enter("player { gold: 1000000 dragonLvExp: 100000 dragonBreakStone: 1000 }"); }
  void ShowDetails(int id) {
    GetDlg<DlgDragonMapInfo>()->SetDragonId(id);
    OpenDlg<DlgDragonMapInfo>();
    Run(0.6f);
  }
  void ShowStars() {
    Tap("Menu/Open/Button");
    Tap("Menu/Items/Star");
    Run(0.6f);
  }
  // The index counts rows of the list, one for each copy, and isn't a dragon's id. When no main
  // dragon is chosen the first pick becomes it; later picks add materials, and a pick of a chosen
  // row lets it go.
  void Pick(int index) {
    Tap(GetDlg<DlgAddStar>()->turScrollList->RowOf(size_t(index))->Find<UIDragonCardSmall>()->panelTouch);
  }
  static int Level(int id) { return DataSystem::Instance().GetDragonNowLv(id); }
  static int BestStar(int id) { return DataSystem::Instance().GetHasDragonMaxStar(id); }
};

// --- levels and breaks ---

TEST_F(Growth, ATapBuysOneLevelAndAHoldManyWithOneReport) {
  Own(brook, 3, 1);
  EnterWithMeans();
  ShowDetails(brook);
  const std::string power = Text("DlgDragonMapInfo/Power");
  Tap("DlgDragonMapInfo/LevelUp");
  EXPECT_EQ(Level(brook), 2);
  EXPECT_NE(Text("DlgDragonMapInfo/Power"), power);

  Hold("DlgDragonMapInfo/LevelUp", 0.65f);  // steps at 0.25, and after 0.125, 0.105, 0.089 in whole frames
  // Summed up, the steps fall at 0.25, 0.375, 0.48 and 0.569 seconds, so four fit into 0.65: 2 + 4
  // = 6.
  EXPECT_EQ(Level(brook), 6);
  // One for the tap, one for the whole hold.
  EXPECT_EQ(Sent<Msg::LevelUpDragon>(), 2);
  Look("details_new");
  ExpectSameAfterLogin();
}

TEST_F(Growth, ClosingDuringAHoldReportsItForThatDragon) {
  Own(brook, 3, 1);
  Own(hero, 3, 1);
  EnterWithMeans();
  ShowDetails(brook);
  Press("DlgDragonMapInfo/LevelUp");
  Run(0.6f);
  // The dialog closes while the finger is still down. The closing itself has to report the levels,
  // and the release after it must not send a second message.
  Back();
  Release();
  EXPECT_GT(Level(brook), 2);
  EXPECT_EQ(Sent<Msg::LevelUpDragon>(), 1);

  ShowDetails(hero);
  Tap("DlgDragonMapInfo/LevelUp");
  // From 1 to 2 by this tap alone: none of the levels held for the other dragon may spill over.
  EXPECT_EQ(Level(hero), 2);
  ExpectSameAfterLogin();
}

TEST_F(Growth, AHoldEndsAtTheBreakWhichRaisesASkill) {
  Own(hero, 3, 2, 25);
  EnterWithMeans();
  ShowDetails(hero);
  // Two seconds are time for more than the five steps from 25 to 30, so it is the break that ends
  // the hold.
  Hold("DlgDragonMapInfo/LevelUp", 2);
  EXPECT_EQ(Level(hero), 30);
  EXPECT_EQ(Sent<Msg::LevelUpDragon>(), 1);
  Tap("DlgDragonMapInfo/Property");
  EXPECT_THAT(Text("DlgDragonMapInfo/About"), HasSubstr("<color=grey>Lv1."));
  Look("details_break");

  Tap("DlgDragonMapInfo/Break");
  EXPECT_TRUE(Sees("DlgDragonMapInfo/Property/Blink"));
  EXPECT_FALSE(Sees("DlgDragonMapInfo/Weapon/Blink"));
  EXPECT_THAT(Text("DlgDragonMapInfo/About"), HasSubstr("<color=white>Lv1."));
  EXPECT_TRUE(Sees("DlgDragonMapInfo/LevelUp"));
  EXPECT_EQ(Account().player().dragonbreakstone(), 900);
  Look("details_broken");
  ExpectSameAfterLogin();
}

TEST_F(Growth, TooLittleOfAnythingIsSaidAndNothingTaken) {
  Own(brook, 3, 1, 5);
  Own(hero, 3, 1, 30);
  // In each case one of the means falls short and the others suffice, so the alert must name that
  // one.
  const struct {
    int dragon;
    const char *button, *alert;
    int gold, experience, stones;
  } cases[] = {{brook, "LevelUp", "TEXT_GOLD_NUM_ERR", 1, 999, 99},
               {brook, "LevelUp", "TEXT_DRAGON_EXP_ERR", 9999, 1, 99},
               {hero, "Break", "TEXT_DRAGON_BREAK_STONE_ERR", 9999, 999, 1},
               {hero, "Break", "TEXT_DRAGON_EXP_ERR", 9999, 1, 999}};
  for (const auto& one : cases) {
    Enter(engine::Format("player { gold: {0} dragonLvExp: {1} dragonBreakStone: {2} }", one.gold,
                         one.experience, one.stones));
    ShowDetails(one.dragon);
    Tap(std::string("DlgDragonMapInfo/") + one.button);
    EXPECT_THAT(Alerts(), ElementsAre(TableText(one.alert)));
    const auto player = Account().player();
    EXPECT_EQ(std::tuple(player.gold(), player.dragonlvexp(), player.dragonbreakstone()),
              std::tuple(one.gold, one.experience, one.stones));
    Look("details_poor");
  }
  ExpectSameAfterLogin();
}

TEST_F(Growth, ARefusedBreakCostsNothingAndOneThatOutlivesTheDialogCounts) {
  Own(hero, 3, 1, 30);
  EnterWithMeans();
  ShowDetails(hero);
  Refuse<Msg::BreakDragon>();
  Tap("DlgDragonMapInfo/Break");
  EXPECT_EQ(Player().GetRes(EPlayerResType::DragonBreakStone), 1000);

  // The reply is held back until the dialog has closed, so the break from 30 to 60 must reach the
  // data without the dialog's help.
  Stall<Msg::BreakDragon>();
  Tap("DlgDragonMapInfo/Break");
  GetDlg<DlgDragonMapInfo>()->Close();
  Resume();
  Run(0.2f);
  EXPECT_EQ(DataSystem::Instance().GetDragonBreakLv(hero), 60);
  ExpectSameAfterLogin();
}

// --- stars ---

TEST_F(Growth, ALostConnectionTakesNothingThatItDoesNotGive) {
  Own(brook, 3, 1, 29);
  EnterWithMeans();
  ShowDetails(brook);
  // The request itself is lost, so after the next login level and gold must be as before.
  Cut<Msg::LevelUpDragon>();
  Tap("DlgDragonMapInfo/LevelUp");
  Reach("GameMainScene");
  Enter();
  EXPECT_EQ(Level(brook), 29);
  EXPECT_EQ(Player().GetRes(EPlayerResType::Gold), 1000000);

  ShowDetails(brook);
  Tap("DlgDragonMapInfo/LevelUp");
  // Here the server has done the break and only its answer is lost; the login has to bring the new
  // 60.
  CutReply<Msg::BreakDragon>();
  Tap("DlgDragonMapInfo/Break");
  Reach("GameMainScene");
  Enter();
  EXPECT_EQ(DataSystem::Instance().GetDragonBreakLv(brook), 60);
}

TEST_F(Growth, AtTheCapOfItsStarsADragonLeadsToItsNextStarAndBack) {
  Own(hero, 3, 2, 100, 100);
  Own(mare, 3, 1, 130, 160);  // its copy with four stars was used up
  EnterWithMeans();
  ShowDetails(mare);
  EXPECT_FALSE(Sees("DlgDragonMapInfo/LevelUp"));
  Look("details_above");
  ShowDetails(hero);
  Look("details_star");
  Tap("DlgDragonMapInfo/AddStar");
  Run(0.6f);
  EXPECT_EQ(GetDlg<DlgAddStar>()->mainItemData.value().idx, 1);
  EXPECT_FALSE(Sees("DlgAddStar/Confirm"));
  // The dialog opens with the copy in row 1 as the main one, which leaves the copy in row 0 to be
  // spent: two copies of three stars become one of four.
  Pick(0);
  Tap("DlgAddStar/Confirm");
  EXPECT_EQ(BestStar(hero), 4);
  EXPECT_EQ(Player().GetDragonNum(hero), 1);
  Look("star_landing");
  Look("star_landed");

  Tap("DlgAddStar/LevelUp");
  EXPECT_THAT(OpenDialogs(), ElementsAre("DlgDragonMapInfo"));
  Tap("DlgDragonMapInfo/Break");
  EXPECT_EQ(DataSystem::Instance().GetDragonBreakLv(hero), 130);
  ExpectSameAfterLogin();
}

TEST_F(Growth, ADarkDragonsStarTakesOneOfItsCampAndNoGold) {
  constexpr int dark = 39, ofItsCamp = 34;
  Own(dark, 4, 1, 200, 200);
  Own(ofItsCamp, 3, 1);
  Enter("player { gold: 0 }");
  EXPECT_TRUE(DataSystem::Instance().CheckDragonAddStarState()) << "the button after a lost stage";
  ShowDetails(dark);
  Tap("DlgDragonMapInfo/AddStar");
  Run(0.6f);
  // Only two rows are listed, so 1 minus the main one's row is the other: 0 gives 1, and 1 gives
  // 0.
  Pick(1 - GetDlg<DlgAddStar>()->mainItemData.value().idx);
  Tap("DlgAddStar/Confirm");
  EXPECT_EQ(BestStar(dark), 5);
}

TEST_F(Growth, ADragonUsedUpForAStarLeavesEveryTeam) {
  Own(brook, 4, 1);
  Own(hero, 3, 1);
  Own(mare, 3, 1);
  Own(pebble, 3, 2);
  Enter(R"(extra { stageSupDragons { id: 31 gridIndex: 0 } stageSupDragons { id: 26 gridIndex: 1 }
                   challengeTowerSupDragons { id: 31 } }
           player { attackDragons { id: 31 star: 3 level: 1 index: 1 } })");
  ShowStars();  // brook, hero, mare, pebble, pebble
  Look("star_new");
  Pick(1);
  Pick(1);  // a second tap lets it go
  Pick(0);
  EXPECT_FALSE(GetDlg<DlgAddStar>()->IsCanAddMaterialCard(*Player().dragons[hero].front()));
  Pick(4);
  Look("star_choosing");
  Tap("DlgAddStar/Materials/Touch");  // and so does a tap on its card above
  EXPECT_THAT(GetDlg<DlgAddStar>()->materialItemData, IsEmpty());
  // At four stars brook takes two others of its camp: mare's only copy and one of pebble's two. So
  // mare must leave every team while pebble keeps its place.
  Pick(2);
  Pick(3);
  Tap("DlgAddStar/Confirm");

  EXPECT_EQ(BestStar(brook), 5);
  EXPECT_FALSE(DataSystem::Instance().SupDragonInTeam(mare));
  EXPECT_TRUE(DataSystem::Instance().SupDragonInTeam(pebble));
  EXPECT_EQ(Player().arenaAttackFormation.at(1).id(), -1);
  const auto account = Account();
  EXPECT_EQ(account.extra().stagesupdragons_size(), 1);
  for (auto& place : account.extra().challengetowersupdragons()) EXPECT_NE(place.id(), mare);
  // The arena place stays in the list with -1 as its id, whereas an entry of the stage team is
  // removed.
  EXPECT_EQ(account.player().attackdragons(0).id(), -1);
  ExpectSameAfterLogin();
}

TEST_F(Growth, AStarThatTheServerDoesNotGrantChangesNothing) {
  Own(brook, 3, 2);
  Enter();
  ShowStars();
  Pick(0);
  Pick(1);
  Refuse<Msg::DragonAddStar>();
  Tap("DlgAddStar/Confirm");

  server.Answer<Msg::DragonAddStar>([](server::Game&, const Msg::DragonAddStar& asked) {
    // An answer that doesn't fit the request: the main dragon still has its old star, and two
    // materials are named although one was picked.
    Msg::DragonAddStarResponse reply;
    *reply.mutable_maindragone() = asked.maindragone();
    for (int i = 0; i < 2; ++i) *reply.add_materialdragone() = asked.maindragone();
    return reply;
  });
  ExpectError("Add Star ID Error!");
  // The picks have outlived the refusal, so the button can be tapped again without choosing anew.
  Tap("DlgAddStar/Confirm");
  EXPECT_EQ(Player().GetDragonNum(brook), 2);

  Cut<Msg::DragonAddStar>();
  Tap("DlgAddStar/Confirm");
  Enter();
  EXPECT_EQ(Player().GetDragonNum(brook), 2);
}

TEST_F(Growth, TheServerRefusesAStarForTheWrongCopies) {
  Own(brook, 3, 1);
  Own(pebble, 3, 1);
  Enter();
  ExpectError("OprateFailed");
  // No material at all; pebble, which is of the camp but not another brook; and brook's only copy,
  // which cannot be main and material at once.
  for (const char* materials :
       {"", "materialDragonE { id: 26 star: 3 }", "materialDragonE { id: 21 star: 3 }"})
    Request(Parse<Msg::DragonAddStar>(std::string("mainDragonE { id: 21 star: 3 } ") + materials));
  EXPECT_EQ(Sent<Msg::DragonAddStar>(), 3);
  ExpectSameAfterLogin();
}

TEST_F(Growth, AtItsLastStarADragonNeedsNothing) {
  BeRich();
  Own(brook, 6, 1, 400, 400);
  Enter();
  ShowStars();
  Pick(0);
  EXPECT_TRUE(Sees("DlgAddStar/TextMax"));
  EXPECT_EQ(Count("DlgAddStar/new empty star"), 1);
  EXPECT_EQ(GetDlg<DlgAddStar>()->panelTypeList->ChildCount(), 0);
  Look("star_max");
  Pick(0);
  Pick(1);
  Look("star_rich");
  Tap("DlgAddStar/Fold");
  Look("star_numbers");
}

// --- looking at a dragon ---

TEST_F(Growth, TheModelTurnsUnderTheFingerAndTheCopiesSlide) {
  BeRich();
  for (int star = 5; star <= 9; ++star) Own(hero, star, 12, 512, 530);
  Enter();
  ShowDetails(hero);
  Look("details_rich");
  const auto holder = GetDlg<DlgDragonMapInfo>()->image3D->myDragon->Parent();
  const Vec2 middle = Middle("DlgDragonMapInfo/Model");
  DragAt(middle, middle + Vec2(200, 0));
  EXPECT_NEAR(holder->Rotation().y, 140, 5);

  for (int i = 0; i < 3; ++i) TapAt(Middle("DlgDragonMapInfo/Right"));
  Tap("DlgDragonMapInfo/Fold");
  Look("details_numbers");
  EXPECT_EQ(At("DlgDragonMapInfo/Copies/Content").rect()->Anchored().x, -368);
  EXPECT_EQ(Text("DlgDragonMapInfo/CritRate/Value"), "5.00%");
}

TEST_F(Growth, ANewDragonIsRevealedBeforeATapClosesIt) {
  Enter();
  engine::Scenes::Get().Load("DrawerScene");
  Run(1);
  const auto drawer = GamePlayScene::Instance->uiMergeView;
  // The dialog stops the automatic merging and must restore the state found here, which may itself
  // have been stopped.
  const bool rested = drawer->IsStopAutoMergeIE();
  for (const int id : {brook, 44, 25}) {
    OpenDlg<DlgGetNewDragon>()->InitData(id);
    Look("new_dragon_opening");
    // Too early: the dialog is still opening and has to stay. One second later the same tap closes
    // it.
    TapAt(screen / 2.f);
    EXPECT_TRUE(Sees("DlgGetNewDragon"));
    EXPECT_TRUE(drawer->IsStopAutoMergeIE());
    Run(1);
    Look("new_dragon_" + std::to_string(id));
    TapAt(screen / 2.f);
    EXPECT_FALSE(Sees("DlgGetNewDragon"));
    EXPECT_EQ(drawer->IsStopAutoMergeIE(), rested);
  }
}

}  // namespace VelGame
