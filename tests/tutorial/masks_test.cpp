// The kinds of masks that the game's own lessons don't use, each put together on the spot.
#include "client/board/drawer/ui_merge_view.h"
#include "client/board/scene/panel_sup_dragon_grid_controller.h"
#include "client/data/data_system.h"
#include "client/team/dlg_team_info.h"
#include "client/tutorial/event_permeate.h"
#include "client/tutorial/guide_finders.h"
#include "client/tutorial/guide_start.h"
#include "client/tutorial/scripted_masks.h"
#include "client/tutorial/side_effects.h"
#include "client/tutorial/skip_rules.h"
#include "engine/objects/scene.h"
#include "server/rules.h"
#include "tests/tutorial/pupil.h"

using namespace VelGame;
using Holes = GuidMaskDataType;
using Action = GuidMaskOverType;

// Checks single tutorial masks on a running play scene, one small script at a time. Make enters an
// account at step 4, hides the lesson found there, puts a clone of the mask template in its place
// and returns the script that the test asked for. The test then adds steps and finders, calls Show
// and acts through Hole, which looks up the holes of the step at hand. IsFinished tells whether
// the mask ended as a tutorial step. The variant is read at launch, so it has to be set before
// Make.
class Masks : public Pupil {
 protected:
  void OnLaunch() override {
    if (!variant.empty()) engine::Scenes::Get().Redirect("GamePlayScene", variant);
    UIMergeView::autoMergeState = variant != "DrawerScene";
  }
  // A mask that isn't shown yet, in the place of the lesson on tapping, which is the tutorial's step 4.
  template <class Script>
  Script& Make(const std::string& account = "") {
    Change([](auto& all) {
      all.mutable_player()->clear_unlockfunctypes();
      all.mutable_player()->add_unlockfunctypes(Msg::EUFMergeBoard);
    });
    Enter("player { guideID: 4 } " + account);
    Lesson()->object().Hide();
    mask = engine::Clone(*engine::Template("tutorial/mask"), At("Masks"));
    mask->rect()->Fit();
    GamePlayScene::Guide->guideMaskList[1] = mask;
    return mask->Add<Script>();
  }
  template <class Finder>
  Finder& AddFinderStep(GuideMaskDataController& steps, Action action) {
    auto& finder = mask->AddChild("Finder").Add<Finder>();
    AddStep(steps, Holes::FindGuideObject, action).target.target = finder.object();
    return finder;
  }
  // The reference points into steps.data, which may move its elements as it grows, so a caller
  // fills in the step before it adds the next one.
  static GuidMaskData& AddStep(GuideMaskDataController& steps, Holes holes, Action action) {
    auto& step = steps.data.emplace_back();
    step.dataType = holes;
    step.overType = action;
    step.target.radius = 120;
    return step;
  }
  auto& Overlay() { return *mask->Find<UIGuideMoreMaskController>(); }
  // The place is looked up at each call, and at() throws when the hole is missing. So Hole(0) can
  // be tapped several times in a row while the steps beneath it change.
  Vec2 Hole(size_t index) { return Place(Overlay().items.at(index).target); }
  void Show() {
    mask->Show();
    Run(0.5f);
  }
  // Both halves count: a mask can also hide and leave the tutorial at step 4, as the one with
  // GuideSkipByFunc does.
  bool IsFinished() { return !mask->IsActive() && Step() == 5; }

  std::string variant;  // of the play scene
  engine::Ref<engine::Object> mask;
};

TEST_F(Masks, CountHatches) {
  auto& steps = Make<GuideMaskDataController>();
  auto& step = AddStep(steps, Holes::UI, Action::LitDragonCount);
  step.target.target = At("Board/Egg");
  // Three hatches are wanted and the account text names no dragon, so two taps show 2/3 and the
  // third ends the mask.
  step.param = {3};
  auto& counter = mask->Add<GuideEggTextUpdate>();
  counter.text = Overlay().textInfo;
  counter.strText = "TEXT_QUEST_HATCH";
  Show();
  TapAt(Hole(0));
  TapAt(Hole(0));
  EXPECT_EQ(*counter.text->text, "Hatch eggs: 2/3");
  TapAt(Hole(0));
  EXPECT_TRUE(IsFinished());
  EXPECT_TRUE(Sees("Hud/Hint/Finger")) << "on to merging";
}

TEST_F(Masks, CountGoldDragons) {
  variant = "GoldDragonScene";
  auto& steps = Make<GuideMaskDataController>("player { gold: 5000 } extra { stageLitDragons { id: 5 } }");
  auto& step = AddStep(steps, Holes::UI, Action::LitDragonGoldModCount);
  step.target.target = At("GoldDragons/Buy");
  // The account already has dragon 5, and it counts: with one tap that makes 2/3, and the second
  // tap reaches 3 and ends the mask.
  step.param = {3};
  auto& counter = mask->Add<GuideGoldEggTextUpdate>();
  counter.text = Overlay().textInfo;
  counter.strText = "TEXT_QUEST_HATCH";
  Show();
  TapAt(Hole(0));
  EXPECT_EQ(*counter.text->text, "Hatch eggs: 2/3");
  TapAt(Hole(0));
  EXPECT_TRUE(IsFinished());
}

TEST_F(Masks, WaitForAPressADragATapAndTheLastMerge) {
  server.WithGame([](server::Game& game) { game.ChangeDragons(22, 3, 1); });
  auto& steps = Make<GuideMaskDataController>(
      "extra { stageSupDragons { id: 22 } stageLitDragons { id: 9 gridIndex: 0 } "
      "stageLitDragons { id: 9 gridIndex: 3 } }");
  // An OnDown step ends on the press itself. Hole(1) is the egg, the second entry of uiList, and
  // nowIndex is 1 before the finger is lifted.
  AddStep(steps, Holes::UIList, Action::OnDown).uiList = {At("Menu/Open/Button"), At("Board/Egg")};
  AddStep(steps, Holes::AnyLitDragon, Action::OnDragEnd).param = {1};
  AddStep(steps, Holes::AnySupDragon, Action::OnClickScreen);
  AddStep(steps, Holes::LitDragon, Action::MergeSupDragon).param = {9};
  Tap("Board/Egg");
  Run(1);
  Show();
  PressAt(Hole(1));
  EXPECT_EQ(steps.nowIndex, 1);
  Release();
  Run(0.2f);
  DragAt(Hole(0), screen * Vec2(0.5f, 0.8f));
  ASSERT_EQ(steps.nowIndex, 2);
  ASSERT_EQ(Overlay().items.size(), 1u);
  EXPECT_EQ(Overlay().items[0].target,
            GuideTargets::OverlayArea(GuideTargets::Dragons().playerSupDragonList[0]));
  TapAt({5, 600});
  Run(1);
  DragAt(Hole(0), Hole(1));
  RunUntil([&] { return IsFinished(); }, 2);
}

TEST_F(Masks, WaitForThePreviewDragonToBeMoved) {
  auto& steps = Make<GuideMaskDataController>("extra { stageLitDragons { id: 2 } }");
  auto& dragons = GuideTargets::Dragons();
  dragons.VMemDragon = dragons.playerLitDragonList.at(0);
  AddStep(steps, Holes::VirDragon, Action::EventMoveVirDragon);
  mask->Find<engine::Image>()->takesHits = false;  // this step passes nothing on
  Show();
  DragAt(Hole(0), Hole(0) - Vec2(0, 100));
  EXPECT_TRUE(IsFinished());
  EXPECT_FALSE(GuideTargets::Overlay(dragons.VMemDragon)->guideMoveDragon);
}

TEST_F(Masks, WaitForASwapInTheTeam) {
  Give(14, 1);
  auto& steps = Make<GuideMaskDataController>("extra { stageSupDragons { id: 22 gridIndex: 0 } }");
  const auto team = OpenDlg<DlgTeamInfo>();
  Tap("DlgTeamInfo/Edit");
  Run(0.5f);
  AddFinderStep<GuideTeamFindInBag>(steps, Action::OnClick).dlg = team;
  AddFinderStep<GuideTeamFindInTeam>(steps, Action::OnClickScreen).dlg = team;
  steps.data[1].cantOnClick = true;
  AddFinderStep<GuideTeamFindChangeTeam>(steps, Action::EventChangeTeam).dlg = team;
  Show();
  TapAt(Hole(0));
  TapAt(Hole(0));
  DragAt(Hole(0), Hole(1));
  EXPECT_TRUE(IsFinished());
  // isGuide is static, so left set it would outlast this mask. Dragon 22 started at index 0, and
  // the swap has moved it to index 1.
  EXPECT_FALSE(DlgTeamInfo::isGuide);
  EXPECT_EQ(team->nowStageSupDragon[1].id(), 22);
}

TEST_F(Masks, WaitForTheStrongestDragonToBeMoved) {
  auto& steps = Make<GuideMaskDataController>(
      "extra { stageLitDragons { id: 2 gridIndex: 0 } stageLitDragons { id: 5 gridIndex: 3 } }");
  // The step's own action is Null, and the finder gets the controller through guide. Of dragon 2
  // at grid 0 and dragon 5 at grid 3 it picks the one at grid 3.
  AddFinderStep<GuideMoveFindDragonUI>(steps, Action::Null).guide = &steps;
  Show();
  EXPECT_EQ(Overlay().items.at(0).target, GuideTargets::OverlayArea(GuideTargets::Dragons().GetLitDragon(3)));
  DragAt(Hole(0), Hole(0) - Vec2(0, 100));
  EXPECT_TRUE(IsFinished());
}

TEST_F(Masks, EndWhenTheirFinderFindsNothing) {
  auto& steps = Make<GuideMaskDataController>();
  AddFinderStep<GuideMoveFindDragonUI>(steps, Action::Null).guide = &steps;
  // The helper Show() would run half a second by itself, so the object is shown directly. The end
  // then lies between 1.2 and 1.4 seconds later.
  mask->Show();
  Run(1.2f);
  EXPECT_FALSE(IsFinished());
  Run(0.2f);
  EXPECT_TRUE(IsFinished());
}

TEST_F(Masks, AreSkippedOnceWhicheverScriptComesFirst) {
  for (const bool ruleIsFirst : {true, false}) {
    SCOPED_TRACE(ruleIsFirst);
    // The count may already hold the message of the pass before, so each pass compares with the
    // number it began with.
    const int finished = Sent<Msg::FinishGuide>();
    // The rule is put on the object before the controller in one pass and after it in the other,
    // as the order of the two mustn't matter.
    auto& steps = ruleIsFirst ? Make<GuideSkipGaScroll>().object().Add<GuideMaskDataController>()
                              : Make<GuideMaskDataController>();
    AddStep(steps, Holes::UI, Action::OnClickScreen);
    if (!ruleIsFirst) mask->Add<GuideSkipGaScroll>();
    Show();
    EXPECT_TRUE(IsFinished());
    steps.GuideOver();  // as a second rule would
    EXPECT_EQ(Sent<Msg::FinishGuide>(), finished + 1);
    Quit();
  }
}

TEST_F(Masks, OfTheLastMergeNeedItsPairAndNoSuperDragon) {
  server.WithGame([](server::Game& game) { game.ChangeDragons(22, 3, 1); });
  // Each adds to the board of the one before.
  for (auto& [more, isSkipped] :
       {std::pair("stageLitDragons { id: 9 gridIndex: 0 } stageLitDragons { id: 8 gridIndex: 1 }", true),
        {"stageLitDragons { id: 9 gridIndex: 2 }", false},
        {"stageSupDragons { id: 22 }", true}}) {
    // Traced through the passes: 9 and 8 are no pair, so the mask is skipped; another 9 makes a
    // pair, so it stays; then super dragon 22 is there already, so it is skipped again.
    AddStep(Make<GuideMaskDataController>(std::string("extra { ") + more + " }"), Holes::UI,
            Action::OnClickScreen);
    mask->Add<GuideSkipMergeSup>();
    Show();
    EXPECT_EQ(IsFinished(), isSkipped) << more;
    Quit();
  }
}

TEST_F(Masks, OfAnOpenFunctionOnlyHideButThatOfAnEmptyShopEnds) {
  auto& script = Make<GuideActiveScroll>();
  script.context = At("Masks");
  auto& byFunction = mask->Add<GuideSkipByFunc>();
  byFunction.funcType = Msg::EUFMergeBoard;
  Show();
  EXPECT_FALSE(mask->IsActive());
  EXPECT_EQ(Step(), 4);
  // With its function open, this rule hides the mask and the tutorial stays at step 4. It has to
  // go before the second Show, where the other rule must decide alone and does move the tutorial
  // on.
  mask->Remove(byFunction);
  mask->Add<GuideSkipActiveScroll>();
  Show();
  EXPECT_TRUE(IsFinished());
}

TEST_F(Masks, LeaveAnObjectAndTheGiftOfTheDayBehind) {
  AddStep(Make<GuideMaskDataController>(), Holes::UI, Action::OnClickScreen);
  Player().loginRewardRes.emplace();
  mask->Add<GuideShowObjectByDis>().showObject = GamePlayScene::Instance->adAwardObj;
  mask->Add<GuideSevenDay>();
  Show();
  EXPECT_FALSE(GamePlayScene::Instance->adAwardObj->IsActive());
  TapAt({5, 600});
  EXPECT_TRUE(GamePlayScene::Instance->adAwardObj->IsActive());
  Await("DlgSevenDayAward", 2);
  Run(0.5f);
  TapAt({5, 5});
  EXPECT_TRUE(Sees("DlgSevenDayAward")) << "only its button closes it";
}

TEST_F(Masks, OfSideGuidesWaitForAClearBoard) {
  Give(14, 1);
  auto& steps = Make<GuideMaskDataController>();
  AddStep(steps, Holes::UI, Action::OnClickScreen);
  steps.isAutoFinish = false;
  GuideTargets::Steps().InitSTData(10, false);
  auto& guide = *GamePlayScene::Guide;
  // One mask serves all four guides. The tap at the end of each pass has to end it, as the next
  // pass expects it hidden while the dialog is open.
  guide.guideTeam = guide.guideFail = guide.guideMergeSupDragon = mask;
  guide.guideMergeScrollList1 = {mask};
  const std::function<void()> starts[] = {[&] { guide.CheckSupDragonNum(); },
                                          [&] { guide.Start(guide.IE_StartGuideFail()); },
                                          [&] { guide.Start(guide.IE_GuideMergeSupDragon()); },
                                          [&] { guide.Start(guide.IE_StartGuideMergeScroll()); }};
  for (auto& start : starts) {
    SCOPED_TRACE(&start - starts);
    OpenDlg<DlgTeamInfo>();
    start();
    Run(1.5f);
    EXPECT_FALSE(mask->IsActive());
    Back();
    Run(0.5f);
    EXPECT_TRUE(mask->IsActive());
    TapAt({5, 600});
  }
  EXPECT_EQ(Sent<Msg::FinishGuide>(), 0);
}

TEST_F(Masks, GiveTouchBackWhenAnAnnouncementIsCutShort) {
  Make<GuideUnlockController>().funcType = Msg::EUFTower;
  Show();
  EXPECT_TRUE(Sees("DlgFunctionUnlock"));
  EXPECT_FALSE(TouchController::isCanTouch);
  // isCanTouch is static and blocks touch everywhere, so the script must lift the block when it is
  // hidden midway, and not only when the announcement has run its course.
  mask->Hide();
  EXPECT_TRUE(TouchController::isCanTouch);
}

TEST_F(Masks, WaitForTheShopAndLeadThroughIt) {
  auto& script = Make<GuideActiveScroll>();
  const GSActiveScroll condition;
  EXPECT_FALSE(condition.CanStart());
  RunUntil([&] { return condition.CanStart(); }, 1);
  script.context = At("DlgIAPShopNew");
  script.viewName = "Power";
  script.btn = At("DlgIAPShopNew/Close");
  Show();
  TapAt(Hole(0));
  TapAt(Hole(0));
  EXPECT_TRUE(IsFinished());
  EXPECT_FALSE(Sees("DlgIAPShopNew"));
}

TEST_F(Masks, CloseOneHoleOnAPicture) {
  auto& single = Make<UIGuideMaskController>();
  // The single hole replaces the overlay of many. From here on Overlay() and Hole() have nothing
  // to find, so the egg is tapped by its own place.
  mask->Remove(Overlay());
  single.target = At("Board/Egg").Find<engine::Image>();
  Show();
  Run(2);
  // The hole closes to half the diagonal of the picture, the smallest circle round all of it: a
  // picture of 60 by 80 would give 50.
  EXPECT_NEAR(single.Current(), glm::length(single.target->rect().Size()) / 2, 1);
  TapAt(Middle("Board/Egg"));
  EXPECT_EQ(GuideTargets::FirstStepDragonCount(), 1);
}

// --- in the drawer ---

class DrawerMasks : public Masks {
 protected:
  DrawerMasks() { variant = "DrawerScene"; }
  const std::string twoCards =
      "extra { stageLitDragons { id: 2 gridIndex: 0 } stageLitDragons { id: 5 gridIndex: 3 } }";
};

TEST_F(DrawerMasks, LeadCardsIntoTheFormationAndSwapThem) {
  auto& placing = Make<GuideMoveLitDragonToScene>(twoCards);
  GuideTargets::Drawer()->ShowMerge();
  GuideTargets::Steps().InitSTData(1000000, false);  // no further lesson comes between
  for (const int32_t id : {5, 2}) {
    placing.dragonID = id;
    placing.supDragonIdx = -1;
    Show();
    DragAt(Hole(0), Hole(1));
    ASSERT_FALSE(mask->IsActive()) << id;
    Run(1);
  }
  ASSERT_EQ(GuideTargets::Dragons().playerVLitDragonList.size(), 2u);
  // Each script is removed before the next one is added, or both would be at work at the next
  // Show.
  mask->Remove(placing);

  auto& showing = mask->Add<GuideAutoInScene>();
  showing.touchOver = mask->Find<TouchController>();
  Show();
  EXPECT_EQ(Overlay().items.size(), 2u);
  TapAt({5, 600});
  ASSERT_FALSE(mask->IsActive());
  mask->Remove(showing);

  mask->Add<GuideGridChangeTeam>();
  Show();
  DragAt(Hole(0), Hole(1));
  EXPECT_FALSE(mask->IsActive());
}

TEST_F(DrawerMasks, LeadANewPlayerToHisFirstPair) {
  server.WithGame([](server::Game& game) { server::Rules().BeginAnew(game); });
  Enter();
  // The limit is in minutes, so 0.3 gives him 18 seconds on the test's calendar. Reaching step 2
  // ends the play early, and a single merge must have been enough.
  ASSERT_TRUE(PlayUntil([] { return Step() == 2; }, 0.3f));
  EXPECT_TRUE(followed.contains("TEXT_LESSON_MERGE"));
  EXPECT_EQ(Sent<Msg::MergeDragon>(), 1);
}

TEST_F(DrawerMasks, AskForAStrongerDragonThanThePreviewUntilItIsThere) {
  Enter(
      "player { guideID: 8 stageChapterID: 1004 stageChapterNum: 4 } "
      "extra { stageLitDragons { id: 2 gridIndex: 0 } stageLitDragons { id: 2 gridIndex: 1 } }");
  auto& dragons = GuideTargets::Dragons();
  const auto cards = dragons.playerMergeDragonList;
  dragons.VMemDragon = cards.at(0);
  GuideTargets::Drawer()->ShowMerge();
  Await("Masks/EarlyMerge", 4);
  dragons.VMemDragon = nullptr;
  DragAt(Place(GuideTargets::Card(cards[0])), Place(GuideTargets::Card(cards[1])));
  RunUntil([&] { return !Sees("Masks/EarlyMerge"); }, 2);
  EXPECT_EQ(Step(), 8);
}

TEST_F(DrawerMasks, AskAPlayerWhoLagsToFillHisFirstScroll) {
  Give(24, 1);
  // The mask is the same as in the test above, but this account gets the hint TEXT_GUIDE_DLG_34B
  // and a finger on the egg.
  Enter("player { guideID: 8 stageChapterID: 1001 stageChapterNum: 11 }");
  Await("Masks/EarlyMerge", 4);
  Run(1);
  Look("early_merge");
  EXPECT_TRUE(Sees("EarlyMerge/=TEXT_GUIDE_DLG_34B"));
  EXPECT_TRUE(Sees("Drawer/Egg/Finger"));
}
