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

  template <class C>
  void Add(C* owner, void (C::*method)(EEventType, const GEventArg&)) {
    listeners_.Add(
        {owner, engine::KeyOf(method),
         std::make_shared<Function>([owner, method](auto type, auto& arg) { (owner->*method)(type, arg); })});
  }
  template <class C>
  void Remove(C* owner, void (C::*method)(EEventType, const GEventArg&)) {
    listeners_.Remove(owner, engine::KeyOf(method));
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

  // owner is a component or a service; the listener is skipped once it is gone.
  template <class C>
  void AddListener(C* owner, void (C::*method)(EEventType, const GEventArg&)) {
    gEvent_.Add(owner, method);
  }
  template <class C>
  void RmListener(C* owner, void (C::*method)(EEventType, const GEventArg&)) {
    gEvent_.Remove(owner, method);
  }
  size_t ListenerCount() const { return gEvent_.Count(); }

  template <class... T>
  void SendEvent(EEventType type, T&&... values) {
    if (gEvent_.Count()) gEvent_.Raise(type, GEventArg(std::forward<T>(values)...));
  }

  // The table may still be read until the end of the frame.
  void Delete();

 private:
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
