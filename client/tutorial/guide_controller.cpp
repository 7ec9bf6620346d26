#include "client/tutorial/guide_controller.h"

namespace VelGame {

FIELDS(GuideController)

}  // namespace VelGame
