/*
 * Darkens the scene in two ways and draws a badge. The veil fades its alpha in and out through a
 * single tween, while DarkEffect gives its camera a filter and works out the circles to spare anew
 * on each late frame. The badge builds its pictures once, when it starts.
 */
#include "client/board/boosters/dark_filter_controller.h"

#include "engine/scene/display.h"
#include "engine/ui/graphic.h"

namespace VelGame {

static constexpr float darkness = 0.7f;

engine::Tween DarkFilterController::FadeTo(float alpha) {
  drakBgAlphaTweener_.Kill();
  // The time follows the distance left: a full fade of 0.7 takes 0.8 seconds, and one turned back
  // at 0.35 takes 0.4.
  const float seconds = std::abs(alpha - darkFilter->colour.a) / darkness * 0.8f;
  return drakBgAlphaTweener_ = engine::Change<float>(
             darkFilter->object(), [veil = darkFilter] { return veil->colour.a; },
             [veil = darkFilter](float a) { veil->colour.a = a; }, alpha, seconds);
}
void DarkFilterController::StartDarken() {
  shown_ = true;
  object().Show();
  FadeTo(darkness).With(engine::Ease::outCubic);
}
void DarkFilterController::StopDraken() {
  shown_ = false;
  FadeTo(0).With(engine::Ease::inCubic).Then(this, [this] { object().Hide(); });
}

void DarkEffect::OnEnabled() {
  mainCamera_ = object().Find<engine::Camera>();
  mainMaterial_ = std::make_shared<engine::Material>("Gloam/DarkEffect");
}
void DarkEffect::OnDisabled() {
  // A different filter that was put on the camera meanwhile is left alone.
  if (mainCamera_ && mainCamera_->filter == mainMaterial_) mainCamera_->filter = nullptr;
}
void DarkEffect::OnLateFrame() {
  if (!mainCamera_) return;
  std::vector<engine::Vec4> circles;
  for (auto& item : items) {
    const auto point =
        item.target ? mainCamera_->WorldToScreen(item.target->WorldPosition()) : engine::Vec3(0);
    // The y axis is turned over: on a screen 1000 pixels high, 300 becomes 700.
    circles.emplace_back(point.x, engine::Display::size.y - point.y, item.radius, 0);
  }
  mainCamera_->filter = mainMaterial_;  // a camera has one filter, and the darkness comes before any other
  auto& material = *mainMaterial_;
  material.Set("_SmoothLength", smoothLength);
  material.Set("_DarkColor", darkColor);
  // The count must be read before the next line moves the vector away.
  material.Set("_ItemCnt", int(circles.size()));
  material.Set("_Item", std::move(circles));
}

void SmallDragonLockIndicator::OnStarted() {
  for (const auto& picture : {mIndicatorBg, mIndicator}) {
    auto& image = object().AddChild("Image").Add<engine::Image>();
    image.sprite = picture;
    image.takesHits = false;
    image.SetNativeSize();
  }
}

FIELDS(DarkFilterController, darkFilter)
FIELDS(DarkEffect::Item, target, radius)
FIELDS(DarkEffect, smoothLength, darkColor, items)
FIELDS(SmallDragonLockIndicator, mIndicatorBg, mIndicator)

}  // namespace VelGame
