// Draws the world: its cameras and canvases, from the lowest order to the highest.
#pragma once
#include "engine/draw/interface.h"
#include "engine/draw/models.h"

namespace engine {

// Owned by the window. Only reads the world, never changes it.
class Renderer {
 public:
  Renderer();
  ~Renderer();
  Renderer(const Renderer&) = delete;

  // Into a column of Display::size in the middle of a window of this size.
  void Draw(Vec2 windowSize);
  static Vec2 ColumnCorner(Vec2 windowSize);  // its lower left one
  size_t Bytes() const;                       // what it holds on the graphics card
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
  void BeginWindow();
  void FindModels(const Camera& camera);
  void DrawOnWindow(const Camera& camera);
  void DrawCamera(const Camera& camera);  // with the models found for it
  void DrawFilter(const Camera& camera);

  Glyphs glyphs_;
  QuadPainter quads_;
  ModelPainter models_;
  InterfacePainter interface_;
  Vec2 corner_{0};          // of the column, in the window
  Target layer_;            // for cameras of the screen whose models get soft edges
  Target* onto_ = nullptr;  // what is being drawn on; none: the window itself
  std::vector<std::unique_ptr<Target>> targets_;
  QuadList ground_, effects_;
  GLuint below_ = 0;  // a copy of the finished picture, for filters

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
