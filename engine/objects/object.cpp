/*
 * Keeps the object tree, the places of objects, the life cycle of components and the frame of the
 * world. A changed flag or parent goes through Object::Settle, which spreads the active state
 * downwards and then lets the touched components wake and settle; that runs their hooks and enters
 * them in the per-frame lists. World::Tick walks these lists in a fixed order and frees doomed
 * objects near its end. World matrices are cached, marked stale on a change and computed when
 * asked for. Hooks may add, remove or move things meanwhile, so the loops that call them go by
 * index and test again afterwards.
 */
#include "engine/objects/object.h"

#include <glm/gtx/matrix_decompose.hpp>

#include "engine/objects/rect.h"
#include "engine/objects/routine.h"
#include "engine/objects/tween.h"

namespace engine {

const ClassInfo& Object::ClassInfo_() {
  static const ClassInfo info{"Object", nullptr, nullptr, 0, {}};
  return info;
}
const ClassInfo& Object::Type() const { return ClassInfo_(); }
Object::~Object() = default;

void Object::SetActive(bool on) {
  if (own_ == on) return;
  own_ = on;
  Settle();
}

Ref<Object> Object::Child(std::string_view childName) const {
  for (auto& child : children_)
    if (child->name == childName) return child.get();
  return nullptr;
}
Ref<Object> Object::Follow(std::string_view path) {
  Object* at = this;
  while (at && !path.empty()) {
    // In "Panel/Title" the slash is at 5, so the step is "Panel" and six characters go. "Title"
    // has no slash: both lengths are clamped to 5, the path becomes empty and the loop ends.
    const auto slash = std::min(path.find('/'), path.size());
    const auto step = path.substr(0, slash);
    path.remove_prefix(std::min(slash + 1, path.size()));
    if (step == "..")
      at = at->parent_;
    else if (step != ".")
      at = at->Child(step).Get();
  }
  return at;
}
// The own flag of a child decides, not the effective one, so a search that begins inside a hidden
// tree still works. The starting object itself is matched whatever its flag.
Ref<Object> Object::FindBelow(std::string_view objectName, bool inactiveToo) {
  if (name == objectName) return this;
  for (auto& child : children_)
    if (child->own_ || inactiveToo)
      if (auto found = child->FindBelow(objectName, inactiveToo)) return found;
  return nullptr;
}
bool Object::IsBelow(const Object& other) const {
  for (auto* at = this; at; at = at->parent_)
    if (at == &other) return true;
  return false;
}
Object& Object::SceneRoot() {
  World& world = World::Get();
  Object* at = this;  // a scene that is still being read hangs nowhere yet
  while (at->parent_ && at->parent_ != &world.Root() && at->parent_ != &world.Templates()) at = at->parent_;
  return *at;
}
// The name of the topmost object is left out: Title in Menu below the world's root gives
// "Menu/Title".
std::string Object::Path() const { return parent_ && parent_->parent_ ? parent_->Path() + "/" + name : name; }

size_t Object::SiblingIndex() const {
  if (!parent_) return 0;
  auto& all = parent_->children_;
  return size_t(std::find_if(all.begin(), all.end(), [&](auto& o) { return o.get() == this; }) - all.begin());
}
void Object::SetSiblingIndex(size_t index) {
  if (!parent_) return;
  auto& all = parent_->children_;
  // The clamp lets SetAsLastSibling pass the largest size_t. The list holds at least this object,
  // so size() - 1 cannot wrap.
  const size_t from = SiblingIndex(), to = std::min(index, all.size() - 1);
  if (from == to) return;
  const auto begin = all.begin();
  // Shifts only the stretch between the two places: in A B C D, moving 1 to 3 gives A C D B, and
  // moving 3 to 1 gives A D B C.
  if (from < to)
    std::rotate(begin + long(from), begin + long(from) + 1, begin + long(to) + 1);
  else
    std::rotate(begin + long(to), begin + long(from), begin + long(from) + 1);
  ++interfaceVersion;
}

Object& Object::AddChild(std::string childName) {
  Object& child = World::Hang(std::make_unique<Object>(), *this);
  child.name = std::move(childName);
  child.layer = layer;
  if (child.rect_) child.rect_->Fit();
  child.Settle();
  return child;
}

void Object::SetParent(Ref<Object> parent, bool keepWorldPlace) {
  Object& to = *parent;
  if (&to == parent_ || !parent_) return;
  // IsBelow also holds for the object itself. A cycle would cut the tree off from the root and
  // make walks up the parents endless.
  if (to.IsBelow(*this)) throw std::logic_error("an object cannot hang below itself: " + Path());
  // The components of a dying tree are gathered already, so a living object that joined it would
  // be freed without its OnDestroyed.
  if (to.dying_ && !dying_)
    throw std::logic_error(Path() + " cannot hang below " + to.Path() + ", which is going");
  // Taken before the move, because the same local values mean another place under the new parent.
  const Vec3 position = WorldPosition(), rotation = WorldRotation(), scale = WorldScale();
  auto& siblings = parent_->children_;
  const auto me = siblings.begin() + long(SiblingIndex());
  auto self = std::move(*me);
  siblings.erase(me);
  World::Hang(std::move(self), to);
  Stale();
  if (rect_) rect_->Fit();
  if (keepWorldPlace) {
    SetWorldPosition(position);
    SetWorldRotation(rotation);
    // Divides by the parent's scale: a world scale of 2 below a parent of 4 becomes 0.5. On an
    // axis the parent has flattened to 0, the old world scale is used as it is.
    const Vec3 outer = to.WorldScale();
    SetScale({outer.x ? scale.x / outer.x : scale.x, outer.y ? scale.y / outer.y : scale.y,
              outer.z ? scale.z / outer.z : scale.z});
  }
  Settle();
}

// Only links the component in and runs no hook; the caller does that later, so Clone can fill in
// the fields first. An interface part on an object without a Rect gets one attached before itself.
Component& World::Attach(Object& object, std::unique_ptr<Reflected> made) {
  if (!object.rect_ && made->Type().Is(InfoOf<InterfacePart>())) Attach(object, std::make_unique<Rect>());
  auto* component = static_cast<Component*>(made.release());
  object.components_.emplace_back(component);
  component->object_ = &object;
  component->hooks_ = component->Type().hooks;
  if (component->Type().Is(InfoOf<Rect>())) object.rect_ = static_cast<Rect*>(component);
  return *component;
}
Component& Object::Add(const ClassInfo& type) {
  auto made = type.make();
  if (!made) throw std::logic_error(std::string(type.name) + " is only a base class");
  Component& component = World::Attach(*this, std::move(made));
  if (rect_ == &component) rect_->Fit();
  // Wake goes first, as Settle enables only what is created. On an inactive object neither does
  // anything, and Object::Settle makes up for it later.
  component.Wake();
  component.Settle();
  return component;
}
Ref<Component> Object::Find(const ClassInfo& type) const {
  for (auto& component : components_)
    if (component->Type().Is(type)) return component.get();
  return nullptr;
}
void Object::Remove(Component& component) {
  World& world = World::Get();
  component.SetEnabled(false);
  // OnDestroyed is owed only to a component that had its OnCreated.
  if (component.created_) World::Guard(component, &Component::OnDestroyed);
  if (component.routines_) component.StopRoutines();
  // The entries are emptied, not erased, because a hook may call this while Visit or Tick walks
  // these lists by index. Those loops skip null.
  for (auto& list : world.lists_) std::replace(list.begin(), list.end(), &component, (Component*)nullptr);
  std::replace(world.starting_.begin(), world.starting_.end(), &component, (Component*)nullptr);
  std::erase_if(components_, [&](auto& one) { return one.get() == &component; });
}

// --- place ---

void Object::Stale() const {
  // Relies on the rule that whatever hangs below a stale object is stale too. WorldMatrix keeps it
  // by refreshing the parents before the object itself.
  if (stale_) return;
  stale_ = true;
  if (rect_) ++interfaceVersion;
  for (auto& child : children_) child->Stale();  // stops at what is stale already: all below it is too
}
void Object::SetPosition(Vec3 position) {
  if (position == position_) return;
  position_ = position;
  Stale();
}
void Object::SetRotation(Vec3 angles) {
  if (angles == rotation_) return;
  rotation_ = angles;
  Stale();
}
void Object::SetScale(Vec3 scale) {
  if (scale == scale_) return;
  scale_ = scale;
  Stale();
}

static Quat Turn(Vec3 angles) {
  if (angles == Vec3(0)) return Quat(1, 0, 0, 0);
  const Vec3 half = glm::radians(angles);
  // The rightmost factor acts first, hence z, then x, then y. AnglesOf takes apart this very
  // order, so the two must change together.
  return glm::angleAxis(half.y, Vec3(0, 1, 0)) * glm::angleAxis(half.x, Vec3(1, 0, 0)) *
         glm::angleAxis(half.z, Vec3(0, 0, 1));
}
static Vec3 AnglesOf(const glm::mat3& m) {
  // Rounding can push the value slightly past 1, where asin would give NaN.
  const float sine = std::clamp(-m[2][1], -1.f, 1.f);
  Vec3 angles;
  // The cosine of x is almost 0 here and the usual atan2 arguments are mere noise, so z is set to
  // 0 and y takes the whole turn.
  if (std::abs(sine) > 0.99999f)  // looking straight up or down: z and y turn about the same line
    angles = {std::asin(sine), std::atan2(-m[0][2], m[0][0]), 0};
  else
    angles = {std::asin(sine), std::atan2(m[2][0], m[2][2]), std::atan2(m[0][1], m[1][1])};
  angles = glm::degrees(angles);
  for (int i = 0; i < 3; ++i) {
    // Tiny angles become 0 first, or else -0.00001 would come out as nearly 360. An angle of -90
    // becomes 270.
    if (std::abs(angles[i]) < 1e-4f) angles[i] = 0;
    if (angles[i] < 0) angles[i] += 360;
  }
  return angles;
}
static glm::mat3 Unscaled(const Mat4& matrix) {
  glm::mat3 m(matrix);
  for (int i = 0; i < 3; ++i)
    if (const float length = glm::length(m[i]); length > 0) m[i] /= length;
  return m;
}

const Mat4& Object::WorldMatrix() const {
  if (stale_) {
    const glm::mat3 turn = glm::mat3_cast(Turn(rotation_));
    const Mat4 local(Vec4(turn[0] * scale_.x, 0), Vec4(turn[1] * scale_.y, 0), Vec4(turn[2] * scale_.z, 0),
                     Vec4(position_, 1));
    // The call refreshes the stale ancestors first, from the top down. The local matrix scales,
    // then turns, then moves.
    world_ = parent_ ? parent_->WorldMatrix() * local : local;
    stale_ = false;
  }
  return world_;
}
Vec3 Object::WorldRotation() const { return AnglesOf(Unscaled(WorldMatrix())); }
// Measures the lengths of the matrix columns, so a mirrored axis of -2 reads as 2.
Vec3 Object::WorldScale() const {
  const Mat4& m = WorldMatrix();
  return {glm::length(Vec3(m[0])), glm::length(Vec3(m[1])), glm::length(Vec3(m[2]))};
}
Vec3 Object::ToWorld(Vec3 local) const { return Vec3(WorldMatrix() * Vec4(local, 1)); }
Vec3 Object::ToLocal(Vec3 world) const {
  const Mat4& m = WorldMatrix();
  if (glm::determinant(m) != 0) return Vec3(glm::inverse(m) * Vec4(world, 1));
  // Without an inverse, the offset is projected on the axes that remain: an offset of (3,4,0) on
  // the axis (2,0,0) gives 6 / 4 = 1.5, and a flattened axis gives 0.
  const Vec3 way = world - Vec3(m[3]);  // flattened: the axes that are left still count
  Vec3 local{0};
  for (int i = 0; i < 3; ++i)
    if (const Vec3 axis(m[i]); axis != Vec3(0)) local[i] = glm::dot(way, axis) / glm::dot(axis, axis);
  return local;
}
void Object::SetWorldPosition(Vec3 position) { SetPosition(parent_ ? parent_->ToLocal(position) : position); }
void Object::SetWorldRotation(Vec3 angles) {
  if (!parent_) return SetRotation(angles);
  // The transpose of a pure rotation is its inverse, which takes the parent's turn off the wanted
  // one. The scale has to go first for that to hold.
  const glm::mat3 outer = Unscaled(parent_->WorldMatrix());
  SetRotation(AnglesOf(glm::transpose(outer) * glm::mat3_cast(Turn(angles))));
}

// --- life cycle ---

const ClassInfo& Component::ClassInfo_() {
  static const ClassInfo info{
      "Component", nullptr, nullptr, 0, {MakeField<Component>("enabled", &Component::flag_)}};
  return info;
}
std::string Component::Where() const { return object_->Path() + " " + std::string(Type().name); }
void Component::OnLoaded() {}
void Component::OnCreated() {}
void Component::OnEnabled() {}
void Component::OnStarted() {}
void Component::OnStep() {}
void Component::OnFrame() {}
void Component::OnLateFrame() {}
void Component::OnDisabled() {}
void Component::OnDestroyed() {}

void Component::SetEnabled(bool on) {
  if (flag_ == on) return;
  flag_ = on;
  ++interfaceVersion;
  Settle();
}
void Component::Wake() {
  // Asks only whether the object is active, so a disabled component gets its OnCreated too. The
  // mark is set before the hook, so a nested call cannot run it twice.
  if (created_ || !object_->active_) return;
  created_ = true;
  World::Guard(*this, &Component::OnCreated);
}
void Component::Settle() {  // brings enabled and disabled in line with the flags as they are now
  const bool want = flag_ && created_ && object_->active_;
  if (want == on_) return;
  // Set before the hooks, so that one which switches the component again meets the new state.
  on_ = want;
  if (!on_) {
    // The list is moved out first, so each undo runs once even if one of them leads back here.
    // They run before OnDisabled.
    for (auto& undo : std::exchange(undo_, {})) Guarded("undoing", undo);
    return World::Guard(*this, &Component::OnDisabled);
  }
  World& world = World::Get();
  // Enters the component only in lists it overrides a hook for and is not in yet: hooks_ 101 and
  // listed_ 001 leave just the late frame. Leaving does not clear listed_, Visit does, so off and
  // on between two visits makes no second entry.
  for (unsigned hook = 0; hook < 3; ++hook)
    if ((hooks_ & ~listed_) >> hook & 1) {
      world.lists_[hook].push_back(this);
      listed_ |= 1u << hook;
    }
  if (!started_ && !queued_) {
    queued_ = true;
    world.starting_.push_back(this);
  }
  World::Guard(*this, &Component::OnEnabled);
}

void Object::Spread(bool parentActive, std::vector<Ref<Component>>& touched) {
  const bool now = own_ && parentActive;
  // An unchanged state ends the walk, since nothing below can change through it either. Components
  // are only collected here; no hook runs before the flags of the whole subtree are set.
  if (now == active_) return;
  active_ = now;
  for (auto& component : components_) touched.push_back(component.get());
  for (auto& child : children_) child->Spread(now, touched);
}
void Object::Settle() {
  // One list for all calls, also those that a hook makes meanwhile: each has the part behind the one before.
  // Bullets come and go by the hundred, and must not take memory for it.
  static std::vector<Ref<Component>> touched;
  // If an outer call holds entries 0 to 4, a nested one starts at 5 and cuts the list back to 5
  // when done. It may also move the entries, so the loops below copy them out by index.
  const size_t first = touched.size();
  // All flags first: the hooks below may turn any of this round again.
  Spread(parent_ && parent_->active_, touched);
  const size_t end = touched.size();
  if (first == end) return;
  ++interfaceVersion;
  for (size_t i = first; i < end; ++i)  // a hook may remove a component
    if (const auto component = touched[i]) component->Wake();
  // A second round, so that the touched components are awake before the first of them is enabled.
  for (size_t i = first; i < end; ++i)
    if (const auto component = touched[i]) {
      component->Settle();
      // Routines end when the object goes inactive, not when merely the component is disabled. The
      // component is tested again because its hook may have removed it.
      if (component && component->routines_ && !component->object_->active_) component->StopRoutines();
    }
  touched.resize(first);
}

// --- the world ---

static World* theWorld = nullptr;
World& World::Get() { return *theWorld; }

World::World() : root_(std::make_unique<Object>()), templates_(std::make_unique<Object>()) {
  theWorld = this;
  // Set by hand, because Settle counts an object without a parent as inactive. The templates' root
  // is left inactive, which keeps the trees below it asleep.
  root_->active_ = true;
  templates_->name = "templates";
}
World::~World() {
  // Destroy only queues, so the children do not change under this loop. Objects go before the
  // parts, so that their hooks can still reach these.
  for (auto& object : root_->children_) Destroy(object.get());
  DestroyDoomed();
  parts_.clear();
  EndTweens();
  EndRoutines();
}

size_t World::NextPart() {
  static size_t next = 0;
  return next++;
}
void World::CallParts(void (WorldPart::*function)()) {
  // Goes by index because a call may create another part and grow the vector. Slots are empty for
  // kinds this world has not used, as the numbers are shared by all worlds.
  for (size_t i = 0; i < parts_.size(); ++i)
    if (parts_[i]) Guarded("frame", [&] { (parts_[i].get()->*function)(); });
}

void World::Guard(Component& component, void (Component::*hook)()) {
  try {
    (component.*hook)();
  } catch (...) {
    Log::Caught(component.Where());
  }
}

void World::Visit(int which, void (Component::*hook)()) {
  auto& list = lists_[which];
  // Components that a hook enters meanwhile lie behind count and wait for the next visit. The
  // others close up in order: with A, null, C and a new D, kept is 2, the third place is erased
  // and A C D remains.
  const size_t count = list.size();
  size_t kept = 0;
  for (size_t i = 0; i < count; ++i) {
    Component* component = list[i];
    if (!component) continue;
    if (!component->on_) {  // left since: dropped here, not by a search
      component->listed_ &= ~(1u << which);
      continue;
    }
    list[kept++] = component;
    // One that is not started yet keeps its place but is passed over until Tick has run its
    // OnStarted.
    if (component->started_) Guard(*component, hook);
  }
  list.erase(list.begin() + long(kept), list.begin() + long(count));
}

void World::Tick(float delta) {
  ++clock.frame;
  clock.real += clock.realDelta = delta;
  clock.delta = delta * clock.scale;
  clock.time += clock.delta;
  CallParts(&WorldPart::BeforeFrame);

  // After a long halt the steps are not made up for.
  stepTime_ = std::min(stepTime_ + clock.delta, 4 * stepLength);
  // The small tolerance keeps rounding from delaying a step to the next frame. A stepTime_ of 0.05
  // makes one step and carries about 0.017 over.
  for (; stepTime_ > stepLength * 0.999f; stepTime_ -= stepLength) {
    Visit(0, &Component::OnStep);
    CallParts(&WorldPart::AfterStep);
  }
  // Reads the size anew each time, so whatever an OnStarted enables is started in this same pass.
  // A component that is off by now loses its place, and Settle queues it again when it comes back.
  for (size_t i = 0; i < starting_.size(); ++i) {
    if (!starting_[i]) continue;
    Component& component = *starting_[i];
    component.queued_ = false;
    if (component.on_ && !component.started_) {
      component.started_ = true;
      Guard(component, &Component::OnStarted);
    }
  }
  starting_.clear();
  Visit(1, &Component::OnFrame);
  ResumeRoutines(false);
  AdvanceTweens();
  Visit(2, &Component::OnLateFrame);
  CallParts(&WorldPart::BeforeDraw);
  CallParts(&WorldPart::Draw);
  ResumeRoutines(true);
  DestroyDoomed();
  CallParts(&WorldPart::AfterFrame);
}

// Only notes the object; DestroyDoomed frees it. The delay counts in game time, so it stands still
// while the clock's scale is 0.
void World::Destroy(Ref<Object> object, float after) {
  if (object) doomed_.emplace_back(object, clock.time + after);
}

void World::Gather(Object& object, std::vector<Object*>& objects, std::vector<Component*>& components) {
  // The mark keeps an object from being gathered twice when one of its ancestors is doomed as
  // well.
  if (std::exchange(object.dying_, true)) return;
  objects.push_back(&object);
  for (auto& component : object.components_) components.push_back(component.get());
  for (auto& child : object.children_) Gather(*child, objects, components);
}
void World::DestroyDoomed() {
  while (!doomed_.empty()) {  // a destroyed hook may doom more
    std::vector<Ref<Object>> now;
    // Those that are due are moved out first, since the hooks below may append to doomed_.
    std::erase_if(doomed_, [&](auto& doom) {
      if (doom.second > clock.time + 1e-4) return false;
      now.push_back(doom.first);
      return true;
    });
    if (now.empty()) return;
    std::vector<Component*> gone;
    std::vector<Object*> dying, parents;
    for (auto& object : now)
      if (object && !object->dying_) {
        object->Hide();
        // Hiding has run hooks, so the object is tested again before it is gathered.
        if (object && !object->dying_) Gather(*object, dying, gone);
      }
    // These hooks run while the dying trees still stand, so they can use their objects and
    // neighbours.
    for (auto* component : gone) {
      if (component->created_) Guard(*component, &Component::OnDestroyed);
      if (component->routines_) component->StopRoutines();
    }
    bool listed = false;
    for (auto* component : gone) {
      component->gone_ = true;
      listed |= component->listed_ || component->queued_;
    }
    // Searches the lists only if something gone may be in them. Erasing is possible here because
    // Tick calls this between its visits.
    if (listed) {
      for (auto& list : lists_)
        std::erase_if(list, [](auto* component) { return !component || component->gone_; });
      std::erase_if(starting_, [](auto* component) { return !component || component->gone_; });
    }
    for (auto* object : dying)  // as they hang now: a destroyed hook may have moved them
      if (object->parent_ && !object->parent_->dying_) parents.push_back(object->parent_);
    std::ranges::sort(parents, {}, &Object::SlotIndex);  // not by address: a seed is to play the same game
    parents.erase(std::unique(parents.begin(), parents.end()), parents.end());
    std::vector<std::unique_ptr<Object>> bodies;  // all are taken out first, then freed
    for (auto* parent : parents)
      for (auto& child : parent->children_)
        if (child->dying_) bodies.push_back(std::move(child));
    // Closes the gaps before bodies frees the objects at the end of the round, so their
    // destructors meet child lists without empty slots.
    for (auto* parent : parents) std::erase(parent->children_, nullptr);
    ++interfaceVersion;
  }
}

Object& World::Hang(std::unique_ptr<Object> object, Object& parent) {
  // Sets up the link and the Rect that a child of an interface object needs. Active flags are not
  // spread, so the caller has to call Settle.
  object->parent_ = &parent;
  if (parent.rect_ && !object->rect_) Attach(*object, std::make_unique<Rect>());
  return *parent.children_.emplace_back(std::move(object));
}

std::unique_ptr<Object> World::Skeleton(const Object& from, Pairs& pairs, std::vector<uint32_t>& twinned) {
  auto to = std::make_unique<Object>();
  to->name = from.name;
  to->tag = from.tag;
  to->layer = from.layer;
  to->own_ = from.own_;
  to->position_ = from.position_;
  to->rotation_ = from.rotation_;
  to->scale_ = from.scale_;
  const auto pair = [&](const Entity& original, const Entity& copy) {
    // Notes in the original's slot where its copy is, for leading references inside the tree to
    // the copy.
    slots.all[original.SlotIndex()].twin = copy.SlotIndex();
    twinned.push_back(original.SlotIndex());
  };
  pair(from, *to);
  to->components_.reserve(from.components_.size());
  for (auto& component : from.components_) {
    Component& copy = Attach(*to, component->Type().make());
    if (&copy == to->rect_) {
      to->rect_->frame_ = from.rect_->frame_;
      to->rect_->framePivot_ = from.rect_->framePivot_;
    }
    pair(*component, copy);
    pairs.emplace_back(component.get(), &copy);
  }
  to->children_.reserve(from.children_.size());
  for (auto& child : from.children_)
    if (!child->dying_) Hang(Skeleton(*child, pairs, twinned), *to);
  return to;
}
Object& World::Clone(const Object& source, Object& parent) {
  Pairs pairs;
  std::vector<uint32_t> twinned;
  Object& copy = Hang(Skeleton(source, pairs, twinned), parent);
  // Waits for the finished skeleton, since a field may refer to something copied later. The twins
  // are cleared afterwards so that they do not leak into the next clone, and Settle comes last so
  // that hooks see the copied fields.
  for (auto [from, to] : pairs) CopyFields(*to, *from);
  for (auto slot : twinned) slots.all[slot].twin = 0;
  if (copy.rect_) copy.rect_->Fit();
  copy.Settle();
  return copy;
}

void DestroyChildren(Object& object) {
  Object& scene = object.SceneRoot();
  // The scene's top object cannot serve as the place aside for its own children: SetParent would
  // return without moving them and the loop would not end.
  Object& aside = &scene == &object ? World::Get().Root() : scene;
  while (object.ChildCount()) {
    const Ref<Object> child = object.Child(0);
    // Hidden before the move, so that the child is not active in its new place until it is
    // destroyed.
    child->Hide();
    child->SetParent(aside, false);
    Destroy(child);
  }
}

void SetTagRecursively(Object& object, std::string_view tag) {
  object.tag = tag;
  for (size_t i = 0; i < object.ChildCount(); ++i) SetTagRecursively(*object.Child(i), tag);
}

}  // namespace engine
