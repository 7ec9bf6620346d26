/*
 * Plays merge scrolls from the draw to the finished dragon, by taps and drags on the client and
 * against a server whose account each test can prepare. What is given, changed, refused or
 * answered differently is mostly set up before entering, since the client learns of it there or in
 * later replies. Results are then read on both sides: from the screen and the client's data, and
 * from the server's account. Many tests end by logging in again to see that both sides still
 * agree. The last groups repeat the play with the drawer in place of the board and look at the
 * nest's egg counter.
 */
#include <random>

#include "client/board/drawer/ui_merge_view.h"
#include "client/data/item_system.h"
#include "client/data/merge_scrolls.h"
#include "client/shop/offer_shops.h"
#include "client/startup/game_loading_scene.h"
#include "client/ui/ui_system.h"
#include "tests/board/play_scene.h"
#include "tests/support/parse.h"

using namespace VelGame;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Item ids as the account holds them. A scroll of the ownScroll kind is given together with the
// dragon it is for, as in Give(ownScroll, 1, 26), while a smallScroll needs no such number. The id
// 37 also stands in the text of a reply below and must change with this one.
constexpr int ticket = 37, ownScroll = 43, smallScroll = 24;

class Scrolls : public PlaySceneTest {
 protected:
  void OpenList() {
    Tap("Menu/Open/Button");
    Tap("Menu/Items/Scroll");
  }
  // Needs the scroll list open and leaves it so. It closes every card shown, then the summary of
  // ten if there is one. It does not fail when no card appears, so callers have to check what was
  // drawn.
  void Draw(const std::string& button) {
    Tap("DlgExtractMergeScroll/Draws/" + button);
    for (int i = 0; Sees("DlgGetOneScroll"); ++i) {
      // A tap during the suspense would only cut it short, so the card is given time to be
      // revealed and one tap is enough to leave it. The wait after the tap lets the next card or
      // the summary appear before the loop looks again.
      Run(1.6f);
      Look("drawn_" + button + std::to_string(i));
      Tap("DlgGetOneScroll");
      Run(1.1f);
    }
    if (!Sees("DlgGetTenScroll")) return;
    Look("ten");
    EXPECT_EQ(10u, At("DlgGetTenScroll/Cards").ChildCount());
    Tap("DlgGetTenScroll");
  }
  void Hatch() { Tap(scene->btnEgg); }
  void WelcomeDragon() {
    Await("DlgGetNewDragon", 3);
    Run(1.2f);
    Tap("DlgGetNewDragon");
  }
  // Asks the server's account, not the client, so the dragon counts from the moment it is granted,
  // even while the reply is held back. A dragon that is not in the account counts as 0.
  int Owned(int dragon) {
    const auto account = Account();
    for (const auto& owned : account.player().dragons())
      if (owned.id() == dragon) return owned.num();
    return 0;
  }
};

// The three single draws cost nothing, the ticket and 300 gems, which leaves 2700 - 300 = 2400
// gems for the ten. Each of these 13 draws adds 10 power, hence 130, and the draw by power takes
// 100 of it.
TEST_F(Scrolls, AreDrawnFreeByTicketByGemsByTenAndByPower) {
  Give(ticket, 1);
  Change("player { gem: 2700 }");
  Enter();
  OpenList();
  Look("list_empty");
  EXPECT_EQ(10u, Count("cell"));
  Tap("DlgExtractMergeScroll/Power");
  EXPECT_EQ(1u, Alerts().size());

  // With the refresh refused, the next price has to come out right without its help.
  Refuse<Msg::GetPlayerScrolls>();  // which follows the draw
  for (const char* price : {"Free", "1", "300"}) {
    EXPECT_EQ(price, Text("DlgExtractMergeScroll/One"));
    Draw("One");
  }
  EXPECT_THAT(Text("DlgExtractMergeScroll/FreeTime"), HasSubstr("15:59:"));
  // The countdown must follow the clock and not the frames played: after a single frame it shows a
  // whole hour less.
  Skip(hour);  // the machine sleeps
  Frame();
  EXPECT_THAT(Text("DlgExtractMergeScroll/FreeTime"), HasSubstr("14:59:"));
  Draw("Ten");
  EXPECT_EQ(0, player->GetRes(Res::Gem));
  EXPECT_EQ(130, player->GetRes(Res::MSPower));
  Look("list");
  Refuse<Msg::GetPlayerScrolls>();  // which follows the draw
  Draw("Power");
  EXPECT_EQ("30/100", Text("DlgExtractMergeScroll/Draws/Bar"));

  // A draw gives either a little dragon, which waits to be hatched, or a scroll among the items,
  // so both are counted: 3 single ones, 10 and 1 by power make 14.
  int drawn = player->extInfo.waitgetlitdragonids_size();
  for (auto& held : player->FindItemByID(ownScroll)) drawn += held->num();
  EXPECT_EQ(14, drawn);
  // Free draw, ticket and gems are all used up by now, so the tap must end in the dialog, and the
  // count of requests stays at the 3 from the loop.
  Tap("DlgExtractMergeScroll/One");
  EXPECT_TRUE(Sees("DlgLackDiamond"));
  EXPECT_EQ(3, Sent<Msg::DrawOneScroll>());
  ExpectSameAfterLogin();
}

// Ten of the 11 tickets go for the ten, and the single draw is the free one, so 1 is left and the
// added one makes 2. Tickets that came back would show as a larger number.
TEST_F(Scrolls, SpentTicketsStaySpentAndAFreeDrawComesAtMidnight) {
  Give(ticket, 11);
  Enter();
  // Draw takes up to 2.7 seconds a card, about 30 for these eleven, so 40 seconds leave time to
  // read the ticket price before the free draw returns.
  SkipToMidnight(40);
  OpenList();
  Draw("Ten");
  Draw("One");
  ItemSystem::Instance().ExecItem(Parse<Msg::ItemExecRet>("ret: Add staticID: 37 num: 1"));
  EXPECT_EQ(2, player->GetRes(Res::GachaMergeScroll));
  EXPECT_EQ("1", Text("DlgExtractMergeScroll/One"));
  RunUntil([&] { return Text("DlgExtractMergeScroll/One") == "Free"; });
}

TEST_F(Scrolls, AServerWithoutFreeDrawsIsNotAskedForThemAllTheTime) {  // the wait screen would take the taps
  server.Answer<Msg::GetPlayerScrolls>(
      [](server::Game&, const auto&) { return Msg::GetPlayerScrollsResponse(); });
  Enter();
  OpenList();
  Run(60);
  EXPECT_LT(Sent<Msg::GetPlayerScrolls>(), 10);
}

TEST_F(Scrolls, AFreeDrawFromTheListTakesTheMenusPointAway) {
  server.Answer<Msg::DrawOneScroll>([](server::Game& game, const Msg::DrawOneScroll&) {
    // The replaced answer has to book the free draw itself, or the account would still offer it
    // when the client asks again.
    game.account.mutable_today()->set_freedraws(1);
    return Parse<Msg::DrawOneScrollResponse>("scrolls { paramInt: 4 }");
  });
  Enter();
  Tap("Menu/Open/Button");
  Tap("Menu/Items/Draw");
  Tap("DlgIAPShopNew/Draws/Mine");
  EXPECT_TRUE(GetDlg<DlgIAPShopNew>()->CheckMSRedPoint());
  Draw("One");
  EXPECT_FALSE(GetDlg<DlgIAPShopNew>()->CheckMSRedPoint());
}

TEST_F(Scrolls, TheListKnowsOfWhatWasDrawnInTheShopAboveIt) {
  server.Answer<Msg::DrawOneScroll>([](server::Game& game, const Msg::DrawOneScroll&) {
    game.account.mutable_today()->set_freedraws(1);
    // The scroll goes into the account as well as into the reply, so that the list finds it
    // whichever of the two it goes by.
    game.Give(ownScroll, 1, 26);
    return Parse<Msg::DrawOneScrollResponse>("scrolls { paramInt: 26 }");
  });
  Change("player { gem: 300 }");
  Enter();
  OpenList();
  Tap("DlgExtractMergeScroll/Draws/Ten");
  Tap("DlgLackDiamond/Go");
  Tap("DlgIAPShopNew/Draws/One");
  Run(1.6f);
  Tap("DlgGetOneScroll");
  Run(1.1f);
  Back();
  Look("list_after_shop");
  ASSERT_THAT(OpenDialogs(), ElementsAre("DlgExtractMergeScroll"));
  // The draw in the shop was the free one: the 300 gems are untouched, the next draw costs 300,
  // and the power of one draw, 10, is on the bar.
  EXPECT_EQ("300", Text("DlgExtractMergeScroll/One"));
  EXPECT_EQ("10/100", Text("DlgExtractMergeScroll/Draws/Bar"));
  EXPECT_THAT(Text("cell[0]"), HasSubstr(UISystem::GetDragonName(26)));
}

TEST_F(Scrolls, TheShopPresentsAllTenAndLeadsToTheList) {
  BeRich();
  Give(ticket, 10);
  PlayTest::Enter();
  Tap("Menu/Open/Button");
  Tap("Menu/Items/Draw");
  Look("shop");
  Tap("DlgIAPShopNew/Draws/Ten");
  // Each card takes two steps, one to end the suspense and one to move on, by Back for odd cards
  // and by a tap for even ones. Back must not reach the question about closing the game, and the
  // summary may come only after the tenth card.
  for (int i = 0; i < 10; ++i) {
    if (i == 9) Look("suspense");
    Tap("DlgGetOneScroll");  // cuts the suspense short
    Run(0.6f);
    i % 2 ? Back() : Tap("DlgGetOneScroll");  // either goes on to the next
    ASSERT_FALSE(Sees("DlgCloseGame"));
    ASSERT_EQ(Sees("DlgGetTenScroll"), i == 9);
  }
  Run(1);
  Tap("DlgGetTenScroll");
  Tap("DlgIAPShopNew/Draws/Mine");
  EXPECT_THAT(OpenDialogs(), ElementsAre("DlgExtractMergeScroll"));
}

// Only the last of the three scrolls can be used: the first is empty and 999 is no dragon the
// client can book. The gems come to 0 + 5 - 3 = 2, as the entry with the error is not booked but
// shown as the one alert.
TEST_F(Scrolls, AnOddDrawIsBookedAsFarAsItCanBe) {
  Change("player { gem: 0 }");
  server.Answer<Msg::DrawOneScroll>([](server::Game&, const Msg::DrawOneScroll&) {
    return Parse<Msg::DrawOneScrollResponse>(
        "scrolls {} scrolls { paramInt: 999 } scrolls { paramInt: 4 } itemRet { ret: Exec staticID: 2 num: 5 "
        "}"
        "itemRet { staticID: 2 num: -3 }"  // a price need not say more
        "itemRet { ret: Err staticID: 2 num: 70 err: 'TEXT_REFUSED' }");
  });
  Enter();
  OpenList();
  Draw("One");
  EXPECT_EQ(2, player->GetRes(Res::Gem));
  EXPECT_EQ(1u, Alerts().size());
  EXPECT_THAT(player->extInfo.waitgetlitdragonids(), ElementsAre(4));
}

TEST_F(Scrolls, OneIsBegunFilledFromTheBoardAndGivesItsDragon) {  // 26 asks for 5, 5 and 6
  Give(ownScroll, 2, 26);
  Give(ownScroll, 1, 25);
  Enter(
      "stageLitDragons { id: 4 gridIndex: 0 } stageLitDragons { id: 4 gridIndex: 1 }"
      "waitGetLitDragonIDs: [6, 5]");
  EXPECT_FALSE(Sees("Board/Scroll/State"));
  OpenList();
  EXPECT_THAT(Text("cell[0]"), HasSubstr(UISystem::GetDragonName(25)));  // the better one
  Tap("cell[1]/View");
  Look("unrolled");
  Tap("DlgMergeScroll/Begin");
  EXPECT_EQ("0/3", Text("cell[1]/Active"));
  Look("list_active");
  Tap("cell[0]/View");
  EXPECT_FALSE(Sees("DlgMergeScroll/Begin") || Sees("DlgMergeScroll/Claim"));
  CloseDialogs();

  // A copy, since the merge changes the list itself. The two dragons of level 4 become a 5, which
  // the scroll takes off the board, giving 1/3. The hatched 6 makes it 2/3, and only the 5 hatched
  // after the login completes it.
  const auto pair = scene->memData->playerLitDragonList;
  Drag(pair[0], PlaceOf(pair[1]));
  Look("flight");
  Run(1);
  EXPECT_EQ(1u, Count("Board/Scroll/Mark"));  // of two equal parts
  EXPECT_EQ("1/3", Text("Board/Scroll/Count"));
  Hatch();  // taken in its first jump
  Run(1.5f);
  Look("board");
  EXPECT_THAT(Little(), ElementsAre());
  ExpectSameAfterLogin();

  // The login in between has built a new scene, so the old pointer must not be used any more.
  scene = GamePlayScene::Instance;
  Tap("Board/Scroll/State");
  Look("unrolled_active");
  Tap("DlgMergeScroll/Claim");
  EXPECT_EQ(0, Sent<Msg::MergeScroll>());
  Back();
  Hatch();
  WelcomeDragon();
  EXPECT_EQ(1, Owned(26));
  EXPECT_TRUE(DataSystem::Instance().SupDragonInTeam(26));
  EXPECT_FALSE(Sees("Board/Scroll/State") || Sees("Board/Scroll/Tip"));
  ExpectSameAfterLogin();
}

// The saved text names the dragon first and then the parts already in, so this scroll is full. Two
// requests are expected in all: the refused one on entering and one from the button, though it is
// tapped twice while the reply is held back.
TEST_F(Scrolls, AFullOneIsClaimedByItsButtonOnce) {
  Give(ownScroll, 1, 26);
  Change("player { mergeScroll: '26,5,6,5' }");
  Refuse<Msg::MergeScroll>();  // to the board, which asks for it on entering
  Enter();
  OpenList();
  Stall<Msg::MergeScroll>();
  Tap("DlgMergeScroll/Claim");
  TapAt(Middle("DlgMergeScroll/Claim"));
  Resume();
  WelcomeDragon();
  EXPECT_EQ(2, Sent<Msg::MergeScroll>());
  EXPECT_EQ(1, Owned(26));
  ExpectSameAfterLogin();
}

TEST_F(Scrolls, TheDragonOfAFullOneWaitsForWhoHasLeft) {
  Give(ownScroll, 1, 26);
  Change("player { mergeScroll: '26,5,5' }");
  Enter("waitGetLitDragonIDs: 6");
  Hatch();
  Run(0.5f);  // the last part flies
  // The hatched 6 is the last part, but the claim has not gone out while it flies. Entering again
  // has to make up for it.
  EXPECT_EQ(0, Owned(26));
  Enter();
  Run(1);
  EXPECT_EQ(1, Owned(26));
  EXPECT_TRUE(DataSystem::Instance().SupDragonInTeam(26));
  ExpectSameAfterLogin();
}

TEST_F(Scrolls, TheDragonComesThoughItsPlayerIsOnHisWayBetweenTwoScenes) {
  Give(ownScroll, 1, 26);
  Change("player { mergeScroll: '26,5,5' }");
  Enter("waitGetLitDragonIDs: 6");
  Stall<Msg::MergeScroll>();
  Hatch();
  // The server has granted the dragon here, but the client has not heard of it. One frame later
  // the scene is changing, and only then does the reply arrive.
  RunUntil([&] { return Owned(26) == 1; });
  GameLoadingScene::LoadType = EGameLoadingType::ArenaBackScene;
  engine::Scenes::Get().Load("GameLoadingScene");
  Frame();
  Resume();
  Reach("GamePlayScene");
  Run(1);
  EXPECT_TRUE(DataSystem::Instance().SupDragonInTeam(26));
  ExpectSameAfterLogin();
}

TEST_F(Scrolls, TheDragonJoinsThoughAnotherIsPutInItsCellBeforeTheReply) {
  Give(ownScroll, 1, 26);
  Change("player { mergeScroll: '26,5,5' }");
  Enter("waitGetLitDragonIDs: 6 stageSupDragons { id: 22 gridIndex: 5 }");
  Stall<Msg::MergeScroll>();
  Hatch();
  // Dragon 22 is lifted from its cell before the grant and dropped in cell 4 after it, but before
  // the reply is let through. The new dragon must find a place in the team as it is then.
  PressAt(PlaceOf(scene->memData->playerSupDragonList[0]));
  MoveTo(engine::Vec2(scene->supDragonGrid->gridList[4]->WorldPosition()));
  RunUntil([&] { return Owned(26) == 1; });
  Release();
  Resume();
  WelcomeDragon();
  EXPECT_TRUE(DataSystem::Instance().SupDragonInTeam(26));
  ExpectSameAfterLogin();
}

TEST_F(Scrolls, OneThatIsNotHeldCannotBeBegun) {
  Enter();
  ExpectError("OprateFailed");
  MergeScrolls::Activate(26);
  Run(0.2f);
  EXPECT_EQ(1u, Alerts().size());
  EXPECT_EQ(0, MergeScrolls::ActiveId());
  EXPECT_EQ("", Account().player().mergescroll());
}

TEST_F(Scrolls, AnItemWithoutAUseOfItsOwnIsUsedFromTheBag) {
  constexpr int gems = 2;
  Give(ownScroll, 1, 26);
  server.WithGame([](server::Game& game) { game.ChangeHeld(gems, 5); });
  Enter();
  const int64_t before = player->GetRes(Res::Gem);
  // The argument is a position in the list of items, not an id: 0 is the scroll, 1 the gems.
  // Afterwards only the scroll is left.
  scene->ExecPlayerItem(1);
  Run(0.2f);
  EXPECT_EQ(before + 5, player->GetRes(Res::Gem));
  EXPECT_EQ(1, Account().extra().items_size());
}

TEST_F(Scrolls, OneCannotBeUsedInsteadOfFilled) {
  Give(ownScroll, 1, 26);
  Enter();
  ExpectError("OprateFailed");
  scene->ExecPlayerItem(0);
  Run(0.2f);
  EXPECT_EQ(0, Owned(26));
  ExpectSameAfterLogin();
}

TEST_F(Scrolls, SmallOnesBeginByThemselvesOneAfterTheOther) {  // the first asks for 2, 3 and 4
  Give(smallScroll, 2);
  Enter(
      "stageLitDragons { id: 2 gridIndex: 0 } stageLitDragons { id: 3 gridIndex: 1 }"
      "stageLitDragons { id: 4 gridIndex: 2 }");
  // All three parts are on the board already, yet the scroll is still active: dragons standing
  // there are taken at the next hatch.
  EXPECT_EQ(1, MergeScrolls::ActiveId());
  Hatch();
  WelcomeDragon();
  EXPECT_EQ(1, Owned(22));
  EXPECT_EQ(2, MergeScrolls::ActiveId());
  EXPECT_EQ(3u, Count("Board/Scroll/Parts/Step"));
  EXPECT_FALSE(DataSystem::Instance().SupDragonInTeam(22)) << "he waits for the lesson on the team";
  ExpectSameAfterLogin();
}

TEST_F(Scrolls, TheDragonOfALaterSmallOneJoinsTheTeam) {  // the third asks for 3, 4 and 5
  Change([](server::Account& account) { account.set_smallscrollsbegun(2); });
  Give(smallScroll, 1);
  Enter(
      "stageLitDragons { id: 3 gridIndex: 0 } stageLitDragons { id: 4 gridIndex: 1 }"
      "stageLitDragons { id: 5 gridIndex: 2 }");
  Hatch();
  WelcomeDragon();
  EXPECT_EQ(1, Owned(30));
  EXPECT_TRUE(DataSystem::Instance().SupDragonInTeam(30));
  ExpectSameAfterLogin();
}

// One dragon and three hatched ones, less the 2 that the scroll takes, leave three. Their slots
// must be 0, 1 and 2, so none is shared and none stays blocked.
TEST_F(Scrolls, AnOlderDragonTakenAtAHatchFreesItsOwnSlotOnly) {
  Give(smallScroll, 1);
  Enter("stageLitDragons { id: 2 gridIndex: 0 }");
  for (int eggs = 0; eggs < 3; ++eggs) Hatch();
  std::vector<int> slots;
  for (auto& dragon : MemGamePlay::live->playerLitDragonList) slots.push_back(dragon->GridId);
  EXPECT_THAT(slots, testing::UnorderedElementsAre(0, 1, 2));
}

TEST_F(Scrolls, ASurpriseShowsAnEgg) {
  Change("player { mergeScroll: '4,x,5' }");
  Enter();
  Look("board_surprise");
  OpenList();
  Look("unrolled_surprise");
  EXPECT_EQ("???", Text("DlgMergeScroll/Stage"));
}

TEST_F(Scrolls, RandomPlayLeavesBothSidesAgreed) {
  Give(smallScroll, 9);
  autoMerge = true;
  Enter("waitGetLitDragonIDs: [4, 5, 3, 5, 4, 6, 4, 5]");
  // A fixed seed gives the same moves again. An open dialog is closed first, otherwise about two
  // moves in three hatch and the rest drag, sometimes a dragon onto its own place. Pauses of 0 to
  // 1.1 seconds let moves fall into flights and open requests.
  std::mt19937 random(seed);
  for (int move = 0; move < 150; ++move) {
    const auto dragons = scene->memData->playerLitDragonList;
    if (!OpenDialogs().empty())
      Back();
    else if (dragons.size() < 2 || random() % 3)
      TapAt(Middle(scene->btnEgg));
    else
      Drag(dragons[random() % dragons.size()], PlaceOf(dragons[random() % dragons.size()]));
    Run(float(random() % 12) / 10);
  }
  // Lets the last flights and replies finish before the two sides are compared.
  Run(3);
  EXPECT_GT(Sent<Msg::MergeScroll>(), 0);
  ExpectSameAfterLogin();
}

// Runs the same helpers in the drawer's scene. Merging by itself is switched off so that cards
// stay as hatched, and since that switch is static it is set back after each test.
class DrawerScrolls : public Scrolls {
  void OnLaunch() override {
    engine::Scenes::Get().Redirect("GamePlayScene", "DrawerScene");
    UIMergeView::autoMergeState = false;
  }
  void TearDown() override { UIMergeView::autoMergeState = true; }
};

TEST_F(DrawerScrolls, TakeOneCardForEachPart) {
  Give(ownScroll, 1, 26);
  Enter("waitGetLitDragonIDs: [5, 3, 6, 5]");
  if (!scene->uiMergeView->IsBoardShowState()) Tap("Drawer/Handle");
  Run(1);
  for (int i = 0; i < 3; ++i) {
    Tap("Drawer/Egg");
    Run(1.5f);
  }
  // The cards are 5, 3 and 6, and the scroll wants 5, 5 and 6. It takes one 5 and the 6 and leaves
  // the 3, until the fourth egg brings the other 5.
  MergeScrolls::Activate(26);
  Look("drawer_flight");
  EXPECT_THAT(Ids(scene->memData->playerMergeDragonList), ElementsAre(3));
  EXPECT_EQ(2u, Count("Drawer/Scroll/Mark"));
  Tap("Drawer/Egg");
  Look("drawer");
  EXPECT_EQ(3u, Count("Drawer/Scroll/Mark"));
  WelcomeDragon();
  EXPECT_EQ(1, Owned(26));
  ExpectSameAfterLogin();
}

TEST_F(DrawerScrolls, AreClaimedAfterTheLastCard) {
  Give(ownScroll, 1, 26);
  Change("player { mergeScroll: '26,5,5' }");
  // The missing 6 is in the drawer already, so the scroll is filled and claimed on entering,
  // without a hatch.
  Enter("stageLitDragons { id: 6 gridIndex: 2 }");
  WelcomeDragon();
  EXPECT_EQ(1, Owned(26));
  EXPECT_THAT(Ids(scene->memData->playerVLitDragonList), ElementsAre());
  ExpectSameAfterLogin();
}

using Nest = Scrolls;

TEST_F(Nest, CountsItsEggsAndTheHoursUntilItIsFull) {
  Enter();
  // The value is in hundredths of a second, so an egg takes an hour. After the hatch 31 eggs are
  // missing, and just under 31 hours reads as 30 and some minutes.
  player->SetRes(Res::EggCD, 360000);
  player->SetRes(Res::MaxEgg, player->GetRes(Res::NowEgg) + 30);
  Hatch();
  EXPECT_THAT(Text("EggTime"), HasSubstr("-1"));
  Press("EggTime");
  Look("nest");
  EXPECT_THAT(Text("EggTime/Bubble/Left"), HasSubstr("30:"));
  Release();
  EXPECT_FALSE(Sees("EggTime/Bubble"));
}

TEST_F(Nest, SaysOnceThatItIsEmpty) {
  Enter();
  player->SetRes(Res::EggCD, 6000);
  player->SetRes(Res::NowEgg, 0);
  Hatch();
  Look("nest_empty");
  EXPECT_EQ("60.0s", Text("DlgTipsEggEmpty/Seconds"));
  Run(5);
  EXPECT_FALSE(Sees("DlgTipsEggEmpty"));
  Hatch();
  EXPECT_FALSE(Sees("DlgTipsEggEmpty"));
}

}  // namespace
