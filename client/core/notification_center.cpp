/*
 * Passes a notification to the handlers of its number.
 */
#include "client/core/notification_center.h"

namespace VelGame {

UINotificationCenter& UINotificationCenter::Instance() {
  static UINotificationCenter instance;
  return instance;
}
void XNotificationCenterBase::PostNotification(int name, engine::Ref<engine::Entity> sender,
                                               const engine::Args& args) {
  // Looking up with find() instead of [] keeps a post from adding an empty entry for an unused
  // number.
  if (const auto found = events_.find(name); found != events_.end()) {
    const auto event = found->second;  // a handler may clear the table
    event(sender, args);
  }
}

}  // namespace VelGame
