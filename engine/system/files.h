// Files of the player, and where they live. Paths are plain UTF-8. Whatever fails is logged with what to do
// about it; the return value tells the caller.
#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Files {
 public:
  enum class Access { everyone, ownerOnly };

  // The folder for everything this program keeps. By default one named like the program, below the user's
  // data folder ($XDG_DATA_HOME, or ~/.local/share).
  static const std::string& DataFolder();
  static void SetDataFolder(std::string folder);

  static bool Exists(const std::string& path);
  // None when there is no such file (that alone is no failure and not logged) or it can't be read.
  static std::optional<std::string> Read(const std::string& path);
  // Written beside and then renamed: after a crash the file holds either the old contents or the new, whole.
  // Makes the folders that are missing.
  static bool WriteSafely(const std::string& path, std::string_view contents,
                          Access access = Access::everyone);
  static bool Append(const std::string& path, std::string_view contents);
  // True when the file is gone, also when it never was there.
  static bool Delete(const std::string& path);
  // The names in a folder, sorted; none when there is no such folder.
  static std::vector<std::string> List(const std::string& folder);
};

}  // namespace engine
