// Long-lived services, the classes named ...System.
#pragma once
#include "engine/objects/object.h"

namespace VelGame {

// Owns the services of a world, so that each test begins with fresh ones.
class Services : public engine::WorldPart {
 public:
  ~Services() override {
    while (!all_.empty()) all_.pop_back();  // the last made goes first
  }
  void Keep(std::unique_ptr<engine::Entity> service) { all_.push_back(std::move(service)); }

 private:
  std::vector<std::unique_ptr<engine::Entity>> all_;
};

// Base of every service. The one instance is made on first use and lives as long as the program; its Init()
// runs once, with the instance already in place, so that what it calls may ask for the service again.
template <class T>
class Singleton : public engine::Entity {
 public:
  static T& Instance() {
    if (auto known = instance_.Get()) return *known;
    auto made = std::make_unique<T>();
    T& service = *made;
    instance_ = service;
    engine::World::Get().Part<Services>().Keep(std::move(made));
    service.Init();
    return service;
  }
  static bool Exists() { return bool(instance_); }

  virtual void Init() = 0;
  const engine::ClassInfo& Type() const override { return engine::Object::ClassInfo_(); }  // has no fields

 private:
  static inline engine::Ref<T> instance_;
};

}  // namespace VelGame
