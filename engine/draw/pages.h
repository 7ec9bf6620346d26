// The pictures on the graphics card. Each is unpacked when it is first drawn, so a screen costs the memory of
// what it shows, however many pictures the game has.
#pragma once
#include <GLES3/gl3.h>

#include <fstream>
#include <map>
#include <memory>
#include <vector>

#include "engine/scene/sprite.h"

namespace engine {

// Small pictures share a few pages, which begin anew when they are full; a large one has a texture of its own
// for as long as it is shown. Quads name a picture by its number, and a table on the card says where it lies
// now. Owned by the painter of quads.
class PicturePages {
 public:
  static constexpr int tableWidth = 256;

  PicturePages();
  ~PicturePages();
  PicturePages(const PicturePages&) = delete;

  void BeginFrame();
  void Need(const std::vector<uint16_t>& pictures);                    // they are there until the next call
  GLuint Pages() const { return pages_; }                              // a layer for each
  GLuint Alone(uint16_t picture) const { return alone_.at(picture); }  // one layer
  // By number: the picture's page plus its left edge, its upper edge, its width and its height.
  GLuint Table() const { return table_; }
  // A picture in a plain texture, which repeats at its edges. The caller deletes it.
  GLuint Copy(const Sprite& sprite);
  size_t Bytes() const;  // on the card

 private:
  struct Room;  // what is free on a page
  void BeginPages(size_t count);
  bool PutOnPage(const Sprite& sprite);  // false: there is no room
  void PutAlone(const Sprite& sprite);
  void Send(const Sprite& sprite, int page, int x, int y, Vec2 textureSize);
  std::vector<char> Unpack(const Sprite& sprite);

  std::ifstream file_;
  GLuint pages_ = 0, table_ = 0;
  std::vector<std::unique_ptr<Room>> rooms_;
  std::vector<bool> onPage_;       // by number
  std::vector<int64_t> neededAt_;  // likewise: the frame
  std::map<uint16_t, GLuint> alone_;
  int64_t frame_ = 0, fullAt_ = -1000;
  size_t copiedBytes_ = 0;
};

}  // namespace engine
