// Opens the gallery in a real window, acts in it with the display's own mouse and keyboard, and looks at what
// is on the screen. Run by ./check on a display of its own.
#include "tools/gallery/gallery.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/draw/window.h"
#include "engine/objects/scene.h"
#include "engine/scene/display.h"

using namespace engine;

namespace {

// Each test gets a window and a world of its own. Ten frames let the gallery settle before the
// first look at it.
class GalleryTest : public testing::Test {
 protected:
  void SetUp() override {
    Gallery::Open();
    Frames(10);
    ASSERT_TRUE(Scenes::Get().Find("Gallery"));
  }
  void TearDown() override {
    // Only with PICTURES set is the last view saved, as the test's name in that folder.
    const char* folder = std::getenv("PICTURES");  // to look at them
    const std::string name = testing::UnitTest::GetInstance()->current_test_info()->name();
    if (folder) window_.Screenshot(std::string(folder) + "/" + name + ".png");
  }

  void Frames(int count) {
    while (count-- > 0) ASSERT_TRUE(window_.Frame(world_));
  }
  Object& At(const std::string& path) {
    // A wrong path ends the test with its name, instead of handing back an empty reference.
    const auto found = Scenes::Get().Find("Gallery")->Follow("Canvas/" + path);
    if (!found) throw std::runtime_error("there is no " + path);
    return *found;
  }
  // A place on the screen, in parts of an object's rectangle from its lower left corner.
  Vec2 Place(const std::string& path, Vec2 part = Vec2(0.5f)) {
    // The part runs from 0 at the lower left to 1 at the upper right, so the default of 0.5 is the
    // middle.
    const Rect& rect = *At(path).rect();
    return Vec2(rect.object().ToWorld(Vec3(glm::mix(rect.Min(), rect.Max(), part), 0)));
  }

  // The display's own input. It arrives some time later.
  void Do(const std::string& what) {
    // The command returns before the window has seen the input, so a few frames are run to take it
    // in.
    ASSERT_EQ(std::system(("xdotool " + what).c_str()), 0) << "is xdotool installed?";
    Frames(3);
  }
  void MoveTo(Vec2 point) {
    // The game counts upwards from the bottom and the display downwards from the top: at a height
    // of 1200, y = 1000 becomes 200. This holds while the window lies in the display's upper left
    // corner.
    Do("mousemove " + std::to_string(int(point.x)) + " " + std::to_string(int(Display::size.y - point.y)));
  }
  void Tap(const std::string& path) {
    MoveTo(Place(path));
    Do("mousedown 1");
    Do("mouseup 1");
  }

  // The largest difference of one channel counts, and opacity is left out.
  static float Distance(Colour a, Colour b) {
    return std::max({std::abs(a.r - b.r), std::abs(a.g - b.g), std::abs(a.b - b.b)});
  }
  std::vector<Colour> Column(Vec2 from, int height) {  // upwards
    std::vector<Colour> column;
    for (int y = 0; y < height; ++y) column.push_back(window_.PixelAt(from + Vec2(0, y)));
    return column;
  }
  // How many pixels of a rectangle are about this colour, as a part of all.
  float Share(const std::string& path, Colour colour) {
    const Vec2 min = Place(path, {0, 0}), max = Place(path, {1, 1});
    int all = 0, alike = 0;
    // Every second pixel in both directions is enough for a share and reads only a quarter of
    // them.
    for (float y = min.y; y < max.y; y += 2)
      for (float x = min.x; x < max.x; x += 2, ++all) {
        alike += Distance(window_.PixelAt({x, y}), colour) < 0.12f;
      }
    return float(alike) / float(all);
  }

  Window window_{{.size = {540, 1200}, .title = "Gallery"}};
  World world_;
};

constexpr Colour white{1, 1, 1, 1}, brown{0.48f, 0.29f, 0.13f, 1}, dragonPink{1, 0.53f, 0.76f, 1},
    dragonGreen{0.45f, 0.85f, 0.34f, 1};

}  // namespace

TEST_F(GalleryTest, ShowsWhatContentSays) {
  const struct {
    const char* what;
    const char* path;
    Vec2 part;
    Colour colour;
  } cases[] = {
      {"paper of the dialog", "Panel", {0.02f, 0.3f}, {1, 0.95f, 0.86f, 1}},
      {"ribbon", "Title", {0.2f, 0.5f}, {1, 0.65f, 0.2f, 1}},
      {"row of the list", "Panel/List", {0.6f, 0.88f}, {0.6f, 0.48f, 0.95f, 1}},
      {"slider's bar", "Panel/Size", {0.3f, 0.5f}, {0.35f, 0.8f, 0.42f, 1}},
      {"slider's empty end", "Panel/Size", {0.95f, 0.5f}, {0.2f, 0.14f, 0.32f, 1}},
      {"meadow", ".", {0.01f, 0.3f}, {0.38f, 0.74f, 0.38f, 1}},
  };
  for (auto& one : cases)
    EXPECT_LT(Distance(window_.PixelAt(Place(one.path, one.part)), one.colour), 0.13f) << one.what;
  // Letters are thin and fill little of their rectangle, so small shares already prove that they
  // are drawn.
  EXPECT_GT(Share("Title/Text", white), 0.02f) << "English letters";
  EXPECT_GT(Share("Title/Text", {1, 0.89f, 0.48f, 1}), 0.01f) << "coloured Chinese ones";
  EXPECT_GT(Share("View", dragonPink), 0.05f) << "the dragon";
  // The ceiling on draws fails when pictures that used to be painted together no longer are.
  EXPECT_LE(window_.DrawCount(), 16);

  const Vec2 comet = Place("Comet");
  Frames(20);
  EXPECT_GT(glm::distance(Place("Comet"), comet), 20) << "the comet flies";
}

TEST_F(GalleryTest, AnswersFingerAndKeys) {
  const auto list = At("Panel/List").Find<ScrollList>();
  const Vec2 row = Place("Panel/List", {0.62f, 0.3f});
  // The strip is read before the press. After a drag by 60 the same colours have to stand 60
  // pixels higher.
  const auto before = Column(row, 100);
  MoveTo(row);
  Do("mousedown 1");
  // The finger goes up in two moves of 30, each with its own frames, as a real drag would.
  MoveTo(row + Vec2(0, 30));
  MoveTo(row + Vec2(0, 60));
  const auto after = Column(row + Vec2(0, 60), 100);
  for (size_t y = 0; y < after.size(); ++y)
    ASSERT_LT(Distance(after[y], before[y]), 0.02f) << "the rows follow the finger, " << y;
  Do("mouseup 1");
  // The row asked for may lie far behind the end. Fewer than ten rows exist even then, so the list
  // builds only what is near the view.
  list->ScrollToRow(9999);
  Frames(2);
  EXPECT_LT(list->BuiltRows().size(), 10u);

  Tap("Panel/Heads/Window/Content/head");
  Frames(20);
  EXPECT_GT(Share("View", dragonGreen), 0.02f) << "another dragon";
  EXPECT_LT(Share("View", dragonPink), 0.01f);

  // The purple marks a tab that lies behind. It is measured before the tap as well, so that the
  // later drop means something.
  EXPECT_GT(Share("Panel/Tabs/fly", {0.49f, 0.35f, 0.88f, 1}), 0.3f);
  Tap("Panel/Tabs/fly");
  EXPECT_LT(Share("Panel/Tabs/fly", {0.49f, 0.35f, 0.88f, 1}), 0.2f) << "the tab is in front now";

  Tap("Panel/Field");
  // Nine backspaces empty the field, and the share of brown shows that no letter is left before
  // the new name is typed.
  Do("key --repeat 9 BackSpace");
  EXPECT_LT(Share("Panel/Field/Text", brown), 0.01f);
  Do("type Max");
  EXPECT_GT(Share("Panel/Field/Text", brown), 0.01f);
  Tap("Panel/Celebrate");
  // The name appears letter by letter. The few frames since the tap have written only the first,
  // and sixty more finish it.
  EXPECT_EQ(*At("Name").Find<Text>()->text, "M") << "the new name is being written";
  Frames(60);
  EXPECT_EQ(*At("Name").Find<Text>()->text, "Max");
  EXPECT_EQ(*At("Coins/Count").Find<Text>()->text, "1,800");
}
