/*
 * Reads materials from JSON and holds the values set on a shader. The shader's text decides what
 * may be set: Set and Has ask TypeOf, which searches that text for a declaration, so a shader must
 * be set before its values. Find keeps each material it has read, so all who name it share one.
 */
#include "engine/scene/material.h"

#include <charconv>

#include "engine/system/log.h"
#include "engine/system/resources.h"

namespace engine {

void Material::SetShader(std::string name) {
  if (name == shader_) return;
  shader_ = std::move(name);
  const auto text = Resources::Text("shaders/" + shader_ + ".glsl");
  if (!text) Log::Error("No shader '" + shader_ + "': content/shaders has no such .glsl file.");
  // Without a file the text is empty, so Has answers false and Set ignores everything. Values set
  // for an earlier shader stay.
  text_ = text.value_or("");
}

// A declaration reads "uniform vec4 _Item[16];".
std::string_view Material::TypeOf(std::string_view name) const {
  constexpr std::string_view start = "uniform ";
  const std::string_view text = text_;
  for (size_t at = 0; (at = text.find(start, at)) != text.npos;) {
    at += start.size();
    // Cut at ';' or '[': "uniform vec4 _Item[16];" leaves "vec4 _Item", which the space parts into
    // type and name.
    const std::string_view declaration = text.substr(at, text.find_first_of(";[", at) - at);
    const size_t space = declaration.find(' ');
    if (space != declaration.npos && declaration.substr(space + 1) == name)
      return declaration.substr(0, space);
  }
  return {};
}

void Material::Set(std::string_view name, Value value) {
  const std::string_view type = TypeOf(name);
  if (type.empty()) return;
  // A single number follows the declared type: 1 for a float becomes 1.0, 2.7 for an int becomes
  // 2. Vectors are kept as they come.
  if (const int* whole = std::get_if<int>(&value); whole && type == "float") value = float(*whole);
  if (const float* number = std::get_if<float>(&value); number && type == "int") value = int(*number);
  if (const auto found = values_.find(name); found != values_.end())
    found->second = std::move(value);
  else
    values_.emplace(name, std::move(value));
}

Colour Material::GetColour(std::string_view name) const {
  const auto found = values_.find(name);
  const auto* value = found == values_.end() ? nullptr : std::get_if<Vec4>(&found->second);
  return value ? Colour{value->r, value->g, value->b, value->a} : Colour{};
}

namespace {

// { "shader": "Effect/Tinted", "_TintColor": "#FF8800", "_Strength": 0.5 }
std::shared_ptr<Material> ReadMaterial(const std::string& name) {
  const std::string path = "materials/" + name + ".json";
  const auto text = Resources::Text(path);
  if (!text) {
    Log::Error("No material '" + name + "': there is no content/" + path);
    return nullptr;
  }
  const Document document("content/" + path, *text);
  std::vector<std::string> errors;
  const Reader reader{document, errors};
  auto material = std::make_shared<Material>();
  // The shader goes first, wherever it stands in the file: Has and Set below need its text.
  if (auto* shader = document.Root().Find("shader")) material->SetShader(std::string(shader->value));
  for (auto& entry : document.Root()) {
    if (entry.key == "shader") continue;
    if (!material->Has(entry.key))
      reader.Complain(entry, "the shader has no value '" + std::string(entry.key) + "'");
    if (entry.kind == Json::text) {
      Colour colour;
      ReadField(colour, entry, reader);
      material->Set(entry.key, colour);
    } else {
      float number = 0;
      ReadField(number, entry, reader);
      material->Set(entry.key, number);
    }
  }
  for (auto& error : errors) Log::Error(error);
  return material;
}

}  // namespace

std::shared_ptr<Material> Material::Find(std::string_view name) {
  static std::map<std::string, std::shared_ptr<Material>, std::less<>> known;
  if (const auto found = known.find(name); found != known.end()) return found->second;
  std::shared_ptr<Material> read;
  Guarded("content/materials", [&] { read = ReadMaterial(std::string(name)); });
  // A failure is kept as null too, so the file of a bad name is not tried again.
  return known[std::string(name)] = read;
}

void ReadField(std::shared_ptr<Material>& to, const Json& json, const Reader& reader) {
  std::string name;
  ReadField(name, json, reader);
  to = name.empty() ? nullptr : Material::Find(name);
  // An empty name means no material and is no error; only a name that finds nothing is.
  if (!to && !name.empty()) reader.Complain(json, "no material '" + name + "'");
}

}  // namespace engine
