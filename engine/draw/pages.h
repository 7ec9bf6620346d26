// The pages of pictures on the graphics card. Each is unpacked when a picture on it is first drawn, so a
// screen waits for its own pictures only.
#pragma once
#include <GLES3/gl3.h>

#include <bitset>
#include <fstream>
#include <vector>

#include "engine/scene/sprite.h"

namespace engine {

using PageSet = std::bitset<256>;

// Owned by the painter of quads. Reads pictures.bin, which tools/pictures makes.
class PicturePages {
 public:
  PicturePages();
  ~PicturePages();
  PicturePages(const PicturePages&) = delete;

  GLuint Texture() const { return texture_; }  // a layer for each page
  void Need(const PageSet& pages);
  // A picture in a texture of its own, which repeats at its edges. The caller deletes it.
  GLuint Copy(const Sprite& sprite);

 private:
  void Load(size_t page);

  std::ifstream file_;
  std::vector<std::streamoff> places_;  // of the pages in the file, and its end
  int size_ = 0, levels_ = 0;
  PageSet loaded_;
  GLuint texture_ = 0;
};

}  // namespace engine
