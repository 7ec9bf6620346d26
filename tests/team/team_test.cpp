// The team, its shards and the school, played against the local server.
#include "client/board/hud/panel_game_play_menu_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/team/aura_items.h"
#include "client/team/dlg_graduate_school.h"
#include "client/team/dlg_team_info.h"
#include "client/team/dlg_team_info_shard.h"
#include "client/team/dragon_card_big.h"
#include "client/ui/ui_popup_windows.h"
#include "tests/support/player.h"

namespace VelGame {

using testing::ElementsAre;

// Opens the team dialog and the school from the menu and checks that the dialog, the board and the
// server agree on the outcome. In Team, EnterWithFour prepares the server, logs in and opens the
// dialog; Slots reads the places in order, with -1 for an empty one. Edits live in the dialog
// until Confirm sends them. School works alike: Visit logs in with a number of coins and opens the
// lessons, and Buy taps the button of one row.
class Team : public PlayTest {
 protected:
  static constexpr int brook = 21, pebble = 26, mare = 31, hero = 32;  // the first three are of one camp

  // Brook and Pebble stand in the first two slots.
  void EnterWithFour(const std::string& change = "") {
    server.WithGame([](server::Game& game) {
      for (const int id : {brook, pebble, mare, hero}) game.ChangeDragons(id, 3, 1);
    });
    Change("extra { stageSupDragons { id: 21 gridIndex: 0 } stageSupDragons { id: 26 gridIndex: 1 } }");
    Enter(change);
    Open();
  }
  void Open() {
    Tap("Menu/Open/Button");
    Tap(GamePlayScene::Instance->panelMenu->teamMenuItem);
    Run(0.6f);
  }
  static DlgTeamInfo& Dialog() { return *GetDlg<DlgTeamInfo>(); }
  static auto Slot(size_t slot) { return Dialog().teamList[slot]; }
  // Taps the first listed card of that dragon: outside editing this opens its details, while
  // editing it puts the dragon into a slot. A miss is recorded as a failure, but the test goes on.
  void Pick(int id) {
    for (auto& card : Dialog().content2->FindAllBelow<UIDragonCardBig>())
      if (card->dragonID == id) return Tap(card->panelTouch);
    ADD_FAILURE() << id << " is not listed";
  }
  static std::vector<int> Slots() {
    std::vector<int> ids;
    for (auto& card : Dialog().teamList) ids.push_back(card->GetDragonID());
    return ids;
  }
};

TEST_F(Team, AConfirmedChangeRestartsTheStageWithPowerAndAura) {
  EnterWithFour();
  Look("team_new");
  const std::string power = Text("DlgTeamInfo/Formation/Power");
  const int steps = Sent<Msg::StageChapterStepInfo>();
  Tap("DlgTeamInfo/Edit");
  Pick(brook);  // is in already
  // Hero takes the first free slot, 2; the tap on that slot sends it away again, and mare takes
  // the place. The drag then moves brook from 0 to 5.
  Pick(hero);
  Tap(Slot(2));
  Pick(mare);
  Drag(Slot(0), Slot(5));
  EXPECT_THAT(Slots(), ElementsAre(-1, pebble, mare, -1, -1, brook));
  EXPECT_NE(Text("DlgTeamInfo/Formation/Power"), power);
  EXPECT_EQ(std::string(Dialog().uiAuraItem->auraImg->sprite), "camp/bonus_0");
  Look("team_edit");

  Tap("DlgTeamInfo/Confirm");
  EXPECT_EQ(Sent<Msg::UpdateStageDragons>(), 1) << "the player may quit at once";
  Tap("DlgTeamInfo/Close");
  Run(4);
  Look("team_board");
  EXPECT_EQ(Sent<Msg::UpdateStageDragons>(), 1);
  EXPECT_EQ(Sent<Msg::StageChapterStepInfo>(), steps + 1);
  EXPECT_EQ(MemGamePlay::OfPlayScene()->GetSupDragonGridData(5)->stData->id(), brook);
  EXPECT_EQ(DataSystem::Instance().CampTeamBuff().pattern, 0);
  ExpectSameAfterLogin();
  Open();
  EXPECT_THAT(Slots(), ElementsAre(-1, pebble, mare, -1, -1, brook));
}

TEST_F(Team, LockedSlotsTakeNobodyAndClosingDropsTheEdits) {
  // With three places open, mare fills the last one, hero finds none, and the drag to slot 3, a
  // locked one, leaves brook where it was.
  EnterWithFour("player { maxSupDragonNum: 3 }");
  Tap("DlgTeamInfo/Edit");
  Pick(mare);
  Pick(hero);
  Drag(Slot(0), Slot(3));
  EXPECT_THAT(Slots(), ElementsAre(brook, pebble, mare, -1, -1, -1));
  Tap("DlgTeamInfo/Close");
  Open();
  EXPECT_THAT(Slots(), ElementsAre(brook, pebble, -1, -1, -1, -1));
  Tap("DlgTeamInfo/Edit");
  Tap("DlgTeamInfo/Confirm");
  Run(2);
  EXPECT_EQ(Sent<Msg::UpdateStageDragons>(), 0);
}

TEST_F(Team, ADragonThatJoinsBehindTheDialogStays) {
  EnterWithFour();
  // Puts a dragon on the board without the dialog, which then shows an older team. Neither its
  // closing nor an edit that changes nothing may write that older team back.
  const auto join = [](int id, int slot) {
    MemGamePlay::OfPlayScene()->CreateNewItemDragonEvent(id, 0, 0, slot);
  };
  join(mare, 2);
  Tap("DlgTeamInfo/Close");
  EXPECT_TRUE(DataSystem::Instance().SupDragonInTeam(mare));
  RunUntil([] { return !GamePlayScene::Instance->IsBoardBusy(); });  // its entrance
  Open();
  join(hero, 3);
  Tap("DlgTeamInfo/Edit");
  Tap("DlgTeamInfo/Confirm");
  EXPECT_TRUE(DataSystem::Instance().SupDragonInTeam(hero));
}

TEST_F(Team, TheListFollowsGrowthEvenAfterACloseInTheMiddleOfItsBuilding) {
  EnterWithFour("player { gold: 100000 dragonLvExp: 100000 }");
  // Starts the list anew and closes before a frame has run, so its building is cut short. The
  // reopened dialog must still come to list pebble's card.
  Dialog().InitSupDragon();
  Dialog().Close();
  Open();
  const std::string power = Text("DlgTeamInfo/Formation/Power");
  Pick(pebble);
  Run(0.6f);
  Tap("DlgDragonMapInfo/LevelUp");
  Back();
  Run(0.2f);
  EXPECT_NE(Text("DlgTeamInfo/Formation/Power"), power);
  bool isListed = false;
  for (auto& card : Dialog().content2->FindAllBelow<UIDragonCardBig>())
    isListed |= card->dragonID == pebble && *card->uiLevel->textNum->text == "2";
  EXPECT_TRUE(isListed);
}

TEST_F(Team, SixtyShardsBecomeADragon) {
  // One shard short of the 60 that a dragon takes, so only the two kinds given next offer a
  // splice.
  Give(40, 59);
  Give(41, 60);
  Give(44, 60, hero);
  EnterWithFour("player { gold: 0 }");  // or a dragon that can grow takes the side notice
  EXPECT_TRUE(Sees("ShardTab/Mark"));
  Tap("DlgTeamInfo/Close");
  for (auto& notice : GamePlayScene::Instance->uiPopupWindows->object().FindAllBelow<UIPopupItem>())
    if (notice->uiPopupEnum == UIPopupItem::UIPopupEnum::DragonShard)
      notice->object().Find<TouchController>()->onClick();
  Run(0.6f);
  Look("shards");
  auto& shards = *Dialog().object().Find<DlgTeamInfoShard>();
  EXPECT_EQ(Count("Shards/Splice"), 2u);
  const auto splice = [&](engine::Ref<UIDragonShard> cell) {
    Tap(cell->touchBtn);
    Run(1.1f);
    Tap("DlgGetNewDragon");
    Run(1);
    EXPECT_EQ(*cell->textNum->text, "0/60");
  };

  // A refused splice must leave the shards, since the same cell is used right after it.
  Refuse<Msg::SpliceDragonShard>();
  Tap(shards.uiSupDragonShard[hero]->touchBtn);
  EXPECT_EQ(Alerts().size(), 1u);
  splice(shards.uiSupDragonShard[hero]);
  EXPECT_EQ(Player().GetDragonNum(hero), 2);
  splice(shards.uiQualityShard[41]);
  // Four dragons at the start and two spliced make six; in the team, 2 + 2 = 4.
  EXPECT_EQ(Player().GetAllSuperDragonEntity().size(), 6u);
  EXPECT_EQ(Player().extInfo.stagesupdragons_size(), 4) << "both join the team";
  EXPECT_FALSE(Sees("ShardTab/Mark"));
  ExpectSameAfterLogin();
}

TEST_F(Team, ASpliceWhoseReplyIsLostStillBringsItsDragon) {
  Give(44, 60, hero);
  EnterWithFour();
  Tap("DlgTeamInfo/ShardTab");
  // The server has made the dragon and taken the shards; only the answer is lost, so the login
  // must show both.
  CutReply<Msg::SpliceDragonShard>();
  Tap("Shards/Splice");
  Reach("GameMainScene");
  Enter();
  EXPECT_EQ(Player().GetDragonNum(hero), 2);
  EXPECT_TRUE(Player().FindItemByID(44).empty());
}

class School : public PlayTest {
 protected:
  static constexpr int hatchTime = 5, nestSize = 7;
  static constexpr int eggTime = 6;  // opens after three levels

  void Visit(int coins) {
    Enter("player { graduateCoin: " + std::to_string(coins) + " }");
    Tap("Menu/Open/Button");
    Tap(GamePlayScene::Instance->panelMenu->graduateItem);
    Run(0.6f);
  }
  static GraduateSchoolItem& Row(int id) { return *GetDlg<DlgGraduateSchool>()->itemDic.at(id); }
  void Buy(int id) {
    auto& button = Row(id).upgradeBtn->object();
    TapAt(Middle(Row(id).upgradeBtn) + Vec2(80 * button.WorldScale().x, 0));  // beside the lock
  }
};

TEST_F(School, LevelsUnlockFurtherLessons) {
  Visit(100);
  Tap(Row(eggTime).lockImg);
  Run(0.5f);
  EXPECT_EQ(Text(Row(eggTime).lockPopWindow), TableFormat("TEXT_REQUIRE_SCHEDULE_LEVEL", 3));
  Hold(Row(eggTime).lockImg, 1.5f);
  Run(0.1f);
  EXPECT_FALSE(Sees(Row(eggTime).lockPopWindow)) << "it has been read";
  Buy(hatchTime);
  Buy(eggTime);
  // 3 - 1 = 2 levels are still wanted: the first lesson bought counts, and the tap on the locked
  // one buys nothing.
  EXPECT_EQ(Text(Row(eggTime).lockPopWindow), TableFormat("TEXT_REQUIRE_SCHEDULE_LEVEL", 2));
  Look("school_new");
  Buy(hatchTime);
  Buy(hatchTime);
  EXPECT_EQ(*Row(hatchTime).levelText->text, "1.7  -->  1.6");
  // The resource is in hundredths: 170 is the 1.7 that the row shows.
  EXPECT_EQ(Player().GetRes(EPlayerResType::HatchEggCD), 170);
  Buy(eggTime);
  EXPECT_EQ(Row(eggTime).currLv, 1);
  ExpectSameAfterLogin();
}

TEST_F(School, EveryLessonCanBeLearnedToItsEnd) {
  Visit(100000);
  // The bound of 30 ends the loop even if a row would go on offering its button.
  for (auto& [id, row] : GetDlg<DlgGraduateSchool>()->itemDic)
    for (int level = 0; level < 30 && row->upgradeView->IsActive(); ++level) Buy(id);
  EXPECT_FALSE(DlgGraduateSchool::IfItemCanUpdate());
  EXPECT_FALSE(GamePlayScene::Instance->panelMenu->graduateItem->IsMarked());
  Look("school_done");
  ExpectSameAfterLogin();
}

TEST_F(School, ANestGrowsOnAfterItsLessonAndWhileTheMachineSleeps) {
  const auto eggs = [] { return Player().GetRes(EPlayerResType::NowEgg); };
  server.Change([](server::Account& account) {
    auto& player = *account.mutable_player();
    player.set_nowegg(player.maxegg() - 1);
    for (auto& lesson : *player.mutable_graduateschool()) lesson.set_lock(false);
  });
  Visit(1000);
  const int64_t full = Player().GetRes(EPlayerResType::MaxEgg);
  // EggCD is in hundredths of a second.
  const float period = float(Player().GetRes(EPlayerResType::EggCD)) / 100;
  Run(period + 1);
  ASSERT_EQ(eggs(), full);
  // None of this hour may be made up once the nest grows.
  Skip(hour);  // in which it had no room
  Buy(nestSize);
  Run(2 * period + 1);
  EXPECT_EQ(eggs(), full + 2);
  Skip(10 * period);  // asleep: no frame runs, and the line holds
  Run(period);
  // 2 from before, 10 for the time asleep and 1 for the last period make 13.
  EXPECT_EQ(eggs(), full + 13);
  ExpectSameAfterLogin();
}

TEST_F(School, ALessonWhoseReplyIsLostIsPaidOnceAndStillUnlocksOthers) {
  Visit(100);
  Buy(hatchTime);
  Buy(hatchTime);
  // Worked out before the purchase, while the row still holds the cost of the lesson about to be
  // bought.
  const int64_t coins = Player().GetRes(EPlayerResType::GraduateCoin) - Row(hatchTime).costCoin;
  CutReply<Msg::LevelUpGraduate>();
  Buy(hatchTime);
  Reach("GameMainScene");
  // Visit sets the coins on the account, so it is given the server's own number and changes
  // nothing.
  Visit(int(Account().player().graduatecoin()));
  EXPECT_EQ(Player().GetRes(EPlayerResType::GraduateCoin), coins);
  EXPECT_EQ(Row(hatchTime).currLv, 3);
  EXPECT_FALSE(Row(eggTime).isLock);
}

TEST_F(School, ARefusalOrTooFewCoinsTakeNothing) {
  Visit(8);
  Refuse<Msg::LevelUpGraduate>();
  Buy(hatchTime);
  EXPECT_EQ(Alerts().size(), 1u);
  // The coins are still there after the refusal, so the button isn't grey; it turns grey once one
  // purchase leaves too few of the 8.
  EXPECT_FALSE(Row(hatchTime).upgradeBtn->grey);
  Buy(hatchTime);
  EXPECT_TRUE(Row(hatchTime).upgradeBtn->grey);
  Buy(hatchTime);
  EXPECT_THAT(Alerts(), ElementsAre(TableText("TEXT_GRADUATECOIN_NUM_ERR")));
  EXPECT_EQ(Row(hatchTime).currLv, 1);
  ExpectSameAfterLogin();
}

}  // namespace VelGame
