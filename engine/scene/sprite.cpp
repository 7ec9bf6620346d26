/*
 * Reads the list of pictures on first use and answers lookups by path or by number from it. Paths
 * that aren't found are remembered, so that Find logs each of them once.
 */
#include "engine/scene/sprite.h"

#include <deque>
#include <set>
#include <sstream>

#include "engine/system/log.h"
#include "engine/system/resources.h"

namespace engine {

namespace {

struct SpriteIndex {
  // A deque, because its elements stay put as it grows: byPath holds pointers to them and views of
  // their path strings.
  std::deque<Sprite> all;
  std::unordered_map<std::string_view, const Sprite*> byPath;
  std::set<std::string, std::less<>> missing;  // reported already
};

// One line a picture, as tools/pictures writes them; the path comes last, as it may hold spaces.
SpriteIndex& PictureIndex() {
  static SpriteIndex index = [] {
    SpriteIndex read;
    const auto text = Resources::Text("pictures.txt");
    if (!text) Log::Error("No pictures: build the target 'pictures'.");
    std::istringstream lines(text.value_or(""));
    for (std::string line; std::getline(lines, line);) {
      std::istringstream words(line);
      Sprite& sprite = read.all.emplace_back();
      // Taken after the sprite is added, so the first gets 1.
      sprite.number = uint16_t(read.all.size());
      PackedPicture& packed = sprite.packed;
      words >> packed.offset >> packed.length >> packed.width >> packed.height >> packed.opaque >>
          sprite.size.x >> sprite.size.y >> sprite.border.x >> sprite.border.y >> sprite.border.z >>
          sprite.border.w >> std::ws;
      std::getline(words, sprite.path);
      // The path must be complete by now, as the key only views it.
      read.byPath.emplace(sprite.path, &sprite);
    }
    return read;
  }();
  return index;
}

}  // namespace

const Sprite* Sprites::Find(std::string_view path) {
  auto& index = PictureIndex();
  if (const auto found = index.byPath.find(path); found != index.byPath.end()) return found->second;
  if (index.missing.emplace(path).second)
    Log::Error("No picture '" + std::string(path) + "': content/pictures has no such .svg or .png file.");
  return nullptr;
}

bool Sprites::Has(std::string_view path) { return PictureIndex().byPath.contains(path); }
size_t Sprites::Count() { return PictureIndex().all.size(); }
// The number must come from a sprite, from 1 to Count(); 0 would reach outside the list.
const Sprite& Sprites::Numbered(uint16_t number) { return PictureIndex().all[number - 1u]; }

}  // namespace engine
