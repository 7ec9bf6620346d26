// What tells at a glance how strong a dragon in a fight is. Only for the eye: nothing asks them anything.
#pragma once
#include "engine/scene/model.h"
#include "engine/ui/graphic.h"

namespace VelGame {

// On a little dragon's overlay: its step as a number, so that pairs are found without telling colours apart.
class DragonStepBadge : public engine::Component {
  COMPONENT(DragonStepBadge)
 public:
  engine::Ref<engine::Image> disc;
  engine::Ref<engine::Text> number;

 protected:
  void OnStarted() override;
};

// Below a super dragon's model: the light of its quality, and the stage that its entrance is played on.
class DragonAura : public engine::Component {
  COMPONENT(DragonAura)
 public:
  engine::Ref<engine::Model> model;  // set by whoever makes it
  engine::Ref<engine::Object> ring, stage;
  float stageTime = 6;  // so much of the movement "debut" is played on the stage

 protected:
  void OnLateFrame() override;
};

}  // namespace VelGame
