/*
 * Compares the engine's contact search with Box2D on the same moving bullets and dragons. Battle
 * holds the positions and moves them; Ours and Sensors copy these into their own bodies in each
 * Step and count the contacts that begin. StepTime runs either of them for 200 steps and gives
 * back the median time and the hits. The figure divides the two times and demands equal hits, so
 * speed can't be bought with missed contacts.
 */
#include <box2d/box2d.h>

#include <chrono>

#include "benches/bench.h"
#include "engine/contacts/contacts.h"
#include "engine/system/random.h"

using engine::BoxBody, engine::CircleBody, engine::Contact, engine::Contacts, engine::Vec2, engine::Vec3;

namespace {

// Used as bit masks by the Box2D filter, so each value has to be a bit of its own.
constexpr int bulletLayer = 1, dragonLayer = 2;
constexpr float bulletRadius = 15;
constexpr Vec2 dragonSize{120, 140}, screen{1080, 2400};

// Things that fly about on the screen and bounce off its edges.
struct Flight {
  Vec2 at, way;
  Flight(float speed, engine::Random& random)
      : at(random.Float(0, screen.x), random.Float(0, screen.y)),
        way(random.Float(-speed, speed), random.Float(-speed, speed)) {}
  void Move() {
    at += way;
    // Turns back after crossing an edge: at 1070 with a way of 30 it goes to 1100, turns, and the
    // next move brings it to 1070 again. The overshoot is never more than one move.
    for (int axis : {0, 1})
      if (at[axis] < 0 || at[axis] > screen[axis]) way[axis] = -way[axis];
  }
};
struct Battle {
  std::vector<Flight> bullets, dragons;
  Battle() {
    // The fixed seed gives each new Battle the same flights, and without that the hits of the two
    // kinds couldn't be compared.
    engine::Random random(5);
    for (int i = 0; i < 1000; ++i) bullets.emplace_back(30.f, random);
    for (int i = 0; i < 40; ++i) dragons.emplace_back(3.f, random);
  }
  void Move() {
    for (auto* all : {&bullets, &dragons})
      for (Flight& flight : *all) flight.Move();
  }
};

class HitCounter : public engine::Component, public engine::ContactHandler {
  COMPONENT(HitCounter)
 public:
  // Shared by all bullets and kept from one run to the next, so the constructor of Ours sets it
  // back to 0.
  static inline int hits = 0;
  void OnContactEnter(const Contact&) override { ++hits; }
};
FIELDS(HitCounter)

// The engine's own contacts, with the objects that carry the bodies.
class Ours {
 public:
  explicit Ours(const Battle& battle) {
    Contacts::Get().LetTouch(bulletLayer, dragonLayer);
    for (const Flight& flight : battle.bullets) {
      engine::Object& object = Add(flight, bulletLayer);
      // Bullets alone carry the counter, so a bullet that meets a dragon counts once, as in
      // BeginContact.
      object.Add<HitCounter>();
      object.Add<CircleBody>().radius = bulletRadius;
    }
    for (const Flight& flight : battle.dragons) Add(flight, dragonLayer).Add<BoxBody>().size = dragonSize;
    HitCounter::hits = 0;
  }
  void Step(const Battle& battle) {
    size_t i = 0;
    // Bullets first and then dragons, the order in which the constructor added them: objects_ is
    // matched to the flights by index alone.
    for (const auto* all : {&battle.bullets, &battle.dragons})
      for (const Flight& flight : *all) objects_[i++]->SetPosition(Vec3(flight.at, 0));
    Contacts::Get().AfterStep();
  }
  int Hits() const { return HitCounter::hits; }

 private:
  engine::Object& Add(const Flight& flight, int layer) {
    engine::Object& object = world_.Root().AddChild("body");
    object.layer = layer;
    object.SetPosition(Vec3(flight.at, 0));
    objects_.push_back(&object);
    return object;
  }
  engine::World world_;
  std::vector<engine::Object*> objects_;
};

// The same as sensors of a physics world.
class Sensors : b2ContactListener {
 public:
  explicit Sensors(const Battle& battle) {
    world_.SetContactListener(this);
    b2CircleShape bullet;
    bullet.m_radius = bulletRadius;
    b2PolygonShape dragon;
    // SetAsBox takes half the width and height, so this is the same 120 by 140 box as in Ours.
    dragon.SetAsBox(dragonSize.x / 2, dragonSize.y / 2);
    // The bullets are dynamic because Box2D makes no contact between two bodies when neither is
    // dynamic. Nothing pushes them: there is no gravity, and sensors don't collide.
    for (const Flight& flight : battle.bullets) Add(flight, bullet, b2_dynamicBody, bulletLayer, dragonLayer);
    for (const Flight& flight : battle.dragons)
      Add(flight, dragon, b2_kinematicBody, dragonLayer, bulletLayer);
  }
  void Step(const Battle& battle) {
    size_t i = 0;
    for (const auto* all : {&battle.bullets, &battle.dragons})
      for (const Flight& flight : *all) bodies_[i++]->SetTransform({flight.at.x, flight.at.y}, 0);
    world_.Step(1 / 30.f, 1, 1);
  }
  int Hits() const { return hits_; }

 private:
  void BeginContact(b2Contact*) override { ++hits_; }
  void Add(const Flight& flight, const b2Shape& shape, b2BodyType type, uint16_t layer, uint16_t touches) {
    b2BodyDef body;
    body.type = type;
    // Box2D doesn't update contacts between sleeping bodies, and these never get a speed that
    // would keep them awake.
    body.allowSleep = false;
    body.position.Set(flight.at.x, flight.at.y);
    b2FixtureDef fixture;
    fixture.shape = &shape;
    fixture.isSensor = true;
    fixture.filter.categoryBits = layer;
    fixture.filter.maskBits = touches;
    bodies_.push_back(world_.CreateBody(&body));
    // CreateFixture clones the shape, so one local shape serves all bodies of its kind.
    bodies_.back()->CreateFixture(&fixture);
  }
  b2World world_{{0, 0}};
  std::vector<b2Body*> bodies_;
  int hits_ = 0;
};

// The median time of a step, in milliseconds.
template <class Kind>
double StepTime(int& hits) {
  Battle battle;
  Kind kind(battle);
  std::vector<double> times;
  for (int i = 0; i < 200; ++i) {
    // Outside the timed part, as moving the flights costs both kinds the same.
    battle.Move();
    const auto start = std::chrono::steady_clock::now();
    kind.Step(battle);
    times.push_back(
        std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
  }
  hits = kind.Hits();
  // Puts the value of rank 100 among 200 in its place without a full sort; it is the upper of the
  // two middle ones.
  std::nth_element(times.begin(), times.begin() + 100, times.end());
  return times[100];
}

}  // namespace

FIGURE("1,000 bullets against 40 bodies, one step", 0.125) {
  int hits = 0, sensorHits = 0;
  double share = 0;
  // Below 1 the engine's own search is faster: 0.1 ms against 1 ms gives 0.1, and the limit of
  // 0.125 asks for an eighth of Box2D's time.
  for (auto _ : state) share = StepTime<Ours>(hits) / StepTime<Sensors>(sensorHits);
  if (hits != sensorHits) state.SkipWithError("the hits differ from those of a b2World");
  state.counters["of a b2World's time"] = share;
}
