// In-memory data tables: where all state of the game lives. Screens listen to the tables they show.
#pragma once
#include "client/core/event_type.h"
#include "engine/objects/object.h"

namespace VelGame {

// The values that travel with an event. Listeners test each one's exact type: arg.Get<int64_t>(1).
using GEventArg = engine::Args;

// The listeners of one table, called in the order in which they were added. An exception in one ends the
// raise and passes to whoever raised the event: the network client closes the connection on it.
class GameEvent {
 public:
  using Function = std::function<void(EEventType, const GEventArg&)>;

  void Add(engine::Ref<engine::Entity> owner, const engine::MethodKey& key, Function function) {
    listeners_.Add({owner, key, std::make_shared<Function>(std::move(function))});
  }
  void Remove(engine::Ref<engine::Entity> owner, const engine::MethodKey& key) {
    listeners_.Remove(owner, key);
  }
  void RemoveAll() { listeners_.Clear(); }
  size_t Count() const { return listeners_.Count(); }
  void Raise(EEventType type, const GEventArg& arg) const;

 private:
  engine::Listeners listeners_;
};

// Base of every data table: a component on an object of its own below "DataRoot", which outlives all scenes.
// It lives until Delete(); routines that it hosts end with it.
class MemTableBase : public engine::Component {
  COMPONENT(MemTableBase)
 public:
  static constexpr std::string_view rootMonoName = "DataRoot";

  // Always a new table, already initialised: whoever makes it keeps the reference.
  template <class T>
  static engine::Ref<T> CreateTable(std::string_view tableName) {
    T& table = DataRoot().AddChild(std::string(tableName)).template Add<T>();
    table.Init();
    return table;
  }
  virtual void Init() {}

  // For as long as the owner, a component or a service, lives: nothing needs to be removed at its end.
  template <class C>
  void AddListener(C* owner, void (C::*method)(EEventType, const GEventArg&)) {
    gEvent_.Add(owner, engine::KeyOf(method), Calling(owner, method));
  }
  template <class C>
  void RmListener(C* owner, void (C::*method)(EEventType, const GEventArg&)) {
    gEvent_.Remove(owner, engine::KeyOf(method));
  }
  // From now, which is usually its OnEnabled(), until the owner is disabled. A second call adds nothing.
  template <class C>
  void ListenWhileEnabled(C* owner, void (C::*method)(EEventType, const GEventArg&)) {
    Listen(*owner, engine::KeyOf(method), Calling(owner, method));
  }
  // The same for a screen that only draws itself anew on these events.
  template <class C>
  void ListenWhileEnabled(C* owner, void (C::*method)(), std::vector<EEventType> types) {
    Listen(*owner, engine::KeyOf(method), [=](EEventType type, const GEventArg&) {
      if (std::ranges::count(types, type)) (owner->*method)();
    });
  }
  size_t ListenerCount() const { return gEvent_.Count(); }

  template <class... T>
  void SendEvent(EEventType type, T&&... values) {
    if (gEvent_.Count()) gEvent_.Raise(type, GEventArg(std::forward<T>(values)...));
  }

  // The table may still be read until the end of the frame.
  void Delete();

 private:
  template <class C>
  static GameEvent::Function Calling(C* owner, void (C::*method)(EEventType, const GEventArg&)) {
    return [owner, method](EEventType type, const GEventArg& arg) { (owner->*method)(type, arg); };
  }
  void Listen(engine::Component& owner, const engine::MethodKey& key, GameEvent::Function function);
  static engine::Object& DataRoot();
  GameEvent gEvent_;
};

// A list whose positions are the values of an enumeration. Reading beyond its end throws.
template <class T, class E>
class EnumList {
 public:
  void Add(T value) { all_.push_back(std::move(value)); }
  void Clear() { all_.clear(); }
  size_t Count() const { return all_.size(); }
  T& operator[](E index) { return all_.at(size_t(index)); }
  const T& operator[](E index) const { return all_.at(size_t(index)); }

 private:
  std::vector<T> all_;
};

}  // namespace VelGame
