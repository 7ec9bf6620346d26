/*
 * Appends quads to a QuadList for four kinds of scene content: particles, ribbons, flat pictures
 * and ground shadows. Each entry point first looks up its sprite and adds nothing when there is
 * none. Ribbons go through Band, which builds its own vertices strip by strip, while the others
 * hand four world corners to AddPicture. Facing supplies the axes that turn things towards the
 * viewer, and no scene data is kept from one call to the next.
 */
#include "engine/draw/effects.h"

#include "engine/scene/material.h"

namespace engine {

namespace {

Colour Times(Colour a, Colour b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }

// What colours the whole effect.
Colour TintOf(const std::shared_ptr<Material>& material, float alpha) {
  // Without a material the default Colour is the tint. The caller's alpha scales only the tint's
  // alpha, never its red, green or blue.
  const Colour tint = material ? material->GetColour("_TintColor") : Colour();
  return tint.WithAlpha(tint.a * alpha);
}

// Across the band at one of its points: at right angles to its way and to the look.
Vec3 Across(const std::vector<Vec3>& points, size_t i, const Facing& facing) {
  // Inside the band the way runs from the neighbour before to the neighbour after, so both pieces
  // meeting at a point share one slant. The clamped indices make the two ends use their single
  // neighbour.
  const Vec3 way = points[std::min(i + 1, points.size() - 1)] - points[i > 0 ? i - 1 : 0];
  // With perspective the look differs from point to point; without it one direction serves the
  // whole band.
  const Vec3 look = facing.eye ? points[i] - *facing.eye : facing.ahead;
  const Vec3 across = glm::cross(look, way);
  const float length = glm::length(across);
  // The cross product vanishes where neighbours coincide or the band runs straight along the look.
  // Dividing by that length would spoil the vertices, so the view's own right stands in.
  return length > 1e-6f ? across / length : facing.right;
}

// A picture bent along a band: its lower half ends the band at the first point, its upper half at the last
// one, and its middle row is stretched between them.
class Band {
 public:
  // Only references to the list and the sprite are kept, so both must outlive the band.
  Band(QuadList& quads, const Sprite& sprite, bool additive)
      : quads_(quads), sprite_(sprite), additive_(additive) {}

  // Needs at least two points: the loop divides by the last index, and the ends read their
  // neighbours.
  void Add(const Ribbon& ribbon, const Facing& facing, float widthPart, const std::vector<Colour>& colours,
           Colour tint) {
    const auto& points = ribbon.Points();
    const size_t last = points.size() - 1;
    // Points are used as they stand, so only the width takes the object's scale, read from the
    // length of its x axis.
    widthPart *= glm::length(Vec3(ribbon.object().WorldMatrix()[0]));
    constexpr float middle = 0.5f;
    Edge before;
    for (size_t i = 0; i <= last; i++) {
      const float part = float(i) / float(last);
      // Widths and colours follow the index, not the distance covered: of five points the second
      // is at 0.25 however far away it lies.
      const float half = Along(ribbon.widths, part) * widthPart / 2;
      const Vec3 across = Across(points, i, facing) * half;
      const Edge edge{points[i] - across, points[i] + across, middle,
                      Pack(Times(Along(colours, part), tint))};
      if (i == 0) {
        // The end piece sticks out by half the band's width. If the first two points coincide,
        // Away gives zero and the piece has no length.
        const Vec3 back = Away(points[0], points[1]) * half;
        Join({edge.left + back, edge.right + back, 1, edge.colour}, edge);
      } else {
        Join(before, edge);
      }
      if (i == last) {
        const Vec3 on = Away(points[last], points[last - 1]) * half;
        Join(edge, {edge.left + on, edge.right + on, 0, edge.colour});
      }
      // The next strip starts from this very edge, so neighbouring strips leave no gap.
      before = edge;
    }
  }

 private:
  struct Edge {
    Vec3 left{0}, right{0};
    float v = 0;
    uint32_t colour = 0;
  };
  static Vec3 Away(Vec3 end, Vec3 from) {
    const float length = glm::distance(end, from);
    return length > 1e-6f ? (end - from) / length : Vec3(0);
  }
  void Join(const Edge& from, const Edge& to) {
    const auto corner = [&](Vec3 place, float u, const Edge& edge) {
      return QuadVertex{place,
                        {u, edge.v},
                        edge.colour,
                        sprite_.number,
                        QuadKind::picture,
                        0,
                        additive_ ? glowLight : uint8_t(0)};
    };
    quads_.Add({corner(from.left, 0, from), corner(to.left, 0, to), corner(to.right, 1, to),
                corner(from.right, 1, from)});
  }

  QuadList& quads_;
  const Sprite& sprite_;
  bool additive_;
};

}  // namespace

void EffectBuilder::Add(QuadList& quads, Particles& particles, const Facing& facing, float alpha) {
  const auto& all = particles.Current();
  const Sprite* sprite = all.empty() ? nullptr : Sprites::Find(particles.picture);
  if (!sprite) return;
  const Colour tint = TintOf(particles.material, alpha);
  const Mat4& world = particles.object().WorldMatrix();
  // Particles that follow their object have places local to it and take its scale. The others are
  // already in the world and keep their size.
  const float scale = particles.follows ? glm::length(Vec3(world[0])) : 1;
  const float aspect = sprite->size.x / sprite->size.y;
  for (auto& particle : all) {
    const float part = particle.age / particle.life;
    const Vec3 place = particles.follows ? Vec3(world * Vec4(particle.place, 1)) : particle.place;
    const float half = particle.size * scale * Along(particles.growth, part) / 2;
    const float c = std::cos(particle.angle) * half, s = std::sin(particle.angle) * half;
    // Turns both axes by the particle's angle within the picture plane. Size is the height and the
    // aspect widens it: at angle 0, scale and growth 1, size 2 with a 64 by 32 sprite gives a quad
    // 4 wide and 2 high.
    const Vec3 right = (facing.right * c + facing.up * s) * aspect, up = facing.up * c - facing.right * s;
    quads.AddPicture(*sprite,
                     {place - right - up, place - right + up, place + right + up, place + right - up},
                     Pack(Times(Along(particles.colours, part), tint)), particles.additive);
  }
}

void EffectBuilder::Add(QuadList& quads, const Ribbon& ribbon, const Facing& facing, float alpha) {
  const Sprite* sprite = ribbon.Points().size() < 2 ? nullptr : Sprites::Find(ribbon.picture);
  if (!sprite) return;
  const Colour tint = TintOf(ribbon.material, alpha);
  Band band(quads, *sprite, ribbon.additive);
  band.Add(ribbon, facing, 1, ribbon.colours, tint);
  static const std::vector<Colour> white(1);
  // The core is a second, narrower band along the same points, added after the first. It ignores
  // the ribbon's colours and keeps only the tint's alpha.
  if (ribbon.core > 0) band.Add(ribbon, facing, ribbon.core, white, Colour().WithAlpha(tint.a));
}

void EffectBuilder::Add(QuadList& quads, const ScenePicture& picture, const Facing& facing) {
  const Sprite* sprite = Sprites::Find(picture.picture.empty() ? "white" : std::string_view(picture.picture));
  if (!sprite) return;
  const Mat4& world = picture.object().WorldMatrix();
  const Vec2 size = picture.Size();
  Vec3 right(world[0]), up(world[1]);
  // Takes the directions from the view but keeps the lengths of the object's axes, so its scale
  // survives and its rotation does not.
  if (picture.facesCamera) {
    right = facing.right * glm::length(right);
    up = facing.up * glm::length(up);
  }
  const Vec3 corner = Vec3(world[3]) - (right * size.x + up * size.y) * 0.5f;
  const uint32_t colour = Pack(picture.colour);
  // Fractions are cut off and at least one tile remains: 2.7 gives 2 columns, 0 gives 1. The upper
  // limit bounds one picture to 10,000 quads.
  const int columns = std::clamp(int(picture.repeat.x), 1, 100),
            rows = std::clamp(int(picture.repeat.y), 1, 100);
  const Vec3 across = right * size.x / float(columns), along = up * size.y / float(rows);
  for (int row = 0; row < rows; row++)
    for (int column = 0; column < columns; column++) {
      const Vec3 from = corner + across * float(column) + along * float(row);
      quads.AddPicture(*sprite, {from, from + along, from + along + across, from + across}, colour,
                       picture.additive);
    }
}

void EffectBuilder::AddShadow(QuadList& quads, Vec3 place, float radius, float alpha) {
  const Sprite* sprite = Sprites::Find("effect/shadow");
  if (!sprite) return;
  // Lies flat in the x-z plane, a little shallower than wide: radius 1 gives 2 by 1.6.
  const Vec3 x(radius, 0, 0), z(0, 0, radius * 0.8f);
  quads.AddPicture(*sprite, {place - x - z, place - x + z, place + x + z, place + x - z},
                   Pack({1, 1, 1, alpha}), false);
}

}  // namespace engine
