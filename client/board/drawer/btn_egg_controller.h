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
// at it, and the egg, which bursts or shakes. A tap hatches one dragon if the rules allow it.
class BtnEggBase : public engine::InterfacePart {
  COMPONENT(BtnEggBase)
 public:
  engine::Ref<TouchController> imageTouch;
  engine::Ref<engine::Text> textHatchEggNum;
  engine::Ref<engine::Image> barHatchEggTime;
  engine::Ref<engine::Object> imageFinger;
  int32_t dragonID = 1;  // what a normal egg gives

  // For designers: while isEggDebug is on, a tap makes this dragon, free and unknown to the server.
  bool isEggDebug = false;
  int32_t eDragonID = 0, eDragonLevel = 0, eDragonStar = 0;
  int32_t eDragonUIIdx = 1;   // a super dragon's appearance,
  bool showAllState = false;  // or one dragon for each that it has
  void DebugHatchEgg();       // in client/devtools

  void HatchEgg();  // the tap
  int32_t GetNextDragonId(bool& jumpDragon);
  void ShowEggAniErr();
  void ShowEggAni1(bool isActive);
  engine::Routine IE_PlayEggAni1();
  void InitEggObjectPos();  // puts the scene's egg on this button
  void InitHatchEgg();
  void UpdateTouch();
  void ForceShowFinger();

  static std::string CountText();  // the hatches that are left, of how many
  static void Pulse(engine::Ref<engine::Object> finger);

 protected:
  void OnStarted() override;
  void OnLateFrame() override { UpdateTouch(); }
  virtual bool Hatch(bool byTap) = 0;   // false: refused
  bool HatchesForDesigner(bool byTap);  // true: the tap was one of his, and is done
  void PlayEggAni1();

 private:
  void OnGameEvent(EEventType type, const GEventArg& arg);
  void ShowNum() { textHatchEggNum->text = CountText(); }
  void FillBar(float from, float seconds);

  engine::Ref<engine::Object> eggObject_;  // the scene's
  engine::Vec3 eggPos_{0};
  engine::Running eggIE_;
  engine::Tween barHatchEggTween_, moveY_;
};

// In the drawer of board cards. Hatches onto a free place there.
class BtnEggController : public BtnEggBase {
  COMPONENT(BtnEggController)
 public:
  engine::Ref<UIMergeView> uiMergeView;
  engine::Ref<engine::Image> imageEggOutline;

  static inline float HatchTime = 0;  // goes to the server with every hatch

  bool AutoHatchEgg() { return Hatch(false); }
  void TweenEggOutline();

 protected:
  bool Hatch(bool byTap) override;

 private:
  engine::Tween tweenEggOutline_;
};

// In the scene. Hatches onto a free slot of the little dragons. Dragons that were drawn come first; they cost
// nothing.
class BtnEggController2 : public BtnEggBase {
  COMPONENT(BtnEggController2)
 public:
  engine::Ref<GridController> grid;
  engine::Ref<UIMergeItem> mergeItem;  // shows the next one that was drawn

  bool AutoHatchEgg() { return Hatch(false); }
  bool IsHatchMSLitDragon();  // places the first one that was drawn; false: none waits
  void UpdateEgg();

 protected:
  void OnLateFrame() override;
  bool Hatch(bool byTap) override;
};

}  // namespace VelGame
