#include "engine/draw/window.h"

#include <SDL.h>
#include <SDL_image.h>
#include <malloc.h>

#include <chrono>
#include <stdexcept>
#include <thread>

#include "engine/draw/renderer.h"
#include "engine/scene/display.h"
#include "engine/ui/controls.h"

namespace engine {

namespace {

// Lets the world's frame reach the renderer, at the moment when it is time to draw.
struct Drawing : WorldPart {
  Renderer* renderer = nullptr;
  Vec2 windowSize{0};
  void Draw() override {
    if (renderer) renderer->Draw(windowSize);
  }
};

void HandOnKey(Pointer& pointer, const SDL_KeyboardEvent& event) {
  static const std::map<SDL_Keycode, Key> keys{{SDLK_ESCAPE, Key::back},     {SDLK_AC_BACK, Key::back},
                                               {SDLK_RETURN, Key::enter},    {SDLK_KP_ENTER, Key::enter},
                                               {SDLK_BACKSPACE, Key::erase}, {SDLK_DELETE, Key::remove},
                                               {SDLK_LEFT, Key::left},       {SDLK_RIGHT, Key::right},
                                               {SDLK_HOME, Key::home},       {SDLK_END, Key::end}};
  const auto key = keys.find(event.keysym.sym);
  if (key == keys.end()) return;
  if (event.type == SDL_KEYDOWN)
    pointer.PressKey(key->second);
  else
    pointer.ReleaseKey(key->second);
}

// Touches come as the mouse too, and of several fingers only the first one does.
void HandOn(Pointer& pointer, const SDL_Event& event, Vec2 windowSize) {
  const auto point = [&](int x, int y) {
    const Column column = Column::In(windowSize);
    const Vec2 pixel(float(x) + 0.5f, windowSize.y - float(y) - 0.5f);
    return (pixel - column.corner) * (Display::size / column.size);
  };
  switch (event.type) {
    case SDL_MOUSEBUTTONDOWN:
      if (event.button.button == SDL_BUTTON_LEFT) pointer.Press(point(event.button.x, event.button.y));
      break;
    case SDL_MOUSEBUTTONUP:
      if (event.button.button == SDL_BUTTON_LEFT) pointer.Release(point(event.button.x, event.button.y));
      break;
    case SDL_MOUSEMOTION:
      pointer.Move(point(event.motion.x, event.motion.y));
      break;
    case SDL_TEXTINPUT:
      pointer.Type(event.text.text);
      break;
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      HandOnKey(pointer, event.key);
      break;
    default:
      break;
  }
}

// A phone shows its keyboard as long as text is wanted.
void AskForText(const Pointer& pointer) {
  const bool wanted = pointer.Selected() && pointer.Selected()->Find<InputField>();
  if (wanted != (SDL_IsTextInputActive() == SDL_TRUE)) wanted ? SDL_StartTextInput() : SDL_StopTextInput();
}

// The library also draws into nothing, but only tests that ask for it by name want that.
bool HasDisplay() {
  const std::string_view driver = SDL_GetCurrentVideoDriver();
  return SDL_getenv("SDL_VIDEODRIVER") || (driver != "offscreen" && driver != "dummy" && driver != "evdev");
}

// A window too large for its display would hide what lies at its edge. Keeps the shape.
Vec2 FitDisplay(Vec2 size) {
  SDL_Rect room;
  if (SDL_GetCurrentVideoDriver() == std::string_view("offscreen")) return size;
  if (SDL_GetDisplayUsableBounds(0, &room) != 0) return size;
  const float fit = std::min(float(room.w) / size.x, float(room.h) / size.y);
  constexpr float besideTitleBar = 0.95f;
  return fit < 1 ? glm::floor(size * fit * besideTitleBar) : size;
}

// The largest part of a window that has the shape of a phone: from 9:20 to 9:16.
Vec2 PhoneIn(Vec2 window) {
  return glm::min(window, Vec2(std::ceil(window.y * 9 / 16), std::floor(window.x * 20 / 9)));
}

}  // namespace

struct Window::Screen {
  SDL_Window* window = nullptr;
  SDL_GLContext context = nullptr;
  std::unique_ptr<Renderer> renderer;
  std::vector<uint8_t> pixels;  // of the frame below, from the lowest row up
  int64_t pixelsOf = -1;
  Vec2 size{0};

  // A window's picture can't be read once it is shown, so it is drawn once more.
  const std::vector<uint8_t>& Pixels() {
    if (pixelsOf == Now().frame) return pixels;
    renderer->Draw(size);
    pixels.resize(size_t(size.x) * size_t(size.y) * 4);
    glReadPixels(0, 0, GLsizei(size.x), GLsizei(size.y), GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    pixelsOf = Now().frame;
    return pixels;
  }

  ~Screen() {
    renderer.reset();
    if (context) SDL_GL_DeleteContext(context);
    if (window) SDL_DestroyWindow(window);
    SDL_Quit();
  }
};

Window::Window(const WindowSettings& settings) {
#ifdef __GLIBC__
  // A software driver takes and returns megabytes in each frame; kept in the process they cost nothing.
  // Whole pictures stay out of that heap, where the holes that they leave would never be given back.
  mallopt(M_MMAP_THRESHOLD, 1 << 20);
  mallopt(M_TRIM_THRESHOLD, 1 << 30);
#endif
  screen_ = std::make_unique<Screen>();
  if (SDL_Init(SDL_INIT_VIDEO) != 0 || !HasDisplay())
    throw std::runtime_error(
        "There is no display for a window: start this on a desktop, or through xvfb-run.");
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
  const Vec2 size = FitDisplay(settings.size);
  screen_->window = SDL_CreateWindow(settings.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                     int(size.x), int(size.y), SDL_WINDOW_OPENGL);
  if (screen_->window) screen_->context = SDL_GL_CreateContext(screen_->window);
  if (!screen_->context)
    throw std::runtime_error(std::string("This display can't show OpenGL ES 3: ") + SDL_GetError());
  SDL_GL_SetSwapInterval(0);  // the frame keeps its own time
  SDL_DisableScreenSaver();
  screen_->size = size;
  Display::size = PhoneIn(size);
  screen_->renderer = std::make_unique<Renderer>();
}

Window::~Window() = default;

void Window::Run(World& world) {
  using Time = std::chrono::steady_clock;
  constexpr auto frameLength =
      std::chrono::duration_cast<Time::duration>(std::chrono::duration<double>(1. / World::frameRate));
  auto next = Time::now();
  auto before = next - frameLength;
  float behind = 0;  // real time that the world has not had yet
  for (;;) {
    const auto now = Time::now();
    behind = std::min(behind + std::chrono::duration<float>(now - before).count(), 0.25f);
    before = now;  // a hitch is felt once, not caught up with
    // The world has its time in whole steps: a frame that
    // comes a little late would else miss its physics step.
    const float delta = World::stepLength * std::max(1.f, std::round(behind / World::stepLength));
    behind -= delta;
    if (!Frame(world, delta)) return;
    next = std::max(next + frameLength, Time::now() - frameLength);
    std::this_thread::sleep_until(next);
  }
}

void Window::Close() {
  SDL_Event event{.type = SDL_QUIT};
  SDL_PushEvent(&event);
}

bool Window::Frame(World& world, float delta) {
  SDL_Event event;
  while (SDL_PollEvent(&event)) {
    if (event.type == SDL_QUIT) return false;
    if (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED)
      screen_->size = {event.window.data1, event.window.data2};
    HandOn(world.Part<Pointer>(), event, screen_->size);
  }
  AskForText(world.Part<Pointer>());
  world.Part<Drawing>().renderer = screen_->renderer.get();
  world.Part<Drawing>().windowSize = screen_->size;
  world.Tick(delta);
  world.Part<Drawing>().renderer = nullptr;
  SDL_GL_SwapWindow(screen_->window);
  return true;
}

bool Window::Screenshot(const std::string& path) {
  const auto& pixels = screen_->Pixels();
  const int width = int(screen_->size.x), height = int(screen_->size.y);
  const std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> surface(
      SDL_CreateRGBSurfaceWithFormat(0, width, height, 24, SDL_PIXELFORMAT_RGB24), &SDL_FreeSurface);
  if (!surface) return false;
  for (int y = 0; y < height; y++) {
    auto* to = static_cast<uint8_t*>(surface->pixels) + size_t(height - 1 - y) * size_t(surface->pitch);
    const uint8_t* from = &pixels[size_t(y) * size_t(width) * 4];
    for (int x = 0; x < width; x++) std::copy_n(from + x * 4, 3, to + x * 3);
  }
  if (IMG_SavePNG(surface.get(), path.c_str()) == 0) return true;
  Log::Error("Can't write the screenshot " + path + ": " + IMG_GetError());
  return false;
}

Colour Window::PixelAt(Vec2 place) {
  const auto& pixels = screen_->Pixels();
  const Vec2 inside = glm::clamp(place, Vec2(0), screen_->size - 1.f);
  const uint8_t* pixel = &pixels[(size_t(inside.y) * size_t(screen_->size.x) + size_t(inside.x)) * 4];
  return {float(pixel[0]) / 255, float(pixel[1]) / 255, float(pixel[2]) / 255, 1};
}

int Window::DrawCount() const { return screen_->renderer->DrawCount(); }

size_t Window::GraphicsBytes() const {
  constexpr size_t ofAPixel = 12;  // two pictures and the depth
  return screen_->renderer->Bytes() + size_t(screen_->size.x * screen_->size.y) * ofAPixel;
}

}  // namespace engine
