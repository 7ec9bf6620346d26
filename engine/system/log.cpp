/*
 * Sends each line to the receivers, or to standard error while there are none. Write copies the
 * list under the lock and calls the copies after releasing it, so a receiver may itself log, or
 * add and remove receivers, without a deadlock.
 */
#include "engine/system/log.h"

#include <cstdio>
#include <map>
#include <mutex>

namespace engine {

bool Log::enabled = true;

namespace {
struct Receivers {
  std::mutex lock;
  std::map<int, Log::Receiver> all;
  int last = 0;
};
Receivers& LogReceivers() {
  static Receivers& receivers = *new Receivers;  // lines may still come while statics are destroyed
  return receivers;
}
}  // namespace

void Log::Write(LogKind kind, std::string line) {
  if (!enabled && kind != LogKind::error) return;
  auto& receivers = LogReceivers();
  std::map<int, Receiver> now;
  {
    // A receiver in the copy may still be called after another thread has removed it.
    std::lock_guard hold(receivers.lock);
    now = receivers.all;
  }
  if (now.empty()) {
    static const char* const names[] = {"", "warning: ", "error: "};
    std::fprintf(stderr, "%s%s\n", names[int(kind)], line.c_str());
  }
  for (auto& [id, receiver] : now) receiver(kind, line);
}

void Log::Caught(std::string_view where) {
  try {
    // Throws the current exception again to learn its type. Outside a catch block this would end
    // the program.
    throw;
  } catch (const std::exception& e) {
    Error(std::string(where) + ": " + e.what());
  } catch (...) {
    Error(std::string(where) + ": unknown exception");
  }
}

int Log::AddReceiver(Receiver receiver) {
  auto& receivers = LogReceivers();
  std::lock_guard hold(receivers.lock);
  receivers.all.emplace(++receivers.last, std::move(receiver));
  return receivers.last;
}

void Log::RemoveReceiver(int id) {
  auto& receivers = LogReceivers();
  std::lock_guard hold(receivers.lock);
  receivers.all.erase(id);
}

}  // namespace engine
