// A picture that stands or lies in the world: ground, scenery, a dark veil over the board.
#pragma once
#include "engine/scene/shown.h"
#include "engine/scene/sprite.h"

namespace engine {

// Lies in its object's x-y plane, around the object's place.
class ScenePicture : public Component {
  COMPONENT(ScenePicture)
 public:
  static constexpr float pixelsPerUnit = 100;

  PictureName picture;  // below content/pictures
  Colour colour;
  Vec2 size{0};    // in units; (0, 0): the picture's native size
  Vec2 repeat{1};  // how often it is laid side by side
  bool facesCamera = false;
  bool additive = false;

  Vec2 Size() const;  // in units

 protected:
  void OnEnabled() override { Shown<ScenePicture>::Add(*this); }
  void OnDisabled() override { Shown<ScenePicture>::Remove(*this); }
};

}  // namespace engine
