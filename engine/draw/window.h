// A window that shows a world and lets a player act in it.
#pragma once
#include <memory>
#include <string>

#include "engine/objects/object.h"

namespace engine {

struct WindowSettings {
  Vec2 size{540, 1200};  // in pixels; smaller when the display has no room for it
  std::string title = "A dragon game";
};

// Makes the display ready for drawing; while it exists, each frame of the world is drawn in it. There can be
// only one. The world gets a column of it in a phone's shape, with calm bands around it. As on a phone, the
// world's pixels never change: whatever size the window gets later, they are only drawn larger or smaller.
class Window {
 public:
  // Throws std::runtime_error, with what to do, when there is no display.
  explicit Window(const WindowSettings& settings = {});
  ~Window();
  Window(const Window&) = delete;

  // Frame after frame, 30 a second, until the window is closed.
  void Run(World& world);
  void Close();  // as its cross does: the frame at hand is the last
  // One frame: hands on what the player did, lets the world
  // go on, and shows it. False once the window is closed.
  bool Frame(World& world, float delta = World::stepLength);

  // What is to be seen now, as a PNG file.
  bool Screenshot(const std::string& path);
  // The colour of one of its pixels, counted from the lower left corner.
  Colour PixelAt(Vec2 place);
  int DrawCount() const;         // of the last frame
  size_t GraphicsBytes() const;  // pictures, meshes and all that is drawn on

 private:
  struct Screen;  // the system's window, and the renderer
  std::unique_ptr<Screen> screen_;
};

}  // namespace engine
