/*
 * Follows the player's table from the login through changes of resources, units, items and places
 * to the timers and pushes of the server. Login fills the table from protobuf text, and Ear, added
 * as a listener afterwards, keeps the events with their values so that a test can check what was
 * told and in which order. Tests that talk to the server call Connect first; then Frame moves the
 * timers on and handles the network once, while RunUntil handles the network alone until a
 * condition holds.
 */
#include "tests/support/rules.h"

namespace VelGame {

TEST_F(Rules, TheLoginFillsTheTableWithoutAnEvent) {
  // Left over on purpose, to see below that a login doesn't hand it on to the next account.
  player.hasAchievementRewards = true;
  EXPECT_EQ(player.GetDragonNum(21), 5) << "made up, for scenes that are started on their own";
  player.AddListener(&ear, &Ear::OnEvent);
  Msg::PlayerLogin1Response login1;
  *login1.mutable_playerextinfo() =
      Parse<Msg::PlayerExtendInfo>("items{id:40 num:7} HasAutoMergeLimitCount:7");
  // The gold is beyond 32 bits, dragon 25 comes with two different stars, and its entries stand
  // around that of dragon 3, so that grouping and order both show.
  const auto login2 = Parse<Msg::PlayerLogin2Response>(R"(
    id:77 name:"Ann" gold:5000000000 gem:3 eggCD:0.72 hatchEggCD:1.999 mergeScroll:"25,3,5"
    dragons{id:25 star:3 num:1} dragons{id:3 star:1 num:4} dragons{id:25 star:4 num:2}
    dragonLvs{id:25 lv:40 breakLv:60} unlockFuncTypes:1 graduateSchool{Level:2}
    MergeJumpState:[0,0,0,1] HatchJumpDragonID:5 AutoMergeLimitCount:5
    attackDragons{id:25 index:2})");
  player.ResetData();
  // Drops what ResetData may have told, so that the check below speaks of InitData alone.
  ear.heard.clear();
  player.InitData(login1, login2);

  EXPECT_TRUE(ear.heard.empty());
  // Cooldowns are kept as whole hundredths with the rest cut off: 0.72 becomes 72 and 1.999
  // becomes 199. Of the merge scroll's text the first number counts. What the login doesn't give,
  // and Count, which is no resource, read as -1.
  const std::pair<Res, int64_t> expected[] = {{Res::Gold, 5000000000}, {Res::Gem, 3},
                                              {Res::EggCD, 72},        {Res::HatchEggCD, 199},
                                              {Res::MergeScroll, 25},  {Res::AutoHatchEggCd, -1},
                                              {Res::Count, -1}};
  for (auto& [type, value] : expected) EXPECT_EQ(player.GetRes(type), value) << int(type);
  // The table groups by id: two entities of 25, one for each star, and one of 3 make three in all.
  EXPECT_EQ(player.dragons.Find(25)->size(), 2u);
  EXPECT_EQ(player.dragons.begin()->first, 25) << "in the server's order";
  EXPECT_EQ(player.GetAllSuperDragonEntity().size(), 3u);
  EXPECT_FALSE(player.dragons.Has(21));
  // The server sent four states; the rest is filled up with zeros to ten, so that later steps have
  // a place.
  EXPECT_EQ(player.mergeJumpState, std::vector<int32_t>({0, 0, 0, 1, 0, 0, 0, 0, 0, 0}));
  EXPECT_EQ(player.items.size(), 1u);
  // The used count, 7, comes with the first response and the limit, 5, with the second, so they
  // can be compared only when both are there.
  EXPECT_EQ(player.extInfo.hasautomergelimitcount(), 0) << "more used than there were";
  EXPECT_EQ(player.arenaAttackFormation[2].id(), 25);
  EXPECT_FALSE(player.hasAchievementRewards) << "an earlier account's";
}

TEST_F(Rules, ResourcesStopAtTheirLimits) {
  player.AddListener(&ear, &Ear::OnEvent);
  player.SetRes(Res::Gold, 100);
  EXPECT_EQ(*ear.values.back().Get<int64_t>(1), 100);
  EXPECT_EQ(*ear.values.back().Get<int64_t>(2), 10000);
  const auto before = ear.heard.size();
  // A cost that can't be paid and a type that is no resource change nothing and tell nobody.
  EXPECT_FALSE(player.CostRes(Res::Gold, 101));
  player.SetRes(Res::Count, 5);
  EXPECT_EQ(ear.heard.size(), before);
  EXPECT_TRUE(player.CostRes(Res::Gold, 0));
  EXPECT_EQ(ear.heard.size(), before + 1) << "also without a change";
  EXPECT_TRUE(player.CostRes(Res::Gold, 100));
  EXPECT_FALSE(player.CostRes(Res::Gold, 0)) << "there is nothing to pay from";

  // The sum stops at the largest value; a plain addition would overflow, which is undefined for
  // signed numbers.
  player.SetRes(Res::Gold, INT64_MAX - 1);
  player.AddRes(Res::Gold, 5);
  EXPECT_EQ(player.GetRes(Res::Gold), INT64_MAX);
  player.SetRes(Res::NowHatchEggNum, 105);
  EXPECT_EQ(player.GetRes(Res::NowHatchEggNum), 100);
}

TEST_F(Rules, ExperienceRaisesThePlayerUpToLevelTen) {
  Install<Config::player_lv_exp>("records{id:8 exp:100} records{id:9 exp:200}");
  // Set before Ear listens, so that ear.values starts with the events of the AddRes below.
  player.SetRes(Res::Level, 8);
  player.SetRes(Res::Exp, 0);
  player.AddListener(&ear, &Ear::OnEvent);
  // Level 8 takes 100 and level 9 takes 200, which leaves 1000 - 300 = 700 at level 10. There the
  // experience no longer raises the level.
  player.AddRes(Res::Exp, 1000);
  EXPECT_EQ(player.GetRes(Res::Level), 10);
  EXPECT_EQ(player.GetRes(Res::Exp), 700);
  EXPECT_EQ(*ear.values[1].Get<EPlayerResType>(0), Res::Level) << "told before the rest of the experience";
  player.AddRes(Res::Exp, 1000);
  EXPECT_EQ(player.GetRes(Res::Level), 10);
}

TEST_F(Rules, TheCollectionCountsUnitsByStar) {
  Login("dragons{id:25 star:3 num:1}");
  player.AddListener(&ear, &Ear::OnEvent);
  // Builds a new entity for each call, since the table may keep the pointer that it is given.
  const auto add = [&](int32_t id, int32_t star) {
    auto entity = std::make_shared<Msg::DragonEntity>();
    entity->set_id(id);
    entity->set_star(star);
    entity->set_num(2);
    return player.AddDragonEntity(entity);
  };
  // The same id and star go onto the stack, 1 + 2 = 3, while another star starts one of its own
  // with 2.
  EXPECT_EQ(add(25, 3)->num(), 3);
  EXPECT_EQ(add(25, 4)->num(), 2);
  // An empty result is no refusal: dragon 60 was unknown, and below it has a level entry that
  // starts at the first break, 30.
  EXPECT_FALSE(add(60, 3));
  using enum EEventType;
  EXPECT_EQ(ear.heard, (std::vector{AppendNewDragon, AppendNewDragonLv, AppendNewDragon}));
  EXPECT_EQ((*player.dragonLvs.Find(60))->breaklv(), 30);
}

TEST_F(Rules, TheStageTeamFillsItsPlaces) {
  // An id of 0 marks a free place. With two places in all, 31 takes the free one and the list
  // keeps its size, so 32 finds none.
  Login("maxSupDragonNum:2",
        "stageSupDragons{id:25} stageSupDragons{id:0} goldLitDragonIDs{id:1} "
        "goldLitDragonIDs{id:2 gridIndex:1} goldLitDragonIDs{id:3 gridIndex:2}");
  player.AddStageDragon(Parse<Msg::DragonPosEntity>("id:31 gridIndex:4"));
  player.AddStageDragon(Parse<Msg::DragonPosEntity>("id:32 gridIndex:5"));
  EXPECT_EQ(player.extInfo.stagesupdragons_size(), 2);
  EXPECT_TRUE(player.IsStageSuperDragon(31));
  EXPECT_FALSE(player.IsStageSuperDragon(32)) << "no place left";
  // 9 isn't there and changes nothing. After the second call dragon 3 has moved up from place 2 to
  // place 1: the list closes its gaps.
  player.RemoveGoldDragon(9);
  player.RemoveGoldDragon(1);
  EXPECT_EQ(player.GetGoldDragon(1)->id(), 3);
}

TEST_F(Rules, TheBagKeepsOneStackOfEachKind) {
  // Meant for the cost with paramInt 99 below, for which there is no stack.
  ExpectError("Cost Item Error");
  Login();
  const auto item = [](const std::string& text) {
    return std::make_shared<Msg::ItemEntity>(Parse<Msg::ItemEntity>(text));
  };
  // A stack is told apart by id and paramInt together: 25 and 26 stay separate, while 5 + 2 and 3
  // + 4 are joined.
  player.AddItem(item("id:44 num:5 paramInt:25"));
  player.AddItem(item("id:44 num:2 paramInt:25"));
  player.AddItem(item("id:44 num:1 paramInt:26"));
  player.AddItem(item("id:37 num:3"));
  player.AddItem(item("id:37 num:4"));
  EXPECT_EQ(player.items.size(), 3u);
  EXPECT_EQ(player.items[0]->num(), 7);
  // The count of item 37 can also be read as a resource, which has to follow the bag.
  EXPECT_EQ(player.GetRes(Res::GachaMergeScroll), 7);
  // Uses up the stack exactly, and it disappears instead of staying with 0. What remains of 44 is
  // the one with paramInt 26.
  player.CostItem(*item("id:44 num:7 paramInt:25"));
  player.CostItem(*item("id:44 num:7 paramInt:99"));
  EXPECT_EQ(player.FindItemByID(44).size(), 1u);
}

TEST_F(Rules, TheGraduateSchoolGivesItsValues) {
  // Row 6 belongs to index 5, as the rows count from 1. Level 0 gives quantityMin, 5; level 2
  // gives the second row from costMoneyIndex on, 101, which is 4; level 3 reaches splitCount and
  // gives quantityMax, 2. So the way from 4 to level 3 is -2.
  Install<Config::graduate>("records{id:6 quantityMin:5 quantityMax:2 splitCount:3 costMoneyIndex:100}");
  Install<Config::graduate_level>("records{id:100 quantity:4.5} records{id:101 quantity:4}");
  Login("graduateSchool:[{},{},{},{},{},{Level:2}]");
  EXPECT_EQ(player.GetGraduateSchoolData(5), 4);
  EXPECT_EQ(player.GetGraduateSchoolData(5, 0), 5);
  EXPECT_EQ(player.GetGraduateSchoolDelta(5, 3), -2);
  EXPECT_TRUE(player.IsGraduateSchoolUnlock(5));
  EXPECT_FALSE(player.IsGraduateSchoolUnlock(6));
}

// The server's answer to a refill: it wants more time, has its own unit already, or says nothing.
TEST_F(Rules, EggsComeInStepWithTheServer) {
  Connect();
  Login("nowEgg:5 maxEgg:7 eggCD:10");
  player.AddListener(&ear, &Ear::OnEvent);
  // Reads the client's request first, which also proves that one was made, then replies and leaves
  // the reply 20 ms to arrive before the client looks for it.
  const auto answer = [&](const std::string& text) {
    server.Told<Msg::NotifyReqAddEgg>();
    server.Send(Parse<Msg::NotifyResAddEgg>(text));
    usleep(20000);
    ClientSystem::Instance().Update(0);
    Frame(0.1f);
  };
  Frame();
  ASSERT_EQ(ear.heard, std::vector{EEventType::EggInCD});
  EXPECT_EQ(*ear.values[0].Get<float>(0), 10);
  Frame(10);
  server.Told<Msg::NotifyReqAddEgg>();
  // No reply was sent, so the count must stay at 5. The request that answer reads further down is
  // the second one.
  Frame(100);
  EXPECT_EQ(player.GetRes(Res::NowEgg), 5) << "nothing without an answer, but it asks again";
  Frame();
  Frame(10);
  answer("nowNum:5 time:3.5");
  // 0.1 from answer and 3.3 make 3.4, just short of the 3.5 that the server asked for; 0.3 more
  // pass it.
  Frame(3.3f);
  EXPECT_EQ(player.GetRes(Res::NowEgg), 5);
  Frame(0.3f);
  EXPECT_EQ(player.GetRes(Res::NowEgg), 6);

  Frame();
  Frame(10);
  // The server counts 7 where the client has 6, so there is nothing left to wait for.
  answer("nowNum:7 time:3.5");
  EXPECT_EQ(player.GetRes(Res::NowEgg), 7) << "at once";
  Frame();
  Frame(60);
  EXPECT_FALSE(server.HasMore()) << "full";
  // One below the maximum starts the countdown again, and after its 10 seconds the next request.
  player.CostRes(Res::NowEgg, 1);
  Frame();
  Frame(10);
  server.Told<Msg::NotifyReqAddEgg>();
}

TEST_F(Rules, HatchChargesNeverOutnumberTheEggs) {
  // There is room for nine charges, but the five there are already match the five eggs, so no
  // countdown starts. A sixth egg makes room for a sixth charge.
  Login("nowEgg:5 maxEgg:5 nowHatchEggNm:5 maxHatchEggNum:9 hatchEggCD:10");
  player.AddListener(&ear, &Ear::OnEvent);
  Frame();
  EXPECT_TRUE(ear.heard.empty());
  player.AddRes(Res::NowEgg, 1);
  Frame();
  EXPECT_EQ(ear.heard.back(), EEventType::HatchEggInCD);
}

TEST_F(Rules, PushesKeepThePlayerCurrent) {
  Connect();
  Login("mergeScroll:\"25,3\"");
  player.AddListener(&ear, &Ear::OnEvent);
  server.Send(Parse<Msg::NotifyNewMail>("mailNum:7"));
  // Step -1 points outside the list and must be passed over; step 3 sets the fourth state.
  server.Send(Parse<Msg::NotifyMergeJumpDragon>("mergeJumpState:1 step:-1"));
  server.Send(Parse<Msg::NotifyMergeJumpDragon>("mergeJumpState:1 step:3"));
  server.Send(Parse<Msg::NotifyActiveMergeScroll>("id:30"));
  server.Send(Parse<Msg::NotifyStageChaperWinLoot>("itemExecRet{ret:Exec staticID:1 num:500}"));
  server.Send(Parse<Msg::NotifyHatchJumpEgg>("nextDragonId:5"));
  // Read before RunUntil lets the client handle the pushes, so it is the amount without the 500.
  const int64_t gold = player.GetRes(Res::Gold);
  // The pushes arrive in the order in which they were sent, so once the last one shows, the others
  // have been handled.
  RunUntil([&] { return player.nextHatchDragonId == 5; });
  // The push sets 1, whatever its mailNum says.
  EXPECT_EQ(player.newMailNum, 1);
  EXPECT_EQ(player.mergeJumpState[3], 1);
  EXPECT_EQ(player.GetRes(Res::MergeScroll), 30);
  EXPECT_EQ(player.mergescrollInfo, "30") << "the progress was the other scroll's";
  EXPECT_EQ(player.GetRes(Res::Gold), gold + 500);
}

}  // namespace VelGame
