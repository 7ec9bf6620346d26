#include "engine/ui/plain_text.h"

#include <algorithm>

#include "engine/system/utf8.h"

namespace engine {

std::string PlainText(std::string_view text, size_t mostLetters) {
  std::string plain;
  for (size_t count = 0; !text.empty(); ++count) {
    if (count == mostLetters) return plain + "…";
    const std::string_view before = text;
    const char32_t code = Utf8::Next(text);
    plain += before.substr(0, before.size() - text.size());
    if (code == '<') plain += "\u2060";  // a word joiner: never drawn, and no tag begins with it
  }
  return plain;
}

std::string PlainLine(std::string_view text, size_t mostLetters) {
  std::string line = PlainText(text, mostLetters);
  std::replace(line.begin(), line.end(), '\n', ' ');
  return line;
}

}  // namespace engine
