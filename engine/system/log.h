// The log. Every line goes to the receivers (standard error
// by default) while the switch is on; errors always do.
#pragma once
#include <functional>
#include <string>
#include <string_view>

namespace engine {

enum class LogKind { info, warning, error };

class Log {
 public:
  using Receiver = std::function<void(LogKind, const std::string& line)>;

  static void Info(std::string line) { Write(LogKind::info, std::move(line)); }
  static void Warning(std::string line) { Write(LogKind::warning, std::move(line)); }
  static void Error(std::string line) { Write(LogKind::error, std::move(line)); }
  static void Write(LogKind kind, std::string line);

  // Reports the exception that is being handled, with the place where it was caught.
  static void Caught(std::string_view where);

  // Off: only errors are written. Receivers are called on the thread that logged.
  static bool enabled;
  static int AddReceiver(Receiver receiver);
  static void RemoveReceiver(int id);
};

// Calls f and logs what it throws: the border of every call into the game.
template <class F>
bool Guarded(std::string_view where, F&& f) {
  try {
    f();
    return true;
  } catch (...) {
    Log::Caught(where);
    return false;
  }
}

}  // namespace engine
