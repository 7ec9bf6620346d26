// The characters that texts have needed so far, on pages of the graphics card.
#pragma once
#include <GLES3/gl3.h>
#include <SDL_ttf.h>

#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/draw/distance_field.h"
#include "engine/objects/types.h"

namespace engine {

struct Glyph {
  Vec2 min{0}, max{0};  // its quad at size 1, from where it starts on the baseline; y upwards
  Vec2 uvMin{0}, uvMax{0};
  int page = 0;
  bool empty = true;  // a space
};

// Draws a character when it is first asked for. Owned by the renderer.
class Glyphs {
 public:
  // How far around a character its distance field reaches, at size 1: no outline can be wider.
  static constexpr float reach = 7.f / 44;

  Glyphs();
  ~Glyphs();
  Glyphs(const Glyphs&) = delete;

  const Glyph& Find(char32_t character);
  // Raised when the pages were full and began anew: whatever holds places on them must be built again.
  int Generation() const { return generation_; }
  static size_t Bytes();  // on the card
  GLuint Texture() const { return texture_; }

 private:
  using Font = std::unique_ptr<TTF_Font, void (*)(TTF_Font*)>;
  Glyph Draw(char32_t character);
  Glyph Place(const std::vector<uint8_t>& field, int width, int height);

  std::vector<Font> fonts_;  // the first one that has a character draws it
  std::unordered_map<char32_t, Glyph> known_;
  DistanceField distances_;
  std::vector<uint8_t> coverage_;
  GLuint texture_ = 0;
  int page_ = 0, x_ = 0, y_ = 0, rowHeight_ = 0, generation_ = 0;
};

}  // namespace engine
