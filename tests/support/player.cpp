/*
 * Runs the client's world and a game server in one process and steps them in turn, so that the
 * test alone moves time. Entering readies the account, launches the program and runs frames until
 * the board is there. A frame carries messages across, ticks the world while the server is held,
 * and carries messages across again; settling repeats this with ticks of no length until the
 * traffic stands still. Client and server read one calendar.
 */
#include "tests/support/player.h"

#include <filesystem>

#include "client/battle/scenes/npc_controller.h"
#include "client/data/mem_stage_chapter.h"
#include "client/net/client_system.h"
#include "client/net/game_server_config.h"
#include "client/net/tcp_client.h"
#include "client/ui/panel_alert_controller.h"
#include "engine/draw/window.h"
#include "engine/objects/scene.h"
#include "engine/scene/display.h"
#include "engine/system/clock.h"
#include "engine/system/files.h"
#include "engine/system/preferences.h"
#include "tests/support/accounts.h"
#include "tests/support/calendar.h"
#include "tests/support/network.h"
#include "tests/support/settings.h"

namespace VelGame {

using engine::Scenes;
using engine::World;

static double FirstMorning() { return Setting("JULY").empty() ? januaryMorning : julyMorning; }

// The clock keeps a reference, so the calendar must outlive the server: PlayTest declares
// calendar_ before server for that.
static server::GameServer::Options ServerOptions(const std::atomic<double>& calendar) {
  server::GameServer::Options options;
  options.tables = Setting("BAKED_FOLDER", BAKED_FOLDER) + "/Config";
  options.clock = [&calendar] { return calendar.load(); };
  return options;
}

// The files below land in this test's own folder, as googletest announces a test's start, where
// CleanStart makes the folder, before it builds the fixture.
PlayTest::PlayTest() : seed(TestSeed()), calendar_(FirstMorning()), server(ServerOptions(calendar_)) {
  engine::Clock::Replace([this] { return Calendar(); });
  server.WithGame([this](server::Game& game) {
    game.random.seed(seed);
    EndTutorial(game);
  });
  // This device's owner has agreed to the terms and has seen the story.
  engine::Files::WriteSafely(engine::Files::DataFolder() + "/consent", "yes\n");
  engine::Files::WriteSafely(engine::Files::DataFolder() + "/UserSetting.cfg", "a-test_1\n");
  engine::Preferences::SetInt("EnterStorySet", 0);
}

// The clock's function holds this, so it must go too, but only after the world that may still ask
// it.
PlayTest::~PlayTest() {
  Quit();
  engine::Clock::Replace(nullptr);
}

// --- the account ---

void PlayTest::BeRich() { server.WithGame(MakeRich); }

void PlayTest::BeNewcomer() {
  server.WithGame([](server::Game& game) { server::Rules().BeginAnew(game); });
  engine::Files::SetDataFolder(engine::Files::DataFolder() + "/another device");
}

void PlayTest::Change(const std::string& text, Line line) {
  bool read = false;
  server.Change([&](auto& account) { read = google::protobuf::TextFormat::MergeFromString(text, &account); });
  if (!read) GiveUp(line, "this is no text of a server::Account: " + text);
}

void PlayTest::Give(int item, int64_t num, int dragon) {
  server.WithGame([&](server::Game& game) {
    game.Give(item, num, dragon);
    game.pushes.clear();
  });
}

server::Account PlayTest::Account() {
  Settle();
  return server.State();
}

// --- the program ---

void PlayTest::Quit() {
  world.reset();
  window_.reset();
}

// Quitting first keeps two worlds from living at once, since make_unique would build the new one
// before the old one went. Unread alerts outlive the restart.
void PlayTest::LaunchEmpty() {
  Quit();
  engine::Display::size = screen;
  world = std::make_unique<World>();
  PanelAlertController::alerted.Add(world->Root(), [this](std::string text) { alerts_.push_back(text); });
}

void PlayTest::Launch() {
  LaunchEmpty();
  OnLaunch();
  Scenes::Get().Load("GameMainScene");
  Scenes::Get().AfterFrame();
  GameServerConfig::mySeverConfig->ip = "127.0.0.1";
  GameServerConfig::mySeverConfig->port = server.Port();
}

void PlayTest::Reach(const std::string& scene, Line line) {
  for (int frame = 0; Scenes::Get().ActiveName() != scene; ++frame) {
    if (frame > 60 * World::frameRate)
      GiveUp(line, scene + " didn't come; the player is in " + Scenes::Get().ActiveName());
    Frame();
  }
}

void PlayTest::Enter(const std::string& change, Line line) {
  server.WithGame(ForgetAbsence);
  Change(change, line);
  Launch();
  Reach("GamePlayScene", line);
  Arrive(line);
}

void PlayTest::Arrive(Line line) {
  Run(0.7f);  // the curtain is up, and everybody in his place
  CloseDialogs(line);
}

void PlayTest::ExpectSameAfterLogin(Line line) {
  Settle();
  const Holdings held = Holdings::OfClient();
  server.WithGame(ForgetAbsence);
  Launch();
  Reach("GamePlayScene", line);
  // Compared before Arrive, whose 0.7 seconds of play could change the holdings.
  if (const std::string changes = held.ChangesTo(Holdings::OfClient()); !changes.empty())
    ADD_FAILURE_AT(line.file_name(), int(line.line())) << "A new login differs from what the client held:\n"
                                                       << changes;
  Arrive(line);
}

// --- time ---

void PlayTest::KeepPeace() {
  const auto board = Scenes::Get().Find("GamePlayScene");
  const auto waves = board ? board->FindBelow<NPCController>() : nullptr;
  if (!waves) return;
  // Repeated before each tick, since a scene may bring a new controller and the test may change
  // enemies at any time.
  waves->SetEnabled(enemies);
  if (const auto stage = MemStageChapter::running; stage && !enemies) stage->stageRecordTime = 0;
}

void PlayTest::Tick(float seconds) {
  KeepPeace();
  engine::Log::enabled = true;  // a failure shows its last lines
  server.WithGame(
      [&](server::Game&) {  // holds the server still: no reply comes sooner in one run than in another
        world->Tick(seconds);
        // Moved after the world's tick, so the whole frame sees the time at its start.
        calendar_ = calendar_ + seconds;
      });
}

// Carries messages both ways until each side has read all that the other has written.
void PlayTest::Exchange() {
  auto& client = ClientSystem::Instance();
  WaitForNetwork([&] {
    server.WithGame([&](server::Game&) { client.Update(0); });
    const auto ours = client.Connection().GetTraffic();
    const auto theirs = server.NewestTraffic();
    // If the client has sent 120 bytes and received 300, the server must have received 120 and
    // sent 300. Without a connection, rest means that the server has none either.
    const bool level = theirs && theirs->received == ours.sent && theirs->sent == ours.received;
    return !ours.connecting && (client.Connected() ? level : !theirs);
  });
}

void PlayTest::Frame() {
  if (!world) GiveUp(Line::current(), "the program doesn't run: Enter or Launch it first");
  Exchange();  // of what the test itself has sent
  Tick(World::stepLength);
  Exchange();
}

void PlayTest::Settle() {
  if (!world) return;
  Exchange();
  for (int round = 0; round < 1000; ++round) {
    const auto before = ClientSystem::Instance().Connection().GetTraffic();
    Tick(0);  // whoever waits for a reply goes on, and may ask more
    Exchange();
    // Equal counts mean that the last tick asked nothing new; one request more would raise them
    // and start another round.
    if (ClientSystem::Instance().Connection().GetTraffic() == before) return;
  }
  GiveUp(Line::current(), "the client asks the server without end");
}

void PlayTest::Skip(double seconds) {
  Settle();
  calendar_ = calendar_ + seconds;
}

void PlayTest::SkipToMidnight(double secondsBefore) {
  // At 8:00 the day is 28800 seconds old, so 57600 are skipped, or 57540 with secondsBefore at 60.
  // At midnight sharp a whole day passes.
  Skip(day - std::fmod(Calendar(), day) - secondsBefore);
}

// --- the server ---

void PlayTest::Fail(Msg::MsgType message, server::Fault fault) {
  // A refusal is logged as an error, which would count against the test. Announced this way, it
  // must also come, so a refusal that no message meets fails the test.
  if (fault == server::Fault::refuse) ExpectError("OprateFailed");
  server.On(message, fault);
}

void PlayTest::Resume() {
  server.Release();
  Settle();
}

// --- pictures ---

void PlayTest::Look(const std::string& name) {
  // Runs even without PICTURES, so that a test plays the same game with pictures and without.
  Run(0.5f);
  const std::string folder = Setting("PICTURES");
  if (folder.empty()) return;
  if (!window_) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    window_ = std::make_unique<engine::Window>(engine::WindowSettings{.size = screen});
  }
  std::filesystem::create_directories(folder);
  window_->Screenshot(folder + "/" + name + ".png");
}

}  // namespace VelGame
