/*
 * Darkens the screen through materials that are told where the holes are, and animates the hint
 * and finger on top. The mask with many holes eases each radius and rebuilds its list every frame
 * from the targets that still exist. The mask with one hole measures its picture once and then
 * only closes in on it. The looping finger and circle movements call their own method when they
 * end, so they go on until their sequence is killed.
 */
#include "client/tutorial/mask_overlays.h"

#include "client/core/lang_system.h"
#include "client/tutorial/event_permeate.h"
#include "client/ui/ui_system.h"
#include "engine/scene/camera.h"
#include "engine/scene/display.h"
#include "engine/scene/material.h"

namespace VelGame {

using engine::Vec2;
using engine::Vec3;
using Overlay = UIGuideMoreMaskController;

// Converts lengths in canvas units to the world units in which positions are given; without a
// canvas the two count as equal.
static float CanvasScale() {
  const auto canvas = UISystem::Instance().UICanvas;
  return canvas ? canvas->Scale().x : 1;
}

// --- any number of holes ---

Overlay::Item& Overlay::Item::Init() {
  nowRadius = CanvasScale() * 10000;
  return *this;
}
Vec3 Overlay::Item::GetScreenPosition(const engine::Camera& camera) const {
  return camera.WorldToScreen(target->WorldPosition());
}

void Overlay::AddHole(engine::Ref<engine::Object> target, float radius) {
  if (!target) return;
  Item& hole = items.emplace_back().Init();
  hole.target = target;
  hole.radius = radius;
}

void Overlay::OnEnabled() {
  // The material is made once and kept over later enablings.
  if (!material_) material_ = std::make_shared<engine::Material>("Gloam/DarkEffect2");
  material_->Set("_DarkColor", darkColor.WithAlpha(0));  // until there is a hole
  object().Need<engine::Image>().material = material_;
  // Every hole starts wide again, so the dark closes in each time the mask is shown.
  for (Item& hole : items) hole.Init();
  ShowTween();
}

void Overlay::OnFrame() {
  itemDatas_.clear();
  for (Item& hole : items) {
    if (!hole.target) continue;  // merged away
    // Goes a fifth of the remaining way per frame: from 100 towards 20 it reaches 84, then 71.2.
    hole.nowRadius = engine::Mix(hole.nowRadius, hole.radius, 0.2f);
    itemDatas_.emplace_back(Vec2(hole.target->WorldPosition()), hole.nowRadius * CanvasScale(), 0);
  }
  // While no target lives the material stays as it was, which keeps the dark clear until the first
  // hole comes.
  if (itemDatas_.empty()) return;
  material_->Set("_SmoothLength", smoothLength);
  material_->Set("_DarkColor", darkColor);
  material_->Set("_ItemCnt", int(itemDatas_.size()));
  material_->Set("_Item", itemDatas_);
  // This is the first hole whose target still exists, so finger and mark pass to the next one when
  // a target vanishes.
  const Vec3 first(Vec2(itemDatas_[0]), 0);
  if (imageMark) imageMark->SetWorldPosition(first);
  if (updateFingerPos && imageFinger) imageFinger->object().SetWorldPosition(first);
}

void Overlay::ResetEvent() {
  const auto permeate = object().Find<EventPermeate>();
  // Without an EventPermeate the hint isn't replayed either.
  if (!permeate) return;
  permeate->targets.clear();
  for (const Item& hole : items) permeate->targets.push_back(hole.target);
  ShowTween();
}

void Overlay::ShowHint(const std::string& textKey, bool withFinger) {
  textInfo->text = TableText(textKey);
  ShowFingerAndMark(withFinger);
}
void Overlay::ShowFingerAndMark(bool on) {
  imageFinger->object().SetActive(on);
  if (imageMark) imageMark->SetActive(on);
}

void Overlay::ShowTween() {
  // Both enabling and ResetEvent come here, perhaps halfway through an earlier showing, so that
  // one is killed before the start values are set. The hint grows from 0.25 to 0.75 seconds and
  // the finger has faded in after one second.
  seqShow_.Kill();
  imageFinger->SetAlpha(0);
  panelInfo->SetScale(0.5f);
  panelInfo->Need<engine::CanvasGroup>().alpha = 0;
  seqShow_ = engine::Sequence(this);
  seqShow_.Interval(0.25f)
      .Append(engine::ScaleTo(panelInfo, 1.f, 0.5f))
      .Join(engine::Fade(panelInfo, 1, 0.5f))
      .Append(engine::Fade(imageFinger, 1, 0.25f));
}

void Overlay::PlayFingerMove() {
  // The places are fixed for one round; the next round collects them again and so takes in targets
  // that have moved or gone.
  std::vector<Vec3> places;
  for (const Item& hole : items)
    if (hole.target) places.push_back(hole.target->WorldPosition());
  if (places.size() < 2) return;
  StopFinger();
  engine::Object& finger = imageFinger->object();
  finger.SetWorldPosition(places[0]);
  seqFinger_ = engine::Sequence(this);
  for (size_t i = 1; i < places.size(); ++i)
    seqFinger_.Interval(0.5f)
        .Call([this] { updateFingerPos = false; })
        .Append(engine::MoveWorldTo(finger, places[i], 1).With(engine::Ease::outQuad));
  seqFinger_.Interval(1).Then(this, [this] { PlayFingerMove(); });
}
void Overlay::StopFinger() {
  seqFinger_.Kill();
  updateFingerPos = true;
}

void GuideFixPanelTextPos::OnFrame() {
  const float finger = fingerObject->WorldPosition().y, height = panelText->rect()->Height() * CanvasScale();
  Vec3 place = panelText->WorldPosition();
  // On a screen 800 high, with a hint 100 high, a finger at 300 puts the hint at 400 and a finger
  // at 600 puts it at 500.
  place.y = finger > std::floor(engine::Display::size.y / 2) ? finger - height : finger + height;
  panelText->SetWorldPosition(place);
}

// --- one hole ---

Vec2 UIGuideMaskController::WordToCanvasPos(const engine::Canvas& canvas, Vec3 world) {
  return canvas.rect().ToLocalPoint(Vec2(world));
}

void UIGuideMaskController::OnStarted() {
  const auto canvas = object().FindAbove<engine::Canvas>();
  // Leaving here means there is no material, and OnFrame then does nothing.
  if (!target || !canvas) return;
  object().Need<EventPermeate>().targets.push_back(target->object());
  const auto corners = target->rect().WorldCorners();
  const Vec2 low = WordToCanvasPos(*canvas, corners[0]), high = WordToCanvasPos(*canvas, corners[2]);
  const Vec2 centre = (low + high) / 2.f;
  // Half the diagonal is the radius that just encloses the picture: one of 60 by 80 gives 50.
  diameter_ = glm::distance(low, high) / 2;
  // The hole begins at the distance to the farthest corner of the canvas, so nothing is dark at
  // first.
  for (const Vec3& corner : canvas->rect().WorldCorners())
    current_ = std::max(current_, glm::distance(centre, WordToCanvasPos(*canvas, corner)));
  material_ = std::make_shared<engine::Material>("Gloam/DarkHole");
  // The centre is set only here, so the hole doesn't follow a picture that moves later.
  material_->Set("_Center", engine::Vec4(centre, 0, 0));
  material_->Set("_Silder", current_);
  object().Need<engine::Image>().material = material_;
}

// A spring that is damped just enough never to swing.
void UIGuideMaskController::OnFrame() {
  if (!material_) return;
  constexpr float smoothTime = 0.3f, stiffness = 2 / smoothTime;
  const float delta = engine::Now().delta, decay = std::exp(-stiffness * delta);
  // This is the exact solution for the elapsed time rather than a small step, so a long frame
  // doesn't upset it. From rest and 300 away, 0.3 seconds give a pull of 600 and a decay of about
  // 0.135, which leaves about 122.
  const float away = current_ - diameter_, pull = (velocity_ + stiffness * away) * delta;
  velocity_ = (velocity_ - stiffness * pull) * decay;
  current_ = diameter_ + (away + pull) * decay;
  material_->Set("_Silder", current_);
}

// --- the tapping finger ---

void GuideCircleTween::OnEnabled() {
  if (isPlayCircle) PlayCircleTween();
  if (isPlayFinger) PlayFingerTween();
}
void GuideCircleTween::OnDisabled() {
  // Both movements renew themselves, so they have to be killed here; enabling starts them from the
  // beginning.
  circles_.Kill();
  finger_.Kill();
}

void GuideCircleTween::PlayCircleTween() {
  if (imageCircle.size() < 2) return engine::Log::Error(object().Path() + " needs two circles");
  engine::Sequence cycle(this);
  for (size_t i = 0; i < 2; ++i) {
    const auto circle = imageCircle[i];
    // The last cycle left the circle large and transparent, so everything is reset before it is
    // shown again.
    circle->object().Hide();
    circle->object().SetPosition(Vec3(0));
    circle->object().SetScale(beginScale);
    circle->colour = engine::Colour{1, 1, 1, 1};
    // With the default times the first circle spreads until 0.5 seconds, a gap of 0.5 + 0.25
    // follows, and the second spreads from 1.25 to 1.75, when the cycle starts over.
    if (i == 1) cycle.Interval(timeScale2 + timeScale / 2);
    cycle.Call([circle] { circle->object().Show(); })
        .Append(engine::ScaleTo(circle->object(), endScale, timeScale))
        .Join(engine::Fade(circle, 0, timeScale));
  }
  circles_ = cycle.Then(this, [this] { PlayCircleTween(); });
}

void GuideCircleTween::PlayFingerTween() {
  engine::Object& finger = imageFinger->object();
  finger.SetScale(beginScale2);
  // Growing and shrinking take half of timeScale2 each, so that is the length of a whole tap.
  finger_ = engine::Sequence(this)
                .Append(engine::ScaleTo(finger, endScale2, timeScale2 / 2))
                .Append(engine::ScaleTo(finger, beginScale2, timeScale2 / 2))
                .Then(this, [this] { PlayFingerTween(); });
}

FIELDS(UIGuideMoreMaskController::Item, target, radius)
FIELDS(UIGuideMoreMaskController, smoothLength, darkColor, items, imageMark, panelInfo, imageFinger, textInfo,
       updateFingerPos)
FIELDS(GuideFixPanelTextPos, fingerObject, panelText)
FIELDS(UIGuideMaskController, target)
FIELDS(GuideCircleTween, beginScale, endScale, timeScale, beginScale2, endScale2, timeScale2, imageFinger,
       imageCircle, isPlayCircle, isPlayFinger)

}  // namespace VelGame
