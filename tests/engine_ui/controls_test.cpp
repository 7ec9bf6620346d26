/*
 * Drives the interface as a player would: a Stage is built from JSON, Pointer and the stage's
 * helpers press, drag and type, and the tests read what the controls show or report. Controls
 * report to the Screen component, which collects the calls as words in told, so their order is
 * checked too. Layouts, scroll views, lists and tweens mostly do their work in a Tick, so most
 * checks follow one.
 */
#include "engine/ui/controls.h"

#include "engine/ui/layout.h"
#include "engine/ui/scroll_list.h"
#include "engine/ui/ui_tweens.h"
#include "tests/support/stage.h"

using namespace engine;

namespace {

// Receives the calls of the controls. Told empties the record when it is read, so a check sees
// only what came since the one before.
class Screen : public Component {
  COMPONENT(Screen)
 public:
  std::string told;
  std::vector<Ref<Object>> rows;
  int drawn = 0, refreshed = 0;

  void Close() { told += "close "; }
  void Music(bool on) { told += on ? "music on " : "music off "; }
  void Sound(bool on) { told += on ? "sound on " : "sound off "; }
  void Volume(float value) { told += std::to_string(int(value * 100)) + " "; }
  void Name(std::string name) { told += "'" + name + "' "; }
  void DrawRow(Object& row, const int& data, bool isRefresh) {
    // Counts the drawings, so that a test can tell whether idle frames draw rows again.
    ++drawn;
    refreshed += isRefresh;
    row.Find<Text>()->text = std::to_string(data);
  }
  std::string Told() { return std::exchange(told, ""); }
};
// The methods named here are those that the JSON refers to, as in "Screen.Close". DrawRow isn't
// among them, because the list gets it as a pointer.
FIELDS(Screen, Close, Music, Sound, Volume, Name)

}  // namespace

TEST(Controls, TellWhatAPlayerDid) {
  Stage stage(R"({ "screen": { "Screen": {}, "size": [1080, 2400], "children": {
    "close": { "position": [0, 900], "Image": "button/orange", "Button": "Screen.Close" },
    "tabs": { "ToggleGroup": {}, "children": {
      "music": { "position": [-200, 500], "size": [100, 100], "Image": {}, "Toggle": { "changed": "Screen.Music", "on": true, "mark": "dot" }, "children": { "dot": {} } },
      "sound": { "position": [200, 500], "size": [100, 100], "Image": {}, "Toggle": { "changed": "Screen.Sound", "mark": "dot" }, "children": { "dot": {} } } } },
    "volume": { "size": [400, 50], "Image": {}, "Slider": { "changed": "Screen.Volume", "bar": "bar" }, "children": { "bar": { "Image": "bar/blue" } } },
    "name": { "position": [0, -500], "size": [400, 50], "Image": {}, "InputField": { "ended": "Screen.Name", "label": "label", "limit": 5 }, "children": { "label": { "Text": "" } } } } } })");
  auto& screen = stage.Get<Screen>("screen");
  auto& close = stage.Get<Button>("screen/close");
  auto& image = stage.Get<Image>("screen/close");
  EXPECT_GT(close.rect().Width(), 100) << "the size of its picture";

  // The picture changes while the finger is down; letting go over the button is the click.
  Pointer::Get().Press(Stage::Middle(close.object()));
  stage.Tick();
  EXPECT_EQ(image.ShownSprite(), "button/orange_down");
  Pointer::Get().Release(Stage::Middle(close.object()));
  stage.Tick();
  EXPECT_EQ(image.ShownSprite(), "button/orange");
  // Counts like a tap, so told holds two: the release above and this one. It is ignored as well
  // while the button isn't interactable.
  close.Click();
  EXPECT_EQ(screen.Told(), "close close ");
  close.SetInteractable(false);
  EXPECT_TRUE(*image.grey);
  stage.Tap("screen/close");
  close.Click();
  EXPECT_EQ(screen.Told(), "");

  stage.Tap("screen/tabs/sound");
  EXPECT_EQ(screen.Told(), "music off sound on ") << "the others first";
  EXPECT_FALSE(stage.At("screen/tabs/music/dot").IsActive());
  // In a group, tapping the toggle that is on doesn't switch it off.
  stage.Tap("screen/tabs/sound");
  stage.Get<Toggle>("screen/tabs/sound").SetOn(true);
  EXPECT_EQ(screen.Told(), "") << "nothing changed";
  // A group on the parent blocks taps on everything below it. SetOn from code is tried only after
  // it is lifted.
  stage.At("screen").Need<CanvasGroup>().interactable = false;
  stage.Tap("screen/tabs/music");
  EXPECT_EQ(screen.Told(), "");
  stage.Get<CanvasGroup>("screen").interactable = true;
  stage.Get<Toggle>("screen/tabs/music").SetOn(true);
  EXPECT_EQ(screen.Told(), "sound off music on ");

  stage.Drag(Vec2(540, 1200), {100, 0}, 1);
  // The slider is 400 wide with its middle at 540: the press there gives 50, and 100 further right
  // is 300 / 400 = 75.
  EXPECT_EQ(screen.Told(), "50 75 ");
  EXPECT_EQ(*stage.Get<Image>("screen/volume/bar").fill, 0.75f);

  // Needed for the end of this test, where a tap on the button takes the focus from the field.
  close.SetInteractable(true);
  stage.Tap("screen/name");
  // The limit of 5 counts characters, not bytes, and keeps "Grüße". The caret then steps before
  // the e and the ß is erased, which leaves "Grüe".
  Pointer::Get().Type("Gr\u00fc\u00dfe an alle");
  Pointer::Get().PressKey(Key::left);
  Pointer::Get().PressKey(Key::erase);
  stage.Tick();
  stage.Tap("screen/close");
  EXPECT_EQ(screen.Told(), "'Gr\u00fce' close ") << "its end comes before the click elsewhere";
  EXPECT_EQ(*stage.Get<Text>("screen/name/label").text, "Gr\u00fce");
}

TEST(Toggles, ObeyTheirGroupBeforeTheyWereEverActive) {
  Stage stage(R"({ "tabs": { "active": false, "ToggleGroup": {}, "children": {
    "one": { "Toggle": { "on": true } }, "two": { "Toggle": {} } } } })");
  // Nothing here was ever active, so the group has to find its toggles and switch the other one
  // off without any start-up having run.
  stage.Get<Toggle>("tabs/two").SetOn(true);
  EXPECT_FALSE(stage.Get<Toggle>("tabs/one").IsOn());
  EXPECT_EQ(stage.Get<ToggleGroup>("tabs").On()->Name(), "two");
}

TEST(Layouts, PlaceChildrenAndFitThemselves) {
  const char* three =
      R"("children": { "a": { "size": [100, 40] }, "b": { "size": [50, 60] }, "hidden": { "active": false, "size": [9, 9] }, "c": { "size": [70, 20] } } })";
  struct Case {
    std::string layout;
    Vec2 size, a, b, c;  // lower left corners, from that of the whole
  };
  // In the first case a begins at x = 5, b at 5 + 100 + 10 = 115 and c at 115 + 50 + 10 = 175; a's
  // lower edge is 200 - 5 - 40 = 155. The grid has two columns, since three need 470 of 400, so
  // its height is 50 + 20 + 50 = 120. The hidden child takes no room and no spacing in any case.
  const Case cases[] = {
      {R"("HorizontalLayout": { "spacing": 10, "padding": [5, 5, 5, 5] })",
       {400, 200},
       {5, 155},
       {115, 135},
       {175, 175}},
      {R"("HorizontalLayout": { "align": "center" })", {400, 200}, {90, 80}, {190, 70}, {240, 90}},
      {R"("HorizontalLayout": { "spacing": 10, "fitsWidth": true, "fitsHeight": true })",
       {240, 60},
       {0, 20},
       {110, 0},
       {170, 40}},
      {R"("VerticalLayout": { "spacing": 10, "align": "bottomRight" })",
       {400, 200},
       {300, 100},
       {350, 30},
       {330, 0}},
      {R"("VerticalLayout": { "stretches": true, "fitsHeight": true })",
       {400, 120},
       {0, 80},
       {0, 20},
       {0, 0}},
      {R"("GridLayout": { "cell": [150, 50], "spacing": [10, 20], "fitsHeight": true })",
       {400, 120},
       {0, 70},
       {160, 70},
       {0, 0}},
  };
  for (auto& one : cases) {
    Stage stage(R"({ "all": { "size": [400, 200], )" + one.layout + ", " + three + "}");
    stage.Tick();
    auto& all = *stage.At("all").rect();
    EXPECT_EQ(all.Size(), one.size) << one.layout;
    for (auto& [name, place] : {std::pair("a", one.a), {"b", one.b}, {"c", one.c}}) {
      auto& child = *stage.At("all").Child(name);
      // Position is that of the child's pivot and Min the way from there to its corner; taking off
      // the parent's Min measures from the parent's lower left corner.
      const Vec2 corner = Vec2(child.Position()) + child.rect()->Min() - all.Min();
      EXPECT_NEAR(glm::distance(corner, place), 0, 0.01f)
          << one.layout << name << corner.x << " " << corner.y;
    }
  }
}

TEST(Layouts, GrowWithTheirTexts) {
  Stage stage(
      R"({ "all": { "size": [300, 0], "VerticalLayout": { "stretches": true, "fitsHeight": true }, "children": {
    "text": { "Text": "short", "FitText": { "width": false } }, "line": { "size": [10, 10] } } } })");
  stage.Tick();
  const float before = stage.At("all").rect()->Height();
  // The width is held at that of the parent, so a longer text breaks into more lines, and the
  // parent has to grow in the same Tick.
  stage.Get<Text>("all/text").text = "a text that needs more than the one line that it had before";
  stage.Tick();
  EXPECT_GE(stage.At("all").rect()->Height(), before + 36);
}

TEST(ScrollViews, FollowTheFingerAndComeBack) {
  Stage stage(R"({ "view": { "size": [400, 400], "Image": {}, "Mask": {}, "ScrollView": {}, "children": {
    "content": { "size": [400, 1000], "anchor": "top", "pivot": [0.5, 1] } } } })");
  auto& view = stage.Get<ScrollView>("view");
  auto& pointer = Pointer::Get();
  EXPECT_EQ(view.Scrolled(), Vec2(0));
  // Content of 1000 in a window of 400 leaves 600 to scroll, and nothing sideways.
  EXPECT_EQ(view.Range(), Vec2(0, 600));

  // Drag leaves the finger down, hence the Release at the place where it ended. The 30 sideways
  // have no effect.
  stage.Drag({540, 1200}, {30, 100});
  EXPECT_NEAR(view.Scrolled().y, 100, 0.1f);
  EXPECT_NEAR(view.Scrolled().x, 0, 0.1f);
  pointer.Release({570, 1300});
  stage.Tick(2);
  const float moving = view.Scrolled().y;
  EXPECT_GT(moving, 105) << "it runs on";
  view.StopMovement();
  stage.Tick();
  EXPECT_EQ(view.Scrolled().y, moving);

  // Stops at the end, 600, where the normalised y is 0.
  view.ScrollTo({0, 9999});
  EXPECT_EQ(view.NormalisedPosition().y, 0);
  stage.Drag({540, 1200}, {0, 300});
  // Moving 300 beyond the end would give 900 if the view followed in full; it gives way by less
  // and returns to exactly 600 after the release.
  EXPECT_GT(view.Scrolled().y, 650) << "beyond its end, but not by all";
  EXPECT_LT(view.Scrolled().y, 800);
  pointer.Release({540, 1500});
  stage.Tick(40);
  EXPECT_EQ(view.Scrolled().y, 600);
}

TEST(ScrollLists, BuildOnlyWhatIsSeen) {
  const struct {
    std::string way;
    int columns;
    // 10,000 rows of 90 + 10 make 1e6; less the last spacing and the window of 500, that is the
    // range. Four columns need a quarter of the lines. The sideways case has 5000 steps of 100
    // without spacing, less a window of 400.
    float range;
    Vec2 first;  // where the first row in view lies, from the middle of the window
  } cases[] = {
      {R"("columns": 1)", 1, 1e6f - 10 - 500, {0, 205}},
      {R"("columns": 4)", 4, 2.5e5f - 10 - 500, {-150, 205}},
      {R"("columns": 2, "horizontal": true, "vertical": false)", 2, 5e5f - 400, {-150, 205}},
  };
  for (auto& one : cases) {
    Stage stage(R"({ "screen": { "Screen": {}, "size": [400, 500], "children": {
      "list": { "size": [400, 500], "Image": {}, "Mask": {}, "ScrollList": { "spacing": [0, 10], )" +
                one.way + R"( }, "children": {
        "content": { "size": [400, 500], "anchor": "topLeft", "pivot": [0, 1], "children": {
          "row": { "size": [100, 90], "Text": "" } } } } } } } })");
    auto& screen = stage.Get<Screen>("screen");
    auto& list = stage.Get<ScrollList>("screen/list");
    if (one.columns == 1) stage.At("screen/list/content/row").rect()->SetWidth(400);
    list.SetRow(&screen, &Screen::DrawRow);
    for (int i = 0; i < 10000; ++i) list.Add(i);
    stage.Tick();
    // The window shows at most five lines of 100, and one more may be built.
    EXPECT_LE(list.BuiltRows().size(), size_t(6 * one.columns));
    EXPECT_EQ(std::max(list.Range().x, list.Range().y), one.range) << one.way;
    EXPECT_EQ(*list.RowOf(0)->Find<Text>()->text, "0");

    // 5000 is divisible by 1, 2 and 4, so the row comes first in its line and must lie where row 0
    // did. It has to be built within the call, as no Tick follows.
    list.ScrollToRow(5000);
    const auto row = list.RowOf(5000);
    ASSERT_TRUE(row) << one.way;
    EXPECT_EQ(*row->Find<Text>()->text, "5000");
    EXPECT_NEAR(glm::distance(Stage::Middle(*row), Vec2(540, 1200) + one.first), 0, 0.5f) << one.way;
    EXPECT_LE(list.BuiltRows().size(), size_t(7 * one.columns));

    const int drawn = screen.drawn;
    stage.Tick(3);
    EXPECT_EQ(screen.drawn, drawn) << "nothing is drawn twice";
    list.SetData(5001, 7);
    // SetData draws a row in view at once, without a Tick.
    EXPECT_EQ(*list.RowOf(5001)->Find<Text>()->text, "7");
    list.Clear();
    list.Add(42);
    stage.Tick();
    // Clear has to take back the scrolling too, or the single new row would lie out of view.
    EXPECT_EQ(list.Scrolled(), Vec2(0));
    EXPECT_EQ(*list.RowOf(0)->Find<Text>()->text, "42");
  }
}

TEST(InterfaceTweens, ChangeWhatIsShown) {
  Stage stage(
      R"({ "panel": { "size": [10, 10], "Image": { "colour": "#FF0000" }, "children": { "text": { "Text": "" } } } })");
  auto& image = stage.Get<Image>("panel");
  auto& text = stage.Get<Text>("panel/text");
  // This changes the alpha of the image's own colour; the next line fades the whole object through
  // a CanvasGroup.
  Fade(&image, 0, 0.1f);
  Fade(stage.At("panel"), 0.5f, 0.1f);
  FillTo(&image, 0.25f, 0.1f);
  Typewrite(&text, "<b>a\u00dfc</b>", 0.1f);
  stage.Tick();
  // One of three frames shows one of three letters. Tags are passed over whole and don't count.
  EXPECT_EQ(*text.text, "<b>a");
  stage.Tick(3);
  EXPECT_EQ(*image.colour, (Colour{1, 0, 0, 0}));
  EXPECT_EQ(*stage.Get<CanvasGroup>("panel").alpha, 0.5f);
  EXPECT_EQ(*image.fill, 0.25f);
  EXPECT_EQ(*text.text, "<b>a\u00dfc</b>");
  // The end is 2^53 + 1, which a double can't hold, so the last step must use the integer itself.
  RollTo(&text, 1000, 9007199254740993, 0.1f, "{0:N0} gold");
  stage.Tick(4);
  EXPECT_EQ(*text.text, "9,007,199,254,740,993 gold");
}
