// How much the pictures of a scene may cost.
#pragma once
#include "engine/scene/material.h"
#include "engine/ui/graphic.h"

namespace VelGame {

// Materials that are switched together.
class MaterialCfg : public engine::Asset {
  ASSET(MaterialCfg)
 public:
  std::vector<std::shared_ptr<engine::Material>> materials;

  void SetShader(const std::string& shaderPath) const;
  void SetA(float a) const;  // of those that have a tint
};

// Sits on the root of each scene with dragons and sets the level there: 0 for everything, 1 for slower
// devices. The player's choice wins over the automatic one for ever.
class QualityController : public engine::Component {
  COMPONENT(QualityController)
 public:
  engine::Data<MaterialCfg> sceneMaterial;
  int32_t qualityIndex = 0;  // at the scene's start

  void SetQualityIndex(int32_t index);      // by the player
  void SetAutoQualityIndex(int32_t index);  // by the frame rate
  static int32_t GetQualityIndex();

 protected:
  void OnStarted() override;

 private:
  int32_t Apply(int32_t index) const;
};

}  // namespace VelGame
