// Lets parts of the play scene show made-up things.
#pragma once
#include "engine/ui/controls.h"

namespace VelGame {

// Two buttons that present draws which never happened. Nothing is granted or sent.
class GamePlayUIView : public engine::Component {
  COMPONENT(GamePlayUIView)
 public:
  engine::Ref<engine::Button> TestGetScrollBtn, TestGetScrollBtnLit;  // either may be none

  void TestGetScrollEvent();   // ten super dragons
  void TestGetScrollEvent2();  // one little dragon

 protected:
  void OnStarted() override;
};

}  // namespace VelGame
