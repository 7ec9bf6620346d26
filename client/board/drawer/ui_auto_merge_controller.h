// Merging by itself in the play scene.
#pragma once
#include "client/proto/msg.pb.h"
#include "client/ui/dialog.h"
#include "client/ui/touch_controller.h"
#include "engine/ui/ui_tweens.h"

namespace VelGame {

class MemDragonMap;
class UIAutoMergeCount;

// Merges little dragons of the scene, one pair at a time, while its object is active. Only up to a step that
// the graduate school raises, unless the player holds counted merges: those go further and faster.
class UIAutoMergeController : public engine::Component {
  COMPONENT(UIAutoMergeController)
 public:
  using Dragon = engine::Ref<MemDragonMap>;

  float autoMergeFlyTime = 1;  // seconds that a flight over half the screen takes, times a hundred

  void BeginMerge();
  void StopMerge();  // a pair on its way still merges
  void InitMergeState() { BeginMerge(); }
  engine::Routine IE_AutoMerge();
  void DragonMergeFlyTween(Dragon data1, Dragon data2, Msg::EMergeDragonType mergeType);

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnStarted() override;
  void OnDisabled() override { StopMerge(); }

 private:
  void MergeOnePair();
  static engine::Routine IE_FinishFlight(engine::Ref<UIAutoMergeCount> count, Dragon data1, Dragon data2,
                                         Msg::EMergeDragonType mergeType, float seconds);

  bool isInit_ = false;
  engine::Ref<UIAutoMergeCount> autoCount_;
  engine::Running co_autoMerge_;
};

// Beside it: how much of the count is left, and the way to more.
class UIAutoMergeCount : public engine::InterfacePart {
  COMPONENT(UIAutoMergeCount)
 public:
  std::vector<std::string> sprBar, sprIcon;  // pictures: 0 while the board's own auto merge is off, 1 on
  engine::Ref<engine::Image> imageBar, imageIcon, imageIconNormal, imageAd;

  engine::Ref<engine::Object> dlgTips;  // shown once, when it fades away after a count was held

  void InitBar();
  void ShowTween(bool isShow);  // fades in or out
  void ShowCostTween();

 protected:
  void OnStarted() override;
  void OnLateFrame() override;

 private:
  void OnCount();
  void OnNoCount();
  void OnAd();

  bool isTipsDlg_ = false;
  engine::Tween showTween_, shake_;
};

// Sells automatic merges for gems or an advert.
class DlgAddAutoMerge : public Dialog {
  COMPONENT(DlgAddAutoMerge)
 public:
  static constexpr std::string_view DlgName = "DlgAddAutoMerge";
  engine::Ref<TouchController> btnGem, btnFree;
  engine::Ref<engine::Text> textNowNum, textAddNum, textGem, textNowEgg, textAddegg;

 protected:
  void OnCreated() override;
  void OnEnabled() override;

 private:
  void OnGem();
  void OnFree();
};

}  // namespace VelGame
