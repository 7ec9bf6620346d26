// Small components that give an element of the interface a fixed motion. Their settings are made in content.
#pragma once
#include "engine/ui/ui_tweens.h"

namespace VelGame {

// Rocks between two angles.
class DTBox : public engine::Component {
  COMPONENT(DTBox)
 public:
  engine::Vec3 rotateEnd{0};
  float time = 0;

 protected:
  void OnStarted() override;
};

// Fades in, stays, fades out, and may then be destroyed.
class DTFade : public engine::Component {
  COMPONENT(DTFade)
 public:
  float fadeInTime = 0.5f, showTime = 1, fadeOutTime = 0.5f;
  float beginAlpha = 0, endAlpha = 1;
  bool isDestory = false, playStart = false, playEnable = false, isLoop = false;

  engine::Sequence PlayTween();
  void Kill();
  bool IsPlay() const { return isSet_; }  // also after its end, until it is killed or disabled

 protected:
  void OnEnabled() override;
  void OnStarted() override;
  void OnDisabled() override;

 private:
  engine::Ref<engine::CanvasGroup> group_;
  engine::Sequence seq_;
  bool isSet_ = false;
};

// Grows and fades away, again and again.
class DTFadeZoom : public engine::Component {
  COMPONENT(DTFadeZoom)
 public:
  float beginScale = 1, endScale = 1, beginAlpha = 1, endAlpha = 1, timeTween = 1, beginWaitTime = 0,
        endWaitTime = 0;
  void PlayTween();

 protected:
  void OnStarted() override { PlayTween(); }

 private:
  engine::Sequence seq_;
};

// A number that rises and fades; in real time.
class DTHitNum : public engine::Component {
  COMPONENT(DTHitNum)
 public:
  float fadeTime = 1, scaleTime = 1, moveTime = 1;
  bool startPlay = false, autoDestory = false;
  engine::Sequence PlayTween();

 protected:
  void OnStarted() override;

 private:
  engine::Sequence seq_;
};

// An icon that shakes now and then. Several in a row don't do so together.
class DTPopIcon : public engine::Component {
  COMPONENT(DTPopIcon)
 public:
  void PlayTween();

 protected:
  void OnStarted() override;

 private:
  engine::Routine Begin();
};

class DTRotation : public engine::Component {
  COMPONENT(DTRotation)
 public:
  engine::Vec3 speed{0};  // degrees a frame, about its own axes

 protected:
  void OnFrame() override;
};

class DTScaleZoom : public engine::Component {
  COMPONENT(DTScaleZoom)
 public:
  float scaleValue = 0.5f, zoomInTime = 0.5f, zoomWaitTime = 1, zoomOutTime = 0.5f;
  bool isPlayStart = false, isLoop = true;
  engine::Sequence PlayTween();

 protected:
  void OnStarted() override;

 private:
  engine::Sequence seq_;
};

// A number that rolls to its next value.
class DTScrollNum : public engine::Component {
  COMPONENT(DTScrollNum)
 public:
  float tweenTime = 1;
  engine::Sequence SetNum(float from, float to);
  engine::Sequence SetNum(float to) { return SetNum(toNum_, to); }

 private:
  float toNum_ = 0;
  engine::Sequence seq_;
};

class DTShake : public engine::Component {
  COMPONENT(DTShake)
 public:
  float time = 0;
  int32_t loop = -1;
  void PlayTween();
  void KillTween() { seq_.Kill(); }

 private:
  engine::Sequence seq_;
};

// A lost star falls and fades.
class DTStarFade : public engine::Component {
  COMPONENT(DTStarFade)
 public:
  bool isDel = true;
  engine::Sequence PlayTween();
};

// A new star lands and shakes what lies below.
class DTStarShake : public engine::Component {
  COMPONENT(DTStarShake)
 public:
  float maxScale = 2;
  engine::Ref<engine::Object> shakeObject;
  engine::Sequence PlayTween();
};

class DTSwing : public engine::Component {
  COMPONENT(DTSwing)
 public:
  int32_t swingAngle = 30;
  float swingTime = 0.5f;
  bool playStart = false, playEnable = false;
  engine::Sequence PlayTween();
  void Kill() { seq_.Kill(); }

 protected:
  void OnEnabled() override;
  void OnStarted() override;
  void OnDisabled() override { Kill(); }

 private:
  engine::Sequence seq_;
};

// Hovers: goes a way and comes back, again and again.
class DTDrift : public engine::Component {
  COMPONENT(DTDrift)
 public:
  engine::Vec3 way{0};
  float time = 1;  // for the way there

 protected:
  void OnStarted() override;
};

// An arrow that bobs.
class DTTipsArrow : public engine::Component {
  COMPONENT(DTTipsArrow)
 public:
  void PlayTween();

 protected:
  void OnStarted() override { PlayTween(); }
};

}  // namespace VelGame
