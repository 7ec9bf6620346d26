/*
 * Searches the project's sources and content for names of texts and dialogs written as plain
 * strings, and reports those that nothing answers to. CheckNames first gathers the known text keys
 * from the workbook and the object names from the scenes, then takes the files line by line. One
 * Checker serves all files, because a dialog may be listed twice in different ones. The files come
 * from a sorted set, so the faults keep the same order from run to run.
 */
#include "tools/content/names.h"

#include <cctype>
#include <fstream>
#include <iterator>
#include <set>

#include "engine/objects/scene.h"
#include "tools/tables/workbook.h"

namespace content {
namespace {

namespace fs = std::filesystem;
using Names = std::set<std::string, std::less<>>;

Names TextKeys(const fs::path& project) {
  tables::Workbook book;
  book.ReadSheets(project / "content/tables");
  Names keys;
  for (const auto& text : book.Get<Config::string_resource>().records()) keys.insert(text.name());
  return keys;
}

void AddNames(engine::Object& object, Names& names) {
  names.insert(object.name);
  for (size_t i = 0; i < object.ChildCount(); ++i) AddNames(*object.Child(i), names);
}

Names ObjectNames() {
  Names names;
  engine::World world;
  for (const std::string& scene : engine::Scenes::Names()) engine::Scenes::BuildAsleep(scene);
  AddNames(world.Templates(), names);
  return names;
}

std::set<fs::path> Files(const fs::path& project) {
  static const std::set<fs::path> kinds{".h", ".cpp", ".json", ".tsv"};
  std::set<fs::path> files;
  std::error_code missing;
  // With the error code, a folder that can't be opened gives an empty walk instead of an
  // exception.
  for (const char* folder : {"client", "platform", "server", "content"})
    for (const auto& file : fs::recursive_directory_iterator(project / folder, missing))
      if (kinds.contains(file.path().extension())) files.insert(file.path());
  return files;
}

// Calls back with each word that has this beginning and opens a quotation or a cell, and with what follows
// it.
void ForWords(std::string_view line, std::string_view beginning, const auto& found) {
  // In the line Get("TEXT_HP_" + n) the callback gets TEXT_HP_ and, as the rest, the closing
  // quotation mark with all that follows. A word at the very start of a line, or after any other
  // character, is passed over.
  for (size_t from = 0; (from = line.find(beginning, from)) != line.npos; ++from) {
    if (from == 0 || (line[from - 1] != '"' && line[from - 1] != '\t')) continue;
    size_t to = from;
    while (to < line.size() && (std::isalnum(static_cast<unsigned char>(line[to])) || line[to] == '_')) ++to;
    found(std::string(line.substr(from, to - from)), line.substr(to));
  }
}

class Checker {
 public:
  explicit Checker(const fs::path& project) : texts_(TextKeys(project)), objects_(ObjectNames()) {}

  void CheckFile(const fs::path& path, const std::string& name) {
    std::ifstream file(path);
    std::string line;
    for (int number = 1; std::getline(file, line); ++number) {
      // Must be set before the words are looked at, as Report puts it in front of each fault.
      place_ = name + ":" + std::to_string(number);
      ForWords(line, "TEXT_", [&](const std::string& key, std::string_view rest) { CheckText(key, rest); });
      ForWords(line, "Dlg", [&](const std::string& dialog, std::string_view rest) {
        if (rest.starts_with('.') && name.ends_with(".json")) return;  // a binding names a class
        // A dialog that is a key in a .json file isn't looked up among the objects. It counts as
        // listed only in a dialogs.json, and only if "template" stands on the same line.
        if (!rest.starts_with("\":") || !name.ends_with(".json"))
          CheckDialog(dialog);
        else if (name.ends_with("dialogs.json") && rest.find("\"template\"") != rest.npos)
          CheckListed(dialog);
      });
    }
  }

  std::vector<std::string> faults;

 private:
  void CheckText(const std::string& key, std::string_view rest) {
    const bool isBeginning = key.ends_with('_') || rest.starts_with('{') || rest.starts_with("\" +");
    // The first key not below the sought one is also the first that could begin with it, so one
    // look is enough: TEXT_HP_ finds TEXT_HP_MAX.
    const auto next = texts_.lower_bound(key);
    if (next == texts_.end() || !(isBeginning ? next->starts_with(key) : *next == key))
      Report("there is no text '" + key + (isBeginning ? "..." : "") + "' in content/tables/string_resource");
  }
  void CheckDialog(const std::string& dialog) {
    if (!objects_.contains(dialog))
      Report("no scene has a dialog '" + dialog + "': is it in its subject's dialogs.json?");
  }
  void CheckListed(const std::string& dialog) {
    // emplace leaves an existing entry alone, so the report names the place where the dialog was
    // listed first.
    if (const auto [first, isNew] = listed_.emplace(dialog, place_); !isNew)
      Report(dialog + " stands in " + first->second + " already");
  }
  void Report(const std::string& fault) { faults.push_back(place_ + ": " + fault); }

  const Names texts_, objects_;
  std::map<std::string, std::string> listed_;  // a dialog's place in its list
  std::string place_;
};

}  // namespace

std::vector<std::string> CheckNames(const fs::path& project) {
  Checker checker(project);
  for (const fs::path& file : Files(project)) checker.CheckFile(file, file.lexically_relative(project));
  return checker.faults;
}

}  // namespace content
