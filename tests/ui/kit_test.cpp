// The helpers of the kit that no dialog's own test reaches.
#include "client/ui/widgets.h"
#include "tests/support/stage.h"

using namespace VelGame;

TEST(Kit, ALongListDrawsOnlyTheRowsInView) {
  Stage stage{R"({ "List": { "template": "ui/list", "ScrollList": { "pattern": "@ui/text" } } })"};
  auto& list = stage.Get<engine::ScrollList>("List");
  std::vector<std::string> lines(1000, "line");
  lines.back() = "last";
  FillList<engine::Text>(list, list, lines, [](engine::Text& row, auto& line) { row.text = line; });
  lines.clear();
  stage.Tick(2);
  EXPECT_FALSE(list.RowOf(999));
  list.ScrollToRow(999);
  stage.Tick(2);
  ASSERT_TRUE(list.RowOf(999));
  EXPECT_EQ(std::string(list.RowOf(999)->Find<engine::Text>()->text), "last");
}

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
