#include "client/board/dragon_controller.h"

namespace VelGame {

FIELDS(DragonController, randomEffect)

}  // namespace VelGame
