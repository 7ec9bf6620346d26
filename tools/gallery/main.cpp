// Opens the gallery in a window. With PICTURE.png SECONDS: a picture of it after so many seconds.
#include <iostream>

#include "engine/draw/window.h"
#include "tools/gallery/gallery.h"

int main(int count, char** arguments) try {
  engine::Window window({.title = "Gallery"});
  engine::World world;
  engine::Gallery::Open();
  if (count < 3) {
    window.Run(world);
    return 0;
  }
  for (int i = 0; i < int(std::stof(arguments[2]) * engine::World::frameRate); ++i) window.Frame(world);
  return window.Screenshot(arguments[1]) ? 0 : 1;
} catch (const std::exception& error) {
  std::cerr << error.what() << '\n';
  return 1;
}
