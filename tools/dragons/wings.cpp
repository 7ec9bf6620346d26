// Wings of skin, feathers, petals.
#include <algorithm>
#include <glm/gtc/constants.hpp>

#include "tools/dragons/pieces.h"

namespace dragons {

namespace {

// Spans one patch of skin: `along` runs from the root to the outer edge, `across` from a to b. A
// rootWidth above 0 spreads the root from a point to a line towards b.
void Span(Sculpture& to, int side, Vec3 root, Vec3 a, Vec3 b, float scallop, float droop,
          float rootWidth = 0) {
  std::string letter = side > 0 ? "L" : "R";
  Sheet sheet;
  sheet.bone = "tip" + letter;
  sheet.rootBone = "wing" + letter;
  sheet.steps = 7;
  Vec3 inner = root;
  sheet.place = [=](float along, float across) {
    float bow = std::sin(across * glm::pi<float>());
    Vec3 start = glm::mix(inner, glm::mix(inner, b, rootWidth), across);
    // Pulls the edge in between the fingers: a scallop of 0.24 leaves 76 percent of the length in
    // the middle and the full length at a and b, where bow is 0.
    Vec3 edge = glm::mix(start, glm::mix(a, b, across), 1 - scallop * bow);
    Vec3 place = glm::mix(start, edge, along);
    // A positive droop lifts the skin. The lift is 0 at the root and along both fingers, is
    // greatest about 0.6 of the way out, and is still half as much at the edge.
    place.y += droop * bow * std::sin(along * 2.6f);
    return place;
  };
  // Passes 1 from 0.65 on; the sculpture clamps it, so the outer part follows the tip bone alone.
  sheet.tipShare = [](float along, float) { return 0.35f + along; };
  if (side < 0) {  // seen from the same side as its twin
    // Copies of the old functions, held by value, so that the new ones call them and not
    // themselves.
    auto place = sheet.place;
    auto share = sheet.tipShare;
    sheet.place = [=](float along, float across) { return place(along, 1 - across); };
    sheet.tipShare = [=](float along, float across) { return share(along, 1 - across); };
  }
  to.Add(sheet);
}

// Arm and fingers with skin between them. More fingers and a shallow edge make a fin of it.
void SkinWing(Sculpture& to, const Anatomy& at, int fingers, float scallop, ColourSlot bones) {
  // The arm hangs on the wing bone, the fingers and thumb on the tip bone. Needs at least two
  // fingers, because the fan divides by fingers - 1.
  for (int side : bothSides) {
    float s = float(side);
    std::string letter = side > 0 ? "L" : "R";
    Vec3 mirror(s, 1, 1), shoulder = at.shoulder * mirror, wrist = at.wrist * mirror;
    auto arm = Grow("wing" + letter, shoulder - Vec3(s * 0.04f, 0.03f, 0),
                    wrist - shoulder + Vec3(s * 0.06f, 0.04f, 0), 0.058f, Vec3(0, -0.04f, -0.05f));
    arm.outline = Outline::rod;
    arm.colour = arm.tip = bones;
    arm.sides = 7;
    to.Add(arm);

    std::vector<Vec3> tips;
    for (int i = 0; i < fingers; i++) {
      // The fan opens from almost straight sideways to a little past straight back: three fingers
      // stand at 0.10, 1.025 and 1.95 radians, the hindmost shorter and lower.
      float share = float(i) / float(fingers - 1), angle = glm::mix(0.10f, 1.95f, share);
      float reach = glm::mix(0.74f, 0.66f, share) * at.wing;
      tips.push_back(wrist + Vec3(s * std::cos(angle) * reach, 0.10f * (1 - share) - 0.16f * share,
                                  -std::sin(angle) * reach));
    }
    // One more corner, at the body, without a finger of its own. The last patch ends there, and
    // the min stops it from moving back with very large wings.
    tips.push_back(shoulder + Vec3(-s * 0.04f, -0.10f, -0.40f * std::min(1.2f, at.wing)));
    for (int i = 0; i < fingers; i++) {
      // Fingers reach 5 percent beyond the corners of the skin, and the foremost is thicker, as it
      // carries the leading edge.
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
      // tips holds one more entry than there are fingers, so i + 1 exists for the last one too.
      // That patch has a wide root, which closes the skin along the arm.
      Span(to, side, wrist, tips[size_t(i)], tips[size_t(i) + 1], scallop, 0.05f * at.wing, last ? 0.45f : 0);
    }
  }
}

// Flat pieces in a fan from the shoulder: feathers, petals, the wings of insects.
struct Fan {
  // At least 2, because the spread divides by count - 1.
  int count = 2;
  Outline outline = Outline::petal;
  float width = 0.2f, reach = 1;
  float first = 0, last = 1;  // angles of the foremost and the hindmost piece
  ColourSlot tip = ColourSlot::accent;
  bool spots = false;
};

void FanWing(Sculpture& to, const Anatomy& at, const Fan& fan) {
  for (int side : bothSides) {
    float s = float(side);
    Vec3 mirror(s, 1, 1);
    std::string letter = side > 0 ? "L" : "R";
    for (int i = 0; i < fan.count; i++) {
      float share = float(i) / float(fan.count - 1), angle = glm::mix(fan.first, fan.last, share);
      // Feathers are rooted in a row from the wrist to three quarters of the way to the shoulder;
      // other pieces share the shoulder.
      Vec3 root = fan.outline == Outline::leaf ? glm::mix(at.wrist, at.shoulder, share * 0.75f) : at.shoulder;
      float length = fan.reach * at.wing * (1 - 0.25f * share);
      // Each piece sits 0.02 lower than the one before, besides the slope of the fan, so that
      // overlapping pieces lie in layers.
      Vec3 way(std::cos(angle) * length, 0.16f * (1 - share) * at.wing - 0.02f * float(i),
               -std::sin(angle) * length);
      // At right angles to the piece as seen from above, so that its flat side faces up.
      Vec3 across = Vec3(-std::sin(angle), 0, -std::cos(angle)) * mirror;
      auto piece =
          Flat(Grow("tip" + letter, root * mirror, way * mirror, fan.width * at.wing, Vec3(0, -0.05f, 0)),
               0.014f, fan.outline, ColourSlot::wing, across);
      piece.rootBone = "wing" + letter;
      piece.tip = fan.tip;
      piece.tipFrom = 0.7f;
      // The spot runs from point 4 to point 7 of the piece, so the spine must have at least 8
      // points.
      if (fan.spots) {  // seen through from both sides
        auto spot = Flat(Grow("tip" + letter, piece.spine[4], piece.spine[7] - piece.spine[4],
                              fan.width * at.wing * 0.42f),
                         0.022f, Outline::petal, ColourSlot::accent, across);
        to.Add(spot);
      }
      to.Add(piece);
    }
    if (fan.outline == Outline::leaf) {
      // Feathers start along this line, so they need an arm to grow from; it goes a tenth beyond
      // the wrist.
      auto arm = Grow("wing" + letter, at.shoulder * mirror, (at.wrist - at.shoulder) * mirror * 1.1f, 0.07f);
      arm.outline = Outline::rod;
      arm.colour = arm.tip = ColourSlot::main;
      to.Add(arm);
    }
  }
}

using WingPart = void (*)(Sculpture&, const Anatomy&);
// The kinds share two builders and differ in their numbers. What a fan leaves out keeps the
// default of Fan, so butterfly and insect have two pieces a side.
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

}  // namespace

void AddWings(Sculpture& to, const Dragon& dragon, const Anatomy& at) {
  MakePart(wings, dragon, "wings", to, at);
}

}  // namespace dragons
