/*
 * Checks the formatting of values into texts and the reading and writing of UTF-8. Format's
 * results are compared with exact strings, including patterns that it must leave as they are; the
 * UTF-8 test takes characters off the front of a view one by one.
 */
#include "engine/system/text_format.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Format, PutsValuesIntoTexts) {
  // Exact halves go to the even digit: 1234.25 gives 1,234.2 but 1234567.5 gives 1,234,568.
  // INT64_MIN can't simply change its sign, as its positive value doesn't fit. TimeText drops
  // whole days.
  const std::pair<std::string, const char*> cases[] = {
      {Format("{1} of {0}, {1}", 7, "egg"), "egg of 7, egg"},
      {Format("{0:N0} {1:N0} {2:N0}", 1234567, -1234, 999), "1,234,567 -1,234 999"},
      {Format("{0:N0}", INT64_MIN), "-9,223,372,036,854,775,808"},
      {Format("{0:N0} {1:N1}", 1234567.5, 1234.25), "1,234,568 1,234.2"},
      {Format("{0:D2}:{1:00}:{2:D2}", 7, 5, 123), "07:05:123"},
      {Format("{0:D2} {1:00}", -7, -7.6f), "-07 -08"},
      {Format("{0:0.00} {1:0.0} {2:f1} {3:f0} {4:#0}", 4.5, 12, 2.25f, 59.9f, 0.5f), "4.50 12.0 2.2 60 0"},
      {Format("{0:0.##} {1:#.0}", 2.5, 0.25), "2.5 .2"},
      {Format("{0} {1} {2} {3}", 0.025f * 60, 0.1f, 1234567.8f, 1e10f), "1.5 0.1 1234568 1E+10"},
      {Format("{0} {1} {2}", 0.1 + 0.2, -0.0f, true), "0.3 0 True"},
      {Format("{0:f1}", -0.01), "0.0"},
      // What makes no sense stays.
      {Format("{1} {x} {} {0 {0:Q} {0:N99} {0", 1), "{1} {x} {} {0 {0:Q} {0:N99} {0"},
      {Format("{{0}} }{0}{99999999999999999999}", 1), "{0} }1{99999999999999999999}"},
      {TimeText(86400 + 3 * 3600 + 4 * 60 + 5), "03:04:05"}};
  for (const auto& [text, wanted] : cases) EXPECT_EQ(text, wanted);
}

TEST(Utf8, ReadsAndWritesCharacters) {
  std::string_view text = "aé龙🐉";
  // Four characters in 1 + 2 + 3 + 4 = 10 bytes.
  EXPECT_EQ(Utf8::Count(text), 4);
  EXPECT_EQ(Utf8::First(text, 3), "aé龙");
  std::string copy;
  while (!text.empty()) Utf8::Append(copy, Utf8::Next(text));
  EXPECT_EQ(copy, "aé龙🐉");
  // A stray byte, an overlong form, a cut character and a surrogate. Next has to use up at least
  // one byte or the loop wouldn't end.
  for (const char* bad : {"\xff", "\xc0\xaf", " \xe9\xbe", "\xed\xa0\x80"}) {
    std::string_view rest = bad;
    while (rest.size() > 1) Utf8::Next(rest);
    EXPECT_EQ(Utf8::Next(rest), 0xFFFDu);
  }
}

}  // namespace
}  // namespace engine
