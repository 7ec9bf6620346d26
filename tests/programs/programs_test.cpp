// The game and its server as programs, started by ./play. It needs a display, which ./check gives it.
#include <X11/Xlib.h>
#include <sys/wait.h>

#include <thread>

#include "engine/system/files.h"
#include "server/account_file.h"
#include "tests/support/temp_folder.h"

namespace VelGame {
namespace {

using engine::Files;

// Real time passes: a loaded machine draws slowly.
bool Eventually(const std::function<bool()>& holds) {
  for (int tries = 0; tries < 400; ++tries) {
    if (holds()) return true;
    std::this_thread::sleep_for(std::chrono::milliseconds(250));
  }
  return false;
}

// As a window manager does for a click on the cross.
void AskWindowsToClose(Display* display) {
  Window root, parent, *windows = nullptr;
  unsigned count = 0;
  XQueryTree(display, DefaultRootWindow(display), &root, &parent, &windows, &count);
  for (const Window window : std::span(windows, count)) {
    XEvent event{.xclient = {}};
    event.xclient.type = ClientMessage;
    event.xclient.window = window;
    event.xclient.message_type = XInternAtom(display, "WM_PROTOCOLS", False);
    event.xclient.format = 32;
    event.xclient.data.l[0] = long(XInternAtom(display, "WM_DELETE_WINDOW", False));
    XSendEvent(display, window, False, NoEventMask, &event);
  }
  XFree(windows);
}

TEST(Programs, LogInPlayMusicAndEndWithTheirWindow) {
  const TempFolder home;
  // A device that has seen the story, so that the way leads to the board.
  Files::WriteSafely(home / "game/UserSetting.cfg", "a-test_1\n");
  Files::WriteSafely(home / "game/preferences", "int\tEnterStorySet\t0\n");
  const auto read = [&](const std::string& name) { return Files::Read(home / name).value_or(""); };
  Display* display = XOpenDisplay(nullptr);
  ASSERT_TRUE(display) << "There is no display: start this through ./check programs";

  setenv("XDG_DATA_HOME", home.Path().c_str(), 1);
  setenv("SDL_VIDEODRIVER", "x11", 1);  // not the desktop's own display
  setenv("SDL_AUDIODRIVER", "disk", 1);
  setenv("SDL_DISKAUDIOFILE", (home / "sound").c_str(), 1);
  FILE* play = popen("timeout 300 bash \"" CONTENT_FOLDER "/../play\" >\"$XDG_DATA_HOME/log\" 2>&1", "w");
  ASSERT_TRUE(play);

  EXPECT_TRUE(Eventually([&] {
    std::system("xdotool mousemove 375 735 click 1");  // on the consent's "Agree"
    return Files::Exists(home / "game/consent");
  }));
  EXPECT_TRUE(Eventually([&] { return read("game/preferences").find("TestSoundIdx") != std::string::npos; }))
      << "the board's music never began";
  std::this_thread::sleep_for(std::chrono::seconds(3));
  AskWindowsToClose(display);
  XCloseDisplay(display);

  EXPECT_EQ(pclose(play), 0);
  EXPECT_THAT(read("log"), testing::Not(testing::HasSubstr("error")));
  EXPECT_NE(read("sound").find_first_not_of('\0'), std::string::npos) << "all was silent";
  server::Account account;
  server::AccountFile file(home / "game/account");  // throws while the server is still there
  EXPECT_EQ(file.Load(account), server::AccountFile::Found::whole);
}

}  // namespace
}  // namespace VelGame
