// What is seen of a mask: the dark with its holes, the hint and the finger.
#pragma once
#include "engine/ui/ui_tweens.h"

namespace VelGame {

// Darkens the image beside it except for round holes that follow their targets. It only draws what its list
// holds: the script on the same object fills that.
class UIGuideMoreMaskController : public engine::InterfacePart {
  COMPONENT(UIGuideMoreMaskController)
 public:
  class Item : public engine::Asset {
    ASSET(Item)
   public:
    engine::Ref<engine::Object> target;
    float radius = 0, nowRadius = 0;  // in units of the canvas

    Item& Init();  // it closes in from far beyond the screen
    engine::Vec3 GetScreenPosition(const engine::Camera& camera) const;
  };

  int32_t smoothLength = 20;  // width of a hole's soft edge, in pixels
  engine::Colour darkColor{0, 0, 0, 1};
  std::vector<Item> items;  // the first one carries finger and mark
  engine::Ref<engine::Object> imageMark, panelInfo;
  engine::Ref<engine::Image> imageFinger;
  engine::Ref<engine::Text> textInfo;
  bool updateFingerPos = true;  // the finger sits on the first hole

  void AddHole(engine::Ref<engine::Object> target, float radius);  // nothing for none
  void ResetEvent();  // the pointer reaches the holes' targets, and the hint appears anew
  void ShowHint(const std::string& textKey, bool withFinger);
  void ShowFingerAndMark(bool on);
  void ShowTween();
  void PlayFingerMove();  // from hole to hole, again and again
  void StopFinger();

 protected:
  void OnEnabled() override;
  void OnFrame() override;
  void OnDisabled() override { StopFinger(); }

 private:
  std::shared_ptr<engine::Material> material_;
  std::vector<engine::Vec4> itemDatas_;
  engine::Sequence seqShow_, seqFinger_;
};

// On the finger: keeps the hint its own height away, towards the middle of the screen.
class GuideFixPanelTextPos : public engine::Component {
  COMPONENT(GuideFixPanelTextPos)
 public:
  engine::Ref<engine::Object> fingerObject, panelText;

 protected:
  void OnFrame() override;
};

// A simpler dark: one hole that closes in on a picture, which alone can be touched.
class UIGuideMaskController : public engine::InterfacePart {
  COMPONENT(UIGuideMaskController)
 public:
  engine::Ref<engine::Image> target;

  float Current() const { return current_; }  // the hole's radius
  static engine::Vec2 WordToCanvasPos(const engine::Canvas& canvas, engine::Vec3 world);

 protected:
  void OnStarted() override;
  void OnFrame() override;

 private:
  std::shared_ptr<engine::Material> material_;
  float diameter_ = 0, current_ = 0, velocity_ = 0;
};

// A finger that taps, and two circles that spread from where it does.
class GuideCircleTween : public engine::Component {
  COMPONENT(GuideCircleTween)
 public:
  float beginScale = 0.8f, endScale = 1.2f, timeScale = 0.5f;  // of the circles
  float beginScale2 = 1, endScale2 = 1.2f, timeScale2 = 0.5f;  // of the finger
  engine::Ref<engine::Image> imageFinger;
  std::vector<engine::Ref<engine::Image>> imageCircle;
  bool isPlayCircle = true, isPlayFinger = true;

  // Each begins anew when it ends.
  void PlayCircleTween();
  void PlayFingerTween();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  engine::Tween circles_, finger_;
};

}  // namespace VelGame
