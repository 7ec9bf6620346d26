// What all screens together cost, with a rich account. The dialogs are found in the scene files.
#include <malloc.h>

#include <chrono>
#include <fstream>

#include "benches/bench.h"
#include "client/net/client_system.h"
#include "client/net/tcp_client.h"
#include "engine/draw/window.h"
#include "engine/sound/device/mixer.h"
#include "engine/system/files.h"
#include "engine/ui/layout.h"
#include "tests/play/dialog_tour.h"
#include "tests/support/network.h"
#include "tests/support/temp_folder.h"

using namespace VelGame;
using engine::Scenes;

namespace {

struct NewDevice {
  const TempFolder folder;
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

  // The board in a fight, with each map, and then each dialog.
  void ShowAll(engine::Window& window) {
    const auto show = [&] {
      Run(0.5f);
      window.Frame(*world);
    };
    enemies = true;
    for (int map = 1; map <= 5; ++map) {
      if (scene == "GamePlayScene") Change(engine::Format("player {{ stageChapterID: {0}004 }}", map));
      else if (map > 1) break;
      EnterScene();
      for (int i = 0; i < 10; ++i) show();
    }
    for (auto& dialog : dialogs) {
      Open(dialog);
      show();
      HideDialogs();
    }
  }

 private:
  void TestBody() override {}

  // Until the server has answered all that was sent. False: the client has nothing to read.
  bool AwaitReply() {
    auto& client = ClientSystem::Instance();
    if (!client.Connected()) return false;
    const auto ours = client.Connection().GetTraffic();
    WaitForNetwork([&] { return server.NewestTraffic()->received == ours.sent; });
    return server.NewestTraffic()->sent != ours.received;
  }
};

struct Opening {
  double milliseconds = 0;
  std::string file, dialog;
};

Opening SlowestOpening() {
  Opening slowest;
  for (auto& file : Scenes::Names())
    for (RichTour tour(file); auto& dialog : tour.dialogs) {
      double time = tour.MillisecondsToOpen(dialog);
      if (getenv("ALLDLG")) printf("%7.2f %s %s\n", time, file.c_str(), dialog.c_str());
      // A second try tells a slow dialog from a hitch.
      if (time > slowest.milliseconds) time = std::min(time, tour.MillisecondsToOpen(dialog));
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

// The graphics driver, the pictures that it holds and the server are in this process, and count.
double MegabytesOfShowingAll() {
  malloc_trim(0);
  std::ofstream("/proc/self/clear_refs") << 5;  // forgets the peak of the figures before
  unsetenv("GALLIUM_NOOP");
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  engine::Window window;
  engine::OpenSpeakers();
  for (auto& file : Scenes::Names())
    if (RichTour tour(file); !tour.dialogs.empty()) {
      tour.ShowAll(window);
      if (getenv("ALLDLG")) printf("%7.2f %s gfx %zu\n", PeakMegabytes(), file.c_str(), window.GraphicsBytes());
    }
  engine::CloseSpeakers();
  return PeakMegabytes();
}

}  // namespace

FIGURE("the slowest of all dialogs opens", 8) {
  static const Opening slowest = SlowestOpening();
  RichTour tour(slowest.file);
  double work = 0;
  for (auto _ : state) work += tour.MillisecondsToOpen(slowest.dialog);
  state.counters["ms"] = work / double(state.iterations());
  state.SetLabel(slowest.dialog + " in " + slowest.file);
}

FIGURE("peak memory of a process that draws all maps and dialogs", 300) {
  static const double peak = MegabytesOfShowingAll();
  for (auto _ : state) benchmark::DoNotOptimize(peak);
  state.counters["MB"] = peak;
}
