// The play scene.
#pragma once
#include "client/core/sound_effect_controller.h"
#include "client/tutorial/guide_controller.h"

namespace VelGame {

class GamePlayScene : public engine::Component {
  COMPONENT(GamePlayScene)
 public:
  static inline engine::Ref<GamePlayScene> Instance;  // none while another scene is shown
  static inline engine::Ref<GuideController> Guide;
  static inline engine::Ref<SoundEffectController> SoundEffect;
};

}  // namespace VelGame
