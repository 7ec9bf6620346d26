#pragma once
#include "client/battle/scenes/game_battle_scene.h"

namespace VelGame {

// A designer's own two teams, on the tower's scene. While debugMode is on they fight there, and no outcome is
// reported for them.
class BattleDesignerCtrl : public engine::Component {
  COMPONENT(BattleDesignerCtrl)
 public:
  struct Slot : engine::Asset, BattleDragonInfo {
    ASSET(Slot)
  };

  bool debugMode = false;
  GameBattleScene::EGameBatleType battleType = GameBattleScene::EGameBatleType::ChallengeTower;
  std::vector<Slot> playerDragon, npcDragon;

  void InitDragonData();         // a side that hasn't six slots gets six empty ones
  ChallengeTowerData GetData();  // each dragon has the star and the breaks of its level

 protected:
  void OnCreated() override { InitDragonData(); }
  void OnStarted() override { engine::Log::Info("ctel----start"); }
};

}  // namespace VelGame
