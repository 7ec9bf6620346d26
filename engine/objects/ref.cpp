/*
 * Gives each entity a slot while it lives and names classes for error texts; a destroyed entity's
 * slot goes to a later one.
 */
#include "engine/objects/ref.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>

namespace engine {

Entity::Entity() {
  if (slots.spare.empty()) {
    slot_ = uint32_t(slots.all.size());
    slots.all.push_back({});
  } else {
    slot_ = slots.spare.back();
    slots.spare.pop_back();
  }
  slots.all[slot_].target = this;
}

Entity::~Entity() {
  Slot& slot = slots.all[slot_];
  // The raised generation turns the Refs taken so far into none, even after the slot is reused.
  slot = {nullptr, slot.generation + 1, 0};
  slots.spare.push_back(slot_);
}

void ThrowNone(const std::type_info& type) {
  throw NoneError("use of a reference that is none: " + ClassNameOf(type));
}

std::string ClassNameOf(const std::type_info& type) {
  const std::unique_ptr<char, decltype(&std::free)> name(
      abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), &std::free);
  return name ? name.get() : type.name();
}

}  // namespace engine
