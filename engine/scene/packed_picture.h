// How a picture lies in pictures.bin: tools/pictures writes it, and the painter of quads reads it.
#pragma once
#include <algorithm>
#include <cstddef>

namespace engine {

// Four bytes a pixel, multiplied by alpha, with the edge repeated around them; then the same at a half and a
// quarter of the size. All of that is one packed piece.
struct PackedPicture {
  static constexpr int gap = 4;  // of repeated edge, so that the smaller levels don't mix neighbours
  static constexpr int longestSide = 2048 - 2 * gap;  // every device with OpenGL ES 3 takes these
  static constexpr int pageSize = 1024, pageLevels = 3;

  size_t offset = 0, length = 0;  // in the file
  int width = 0, height = 0;      // in pixels
  bool opaque = false;

  int FramedWidth() const { return Framed(width); }
  int FramedHeight() const { return Framed(height); }
  // Too large to share a page. Such a picture is never shown much smaller than it is, and has one level.
  bool IsAlone() const {
    return width * height > pageSize * pageSize / 4 || Framed(std::max(width, height)) > pageSize;
  }
  int Levels() const { return IsAlone() ? 1 : pageLevels; }

 private:
  static int Framed(int side) { return (side + 2 * gap + 3) / 4 * 4; }  // keeps the smaller levels in step
};

}  // namespace engine
