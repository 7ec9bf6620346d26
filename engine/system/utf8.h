// Text is UTF-8 everywhere. These read and write single characters of it.
#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

class Utf8 {
 public:
  // Takes the first character off the text; U+FFFD for each byte that is no part of one.
  static char32_t Next(std::string_view& text);
  static void Append(std::string& text, char32_t character);
  static int Count(std::string_view text);
  // At most so many characters from the start.
  static std::string_view First(std::string_view text, int count);
};

inline char32_t Utf8::Next(std::string_view& text) {
  if (text.empty()) return 0;
  const uint8_t first = uint8_t(text[0]);
  const size_t size = first < 0x80       ? 1
                      : first >> 5 == 6  ? 2
                      : first >> 4 == 14 ? 3
                      : first >> 3 == 30 ? 4
                                         : 0;
  char32_t character = size == 1 ? first : first & (0x7Fu >> size);
  bool isGood = size != 0 && size <= text.size();
  for (size_t i = 1; isGood && i < size; i++) {
    isGood = (uint8_t(text[i]) & 0xC0) == 0x80;
    character = character << 6 | (uint8_t(text[i]) & 0x3F);
  }
  static constexpr char32_t least[] = {0, 0, 0x80, 0x800, 0x10000};
  isGood = isGood && character >= least[size] && character <= 0x10FFFF &&
           (character < 0xD800 || character > 0xDFFF);
  text.remove_prefix(isGood ? size : 1);
  return isGood ? character : 0xFFFD;
}

inline void Utf8::Append(std::string& text, char32_t c) {
  if (c > 0x10FFFF || (c >= 0xD800 && c <= 0xDFFF)) c = 0xFFFD;
  if (c < 0x80) {
    text += char(c);
    return;
  }
  const int more = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
  text += char((0xFF00 >> (more + 1) & 0xFF) | c >> 6 * more);
  for (int i = more - 1; i >= 0; i--) text += char(0x80 | (c >> 6 * i & 0x3F));
}

inline int Utf8::Count(std::string_view text) {
  int count = 0;
  for (; !text.empty(); count++) Next(text);
  return count;
}

inline std::string_view Utf8::First(std::string_view text, int count) {
  std::string_view rest = text;
  while (count-- > 0 && !rest.empty()) Next(rest);
  return text.substr(0, text.size() - rest.size());
}

}  // namespace engine
