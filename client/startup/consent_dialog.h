// Asks the player before anything of his leaves the machine.
#pragma once
#include "engine/ui/controls.h"

namespace VelGame {

// Asks once, and remembers a yes in a file of its own: the preferences are cleared when the device gets its
// identifier. After a no it leaves a line that asks again when it is tapped.
class ConsentDialog : public engine::Component {
  COMPONENT(ConsentDialog)
 public:
  engine::Event<bool> answered;
  engine::Ref<engine::Object> question, afterRefusal;

  void Ask();  // answers at once when the player has agreed before
  void Agree();
  void Refuse();
};

}  // namespace VelGame
