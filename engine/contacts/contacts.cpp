/*
 * Works out after each physics step which bodies touch, and tells their handlers. AfterStep keeps
 * the last touches in before_, Gather sorts rectangles by layer, Search picks neighbours and
 * Compare measures them exactly. The new touches are then matched with the old ones by key, and
 * TellAll makes the calls. Handlers may switch bodies off during those calls, so touches are
 * marked as over and stay in their list. CastRay needs none of this and asks the bodies directly.
 */
#include "engine/contacts/contacts.h"

#include <box2d/b2_distance.h>
#include <box2d/b2_time_of_impact.h>

#include "engine/system/resources.h"

namespace engine {

Contacts::Contacts() {
  const auto text = Resources::Text("contacts.json");
  if (!text) return;
  Guarded("contacts.json", [&] {
    const Document document("contacts.json", *text);
    for (const Json& layer : document.Root()) {
      for (const Json& other : layer) LetTouch(Layers::Index(layer.key), Layers::Index(other.value));
    }
  });
}

void Contacts::LetTouch(int layer, int other) {
  const std::pair<int, int> pair = std::minmax(layer, other);
  // The smaller layer comes first, so 5 with 2 and 2 with 5 are one pair; kept twice, it would
  // report its touches twice.
  if (pair.first < 0 || std::find(layers_.begin(), layers_.end(), pair) != layers_.end()) return;
  layers_.push_back(pair);
  if (crowds_.size() <= size_t(pair.second)) crowds_.resize(size_t(pair.second) + 1);
}

void Contacts::Add(Body& body) {
  body.Follow();
  // A swept body starts its way here, not where it was when last switched off.
  body.before_ = body.place_.p;
  bodies_.push_back(&body);
}

void Contacts::Remove(Body& body) {
  std::erase(bodies_, &body);
  // Only marked, since this may happen inside a call that AfterStep makes.
  for (Touch& touch : touches_) {
    if (touch.isOver || (touch.first != &body && touch.second != &body)) continue;
    // Set before End, whose handler may switch off the other body and so come back to this same
    // touch.
    touch.isOver = true;
    End(touch);
  }
}

static constexpr auto byKey = [](const auto& a, const auto& b) { return a.key < b.key; };

void Contacts::AfterStep() {
  std::swap(touches_, before_);
  touches_.clear();
  Gather();
  for (const auto& [layer, other] : layers_) {
    const Crowd &one = crowds_[size_t(layer)], &two = crowds_[size_t(other)];
    // The smaller crowd does the asking: 3 bodies against 200 take three long scans instead of 200
    // short ones.
    one.bodies.size() < two.bodies.size() ? Search(one, two) : Search(two, one);
  }
  std::sort(touches_.begin(), touches_.end(), byKey);
  auto before = before_.begin();
  for (Touch& touch : touches_) {
    while (before != before_.end() && before->key < touch.key) ++before;
    // Both lists are sorted by key, so one walk matches them. A touch that Remove ended isn't
    // continued: if the bodies touch again, that begins with an enter.
    if (before == before_.end() || before->key != touch.key || before->isOver) continue;
    touch.told = before->told;
    // Here it means that the touch goes on, which keeps TellAll from ending it.
    before->isOver = true;
  }
  TellAll();
}

void Contacts::TellAll() {
  for (const Touch& touch : before_) {
    if (!touch.isOver) End(touch);
  }
  order_.clear();
  for (Touch& touch : touches_) {
    if (touch.time < 1) order_.push_back(&touch);
  }
  std::sort(order_.begin(), order_.end(), [](const Touch* a, const Touch* b) { return a->time < b->time; });
  // Touches found at the present place come after those met on the way, in the order of their
  // keys.
  for (Touch& touch : touches_) {
    if (touch.time == 1) order_.push_back(&touch);
  }
  for (Touch* touch : order_) {
    const Call call = touch->told == 0 ? &ContactHandler::OnContactEnter : &ContactHandler::OnContactStay;
    if (touch->isOver) continue;
    // Raised before the call: if the first handler ends a new touch, End finds 1 and spares the
    // second body, which never heard of it. A touch that goes on keeps its 2, so both hear the
    // end.
    touch->told = std::max(touch->told, 1);
    Tell(touch->first, touch->second, *touch, call);
    if (touch->isOver) continue;
    touch->told = 2;
    Tell(touch->second, touch->first, *touch, call);
  }
}

void Contacts::Gather() {
  for (Crowd& crowd : crowds_) {
    for (auto* side : {&crowd.left, &crowd.right, &crowd.bottom, &crowd.top}) side->clear();
    crowd.bodies.clear();
  }
  for (Body* body : bodies_) {
    const size_t layer = size_t(body->object().layer);
    // Layers beyond the last paired one have no crowd; a negative layer becomes huge in the cast
    // and is left out too.
    if (layer >= crowds_.size()) continue;
    body->Follow();
    body->moved_ = body->swept ? body->place_.p - body->before_ : b2Vec2_zero;
    body->before_ = body->place_.p;
    const b2AABB bounds = body->Bounds();
    Crowd& crowd = crowds_[layer];
    // Stretches the rectangle back over the way: a body now at 100 to 120 that moved by +30 covers
    // 70 to 120.
    crowd.left.push_back(bounds.lowerBound.x - std::max(body->moved_.x, 0.f));
    crowd.right.push_back(bounds.upperBound.x - std::min(body->moved_.x, 0.f));
    crowd.bottom.push_back(bounds.lowerBound.y - std::max(body->moved_.y, 0.f));
    crowd.top.push_back(bounds.upperBound.y - std::min(body->moved_.y, 0.f));
    crowd.bodies.push_back(body);
  }
}

// Plain arrays and no branch: the compiler compares a dozen at a time, which beats a tree for such crowds.
static void FindNear(const float* left, const float* right, const float* bottom, const float* top,
                     size_t count, Vec4 sides, char* near) {
  for (size_t i = 0; i < count; i++) {
    const int beside = int(left[i] <= sides[1]) & int(right[i] >= sides[0]);
    const int level = int(bottom[i] <= sides[3]) & int(top[i] >= sides[2]);
    near[i] = char(beside & level);
  }
}

void Contacts::Search(const Crowd& few, const Crowd& many) {
  near_.resize(many.bodies.size());
  for (size_t i = 0; i < few.bodies.size(); i++) {
    FindNear(many.left.data(), many.right.data(), many.bottom.data(), many.top.data(), near_.size(),
             {few.left[i], few.right[i], few.bottom[i], few.top[i]}, near_.data());
    // Starting at i + 1 also keeps a body from meeting itself.
    const size_t start = &few == &many ? i + 1 : 0;  // each pair once
    for (size_t k = near_.find('\1', start); k != near_.npos; k = near_.find('\1', k + 1)) {
      Compare(*few.bodies[i], *many.bodies[k]);
    }
  }
}

bool Contacts::TouchedBefore(uint64_t key) const {
  // Relies on before_ still being in the order that the last AfterStep gave it.
  const auto found = std::lower_bound(before_.begin(), before_.end(), Touch{key, {}, {}, {}, 0}, byKey);
  return found != before_.end() && found->key == key && !found->isOver;
}

void Contacts::Compare(Body& one, Body& other) {
  // Ordered by slot, so the key is the same whichever crowd did the asking: slots 7 and 3 give 3
  // in the high half and 7 in the low.
  Body& first = one.SlotIndex() < other.SlotIndex() ? one : other;
  Body& second = &first == &one ? other : one;
  const uint64_t key = uint64_t(first.SlotIndex()) << 32 | second.SlotIndex();

  // Seen from the first body, which keeps the numbers small and the results exact.
  b2DistanceInput input;
  input.proxyA.Set(&first.shape_, 0);
  input.proxyB.Set(&second.shape_, 0);
  input.transformA.Set(b2Vec2_zero, 0);
  input.transformA.q = first.place_.q;
  input.transformB.p = second.place_.p - first.place_.p;
  input.transformB.q = second.place_.q;
  input.useRadii = false;

  float time = 1;
  const b2Vec2 way = second.moved_ - first.moved_;
  // The first body is held still and the second takes the whole relative way. A pair that already
  // touched is judged by its present place alone, so its touch can end.
  if (way.LengthSquared() > 0 && !TouchedBefore(key)) {
    b2TOIInput flight;
    flight.proxyA = input.proxyA;
    flight.proxyB = input.proxyB;
    flight.sweepA.localCenter = flight.sweepA.c0 = flight.sweepA.c = b2Vec2_zero;
    flight.sweepA.a0 = flight.sweepA.a = first.place_.q.GetAngle();
    flight.sweepB.localCenter = b2Vec2_zero;
    flight.sweepB.c0 = input.transformB.p - way;
    flight.sweepB.c = input.transformB.p;
    // Start and end angles are equal: turning during the step isn't swept.
    flight.sweepB.a0 = flight.sweepB.a = second.place_.q.GetAngle();
    flight.sweepA.alpha0 = flight.sweepB.alpha0 = 0;
    flight.tMax = 1;
    b2TOIOutput meeting;
    b2TimeOfImpact(&meeting, &flight);
    if (meeting.state == b2TOIOutput::e_separated) return;
    // After a failed search time stays 1, and the pair is judged where it is now.
    if (meeting.state != b2TOIOutput::e_failed) time = meeting.t;
    // Puts the second body back to the meeting: at time 0.25 and a way of 40, that is 30 back.
    input.transformB.p -= (1 - time) * way;
  }
  b2SimplexCache cache;
  cache.count = 0;
  b2DistanceOutput gap;
  b2Distance(&gap, &cache, &input);
  const float radii = input.proxyA.m_radius + input.proxyB.m_radius;
  // A meeting before the end of the step counts even if the bodies are apart by now.
  if (time == 1 && gap.distance > radii) return;

  b2Vec2 point = gap.pointA;
  if (gap.distance > b2_epsilon) {  // from one outline to the other, then half way
    // With radii 30 and 10 and a distance of 36, the outlines lie 30 and 26 from the first middle;
    // the share of 0.78 gives 28, half way.
    const float share = 0.5f + 0.5f * (input.proxyA.m_radius - input.proxyB.m_radius) / gap.distance;
    point += share * (gap.pointB - gap.pointA);
  }
  // Back to world coordinates, from where the first body was at the meeting.
  point += first.place_.p - (1 - time) * first.moved_;
  touches_.push_back({key, first, second, {point.x, point.y}, time});
}

void Contacts::Tell(Ref<Body> own, Ref<Body> other, const Touch& touch, Call call) {
  if (!own) return;
  // Looked up at the enter only, so later calls skip the search. The other body isn't tested: at
  // an exit it may be gone.
  if (call == &ContactHandler::OnContactEnter) {
    own->handler_ = own->object().Find<ContactHandler>().Get();
    own->handlerLives_ = dynamic_cast<Entity*>(own->handler_);
  }
  if (!own->handlerLives_) return;
  Guarded("contact", [&] { (own->handler_->*call)({own, other, touch.point}); });
}

void Contacts::End(const Touch& touch) {
  if (touch.told > 0) Tell(touch.first, touch.second, touch, &ContactHandler::OnContactExit);
  if (touch.told > 1) Tell(touch.second, touch.first, touch, &ContactHandler::OnContactExit);
}

RayHit Contacts::CastRay(Vec2 from, float angle, float length, int layer) const {
  const float radians = glm::radians(angle);
  return CastRay(from, Vec2(std::cos(radians), std::sin(radians)), length, layer);
}

RayHit Contacts::CastRay(Vec2 from, Vec2 direction, float length, int layer) const {
  RayHit hit;
  if (direction == Vec2(0)) return hit;
  direction = glm::normalize(direction);
  // Also the limit for the bodies still to come: each hit shortens the ray.
  hit.distance = length;
  for (Body* body : bodies_) {
    if (body->object().layer != layer) continue;
    body->Follow();
    const b2Vec2 start{from.x, from.y};
    float distance = 0;
    if (!body->shape_.TestPoint(body->place_, start)) {
      b2RayCastOutput output;
      // The ray's second point is one unit away, so the fraction is a distance in world units: 250
      // means 250 units.
      const b2RayCastInput input{start, start + b2Vec2(direction.x, direction.y), hit.distance};
      if (!body->shape_.RayCast(&output, input, body->place_, 0)) continue;
      distance = output.fraction;
    }
    if (hit && distance >= hit.distance) continue;
    hit = {body, from + direction * distance, distance};
  }
  return hit;
}

}  // namespace engine
