// What the tutorial's scripts look up in the play scene.
#pragma once
#include "client/data/mem_game_play.h"

namespace VelGame {

class MemGuide;
class PanelDragonMapController;
class UIMergeView;

// Only for use while the play scene lives. What a dragon lacks is none.
struct GuideTargets {
  using Dragon = MemGamePlay::Dragon;

  static MemGuide& Steps();
  static MemGamePlay& Dragons();
  static engine::Ref<UIMergeView> Drawer();  // none in a scene without one

  static engine::Ref<PanelDragonMapController> Overlay(Dragon dragon);
  static engine::Ref<engine::Object> OverlayArea(Dragon dragon);  // where it is grabbed
  static engine::Ref<engine::Object> Card(Dragon dragon);         // in the drawer
  static engine::Ref<engine::Object> CardArea(Dragon dragon);

  static int32_t IdOf(Dragon dragon) { return dragon && dragon->stData ? dragon->stData->id() : -1; }
  static int32_t StepOf(Dragon dragon) { return dragon && dragon->stData ? dragon->stData->step() : -1; }
  // The first little dragon that has a partner of its step, and that one; two nones without a pair.
  static std::array<Dragon, 2> FindPair(const MemGamePlay::DragonList& dragons);

  // What the counting lessons count.
  static int32_t FirstStepDragonCount();
  static int32_t LitAndGoldDragonCount();
};

}  // namespace VelGame
