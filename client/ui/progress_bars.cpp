/*
 * Draws amounts as filled bars, in two independent ways. ProgressBarController keeps a number and
 * its maximum, and each SetNum ends in SetNowNum, which redraws the bar at once and then the
 * texts. UILevelProgressController keeps no number: it compares a new amount with the fill on
 * screen and animates towards it.
 */
#include "client/ui/progress_bars.h"

#include "client/core/sound_effect_controller.h"
#include "engine/system/text_format.h"

namespace VelGame {

// --- ProgressBarController ---

void ProgressBarController::OnCreated() {
  const auto show = [](engine::Ref<engine::Text> text, bool on) {
    if (text) text->object().SetActive(on);
  };
  show(textNum, isShowNum);
  show(textTitle, isShowTitle);
  show(textNowNum, isShowNowNum);
  show(textFillAmount, isShowFillAmount);
  if (textTitle) textTitle->text = strTitle;
  SetBarColor(barColor);
  if (imageMask) imageMask->colour = barColor;
  if (barBg) barBg->colour = barBgColor;
}
void ProgressBarController::SetBarColor(engine::Colour color) { bar->colour = barColor = color; }

void ProgressBarController::SetNum(int64_t nowNum, int64_t maxNum) {
  // The maximum has to be in place first, because SetNowNum already draws with it.
  maxNum_ = maxNum;
  SetNowNum(std::min(nowNum, maxNum));
}
void ProgressBarController::SetNum(int64_t nowNum, int64_t minNum, int64_t maxNum) {
  // The lower bound is itself held to the maximum: with 5, 20 and 10 it becomes 10, and so does
  // the number.
  SetNum(std::max(nowNum, std::min(minNum, maxNum)), maxNum);
}
void ProgressBarController::SetNowNum(int64_t nowNum) {
  nowNum_ = nowNum;
  UpdateFillAmount();
  UpdateTextNum();
}
void ProgressBarController::UpdateFillAmount() {
  const int64_t range = maxNum_ - MinNum;
  // An empty range gives 0 instead of a division by zero. With MinNum 0, 120 of 100 gives 1.2,
  // which is clamped to a full bar, while the text still says 120/100.
  const double fill = maxNum_ && range ? double(nowNum_) / double(range) : 0;
  bar->fill = float(std::clamp(fill, 0., 1.));
}
void ProgressBarController::UpdateTextNum() {
  if (textNum && isShowNum) textNum->text = engine::Format("{0}/{1}", nowNum_, maxNum_);
  if (textNowNum && isShowNowNum) textNowNum->text = std::to_string(nowNum_);
  if (textFillAmount && isShowFillAmount) {
    // Taken from the bar, so UpdateFillAmount must run before. The fraction is cut off, 45.6
    // showing as 45%, but above 99 it reads 100%.
    const float percent = *bar->fill * 100;
    textFillAmount->text = engine::Format("{0}%", percent > 99 ? 100 : int32_t(percent));
  }
}

// --- UILevelProgressController ---

void UILevelProgressController::SetLevel(int32_t level) {
  if (textNum) textNum->text = std::to_string(level);
}
void UILevelProgressController::MaxLevel(bool isMax) {
  if (textMax) textMax->object().SetActive(isMax);
  if (imageMax) imageMax->object().SetActive(isMax);
  if (textNum) textNum->object().SetActive(!isMax);
}

void UILevelProgressController::InitProgress(float amount) {
  if (!seq_) seq_ = engine::Sequence(this);
  // Appended, so that a fill asked for while another runs waits its turn.
  seq_.Append(engine::FillTo(imageBar, amount, 0.25f));
}
void UILevelProgressController::SetProgress(float amount) {
  // An amount that is not above the present fill means that a level was passed: from 0.8 to 0.3
  // the full bar flies off, from 0.3 to 0.8 it does not.
  if (amount <= *imageBar->fill) PlayMaxTween();
  InitProgress(amount);
}
void UILevelProgressController::PlayMaxTween() {
  const auto full = engine::Clone(imageBar, *imageBar->object().Parent());
  full->fill = 1;
  const engine::Ref<engine::Object> object = full->object();
  // The copy has a sequence of its own, so the flight does not hold up seq_, and it destroys
  // itself at the end.
  engine::Sequence(object)
      .Append(engine::ScaleTo(object, 1.75f, 0.5f))
      .Join(engine::Fade(engine::Ref<engine::Graphic>(full), 0, 0.5f))
      .Call([object] { engine::Destroy(object); });
  if (!maxAudioClip.empty()) SoundEffectController::PlaySound(maxAudioClip);
}

FIELDS(ProgressBarController, imageMask, bar, barBg, textNum, textTitle, textNowNum, textFillAmount, strTitle,
       isShowTitle, isShowNum, isShowNowNum, isShowFillAmount, MinNum, barColor, barBgColor)
FIELDS(UILevelProgressController, imageBar, imageMax, textNum, textMax, textLevel, maxAudioClip)

}  // namespace VelGame
