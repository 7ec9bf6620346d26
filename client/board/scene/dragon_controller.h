// The dragons of a scene.
#pragma once
#include "client/data/mem_game_play.h"
#include "client/data/scene_hooks.h"
#include "client/net/client_system.h"
#include "engine/objects/routine.h"

namespace VelGame {

class DarkFilterController;
class DragonMapController;
class PanelDragonMapController;

// Gives every dragon record that stands in a scene its two objects, a model and an overlay, finds them again
// and takes them away; answers who may be shot at. It also hears what the rules decide on the scene's table
// and turns that into what is seen, into the player's own list of dragons, and into messages to the server.
// Sits on the root of every scene with dragons; DragonSystem::dragonCtrl is the live one.
class DragonController : public engine::Component, public SceneDragons {
  COMPONENT(DragonController)
 public:
  using Dragon = engine::Ref<MemDragonMap>;
  using Map = engine::Ref<DragonMapController>;
  using Overlay = engine::Ref<PanelDragonMapController>;

  // --- set in content ---
  engine::Ref<engine::Object> dragonMapRoot, dragonUIRoot;   // parents of the models and of the overlays
  engine::Ref<engine::Object> mergeEffect;                   // template: played where a dragon appears
  engine::Ref<engine::Object> randomEffect;                  // seen while a super dragon is drawn
  engine::Ref<engine::Object> dragonIndicator;               // template: name and life of a held dragon
  engine::Ref<engine::Object> dragonBloodBar, bossBloodBar;  // templates with a DragonBloodBar
  std::string dragonMarginCircle;                            // the ring around dragons of the same kind
  engine::Ref<DarkFilterController> darkFilterController;
  engine::Ref<engine::Object> playEnterDragonTransform;  // where super dragons show themselves first
  std::string deathClip, mergeClip, mergeClip2, eggClip, supDragonEffectClip;  // sound effects
  // Templates that the super dragons take in turn, by id, in place of their usual model: a developer's scene
  // gives them skills so.
  std::vector<engine::Ref<engine::Object>> superDragonModels;

  Dragon CurrTouchDragonData;  // the one that the player holds
  int32_t EnterDragonNum = 0;  // super dragons still making their entrance
  bool isAllDragonFire = true;

  // --- making and removing ---
  struct Standing {
    Dragon dragon;
    Map map;
    Overlay ui;
  };
  Standing CreateDragon(Dragon memData);
  Map CreateDragonMap(Dragon memData);
  Map CreateDragonMap(int32_t dragonID);  // belongs to whoever asks for it
  Overlay CreateDragonUI(Dragon memData, Map dragonMap);
  void DelDragonMap(Dragon memData) override;
  void ReloadDragon(Dragon memData) override;  // a new overlay, for a new weapon
  // A model that belongs to whoever asks for it.
  Map CreateShowMSDragon(Dragon memData);
  void CreateMergeDragon(Dragon) {}  // board cards have no objects in the scene
  void MergeEffect(Map dragonMap);

  // --- finding. None, or nobody, when there is no such one. ---
  Map GetDragonMap(Dragon memData) const;
  Overlay GetDragonUI(Dragon memData) const;
  const std::vector<Standing>& All() const { return standing_; }  // in the order in which they came
  // Targets of a shooter of that side.
  Overlay GetNearestDragon(float x, float y, EBattleUnitCharacter bulletCharacter) const;
  Overlay GetRandomDragon(EBattleUnitCharacter bulletCharacter) const;  // may miss
  std::vector<Overlay> GetAllEnemyDragon(EBattleUnitCharacter bulletCharacter) const;
  const MemGamePlay::DragonList* GetAllCampDragonMap(EBattleUnitCharacter character) const;
  int32_t GetPlayerDragonUIIdx(Dragon memData, int32_t maxUiIdx) const;  // its weapon's level, from 1

  // --- for all ---
  void SetDragonFire(bool isOpen) override;
  void SetDragonLRMove();  // the enemies have arrived
  void UpdateListDragonBulletA();
  void SetLitDragonBulletA(float a);

  // --- for one ---
  void SetDragonColorA(Dragon memData, float a);
  void SetCollider(Dragon memData, bool isCollider);
  void SetFirePoint(Dragon memData, bool isFire);
  void DamageEffect(Dragon memData);
  void NPCDragonDieEffect(Dragon memData);
  void InitVirtualDragonUI(Overlay overlay);
  void ShowDragonCircle(Dragon memData);
  void HideDragonCircle(Dragon memData);
  void SetDragonAboveFilter(Dragon memData);
  void ResetDragonAboveFilter(Dragon memData);

  // A card dragged out of the drawer shows its dragon under the finger.
  void UpdateTouchDragon(float x, float y, int32_t dragonID);
  void DelTouchDragon();

  // --- filling a scene ---
  void InitDragon();        // the play scene
  void InitBattleDragon();  // both sides of a fight in the tower or the arena, on their slots
  void InitArenaDragon() { InitBattleDragon(); }
  void InitStroySetDragon();  // its dragons come later, each with an entrance
  void ResetStageSupDragon();

  // --- what the rules announce ---
  void OnGamePlayEvent(EEventType type, const GEventArg& arg);
  engine::Routine IE_AutoMerge();  // a pair of little dragons every second, for ever

  // --- drawing a super dragon ---
  void ShowMerageDragonEffect();  // unless it runs already
  bool IsRandomEffectShown() override { return bool(randomEffectIE_); }
  engine::Routine StartMerageDragonEffect();
  engine::Routine IE_ExecMergeRandomItem();  // waits for what was won, and takes it
  static void TakeDrawnItems(MemGamePlay& table);

  // --- entrances ---
  void CloseLitDragon(Dragon memData);  // a little dragon in flight neither fires nor is hit
  void OpenLitDragon(Dragon memData);
  void TweenDragonHatch(Map dragonMap, Overlay dragonUI, Dragon memData);
  void TweenEnterSceneDragon(Map dragonMap, Overlay dragonUI, Dragon memData, int32_t uiIdx);
  engine::Routine IE_CreateEnterDragon(Dragon dragonData);
  engine::Routine IE_GoldDragonEnterScene(Dragon oldDragon, Dragon newDragon, int32_t uiIdx);
  // In the story: the first dragon alone, the others side by side.
  engine::Routine IE_CreateEnterDragonForStroySetMain(Dragon dragonData);
  engine::Routine IE_CreateEnterDragonForStroySetOther(MemGamePlay::DragonList dragonMaps);
  engine::Routine InitStroySetMainPlayerDragon(Dragon dragonMap);  // ends while the entrance still runs

  // --- enemies on their way ---
  std::shared_ptr<TrackEngine> StartTrack(const std::string& track, int32_t endPoint,
                                          engine::Vec2& start) override;

 protected:
  void OnStarted() override;

 private:
  const Standing* Find(Dragon memData) const;
  bool IsTarget(const Standing& standing, EBattleUnitCharacter bulletCharacter) const;

  // One event each.
  void OnHatched(Dragon dragon, bool isDrawn);
  void OnHatchedCard(Dragon card);
  void OnMerged(Dragon dragon, Dragon first, Dragon second, Msg::EMergeDragonType mergeType);
  void OnRemoved(Dragon dragon);
  void OnItemDragon(Dragon dragon);
  void OnDead(Dragon dragon);
  void OnMirrored(Dragon copy, int32_t boardSlot);
  void OnMoved(Dragon dragon, int32_t oldCell);
  void OnFormationChanged(Dragon dragon, int32_t oldCell, int32_t targetCell);
  void AddToPlayer(Dragon dragon);  // to the collection, and to the stage
  Standing Welcome(Dragon dragon);  // it appears with a burst

  void FlyIn(Standing dragon, engine::Ref<engine::Object> from, float jumpHeight);
  Map Debut(Dragon dragon, engine::Ref<engine::Object> place, const std::string& movement);

  // The server says what a pair of the top step becomes; meanwhile an effect plays.
  template <class M>
  void Draw(const M& request);
  template <class Answer>
  static engine::Routine IE_Draw(engine::Ref<DragonController> scene, Answer answer);

  std::vector<Standing> standing_;
  engine::Ref<MemGamePlay> table_;  // that it listens to
  engine::Ref<DragonMapController> touchDragon_;
  engine::Running randomEffectIE_;
  int32_t openDraws_ = 0;  // asked for and not answered yet
};

}  // namespace VelGame
