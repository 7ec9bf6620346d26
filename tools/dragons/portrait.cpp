/*
 * Renders a posed mesh in software, then stores or combines the pictures. Draw gets the vertices
 * in sample coordinates from Project, fills triangles against a depth buffer with colours from
 * Shade, marks outlines by comparing depths, and averages blocks of samples into pixels. Larger
 * depth is nearer throughout, and depth is scaled like x and y, which the outline threshold relies
 * on. Put lays one picture over another, and Save writes a PNG.
 */
#include "tools/dragons/portrait.h"

#include <SDL_image.h>

#include <algorithm>
#include <cmath>

namespace dragons {

using engine::Mat4;
using engine::Vec2;
using engine::Vec4;

namespace {

constexpr int samples = 3;  // a side of every pixel
const Vec3 ink(0.13f, 0.07f, 0.22f);

struct Corner {
  Vec3 place, normal, colour;  // place: pixels, and depth towards the viewer
  float light;
  bool shown;
};

// Expects `sun` as a unit vector and the viewer along +z. Side-on to the sun `wrapped` is still
// 0.35 / 1.35, about 0.26; it reaches zero only at a dot product of -0.35.
Vec3 Shade(const Corner& at, const Vec3& sun) {
  Vec3 normal = glm::normalize(at.normal);
  // Light wraps around soft things; the sky is cool, the ground sends some warmth back.
  float wrapped = std::clamp((dot(normal, sun) + 0.35f) / 1.35f, 0.0f, 1.0f);
  Vec3 around = glm::mix(Vec3(0.60f, 0.52f, 0.56f), Vec3(0.62f, 0.66f, 0.80f), normal.y * 0.5f + 0.5f);
  Vec3 colour =
      at.colour * (around * at.light + Vec3(0.66f, 0.62f, 0.54f) * wrapped * (0.4f + 0.6f * at.light));
  // The highlight uses the direction halfway between sun and viewer. The rim grows as the normal
  // turns away from the viewer and fades to nothing on surfaces facing straight down.
  float shine = std::pow(std::max(0.0f, dot(normal, glm::normalize(sun + Vec3(0, 0, 1)))), 40.0f);
  float rim = std::pow(1 - std::clamp(normal.z, 0.0f, 1.0f), 3.0f) * (0.5f + 0.5f * normal.y);
  return glm::min(colour + 0.20f * shine + Vec3(0.35f, 0.36f, 0.42f) * rim * at.light, Vec3(1));
}

// Does a vertex belong to the part?
bool Belongs(const engine::Mesh& mesh, const engine::MeshVertex& vertex, Part part) {
  // The first bone alone decides, and for the head only that bone and its direct children count,
  // so a grandchild is left out.
  auto& bone = mesh.bones[vertex.bones[0]];
  return part == Part::all || bone.name == "head" ||
         (bone.parent >= 0 && mesh.bones[size_t(bone.parent)].name == "head");
}

// The model's vertices where they lie in a picture of `side` pixels.
std::vector<Corner> Project(const engine::Mesh& mesh, const Skin& skin, const View& view, int side) {
  std::vector<Mat4> pose;
  mesh.Pose(*mesh.FindClip(view.clip), view.time, pose);
  // Each call multiplies from the right, so a point is moved by the target first, then turned by
  // yaw, then by pitch.
  Mat4 camera = glm::rotate(Mat4(1), view.pitch, Vec3(1, 0, 0));
  camera = glm::rotate(camera, view.yaw, Vec3(0, 1, 0));
  camera = glm::translate(camera, -view.target);

  std::vector<Corner> corners;
  Vec3 low(1e9f), high(-1e9f);
  for (auto& vertex : mesh.near.vertices) {
    Mat4 bones(0);
    for (size_t i = 0; i < 4; i++) bones += pose[vertex.bones[i]] * (float(vertex.weights[i]) / 255);
    Corner corner{camera * bones * Vec4(vertex.position, 1), camera * bones * Vec4(vertex.normal, 0), Vec3(0),
                  float(vertex.light) / 255, true};
    constexpr float distance = 9;  // a long lens
    // Depth stays unchanged while x and y grow with nearness: at z = 3 by 9 / 6 = 1.5, at z = -9
    // they halve.
    corner.place *= Vec3(Vec2(distance / (distance - corner.place.z)), 1);
    // What the skin's shares leave over is white: shares of 0.5 and 0.2 leave 0.3.
    float white = 1;
    for (size_t i = 0; i < skin.size(); i++) {
      float share = float(vertex.colours[i]) / 255;
      corner.colour += skin[i] * share;
      white -= share;
    }
    corner.colour += Vec3(std::max(0.0f, white));
    bool belongs = Belongs(mesh, vertex, view.part);
    corner.shown = belongs;
    if (belongs) {
      low = glm::min(low, corner.place);
      high = glm::max(high, corner.place);
    }
    // Hidden corners are kept too, because the triangle indices count through all vertices.
    corners.push_back(corner);
  }

  // Room for the outline plus one pixel on each side: with outline 2 and a side of 300 the edge is
  // 9, leaving 282 samples for the longer extent.
  float edge = (view.outline + 1) * samples;
  float scale = float(side) / view.height;
  Vec3 centre(0);
  if (view.height == 0) {
    scale = (float(side) - 2 * edge) / std::max(high.x - low.x, high.y - low.y);
    centre = (low + high) * 0.5f;
  }
  for (auto& corner : corners)  // pixels count downwards
    corner.place = (corner.place - centre) * Vec3(scale, -scale, scale) + Vec3(side, side, 0) * 0.5f;
  return corners;
}

}  // namespace

void Picture::Put(const Picture& other, int x, int y) {
  for (int row = 0; row < other.height; row++)
    for (int column = 0; column < other.width; column++) {
      if (x + column >= width || y + row >= height) continue;
      auto& to = pixels[size_t((y + row) * width + x + column)];
      auto& from = other.pixels[size_t(row * other.width + column)];
      // `from` is premultiplied, so it is added whole and only what lies below is weakened.
      to = from + to * (1 - from.a);
    }
}

void Picture::Save(const std::string& path) const {
  std::vector<uint8_t> bytes;
  for (auto& pixel : pixels) {
    // Undoes the premultiplying: red 0.5 at alpha 0.5 is written as 255. Empty pixels would divide
    // by zero, so their colour becomes 0.
    for (int i = 0; i < 3; i++)
      bytes.push_back(
          uint8_t(std::lround(255 * std::clamp(pixel.a > 0 ? pixel[i] / pixel.a : 0, 0.0f, 1.0f))));
    bytes.push_back(uint8_t(std::lround(255 * pixel.a)));
  }
  // The surface borrows `bytes`, which must outlive it.
  auto* surface =
      SDL_CreateRGBSurfaceWithFormatFrom(bytes.data(), width, height, 32, width * 4, SDL_PIXELFORMAT_RGBA32);
  SDL_RWops* file = SDL_RWFromFile(path.c_str(), "wb");
  // The last 0 leaves the file open, so that the result of closing it can be checked below.
  bool saved = surface && file && IMG_SavePNG_RW(surface, file, 0) == 0;
  if (file && SDL_RWclose(file) != 0) saved = false;  // a full disk often shows only here
  SDL_FreeSurface(surface);
  if (!saved) throw std::runtime_error("can't write " + path);
}

Picture Draw(const engine::Mesh& mesh, const Skin& skin, const View& view, int size) {
  int side = size * samples;
  auto corners = Project(mesh, skin, view, side);

  const Vec3 sun = glm::normalize(Vec3(-0.45f, 0.75f, 0.6f));
  constexpr float nothing = -1e9f;
  std::vector<float> depth(size_t(side * side), nothing);
  std::vector<Vec3> colours(depth.size());
  auto& indices = mesh.near.indices;
  for (size_t i = 0; i < indices.size(); i += 3) {
    auto &a = corners[indices[i]], &b = corners[indices[i + 1]], &c = corners[indices[i + 2]];
    float area =
        (b.place.x - a.place.x) * (c.place.y - a.place.y) - (b.place.y - a.place.y) * (c.place.x - a.place.x);
    // Flipping y made the area of front faces negative. Zero area is dropped too, which spares the
    // divisions below a zero divisor.
    if (area >= 0 || !a.shown || !b.shown || !c.shown) continue;  // seen from behind, or hidden
    Vec3 low = glm::min(a.place, glm::min(b.place, c.place));
    Vec3 high = glm::max(a.place, glm::max(b.place, c.place));
    for (int y = std::max(0, int(low.y)); y <= std::min(side - 1, int(high.y)); y++)
      for (int x = std::max(0, int(low.x)); x <= std::min(side - 1, int(high.x)); x++) {
        float px = float(x) + 0.5f, py = float(y) + 0.5f;
        float u = ((b.place.x - px) * (c.place.y - py) - (b.place.y - py) * (c.place.x - px)) / area;
        float v = ((c.place.x - px) * (a.place.y - py) - (c.place.y - py) * (a.place.x - px)) / area;
        float w = 1 - u - v;
        if (u < 0 || v < 0 || w < 0) continue;
        float z = a.place.z * u + b.place.z * v + c.place.z * w;
        auto at = size_t(y * side + x);
        if (z <= depth[at]) continue;
        depth[at] = z;
        Corner point{Vec3(0), a.normal * u + b.normal * v + c.normal * w,
                     a.colour * u + b.colour * v + c.colour * w, a.light * u + b.light * v + c.light * w,
                     true};
        colours[at] = Shade(point, sun);
      }
  }

  // The outline: around the whole, and finer where one part stands far before another. Every place that
  // stands out from a neighbour darkens what lies behind it within reach.
  int reach = int(std::lround(view.outline * samples));
  // With a side of 300, a neighbour must lie at least 21 samples deeper to count as a gap; the
  // empty background does.
  float step = float(side) * 0.07f;
  std::vector<bool> lines(depth.size());
  for (int y = 1; y < side - 1; y++)
    for (int x = 1; x < side - 1; x++) {
      auto at = size_t(y * side + x);
      float behind = depth[at] - step;
      if (depth[at] == nothing ||
          std::min(std::min(depth[at - 1], depth[at + 1]),
                   std::min(depth[at - size_t(side)], depth[at + size_t(side)])) > behind)
        continue;
      for (int dy = std::max(-reach, -y); dy <= std::min(reach, side - 1 - y); dy++)
        for (int dx = std::max(-reach, -x); dx <= std::min(reach, side - 1 - x); dx++) {
          auto other = size_t((y + dy) * side + x + dx);
          // Both are squared: a reach of 6 gives 36 over the background but 7 over the model, a
          // radius of about 2.6 samples.
          int distance = dx * dx + dy * dy,
              most = depth[other] == nothing ? reach * reach : reach * reach / 5;
          if (distance <= most && depth[other] < behind) lines[other] = true;
        }
    }

  Picture picture(size, size);
  for (int y = 0; y < side; y++)
    for (int x = 0; x < side; x++) {
      auto at = size_t(y * side + x);
      bool empty = depth[at] == nothing;
      if (empty && !lines[at]) continue;
      Vec3 colour = empty ? ink : lines[at] ? glm::mix(colours[at], ink, 0.75f) : colours[at];
      float share = 1.0f / (samples * samples);
      // Six of nine samples filled give alpha 2/3 with the colours weighted alike, which smooths
      // edges and keeps the pixel premultiplied.
      picture.pixels[size_t(y / samples * size + x / samples)] += Vec4(colour, 1) * share;
    }
  return picture;
}

}  // namespace dragons
