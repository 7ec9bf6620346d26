/*
 * Builds one mesh out of soft lumps and solid pieces. Lumps and paints are merely collected at
 * first; Distance melts the lumps into one field, below 0 inside, which Normal, Surface and
 * BakeSkin read. BakeSkin lays a grid over that field, puts vertices where its sign changes, and
 * SkinVertex gives them bones, colours and light. Sprouts, sheets, eyes, lids and lines go
 * straight into the same shape_ as rows of vertices joined by bands. Bones must exist before a
 * piece or BakeSkin looks them up, and lumps added after BakeSkin are missing from the skin.
 */
#include "tools/dragons/sculpture.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/constants.hpp>
#include <stdexcept>

namespace dragons {

using engine::MeshVertex;
using glm::dot;

namespace {

constexpr float circle = 2 * glm::pi<float>();

float EllipsoidDistance(Vec3 place, Vec3 radius) {
  float scaled = glm::length(place / radius), slope = glm::length(place / (radius * radius));
  // At the centre slope is 0 and cannot divide, so the answer is the way to the nearest wall: the
  // smallest radius, negative because it is inside.
  if (slope < 1e-6f) return -std::min({radius.x, radius.y, radius.z});
  return scaled * (scaled - 1) / slope;
}

// Exact distance to the hull of two balls.
float ConeDistance(Vec3 place, Vec3 from, Vec3 to, float fromRadius, float toRadius) {
  // The two places must differ, since square divides, and lie farther apart than the radii differ,
  // which keeps side above 0 for the root at the end.
  Vec3 axis = to - from, offset = place - from;
  float square = dot(axis, axis), shrink = fromRadius - toRadius;
  float side = square - shrink * shrink, inverse = 1 / square;
  float along = dot(offset, axis), beyond = along - square;
  // The part of offset at right angles to the axis, scaled up by square. Keeping that scale lets
  // the cases be told apart by squares, without roots; inverse takes it out again.
  Vec3 outward = offset * square - axis * along;
  float outSquare = dot(outward, outward);
  float alongSquare = along * along * square, beyondSquare = beyond * beyond * square;
  float edge = std::copysign(shrink * shrink * outSquare, shrink);
  // Past the far end the ball at `to` is nearest, before the near end the ball at `from`. With
  // unequal radii edge shifts both borders along the axis, so that flank and balls meet smoothly.
  if (std::copysign(side * beyondSquare, beyond) > edge)
    return std::sqrt(outSquare + beyondSquare) * inverse - toRadius;
  if (std::copysign(side * alongSquare, along) < edge)
    return std::sqrt(outSquare + alongSquare) * inverse - fromRadius;
  // The flank. For an axis 2 long, both radii 1 and a place 3 away from its middle, outSquare is
  // 144 and side and square are 4, so the result is 12 / 4 - 1 = 2.
  return (std::sqrt(outSquare * side * inverse) + along * shrink) * inverse - fromRadius;
}

// A minimum with a rounded seam. Two equal distances of 0.1 with width 0.08 give 0.1 - 0.02 =
// 0.08, so the surface swells there; once they differ by width or more, the plain minimum remains.
float Melt(float a, float b, float width) {
  if (width <= 0) return std::min(a, b);
  float overlap = std::max(width - std::abs(a - b), 0.0f) / width;
  return std::min(a, b) - overlap * overlap * width * 0.25f;
}

// Half the width of a solid piece at a share of its length.
float OutlineWidth(Outline outline, float along) {
  switch (outline) {
    case Outline::spike:
      return 1 - along;
    case Outline::leaf:
      return std::sin(glm::pi<float>() * std::pow(0.12f + 0.88f * along, 0.8f)) * 1.02f;
    case Outline::petal:
      // At the tip the sine can round to just below 0, and its root would be no number, hence the
      // max.
      return std::sqrt(std::max(0.0f, std::sin(glm::pi<float>() * (0.06f + 0.94f * along))));
    case Outline::rod:
      // A rod narrows to three quarters and closes abruptly at its last point.
      return along > 0.999f ? 0 : 1 - 0.25f * along;
  }
  return 0;
}

// Gives a unit vector at right angles to a unit direction. It starts from the y axis unless the
// direction nearly follows it, because the cross product would then vanish.
Vec3 Sideways(Vec3 direction) {
  return glm::normalize(cross(std::abs(direction.y) < 0.9f ? Vec3(0, 1, 0) : Vec3(1, 0, 0), direction));
}

}  // namespace

// Gives steps + 1 points with both ends among them, so steps must be at least 1. The curve is
// drawn towards `over` without touching it: halfway it is a quarter `from`, half `over` and a
// quarter `to`.
std::vector<Vec3> Curve(Vec3 from, Vec3 over, Vec3 to, int steps) {
  std::vector<Vec3> points;
  for (int i = 0; i <= steps; i++) {
    float t = float(i) / float(steps);
    points.push_back(glm::mix(glm::mix(from, over, t), glm::mix(over, to, t), t));
  }
  return points;
}

// Exactly equal ends choose the ellipsoid, which also keeps ConeDistance from dividing by an axis
// of length 0.
float Lump::Distance(Vec3 place) const {
  return from == to ? EllipsoidDistance(place - from, radius)
                    : ConeDistance(place, from, to, radius.x, radius.y);
}

// A parent has to be added before its children, or Bone throws; a bone without one gets -1.
// Indices are kept in a byte, which leaves room for 256 bones.
void Sculpture::AddBone(const std::string& name, const std::string& parent, Vec3 place) {
  boneByName_[name] = uint8_t(bones_.size());
  bones_.push_back({name, parent.empty() ? -1 : int(Bone(parent)), place});
}

uint8_t Sculpture::Bone(const std::string& name) const {
  auto found = boneByName_.find(name);
  if (found == boneByName_.end()) throw std::logic_error("no bone " + name);
  return found->second;
}

// Lumps melt in the order in which they were added, each into the sum of those before it, so
// reordering them can change the shape. Without lumps the result is 1e9, far outside.
float Sculpture::Distance(Vec3 place) const {
  float distance = 1e9f;
  for (auto& lump : lumps_) {
    // Most lumps are too far away to matter: their ball tells, which costs far less than their own distance.
    float reach = distance + lump.melt + lump.ball;
    Vec3 offset = place - lump.middle;
    // Melt changes nothing once a lump is farther than distance by its full width. With distance
    // 0.1, melt 0.08 and ball 0.3, a middle more than 0.48 away is skipped. A negative reach would
    // lose its sign when squared, so it must not take this way out.
    if (distance < 1e8f && reach > 0 && dot(offset, offset) > reach * reach) continue;
    distance = Melt(distance, lump.Distance(place), lump.melt);
  }
  return distance;
}

Vec3 Sculpture::Normal(Vec3 place) const {
  constexpr float step = 0.015f;
  Vec3 slope;
  for (int axis = 0; axis < 3; axis++) {
    Vec3 offset(0);
    offset[axis] = step;
    slope[axis] = Distance(place + offset) - Distance(place - offset);
  }
  // The field grows outwards, so its slope points out of the body. The tiny upward part gives
  // normalize a direction where the slope is 0.
  return glm::normalize(slope + Vec3(0, 1e-9f, 0));
}

// Walks along a unit direction by the distance still free. A start inside the lumps comes back
// unmoved, and a ray that misses returns the place where it gave up, without any sign of failure.
Vec3 Sculpture::Surface(Vec3 from, Vec3 direction) const {
  for (int i = 0; i < 80; i++) {
    float distance = Distance(from);
    if (distance < 0.001f || distance > 8) break;
    // Taking four fifths of the distance guards against overshooting, as ellipsoids and melted
    // seams give estimates.
    from += direction * distance * 0.8f;
  }
  return from;
}

// Compares the bare lumps without melting; the earlier one wins a tie. There must be at least one
// lump, since the result is read from the list.
const std::string& Sculpture::NearestBone(Vec3 place) const {
  return std::min_element(lumps_.begin(), lumps_.end(),
                          [&](auto& a, auto& b) { return a.Distance(place) < b.Distance(place); })
      ->bone;
}

MeshVertex Sculpture::SkinVertex(Vec3 place) const {
  float nearest = 1e9f;
  for (auto& lump : lumps_) nearest = std::min(nearest, lump.Distance(place));

  // Bones share a vertex over a wide seam, colours over a narrow one.
  std::vector<std::pair<float, uint8_t>> weights;
  std::array<float, engine::colourSlotCount> colours{};
  float colourSum = 0;
  for (auto& lump : lumps_) {
    // Measured from the nearest lump, which thus weighs 1 and keeps the sums above 0. A lump 0.045
    // farther off still gives its bone 0.37, but its colour just 0.02.
    float gap = lump.Distance(place) - nearest, weight = std::exp(-gap / 0.045f);
    auto bone = Bone(lump.bone);
    // Lumps of one bone are added up, so that they take one of the four places rather than
    // several.
    auto found =
        std::find_if(weights.begin(), weights.end(), [&](auto& pair) { return pair.second == bone; });
    if (found == weights.end())
      weights.push_back({weight, bone});
    else
      found->first += weight;
    float share = std::exp(-gap / 0.012f);
    colours[size_t(lump.colour)] += share;
    colourSum += share;
  }
  for (auto& colour : colours) colour /= colourSum;
  for (auto& paint : paints_) {
    float distance = EllipsoidDistance(place - paint.centre, paint.radius);
    // The edge is centred on the ellipsoid: with soft 0.05 the paint is full 0.025 inside, half on
    // the border and gone 0.025 outside. It takes from the main colour alone, so other colours
    // stay and the total is kept.
    float taken = std::clamp(0.5f - distance / paint.soft, 0.0f, 1.0f) * colours[size_t(ColourSlot::main)];
    colours[size_t(ColourSlot::main)] -= taken;
    colours[size_t(paint.colour)] += taken;
  }

  MeshVertex vertex;
  vertex.position = place;
  vertex.normal = Normal(place);
  // Strongest first; beyond four the weakest are dropped, and sum shares their part among the
  // rest.
  std::sort(weights.rbegin(), weights.rend());
  weights.resize(std::min<size_t>(weights.size(), 4));
  float sum = 0;
  for (auto& [weight, bone] : weights) sum += weight;
  int left = 255;
  for (size_t i = weights.size(); i-- > 0;) {  // the strongest, first in the list, takes what rounding leaves
    // The bytes must add up to 255. Weights of 1 and 0.37 give the second bone 68, cut from 68.9,
    // and the first the remaining 187.
    int weight = i == 0 ? left : int(weights[i].first / sum * 255);
    vertex.bones[i] = weights[i].second;
    vertex.weights[i] = uint8_t(weight);
    left -= weight;
  }
  left = 255;
  for (size_t i = colours.size(); i-- > 0;) {
    // Here shares are rounded, which can go over: two halves would both become 128, so the later
    // one is held to the 127 left.
    int share = i == 0 ? left : std::min(left, int(std::lround(colours[i] * 255)));
    vertex.colours[i] = uint8_t(share);
    left -= share;
  }

  // Open sky: compare the free way above the surface with how far one ought to get.
  float hidden = 0;
  // Samples lie 0.07 to 0.35 above the surface and count less the higher they are. In the open,
  // Distance about equals height and adds nothing; nearby lumps make it smaller and darken the
  // vertex, down to 0.4 at most.
  for (int i = 1; i <= 5; i++) {
    float height = 0.07f * float(i);
    hidden +=
        (height - std::min(height, Distance(place + vertex.normal * height))) / std::pow(1.6f, float(i));
  }
  vertex.light = uint8_t(255 * std::clamp(1 - hidden * 1.8f, 0.4f, 1.0f));
  return vertex;
}

void Sculpture::Add(Lump lump) {
  lump.middle = (lump.from + lump.to) * 0.5f;
  float widest = lump.from == lump.to ? std::max({lump.radius.x, lump.radius.y, lump.radius.z})
                                      : std::max(lump.radius.x, lump.radius.y);
  lump.ball = glm::distance(lump.from, lump.middle) + widest;
  lumps_.push_back(std::move(lump));
}

// Surface nets: one vertex in every cell of the grid that
// the surface passes through, pulled on to the surface.
void Sculpture::BakeSkin() {
  float cell = detail_ ? 0.068f : 0.118f;
  Vec3 low(1e9f), high(-1e9f);
  for (auto& lump : lumps_) {
    Vec3 radius = lump.from == lump.to ? lump.radius : Vec3(std::max(lump.radius.x, lump.radius.y));
    low = glm::min(low, glm::min(lump.from, lump.to) - radius);
    high = glm::max(high, glm::max(lump.from, lump.to) + radius);
  }
  // The margin leaves room for seams that swell beyond the lumps and keeps the surface off the
  // border, where the quads below lack neighbours.
  low -= 2.5f * cell;
  // The grid is symmetric, as the dragon is: a cell border lies on the middle plane.
  low.x = -cell * std::ceil(-low.x / cell);
  glm::ivec3 size = glm::ivec3((high - low) / cell + 3.5f);
  auto index = [&](glm::ivec3 at) { return size_t((at.z * size.y + at.y) * size.x + at.x); };

  std::vector<float> distances(size_t(size.x * size.y * size.z));
  // Holds the vertex number for cells that the surface crosses. Others keep 0, which is not read:
  // a quad asks just for the four cells around a crossed edge.
  std::vector<uint32_t> vertices(distances.size());
  glm::ivec3 at;
  for (at.z = 0; at.z < size.z; at.z++)
    for (at.y = 0; at.y < size.y; at.y++)
      for (at.x = 0; at.x < size.x; at.x++) distances[index(at)] = Distance(low + Vec3(at) * cell);

  for (at.z = 0; at.z < size.z - 1; at.z++)
    for (at.y = 0; at.y < size.y - 1; at.y++)
      for (at.x = 0; at.x < size.x - 1; at.x++) {
        Vec3 sum(0);
        int crossings = 0;
        for (int axis = 0; axis < 3; axis++)
          for (int edge = 0; edge < 4; edge++) {
            glm::ivec3 start(0), end;
            // The two bits of edge choose one of the four parallel edges: axis 0 with edge 3 runs
            // from (0, 1, 1) to (1, 1, 1).
            start[(axis + 1) % 3] = edge & 1;
            start[(axis + 2) % 3] = edge >> 1;
            end = start;
            end[axis] = 1;
            float a = distances[index(at + start)], b = distances[index(at + end)];
            if ((a < 0) == (b < 0)) continue;
            // Where the field reaches 0 along the edge: a = 0.02 and b = -0.06 give 0.25. The
            // signs differ, so a - b is not 0.
            sum += glm::mix(Vec3(start), Vec3(end), a / (a - b));
            crossings++;
          }
        if (!crossings) continue;
        Vec3 place = low + (Vec3(at) + sum / float(crossings)) * cell;
        // The mean of the crossings lies a little off a curved surface. Where the distance is
        // exact, a pull leaves a tenth of the error, so three leave a thousandth.
        for (int i = 0; i < 3; i++) place -= Normal(place) * Distance(place) * 0.9f;
        vertices[index(at)] = uint32_t(shape_.vertices.size());
        shape_.vertices.push_back(SkinVertex(place));
      }

  // Every crossed grid edge becomes one quad between the vertices of its four cells. Counting
  // starts at 1 because those cells reach one back along two axes.
  for (at.z = 1; at.z < size.z - 1; at.z++)
    for (at.y = 1; at.y < size.y - 1; at.y++)
      for (at.x = 1; at.x < size.x - 1; at.x++)
        for (int axis = 0; axis < 3; axis++) {
          glm::ivec3 end = at, u(0), v(0);
          end[axis]++;
          float a = distances[index(at)], b = distances[index(end)];
          if ((a < 0) == (b < 0)) continue;
          u[(axis + 1) % 3] = 1;
          v[(axis + 2) % 3] = 1;
          uint32_t quad[] = {vertices[index(at - u - v)], vertices[index(at - v)], vertices[index(at)],
                             vertices[index(at - u)]};
          // Swapping two opposite corners reverses the winding, as the outside lies at the other
          // end of the edge.
          if (a > 0) std::swap(quad[1], quad[3]);
          auto length = [&](int i, int j) {
            return glm::distance(shape_.vertices[quad[i]].position, shape_.vertices[quad[j]].position);
          };
          int turn = length(0, 2) < length(1, 3) ? 0 : 1;  // split along the shorter way
          // With turn 1 the triangles are 1-2-3 and 1-3-0, so the very last corner is the one that
          // has to wrap.
          AddTriangle(quad[turn], quad[turn + 1], quad[turn + 2]);
          AddTriangle(quad[turn], quad[turn + 2], quad[(turn + 3) % 4]);
        }
}

// Leaves colours and light as MeshVertex sets them; AddVertex builds on this and fills in both.
// The normal may have any length but 0.
uint32_t Sculpture::AddWhiteVertex(Vec3 place, Vec3 normal, uint8_t bone) {
  MeshVertex vertex;
  vertex.position = place;
  vertex.normal = glm::normalize(normal);
  vertex.bones[0] = bone;
  vertex.weights[0] = 255;
  shape_.vertices.push_back(vertex);
  return uint32_t(shape_.vertices.size() - 1);
}

uint32_t Sculpture::AddVertex(Vec3 place, Vec3 normal, uint8_t bone, ColourSlot colour, float light) {
  auto index = AddWhiteVertex(place, normal, bone);
  shape_.vertices[index].colours[size_t(colour)] = 255;
  shape_.vertices[index].light = uint8_t(255 * light);
  return index;
}

void Sculpture::AddTriangle(uint32_t a, uint32_t b, uint32_t c) {
  shape_.indices.insert(shape_.indices.end(), {a, b, c});
}

// Both rows need count vertices in unbroken order. Exchanging first and second turns the faces
// round, which callers use to choose the visible side. A closed band also joins the last vertex to
// the first.
void Sculpture::AddBand(uint32_t first, uint32_t second, int count, bool closed) {
  for (int i = 0; i < (closed ? count : count - 1); i++) {
    uint32_t a = uint32_t(i), b = uint32_t((i + 1) % count);
    AddTriangle(first + a, first + b, second + b);
    AddTriangle(first + a, second + b, second + a);
  }
}

// Lays a ring of vertices around every spine point, joins neighbours by bands and closes the end
// with one vertex, leaving the root open. The spine needs at least two points, and neighbours must
// not coincide, as their difference gives the direction.
void Sculpture::Add(const Sprout& sprout) {
  int sides = detail_ ? sprout.sides : std::min(sprout.sides, 4);
  auto spine = sprout.spine;
  if (!detail_ && sprout.width < 0.12f) {  // every third point, and the last
    std::vector<Vec3> fewer;
    // Eight points leave 0, 3 and 6, and then 7 is added so that the length stays.
    for (size_t i = 0; i + 1 < spine.size(); i += 3) fewer.push_back(spine[i]);
    fewer.push_back(spine.back());
    spine = fewer;
  }
  int last = int(spine.size()) - 1;
  float thickness = sprout.thickness > 0 ? sprout.thickness : sprout.width;
  auto bone = Bone(sprout.bone), rootBone = Bone(sprout.rootBone.empty() ? sprout.bone : sprout.rootBone);

  uint32_t before = 0;
  ColourSlot colourBefore = sprout.colour;
  for (int i = 0; i <= last; i++) {
    float along = float(i) / float(last);
    Vec3 forward = glm::normalize(spine[size_t(std::min(i + 1, last))] - spine[size_t(std::max(i - 1, 0))]);
    Vec3 up = cross(forward, sprout.across);
    // When the spine runs almost along `across`, the cross product is too short to trust, and some
    // other sideways direction serves.
    up = glm::length(up) > 0.05f ? glm::normalize(up) : Sideways(forward);
    Vec3 side = cross(up, forward);
    // The floor keeps a ring from shrinking to a point, which would leave its faces without area.
    float share = std::max(OutlineWidth(sprout.outline, along), 0.02f);
    auto ring = [&](ColourSlot colour) {
      auto first = uint32_t(shape_.vertices.size());
      for (int s = 0; s < sides; s++) {
        // Starting half a step on gives flat pieces a flat upper side, and no ridge in the middle.
        float angle = circle * (float(s) + 0.5f) / float(sides);
        // The division makes the outermost corners reach the full width: with 4 sides they stand
        // at 45 degrees, and x would otherwise be 0.71.
        float x = std::cos(angle) / std::cos(circle / 2 / float(sides)), y = std::sin(angle);
        Vec3 place = spine[size_t(i)] + (side * x * sprout.width + up * y * thickness) * share;
        Vec3 normal = glm::normalize(side * x / sprout.width + up * y / thickness) + forward * 0.35f;
        auto index = AddVertex(place, normal, bone, colour, 0.62f + 0.38f * std::min(1.0f, along * 2.5f));
        if (rootBone != bone) {
          auto& vertex = shape_.vertices[index];
          vertex.bones[1] = rootBone;
          // The root hangs wholly on rootBone, and from halfway on `bone` has it all. A quarter of
          // the way along the bytes are 127 and 128.
          vertex.weights[0] = uint8_t(255 * std::min(1.0f, along * 2));
          vertex.weights[1] = uint8_t(255 - vertex.weights[0]);
        }
      }
      return first;
    };
    ColourSlot colour = along >= sprout.tipFrom ? sprout.tip : sprout.colour;
    if (colour != colourBefore) {  // a hard edge of colour needs its ring twice
      auto edge = ring(colourBefore);
      // The old colour ends on this ring and the new one starts on a second ring in the same
      // place, so no face blends the two.
      AddBand(before, edge, sides, true);
      before = ring(colour);
    } else {
      auto now = ring(colour);
      if (i > 0) AddBand(before, now, sides, true);
      before = now;
    }
    colourBefore = colour;
  }
  Vec3 end = glm::normalize(spine[size_t(last)] - spine[size_t(last - 1)]);
  auto tip = AddVertex(spine.back() + end * 0.002f, end, bone, colourBefore);
  for (int s = 0; s < sides; s++) AddTriangle(before + uint32_t(s), before + uint32_t((s + 1) % sides), tip);
}

// Builds the grid twice, once for each face, with opposite normals and windings.
void Sculpture::Add(const Sheet& sheet) {
  int steps = detail_ ? sheet.steps : std::max(2, sheet.steps / 2);
  auto bone = Bone(sheet.bone), rootBone = Bone(sheet.rootBone);
  // Each face is moved out by thickness, so that the two do not lie in one plane and flicker.
  constexpr float thickness = 0.007f, step = 0.02f;
  for (float side : {1.0f, -1.0f}) {
    auto first = uint32_t(shape_.vertices.size());
    for (int i = 0; i <= steps; i++)
      for (int j = 0; j <= steps; j++) {
        float along = float(i) / float(steps), across = float(j) / float(steps);
        // Slopes are measured a step inside the border, so that place is not asked beyond 0 to 1;
        // the vertex itself keeps its true position.
        float a = std::clamp(along, step, 1 - step), b = std::clamp(across, step, 1 - step);
        Vec3 normal = cross(sheet.place(a, b + step) - sheet.place(a, b - step),
                            sheet.place(a + step, b) - sheet.place(a - step, b));
        normal = glm::normalize(normal + Vec3(0, 1e-9f, 0)) * side;
        auto index = AddVertex(sheet.place(along, across) + normal * thickness, normal, bone, sheet.colour,
                               0.72f + 0.28f * along);
        auto& vertex = shape_.vertices[index];
        vertex.bones[1] = rootBone;
        vertex.weights[0] = uint8_t(255 * std::clamp(sheet.tipShare(along, across), 0.0f, 1.0f));
        vertex.weights[1] = uint8_t(255 - vertex.weights[0]);
      }
    for (int i = 0; i < steps; i++) {
      auto row = first + uint32_t(i * (steps + 1)), next = row + uint32_t(steps + 1);
      side > 0 ? AddBand(row, next, steps + 1, false) : AddBand(next, row, steps + 1, false);
    }
  }
}

void Sculpture::AddEye(Vec3 centre, Vec3 look, float radius, const std::string& boneName) {
  look = glm::normalize(look);
  Vec3 side = Sideways(look), up = cross(look, side);
  auto bone = Bone(boneName);
  int sides = detail_ ? 18 : 10;
  enum Ring { pupil, iris, white };
  // Angles from the look direction in radians. An angle listed twice starts a new colour there,
  // and the last, past a quarter turn, leaves the back of the ball open.
  struct {
    float angle;
    Ring ring;
  } const rings[] = {{0, pupil},    {0.30f, pupil}, {0.58f, pupil}, {0.58f, iris},
                     {0.86f, iris}, {0.86f, white}, {1.2f, white},  {1.75f, white}};
  uint32_t before = 0;
  for (size_t i = 0; i < std::size(rings); i++) {
    auto first = uint32_t(shape_.vertices.size());
    for (int s = 0; s < sides; s++) {
      float angle = circle * float(s) / float(sides);
      Vec3 out = look * std::cos(rings[i].angle) +
                 (side * std::cos(angle) + up * std::sin(angle)) * std::sin(rings[i].angle);
      Vec3 place = centre + out * radius;
      if (rings[i].ring == white)
        AddWhiteVertex(place, out, bone);
      else
        AddVertex(place, out, bone, rings[i].ring == iris ? ColourSlot::iris : ColourSlot::dark);
    }
    // Rings of different colours share one place, so there is no gap to fill between them.
    if (i > 0 && rings[i].ring == rings[i - 1].ring) AddBand(first, before, sides, true);
    before = first;
  }
  auto glint = [&](float x, float y, float size) {
    Vec3 out = glm::normalize(look + side * x + up * y), a = Sideways(out), b = cross(out, a);
    // Lies 3 hundredths of the radius above the ball, or the two surfaces would fight for the same
    // pixels.
    auto middle = AddWhiteVertex(centre + out * radius * 1.03f, out, bone);
    int corners = detail_ ? 10 : 6;
    for (int s = 0; s < corners; s++) {
      float angle = circle * float(s) / float(corners);
      Vec3 place = glm::normalize(out + (a * std::cos(angle) + b * std::sin(angle)) * size);
      AddWhiteVertex(centre + place * radius * 1.03f, out, bone);
    }
    for (int s = 0; s < corners; s++)
      AddTriangle(middle, middle + 1 + uint32_t(s), middle + 1 + uint32_t((s + 1) % corners));
  };
  // The light comes from above and one side for both eyes.
  glint(0.24f, 0.32f, 0.21f);
  glint(-0.28f, -0.24f, 0.10f);
}

void Sculpture::AddLid(Vec3 centre, float radius, const std::string& boneName) {
  auto bone = Bone(boneName);
  int columns = detail_ ? 11 : 7, rows = detail_ ? 6 : 5;
  uint32_t before = 0;
  for (int i = 0; i < rows; i++) {
    auto first = uint32_t(shape_.vertices.size());
    // Each row is a half circle from +x to -x, swung about the x axis from -0.1 to 1.8 radians: it
    // begins just in front of straight up, on the +z side, and ends low on the -z side.
    float fold = 1.9f * float(i) / float(rows - 1) - 0.1f;
    for (int j = 0; j < columns; j++) {
      float angle = glm::pi<float>() * float(j) / float(columns - 1);
      Vec3 out(std::cos(angle), std::cos(fold) * std::sin(angle), -std::sin(fold) * std::sin(angle));
      AddVertex(centre + out * radius, out, bone, ColourSlot::main, 0.95f);
    }
    if (i > 0) AddBand(first, before, columns, false);
    before = first;
  }
}

// Every direction must reach from centre to outside the lumps, because the ray starts there and
// runs back inwards. At least two are needed, as the width divides by last.
void Sculpture::AddLine(Vec3 centre, const std::vector<Vec3>& directions, float width, ColourSlot colour,
                        const std::string& boneName) {
  auto bone = Bone(boneName);
  std::vector<Vec3> places;
  for (auto& direction : directions)
    places.push_back(Surface(centre + direction, -glm::normalize(direction)));
  auto first = uint32_t(shape_.vertices.size());
  int last = int(places.size()) - 1;
  for (int i = 0; i <= last; i++) {
    Vec3 place = places[size_t(i)], normal = Normal(place);
    Vec3 forward = places[size_t(std::min(i + 1, last))] - places[size_t(std::max(i - 1, 0))];
    Vec3 side = glm::normalize(cross(normal, forward));
    // middle runs from -1 to 1; its fourth power keeps the line nearly full for most of its length
    // and narrows it to 0.3 at both ends.
    float middle = 2 * float(i) / float(last) - 1,
          half = width * (1 - 0.7f * middle * middle * middle * middle);
    AddVertex(place + normal * 0.007f - side * half, normal, bone, colour);
    AddVertex(place + normal * 0.007f + side * half, normal, bone, colour);
  }
  for (int i = 0; i < last; i++) {
    auto at = first + uint32_t(2 * i);
    AddTriangle(at, at + 2, at + 3);
    AddTriangle(at, at + 3, at + 1);
  }
}

}  // namespace dragons
