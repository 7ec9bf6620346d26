// Draws models: all that share a mesh at once, each with its own pose, colours and place. They wear the
// shared material "model", whose shader decides how much each of their pixels costs.
#pragma once
#include <GLES3/gl3.h>

#include <unordered_map>

#include "engine/draw/program.h"
#include "engine/scene/model.h"

namespace engine {

// What a camera tells the painters.
struct ViewPoint {
  Mat4 view{1}, projection{1};
  Vec3 eye{0};
  Vec2 size{0};  // of the picture, in pixels
  float lean = 0;

  // Whether anything within reach of the place may be in the picture.
  bool Sees(Vec3 place, float reach) const;
  Mat4 Lean() const { return glm::rotate(Mat4(1), glm::radians(lean), Vec3(1, 0, 0)); }
};

class ModelPainter {
 public:
  ModelPainter();
  ~ModelPainter();
  ModelPainter(const ModelPainter&) = delete;

  // One camera's models: the solid ones and then, over what was drawn since, the see-through ones.
  void Gather(const std::vector<Model*>& models, const ViewPoint& from);
  void DrawSolid();
  void DrawClear();
  int DrawCount() const { return draws_; }
  void BeginFrame();
  size_t Bytes() const;  // of the meshes on the card

 private:
  // Laid out as the graphics card reads it.
  struct Instance {
    Vec4 rows[3];  // of the world matrix
    Vec4 colour;
    uint32_t skin[colourSlotCount];
    uint32_t firstRow;  // of its pose, inside its block
  };
  struct Shape {  // a mesh on the graphics card, until it has not been shown for a while
    GLuint layout = 0, vertices = 0, triangles = 0;
    GLsizei count = 0;
    float reach = 0;
    std::shared_ptr<const Mesh> mesh;  // so that its address is not used again meanwhile
    int64_t neededAt = 0;              // the frame
    ~Shape();
  };
  struct Group {  // instances that are drawn at once
    const Shape* shape;
    size_t block;  // of the poses
    bool clear, outlined;
    std::vector<Instance> instances;
    size_t first = 0;  // where they lie among all
  };
  struct Look {  // a program, and where its values are set
    Program program;
    GLint viewProjection, eye, sun, outline, ambient, fogColour, fogRange;
    explicit Look(const std::string& paint);
  };
  const Shape& Send(const std::shared_ptr<const Mesh>& whole, bool near);
  Group& GroupFor(const Shape& shape, size_t block, bool clear, bool outlined);
  void AddPose(const Mesh& mesh, const Model& model);
  void Use();
  void Prepare(const Look& look);
  void DrawGroups(bool clear);
  void DrawGroup(const Group& group);

  Look outline_;
  std::map<std::string, std::unique_ptr<Look>> looks_;  // by the name of the shader
  std::unordered_map<const MeshShape*, Shape> shapes_;
  GLuint poses_ = 0, instances_ = 0;
  std::vector<Vec4> rows_;  // of all bones; block after block
  std::vector<Mat4> bones_, bonesBefore_;
  std::vector<Group> groups_;
  std::vector<Instance> all_;
  size_t groupCount_ = 0;  // the rest are kept for their memory
  ViewPoint from_;
  int draws_ = 0;
  int64_t frame_ = 0;
};

}  // namespace engine
