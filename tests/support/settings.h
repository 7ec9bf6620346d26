// What the environment says to the tests.
#pragma once
#include <cstdint>
#include <cstdlib>
#include <string>

namespace VelGame {

inline std::string Setting(const char* name, const char* otherwise = "") {
  const char* value = std::getenv(name);
  return value ? value : otherwise;
}

inline uint32_t TestSeed() { return uint32_t(std::stoul(Setting("SEED", "1"))); }

}  // namespace VelGame
