#include "engine/ui/controls.h"
#include "tests/support/stage.h"

using namespace engine;

namespace {

std::string calls;
std::string TakeCalls() { return std::exchange(calls, ""); }

class Touched : public Component,
                public PointerDownHandler,
                public PointerUpHandler,
                public PointerClickHandler {
  COMPONENT(Touched)
 public:
  void OnPointerDown(PointerEvent& event) override { Note("down", event); }
  void OnPointerUp(PointerEvent& event) override { Note("up", event); }
  void OnPointerClick(PointerEvent& event) override { Note("click", event); }
  void Note(const char* what, PointerEvent& event) {
    calls += Name() + "." + what + "(" + event.hit->name + ") ";
  }
};
class Dragged : public Component, public BeginDragHandler, public DragHandler, public EndDragHandler {
  COMPONENT(Dragged)
 public:
  Vec2 sum{0};
  void OnBeginDrag(PointerEvent&) override { calls += "begin "; }
  void OnDrag(PointerEvent& event) override { sum += event.delta; }
  void OnEndDrag(PointerEvent&) override { calls += "end "; }
};
FIELDS(Touched)
FIELDS(Dragged)

}  // namespace

TEST(Canvas, PutsAWorldPositionOnItsPixel) {
  Stage stage(
      R"({ "corner": { "anchor": "topRight", "position": [-100, -50], "Image": {}, "size": [20, 20] } })");
  EXPECT_EQ(Stage::Middle(stage.At("corner")), Vec2(980, 2350));
  Display::size = {540, 1000};  // the design fits by its height
  stage.Tick();
  EXPECT_NEAR(stage.Get<Canvas>(".").ScaleFactor(), 1000 / 2400.f, 1e-5f);
  EXPECT_NEAR(Stage::Middle(stage.At("corner")).x, 540 - 100 / 2.4f, 1e-3f);
  EXPECT_EQ(Pointer::Hits({540 - 100 / 2.4f, 1000 - 50 / 2.4f}).size(), 1u);
}

TEST(Pointer, MeetsTheFrontMostFirst) {
  Stage stage(R"({
    "back": { "size": [400, 400], "Image": {}, "children": { "label": { "size": [50, 50], "Text": "x" } } },
    "window": { "size": [100, 100], "position": [100, 0], "Mask": {},
                "children": { "inside": { "size": [400, 400], "Image": {} } } },
    "ghost": { "size": [400, 400], "Image": { "takesHits": false } },
    "group": { "size": [400, 400], "CanvasGroup": { "takesHits": false }, "children": { "x": { "size": [400, 400], "Image": {} } } },
    "front": { "size": [40, 40], "position": [100, 0], "Image": {} } })");
  const auto names = [&](Vec2 from) {
    std::string all;
    for (auto& hit : Pointer::Hits(Vec2(540, 1200) + from)) all += hit->name + " ";
    return all;
  };
  EXPECT_EQ(names({100, 0}), "front inside back ");
  EXPECT_EQ(names({130, 0}), "inside back ");
  EXPECT_EQ(names({0, 0}), "back ") << "the mask cuts it off";
  EXPECT_EQ(names({500, 0}), "");
  stage.At("front").SetScale(Vec3(0, 1, 1));
  EXPECT_EQ(names({100, 0}), "inside back ") << "scaled to nothing";
}

TEST(Pointer, GivesEventsToTheNearestHandler) {
  Stage stage(R"({ "list": { "size": [600, 600], "Image": {}, "Dragged": {}, "children": {
    "row": { "size": [300, 300], "Image": {}, "Touched": {}, "children": {
      "icon": { "size": [100, 100], "Image": {} } } } } } })");
  const Vec2 middle(540, 1200);
  stage.Tap(middle);
  EXPECT_EQ(TakeCalls(), "row.down(icon) row.up(icon) row.click(icon) ");

  auto& pointer = Pointer::Get();
  pointer.Press(middle);
  pointer.Move(middle + Vec2(5, 0));  // a trembling finger
  pointer.Release(middle + Vec2(5, 0));
  stage.Tick();
  EXPECT_EQ(TakeCalls(), "row.down(icon) row.up(icon) row.click(icon) ");

  stage.Drag(middle, {0, 100});
  pointer.Release(middle + Vec2(0, 100));
  stage.Tick();
  EXPECT_EQ(TakeCalls(), "row.down(icon) row.up(icon) begin end ") << "no click after a drag";
  EXPECT_EQ(stage.Get<Dragged>("list").sum, Vec2(0, 100));

  pointer.Press(middle);
  pointer.Move(middle + Vec2(0, 200));
  stage.Get<Touched>("list/row").SetEnabled(false);
  pointer.Release(middle);
  stage.Tick();
  EXPECT_EQ(TakeCalls(), "begin end ") << "a disabled component gets no events";

  PointerEvent event{{}, {}, {}, stage.At("list")};
  EXPECT_FALSE(Pointer::Send(stage.At("list/row/icon"), &PointerClickHandler::OnPointerClick, event))
      << "climbs not";
}

TEST(Pointer, TellsOfTheBackKeyInTheFrameOfItsRelease) {
  Stage stage("{}");
  auto& pointer = Pointer::Get();
  pointer.PressKey(Key::back);
  stage.Tick();
  EXPECT_FALSE(pointer.BackReleased());
  pointer.ReleaseKey(Key::back);
  stage.Tick();
  EXPECT_TRUE(pointer.BackReleased());
  stage.Tick();
  EXPECT_FALSE(pointer.BackReleased());
}
