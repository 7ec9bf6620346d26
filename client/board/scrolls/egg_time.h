// The nest: the stock of eggs, which fills up by itself.
#pragma once
#include "client/core/mem_table.h"
#include "client/ui/dialog.h"
#include "client/ui/progress_bars.h"

namespace VelGame {

// Shows the stock and the seconds to the next egg; while it is held, also the time until the nest is full.
class PanelEggTime : public engine::Component {
  COMPONENT(PanelEggTime)
 public:
  engine::Ref<ProgressBarController> barEggTime;
  engine::Ref<engine::Text> textNowNum, textMaxNum, textChangeNum, textTime, textLeftTime;
  engine::Ref<TouchController> leftTimeTouch;
  engine::Ref<engine::Object> leftTimeObject;

  void OnGameEvent(EEventType type, const GEventArg& arg);
  void InitEgg();
  void InitEggNum();
  void ShowEggNumTween(int64_t change);
  void UpdateTimeText();
  void UpateLeftTimeText();

 protected:
  void OnStarted() override;
  void OnFrame() override;

 private:
  float nowTime_ = 0;  // until the next egg
  bool isUpdateTimeText_ = true;
  engine::Tween barEggTween_, textTimeCloseTween_;
};

// Tells, once in a run, how eggs come back. It closes by itself.
class DlgTipsEggEmpty : public Dialog {
  COMPONENT(DlgTipsEggEmpty)
 public:
  static constexpr std::string_view DlgName = "DlgTipsEggEmpty";
  engine::Ref<TouchController> touchClose;
  engine::Ref<engine::Text> textTime, textHatchEggTime;
  int32_t timeup = 5;  // seconds

  engine::Routine IE_TimeUpClose();

 protected:
  void OnCreated() override { OnTap(touchClose, this, &DlgTipsEggEmpty::Close); }
  void OnEnabled() override;
};

}  // namespace VelGame
