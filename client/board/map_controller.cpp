#include "client/board/map_controller.h"

namespace VelGame {

FIELDS(MapController)

}  // namespace VelGame
