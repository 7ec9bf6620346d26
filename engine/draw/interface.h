// Draws the interface: every canvas is one row of quads, built anew only when something on it has changed.
#pragma once
#include "engine/draw/effects.h"
#include "engine/draw/glyphs.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text_layout.h"

namespace engine {

class InterfacePainter {
 public:
  // pictureOf gives the texture that a camera draws on.
  InterfacePainter(QuadPainter& painter, Glyphs& glyphs, std::function<GLuint(Ref<Camera>)> pictureOf);

  // Lays out what has changed since the last frame.
  void Prepare(const std::vector<Ref<Canvas>>& canvases);
  bool Shows(Ref<Camera> camera) const;  // its picture is somewhere on them
  void Draw(const Canvas& canvas, Vec2 size, float time);

 private:
  struct Sheet {  // what is known of a canvas
    Ref<const Canvas> canvas;
    QuadList quads;
    uint64_t version = 0;
    int glyphs = 0;
    bool moves = false;                // particles are on it
    std::vector<Ref<Camera>> cameras;  // whose pictures are on it
  };
  struct Branch {  // what holds for everything below an object
    float alpha = 1;
    Vec2 clipMin{-1e9f}, clipMax{1e9f};
  };
  // A rectangle of a graphic, as its object sees it.
  struct Part {
    Vec2 min{0}, max{0}, uvMin{0}, uvMax{0};  // uv of the lower left and the upper right corner
    uint32_t colour = 0;
    uint16_t picture = 0;
    QuadKind kind = QuadKind::picture;
    uint8_t strength = 0, additive = 0;
  };

  Sheet& SheetOf(const Canvas& canvas);
  void Build(Sheet& sheet);
  void Walk(const Object& object, Branch branch);
  void AddImage(const Image& image, const Branch& branch);
  void AddFilled(const Image& image, const Part& whole, const QuadExtra& extra);
  void AddRawImage(const RawImage& image, const Branch& branch);
  void AddText(const Text& text, const Branch& branch);
  void AddShine(const Image& image, Part part, const QuadExtra& extra);
  void AddPart(const Part& part, const QuadExtra& extra = {});
  void AddCorners(const Quad& corners, const QuadExtra& extra);
  void AddCut(const Quad& corners, const QuadExtra& extra);

  QuadPainter& painter_;
  Glyphs& glyphs_;
  std::function<GLuint(Ref<Camera>)> pictureOf_;
  std::vector<std::unique_ptr<Sheet>> sheets_;

  // While a canvas is walked:
  Sheet* sheet_ = nullptr;
  QuadList* quads_ = nullptr;
  const Mat4* world_ = nullptr;  // of the object at hand
  Vec2 clipMin_{0}, clipMax_{0};
  TextLayout layout_;
  std::vector<Part> letters_;
  std::vector<QuadVertex> cut_, cutNext_;
};

}  // namespace engine
