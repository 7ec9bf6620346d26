#include "client/data/mem_guide.h"
#include "tests/support/rules.h"

namespace VelGame {

class Board : public Rules {
 protected:
  void SetUp() override {
    Login("nowEgg:9 maxEgg:99 nowHatchEggNm:9 maxHatchEggNum:9 maxLitDragonNum:12 maxSupDragonNum:6");
    EnterPlayScene();
    table->AddListener(&ear, &Ear::OnEvent);
  }
  Dragon Little(int32_t step, int32_t cell) { return table->CreateNewPlayerDragon(step, 0, 0, cell); }
};

TEST_F(Board, TwoAlikeBecomeTheNextStep) {
  struct {
    int32_t first, second, jump, result;  // result 0: a draw, -1: nothing
    const char* asked;
  } cases[] = {{3, 3, 0, 4, "free1 "},
               {3, 3, 1, 5, "jump free1 "},
               {8, 8, 1, 9, "free1 "},
               {9, 9, 0, 0, "free1 free2 "},
               {10, 10, 0, -1, "TEXT_MERGE_OVER_LIMIT "},
               {2, 3, 0, -1, ""},
               {25, 25, 0, -1, ""}};
  for (auto& one : cases) {
    const auto first = Little(one.first, 1), second = Little(one.second, 2);
    player.mergeJumpState.assign(10, one.jump);
    scene.asked.clear();
    ear.heard.clear();
    EXPECT_EQ(table->MergeDragonEvent(first, second, Msg::EMDTNormal), one.result != -1) << one.first;
    EXPECT_EQ(scene.asked, one.asked) << one.first;
    const bool usedUp = one.jump == 0 || one.first == 3;
    if (one.result > 0) {
      EXPECT_EQ(player.mergeJumpState[size_t(one.first)], usedUp ? 0 : 1);
      const auto merged = table->playerLitDragonList.back();
      EXPECT_EQ(merged->stData->id(), one.result);
      EXPECT_EQ(merged->GridId, 2);
      EXPECT_EQ(merged->x, 2) << "where the second one stood";
    }
    using enum EEventType;
    if (one.result == 0) EXPECT_EQ(ear.heard, (std::vector{RandomDragon, RemoveDragon, RemoveDragon}));
    if (one.result != -1) EXPECT_FALSE(table->MergeDragonEvent(first, second, Msg::EMDTNormal)) << "used up";
  }
}

TEST_F(Board, CountedMergesRunOut) {
  player.SetRes(Res::AutoMergeLimitCount, 2);
  for (const auto type : {Msg::EMDTLimitCount, Msg::EMDTAuto, Msg::EMDTLimitCount}) {
    EXPECT_EQ(player.GetRes(Res::AutoMergeLimitCount), 2);
    table->MergeDragonEvent(Little(1, 1), Little(1, 2), type);
  }
  EXPECT_EQ(player.GetRes(Res::AutoMergeLimitCount), 0);
  EXPECT_EQ(player.extInfo.hasautomergelimitcount(), 0);
}

TEST_F(Board, HatchingTakesAnEggAndRoom) {
  const auto dragon = table->HatchCreateNewDragonEvent(1, 2, 3, 4);
  EXPECT_EQ(dragon->GridId, 4);
  EXPECT_EQ(player.GetRes(Res::NowEgg), 8);
  EXPECT_EQ(player.GetRes(Res::NowHatchEggNum), 8);
  EXPECT_EQ(*ear.values[0].Get<int32_t>(1), 0);

  player.extInfo.add_waitgetlitdragonids(5);
  table->HatchCreateNewCustomDragonEvent(5, 0, 0, 5);
  EXPECT_TRUE(*ear.values[1].Get<bool>(1));
  EXPECT_EQ(player.GetRes(Res::NowEgg), 8) << "a granted one costs nothing";

  player.SetRes(Res::NowEgg, 0);
  for (int i = 0; i < 2; ++i) EXPECT_FALSE(table->HatchCreateNewDragonEvent(1, 1));
  EXPECT_EQ(scene.asked, "TEXT_EGG_NUM_ERR DlgTipsEggEmpty TEXT_EGG_NUM_ERR ") << "the tip comes once";
  scene.asked.clear();
  player.SetRes(Res::MaxLitDragonNum, 2);
  EXPECT_FALSE(table->IsCanHatch(false, false));
  EXPECT_EQ(scene.asked, "TEXT_DRAGON_NUM ");
}

TEST_F(Board, TheFormationGivesItsCellsAway) {
  table->InitGridNum(3);
  table->CreateVStageLitDragonEvent(3, 1, 7);
  EXPECT_EQ(table->GetFreeSupDragonGridIndex(), 4);
  *player.extInfo.add_stagevdragons() = Parse<Msg::VDragonPosEntity>("id:3 gridIndex:1 targetGridIndex:7");
  player.UpdateVStageLitDragon(7, 8);
  EXPECT_EQ(player.GetVStageDragonSupGrid(8), 1);
  EXPECT_EQ(ear.heard.back(), EEventType::UpdateSupDragonGridData);
  table->DelVStageLitDragon(1);
  EXPECT_FALSE(player.IsVStageDragonMergeGridIdx(8));

  table->ResetStageSupDragon({Parse<Msg::DragonPosEntity>("id:25 gridIndex:0"),
                              Parse<Msg::DragonPosEntity>("id:-1"), Parse<Msg::DragonPosEntity>("id:0"),
                              Parse<Msg::DragonPosEntity>("id:31 gridIndex:-1")});
  ASSERT_EQ(table->playerSupDragonList.size(), 2u);
  EXPECT_EQ(table->GetSupDragonGridData(0)->stData->id(), 25);
  EXPECT_EQ(table->playerSupDragonList[1]->GridId, 1) << "the first free cell";
  EXPECT_EQ(player.extInfo.stagesupdragons_size(), 2);
  EXPECT_TRUE(player.IsUpdateStageDragons);
}

TEST_F(Board, EveryKindOfItemTakesEffect) {
  ExpectError("lacks its parameter");  // the server's totals: the client counts on without them
  using Kind = Msg::EItemType;
  struct {
    Kind kind;
    const char* result;
    Res resource;
    int64_t change;
  } cases[] = {{Msg::Gold, "num:500", Res::Gold, 500},
               {Msg::Gem, "num:5", Res::Gem, 5},
               {Msg::PlayerExp, "num:3", Res::Exp, 3},
               {Msg::Egg, "num:7", Res::NowEgg, 7},
               {Msg::GraduateCoin, "num:7", Res::GraduateCoin, 7},
               {Msg::GachaMergeScroll, "num:1", Res::GachaMergeScroll, 4},
               {Msg::DragonLvExp, "num:7", Res::DragonLvExp, 7},
               {Msg::DragonBreakStone, "num:7", Res::DragonBreakStone, 7},
               {Msg::AddAutoMergeCount, "num:1 retParam:20", Res::AutoMergeLimitCount, 20},
               {Msg::ACScrollNum, "num:2", Res::ACScrollNum, 2},
               {Msg::SeniorACScrollNum, "num:2", Res::SeniorACScrollNum, 2},
               {Msg::TimeExchangeRes, "num:2", Res::Gold, 0}};
  Install<Config::item>("records{id:1}");
  player.items.push_back(std::make_shared<Msg::ItemEntity>(Parse<Msg::ItemEntity>("id:1 num:4")));
  player.SetRes(Res::Level, 10);
  for (auto& one : cases) {
    Install<Config::item>(engine::Format("records<id:1 item_type:{0}>", int(one.kind)));
    const int64_t before = player.GetRes(one.resource);
    ItemSystem::Instance().ExecItem(
        Parse<Msg::ItemExecRet>(std::string("ret:Exec staticID:1 ") + one.result));
    EXPECT_EQ(player.GetRes(one.resource) - before, one.change) << Msg::EItemType_Name(one.kind);
  }
  EXPECT_EQ(player.GetRes(Res::NowHatchEggNum), 9) << "at its maximum";

  struct {
    Kind kind;
    const char* result;
    int32_t dragon, cell;
    const char* asked;
  } dragons[] = {
      {Msg::LitDragonMap, "num:1 retParam:1", 3, 0, ""},
      {Msg::SupDragonMap, "num:1 retParam:[25,2]", 25, 2, "DlgGetNewDragon dragon25 "},
      {Msg::RandomMergeDragonPack, "num:1 retParam:[26,-1]", 26, -1, "DlgGetNewDragon dragon26 "},
      {Msg::RandomMergeDragonScroll, "num:1 retParam:[27,3]", 27, 3, "DlgGetNewDragon dragon27 "},
      {Msg::SupDragonMergeScroll, "num:1 paramInt:28 retParam:[9,1]", 28, 1, "DlgGetNewDragon dragon28 "},
      {Msg::DragonQualityShard, "num:60 retParam:[29]", 29, -1, "DlgGetNewDragon dragon29 "},
      {Msg::DynamicDMS, "num:3 paramInt:30 retParam:[0,0]", 30, 0, "DlgGetNewDragon dragon30 "},
      {Msg::DynamicDS, "num:60 retParam:[31,4]", 31, 4, "DlgGetNewDragon dragon31 "},
      {Msg::DynamicSupDragon, "num:1 retParam:[32,5]", 32, 5, ""}};
  for (auto& one : dragons) {
    Install<Config::item>(engine::Format("records<id:1 item_type:{0} exec_param:3>", int(one.kind)));
    scene.asked.clear();
    ItemSystem::Instance().ExecItem(
        Parse<Msg::ItemExecRet>(std::string("ret:Exec staticID:1 ") + one.result));
    EXPECT_EQ(scene.asked, one.asked) << Msg::EItemType_Name(one.kind);
    EXPECT_EQ(player.GetDragonNum(one.dragon), one.dragon == 3 ? 0 : 1);
    if (one.cell == -1) continue;
    EXPECT_EQ(table->playerDragonList.back()->stData->id(), one.dragon);
    EXPECT_EQ(table->playerDragonList.back()->GridId, one.cell);
  }
}

TEST_F(Board, ItemsGoThroughTheBag) {
  ExpectError("lacks its parameter 1");  // the cell
  auto& items = ItemSystem::Instance();
  items.ExecItem(Parse<Msg::ItemExecRet>("err:\"TEXT_NO\""));
  EXPECT_EQ(scene.asked, "TEXT_NO ");
  player.AddListener(&ear, &Ear::OnEvent);
  ear.heard.clear();
  items.ExecItem(Parse<Msg::ItemExecRet>("ret:Add staticID:43 num:2 paramInt:25"));
  EXPECT_EQ(ear.heard, std::vector{EEventType::ItemAdd});
  items.ExecItem(Parse<Msg::ItemExecRet>("ret:Exec staticID:43 num:1 paramInt:25 retParam:[25,-1]"));
  EXPECT_EQ(player.items[0]->num(), 1) << "one that the player uses is taken out first";
  EXPECT_EQ(player.GetDragonNum(25), 1);
  items.ExecItem(Parse<Msg::ItemExecRet>("ret:Exec staticID:43 paramInt:25"));
  EXPECT_EQ(player.GetDragonNum(25), 1) << "none of it";

  const auto held = items.CreateItem(Parse<Msg::ItemExecRet>("ret:Exec staticID:43 num:2 paramInt:26"));
  held->Exec();
  EXPECT_EQ(held->num, 1);
  held->Exec();
  world.Tick();
  EXPECT_FALSE(held);
}

TEST_F(Board, NonsenseFromTheServerHoldsNothingUp) {
  ExpectError("999");
  ExpectError("Of 2000000000 little dragons");
  Login("gold:1 eggCD:1e30 dragons{id:999 num:1} dragons{id:25 star:3 num:2000000000} dragonLvs{id:999}",
        "stageSupDragons{id:999} stageSupDragons{id:25 gridIndex:1}");
  EXPECT_EQ(player.GetRes(Res::EggCD), 0);
  EXPECT_LT(player.GetAllSuperDragonEntity().size(), 100000u);
  EXPECT_FALSE(player.dragons.Has(999));
  table->InitGamePlayDragons();
  EXPECT_EQ(table->playerSupDragonList.size(), 1u) << "one is not in the tables";

  ItemSystem::Instance().ExecItems(
      Parse<Msg::MergeScrollResponse>("execRet{ret:Exec staticID:99999} "
                                      "execRet{ret:Exec staticID:4 retParam:2000000000} "
                                      "execRet{ret:Exec staticID:1 num:5}")
          .execret());
  EXPECT_EQ(player.GetRes(Res::Gold), 6);
  EXPECT_LT(table->GetPlayerLitDragonCount(), 1000);
}

TEST_F(Board, ARefusedGuideRewardLetsTheBoardGoOn) {
  ExpectError("OprateFailed");
  Connect();
  const auto guide = MemTableBase::CreateTable<MemGuide>("MemGuide");
  guide->stData = std::make_shared<const Config::guide_step::Record>(
      Parse<Config::guide_step::Record>("reward_item:[1,5]"));
  bool rewarded = false;
  for (const bool refused : {true, false}) {
    scene.asked.clear();
    guide->GetReward([&] { rewarded = true; });
    server.Told<Msg::GetGuideReward>();
    if (refused)
      server.Send(Parse<Msg::OprateFailed>(engine::Format("msgId:{0}", int(Msg::TheGetGuideReward))));
    else
      server.Send(Msg::GetGuideRewardResponse());
    RunUntil([&] { return !ClientSystem::Instance().HasWaitRes(Msg::TheGetGuideRewardResponse); });
    Frame();
    EXPECT_EQ(scene.asked, "rest go ");
    EXPECT_EQ(rewarded, !refused);
  }
}

TEST_F(Board, DragonsWonElsewhereWaitForTheBoard) {
  table->Delete();
  world.Tick();
  ItemSystem::Instance().ExecItem(Parse<Msg::ItemExecRet>("ret:Exec staticID:22 num:1 retParam:[25,2]"));
  EXPECT_EQ(player.GetDragonNum(25), 1);
  EnterPlayScene();
  ItemSystem::Instance().PlaceWaitingDragons();
  ItemSystem::Instance().PlaceWaitingDragons();
  ASSERT_EQ(table->playerSupDragonList.size(), 1u);
  EXPECT_EQ(table->playerSupDragonList[0]->GridId, 2);
  for (const char* dragonAndCell : {"24,2", "25,1"})  // the cell is taken, and the dragon is in another
    ItemSystem::Instance().ExecItem(
        Parse<Msg::ItemExecRet>(engine::Format("ret:Exec staticID:22 num:1 retParam:[{0}]", dragonAndCell)));
  ASSERT_EQ(table->playerSupDragonList.size(), 2u) << "the team was changed since the server placed them";
  EXPECT_EQ(table->playerSupDragonList[1]->stData->id(), 24);
  EXPECT_NE(table->playerSupDragonList[1]->GridId, 2);

  table->Delete();
  world.Tick();
  ItemSystem::Instance().ExecItem(Parse<Msg::ItemExecRet>("ret:Exec staticID:22 num:1 retParam:[25,2]"));
  EnterPlayScene();
  Login();
  ItemSystem::Instance().PlaceWaitingDragons();
  EXPECT_TRUE(table->playerSupDragonList.empty()) << "it was another account's";
}

TEST_F(Board, TheMergeScrollIsFedAndClaimedOnce) {
  Install<Config::merger_dragon_scroll>("records{id:12 merge_card_param:[3,3,5]}");
  Connect();
  player.SetRes(Res::MergeScroll, 12);
  player.mergescrollInfo = "12,3";
  Little(3, 1);
  Little(3, 2);
  rules.CheckMergeScroll();
  EXPECT_EQ(server.Told<Msg::NotifyMergeScrollUnlockPart>().mergescrollinfo(), "12,3,3");
  EXPECT_EQ(table->playerLitDragonList.size(), 1u) << "one of them was enough";
  rules.GetMergeScrollDragon();
  EXPECT_FALSE(server.HasMore());
  Little(5, 3);
  rules.CheckMergeScroll();
  server.Told<Msg::NotifyMergeScrollUnlockPart>();
  EXPECT_EQ(rules.CheckMergeScrollState().nowNum, 3);

  ExpectError("OprateFailed");
  rules.GetMergeScrollDragon();
  server.Told<Msg::MergeScroll>();
  server.Send(Parse<Msg::OprateFailed>(engine::Format("msgId:{0}", int(Msg::TheMergeScroll))));
  RunUntil([&] { return !ClientSystem::Instance().HasWaitRes(Msg::TheMergeScrollResponse); });
  Frame();
  EXPECT_EQ(rules.CheckMergeScrollState().nowNum, 3) << "a refusal takes nothing away";

  rules.GetMergeScrollDragon();
  rules.ActiveMergeScrollDragon();
  EXPECT_EQ(server.Told<Msg::MergeScroll>().id(), 12);
  server.Send(Parse<Msg::MergeScrollResponse>("execRet{ret:Exec staticID:22 num:1 retParam:[25,-1]}"));
  RunUntil([&] { return player.GetDragonNum(25) == 1; });
  EXPECT_EQ(ear.heard.back(), EEventType::MergeScrollNewSupDragon);
  EXPECT_FALSE(server.HasMore());
}

TEST_F(Board, MailIsCountedOnce) {
  Connect();
  player.newMailNum = 4;
  player.mailsRes = Share(Parse<Msg::MailListResponse>("mails{mailID:1} mails{mailID:2 items{id:1 num:5}} "
                                                       "mails{mailID:3 items{id:1 num:5}} mails{mailID:4}")
                              .mails());
  rules.ReadMail(player.mailsRes[0]);
  rules.ReadMail(player.mailsRes[0]);
  rules.ReadMail(player.mailsRes[1]);
  EXPECT_EQ(player.newMailNum, 3);
  EXPECT_EQ(server.Told<Msg::NotifyReadMail>().mailid(), 1);

  rules.GetMailAttach(player.mailsRes[1]);
  server.Told<Msg::GetMailAttach>();
  server.Send(Parse<Msg::GetMailAttachResponse>("itemExecRet{ret:Exec staticID:1 num:5}"));
  RunUntil([&] { return player.newMailNum == 2; });
  EXPECT_EQ(scene.asked, "DlgAwardInfo awards1 ");
  rules.GetMailAttach();
  EXPECT_THAT(server.Told<Msg::GetMailAttach>().mailid(), testing::ElementsAre(3));
  server.Send(Msg::GetMailAttachResponse());
  RunUntil([&] { return player.mailsRes[2]->readstate() == 1; });
  EXPECT_EQ(player.newMailNum, 1) << "the last one is still to be read";
  rules.DelReadMail();
  server.Told<Msg::DelMail>();
  server.Send(Parse<Msg::DelMailResponse>("mailID:[1,99]"));
  RunUntil([&] { return player.mailsRes.size() == 3; });
}

TEST_F(Board, TheServerHearsOfEveryStage) {
  Connect();
  const auto stage = MemTableBase::CreateTable<MemStageChapter>("StageChapter");
  stage->InitSTData(1008, 8);
  stage->stageRecordTime = 12.9f;
  stage->result = Msg::Win;
  rules.OnGameStageEvent(EEventType::LoopUpdateStage, GEventArg(stage));
  auto told = server.Told<Msg::NextStageChapter>();
  EXPECT_EQ(told.laststagetime(), 12);
  EXPECT_EQ(told.isloop(), 1);
  stage->NextStage();
  rules.OnGameStageEvent(EEventType::NextStage, GEventArg(stage));
  told = server.Told<Msg::NextStageChapter>();
  EXPECT_EQ(told.laststageid(), 1008);
  EXPECT_EQ(told.newstagenum(), 9);
  EXPECT_EQ(told.isloop(), 0);
  stage->result = Msg::Win;
  rules.OnGameStageEvent(EEventType::StageOver, GEventArg(stage));
  told = server.Told<Msg::NextStageChapter>();
  EXPECT_EQ(told.laststagenum(), 9);
  EXPECT_EQ(told.newstageid(), 1000);
  EXPECT_EQ(told.newstagenum(), 10);
  stage->NextStage();
  rules.OnGameStageEvent(EEventType::NextStage, GEventArg(stage));
  EXPECT_FALSE(server.HasMore()) << "it knows that";
  rules.OnGameStageEvent(EEventType::RetarStage, GEventArg(stage));
  EXPECT_FALSE(server.HasMore());

  player.IsUpdateStageDragons = true;
  ear.Start(DataSystem::UpdateStageDragons());
  server.Told<Msg::UpdateStageDragons>();
  EXPECT_FALSE(player.IsUpdateStageDragons);
}

TEST_F(Board, AWonStageShowsItsRewards) {
  player.unlockTypes.clear();
  const auto stage = MemTableBase::CreateTable<MemStageChapter>("StageChapter");
  stage->StageNum = 31;
  stage->result = Msg::Win;
  stage->stageRecordTime = 41.9f;
  stage->StageStepRes = Parse<Msg::StageChapterStepInfoResponse>(
      "times:[-1,42] playerMaxStageNum:30 stageLoots:[{},{items:[{},{}]}] firstClearLoots:[{},{}]");
  table->OnGameStageEvent(EEventType::StageOver, GEventArg(stage));
  EXPECT_EQ(scene.asked, "hold DlgNewRecord seconds41 DlgPassStage first2 DlgFunctionUnlock show6 ");
  scene.asked.clear();
  stage->stageRecordTime = 42;
  table->OnGameStageEvent(EEventType::StageOver, GEventArg(stage));
  EXPECT_EQ(scene.asked, "hold DlgPassStage first2 ");
  scene.asked.clear();
  stage->result = Msg::Lost;
  table->OnGameStageEvent(EEventType::StageOver, GEventArg(stage, EStageLostType::BackFiveNum));
  EXPECT_EQ(scene.asked, "hold DlgFailureStage show ");
  table->OnGameStageEvent(EEventType::StageBossWarningEnd, GEventArg(stage));
  EXPECT_EQ(scene.asked, "hold DlgFailureStage show ") << "there is nobody to fire at";
}

}  // namespace VelGame
