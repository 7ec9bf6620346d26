// Makes every dragon of content/models: its model and its pictures.
//
//   dragons MODELS BAKED   all that the folder MODELS tells of, into the folder BAKED
//   dragons MODELS --sheet FILE [PART_OF_NAME]   one picture to look at: front, above, back, flying
#include <filesystem>
#include <iostream>
#include <mutex>

#include "tools/dragons/portrait.h"
#include "tools/parallel.h"

using namespace dragons;

namespace {

// What both ways of running work on. Skins are looked up by the dragon's name and may outnumber
// the dragons, since main filters the dragons alone.
struct Family {
  std::vector<Dragon> dragons;
  std::map<std::string, Skin> skins;
};

// Runs the task for every dragon, on all processors.
template <class Task>
void ForAll(const Family& family, Task task) {
  // The tasks share the family and just read it. A task that writes to something of its caller's
  // must lock it, as MakeSheet does, or keep to files named after its dragon, as MakeAll does. The
  // index is the dragon's place in the list, in whatever order the tasks finish.
  RunForEach(family.dragons.size(),
             [&](size_t i) { task(i, family.dragons[i], family.skins.at(family.dragons[i].name)); });
}

void MakeAll(const Family& family, const std::string& folder) {
  auto heads = folder + "/pictures/SpriteAtlas/";
  for (auto& path : {folder + "/models", folder + "/pictures/whole", heads + "s_headSpriteAtlas",
                     heads + "l_headSpriteAtlas"}) {
    std::filesystem::remove_all(path);  // else those that are no longer told of would stay
    std::filesystem::create_directories(path);
  }
  ForAll(family, [&](size_t, const Dragon& dragon, const Skin& skin) {
    auto mesh = MakeMesh(dragon);
    View small{.part = Part::head, .yaw = -0.3f, .outline = 2.2f};
    View large{.clip = "face", .time = 0.52f, .yaw = -0.22f, .pitch = 0.42f, .outline = 2.4f};
    mesh.Save(folder + "/models/" + dragon.name + ".mesh");
    Draw(mesh, skin, small, 128).Save(heads + "s_headSpriteAtlas/s_" + dragon.name + ".png");
    Draw(mesh, skin, large, 224).Save(heads + "l_headSpriteAtlas/l_" + dragon.name + ".png");
    // Both views are made anew for each dragon, so the thicker line reaches just the whole picture
    // below; the head is already saved.
    large.outline = 4;
    // The number is the picture's side in pixels; the fallback 0 means that no whole picture is
    // made.
    if (const int size = int(dragon.Number("whole", 0)); size > 0)
      Draw(mesh, skin, large, size).Save(folder + "/pictures/whole/" + dragon.name + ".png");
  });
}

void MakeSheet(const Family& family, const std::string& path) {
  constexpr int size = 200, views = 5, columns = 2;
  // Rounds up, so that an odd dragon still gets a row: 5 dragons make (5 + 2 - 1) / 2 = 3 rows.
  int rows = (int(family.dragons.size()) + columns - 1) / columns;
  Picture sheet(size * views * columns, size * rows);
  for (auto& pixel : sheet.pixels) pixel = {0.43f, 0.70f, 0.47f, 1};
  // Guards the sheet as well as std::cout.
  std::mutex lock;
  ForAll(family, [&](size_t i, const Dragon& dragon, const Skin& skin) {
    auto mesh = MakeMesh(dragon);
    View front{.target = {0, 0.15f, 0}, .height = 2.2f, .outline = 1.3f};
    View head{.part = Part::head}, above = front, back = front, fly = front;
    back.yaw = 2.6f;
    above.yaw = 0;
    above.pitch = 0.92f;
    fly.clip = "fly";
    fly.time = 0.15f;
    fly.yaw = 0.5f;
    const View all[] = {head, front, above, back, fly};
    for (int view = 0; view < views; view++) {
      auto picture = Draw(mesh, skin, all[view], size);
      // Taken after the drawing, so that tasks wait for each other while pasting and not while
      // drawing.
      std::lock_guard hold(lock);
      // Dragon 3, view 2: column 3 % 2 = 1 gives x = (1 * 5 + 2) * 200 = 1400, and row 3 / 2 = 1
      // gives y = 200.
      sheet.Put(picture, (int(i) % columns * views + view) * size, int(i) / columns * size);
    }
    std::lock_guard hold(lock);
    std::cout << dragon.name << ": " << mesh.near.indices.size() / 3 << " triangles near, "
              << mesh.far.indices.size() / 3 << " far\n";
  });
  sheet.Save(path);
}

}  // namespace

int main(int count, char** arguments) try {
  std::vector<std::string> words(arguments + 1, arguments + count);
  if (words.size() < 2)
    throw std::runtime_error("usage: dragons MODELS BAKED | MODELS --sheet FILE [PART_OF_NAME]");
  bool sheet = words[1] == "--sheet" && words.size() > 2;
  Family family;
  family.skins = ReadSkins(words[0] + "/skins.json");
  for (auto& [name, dragon] : ReadDragons(words[0] + "/dragons.json")) {
    // Checked before anything is made, so a missing skin stops the run before MakeAll empties its
    // folders. It also counts for dragons that the sheet would leave out.
    if (!family.skins.contains(name)) throw std::runtime_error("skins.json has no skin for " + name);
    if (!sheet || words.size() < 4 || name.find(words[3]) != name.npos) family.dragons.push_back(dragon);
  }
  sheet ? MakeSheet(family, words[2]) : MakeAll(family, words[1]);
} catch (const std::exception& error) {
  std::cerr << "dragons: " << error.what() << "\n";
  return 1;
}
