// Horns and ears.
#include <glm/gtc/constants.hpp>

#include "tools/dragons/pieces.h"

namespace dragons {

namespace {

// Points on a coil that opens outwards, as a ram's horn does.
std::vector<Vec3> Coil(Vec3 root, float side, float size) {
  // 13 points, in which the angle goes from 1.9 to -3.3, about five sixths of a round: up, back,
  // down and forward again. Meanwhile the radius shrinks from 0.19 to 0.12 and the coil moves out
  // from 0.02 to 0.19, so that it does not run into itself.
  std::vector<Vec3> points;
  for (int i = 0; i <= 12; i++) {
    float turn = float(i) / 12, angle = 1.9f - 5.2f * turn, radius = size * (0.19f - 0.07f * turn);
    // The fixed offsets bring the start of the coil to the root. For size 1 the first point is
    // only about (0.02, 0.02, -0.07) away from it.
    points.push_back(root + Vec3(side * (0.02f + 0.17f * turn) * size,
                                 std::sin(angle) * radius - 0.16f * size,
                                 -0.08f * size - std::cos(angle) * radius - 0.05f * size));
  }
  return points;
}

using HeadPart = void (*)(Sculpture&, const Anatomy&, float size);

// "size" is the dragon's number "horn". Places come from at.Head, which has the head's size in it
// already, while lengths and widths have to be multiplied by it here, often as k = size *
// headSize.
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
         // The length follows "size" but the width only the head, so a "horn" of 2 makes these
         // twice as long and no thicker. "long" does the same.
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
         // The coil is the spine itself, so nothing is left for Grow to bend. Size and head size
         // go in as one factor, and the width takes the same two to keep the proportions.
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
         float s = float(side), k = size * at.headSize;
         Vec3 root = at.Head(0.14f * s, 0.26f, -0.08f);
         auto beam =
             Grow("head", root, Vec3(s * 0.34f, 0.46f, -0.16f) * k, 0.05f * k, Vec3(-s * 0.14f, 0.02f, 0));
         to.Add(beam);
         // Branches grow from points of the beam's own spine, so they stay on it when the beam's
         // bend changes. Grow has to give at least five points for this, as the index is not
         // checked.
         for (size_t i : {size_t(2), size_t(3), size_t(4)}) {
           // The middle branch, 3, points outwards by 0.17 and the other two lean in by 0.05, so
           // they spread and do not lie in one row.
           Vec3 way = Vec3(i % 2 ? s * 0.17f : -s * 0.05f, 0.16f, i % 2 ? 0.04f : 0.10f) * k;
           to.Add(Grow("head", beam.spine[i], way, 0.032f * k));
           // The leaf starts three quarters of the way along its branch, so that the two overlap.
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
         for (int i = 0; i < 3; i++) {
           float f = float(i);
           // A fan from steep to flat: the blades go out by 0.10, 0.23, 0.36 and up by 0.36, 0.25,
           // 0.14, while their roots step down the side of the head.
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
         float f = float(i), k = size * at.headSize, tall = 0.30f - 0.045f * std::abs(f);
         Vec3 way = Vec3(0.055f * f, tall, -0.10f) * k;
         // The roots sink with the square of the distance, from 0.31 in the middle to 0.112 at the
         // ends, to follow the round of the skull. The height falls too, from 0.30 to 0.165.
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
           // From the middle outwards each crystal leans further and is shorter and thinner: up by
           // 0.33, 0.25, 0.17 with widths of 0.062, 0.052, 0.042.
           Vec3 way = Vec3(s * (0.05f + 0.10f * f), 0.33f - 0.08f * f, -0.12f - 0.05f * f) * k;
           Vec3 root = at.Head((0.09f + 0.08f * f) * s, 0.25f - 0.04f * f, -0.08f);
           to.Add(Crystal("head", root, way, (0.062f - 0.01f * f) * k));
         }
     }},
    {"candles",
     [](Sculpture& to, const Anatomy& at, float size) {
       for (int side : bothSides) {
         float s = float(side), k = size * at.headSize;
         Vec3 root = at.Head(0.16f * s, 0.25f, -0.06f), way = Vec3(s * 0.03f, 0.20f, -0.04f) * k;
         to.Add(Flat(Grow("head", root, way, 0.055f * k), 0, Outline::rod, ColourSlot::horn));
         // The flame starts at 95% of the candle, inside its top, so no gap opens between them
         // when the size changes.
         to.Add(Flat(Grow("head", root + way * 0.95f, Vec3(0, 0.17f, -0.02f) * k, 0.06f * k), 0,
                     Outline::leaf, ColourSlot::accent));
       }
     }},
    {"broken",  // one whole, one lost in a fight
     [](Sculpture& to, const Anatomy& at, float size) {
       float k = size * at.headSize;
       // There is no loop over the sides here, as the two differ: the whole horn is on the left,
       // at +x. The stump has nearly the same width, 0.088 against 0.09, but rises only 0.11
       // against 0.32.
       to.Add(Grow("head", at.Head(0.17f, 0.23f, -0.08f), Vec3(0.20f, 0.32f, -0.18f) * k, 0.09f * k,
                   Vec3(-0.07f, 0, 0)));
       to.Add(Flat(Grow("head", at.Head(-0.17f, 0.23f, -0.08f), Vec3(-0.05f, 0.11f, -0.05f) * k, 0.088f * k),
                   0, Outline::rod, ColourSlot::horn));
     }},
    {"bull",  // out to the sides and forwards
     [](Sculpture& to, const Anatomy& at, float size) {
       for (int side : bothSides) {
         float s = float(side), k = size * at.headSize;
         to.Add(Grow("head", at.Head(0.26f * s, 0.18f, -0.06f), Vec3(s * 0.34f, 0.26f, 0.14f) * k, 0.10f * k,
                     Vec3(-s * 0.14f, 0.14f, 0.08f) * k));
       }
     }},
    {"seven",  // a dark lord's
     [](Sculpture& to, const Anatomy& at, float size) {
       for (int i = -3; i <= 3; i++) {
         // For i = -3 and -1 the remainder is -1, which still counts as true, so both sides match.
         // Less 0.05 for each step out, the heights from the middle are 0.52, 0.35, 0.42 and 0.25:
         // long and short by turns.
         float f = float(i), k = size * at.headSize, tall = i % 2 ? 0.40f : 0.52f;
         Vec3 way = Vec3(0.15f * f, tall - 0.05f * std::abs(f), -0.22f) * k;
         to.Add(Grow("head", at.Head(0.10f * f, 0.29f - 0.025f * f * f, -0.08f), way, 0.06f * k,
                     Vec3(0.03f * f, -0.05f, 0.07f) * k));
       }
     }},
};

// "way" is meant for the left ear, and its x is turned over for the right one. A count above 1
// sets more ears below the first on each side.
void Ears(Sculpture& to, const Anatomy& at, float size, Outline outline, float width, Vec3 way,
          ColourSlot colour, int count = 1) {
  for (int side : bothSides)
    for (int i = 0; i < count; i++) {
      float s = float(side), k = size * at.headSize, f = float(i);
      Vec3 root = at.Head(0.30f * s, 0.08f - 0.08f * f, -0.10f);
      // Each further ear points lower by 0.14 and is 12% shorter: three have lengths of 1, 0.88
      // and 0.76. The factor falls below 0 from the tenth on, so keep the count under that.
      Vec3 turned = Vec3(way.x * s, way.y - 0.14f * f, way.z) * (1 - 0.12f * f);
      to.Add(Flat(Grow("head", root, turned * k, width * k, Vec3(0, -0.03f, 0.03f)), 0.024f * k, outline,
                  colour, {0, 0.8f, 0.6f}));
    }
}

// Here "size" is the number "ear". The makers differ only in what they hand to Ears, so a new kind
// needs an outline, a width, a way and a colour.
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
       // The negative y makes these hang down and back, and they take the main colour where the
       // others have that of the wings or the accent.
       Ears(to, at, size, Outline::leaf, 0.09f, {0.36f, -0.16f, -0.34f}, ColourSlot::main);
     }},
};

}  // namespace

void AddHead(Sculpture& to, const Dragon& dragon, const Anatomy& at) {
  // Both sizes count as 1 when not given. A word left out means "none" and adds nothing. An
  // unknown word for the horns throws before the ears are looked at.
  MakePart(horns, dragon, "horns", to, at, dragon.Number("horn"));
  MakePart(ears, dragon, "ears", to, at, dragon.Number("ear"));
}

}  // namespace dragons
