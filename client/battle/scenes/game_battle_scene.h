// The scene of the challenge tower.
#pragma once
#include <optional>

#include "client/battle/scenes/fight_scene.h"
#include "client/data/formations.h"

namespace VelGame {

class BattleDesignerCtrl;

// Fights the floor that was handed over in its statics, reports the outcome, and ends in the list of floors.
class GameBattleScene : public FightScene {
  COMPONENT(GameBattleScene)
 public:
  enum class EGameBatleType { Null, ChallengeTower, PlayerSolo, WorldBoss };
  using BattleDragonInfo = VelGame::BattleDragonInfo;
  using ChallengeTowerData = VelGame::ChallengeTowerData;

  static inline engine::Ref<GameBattleScene> Instance;
  // Set them; then Load(), or ReloadChallengeTower() when the scene is there already. They go with the scene.
  static inline EGameBatleType LoadType = EGameBatleType::Null;
  static inline std::optional<ChallengeTowerData> LoadData;

  engine::Ref<BattleDesignerCtrl> battleDesignerCtrl;

  static void Load() { LoadScene("GameBattleScene"); }
  void ReloadChallengeTower();
  void InitAuraInfo(const ChallengeTowerData& data);

  FightJudge& Judge() const override;
  void BattleFinish(bool allNPCDie, bool allPlayerDie) override;
  void JumpToLoadingScene(int32_t forceUpdateIdx);  // only opens the list of floors; closing that leaves

 protected:
  void OnCreated() override;
  void OnStarted() override;
  void OnDestroyed() override;

 private:
  static bool HasFloor() { return LoadType == EGameBatleType::ChallengeTower && LoadData; }
  void Field(const ChallengeTowerData& data);
  engine::Routine IE_Victory();
  engine::Routine IE_Defeat();
};

}  // namespace VelGame
