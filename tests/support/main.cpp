// Where every test program begins.
#include "engine/scene/display.h"
#include "engine/system/files.h"
#include "engine/system/random.h"
#include "tests/support/calendar.h"
#include "tests/support/log_watch.h"
#include "tests/support/settings.h"
#include "tests/support/temp_folder.h"

namespace VelGame {
namespace {

// Gives each test the same beginning, whichever ran before it: an empty data folder, seeded chance, a watched
// log, the machine's time zone, and no home country.
class CleanStart : public testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override {
    log_.emplace();
    engine::Log::enabled = true;
    engine::Files::SetDataFolder(data_.emplace().Path());
    engine::Random::Shared().Seed(TestSeed());
    engine::Display::size = screen_;
    SetZone(zone_.empty() ? nullptr : zone_.c_str());
    unsetenv("LC_ALL");
    setenv("LC_MESSAGES", "C", 1);  // a new player's flag comes from it
  }
  void OnTestEnd(const testing::TestInfo&) override {
    log_.reset();
    data_.reset();
    if (testing::Test::HasFailure()) std::printf("Played with SEED=%u\n", TestSeed());
  }

  std::optional<LogWatch> log_;
  std::optional<TempFolder> data_;
  const engine::Vec2 screen_ = engine::Display::size;
  const std::string zone_ = Setting("TZ");
};

}  // namespace
}  // namespace VelGame

int main(int count, char** arguments) {
  testing::InitGoogleMock(&count, arguments);
  testing::UnitTest::GetInstance()->listeners().Append(new VelGame::CleanStart);
  return RUN_ALL_TESTS();
}
