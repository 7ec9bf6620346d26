// What the game reads and never writes: files by their path below the content
// folders. Read once and kept. Names come from tables and from the server, so
// a name that leads out of its folder is refused. Main thread only.
#pragma once
#include <optional>
#include <string>
#include <vector>

namespace engine {

class Resources {
 public:
  // The contents of a file, or none when there is none. The name may
  // do without its extension: "Config/item" finds Config/item.bytes.
  static std::optional<std::string> Bytes(const std::string& path);
  // The same without the mark that some editors put before the first letter.
  static std::optional<std::string> Text(const std::string& path);
  static bool Exists(const std::string& path);
  // Where the file lies, for libraries that open it themselves; none when there is no such file.
  static std::optional<std::string> Find(const std::string& path);

  // The files below a folder, in alphabetical order, each by its path from there.
  static std::vector<std::string> List(const std::string& folder);

  // Folders are searched from the last added to the first. At the start there are two: the content and what
  // is made from it at build time; the variables CONTENT_FOLDER and BAKED_FOLDER name others.
  static void AddRoot(std::string folder);
};

}  // namespace engine
