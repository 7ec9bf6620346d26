// When a lesson may begin, if not simply when the board is idle.
#pragma once
#include "engine/objects/object.h"

namespace VelGame {

// A condition. It holds no state, and this one never holds.
class GuideStartBase : public engine::Asset {
  ASSET(GuideStartBase)
 public:
  int32_t id = 0;
  virtual bool CanStart() const { return false; }  // asked once a frame
};

// Opens the shop as soon as nothing else is going on, and holds once that knows the player's scrolls.
class GSActiveScroll : public GuideStartBase {
  ASSET(GSActiveScroll)
 public:
  bool CanStart() const override;
};

// On a mask: the tutorial waits for its condition before it shows it.
class GuideStartController : public engine::Component {
  COMPONENT(GuideStartController)
 public:
  engine::Data<GuideStartBase> gStart;
  bool isRead = true;  // false holds the mask back, whatever the condition says

  bool CanStart() const { return isRead && gStart && gStart->CanStart(); }
};

}  // namespace VelGame
