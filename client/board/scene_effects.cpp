/*
 * Plays short effects around the board: a panel that fades in or out, a series of merge effects,
 * clones of two effect templates, and model animations that begin with their object. The fades and
 * the merge series run as sequences, and starting one anew first ends the one before, so that two
 * don't work on the same objects.
 */
#include "client/board/scene_effects.h"

#include "engine/scene/model.h"

namespace VelGame {

// --- PanelBlockSceneController ---

void PanelBlockSceneController::ClearSeq() {
  // A fade still running would overwrite the alpha that the callers set next.
  seq_.Kill();
  plays_ = false;
}
void PanelBlockSceneController::ShowBlockScene() {
  ClearSeq();
  Group()->alpha = 1;
}
void PanelBlockSceneController::HideBlockScene() {
  ClearSeq();
  Group()->alpha = 0;
}
float PanelBlockSceneController::FadeTo(float alpha) {
  seq_ = engine::Fade(Group(), alpha, fadeTime);
  plays_ = true;
  // Tells the caller how long the fade takes.
  return fadeTime;
}
float PanelBlockSceneController::AnimHideBlockScene() {
  // Starts from full alpha, even when an earlier fade was broken off halfway.
  ShowBlockScene();
  return FadeTo(0);
}
float PanelBlockSceneController::AnimShowBlockScene() {
  HideBlockScene();
  return FadeTo(1);
}

// --- MergeSupDragonEffectController ---

void MergeSupDragonEffectController::PlayList() {
  seq_.Complete();  // what it has hidden comes back first
  std::vector<engine::Ref<engine::Object>> hidden;
  // Objects that are already hidden are not noted, so the end of the series doesn't show them by
  // mistake.
  for (auto& object : disObjectList)
    if (object && object->ActiveSelf()) {
      hidden.push_back(object);
      object->Hide();
    }
  allTime = 0;
  seq_ = engine::Sequence(this);
  for (auto& effect : effectObject) {
    const auto object = effect.ani;
    // The black picture appears at its turn, stays and takes no time: effects of 0.5 and 1 around
    // it give an allTime of 1.5.
    if (sprBlack && object.Get() == &sprBlack->object()) {
      object->Hide();
      seq_.Call([object] { object->Show(); });
      continue;
    }
    seq_.Call([object] { object->Show(); }).Interval(effect.time).Call([object] { object->Hide(); });
    allTime += effect.time;
  }
  // The list is copied into the call, which runs long after this method has returned; an object
  // may be gone by then, hence the check.
  seq_.Call([hidden] {
    for (auto& object : hidden)
      if (object) object->Show();
  });
}

// --- ImageRandomDragonController ---

void ImageRandomDragonController::CreateEffect1() {
  ClearEffect1();
  nowEffect1_ = engine::Clone(*randomEffect1, *effectRoot);
  nowEffect1_->Show();
}
void ImageRandomDragonController::CreateEffect2() {
  ClearEffect2();
  nowEffect2_ = engine::Clone(*randomEffect2, *effectRoot);
  nowEffect2_->Show();
}

// --- models ---

void AnimatorRandomBeginFrame::OnStarted() {
  const auto model = object().Find<engine::Model>();
  // A model without this state is left as it is.
  if (model && model->HasState(actName)) model->PlayFromAnywhere(actName);
}
void AnimtorPlayActionController::OnEnabled() {
  // Plays at each enabling, not just at the first start.
  if (const auto model = object().Find<engine::Model>()) model->Play(stateName);
}

FIELDS(PanelBlockSceneController, fadeTime)
FIELDS(AniData, ani, time)
FIELDS(MergeSupDragonEffectController, effectObject, sprBlack, disObjectList)
FIELDS(ImageRandomDragonController, effectRoot, randomEffect1, randomEffect2)
FIELDS(AnimatorRandomBeginFrame, actName)
FIELDS(AnimtorPlayActionController, stateName)

}  // namespace VelGame
