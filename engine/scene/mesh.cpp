/*
 * Poses a model's bones, and turns a model into bytes and back. Encode and Decode must walk the
 * same fields in the same order and widths, since the file has no field marks; a change to one
 * needs the other and a new meshMark. Decode checks what Pose and the triangles rely on, such as
 * parents before children and indices in range, and throws at the first check that fails, so a
 * damaged file gives no half-read Mesh.
 */
#include "engine/scene/mesh.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <fstream>
#include <glm/gtc/matrix_transform.hpp>
#include <iterator>
#include <stdexcept>

namespace engine {

namespace {

// All numbers are little-endian, as on every device that the game runs on.
constexpr std::string_view meshMark = "MESH0001";

// Copies values byte by byte as they lie in memory, so T must be a plain type without pointers,
// and changing the layout of MeshVertex changes the file format.
class MeshWriter {
 public:
  std::string bytes;

  template <class T>
  void Put(const T& value) {
    bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
  }
  void PutText(const std::string& text) {
    Put(uint8_t(text.size()));
    bytes.append(text, 0, uint8_t(text.size()));
  }
};

// Never reads past the end and never trusts a count: a list must fit into what is left of the file.
class MeshReader {
 public:
  explicit MeshReader(std::string_view bytes) : left_(bytes) {}

  [[noreturn]] static void Fail(const char* what) {
    throw std::runtime_error(std::string("damaged model file (") + what + "): build it again");
  }
  static void Check(bool right, const char* what) {
    if (!right) Fail(what);
  }
  std::string_view Take(size_t size) {
    Check(size <= left_.size(), "it ends too early");
    auto taken = left_.substr(0, size);
    left_.remove_prefix(size);
    return taken;
  }
  template <class T>
  T Get() {
    T value;
    std::memcpy(&value, Take(sizeof value).data(), sizeof value);
    return value;
  }
  Vec3 GetVector() {
    auto vector = Get<Vec3>();
    // One sum tests all three: an infinity or NaN in one of them carries through.
    Check(std::isfinite(vector.x + vector.y + vector.z), "a place is no number");
    return vector;
  }
  std::string GetText() { return std::string(Take(Get<uint8_t>())); }
  size_t GetCount(size_t itemSize) {
    auto count = Get<uint32_t>();
    // Dividing, not multiplying, keeps a huge count from overflowing: with 20 bytes left and items
    // of 2, a count of 10 passes and 11 fails. The caller can then resize without making more
    // items than the file can hold.
    Check(count <= left_.size() / itemSize, "a list is longer than the file");
    return count;
  }
  bool AtEnd() const { return left_.empty(); }

 private:
  std::string_view left_;
};

void WriteShape(MeshWriter& out, const MeshShape& shape) {
  out.Put(uint32_t(shape.vertices.size()));
  for (auto& vertex : shape.vertices) out.Put(vertex);
  out.Put(uint32_t(shape.indices.size()));
  for (auto index : shape.indices) out.Put(uint16_t(index));
}

MeshShape ReadShape(MeshReader& in, size_t boneCount) {
  MeshShape shape;
  shape.vertices.resize(in.GetCount(sizeof(MeshVertex)));
  for (auto& vertex : shape.vertices) {
    vertex = in.Get<MeshVertex>();
    auto sum = vertex.position + vertex.normal;
    MeshReader::Check(std::isfinite(sum.x + sum.y + sum.z), "a vertex is no number");
    for (auto bone : vertex.bones) MeshReader::Check(bone < boneCount, "a vertex hangs on no bone");
  }
  shape.indices.resize(in.GetCount(sizeof(uint16_t)));
  MeshReader::Check(shape.indices.size() % 3 == 0, "half a triangle");
  for (auto& index : shape.indices) {
    index = in.Get<uint16_t>();
    MeshReader::Check(index < shape.vertices.size(), "a triangle without a vertex");
  }
  return shape;
}

// A clip keeps only what a bone really does: most only turn. Turns are held in steps of 1/32767.
constexpr int maxFrames = 60 * int(MeshClip::framesPerSecond);
enum MovedPart : uint8_t { partMove = 1, partTurn = 2, partScale = 4 };

void WriteClip(MeshWriter& out, const MeshClip& clip, size_t boneCount) {
  out.PutText(clip.name);
  out.Put(uint8_t(clip.loops));
  out.Put(uint16_t(clip.frameCount));
  // In the file all frames of a bone follow each other; in memory keys holds all bones of one
  // frame, then those of the next. With 10 bones, bone 3 in frame 2 is key 23.
  for (size_t bone = 0; bone < boneCount; bone++) {
    uint8_t parts = 0;
    for (int frame = 0; frame < clip.frameCount; frame++) {
      auto& key = clip.keys[frame * boneCount + bone];
      if (key.move != Vec3(0)) parts |= partMove;
      if (key.turn != Quat(1, 0, 0, 0)) parts |= partTurn;
      if (key.scale != Vec3(1)) parts |= partScale;
    }
    out.Put(parts);
    for (int frame = 0; frame < clip.frameCount; frame++) {
      auto& key = clip.keys[frame * boneCount + bone];
      if (parts & partMove) out.Put(key.move);
      // 0.5 is stored as 16384 and read back as 0.50002; ReadClip normalizes the turn to bring its
      // length back to 1.
      if (parts & partTurn)
        for (float part : {key.turn.w, key.turn.x, key.turn.y, key.turn.z})
          out.Put(int16_t(std::lround(part * 32767)));
      if (parts & partScale) out.Put(key.scale);
    }
  }
}

MeshClip ReadClip(MeshReader& in, size_t boneCount) {
  MeshClip clip;
  clip.name = in.GetText();
  clip.loops = in.Get<uint8_t>() != 0;
  clip.frameCount = in.Get<uint16_t>();
  // With no frames Pose would reach for frame -1.
  MeshReader::Check(clip.frameCount > 0 && clip.frameCount <= maxFrames, "a movement's length");
  clip.keys.resize(clip.frameCount * boneCount);
  for (size_t bone = 0; bone < boneCount; bone++) {
    // Parts without a flag have no bytes here and stay as resize made them.
    auto parts = in.Get<uint8_t>();
    for (int frame = 0; frame < clip.frameCount; frame++) {
      auto& key = clip.keys[frame * boneCount + bone];
      if (parts & partMove) key.move = in.GetVector();
      if (parts & partTurn) {
        float turn[4];
        for (float& part : turn) part = float(in.Get<int16_t>()) / 32767;
        key.turn = Quat(turn[0], turn[1], turn[2], turn[3]);
        MeshReader::Check(glm::length(key.turn) > 0.5f, "a turn without an axis");
        key.turn = glm::normalize(key.turn);
      }
      if (parts & partScale) key.scale = in.GetVector();
    }
  }
  return clip;
}

}  // namespace

const MeshClip* Mesh::FindClip(std::string_view name) const {
  for (auto& clip : clips)
    if (clip.name == name) return &clip;
  return nullptr;
}

// Fills matrices with one per bone, which takes a point of the resting model to its posed place.
// Negative time wraps from the end when the clip loops, else it holds the first frame: with a
// length of 2, -0.5 becomes 1.5.
void Mesh::Pose(const MeshClip& clip, float time, std::vector<Mat4>& matrices) const {
  float length = clip.Length();
  if (clip.loops && length > 0) time = std::fmod(time, length) + (time < 0 ? length : 0);
  float place = time > 0 ? std::min(time, length) * MeshClip::framesPerSecond : 0;
  // A place of 3.25 mixes frames 3 and 4 with a share of 0.25. At the last frame both are the
  // same, so a loop does not blend into its start.
  int frame = std::min(int(place), clip.frameCount - 1), next = std::min(frame + 1, clip.frameCount - 1);
  float share = place - float(frame);

  matrices.resize(bones.size());
  for (size_t i = 0; i < bones.size(); i++) {
    auto& from = clip.keys[frame * bones.size() + i];
    auto& to = clip.keys[next * bones.size() + i];
    auto& bone = bones[i];
    // Bone positions are all in the model's space, so the parent's is taken off to get the offset
    // from it.
    Vec3 rest = bone.position - (bone.parent < 0 ? Vec3(0) : bones[bone.parent].position);
    // q and -q are the same turn; mixing with the nearer one takes the short way round.
    Quat nearer = glm::dot(from.turn, to.turn) < 0 ? -to.turn : to.turn;
    Mat4 local = glm::mat4_cast(glm::normalize(from.turn * (1 - share) + nearer * share));
    Vec3 scale = glm::mix(from.scale, to.scale, share);
    for (int axis = 0; axis < 3; axis++) local[axis] *= scale[axis];
    local[3] = Vec4(rest + glm::mix(from.move, to.move, share), 1);
    matrices[i] = bone.parent < 0 ? local : matrices[bone.parent] * local;
  }
  // Takes each bone's resting place to the origin before the pose applies. It needs a loop of its
  // own, as children above use their parent's matrix without this shift.
  for (size_t i = 0; i < bones.size(); i++) matrices[i] = glm::translate(matrices[i], -bones[i].position);
}

std::string Mesh::Encode() const {
  MeshWriter out;
  out.bytes = meshMark;
  out.Put(uint8_t(bones.size()));
  for (auto& bone : bones) {
    out.PutText(bone.name);
    out.Put(int8_t(bone.parent));
    out.Put(bone.position);
  }
  WriteShape(out, near);
  WriteShape(out, far);
  out.Put(uint8_t(clips.size()));
  for (auto& clip : clips) WriteClip(out, clip, bones.size());
  return std::move(out.bytes);
}

Mesh Mesh::Decode(std::string_view bytes) {
  MeshReader in(bytes);
  MeshReader::Check(in.Take(meshMark.size()) == meshMark, "it is of another kind or version");
  Mesh mesh;
  mesh.bones.resize(in.Get<uint8_t>());
  MeshReader::Check(!mesh.bones.empty() && mesh.bones.size() <= maxBones, "the number of bones");
  for (size_t i = 0; i < mesh.bones.size(); i++) {
    auto& bone = mesh.bones[i];
    bone.name = in.GetText();
    bone.parent = in.Get<int8_t>();
    bone.position = in.GetVector();
    // Parents come before children, as Pose fills the matrices in one pass and reads the parent's.
    MeshReader::Check(i == 0 ? bone.parent == -1 : bone.parent >= 0 && bone.parent < int(i),
                      "a bone's parent");
  }
  mesh.near = ReadShape(in, mesh.bones.size());
  mesh.far = ReadShape(in, mesh.bones.size());
  mesh.clips.resize(in.Get<uint8_t>());
  for (auto& clip : mesh.clips) clip = ReadClip(in, mesh.bones.size());
  MeshReader::Check(in.AtEnd(), "something follows its end");
  return mesh;
}

void Mesh::Save(const std::string& path) const {
  std::ofstream file(path, std::ios::binary);
  file << Encode();
  file.close();
  // Asked after close, so a failed open, write or last flush shows here.
  if (!file) throw std::runtime_error("can't write " + path);
}

Mesh Mesh::Load(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  if (!file) throw std::runtime_error("can't read " + path + ": build the content first");
  return Decode(std::string(std::istreambuf_iterator<char>(file), {}));
}

}  // namespace engine
