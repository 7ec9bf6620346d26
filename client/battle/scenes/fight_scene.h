// What the scenes of the tower and the arena have in common.
#pragma once
#include "client/core/mem_table.h"
#include "client/data/dragon_system.h"
#include "client/ui/dialog.h"

namespace VelGame {

class BulletController;
class EnemyFightGrid;
class FightJudge;
class MapController;
class MemGamePlay;
class PlayerFightGrid;
class QualityController;
class SoundEffectController;

// The root of a scene in which two teams fight from fixed slots. It owns the scene's table of dragons and
// gives its judge the time. One fight follows another without a load; the way out is the loading scene.
class FightScene : public engine::Component {
  COMPONENT(FightScene)
 public:
  static inline engine::Ref<FightScene> live;  // none while another kind of scene is shown
  // On the same object, but for the sounds.
  static inline engine::Ref<MapController> Map;
  static inline engine::Ref<BulletController> Bullet;
  static inline engine::Ref<SoundEffectController> SoundEffect;
  static inline engine::Ref<QualityController> Quality;
  engine::Ref<DragonController> Dragon;

  engine::Ref<MemGamePlay> memData;

  // --- set in content ---
  engine::Ref<EnemyFightGrid> npcDragonGrid;
  engine::Ref<PlayerFightGrid> playerDragonGrid;
  engine::Ref<engine::Object> litDragonMoveArea, supDragonMoveArea;
  engine::Ref<engine::Text> textTitle;  // the floor, or the round

  virtual FightJudge& Judge() const = 0;
  virtual void BattleFinish(bool allNPCDie, bool allPlayerDie) = 0;
  void RemoveAllOldDragons();

  // For the OnStarted() of the dialog that a fight ends in: nothing lies behind it, so its close button and
  // the back key do `leave` in place of closing it.
  static void MakeExit(Dialog& dialog, std::function<void()> leave);
  void ReturnToBoard();

 protected:
  static constexpr float pauseAfterFight = 2;

  static void LoadScene(std::string name);  // with its sky
  void Publish(DragonSystem::DragonSceneType sceneType);
  static void SetAuras(const std::vector<int32_t>& playerIDs, const std::vector<int32_t>& enemyIDs);
  void ShowTitle(const std::string& title);  // empty: none, as behind a dialog that has its own
  engine::Routine IE_ShowResult(engine::Ref<Dialog> dialog);  // opens it, and ends when it has closed again

  void OnEnabled() override;
  void OnStarted() override;
  void OnLateFrame() override;
  void OnDisabled() override;

 private:
  void OnGameNetEvent(EEventType type, const GEventArg& arg);
};

}  // namespace VelGame
