// The cameras of a scene with dragons, and the light in it.
#pragma once
#include "engine/scene/camera.h"
#include "engine/scene/material.h"
#include "engine/scene/picture.h"

namespace VelGame {

class MapBlockMoveController;

// The rig that the map and the cameras of the screen hang below. Those that it finds elsewhere it takes in,
// except the main one and the egg's. What a shake moves is an object inside it, without the map.
class CameraController : public engine::Component {
  COMPONENT(CameraController)
 public:
  static inline engine::Ref<CameraController> instance;                  // of the live scene
  static inline engine::Ref<MapBlockMoveController> mapSceneController;  // the map that was hung here last

  static void AddObject(engine::Object& object);  // nothing without a rig

 protected:
  void OnCreated() override { instance = this; }
  void OnStarted() override;
};

// Beside the camera of the 3D things in the interface: lets it see as much as the canvas is high.
class Camera3DUIController : public engine::Component {
  COMPONENT(Camera3DUIController)
 protected:
  void OnStarted() override;
};

// Beside a camera: brightness, contrast and colour of its finished picture; 1 leaves them as they are.
class CameraEffect : public engine::Component {
  COMPONENT(CameraEffect)
 public:
  std::string shader = "Camera/Colours";
  float brightness = 1, contrast = 1, saturation = 1;

 protected:
  void OnEnabled() override;
  void OnLateFrame() override;
  void OnDisabled() override;

 private:
  std::shared_ptr<engine::Material> material_;
};

// Puts the light and the haze of its scene above what any other scene has set, as long as it is there.
class SceneLightingController : public engine::Component {
  COMPONENT(SceneLightingController)
 public:
  bool previousFog = false;
  engine::Colour previousFogColor, previousAmbientLight;
  float previousLinearFogStart = 50, previousLinearFogEnd = 300;

 protected:
  void OnFrame() override;
  void OnDisabled() override;
};

// Water with a mirror on it, or the plain picture that slower devices show in its place.
class WaterQualityController : public engine::Component {
  COMPONENT(WaterQualityController)
 public:
  engine::Ref<engine::Object> lowWater;
  engine::Ref<engine::Object> reflection;

 protected:
  void OnStarted() override;
  void OnFrame() override;

 private:
  engine::Ref<engine::ScenePicture> renderer_;
};

}  // namespace VelGame
