/*
 * Works out a picture's extent in units, from its own field or else from the sprite's native
 * pixels.
 */
#include "engine/scene/picture.h"

namespace engine {

Vec2 ScenePicture::Size() const {
  if (size != Vec2(0)) return size;
  const Sprite* sprite = Sprites::Find(picture.empty() ? "white" : std::string_view(picture));
  return sprite ? sprite->size / pixelsPerUnit : Vec2(0);
}

FIELDS(ScenePicture, picture, colour, size, repeat, facesCamera, additive)

}  // namespace engine
