// A model as plain data: a skin of triangles over bones, and the bones' movements. Files are made at build
// time by tools/dragons. Models look along +z, with +y up; one unit is about the height of a little dragon.
#pragma once
#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/types.h"

namespace engine {

// The colours that a skin gives a model. What a vertex's shares leave of 255 is white.
enum class ColourSlot { main, belly, horn, wing, accent, iris, dark };
constexpr int colourSlotCount = 7;

// Laid out as the graphics card reads it.
struct MeshVertex {
  Vec3 position{0};
  Vec3 normal{0, 1, 0};
  std::array<uint8_t, 4> bones{};
  std::array<uint8_t, 4> weights{};  // of the four bones; their sum is 255
  std::array<uint8_t, 7> colours{};  // shares of the skin's colours, by ColourSlot; their sum is at most 255
  uint8_t light = 255;               // how much of the sky reaches this place: 255 open, 0 hidden in a fold
};
static_assert(sizeof(MeshVertex) == 40);

struct MeshShape {
  std::vector<MeshVertex> vertices;
  std::vector<uint32_t> indices;  // three for each triangle, counter-clockwise seen from outside
};

struct MeshBone {
  std::string name;
  int parent = -1;   // stands earlier in the list; the first bone alone has none
  Vec3 position{0};  // at rest, in the model's space; at rest no bone is turned
};

// Where a bone is, compared with its rest and seen from its parent.
struct BoneKey {
  Vec3 move{0};
  Quat turn{1, 0, 0, 0};
  Vec3 scale{1};
};

struct MeshClip {
  static constexpr float framesPerSecond = 30;
  std::string name;
  bool loops = false;
  int frameCount = 1;
  std::vector<BoneKey> keys;  // frame after frame, in each one key for every bone

  float Length() const { return float(frameCount - 1) / framesPerSecond; }
};

class Mesh {
 public:
  static constexpr size_t maxBones = 32;

  MeshShape near;  // for close views
  MeshShape far;   // the same with far fewer triangles, for the many on the board
  std::vector<MeshBone> bones;
  std::vector<MeshClip> clips;

  const MeshClip* FindClip(std::string_view name) const;  // none when the model has no such state

  // For every bone the matrix that takes a vertex from rest to its place at this time of the clip. Times
  // beyond the end start again in clips that loop and stay at the end in others.
  void Pose(const MeshClip& clip, float time, std::vector<Mat4>& matrices) const;

  // The file's bytes. Decode and Load throw a std::runtime_error that says what is wrong with the file.
  std::string Encode() const;
  static Mesh Decode(std::string_view bytes);
  void Save(const std::string& path) const;
  static Mesh Load(const std::string& path);
};

}  // namespace engine
