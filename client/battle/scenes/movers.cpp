/*
 * Moves objects frame by frame in three independent ways: along a track, as a tail behind another
 * object, and in a steady drift. The track mover also shares a count of enemies still on their
 * way, and the last one to arrive or to be destroyed sets the dragons' sideways movement going.
 */
#include "client/battle/scenes/movers.h"

#include "client/battle/scenes/track_system.h"
#include "client/board/scene/dragon_controller.h"
#include "client/data/dragon_system.h"
#include "client/data/scene_hooks.h"
#include "client/ui/ui_system.h"

namespace VelGame {

using engine::Vec3;

// --- enemies ---

void NPCMoveController::Init(std::shared_ptr<TrackEngine> trackEngine) {
  track_ = std::move(trackEngine);
  object().SetRotation({0, 180, 0});
}

void NPCMoveController::OnFrame() {
  if (!track_) return;
  const auto step = track_->UpdatePosition(engine::Now().delta);
  if (!step) return;
  const Vec3 before = object().WorldPosition();
  const engine::Vec2 place = UISystem::Instance().ConverCfgPos2RootPos(step->pos);
  // The track is flat: its second coordinate becomes z, and the height stays as it was.
  object().SetPosition({place.x, object().Position().y, place.y});
  const Vec3 way = object().WorldPosition() - before;
  // Flying along +x gives atan2 = 0 and a yaw of 90, along +z 90 and a yaw of 0. Without movement
  // the old yaw is kept, as atan2(0, 0) would turn the model to 90.
  if (way.x != 0 || way.z != 0) object().SetRotation({0, 90 - glm::degrees(std::atan2(way.z, way.x)), 0});
  if (!step->trackFinish) return;
  const float yaw = object().WorldRotation().y;
  // The further it has to turn, the longer it takes: a yaw of 90 gives 0.5, one of 180 gives 0.
  RotateTo(object(), {0, 180, 0}, std::abs(yaw - 180) / 180);
  Arrive();
}

void NPCMoveController::OnDestroyed() { Arrive(); }

void NPCMoveController::Arrive() {
  // Both the end of the track and the destruction lead here, but each enemy may lower the count
  // just once. One without a track doesn't count.
  if (!track_ || std::exchange(arrived_, true)) return;
  auto* dragons = SceneHooks::dragons.Get();
  if (!dragons || --dragons->waitEndTrackNum > 0) return;
  dragons->waitEndTrackNum = 0;
  if (auto* scene = DragonSystem::Instance().dragonCtrl.Get()) scene->SetDragonLRMove();
}

// --- others ---

void SnakeMoveController::OnStarted() { posList_ = {object().WorldPosition()}; }

void SnakeMoveController::OnLateFrame() {
  if (!tailObject) return;
  const Vec3 here = object().WorldPosition();
  const size_t most = size_t(std::max(maxPosCount, 1));
  // A standing object adds nothing, so its tail stops too. With maxPosCount 10 the tail settles
  // nine recorded places behind.
  if (posList_.empty() || (posList_.back() != here && posList_.size() <= most)) posList_.push_back(here);
  if (posList_.size() < most) return;
  Vec3 place = posList_.front();
  posList_.pop_front();
  if (const float distance = glm::distance(here, place); distance > maxLen)
    place = here + (place - here) / distance * (maxLen - 1);
  tailObject->SetWorldPosition(place);
}

void MoveController::OnFrame() {
  const engine::Mat4& axes = object().WorldMatrix();
  const Vec3 way = moveSpeed * engine::Now().delta;
  // Normalizing takes the object's scale out of the speed.
  const auto along = [&](int axis) { return glm::normalize(Vec3(axes[axis])) * way[axis]; };
  object().SetWorldPosition(object().WorldPosition() + along(0) + along(1) + along(2));
}

FIELDS(NPCMoveController)
FIELDS(SnakeMoveController, tailObject, maxLen, maxPosCount)
FIELDS(MoveController, moveSpeed)

}  // namespace VelGame
