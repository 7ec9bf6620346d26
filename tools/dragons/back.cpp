// What runs down the back, and the tip of the tail.
#include <glm/gtc/constants.hpp>

#include "tools/dragons/pieces.h"

namespace dragons {

namespace {

// Places from the nape to the tail, with the bone that carries each.
struct BackPlace {
  Vec3 place;
  std::string bone;
  float size;  // 1 at the nape, less towards the tail
};
// Spreads the places evenly from the nape to the last tail joint but one. Five places get the
// sizes 1, 0.875, 0.75, 0.625 and 0.5. A count of 1 gives the nape alone, without dividing by
// zero, and 0 gives none.
std::vector<BackPlace> AlongBack(const Sculpture& on, const Anatomy& at, int count) {
  std::vector<BackPlace> places;
  float from = 0.02f, end = at.tail[3].z;
  for (int i = 0; i < count; i++) {
    float share = count > 1 ? float(i) / float(count - 1) : 0;
    Vec3 place = on.Top(0, glm::mix(from, end, share));
    // Sunk by 0.02, so that a piece's root sits under the skin and leaves no gap.
    places.push_back({place - Vec3(0, 0.02f, 0), on.NearestBone(place), 1 - 0.5f * share});
  }
  return places;
}

using BackPart = void (*)(Sculpture&, const Anatomy&, float size, int count);

// The dragon's "crest" chooses one of these by name. The lambdas must capture nothing, or they
// wouldn't turn into the plain function pointers of BackPart.
const std::map<std::string, BackPart> crests = {
    {"spikes",
     [](Sculpture& to, const Anatomy& at, float size, int count) {
       // One more spike on the head, besides the count; it leans back further than those of the
       // back.
       to.Add(Flat(Grow("head", at.Head(0, 0.28f, -0.22f), Vec3(0, 0.12f, -0.16f) * size, 0.07f * size),
                   0.045f * size, Outline::spike, ColourSlot::horn, {0, 0, 1}));
       // Here and in the other crests, share is the BackPlace's size, from 1 at the nape to 0.5 at
       // the tail, and not the way along the back.
       for (auto& [place, bone, share] : AlongBack(to, at, count))
         to.Add(Flat(Grow(bone, place, Vec3(0, 0.18f, -0.10f) * size * share, 0.075f * size * share),
                     0.042f * size * share, Outline::spike, ColourSlot::horn, {0, 0, 1}));
     }},
    {"plates",
     [](Sculpture& to, const Anatomy& at, float size, int count) {
       // Height and width shrink towards the tail, but the 0.03 stays the same for all plates.
       for (auto& [place, bone, share] : AlongBack(to, at, count))
         to.Add(Flat(Grow(bone, place, Vec3(0, 0.25f, -0.06f) * size * share, 0.12f * size * share), 0.03f,
                     Outline::leaf, ColourSlot::horn, {0, 0, 1}));
     }},
    {"crystals",
     [](Sculpture& to, const Anatomy& at, float size, int count) {
       for (auto& [place, bone, share] : AlongBack(to, at, count))
         for (int side : {0, 1, -1}) {
           // Three crystals grow from one root, the outer two at 0.62 of the middle one. At full
           // size the middle one points to (0, 0.26, -0.08) and the right one to about (0.10,
           // 0.16, -0.05).
           float k = size * share * (side ? 0.62f : 1);
           Vec3 way = Vec3(0.16f * float(side), 0.26f, -0.08f) * k;
           to.Add(Crystal(bone, place, way, 0.07f * k));
         }
     }},
    {"thorns",
     [](Sculpture& to, const Anatomy& at, float size, int count) {
       for (auto& [place, bone, share] : AlongBack(to, at, count))
         for (int side : {0, 1, -1}) {
           // The side thorns look up the surface at their own place and are sunk like the middle
           // one, which AlongBack has sunk already. Their distance from the middle shrinks with
           // share, so the rows draw together towards the tail.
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
           // The middle boulder looks up the surface again as well, because a boulder sinks by its
           // own size, 0.06 * k, and not by the fixed 0.02 of AlongBack. The outer ones sit 0.07
           // further forward.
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
       // Two rows of nine locks whatever the count, which only sets the locks down the back. The
       // angles reach 4 * 0.36 = 1.44 to each side, about 83 degrees from the top, so the
       // underside of the neck stays bare.
       for (int row = 0; row < 2; row++)
         for (int i = -4; i <= 4; i++) {
           float angle = float(i) * 0.36f, k = size * at.headSize * (1 - 0.12f * float(row));
           Vec3 out(std::sin(angle), std::cos(angle), 0);
           Vec3 root = at.Head(0, -0.04f, -0.12f - 0.12f * float(row)) + out * (0.27f * at.headSize);
           Vec3 way = (out * 0.20f + Vec3(0, 0.02f, -0.22f)) * k;
           // The front row hangs on the head and the rear one on the chest, so each follows its
           // own bone. The cross product is the ring's tangent at this lock: at the top, where out
           // is (0, 1, 0), it is (1, 0, 0).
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
         // The square makes the fan round: the middle quill rises by 0.50, the outermost only by
         // 0.50 - 0.035 * 9 = 0.185, while it reaches 0.42 to the side. The roots sink in the same
         // way, from 0.29 to 0.20.
         Vec3 way = Vec3(0.14f * f, 0.50f - 0.035f * f * f, -0.30f) * k;
         auto quill = Flat(Grow("head", at.Head(0.05f * f, 0.29f - 0.01f * f * f, -0.12f), way, 0.075f * k),
                           0.02f, Outline::leaf, ColourSlot::accent);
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
           // The count is one of pairs: each place bears a leaf to either side.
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
       // Sets five petals and an eye around up, which must have length one and must not run along
       // (0, 0.2, 1), or the cross product would vanish and normalize would divide by zero.
       auto blossom = [&](const std::string& bone, Vec3 place, Vec3 up, float k) {
         Vec3 side = glm::normalize(cross(up, Vec3(0, 0.2f, 1))), forward = cross(side, up);
         for (int i = 0; i < 5; i++) {
           // 1.2566 is a fifth of a full turn, 72 degrees.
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
         // The product goes axis by axis, so the wreath follows an ellipsoid, wider than high,
         // instead of a sphere. The five blossoms stand at angles up to 1.1 to each side.
         blossom("head", at.Head(0, 0, -0.08f) + up * Vec3(0.38f, 0.33f, 0.3f) * at.headSize, up,
                 size * 1.25f);
       }
       // Raised by the same 0.02 that AlongBack sinks a place, so the flat petals open on the skin
       // and not below it.
       for (auto& [place, bone, share] : AlongBack(to, at, count))
         blossom(bone, place + Vec3(0, 0.02f, 0), {0, 1, 0}, size * share * 1.2f);
     }},
    {"fin",  // one sail from the head to the tail
     [](Sculpture& to, const Anatomy& at, float size, int count) {
       // Twice the usual number of places, so that neighbouring pieces stand close enough to look
       // like one sail; the default count of 5 gives 10.
       auto places = AlongBack(to, at, count * 2);
       for (auto& [place, bone, share] : places)
         to.Add(Flat(Grow(bone, place, Vec3(0, 0.24f, -0.17f) * size * share, 0.10f * size * share), 0.016f,
                     Outline::petal, ColourSlot::wing, {0, 0, 1}));
       to.Add(Flat(
           Grow("head", at.Head(0, 0.27f, -0.08f), Vec3(0, 0.22f, -0.22f) * size * at.headSize, 0.14f * size),
           0.016f, Outline::petal, ColourSlot::wing, {0, 0, 1}));
     }},
    {"shell",  // round wing cases over the back, as a beetle's
     [](Sculpture& to, const Anatomy& at, float size, int) {
       // There are two halves whatever the count. The size sets their width and the height of the
       // arch, while their rear end follows the body's length.
       for (int side : bothSides) {
         Vec3 root = {0.10f * float(side), 0.30f, 0.22f};
         Sprout half{.bone = "body",
                     .spine = Curve(root, {0.21f * float(side) * at.girth, 0.52f * size, -0.25f},
                                    {0.08f * float(side), 0.04f, -0.78f * at.length}, 8)};
         half.width = 0.25f * at.girth * size;
         half.thickness = 0.12f;
         half.outline = Outline::petal;
         // Makes each half slope down towards its own side: on the right the height falls as x
         // grows, on the left it falls as x shrinks.
         half.across = {1, -0.55f * float(side), 0};
         half.sides = 14;
         to.Add(half);
       }
     }},
};

using TailPart = void (*)(Sculpture&, Vec3 tip, Vec3 out, float size);

// Each gets the tail's end and the direction in which it points, of length one. Most start a
// little before the tip, against out, so that the joint is hidden inside the tail.
const std::map<std::string, TailPart> tailTips = {
    {"leaf",
     [](Sculpture& to, Vec3 tip, Vec3 out, float size) {
       to.Add(Flat(Grow("tail4", tip - out * 0.05f, out * 0.40f * size, 0.14f * size), 0.035f, Outline::leaf,
                   ColourSlot::horn));
     }},
    {"fin",
     [](Sculpture& to, Vec3 tip, Vec3 out, float size) {
       // The three leaves spread along x only, so the fin lies level like a whale's and doesn't
       // stand upright.
       for (int i = -1; i <= 1; i++)
         to.Add(Flat(Grow("tail4", tip - out * 0.05f, (out * 0.42f + Vec3(0.25f * float(i), 0, 0)) * size,
                          0.10f * size),
                     0.016f, Outline::leaf, ColourSlot::wing));
     }},
    {"flame",
     [](Sculpture& to, Vec3 tip, Vec3 out, float size) {
       // Bends the flame upwards: a tail that points level to (0, 0, -1) gives about (0, 0.67,
       // -0.74). As out has length one and the added 0.9 is less, the sum can't be zero.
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
         // 1.0472 is a sixth of a turn. The ring lies in the plane of x and y whatever out is,
         // which suits a tail that runs mostly along z.
         float angle = float(i) * 1.0472f;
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
       // The club starts 0.17 before this point and is 0.34 long, so this is its middle, from
       // which the spikes spread.
       Vec3 centre = tip + out * 0.10f * size;
       to.Add(Flat(Grow("tail4", centre - out * 0.17f * size, out * 0.34f * size, 0.16f * size), 0,
                   Outline::petal, ColourSlot::horn));
       for (int i = 0; i < 8; i++) {
         // Eight spikes stand 45 degrees apart, by turns leaning back by 0.3 and forward by 0.5,
         // which makes two staggered rings. After normalize all have the same length.
         float angle = float(i) * 0.7854f, lift = i % 2 ? 0.5f : -0.3f;
         Vec3 way = glm::normalize(Vec3(std::cos(angle), std::sin(angle), 0) + out * lift);
         to.Add(Grow("tail4", centre + way * 0.10f * size, way * 0.18f * size, 0.05f * size));
       }
     }},
    {"lantern",
     [](Sculpture& to, Vec3 tip, Vec3 out, float size) {
       Vec3 root = tip + out * 0.02f;
       to.Add(Flat(Grow("tail4", root, Vec3(0, 0.30f, 0) * size, 0.14f * size), 0, Outline::petal,
                   ColourSlot::accent));
       // The cap starts at 0.26 while the body reaches 0.30, so the two overlap. Both rise
       // straight up, whichever way the tail points.
       to.Add(Flat(Grow("tail4", root + Vec3(0, 0.26f, 0) * size, Vec3(0, 0.09f, 0) * size, 0.07f * size), 0,
                   Outline::petal, ColourSlot::horn));
     }},
    {"star",
     [](Sculpture& to, Vec3 tip, Vec3 out, float size) {
       // Takes from the upward axis its part along out, so the star stands square to the tail; a
       // level tail leaves (0, 1, 0). The tail must not point straight up or down, as nothing
       // would be left to normalize.
       Vec3 centre = tip + out * 0.14f * size, up = glm::normalize(Vec3(0, 1, 0) - out * out.y);
       for (int i = 0; i < 5; i++) {
         float angle = float(i) * 1.2566f;
         Vec3 way = Vec3(1, 0, 0) * std::sin(angle) + up * std::cos(angle);
         // Each ray starts 0.03 beyond the centre on the far side, so the five close the middle
         // without a piece of its own.
         to.Add(Flat(Grow("tail4", centre - way * 0.03f, way * 0.25f * size, 0.085f * size), 0.045f,
                     Outline::spike, ColourSlot::accent, cross(way, out)));
       }
     }},
    {"crystal",
     [](Sculpture& to, Vec3 tip, Vec3 out, float size) {
       for (int i = -1; i <= 1; i++) {
         // The middle crystal is 0.38 long along the tail, the outer two 0.24, and these lean out
         // to the sides.
         Vec3 way = (out * (i ? 0.24f : 0.38f) + Vec3(0.14f * float(i), 0.04f, 0)) * size,
              root = tip - out * 0.05f;
         to.Add(Crystal("tail4", root, way, 0.07f * size));
       }
     }},
};

}  // namespace

// The crest ends at tail[3], and the tip starts from tail[4], so the last section stays free
// between them. These two joints must differ, or the direction can't be normalized. A crestCount
// with a fraction is cut down, 4.7 to 4; if absent it is 5.
void AddBack(Sculpture& to, const Dragon& dragon, const Anatomy& at) {
  MakePart(crests, dragon, "crest", to, at, dragon.Number("crestSize"), int(dragon.Number("crestCount", 5)));
  MakePart(tailTips, dragon, "tailTip", to, at.tail[4], glm::normalize(at.tail[4] - at.tail[3]),
           dragon.Number("tipSize"));
}

}  // namespace dragons
