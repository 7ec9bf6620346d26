/*
 * Moves the map after the frame's other work, wraps its z and eases its speed towards targetSpeed.
 */
#include "client/board/scenery/map_block_move_controller.h"

#include "client/board/scenery/camera_controller.h"

namespace VelGame {

void MapBlockMoveController::OnStarted() {
  beginRootPos_ = object().WorldPosition().z;
  targetSpeed = moveSpeed;
  CameraController::AddObject(object());
}

void MapBlockMoveController::OnLateFrame() {
  const float delta = engine::Now().delta;
  engine::Vec3 place = object().ToWorld(moveSpeed * delta);
  const float way = blockLength * float(repeatIndex);
  // With way 240 and a start at 0, z -250 gives trunc(-1.04) = -1, so z becomes -10. A way of 0
  // would divide by zero.
  if (way > 0) place.z -= way * std::trunc((place.z - beginRootPos_) / way);
  object().SetWorldPosition(place);
  moveSpeed = engine::Mix(moveSpeed, targetSpeed, std::min(delta, 1.f));
}

FIELDS(MapBlockMoveController, moveSpeed, blockLength, repeatIndex)

}  // namespace VelGame
