#include "engine/scene/picture.h"

namespace engine {

FIELDS(ScenePicture, picture, colour, size, repeat, facesCamera, additive)

}  // namespace engine
