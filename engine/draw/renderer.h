// Draws the world: its cameras and canvases, from the lowest order to the highest.
#pragma once
#include "engine/draw/interface.h"
#include "engine/draw/models.h"

namespace engine {

// The part of a window that shows the world: Display::size, as large as it fits, in the middle.
struct Column {
  Vec2 corner{0}, size{0};  // in the window's pixels, from its lower left corner
  static Column In(Vec2 windowSize);
};

// Owned by the window. Only reads the world, never changes it.
class Renderer {
 public:
  Renderer();
  ~Renderer();
  Renderer(const Renderer&) = delete;

  void Draw(Vec2 windowSize);  // into its column
  size_t Bytes() const;        // what it holds on the graphics card
  int DrawCount() const { return quads_.DrawCount() + models_.DrawCount(); }  // of the last frame

 private:
  // A picture to draw on. When it is smooth, several samples
  // for each pixel give soft edges; Finish() makes one of them.
  struct Target {
    Ref<Camera> camera;
    Vec2 size{0};
    int samples = 0;
    GLuint texture = 0, frame = 0;
    GLuint smoothFrame = 0, smoothColour = 0, smoothDepth = 0;
    ~Target();
    void Begin(Vec2 pixels, bool smooth);
    void Finish();
    size_t Bytes() const;
  };
  Target& TargetOf(Ref<Camera> camera);
  Vec2 PixelsOf(const Camera& camera) const;  // of its picture, as large as the window shows it
  void BeginWindow();
  void FindModels(const Camera& camera);
  void DrawOnWindow(const Camera& camera);
  void DrawCamera(const Camera& camera);  // with the models found for it
  void DrawFilter(const Camera& camera);

  Glyphs glyphs_;
  QuadPainter quads_;
  ModelPainter models_;
  InterfacePainter interface_;
  Column column_;
  Target layer_;            // for cameras of the screen whose models get soft edges
  Target* onto_ = nullptr;  // what is being drawn on; none: the window itself
  std::vector<std::unique_ptr<Target>> targets_;
  QuadList ground_, effects_;
  GLuint below_ = 0;  // a copy of the finished picture, for filters
  // For a processor that draws, several samples for each pixel are too much: it softens the finished layer.
  const std::shared_ptr<Material> softEdges_;  // none: there is a graphics card

  // For one frame; kept for their memory.
  template <class T>
  struct InOrder {
    float order;
    size_t index;  // of two in the same order, the first one listed
    T* drawn;
    auto operator<=>(const InOrder& other) const {
      return std::pair(order, index) <=> std::pair(other.order, other.index);
    }
    bool operator==(const InOrder&) const = default;
  };
  std::vector<InOrder<const Camera>> onScreen_;
  std::vector<InOrder<const ScenePicture>> pictures_;
  std::vector<Model*> seen_;
};

}  // namespace engine
