/*
 * Loads the content once while listening to the log, and answers the distinct error lines heard.
 * Materials, data and templates come one by one, then the scenes are built asleep.
 */
#include "engine/scene/check_content.h"

#include "engine/objects/scene.h"
#include "engine/scene/material.h"
#include "engine/system/resources.h"

namespace engine {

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
    // This block ends the world before the receiver goes, so errors logged while it is torn down
    // are caught too.
    World world;
    each("materials", [](auto& path) { Material::Find(path); });
    each("data", [](auto& path) { LoadAsset(path, InfoOf<Asset>()); });
    each("templates", [](auto& path) { Template(path); });
    for (const std::string& name : Scenes::Names()) Scenes::BuildAsleep(name);
  }
  Log::RemoveReceiver(receiver);
  return errors;
}

}  // namespace engine
