// The button of the idle-reward box.
#pragma once
#include "engine/objects/routine.h"

namespace VelGame {

// Hides the box for five minutes after each use.
class BtnSRBoxController : public engine::Component {
  COMPONENT(BtnSRBoxController)
 public:
  engine::Ref<engine::Object> box;  // its model

  void BeginTime();  // hides both now; counts anew while they are hidden
  void Show();

 private:
  void SetShown(bool on);
  engine::Routine IE_Show();
  engine::Running co_showBox_;
};

}  // namespace VelGame
