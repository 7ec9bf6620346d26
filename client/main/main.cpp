// The game's program. See ./play.
#include <charconv>
#include <iostream>
#include <optional>

#include "client/devtools/scene_starter.h"
#include "client/net/game_server_config.h"
#include "client/shop/local_purchases.h"
#include "engine/draw/window.h"
#include "engine/objects/scene.h"
#include "engine/sound/device/mixer.h"
#include "engine/system/device.h"
#include "engine/system/log.h"

namespace {

struct Options {
  std::string scene;  // to start in; none: the game as a player gets it
  std::string host;
  int port = 0;
  int grantPort = 0;  // of the local server, which ./play names; 0: nothing can be bought
  int width = 540, height = 1200;
  int frames = 0;          // 0: until the window is closed
  std::string screenshot;  // of the last of these frames
};

// None when they make no sense.
std::optional<Options> Read(int count, char** arguments) {
  Options options;
  // The whole text must be a positive decimal number: from_chars has to stop exactly at its end,
  // so "12x", "0", "-5" and an empty text are refused.
  const auto number = [](std::string_view text, int& to) {
    const auto read = std::from_chars(text.data(), text.data() + text.size(), to);
    return read.ec == std::errc() && read.ptr == text.data() + text.size() && to > 0;
  };
  // Arguments come in pairs of name and value. A last name without a value gets an empty one,
  // which no branch accepts, so it ends in the refusal below.
  for (int i = 1; i < count; i += 2) {
    const std::string_view name = arguments[i], value = i + 1 < count ? arguments[i + 1] : "";
    // The last colon parts host and port: "::1:7000" gives the host "::1" and the port 7000.
    const auto colon = value.rfind(':'), cross = value.find('x');
    if (name == "--server" && colon != value.npos && number(value.substr(colon + 1), options.port))
      options.host = value.substr(0, colon);
    else if (name == "--size" && cross != value.npos && number(value.substr(0, cross), options.width) &&
             number(value.substr(cross + 1), options.height))
      continue;
    else if (name == "--grants" && number(value, options.grantPort))
      continue;
    else if (name == "--scene" && !value.empty())
      options.scene = value;
    else if (name == "--screenshot" && !value.empty())
      options.screenshot = value;
    else if (name != "--frames" || !number(value, options.frames))
      return {};
  }
  return options;
}

}  // namespace

// Returns 2 for arguments or a scene name that it can't use, 1 for a screenshot that failed or an
// exception that got this far, else 0.
int main(int count, char** arguments) try {
  const auto options = Read(count, arguments);
  if (!options) {
    std::cerr << "usage: ./play [--server HOST:PORT] [--scene NAME] [--size WIDTHxHEIGHT]\n"
                 "              [--frames COUNT [--screenshot FILE.png]]\n";
    return 2;
  }
  engine::Log::enabled = false;  // errors still show
  engine::Window window({.size = {options->width, options->height}});
  engine::OpenSpeakers();
  engine::Device::Get().exit = [&window](int) { window.Close(); };
  // Declared after the window and so destroyed before it.
  engine::World world;
  // Comes before the first scene is loaded, so that the scene already finds the local purchases in
  // use.
  if (options->grantPort) VelGame::UseLocalPurchases(options->grantPort);
  auto& scenes = engine::Scenes::Get();
  if (options->scene.empty()) {
    scenes.Load("GameMainScene");
  } else if (!VelGame::StartInScene(options->scene)) {
    std::cerr << "Choose one of these scenes:\n";
    for (const std::string& name : engine::Scenes::Names()) std::cerr << "  " << name << '\n';
    return 2;
  }
  scenes.AfterFrame();  // now, so that the first picture shows it
  // Must follow the loading: mySeverConfig is set when a scene creates that component. It stays
  // null in a scene without one, and the --server address then goes unused.
  if (const auto server = VelGame::GameServerConfig::mySeverConfig; server && options->port) {
    server->ip = options->host;
    server->port = options->port;
  }
  if (!options->frames) window.Run(world);
  for (int i = 0; i < options->frames && window.Frame(world); ++i) continue;
  // With no file named there is nothing to fail, so the run counts as shown.
  const bool shown = options->screenshot.empty() || window.Screenshot(options->screenshot);
  engine::CloseSpeakers();
  return shown ? 0 : 1;
} catch (const std::exception& error) {
  std::cerr << error.what() << '\n';
  return 1;
}
