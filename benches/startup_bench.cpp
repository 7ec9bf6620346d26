// How long a player waits for the title, and from there for the game.
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>

#include "benches/bench.h"
#include "client/net/game_server_config.h"
#include "engine/draw/window.h"
#include "engine/objects/scene.h"
#include "engine/system/files.h"
#include "engine/system/preferences.h"
#include "server/game_server.h"
#include "tests/support/accounts.h"

namespace {

// A player who has played before, in a folder that goes when the figure is taken.
struct Visitor {
  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / ("startup_bench" + std::to_string(getpid()));
  Visitor() {
    std::filesystem::remove_all(folder);
    engine::Files::SetDataFolder(folder / "game");
    engine::Files::WriteSafely(engine::Files::DataFolder() + "/consent", "yes\n");
    engine::Files::WriteSafely(engine::Files::DataFolder() + "/UserSetting.cfg", "a-bench_1\n");
    engine::Preferences::SetInt("EnterStorySet", 0);
  }
  ~Visitor() { std::filesystem::remove_all(folder); }
};

}  // namespace

FIGURE("from the program's start to the title's picture", 600) {
  const Visitor player;
  setenv("XDG_DATA_HOME", player.folder.c_str(), 1);
  const auto game = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "game";
  for (auto _ : state) {
    const pid_t child = fork();
    if (child == 0) {
      execl(game.c_str(), "game", "--server", "127.0.0.1:1", "--frames", "1", nullptr);
      _exit(1);
    }
    int status = 1;
    waitpid(child, &status, 0);
    if (status != 0) state.SkipWithError("the game ended with an error");
  }
}

// Game time runs so fast that the waits which belong to the loading take none.
FIGURE("from the title to the loaded game, without its waits", 1000) {
  const Visitor player;
  server::GameServer::Options options;
  options.tables = BAKED_FOLDER "/Config";
  server::GameServer server(options);
  server.WithGame(VelGame::EndTutorial);
  server.WithGame(VelGame::MakeRich);
  engine::Window window;
  for (auto _ : state) {
    engine::World world;
    auto& scenes = engine::Scenes::Get();
    scenes.Load("GameMainScene");
    scenes.AfterFrame();
    VelGame::GameServerConfig::mySeverConfig->ip = "127.0.0.1";
    VelGame::GameServerConfig::mySeverConfig->port = server.Port();
    for (int frame = 0; scenes.ActiveName() != "GamePlayScene"; ++frame) {
      window.Frame(world, 0.25f);
      if (frame < 500) continue;
      state.SkipWithError("the loading doesn't end");
      break;
    }
  }
}
