#pragma once
#include <string>
#include <vector>

namespace engine {

// Reads every scene, template, data asset and material below the content folder without waking anything, and
// answers what is wrong with them, each with file and line.
std::vector<std::string> CheckContent();

}  // namespace engine
