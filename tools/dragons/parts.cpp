// What grows out of the head, the back and the tail.
#include <glm/gtc/constants.hpp>

#include "tools/dragons/dragon.h"

namespace dragons {

namespace {

// 1 is the side whose bones end in "L", -1 the one whose bones end in "R". Parts multiply their x
// by it to get the mirrored twin.
constexpr std::array<int, 2> bothSides = {1, -1};

// One piece from `from` by `way`, bent by `bend`.
Sprout Grow(const std::string& bone, Vec3 from, Vec3 way, float width, Vec3 bend = Vec3(0)) {
  // The bend is taken away from the middle point, so a piece bows to the opposite side: a bend of
  // (0, -0.05, 0) lifts the middle by 0.05. Wide pieces get a finer curve, since their corners
  // would show. Callers that read points of the spine afterwards, such as the antlers and the
  // spots of FanWing, depend on the numbers chosen here. Thickness, outline and colours stay at
  // Sprout's own defaults.
  Sprout sprout;
  sprout.bone = bone;
  sprout.spine = Curve(from, from + way * 0.5f - bend, from + way, width > 0.15f ? 9 : 5);
  sprout.width = width;
  return sprout;
}

// Works on a copy and hands it back, so it can wrap Grow in one expression. It sets the tip to the
// same colour as the rest; a caller that wants another tip must set it after this call, as the
// quills and FanWing do, or it is overwritten.
Sprout Flat(Sprout sprout, float thickness, Outline outline, ColourSlot colour, Vec3 across = {1, 0, 0}) {
  sprout.thickness = thickness;
  sprout.outline = outline;
  sprout.colour = sprout.tip = colour;
  sprout.across = across;
  return sprout;
}

// Points on a coil that opens outwards, as a ram's horn does.
std::vector<Vec3> Coil(Vec3 root, float side, float size) {
  // Thirteen points. The angle runs from 1.9 down to -3.3, about five sixths of a full turn, first
  // backwards, then down and forwards again, while the radius shrinks from 0.19 to 0.12 of the
  // size and the points drift outwards from 0.02 to 0.19. The fixed offsets bring the start close
  // to the root: for size 1 it lies at about (0.02, 0.02, -0.07) from it. Changing the first angle
  // or radius without them would tear the horn off the head.
  std::vector<Vec3> points;
  for (int i = 0; i <= 12; i++) {
    float turn = float(i) / 12, angle = 1.9f - 5.2f * turn, radius = size * (0.19f - 0.07f * turn);
    points.push_back(root + Vec3(side * (0.02f + 0.17f * turn) * size,
                                 std::sin(angle) * radius - 0.16f * size,
                                 -0.08f * size - std::cos(angle) * radius - 0.05f * size));
  }
  return points;
}

using HeadPart = void (*)(Sculpture&, const Anatomy&, float size);

// Horns by the word that a dragon gives for them. The values are plain function pointers, so these
// lambdas can't capture anything: what they need comes in as arguments. The size is the dragon's
// "horn" number, and lengths are multiplied by the head's size too, so that horns keep their
// proportion on large and small heads.
const std::map<std::string, HeadPart> horns = {
    {"stubs",
     [](Sculpture& to, const Anatomy& at, float size) {
       for (int side : bothSides) {
         Vec3 way = Vec3(0.03f * float(side), 0.13f, -0.05f) * size * at.headSize;
         to.Add(
             Flat(Grow("head", at.Head(0.17f * float(side), 0.25f, -0.06f), way, 0.062f * size * at.headSize),
                  0, Outline::petal, ColourSlot::horn));
       }
     }},
    {"pair",
     [](Sculpture& to, const Anatomy& at, float size) {
       for (int side : bothSides) {
         float s = float(side);
         // Here the size stretches the horn but not its width: at size 2 it is twice as long and
         // just as thick. The bend below lifts the middle and pushes it back and slightly
         // outwards.
         Vec3 way = Vec3(s * 0.10f, 0.25f, -0.20f) * size * at.headSize;
         to.Add(Grow("head", at.Head(0.17f * s, 0.23f, -0.10f), way, 0.085f * at.headSize,
                     Vec3(-s * 0.02f, -0.05f, 0.06f) * size));
       }
     }},
    {"long",  // swept back, a smaller pair in front
     [](Sculpture& to, const Anatomy& at, float size) {
       for (int side : bothSides) {
         float s = float(side);
         Vec3 way = Vec3(s * 0.20f, 0.34f, -0.36f) * size * at.headSize;
         // The bend pushes the middle down, back and outwards, so the horn first runs back along
         // the head and then sweeps up to its end. The smaller front pair gets no bend and stays
         // straight.
         auto horn = Grow("head", at.Head(0.18f * s, 0.22f, -0.12f), way, 0.088f * at.headSize,
                          Vec3(-s * 0.06f, 0.10f, 0.10f) * size);
         to.Add(horn);
         to.Add(Grow("head", at.Head(0.08f * s, 0.29f, 0),
                     Vec3(s * 0.03f, 0.15f, -0.10f) * size * at.headSize, 0.05f * at.headSize));
       }
     }},
    {"ram",
     [](Sculpture& to, const Anatomy& at, float size) {
       for (int side : bothSides) {
         // Coil already makes the whole spine, so Grow is not used. Size and head size go in as
         // one factor, and the width takes the same factor, which keeps the coil equally stout at
         // any size.
         Sprout horn{
             .bone = "head",
             .spine = Coil(at.Head(0.24f * float(side), 0.22f, 0.02f), float(side), size * at.headSize)};
         horn.width = 0.10f * size * at.headSize;
         horn.across = {float(side), 0.2f, 0};
         to.Add(horn);
       }
     }},
    {"antlers",
     [](Sculpture& to, const Anatomy& at, float size) {
       for (int side : bothSides) {
         // The common scale of the piece, used for lengths and widths alike; many parts below
         // build the same k.
         float s = float(side), k = size * at.headSize;
         Vec3 root = at.Head(0.14f * s, 0.26f, -0.08f);
         auto beam =
             Grow("head", root, Vec3(s * 0.34f, 0.46f, -0.16f) * k, 0.05f * k, Vec3(-s * 0.14f, 0.02f, 0));
         to.Add(beam);
         // Branches start on the beam's own points, so they follow it when its way or bend
         // changes. Point 3 sends its branch outwards, points 2 and 4 send theirs slightly inwards
         // and further forwards, which spreads them. The beam has to keep at least five points for
         // this. The leaf sits at three quarters of the branch.
         for (size_t i : {size_t(2), size_t(3), size_t(4)}) {
           Vec3 way = Vec3(i % 2 ? s * 0.17f : -s * 0.05f, 0.16f, i % 2 ? 0.04f : 0.10f) * k;
           to.Add(Grow("head", beam.spine[i], way, 0.032f * k));
           to.Add(
               Flat(Grow("head", beam.spine[i] + way * 0.75f, Vec3(s * 0.10f, 0.08f, 0.02f) * k, 0.055f * k),
                    0.015f, Outline::leaf, ColourSlot::accent, {0, 0.3f, 1}));
         }
       }
     }},
    {"blades",
     [](Sculpture& to, const Anatomy& at, float size) {
       for (int side : bothSides) {
         float s = float(side), k = size * at.headSize;
         // Three blades a side, from a steep inner one to a low outer one. The sideways part of
         // the way grows 0.10, 0.23, 0.36 while the height falls 0.36, 0.25, 0.14, and the roots
         // move out and down along with them.
         for (int i = 0; i < 3; i++) {
           float f = float(i);
           Vec3 way = Vec3(s * (0.10f + 0.13f * f), 0.36f - 0.11f * f, -0.26f) * k;
           to.Add(Flat(
               Grow("head", at.Head((0.10f + 0.09f * f) * s, 0.27f - 0.07f * f, -0.08f), way, 0.085f * k),
               0.026f, Outline::leaf, ColourSlot::horn, {0.2f * s, 0.5f, 0.7f}));
         }
       }
     }},
    {"crown",
     [](Sculpture& to, const Anatomy& at, float size) {
       for (int i = -3; i <= 3; i++) {
         // The middle point is the tallest with 0.30; the outermost, at i = 3, has 0.30 - 0.135 =
         // 0.165. The root's height falls with the square of i, from 0.31 to 0.112, so that the
         // row follows the round of the skull instead of floating at its ends.
         float f = float(i), k = size * at.headSize, tall = 0.30f - 0.045f * std::abs(f);
         Vec3 way = Vec3(0.055f * f, tall, -0.10f) * k;
         auto horn = Grow("head", at.Head(0.095f * f, 0.31f - 0.022f * f * f, -0.04f), way, 0.05f * k);
         horn.tip = ColourSlot::accent;
         horn.tipFrom = 0.75f;
         to.Add(horn);
       }
     }},
    {"crystals",
     [](Sculpture& to, const Anatomy& at, float size) {
       for (int side : bothSides)
         for (int i = 0; i < 3; i++) {
           float s = float(side), f = float(i), k = size * at.headSize;
           Vec3 way = Vec3(s * (0.05f + 0.10f * f), 0.33f - 0.08f * f, -0.12f - 0.05f * f) * k;
           Vec3 root = at.Head((0.09f + 0.08f * f) * s, 0.25f - 0.04f * f, -0.08f);
           // The spine is written out by hand, because the points at 0.70 and 0.72 must lie close
           // together: they leave one very short stretch between two long ones, where Curve would
           // spread its points along the piece. With five sides it reads as a cut stone.
           Sprout crystal{.bone = "head", .spine = {root, root + way * 0.7f, root + way * 0.72f, root + way}};
           crystal.width = (0.062f - 0.01f * f) * k;
           crystal.outline = Outline::rod;
           crystal.sides = 5;
           to.Add(crystal);
         }
     }},
    {"candles",
     [](Sculpture& to, const Anatomy& at, float size) {
       for (int side : bothSides) {
         float s = float(side), k = size * at.headSize;
         Vec3 root = at.Head(0.16f * s, 0.25f, -0.06f), way = Vec3(s * 0.03f, 0.20f, -0.04f) * k;
         to.Add(Flat(Grow("head", root, way, 0.055f * k), 0, Outline::rod, ColourSlot::horn));
         // The flame starts at 0.95 of the candle, inside its end, so that no gap shows between
         // them. It rises straight up on both sides, although the candles lean outwards.
         to.Add(Flat(Grow("head", root + way * 0.95f, Vec3(0, 0.17f, -0.02f) * k, 0.06f * k), 0,
                     Outline::leaf, ColourSlot::accent));
       }
     }},
    {"broken",  // one whole, one lost in a fight
     [](Sculpture& to, const Anatomy& at, float size) {
       float k = size * at.headSize;
       // Not mirrored, unlike most horns: the whole horn stands on the side of positive x. The
       // stump opposite is about a third as long but almost as wide, 0.088 against 0.09, so that
       // the two still read as a pair.
       to.Add(Grow("head", at.Head(0.17f, 0.23f, -0.08f), Vec3(0.20f, 0.32f, -0.18f) * k, 0.09f * k,
                   Vec3(-0.07f, 0, 0)));
       to.Add(Flat(Grow("head", at.Head(-0.17f, 0.23f, -0.08f), Vec3(-0.05f, 0.11f, -0.05f) * k, 0.088f * k),
                   0, Outline::rod, ColourSlot::horn));
     }},
    {"bull",  // out to the sides and forwards
     [](Sculpture& to, const Anatomy& at, float size) {
       for (int side : bothSides) {
         float s = float(side), k = size * at.headSize;
         // The bend drives the middle outwards, down and back. The horn therefore leaves the head
         // sideways and turns up and forwards towards its end.
         to.Add(Grow("head", at.Head(0.26f * s, 0.18f, -0.06f), Vec3(s * 0.34f, 0.26f, 0.14f) * k, 0.10f * k,
                     Vec3(-s * 0.14f, 0.14f, 0.08f) * k));
       }
     }},
    {"seven",  // a dark lord's
     [](Sculpture& to, const Anatomy& at, float size) {
       for (int i = -3; i <= 3; i++) {
         // For negative i the remainder is -1, which counts as true as well, so both sides match.
         // Long and short horns alternate, less 0.05 for each step from the middle: heights 0.52,
         // 0.35, 0.42 and 0.25 for i = 0, 1, 2 and 3.
         float f = float(i), k = size * at.headSize, tall = i % 2 ? 0.40f : 0.52f;
         Vec3 way = Vec3(0.15f * f, tall - 0.05f * std::abs(f), -0.22f) * k;
         to.Add(Grow("head", at.Head(0.10f * f, 0.29f - 0.025f * f * f, -0.08f), way, 0.06f * k,
                     Vec3(0.03f * f, -0.05f, 0.07f) * k));
       }
     }},
};

// Shared by the kinds of ears below. The way is given for the side of positive x and mirrored
// here. With a count above 1 the ears stand under one another as a fan, each lower, pointing
// further down and 12% of the first one's length shorter.
void Ears(Sculpture& to, const Anatomy& at, float size, Outline outline, float width, Vec3 way,
          ColourSlot colour, int count = 1) {
  for (int side : bothSides)
    for (int i = 0; i < count; i++) {
      float s = float(side), k = size * at.headSize, f = float(i);
      Vec3 root = at.Head(0.30f * s, 0.08f - 0.08f * f, -0.10f);
      // For the fins, whose way is (0.34, 0.14, -0.14), the second ear gets (0.34, 0, -0.14) *
      // 0.88 and the third (0.34, -0.14, -0.14) * 0.76.
      Vec3 turned = Vec3(way.x * s, way.y - 0.14f * f, way.z) * (1 - 0.12f * f);
      to.Add(Flat(Grow("head", root, turned * k, width * k, Vec3(0, -0.03f, 0.03f)), 0.024f * k, outline,
                  colour, {0, 0.8f, 0.6f}));
    }
}

// These differ just in what they pass to Ears. A way with negative y, as for "long", makes ears
// that hang. The size is the dragon's "ear" number.
const std::map<std::string, HeadPart> ears = {
    {"leaf",
     [](Sculpture& to, const Anatomy& at, float size) {
       Ears(to, at, size, Outline::leaf, 0.10f, {0.34f, 0.10f, -0.18f}, ColourSlot::wing);
     }},
    {"round",
     [](Sculpture& to, const Anatomy& at, float size) {
       Ears(to, at, size, Outline::petal, 0.12f, {0.23f, 0.16f, -0.06f}, ColourSlot::wing);
     }},
    {"fins",
     [](Sculpture& to, const Anatomy& at, float size) {
       Ears(to, at, size, Outline::leaf, 0.075f, {0.34f, 0.14f, -0.14f}, ColourSlot::wing, 3);
     }},
    {"tufts",
     [](Sculpture& to, const Anatomy& at, float size) {
       Ears(to, at, size, Outline::spike, 0.065f, {0.30f, 0.16f, -0.14f}, ColourSlot::accent, 3);
     }},
    {"long",
     [](Sculpture& to, const Anatomy& at, float size) {
       Ears(to, at, size, Outline::leaf, 0.09f, {0.36f, -0.16f, -0.34f}, ColourSlot::main);
     }},
};

// Places from the nape to the tail, with the bone that carries each.
struct BackPlace {
  // The fields' order matters: the crests unpack a place as [place, bone, share], so what they
  // call share is the size below, not the share of the way that AlongBack counts with.
  Vec3 place;
  std::string bone;
  float size;  // 1 at the nape, less towards the tail
};
std::vector<BackPlace> AlongBack(const Sculpture& on, const Anatomy& at, int count) {
  std::vector<BackPlace> places;
  float from = 0.02f, end = at.tail[3].z;
  for (int i = 0; i < count; i++) {
    // A single place stands at the nape; without this case it would divide by zero. A count of 0
    // gives an empty list, and the crest has no pieces along the back.
    float share = count > 1 ? float(i) / float(count - 1) : 0;
    Vec3 place = on.Top(0, glm::mix(from, end, share));
    // Sunk by 0.02, so that the foot of a piece is hidden in the body. The bone is sought from the
    // place on the surface itself, so that the piece moves with the skin around it.
    places.push_back({place - Vec3(0, 0.02f, 0), on.NearestBone(place), 1 - 0.5f * share});
  }
  return places;
}

using BackPart = void (*)(Sculpture&, const Anatomy&, float size, int count);

// Crests by the dragon's word. The size is its "crestSize" and the count its "crestCount". The
// count is for places along the back: pieces on the head come on top of it, and some kinds put
// several pieces on one place.
const std::map<std::string, BackPart> crests = {
    {"spikes",
     [](Sculpture& to, const Anatomy& at, float size, int count) {
       // One more spike on the back of the head, so that the row does not begin abruptly at the
       // nape. It hangs on the head's bone and turns with it.
       to.Add(Flat(Grow("head", at.Head(0, 0.28f, -0.22f), Vec3(0, 0.12f, -0.16f) * size, 0.07f * size),
                   0.045f * size, Outline::spike, ColourSlot::horn, {0, 0, 1}));
       for (auto& [place, bone, share] : AlongBack(to, at, count))
         to.Add(Flat(Grow(bone, place, Vec3(0, 0.18f, -0.10f) * size * share, 0.075f * size * share),
                     0.042f * size * share, Outline::spike, ColourSlot::horn, {0, 0, 1}));
     }},
    {"plates",
     [](Sculpture& to, const Anatomy& at, float size, int count) {
       // Height and width shrink towards the tail, but the thickness stays at 0.03, so that the
       // hindmost plates don't become too thin.
       for (auto& [place, bone, share] : AlongBack(to, at, count))
         to.Add(Flat(Grow(bone, place, Vec3(0, 0.25f, -0.06f) * size * share, 0.12f * size * share), 0.03f,
                     Outline::leaf, ColourSlot::horn, {0, 0, 1}));
     }},
    {"crystals",
     [](Sculpture& to, const Anatomy& at, float size, int count) {
       for (auto& [place, bone, share] : AlongBack(to, at, count))
         for (int side : {0, 1, -1}) {
           // A cluster: the middle crystal upright at full size, and one leaning to either side at
           // 0.62 of it. The three share one root, so the smaller ones seem to break out of the
           // large one.
           float k = size * share * (side ? 0.62f : 1);
           Vec3 way = Vec3(0.16f * float(side), 0.26f, -0.08f) * k;
           Sprout crystal{.bone = bone,
                          .spine = {place, place + way * 0.66f, place + way * 0.68f, place + way}};
           crystal.width = 0.07f * k;
           crystal.outline = Outline::rod;
           crystal.sides = 5;
           to.Add(crystal);
         }
     }},
    {"thorns",
     [](Sculpture& to, const Anatomy& at, float size, int count) {
       for (auto& [place, bone, share] : AlongBack(to, at, count))
         for (int side : {0, 1, -1}) {
           // The back falls away to the sides, so the outer thorns can't use the height of the
           // middle place. They ask for the surface at their own x, a little further back, and are
           // sunk by the same 0.02 that AlongBack has already taken from the middle one. Their
           // distance shrinks with the share, as the body narrows towards the tail.
           Vec3 root =
               side ? to.Top(float(side) * 0.17f * at.girth * share, place.z - 0.06f) - Vec3(0, 0.02f, 0)
                    : place;
           to.Add(Grow(bone, root, Vec3(0.12f * float(side), 0.23f, -0.10f) * size * share,
                       0.055f * size * share));
         }
     }},
    {"boulders",
     [](Sculpture& to, const Anatomy& at, float size, int count) {
       for (auto& [place, bone, share] : AlongBack(to, at, count))
         for (int side : {0, 1, -1}) {
           float k = size * share * (side ? 0.8f : 1);
           // All three rocks ask for the surface anew and use just the z of the place, so its
           // sinking by 0.02 doesn't count here. They are sunk deeper, by 0.06 of their scale,
           // because a round stone would otherwise seem to stand on its point. The outer two sit
           // 0.07 further forward, which breaks up the row.
           Vec3 root = to.Top(float(side) * 0.2f * at.girth * share, place.z + (side ? 0.07f : 0)) -
                       Vec3(0, 0.06f * k, 0);
           Sprout rock{.bone = bone,
                       .spine = Curve(root, root + Vec3(0.03f * float(side), 0.12f, 0) * k,
                                      root + Vec3(0.06f * float(side), 0.24f, -0.02f) * k, 4)};
           rock.width = 0.14f * k;
           rock.thickness = 0.12f * k;
           rock.outline = Outline::petal;
           rock.sides = 7;
           to.Add(rock);
         }
     }},
    {"mane",  // soft locks around the neck, thinning out down the back
     [](Sculpture& to, const Anatomy& at, float size, int count) {
       for (int row = 0; row < 2; row++)
         for (int i = -4; i <= 4; i++) {
           // Nine locks in a row, from -1.44 to 1.44 radians around straight up, which is nearly a
           // half circle; the throat stays free. The second row is 12% smaller and lies 0.12
           // further back.
           float angle = float(i) * 0.36f, k = size * at.headSize * (1 - 0.12f * float(row));
           Vec3 out(std::sin(angle), std::cos(angle), 0);
           Vec3 root = at.Head(0, -0.04f, -0.12f - 0.12f * float(row)) + out * (0.27f * at.headSize);
           Vec3 way = (out * 0.20f + Vec3(0, 0.02f, -0.22f)) * k;
           // The first row hangs on the head and the second on the chest, so the mane parts softly
           // when the head turns. The negative bend pushes the middle of a lock outwards, off the
           // neck. The cross product runs along the ring: for the topmost lock, with out = (0, 1,
           // 0), it is (1, 0, 0).
           to.Add(Flat(Grow(row ? "chest" : "head", root, way, 0.085f * k, -out * 0.05f), 0.04f * k,
                       Outline::leaf, ColourSlot::accent, cross(out, Vec3(0, 0, 1))));
         }
       for (auto& [place, bone, share] : AlongBack(to, at, count))
         to.Add(Flat(Grow(bone, place, Vec3(0, 0.12f, -0.20f) * size * share, 0.08f * size * share), 0.04f,
                     Outline::leaf, ColourSlot::accent));
     }},
    {"quills",  // a fan on the head
     [](Sculpture& to, const Anatomy& at, float size, int count) {
       for (int i = -3; i <= 3; i++) {
         float f = float(i), k = size * at.headSize;
         // The square makes a rounded fan: 0.50 high in the middle and 0.50 - 0.315 = 0.185 at the
         // ends, which reach 0.42 to the side.
         Vec3 way = Vec3(0.14f * f, 0.50f - 0.035f * f * f, -0.30f) * k;
         auto quill = Flat(Grow("head", at.Head(0.05f * f, 0.29f - 0.01f * f * f, -0.12f), way, 0.075f * k),
                           0.02f, Outline::leaf, ColourSlot::accent);
         // Set after Flat, which has just given the tip the accent colour.
         quill.tip = ColourSlot::iris;
         quill.tipFrom = 0.6f;
         to.Add(quill);
       }
       for (auto& [place, bone, share] : AlongBack(to, at, count))
         to.Add(Flat(Grow(bone, place, Vec3(0, 0.16f, -0.16f) * size * share, 0.055f * size * share), 0.02f,
                     Outline::leaf, ColourSlot::accent));
     }},
    {"leaves",
     [](Sculpture& to, const Anatomy& at, float size, int count) {
       for (auto& [place, bone, share] : AlongBack(to, at, count))
         for (int side : bothSides) {
           // Both leaves of a pair start at the same place on the middle line and part from there,
           // so the surface need not be sought again.
           Vec3 way = Vec3(0.17f * float(side), 0.15f, -0.13f) * size * share;
           to.Add(Flat(Grow(bone, place, way, 0.075f * size * share), 0.015f, Outline::leaf,
                       ColourSlot::accent, {0, 0.4f, 0.9f}));
         }
       for (int i = -1; i <= 1; i++)
         to.Add(Flat(Grow("head", at.Head(0.06f * float(i), 0.31f, -0.10f),
                          Vec3(0.13f * float(i), 0.24f, -0.16f) * size, 0.08f * size),
                     0.015f, Outline::leaf, ColourSlot::accent));
     }},
    {"blossoms",
     [](Sculpture& to, const Anatomy& at, float size, int count) {
       // One flower of five petals and a middle, facing along up. That must have length 1, or the
       // petals would be stretched unevenly, and must not point along (0, 0.2, 1), for then the
       // cross product would be zero and have no direction. The flowers below keep clear of both.
       auto blossom = [&](const std::string& bone, Vec3 place, Vec3 up, float k) {
         // Two directions at right angles in the flower's plane. For up = (0, 1, 0) they come out
         // as (1, 0, 0) and (0, 0, 1).
         Vec3 side = glm::normalize(cross(up, Vec3(0, 0.2f, 1))), forward = cross(side, up);
         for (int i = 0; i < 5; i++) {
           // 1.2566 is a fifth of a full turn. The share of up in each petal's way, 0.035 against
           // 0.10 outwards, makes the flower a shallow cup.
           float angle = float(i) * 1.2566f;
           Vec3 out = side * std::cos(angle) + forward * std::sin(angle);
           auto petal = Flat(Grow(bone, place, (out * 0.10f + up * 0.035f) * k, 0.055f * k), 0.014f,
                             Outline::petal, ColourSlot::accent, cross(up, out));
           petal.sides = 5;
           to.Add(petal);
         }
         to.Add(Flat(Grow(bone, place, up * 0.05f * k, 0.03f * k), 0, Outline::petal, ColourSlot::iris));
       };
       for (int i = -2; i <= 2; i++) {
         float angle = float(i) * 0.55f;
         Vec3 up = glm::normalize(Vec3(std::sin(angle), std::cos(angle), -0.35f));
         // A wreath of five over the head, leaning back. Multiplying up by three different radii
         // puts the flowers on an ellipsoid around the head, wider than it is high, while they
         // still face along up.
         blossom("head", at.Head(0, 0, -0.08f) + up * Vec3(0.38f, 0.33f, 0.3f) * at.headSize, up,
                 size * 1.25f);
       }
       for (auto& [place, bone, share] : AlongBack(to, at, count))
         blossom(bone, place + Vec3(0, 0.02f, 0), {0, 1, 0}, size * share * 1.2f);
     }},
    {"fin",  // one sail from the head to the tail
     [](Sculpture& to, const Anatomy& at, float size, int count) {
       // Twice the count: the pieces must stand close enough to overlap, or the sail would fall
       // apart into single fins. A count of 5 gives 10 pieces.
       auto places = AlongBack(to, at, count * 2);
       for (auto& [place, bone, share] : places)
         to.Add(Flat(Grow(bone, place, Vec3(0, 0.24f, -0.17f) * size * share, 0.10f * size * share), 0.016f,
                     Outline::petal, ColourSlot::wing, {0, 0, 1}));
       // Closes the sail in front, on the head's own bone. This one grows with the head's size,
       // while its width follows the crest's size alone.
       to.Add(Flat(
           Grow("head", at.Head(0, 0.27f, -0.08f), Vec3(0, 0.22f, -0.22f) * size * at.headSize, 0.14f * size),
           0.016f, Outline::petal, ColourSlot::wing, {0, 0, 1}));
     }},
    {"shell",  // round wing cases over the back, as a beetle's
     [](Sculpture& to, const Anatomy& at, float size, int) {
       for (int side : bothSides) {
         // The cases don't follow the surface: the numbers are fixed, and just girth, length and
         // size stretch them. Each half starts 0.10 and ends 0.08 from the middle line, so the two
         // nearly meet at both ends, and bulges outwards between them. The count is not needed,
         // which is why it has no name here.
         Vec3 root = {0.10f * float(side), 0.30f, 0.22f};
         Sprout half{.bone = "body",
                     .spine = Curve(root, {0.21f * float(side) * at.girth, 0.52f * size, -0.25f},
                                    {0.08f * float(side), 0.04f, -0.78f * at.length}, 8)};
         half.width = 0.25f * at.girth * size;
         half.thickness = 0.12f;
         half.outline = Outline::petal;
         // The sign of the tilt changes with the side, so that both cases slope down and away from
         // the middle, as a roof does.
         half.across = {1, -0.55f * float(side), 0};
         half.sides = 14;
         to.Add(half);
       }
     }},
};

using TailPart = void (*)(Sculpture&, Vec3 tip, Vec3 out, float size);

// Ends of the tail by the dragon's word. The tip is the tail's last point and out a direction of
// length 1 along its last stretch, both from AddBack. The pieces hang on the last tail bone, and
// many start a little before the tip, so that the joint is hidden inside the tail.
const std::map<std::string, TailPart> tailTips = {
    {"leaf",
     [](Sculpture& to, Vec3 tip, Vec3 out, float size) {
       to.Add(Flat(Grow("tail4", tip - out * 0.05f, out * 0.40f * size, 0.14f * size), 0.035f, Outline::leaf,
                   ColourSlot::horn));
     }},
    {"fin",
     [](Sculpture& to, Vec3 tip, Vec3 out, float size) {
       for (int i = -1; i <= 1; i++)
         to.Add(Flat(Grow("tail4", tip - out * 0.05f, (out * 0.42f + Vec3(0.25f * float(i), 0, 0)) * size,
                          0.10f * size),
                     0.016f, Outline::leaf, ColourSlot::wing));
     }},
    {"flame",
     [](Sculpture& to, Vec3 tip, Vec3 out, float size) {
       // Turns the flame upwards from the tail's direction. With out of length 1 the sum can't
       // become zero, so it can be normalized even for a tail that points straight down. The two
       // side tongues differ in length and spread on purpose: 0.26 and 0.30 along the flame.
       Vec3 up = glm::normalize(out + Vec3(0, 0.9f, 0));
       to.Add(Flat(Grow("tail4", tip - out * 0.03f, up * 0.46f * size, 0.14f * size), 0, Outline::leaf,
                   ColourSlot::accent));
       to.Add(Flat(Grow("tail4", tip, (up * 0.26f + Vec3(0.12f, 0, 0)) * size, 0.08f * size), 0,
                   Outline::leaf, ColourSlot::accent));
       to.Add(Flat(Grow("tail4", tip, (up * 0.30f - Vec3(0.11f, 0, 0.02f)) * size, 0.08f * size), 0,
                   Outline::leaf, ColourSlot::accent));
     }},
    {"tuft",
     [](Sculpture& to, Vec3 tip, Vec3 out, float size) {
       for (int i = 0; i < 6; i++) {
         float angle = float(i) * 1.0472f;
         // Six locks a sixth of a turn apart. The ring lies in the plane of x and y, so it
         // surrounds the tail evenly as long as the tail runs mostly along z.
         Vec3 way = out * 0.30f + Vec3(std::cos(angle) * 0.12f, std::sin(angle) * 0.12f, 0);
         to.Add(Flat(Grow("tail4", tip - out * 0.06f, way * size, 0.075f * size), 0, Outline::leaf,
                     ColourSlot::accent));
       }
     }},
    {"needle",
     [](Sculpture& to, Vec3 tip, Vec3 out, float size) {
       to.Add(Grow("tail4", tip - out * 0.06f, (out * 0.5f + Vec3(0, 0.10f, 0)) * size, 0.07f * size));
     }},
    {"mace",
     [](Sculpture& to, Vec3 tip, Vec3 out, float size) {
       // The ball runs from 0.17 before this centre to 0.17 behind it, so the centre is truly its
       // middle and the thorns can be set around it.
       Vec3 centre = tip + out * 0.10f * size;
       to.Add(Flat(Grow("tail4", centre - out * 0.17f * size, out * 0.34f * size, 0.16f * size), 0,
                   Outline::petal, ColourSlot::horn));
       for (int i = 0; i < 8; i++) {
         // Eight thorns, an eighth of a turn apart, lean by turns outwards and back towards the
         // dragon, so that they cover the ball and not just a ring around it. They start at 0.10
         // from the centre, well inside the ball.
         float angle = float(i) * 0.7854f, lift = i % 2 ? 0.5f : -0.3f;
         Vec3 way = glm::normalize(Vec3(std::cos(angle), std::sin(angle), 0) + out * lift);
         to.Add(Grow("tail4", centre + way * 0.10f * size, way * 0.18f * size, 0.05f * size));
       }
     }},
    {"lantern",
     [](Sculpture& to, Vec3 tip, Vec3 out, float size) {
       Vec3 root = tip + out * 0.02f;
       // Stands straight up, whichever way the tail points. The cap starts at 0.26 of the
       // lantern's 0.30 and so overlaps its top.
       to.Add(Flat(Grow("tail4", root, Vec3(0, 0.30f, 0) * size, 0.14f * size), 0, Outline::petal,
                   ColourSlot::accent));
       to.Add(Flat(Grow("tail4", root + Vec3(0, 0.26f, 0) * size, Vec3(0, 0.09f, 0) * size, 0.07f * size), 0,
                   Outline::petal, ColourSlot::horn));
     }},
    {"star",
     [](Sculpture& to, Vec3 tip, Vec3 out, float size) {
       // The part of straight up that is at right angles to the tail, so that the star faces along
       // it. A tail that points exactly up or down leaves nothing to normalize, so it must have
       // some slope.
       Vec3 centre = tip + out * 0.14f * size, up = glm::normalize(Vec3(0, 1, 0) - out * out.y);
       for (int i = 0; i < 5; i++) {
         float angle = float(i) * 1.2566f;
         Vec3 way = Vec3(1, 0, 0) * std::sin(angle) + up * std::cos(angle);
         // The rays start slightly behind the centre, on the far side of it, and so close the
         // middle of the star.
         to.Add(Flat(Grow("tail4", centre - way * 0.03f, way * 0.25f * size, 0.085f * size), 0.045f,
                     Outline::spike, ColourSlot::accent, cross(way, out)));
       }
     }},
    {"crystal",
     [](Sculpture& to, Vec3 tip, Vec3 out, float size) {
       for (int i = -1; i <= 1; i++) {
         // The middle crystal is the longest, 0.38 against 0.24 for those at its sides. The two
         // close points on the spine are there for the same reason as in the horns of this kind.
         Vec3 way = (out * (i ? 0.24f : 0.38f) + Vec3(0.14f * float(i), 0.04f, 0)) * size,
              root = tip - out * 0.05f;
         Sprout crystal{.bone = "tail4", .spine = {root, root + way * 0.66f, root + way * 0.68f, root + way}};
         crystal.width = 0.07f * size;
         crystal.outline = Outline::rod;
         crystal.sides = 5;
         to.Add(crystal);
       }
     }},
};

// One panel of skin between the finger ends a and b. Along runs from the root to the outer edge,
// across from a to b. Scallop says how far the edge is drawn in between the fingers, droop how far
// the skin is arched, and rootWidth how far the inner edge reaches towards b instead of being a
// single point.
void Span(Sculpture& to, int side, Vec3 root, Vec3 a, Vec3 b, float scallop, float droop,
          float rootWidth = 0) {
  std::string letter = side > 0 ? "L" : "R";
  Sheet sheet;
  sheet.bone = "tip" + letter;
  sheet.rootBone = "wing" + letter;
  sheet.steps = 7;
  Vec3 inner = root;
  // Captured by value, so the function keeps working when Span has returned.
  sheet.place = [=](float along, float across) {
    // The bow is 0 at both fingers and 1 halfway, so neither scallop nor arch can pull the skin
    // off the fingers. With a scallop of 0.24 the edge halfway lies at 76% of the distance to the
    // straight line from a to b.
    float bow = std::sin(across * glm::pi<float>());
    Vec3 start = glm::mix(inner, glm::mix(inner, b, rootWidth), across);
    Vec3 edge = glm::mix(start, glm::mix(a, b, across), 1 - scallop * bow);
    Vec3 place = glm::mix(start, edge, along);
    // A positive droop raises the skin. The arch is highest at about 0.6 of the way out, and at
    // the edge about half of it is left, so the rim is curved too.
    place.y += droop * bow * std::sin(along * 2.6f);
    return place;
  };
  // Even at the root the skin follows the tip bone by 0.35, and more further out, so it bends
  // gradually instead of folding at the wrist.
  sheet.tipShare = [](float along, float) { return 0.35f + along; };
  if (side < 0) {  // seen from the same side as its twin
    // Mirroring turns the order of the corners around. Walking the panel from b to a turns it back
    // and leaves the surface where it is. Both functions must be reversed together, or the bones'
    // shares would no longer belong to the points.
    auto place = sheet.place;
    auto share = sheet.tipShare;
    sheet.place = [=](float along, float across) { return place(along, 1 - across); };
    sheet.tipShare = [=](float along, float across) { return share(along, 1 - across); };
  }
  to.Add(sheet);
}

// Arm and fingers with skin between them. More fingers and a shallow edge make a fin of it.
void SkinWing(Sculpture& to, const Anatomy& at, int fingers, float scallop, ColourSlot bones) {
  // Needs at least two fingers, since the shares below divide by fingers - 1. Three fingers give
  // four end points, the last of them at the body, and so three panels.
  for (int side : bothSides) {
    float s = float(side);
    std::string letter = side > 0 ? "L" : "R";
    Vec3 mirror(s, 1, 1), shoulder = at.shoulder * mirror, wrist = at.wrist * mirror;
    // Starts a little inside the shoulder and ends 0.02 outwards of the wrist and 0.01 above it,
    // so that both joints are covered. The bend raises the middle and brings it forwards.
    auto arm = Grow("wing" + letter, shoulder - Vec3(s * 0.04f, 0.03f, 0),
                    wrist - shoulder + Vec3(s * 0.06f, 0.04f, 0), 0.058f, Vec3(0, -0.04f, -0.05f));
    arm.outline = Outline::rod;
    arm.colour = arm.tip = bones;
    arm.sides = 7;
    to.Add(arm);

    std::vector<Vec3> tips;
    for (int i = 0; i < fingers; i++) {
      // The angle goes from sideways to backwards: 0.10, 1.025 and 1.95 for three fingers. The
      // last is more than a right angle, so that finger points slightly inwards again. Reach and
      // height fall along the way, from 0.74 to 0.66 of the wing and from 0.10 to -0.16.
      float share = float(i) / float(fingers - 1), angle = glm::mix(0.10f, 1.95f, share);
      float reach = glm::mix(0.74f, 0.66f, share) * at.wing;
      tips.push_back(wrist + Vec3(s * std::cos(angle) * reach, 0.10f * (1 - share) - 0.16f * share,
                                  -std::sin(angle) * reach));
    }
    // Where the skin meets the body, behind the shoulder. The distance stops growing at a wing of
    // 1.2, that is at 0.48, so that large wings don't grow on to the tail. It must come last,
    // because the panels take the ends in pairs of neighbours.
    tips.push_back(shoulder + Vec3(-s * 0.04f, -0.10f, -0.40f * std::min(1.2f, at.wing)));
    for (int i = 0; i < fingers; i++) {
      // Fingers run 5% past the edge of the skin and end there as claws. The foremost is thicker,
      // since it carries the front edge of the wing.
      auto finger = Grow("tip" + letter, wrist, (tips[size_t(i)] - wrist) * 1.05f, i ? 0.030f : 0.046f,
                         Vec3(0, -0.03f, 0));
      finger.colour = bones;
      finger.tip = ColourSlot::horn;
      finger.tipFrom = 0.8f;
      finger.sides = 6;
      to.Add(finger);
    }
    auto thumb = Grow("tip" + letter, wrist, Vec3(s * 0.05f, 0.08f, 0.14f) * at.wing, 0.045f);
    thumb.sides = 6;
    to.Add(thumb);
    for (int i = 0; i < fingers; i++) {
      bool last = i == fingers - 1;
      // The last panel lies between the hindmost finger and the body. Its inner edge reaches 0.45
      // of the way from the wrist to the body, so that the skin follows the arm instead of
      // shrinking to a point at the wrist.
      Span(to, side, wrist, tips[size_t(i)], tips[size_t(i) + 1], scallop, 0.05f * at.wing, last ? 0.45f : 0);
    }
  }
}

// Flat pieces in a fan from the shoulder: feathers, petals, the wings of insects.
struct Fan {
  // At least 2, since FanWing divides by count - 1. The default gives a fore wing and a hind wing
  // on each side.
  int count = 2;
  // Also decides how the wing is built: leaves spread their roots along an arm, which is drawn as
  // well, while other outlines start at the shoulder.
  Outline outline = Outline::petal;
  // Both are shares of the dragon's wing, not lengths.
  float width = 0.2f, reach = 1;
  float first = 0, last = 1;  // angles of the foremost and the hindmost piece
  ColourSlot tip = ColourSlot::accent;
  bool spots = false;
};

// Places and directions are worked out for the side of positive x and multiplied by the mirror
// when a piece is made, so both sides come from the same numbers.
void FanWing(Sculpture& to, const Anatomy& at, const Fan& fan) {
  for (int side : bothSides) {
    float s = float(side);
    Vec3 mirror(s, 1, 1);
    std::string letter = side > 0 ? "L" : "R";
    for (int i = 0; i < fan.count; i++) {
      float share = float(i) / float(fan.count - 1), angle = glm::mix(fan.first, fan.last, share);
      // Feathers start at the wrist and move in along the arm, the hindmost at three quarters of
      // the way to the shoulder.
      Vec3 root = fan.outline == Outline::leaf ? glm::mix(at.wrist, at.shoulder, share * 0.75f) : at.shoulder;
      float length = fan.reach * at.wing * (1 - 0.25f * share);
      // The hindmost piece is a quarter shorter than the foremost would be. Height falls from
      // front to back, and the extra 0.02 for each piece keeps neighbours from lying in one plane
      // where they overlap.
      Vec3 way(std::cos(angle) * length, 0.16f * (1 - share) * at.wing - 0.02f * float(i),
               -std::sin(angle) * length);
      // Level and at right angles to the piece's way as seen from above, so that the broad side of
      // the piece faces up.
      Vec3 across = Vec3(-std::sin(angle), 0, -std::cos(angle)) * mirror;
      auto piece =
          Flat(Grow("tip" + letter, root * mirror, way * mirror, fan.width * at.wing, Vec3(0, -0.05f, 0)),
               0.014f, fan.outline, ColourSlot::wing, across);
      // The foot follows the wing's inner bone while the rest follows the tip, so that the piece
      // stays at the shoulder or arm when the tip beats.
      piece.rootBone = "wing" + letter;
      piece.tip = fan.tip;
      piece.tipFrom = 0.7f;
      if (fan.spots) {  // seen through from both sides
        // The spot lies over the outer part of the piece, along its own spine. It is 0.022 thick
        // where the wing is 0.014, so it stands out on both faces. Point 7 of the spine counts on
        // the finer curve that Grow makes for pieces wider than 0.15.
        auto spot = Flat(Grow("tip" + letter, piece.spine[4], piece.spine[7] - piece.spine[4],
                              fan.width * at.wing * 0.42f),
                         0.022f, Outline::petal, ColourSlot::accent, across);
        to.Add(spot);
      }
      to.Add(piece);
    }
    if (fan.outline == Outline::leaf) {
      // Feathers need something to grow from. The arm runs 10% past the wrist to cover the foot of
      // the foremost feather.
      auto arm = Grow("wing" + letter, at.shoulder * mirror, (at.wrist - at.shoulder) * mirror * 1.1f, 0.07f);
      arm.outline = Outline::rod;
      arm.colour = arm.tip = ColourSlot::main;
      to.Add(arm);
    }
  }
}

using WingPart = void (*)(Sculpture&, const Anatomy&);
// Wings by the dragon's word. The first three share SkinWing: more fingers with a small scallop
// make a taut sail, a large scallop makes torn edges. The others share FanWing, and fields they
// don't name keep the defaults of Fan; those named must stay in the order in which Fan declares
// them.
const std::map<std::string, WingPart> wings = {
    {"skin", [](Sculpture& to, const Anatomy& at) { SkinWing(to, at, 3, 0.24f, ColourSlot::main); }},
    {"ragged", [](Sculpture& to, const Anatomy& at) { SkinWing(to, at, 4, 0.46f, ColourSlot::dark); }},
    {"sail", [](Sculpture& to, const Anatomy& at) { SkinWing(to, at, 5, 0.10f, ColourSlot::accent); }},
    {"feathers",
     [](Sculpture& to, const Anatomy& at) {
       FanWing(to, at,
               {.count = 8,
                .outline = Outline::leaf,
                .width = 0.13f,
                .reach = 0.86f,
                .first = 0.05f,
                .last = 1.75f});
     }},
    {"petals",
     [](Sculpture& to, const Anatomy& at) {
       FanWing(to, at, {.count = 4, .width = 0.20f, .reach = 0.95f, .last = 1.35f});
     }},
    {"butterfly",
     [](Sculpture& to, const Anatomy& at) {
       FanWing(to, at, {.width = 0.36f, .reach = 1.10f, .first = 0.12f, .last = 1.10f, .spots = true});
     }},
    {"insect",
     [](Sculpture& to, const Anatomy& at) {
       FanWing(to, at,
               {.width = 0.14f, .reach = 1.15f, .first = 0.05f, .last = 0.75f, .tip = ColourSlot::wing});
     }},
};

using Extra = void (*)(Sculpture&, const Anatomy&);
// Extras take no size of their own, just the anatomy. A dragon may have several at once, so they
// must not count on each other.
const std::map<std::string, Extra> extras = {
    {"eggshell",  // still sitting in it, with a piece on the head
     [](Sculpture& to, const Anatomy& at) {
       // A piece of an ellipsoid between two heights, given as angles from its middle: -1.5 is
       // almost the lowest point and 1.5 almost the highest. The body's bowl starts at the bottom
       // and ends around its middle; the cap starts at the top and comes down, so its jag is
       // negative and its teeth point downwards.
       auto bowl = [&](const std::string& bone, Vec3 centre, Vec3 radius, float from, float end, float jag) {
         Sheet shell;
         shell.bone = shell.rootBone = bone;
         shell.colour = ColourSlot::horn;
         shell.steps = 24;
         // Both bones are the same, and the share is constant, so the shell stays stiff.
         shell.tipShare = [](float, float) { return 1.0f; };
         shell.place = [=](float along, float across) {
           // Nine teeth around the rim. The tooth is 1 at the start and at the end of the round,
           // so the rim meets itself at the seam. For the body it moves between -0.22 and -0.22 +
           // 0.26 = 0.04.
           float around = across * 2 * glm::pi<float>(),
                 tooth = std::abs(std::fmod(across * 9, 1.0f) - 0.5f) * 2;
           float up = glm::mix(from, end + jag * tooth, along);
           return centre + radius * Vec3(std::cos(around) * std::cos(up), std::sin(up),
                                         std::sin(around) * std::cos(up));
         };
         to.Add(shell);
       };
       bowl("body", {0, -0.08f, -0.04f}, {0.47f * at.girth, 0.42f, 0.52f * at.length}, -1.5f, -0.22f, 0.26f);
       bowl("head", at.Head(0, 0.08f, -0.05f), Vec3(0.41f, 0.32f, 0.38f) * at.headSize, 1.5f, 0.95f, -0.20f);
     }},
    {"whiskers",
     [](Sculpture& to, const Anatomy& at) {
       for (int side : bothSides) {
         float s = float(side);
         Vec3 root = at.Head(0.15f * s, -0.10f, 0.40f);
         Sprout whisker{.bone = "head",
                        .spine = Curve(root, root + Vec3(s * 0.30f, 0.12f, 0.12f),
                                       root + Vec3(s * 0.46f, -0.22f, -0.12f), 8)};
         whisker.width = 0.024f;
         whisker.colour = whisker.tip = ColourSlot::accent;
         whisker.sides = 5;
         to.Add(whisker);
       }
     }},
    {"collar",
     [](Sculpture& to, const Anatomy& at) {
       for (int i = 0; i < 10; i++) {
         float angle = float(i) * 0.6283f;
         // Ten thorns a tenth of a turn apart. As 0.8 and 0.6 squared make 1, out keeps the length
         // 1 and the ring stays a true circle, tilted with its top to the back. The thorns hang on
         // the chest, so the collar stays put when the head turns.
         Vec3 out(std::cos(angle), std::sin(angle) * 0.8f, -std::sin(angle) * 0.6f),
             centre = at.Head(0, -0.17f, -0.18f);
         to.Add(Grow("chest", centre + out * 0.20f * at.girth, out * 0.20f, 0.055f));
       }
     }},
    {"shoulders",
     [](Sculpture& to, const Anatomy& at) {
       for (int side : bothSides) {
         float s = float(side);
         Vec3 root(s * 0.20f * at.girth, 0.14f, 0.20f);
         // A thick pad, with a thorn that starts inside it, close to its outer end.
         to.Add(Flat(Grow("chest", root, Vec3(s * 0.26f, 0.10f, 0), 0.20f), 0.16f, Outline::petal,
                     ColourSlot::horn, {0, 0, 1}));
         to.Add(Grow("chest", root + Vec3(s * 0.18f, 0.10f, 0), Vec3(s * 0.16f, 0.20f, 0), 0.06f));
       }
     }},
    {"thirdEye",
     [](Sculpture& to, const Anatomy& at) {
       to.AddEye(at.Head(0, 0.24f, 0.20f), {0, 0.6f, 0.8f}, 0.095f * at.headSize, "head");
     }},
    {"beard",
     [](Sculpture& to, const Anatomy& at) {
       for (int i = -2; i <= 2; i++) {
         float f = float(i);
         // The middle lock is the longest, 0.26 against 0.16 for the outermost, and the roots move
         // back by 0.03 at each step to follow the chin.
         to.Add(Flat(Grow("head", at.Head(0.08f * f, -0.20f, 0.34f - 0.03f * std::abs(f)),
                          Vec3(0.02f * f, -0.26f + 0.05f * std::abs(f), 0.04f), 0.05f),
                     0, Outline::spike, ColourSlot::accent));
       }
     }},
    {"tusks",
     [](Sculpture& to, const Anatomy& at) {
       for (int side : bothSides) {
         float s = float(side);
         // The bend pushes the middle outwards, down and forwards, so that the tusk leaves the jaw
         // low and turns up at the end.
         to.Add(Grow("head", at.Head(0.20f * s, -0.18f, 0.34f), Vec3(s * 0.10f, 0.22f, 0.16f) * at.headSize,
                     0.055f, Vec3(-s * 0.08f, 0.08f, -0.05f)));
       }
     }},
    {"brow",  // heavy angry brows
     [](Sculpture& to, const Anatomy& at) {
       for (int side : bothSides) {
         // The inner end is lower than the outer one, 0.16 against 0.30; this slant makes the
         // frown. The middle is raised and brought forwards, so that the brow arches over the face
         // instead of cutting through it.
         Vec3 mirror(float(side), 1, 1), inner = at.Head(0.05f, 0.16f, 0.37f) * mirror,
                                         outer = at.Head(0.34f, 0.30f, 0.20f) * mirror;
         Sprout brow{.bone = "head",
                     .spine = Curve(inner, (inner + outer) * 0.5f + Vec3(0, 0.035f, 0.06f), outer, 5)};
         brow.width = 0.055f * at.headSize;
         brow.outline = Outline::petal;
         brow.colour = brow.tip = ColourSlot::horn;
         to.Add(brow);
       }
     }},
    {"browStar",
     [](Sculpture& to, const Anatomy& at) {
       // Out and up are at right angles, as 0.72 * 0.70 - 0.70 * 0.72 = 0, so the star lies flat
       // against the forehead.
       Vec3 out = glm::normalize(Vec3(0, 0.72f, 0.70f)), up = glm::normalize(Vec3(0, 0.70f, -0.72f));
       // Looks for the surface from outside the head towards its centre, so the head must already
       // be there; MakeMesh adds the extras last. The 0.004 lifts the star just off the skin.
       Vec3 centre = to.Surface(at.headCentre + out * 1.2f, -out) + out * 0.004f;
       for (int i = 0; i < 5; i++) {
         float angle = float(i) * 1.2566f;
         Vec3 way = Vec3(1, 0, 0) * std::sin(angle) + up * std::cos(angle);
         to.Add(Flat(Grow("head", centre - way * 0.02f, way * 0.12f, 0.045f), 0.02f, Outline::spike,
                     ColourSlot::accent, cross(way, out)));
       }
     }},
    {"sixLegs",
     [](Sculpture& to, const Anatomy& at) {
       for (int side : bothSides)
         for (int i = 0; i < 3; i++) {
           // Three legs a side, at z = 0.16, -0.04 and -0.24.
           float s = float(side), z = 0.16f - 0.20f * float(i);
           Vec3 root(s * 0.24f * at.girth, -0.16f, z), knee = root + Vec3(s * 0.30f, 0.10f, 0.02f),
                                                       foot = root + Vec3(s * 0.38f, -0.30f, 0.04f);
           // The front pair hangs on the arms' bones and the hind pair on the legs', so they take
           // part in the movements made for those. The middle pair has no bones of its own and
           // goes with the body.
           Sprout leg{.bone = i == 0   ? (side > 0 ? "armL" : "armR")
                              : i == 1 ? "body"
                                       : (side > 0 ? "legL" : "legR"),
                      .spine = Curve(root, knee, foot, 6)};
           leg.width = 0.05f;
           leg.colour = ColourSlot::dark;
           leg.tip = ColourSlot::horn;
           leg.tipFrom = 0.8f;
           leg.across = {0, 0, 1};
           leg.sides = 6;
           to.Add(leg);
         }
     }},
};

}  // namespace

// MakeMesh calls this after the body and the face, so the horns and ears grow out of a finished
// head.
void AddHead(Sculpture& to, const Dragon& dragon, const Anatomy& at) {
  MakePart(horns, dragon, "horns", to, at, dragon.Number("horn"));
  MakePart(ears, dragon, "ears", to, at, dragon.Number("ear"));
}

void AddBack(Sculpture& to, const Dragon& dragon, const Anatomy& at) {
  // The count is cut to a whole number; a dragon that gives none gets 5 places.
  MakePart(crests, dragon, "crest", to, at, dragon.Number("crestSize"), int(dragon.Number("crestCount", 5)));
  // The direction comes from the last two points of the tail, which must not coincide, or there
  // would be nothing to normalize.
  MakePart(tailTips, dragon, "tailTip", to, at.tail[4], glm::normalize(at.tail[4] - at.tail[3]),
           dragon.Number("tipSize"));
}

void AddWings(Sculpture& to, const Dragon& dragon, const Anatomy& at) {
  MakePart(wings, dragon, "wings", to, at);
}

void AddExtras(Sculpture& to, const Dragon& dragon, const Anatomy& at) {
  for (auto& name : dragon.extras) {
    // MakePart takes its word from a dragon, but extras are a list. So each name is wrapped in a
    // dragon that has it as its one word, under the key that is asked for below. An empty list
    // adds nothing.
    Dragon one{.name = dragon.name, .numbers = {}, .words = {{"extra", name}}, .extras = {}};
    MakePart(extras, one, "extra", to, at);
  }
}

}  // namespace dragons
