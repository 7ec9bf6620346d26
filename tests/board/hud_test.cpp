// The play scene's frame, as content/templates/board/hud tells it: what it shows must follow the player's
// data.
#include "client/board/hud/panel_game_play_menu_controller.h"
#include "client/board/hud/panel_game_play_money_info.h"
#include "client/board/hud/show_loot_item_controller.h"
#include "client/core/game_cfg.h"
#include "client/data/data_system.h"
#include "client/data/item_system.h"
#include "client/stages/level_bar_controller.h"
#include "client/stages/panel_stage_cd_controller.h"
#include "tests/support/stage.h"

namespace VelGame {

using testing::ElementsAre;

// Every test gets a stage of its own with the panels, the loot layer and the dialogs. A test
// changes the player's data, sends an event or lets frames pass, and then reads what the panels
// show.
class Hud : public testing::Test {
 protected:
  // The dialogs begin inactive, so one that is active later was opened by the menu.
  Stage screen{
      R"({ "Hud": { "anchor": "stretch", "template": "board/hud/panels", "children": { "Hint": { "active": false } } },
                    "Loot": { "anchor": "stretch", "template": "board/hud/loot" },
                    "Dialogs": { "PanelDialogController": {}, "children": {
                      "DlgTeamInfo": { "active": false, "DialogCommon": {} }, "DlgMailList": { "active": false, "DialogCommon": {} },
                      "DlgDailyTask": { "active": false, "DialogCommon": {} }, "DlgChallengeTower": { "active": false, "DialogCommon": {} },
                      "DlgAchievementList": { "active": false, "DialogCommon": {} } } } })"};
  // This is bound once, after `screen`, since members are initialised in the order they are
  // declared. A test must change this player and not put another in his place, or the reference
  // would still mean the old one.
  MemPlayer& player = *DataSystem::Instance().memPlayer;

  template <class T>
  T& Panel(const std::string& path) {
    return screen.Get<T>("Hud/" + path);
  }
};

// Gold set before the first frame is shown rounded to thousands: 1,234,567 becomes 1,235K. One
// more, set while the slot is on view, is written in full.
TEST_F(Hud, CountsAreShortWhenASlotIsFilledAndFullWhenTheyChange) {
  player.SetRes(EPlayerResType::Gold, 1234567);
  auto& money = Panel<PanelGamePlayMoneyInfo>("Top/Money");
  screen.Tick();
  EXPECT_EQ("1,235K", *money.textNums[0]->text);
  player.SetRes(EPlayerResType::Gold, 1234568);
  EXPECT_EQ("1,234,568", *money.textNums[0]->text);

  // The first slot now belongs to the graduate coins. Gold changes last on purpose: a slot that
  // still followed it would show 7 instead of 5.
  money.ShowGraduateCoin();
  EXPECT_FALSE(money.items[1]->ActiveSelf());
  player.SetRes(EPlayerResType::GraduateCoin, 5);
  player.SetRes(EPlayerResType::Gold, 7);
  EXPECT_EQ("5", *money.textNums[0]->text);

  money.ShowGoldGem();
  screen.Tick(30);
  EXPECT_TRUE(money.items[1]->IsActive());
  EXPECT_FLOAT_EQ(-33.5f, money.items[1]->rect()->Anchored().x);  // slid back to its place
}

TEST_F(Hud, LootFliesToItsTargetAndIsGone) {
  auto& loot = screen.Get<ShowUILootItemController>("Loot");
  const auto icon = Panel<PanelGamePlayMoneyInfo>("Top/Money").imageIcons[0];
  const engine::Ref<engine::Object> from = screen.At("Hud/Menu/Open"), to = icon->object();
  screen.Tick(30);
  // 15 and 5 make the 20 children expected below; the call for 0 must add none.
  loot.CreateObject(from, to, 15, 0.1f);
  loot.CreateObjectWithoutScale(from, to, to, 5, 0);
  loot.CreateObject(from, to, 0, 0);
  screen.Tick(6);
  ASSERT_EQ(20u, loot.object().ChildCount());
  // The place is noted before each frame, because a piece that has arrived can no longer be asked.
  // At the end it holds where the last piece was one frame before it went, which must be less than
  // 1 from the target. The limit of 300 frames keeps loot that never arrives from hanging the
  // test.
  engine::Vec3 last{0};
  for (int frame = 0; frame < 300 && loot.object().ChildCount(); ++frame) {
    last = loot.object().Child(0)->WorldPosition();
    screen.Tick();
  }
  EXPECT_EQ(0u, loot.object().ChildCount());
  EXPECT_LT(glm::distance(last, to->WorldPosition()), 1);
}

// --- red points ---

TEST_F(Hud, RedPointsFollowThePlayersDataWhileTheMenuIsClosed) {
  auto& menu = Panel<PanelGamePlayMenuController>("Menu");
  // The count below expects three marks, so no dragon of the team may add one of its own.
  player.extInfo.clear_stagesupdragons();
  player.unlockTypes = {Msg::EUFDailyQeust, Msg::EUFAchievement, Msg::EUFDragon};
  screen.Tick();
  // `set` changes the data alone; the menu looks at it again when `event` is sent.
  struct Case {
    PanelGamePlayMenuController::Item item;
    EEventType event;
    std::function<void(bool)> set;
  };
  const std::vector<Case> cases{
      {menu.addMailItem, EEventType::NotifyNewMail, [&](bool on) { player.newMailNum = on; }},
      {menu.addDailyTask, EEventType::CheckDailyQuestMenu, [&](bool on) { player.hasDailyQuest = on; }},
      {menu.addAchievementMenuItem, EEventType::CheckAchievementMenu,
       [&](bool on) { player.hasAchievementRewards = on; }},
  };
  for (auto& [item, event, set] : cases) {
    set(true);
    player.SendEvent(event);
    EXPECT_TRUE(item->IsMarked());
    // The same news a second time must not count twice: after three items the count is 3, not 6.
    player.SendEvent(event);
  }
  EXPECT_EQ(3, menu.MarkItemCount());
  EXPECT_TRUE(menu.btnMenu->IsMarked());
  for (auto& [item, event, set] : cases) {
    // Read before each item is cleared, with 3, 2 and then 1 mark left. The button may lose its
    // mark only with the last of them.
    EXPECT_TRUE(menu.btnMenu->IsMarked());
    set(false);
    player.SendEvent(event);
    EXPECT_FALSE(item->IsMarked());
  }
  EXPECT_FALSE(menu.btnMenu->IsMarked());
}

TEST_F(Hud, TheTeamIsMarkedWhenADragonCanGrowOrBeMadeOfShards) {
  auto& menu = Panel<PanelGamePlayMenuController>("Menu");
  // The shards are changed below directly in their entity, without an event, so the menu is told
  // to check before the mark is read.
  const auto marked = [&] {
    menu.CheckDragonUpdatePoint();
    return menu.teamMenuItem->IsMarked();
  };
  constexpr int32_t id = 22;
  player.unlockTypes = {Msg::EUFDragon};
  player.items.clear();
  player.extInfo.clear_stagesupdragons();
  player.extInfo.add_stagesupdragons()->set_id(id);
  player.dragonLvs[id] = std::make_shared<Msg::DragonLvEntity>();
  player.dragonLvs[id]->set_id(id);
  player.dragonLvs[id]->set_lv(5);
  player.dragonLvs[id]->set_breaklv(30);
  // Without gold and experience the dragon can't grow, which leaves the shards alone to decide the
  // next two checks.
  player.SetRes(EPlayerResType::Gold, 0);
  player.SetRes(EPlayerResType::DragonLvExp, 0);
  screen.Tick();
  EXPECT_FALSE(marked());

  auto shards = std::make_shared<Msg::ItemEntity>();
  shards->set_id(GameCfg::ItemDragonQualityShard2);
  shards->set_num(GameCfg::SpliceDragonShardMaxNum);
  player.items = {shards};
  EXPECT_TRUE(marked());
  // One shard below the full number must take the mark away again.
  shards->set_num(GameCfg::SpliceDragonShardMaxNum - 1);
  EXPECT_FALSE(marked());

  // The shards are still one short, so this mark comes from the dragon that can grow. It is read
  // without `marked()`: the change of the resources must itself lead to the check.
  player.SetRes(EPlayerResType::DragonLvExp, 1000000);
  player.SetRes(EPlayerResType::Gold, 1000000);
  EXPECT_TRUE(menu.teamMenuItem->IsMarked());
  player.SendEvent(EEventType::ItemAdd, ItemSystem::Instance().CreateItem(shards->id(), 1));
  EXPECT_TRUE(menu.teamMenuItem->IsMarked()) << "a shard more, and a dragon can still grow";
}

TEST_F(Hud, AStarIsMarkedWhileAnyDragonCanRise) {
  auto& menu = Panel<PanelGamePlayMenuController>("Menu");
  player.dragons.Clear();
  screen.Tick();
  // The rows build on each other, as every dragon stays with the player. `canRise` is therefore
  // the state of the mark after that arrival, and another order would need other values.
  const struct {
    int32_t id, star;
    bool canRise;
  } comers[] = {{21, 4, false},
                {26, 3, false},
                {31, 3, true},  // the first takes two of its camp
                {32, 3, true},
                {1, 1, true}};
  for (auto& one : comers) {
    auto entity = std::make_shared<Msg::DragonEntity>();
    entity->set_id(one.id);
    entity->set_star(one.star);
    entity->set_num(1);
    player.AddDragonEntity(entity);
    EXPECT_EQ(menu.addStarMenuItem->IsMarked(), one.canRise) << one.id;
  }
}

TEST_F(Hud, TheMenuShowsWhatIsUnlockedAndClosesWithATap) {
  auto& menu = Panel<PanelGamePlayMenuController>("Menu");
  player.unlockTypes = {Msg::EUFTower};
  screen.Tick();
  screen.Tap("Hud/Menu/Open/Button");
  // Time for the menu to reach its full size, which is checked below.
  screen.Tick(30);
  EXPECT_TRUE(menu.IsOpen());
  EXPECT_TRUE(menu.challengeTower->object().IsActive());
  EXPECT_FALSE(menu.arenaMenuItem->object().IsActive());
  EXPECT_EQ(engine::Vec3(1), menu.imageMenuBg->Scale());

  const auto items = [](const char* name) { return std::string("Hud/Menu/Card/Groups/") + name; };
  // A circle tag is not a mark, so it must not make the item count as marked.
  menu.iapShop->ShowCircleTag();
  EXPECT_FALSE(menu.iapShop->IsMarked());
  // One tap does two things: it closes the menu and opens the dialog of the item.
  screen.Tap(items("Places/Items/Tower"));
  EXPECT_FALSE(menu.IsOpen());
  EXPECT_TRUE(screen.At("Dialogs/DlgChallengeTower").IsActive());
  menu.OpenMenu();
  screen.Tick(3);
  screen.Tap({540, 1500});  // beside it, while it still grows
  EXPECT_FALSE(menu.IsOpen());
  // Closing in the middle of the growth must leave the background at full scale, not at the size
  // it had just reached.
  EXPECT_EQ(engine::Vec3(1), menu.imageMenuBg->Scale());
}

// --- the running stage ---

class LevelBar : public Hud {
 protected:
  // The model the bar follows. The tests set its numbers and send its events by hand, as no battle
  // runs here.
  engine::Ref<MemStageChapter> stage = MemTableBase::CreateTable<MemStageChapter>("StageChapter");
  LevelBarController& bar = Panel<LevelBarController>("Top/Levels");

  // StageNum counts from 0 and the levels from 1, so 0 puts level 1 in the middle, at index 3. The
  // first and the last place are empty after a fresh start; a slide can fill them.
  std::vector<int> Shown(int stageNum) {
    stage->StageNum = stageNum;
    bar.InitMemStage(stage);
    return Shown();
  }
  std::vector<int> Shown() {  // 0: an empty place
    std::vector<int> levels;
    for (size_t i = 0; i < LevelBarController::slotCount; ++i)
      levels.push_back(bar.Item(i) ? bar.Item(i)->level() : 0);
    return levels;
  }
  // The running stage's place must be filled, as its item is used without a check.
  float Progress() { return bar.Item(LevelBarController::now)->stageProgressBg->fill; }
};

TEST_F(LevelBar, HoldsTheStagesAroundTheRunningOne) {
  EXPECT_THAT(Shown(0), ElementsAre(0, 0, 0, 1, 2, 3, 0));
  EXPECT_THAT(Shown(1), ElementsAre(0, 0, 1, 2, 3, 4, 0));
  // StageNum 998 is level 999, so the final level, 1000, stands at index 4 and nothing follows it.
  // It bears the final icon in place of the boss icon.
  EXPECT_THAT(Shown(GameCfg::StageMaxLevel - 2), ElementsAre(0, 997, 998, 999, 1000, 0, 0));
  EXPECT_TRUE(bar.Item(4)->FinalLevelIco->ActiveSelf());
  EXPECT_FALSE(bar.Item(4)->bossIco->ActiveSelf());
  bar.LevelNextAnim();
  screen.Tick(10);
  EXPECT_THAT(Shown(), ElementsAre(997, 998, 999, 1000, 0, 0, 0));
}

TEST_F(LevelBar, FillsWithEachEnemyAndSlidesWithTheStage) {
  stage->totalEnemyCount = 4;
  Shown(2);
  Shown(7);  // set anew, as after a developer's jump
  // With 4 enemies each event adds a quarter. The fifth must not fill the bar beyond 1. Had the
  // first `Shown` left a second listener behind, one event would already give 0.5.
  for (const float part : {0.25f, 0.5f, 0.75f, 1.f, 1.f}) {
    stage->SendEvent(EEventType::AddStageProgress, stage);
    EXPECT_FLOAT_EQ(part, Progress());
  }
  stage->SendEvent(EEventType::NextStage, stage);
  screen.Tick(10);
  EXPECT_THAT(Shown(), ElementsAre(6, 7, 8, 9, 10, 11, 0));
  EXPECT_EQ(0, Progress());
  EXPECT_TRUE(bar.Item(4)->bossIco->ActiveSelf());
  // The middle goes from 9 back to 8, and level 11 stays in the last place after sliding out to
  // the right.
  stage->SendEvent(EEventType::GoBackFiveStage, stage);
  screen.Tick(10);
  EXPECT_THAT(Shown(), ElementsAre(0, 6, 7, 8, 9, 10, 11));
  EXPECT_EQ(0, Progress());
}

TEST_F(LevelBar, EmptiesWhenTheFirstStageIsLost) {
  stage->totalEnemyCount = 2;
  Shown(0);
  stage->SendEvent(EEventType::AddStageProgress, stage);
  // The fill must be 0 at once, without a frame between. The next enemy then gives 1 of 2, so the
  // count has begun anew as well; otherwise the bar would be full.
  stage->SendEvent(EEventType::GoBackFiveStage, stage);
  EXPECT_EQ(0, Progress());
  stage->SendEvent(EEventType::AddStageProgress, stage);
  EXPECT_FLOAT_EQ(0.5f, Progress());
}

TEST_F(LevelBar, ALongRunShowsItsLastTwentySlides) {
  Shown(4);
  bar.GoNextLevel(35);
  // That makes 60 frames, well within 80. All 35 slides would need 105, and level 40 would not yet
  // be in the middle.
  screen.Tick(80);  // 20 slides of two frames and one to begin the next
  EXPECT_EQ(40, bar.Item(LevelBarController::now)->level());
  bar.GoBackFiveLevel();
  screen.Tick(300);
  EXPECT_THAT(Shown(), ElementsAre(0, 0, 0, 1, 2, 3, 4));
}

}  // namespace VelGame
