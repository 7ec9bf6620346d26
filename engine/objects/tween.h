// Tweens change a value over time; sequences put them in order. They run on while their object is inactive
// and end silently with it. A tween starts by itself; put into a sequence it runs as the sequence says. Start
// values are read when it begins to move.
//
//   MoveTo(card, {0, 200, 0}, 0.3f).With(Ease::outBack).After(0.1f).Then(this, [this] { Close(); });
//   Sequence(this).Append(Fade(title, 1, 0.5f)).Pause(1).Append(Fade(title, 0, 0.5f)).Loops(-1);
#pragma once
#include "engine/objects/routine.h"

namespace engine {

enum class Ease : uint8_t {
  linear,
  inSine,
  outSine,
  inOutSine,
  inQuad,
  outQuad,
  inOutQuad,
  inCubic,
  outCubic,
  inOutCubic,
  inQuart,
  outQuart,
  inOutQuart,
  inCirc,
  outCirc,
  inOutCirc,
  inBack,
  outBack,
  inOutBack,
  inElastic,
  outElastic,
  inOutElastic,
  outBounce
};
float Eased(Ease ease, float t);

inline float Mix(float a, float b, float t) { return a + (b - a) * t; }
inline Vec2 Mix(Vec2 a, Vec2 b, float t) { return a + (b - a) * t; }
inline Vec3 Mix(Vec3 a, Vec3 b, float t) { return a + (b - a) * t; }
inline Colour Mix(Colour a, Colour b, float t) {
  return {Mix(a.r, b.r, t), Mix(a.g, b.g, t), Mix(a.b, b.b, t), Mix(a.a, b.a, t)};
}

// What a tween moves. Seek() takes a place between 0 and its length.
class Motion {
 public:
  virtual ~Motion() = default;
  virtual bool IsAlive() const { return bool(target); }
  virtual void Seek(float at) = 0;
  virtual void Rewind() {}
  float Total() const { return delay + length; }
  void Advance(float delta);
  float Part(float at) const { return Eased(ease, length > 0 ? at / length : 1); }

  Ref<Entity> target, owner;  // what it changes; who is called back
  float length = 0, delay = 0, at = 0;
  int loops = 1, rounds = 0;
  Ease ease = Ease::outQuad;
  bool paused = false, backwards = false, unscaled = false, over = false;
  bool inside = false;  // a sequence moves it
  std::function<void()> onEnd, onKill, onMove;
};

class Tween : public Wait {
 public:
  explicit Tween(std::shared_ptr<Motion> motion);
  Tween(const Tween&) = default;
  Tween& operator=(const Tween&) = default;
  Tween() = default;  // none: every call does nothing

  Tween& With(Ease ease);
  Tween& After(float seconds);  // its own delay
  Tween& Loops(int count);      // -1: for ever
  Tween& Unscaled();            // in real time
  // At its end; not when it is killed or its target is gone.
  Tween& Then(Ref<Entity> owner, std::function<void()> f);
  Tween& OnKill(Ref<Entity> owner, std::function<void()> f);
  Tween& OnMove(Ref<Entity> owner, std::function<void()> f);  // after each step

  void Pause(bool on = true);
  void Play() { Pause(false); }
  void PlayForward();  // from where it is
  void PlayBackwards();
  void Restart();  // from the beginning, its delay included
  void Complete();
  void Kill();  // the value stays where it is
  bool IsPlaying() const { return motion_ && !motion_->over && !motion_->paused; }
  bool IsOver() override { return !motion_ || motion_->over; }  // co_await waits for it
  explicit operator bool() const { return motion_ && !motion_->over; }

 protected:
  friend class Sequence;
  void Revive();
  std::shared_ptr<Motion> motion_;
};

void AdvanceTweens();
void EndTweens();
size_t TweenCount();
// All tweens that change this object, its components or what
// is named; with rewind, their values go back to the start.
void KillTweens(Ref<Entity> target, bool rewind = false);

// Moves a value that get reads and set writes, from what it is to `to`.
template <class T, class Get, class Set>
class ValueMotion final : public Motion {
 public:
  ValueMotion(Ref<Entity> of, Get get, Set set, T to, float seconds)
      : get_(std::move(get)), set_(std::move(set)), to_(to) {
    target = of;
    length = seconds;
  }
  void Seek(float place) override {
    if (!begun_) {
      from_ = get_();
      begun_ = true;
    }
    set_(place >= length ? to_ : Mix(from_, to_, Part(place)));
  }
  void Rewind() override {
    if (begun_) set_(from_);
  }

 private:
  Get get_;
  Set set_;
  T from_{}, to_;
  bool begun_ = false;
};
template <class T, class Get, class Set>
Tween Change(Ref<Entity> target, Get get, Set set, std::type_identity_t<T> to, float seconds) {
  return Tween(
      std::make_shared<ValueMotion<T, Get, Set>>(target, std::move(get), std::move(set), to, seconds));
}
// A number from one value to another, given to f at each step.
Tween Count(Ref<Entity> owner, float from, float to, float seconds, std::function<void(float)> f);

// Places. "To" is absolute, "By" relative to where it is at its start.
Tween MoveTo(Ref<Object> object, Vec3 local, float seconds);
Tween MoveBy(Ref<Object> object, Vec3 by, float seconds);
Tween MoveWorldTo(Ref<Object> object, Vec3 world, float seconds);
enum class Axis : uint8_t { x, y, z };
Tween MoveTo(Ref<Object> object, Axis axis, float local, float seconds);
Tween MoveWorldTo(Ref<Object> object, Axis axis, float world, float seconds);
Tween MoveAnchoredTo(Ref<Object> object, Vec2 position, float seconds);
Tween MoveAnchoredBy(Ref<Object> object, Vec2 by, float seconds);
// Straight from point to point.
Tween MovePath(Ref<Object> object, std::vector<Vec3> worldPoints, float seconds);
Tween Jump(Ref<Object> object, Vec3 world, float height, int jumps, float seconds);
Tween SizeTo(Ref<Object> object, Vec2 size, float seconds);
Tween ScaleTo(Ref<Object> object, Vec3 scale, float seconds);
Tween ScaleTo(Ref<Object> object, float scale, float seconds);
Tween ScaleTo(Ref<Object> object, Axis axis, float scale, float seconds);
Tween RotateTo(Ref<Object> object, Vec3 angles, float seconds);  // the short way
Tween RotateBy(Ref<Object> object, Vec3 angles, float seconds);
// They swing about where it is and come back there.
Tween PunchRotation(Ref<Object> object, Vec3 punch, float seconds, int vibrato = 10, float elasticity = 1);
Tween PunchScale(Ref<Object> object, Vec3 punch, float seconds, int vibrato = 10, float elasticity = 1);
Tween ShakePosition(Ref<Object> object, float seconds, Vec3 strength = Vec3(1), int vibrato = 10);
Tween ShakeScale(Ref<Object> object, float seconds, Vec3 strength = Vec3(1), int vibrato = 10);

class Steps;

// Tweens, pauses and calls one after another or side by side. May be lengthened while it plays.
class Sequence final : public Tween {
 public:
  Sequence() = default;
  explicit Sequence(Ref<Entity> owner);
  Sequence& Append(Tween tween);
  Sequence& Join(Tween tween);  // together with the one before
  Sequence& Insert(float at, Tween tween);
  Sequence& Interval(float seconds);
  Sequence& Call(std::function<void()> f);

 private:
  Steps& steps();
  Sequence& Put(float at, std::shared_ptr<Motion> motion, std::function<void()> f);
};

}  // namespace engine
