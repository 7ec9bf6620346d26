// The scripted player: the whole game without a window, a finger, and a game server in the same process. See
// "Trying it" in docs/adding.md.
#pragma once
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <atomic>

#include "server/game_server.h"
#include "tests/support/finger.h"
#include "tests/support/log_watch.h"
#include "tests/support/parse.h"

namespace engine {
class Window;
}

namespace VelGame {

// Plays as a person would: finger.h has the taps, the texts and the waiting. Time passes only when the test
// says so, and the server answers between two frames, so a seed (SEED=7; 1 by default) always plays the same
// game. Code that runs within a frame must leave `server` alone: it is held still then.
class PlayTest : public testing::Test, public Finger {
 protected:
  PlayTest();
  ~PlayTest() override;

  // --- The account, before entering. It begins with nothing earned, the tutorial over and all unlocked. ---
  void BeRich();      // plenty of everything, every super dragon, a full team, all maps open
  void BeNewcomer();  // as the server makes it, on a device that has never run the game
  // Text of server::Account, like "player { gem: 0 }". Lists are added to.
  void Change(const std::string& text, Line line = Line::current());
  void Change(const std::function<void(server::Account&)>& change) { server.Change(change); }
  void Give(int item, int64_t num, int dragon = 0);

  // --- The program. ---
  // Starts it anew and goes to the board; closes the dialogs that greet the player there.
  void Enter(const std::string& change = "", Line line = Line::current());
  void Launch();              // only starts it anew: the title scene is there, and logs in once time runs
  void LaunchEmpty();         // a world without a scene, for what lies below the screens
  virtual void OnLaunch() {}  // before each start's first scene: the place for Scenes::Redirect
  void Quit();                // at once, as a phone ends it
  void Reach(const std::string& scene, Line line = Line::current());  // time runs until it is there
  // Enters again, and expects all that the player owns to be as the client held it.
  void ExpectSameAfterLogin(Line line = Line::current());

  // --- The eye, beyond that of Finger. ---
  std::vector<std::string> Alerts() { return std::exchange(alerts_, {}); }  // since it was last asked
  // With PICTURES=FOLDER: lets half a second pass and draws FOLDER/name.png. Else only the time passes.
  void Look(const std::string& name);

  // --- Time. ---
  using Finger::Run;
  void Frame() override;
  void Settle() override;  // until client and server have nothing more to say; no time passes
  // The calendar of client and server. It begins on a morning at 8:00 UTC and runs with the frames.
  static constexpr double minute = 60, hour = 60 * minute, day = 24 * hour;
  double Calendar() const { return calendar_; }
  void Skip(double seconds);                      // no frame runs
  void SkipToMidnight(double secondsBefore = 0);  // the next one, by UTC

  // --- The server. Each fault meets the next message of its type. ---
  template <class M>
  void Refuse() {
    Fail(IdOf<M>(), server::Fault::refuse);
  }
  template <class M>
  void Stall() {  // the server does what was asked, but its reply waits for Resume
    Fail(IdOf<M>(), server::Fault::stall);
  }
  template <class M>
  void Cut() {  // the connection ends before the server has done it
    Fail(IdOf<M>(), server::Fault::cut);
  }
  template <class M>
  void CutReply() {  // the connection ends after the server has done it
    Fail(IdOf<M>(), server::Fault::cutInFrame);
  }
  void Resume();
  template <class M>
  int Sent() {  // how many the server has got so far
    Settle();
    return int(std::ranges::count(server.Received(), IdOf<M>()));
  }
  server::Account Account();  // once the server has handled all that was sent

  // Whether enemies come to the board and its stage's clock runs. Without them, nothing is won or lost behind
  // a dialog's back.
  bool enemies = false;
  Vec2 screen{540, 1200};  // in pixels, from the next start of the program
  const uint32_t seed;

 private:
  std::atomic<double> calendar_;
  std::unique_ptr<engine::Window> window_;

 protected:
  server::GameServer server;
  std::unique_ptr<engine::World> world;  // none while the program doesn't run

 private:
  template <class M>
  static Msg::MsgType IdOf() {
    return Msg::MsgType(M::descriptor()->index());
  }
  void Fail(Msg::MsgType message, server::Fault fault);
  void Tick(float seconds);
  void Exchange();
  void KeepPeace();
  void Arrive(Line line);

  std::vector<std::string> alerts_;
};

}  // namespace VelGame
