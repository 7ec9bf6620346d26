/*
 * Finds content files by name below a list of root folders and keeps in memory what it found and
 * read. Find tries the roots from last to first, so the baked folder goes before the content
 * folder and a root from AddRoot before both. Bytes reads the file that Find names, and Text
 * builds on Bytes. Misses are remembered too: a file that appears later is not seen until AddRoot
 * clears the places.
 */
#include "engine/system/resources.h"

#include <cstdlib>
#include <filesystem>
#include <set>

#include "engine/system/files.h"
#include "engine/system/log.h"

namespace engine {

namespace {

struct ResourceCache {
  std::vector<std::string> roots;
  std::unordered_map<std::string, std::optional<std::string>>
      places;                                             // by name: the file, none = no such file
  std::unordered_map<std::string, std::string> contents;  // by file

  static ResourceCache& Get() {
    static ResourceCache& cache = *new ResourceCache;
    return cache;
  }

 private:
  ResourceCache() {
    const char* content = std::getenv("CONTENT_FOLDER");
    const char* baked = std::getenv("BAKED_FOLDER");
    // The environment goes before the folders that were compiled in.
    roots = {content ? content : CONTENT_FOLDER, baked ? baked : BAKED_FOLDER};
  }
};

bool StaysInside(const std::string& path) {
  const std::filesystem::path name(path);
  if (path.empty() || name.is_absolute() || path.find('\0') != path.npos) return false;
  // Compares whole parts of the path: "a/../b" is refused, "a..b" is not.
  return std::none_of(name.begin(), name.end(), [](const auto& part) { return part == ".."; });
}

std::optional<std::string> FindBelow(const std::string& root, const std::string& path) {
  const std::filesystem::path whole = std::filesystem::path(root) / path;
  std::error_code error;
  if (std::filesystem::is_regular_file(whole, error)) return whole.string();
  if (!std::filesystem::is_directory(whole.parent_path(), error)) return std::nullopt;
  // The last extension may be left off: "icons/star" finds star.png but not star.big.png. The
  // names are sorted, so star.jpg would win over star.png.
  const std::string start = whole.filename().string() + ".";
  for (const std::string& name : Files::List(whole.parent_path())) {
    if (name.starts_with(start) && name.find('.', start.size()) == name.npos) {
      return (whole.parent_path() / name).string();
    }
  }
  return std::nullopt;
}

}  // namespace

std::optional<std::string> Resources::Find(const std::string& path) {
  ResourceCache& cache = ResourceCache::Get();
  const auto known = cache.places.find(path);
  if (known != cache.places.end()) return known->second;
  std::optional<std::string> place;
  if (StaysInside(path)) {
    for (auto root = cache.roots.rbegin(); !place && root != cache.roots.rend(); ++root) {
      place = FindBelow(*root, path);
    }
  } else {
    Log::Error("Refused the resource name '" + path + "': give a path below the content folder");
  }
  // Refused names are kept as well, so each is logged once until the places are cleared.
  cache.places.emplace(path, place);
  return place;
}

std::optional<std::string> Resources::Bytes(const std::string& path) {
  const std::optional<std::string> place = Find(path);
  if (!place) return std::nullopt;
  // Kept by file, so "star" and "star.png" share one copy.
  auto& contents = ResourceCache::Get().contents;
  const auto known = contents.find(*place);
  if (known != contents.end()) return known->second;
  std::optional<std::string> read = Files::Read(*place);
  // A failed read is not kept, and the next call tries again.
  if (read) contents.emplace(*place, *read);
  return read;
}

std::optional<std::string> Resources::Text(const std::string& path) {
  std::optional<std::string> text = Bytes(path);
  // Drops the UTF-8 byte order mark from this copy; Bytes still returns it.
  if (text && text->starts_with("\xEF\xBB\xBF")) text->erase(0, 3);
  return text;
}

bool Resources::Exists(const std::string& path) { return Find(path).has_value(); }

std::vector<std::string> Resources::List(const std::string& folder) {
  // A file that several roots have is listed once, and the set sorts the names.
  std::set<std::string> found;
  for (auto& root : ResourceCache::Get().roots) {
    const std::filesystem::path top = std::filesystem::path(root) / folder;
    std::error_code error;
    for (auto& entry : std::filesystem::recursive_directory_iterator(top, error))
      if (entry.is_regular_file(error)) found.insert(entry.path().lexically_relative(top).string());
  }
  return {found.begin(), found.end()};
}

void Resources::AddRoot(std::string folder) {
  ResourceCache& cache = ResourceCache::Get();
  cache.roots.push_back(std::move(folder));
  // A new root may hide files found before or supply missing ones. The contents can stay, as they
  // belong to files and not to names.
  cache.places.clear();
}

}  // namespace engine
