#include "client/tutorial/guide_merge_dragon.h"

namespace VelGame {

FIELDS(GuideMergeDragon2)

}  // namespace VelGame
