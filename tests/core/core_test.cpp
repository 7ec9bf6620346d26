#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "client/core/common_utils.h"
#include "client/core/lang_json_text_data.h"
#include "client/core/random_system.h"
#include "client/ui/ui_packer.h"
#include "engine/system/files.h"
#include "engine/system/resources.h"
#include "tests/support/temp_folder.h"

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
  const std::pair<float, const char*> coarse[] = {
      {999.5f, "999.5"}, {999999, "999K"}, {2500000, "2M"}, {-1500, "-2K"}};
  for (auto& [number, text] : coarse) EXPECT_EQ(CommonUtils::AbbreviateNumber2(number), text);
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

TEST(Language, ReadsAFileOfTexts) {
  const TempFolder folder;
  std::filesystem::create_directory(folder / "Lang");
  engine::Files::WriteSafely(folder / "Lang/some.json", R"({"NotDefine": "?", "ETestStr0": "{0} eggs"})");
  engine::Resources::AddRoot(folder.Path());
  const auto texts = LangJsonTextData::Create("some");
  ASSERT_TRUE(texts);
  EXPECT_EQ(texts->GetFormat(LangSystem::ETestStr::Test0, 3), "3 eggs");
  EXPECT_EQ(texts->GetText("C"), "?C");
  EXPECT_FALSE(LangJsonTextData::Create("none"));
}

TEST(RandomCodes, DrawNeitherTheLastItemNorOneTwiceInARow) {
  EXPECT_THAT(RandomSystem::GetRandomCode("a,b,c", 6), testing::AnyOf("ababab", "bababa"));
  EXPECT_EQ(RandomSystem::GetRandomCode("a", 2), "aa");
  EXPECT_THAT(RandomSystem::GenerateCheckCode(40), testing::MatchesRegex("[0-9A-Z]{40}"));
}

TEST(UIPacker, FillsTwentyFourBits) {
  EXPECT_EQ(UIPacker::ToFloat(1, 2), 16777215);
  EXPECT_EQ(UIPacker::ToFloat(0.5f, 0, 0), 127);
  EXPECT_EQ(UIPacker::ToFloat(-1, 0, 0, 1), 63 * 262144);
}
