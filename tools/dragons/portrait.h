// Draws models into pictures without a graphics card: the heads on cards and buttons.
#pragma once
#include <string>

#include "tools/dragons/dragon.h"

namespace dragons {

struct Picture {
  int width = 0, height = 0;
  std::vector<engine::Vec4> pixels;  // premultiplied

  Picture(int w, int h) : width(w), height(h), pixels(size_t(w * h)) {}
  void Put(const Picture& other, int x, int y);
  void Save(const std::string& path) const;
};

// What a picture shows: all, or the head alone.
enum class Part { all, head };

struct View {
  Part part = Part::all;
  std::string clip = "idle_wait";
  float time = 0.4f;
  float yaw = -0.45f, pitch = 0.22f;  // where the camera stands, around the target
  Vec3 target{0};
  float height = 0;   // of what the picture shows; 0: as much as the part needs
  float outline = 2;  // in pixels
};

Picture Draw(const engine::Mesh& mesh, const Skin& skin, const View& view, int size);

}  // namespace dragons
