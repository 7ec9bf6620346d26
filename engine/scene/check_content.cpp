#include "engine/scene/check_content.h"

#include "engine/objects/scene.h"
#include "engine/scene/material.h"
#include "engine/system/resources.h"

namespace engine {

// Below an inactive parent, so that nothing wakes.
static void BuildScene(const std::string& name) {
  const std::string path = "scenes/" + name + ".json";
  std::vector<std::string> errors;
  try {
    BuildObjects(Document(path, *Resources::Text(path)), World::Get().Templates(), errors);
  } catch (const JsonError& error) {
    errors.push_back(error.what());
  }
  for (auto& error : errors) Log::Error(error);
}

std::vector<std::string> CheckContent() {
  std::vector<std::string> errors;
  const int receiver = Log::AddReceiver([&](LogKind kind, const std::string& line) {
    const bool known = std::find(errors.begin(), errors.end(), line) != errors.end();
    if (kind == LogKind::error && !known) errors.push_back(line);  // a template's come again where it is used
  });
  const auto each = [](const std::string& folder, const std::function<void(const std::string&)>& check) {
    for (const std::string& path : Resources::List(folder))
      if (path.ends_with(".json")) check(path.substr(0, path.size() - 5));
  };
  {
    World world;
    each("materials", [](auto& path) { Material::Find(path); });
    each("data", [](auto& path) { LoadAsset(path, InfoOf<Asset>()); });
    each("templates", [](auto& path) { Template(path); });
    each("scenes", BuildScene);
  }
  Log::RemoveReceiver(receiver);
  return errors;
}

}  // namespace engine
