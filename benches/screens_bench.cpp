// What all screens together cost, with a rich account. The dialogs are found in the scene files.
#include <GLES3/gl3.h>

#include <fstream>
#include <limits>

#include "benches/bench.h"
#include "client/net/client_system.h"
#include "client/net/tcp_client.h"
#include "engine/draw/window.h"
#include "engine/scene/model.h"
#include "engine/sound/device/mixer.h"
#include "engine/system/files.h"
#include "engine/ui/layout.h"
#include "tests/play/dialog_tour.h"
#include "tests/support/network.h"
#include "tests/support/temp_folder.h"

using namespace VelGame;
using engine::Scenes;

namespace {

// What each test begins with: an empty data folder, and a log that doesn't go to the terminal.
struct NewDevice {
  const TempFolder folder;
  const LogWatch log;
  NewDevice() { engine::Files::SetDataFolder(folder.Path()); }
};

// The processor's time of this thread: neither the server nor a busy machine counts.
double Milliseconds(std::invocable auto work) {
  timespec begin, end;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &begin);
  work();
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &end);
  return double(end.tv_sec - begin.tv_sec) * 1e3 + double(end.tv_nsec - begin.tv_nsec) / 1e6;
}

class RichTour : NewDevice, public DialogTour {
 public:
  explicit RichTour(const std::string& sceneFile) : DialogTour(sceneFile) { BeRich(); }
  ~RichTour() override { engine::Log::enabled = false; }

  // The first opening after a start: three whole frames, and more while the dialog asks the server.
  double MillisecondsToOpen(const std::string& dialog) {
    EnterScene();
    engine::Log::enabled = false;
    engine::Layout::ArrangeAll();
    double work = Milliseconds([&] { Open(dialog); });
    for (int frame = 0; AwaitReply() || frame < 3; ++frame)
      work += Milliseconds([&] {
        world->Tick();
        engine::Layout::ArrangeAll();
      });
    return work;
  }

  // The scene, the board with each map in a fight, and then each dialog.
  void ShowAll(engine::Window& window) {
    window_ = &window;
    enemies = true;
    for (int map = 1; map <= (scene == "GamePlayScene" ? 5 : 1); ++map) {
      Change("player { stageChapterID: " + std::to_string(map * 1000 + 4) + " }");
      EnterScene();
      Run(2);
    }
    for (auto& dialog : dialogs) {
      Open(dialog);
      Run(0.3f);
      HideDialogs();
    }
  }

 private:
  void TestBody() override {}

  // Each frame sends its pictures and meshes to the card, but only some fill pixels: that takes the time.
  void Frame() override {
    DialogTour::Frame();
    if (!window_) return;
    if (engine::Now().frame % 18 > 1) glEnable(GL_RASTERIZER_DISCARD);
    window_->Frame(*world, 0);
    glDisable(GL_RASTERIZER_DISCARD);
  }

  // Until the server has answered all that was sent. False: the client has nothing to read.
  bool AwaitReply() {
    auto& client = ClientSystem::Instance();
    if (!client.Connected()) return false;
    const auto ours = client.Connection().GetTraffic();
    WaitForNetwork([&] { return server.NewestTraffic()->received == ours.sent; });
    return server.NewestTraffic()->sent != ours.received;
  }

  engine::Window* window_ = nullptr;
};

struct Opening {
  double milliseconds = 0;
  std::string file, dialog;
};

Opening SlowestOpening() {
  Opening slowest;
  for (auto& file : Scenes::Names())
    for (const auto dialogs = RichTour(file).dialogs; auto& dialog : dialogs) {
      double time = RichTour(file).MillisecondsToOpen(dialog);
      // A second try tells a slow dialog from a hitch.
      if (time > slowest.milliseconds) time = std::min(time, RichTour(file).MillisecondsToOpen(dialog));
      if (time > slowest.milliseconds) slowest = {time, file, dialog};
    }
  return slowest;
}

double PeakMegabytes() {
  std::ifstream status("/proc/self/status");
  double kibibytes = std::numeric_limits<double>::infinity();
  for (std::string word; status >> word;)
    if (word == "VmHWM:") status >> kibibytes;
  return kibibytes * 1024 / 1e6;
}

// As in weeks of play.
void MeetEveryModel() {
  engine::World world;
  auto& model = world.Root().AddChild("model").Add<engine::Model>();
  for (auto& file : std::filesystem::directory_iterator(BAKED_FOLDER "/models")) {
    if (file.path().extension() != ".mesh") continue;
    model.SetMesh(file.path().stem());
    model.Shape();
  }
}

// The graphics driver, the pictures that it holds and the server are in this process, and count.
double MegabytesOfShowingAll() {
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  engine::Window window;
  engine::OpenSpeakers();
  MeetEveryModel();
  for (auto& file : Scenes::Names())
    if (RichTour tour(file); !tour.dialogs.empty()) tour.ShowAll(window);
  engine::CloseSpeakers();
  return PeakMegabytes();
}

}  // namespace

FIGURE("the slowest of all dialogs opens", 8) {
  static const Opening slowest = SlowestOpening();
  double work = 0;
  for (auto _ : state) work += RichTour(slowest.file).MillisecondsToOpen(slowest.dialog);
  state.counters["ms"] = work / double(state.iterations());
  state.SetLabel(slowest.dialog + " in " + slowest.file);
}

FIGURE("peak memory of a process that draws all maps and dialogs", 300) {
  static double peak = MegabytesOfShowingAll();
  for (auto _ : state) benchmark::DoNotOptimize(peak);
  state.counters["MB"] = peak;
}
