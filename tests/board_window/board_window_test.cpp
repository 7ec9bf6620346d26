// Plays on the board in a real window, with the display's own mouse.
#include <cstdlib>

#include "client/ui/curtain_controller.h"
#include "engine/draw/window.h"
#include "engine/scene/display.h"
#include "tests/board/play_scene.h"

using namespace VelGame;
using engine::Vec2;
using testing::ElementsAre;

namespace {

class BoardWindow : public PlaySceneTest {
 protected:
  // Declared before `window`, which takes its first size from it. `Resize` keeps it equal to the
  // real size, and `InWindow` relies on that.
  Vec2 size{540, 1200};
  engine::Window window{{.size = size, .title = "Board"}};

  BoardWindow() { screen = engine::Display::size; }
  // Quits here, while the window still exists; members are destroyed after this body and before
  // the base class.
  ~BoardWindow() override { Quit(); }

  void Picture(const std::string& name) {  // to look at them
    if (const char* folder = std::getenv("PICTURES"))
      window.Screenshot(std::string(folder) + "/" + name + ".png");
  }
  // The display's own input. It arrives some time later, through frames that are drawn.
  void Do(const std::string& what) {
    // A failed assertion leaves this function alone. The test that called it goes on, with the
    // failure noted.
    ASSERT_EQ(std::system(("xdotool " + what).c_str()), 0) << "is xdotool installed?";
    for (int frame = 0; frame < 3; ++frame) {
      ASSERT_TRUE(window.Frame(*world));
      Settle();
    }
  }
  void Resize(Vec2 to) {
    size = to;
    Do(engine::Format("search --name '^Board$' windowsize --sync %1 {0} {1}", int(to.x), int(to.y)));
  }
  // Where a player finds a point of the game: all of it is shown, as large as it fits, in the middle.
  Vec2 InWindow(Vec2 point) const {
    // The smaller ratio lets both sides fit, and the rest becomes a margin. The middle of the game
    // falls on the middle of the window at every size.
    return size / 2.f + (point - screen / 2.f) * std::min(size.x / screen.x, size.y / screen.y);
  }
  void PointAt(Vec2 point) {
    const Vec2 pixel = InWindow(point);
    // The game counts y upwards and the display downwards: in a window 1200 high, 900 becomes 300.
    // The command names no window, so these are places on the display, and the window must stand
    // in its upper left corner.
    Do(engine::Format("mousemove {0} {1}", int(pixel.x), int(size.y - pixel.y)));
  }
  void DragByHand(Dragon dragon, Vec2 to, const std::string& picture) {
    const Vec2 from = PlaceOf(dragon), goal = to - Overlay(dragon)->dragOffset;
    PointAt(from);
    Do("mousedown 1");
    // The way is made in three steps, so the game sees the finger move while it is down.
    for (const float part : {0.2f, 0.6f, 1.f}) PointAt(glm::mix(from, goal, part));
    Run(0.5f);
    Picture(picture);
    Do("mouseup 1");
  }
};

}  // namespace

TEST_F(BoardWindow, HatchesMergesAndLinesUpByHand) {
  Enter(
      "stageLitDragons { id: 2 gridIndex: 0 } stageLitDragons { id: 2 gridIndex: 6 }"
      "stageLitDragons { id: 5 gridIndex: 4 } stageLitDragons { id: 7 gridIndex: 11 }"
      "stageSupDragons { id: 22 gridIndex: 4 } stageSupDragons { id: 25 gridIndex: 3 }");
  Run(0.1f);
  Picture("board");

  PointAt(Vec2(scene->btnEgg->object().WorldPosition()));
  Do("mousedown 1");
  Do("mouseup 1");
  Picture("hatch");
  Run(1);
  EXPECT_THAT(Little(), ElementsAre(2, 2, 5, 7, 1));

  // A copy, because merging changes the list in the scene: both dragons of step 2 leave it and one
  // of step 3 joins at the end.
  const auto little = scene->memData->playerLitDragonList;
  DragByHand(little[0], PlaceOf(little[1]), "hold");
  Picture("merge");
  EXPECT_THAT(Little(), ElementsAre(5, 7, 1, 3));

  const auto team = scene->memData->playerSupDragonList;
  DragByHand(team[0], PlaceOf(team[1]), "place");
  // The cell was taken, so the two change places: 4 and 3 become 3 and 4.
  EXPECT_EQ(3, team[0]->GridId);
  EXPECT_EQ(4, team[1]->GridId);
  Run(0.5f);
  Picture("end");
}

TEST_F(BoardWindow, KeepsEverythingInItsPlaceWhenItsSizeChanges) {
  Enter(Stored({{0, 2}, {1, 2}, {5, 3}, {6, 4}}));
  Run(CurtainController::instance->fadeOutTime);  // the last of it would dim the mark
  // A reference this time, as each round must see the dragons that the last merge left.
  const auto& little = scene->memData->playerLitDragonList;
  auto& mark = At("Canvas/Top").AddChild("Mark").Add<engine::Image>();
  mark.colour = engine::Colour{0, 1, 0};
  mark.rect().SetSize({40, 40});
  mark.object().SetWorldPosition({100, 900, 0});
  int step = 2;
  // Each size uses up one pair: 2 and 2 give 3, which meets the 3 from slot 5 and gives 4, which
  // meets the 4 from slot 6 and gives 5.
  for (const Vec2 to : {Vec2(300, 1200), Vec2(540, 400), Vec2(540, 1200)}) {
    const std::string name = engine::Format("{0}x{1}", int(to.x), int(to.y));
    SCOPED_TRACE(name);
    Resize(to);
    // Reads the drawn picture, so drawing and `InWindow` must agree on where a point lies.
    EXPECT_EQ(window.PixelAt(InWindow({100, 900})), *mark.colour);
    std::vector<Dragon> pair;
    for (auto& dragon : little) {
      const Vec2 slot(scene->gridController->GetPosByGridId(dragon->GridId));
      EXPECT_LT(glm::distance(PlaceOf(dragon), slot), 1);
      if (dragon->stData->id() == step) pair.push_back(dragon);
    }
    DragByHand(pair.at(0), PlaceOf(pair.at(1)), "resized_" + name);
    Run(1);
    ASSERT_EQ(Little().back(), ++step);
  }
}
