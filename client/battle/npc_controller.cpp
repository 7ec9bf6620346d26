#include "client/battle/npc_controller.h"

namespace VelGame {

// The bodies come with the waves.
void NPCController::OnStarted() {}
void NPCController::OnFrame() {}
void NPCController::OnDestroyed() {}

FIELDS(NPCController)

}  // namespace VelGame
