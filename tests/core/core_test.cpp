#include <gtest/gtest.h>

#include "client/core/common_utils.h"
#include "client/core/lang_system.h"

using namespace VelGame;

TEST(CommonUtils, ShortensCounts) {
  const std::pair<const char*, const char*> cases[] = {{"999", "999"},
                                                       {"999999", "999,999"},
                                                       {"1000000", "1,000K"},
                                                       {"1234567", "1,235K"},
                                                       {"99999999", "100,000K"},
                                                       {"99999499", "99,999K"},
                                                       {"999500000", "1,000M"},
                                                       {"123456789", "123M"},
                                                       {"100000000000", "100B"},
                                                       {"1000000000000000", "1,000T"},
                                                       {"9223372036854775807", "9,223aa"}};
  for (auto& [digits, text] : cases) EXPECT_EQ(CommonUtils::AbbreviateNumber1(digits), text);
  EXPECT_EQ(CommonUtils::SplitStringWithComma(-1234.5), "-1,234");
}

TEST(Bezier, FollowsItsPoints) {
  EXPECT_EQ(BezierUtils::Bezier({{0, 0}, {2, 4}}, 0.5f), engine::Vec2(1, 2));
  EXPECT_EQ(BezierUtils::Bezier({{0, 0}, {1, 2}, {2, 0}}, 0.5f), engine::Vec2(1, 1));
  EXPECT_FALSE(BezierUtils::Bezier({{0, 0}}, 0.5f));
  const auto list = BezierUtils::GetBeizerList({0, 0, 0}, {1, 0, 0}, {2, 0, 0}, 4);
  ASSERT_EQ(list.size(), 4u);
  EXPECT_EQ(list.back().x, 2);
}

TEST(Language, SpeaksEnglishAndShowsMissingKeys) {
  engine::World world;
  auto& lang = LangSystem::Instance();
  lang.ResetTableLang("French");
  EXPECT_EQ(lang.nowLang, "English");
  EXPECT_EQ(TableText("TEXT_NO_SUCH_KEY"), "TEXT_NO_SUCH_KEY");
  EXPECT_EQ(TableFormat("{1} of {0}", 3, "x"), "x of 3");
}
