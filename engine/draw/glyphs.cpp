/*
 * Caches characters as distance fields in a texture array. Find answers from the map or has Draw
 * render the character, crop it and turn it into a field, which Place uploads to the next free
 * spot. When the last page is full, the map is emptied and the generation rises, so places handed
 * out earlier no longer hold. Construction, drawing and destruction all need the GL context.
 */
#include "engine/draw/glyphs.h"

#include <stdexcept>

#include "engine/system/resources.h"

namespace engine {

namespace {

constexpr int glyphSize = 44;  // serves texts from 14 to 100 pixels
constexpr int glyphReach = 7;
// Text outlines are measured against the header's constant, so it must change together with these
// two.
static_assert(Glyphs::reach == float(glyphReach) / glyphSize);
constexpr int glyphPageSize = 1024, glyphPages = 4;  // some 1,150 Chinese characters

}  // namespace

Glyphs::Glyphs() {
  if (TTF_Init() != 0) throw std::runtime_error(std::string("fonts: ") + TTF_GetError());
  // Order matters: Draw takes the first font that has the character. The number picks a face
  // within the file.
  for (const auto& [name, face] : {std::pair("fonts/round.otf", 0), {"fonts/chinese.ttc", 2}}) {
    const auto file = Resources::Find(name);
    if (!file) throw std::runtime_error(std::string(name) + " is missing: build the target 'pictures'");
    fonts_.emplace_back(TTF_OpenFontIndex(file->c_str(), glyphSize, face), &TTF_CloseFont);
    if (!fonts_.back()) throw std::runtime_error(*file + ": " + TTF_GetError());
    // Hinting would fit outlines to the pixel grid of this one size, but the field is scaled to
    // others.
    TTF_SetFontHinting(fonts_.back().get(), TTF_HINTING_NONE);
  }
  glGenTextures(1, &texture_);
  glBindTexture(GL_TEXTURE_2D_ARRAY, texture_);
  glTexStorage3D(GL_TEXTURE_2D_ARRAY, 1, GL_R8, glyphPageSize, glyphPageSize, glyphPages);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

Glyphs::~Glyphs() {
  glDeleteTextures(1, &texture_);
  // Fonts must be closed before TTF_Quit; left to the member's own destructor they would be closed
  // after it.
  fonts_.clear();
  TTF_Quit();
}

size_t Glyphs::Bytes() { return size_t(glyphPageSize) * glyphPageSize * glyphPages; }

// The reference holds until the pages begin anew, which a later Find may cause. Empty results are
// remembered too.
const Glyph& Glyphs::Find(char32_t character) {
  if (const auto found = known_.find(character); found != known_.end()) return found->second;
  const Glyph drawn = Draw(character);  // may begin the pages anew
  return known_[character] = drawn;
}

Glyph Glyphs::Draw(char32_t character) {
  TTF_Font* font = fonts_[0].get();
  for (auto& other : fonts_)
    if (TTF_GlyphIsProvided32(other.get(), character)) {
      font = other.get();
      break;
    }
  int left = 0;
  TTF_GlyphMetrics32(font, character, &left, nullptr, nullptr, nullptr, nullptr);
  const std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> drawn(
      TTF_RenderGlyph32_Blended(font, character, {255, 255, 255, 255}), &SDL_FreeSurface);
  if (!drawn) return {};

  // Cut it to the pixels that it covers.
  const auto alpha = [&](int x, int y) {
    // Blended surfaces have four bytes a pixel, and with white ink the alpha is the coverage. Rows
    // are stepped by pitch, as they may be padded.
    return static_cast<const uint8_t*>(drawn->pixels)[y * drawn->pitch + x * 4 + 3];
  };
  // The box starts inside out, so x1 stays at -1 if no pixel is covered.
  int x0 = drawn->w, x1 = -1, y0 = drawn->h, y1 = -1;
  for (int y = 0; y < drawn->h; y++)
    for (int x = 0; x < drawn->w; x++)
      if (alpha(x, y)) {
        x0 = std::min(x0, x);
        x1 = std::max(x1, x);
        y0 = std::min(y0, y);
        y1 = y;
      }
  if (x1 < 0) return {};
  const int width = x1 - x0 + 1, height = y1 - y0 + 1;
  coverage_.resize(size_t(width) * height);
  for (int y = 0; y < height; y++)
    for (int x = 0; x < width; x++) coverage_[size_t(y) * width + x] = alpha(x0 + x, y0 + y);

  const int fullWidth = width + 2 * glyphReach, fullHeight = height + 2 * glyphReach;
  Glyph glyph = Place(distances_.Make(coverage_, width, height, glyphReach), fullWidth, fullHeight);
  // The surface begins at the pen, or left of it for a character that reaches back.
  const Vec2 corner(x0 - glyphReach + std::min(0, left), TTF_FontAscent(font) - y0 + glyphReach);
  // Surface rows run down from the ascent, while the quad counts up from the baseline. With ascent
  // 40, y0 10 and height 30 the field's top is at 40 - 10 + 7 = 37 and its bottom at 37 - 44 = -7.
  // The half pixel matches the one Place takes off the uv.
  glyph.min = (Vec2(corner.x, corner.y - float(fullHeight)) + 0.5f) / float(glyphSize);
  glyph.max = (Vec2(corner.x + float(fullWidth), corner.y) - 0.5f) / float(glyphSize);
  glyph.empty = false;
  return glyph;
}

// Takes the next free place, row by row.
Glyph Glyphs::Place(const std::vector<uint8_t>& field, int width, int height) {
  if (x_ + width > glyphPageSize) {
    x_ = 0;
    y_ += rowHeight_ + 1;
    rowHeight_ = 0;
  }
  if (y_ + height > glyphPageSize) {
    x_ = y_ = rowHeight_ = 0;
    // Page 0 is about to be overwritten, so every known place is forgotten.
    if (++page_ == glyphPages) {
      page_ = 0;
      known_.clear();
      ++generation_;
    }
  }
  glBindTexture(GL_TEXTURE_2D_ARRAY, texture_);
  // Rows are packed tightly; the default alignment of 4 would misread a width such as 35.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, x_, y_, page_, width, height, 1, GL_RED, GL_UNSIGNED_BYTE,
                  field.data());
  Glyph glyph;
  glyph.page = page_;
  // Half a pixel off each side, so that a smoothed edge never takes in what lies beside it.
  glyph.uvMin = (Vec2(x_, y_) + 0.5f) / float(glyphPageSize);
  glyph.uvMax = (Vec2(x_ + width, y_ + height) - 0.5f) / float(glyphPageSize);
  x_ += width + 1;
  rowHeight_ = std::max(rowHeight_, height);
  return glyph;
}

}  // namespace engine
