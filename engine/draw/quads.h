// Flat pictures and characters, for effects and interface alike. They lie in one row and share their
// textures, so hundreds of them are one draw.
#pragma once
#include <GLES3/gl3.h>

#include <memory>
#include <vector>

#include "engine/draw/pages.h"
#include "engine/draw/program.h"

namespace engine {

// Where a quad's pixels come from.
enum class QuadKind : uint8_t {
  picture,  // strength: how grey it is; additive: how much it adds its light to what lies below
  glyph,    // strength: the distance at which it ends (128: its outline); additive: how soft that end is
  shine,  // a band of light that wanders over a picture; strength: where across the picture this corner lies
};

// Laid out as the graphics card reads it.
struct QuadVertex {
  Vec3 place{0};
  Vec2 uv{0};            // inside its picture, from the upper left corner
  uint32_t colour = 0;   // red in the lowest byte
  uint16_t picture = 0;  // its number; of a glyph, its page; 0 with a texture of its own
  QuadKind kind = QuadKind::picture;
  uint8_t strength = 0;
  uint8_t additive = 0;
};
static_assert(sizeof(QuadVertex) == 32);

using Quad = std::array<QuadVertex, 4>;  // its corners in turn, from any one

// What glowing things have as `additive`. With all of 255 they would burn out to white on light ground.
constexpr uint8_t glowLight = 150;

uint32_t Pack(Colour colour);

// What a quad needs that others don't: each costs a draw.
struct QuadExtra {
  std::shared_ptr<Material> material;  // its shader paints the quad
  GLuint texture = 0;                  // in place of the pages
  bool operator==(const QuadExtra&) const = default;
};

// A row of quads, in drawing order, with its copy on the graphics card.
class QuadList {
 public:
  QuadList() = default;
  ~QuadList();
  QuadList(const QuadList&) = delete;
  QuadList& operator=(const QuadList&) = delete;

  void Clear();
  bool IsEmpty() const { return quads_.empty(); }
  void Add(const Quad& quad, const QuadExtra& extra = {});
  // A whole picture over four corners: lower left, upper left, upper right, lower right.
  void AddPicture(const Sprite& sprite, const std::array<Vec3, 4>& corners, uint32_t colour, bool additive);

 private:
  friend class QuadPainter;
  struct Run {  // neighbours that are drawn at once
    QuadExtra extra;
    size_t first = 0, count = 0;
    // No glyphs, nothing grey or shining: a shader that takes half the time will do. That matters when one of
    // the pictures is large.
    bool onlyPictures = true, large = false;
    uint16_t alone = 0;  // the picture of all of them, when that lies on no page
    bool opaque = true;  // they hide what lies below, which then need not be read
  };
  std::vector<Quad> quads_;
  std::vector<Run> runs_;
  std::vector<uint16_t> pictures_;  // each once
  std::vector<uint8_t> listed_;     // by number: it is among them
  bool changed_ = true;
  GLuint buffer_ = 0, layout_ = 0;
};

// Draws rows of quads. Owned by the renderer.
class QuadPainter {
 public:
  explicit QuadPainter(GLuint glyphs);
  ~QuadPainter();
  QuadPainter(const QuadPainter&) = delete;

  // view takes a quad's place to the picture; size is the picture's, in pixels.
  void Draw(QuadList& list, const Mat4& view, Vec2 size, float time);
  // Lays the material over a finished picture, which its shader can read.
  void DrawFilter(const std::shared_ptr<Material>& material, GLuint picture, Vec2 size, float time);
  // A picture with a texture of its own, which repeats at its edges; 0 when there is no such picture.
  GLuint RepeatingTexture(const std::string& path);
  void BeginFrame();
  int DrawCount() const { return draws_; }  // since then
  size_t Bytes() const;                     // on the card

 private:
  struct Look {  // a program, and where its values are set
    Program program;
    GLint view, size, time;
    explicit Look(const std::string& paint);
  };
  void Send(QuadList& list);
  Look& Use(const std::shared_ptr<Material>& material);

  Look all_, pictures_;                                   // for quads of every kind; for mere pictures
  std::map<std::string, std::unique_ptr<Look>> special_;  // by the name of the material's shader
  std::map<std::string, GLuint> repeating_;
  PicturePages pages_;
  GLuint glyphs_ = 0, corners_ = 0;
  int draws_ = 0;
  QuadList filter_;
};

}  // namespace engine
