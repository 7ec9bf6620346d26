// What the program may know of the machine it runs on, and the two things it asks of it. The first use asks
// the machine; a test writes other answers into the fields.
#pragma once
#include <functional>
#include <string>

namespace engine {

enum class Platform { android, iphone, other };

class Device {
 public:
  static Device& Get();

  std::string name;
  // Made once for each player of this machine and kept in the
  // data folder. Never log it: the server knows the player by it.
  std::string uniqueId;
  // In English, as in "English", "French", "Chinese",
  // "ChineseTraditional"; "Unknown" for one without a name here.
  std::string language;
  int memoryMegabytes = 0;
  Platform platform = Platform::other;

  // Shows a page in the machine's browser. Addresses that begin with anything but http:, https: or market:
  // are refused, since they come from the server.
  bool OpenWebAddress(const std::string& address);
  // Ends the program.
  void Exit(int status = 0) { exit(status); }

  std::function<bool(const std::string& address)> open;
  std::function<void(int status)> exit;

 private:
  Device();
};

}  // namespace engine
