// Reads all scenes, templates and data assets, and the names in the code, and says what is wrong with them.
#include <cstdio>

#include "engine/scene/check_content.h"
#include "tools/content/names.h"

int main() {
  auto errors = engine::CheckContent();
  if (errors.empty()) errors = content::CheckNames(CONTENT_FOLDER "/..");  // a torn file would hide its names
  for (auto& error : errors) std::printf("%s\n", error.c_str());
  std::printf("%s\n", errors.empty() ? "All content is in order." : "Correct these lines.");
  return errors.empty() ? 0 : 1;
}
