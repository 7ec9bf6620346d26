// A prototype of another way to play: the dragons as a snake.
#pragma once
#include "client/data/mem_game_play.h"
#include "client/ui/drag_controller.h"
#include "client/ui/touch_controller.h"
#include "engine/objects/routine.h"
#include "engine/ui/graphic.h"

namespace VelGame {

// A super dragon is the head, which a drag moves. Little ones follow it, the highest step first, and equal
// ones merge by themselves. The scene also needs a GamePlayScene, whose table keeps the dragons.
class GamePlayDemo1Scene : public engine::Component {
  COMPONENT(GamePlayDemo1Scene)
 public:
  static inline engine::Ref<GamePlayDemo1Scene> Instance;

  engine::Ref<TouchController> touchEgg, touchReset;
  engine::Ref<DragController> dragMoveDragon;

  MemGamePlay::Dragon mainDragon;
  MemGamePlay::DragonList litDragon;  // the tail, from the head on

  void CreateSupDragon();  // another head
  void CreateLitDragon();
  void InitTail();     // sorts it, and says who follows whom
  void MergeDragon();  // unless that is going on
  engine::Routine IE_MergeDragon();
  void OnDragMoveDragon(engine::PointerEvent& event);
  void OnGamePlayerEvent(EEventType type, const GEventArg& arg);

 protected:
  void OnStarted() override;

 private:
  MemGamePlay::Dragon TailEnd() const { return litDragon.empty() ? mainDragon : litDragon.back(); }
  void Append(MemGamePlay::Dragon dragon);
  bool MergeWithLater(size_t index);
  void Reset();

  engine::Running co_MergeDragon_;
};

// The prototype's menu, which slides in from the left.
class PanelDemo1Debug : public engine::InterfacePart {
  COMPONENT(PanelDemo1Debug)
 public:
  std::vector<engine::Ref<engine::Image>> showImage;  // while it is closed; while it is open
  engine::Ref<TouchController> showTouch, btnCreateSupDragon, btnCreateLitDragon;
  bool isShow = false;

  void OpenMenu() { Slide(true); }
  void CloseMenu() { Slide(false); }

 protected:
  void OnStarted() override;

 private:
  void Slide(bool opens);
};

}  // namespace VelGame
