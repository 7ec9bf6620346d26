// The skeleton, the soft body and the face.
#include <glm/gtc/constants.hpp>

#include "tools/dragons/dragon.h"

namespace dragons {

namespace {

// A side above 0 gives L and the rest R, so Side("wing", 1) is "wingL" and Side("wing", -1) is
// "wingR". Pieces name their bone by this same text, and "sixLegs" among the extras spells such
// names out, so a new suffix has to reach both.
std::string Side(const char* name, int side) { return std::string(name) + (side > 0 ? "L" : "R"); }
// Anatomy keeps places of the left side only, and this gives the right ones. The side has to be 1
// or -1, as x is multiplied by it.
Vec3 Mirror(Vec3 place, int side) { return {place.x * float(side), place.y, place.z}; }

using Marks = std::map<std::string, void (*)(Sculpture&, const Anatomy&)>;
// AddBody runs the chosen maker after its lumps and before BakeSkin. Keep that order, as some
// makers ask to.Top for a place on the body. Head places go through at.Head, so they move with the
// head's size.
const Marks marks = {
    {"spots",
     [](Sculpture& to, const Anatomy& at) {
       for (int i = 0; i < 3; i++)
         for (int side : {1, -1}) {
           // Two rows that close in and shrink towards the tail: with girth 1, x goes 0.20, 0.17,
           // 0.14, z goes -0.06, -0.22, -0.38 and the radius 0.075, 0.063, 0.051.
           Vec3 place =
               to.Top(float(side) * (0.20f - 0.03f * float(i)) * at.girth, -0.06f - 0.16f * float(i));
           to.Add(Paint{ColourSlot::accent, place, Vec3(0.075f - 0.012f * float(i)), 0.03f});
         }
       for (int side : {1, -1})
         to.Add(Paint{ColourSlot::accent, at.Head(0.16f * float(side), 0.30f, -0.12f), Vec3(0.07f), 0.03f});
     }},
    {"stripes",
     [](Sculpture& to, const Anatomy& at) {
       // Each band is wide in x and y but only 0.035 deep in z, which makes a stripe out of a
       // blob. They lie at z -0.02, -0.20 and -0.38.
       for (int i = 0; i < 3; i++)
         to.Add(Paint{ColourSlot::accent,
                      {0, 0.3f, -0.02f - 0.18f * float(i)},
                      {0.42f * at.girth, 0.32f, 0.035f},
                      0.02f});
       // Joints 1 to 3 only: the tail's root and its tip stay plain. The lift of 0.1 puts the band
       // on the upper side.
       for (size_t i = 1; i < 4; i++)
         to.Add(Paint{ColourSlot::accent, at.tail[i] + Vec3(0, 0.1f, 0), {0.3f, 0.17f, 0.04f}, 0.02f});
       for (int side : {1, -1})
         to.Add(Paint{ColourSlot::accent, at.Head(0.38f * float(side), 0.0f, -0.10f),
                      Vec3(0.14f, 0.035f, 0.12f) * at.headSize, 0.02f});
     }},
    {"mask",
     [](Sculpture& to, const Anatomy& at) {
       to.Add(
           Paint{ColourSlot::accent, at.Head(0, 0.10f, 0.25f), Vec3(0.5f, 0.15f, 0.3f) * at.headSize, 0.03f});
     }},
    {"snout",
     [](Sculpture& to, const Anatomy& at) {
       to.Add(Paint{ColourSlot::accent, at.Head(0, -0.06f, 0.42f), Vec3(0.3f, 0.16f, 0.2f) * at.headSize,
                    0.05f});
       for (int side : {1, -1})
         to.Add(Paint{ColourSlot::accent,
                      {0.27f * float(side) * at.girth, -0.38f, 0.0f},
                      {0.16f, 0.13f, 0.25f},
                      0.05f});
     }},
    {"back",
     [](Sculpture& to, const Anatomy& at) {
       to.Add(Paint{ColourSlot::accent, {0, 0.30f, -0.15f}, {0.27f * at.girth, 0.2f, 0.42f}, 0.08f});
       to.Add(Paint{ColourSlot::accent, at.Head(0, 0.34f, -0.16f), Vec3(0.24f, 0.12f, 0.26f) * at.headSize,
                    0.08f});
     }},
    {"cracks",
     [](Sculpture& to, const Anatomy& at) {
       for (int side : {1, -1}) {
         float s = float(side);
         for (int i = 0; i < 4; i++) {
           // Odd and even pieces take turns to make a jagged line: even ones lie at x 0.10 and run
           // lengthwise, odd ones lie at 0.16 and run crosswise, at z 0.06, -0.07, -0.20 and
           // -0.33.
           Vec3 place = to.Top(s * (0.10f + 0.06f * float(i % 2)) * at.girth, 0.06f - 0.13f * float(i));
           to.Add(Paint{
               ColourSlot::accent, place, {i % 2 ? 0.10f : 0.025f, 0.06f, i % 2 ? 0.022f : 0.09f}, 0.015f});
         }
         to.Add(Paint{ColourSlot::accent, at.Head(0.20f * s, 0.30f, -0.05f),
                      Vec3(0.022f, 0.12f, 0.13f) * at.headSize, 0.015f});
         to.Add(Paint{ColourSlot::accent, at.Head(0.28f * s, 0.24f, -0.13f),
                      Vec3(0.10f, 0.08f, 0.02f) * at.headSize, 0.015f});
       }
     }},
};

void AddEyes(Sculpture& to, const Dragon& dragon, const Anatomy& at) {
  float size = at.headSize * dragon.Number("eyes");
  // With "eyes" at 0 the dragon gets neither eyes nor lids. AddBones makes the lid bones all the
  // same.
  if (size <= 0) return;
  for (int side : {1, -1}) {
    Vec3 eye = Mirror(at.eye, side);
    // A little up, so that a camera above sees them too.
    to.AddEye(eye, {0.16f * float(side), 0.38f, 0.90f}, 0.162f * size, "head");
    // The lid shares the eye's centre and is a little larger, 0.182 against 0.162, so it can pass
    // over the eye. Its bone stands at that same centre in AddBones; move one and the other must
    // follow.
    to.AddLid(eye, 0.182f * size, Side("lid", side));
  }
}

std::vector<Vec3> MouthLine(float wide, float lift, int steps = 14) {
  // Gives directions from a centre inside the head, not places, from one corner of the mouth to
  // the other. The lift grows with the square of across: nothing in the middle, all of it at both
  // corners, so above 0 smiles and below 0 droops. "wide" is the angle in radians from the middle
  // to a corner. 14 steps make 15 directions; steps must be above 0, as it divides.
  std::vector<Vec3> directions;
  for (int i = 0; i <= steps; i++) {
    float across = 2 * float(i) / float(steps) - 1, angle = across * wide;
    directions.push_back({std::sin(angle) * 0.8f, lift * across * across, std::cos(angle) * 0.8f});
  }
  return directions;
}

// "line" holds directions as MouthLine makes them, "up" is 1 for teeth that stand and -1 for teeth
// that hang, and "every" has to be at least 1 or the loop would not end. The first and last
// directions get no tooth. Testing i + 1 rather than size() - 1 keeps an empty line from wrapping
// round.
void AddTeeth(Sculpture& to, Vec3 centre, const std::vector<Vec3>& line, float size, float up, int every) {
  for (size_t i = 1; i + 1 < line.size(); i += size_t(every)) {
    // Starts out in front of the face and looks back along the direction to the centre, so the
    // tooth stands on the skin whatever the shape of the snout.
    Vec3 place = to.Surface(centre + line[i], -glm::normalize(line[i])), out = to.Normal(place);
    // The root starts 0.015 under the skin so that no gap shows. The middle comes out by 0.02, and
    // the tip draws back to 0.012 while it goes up or down by "size".
    Sprout tooth{
        .bone = "head",
        .spine = {place - out * 0.015f, place + out * 0.02f, place + out * 0.012f + Vec3(0, up * size, 0)}};
    tooth.width = size * 0.42f;
    tooth.sides = 5;
    tooth.colour = tooth.tip = ColourSlot::horn;
    to.Add(tooth);
  }
}

using Mouths = std::map<std::string, void (*)(Sculpture&, const Anatomy&)>;
const Mouths mouths = {
    {"smile",
     [](Sculpture& to, const Anatomy& at) {
       to.AddLine(at.Head(0, -0.18f, 0.20f), MouthLine(1.0f, 0.24f * at.headSize), 0.016f * at.headSize,
                  ColourSlot::dark, "head");
     }},
    {"grin",
     [](Sculpture& to, const Anatomy& at) {
       auto line = MouthLine(1.15f, 0.20f * at.headSize);
       Vec3 centre = at.Head(0, -0.15f, 0.20f);
       to.AddLine(centre, line, 0.022f * at.headSize, ColourSlot::dark, "head");
       // AddTeeth leaves out both ends of a line, so teeth grow at line[4] and line[10] only, an
       // even pair at 3/7 of the way from the middle to each corner.
       AddTeeth(to, centre, {line[3], line[4], line[10], line[11]}, 0.06f * at.headSize, -1, 1);
     }},
    {"fangs",
     [](Sculpture& to, const Anatomy& at) {
       auto line = MouthLine(1.2f, -0.05f * at.headSize);
       Vec3 centre = at.Head(0, -0.12f, 0.20f);
       to.AddLine(centre, line, 0.026f * at.headSize, ColourSlot::dark, "head");
       // Of the 15 directions every second one from 1 to 13 gets a tooth, seven in all.
       AddTeeth(to, centre, line, 0.075f * at.headSize, -1, 2);
     }},
    {"jaw",  // a heavy lower jaw whose teeth stand up
     [](Sculpture& to, const Anatomy& at) {
       auto line = MouthLine(1.3f, -0.02f * at.headSize);
       Vec3 centre = at.Head(0, -0.10f, 0.20f);
       to.AddLine(centre, line, 0.036f * at.headSize, ColourSlot::dark, "head");
       AddTeeth(to, centre, line, 0.10f * at.headSize, 1, 2);
     }},
};

}  // namespace

// The order counts: Head() reads headCentre and headSize, so both must be set before the eye, and
// the wrist builds on the shoulder. Most numbers are factors that fall back to 1, while "headUp"
// and "headForward" are added on and so fall back to 0.
Anatomy::Anatomy(const Dragon& dragon) {
  headSize = dragon.Number("head");
  girth = dragon.Number("girth");
  length = dragon.Number("length");
  wing = dragon.Number("wing");
  // With nothing given the head is at (0, 0.56, 0.50) and the left eye at (0.185, 0.655, 0.69). A
  // longer body pushes the head forward by a tenth of its length.
  headCentre = {0, 0.56f + dragon.Number("headUp", 0),
                0.40f + 0.10f * length + dragon.Number("headForward", 0)};
  eye = Head(0.185f * dragon.Number("eyeSpread"), 0.095f, 0.19f);
  shoulder = {0.20f * girth, 0.28f, -0.02f};
  wrist = shoulder + Vec3(0.40f, 0.20f, 0.10f) * wing;

  // The tail leaves the body low, sinks a little and lifts its tip.
  float tailLength = dragon.Number("tail"), lift = dragon.Number("tailLift");
  const Vec3 steps[] = {{0, -0.03f, -0.24f}, {0, 0.06f, -0.23f}, {0, 0.13f, -0.19f}, {0, 0.17f, -0.13f}};
  tail[0] = {0, -0.10f, -0.38f * length};
  // "tailLift" scales the height of each step only, "tail" the whole step. With all at 1 the
  // heights run -0.10, -0.13, -0.07, 0.06, 0.23. A lift of 0 makes the tail level, and a tail of 0
  // puts all five points in one place.
  for (size_t i = 0; i < 4; i++) tail[i + 1] = tail[i] + steps[i] * Vec3(1, lift, 1) * tailLength;
}

// Places are those of the whole model, not offsets from the parent, and each parent is added
// before its children. All bones are made for every dragon, even without arms or legs, so other
// pieces can count on them.
void AddBones(Sculpture& to, const Anatomy& at) {
  to.AddBone("root", "", {0, 0, 0});
  to.AddBone("body", "root", {0, 0, 0});
  to.AddBone("chest", "body", {0, 0.12f, 0.18f});
  // Below and behind the head's centre, near where the neck cone ends, so the head nods from the
  // neck and does not spin about its middle.
  to.AddBone("head", "chest", at.Head(0, -0.18f, -0.16f));
  to.AddBone("tail1", "body", at.tail[0]);
  to.AddBone("tail2", "tail1", at.tail[1]);
  to.AddBone("tail3", "tail2", at.tail[2]);
  // Four bones for five points: each stands at the start of its piece of tail, and at.tail[4] is
  // only the end of the last piece.
  to.AddBone("tail4", "tail3", at.tail[3]);
  for (int side : {1, -1}) {
    to.AddBone(Side("wing", side), "chest", Mirror(at.shoulder, side));
    to.AddBone(Side("tip", side), Side("wing", side), Mirror(at.wrist, side));
    to.AddBone(Side("arm", side), "chest", {0.27f * float(side) * at.girth, 0, 0.32f});
    to.AddBone(Side("leg", side), "body", {0.25f * float(side) * at.girth, -0.22f, -0.12f});
    to.AddBone(Side("lid", side), "head", Mirror(at.eye, side));
  }
}

// Works in a fixed order: lumps, then paint and marks, then BakeSkin, and the claws last as pieces
// of their own. "chest" comes on top of "girth", so 1.1 and 1.2 give a chest of 1.32.
void AddBody(Sculpture& to, const Dragon& dragon, const Anatomy& at) {
  float girth = at.girth, size = at.headSize, chest = dragon.Number("chest") * girth;
  float snout = dragon.Number("snout"), snoutWidth = dragon.Number("snoutWidth"), jaw = dragon.Number("jaw");
  auto ball = [&](const std::string& bone, Vec3 place, Vec3 radius, float melt) {
    to.Add(Lump{.bone = bone, .from = place, .to = place, .radius = radius, .melt = melt});
  };
  // A ball has one place and a radius for each axis. A cone has two places, and its radius holds
  // the one at the start, the one at the end and a 0.
  auto cone = [&](const std::string& bone, Vec3 from, Vec3 end, float a, float b, float melt) {
    to.Add(Lump{.bone = bone, .from = from, .to = end, .radius = {a, b, 0}, .melt = melt});
  };

  ball("body", {0, -0.02f, -0.08f * at.length}, {0.34f * girth, 0.33f * girth, 0.42f * at.length}, 0);
  ball("chest", {0, 0.10f, 0.20f * at.length}, {0.28f * chest, 0.29f * chest, 0.26f * at.length}, 0.16f);
  float neck = 0.17f * dragon.Number("neck");
  cone("chest", {0, 0.16f, 0.20f}, at.Head(0, -0.12f, -0.10f), neck * 1.25f, neck, 0.12f);

  ball("head", at.headCentre, Vec3(0.40f * dragon.Number("headWidth"), 0.34f, 0.35f) * size, 0.10f);
  // "snout" moves the ball forward and stretches it too. In head sizes the front ends at 0.27 +
  // 0.20 = 0.47 for a snout of 1, and at 0.32 + 0.30 = 0.62 for 1.5. The nostril lumps below move
  // along with it.
  ball("head", at.Head(0, -0.09f, 0.17f + 0.10f * snout),
       Vec3(0.215f * snoutWidth, 0.145f, 0.20f * snout) * size, 0.14f * size);
  // The snout is jaw enough up to 1. Above that comes a second lump, so a jaw of 1.5 adds one with
  // a half height of 0.18 head sizes.
  if (jaw > 1)
    ball("head", at.Head(0, -0.20f, 0.10f + 0.12f * snout),
         Vec3(0.25f * snoutWidth, 0.12f * jaw, 0.24f * snout) * size, 0.05f);
  for (int side : {1, -1}) {
    float s = float(side);
    ball("head", at.Head(s * 0.25f, -0.12f, 0.08f), Vec3(0.13f, 0.12f, 0.14f) * size, 0.10f);
    ball("head", at.Head(s * 0.085f * snoutWidth, -0.01f, 0.24f + 0.18f * snout),
         Vec3(0.048f, 0.042f, 0.048f) * size, 0.06f);
  }

  float tail = dragon.Number("tailGirth");
  const float radius[] = {0.24f * girth, 0.18f, 0.135f, 0.10f, 0.055f};
  // Each piece has to start as thick as the last one ended, or the tail shows a step. The root
  // follows "girth" to fit the body, the rest "tailGirth": with 1 and 1.5 the first cone goes from
  // 0.24 to 0.27 and the next from 0.27 to 0.2025.
  for (size_t i = 0; i < 4; i++)
    cone("tail" + std::to_string(i + 1), at.tail[i], at.tail[i + 1], radius[i] * (i ? tail : 1),
         radius[i + 1] * tail, 0.09f);

  float legs = dragon.Number("legs"), arms = dragon.Number("arms");
  for (int side : {1, -1}) {
    float s = float(side);
    if (legs > 0) {
      ball(Side("leg", side), {s * 0.25f * girth, -0.24f, -0.12f}, Vec3(0.14f, 0.17f, 0.19f) * legs, 0.08f);
      ball(Side("leg", side), {s * 0.27f * girth, -0.26f - 0.11f * legs, -0.02f},
           Vec3(0.11f, 0.08f, 0.155f) * legs, 0.05f);
    }
    if (arms > 0) {
      // Only the reach grows with "arms"; the shoulder end stays on the body and moves with the
      // girth.
      Vec3 hand = Vec3(s * 0.02f, -0.13f, 0.13f) * arms + Vec3(s * 0.25f * girth, 0.02f, 0.34f);
      cone(Side("arm", side), {s * 0.25f * girth, 0.02f, 0.32f}, hand, 0.088f * arms, 0.078f * arms, 0.05f);
    }
  }

  to.Add(Paint{ColourSlot::belly, {0, -0.16f, 0.22f}, {0.25f * girth, 0.36f, 0.42f}, 0.05f});
  to.Add(Paint{ColourSlot::belly, at.Head(0, -0.20f, 0.30f),
               Vec3(0.27f * snoutWidth, 0.13f, 0.32f * snout) * size, 0.04f});
  to.Add(Paint{ColourSlot::belly, {0, -0.34f, -0.75f}, {0.12f, 0.25f, 0.6f}, 0.05f});
  // A number that is not given counts as 1, so cheeks are painted unless "blush" is 0 or less.
  if (dragon.Number("blush") > 0)
    for (int side : {1, -1})
      to.Add(
          Paint{ColourSlot::accent, at.Head(float(side) * 0.31f, -0.08f, 0.20f), Vec3(0.075f * size), 0.10f});
  MakePart(marks, dragon, "marks", to, at);

  to.BakeSkin();

  for (int side : {1, -1})
    for (int toe = -1; toe <= 1; toe++) {
      float s = float(side), t = float(toe);
      // This leaves the toe loop only, but the other side then stops here too, so a dragon without
      // legs has no claws.
      if (legs <= 0) break;
      // Follows the foot lump above: both drop and grow with "legs", so change them together. The
      // outer toes sit 0.015 further back. Each claw rises slightly, then bends down at its tip.
      Vec3 place(s * 0.27f * girth + t * 0.055f * legs, -0.29f - 0.12f * legs,
                 (0.10f - std::abs(t) * 0.015f) * legs);
      Sprout claw{.bone = Side("leg", side),
                  .spine = {place, place + Vec3(t * 0.008f, 0.004f, 0.045f) * legs,
                            place + Vec3(t * 0.014f, -0.015f, 0.08f) * legs}};
      claw.width = 0.036f * legs;
      claw.sides = 6;
      to.Add(claw);
    }
}

void AddFace(Sculpture& to, const Dragon& dragon, const Anatomy& at) {
  AddEyes(to, dragon, at);
  MakePart(mouths, dragon, "mouth", to, at);
  for (int side : {1, -1}) {  // nostrils
    float s = float(side);
    std::vector<Vec3> line;
    // As with the mouth these are directions. Only the height changes, from -0.012 to 0.024, which
    // draws a short upright stroke on each side of the snout.
    for (int i = 0; i <= 3; i++) line.push_back(Vec3(s * 0.075f, 0.012f * float(i - 1), 0.9f) * at.headSize);
    to.AddLine(at.Head(0, 0.005f, 0), line, 0.016f * at.headSize, ColourSlot::dark, "head");
  }
}

}  // namespace dragons
