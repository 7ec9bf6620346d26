// Bars that fill.
#pragma once
#include "engine/ui/ui_tweens.h"

namespace VelGame {

// A bar with the numbers that it stands for. Texts that the settings switch off are hidden.
class ProgressBarController : public engine::Component {
  COMPONENT(ProgressBarController)
 public:
  engine::Ref<engine::Image> imageMask, bar, barBg;
  engine::Ref<engine::Text> textNum, textTitle, textNowNum, textFillAmount;
  std::string strTitle = "标题";
  bool isShowTitle = true, isShowNum = true, isShowNowNum = false, isShowFillAmount = false;
  int32_t MinNum = 0;
  engine::Colour barColor, barBgColor;

  void SetNum(int64_t nowNum, int64_t maxNum);
  void SetNum(int64_t nowNum, int64_t minNum, int64_t maxNum);
  void SetNowNum(int64_t nowNum);  // may lie beyond the end
  void UpdateFillAmount();
  void UpdateTextNum();
  void SetBarColor(engine::Colour color);
  void FillAmount(float amount) { bar->fill = amount; }
  int64_t NowNum() const { return nowNum_; }
  int64_t MaxNum() const { return maxNum_; }

 protected:
  void OnCreated() override;

 private:
  int64_t nowNum_ = 0, maxNum_ = 0;
};

// The level of a dragon or of the school, or how far the game is loaded. When a level was passed, the full
// bar flies off and it fills from the beginning.
class UILevelProgressController : public engine::Component {
  COMPONENT(UILevelProgressController)
 public:
  engine::Ref<engine::Image> imageBar, imageMax;
  engine::Ref<engine::Text> textNum, textMax, textLevel;
  std::string maxAudioClip;  // a sound effect; empty: none

  void SetLevel(int32_t level);
  void MaxLevel(bool isMax);
  void InitProgress(float amount);
  void SetProgress(float amount);
  void PlayMaxTween();

 private:
  engine::Sequence seq_;
};

}  // namespace VelGame
