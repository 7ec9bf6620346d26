// The black curtain between scenes, and the camera that follows the interface's scale.
#pragma once
#include "engine/objects/routine.h"
#include "engine/ui/graphic.h"

namespace VelGame {

// A black picture over the whole screen that outlives the scenes. Whoever leaves a scene fades it in; after
// the change it fades out by itself.
class CurtainController : public engine::Component {
  COMPONENT(CurtainController)
 public:
  static inline engine::Ref<CurtainController> instance;
  float fadeInTime = 1.5f, fadeOutTime = 1.5f;
  std::vector<std::string> disSceneName;  // after a change to these it stays as it is

  void PlayFadeIn() { Start(IE_PlayFadeIn()); }
  engine::Routine IE_PlayFadeIn();  // ends when all is black
  engine::Routine PlayFadeOut();    // ends when all is clear
  void FadeIn();
  void FadeOut();

 protected:
  void OnCreated() override;
  void OnStarted() override;

 private:
  void OnSceneChanged(std::string from, std::string to);

  engine::Ref<engine::Image> imageBlack_;
  engine::Running changeScene_;
  engine::Tween tweenFadeIn_, tweenFadeOut_;
};

// Beside an orthographic camera: what it draws keeps its size against the interface.
class CameraAdaptUI : public engine::Component {
  COMPONENT(CameraAdaptUI)
 protected:
  void OnStarted() override;
};

}  // namespace VelGame
