// Special ways to paint an image, an effect or a model: a shader and the values set on it.
#pragma once
#include <variant>

#include "engine/objects/fields.h"

namespace engine {

// Shared by everything that wears it, so a change shows on all of them. Shaders are files
// content/shaders/<name>.glsl; the values are the uniforms that such a file declares. Needs no window.
class Material {
 public:
  using Value = std::variant<int, float, Vec4, std::vector<Vec4>>;

  Material() = default;
  explicit Material(std::string shader) { SetShader(std::move(shader)); }
  // The shared one that content/materials/<name>.json describes; none, logged, when there is no such file.
  static std::shared_ptr<Material> Find(std::string_view name);

  const std::string& Shader() const { return shader_; }
  const std::string& ShaderText() const { return text_; }
  void SetShader(std::string name);

  // Whether the shader asks for a value of that name. Setting one that it lacks has no effect.
  bool Has(std::string_view name) const { return !TypeOf(name).empty(); }
  void Set(std::string_view name, Value value);
  void Set(std::string_view name, Colour colour) { Set(name, Vec4(colour.r, colour.g, colour.b, colour.a)); }
  Colour GetColour(std::string_view name) const;  // white when it was never set
  const std::map<std::string, Value, std::less<>>& Values() const { return values_; }

 private:
  std::string_view TypeOf(std::string_view name) const;  // as the shader declares it
  std::string shader_, text_;
  std::map<std::string, Value, std::less<>> values_;
};

// In content: the name of a file below content/materials.
void ReadField(std::shared_ptr<Material>& to, const Json& json, const Reader& reader);

}  // namespace engine
