// Finds out what touches: which bodies, since when, and what a ray hits.
#pragma once
#include "engine/contacts/body.h"

namespace engine {

// The first body on a ray's way; none when it hits nothing.
struct RayHit {
  Ref<Body> body;
  Vec2 point{0};
  float distance = 0;
  explicit operator bool() const { return bool(body); }
};

// All bodies of a world. After each physics step it compares where they are now and tells the handlers on
// both sides: first what has ended, then what touches, in the order in which it came to that.
class Contacts final : public WorldPart {
 public:
  static Contacts& Get() { return World::Get().Part<Contacts>(); }

  // Bodies touch only when their layers do. The pairs come from content/contacts.json.
  Contacts();
  void LetTouch(int layer, int other);

  // Angles are degrees, 0 to the right, 90 up. A ray that starts inside a body hits it there.
  RayHit CastRay(Vec2 from, float angle, float length, int layer) const;
  RayHit CastRay(Vec2 from, Vec2 direction, float length, int layer) const;

  void AfterStep() override;

 private:
  friend class Body;

  // The bodies of one layer and the upright rectangles around them, side by side for a quick search.
  struct Crowd {
    std::vector<float> left, right, bottom, top;
    std::vector<Body*> bodies;
  };
  struct Touch {
    uint64_t key;  // the slots of both bodies
    Ref<Body> first, second;
    Vec2 point;
    float time;           // when they met, from 0 at the last step to 1 now
    int told = 0;         // how many of the two know of it
    bool isOver = false;  // or goes on as a touch of the next step
  };

  void Add(Body& body);
  void Remove(Body& body);
  void Gather();
  void Search(const Crowd& few, const Crowd& many);
  void Compare(Body& one, Body& other);
  bool TouchedBefore(uint64_t key) const;
  void TellAll();
  using Call = void (ContactHandler::*)(const Contact&);
  static void Tell(Ref<Body> own, Ref<Body> other, const Touch& touch, Call call);
  static void End(const Touch& touch);

  std::vector<Body*> bodies_;  // those that are switched on
  std::vector<std::pair<int, int>> layers_;
  std::vector<Crowd> crowds_;            // by layer
  std::string near_;                     // during a search: \1 for each neighbour
  std::vector<Touch> touches_, before_;  // of this step, of the step before; by key
  std::vector<Touch*> order_;
};

}  // namespace engine
