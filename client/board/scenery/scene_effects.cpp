/*
 * Fades a curtain, plays lists of effects, fills effect places from templates and starts model
 * movements. The pieces don't call each other; each works on its own objects. The curtain and the
 * effect list each keep one running tween or sequence, which is killed before the next begins, so
 * that two never move the same things.
 */
#include "client/board/scenery/scene_effects.h"

#include "client/board/scene/dragon_map_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scene/panel_sup_dragon_grid_controller.h"
#include "client/data/dragon_system.h"
#include "engine/scene/model.h"

namespace VelGame {

// --- PanelBlockSceneController ---

void PanelBlockSceneController::ClearSeq() {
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
  // Callers have gone through ClearSeq by way of ShowBlockScene or HideBlockScene, so no older
  // fade is running and alpha stands at the opposite end. plays_ has to be set after that, since
  // ClearSeq resets it.
  seq_ = engine::Fade(Group(), alpha, fadeTime);
  plays_ = true;
  return fadeTime;
}
float PanelBlockSceneController::AnimHideBlockScene() {
  ShowBlockScene();
  return FadeTo(0);
}
float PanelBlockSceneController::AnimShowBlockScene() {
  HideBlockScene();
  return FadeTo(1);
}

// --- MergeSupDragonEffectController ---

void MergeSupDragonEffectController::PlayList() {
  seq_.Kill();
  // What a list that was cut short has hidden is no longer active, so it isn't added twice; it is
  // still in hidden_ and comes back at the end of this list.
  for (auto& object : disObjectList)
    if (object && object->ActiveSelf()) {
      hidden_.push_back(object);
      object->Hide();
    }
  allTime = 0;
  seq_ = engine::Sequence(this);
  for (auto& effect : effectObject) {
    const auto object = effect.ani;
    // The black picture takes no time of its own and gets no call that hides it. With effects of 2
    // s, the black one and 1 s, allTime is 3.
    if (sprBlack && object.Get() == &sprBlack->object()) {
      object->Hide();
      seq_.Call([object] { object->Show(); });
      continue;
    }
    seq_.Call([object] { object->Show(); }).Interval(effect.time).Call([object] { object->Hide(); });
    allTime += effect.time;
  }
  // Runs after the last effect. The exchange empties hidden_ first, so the next PlayList starts
  // with an empty list.
  seq_.Call([this] {
    for (auto& object : std::exchange(hidden_, {}))
      if (object) object->Show();
  });
}

// --- ImageRandomDragonController ---

void ImageRandomDragonController::CreateEffect1() {
  // Clearing first keeps at most one copy in this place, however often a button is pressed.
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

engine::Ref<DragonMapController> SupDragonEnterController::CreateDragonMap(int32_t dragonID) {
  const auto map = DragonMapController::Create(dragonID, *DragonSystem::Instance().dragonCtrl->dragonMapRoot);
  map->SetPlayerLayer();
  return map;
}
engine::Routine SupDragonEnterController::IE_CreateDragon(int32_t dragonID, int32_t gridIdx) {
  co_await engine::NextFrame();
  const auto dragon = CreateDragonMap(dragonID);
  dragon->PlaceUnder(engine::Vec2(uiPosTransform->WorldPosition()));
  dragon->PlayFromStart("debut");
  co_await engine::Seconds(6);
  const auto& cells = GamePlayScene::Instance->supDragonGrid->gridList;
  dragon->PlaceUnder(engine::Vec2(cells.at(size_t(gridIdx))->WorldPosition()));
  co_await engine::Seconds(2.3f);
}

void AnimatorRandomBeginFrame::OnStarted() {
  const auto model = object().Find<engine::Model>();
  // A model without that state is left alone.
  if (model && model->HasState(actName)) model->PlayFromAnywhere(actName);
}
void AnimtorPlayActionController::OnEnabled() {
  if (const auto model = object().Find<engine::Model>()) model->Play(stateName);
}

FIELDS(PanelBlockSceneController, fadeTime)
FIELDS(MergeSupDragonEffectController::AniData, ani, time)
FIELDS(MergeSupDragonEffectController, effectObject, sprBlack, disObjectList)
FIELDS(ImageRandomDragonController, effectRoot, randomEffect1, randomEffect2, CreateEffect1, ClearEffect1,
       CreateEffect2, ClearEffect2)
FIELDS(SupDragonEnterController, uiPosTransform)
FIELDS(AnimatorRandomBeginFrame, actName)
FIELDS(AnimtorPlayActionController, stateName)

}  // namespace VelGame
