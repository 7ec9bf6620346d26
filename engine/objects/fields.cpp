/*
 * Turns JSON into objects and copies their fields, guided by the tables that classes enroll.
 * Make() picks a class by its name in content and constructs it; Fill() then writes each value at
 * its field's offset through the reader function of the field's type. CopyFields() walks the same
 * tables to clone. Values that don't fit are reported through the Reader and loading goes on, so
 * one pass can gather many errors.
 */
#include "engine/objects/fields.h"

#include "engine/objects/object.h"

namespace engine {

std::map<std::string_view, ClassFunction>& Classes() {
  static auto& all = *new std::map<std::string_view, ClassFunction>;
  return all;
}
// False when the name is taken; the first class then keeps it.
bool Enroll(std::string_view name, ClassFunction info) { return Classes().emplace(name, info).second; }

// Ends the chain of bases for assets. It has no make function, so it must not be enrolled: Make()
// would call a null pointer.
const ClassInfo& Asset::ClassInfo_() {
  static const ClassInfo info{"Asset", nullptr, nullptr, 0, {}};
  return info;
}

// The range must match the one in NamesOf(), as values are counted, not read: the first entry is
// -8, the ninth is 0. "Camp::fire" yields "fire"; "(Camp)2" leaves "2", which is skipped but still
// counted. The names point into the given text, which therefore has to outlive them.
EnumNames SplitNames(std::string_view spelled) {  // "... V = <Camp::none, Camp::fire, (Camp)2, ...>"
  EnumNames found;
  spelled = spelled.substr(spelled.find("V = ") + 5);
  for (int value = -8; value < 120; ++value) {
    const auto stop = spelled.find_first_of(",>}");
    const auto one = spelled.substr(0, stop);
    const auto name = one.substr(one.find_last_of(":)") + 1);  // behind a ")" there is only a number: no name
    if (!name.empty() && isalpha(static_cast<unsigned char>(name[0]))) found.emplace_back(name, value);
    spelled = spelled.substr(std::min(spelled.size(), stop + 2));
  }
  return found;
}
std::optional<int> PickName(const EnumNames& names, const Json& json, const Reader& reader) {
  std::string known;
  for (auto& [name, value] : names) {
    if (name == json.value) return value;
    known += (known.empty() ? "" : ", ") + std::string(name);
  }
  reader.Complain(json, "'" + std::string(json.value) + "' is none of " + known);
  return {};
}

void ReadField(bool& to, const Json& json, const Reader& reader) {
  if (json.kind != Json::truth) return reader.Complain(json, "expected true or false");
  to = json.value == "true";
}
void ReadField(std::string& to, const Json& json, const Reader& reader) {
  if (json.kind != Json::text) return reader.Complain(json, "expected a text");
  to = json.value;
}

// Writes to floats that lie one behind the other from `to` on. A shorter list leaves the rest
// alone: [1, 2] for a Vec3 keeps its z.
static void ReadNumbers(float* to, size_t least, size_t most, const Json& json, const Reader& reader) {
  const size_t count = json.Count();
  if (json.kind != Json::list || count < least || count > most)
    return reader.Complain(json, "expected a list of " + std::to_string(most) + " numbers");
  for (auto& number : json) ReadField(*to++, number, reader);
}
void ReadField(Vec2& to, const Json& json, const Reader& reader) { ReadNumbers(&to.x, 2, 2, json, reader); }
void ReadField(Vec3& to, const Json& json, const Reader& reader) { ReadNumbers(&to.x, 2, 3, json, reader); }
void ReadField(Vec4& to, const Json& json, const Reader& reader) { ReadNumbers(&to.x, 4, 4, json, reader); }
std::optional<Colour> ReadColour(std::string_view text) {
  uint32_t value = 0;
  const char* end = text.data() + text.size();
  if ((text.size() != 7 && text.size() != 9) || text[0] != '#' ||
      std::from_chars(text.data() + 1, end, value, 16).ptr != end)
    return {};
  // Without alpha the colour is opaque: "#FFCC00" becomes 0xFFCC00FF, thus 1, 0.8, 0, 1.
  if (text.size() == 7) value = value << 8 | 255;
  const auto part = [&](int shift) { return float(value >> shift & 255) / 255; };
  return Colour{part(24), part(16), part(8), part(0)};
}
void ReadField(Colour& to, const Json& json, const Reader& reader) {
  const auto colour = ReadColour(json.value);
  if (!colour) return reader.Complain(json, "expected a colour like \"#FFCC00\"");
  to = *colour;
}

// Only constructs; the values under the key are left to the caller. The base is checked first, so
// a result can be cast to it. Null after any complaint.
std::unique_ptr<Reflected> Make(const Json& named, const ClassInfo& base, const Reader& reader) {
  const auto known = Classes().find(named.key);
  if (known == Classes().end()) {
    reader.Complain(named, "unknown class '" + std::string(named.key) + "'");
  } else if (!known->second().Is(base)) {
    reader.Complain(named, std::string(named.key) + " is no " + std::string(base.name));
  } else if (auto made = known->second().make()) {
    return made;
  } else {
    reader.Complain(named, std::string(named.key) + " is only a base class: name one that derives from it");
  }
  return nullptr;
}

void Fill(Reflected& it, const Json& json, const Reader& reader) {
  const ClassInfo& type = it.Type();
  const auto read = [&](const Field& field, const Json& value) {
    // Offsets count from the Reflected part, not from the start of the derived class.
    field.type->read(reinterpret_cast<char*>(&it) + field.offset, value, reader);
  };
  if (json.kind != Json::record) {  // short form: a bare value is the class's first field
    if (type.fields.empty() || !type.fields[0].type)
      return reader.Complain(json, std::string(type.name) + " has no field for a bare value");
    return read(type.fields[0], json);
  }
  for (auto& value : json) {
    // Find() looks in the class before its bases, so a derived field hides one of the same name.
    // Fields that content leaves out keep their values.
    const Field* field = type.Find(value.key);
    if (field && field->type)
      read(*field, value);
    else
      reader.Complain(value, std::string(type.name) + " has no field '" + std::string(value.key) + "'");
  }
}

// `to` must be of the class of `from` or derived from it, since the offsets come from there.
// Members not named in FIELDS are not copied; references follow their twins.
void CopyFields(Reflected& to, const Reflected& from) {
  for (auto* type = &from.Type(); type; type = type->base)
    for (auto& field : type->fields)
      if (field.type)
        field.type->copy(reinterpret_cast<char*>(&to) + field.offset,
                         reinterpret_cast<const char*>(&from) + field.offset);
  // The name is no field in the table, so it is carried over by hand.
  if (auto* asset = dynamic_cast<Asset*>(&to)) asset->assetName = static_cast<const Asset&>(from).assetName;
}

// The header declares these same types extern; their code is generated here once.
#define ENGINE_MAKE_FIELD(T) template const FieldType& FieldTypeOf<T>();
ENGINE_COMMON_FIELDS(ENGINE_MAKE_FIELD)

}  // namespace engine
