/*
 * Runs the warning before a boss stage and fills the boss's large bar. Open fades the banner in,
 * holds it, hides it and then tells the stage by an event. The bar works apart from that:
 * SetCurrBoss shows it, OnEnabled hooks it to the running stage and the boss, and their events
 * move or hide it.
 */
#include "client/battle/ui/ui_boss_warning.h"

#include "client/core/sound_effect_controller.h"

namespace VelGame {

using engine::Colour, engine::Ease;

// --- the banner ---

void UIBossWarning::OnStarted() {
  for (auto& text : texts) {
    if (!text) continue;
    text->colour = Colour{1, 0, 0};
    engine::Sequence(text)
        .Append(ColourTo(text, {1, 0.627451f, 0.627451f}, 0.5f).With(Ease::linear))
        .Append(ColourTo(text, {1, 0, 0}, 0.5f).With(Ease::linear))
        .Loops(-1);
  }
}

void UIBossWarning::OnFrame() {
  // Only the fraction of the time counts, so the shift stays between 0 and 1 however long the game
  // runs. Odd stripes get it with the other sign.
  const float run = float(std::fmod(engine::Now().time, 1));  // one picture's width a second
  for (size_t i = 0; i < imageLine.size(); ++i)
    if (imageLine[i]) imageLine[i]->part = engine::Vec4(i % 2 ? run : -run, 0, 12, 1);
}

void UIBossWarning::Open(engine::Ref<MemStageChapter> stage) {
  if (object().IsActive()) return;
  object().Show();
  SoundEffectController::PlaySound(showClip);
  auto& group = object().Need<engine::CanvasGroup>();
  group.alpha = 0;
  // One second of fading and three of waiting make up the four seconds.
  engine::Sequence(this)
      .Append(Fade(engine::Ref<engine::CanvasGroup>(group), 1, 1))
      .Interval(3)
      .Call([this, stage] {
        // Hidden before the event goes out, so that a listener that opens the banner again isn't
        // turned away by the check at the top of Open.
        object().Hide();
        if (stage) stage->SendEvent(EEventType::StageBossWarningEnd, stage);
      });
}

// --- the bar ---

void UIBossBloodProgressbarController::SetCurrBoss(engine::Ref<MemDragonMap> boss) {
  HideBloodProgressBar();  // lets go of the last one
  // Must be set between hiding and showing: OnEnabled runs on the showing and listens to whichever
  // boss stands here.
  bossDragonMap_ = boss;
  ResetProgress();
  ShowBloodProgressBar();
}
void UIBossBloodProgressbarController::ResetProgress() {
  left_.Kill();
  right_.Kill();
  mProgressBarLeft->fill = mProgressBarRight->fill = 1;
}
void UIBossBloodProgressbarController::SetProgress(float amount) {
  // Both old tweens must end first, or they would go on writing to the same fills as the new ones.
  left_.Kill();
  right_.Kill();
  left_ = FillTo(mProgressBarLeft, amount, 0.25f);
  right_ = FillTo(mProgressBarRight, amount, 0.25f);
}

void UIBossBloodProgressbarController::OnEnabled() {
  stage_ = MemStageChapter::running;
  if (stage_) stage_->ListenWhileEnabled(this, &UIBossBloodProgressbarController::OnStageEvent);
  if (bossDragonMap_)
    bossDragonMap_->ListenWhileEnabled(this, &UIBossBloodProgressbarController::OnBossEvent);
}

void UIBossBloodProgressbarController::OnStageEvent(EEventType type, const GEventArg&) {
  if (type == EEventType::StageOver) HideBloodProgressBar();
}
void UIBossBloodProgressbarController::OnBossEvent(EEventType type, const GEventArg& arg) {
  const auto* hp = arg.Get<int64_t>(0);
  if (type != EEventType::UpdateHp || !hp) return;
  const int64_t most = bossDragonMap_->nowMaxHp;
  // Dividing as doubles keeps large values of life from being cut to whole numbers: 250 of 1000
  // gives 0.25 on both halves.
  if (most > 0) SetProgress(float(double(*hp) / double(most)));
  if (most <= 0 || *hp <= 0) HideBloodProgressBar();
}

FIELDS(UIBossWarning, imageLine, showClip, texts)
FIELDS(UIBossBloodProgressbarController, mProgressBarLeft, mProgressBarRight)

}  // namespace VelGame
