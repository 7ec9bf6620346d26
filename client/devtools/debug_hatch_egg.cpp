// What a tap on an egg button does while its isEggDebug is on.
#include "client/board/drawer/btn_egg_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scene/grid_controller.h"
#include "client/data/data_system.h"

namespace VelGame {

void BtnEggBase::DebugHatchEgg() {
  const auto& scene = *GamePlayScene::Instance;
  engine::Vec3 place;
  // Takes place by reference, so it reads the position that the branches below have put there by
  // the time they call it. The level is set before the reload, so that the model is loaded for the
  // finished dragon.
  const auto create = [&](int32_t slot, int32_t appearance, int32_t star, int32_t breakLv) {
    const auto dragon = scene.memData->CreateDebugDragonEvent(eDragonID, place.x, place.z, slot, appearance);
    dragon->InitLevel(eDragonLevel, star, breakLv);
    scene.Dragon->ReloadDragon(dragon);
  };
  const auto record = CfgMgr::GetRecordById<Config::dragon_map>(eDragonID);  // before a slot is taken

  if (MemDragonMap::IsLitDragon(eDragonID)) {
    int32_t slot;
    scene.gridController->GetOneEmptyId(slot, place);
    return create(slot, 1, -1, -1);
  }

  place = scene.gridController->GetSupDragonPos();
  // Asks for a free cell on each call, because the dragon created just before has taken one. Star
  // and breaks follow from the level.
  const auto createSuper = [&](int32_t appearance) {
    create(scene.memData->GetFreeSupDragonGridIndex(), appearance,
           MemDragonMap::GetPlayerDragonStarByLevel(eDragonLevel),
           DataSystem::GetDragonFakeBreakLv(eDragonLevel));
  };
  // Without showAllState only the chosen appearance is created; with it, one dragon for each
  // appearance, numbered from 1: three for quality 3, otherwise two.
  if (!showAllState) return createSuper(eDragonUIIdx);
  constexpr int32_t hero = 3;
  const int32_t appearances = record->quality() == hero ? 3 : 2;
  for (int32_t appearance = 1; appearance <= appearances; ++appearance) createSuper(appearance);
}

}  // namespace VelGame
