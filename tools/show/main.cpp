// Shows a scene of the content, as a player would see it.
//
//   show SCENE                             until the window is closed
//   show SCENE PICTURE.png SECONDS [SIZE]  a picture of it after so many seconds, like 720x1600
#include <charconv>
#include <chrono>
#include <iostream>

#include "engine/draw/window.h"
#include "engine/objects/scene.h"
#include "engine/system/log.h"

using namespace engine;

int main(int count, char** arguments) try {
  const std::vector<std::string> all(arguments + 1, arguments + count);
  if (all.empty() || all.size() == 2) {
    std::cerr << "usage: show SCENE [PICTURE.png SECONDS [WIDTHxHEIGHT]]\n";
    return 2;
  }
  WindowSettings settings{.title = all[0]};
  if (all.size() > 3) {
    const char* end = all[3].data() + all[3].size();
    const auto width = std::from_chars(all[3].data(), end, settings.size.x);
    if (width.ptr != end) std::from_chars(width.ptr + 1, end, settings.size.y);
  }
  settings.smooth = !std::getenv("PLAIN");
  Window window(settings);
  World world;
  Scenes::Get().Load(all[0]);
  if (all.size() == 1) {
    window.Run(world);
    return 0;
  }
  const int frames = int(std::stof(all[2]) * World::frameRate) + 2;
  const auto start = std::chrono::steady_clock::now();
  for (int i = 0; i < frames; i++) window.Frame(world);
  const std::chrono::duration<double, std::milli> taken = std::chrono::steady_clock::now() - start;
  std::cout << window.DrawCount() << " draws, " << taken.count() / frames << " ms a frame\n";
  return window.Screenshot(all[1]) ? 0 : 1;
} catch (const std::exception& error) {
  std::cerr << error.what() << '\n';
  return 1;
}
