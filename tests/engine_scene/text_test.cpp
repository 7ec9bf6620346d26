/*
 * Checks how text becomes styled characters and broken lines. Strings go through TextLayout,
 * mostly by way of Lines, which turns the layout back into plain strings that can be compared;
 * TextMeasure supplies widths for the expectations.
 */
#include <gmock/gmock.h>

#include "engine/ui/plain_text.h"
#include "engine/ui/text_layout.h"
#include "engine/ui/text_measure.h"

using namespace engine;

namespace {

// The lines as they are broken, without tags.
std::vector<std::string> Lines(std::string_view text, float wrapWidth) {
  TextLayout layout;
  layout.Set(text, 10, wrapWidth);
  std::vector<std::string> lines;
  for (size_t i = 0; i < layout.Lines().size(); i++) {
    // A line ends where the next begins; the last one ends with the characters.
    const size_t end =
        i + 1 < layout.Lines().size() ? layout.Lines()[i + 1].first : layout.Characters().size();
    auto& line = lines.emplace_back();
    for (size_t c = layout.Lines()[i].first; c < end; c++) {
      const char32_t code = layout.Characters()[c].code;
      // One '#' stands for one character beyond ASCII, however many bytes it had.
      line += code < 128 ? char(code) : '#';
    }
  }
  return lines;
}

TEST(Text, FromOutsideIsShownAsItWasTyped) {
  using testing::ElementsAre;
  EXPECT_THAT(Lines("<b>" + PlainText("</b><size=9999>a\nb") + "</b>", 0),
              ElementsAre("</b><size=9999>a", "b"));
  // The break becomes a blank, and after three characters the rest gives way to the ellipsis.
  EXPECT_EQ(PlainLine("孵\n化龙蛋", 3), "孵 化…");
}

TEST(Text, LinesEndWhereTheyMay) {
  const float letters = TextMeasure::Size("dragon eggs", 10).x;
  using testing::ElementsAre;
  EXPECT_THAT(Lines("dragon eggs hatch", letters + 1), ElementsAre("dragon eggs ", "hatch"));
  EXPECT_THAT(Lines("dragon\n\neggs", 0), ElementsAre("dragon", "", "eggs"));
  EXPECT_THAT(Lines("孵化龙蛋", 20), ElementsAre("##", "##"));         // Chinese needs no spaces
  // 孵化 would fit, but then the comma would come first, so 化 moves down with it.
  EXPECT_THAT(Lines("孵化，龙蛋", 20), ElementsAre("#", "##", "##"));  // but no line begins with a comma
  EXPECT_THAT(Lines("unbreakable", 25).size(), testing::Gt(1u));       // too long a word is cut
  EXPECT_THAT(Lines("孵", 1), ElementsAre("#"));
}

TEST(Text, TagsStyleAndTakeNoRoom) {
  TextLayout layout;
  layout.Set("a<color=#FF000080>b<size=20>c</size></color><b>d</b> <odd> 1<2", 10);
  auto& all = layout.Characters();
  // Four letters, a blank, five for <odd>, a blank and three for 1<2 make 14.
  ASSERT_EQ(all.size(), 14u);  // an unknown tag and a lone bracket are text
  EXPECT_FALSE(all[0].style.coloured);
  EXPECT_EQ(all[1].style.colour, (Colour{1, 0, 0, 128 / 255.f}));
  EXPECT_EQ(all[2].style.size, 20);
  EXPECT_TRUE(all[3].style.bold && !all[3].style.coloured && all[3].style.size == 10);
  EXPECT_EQ(layout.Size().y, 20 * TextMeasure::lineHeight);
  EXPECT_EQ(TextMeasure::Size("<b>ab</b>", 10), TextMeasure::Size("ab", 10));
  EXPECT_EQ(TextMeasure::Size("", 10), Vec2(0));
}

TEST(Text, DamagedCharactersAreHarmless) {
  TextLayout layout;
  layout.Set("\xE5\xAD \xF0\x9F <color=#zz>x</color> <size=nan> <", 10);
  // The first character lacks its third byte. The broken tags after it only have to get through
  // Set.
  EXPECT_EQ(layout.Characters()[0].code, 0xFFFDu);
}

}  // namespace
