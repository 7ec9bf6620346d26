// Small values that outlast the program: the player's settings and where
// he stands. They live in the file "preferences" of the data folder. Every
// change is written at once, so a crash loses nothing. Main thread only.
#pragma once
#include <cstdint>
#include <string>

namespace engine {

class Preferences {
 public:
  // The default is returned when the key is missing or holds a value of another type.
  static std::string GetText(const std::string& key, const std::string& byDefault = "");
  static int32_t GetInt(const std::string& key, int32_t byDefault = 0);
  static float GetFloat(const std::string& key, float byDefault = 0);

  static void SetText(const std::string& key, std::string value);
  static void SetInt(const std::string& key, int32_t value);
  static void SetFloat(const std::string& key, float value);

  static bool Has(const std::string& key);
  static void Delete(const std::string& key);
  static void DeleteAll();

  // True when everything is on the disk; tries again what could not be written before.
  static bool Save();
};

}  // namespace engine
