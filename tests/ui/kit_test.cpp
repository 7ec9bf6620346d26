// The helpers of the kit that no dialog's own test reaches.
#include "client/ui/widgets.h"
#include "tests/support/stage.h"

using namespace VelGame;

TEST(Kit, ACountdownEndsAtZero) {
  Stage stage{R"({ "Time": { "template": "ui/text" } })"};
  auto& time = stage.Get<engine::Text>("Time");
  const auto counting = time.Start(CountDown(time, 2, [](int64_t left) { return std::to_string(left); }));
  stage.Tick(45);
  EXPECT_EQ(std::string(time.text), "1");
  stage.Tick(20);
  EXPECT_EQ(std::string(time.text), "0");
  EXPECT_FALSE(counting);
}
