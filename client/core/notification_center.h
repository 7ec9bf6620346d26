// Notifications between screens that don't know each other, by number.
#pragma once
#include "engine/objects/object.h"

namespace VelGame {

// Handlers are called at once, in the order in which they were added. A table's own events go through the
// table.
class XNotificationCenterBase {
 public:
  using Handler = std::function<void(engine::Ref<engine::Entity> sender, const engine::Args& args)>;

  template <class C>
  void AddEventHandler(int name, C* owner,
                       void (C::*method)(engine::Ref<engine::Entity>, const engine::Args&)) {
    events_[name].Add(owner, method);
  }
  template <class C>
  void RemoveEventHandler(int name, C* owner,
                          void (C::*method)(engine::Ref<engine::Entity>, const engine::Args&)) {
    events_[name].Remove(owner, method);
  }
  void PostNotification(int name, engine::Ref<engine::Entity> sender = {}, const engine::Args& args = {});

 protected:
  std::map<int, engine::Event<engine::Ref<engine::Entity>, const engine::Args&>> events_;
};

// The one that the screens use.
class UINotificationCenter : public XNotificationCenterBase {
 public:
  static UINotificationCenter& Instance();
  void ClearTable() { events_.clear(); }
};

}  // namespace VelGame
