/*
 * Plays the board as a player would and checks that scene and server agree. Enter turns stored
 * dragons, written as text, into a running scene; drags, taps or events sent straight to the data
 * then act on it, and Run lets seconds pass so that flights, entrances and merges can finish. Many
 * tests read the result twice, from the scene's lists and from the account that the server keeps.
 * Flags such as autoMerge and faults of the server have to be set before the step they influence.
 */
#include <random>

#include "client/board/drawer/ui_merge_view.h"
#include "client/data/item_system.h"
#include "client/shop/iap_system.h"
#include "client/tutorial/guide_system.h"
#include "client/tutorial/quest_reward_dialogs.h"
#include "tests/board/play_scene.h"

using namespace VelGame;
using engine::Vec2;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

using Board = PlaySceneTest;

TEST_F(Board, EqualDragonsMergeWhenDroppedCloserThanTheRadius) {
  Enter("stageLitDragons { id: 3 gridIndex: 0 } stageLitDragons { id: 3 gridIndex: 7 }");
  // This is a copy, so list[0] and list[1] still name the same two dragons after a merge has
  // changed the live list.
  const auto list = scene->memData->playerLitDragonList;
  const float radius = 150;
  // At 151 from the target the pair stays apart; the second drag ends at 149 and merges the two
  // threes into a four.
  Drag(list[0], PlaceOf(list[1]) + Vec2(-radius - 1, 0));
  EXPECT_THAT(Little(), ElementsAre(3, 3));
  Run(0.5f);
  Drag(list[0], PlaceOf(list[1]) + Vec2(-radius + 1, 0));
  EXPECT_THAT(Little(), ElementsAre(4));
  const auto account = Account();
  ASSERT_EQ(1, account.extra().stagelitdragons_size());
  EXPECT_EQ(4, account.extra().stagelitdragons(0).id());
  // The merged dragon stands on slot 7, that of the dragon it was dropped on, and not on slot 0 of
  // the dragged one.
  EXPECT_EQ(7, account.extra().stagelitdragons(0).gridindex());
}

TEST_F(Board, ALittleDragonGoesToTheNearestFreeSlot) {
  Enter("stageLitDragons { id: 1 gridIndex: 0 } stageLitDragons { id: 2 gridIndex: 5 }");
  const auto list = scene->memData->playerLitDragonList;
  const auto slot = [&](int id) { return Vec2(scene->gridController->GetPosByGridId(id)); };
  Drag(list[0], slot(5) + Vec2(10, 60));  // taken; a little nearer to the slot above than to those beside
  Run(0.5f);
  EXPECT_EQ(1, list[0]->GridId);
  EXPECT_LT(glm::distance(slot(1), PlaceOf(list[0])), 1);
  EXPECT_EQ(1, Account().extra().stagelitdragons(0).gridindex());
}

TEST_F(Board, StoredDragonsGetSlotsOfTheirOwn) {
  Enter(
      "stageLitDragons { id: 1 gridIndex: 5 } stageLitDragons { id: 2 gridIndex: 5 }"
      "stageLitDragons { id: 3 gridIndex: 99 }");
  std::vector<int> slots;
  for (auto& dragon : scene->memData->playerLitDragonList) slots.push_back(dragon->GridId);
  // The first keeps slot 5. The second wants the same one and gets 0, the lowest free slot; 99 is
  // off the board, so the third gets 1, as 0 has just been given away.
  EXPECT_THAT(slots, ElementsAre(5, 0, 1));
  EXPECT_EQ(0, Account().extra().stagelitdragons(1).gridindex());
}

TEST_F(Board, APairOfTheTopStepBecomesTheSuperDragonThatTheServerDraws) {
  Enter("stageLitDragons { id: 9 gridIndex: 1 } stageLitDragons { id: 9 gridIndex: 2 }");
  const auto list = scene->memData->playerLitDragonList;
  Drag(list[0], PlaceOf(list[1]));
  EXPECT_THAT(Little(), ElementsAre());
  EXPECT_TRUE(scene->Dragon->IsRandomEffectShown());
  Run(2.5f);
  ASSERT_EQ(1u, scene->memData->playerSupDragonList.size());
  // EnterDragonNum counts dragons whose entrance is not finished, so place and cell are compared
  // once it is back at 0.
  EXPECT_EQ(1, scene->Dragon->EnterDragonNum);
  Run(1);
  Tap("DlgGetNewDragon");  // its entrance waits for that
  Run(10);
  EXPECT_EQ(0, scene->Dragon->EnterDragonNum);
  const auto dragon = scene->memData->playerSupDragonList[0];
  const auto cell = scene->supDragonGrid->gridList[size_t(dragon->GridId)];
  EXPECT_LT(glm::distance(Vec2(cell->WorldPosition()), PlaceOf(dragon)), 1);
  const auto account = Account();
  ASSERT_EQ(1, account.extra().stagesupdragons_size());
  // The server picks the id, so the test compares client and account and names no fixed number.
  EXPECT_EQ(dragon->stData->id(), account.extra().stagesupdragons(0).id());
  EXPECT_EQ(dragon->GridId, account.extra().stagesupdragons(0).gridindex());
}

TEST_F(Board, SuperDragonsEnterOneAfterTheOther) {
  Enter();
  const auto blocker = scene->touchList[0];
  // Ids 22, 21 and 23 go to cells 4, 3 and 5 in one go, so all three want to enter at the same
  // moment.
  for (const int cell : {4, 3, 5}) scene->memData->CreateNewItemDragonEvent(18 + cell, 0, 0, cell);
  const auto& team = scene->memData->playerSupDragonList;
  // A dragon has a map once its body exists, so this counts those whose entrance has at least
  // begun.
  const auto seen = [&] {
    return std::count_if(team.begin(), team.end(),
                         [&](auto& dragon) { return bool(scene->Dragon->GetDragonMap(dragon)); });
  };
  Run(2);
  // All three are counted as entering from the start, though just one has a body after 2 seconds
  // and two after 7.
  EXPECT_EQ(3, scene->Dragon->EnterDragonNum);
  EXPECT_EQ(1, seen());
  Run(5);
  EXPECT_EQ(2, seen());
  EXPECT_TRUE(blocker->IsActive());
  Run(13);
  EXPECT_EQ(0, scene->Dragon->EnterDragonNum);
  EXPECT_FALSE(blocker->IsActive());
  for (auto& dragon : team)
    EXPECT_LT(glm::distance(Vec2(scene->supDragonGrid->gridList[size_t(dragon->GridId)]->WorldPosition()),
                            PlaceOf(dragon)),
              1);
}

TEST_F(Board, SuperDragonsSwapTheirCells) {
  Enter("stageSupDragons { id: 22 gridIndex: 3 } stageSupDragons { id: 25 gridIndex: 4 }");
  const auto list = scene->memData->playerSupDragonList;
  const Vec2 first = PlaceOf(list[0]), second = PlaceOf(list[1]);
  Drag(list[0], second + Vec2(20, 300));  // far out still means the nearest cell
  Run(1);
  EXPECT_LT(glm::distance(second, PlaceOf(list[0])), 1);
  EXPECT_LT(glm::distance(first, PlaceOf(list[1])), 1);
  const auto account = Account();
  EXPECT_EQ(4, account.extra().stagesupdragons(0).gridindex());
  EXPECT_EQ(3, account.extra().stagesupdragons(1).gridindex());
}

TEST_F(Board, ADragonHatchedJustBeforeAStageFiresInIt) {
  Enter();
  scene->Dragon->SetDragonFire(false);
  Tap(scene->btnEgg);
  // The order to fire comes while the hatched dragon is still in flight; it has to be remembered
  // until the landing, since nobody repeats it.
  scene->Dragon->SetDragonFire(true);
  const auto muzzle = Overlay(scene->memData->playerLitDragonList.at(0))->firePointList.at(0);
  EXPECT_FALSE(muzzle->IsFire()) << "it still flies";
  Run(1.2f);
  EXPECT_TRUE(muzzle->IsFire());
}

TEST_F(Board, TheCampsBonusFollowsWhoJoinsAndWhoLeaves) {
  Enter("stageSupDragons { id: 21 gridIndex: 3 } stageSupDragons { id: 26 gridIndex: 4 }");  // of one camp
  const auto dragon = scene->memData->playerSupDragonList[0];
  const auto stage = StageSystem::Instance().memData;
  // The bonus is worked out when a stage begins, so the lambda sends NextStage before it reads;
  // health and damage must get the same share.
  const auto bonusInTheNextStage = [&] {
    stage->SendEvent(EEventType::NextStage, stage);
    EXPECT_FLOAT_EQ(dragon->dpsAura, dragon->hpAura);
    return dragon->hpAura;
  };
  // Two of a camp earn nothing; the third, created below, lifts the bonus to 0.1, and its removal
  // brings it back to 0.
  EXPECT_FLOAT_EQ(0, bonusInTheNextStage());
  const int64_t health = dragon->nowHp;
  const auto third = scene->memData->CreateNewItemDragonEvent(31, 0, 0, 5);
  EXPECT_EQ(health, dragon->nowHp) << "in the middle of a fight nobody is healed";
  EXPECT_FLOAT_EQ(0.1f, bonusInTheNextStage());
  scene->memData->RemoveMemDataEvent(third);  // as one that another dragon's star has used up
  EXPECT_FLOAT_EQ(0, bonusInTheNextStage());
}

TEST_F(Board, AFallenDragonThatGrowsStaysDownUntilTheNextStage) {
  Enter("stageSupDragons { id: 21 gridIndex: 3 } stageSupDragons { id: 26 gridIndex: 4 }");
  const auto dragon = scene->memData->playerSupDragonList[0];
  // Overlay is asked anew at each call, so the check follows the dragon even if InitStar has given
  // it another body. Being enabled must match being alive, and the returned value tells whether
  // the first muzzle fires.
  const auto fights = [&] {
    Run(0.1f);
    EXPECT_EQ(!dragon->GetIsDead(), Overlay(dragon)->object().Find<engine::Body>()->IsEnabled());
    return Overlay(dragon)->firePointList.at(0)->IsFire();
  };
  EXPECT_TRUE(fights());
  dragon->DamageEvent(dragon->nowHp);
  EXPECT_FALSE(fights());
  // Growing sets up the dragon again but must not revive it; that is left to NextStage.
  dragon->InitStar(4);
  EXPECT_FALSE(fights());
  const auto stage = StageSystem::Instance().memData;
  stage->SendEvent(EEventType::NextStage, stage);
  EXPECT_TRUE(fights());
  scene->Dragon->SetDragonFire(false);  // the stage is over
  dragon->InitStar(4);
  EXPECT_FALSE(fights());
  dragon->InitStar(4);
  scene->Dragon->SetDragonFire(true);  // the next one begins in the same frame
  EXPECT_TRUE(fights());
}

TEST_F(Board, ADragonThatGrowsDuringItsEntranceHasOneBody) {
  Enter();
  const auto dragon = scene->memData->CreateNewItemDragonEvent(21, 0, 0, 4);
  Run(3);
  dragon->InitStar(4);
  Run(10);
  // Bodies are counted in the tree below dragonUIRoot, since a second body for the same dragon
  // would not show in the list of dragons.
  EXPECT_EQ(1u, scene->Dragon->dragonUIRoot->FindAllBelow<PanelDragonMapController>(true).size());
}

TEST_F(Board, ADragLeavesNothingLitHoweverItEnds) {
  Enter(
      "stageLitDragons { id: 1 gridIndex: 0 } stageLitDragons { id: 2 gridIndex: 1 } stageLitDragons { id: 2 "
      "gridIndex: 3 }");
  const auto litCells = [&] {
    return std::ranges::count_if(scene->supDragonGrid->gridList, [](engine::Ref<engine::Object> cell) {
      return cell->FindBelow<engine::Image>()->colour->a > 0;
    });
  };
  const std::function<void(Dragon)> endings[] = {
      [&](Dragon) { Release(); }, [&](Dragon held) { scene->memData->RemoveMemDataEvent(held); },
      [&](Dragon) {  // the pane that passes the drag on goes for good
        const auto stage = StageSystem::Instance().memData;
        // StageOver at closeStageNum makes the pane go away for good, so this ending stands last
        // in the array.
        stage->StageNum = scene->panelTapTap->closeStageNum;
        stage->SendEvent(EEventType::StageOver, stage, EStageLostType::Stop);
      }};
  for (auto& end : endings) {
    // Read afresh in each round, because the second ending removes the held dragon from the list.
    const Dragon dragon = scene->memData->playerLitDragonList.back();
    PressAt(PlaceOf(dragon));
    MoveTo(PlaceOf(dragon) + Vec2(-60, -60));
    Look("drag");
    EXPECT_EQ(1, litCells());
    end(dragon);
    Frame();
    EXPECT_EQ(0, litCells());
    EXPECT_FALSE(scene->Dragon->CurrTouchDragonData);
    EXPECT_FALSE(scene->gridController->gridShow->IsActive());
    EXPECT_FALSE(Sees("MarginCircle"));
    // The last two endings do not lift the finger, so it is lifted here before the next press.
    Release();
  }
}

TEST_F(Board, OnlySoManyDragonsGetABodyAndNoneIsLost) {
  Change([](server::Account& account) {
    for (int i = 0; i < 10000; ++i) account.mutable_extra()->add_stagelitdragons()->set_id(1);
  });
  Enter();
  Msg::ItemExecRet hundred;
  hundred.set_ret(Msg::Exec);
  hundred.set_staticid(5);
  hundred.set_num(100);
  hundred.add_retparam(100);
  ItemSystem::Instance().ExecItem(hundred);
  // Bodies stop at mostStanding, while the data goes on to 10000 + 100 entries.
  EXPECT_EQ(MemGamePlay::mostStanding, scene->Dragon->All().size());
  EXPECT_EQ(10100, Player().extInfo.stagelitdragons_size());
}

TEST_F(Board, ADrawnDragonThatNobodyKnowsTakesNoSlot) {
  Enter("waitGetLitDragonIDs: 777777");
  // The first tap draws the unknown id and raises the announced error; the second hatches a dragon
  // that gets slot 0, which shows that the first left nothing there.
  ExpectError("hatch");
  Tap(scene->btnEgg);
  Tap(scene->btnEgg);
  EXPECT_EQ(0, scene->memData->playerLitDragonList.at(0)->GridId);
}

TEST_F(Board, ARefusedStepIsAskedAgain) {
  enemies = true;
  Enter();
  const auto stage = StageSystem::Instance().memData;
  const int asked = Sent<Msg::StageChapterStepInfo>();
  Refuse<Msg::StageChapterStepInfo>();
  stage->stageRecordTime = float(stage->maxStageRecordTime);
  RunUntil([&] { return stage->isEnd; });
  RunUntil([&] { return !stage->isEnd; }, 10);
  // The refused request and its repeat make two.
  EXPECT_EQ(asked + 2, Sent<Msg::StageChapterStepInfo>());
}

TEST_F(Board, HatchesUntilItIsFullAndThenTakesNothing) {
  Enter();
  const Vec2 egg(scene->btnEgg->object().WorldPosition());
  player->SetRes(Res::MaxLitDragonNum, 2);
  for (int i = 0; i < 2; ++i) TapAt(egg);
  const int64_t eggs = player->GetRes(Res::NowEgg);
  TapAt(egg);
  EXPECT_THAT(Little(), ElementsAre(1, 1));
  EXPECT_GE(player->GetRes(Res::NowEgg), eggs);
  EXPECT_EQ(2, Account().extra().stagelitdragons_size());
  EXPECT_TRUE(scene->memData->playerLitDragonList[0]->foreverDead) << "it still flies";
  Run(1);
  EXPECT_FALSE(scene->memData->playerLitDragonList[0]->foreverDead);

  player->SetRes(Res::MaxLitDragonNum, 20);  // more than there are slots
  for (int i = 0; i < 12; ++i) TapAt(egg);
  // Two stand there and twelve taps follow, but the board has twelve slots, so two of the taps
  // hatch nothing.
  EXPECT_EQ(12u, Little().size());
}

TEST_F(Board, KeepsTheChargesThatAreWonAsAnEggHatches) {
  Enter();
  Msg::NotifyStageChaperWinLoot loot;
  // The server counts the five charges from here on and the client hears of them at the Push, so
  // the first tap is answered by a server that is ahead.
  server.WithGame([&](server::Game& game) { *loot.add_itemexecret() = game.Give(server::eggItem, 5); });
  Tap("Board/Egg");  // the loot is still on its way
  server.Push(loot);
  Tap("Board/Egg");
  ExpectSameAfterLogin();
}

TEST_F(Board, MergesByItselfUpToTheSchoolsStep) {
  autoMerge = true;
  Enter(
      "stageLitDragons { id: 8 gridIndex: 0 } stageLitDragons { id: 8 gridIndex: 1 }"
      "stageLitDragons { id: 1 gridIndex: 2 } stageLitDragons { id: 1 gridIndex: 3 }");
  Run(3);
  // The ones merge into a two, while the pair of eights waits: its step is above what automatic
  // merging may reach.
  EXPECT_THAT(Little(), ElementsAre(8, 8, 2));
  player->SetRes(Res::AutoMergeLimitCount, 1);  // a bought merge goes further
  OpenDlg<DlgQuestReward>();                    // behind it they rest
  Run(3);
  EXPECT_THAT(Little(), ElementsAre(8, 8, 2));
  CloseDialogs();
  Run(3);
  // One allowance pays for one merge: 8 and 8 give the 9, which is appended behind the 2, and the
  // count drops to 0.
  EXPECT_THAT(Little(), ElementsAre(2, 9));
  EXPECT_EQ(0, player->GetRes(Res::AutoMergeLimitCount));
}

TEST_F(Board, TapsOnTheGroundBoostUntilTheyDrain) {
  Enter("stageLitDragons { id: 1 gridIndex: 0 }");
  const auto speed = [&] { return scene->panelTapTap->NowClickSpeed(); };
  for (int i = 0; i < 3; ++i) TapAt({540, 1700});
  EXPECT_GT(speed(), 20);
  Run(6);
  EXPECT_EQ(0, speed());
  Drag(scene->memData->playerLitDragonList[0], {540, 400});
  TapAt(Vec2(scene->btnEgg->object().WorldPosition()));
  EXPECT_EQ(0, speed()) << "neither a drag nor a tap on a button boosts";
}

TEST_F(Board, BoostingEndsForGoodInTheLaterGame) {
  Enter();
  TapAt({540, 1700});
  const auto bar = scene->panelTapTap->uiBar;
  EXPECT_TRUE(bar->object().IsActive());
  const auto stage = StageSystem::Instance().memData;
  stage->StageNum = scene->panelTapTap->closeStageNum;
  stage->SendEvent(EEventType::StageOver, stage, EStageLostType::Stop);
  EXPECT_FALSE(scene->panelTapTap->object().IsActive());
  EXPECT_FALSE(bar->object().IsActive());
}

// Somebody taps, drags and waits as it comes, and leaves the scene now and then.
TEST_F(Board, WhateverThePlayerDoesTheServerKnowsTheBoard) {
  autoMerge = true;
  Enter(
      "stageLitDragons { id: 8 gridIndex: 0 } stageLitDragons { id: 9 gridIndex: 1 }"
      "stageLitDragons { id: 9 gridIndex: 2 } stageLitDragons { id: 8 gridIndex: 3 }"
      "stageSupDragons { id: 22 gridIndex: 4 }");
  // The fixed seed repeats the same choices in each run with one standard library, so a failure
  // can be reproduced.
  std::mt19937 random(6);
  const auto upTo = [&](float most) { return std::uniform_real_distribution<float>(0, most)(random); };
  // Taking 0.01 off keeps the index in range: of three dragons the draw goes up to 2.99, which is
  // cut to 2. An empty list gives null.
  const auto anyOf = [&](const MemGamePlay::DragonList& list) {
    return list.empty() ? nullptr : list[size_t(upTo(float(list.size()) - 0.01f))];
  };
  // Pairs of id and cell in a multiset ignore the order of the lists but still count duplicates.
  const auto places = [](const auto& list, auto id, auto cell) {
    std::multiset<std::pair<int, int>> all;
    for (auto& one : list) all.emplace(id(one), cell(one));
    return all;
  };
  const auto onBoard = [&](const MemGamePlay::DragonList& list) {
    return places(list, [](auto& one) { return one->stData->id(); }, [](auto& one) { return one->GridId; });
  };
  const auto stored = [&](const auto& list) {
    return places(list, [](auto& one) { return one.id(); }, [](auto& one) { return one.gridindex(); });
  };
  for (int round = 0; round < 6; ++round) {
    for (int i = 0; i < 15; ++i) {
      const auto& table = *scene->memData;
      // One number picks the action: below 0.3 an egg, up to 0.5 a little dragon dropped on
      // another, up to 0.6 a little one and up to 0.9 a super dragon dropped anywhere, and beyond
      // that a pause. A dragon that is missing or has no visible body also turns into a pause.
      const float what = upTo(1);
      const auto dragon = anyOf(what < 0.6f ? table.playerLitDragonList : table.playerSupDragonList);
      const auto other = anyOf(table.playerLitDragonList);
      if (what < 0.3f)
        TapAt(Vec2(scene->btnEgg->object().WorldPosition()));
      else if (what < 0.9f && dragon && Overlay(dragon) && Overlay(dragon)->object().IsActive())
        Drag(dragon, other && what < 0.5f ? PlaceOf(other) : Vec2(upTo(1080), upTo(2340)));
      else
        Run(upTo(2));
    }
    // In rounds 2 and 5 the scene is loaded again while dragons may still be in flight, so
    // half-done moves must survive too.
    if (round % 3 == 2) LoadScene();
    Run(20);  // who is on his way arrives
    const auto account = Account();
    const auto little = onBoard(scene->memData->playerLitDragonList);
    EXPECT_EQ(little, stored(account.extra().stagelitdragons())) << round;
    EXPECT_EQ(little, stored(player->extInfo.stagelitdragons())) << round;
    EXPECT_EQ(onBoard(scene->memData->playerSupDragonList), stored(account.extra().stagesupdragons()))
        << round;
    std::set<int> slots;
    for (auto& dragon : scene->memData->playerLitDragonList) {
      EXPECT_TRUE(slots.insert(dragon->GridId).second) << round << ": two on slot " << dragon->GridId;
      EXPECT_FALSE(dragon->foreverDead) << round;
      EXPECT_TRUE(Overlay(dragon)->object().IsActive()) << round;
    }
  }
}

TEST_F(Board, LeavesNoListenerBehind) {
  Enter("stageLitDragons { id: 1 gridIndex: 0 } stageSupDragons { id: 22 gridIndex: 4 }");
  const auto listeners = [&] {
    return std::array{player->ListenerCount(), StageSystem::Instance().memData->ListenerCount(),
                      ClientSystem::Instance().memData->ListenerCount(),
                      IAPSystem::Instance().memData->ListenerCount(),
                      GuideSystem::Instance().memData->ListenerCount()};
  };
  LoadScene();  // without its map
  // The baseline is taken after one reload, so that anything left over by the three further loads
  // shows up as a difference.
  const auto before = listeners();
  const size_t objects = world->ObjectCount();
  for (int i = 0; i < 3; ++i) LoadScene();
  EXPECT_EQ(before, listeners());
  EXPECT_EQ(objects, world->ObjectCount());
  EXPECT_THAT(Little(), ElementsAre(1));
}

TEST_F(Board, ALostConnectionInADrawLosesNothing) {
  Enter(
      "stageLitDragons { id: 9 gridIndex: 1 } stageLitDragons { id: 9 gridIndex: 2 }"
      "stageLitDragons { id: 9 gridIndex: 5 } stageLitDragons { id: 9 gridIndex: 6 }");
  // The fault hits the request that the drag causes. The client is then back in GameMainScene, and
  // Enter without text loads whatever the server has stored.
  const auto draw = [&](server::Fault fault) {
    server.On(Msg::TheMergeGetSupDragon, fault);
    const auto list = scene->memData->playerLitDragonList;
    Drag(list[0], PlaceOf(list[1]));
    Reach("GameMainScene");
    Enter();
  };
  draw(server::Fault::cut);  // the server has not seen it
  EXPECT_THAT(Little(), ElementsAre(9, 9, 9, 9));
  ExpectError("OprateFailed");
  draw(server::Fault::refuse);
  EXPECT_THAT(Little(), ElementsAre(9, 9, 9, 9));
  draw(server::Fault::cutInFrame);  // it has drawn, but its reply is lost
  // The server's state counts: two nines are spent and the super dragon is there, although the
  // client never got the reply.
  EXPECT_THAT(Little(), ElementsAre(9, 9));
  EXPECT_EQ(1u, scene->memData->playerSupDragonList.size());
}
