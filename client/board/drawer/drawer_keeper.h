// What makes a play scene one that is played in the drawer.
#pragma once
#include "client/data/mem_game_play.h"

namespace VelGame {

// Beside the UIMergeView. Sets the drawer up once the scene stands, and makes a card of every little dragon
// of the scene as soon as there is a slot for it: the stored ones, and those that an item or a draw brings.
// The account keeps cards and little dragons in one list, so the same dragons live on the grid in a scene
// without it.
class DrawerKeeper : public engine::Component {
  COMPONENT(DrawerKeeper)
 protected:
  void OnLateFrame() override;

 private:
  void SetUp();
  void TakeInDragons();
  void TakeIn(MemGamePlay::Dragon dragon, int32_t slot);
  void RestoreCopies();

  bool isSetUp_ = false;
};

}  // namespace VelGame
