// The story that a new player sees first: a raid, a brave flight, and how the eggs came to him.
#pragma once
#include "client/core/mem_table.h"
#include "client/ui/touch_controller.h"
#include "engine/objects/routine.h"

namespace VelGame {

class BulletController;
class DragonController;
class MapController;
class MemGamePlay;
class PanelStroySetDragonGridController;
class QualityController;
class SoundEffectController;
class StorySetController;

// The root of the story's scene. A real fight takes place in it, with the dragons, waves and bullets of the
// board; the script beside it says when. Nothing of it reaches the server.
class StorySetScene : public engine::Component {
  COMPONENT(StorySetScene)
 public:
  static inline engine::Ref<StorySetScene> Instance;  // none while another scene is shown
  engine::Ref<DragonController> Dragon;
  static inline engine::Ref<MapController> Map;  // its testSceneName is what the dragons fly over
  static inline engine::Ref<BulletController> Bullet;
  static inline engine::Ref<SoundEffectController> SoundEffect;
  static inline engine::Ref<QualityController> Quality;
  static inline engine::Ref<StorySetController> storySetController;
  engine::Ref<MemGamePlay> memData;

  // --- set in content ---
  engine::Ref<PanelStroySetDragonGridController> supDragonGrid;  // their cells
  engine::Ref<TouchController> skipTouchController;

  void InitData();            // sets the stage and begins the script, before anything in the scene starts
  void JumpToLoadingScene();  // the end of the story; it isn't told again

  // Each ends when its dragons stand on their cells.
  engine::Routine InitPlayerMainDragon();
  engine::Routine InitPlayerOtherDragon();

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnStarted() override;
  void OnDisabled() override;

 private:
  void OnGameNetEvent(EEventType type, const GEventArg& arg);
  bool isOver_ = false;
};

}  // namespace VelGame
