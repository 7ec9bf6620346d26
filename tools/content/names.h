// The names that code and content write as plain text, and that no compiler checks.
#pragma once
#include <filesystem>
#include <string>
#include <vector>

namespace content {

// What is wrong in the sources, content and tables below this folder, each with file and line:
//   - a key "TEXT_..." that no sheet has; of one that the code puts together, the beginning must fit a key
//   - a name "Dlg..." that no object of any scene bears
//   - a dialog that stands in two lists, where the second would be read on top of the first
std::vector<std::string> CheckNames(const std::filesystem::path& project);

}  // namespace content
