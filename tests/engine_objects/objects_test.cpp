// The contract of the object layer, without a window.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/objects/rect.h"
#include "engine/objects/scene.h"
#include "tests/support/log_watch.h"

using namespace engine;

namespace {

std::string trace;
// Takes the trace and empties it, so each expectation covers only the hooks since the last call.
std::string Take() { return std::exchange(trace, ""); }

enum class Camp : int { none, grass, fire };

class Schedule : public Asset {
  ASSET(Schedule)
 public:
  float pause = 1;
  virtual float Next() const { return pause; }
};
// A derived asset with a field of its own and another Next, which shows whether a Data field keeps
// the real type behind its base.
class Burst : public Schedule {
  ASSET(Burst)
 public:
  int count = 3;
  float Next() const override { return pause * float(count); }
};
// Not a component, so finding one by this type has to go through the interface.
struct Finder {
  virtual ~Finder() = default;
  virtual int Look() = 0;
};

// Writes one letter for each hook behind its mark: c created, e enabled, s started, d disabled, x
// destroyed.
class Probe : public Component {
  COMPONENT(Probe)
 public:
  std::string mark;
  bool hideInEnabled = false, throwInFrame = false;
  int frames = 0;

 protected:
  void OnCreated() override { trace += mark + "c "; }
  void OnEnabled() override {
    trace += mark + "e ";
    // Hides its object in the middle of the walk that enables it, so the walk has to cope with
    // being cut short.
    if (hideInEnabled) object().Hide();
  }
  void OnStarted() override { trace += mark + "s "; }
  void OnFrame() override {
    // Counted before the throw, so frames tells how often the hook was called even if it failed.
    ++frames;
    if (throwInFrame) throw std::runtime_error("oops");
  }
  void OnDisabled() override { trace += mark + "d "; }
  void OnDestroyed() override { trace += mark + "x "; }
};

// Has a field of every kind that content can fill, and two operations that events can name.
class Everything : public Component, public Finder {
  COMPONENT(Everything)
 public:
  int number = 1;
  int64_t big = 0;
  float ratio = 0;
  std::string words;
  Camp camp = Camp::none;
  Vec3 place{0};
  Colour tint;
  Ref<Object> other;
  Ref<Probe> label;
  std::vector<Ref<Probe>> labels;
  std::vector<std::vector<float>> grid;
  Data<Schedule> schedule;
  Event<> clicked;
  Event<int> picked;
  // Not among the fields below, so content cannot set it. It adds up what the listeners of this
  // one object received.
  int got = 0;
  void Buy(int n) { got += n; }
  void Choose(Camp c) { camp = c; }
  int Look() override { return 7; }
};

class Tidy : public Component {  // clears up when it goes, and would take a guest along
  COMPONENT(Tidy)
 public:
  Ref<Object> guest;

 protected:
  void OnDestroyed() override {
    DestroyChildren(object());
    guest->SetParent(object());
  }
};

// The lists name what content may set and what events may call. Members left out, such as guest or
// throwInFrame, are set by the tests in code.
FIELDS(Tidy)
FIELDS(Schedule, pause)
FIELDS(Burst, count)
FIELDS(Probe, mark, hideInEnabled)
FIELDS(Everything, number, big, ratio, words, camp, place, tint, other, label, labels, grid, schedule,
       clicked, picked, Buy, Choose)

Object& Build(World& world, const std::string& text, std::vector<std::string>& errors) {
  // Text that is no JSON throws here already. Mistakes in readable content are gathered in errors
  // instead, and the rest is built.
  const Document document("test.json", text);
  return BuildObjects(document, world.Root(), errors);
}

}  // namespace

TEST(References, ReadAsNoneOnceTheirTargetIsDestroyed) {
  World world;
  Ref<Probe> probe = world.Root().AddChild("a").Add<Probe>();
  // A reference by the base class has to go empty together with the one it was made from.
  Ref<Component> base = probe;
  world.Destroy(probe->object());
  EXPECT_TRUE(probe) << "it works until the end of the frame";
  world.Tick();
  EXPECT_FALSE(probe);
  EXPECT_FALSE(base);
  // The new component may get the memory of the old one. The old reference still must not come
  // back to life with it.
  Probe& next = world.Root().AddChild("b").Add<Probe>();
  EXPECT_FALSE(probe) << "another one may have taken its slot";
  // Use of an empty reference throws an error that can be caught, instead of reaching into freed
  // memory.
  EXPECT_THROW(probe->mark = "x", NoneError);
  EXPECT_TRUE(Ref<Probe>(next));
}

TEST(LifeCycle, HooksRunInOrderAndOnlyWhenActive) {
  World world;
  Object& object = world.Root().AddChild("o");
  object.Hide();
  // Added while the object is hidden, so no hook runs yet, and the marks are set by the time the
  // first one does.
  object.Add<Probe>().mark = "1";
  object.AddChild("child").Add<Probe>().mark = "2";
  Probe& third = object.Add<Probe>();
  third.mark = "3";
  Take();
  object.Show();
  // All are created before the first is enabled, and an object's own components come before those
  // of its children.
  EXPECT_EQ(Take(), "1c 3c 2c 1e 3e 2e ");
  world.Tick();
  // Starting waits for the next tick, in the same order.
  EXPECT_EQ(Take(), "1s 3s 2s ");
  object.Hide();
  EXPECT_EQ(Take(), "1d 3d 2d ");
  third.hideInEnabled = true;
  object.Show();
  // The third hides the object as it is enabled. Both that were enabled are disabled again, and
  // the child is never reached.
  EXPECT_EQ(Take(), "1e 3e 1d 3d ") << "2 was never enabled";
  EXPECT_FALSE(object.IsActive());
  third.hideInEnabled = false;
  object.Show();
  Take();
  third.SetEnabled(false);
  EXPECT_EQ(Take(), "3d ");
  world.Destroy(object);
  // The child is to be destroyed twice, by itself and with its parent, but its hooks may run only
  // once.
  world.Destroy(*object.Child("child"));
  EXPECT_EQ(Take(), "");
  world.Tick();
  // All are disabled before the first is destroyed. There is no 3d, as that component was disabled
  // before.
  EXPECT_EQ(Take(), "1d 2d 1x 3x 2x ");
  EXPECT_EQ(world.Root().ChildCount(), 0u);
}

TEST(LifeCycle, AnExceptionEndsOneCallbackOnly) {
  // Announced before the ticks, as the failure is logged and would otherwise count against the
  // test.
  VelGame::ExpectError("oops");
  World world;
  Object& object = world.Root().AddChild("o");
  auto& bad = object.Add<Probe>();
  auto& good = object.Add<Probe>();
  bad.throwInFrame = true;
  world.Tick();
  world.Tick();
  // A hook that threw is called again in the next frame, and its neighbour loses no frame through
  // it.
  EXPECT_EQ(bad.frames, 2);
  EXPECT_EQ(good.frames, 2);
}

TEST(LifeCycle, DelayedDestructionWaitsItsTime) {
  World world;
  Ref<Object> object = world.Root().AddChild("o");
  world.Destroy(object, 0.1f);
  world.Tick();
  world.Tick();
  EXPECT_TRUE(object);
  // Two ticks are too short for 0.1 seconds and the third reaches them, so a tick lasts at least a
  // thirtieth of a second and less than a twentieth.
  world.Tick();
  EXPECT_FALSE(object);
}

TEST(LifeCycle, DestroyedHooksMayMoveWhatGoesButNotWhatStays) {
  VelGame::ExpectError("cannot hang below");
  World world;
  Object& scene = world.Root().AddChild("scene");
  Object& guest = scene.AddChild("guest");
  // Counted with the guest but before the parent, so an equal count later means that parent and
  // child are gone and the guest is not.
  const size_t before = world.ObjectCount();
  Object& parent = scene.AddChild("parent");
  parent.AddChild("child").Add<Probe>();
  // When the parent goes, Tidy destroys its child and tries to pull the guest below it. The first
  // is allowed, while the second is refused with an error and leaves the guest where it was.
  parent.Add<Tidy>().guest = guest;
  world.Destroy(parent);
  world.Tick();
  EXPECT_EQ(world.ObjectCount(), before);
  EXPECT_EQ(guest.Parent(), scene);
  DestroyChildren(scene);
  // The children are off the list without another tick.
  EXPECT_EQ(scene.ChildCount(), 0u);
}

TEST(Content, FillsEveryKindOfFieldAndClonesKeepTheirOwn) {
  World world;
  std::vector<std::string> errors;
  // The big number is 2^53 + 1, which no double can hold, so it is right only if whole numbers are
  // read as such. The label's Probe gets a bare string, which lands in mark, the first field in
  // its list.
  Object& shop = Build(world, R"({ "name": "Shop",
    "Everything": { "number": -5, "big": 9007199254740993, "ratio": 0.1, "words": "gr\u00fc\u00df \"x\"", "camp": "fire",
      "place": [1, 2.5, 3], "tint": "#FF000080", "other": "/Row", "label": "Row/Label", "labels": ["Row/Label", null],
      "grid": [[1, 2], []], "schedule": { "Burst": { "pause": 2, "count": 4 } }, "clicked": { "Everything.Buy": 7 },
      "picked": "Everything.Buy" },
    "children": { "Row": { "position": [1, 1, 1], "children": { "Label": { "Probe": "hello" } } } } })",
                       errors);
  EXPECT_THAT(errors, testing::IsEmpty());
  const auto one = shop.Find<Everything>();
  EXPECT_EQ(one->number, -5);
  EXPECT_EQ(one->big, 9007199254740993);
  EXPECT_EQ(one->ratio, 0.1f);
  EXPECT_EQ(one->words, "grüß \"x\"");
  EXPECT_EQ(one->camp, Camp::fire);
  EXPECT_EQ(one->place.y, 2.5f);
  EXPECT_EQ(one->label->mark, "hello");
  EXPECT_EQ(one->labels.size(), 2u);
  EXPECT_EQ(one->grid[0][1], 2);
  // The asset is a Burst, so Next gives 2 * 4 = 8. A plain Schedule would give 2.
  EXPECT_EQ(one->schedule->Next(), 8);
  EXPECT_EQ(shop.Find<Finder>()->Look(), 7) << "found by interface";

  int runtime = 0;
  // Added before the copy is made, so that the copy could have taken it along.
  one->clicked.Add(one, [&] { ++runtime; });
  const auto two = Clone(shop, world.Root()).Find<Everything>();
  // References to objects within the copied tree are turned to their counterparts in the copy.
  EXPECT_EQ(two->label, two->object().Child("Row")->Child("Label")->Find<Probe>()) << "points into the copy";
  EXPECT_NE(two->label, one->label);
  two->clicked();
  EXPECT_EQ(two->got, 7);
  EXPECT_EQ(one->got, 0);
  EXPECT_EQ(runtime, 0) << "run-time listeners are not copied";
  one->clicked();
  EXPECT_EQ(runtime, 1);
  one->picked(5);
  // The 7 comes from the click with its fixed argument, the 5 from picked, which passes on its
  // own.
  EXPECT_EQ(one->got, 12);
  // Mine gives this component an asset of its own before the change. Its Next is then 2 * 1 = 2,
  // while the other still reads 8.
  static_cast<Burst&>(two->schedule.Mine()).count = 1;
  EXPECT_EQ(two->schedule->Next(), 2);
  EXPECT_EQ(one->schedule->Next(), 8) << "the shared asset is as it was";
}

TEST(Content, NamesFileAndLineOfWhatIsWrongAndBuildsTheRest) {
  const std::pair<const char*, const char*> cases[] = {
      {R"({ "Txt": {} })", "unknown class 'Txt'"},
      {R"({ "Probe": { "txt": 1 } })", "Probe has no field 'txt'"},
      {R"({ "Everything": { "number": 1.5 } })", "does not fit"},
      {R"({ "Everything": { "label": "No/where" } })", "there is no object 'No/where'"},
      {R"({ "Everything": { "camp": "water" } })", "is none of none, grass, fire"},
      {R"({ "Everything": { "clicked": "Everything.Steal" } })", "no operation 'Steal'"},
      {R"({ "Everything": { "schedule": { "Probe": {} } } })", "Probe is no Schedule"},
      {R"({ "colour": 1 })", "an object has no 'colour'"},
      {R"({ "template": "no/such" })", "there is no template 'no/such'"},
  };
  for (auto& [text, expected] : cases) {
    World world;
    std::vector<std::string> errors;
    Build(world, text, errors);
    ASSERT_FALSE(errors.empty()) << text;
    // Building goes on after a mistake, so the last message is the one compared.
    EXPECT_THAT(errors.back(), testing::HasSubstr(expected));
    EXPECT_THAT(errors.back(), testing::StartsWith("test.json:1: "));
  }
  // These cannot be read at all: unclosed, without a colon, with a comma too many, with half a
  // surrogate pair, with text behind the end or with a broken word.
  for (auto* text : {"{", "{\"a\" 1}", "[1,]", "\"\\ud800x\"", "{} x", "nul", "\"a"})
    EXPECT_THROW(Document("bad.json", text), JsonError) << text;
}

TEST(Places, FollowTheirParents) {
  World world;
  Object& outer = world.Root().AddChild("outer");
  Object& inner = outer.AddChild("inner");
  outer.SetPosition({10, 0, 0});
  outer.SetRotation({0, 90, 0});
  outer.SetScale(2);
  inner.SetPosition({0, 0, 1});
  // The step of 1 forward is doubled by the scale and turned to the right, so x is 10 + 2 = 12.
  EXPECT_NEAR(inner.WorldPosition().x, 12, 1e-4) << "yaw 90 turns forward to the right";
  inner.SetWorldRotation({0, 180, 0});
  // The outer object already turns by 90, so 90 of its own make up the 180 in the world.
  EXPECT_NEAR(inner.Rotation().y, 90, 1e-3);
  const Vec3 before = inner.WorldPosition();
  inner.SetParent(world.Root());
  // Changing the parent keeps the place in the world, so the scale of 2 moves from the outer
  // object into the inner one.
  EXPECT_NEAR(glm::distance(inner.WorldPosition(), before), 0, 1e-4);
  EXPECT_NEAR(inner.Scale().x, 2, 1e-4);
  for (Vec3 angles : {Vec3(30, 40, 50), Vec3(0, 0, 270), Vec3(350, 10, 0), Vec3(90, 20, 0)}) {
    inner.SetRotation(angles);
    const Vec3 read = inner.WorldRotation();
    // Angles a full turn apart are equal: 350 read as -10 leaves a remainder of 0. The last case
    // looks straight up or down, where angles are hardest to recover.
    for (int i = 0; i < 3; ++i) EXPECT_NEAR(std::remainder(read[i] - angles[i], 360.f), 0, 0.05) << i;
  }
}

TEST(Rectangles, KeepToTheirAnchors) {
  World world;
  std::vector<std::string> errors;
  // Positions count from the panel's middle. Its upper right corner is at (50, 100), so -5 each
  // way gives (45, 95). The stretched child is 100 - 20 = 80 wide and its left half 40, with its
  // middle at -20.
  Object& panel = Build(world, R"({ "size": [100, 200], "children": {
    "corner": { "size": [10, 10], "anchor": "topRight", "position": [-5, -5] },
    "all": { "anchor": "stretch", "size": [-20, 0], "children": { "half": { "anchor": [0, 0, 0.5, 1], "size": [0, 0] } } } } })",
                        errors);
  EXPECT_THAT(errors, testing::IsEmpty());
  const auto corner = panel.Child("corner"), all = panel.Child("all"), half = all->Child("half");
  EXPECT_EQ(Vec2(corner->Position()), Vec2(45, 95));
  EXPECT_EQ(all->rect()->Size(), Vec2(80, 200));
  EXPECT_EQ(half->rect()->Size(), Vec2(40, 200));
  EXPECT_EQ(half->Position().x, -20);
  // A new size of the panel reaches children and grandchildren at once: the corner moves to (100 -
  // 5, 150 - 5), and the half becomes (200 - 20) / 2 = 90 wide.
  panel.rect()->SetSize({200, 300});
  EXPECT_EQ(Vec2(corner->Position()), Vec2(95, 145));
  EXPECT_EQ(corner->rect()->Anchored(), Vec2(-5, -5));
  EXPECT_EQ(half->rect()->Size(), Vec2(90, 300));
}

TEST(ArgumentLists, AnswerForExactTypesOnly) {
  const Args args(int32_t(1), int64_t(2), true, 1.5f, "text", Camp::fire);
  EXPECT_EQ(*args.Get<int32_t>(0), 1);
  // No conversion takes place, so an int32_t is not found as int64_t nor a bool as int32_t. An
  // index behind the end also gives null.
  EXPECT_EQ(args.Get<int64_t>(0), nullptr);
  EXPECT_EQ(*args.Get<int64_t>(1), 2);
  EXPECT_EQ(args.Get<int32_t>(2), nullptr);
  EXPECT_EQ(*args.Get<std::string>(4), "text");
  EXPECT_EQ(*args.Get<Camp>(5), Camp::fire);
  EXPECT_EQ(args.Get<bool>(6), nullptr);
}

TEST(Events, WalkTheListAsItStoodAndSkipTheDead) {
  World world;
  Ref<Object> a = world.Root().AddChild("a"), b = world.Root().AddChild("b");
  Event<> event;
  std::string calls;
  event.Add(a, [&] {
    // While the event is running, the first listener adds one and removes another. The round still
    // goes by the old list, so b is called and the new one is not.
    calls += "a";
    event.Add(a, [&] { calls += "new"; });
    event.Remove(b);
  });
  event.Add(b, [&] { calls += "b"; });
  event();
  EXPECT_EQ(calls, "ab");
  calls = "";
  world.Destroy(a);
  world.Tick();
  event();
  // Both listeners that belong to a are skipped since it is destroyed, and that of b was removed
  // in the first round.
  EXPECT_EQ(calls, "");
}
