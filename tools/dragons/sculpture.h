// The clay that dragons are made of. A sculpture collects soft lumps that melt into one another and solid
// pieces that stick out of them, and turns the lot into one mesh: the surface of the lumps is found on a
// grid, and every vertex takes bone, colour and shade from the lumps near it, so nothing is weighted by hand.
#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/scene/mesh.h"

namespace dragons {

using engine::ColourSlot;
using engine::Vec3;

// A soft lump: an ellipsoid, or a cone with round ends.
struct Lump {
  std::string bone;
  Vec3 from{0}, to{0};  // the same for an ellipsoid
  Vec3 radius{1};       // of a cone: x at `from`, y at `to`
  float melt = 0.08f;   // how widely it melts into the lumps before it
  ColourSlot colour = ColourSlot::main;
  Vec3 middle{0};  // of the ball around it, which the sculpture fills in
  float ball = 0;

  float Distance(Vec3 place) const;  // below 0 inside
};

// Colour laid over the lumps' main colour, inside an ellipsoid.
struct Paint {
  ColourSlot colour = ColourSlot::belly;
  Vec3 centre{0}, radius{1};
  float soft = 0.05f;  // width of the edge
};

// The outline of a solid piece from its root to its tip.
enum class Outline { spike, leaf, petal, rod };

// A solid piece that grows out of the body: horn, ear, quill, feather, toe.
struct Sprout {
  std::string bone;
  std::vector<Vec3> spine;  // the points that it runs through
  float width = 0.05f;      // half, at the widest place
  float thickness = 0;      // the same across; 0: round
  Vec3 across{1, 0, 0};     // the direction of its width
  Outline outline = Outline::spike;
  ColourSlot colour = ColourSlot::horn;
  ColourSlot tip = ColourSlot::horn;  // colour from `tipFrom` on
  float tipFrom = 2;
  int sides = 8;
  std::string rootBone = {};  // where the root hangs on another bone than the rest
};

// A piece of skin spanned between places, seen from both sides.
struct Sheet {
  std::function<Vec3(float along, float across)> place;  // both from 0 to 1
  std::function<float(float along, float across)>
      tipShare;  // how much hangs on `bone`, the rest on `rootBone`
  std::string bone, rootBone;
  ColourSlot colour = ColourSlot::wing;
  int steps = 6;
};

class Sculpture {
 public:
  // detail 1 for close views; 0 for the board.
  explicit Sculpture(int detail) : detail_(detail) {}

  void AddBone(const std::string& name, const std::string& parent, Vec3 place);
  Vec3 BonePlace(const std::string& name) const { return bones_[Bone(name)].position; }
  const std::vector<engine::MeshBone>& Bones() const { return bones_; }

  // All lumps and paints first, then BakeSkin, then the solid pieces, which may ask for the surface.
  void Add(Lump lump);
  void Add(Paint paint) { paints_.push_back(paint); }
  void BakeSkin();

  void Add(const Sprout& sprout);
  void Add(const Sheet& sheet);
  // A ball whose coloured rings look along `look`: crisp at any size.
  void AddEye(Vec3 centre, Vec3 look, float radius, const std::string& bone);
  // Half a ball that covers the eye once its bone turns.
  void AddLid(Vec3 centre, float radius, const std::string& bone);
  // A thin line of colour on the surface, seen from `centre` in the directions given.
  void AddLine(Vec3 centre, const std::vector<Vec3>& directions, float width, ColourSlot colour,
               const std::string& bone);

  // Where a ray from outside meets the lumps, and what is up there.
  Vec3 Surface(Vec3 from, Vec3 direction) const;
  Vec3 Normal(Vec3 place) const;
  // The highest place of the lumps above or below this one.
  Vec3 Top(float x, float z) const { return Surface({x, 3, z}, {0, -1, 0}); }
  // The bone of the lump nearest to a place.
  const std::string& NearestBone(Vec3 place) const;

  engine::MeshShape TakeShape() { return std::move(shape_); }

 private:
  uint8_t Bone(const std::string& name) const;
  float Distance(Vec3 place) const;
  engine::MeshVertex SkinVertex(Vec3 place) const;
  uint32_t AddVertex(Vec3 place, Vec3 normal, uint8_t bone, ColourSlot colour, float light = 1);
  uint32_t AddWhiteVertex(Vec3 place, Vec3 normal, uint8_t bone);
  void AddTriangle(uint32_t a, uint32_t b, uint32_t c);
  // Joins two rows of vertices that run side by side.
  void AddBand(uint32_t first, uint32_t second, int count, bool closed);

  int detail_;
  std::vector<engine::MeshBone> bones_;
  std::map<std::string, uint8_t> boneByName_;
  std::vector<Lump> lumps_;
  std::vector<Paint> paints_;
  engine::MeshShape shape_;
};

// Points along a curve that leaves `from` towards `over` and arrives at `to`.
std::vector<Vec3> Curve(Vec3 from, Vec3 over, Vec3 to, int steps = 4);

}  // namespace dragons
