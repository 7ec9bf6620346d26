#pragma once
#include "client/core/singleton.h"

namespace VelGame {

class DragonController;

// Which dragon scene is live, its dragon controller, and the camp auras of both sides. The scene's root fills
// it when it is created.
class DragonSystem : public Singleton<DragonSystem> {
 public:
  enum class DragonSceneType { Null, PlayScene, BattleScene, StorySetScene, ArenaScene };

  DragonSceneType sceneType = DragonSceneType::Null;
  engine::Ref<DragonController> dragonCtrl;

  // Shares added to damage and hit points; 0.1 is a tenth more. A new dragon takes those of its side.
  float playDragonDPSAura = 0, playDragonHPAura = 0;
  float npcDragonDPSAura = 0, npcDragonHPAura = 0;

  void Init() override {}
  void Reset() { sceneType = DragonSceneType::Null; }
};

}  // namespace VelGame
