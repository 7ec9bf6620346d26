// The object tree, the life cycle of components, and the frame.
#pragma once
#include <algorithm>
#include <span>

#include "engine/objects/event.h"

namespace engine {

class Rect;
class Routine;
class Running;
class World;

// A named thing in a scene: a place, children, and components that make it what it is. Owned by its parent;
// removed only through Destroy(), at the end of the frame.
class Object final : public Entity {
 public:
  using Self_ = Object;
  static const ClassInfo& ClassInfo_();
  const ClassInfo& Type() const override;
  ~Object() override;

  std::string name, tag;
  int layer = 0;  // see Layers

  // Active flag: its own, and the one that counts, with those of all parents.
  void SetActive(bool on);
  void Show() { SetActive(true); }
  void Hide() { SetActive(false); }
  bool ActiveSelf() const { return own_; }
  bool IsActive() const { return active_; }

  // The tree. Children are in drawing order, the last one on top.
  Ref<Object> Parent() const { return parent_; }
  void SetParent(Ref<Object> parent, bool keepWorldPlace = true);  // becomes its last child
  size_t ChildCount() const { return children_.size(); }
  Ref<Object> Child(size_t index) const {
    return index < children_.size() ? children_[index].get() : nullptr;
  }
  Ref<Object> Child(std::string_view childName) const;  // a direct child
  Ref<Object> Follow(std::string_view path);  // "Panel/Title", "../Close"; none when there is no such object
  // Depth first, itself included.
  Ref<Object> FindBelow(std::string_view objectName, bool inactiveToo = false);
  size_t SiblingIndex() const;
  void SetSiblingIndex(size_t index);
  void SetAsFirstSibling() { SetSiblingIndex(0); }
  void SetAsLastSibling() { SetSiblingIndex(~size_t{0}); }
  Object& AddChild(std::string childName);  // a new, active one
  bool IsBelow(const Object& other) const;  // also true for itself
  Object& SceneRoot();  // the top object of its scene; the scene's own objects are its children
  std::string Path() const;
  // For whoever walks the whole tree in a frame, like drawing. Neither list may change meanwhile.
  std::span<const std::unique_ptr<Object>> Children() const { return children_; }
  std::span<const std::unique_ptr<Component>> Components() const { return components_; }

  // Components.
  template <class T>
  T& Add() {
    return static_cast<T&>(Add(InfoOf<T>()));
  }
  Component& Add(const ClassInfo& type);
  Ref<Component> Find(const ClassInfo& type) const;
  void Remove(Component& component);  // disabled and destroyed at once
  template <class T>
  Ref<T> Find() const;  // by class, base class or interface
  template <class T>
  std::vector<Ref<T>> FindAll() const;
  template <class T>
  Ref<T> FindBelow(bool inactiveToo = false) const;  // itself first, then depth first
  template <class T>
  Ref<T> FindAbove() const;  // itself first
  template <class T>
  std::vector<Ref<T>> FindAllBelow(bool inactiveToo = false) const;
  template <class T>
  T& Need() {  // the component, added when it is missing
    if (auto found = Find<T>()) return *found;
    return Add<T>();
  }

  // Its place. Angles are degrees, turned about z, then x, then y; y is up, z away from the viewer.
  const Vec3& Position() const { return position_; }
  const Vec3& Rotation() const { return rotation_; }
  const Vec3& Scale() const { return scale_; }
  void SetPosition(Vec3 position);
  void SetRotation(Vec3 angles);
  void SetScale(Vec3 scale);
  void SetScale(float scale) { SetScale(Vec3(scale)); }
  const Mat4& WorldMatrix() const;
  Vec3 WorldPosition() const { return Vec3(WorldMatrix()[3]); }
  Vec3 WorldRotation() const;  // each angle in [0, 360)
  Vec3 WorldScale() const;
  void SetWorldPosition(Vec3 position);
  void SetWorldRotation(Vec3 angles);
  Vec3 ToWorld(Vec3 local) const;
  Vec3 ToLocal(Vec3 world) const;

  Rect* rect() const { return rect_; }  // its rectangle, if it belongs to the interface

 private:
  friend class World;
  friend class Component;
  friend class Rect;
  friend class Loader;
  void Settle();
  void Spread(bool parentActive, std::vector<Ref<Component>>& touched);
  void Stale() const;
  template <class T>
  void CollectOwn(std::vector<Ref<T>>& into) const;
  template <class T>
  void Collect(std::vector<Ref<T>>& into, bool inactiveToo) const;

  Object* parent_ = nullptr;
  Rect* rect_ = nullptr;
  std::vector<std::unique_ptr<Object>> children_;
  std::vector<std::unique_ptr<Component>> components_;
  bool own_ = true, active_ = false, dying_ = false;
  mutable bool stale_ = true;
  Vec3 position_{0}, rotation_{0}, scale_{1};
  mutable Mat4 world_{1};
};

// What an object does. Its hooks run in this order: created (once, when the object is first active), enabled,
// started (once, before its first frame), then each frame step, frame, late frame, and at last disabled and
// destroyed. Any of its operations may be called before all that. Only components that override a per-frame
// hook are visited in a frame.
class Component : public Entity {
 public:
  using Self_ = Component;
  static const ClassInfo& ClassInfo_();
  template <class D>
    requires(!std::same_as<D, Component>)
  friend Component* Above_(D*, const volatile Component*);

  Object& object() const { return *object_; }
  const std::string& Name() const { return object_->name; }
  void SetEnabled(bool on);
  bool IsEnabled() const { return flag_; }  // its own flag
  bool IsActiveAndEnabled() const { return flag_ && object_->IsActive(); }

  // Runs the routine's first step now and hosts the rest; see routine.h.
  Running Start(Routine routine);
  void StopRoutines();
  // Runs once, when it is next disabled: takes back what OnEnabled() has set up.
  void WhenDisabled(std::function<void()> undo) { undo_.push_back(std::move(undo)); }

 protected:
  virtual void OnLoaded();  // its fields were read from content; also runs on objects that are not active
  virtual void OnCreated();
  virtual void OnEnabled();
  virtual void OnStarted();
  virtual void OnStep();
  virtual void OnFrame();
  virtual void OnLateFrame();
  virtual void OnDisabled();
  virtual void OnDestroyed();

 private:
  friend class World;
  friend class Object;
  friend class Loader;
  friend struct Run;
  void Wake();
  void Settle();
  std::string Where() const;

  Object* object_ = nullptr;
  std::vector<std::function<void()>> undo_;
  unsigned hooks_ = 0, listed_ = 0;
  bool flag_ = true, created_ = false, on_ = false, queued_ = false, started_ = false, routines_ = false,
       gone_ = false;
};

// Names of object layers. The first use of a name from the list in content/layers.json gives its number.
class Layers {
 public:
  static int Index(std::string_view name);  // an unknown name: an error in the log, and layer 0
  static std::string_view Name(int index);
  static void SetRecursively(Object& object, int layer);
};
void SetTagRecursively(Object& object, std::string_view tag);

struct FrameClock {
  float delta = 0, realDelta = 0;  // this frame's length in game time and in real time
  float scale = 1;                 // game time against real time
  double time = 0, real = 0;       // since the start
  int64_t frame = 0;
};

// Something that belongs to a world and takes part in its frame: contacts, pointer input, scenes, drawing.
class WorldPart {
 public:
  virtual ~WorldPart() = default;
  virtual void BeforeFrame() {}  // input
  virtual void AfterStep() {}    // contacts
  virtual void BeforeDraw() {}   // layouts
  virtual void Draw() {}
  virtual void AfterFrame() {}  // queued scene loads
};

// Everything that exists. A program or a test makes one and moves its clock; nothing here needs a window.
class World {
 public:
  static constexpr float stepLength = 1 / 30.f;
  static constexpr int frameRate = 30;

  World();
  ~World();
  World(const World&) = delete;
  static World& Get();

  FrameClock clock;
  Object& Root() { return *root_; }

  // One frame: steps and contacts, started, frame, routines, tweens, late frame, drawing, end-of-frame waits,
  // destructions, scene loads.
  void Tick(float delta = stepLength);

  void Destroy(Ref<Object> object, float after = 0);
  // A copy with the same components and fields. References inside the tree point into the copy; listeners
  // added at run time stay behind.
  Object& Clone(const Object& source, Object& parent);

  // The one T of this world, made on first use.
  template <class T>
  T& Part() {
    static const size_t index = NextPart();
    if (index >= parts_.size()) parts_.resize(index + 1);
    if (!parts_[index]) parts_[index] = std::make_unique<T>();
    return static_cast<T&>(*parts_[index]);
  }

  size_t ObjectCount() const { return slots.all.size() - slots.spare.size(); }
  // Inactive trees that clones are made from.
  Object& Templates() { return *templates_; }

 private:
  friend class Object;
  friend class Component;
  friend class Loader;
  friend class Scenes;
  using Pairs = std::vector<std::pair<const Component*, Component*>>;
  static size_t NextPart();
  static void Guard(Component& component, void (Component::*hook)());
  static Component& Attach(Object& object, std::unique_ptr<Reflected> component);
  static Object& Hang(std::unique_ptr<Object> object, Object& parent);
  static std::unique_ptr<Object> Skeleton(const Object& from, Pairs& pairs, std::vector<uint32_t>& twinned);
  static void Gather(Object& object, std::vector<Object*>& objects, std::vector<Component*>& components);
  void Visit(int which, void (Component::*hook)());
  void DestroyDoomed();
  void CallParts(void (WorldPart::*function)());

  std::unique_ptr<Object> root_, templates_;
  std::vector<Component*> lists_[3];  // who overrides step, frame, late frame
  std::vector<Component*> starting_;  // who waits for started
  std::vector<std::pair<Ref<Object>, double>> doomed_;
  std::vector<std::unique_ptr<WorldPart>> parts_;
  float stepTime_ = 0;
};

// The clock of this frame.
inline const FrameClock& Now() { return World::Get().clock; }
inline void Destroy(Ref<Object> object, float after = 0) { World::Get().Destroy(object, after); }
inline Object& Clone(const Object& source, Object& parent) { return World::Get().Clone(source, parent); }
template <class T>
Ref<T> Clone(Ref<T> source, Object& parent) {  // the copy's component of that class
  return World::Get().Clone(source->object(), parent).template Find<T>();
}
void DestroyChildren(Object& object);  // detached at once, so that they no longer count

// Raised by one whenever something that the interface shows has changed.
inline uint64_t interfaceVersion = 1;

// A value that the interface shows: a change makes it be drawn anew.
template <class T>
class Drawn {
 public:
  Drawn() = default;
  Drawn(T value) : value_(std::move(value)) {}
  Drawn(const Drawn&) = default;
  Drawn& operator=(const Drawn& other) { return *this = other.value_; }
  Drawn& operator=(T value) {
    if (!(value == value_)) {
      value_ = std::move(value);
      ++interfaceVersion;
    }
    return *this;
  }
  operator const T&() const { return value_; }
  const T& operator*() const { return value_; }
  const T* operator->() const { return &value_; }
  friend bool operator==(const Drawn& a, const T& b) { return a.value_ == b; }

 private:
  T value_{};
};
template <class T>
void ReadField(Drawn<T>& to, const Json& json, const Reader& reader) {
  T value = *to;
  ReadField(value, json, reader);
  to = std::move(value);
}
template <class T>
void CopyField(Drawn<T>& to, const Drawn<T>& from) {
  T value;
  CopyField(value, *from);
  to = std::move(value);
}

template <class T>
Ref<T> Object::Find() const {
  if constexpr (std::derived_from<T, Component>) {
    return static_cast<T*>(Find(InfoOf<T>()).Get());
  } else {
    for (auto& component : components_)
      if (T* found = dynamic_cast<T*>(component.get())) return found;
    return nullptr;
  }
}
template <class T>
Ref<T> Object::FindBelow(bool inactiveToo) const {
  if (auto found = Find<T>()) return found;
  for (auto& child : children_)
    if (child->own_ || inactiveToo)
      if (auto found = child->FindBelow<T>(inactiveToo)) return found;
  return nullptr;
}
template <class T>
Ref<T> Object::FindAbove() const {
  for (auto* at = this; at; at = at->parent_)
    if (auto found = at->Find<T>()) return found;
  return nullptr;
}
template <class T>
void Object::CollectOwn(std::vector<Ref<T>>& into) const {
  for (auto& component : components_)
    if constexpr (std::derived_from<T, Component>) {
      if (component->Type().Is(InfoOf<T>())) into.push_back(static_cast<T*>(component.get()));
    } else if (T* found = dynamic_cast<T*>(component.get())) {
      into.push_back(found);
    }
}
template <class T>
std::vector<Ref<T>> Object::FindAll() const {
  std::vector<Ref<T>> found;
  CollectOwn(found);
  return found;
}
template <class T>
void Object::Collect(std::vector<Ref<T>>& into, bool inactiveToo) const {
  CollectOwn(into);
  for (auto& child : children_)
    if (child->own_ || inactiveToo) child->Collect(into, inactiveToo);
}
template <class T>
std::vector<Ref<T>> Object::FindAllBelow(bool inactiveToo) const {
  std::vector<Ref<T>> found;
  Collect(found, inactiveToo);
  return found;
}

}  // namespace engine
