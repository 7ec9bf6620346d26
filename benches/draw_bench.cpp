// What drawing the interface costs this program itself: the driver is told to do nothing.
#include <cstdlib>

#include "benches/bench.h"
#include "engine/draw/renderer.h"
#include "engine/draw/window.h"
#include "engine/scene/display.h"

using namespace engine;

namespace {

struct CrowdedScreen {
  bool quiet = setenv("GALLIUM_NOOP", "1", 1) == 0;  // before the window asks for its driver
  Window window;
  World world;
  Object& canvas = world.Root().AddChild("Canvas");
  Renderer renderer;

  CrowdedScreen() {
    canvas.Add<Canvas>();
    const char* pictures[] = {"card/violet", "button/orange", "bar/red", "sign/lock", "effect/star"};
    for (int i = 0; i < 500; i++) {
      auto& image = Place(i).Add<Image>();
      image.sprite = pictures[i % 5];
      image.rect().SetSize({100, 80});
    }
    for (int i = 0; i < 100; i++) {
      auto& text = Place(i * 5).Add<Text>();
      text.text = i % 2 ? "Level 27 等级" : "金币 128 gold";
      text.outline = 0.1f;
      text.rect().SetSize({300, 60});
    }
    renderer.Draw(Display::size);
  }
  Object& Place(int i) {
    Object& object = canvas.AddChild("thing");
    object.Add<Rect>();
    object.SetPosition({float(i % 25) * 40 - 500, float(i / 25) * 100 - 1000, 0});
    return object;
  }
};

void Measure(benchmark::State& state, bool moving) try {
  CrowdedScreen screen;
  float turn = 0;
  for (auto _ : state) {
    if (moving)
      for (auto& child : screen.canvas.Children()) child->SetRotation({0, 0, turn});
    turn += 1;
    screen.renderer.Draw(Display::size);
    glFinish();  // as the end of a frame does: else the driver keeps the buffers of all frames
  }
  if (screen.renderer.DrawCount() > 5) state.SkipWithError("more than 5 draws");
} catch (const std::exception& error) {
  state.SkipWithError(error.what());
}

}  // namespace

FIGURE("draw 500 images and 100 texts, unchanged", 0.05) { Measure(state, false); }
FIGURE("draw 500 images and 100 texts, all moving", 0.3) { Measure(state, true); }
