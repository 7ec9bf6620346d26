#include "client/board/game_play_scene.h"

namespace VelGame {

FIELDS(GamePlayScene)

}  // namespace VelGame
