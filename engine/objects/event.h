// Events call their listeners at once, in the order in which they were added, over the list as it stood at
// the start. Listeners whose owner is gone are skipped; an exception ends that one listener and is logged.
#pragma once
#include "engine/objects/fields.h"
#include "engine/system/log.h"

namespace engine {

struct Binding {  // made in content: "clicked": "Shop.Close" or { "Shop.Buy": 3 }
  Ref<Component> target;
  const Operation* operation;
  std::any constant;
};
void CallBound(const std::vector<Binding>& bound, const std::any& value);
void CopyBindings(std::vector<Binding>& to, const std::vector<Binding>& from);
void ReadBindings(std::vector<Binding>& to, const Json& json, const Reader& reader);

struct Listener {
  Ref<Entity> owner;
  MethodKey key;
  std::shared_ptr<void> call;
};

// A list that is copied before it changes while somebody walks it.
class Listeners {
 public:
  void Add(Listener listener);
  void Remove(Ref<Entity> owner, const MethodKey& key);  // the first such one
  void Clear() { all_.reset(); }
  size_t Count() const { return all_ ? all_->size() : 0; }
  std::shared_ptr<const std::vector<Listener>> Now() const { return all_; }

 private:
  std::vector<Listener>& Own();
  std::shared_ptr<std::vector<Listener>> all_;
};

template <class... A>
class Event {
 public:
  using Function = std::function<void(A...)>;

  void Add(Ref<Entity> owner, Function function, const MethodKey& key = {}) {
    runtime_.Add({owner, key, std::make_shared<Function>(std::move(function))});
  }
  template <class C, class... P>
  void Add(C* owner, void (C::*method)(P...)) {
    Add(
        Ref<Entity>(owner),
        [owner, method](A... args) {  // an owner that is gone is never called
          if constexpr (sizeof...(P) == 0)
            (owner->*method)();
          else
            (owner->*method)(args...);
        },
        KeyOf(method));
  }
  template <class C, class... P>
  void Remove(C* owner, void (C::*method)(P...)) {
    runtime_.Remove(owner, KeyOf(method));
  }
  void Remove(Ref<Entity> owner) { runtime_.Remove(owner, {}); }  // one that was added as a plain function
  void RemoveAll() { runtime_.Clear(); }                          // those bound in content stay
  size_t Count() const { return runtime_.Count() + bindings_.size(); }

  void operator()(A... args) const {
    const auto now = runtime_.Now();
    if (!bindings_.empty()) {
      if constexpr (sizeof...(A) == 1)
        CallBound(bindings_, std::any(args...));
      else
        CallBound(bindings_, {});
    }
    if (now)
      for (auto& listener : *now)
        if (listener.owner)
          Guarded("event", [&] { (*static_cast<const Function*>(listener.call.get()))(args...); });
  }

  std::vector<Binding> bindings_;

 private:
  Listeners runtime_;
};
template <class... A>
void CopyField(Event<A...>& to, const Event<A...>& from) {
  CopyBindings(to.bindings_, from.bindings_);
}
template <class... A>
void ReadField(Event<A...>& to, const Json& json, const Reader& reader) {
  ReadBindings(to.bindings_, json, reader);
}

// The typed list that a table's event carries. Get<T>(i) answers only for exactly T: listeners tell an
// int32_t from an int64_t, a bool from a number.
class Args {
 public:
  static constexpr size_t most = 6;

  Args() = default;
  template <class... T>
    requires(sizeof...(T) > 0 && sizeof...(T) <= most && !(std::same_as<std::remove_cvref_t<T>, Args> || ...))
  explicit Args(T&&... values) : all_{Wrap(std::forward<T>(values))...}, count_(sizeof...(T)) {}

  // None when there is no such item or it is of another type.
  template <class T>
  const T* Get(size_t i) const {
    static_assert(allowed<T>);
    return i < count_ ? std::any_cast<T>(&all_[i]) : nullptr;
  }
  size_t Count() const { return count_; }

 private:
  template <class T>
  static constexpr bool allowed =
      !std::is_arithmetic_v<T> || std::same_as<T, bool> || std::same_as<T, int32_t> ||
      std::same_as<T, int64_t> || std::same_as<T, float>;
  template <class T>
  static std::any Wrap(T&& value) {
    using V = std::decay_t<T>;
    if constexpr (std::same_as<V, const char*> || std::same_as<V, char*>) {
      return std::string(value);
    } else {
      static_assert(allowed<V>, "say int32_t, int64_t, float or bool: a listener tests the exact type");
      return std::forward<T>(value);
    }
  }
  std::array<std::any, most> all_;  // in place: a fight raises hundreds of events in a frame
  size_t count_ = 0;
};

extern template class Event<>;
extern template const FieldType& FieldTypeOf<Event<>>();

}  // namespace engine
