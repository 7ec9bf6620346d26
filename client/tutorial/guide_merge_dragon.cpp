/*
 * Runs one wait that ends by showing the finger on a pair of dragons or on the egg. A wait that is
 * already held isn't started twice, so a hatch or merge stops it first to count from zero again.
 * Stage and guide events stop or begin the same wait. Both kinds of finger movement share one
 * tween, which ClearGuide kills before another target is chosen.
 */
#include "client/tutorial/guide_merge_dragon.h"

#include "client/board/drawer/btn_egg_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/core/game_cfg.h"
#include "client/data/mem_game_define.h"
#include "client/data/mem_guide.h"
#include "client/data/mem_stage_chapter.h"
#include "client/tutorial/guide_targets.h"

namespace VelGame {

// --- the wait ---

void GuideMergeDragon2::OnStarted() {
  closeGuideID = GameCfg::memDefine->GetCloseGuideMergeDragonID();
  BeginOrClose();
}
void GuideMergeDragon2::BeginOrClose() {
  // With a closing id of 14, step 13 still begins the wait, while step 14 or a step without table
  // data hides the whole object.
  if (const auto& step = GuideTargets::Steps(); step.stData && step.nowGuideStepID < closeGuideID)
    return BeginTime();
  StopTime();
  object().Hide();
}
void GuideMergeDragon2::BeginTime() {
  // A hidden object starts no wait, so events that arrive after the closing don't bring the finger
  // back.
  if (object().IsActive() && !co_guideTime_) co_guideTime_ = Start(IE_GuideTime());
}
void GuideMergeDragon2::StopTime() {
  ClearGuide();
  co_guideTime_.Stop();
}

engine::Routine GuideMergeDragon2::IE_GuideTime() {
  co_await engine::Seconds(guideTime);
  ClearGuide();
  // The wait ends here without a finger if another guide is active; a later event has to begin it
  // anew.
  if (GamePlayScene::Instance->IsGuideActive()) co_return;
  if (!PointAtPair()) PointAtEgg();
  co_await engine::NextFrame();
  imageFinger->Show();
}

// --- the finger ---

void GuideMergeDragon2::ClearGuide() {
  move_.Kill();
  imageFinger->Hide();
}
void GuideMergeDragon2::BeginGuide() {
  ClearGuide();
  if (!PointAtPair()) PointAtEgg();
  imageFinger->Show();
}

bool GuideMergeDragon2::PointAtPair() {
  const auto pair = GuideTargets::FindPair(GuideTargets::Dragons().playerLitDragonList);
  const auto from = GuideTargets::Overlay(pair[0]), to = GuideTargets::Overlay(pair[1]);
  // FindPair's two nones end up here as well, as does a dragon without an overlay, and the caller
  // then falls back to the egg.
  if (!from || !to) return false;
  imageFinger->SetScale(1);
  imageFinger->SetWorldPosition(from->object().WorldPosition());
  // Both places are read once, so the finger doesn't follow dragons that move meanwhile.
  move_ = engine::MoveWorldTo(imageFinger, to->object().WorldPosition(), 2).Loops(-1);
  return true;
}
void GuideMergeDragon2::PointAtEgg() {
  imageFinger->SetScale(1.5f);
  imageFinger->SetWorldPosition(GamePlayScene::Instance->btnEgg->imageTouch->object().WorldPosition());
  // Each half-second tap ends by calling this method again, which also reads the egg's place anew.
  move_ = engine::Sequence(this)
              .Append(engine::ScaleTo(imageFinger, 1.8f, 0.25f))
              .Append(engine::ScaleTo(imageFinger, 1.5f, 0.25f))
              .Then(this, [this] { PointAtEgg(); });
}

// --- what has happened ---

void GuideMergeDragon2::OnGamePlayEvent(EEventType type, const GEventArg&) {
  if (type != EEventType::MergeNewPlayerDragon && type != EEventType::HatchNewPlayerDragon) return;
  StopTime();
  BeginTime();
}
void GuideMergeDragon2::OnStageEvent(EEventType type, const GEventArg& arg) {
  // Relies on the order of the enum: whatever lies from NextStage to GoBackFiveStage counts as a
  // change of stage.
  if (type < EEventType::NextStage || type > EEventType::GoBackFiveStage) return;
  const auto* stage = arg.Get<engine::Ref<MemStageChapter>>(0);
  if (stage && *stage && (*stage)->IsBoss())
    StopTime();
  else
    BeginTime();
}
void GuideMergeDragon2::OnGuideEvent(EEventType type, const GEventArg&) {
  const auto& step = GuideTargets::Steps().stData;
  // A forced lesson only stops the wait; the end of its step begins it again or closes the finger.
  if (type == EEventType::BeginGuide && step && step->guaid_type() == Msg::Force) StopTime();
  if (type == EEventType::FinishGuideStep) BeginOrClose();
}

FIELDS(GuideMergeDragon2, guideTime, imageFinger)

}  // namespace VelGame
