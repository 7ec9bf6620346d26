// How dragons move. Each state is a function of time, sampled
// for every frame; what a function leaves alone stays at rest.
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
      : bones_(bones), keys_(keys), temper_(dragon.Number("anger", 0)) {}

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

 private:
  const std::vector<engine::MeshBone>& bones_;
  BoneKey* keys_;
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

// Comes down in a spiral, spreads its wings, roars, bows, and ends as the idle state begins.
void Debut(float time, Frame& at, float length) {
  float down = 1 - std::pow(1 - std::clamp(time / 1.2f, 0.0f, 1.0f), 3.0f);
  float landed = glm::smoothstep(1.3f, 1.8f, time), roar = Between(time, 2.2f, 4.0f),
        bow = Between(time, 4.2f, 5.4f);
  float end = glm::smoothstep(length - 0.5f, length, time);
  Idle(0, at);
  auto idleWings = at["wingL"].turn, idleTips = at["tipL"].turn, idleHead = at["head"].turn;
  auto idleMove = at["root"].move;

  float beat = std::sin(time * wave / 0.5f) * (1 - landed);
  at["root"].move = glm::mix(Vec3(0, (1 - down) * 2.2f + 0.05f * beat - 0.03f * roar, 0), idleMove, end);
  at["root"].turn = Turn(0, (1 - down) * 2 * wave, 0);
  at["root"].scale = Vec3(0.35f + 0.65f * down) * (1 + 0.10f * roar);
  at["body"].turn = Turn(-0.20f * roar + 0.14f * bow, 0, 0);
  at.Wings(
      glm::mix(0.1f + 0.6f * beat, 0.35f, landed) + roar * (0.25f + 0.06f * std::sin(time * 30)) - 0.2f * bow,
      glm::mix(0.4f * beat, 0.0f, landed) + roar * 0.25f, 0.25f * landed * (1 - roar));
  for (auto [name, rest] : {std::pair{"wing", idleWings}, {"tip", idleTips}}) {
    Quat left = glm::slerp(at[std::string(name) + "L"].turn, rest, end);
    at[std::string(name) + "L"].turn = left;
    at[std::string(name) + "R"].turn = Quat(left.w, left.x, -left.y, -left.z);
  }
  Quat head = Turn(-0.22f * roar + 0.34f * bow, 0.03f * roar * std::sin(time * 45),
                   0.10f * std::sin(time * 3) * landed * (1 - roar));
  at["head"].turn = glm::slerp(head, idleHead, end);
  at.Tail(time * wave / 1.5f * (1 - end), glm::mix(0.2f + 0.1f * roar, 0.18f, end), 0.05f + 0.08f * roar);
  at.Both("arm", -1.2f * roar, 0, 0.3f * roar);
  at.Both("leg", 0.7f * (1 - landed), 0, 0);
  at.Lids(std::max({Blink(time, 2.0f), 0.3f * roar, bow * 0.9f}));
}

// The short entrance: pops up on its place with a turn and a hop.
void ShortDebut(float time, Frame& at, float length) {
  float grown = std::clamp(time / 0.5f, 0.0f, 1.0f),
        over = 1 + 0.25f * std::sin(grown * glm::pi<float>()) * grown;
  float hop = Between(time, 0.5f, 1.2f, 0.25f), end = glm::smoothstep(length - 0.4f, length, time);
  Idle(0, at);
  at["root"].move.y = glm::mix(at["root"].move.y, 0.28f * hop, 1 - end);
  at["root"].turn = Turn(0, (1 - glm::smoothstep(0.0f, 0.9f, time)) * wave, 0);
  at["root"].scale = Vec3(std::max(0.02f, grown * over));
  at["head"].turn = glm::slerp(Turn(-0.2f * hop, 0, 0), at["head"].turn, end);
  at.Both("arm", -0.9f * hop, 0, 0);
  at.Lids(Blink(time, 1.4f));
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
  add("debut", 6, false, [](float time, Frame& frame) { Debut(time, frame, 6); });
  add("debut_01", 2, false, [](float time, Frame& frame) { ShortDebut(time, frame, 2); });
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
