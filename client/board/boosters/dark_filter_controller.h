// Darkness over the scene, and the badge of a place that is still locked.
#pragma once
#include "engine/objects/tween.h"
#include "engine/scene/camera.h"
#include "engine/scene/material.h"
#include "engine/scene/picture.h"

namespace VelGame {

// Dims everything but what lies on the layer "TopDragonMap".
class DarkFilterController : public engine::Component {
  COMPONENT(DarkFilterController)
 public:
  engine::Ref<engine::ScenePicture> darkFilter;

  bool showDrakFilterState() const { return shown_; }
  void StartDarken();
  void StopDraken();

 private:
  engine::Tween FadeTo(float alpha);
  bool shown_ = false;
  engine::Tween drakBgAlphaTweener_;
};

// Beside a camera: darkens its picture except for circles around chosen objects.
class DarkEffect : public engine::Component {
  COMPONENT(DarkEffect)
 public:
  class Item : public engine::Asset {
    ASSET(Item)
   public:
    engine::Ref<engine::Object> target;
    int32_t radius = 0;  // pixels
  };
  int32_t smoothLength = 20;  // width of the circles' soft edge, in pixels
  engine::Colour darkColor{0, 0, 0, 1};
  std::vector<Item> items;

 protected:
  void OnEnabled() override;
  void OnLateFrame() override;
  void OnDisabled() override;

 private:
  engine::Ref<engine::Camera> mainCamera_;
  std::shared_ptr<engine::Material> mainMaterial_;
};

// The badge of a locked place of the little dragons: a sign on its ground. It only shows.
class SmallDragonLockIndicator : public engine::Component {
  COMPONENT(SmallDragonLockIndicator)
 public:
  std::string mIndicatorBg, mIndicator;

  void InitDragonIndicator(int32_t /*count*/) {}  // the badge is the same for any count

 protected:
  void OnStarted() override;
};

}  // namespace VelGame
