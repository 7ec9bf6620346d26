/*
 * Reads dragon and skin descriptions from JSON into maps by name. ReadDragons lays a record's kind
 * down first and the record itself over it, both through Fill, then checks the collected keys;
 * ReadSkins turns written colours into fractions. A broken rule ends the whole reading with an
 * exception, so callers never get half a map. Dragon's two lookups supply a fallback for keys that
 * were not given.
 */
#include <algorithm>
#include <fstream>
#include <iterator>

#include "engine/objects/json.h"
#include "tools/dragons/dragon.h"

namespace dragons {

using engine::Document;
using engine::Json;

namespace {

Document Open(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  if (!file) throw std::runtime_error("can't read " + path);
  return Document(path, std::string(std::istreambuf_iterator<char>(file), {}));
}

[[noreturn]] void Fail(const Document& file, const Json& at, const std::string& what) {
  throw std::runtime_error(file.Name() + ":" + std::to_string(at.line) + ": " + what);
}

// Fields that are already there are replaced; extras add up.
void Fill(Dragon& dragon, const Document& file, const Json& record) {
  if (record.kind != Json::record) Fail(file, record, "a dragon must be a record in { }");
  for (auto& field : record) {
    std::string key(field.key);
    if (field.kind == Json::number) {
      dragon.numbers[key] = std::stof(std::string(field.value));
    } else if (field.kind == Json::text) {
      dragon.words[key] = field.value;
    } else if (field.kind == Json::list && key == "extras") {
      // Fill runs twice for a dragon with a kind, so the kind's extras come first and the dragon's
      // own follow them.
      for (auto& extra : field) dragon.extras.emplace_back(extra.value);
    } else {
      Fail(file, field, key + " must be a number or a word");
    }
  }
}

// Every number and word that the makers ask for; anything else is a slip of the pen.
const char* const knownKeys[] = {
    "kind",      "head",       "headWidth", "headUp", "headForward", "snout",     "snoutWidth", "jaw",
    "neck",      "girth",      "length",    "chest",  "tail",        "tailGirth", "tailLift",   "legs",
    "arms",      "eyes",       "eyeSpread", "blush",  "anger",       "wing",      "horn",       "ear",
    "crestSize", "crestCount", "tipSize",   "horns",  "ears",        "crest",     "wings",      "tailTip",
    "mouth",     "marks",      "size",      "span",   "whole"};

}  // namespace

float Dragon::Number(const std::string& key, float otherwise) const {
  auto found = numbers.find(key);
  return found == numbers.end() ? otherwise : found->second;
}

std::string Dragon::Word(const std::string& key) const {
  auto found = words.find(key);
  // Callers can't tell a missing word from a written "none".
  return found == words.end() ? "none" : found->second;
}

std::map<std::string, Dragon> ReadDragons(const std::string& path) {
  auto file = Open(path);
  auto *kinds = file.Root().Find("kinds"), *all = file.Root().Find("dragons");
  if (!kinds || !all) Fail(file, file.Root(), "there must be \"kinds\" and \"dragons\"");
  std::map<std::string, Dragon> dragons;
  for (auto& record : *all) {
    Dragon dragon;
    dragon.name = record.key;
    // Kinds go one level deep: a "kind" inside the kind's own record is stored as a word but not
    // followed.
    if (auto* kind = record.Find("kind")) {
      auto* base = kinds->Find(kind->value);
      if (!base) Fail(file, *kind, "no kind called \"" + std::string(kind->value) + "\"");
      Fill(dragon, file, *base);
    }
    Fill(dragon, file, record);
    // Checking after the merge also catches a bad key from the kind, though the line reported is
    // the dragon's. Extras aren't checked.
    auto check = [&](auto& fields) {
      for (auto& [key, value] : fields)
        if (std::find(std::begin(knownKeys), std::end(knownKeys), key) == std::end(knownKeys))
          Fail(file, record, dragon.name + " has an unknown \"" + key + "\"");
    };
    check(dragon.numbers);
    check(dragon.words);
    // A later dragon of the same name replaces the earlier one.
    dragons[dragon.name] = std::move(dragon);
  }
  return dragons;
}

std::map<std::string, Skin> ReadSkins(const std::string& path) {
  auto file = Open(path);
  std::map<std::string, Skin> skins;
  for (auto& record : file.Root()) {
    Skin skin;
    // This count also keeps `i` below within the skin. The order in the file decides which slot a
    // colour fills.
    if (record.Count() != skin.size()) Fail(file, record, "a skin has 7 colours");
    size_t i = 0;
    for (auto& colour : record) {
      std::string text(colour.value);
      if (text.size() != 7 || text[0] != '#' ||
          text.find_first_not_of("0123456789abcdefABCDEF", 1) != text.npos)
        Fail(file, colour, "a colour is written \"#RRGGBB\"");
      auto value = std::stoul(text.substr(1), nullptr, 16);
      // "#FF8000" splits into 255, 128 and 0, which become 1, about 0.5 and 0. The shifts bind
      // tighter than the &.
      skin[i++] = Vec3(value >> 16 & 255, value >> 8 & 255, value & 255) / 255.0f;
    }
    skins[std::string(record.key)] = skin;
  }
  return skins;
}

}  // namespace dragons
