#pragma once
#include "client/core/singleton.h"

namespace VelGame {

class DragonController;

// Which dragon scene is live, its dragon controller, and the camp auras of both sides. The scene's root fills
// it when it is created.
class DragonSystem : public Singleton<DragonSystem> {
 public:
  enum class DragonSceneType { None, PlayScene, BattleScene, StorySetScene, ArenaScene };

  DragonSceneType sceneType = DragonSceneType::None;
  engine::Ref<DragonController> dragonCtrl;

  // Shares added to damage and hit points; 0.1 is a tenth more. A new dragon takes those of its side.
  float playDragonDPSAura = 0, playDragonHPAura = 0;
  float npcDragonDPSAura = 0, npcDragonHPAura = 0;

  void Init() override {}
  void Reset() { sceneType = DragonSceneType::None; }
};

}  // namespace VelGame
