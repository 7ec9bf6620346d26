// Text from outside, made fit to be shown: whoever wrote it decides neither how it looks nor how much room it
// takes. Its tags are shown as they were typed, and what is too long ends in "…".
#pragma once
#include <string>
#include <string_view>

namespace engine {

// A notice or a mail. Its line breaks stay: let it scroll or shrink.
std::string PlainText(std::string_view text, size_t mostLetters = 2000);
// A name or a title, in one line.
std::string PlainLine(std::string_view text, size_t mostLetters = 24);

}  // namespace engine
