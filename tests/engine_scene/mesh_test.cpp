#include "engine/scene/mesh.h"

#include <gtest/gtest.h>

#include <glm/gtc/constants.hpp>
#include <stdexcept>

using namespace engine;

namespace {
// An arm of two bones; its clip turns the second by a quarter while the first moves up.
Mesh Arm() {
  Mesh mesh;
  mesh.bones = {{"root", -1, {0, 0, 0}}, {"hand", 0, {1, 0, 0}}};
  mesh.near.vertices.resize(3);
  mesh.near.vertices[1].position = {2, 0, 0};
  mesh.near.vertices[1].bones = {1, 0, 0, 0};
  mesh.near.vertices[1].weights = {255, 0, 0, 0};
  mesh.near.indices = {0, 1, 2};
  mesh.far = mesh.near;
  Quat quarter = glm::angleAxis(glm::half_pi<float>(), Vec3(0, 0, 1));
  mesh.clips = {{"wave", true, 3, {{}, {}, {.move = {0, 1, 0}}, {.turn = quarter}, {}, {}}}};
  return mesh;
}
}  // namespace

TEST(Mesh, ComesBackFromItsFileAndMoves) {
  Mesh mesh = Mesh::Decode(Arm().Encode());
  EXPECT_EQ(mesh.near.indices, Arm().near.indices);
  EXPECT_EQ(mesh.FindClip("none"), nullptr);
  auto* wave = mesh.FindClip("wave");
  ASSERT_NE(wave, nullptr);
  std::vector<Mat4> pose;
  for (float time : {1 / 30.0f, 3 / 30.0f}) {  // the second is one loop later
    mesh.Pose(*wave, time, pose);
    Vec3 tip = pose[1] * Vec4(mesh.near.vertices[1].position, 1);
    EXPECT_LT(glm::distance(tip, Vec3(1, 2, 0)), 0.001f) << time;
  }
}

TEST(Mesh, DamagedFilesGiveAnError) {
  std::string whole = Arm().Encode();
  for (size_t size = 0; size < whole.size(); size++)
    EXPECT_THROW(Mesh::Decode(whole.substr(0, size)), std::runtime_error) << size;
  std::vector<Mat4> pose;
  for (size_t place = 0; place < whole.size(); place++) {
    std::string damaged = whole;
    damaged[place] = char(0xff);
    try {
      Mesh mesh = Mesh::Decode(damaged);  // harmless damage may pass, but then the model must be usable
      for (auto& clip : mesh.clips) mesh.Pose(clip, 0.05f, pose);
    } catch (const std::runtime_error&) {
    }
  }
}
