/*
 * Applies a quality level to the display and the scene's materials, and saves it. At the start the
 * level under "QualityIndex" is taken if there is one, otherwise that under "AutoQualityIndex".
 * Both setters go through Apply() and store the level it returns.
 */
#include "client/core/quality_controller.h"

#include "engine/scene/display.h"
#include "engine/system/preferences.h"
#include "engine/system/text_format.h"

namespace VelGame {

void MaterialCfg::SetShader(const std::string& shaderPath) const {
  for (auto& material : materials)
    if (material) material->SetShader(shaderPath);
}
void MaterialCfg::SetA(float a) const {
  for (auto& material : materials)
    if (material && material->Has("_TintColor"))
      material->Set("_TintColor", material->GetColour("_TintColor").WithAlpha(a));
}

void QualityController::OnStarted() {
  // Has() is needed because a stored 0 is a real choice and must not look like none.
  if (engine::Preferences::Has("QualityIndex"))
    SetQualityIndex(qualityIndex = engine::Preferences::GetInt("QualityIndex"));
  else
    SetAutoQualityIndex(qualityIndex = engine::Preferences::GetInt("AutoQualityIndex"));
}
int32_t QualityController::Apply(int32_t index) const {
  static constexpr const char* shaders[] = {"Standard", "Unlit/Texture"};
  // Keeps the index within shaders: 5 becomes 1 and -2 becomes 0. The clamped value is returned so
  // that the preferences hold a usable level.
  index = std::clamp(index, 0, 1);
  engine::Display::quality = index;
  if (sceneMaterial) sceneMaterial->SetShader(shaders[index]);
  return index;
}
void QualityController::SetQualityIndex(int32_t index) {
  engine::Preferences::SetInt("QualityIndex", Apply(index));
}
void QualityController::SetAutoQualityIndex(int32_t index) {
  engine::Preferences::SetInt("AutoQualityIndex", Apply(index));
  engine::Log::Info(engine::Format("AutoQuality Change:{0}", index));
}
int32_t QualityController::GetQualityIndex() { return engine::Display::quality; }

FIELDS(MaterialCfg, materials)
FIELDS(QualityController, sceneMaterial)

}  // namespace VelGame
