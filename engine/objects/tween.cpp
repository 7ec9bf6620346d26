/*
 * Moves objects and values over time. A Tween is a handle on a shared Motion, and making one
 * enters it in a common list that AdvanceTweens() walks, passing each running motion its time
 * step. Motion::Advance() turns that into a place along the motion, has the subclass apply it
 * through Seek(), and then deals with callbacks, loops and the end. A sequence is itself a Motion:
 * tweens put into it leave the list, and its own Seek() moves them. Factories such as MoveTo() or
 * Jump() supply the reading and writing of the object, and Eased() shapes the course.
 */
#include "engine/objects/tween.h"

#include <numbers>
#include <random>

#include "engine/objects/rect.h"

namespace engine {

namespace {
// Running and paused motions. One that is over stays here until AdvanceTweens() sweeps, so being
// in the list does not mean it still runs. Callbacks may add to it during a pass.
std::vector<std::shared_ptr<Motion>> motions;
}

// `at` counts from before the delay, while Seek() gets the place after it. With a delay of 1, an
// `at` of 1.5 seeks 0.5.
void Motion::Advance(float delta) {
  at += backwards ? -delta : delta;
  if (at < delay && !backwards) return;
  const float end = Total();
  // The tolerance keeps a rounding error from costing one more frame. Seek() then gets exactly
  // `length`, so the motion lands on its target.
  const bool ended = backwards ? at <= 0 : at >= end - 1e-5f;
  Seek(ended && !backwards ? length : std::max(at - delay, 0.f));
  if (onMove && owner) Guarded("tween", onMove);
  if (over || !ended || (!backwards && at < Total() - 1e-5f))
    return;  // a callback may have ended or lengthened it
  // A negative count goes round for ever. With 3, rounds reaches 1 and 2 and starts again, and 3
  // ends it.
  if (loops < 0 || ++rounds < loops) {
    // Forwards, the overshoot is carried into the next round so that loops keep time: without a
    // delay, 2.1 of 2 goes on from 0.1.
    at = backwards ? end : delay + std::max(0.f, at - end);
    if (!backwards) Seek(0);
    return;
  }
  // Set before the callback, because onEnd may restart this motion; setting it afterwards would
  // end it again.
  over = true;
  if (onEnd && owner) Guarded("tween", onEnd);
}

// The motion must not be null. Without an owner of its own, the target decides whether callbacks
// may still run.
Tween::Tween(std::shared_ptr<Motion> motion) : motion_(std::move(motion)) {
  if (!motion_->owner) motion_->owner = motion_->target;
  motions.push_back(motion_);
}
Tween& Tween::With(Ease ease) {
  if (motion_) motion_->ease = ease;
  return *this;
}
Tween& Tween::After(float seconds) {
  if (motion_) motion_->delay = seconds;
  return *this;
}
Tween& Tween::Loops(int count) {
  if (motion_) motion_->loops = count;
  return *this;
}
Tween& Tween::Unscaled() {
  if (motion_) motion_->unscaled = true;
  return *this;
}
// A motion has a single owner for all its callbacks: the last of Then(), OnKill() and OnMove()
// sets it for the others too. Once that owner is gone, none of them is called.
Tween& Tween::Then(Ref<Entity> owner, std::function<void()> f) {
  if (!motion_) return *this;
  motion_->owner = owner;
  motion_->onEnd = std::move(f);
  return *this;
}
Tween& Tween::OnKill(Ref<Entity> owner, std::function<void()> f) {
  if (!motion_) return *this;
  motion_->owner = owner;
  motion_->onKill = std::move(f);
  return *this;
}
Tween& Tween::OnMove(Ref<Entity> owner, std::function<void()> f) {
  if (!motion_) return *this;
  motion_->owner = owner;
  motion_->onMove = std::move(f);
  return *this;
}

void Tween::Pause(bool on) {
  if (motion_) motion_->paused = on;
}
void Tween::PlayForward() {
  if (!motion_) return;
  motion_->backwards = motion_->paused = false;
  // Nothing is revived when there is no way left to go, so onEnd does not come a second time.
  if (motion_->at < motion_->Total()) Revive();
}
void Tween::PlayBackwards() {
  if (!motion_) return;
  motion_->backwards = true;
  motion_->paused = false;
  // The last step forwards may have gone past the end. From 1.05 of 1, the way back would
  // otherwise idle for 0.05 seconds first.
  motion_->at = std::min(motion_->at, motion_->Total());
  if (motion_->at > 0) Revive();
}
// Goes back to the start at once, not with the next frame, and waits through the delay again.
void Tween::Restart() {
  if (!motion_) return;
  motion_->Seek(0);
  motion_->at = 0;
  motion_->backwards = motion_->paused = false;
  Revive();
}
void Tween::Complete() {
  if (!motion_ || motion_->over) return;
  // Makes this round the last, which also ends an endless tween. The count stays at 1 if the tween
  // is restarted later.
  motion_->loops = 1;
  motion_->backwards = false;
  motion_->Advance(std::max(0.f, motion_->Total() - motion_->at));
}
// Leaves the object where it is and does not call onEnd. `over` is set first, so an onKill that
// calls Kill() again returns at once.
void Tween::Kill() {
  if (!motion_ || motion_->over) return;
  motion_->over = true;
  if (motion_->onKill && motion_->owner) Guarded("tween", motion_->onKill);
}
// An ended motion may still be in the list, and a second entry would move it twice a frame. One
// inside a sequence must stay out, since the sequence moves it.
void Tween::Revive() {
  motion_->rounds = 0;
  motion_->over = false;
  if (!motion_->inside && std::find(motions.begin(), motions.end(), motion_) == motions.end())
    motions.push_back(motion_);
}

void AdvanceTweens() {
  // The count is taken beforehand, so tweens that callbacks start during this pass first move in
  // the next one.
  const size_t count = motions.size();
  for (size_t i = 0; i < count; ++i) {
    Motion& motion = *motions[i];  // stays: ended ones leave the list below
    if (motion.inside || motion.over) continue;
    const auto advance = [&] { motion.Advance(motion.unscaled ? Now().realDelta : Now().delta); };
    // A paused motion is still dropped once it is no longer alive. Motions ended here get no
    // onKill; that comes from Kill() alone.
    if (!motion.IsAlive() || (!motion.paused && !Guarded("tween", advance))) motion.over = true;
  }
  std::erase_if(motions, [](auto& motion) { return motion->inside || motion->over; });
}
void EndTweens() { motions.clear(); }
size_t TweenCount() { return motions.size(); }

// Looks only through the list. A tween that has gone into a sequence is no longer found there by
// its own target; the sequence is found by its owner, which is its target.
void KillTweens(Ref<Entity> target, bool rewind) {
  if (!target) return;
  const auto changes = [&](const Motion& motion) {  // it, or one of its components
    if (motion.target == target) return true;
    const auto* component = dynamic_cast<Component*>(motion.target.Get());
    return component && &component->object() == target.Get();
  };
  for (size_t i = 0; i < motions.size(); ++i) {
    // A copy of the pointer, because making a Tween below adds to the list and may move its
    // storage, as may an onKill callback.
    const auto motion = motions[i];
    if (motion->over || !changes(*motion)) continue;
    if (rewind) motion->Rewind();
    Tween(motion).Kill();
  }
}

// --- places ---

Tween Count(Ref<Entity> owner, float from, float to, float seconds, std::function<void(float)> f) {
  return Change<float>(owner, [from] { return from; }, std::move(f), to, seconds);
}

template <class T, class Get, class Set>
static Tween ChangePlace(Ref<Object> object, Get get, Set set, T to, float seconds) {
  return Change<T>(
      object, [object, get] { return get(*object); }, [object, set](T value) { set(*object, value); }, to,
      seconds);
}
// A tween that goes from where the object is at its start to that place moved by `by`.
template <class Get, class Set>
static Tween ChangeBy(Ref<Object> object, Get get, Set set, Vec3 by, float seconds) {
  return Change<Vec3>(
      object, [] { return Vec3(0); },
      [object, get, set,
       last = Vec3(0)](Vec3 moved) mutable {  // adds its steps, so that several may work together
        set(*object, get(*object) + (moved - last));
        // With `last` at 4 and `moved` at 6, only 2 is added to whatever the object's value is by
        // then. Played backwards the steps turn negative and take out what was added.
        last = moved;
      },
      by, seconds);
}
static Vec3 LocalPlace(const Object& o) { return o.Position(); }
static void SetLocalPlace(Object& o, Vec3 place) { o.SetPosition(place); }

Tween MoveTo(Ref<Object> object, Vec3 local, float seconds) {
  return ChangePlace(object, LocalPlace, SetLocalPlace, local, seconds);
}
Tween MoveBy(Ref<Object> object, Vec3 by, float seconds) {
  return ChangeBy(object, LocalPlace, SetLocalPlace, by, seconds);
}
Tween MoveWorldTo(Ref<Object> object, Vec3 world, float seconds) {
  return ChangePlace(
      object, [](Object& o) { return o.WorldPosition(); },
      [](Object& o, Vec3 place) { o.SetWorldPosition(place); }, world, seconds);
}
Tween MoveTo(Ref<Object> object, Axis axis, float local, float seconds) {
  return ChangePlace(
      object, [axis](Object& o) { return o.Position()[int(axis)]; },
      [axis](Object& o, float value) {
        // Read afresh at each step and changed in one component only, so tweens on different axes
        // of one object can run together.
        Vec3 place = o.Position();
        place[int(axis)] = value;
        o.SetPosition(place);
      },
      local, seconds);
}
Tween MoveWorldTo(Ref<Object> object, Axis axis, float world, float seconds) {
  return ChangePlace(
      object, [axis](Object& o) { return o.WorldPosition()[int(axis)]; },
      [axis](Object& o, float value) {
        Vec3 place = o.WorldPosition();
        place[int(axis)] = value;
        o.SetWorldPosition(place);
      },
      world, seconds);
}
// Looks the rectangle up at each read and write, and throws with the object's path when there is
// none.
static Rect& RectOf(Object& o) {
  if (!o.rect()) throw std::logic_error(o.Path() + " has no rectangle");
  return *o.rect();
}
Tween MoveAnchoredTo(Ref<Object> object, Vec2 position, float seconds) {
  return ChangePlace(
      object, [](Object& o) { return RectOf(o).Anchored(); },
      [](Object& o, Vec2 place) { RectOf(o).SetAnchored(place); }, position, seconds);
}
Tween MoveAnchoredBy(Ref<Object> object, Vec2 by, float seconds) {
  // Adds to the local position, not the anchored one, so it adds up with MoveBy() and needs no
  // rectangle.
  return MoveBy(object, Vec3(by, 0), seconds);
}
Tween SizeTo(Ref<Object> object, Vec2 size, float seconds) {
  return ChangePlace(
      object, [](Object& o) { return RectOf(o).Size(); },
      [](Object& o, Vec2 value) { RectOf(o).SetSize(value); }, size, seconds);
}
Tween ScaleTo(Ref<Object> object, Vec3 scale, float seconds) {
  return ChangePlace(
      object, [](Object& o) { return o.Scale(); }, [](Object& o, Vec3 value) { o.SetScale(value); }, scale,
      seconds);
}
Tween ScaleTo(Ref<Object> object, float scale, float seconds) {
  return ScaleTo(object, Vec3(scale), seconds);
}
Tween ScaleTo(Ref<Object> object, Axis axis, float scale, float seconds) {
  return ChangePlace(
      object, [axis](Object& o) { return o.Scale()[int(axis)]; },
      [axis](Object& o, float value) {
        Vec3 all = o.Scale();
        all[int(axis)] = value;
        o.SetScale(all);
      },
      scale, seconds);
}

namespace {

class RotateMotion final : public Motion {  // each angle goes the short way
 public:
  RotateMotion(Ref<Object> object, Vec3 to, float seconds) : object_(object), to_(to) {
    target = object;
    length = seconds;
  }
  void Seek(float place) override {
    // The start is read at the first Seek(), not when the tween is made, so a delayed or queued
    // one sets out from where the object is by then. A restart keeps that start.
    if (!begun_) {
      from_ = object_->Rotation();
      // From 350 to 10 the difference of -340 becomes a turn of 20; from 10 to 350 it becomes -20.
      for (int i = 0; i < 3; ++i) turn_[i] = std::remainder(to_[i] - from_[i], 360.f);
      begun_ = true;
    }
    // The end is written as given: 350 plus a turn of 20 would leave 370 instead of 10.
    object_->SetRotation(place >= length ? to_ : from_ + turn_ * Part(place));
  }
  void Rewind() override {
    // Before the first Seek(), from_ is still zero and would overwrite the real rotation.
    if (begun_) object_->SetRotation(from_);
  }

 private:
  Ref<Object> object_;
  Vec3 from_{0}, to_, turn_{0};
  bool begun_ = false;
};

// Progress is measured by distance along the whole path, so the spacing of the points does not
// change the speed.
class PathMotion final : public Motion {
 public:
  PathMotion(Ref<Object> object, std::vector<Vec3> points, float seconds)
      : object_(object), points_(std::move(points)) {
    target = object;
    length = seconds;
  }
  void Seek(float place) override {
    // An empty ends_ marks the first Seek(). The object's place becomes the first point, and ends_
    // holds the distance from there to each point: stretches of 3 and 1 give 0, 3, 4.
    if (ends_.empty()) {
      points_.insert(points_.begin(), object_->WorldPosition());
      float sum = 0;
      for (size_t i = 0; i < points_.size(); ++i)
        ends_.push_back(sum += i ? glm::distance(points_[i - 1], points_[i]) : 0);
    }
    // Some eases leave the range 0 to 1; the clamp holds the object at the ends of the path. With
    // ends 0, 3, 4, a part of 0.875 gives 3.5, halfway along the second stretch.
    const float way = std::clamp(Part(place), 0.f, 1.f) * ends_.back();
    size_t next = 1;
    while (next + 1 < points_.size() && ends_[next] < way) ++next;
    // No points were given, so there is nowhere to go.
    if (next >= points_.size()) return;
    const float stretch = ends_[next] - ends_[next - 1];
    // Two points in the same place make a stretch of 0; taking the later one avoids dividing by
    // it.
    object_->SetWorldPosition(
        Mix(points_[next - 1], points_[next], stretch > 0 ? (way - ends_[next - 1]) / stretch : 1));
  }

 private:
  Ref<Object> object_;
  std::vector<Vec3> points_;
  std::vector<float> ends_;
};

// Swings: offsets from where it was, one after another, each smaller than the one before, the last one none.
enum class Swung : uint8_t { position, rotation, scale };
// The ease applies to each swing, not to the whole. Only differences between offsets are added, so
// swings add up with other changes to the same object.
class SwingMotion final : public Motion {
 public:
  SwingMotion(Ref<Object> object, Swung what, std::vector<Vec3> offsets, float seconds)
      : object_(object), what_(what), offsets_(std::move(offsets)) {
    target = object;
    length = seconds;
  }
  void Seek(float place) override {
    // Four offsets have three stretches: halfway through the time gives 1.5, the middle between
    // the second and the third offset.
    const float at = length > 0 ? std::clamp(place / length, 0.f, 1.f) * float(offsets_.size() - 1) : 0;
    // Keeps index + 1 within the list, which therefore needs at least two offsets. Punch() and
    // Shake() make four or more.
    const size_t index = std::min(size_t(at), offsets_.size() - 2);
    Move(place >= length ? offsets_.back()
                         : Mix(offsets_[index], offsets_[index + 1], Eased(ease, at - float(index))));
  }
  void Rewind() override { Move(Vec3(0)); }

 private:
  void Move(Vec3 offset) {
    const Vec3 step = offset - last_;
    last_ = offset;
    if (what_ == Swung::position)
      object_->SetPosition(object_->Position() + step);
    else if (what_ == Swung::rotation)
      object_->SetRotation(object_->Rotation() + step);
    else
      object_->SetScale(object_->Scale() + step);
  }
  Ref<Object> object_;
  Swung what_;
  std::vector<Vec3> offsets_;
  Vec3 last_{0};
};

Tween Punch(Ref<Object> object, Swung what, Vec3 punch, float seconds, int vibrato, float elasticity) {
  // With 4 swings and an elasticity of 0.5, the punch is scaled by 1, -0.375, 0.5 and -0.125 in
  // turn, then back to 0. At least two swings are made, however short the time.
  const int swings = std::max(2, int(float(vibrato) * seconds));
  std::vector<Vec3> offsets{Vec3(0)};
  for (int i = 0; i < swings; ++i) {
    const float left = 1 - float(i) / float(swings);
    offsets.push_back(punch * left * (i % 2 ? -elasticity : 1.f));
  }
  offsets.push_back(Vec3(0));
  return Tween(std::make_shared<SwingMotion>(object, what, std::move(offsets), seconds));
}
Tween Shake(Ref<Object> object, Swung what, float seconds, Vec3 strength, int vibrato) {
  static std::minstd_rand source;  // its own: a shake must not change what the game draws by chance
  std::uniform_real_distribution<float> side(-1, 1);
  const int swings = std::max(2, int(float(vibrato) * seconds));
  std::vector<Vec3> offsets{Vec3(0)};
  for (int i = 0; i < swings; ++i) {
    Vec3 way{side(source), side(source), side(source)};
    way *= strength;
    const float size = glm::length(way), most = glm::length(strength);
    // Chance gives only the direction; the length is that of `strength`, fading with each swing. A
    // strength of (3, 4, 0) starts with a swing of length 5. A zero strength gives no offset
    // instead of a division by zero.
    offsets.push_back(size > 0 ? way / size * most * (1 - float(i) / float(swings)) : Vec3(0));
  }
  offsets.push_back(Vec3(0));
  return Tween(std::make_shared<SwingMotion>(object, what, std::move(offsets), seconds));
}

}  // namespace

Tween RotateTo(Ref<Object> object, Vec3 angles, float seconds) {
  return Tween(std::make_shared<RotateMotion>(object, angles, seconds));
}
// Adds the angles step by step, so 720 makes two full turns, where RotateTo() would take the short
// way.
Tween RotateBy(Ref<Object> object, Vec3 angles, float seconds) {
  return ChangeBy(
      object, [](Object& o) { return o.Rotation(); }, [](Object& o, Vec3 value) { o.SetRotation(value); },
      angles, seconds);
}
Tween MovePath(Ref<Object> object, std::vector<Vec3> worldPoints, float seconds) {
  return Tween(std::make_shared<PathMotion>(object, std::move(worldPoints), seconds));
}
Tween Jump(Ref<Object> object, Vec3 world, float height, int jumps, float seconds) {
  // Shared, so that copies of the function below use one start, which is read at the first step.
  auto from = std::make_shared<std::optional<Vec3>>();
  return Change<float>(
             object, [] { return 0.f; },
             [=](float part) {
               if (!*from) *from = object->WorldPosition();
               // With two jumps the rise reaches `height` at parts 0.25 and 0.75 and touches down
               // at 0.5. At the end `world` is set directly, since the sine there is not exactly
               // 0.
               const float rise =
                   std::abs(std::sin(part * float(jumps) * std::numbers::pi_v<float>)) * height;
               object->SetWorldPosition(part >= 1 ? world : Mix(**from, world, part) + Vec3(0, rise, 0));
             },
             1, seconds)
      .With(Ease::linear);
}
Tween PunchRotation(Ref<Object> object, Vec3 punch, float seconds, int vibrato, float elasticity) {
  return Punch(object, Swung::rotation, punch, seconds, vibrato, elasticity);
}
Tween PunchScale(Ref<Object> object, Vec3 punch, float seconds, int vibrato, float elasticity) {
  return Punch(object, Swung::scale, punch, seconds, vibrato, elasticity);
}
Tween ShakePosition(Ref<Object> object, float seconds, Vec3 strength, int vibrato) {
  return Shake(object, Swung::position, seconds, strength, vibrato);
}
Tween ShakeScale(Ref<Object> object, float seconds, Vec3 strength, int vibrato) {
  return Shake(object, Swung::scale, seconds, strength, vibrato);
}

// --- sequences ---

class Steps final : public Motion {
 public:
  // Either a motion or, without one, a call. `passed` keeps a finished step from being carried out
  // again until the sequence goes back over it.
  struct Step {
    float start;
    std::shared_ptr<Motion> motion;
    std::function<void()> call;
    bool passed = false;
  };
  std::vector<Step> all;

  bool IsAlive() const override {  // while anything in it can still move, or it only calls its owner
    bool moves = false;
    for (auto& step : all)
      if (step.motion) {
        if (step.motion->IsAlive()) return true;
        moves = true;
      }
    // Once none of its tweens is alive the sequence counts as dead, even if calls are still to
    // come. An empty one lives as long as its owner.
    return !moves && owner;
  }
  void Seek(float place) override {
    if (place < last_) {
      // Last step first, so that where several tweens move the same thing, the earliest has the
      // final word. Steps not yet reached, or ended by `place`, are left alone. Calls are not made
      // on the way back, only readied for the next time.
      for (size_t i = all.size(); i-- > 0;) {
        Step& step = all[i];
        const float end = step.motion ? step.start + step.motion->Total() : step.start;
        if (step.start > last_ || end <= place) continue;
        if (step.motion) Place(*step.motion, place - step.start);
        step.passed = false;
      }
    } else {
      // One long frame may cover several steps. With steps from 0 to 1 and 1 to 2, going from 0.9
      // to 1.2 puts the first on its end and the second at 0.2.
      for (size_t i = 0; i < all.size(); ++i) {  // by index: a callback may append
        if (all[i].passed || place < all[i].start) continue;
        // Motion and call are copied out of the list, since a callback that appends may move its
        // storage while they are in use.
        if (const auto motion = all[i].motion) {
          all[i].passed = place >= all[i].start + motion->Total() - 1e-5f;
          const bool ended = all[i].passed;
          Place(*motion,
                ended ? motion->Total() : place - all[i].start);  // exactly its end, not a rounded difference
          // Advance() does not run for a tween in a sequence, so its onEnd is called from here,
          // once for every pass over its end.
          if (ended && motion->onEnd && motion->owner) Guarded("tween", motion->onEnd);
        } else {
          all[i].passed = true;
          if (const auto call = all[i].call; owner) Guarded("sequence", call);
        }
        if (over) return;  // a callback killed it
      }
    }
    last_ = place;
  }

 private:
  // `place` counts from the start of the step, delay included. During the delay the object is left
  // alone, unless the motion had already set out: then, going back, it must still be returned to
  // its start.
  static void Place(Motion& motion, float place) {
    if (motion.IsAlive() && (place >= motion.delay || motion.at > 0)) {
      motion.Seek(place >= motion.Total() ? motion.length : std::max(place - motion.delay, 0.f));
      if (motion.onMove && motion.owner) Guarded("tween", motion.onMove);
    }
    motion.at = std::max(place, 0.f);
  }
  // The place of the last Seek(); comparing with it tells forwards from backwards.
  float last_ = 0;
};

Sequence::Sequence(Ref<Entity> owner)
    : Tween([&] {
        auto steps = std::make_shared<Steps>();
        steps->target = steps->owner = owner;
        steps->ease = Ease::linear;
        return steps;
      }()) {}
Steps& Sequence::steps() { return static_cast<Steps&>(*motion_); }
// Starts at the present length, after the longest step and any interval so far: 2 seconds and an
// interval of 1 make the next one start at 3.
Sequence& Sequence::Append(Tween tween) { return Insert(motion_ ? motion_->length : 0, tween); }
// Starts together with the step added last, even if that is a call.
Sequence& Sequence::Join(Tween tween) {
  if (!motion_) return *this;
  return Insert(steps().all.empty() ? 0 : steps().all.back().start, tween);
}
Sequence& Sequence::Insert(float at, Tween tween) {
  if (!motion_ || !tween.motion_) return *this;
  // Makes AdvanceTweens() drop it from the list, so that it is not moved twice.
  tween.motion_->inside = true;
  if (tween.motion_->loops > 1) {  // a sequence moves each of its tweens once
    Log::Warning("a tween with loops inside a sequence runs once: give the loops to the sequence");
  }
  // The total is read now, so a delay has to be set before the tween is put in. A length of 2 with
  // a tween of 3 put in at 1 becomes 4.
  motion_->length = std::max(motion_->length, at + tween.motion_->Total());
  return Put(at, tween.motion_, {});
}
Sequence& Sequence::Interval(float seconds) {
  if (motion_) motion_->length += seconds;
  return *this;
}
Sequence& Sequence::Call(std::function<void()> f) {
  return motion_ ? Put(motion_->length, nullptr, std::move(f)) : *this;
}
Sequence& Sequence::Put(float at, std::shared_ptr<Motion> motion, std::function<void()> f) {
  steps().all.push_back({at, std::move(motion), std::move(f)});
  // Adding to an ended sequence wakes it. Its place and passed steps are kept, so it goes on from
  // where it stopped.
  if (motion_->over) Revive();
  return *this;
}

float Eased(Ease ease, float t) {
  // For inQuad, 0.25 gives 0.125 and 0.75 gives 0.875.
  const auto mirrored = [&](Ease in) {  // in and out: the first half runs in, the second one mirrors it
    return t < 0.5f ? Eased(in, 2 * t) / 2 : 1 - Eased(in, 2 - 2 * t) / 2;
  };
  // The same curve turned round: outCubic at 0.5 is 1 - 0.125 = 0.875. Of each in and out pair one
  // must be written out, or the two would call each other without end.
  const auto reversed = [&](Ease in) { return 1 - Eased(in, 1 - t); };
  constexpr float pi = std::numbers::pi_v<float>;
  switch (ease) {
    case Ease::linear:
      return t;
    case Ease::inSine:
      return 1 - std::cos(t * pi / 2);
    case Ease::outSine:
      return reversed(Ease::inSine);
    case Ease::inOutSine:
      return mirrored(Ease::inSine);
    case Ease::inQuad:
      return t * t;
    case Ease::outQuad:
      return t * (2 - t);
    case Ease::inOutQuad:
      return mirrored(Ease::inQuad);
    case Ease::inCubic:
      return t * t * t;
    case Ease::outCubic:
      return reversed(Ease::inCubic);
    case Ease::inOutCubic:
      return mirrored(Ease::inCubic);
    case Ease::inQuart:
      return t * t * t * t;
    case Ease::outQuart:
      return reversed(Ease::inQuart);
    case Ease::inOutQuart:
      return mirrored(Ease::inQuart);
    case Ease::inCirc:
      return 1 - std::sqrt(std::max(0.f, 1 - t * t));
    case Ease::outCirc:
      return reversed(Ease::inCirc);
    case Ease::inOutCirc:
      return mirrored(Ease::inCirc);
    case Ease::inBack:
      // Dips below 0 first: about -0.088 at 0.5.
      return t * t * (2.70158f * t - 1.70158f);
    case Ease::outBack:
      return reversed(Ease::inBack);
    case Ease::inOutBack:
      return mirrored(Ease::inBack);
    case Ease::inElastic:
      return reversed(Ease::outElastic);
    case Ease::outElastic:
      // The ends are returned as they are, since the formula would give about 1.0005 at 1.
      return t <= 0 || t >= 1 ? t : std::pow(2.f, -10 * t) * std::sin((t - 0.075f) * 2 * pi / 0.3f) + 1;
    case Ease::inOutElastic:
      return mirrored(Ease::inElastic);
    // Four parabolas that meet at height 1. `middle` is the lowest point of a later one, in units
    // of 1 / 2.75, and `rise` its height there: 0.75, 0.9375, then 0.984375.
    case Ease::outBounce: {
      if (t < 1 / 2.75f) return 7.5625f * t * t;
      const float middle = t < 2 / 2.75f ? 1.5f : t < 2.5f / 2.75f ? 2.25f : 2.625f;
      const float rise = t < 2 / 2.75f ? 0.75f : t < 2.5f / 2.75f ? 0.9375f : 0.984375f;
      t -= middle / 2.75f;
      return 7.5625f * t * t + rise;
    }
  }
  return t;
}

}  // namespace engine
