// Shows a scene of the content, as a player would see it.
//
//   show SCENE                                      until the window is closed
//   show SCENE PICTURE.png SECONDS [SIZE [PATH]..]  a picture of it after so many seconds, in a size like
//   720x1600;
//                                                   the objects at the paths are tapped first, one after
//                                                   another
#include <charconv>
#include <chrono>
#include <iostream>

#include "engine/draw/window.h"
#include "engine/objects/rect.h"
#include "engine/objects/scene.h"
#include "engine/ui/pointer.h"

using namespace engine;

namespace {

WindowSettings Settings(const std::vector<std::string>& arguments) {
  WindowSettings settings{.title = arguments[0]};
  if (arguments.size() > 3) {
    const char* end = arguments[3].data() + arguments[3].size();
    const auto width = std::from_chars(arguments[3].data(), end, settings.size.x);
    if (width.ptr != end) std::from_chars(width.ptr + 1, end, settings.size.y);
  }
  return settings;
}

void Tap(Window& window, World& world, const std::string& scene, const std::string& path) {
  const auto object = Scenes::Get().Find(scene)->Follow(path);
  if (!object || !object->rect()) throw std::runtime_error("nothing to tap at " + path);
  const auto corners = object->rect()->WorldCorners();
  const Vec2 middle = (corners[0] + corners[2]) / 2.f;
  Pointer::Get().Press(middle);
  window.Frame(world);
  Pointer::Get().Release(middle);
  window.Frame(world);
}

}  // namespace

int main(int count, char** arguments) try {
  const std::vector<std::string> all(arguments + 1, arguments + count);
  if (all.empty() || all.size() == 2) {
    std::cerr << "usage: show SCENE [PICTURE.png SECONDS [WIDTHxHEIGHT [PATH]...]]\n";
    return 2;
  }
  Window window(Settings(all));
  World world;
  Scenes::Get().Load(all[0]);
  if (all.size() == 1) {
    window.Run(world);
    return 0;
  }
  for (int i = 0; i < 3; i++) window.Frame(world);
  for (size_t i = 4; i < all.size(); i++) Tap(window, world, all[0], all[i]);
  const int frames = int(std::stof(all[2]) * World::frameRate) + 1;
  const auto start = std::chrono::steady_clock::now();
  for (int i = 0; i < frames; i++) window.Frame(world);
  const std::chrono::duration<double, std::milli> taken = std::chrono::steady_clock::now() - start;
  std::cout << window.DrawCount() << " draws, " << taken.count() / frames << " ms a frame\n";
  return window.Screenshot(all[1]) ? 0 : 1;
} catch (const std::exception& error) {
  std::cerr << error.what() << '\n';
  return 1;
}
