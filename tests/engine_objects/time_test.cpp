// Routines and tweens, with a clock that the test moves.
#include <gtest/gtest.h>

#include "engine/objects/scene.h"
#include "tests/support/log_watch.h"

using namespace engine;

namespace {

// The component under test. Its routines add short marks to trace, so the order and the frame in
// which they go on can be read as one string.
class Player : public Component {
  COMPONENT(Player)
 public:
  std::string trace;
  bool go = false;
  Running running;
  Answer<int> reply;
  Ref<Object> none;

  void Mark(const char* mark) { trace += mark; }
  Routine Steps() {
    Mark("a");
    co_await NextFrame();
    Mark("b");
    // Goes on later in the same Tick that resumed NextFrame, which is why one frame yields both
    // "b" and "c".
    co_await EndOfFrame();
    Mark("c");
  }
  Routine Timed(float seconds) {
    co_await Seconds(seconds);
    Mark("t");
  }
  Routine Conditional() {
    co_await Until([this] { return go; });
    Mark("go");
  }
  Routine Outer() {
    // An awaited routine answers true when it ran to its end and false when an exception ended it;
    // Survives covers the second case.
    const bool ended = co_await Steps();
    Mark(ended ? "!" : "?");
  }
  Routine Bad() {
    co_await NextFrame();
    // none is never set, so using it throws and the mark below isn't reached.
    none->Hide();
    Mark("never");
  }
  Routine Survives() {
    const bool ended = co_await Bad();
    Mark(ended ? "fine" : "failed");
  }
  Routine Asks() {
    const auto value = co_await reply;
    trace += value ? std::to_string(*value) : "lost";
  }
  Routine StopsItself() {
    co_await NextFrame();
    // Stopping doesn't cut the running code short: it takes hold at the next co_await, so "on" is
    // still marked.
    running.Stop();
    Mark("on");
    co_await NextFrame();
    Mark("never");
  }
  Routine Tweened() {
    co_await MoveTo(object(), {1, 0, 0}, 0.1f);
    Mark("moved");
  }
};
FIELDS(Player)

struct Stage {
  World world;
  // Needs world to be built first, which the order of the fields ensures.
  Player& player = world.Root().AddChild("player").Add<Player>();
  std::string Run(int frames) {
    while (frames--) world.Tick();
    // Empties the trace too, so a call tells only what was marked since the last one.
    return std::exchange(player.trace, "");
  }
};

}  // namespace

TEST(Routines, StepAtTheRightFrames) {
  Stage s;
  s.player.Start(s.player.Steps());
  EXPECT_EQ(s.Run(0), "a") << "the first step runs inside the call";
  EXPECT_EQ(s.Run(1), "bc");
  s.player.Start(s.player.Timed(0.1f));
  EXPECT_EQ(s.Run(2), "");
  EXPECT_EQ(s.Run(1), "t") << "three frames of 1/30 s are 0.1 s";
  s.player.Start(s.player.Conditional());
  EXPECT_EQ(s.Run(2), "");
  s.player.go = true;
  EXPECT_EQ(s.Run(1), "go");
  s.player.Start(s.player.Outer());
  // "a" is marked inside Start and "bc" in the first frame; Outer itself goes on a frame later.
  EXPECT_EQ(s.Run(1), "abc");
  EXPECT_EQ(s.Run(1), "!") << "the caller goes on in the first frame after the inner one ended";
  s.player.Start(s.player.Tweened());
  EXPECT_EQ(s.Run(4), "moved");
}

TEST(Routines, EndWithTheirHostTheirHandleOrAnException) {
  VelGame::ExpectError("player Player: use of a reference that is none: engine::Object");
  Stage s;
  s.player.Start(s.player.Survives());
  EXPECT_EQ(s.Run(3), "failed") << "the exception ended the inner routine only";
  s.player.running = s.player.Start(s.player.StopsItself());
  EXPECT_EQ(s.Run(3), "on");
  EXPECT_FALSE(s.player.running);
  Running timed = s.player.Start(s.player.Timed(0.1f));
  s.player.object().Hide();
  EXPECT_FALSE(timed);
  s.player.Start(s.player.Timed(0));
  s.player.object().Show();
  EXPECT_EQ(s.Run(5), "") << "one started on an inactive object doesn't run";
  // Stopped, failed and never begun routines must all have left the count.
  EXPECT_EQ(RoutineCount(), 0u);
}

TEST(Routines, GetTheReplyOrNone) {
  Stage s;
  s.player.Start(s.player.Asks());
  EXPECT_EQ(s.Run(2), "");
  s.player.reply.Arrive(std::make_shared<int>(5));
  EXPECT_EQ(s.Run(1), "5");
  // A fresh answer is needed, since the old one already holds 5.
  s.player.reply = {};
  s.player.Start(s.player.Asks());
  s.player.reply.Lose();
  EXPECT_EQ(s.Run(1), "lost");
}

TEST(Tweens, MoveFromWhereTheirTargetIs) {
  Stage s;
  Object& object = s.player.object();
  std::string trace;
  auto tween = MoveTo(object, {3, 0, 0}, 0.1f).With(Ease::linear).Then(object, [&] { trace += "end"; });
  object.SetPosition({0, 0, 0});
  s.Run(1);
  // One of three frames at an even pace: 3 / 3 = 1.
  EXPECT_NEAR(object.Position().x, 1, 1e-4);
  object.Hide();
  s.Run(2);
  EXPECT_EQ(object.Position().x, 3) << "it runs on while its object is inactive, to exactly its end";
  EXPECT_EQ(trace, "end");
  tween.PlayBackwards();
  s.Run(3);
  EXPECT_NEAR(object.Position().x, 0, 1e-4);
  object.SetRotation({0, 0, 350});
  // From 350 to 10 degrees is 20 up or 340 down; a third of the short way gives 356.67.
  RotateTo(object, {0, 0, 10}, 0.1f).With(Ease::linear);
  s.Run(1);
  EXPECT_NEAR(object.Rotation().z, 350 + 20 / 3.f, 1e-3) << "the short way";
  s.Run(2);
  ShakePosition(object, 0.5f, Vec3(5));
  s.Run(16);
  EXPECT_NEAR(glm::length(object.Position()), 0, 1e-3) << "a shake comes back";
  // This would last 30 frames, but the tween must go when its target does.
  MoveTo(object, {9, 0, 0}, 1);
  Destroy(object);
  s.world.Tick();
  s.world.Tick();
  EXPECT_EQ(TweenCount(), 0u);
}

TEST(Sequences, RunInOrderAndMayGrowWhilePlaying) {
  Stage s;
  Object& object = s.player.object();
  std::string trace;
  Sequence sequence(object);
  sequence.Append(MoveTo(object, {1, 0, 0}, 0.1f)).Call([&] { trace += "1"; }).Interval(0.1f).Call([&] {
    trace += "2";
  });
  s.Run(3);
  EXPECT_EQ(trace, "1");
  // Joins the end while the sequence is playing: the interval takes frames 4 to 6, this move 7 to
  // 9.
  sequence.Append(MoveTo(object, {0, 0, 0}, 0.1f)).Call([&] { trace += "3"; });
  s.Run(3);
  EXPECT_EQ(trace, "12");
  s.Run(3);
  EXPECT_EQ(trace, "123");
  sequence.Restart();
  s.Run(9);
  EXPECT_EQ(trace, "123123");
  Sequence endless(object);
  // Sets the trace instead of adding to it, as the call comes again and again within 30 frames.
  endless.Interval(0.1f).Call([&] { trace = "loop"; }).Loops(-1);
  s.Run(30);
  EXPECT_EQ(trace, "loop");
  endless.Kill();
  trace = "";
  s.Run(30);
  EXPECT_EQ(trace, "");
}

TEST(Easings, BeginAtNoneAndEndAtOne) {
  for (auto& [name, value] : NamesOf<Ease>()) {
    EXPECT_NEAR(Eased(Ease(value), 0), 0, 1e-3) << name;
    EXPECT_NEAR(Eased(Ease(value), 1), 1, 1e-3) << name;
  }
}
