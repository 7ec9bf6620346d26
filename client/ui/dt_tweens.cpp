/*
 * Builds small animations for interface objects, such as fades, zooms, swings and shakes.
 * Durations and targets are taken when a sequence is built, so later changes wait for the next
 * run. Components that keep their sequence in seq_ kill the old one first or refuse to start a
 * second; the others let it run by itself. Several hand the sequence back, so a caller can append
 * a step.
 */
#include "client/ui/dt_tweens.h"

#define GLM_ENABLE_EXPERIMENTAL
#include <glm/gtx/euler_angles.hpp>

#include "engine/system/random.h"

namespace VelGame {

using engine::Ease;
using engine::Ref;
using engine::Sequence;
using engine::Vec3;

// About its own axes: those turn with it.
static void Turn(engine::Object& object, Vec3 angles) {
  // The rightmost factor acts first, so this turns about z, then x, then y.
  const auto turned = [](Vec3 degrees) {
    return glm::eulerAngleYXZ(glm::radians(degrees.y), glm::radians(degrees.x), glm::radians(degrees.z));
  };
  const Vec3 now = object.Rotation();
  // A further turn about z merges with the one already there: 350 and 20 simply become 370.
  if (angles.x == 0 && angles.y == 0) return object.SetRotation(now + angles);  // z is turned first anyway
  Vec3 result;
  // The new turn stands on the right; on the left it would act about the parent's axes.
  glm::extractEulerAngleYXZ(turned(now) * turned(angles), result.y, result.x, result.z);
  object.SetRotation(glm::degrees(result));
}

// The speed is added whole in each frame: a z of 2 makes 120 degrees a second at 60 frames.
void DTRotation::OnFrame() { Turn(object(), speed); }

// A round ends on rotateEnd, which the first Turn() also gives an object that began unturned, so
// the loop joins without a jump.
void DTBox::OnStarted() {
  Turn(object(), rotateEnd);
  Sequence(this)
      .Append(engine::RotateTo(object(), -rotateEnd, time))
      .Append(engine::RotateTo(object(), rotateEnd, time))
      .Loops(-1);
}

// Starts afresh from beginAlpha even when a fade is running. A step whose time is 0 is left out:
// times of 0.5, 2 and 0.5 take 3 seconds, and without the fade in the object stays at beginAlpha
// while it shows.
Sequence DTFade::PlayTween() {
  group_ = object().Need<engine::CanvasGroup>();
  seq_.Kill();
  seq_ = Sequence(this);
  isSet_ = true;
  group_->alpha = beginAlpha;
  if (fadeInTime > 0) seq_.Append(engine::Fade(group_, endAlpha, fadeInTime));
  if (showTime > 0) seq_.Interval(showTime);
  if (fadeOutTime > 0) seq_.Append(engine::Fade(group_, 0, fadeOutTime));
  if (isDestory) seq_.Call([this] { engine::Destroy(object()); });
  if (isLoop) seq_.Loops(-1);
  return seq_;
}
void DTFade::Kill() {
  seq_.Kill();
  isSet_ = false;
  if (group_) group_->alpha = beginAlpha;
}
void DTFade::OnEnabled() {
  if (playEnable) PlayTween();
}
void DTFade::OnStarted() {
  if (playStart) PlayTween();
}
void DTFade::OnDisabled() {
  // Unlike Kill(), this leaves the alpha where it was; the next PlayTween() sets it.
  seq_.Kill();
  isSet_ = false;
}

// Repeats by calling itself at the end. The sequence has to run on while the object is hidden,
// since its own step shows it again. With alphas of 1 and 0, the zoom fades to 0.5 and the step
// after it to 0.
void DTFadeZoom::PlayTween() {
  auto& group = object().Need<engine::CanvasGroup>();
  object().Hide();
  seq_.Kill();
  seq_ = Sequence(this);
  seq_.Interval(beginWaitTime)
      .Call([this] {
        // Set while still hidden, so the end state of the last round does not flash up.
        object().SetScale(beginScale);
        object().Find<engine::CanvasGroup>()->alpha = beginAlpha;
        object().Show();
      })
      .Append(engine::ScaleTo(object(), endScale, timeTween))
      .Join(engine::Fade(Ref<engine::CanvasGroup>(group), (beginAlpha - endAlpha) * 0.5f, timeTween))
      .Append(engine::Fade(Ref<engine::CanvasGroup>(group), endAlpha, timeTween))
      .Interval(endWaitTime)
      .Call([this] { PlayTween(); });
}

Sequence DTHitNum::PlayTween() {
  const Ref<engine::CanvasGroup> group = object().Need<engine::CanvasGroup>();
  seq_.Kill();
  group->alpha = 0;
  seq_ = Sequence(this);
  // Runs on unscaled time, so slowing or halting the game's time does not hold it up.
  seq_.Unscaled();
  seq_.Append(engine::Fade(group, 1, fadeTime))
      .Join(engine::ScaleTo(object(), 0.5f, scaleTime))
      .Join(engine::MoveBy(object(), {0, 25, 0}, moveTime))
      .Append(engine::Fade(group, 0, fadeTime * 0.5f))
      .Call([this] {
        if (autoDestory) engine::Destroy(object());
      });
  return seq_;
}
void DTHitNum::OnStarted() {
  if (startPlay) PlayTween();
}

void DTPopIcon::OnStarted() { Start(Begin()); }
engine::Routine DTPopIcon::Begin() {
  co_await engine::Seconds(engine::Random::Shared().Float(0.1f, 0.5f));
  PlayTween();
}
// The scale to settle on is read here, before the shaking begins, so the rounds do not drift away
// from it.
void DTPopIcon::PlayTween() {
  Sequence(this)
      .Append(engine::ShakeScale(object(), 1, Vec3(0.25f)))
      .Append(engine::ScaleTo(object(), object().Scale(), 0.25f))
      .Interval(2)
      .Loops(-1);
}

Sequence DTScaleZoom::PlayTween() {
  // This is the size it comes back to, so the object should be at rest when the call comes.
  const Vec3 scale = object().Scale();
  seq_.Kill();
  seq_ = Sequence(this);
  seq_.Append(engine::ScaleTo(object(), Vec3(scale.x * scaleValue, scale.y * scaleValue, 0), zoomInTime));
  if (zoomWaitTime > 0) seq_.Interval(zoomWaitTime);
  seq_.Append(engine::ScaleTo(object(), scale, zoomOutTime));
  if (isLoop) seq_.Loops(-1);
  return seq_;
}
void DTScaleZoom::OnStarted() {
  if (isPlayStart) PlayTween();
}

Sequence DTScrollNum::SetNum(float from, float to) {
  seq_.Kill();
  toNum_ = to;
  const Ref<engine::Text> text = object().Find<engine::Text>();
  object().SetScale(1);
  seq_ = Sequence(this);
  // The count is joined to the shrinking: with tweenTime 1 the object grows until 0.25 and shrinks
  // until 1, while the count runs from 0.25 to 1.25. Fractions are rounded down, so 9.7 shows 9.
  seq_.Append(engine::ScaleTo(object(), Vec3(1.5f, 1.5f, 1), tweenTime * 0.25f))
      .Append(engine::ScaleTo(object(), 1, tweenTime * 0.75f))
      .Join(engine::Count(text, from, to, tweenTime,
                          [text](float value) { text->text = std::to_string(int64_t(std::floor(value))); }));
  return seq_;
}

void DTShake::PlayTween() {
  // While seq_ still holds a shake, a further call changes nothing.
  if (!object().rect() || seq_) return;
  const auto turn = [&](float angle) { return engine::RotateTo(object(), Vec3(0, 0, angle), time * 0.25f); };
  seq_ = Sequence(this);
  seq_.Append(turn(-2)).Append(turn(0)).Append(turn(2)).Append(turn(0)).Loops(loop);
  // A shake that is cut off would otherwise leave a tilt; the object is taken to rest at 0.
  seq_.OnKill(this, [this] { object().SetRotation(Vec3(0)); });
}

Sequence DTStarFade::PlayTween() {
  auto& random = engine::Random::Shared();
  Sequence seq(this);
  seq.Interval(random.Float(0, 0.25f))
      .Append(engine::MoveBy(object(), Vec3(float(random.Int(-2, 2)), -100, 0), 1).With(Ease::inQuad))
      .Join(engine::RotateBy(object(), Vec3(0, 0, float(random.Int(-100, 100))), 1))
      .Join(engine::Fade(Ref<engine::Graphic>(object().Find<engine::Image>()), 0, 1).After(0.25f));
  if (isDel) seq.Call([this] { engine::Destroy(object()); });
  return seq;
}

Sequence DTStarShake::PlayTween() {
  const auto image = object().Find<engine::Image>();
  image->SetAlpha(0);
  object().SetScale(maxScale);
  Sequence seq(this);
  seq.Append(engine::Fade(Ref<engine::Graphic>(image), 1, 0.25f))
      .Append(engine::ScaleTo(object(), 1, 0.5f).With(Ease::inOutQuart));
  // Comes after the star has shrunk to its size; without a shakeObject the sequence ends there.
  if (shakeObject) seq.Append(engine::ShakePosition(shakeObject, 0.5f, Vec3(10)));
  return seq;
}

Sequence DTSwing::PlayTween() {
  const auto turn = [&](int32_t angle) {
    return engine::RotateTo(object(), Vec3(0, 0, float(angle)), swingTime);
  };
  seq_.Kill();
  seq_ = Sequence(this);
  // The third turn starts where the second ended, so it is a pause on that side. An angle of 10
  // gives 10, -10, a hold, then 10, where the object stays.
  seq_.Append(turn(swingAngle)).Append(turn(-swingAngle)).Append(turn(-swingAngle)).Append(turn(swingAngle));
  return seq_;
}
void DTSwing::OnEnabled() {
  if (playEnable) PlayTween();
}
void DTSwing::OnStarted() {
  if (playStart) PlayTween();
}

void DTDrift::OnStarted() {
  // The two moves are relative and cancel out, so each round starts from the same place.
  Sequence(this)
      .Append(engine::MoveBy(object(), way, time).With(Ease::inOutSine))
      .Append(engine::MoveBy(object(), -way, time).With(Ease::inOutSine))
      .Loops(-1);
}

void DTTipsArrow::PlayTween() {
  // The rise, the wait and the quicker drop make a round of one second that ends where it began.
  Sequence(this)
      .Append(engine::MoveBy(object(), {0, 15, 0}, 0.5f))
      .Interval(0.25f)
      .Append(engine::MoveBy(object(), {0, -15, 0}, 0.25f))
      .Loops(-1);
}

FIELDS(DTBox, rotateEnd, time)
FIELDS(DTFade, fadeInTime, showTime, fadeOutTime, beginAlpha, endAlpha, isDestory, playStart, playEnable,
       isLoop)
FIELDS(DTFadeZoom, beginScale, endScale, beginAlpha, endAlpha, timeTween, beginWaitTime, endWaitTime)
FIELDS(DTHitNum, fadeTime, scaleTime, moveTime, startPlay, autoDestory)
FIELDS(DTPopIcon)
FIELDS(DTRotation, speed)
FIELDS(DTScaleZoom, scaleValue, zoomInTime, zoomWaitTime, zoomOutTime, isPlayStart, isLoop)
FIELDS(DTScrollNum, tweenTime)
FIELDS(DTShake, time, loop)
FIELDS(DTStarFade, isDel)
FIELDS(DTStarShake, maxScale, shakeObject)
FIELDS(DTSwing, swingAngle, swingTime, playStart, playEnable)
FIELDS(DTDrift, way, time)
FIELDS(DTTipsArrow)

}  // namespace VelGame
