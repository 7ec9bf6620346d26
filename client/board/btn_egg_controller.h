// The buttons that hatch eggs.
#pragma once
#include "client/core/mem_table.h"
#include "client/ui/touch_controller.h"
#include "engine/ui/ui_tweens.h"

namespace VelGame {

class GridController;
class MemDragonMap;
class UIMergeItem;
class UIMergeView;

// What both buttons have in common: the count of hatches, the time until the next one, the finger that points
// at it, and the egg that shakes when it can't hatch. A tap hatches one dragon if the rules allow it.
class BtnEggBase : public engine::Component {
  COMPONENT(BtnEggBase)
 public:
  engine::Ref<engine::Image> imageTouch;  // carries the TouchController
  engine::Ref<engine::Text> textHatchEggNum;
  engine::Ref<engine::Image> barHatchEggTime;
  engine::Ref<engine::Image> imageFinger;
  int32_t dragonID = 1;  // what a normal egg gives

  static inline bool isEggDebug = false;  // a developer's panel hatches in place of a tap:
  engine::Event<> DebugHatchEgg;

  virtual void HatchEgg() {}  // the tap
  virtual bool AutoHatchEgg() { return false; }
  int32_t GetNextDragonId(bool& jumpDragon);
  void ShowEggAniErr();
  void ShowEggAni1(bool isActive);
  void InitHatchEgg();
  void UpdateTouch();
  void ForceShowFinger();

 protected:
  void OnStarted() override;
  void OnLateFrame() override { UpdateTouch(); }
  void OnDestroyed() override;
  void PlayEggAni1();
  static bool IsCanHatch();

  engine::Ref<engine::Object> eggObject_;

 private:
  void OnGameEvent(EEventType type, const GEventArg& arg);
  void ShowNum();
  void FillBar(float seconds);
  engine::Routine IE_PlayEggAni1();

  std::vector<engine::Ref<engine::Object>> eggAni1_;
  float eggAniTime_ = 1;
  engine::Vec3 eggPos_{0};
  engine::Running eggIE_;
  engine::Tween barHatchEggTween_, moveY_;
};

// In the drawer of board cards. Hatches onto a free place there.
class BtnEggController : public BtnEggBase {
  COMPONENT(BtnEggController)
 public:
  static constexpr float HatchTime = 0;  // goes with every hatch message

  engine::Ref<UIMergeView> uiMergeView;
  engine::Ref<engine::Image> imageEggOutline;

  void HatchEgg() override;
  bool AutoHatchEgg() override;
  void TweenEggOutline();

 private:
  bool Hatch();
  engine::Tween tweenEggOutline_;
};

// In the scene. Hatches onto a free slot of the little dragons. Dragons that were drawn come first; they cost
// nothing.
class BtnEggController2 : public BtnEggBase {
  COMPONENT(BtnEggController2)
 public:
  engine::Ref<GridController> grid;
  engine::Ref<UIMergeItem> mergeItem;  // shows the next one that was drawn

  void HatchEgg() override;
  bool AutoHatchEgg() override;
  bool IsHatchMSLitDragon();
  void UpdateEgg();

 protected:
  void OnLateFrame() override;

 private:
  bool HatchNormal();
};

}  // namespace VelGame
