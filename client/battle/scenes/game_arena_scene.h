// The scene of the arena.
#pragma once
#include <optional>

#include "client/battle/scenes/fight_scene.h"
#include "client/data/formations.h"

namespace VelGame {

// Fights the match that was handed over: one round, or all three of the higher arena. Then it reports the
// outcome, and ends in the lobby.
class GameArenaScene : public FightScene {
  COMPONENT(GameArenaScene)
 public:
  using EGameArenaType = VelGame::EGameArenaType;
  using ArenaFormationData = VelGame::ArenaFormationData;

  static inline engine::Ref<GameArenaScene> Instance;
  static inline std::optional<ArenaFormationData> LoadData;  // goes with the scene

  // After it: Load(), or ReloadArena() when the scene is there already.
  static void SetArenaData(ArenaFormationData data) { LoadData = std::move(data); }
  static void DebugSetDragon();  // a made-up match
  static void Load() { LoadScene("GameArenaScene"); }
  void ReloadArena();
  void InitAuraInfo(const ArenaFormationData& data);  // of the two groups of this round

  FightJudge& Judge() const override;
  void BattleFinish(bool allNPCDie, bool allPlayerDie) override;
  void JumpToLoadingScene(int32_t forceUpdateIdx);  // only opens the lobby; closing that leaves

 protected:
  void OnCreated() override;
  void OnStarted() override;
  void OnDestroyed() override { LoadData.reset(); }

 private:
  void BeginRound();
  engine::Routine IE_NextRound();
  engine::Routine IE_Outcome(bool won);
};

}  // namespace VelGame
