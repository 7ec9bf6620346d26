/*
 * Measures the object tree: a steady frame with many idle objects, its allocations, copying a
 * template and loading a scene from text. BusyWorld sets up the crowd and ticks it before the
 * figures go on with the same world. Rows writes the scene text for the other two figures, which
 * turn it into objects with Document and BuildObjects.
 */
#include "benches/bench.h"
#include "engine/objects/scene.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"

using namespace engine;

namespace {

class Waiter : public Component {
  COMPONENT(Waiter)
 public:
  Routine Wait() {
    // The condition never comes true, so the routine waits for as long as the world lives.
    for (;;) co_await Until([] { return false; });
  }
};
FIELDS(Waiter)

struct BusyWorld {
  World world;
  BusyWorld() {
    for (int i = 0; i < 5000; ++i) {
      Object& object = world.Root().AddChild("idle");
      object.Add<Image>();
      // The groups overlap: objects 0 to 199 have a routine and a movement, 200 to 299 just a
      // routine, and the remaining 4,700 neither.
      if (i < 300) {
        Waiter& waiter = object.Add<Waiter>();
        waiter.Start(waiter.Wait());
      }
      if (i < 200) MoveBy(object, {100, 0, 0}, 1).Loops(-1);
    }
    Object& canvas = world.Root().AddChild("Canvas");
    canvas.Add<Canvas>();
    canvas.Add<VerticalLayout>();
    for (int i = 0; i < 10; ++i) {
      Object& line = canvas.AddChild("line");
      line.Add<Text>().text = "a line";
      line.Add<FitText>();
      // Adds ten turning tweens to the 200 movements, here on lines that stand in a layout.
      RotateBy(line, {0, 0, 90}, 1).Loops(-1);
    }
    // Forty ticks pass first, so that setting up isn't taken for the cost of a steady frame.
    for (int i = 0; i < 40; ++i) world.Tick();
  }
};

// A dialog of twenty objects, as content describes it.
std::string Rows(int count) {
  std::string rows;
  // Each row is three objects: itself, its icon and its name. The comma goes before all rows but
  // the first, as JSON allows none after the last.
  for (int i = 0; i < count; ++i)
    rows +=
        (i ? ",\n" : "") + std::string("\"Row") + std::to_string(i) +
        "\": { \"position\": [0, 100], \"size\": [400, 90], \"Image\": \"card/violet\", \"children\": {\n"
        "  \"Icon\": { \"size\": [80, 80], \"position\": [-150, 0], \"Image\": { \"colour\": \"#FFCC00\" } "
        "},\n"
        "  \"Name\": { \"size\": [200, 50], \"Text\": { \"text\": \"Little dragon\", \"size\": 36 } } } }";
  return rows;
}

}  // namespace

FIGURE("frame: 5,000 idle objects, 300 routines, 200 tweens", 0.02) {
  BusyWorld busy;
  for (auto _ : state) busy.world.Tick();
}
FIGURE("allocations in such a frame", 0) {
  BusyWorld busy;
  // Read after BusyWorld is complete, so its own allocations don't count.
  const size_t before = bench::allocations;
  for (auto _ : state) busy.world.Tick();
  state.counters["allocations"] = double(bench::allocations - before);
}
FIGURE("copy and destroy a template of 20 objects", 0.015) {
  World world;
  std::vector<std::string> errors;
  const Document document("dialog.json",
                          "{ \"size\": [900, 900], \"children\": {" + Rows(6) + ", \"Last\": {} } }");
  // Six rows make 18 objects, and "Last" and the dialog itself bring them to 20. The original is
  // built once, outside the time.
  Object& original = BuildObjects(document, world.Templates(), errors);
  if (!errors.empty()) return state.SkipWithError(errors[0].c_str());
  for (auto _ : state) {
    world.Destroy(Clone(original, world.Root()));
    // The tick is timed as well, so that work which Destroy may leave to it is included.
    world.Tick();
  }
}
FIGURE("load a scene file of 2,000 objects", 5) {
  const std::string text = "{ \"size\": [1080, 2400], \"children\": {" + Rows(666) + "} }";
  for (auto _ : state) {
    // A fresh world for each pass: making and destroying it counts, as does parsing the text,
    // while putting the text together doesn't. 666 rows and the root give 1,999 objects.
    World world;
    std::vector<std::string> errors;
    BuildObjects(Document("scene.json", text), world.Root(), errors);
    if (!errors.empty()) return state.SkipWithError(errors[0].c_str());
  }
}
