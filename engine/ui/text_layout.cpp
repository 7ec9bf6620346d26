/*
 * Turns a text with tags into placed characters, grouped in lines. Set goes through the text once:
 * TakeTag changes the current style, Append puts each character at the pen, and Wrap moves the end
 * of a line that got too wide to a new one. A character has its x at once, though Wrap may shift
 * it, but its y only when EndLine closes the line, because the tallest character decides where the
 * baseline lies.
 */
#include "engine/ui/text_layout.h"

#include <charconv>

#include "engine/objects/fields.h"
#include "engine/system/utf8.h"
#include "engine/ui/text_measure.h"

namespace engine {

namespace {

// From a line's top to its baseline, at size 1: puts capitals and Chinese characters in the line's middle.
constexpr float baselineDepth = 0.96f;
// Set drops it, but one right after a '<' keeps TakeTag from knowing the tag's name, so the tag
// shows as text.
constexpr char32_t wordJoiner = 0x2060;  // takes no room; see PlainText

bool IsSpace(char32_t c) { return c == ' ' || c == '\t' || c == 0x3000; }
bool IsIdeograph(char32_t c) { return c >= 0x2E80 && c < 0xFB00; }  // lines may end beside these

bool MayStartLine(char32_t c) {
  constexpr std::u32string_view never = U"，。、！？；：）》」』】”’…,.!?;:)%]";
  return never.find(c) == never.npos;
}
bool MayEndLine(char32_t c) {
  constexpr std::u32string_view never = U"（《「『【“‘([";
  return never.find(c) == never.npos;
}

std::optional<Colour> ColourByName(std::string_view name) {
  static const std::map<std::string_view, Colour> names{
      {"white", {1, 1, 1}},        {"black", {0, 0, 0}},      {"red", {1, 0, 0}},
      {"green", {0, 0.5f, 0}},     {"lime", {0, 1, 0}},       {"blue", {0, 0, 1}},
      {"yellow", {1, 0.92f, 0}},   {"orange", {1, 0.65f, 0}}, {"grey", {0.5f, 0.5f, 0.5f}},
      {"gray", {0.5f, 0.5f, 0.5f}}};
  if (const auto found = names.find(name); found != names.end()) return found->second;
  return ReadColour(name);
}

}  // namespace

// False leaves the text and the style as they were, and Set then lays out the '<' like any other
// character.
bool TextLayout::TakeTag(std::string_view& text) {
  const size_t close = text.find('>');
  if (close == text.npos) return false;
  std::string_view tag = text.substr(1, close - 1);
  if (tag.starts_with('/')) {
    // Only the innermost open tag can be closed. If size was opened inside b, a closing b shows as
    // text while size is open.
    if (tags_.empty() || tags_.back().name != tag.substr(1)) return false;
    style_ = tags_.back().outside;
    tags_.pop_back();
  } else {
    const size_t equals = std::min(tag.find('='), tag.size());
    const std::string_view name = tag.substr(0, equals), value = tag.substr(std::min(equals + 1, tag.size()));
    TextStyle inside = style_;
    if (name == "b") {
      inside.bold = true;
    } else if (name == "color") {
      const auto colour = ColourByName(value);
      if (!colour) return false;
      inside.colour = *colour;
      inside.coloured = true;
    } else if (name == "size") {
      const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), inside.size);
      // The range is tested in the positive and then negated, so that NaN, which from_chars can
      // read, is refused too.
      if (error != std::errc() || !(inside.size >= 0 && inside.size < 10000)) return false;
    } else {
      return false;
    }
    // The name points into the text given to Set, so the entry is of use only until Set returns.
    tags_.push_back({name, style_});
    style_ = inside;
  }
  text.remove_prefix(close + 1);
  return true;
}

void TextLayout::Set(std::string_view text, float fontSize, float wrapWidth) {
  characters_.clear();
  lines_.clear();
  tags_.clear();
  style_ = {};
  style_.size = fontSize;
  size_ = Vec2(0);
  wrapWidth_ = wrapWidth;
  pen_ = 0;
  breakAt_ = 0;
  if (text.empty()) return;
  lines_.push_back({});
  while (!text.empty()) {
    if (text[0] == '<' && TakeTag(text)) continue;
    const char32_t code = Utf8::Next(text);
    if (code == '\n') {
      EndLine(characters_.size(), pen_);
      lines_.push_back({characters_.size(), 0});
      breakAt_ = characters_.size();
      pen_ = 0;
    } else if (code != '\r' && code != wordJoiner) {
      Append(code);
    }
  }
  EndLine(characters_.size(), pen_);
}

void TextLayout::Append(char32_t code) {
  const size_t index = characters_.size();
  // No break is noted before a space, so spaces stay at the end of the line they follow.
  if (index > lines_.back().first && MayStartLine(code) && !IsSpace(code)) {
    const char32_t before = characters_.back().code;
    if (IsSpace(before) || ((IsIdeograph(before) || IsIdeograph(code)) && MayEndLine(before)))
      breakAt_ = index;
  }
  characters_.push_back({code, {pen_, 0}, style_});
  pen_ += TextMeasure::Advance(code) * style_.size;
  // Spaces may hang over the edge without a wrap. The 0.01 keeps rounding from wrapping a text
  // that just fits.
  if (wrapWidth_ > 0 && pen_ > wrapWidth_ + 0.01f && !IsSpace(code)) Wrap();
}

// The last character went over the edge: the line ends at
// the last place where it may, or else right before it.
void TextLayout::Wrap() {
  const size_t first = lines_.back().first;
  // Take "ab cd" with every advance 10 and a wrap width of 40: d takes the pen to 50, and breakAt_
  // is 3, the c. The line ends there with width 20, as its last space doesn't count. Then c and d
  // shift by 30 to 0 and 10, and the pen goes to 20.
  const size_t next = breakAt_ > first ? breakAt_ : characters_.size() - 1;
  if (next == first) return;  // a single character stays, however wide
  size_t end = next;
  while (end > first && IsSpace(characters_[end - 1].code)) end--;
  const float width = end < characters_.size() ? characters_[end].pen.x : pen_;
  EndLine(next, width);
  const float shift = characters_[next].pen.x;
  for (size_t i = next; i < characters_.size(); i++) characters_[i].pen = {characters_[i].pen.x - shift, 0};
  pen_ -= shift;
  lines_.push_back({next, 0});
  breakAt_ = next;
}

void TextLayout::EndLine(size_t end, float width) {
  Line& line = lines_.back();
  line.width = width;
  // A line without characters is as high as the current style.
  float tallest = end > line.first ? 0 : style_.size;
  for (size_t i = line.first; i < end; i++) tallest = std::max(tallest, characters_[i].style.size);
  // At size 20 the first baseline is at -19.2 and the line is 24 high, so the baseline of a second
  // such line is at -43.2.
  for (size_t i = line.first; i < end; i++) characters_[i].pen.y = -(size_.y + tallest * baselineDepth);
  size_.x = std::max(size_.x, width);
  size_.y += tallest * TextMeasure::lineHeight;
}

}  // namespace engine
