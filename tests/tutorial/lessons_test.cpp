// The tutorial as it is played, also by players and connections that don't behave.
#include <random>

#include "client/data/data_system.h"
#include "client/data/item_system.h"
#include "client/data/mem_stage_chapter.h"
#include "client/data/merge_scrolls.h"
#include "client/net/requests.h"
#include "client/shop/dlg_iap_limit_gift.h"
#include "client/shop/local_purchases.h"
#include "client/shop/offers.h"
#include "client/stages/stage_system.h"
#include "client/tutorial/guide_merge_dragon.h"
#include "client/tutorial/guide_start.h"
#include "client/tutorial/quest_tips.h"
#include "client/tutorial/side_effects.h"
#include "engine/objects/scene.h"
#include "server/rules.h"
#include "tests/tutorial/pupil.h"

using namespace VelGame;

class Lessons : public Pupil {
 protected:
  Lessons() {
    server.WithGame([](server::Game& game) { server::Rules().BeginAnew(game); });
  }

  void OnLaunch() override { UseLocalPurchases(server.GrantPort()); }
  void Restart() {
    Launch();
    Reach("GamePlayScene");
  }
  void StartAt(int32_t step, const std::string& more = "") {
    Change("player { guideID: " + std::to_string(step) + " } " + more);
    Restart();
  }
  static engine::Ref<GuideMaskDataController> Steps() {
    return Lesson() ? Lesson()->object().Find<GuideMaskDataController>() : nullptr;
  }
  static bool IsOnBoard() { return GamePlayScene::Instance && ClientSystem::Instance().Connected(); }

  // Starts the program anew. Goals that take many minutes of play have been reached meanwhile.
  void ComeBackLater() {
    Settle();
    Quit();
    server.WithGame([](server::Game& game) {
      const auto* step = game.tables.Find<Config::guide_step>(game.Player().guideid());
      if (!step || step->guaid_type() != Msg::Quest) return;
      const auto kind = EGuideQuestType(step->guaid_param(0));
      const int32_t target = step->guaid_param(1);
      if (kind == EGuideQuestType::StageNum) {
        game.Player().set_stagechapterid(1000 + (target + 1) % 10);
        game.Player().set_stagechapternum(target + 1);
        game.Player().set_mapmaxstagenum(0, target);
      }
    });
    Restart();
  }
  bool PlayUntilHint(const std::string& key) {
    return PlayUntil([&] { return Hint() == key; }, 0.5f);
  }
  void FinishStep() {
    const int32_t step = Step();
    const auto isFree = [] { return GamePlayScene::Guide->CanBeginGuide() || Lesson(); };
    if (!PlayUntil([&] { return !IsOnBoard() || (Step() != step && isFree()); }, 3))
      GiveUp(Line::current(),
             "stuck at step " + std::to_string(step) + ", with " + testing::PrintToString(OpenDialogs()));
  }
};

// --- the whole of it ---

class LessonsOnAScreen : public Lessons, public testing::WithParamInterface<int> {};

TEST_P(LessonsOnAScreen, AreAllFollowedToTheEnd) {
  screen = GetParam() == 540 ? Vec2(540, 1200) : Vec2(720, 1280);
  for (Restart(); !IsTaught();) {
    if (GuideTargets::Steps().stData->guaid_type() == Msg::Quest) ComeBackLater();
    FinishStep();
    PlayUntil([] { return !GamePlayScene::Guide->HasGuideActive(); }, 1);
  }
  ExpectAllUnlocked();
  const auto& guide = *GamePlayScene::Guide;
  auto masks = guide.guideMaskList;
  masks.push_back(guide.guideAddStar);
  for (auto& mask : masks)
    if (const auto steps = mask ? mask->FindBelow<GuideMaskDataController>(true) : nullptr)
      for (auto& step : steps->data) EXPECT_TRUE(followed.contains(step.strText)) << step.strText;
  EXPECT_EQ(Sent<Msg::ActiveMergeScroll>(), 1);
}
INSTANTIATE_TEST_SUITE_P(Widths, LessonsOnAScreen, testing::Values(540, 720));

TEST_F(Lessons, PointNoFingerAtWhatTheySwallow) {
  Restart();
  for (auto& lesson : At("Masks").FindAllBelow<GuideMaskDataController>(true))
    for (auto& step : lesson->data) EXPECT_FALSE(step.isShowFingerMark && step.cantOnClick) << step.strText;
}

TEST_F(Lessons, AnnounceOnlyWhatTheMenuDidNotLeadToBefore) {
  Restart();
  for (auto& opening : At("Masks").FindAllBelow<GuideUnlockController>(true))
    EXPECT_THAT(opening->funcType, testing::Not(testing::AnyOf(Msg::EUFAddStar, Msg::EUFIAP)));
}

TEST_F(Lessons, GiveAwayNoDragonThatIsSoldAsAGift) {
  Restart();
  for (auto& step : CfgMgr::GetTable<Config::guide_step>()->records())
    for (auto& reward : ItemsOfPairs(step.reward_item()))
      for (auto& sold : Catalogue().GetProduct(std::string(GameCfg::FirstGiftID))->items())
        EXPECT_FALSE(reward.id == sold.id() &&
                     CfgMgr::GetRecordById<Config::item>(reward.id)->item_type() == Msg::SupDragonMap)
            << "step " << step.id();
}

// An account holds only the id of its step: a row that moves takes every saved player with it.
TEST_F(Lessons, KeepThePlacesOfSavedAccounts) {
  // Step 12 was a quest once, whose reward the next one pays. He has no scroll to begin.
  StartAt(12, "player { guideState: 1 }");
  RunUntil([] { return Step() == 13; }, 5);
  EXPECT_EQ(Account().player().guideid(), 13);
  EXPECT_EQ(Account().player().guidestate(), 0);

  for (auto& [step, place] : {std::pair(10, "TEXT_QUEST_STAGE_6"),
                              {13, "TEXT_QUEST_BOSS_10"},
                              {14, "TEXT_LESSON_AUTO_MERGE"},
                              {31, "TEXT_QUEST_STAGE_82"},
                              {32, "TEXT_LESSON_FAREWELL"}}) {
    Quit();
    StartAt(step);
    Run(5);
    EXPECT_EQ(Lesson() ? Hint() : GuideTargets::Steps().stData->tips_text(), place);
  }
}

TEST_F(Lessons, GoOnAfterEveryKindOfBreakAndPayOnce) {
  AllowError("");  // of lost connections
  const auto paid = [&] { return Sent<Msg::GetGuideReward>(); };
  int quests = 0;
  for (Restart(); !IsTaught();) {
    const int32_t step = Step();
    SCOPED_TRACE("step " + std::to_string(step));
    const auto record = GuideTargets::Steps().stData;
    const bool isQuest = record->guaid_type() == Msg::Quest;
    const auto playOn = [&] {
      ComeBackLater();
      ASSERT_EQ(Step(), step);
      FinishStep();
    };

    const auto isInTheMiddle = [] {
      const auto steps = Steps();
      return steps ? steps->nowIndex > 0 || steps->data.size() == 1 : Hint() == "TEXT_LESSON_SCROLL_VIEW";
    };
    PlayUntil(isInTheMiddle, isQuest ? 0 : 0.5f);
    Cut<Msg::FinishGuide>();
    playOn();  // the program was ended in the middle; now the server never hears of the end
    if (!isQuest) {
      playOn();
      continue;
    }
    Cut<Msg::GetGuideReward>();
    playOn();

    ComeBackLater();
    PlayUntil([&] { return Sees("DlgQuestReward2"); }, 1);
    Run(0.5f);
    const auto before = Account().player();
    CutReply<Msg::GetGuideReward>();
    Tap("DlgQuestReward2/Take");
    Restart();
    ASSERT_EQ(Step(), step + 1);
    for (auto& item : ItemsOfPairs(record->reward_item()))
      if (item.id == server::gemItem)
        EXPECT_EQ(Player().GetRes(EPlayerResType::Gem), before.gem() + item.num);
    ++quests;
  }
  EXPECT_EQ(paid(), 2 * quests) << "one claim that was cut, and one that was paid";
  ExpectAllUnlocked();
}

TEST_F(Lessons, NeverTrapAWaywardPlayer) {
  enemies = true;
  AllowError("OprateFailed");  // he asks for what he can't have
  std::mt19937 random(seed);
  const auto anywhere = [&] { return screen * Vec2(random() % 1000, random() % 1000) / 1000.f; };
  for (Restart(); !IsTaught();) {
    Change("player { gold: 0 gem: 0 dragonLvExp: 0 graduateCoin: 0 }");
    ComeBackLater();
    for (int move = 0; move < 60 && IsOnBoard(); ++move) {
      if (Sees("DlgCloseGame") || move % 7 == 6)
        Back();
      else if (move % 10 == 0)
        Act();
      else if (const Vec2 from = anywhere(); move % 3 == 0)
        DragAt(from, anywhere());
      else
        TapAt(from);
      Run(0.15f);
    }
    if (!IsOnBoard() || IsTaught()) {  // he has found the way to another scene
      Restart();
      continue;
    }
    if (Sees("DlgCloseGame")) Back();
    PlayUntil([] { return !GamePlayScene::Guide->HasGuideActive(); }, 1);
    ASSERT_FALSE(GamePlayScene::Guide->HasGuideActive()) << "step " << Step();
    RunUntil([] { return TouchController::isCanTouch; }, 4);
    if (!IsTaught()) ComeBackLater();
    if (!IsTaught()) FinishStep();
  }
  ExpectAllUnlocked();
}

// --- quests ---

TEST_F(Lessons, AQuestIsShownCountedAndPaidOnce) {
  StartAt(2);
  Run(1);
  Look("quest_banner");
  Run(3.5f);
  Tap("Board/Egg");
  Look("quest_panel");
  EXPECT_EQ(Text("Quest/Info"), "Hatch eggs: 1/10");
  const auto endOf = [&](const char* part) { return At(part).rect()->WorldCorners()[2].x; };
  EXPECT_NEAR(endOf("Quest/Touch"), endOf("Quest/Info"), 1) << "beside the text a tap is for the sky";
  Tap("Quest/Touch");
  Look("quest_dialog");
  Tap("DlgQuestReward/Go");
  Run(1.2f);
  EXPECT_FALSE(Sees("Quest/Info")) << "it has been read, and folds";

  Msg::GetGuideReward claim;
  claim.set_guidestepid(2);
  const auto expectRefused = [&] {
    const int64_t gold = Account().player().gold();
    ExpectError("OprateFailed");
    Request(claim, [](auto&) {});
    EXPECT_EQ(Account().player().gold(), gold);
  };
  expectRefused();  // too early

  ASSERT_TRUE(PlayUntil([&] { return Sees("DlgQuestReward2"); }, 1));
  Run(0.6f);
  Look("quest_reward");
  EXPECT_EQ(Text("DlgQuestReward2/Quest"), "Hatch eggs: 10/10");
  TapAt(screen * Vec2(0.5f, 0.85f));
  EXPECT_TRUE(Sees("DlgQuestReward2")) << "a tap that was meant for the sky dismissed it";
  Back();
  const int64_t gold = Account().player().gold();
  Tap("Quest/Touch");
  Tap("DlgQuestReward2/Take");
  EXPECT_EQ(Account().player().gold(), gold + 300);
  EXPECT_EQ(Step(), 3);
  expectRefused();  // again
}

TEST_F(Lessons, ARewardLeavesTheLootOfItsStageInSight) {
  enemies = true;
  BeRich();
  StartAt(5, "player { stageChapterID: 1001 stageChapterNum: 1 }");
  ASSERT_TRUE(PlayUntil([&] { return Sees("DlgQuestReward2"); }, 5));
  Run(0.8f);
  Look("quest_and_loot");
  EXPECT_LT(At("DlgQuestReward2/Panel/Title").rect()->WorldCorners()[2].y,
            At("DlgPassStage").rect()->WorldCorners()[0].y);
}

TEST_F(Lessons, ABossThatIsCalledAtOnceIsNotPaidForYet) {
  StartAt(13, "player { stageChapterID: 1008 stageChapterNum: 8 }");
  Run(1);
  StageSystem::Instance().ChallengeBoss();
  Run(6);
  ASSERT_EQ(MemStageChapter::running->StageNum, 9);
  EXPECT_FALSE(GuideTargets::Steps().isGuideStepFish);
}

TEST_F(Lessons, ARewardThatWaitedIsNotOfferedAfterItWasTaken) {
  StartAt(5, "player { stageChapterID: 1003 stageChapterNum: 3 guideState: 1 }");
  Await("DlgQuestReward2", 4);  // by the panel; the check of the goal offers it once more
  Run(3);
  Tap("DlgQuestReward2/Take");
  Run(3);
  EXPECT_THAT(OpenDialogs(), testing::IsEmpty());
  EXPECT_EQ(Sent<Msg::GetGuideReward>(), 1);
}

TEST_F(Lessons, TheIdleFingerShowsEggAndPairUntilItsStep) {
  StartAt(3, "extra { stageLitDragons { id: 1 gridIndex: 0 } }");
  const auto& hint = *GamePlayScene::Instance->guideMergeDragon;
  Run(hint.guideTime + 0.2f);
  EXPECT_EQ(Place(At("Hud/Hint/Finger")), Place(At("Board/Egg")));
  Tap("Board/Egg");
  EXPECT_FALSE(Sees("Hud/Hint/Finger"));
  Run(hint.guideTime + 0.1f);
  const auto first = GuideTargets::Overlay(GuideTargets::Dragons().playerLitDragonList[0]);
  EXPECT_LT(glm::distance(Place(At("Hud/Hint/Finger")), Place(first)), 30);

  StartAt(16);
  Run(1);
  EXPECT_FALSE(Sees("Hud/Hint"));
}

// --- masks ---

TEST_F(Lessons, AMaskLetsOnlyItsTargetsBeTouched) {
  Restart();
  Run(1);
  TapAt(Middle("Menu/Open/Button"));
  Back();
  EXPECT_FALSE(Sees("Menu/Card"));
  EXPECT_FALSE(Sees("DlgCloseGame"));
  TapAt(Middle("Board/Egg"));
  EXPECT_EQ(GuideTargets::Dragons().GetPlayerLitDragonCount(), 1);
}

TEST_F(Lessons, AMaskThatHasEndedHearsNoMoreMerges) {
  Restart();
  PlayUntil([] { return Steps() && Steps()->nowIndex == 2; }, 1);
  Steps()->GuideOver();
  PlayUntil([] { return GuideTargets::FirstStepDragonCount() == 0; }, 1);
  EXPECT_EQ(Sent<Msg::FinishGuide>(), 1);
}

TEST_F(Lessons, ADialogThatWasAboutToOpenWaitsForTheLesson) {
  StartAt(3, "player { guideState: 1 }");
  Await("DlgQuestReward2", 4);
  GuideController::OfferSevenDayAward();
  Tap("DlgQuestReward2/Take");
  Run(3);
  ASSERT_TRUE(Lesson());
  EXPECT_THAT(OpenDialogs(), testing::IsEmpty());
  Steps()->GuideOver();
  Await("DlgSevenDayAward", 2);
}

TEST_F(Lessons, AMaskMakesWayForADragonThatArrivesMeanwhile) {
  StartAt(17);
  ASSERT_TRUE(PlayUntilHint("TEXT_LESSON_SCHOOL_BUY"));
  Msg::ItemExecRet dragon;
  server.WithGame([&](server::Game& game) { dragon = game.Give(14, 1); });
  ItemSystem::Instance().ExecItem(dragon);
  Await("DlgGetNewDragon", 3);
  Run(10);
  Look("dragon_in_a_lesson");
  TapAt(screen / 2.f);
  Run(1);
  EXPECT_FALSE(Sees("DlgGetNewDragon"));
  EXPECT_EQ(Hint(), "TEXT_LESSON_SCHOOL_BUY");
}

TEST_F(Lessons, ALessonWithNothingToPointAtEnds) {
  StartAt(1, "player { maxLitDragonNum: 1 }");  // so there is never a pair
  const auto isOver = [&] {
    PressAt(screen / 2.f);
    Release();
    return Step() == 2;
  };
  EXPECT_TRUE(PlayUntil(isOver, 0.3f)) << "or only for those who stop tapping";
}

TEST_F(Lessons, TheFirstOneWaitsWhileStagesAreLost) {
  enemies = true;
  Restart();
  for (int32_t index = 0; index < 3; ++index) {
    Run(100);
    ASSERT_TRUE(Lesson());
    ASSERT_TRUE(PlayUntil([&] { return !Steps() || Steps()->nowIndex > index; }, 0.5f));
  }
  EXPECT_EQ(Sent<Msg::MergeDragon>(), 1);
  EXPECT_TRUE(PlayUntil([] { return MemStageChapter::running->StageNum > 0; }, 3));
}

TEST_F(Lessons, TheHoardGreetsNobodyBeforeItsChestShows) {
  Restart();
  Quit();
  Skip(hour);
  Restart();
  Run(1);
  Look("back_at_the_first_lesson");
  EXPECT_THAT(OpenDialogs(), testing::IsEmpty());
  EXPECT_EQ(Hint(), "TEXT_LESSON_HATCH");
  Quit();
  StartAt(14);
  Await("DlgSaveRewardBox", 2);  // nothing was lost meanwhile
}

// --- beginning a drawn scroll ---

class ScrollLesson : public Lessons {
 protected:
  ScrollLesson() { Give(server::drawScrollItem, 1); }
  void Draw() {
    StartAt(11);
    ASSERT_TRUE(PlayUntil([] { return Step() == 12; }, 0.5f));
  }
  static GuideStartController& Condition() {
    return *GamePlayScene::Guide->guideActiveScroll->Find<GuideStartController>();
  }
};

TEST_F(ScrollLesson, WaitsUntilTheDrawHasBeenSeen) {
  Stall<Msg::DrawOneScroll>();
  Draw();
  Run(2);
  EXPECT_FALSE(Lesson());
  Resume();
  Run(10);
  ASSERT_TRUE(Sees("DlgGetOneScroll"));
  EXPECT_FALSE(Lesson() || Condition().isRead);
  ASSERT_TRUE(PlayUntilHint("TEXT_LESSON_MY_SCROLLS"));

  Condition().isRead = false;
  EXPECT_FALSE(Condition().CanStart());
  Condition().isRead = true;
  EXPECT_TRUE(Condition().CanStart());
  Condition().gStart = {};
  EXPECT_FALSE(Condition().CanStart());

  Run(30);  // he may take his time
  FinishStep();
  Look("scroll_begun");
  EXPECT_EQ(Account().player().mergescroll(), std::to_string(MergeScrolls::ActiveId()));
  EXPECT_GT(MergeScrolls::ActiveId(), 20);
}

TEST_F(ScrollLesson, BeginsAnewAfterARestartUnlessTheScrollIsBegun) {
  AllowError("");  // of the lost connection
  Draw();
  ASSERT_TRUE(PlayUntilHint("TEXT_LESSON_SCROLL_BEGIN"));
  Restart();
  ASSERT_TRUE(PlayUntilHint("TEXT_LESSON_SCROLL_BEGIN"));
  Cut<Msg::FinishGuide>();
  FinishStep();
  Restart();
  ASSERT_EQ(Step(), 12);
  RunUntil([] { return Step() == 13; }, 3);
  EXPECT_EQ(Sent<Msg::ActiveMergeScroll>(), 1);
}

TEST_F(ScrollLesson, HoldsNobodyWhoseScrollsAreNotListed) {
  AllowError("OprateFailed");
  Draw();
  ASSERT_TRUE(PlayUntilHint("TEXT_LESSON_MY_SCROLLS"));
  Refuse<Msg::GetPlayerScrolls>();
  FinishStep();
  EXPECT_EQ(Sent<Msg::ActiveMergeScroll>(), 0);
}

// --- the shop ---

TEST_F(Lessons, TheShopsLeadsToTheFreeGiftAndToNoOtherOnceThatIsTaken) {
  Change([](auto& all) { all.mutable_player()->add_unlockfunctypes(Msg::EUFMergeScroll); });
  for (const bool isTaken : {false, true}) {
    followed.clear();
    Quit();
    StartAt(20);
    OpenDlg<DlgIAPLimitGift>()->ActiveTab(1);  // he looked at the week's gifts last
    CloseDialogs();
    ASSERT_TRUE(PlayUntil([] { return Step() == 21; }, 0.5f));
    EXPECT_TRUE(Sees("android.dailygift.free"));
    Look("gift_taken");
    EXPECT_NE(followed.contains("TEXT_LESSON_GIFTS_TAKE"), isTaken);
    EXPECT_FALSE(IAPSystem::Instance().IsCanGetDailyFreeGift());
    EXPECT_THAT(Account().player().unlockfunctypes(), testing::Contains(Msg::EUFIAP));
  }
}

// --- side guides ---

class SideGuides : public Lessons {
 protected:
  SideGuides() { Enter("player { guideID: 1000000 }"); }
  void EndStage(int32_t number, auto result) {
    auto& stage = *MemStageChapter::running;
    stage.StageNum = number;
    stage.result = result;
    GamePlayScene::Guide->OnGameStageEvent(EEventType::StageOver, GEventArg(MemStageChapter::running));
    stage.result = Msg::Run;
    Frame();
  }
  static bool Has(Msg::EUnlockFuncType function) { return DataSystem::Instance().IsUnlockFunc(function); }
};

TEST_F(SideGuides, StagesOpenFunctions) {
  const int32_t sevenDays = GamePlayScene::Guide->sevenDayGuideStageNum;
  EndStage(sevenDays - 2, Msg::Win);
  EXPECT_FALSE(Has(Msg::EUFLoginAward));
  EndStage(sevenDays - 1, Msg::Lost);
  EXPECT_TRUE(Has(Msg::EUFLoginAward));
  EndStage(18, Msg::Win);
  EXPECT_FALSE(Has(Msg::EUFADAward) || Has(Msg::EUFBoosBtn));
  EndStage(28, Msg::Win);
  EXPECT_TRUE(Has(Msg::EUFADAward) && Has(Msg::EUFBoosBtn));
}

TEST_F(SideGuides, ShowTheBossButtonAndTheWayHome) {
  DataSystem::Instance().UnlockFunc(Msg::EUFLoginAward);
  EndStage(8, Msg::Win);
  EndStage(80, Msg::Win);
  EXPECT_FALSE(GamePlayScene::Guide->HasGuideActive());
  GamePlayScene::Instance->uiTopGPInfo->challengeBoss->Show();
  Await("Masks/Boss");
  int calls = 0;
  auto& button = *GamePlayScene::Instance->uiTopGPInfo->challengeBossBtn;
  button.RemoveAllListeners();
  button.onClick.Add(&button, [&] { ++calls; });
  Run(0.5f);
  TapAt(screen * Vec2(0.5f, 0.6f));
  ASSERT_TRUE(Lesson()) << "a tap that was meant for the battlefield dismissed it";
  ASSERT_TRUE(PlayUntil([] { return !Lesson(); }, 0.1f));
  EXPECT_EQ(calls, 1) << "the tap under the finger calls the boss";
  EndStage(8, Msg::Win);
  Run(0.5f);
  ASSERT_FALSE(Lesson()) << "who has lost to the boss is sent to him again after every win";
  EndStage(81, Msg::Win);
  ASSERT_TRUE(PlayUntil([&] { return Sees("DlgAffirmBack"); }, 0.5f));
  EXPECT_FALSE(GamePlayScene::Guide->HasGuideActive());
  EXPECT_EQ(Sent<Msg::FinishGuide>(), 0);
}

TEST_F(SideGuides, ThatAreCutShortLeaveThePlayerFreeAndComeAgainWhileLocked) {
  AllowError("");  // of the lost connection
  DataSystem::Instance().UnlockFunc(Msg::EUFLoginAward);
  server.WithGame([](server::Game& game) { game.ChangeDragons(22, 3, 2); });
  const std::pair<Msg::EUnlockFuncType, std::function<void()>> guides[] = {
      {Msg::EUFRetrun, [&] { EndStage(81, Msg::Win); }},
      {Msg::EUFAddStar, [&] { GamePlayScene::Guide->CheckAddStart(22); }}};
  for (auto& [function, start] : guides) {
    SCOPED_TRACE(function);
    Enter();
    if (function == Msg::EUFRetrun) Cut<Msg::NotifyUnlockFunc>();
    start();
    Run(1);
    Enter();
    EXPECT_FALSE(Has(function));
    start();
    ASSERT_TRUE(PlayUntil([] { return Steps() && Steps()->nowIndex == 1; }, 0.5f));
    Enter();
    EXPECT_EQ(Has(function), function == Msg::EUFRetrun) << "what isn't announced opens at its lesson's end";
    Tap("Menu/Open/Button");
  }
  EXPECT_EQ(Sent<Msg::FinishGuide>(), 0);
}
