// Pictures by path ("Item/Ico/1", "panel/card"). They are made at build time from content/pictures.
#pragma once
#include <string>
#include <string_view>

#include "engine/objects/fields.h"
#include "engine/scene/packed_picture.h"

namespace engine {

struct Sprite {
  std::string path;
  uint16_t number = 0;  // from 1 on
  Vec2 size{0};         // native size in design pixels
  Vec4 border{0};       // left, bottom, right, top: what a sliced picture keeps unstretched
  PackedPicture packed;
};

// The index of all pictures, read once; needs no window.
class Sprites {
 public:
  static const Sprite* Find(std::string_view path);  // none, logged once, when there is no such picture
  static bool Has(std::string_view path);
  static size_t Count();
  static const Sprite& Numbered(uint16_t number);
};

// The type of fields that name a picture.
struct PictureKind {
  static constexpr std::string_view what = "picture";
  static bool Exists(std::string_view name) { return Sprites::Has(name); }
};
using PictureName = NameOf<PictureKind>;

}  // namespace engine
