// What only a few dragons have.
#include <glm/gtc/constants.hpp>

#include "tools/dragons/pieces.h"

namespace dragons {

namespace {

using Extra = void (*)(Sculpture&, const Anatomy&);
// A dragon may list several of these, and AddExtras adds them in the order given. All share one
// signature, as MakePart calls whichever it finds.
const std::map<std::string, Extra> extras = {
    {"eggshell",  // still sitting in it, with a piece on the head
     [](Sculpture& to, const Anatomy& at) {
       // Makes part of an egg's shell round a centre. "from" and "end" are heights as angles in
       // radians, where -pi/2 is the bottom and pi/2 the top. The function for the places copies
       // what it needs, so it does not depend on this call's variables.
       auto bowl = [&](const std::string& bone, Vec3 centre, Vec3 radius, float from, float end, float jag) {
         Sheet shell;
         shell.bone = shell.rootBone = bone;
         shell.colour = ColourSlot::horn;
         shell.steps = 24;
         shell.tipShare = [](float, float) { return 1.0f; };
         shell.place = [=](float along, float across) {
           // Nine teeth to a round: the value falls from 1 to 0 and climbs back to 1 nine times.
           // The number has to be whole, so that across 0 and across 1 both give 1 and the shell
           // closes.
           float around = across * 2 * glm::pi<float>(),
                 tooth = std::abs(std::fmod(across * 9, 1.0f) - 0.5f) * 2;
           // "along" blends the teeth in, so the closed end stays smooth and only the open rim is
           // jagged.
           float up = glm::mix(from, end + jag * tooth, along);
           return centre + radius * Vec3(std::cos(around) * std::cos(up), std::sin(up),
                                         std::sin(around) * std::cos(up));
         };
         to.Add(shell);
       };
       // The lower shell goes from nearly straight down up to -0.22, with teeth up to 0.04. The
       // cap starts near the top and goes down, so its jag is negative: 0.95, with teeth to 0.75.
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
         // 0.6283 is a tenth of a full turn in radians, so ten spikes fill the ring.
         float angle = float(i) * 0.6283f;
         // The factors 0.8 and 0.6 tilt the ring, its upper part to the back, and keep "out" at
         // length 1, since 0.64 + 0.36 = 1.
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
         to.Add(Flat(Grow("chest", root, Vec3(s * 0.26f, 0.10f, 0), 0.20f), 0.16f, Outline::petal,
                     ColourSlot::horn, {0, 0, 1}));
         // Starts 0.18 out along the plate, which reaches 0.26, so the spike stands on the plate.
         to.Add(Grow("chest", root + Vec3(s * 0.18f, 0.10f, 0), Vec3(s * 0.16f, 0.20f, 0), 0.06f));
       }
     }},
    {"thirdEye",
     [](Sculpture& to, const Anatomy& at) {
       // Unlike the pair in AddEyes this one has no lid, and the number "eyes" does not change it.
       to.AddEye(at.Head(0, 0.24f, 0.20f), {0, 0.6f, 0.8f}, 0.095f * at.headSize, "head");
     }},
    {"beard",
     [](Sculpture& to, const Anatomy& at) {
       for (int i = -2; i <= 2; i++) {
         // The middle strand is the longest and stands furthest forward: they drop by 0.26, then
         // 0.21, then 0.16 at the sides.
         float f = float(i);
         to.Add(Flat(Grow("head", at.Head(0.08f * f, -0.20f, 0.34f - 0.03f * std::abs(f)),
                          Vec3(0.02f * f, -0.26f + 0.05f * std::abs(f), 0.04f), 0.05f),
                     0, Outline::spike, ColourSlot::accent));
       }
     }},
    {"tusks",
     [](Sculpture& to, const Anatomy& at) {
       for (int side : bothSides) {
         float s = float(side);
         to.Add(Grow("head", at.Head(0.20f * s, -0.18f, 0.34f), Vec3(s * 0.10f, 0.22f, 0.16f) * at.headSize,
                     0.055f, Vec3(-s * 0.08f, 0.08f, -0.05f)));
       }
     }},
    {"brow",  // heavy angry brows
     [](Sculpture& to, const Anatomy& at) {
       for (int side : bothSides) {
         // Turning the finished place over in x works because the head's centre has x 0.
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
       // The two are at right angles, 0.72 * 0.70 - 0.70 * 0.72 = 0, so with the x axis "up" spans
       // the plane in which the star lies on the forehead.
       Vec3 out = glm::normalize(Vec3(0, 0.72f, 0.70f)), up = glm::normalize(Vec3(0, 0.70f, -0.72f));
       // Looks back at the head from 1.2 away, which has to be outside of it, and then lifts the
       // star by 0.004 to keep it clear of the skin.
       Vec3 centre = to.Surface(at.headCentre + out * 1.2f, -out) + out * 0.004f;
       for (int i = 0; i < 5; i++) {
         // 1.2566 is a fifth of a full turn. Each ray starts 0.02 behind the centre, so the five
         // overlap there and leave no hole.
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
           float s = float(side), z = 0.16f - 0.20f * float(i);
           // The knee is above the root and the foot well below, as on a spider. The pairs stand
           // at z 0.16, -0.04 and -0.24.
           Vec3 root(s * 0.24f * at.girth, -0.16f, z), knee = root + Vec3(s * 0.30f, 0.10f, 0.02f),
                                                       foot = root + Vec3(s * 0.38f, -0.30f, 0.04f);
           // The front pair moves with the arms and the last with the legs. The middle pair has no
           // bones of its own and goes with the body. AddBones makes these bones even when "arms"
           // or "legs" is 0.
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

void AddExtras(Sculpture& to, const Dragon& dragon, const Anatomy& at) {
  for (auto& name : dragon.extras) {
    // MakePart looks up one word, so each name from the list goes in as the word of a small dragon
    // made for it. It keeps the real name for the error message. An unknown extra throws after the
    // earlier ones have been added.
    Dragon one{.name = dragon.name, .numbers = {}, .words = {{"extra", name}}, .extras = {}};
    MakePart(extras, one, "extra", to, at);
  }
}

}  // namespace dragons
