// How dragons move. Each state is a function of time, sampled
// for every frame; what a function leaves alone stays at rest.
#include <algorithm>
#include <glm/gtc/constants.hpp>

#include "tools/dragons/dragon.h"

namespace dragons {

using engine::BoneKey;
using engine::MeshClip;
using engine::Quat;

namespace {

constexpr float wave = 2 * glm::pi<float>();

Quat Turn(float nod, float yaw, float roll) {
  return glm::angleAxis(yaw, Vec3(0, 1, 0)) * glm::angleAxis(nod, Vec3(1, 0, 0)) *
         glm::angleAxis(roll, Vec3(0, 0, 1));
}

// One frame's keys by the bones' names.
class Frame {
 public:
  Frame(const std::vector<engine::MeshBone>& bones, BoneKey* keys, const Dragon& dragon)
      : bones_(bones), keys_(keys), dragon_(dragon), temper_(dragon.Number("anger", 0)) {}

  BoneKey& operator[](const std::string& name) {
    for (size_t i = 0; i < bones_.size(); i++)
      if (bones_[i].name == name) return keys_[i];
    throw std::logic_error("no bone " + name);
  }
  void Both(const std::string& name, float nod, float yaw, float roll) {  // left, and mirrored right
    (*this)[name + "L"].turn = Turn(nod, yaw, roll);
    (*this)[name + "R"].turn = Turn(nod, -yaw, -roll);
  }
  void Wings(float lift, float tipLift, float sweep) {
    Both("wing", 0, sweep, lift);
    Both("tip", 0, sweep * 0.6f, tipLift);
  }
  void Tail(float phase, float sway, float lift) {
    for (int i = 1; i <= 4; i++)
      (*this)["tail" + std::to_string(i)].turn = Turn(lift, sway * std::sin(phase - 0.75f * float(i)), 0);
  }
  // How far the lids cover the eyes. Angry dragons never open them whole, and tilt them.
  void Lids(float closed) {
    float angle = 1.6f * std::max(closed, temper_ * 0.36f);
    Both("lid", angle, 0, -0.5f * temper_);
  }

  // In a fight each has a place of its own: long wings and tails are drawn in, so that they stay on it.
  void KeepToItsPlace() {
    const float wing = dragon_.Number("wing"), tail = dragon_.Number("tail");
    const float wingKept = std::min(1.0f, dragon_.Number("span", 0.7f) * std::pow(wing, -0.75f));
    for (auto* name : {"wingL", "wingR"}) (*this)[name].scale = Vec3(wingKept);
    (*this)["tail1"].scale = Vec3(std::min(0.9f, 0.7f * std::pow(tail, -0.9f)));
    (*this)["head"].scale = Vec3(std::max(1.0f, 0.93f / dragon_.Number("head")));  // faces must read
    (*this)["root"].scale *= dragon_.Number("size");
  }
  // Moves this frame by a share of the way to another pose.
  template <class Move>
  void Towards(float share, Move move) {
    std::vector<BoneKey> keys(bones_.size());
    Frame other(bones_, keys.data(), dragon_);
    move(other);
    for (size_t i = 0; i < keys.size(); i++)
      keys_[i] = {glm::mix(keys_[i].move, keys[i].move, share),
                  glm::slerp(keys_[i].turn, keys[i].turn, share),
                  glm::mix(keys_[i].scale, keys[i].scale, share)};
  }

 private:
  const std::vector<engine::MeshBone>& bones_;
  BoneKey* keys_;
  const Dragon& dragon_;
  float temper_;
};

float Blink(float time, float at) { return std::clamp(1 - std::abs(time - at) / 0.11f, 0.0f, 1.0f); }
float Between(float time, float from, float end, float soft = 0.35f) {
  return glm::smoothstep(from, from + soft, time) * (1 - glm::smoothstep(end - soft, end, time));
}

// Hovering over a place: slow beats, a look around, a blink.
void Idle(float time, Frame& at) {
  float breath = std::sin(time * wave / 2), beat = std::sin(time * wave);
  at["root"].move.y = 0.03f * std::sin(time * wave - 0.6f);
  at["body"].scale = {1 + 0.015f * breath, 1 + 0.03f * breath, 1};
  at["head"].turn =
      Turn(0.04f * breath, 0.16f * std::sin(time * wave / 4), 0.07f * std::sin(time * wave / 4 + 0.8f));
  at.Tail(time * wave / 2, 0.18f, 0.05f);
  at.Wings(0.18f + 0.24f * beat, 0.10f + 0.20f * std::sin(time * wave - 0.9f), 0.30f);
  at.Both("arm", 0.12f * breath, 0, 0);
  at.Lids(std::max(Blink(time, 1.3f), Blink(time, 3.4f)));
}

void Fly(float time, Frame& at) {
  float phase = time * wave / 0.8f;
  at["root"].move.y = -0.07f * std::sin(phase + 0.5f);
  at["body"].turn = Turn(0.10f + 0.05f * std::sin(phase), 0, 0);
  at["head"].turn = Turn(-0.10f - 0.05f * std::sin(phase + 0.4f), 0, 0);
  at.Wings(0.10f + 0.62f * std::sin(phase), 0.42f * std::sin(phase - 1), 0.02f);
  at.Tail(phase, 0.08f, 0.05f * std::sin(phase - 0.8f));
  at.Both("leg", 0.75f, 0, 0);
  at.Both("arm", 0.5f, 0, 0);
  at.Lids(0);
}

// Braking against the wind, feet first.
void FlyBack(float time, Frame& at) {
  float phase = time * wave;
  at["root"].move.y = -0.09f * std::sin(phase + 0.5f);
  at["body"].turn = Turn(-0.45f + 0.05f * std::sin(phase), 0, 0);
  at["head"].turn = Turn(0.35f, 0, 0);
  at.Wings(0.2f + 0.70f * std::sin(phase), 0.5f * std::sin(phase - 1), -0.25f);
  at.Tail(phase, 0.12f, -0.12f);
  at["legL"].turn = Turn(-0.4f + 0.15f * std::sin(phase), 0, 0);
  at["legR"].turn = Turn(-0.4f - 0.15f * std::sin(phase), 0, 0);
  at.Both("arm", -0.5f, 0, 0);
  at.Lids(0);
}

// The board's camera leans models back, which shows the faces of those that look at the viewer. One that
// flies away from him would show its rump: it climbs by this much, and lifts its head until its eyes are
// seen.
constexpr float climb = 0.72f, headLift = 0.47f;

// On the player's side: flies at the enemy, and now and then glances aside.
void Aim(float time, Frame& at) {
  const float phase = time * wave, glance = Between(time, 4.2f, 5.7f, 0.3f);
  at["root"].turn = Turn(-climb, wave / 2, 0.05f * std::sin(time * wave / 3));
  at["root"].move = {0, 0.03f * std::sin(phase - 0.6f), -0.1f};
  at["head"].turn = Turn(-headLift + 0.04f * std::sin(phase) - 0.1f * glance,
                         0.08f * std::sin(time * wave / 3) + 0.25f * glance, 0.15f * glance);
  at.Wings(0.16f + 0.34f * std::sin(phase), 0.05f + 0.26f * std::sin(phase - 0.9f), 0.05f);
  at.Tail(time * wave / 2, 0.14f, -0.12f);
  for (int i = 1; i <= 4; i++) at["tail" + std::to_string(i)].turn *= Turn(0, 0.48f, 0);
  at.Both("leg", 0.6f, 0, 0.3f);
  at.Both("arm", 0.6f, 0, 0.3f);
  at.Lids(std::max(Blink(time, 1.3f), Blink(time, 5.1f)));
  at.KeepToItsPlace();
}

// On the enemy's side, or held by the player: hovers upright and looks at the viewer.
void Face(float time, Frame& at) {
  Idle(time, at);
  at["root"].turn = Turn(-0.05f, 0, 0);
  at["root"].move.y -= 0.3f;
  at["head"].turn *= Turn(-0.15f, 0, 0);
  at.Both("wing", 0.45f, 0, 0.15f + 0.28f * std::sin(time * wave));
  at.Both("tip", 0, 0, 0.22f * std::sin(time * wave - 0.9f));
  at.KeepToItsPlace();
}

// Drops on to its place out of nothing, hops, and turns to the enemy.
void Land(float time, Frame& at, float length) {
  const float grown = std::clamp(time / 0.4f, 0.0f, 1.0f), hop = Between(time, 0.45f, 1.15f, 0.3f);
  Face(time, at);
  at["root"].scale *= std::max(0.02f, grown * (1 + 0.4f * std::sin(grown * wave / 2))) * (1 + 0.15f * hop);
  at["root"].move.y += 0.3f * hop;
  at.Both("arm", -0.9f * hop, 0, 0);
  at.Towards(glm::smoothstep(length - 0.7f, length - 0.1f, time), [](Frame& end) { Aim(0, end); });
}

// The great entrance. For six seconds the dragon has the middle of the screen: it whirls in, spreads its
// wings, roars, bows and whirls away. Then it lands on its cell, where the game has put it meanwhile.
constexpr float onStage = 6, landing = 2.3f;
void Debut(float time, Frame& at) {
  if (time >= onStage) return Land(time - onStage, at, landing);
  const float come = 1 - std::pow(1 - std::clamp(time / 1.2f, 0.0f, 1.0f), 3.0f);
  const float gone = std::pow(std::clamp((time - 5.4f) / 0.55f, 0.0f, 1.0f), 2.0f);
  const float roar = Between(time, 2.0f, 3.9f), bow = Between(time, 4.1f, 5.3f), beat = time * wave / 0.8f;
  const float sway = 0.35f * std::sin(time * 1.6f) * (1 - roar);
  constexpr float upright = -0.72f, large = 1.7f;
  at["root"].turn = Turn(upright, 0, 0) * Turn(0, (1 - come - gone / 2) * 2 * wave + sway, 0);
  at["root"].scale = Vec3(std::max(0.02f, large * come * (1 - gone) * (1 + 0.14f * roar)));
  at["root"].move = Turn(upright, 0, 0) * Vec3(0, 0.06f * std::sin(beat - 0.6f) - 0.5f, 0);
  at["body"].turn = Turn(-0.45f - 0.15f * roar + 0.3f * bow, 0, 0);
  at["head"].turn = Turn(0.5f - 0.12f * roar + 0.12f * bow, 0.03f * roar * std::sin(time * 45) - sway / 2,
                         0.10f * std::sin(time * 3) * (1 - roar));
  at.Both("wing", -0.5f, 0,
          glm::mix(0.25f + 0.3f * std::sin(beat), 0.45f + 0.05f * std::sin(time * 30), roar));
  at.Both("tip", 0, 0, 0.25f * std::sin(beat - 1) * (1 - roar));
  at.Tail(time * wave / 1.5f, 0.3f, 0.05f + 0.08f * roar);
  at.Both("arm", -1.0f * roar, 0, 0.4f * roar);
  at.Both("leg", 0.4f, 0, 0);
  at.Lids(std::max({Blink(time, 1.7f), 0.25f * roar, Between(time, 4.4f, 5.0f, 0.15f)}));
}

}  // namespace

std::vector<MeshClip> MakeClips(const std::vector<engine::MeshBone>& bones, const Dragon& dragon) {
  std::vector<MeshClip> clips;
  auto add = [&](const char* name, float length, bool loops, auto&& move) {
    MeshClip clip;
    clip.name = name;
    clip.loops = loops;
    clip.frameCount = int(std::lround(length * MeshClip::framesPerSecond)) + 1;
    clip.keys.resize(size_t(clip.frameCount) * bones.size());
    for (int i = 0; i < clip.frameCount; i++) {
      Frame frame(bones, &clip.keys[size_t(i) * bones.size()], dragon);
      move(float(i) / MeshClip::framesPerSecond, frame);
    }
    clips.push_back(std::move(clip));
  };
  add("idle_wait", 4, true, Idle);
  add("fly", 0.8f, true, Fly);
  add("flyback", 1, true, FlyBack);
  add("aim", 6, true, Aim);
  add("face", 4, true, Face);
  add("debut", onStage + landing, false, Debut);
  add("debut_01", 2, false, [](float time, Frame& frame) { Land(time, frame, 2); });
  return clips;
}

engine::Mesh MakeMesh(const Dragon& dragon) {
  engine::Mesh mesh;
  Anatomy anatomy(dragon);
  for (int detail : {1, 0}) {
    Sculpture sculpture(detail);
    AddBones(sculpture, anatomy);
    AddBody(sculpture, dragon, anatomy);
    AddFace(sculpture, dragon, anatomy);
    AddHead(sculpture, dragon, anatomy);
    AddBack(sculpture, dragon, anatomy);
    AddWings(sculpture, dragon, anatomy);
    AddExtras(sculpture, dragon, anatomy);
    mesh.bones = sculpture.Bones();
    (detail ? mesh.near : mesh.far) = sculpture.TakeShape();
  }
  mesh.clips = MakeClips(mesh.bones, dragon);
  return mesh;
}

}  // namespace dragons
