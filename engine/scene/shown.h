// What is there to be drawn.
#pragma once
#include "engine/objects/object.h"

namespace engine {

// The enabled components of one class, in the order in which they were enabled, so that drawing never
// searches the tree. The class calls Add when it is enabled and Remove when it is disabled.
template <class T>
class Shown : public WorldPart {
 public:
  static const std::vector<Ref<T>>& All() { return List(); }
  static void Add(T& component) { List().push_back(&component); }
  static void Remove(T& component) { std::erase(List(), Ref<T>(&component)); }

 private:
  static std::vector<Ref<T>>& List() { return World::Get().Part<Shown>().all_; }
  std::vector<Ref<T>> all_;
};

}  // namespace engine
