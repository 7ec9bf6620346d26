// The play scene with the drawer: all little dragons are cards.
#include "client/board/drawer/ui_merge_view.h"
#include "client/board/hud/panel_game_play_menu_controller.h"
#include "client/data/mem_stage_chapter.h"
#include "tests/board/play_scene.h"
#include "tests/board/random_play.h"

namespace VelGame {
namespace {

using Places = std::map<int, int>;  // steps, by slot or cell

// Replaces the play scene by DrawerScene and reads the board as maps from place to step, so a
// whole position fits in one comparison. Cards lie in the slots of the drawer, and their copies
// stand on the cells of the field.
class Drawer : public PlaySceneTest {
 protected:
  void OnLaunch() override {
    engine::Scenes::Get().Redirect("GamePlayScene", "DrawerScene");
    // The flag is static, so it is written at each launch and no test here inherits the value of
    // another.
    UIMergeView::autoMergeState = isAutomatic;
  }
  void Enter(const Places& cards, const std::string& more = "") {
    PlaySceneTest::Enter(Stored(cards) + more);
  }

  static UIMergeView& View() { return *GamePlayScene::Instance->uiMergeView; }
  static MemGamePlay& Table() { return *GamePlayScene::Instance->memData; }
  // Reads the cards that are shown, not the data, and checks on the way that each lies on its slot
  // and that no two share one; it therefore needs a board at rest, which is why Move waits.
  static Places Cards() {
    Places cards;
    for (auto& card : View().mergeDragonView->FindAllBelow<UIMergeItem>()) {
      const int slot = card->memDragonMap->GridId;
      EXPECT_LT(glm::distance(Vec2(card->object().WorldPosition()), Slot(slot)), 1);
      EXPECT_TRUE(cards.emplace(slot, card->Step()).second) << "two cards on slot " << slot;
    }
    return cards;
  }
  static Places Copies() { return ByPlace(Table().playerVLitDragonList); }
  static Vec2 Slot(int slot) { return Vec2(View().GetPosById(slot)); }
  static Vec2 Cell(size_t cell) {
    return Vec2(GamePlayScene::Instance->supDragonGrid->gridList[cell]->WorldPosition());
  }
  void Move(int slot, Vec2 to) {
    DragAt(Slot(slot), to);
    Run(0.8f);
  }
  void ExpectSameBoardAfterLogin() {
    const Places cards = Cards(), copies = Copies();
    for (int slot = 0; slot < 12; ++slot) EXPECT_EQ(View().IsEmptyId(slot), !cards.contains(slot)) << slot;
    ExpectSameAfterLogin();
    EXPECT_EQ(Cards(), cards);
    EXPECT_EQ(Copies(), copies);
  }

  // To be set before Enter, since OnLaunch reads it.
  bool isAutomatic = false;
};

TEST_F(Drawer, CardsAreHatchedMovedAndMergedByHand) {
  Enter({{4, 3}, {5, 3}, {6, 9}});
  Tap("Drawer/Egg");
  Tap("Drawer/Egg");
  EXPECT_EQ(Cards(), (Places{{0, 1}, {1, 1}, {4, 3}, {5, 3}, {6, 9}}));
  // The two hatched cards have copies on the field, while the stored ones have none.
  EXPECT_EQ(Copies(), (Places{{4, 1}, {3, 1}}));
  View().ShowMergeGuide(true);
  Look("drawer_open");
  Run(1.7f);
  EXPECT_LT(glm::distance(Vec2(View().finger->WorldPosition()), Slot(5)), 1);
  View().ShowMergeGuide(false);

  Move(5, Slot(11));  // the second of two alike
  Move(0, Slot(8));   // its copy follows
  Move(1, Slot(6));   // another step: the nearest free slot
  EXPECT_EQ(Cards(), (Places{{2, 1}, {4, 3}, {6, 9}, {8, 1}, {11, 3}}));
  ExpectSameBoardAfterLogin();

  Move(2, Slot(8));
  EXPECT_EQ(Cards(), (Places{{4, 3}, {6, 9}, {8, 2}, {11, 3}}));
  // Two ones with a copy each became one two, so a single copy is left and cell 3 is free again.
  EXPECT_EQ(Copies(), (Places{{4, 2}}));
  EXPECT_FALSE(View().IsStopAutoMergeIE());
  ExpectSameBoardAfterLogin();
}

TEST_F(Drawer, ACardServesOnOneCellThatNoSuperDragonHolds) {
  Enter({{0, 2}, {1, 5}}, "stageSupDragons { id: 21 gridIndex: 4 }");
  Move(0, Cell(4));
  EXPECT_THAT(Alerts(), testing::ElementsAre("A super dragon stands there."));
  PressAt(Slot(0));
  MoveTo(Slot(0), Cell(3), 6);
  Look("drawer_drag");
  Release();
  // The copy on cell 3 moves along to cell 5, because a card has one copy at most.
  Move(0, Cell(5));
  EXPECT_EQ(Copies(), (Places{{5, 2}}));
  Move(1, Cell(5));
  // A copy may push out another copy, unlike a super dragon; the first card then has none, hence
  // the single badge.
  EXPECT_EQ(Copies(), (Places{{5, 5}}));
  EXPECT_EQ(Count("Drawer/Cards/Battle"), 1);
  ExpectSameBoardAfterLogin();
}

TEST_F(Drawer, ADrawnSuperDragonTakesTheCellOfACopy) {
  Enter({{0, 9}, {1, 9}, {2, 1}, {3, 2}, {4, 3}});
  // Slots 2, 3 and 4 send their copies to cells 3, 4 and 5; the drawn dragon later takes cell 4,
  // and the copy of step 2 there is gone.
  for (const int slot : {2, 3, 4}) Move(slot, Cell(size_t(slot + 1)));
  Move(0, Slot(1));
  Await("DlgGetNewDragon");
  Run(3);
  CloseDialogs();
  Run(10);
  EXPECT_TRUE(Table().HasSupDragonGrid(4));
  EXPECT_EQ(Copies(), (Places{{3, 1}, {5, 3}}));
  EXPECT_FALSE(View().IsStopAutoMergeIE());
  ExpectSameBoardAfterLogin();
}

TEST_F(Drawer, PlaysByItselfUpToTheLastPairUnlessACardIsHeld) {
  Enter({{8, 9}, {9, 9}, {10, 8}, {11, 8}});
  Tap("Drawer/Auto");
  Run(3.5f);
  // The eights merge into a nine on slot 11, but the nines stay, since a pair of the top step is
  // left to the player.
  EXPECT_EQ(Cards(), (Places{{8, 9}, {9, 9}, {11, 9}}));
  PressAt(Slot(8));
  MoveTo(Slot(8), Slot(8) + Vec2(0, 60), 3);
  Run(10);
  EXPECT_EQ(Sent<Msg::HatchEgg>(), 0);
  Release();
  Run(13.5f);
  EXPECT_EQ(Sent<Msg::HatchEgg>(), 5);
  EXPECT_GE(Sent<Msg::MergeDragon>(), 3);
  Tap("Drawer/Auto");
  Run(10);
  EXPECT_EQ(Sent<Msg::HatchEgg>(), 5);
  ExpectSameBoardAfterLogin();
}

TEST_F(Drawer, ACardThatGoesInMidDragLeavesNothingBehind) {
  Enter({{0, 2}});
  PressAt(Slot(0));
  MoveTo(Slot(0), Cell(3), 6);
  // The data of the held card vanishes while the finger is still down, so Release has nothing to
  // drop.
  Table().RemoveMemDataEvent(Table().playerMergeDragonList[0]);
  Release();
  EXPECT_FALSE(View().IsStopAutoMergeIE());
  EXPECT_EQ(Copies(), Places{});
}

TEST_F(Drawer, DragonsFromElsewhereBecomeCards) {
  Enter({{0, 2}, {40, 4}}, "stageLitDragons { id: 3 gridIndex: 0 } waitGetLitDragonIDs: 6");
  EXPECT_EQ(Get<UIMergeItem>("Drawer/Egg/Drawn").Step(), 6);
  Tap("Drawer/Egg");
  Run(1.5f);
  EXPECT_FALSE(Sees("Drawer/Egg/Drawn"));
  // Slot 40 does not exist and its card moves to 1; the little dragon of step 3 follows on 2, and
  // the waiting 6 comes out of the egg on 3.
  EXPECT_EQ(Cards(), (Places{{0, 2}, {1, 4}, {2, 3}, {3, 6}}));
  ExpectSameBoardAfterLogin();
}

TEST_F(Drawer, MakesWayForTheBossAndTheMenu) {
  Enter({{0, 2}});
  const auto stage = StageSystem::Instance().memData;
  const auto height = [] { return View().rect().Anchored().y; };
  Tap("Drawer/Handle");
  Run(1);
  Look("drawer_closed");
  Tap("Drawer/Handle");
  Run(1);
  Tap("Drawer/Menu");
  Run(1);
  EXPECT_TRUE(scene->panelMenu->IsOpen());
  EXPECT_LT(height(), -5000);

  stage->JumpStage(9);
  stage->SendEvent(EEventType::NextStage, stage);
  EXPECT_TRUE(View().IsStopAutoMergeIE());
  stage->SendEvent(EEventType::StageOver, stage, EStageLostType::Stop);
  Run(1);
  EXPECT_FALSE(View().IsStopAutoMergeIE());
  EXPECT_FALSE(scene->panelMenu->IsOpen());
  EXPECT_NEAR(height(), 0, 1);
}

TEST_F(Drawer, RandomPlayLeavesClientAndServerAlike) {
  isAutomatic = enemies = true;
  Give(smallScroll, 4);
  Enter({{0, 9}, {1, 9}, {2, 8}, {3, 8}, {4, 7}, {5, 9}}, "waitGetLitDragonIDs: [5, 7]");
  PlayAtRandom(*this, seed, 3 * minute, [&](auto below) {
    // A closed drawer is opened first, and that uses up the turn.
    if (!View().IsBoardShowState()) return View().ShowMerge();
    switch (below(8)) {
      case 0:
        return DragAt(Slot(below(12)), Cell(size_t(below(6))));
      case 1:
        return DragAt(Cell(size_t(below(6))), Cell(size_t(below(6))));
      case 2:
        return TapAt(Middle(below(4) ? "Drawer/Egg" : "Drawer/Auto"));
      case 3:
        return TapAt(Middle("Drawer/Egg"));
      default:
        return DragAt(Slot(below(12)), Slot(below(12)));
    }
  });
  // The chained assignment clears both flags and passes false to the button, so the 15 seconds
  // after it let the last moves end undisturbed.
  View().AutoBtnCLickListener(isAutomatic = enemies = false);
  Run(15);
  EXPECT_GT(Sent<Msg::MergeDragon>(), 20);
  EXPECT_GT(Sent<Msg::NotifyMergeScrollUnlockPart>(), 0);
  ExpectSameBoardAfterLogin();
}

}  // namespace
}  // namespace VelGame
