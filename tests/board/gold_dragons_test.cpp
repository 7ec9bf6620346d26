// The play scene with gold dragons beside the egg.
#include "client/board/boosters/panel_lit_dragon_controller.h"
#include "client/board/drawer/ui_merge_item.h"
#include "tests/board/play_scene.h"
#include "tests/board/random_play.h"

namespace VelGame {
namespace {

using Places = std::map<int, int>;  // steps, by slot
using testing::ElementsAre;

// Replaces the play scene by GoldDragonScene. A position here is the board by slots plus the row
// of gold cards as a list, and both must survive a new login.
class GoldDragons : public PlaySceneTest {
 protected:
  void OnLaunch() override { engine::Scenes::Get().Redirect("GamePlayScene", "GoldDragonScene"); }
  void Enter(int gold, const Places& board, const Places& row = {}) {
    Change("player { gold: " + std::to_string(gold) + " }");
    PlaySceneTest::Enter(Stored(board) + Stored(row, "goldLitDragonIDs"));
  }
  static Places Nine(int step) {
    Places all;
    for (int slot = 0; slot < 9; ++slot) all[slot] = step;
    return all;
  }
  static Places Board() { return ByPlace(GamePlayScene::Instance->memData->playerLitDragonList); }
  // Empty places of the row are skipped, so the list tells the order of the cards and not their
  // position.
  static std::vector<int> Row() {
    std::vector<int> steps;
    for (auto& card : GamePlayScene::Instance->goldDragon->arrUIGrid)
      if (card) steps.push_back(card->Find<UIMergeItem>()->Step());
    return steps;
  }
  void ExpectSameBoardAfterLogin() {
    const auto before = std::pair(Board(), Row());
    ExpectSameAfterLogin();
    EXPECT_EQ(std::pair(Board(), Row()), before);
  }
};

TEST_F(GoldDragons, AreBoughtByTheButtonAloneAndWalkIntoTheScene) {
  Enter(350, {});
  Run(5);
  EXPECT_EQ(player->GetRes(Res::Gold), 350);
  // 350 gold pays for three dragons, and the fourth tap gives the alert.
  for (int i = 0; i < 4; ++i) Tap("GoldDragons/Buy");
  EXPECT_THAT(Alerts(), ElementsAre("Not enough gold"));
  Run(3);
  EXPECT_EQ(Board(), (Places{{2, 1}, {6, 1}, {7, 1}}));
  for (int i = 0; i < 3; ++i) Tap("Board/Egg");  // around them
  // Slots 2, 6 and 7 are held by the bought ones, so the eggs take the free slots 0, 1 and 3.
  EXPECT_EQ(Board(), (Places{{0, 1}, {1, 1}, {2, 1}, {3, 1}, {6, 1}, {7, 1}}));
  ExpectSameBoardAfterLogin();
}

TEST_F(GoldDragons, MergeInTheRowBelowTheTopStep) {
  Enter(500, Nine(6), {{0, 1}, {1, 7}, {2, 1}, {3, 7}, {4, 2}});
  Tap("GoldDragons/Buy");  // the row is full
  Look("gold_row");
  Run(5);
  // 1 and 1 give 2, which meets the other 2 and gives 3; the sevens are of the top step and stay a
  // pair.
  EXPECT_THAT(Row(), ElementsAre(3, 7, 7));
  EXPECT_EQ(player->GetRes(Res::Gold), 500);
  ExpectSameBoardAfterLogin();
}

TEST_F(GoldDragons, RaiseDragonsOfTheirStepWhileTheRowMovesUp) {
  auto board = Nine(7);
  board[1] = 2;
  board[4] = 4;
  board[5] = 6;
  // The row holds a partner for the 2, the 4 and the 6 on the board but none for its 1, so that
  // card remains.
  Enter(0, board, {{0, 2}, {1, 4}, {2, 1}, {3, 6}});
  Run(7);
  board[1] = 3;
  board[4] = 5;
  board[5] = 7;
  EXPECT_EQ(Board(), board);
  EXPECT_THAT(Row(), ElementsAre(1));
  ExpectSameBoardAfterLogin();
}

TEST_F(GoldDragons, ARaiseCountsAlsoWhenTheSceneIsLeftInItsFlight) {
  auto board = Nine(7);
  board[1] = 2;
  Enter(0, board, {{0, 2}});
  // The card has left the row but may not have arrived yet; the raise must already be booked when
  // the scene is loaded anew.
  RunUntil([&] { return Row().empty(); });
  LoadScene();
  EXPECT_EQ(Board()[1], 3);
  ExpectSameBoardAfterLogin();
}

TEST_F(GoldDragons, AnUnknownCardDoesNotBlockTheRow) {
  Enter(0, {}, {{0, 77}, {1, 3}, {2, 0}, {3, 4}});
  Run(5);
  // 77 and 0 belong to no dragon and vanish, so the 3 and the 4 behind them walk out.
  EXPECT_EQ(Board(), (Places{{2, 3}, {6, 4}}));
  ExpectSameBoardAfterLogin();
}

TEST_F(GoldDragons, OfTheTopStepBecomeASuperDragonAndFreeTheirSlots) {
  Enter(0, Nine(7));
  EXPECT_FALSE(Sees("GoldDragons/Buy"));
  for (const char* answer : {"DlgMergeDragonTips/Cancel", "DlgMergeDragonTips/Ok"}) {
    Tap("GoldDragons/MergeAll");
    Look("gold_prompt");
    Tap(answer);
  }
  // Cancel comes first in the loop, so a single message shows that it sent nothing.
  EXPECT_EQ(Sent<Msg::MergeAllSceneLitDragon>(), 1);
  Await("DlgGetNewDragon");
  Run(3);
  CloseDialogs();
  Run(10);
  EXPECT_EQ(scene->memData->GetPlayerSupDragonCount(), 1);
  Tap("Board/Egg");
  EXPECT_EQ(Board(), (Places{{0, 1}}));
  ExpectSameBoardAfterLogin();
}

TEST_F(GoldDragons, TheListOfChangesKeepsTheNewestForAWhile) {
  Enter(0, {});
  for (const int change : {5, -100, 0, 30}) Get<PanelLDGoldInfoController>("Changes").AddString(change);
  Run(0.5f);
  // Three entries fit, newest first, so the 5 is gone; later the oldest one left, the -100, goes
  // by itself.
  EXPECT_EQ(Text("GoldDragons/Changes"), "+30|+0|-100");
  Run(2);
  EXPECT_EQ(Text("GoldDragons/Changes"), "+30|+0");
}

TEST_F(GoldDragons, RandomPlayLeavesClientAndServerAlike) {
  Give(smallScroll, 4);
  Enter(100000, {{0, 3}, {1, 3}, {9, 2}});
  const auto slot = [&](int id) { return Vec2(scene->gridController->GetPosByGridId(id)); };
  PlayAtRandom(*this, seed, 3 * minute, [&](auto below) {
    switch (below(8)) {
      case 0:
        return TapAt(Middle("Board/Egg"));
      case 1:
      case 2:
        return DragAt(slot(below(12)), slot(below(12)) - Vec2(0, 80));
      // Five of the eight draws end here, so the row is refilled often.
      default:
        return TapAt(Vec2(scene->goldDragon->btnEgg->WorldPosition()));
    }
  });
  Run(15);
  EXPECT_GT(Sent<Msg::NotifyMergeSceneLitDragon>(), 10);
  EXPECT_GT(Sent<Msg::NotifyMergeScrollUnlockPart>(), 0);
  ExpectSameBoardAfterLogin();
}

}  // namespace
}  // namespace VelGame
