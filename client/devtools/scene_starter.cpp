/*
 * Builds a sleeping copy of the wanted scene to learn its name and needs, then loads it directly
 * or by way of the title scene.
 */
#include "client/devtools/scene_starter.h"

#include "client/startup/game_loading_scene.h"
#include "engine/objects/scene.h"

namespace VelGame {

bool StartInScene(const std::string& name) {
  const auto sample = engine::Scenes::BuildAsleep(name);
  if (!sample) return false;
  const std::string loadedAs = sample->name;  // a variant bears the name of its scene
  const bool needsLogin = loadedAs == "GamePlayScene" || sample->Find<AfterLogin>();
  engine::World::Get().Destroy(sample);

  auto& scenes = engine::Scenes::Get();
  // Must precede the load: after a login, nextScene holds the original name, and this turns it
  // into the variant.
  scenes.Redirect(loadedAs, name);
  scenes.Load(needsLogin ? "GameMainScene" : name);
  if (needsLogin) GameLoadingScene::nextScene = loadedAs;
  return true;
}

void BringsVariant::OnCreated() { engine::Scenes::Get().Redirect(scene, variant); }

void AfterLogin::OnStarted() {
  // Skipped when that scene is already there, so it isn't loaded twice.
  if (!alongWith.empty() && !engine::Scenes::Get().Find(alongWith))
    engine::Scenes::Get().LoadAdditive(alongWith);
}

FIELDS(AfterLogin, alongWith)
FIELDS(BringsVariant, scene, variant)

}  // namespace VelGame
