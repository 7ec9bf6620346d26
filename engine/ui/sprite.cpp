/*
 * Reads the list of pictures once, when the first lookup or count is asked for, and answers from
 * memory after that. Pictures are found by their path. A path that isn't in the list gives null
 * and is logged only the first time.
 */
#include "engine/ui/sprite.h"

#include <set>
#include <sstream>

#include "engine/system/log.h"
#include "engine/system/resources.h"

namespace engine {

namespace {

struct SpriteIndex {
  std::map<std::string, Sprite, std::less<>> all;
  std::set<std::string, std::less<>> missing;  // reported already
  int pages = 0;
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
      Sprite sprite;
      words >> sprite.page >> sprite.uvMin.x >> sprite.uvMin.y >> sprite.uvMax.x >> sprite.uvMax.y >>
          sprite.size.x >> sprite.size.y >> sprite.border.x >> sprite.border.y >> sprite.border.z >>
          sprite.border.w >> std::ws;
      std::getline(words, sprite.path);
      // Pages count from 0, so their number is the highest page plus one: pictures on pages 0 and
      // 2 give 3.
      read.pages = std::max(read.pages, sprite.page + 1);
      // The key needs its own copy, as the sprite is moved in the same call. If a path comes
      // twice, the first line wins.
      auto path = sprite.path;
      read.all.emplace(std::move(path), std::move(sprite));
    }
    return read;
  }();
  return index;
}

}  // namespace

const Sprite* Sprites::Find(std::string_view path) {
  auto& index = PictureIndex();
  // Nothing leaves the map after loading, so the pointer stays good as long as the index does.
  if (const auto found = index.all.find(path); found != index.all.end()) return &found->second;
  if (index.missing.emplace(path).second)
    Log::Error("No picture '" + std::string(path) + "': content/pictures has no such .svg or .png file.");
  return nullptr;
}

bool Sprites::Has(std::string_view path) { return PictureIndex().all.contains(path); }
int Sprites::PageCount() { return PictureIndex().pages; }

}  // namespace engine
