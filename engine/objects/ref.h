// Checked references. A Ref is eight plain bytes, a slot and its generation: once its target is destroyed it
// reads as none, wherever it is kept. Nobody keeps a raw pointer to an object or a component.
#pragma once
#include <concepts>
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <string>
#include <typeinfo>
#include <vector>

namespace engine {

struct ClassInfo;

// Anything that has a field table.
class Reflected {
 public:
  virtual ~Reflected() = default;
  virtual const ClassInfo& Type() const = 0;
};

class Entity;

struct Slot {
  Entity* target = nullptr;
  uint32_t generation = 1;
  uint32_t twin = 0;  // while a tree is cloned: the slot of this one's copy
};
struct Slots {
  std::vector<Slot> all = std::vector<Slot>(1);
  std::vector<uint32_t> spare;
};
inline Slots& slots = *new Slots;  // never destroyed: references in statics outlive main

// Base of objects and components: what a Ref can point to.
class Entity : public Reflected {
 public:
  Entity();
  ~Entity() override;
  Entity(const Entity&) = delete;
  Entity& operator=(const Entity&) = delete;

  uint32_t SlotIndex() const { return slot_; }
  // A number that no other object or component of this process ever has.
  int64_t Id() const { return int64_t(slots.all[slot_].generation) << 32 | slot_; }

 private:
  uint32_t slot_;
};

// Thrown by the use of a reference that is none. It ends the callback that did so, not the game.
struct NoneError : std::runtime_error {
  using runtime_error::runtime_error;
};
[[noreturn]] void ThrowNone(const std::type_info& type);
std::string ClassNameOf(const std::type_info& type);  // as the code spells it, with its namespace

template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) {
    if constexpr (std::derived_from<T, Entity>) {
      if (target) Take(*target);
    } else if (target) {
      Take(dynamic_cast<const Entity&>(*target));
    }
  }
  template <class D>
    requires std::derived_from<D, T>
  Ref(D& target) {
    Take(target);
  }
  template <class D>
    requires(std::derived_from<D, T> && !std::same_as<D, T>)
  Ref(Ref<D> other) : slot_(other.slot_), generation_(other.generation_) {}

  // For use at once; never keep it.
  T* Get() const {
    const Slot& slot = slots.all[slot_];
    if (slot.generation != generation_) return nullptr;
    if constexpr (std::derived_from<T, Entity>)
      return static_cast<T*>(slot.target);
    else
      return dynamic_cast<T*>(slot.target);  // an interface
  }
  T* operator->() const {
    if (T* target = Get()) [[likely]]
      return target;
    ThrowNone(typeid(T));
  }
  T& operator*() const { return *operator->(); }
  explicit operator bool() const { return Get() != nullptr; }
  friend bool operator==(Ref a, Ref b) { return a.Get() == b.Get(); }  // two dead references are both none

  // For keys: stays the same when the target dies.
  uint64_t Identity() const { return uint64_t(generation_) << 32 | slot_; }

 private:
  template <class>
  friend class Ref;
  void Take(const Entity& target) {
    slot_ = target.SlotIndex();
    generation_ = slots.all[slot_].generation;
  }
  uint32_t slot_ = 0, generation_ = 0;  // slot 0 never has generation 0
};
template <class T>
Ref(T*) -> Ref<T>;

}  // namespace engine

template <class T>
struct std::hash<engine::Ref<T>> {
  size_t operator()(engine::Ref<T> ref) const { return std::hash<uint64_t>()(ref.Identity()); }
};
template <class T>
struct std::equal_to<engine::Ref<T>> {
  bool operator()(engine::Ref<T> a, engine::Ref<T> b) const { return a.Identity() == b.Identity(); }
};
template <class T>
struct std::less<engine::Ref<T>> {
  bool operator()(engine::Ref<T> a, engine::Ref<T> b) const { return a.Identity() < b.Identity(); }
};
