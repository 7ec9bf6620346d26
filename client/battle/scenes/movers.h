// Components that move their object.
#pragma once
#include <deque>
#include <memory>

#include "engine/objects/tween.h"

namespace VelGame {

class TrackEngine;

// Flies an enemy's model along its path and turns it the way it flies. Tells the scene when it has arrived.
class NPCMoveController : public engine::Component {
  COMPONENT(NPCMoveController)
 public:
  void Init(std::shared_ptr<TrackEngine> trackEngine);
  bool HasArrived() const { return arrived_; }

 protected:
  void OnFrame() override;
  void OnDestroyed() override;  // one that dies on its way isn't waited for any longer

 private:
  void Arrive();
  std::shared_ptr<TrackEngine> track_;
  bool arrived_ = false;
};

// Lets another object follow its own one like a tail.
class SnakeMoveController : public engine::Component {
  COMPONENT(SnakeMoveController)
 public:
  engine::Ref<engine::Object> tailObject;
  float maxLen = 150;  // the tail is never further away
  int32_t maxPosCount = 10;

 protected:
  void OnStarted() override;
  void OnLateFrame() override;

 private:
  std::deque<engine::Vec3> posList_;  // where it was, the oldest first
};

// Drifts along its own axes.
class MoveController : public engine::Component {
  COMPONENT(MoveController)
 public:
  engine::Vec3 moveSpeed{0};  // a second

 protected:
  void OnFrame() override;
};

}  // namespace VelGame
