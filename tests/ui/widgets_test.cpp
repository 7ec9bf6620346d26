/*
 * Each test builds a small scene from JSON on a Stage, fetches a controller by its object's path,
 * drives it through its methods and reads back what it shows. Stage::Tick lets frames pass, which
 * the checks on layout, scrolling, the countdown and destruction rely on. The checks after
 * InitData, SetNum and ShowCircleTag come without a tick, so those calls have to take effect at
 * once. Items, pointer and clock are reached through globals, not through the Stage.
 */
#include "client/core/time_system.h"
#include "client/data/item_system.h"
#include "client/ui/pages.h"
#include "client/ui/progress_bars.h"
#include "client/ui/small_widgets.h"
#include "client/ui/ui_item_grid_controller.h"
#include "tests/support/stage.h"

using namespace VelGame;

TEST(ItemCell, FollowsItsItem) {
  Stage stage(R"({ "Cell": { "template": "ui/item_cell" } })");
  auto& cell = stage.Get<UIItemGridController>("Cell");
  const auto gold = ItemSystem::Instance().CreateItem(1, 1500);
  cell.InitData(gold);
  EXPECT_EQ(*cell.textNum->text, "x1,500");
  EXPECT_EQ(*cell.textName->text, "Gold");
  EXPECT_FALSE(cell.imageBg->object().ActiveSelf());
  // 1500 - 266 = 1234. The cell must follow the event without a second InitData, and this path
  // writes no thousands separator.
  gold->CostNumEvent(266);
  EXPECT_EQ(*cell.textNum->text, "x1234");

  const auto shard = ItemSystem::Instance().CreateItem(44, 7);
  shard->paramInt = {7};
  auto& other = engine::Clone(stage.At("Cell"), *stage.canvas);
  other.Find<UIItemGridController>()->InitData(shard);
  EXPECT_EQ(*other.Follow("Name")->Find<engine::Text>()->text, "Shard of Honey");
  EXPECT_EQ(other.Find<UIItemGridController>()->strName, "Shard of Honey");  // the title of its bubble
  EXPECT_TRUE(other.Follow("Quality")->ActiveSelf());

  // A Ref turns false once its object is destroyed. The plain reference `cell` can't be asked
  // that, so the Ref is taken before the deletion.
  const engine::Ref<engine::Object> first = cell.object();
  gold->DeleteEvent();
  stage.Tick();
  EXPECT_FALSE(first);
}

TEST(Pages, TurnByButtonsAndByDrags) {
  Stage stage(
      R"({ "List": { "size": [600, 300], "Image": {}, "ScrollView": { "horizontal": true, "vertical": false }, "Mask": {},
      "PageListController": { "content": "Pages", "imageDot": ["@ui/page_dot_on", "@ui/page_dot_off"], "dotPanel": "../Dots" },
      "children": { "Pages": { "anchor": "left", "pivot": [0, 0.5], "size": [1800, 300], "HorizontalLayout": {},
        "children": { "A": { "size": [600, 300] }, "B": { "size": [600, 300] }, "C": { "size": [600, 300] } } } } },
    "Dots": { "position": [0, -200], "HorizontalLayout": {} } })");
  auto& pages = stage.Get<PageListController>("List");
  const auto scroll = stage.At("List").Find<engine::ScrollView>();
  stage.Tick();
  EXPECT_EQ(stage.At("Dots").ChildCount(), 3u);
  // Forty ticks let the slide come to rest. The offset is rounded because it is a float; page n
  // rests at n * 600.
  const auto after = [&](auto turn) {
    turn();
    stage.Tick(40);
    return std::pair(pages.NowIndex(), int(std::round(scroll->Scrolled().x)));
  };
  // The returned lambda runs after this call has ended, so it holds `by` by value. The release
  // comes at the point where the drag stopped.
  const auto drag = [&](float by) {
    return [&stage, by] {
      stage.Drag({540, 1200}, {by, 0});
      engine::Pointer::Get().Release({540 + by, 1200});
    };
  };
  // Turning wraps at both ends: left from page 0 gives page 2, and right from there gives page 0.
  EXPECT_EQ(after([&] { pages.LeftSwitchPage(); }), std::pair(2, 1200));
  EXPECT_EQ(after([&] { pages.RightSwtichPage(); }), std::pair(0, 0));
  // A third of a page is 200, so 280 turns it and 150 slides back.
  EXPECT_EQ(after(drag(-280)), std::pair(1, 600));
  EXPECT_EQ(after(drag(150)), std::pair(1, 600)) << "less than a third of a page";
  // The indexes run from 0 to 2, so 3 changes nothing.
  EXPECT_EQ(after([&] { pages.SwtichPage(3); }), std::pair(1, 600));
}

TEST(MenuItems, AreMarkedUnlessTheyAreSwitchedOff) {
  Stage stage(R"({
    "Menu": { "active": false, "children": {
      "Mail": { "MenuItemController": { "imgTagCircle": "Mark" }, "children": { "Mark": { "active": false, "Image": {} } } },
      "Locked": { "template": "board/hud/menu_item", "active": false } } } })");
  auto& mail = stage.Get<MenuItemController>("Menu/Mail");
  auto& locked = stage.Get<MenuItemController>("Menu/Locked");
  int changes = 0;
  // Only the first of Mail's two calls may raise the event. Mail counts as switched on although
  // its parent is inactive; Locked is inactive itself.
  mail.markChanged.Add(stage.At("Menu"), [&] { ++changes; });
  mail.ShowCircleTag();
  mail.ShowCircleTag();
  locked.ShowCircleTag();
  EXPECT_TRUE(mail.IsMarked());
  EXPECT_FALSE(locked.IsMarked());
  EXPECT_EQ(1, changes);
}

TEST(Countdown, ShowsDaysOrHoursAndEndsOnce) {
  Stage stage(R"({ "Time": { "Text": {}, "UITextCDTimeController": { "strTitle": "" } } })");
  auto& time = stage.Get<UITextCDTimeController>("Time");
  auto& text = stage.Get<engine::Text>("Time");
  int ended = 0;
  time.endCallBack.Add(stage.At("Time"), [&] { ++ended; });
  const engine::Colour red{1, 0, 0, 1};
  struct {
    int64_t left;
    const char* shown;
    bool isRed;
  } cases[] = {{2 * 86400 + 1, "2 Days", false},
               {86400 + 3661, "25:01:01", false},
               {3600, "01:00:00", true},
               {-1, "00:00:00", true},
               {-1, "00:00:00", true}};
  // With the clock standing still, each deadline is exactly `left` seconds away when the text is
  // drawn.
  engine::Clock::Replace([] { return 1.7e9; });
  for (auto& one : cases) {
    time.deathTime = TimeSystem::GetNowUTCTimeStamp() + one.left;
    stage.Tick();
    EXPECT_EQ(*text.text, one.shown);
    EXPECT_EQ(*text.colour == red, one.isRed) << one.shown;
  }
  EXPECT_EQ(ended, 1);
  engine::Clock::Replace(nullptr);
}

TEST(ProgressBar, ClampsItsNumberAndNeverDividesByNothing) {
  Stage stage(
      R"({ "Bar": { "Image": {}, "ProgressBarController": { "bar": ".", "textNum": "Num", "textFillAmount": "Fill", "isShowFillAmount": true },
    "children": { "Num": { "Text": {} }, "Fill": { "Text": {} } } } })");
  auto& bar = stage.Get<ProgressBarController>("Bar");
  const auto shown = [&] { return *bar.textNum->text + " " + *bar.textFillAmount->text; };
  bar.SetNum(150, 100);
  EXPECT_EQ(shown(), "100/100 100%");
  bar.SetNowNum(150);
  EXPECT_EQ(shown(), "150/100 100%");
  // 45.6 percent is cut to 45, not rounded.
  bar.SetNum(456, 1000);
  EXPECT_EQ(shown(), "456/1000 45%");
  bar.SetNum(5, 0);
  EXPECT_EQ(shown(), "0/0 0%");
}
