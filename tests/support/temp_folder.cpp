/*
 * Lets mkdtemp fill in the X's within path_ itself, and ignores errors on removal, since a
 * destructor mustn't throw.
 */
#include "tests/support/temp_folder.h"

#include <filesystem>

namespace VelGame {

TempFolder::TempFolder() : path_(std::filesystem::temp_directory_path() / "test-XXXXXX") {
  if (!mkdtemp(path_.data())) throw std::system_error(errno, std::generic_category(), path_);
}

TempFolder::~TempFolder() {
  std::error_code ignored;
  std::filesystem::remove_all(path_, ignored);
}

}  // namespace VelGame
