// Reads all scenes, templates and data assets and says what is wrong with them.
#include <cstdio>

#include "engine/scene/check_content.h"

int main() {
  const auto errors = engine::CheckContent();
  for (auto& error : errors) std::printf("%s\n", error.c_str());
  std::printf("%s\n", errors.empty() ? "All content is in order." : "Correct these lines.");
  return errors.empty() ? 0 : 1;
}
