/*
 * Writes numbers and strings into texts by short formats. FormatList copies the text up to a brace
 * and hands a valid placeholder to the AppendTo of its argument, which either appends the finished
 * value or returns false with the text untouched; then the brace is copied like an ordinary
 * character. Numbers first become plain digits, and thousands marks, padding and trimming work on
 * that string.
 */
#include "engine/system/text_format.h"

#include <cctype>
#include <charconv>
#include <cstdio>

namespace engine {

namespace {

// Digits only, with an optional minus sign before them and a point inside.
void InsertThousands(std::string& number) {
  // Works from the point, or the end, towards the front, so a comma never shifts the places still
  // to come. "-1234567" gets one at 5, then one at 2, and becomes "-1,234,567"; start keeps a
  // comma from landing right behind the minus sign.
  const size_t start = number.starts_with('-') ? 1 : 0;
  size_t place = std::min(number.find('.'), number.size());
  while (place > start + 3) number.insert(place -= 3, 1, ',');
}

// Counts only the digits before the point and puts the zeros behind the sign: "-5" with 2 digits
// becomes "-05".
void PadWithZeros(std::string& number, size_t digits) {
  const size_t start = number.starts_with('-') ? 1 : 0;
  const size_t whole = std::min(number.find('.'), number.size()) - start;
  if (whole < digits) number.insert(start, digits - whole, '0');
}

std::string FixedText(double value, int decimals) {
  // Holds the longest double, 309 digits before the point, with sign, point and the 30 decimals
  // that the formats allow at most.
  char text[400];
  std::snprintf(text, sizeof text, "%.*f", decimals, value);
  // A negative number that was rounded to nothing has no sign.
  if (*text == '-' && std::string_view(text).find_first_of("123456789") == std::string_view::npos)
    return text + 1;
  return text;
}

std::string ShortestText(double value, int digits) {
  if (value == 0) return "0";
  char text[40];
  std::snprintf(text, sizeof text, "%.*G", digits, value);
  return text;
}

// A picture of digits: "00", "0.00", "#0.#".
struct DigitPicture {
  size_t whole = 0;      // digits that are always there before the point
  int decimals = 0;      // digits after the point
  int sureDecimals = 0;  // those of them that stay when they are 0

  static std::optional<DigitPicture> Read(std::string_view format) {
    if (format.empty() || format.find_first_not_of("0#.") != format.npos || format.size() > 30)
      return std::nullopt;
    DigitPicture picture;
    const size_t point = std::min(format.find('.'), format.size());
    // A # before the point adds nothing: "#0.#" gives whole 1, decimals 1 and sureDecimals 0.
    picture.whole = size_t(std::count(format.begin(), format.begin() + long(point), '0'));
    if (point == format.size()) return picture;
    const std::string_view decimals = format.substr(point + 1);
    if (decimals.find('.') != decimals.npos) return std::nullopt;
    picture.decimals = int(decimals.size());
    picture.sureDecimals = int(decimals.rfind('0') + 1);  // npos + 1 is 0
    return picture;
  }
};

// Reads "N0" as the letter N and the number 0; the number is -1 when there is none.
bool ReadLetterFormat(std::string_view format, char& letter, int& number) {
  if (format.empty() || !std::isalpha(uint8_t(format[0]))) return false;
  letter = char(std::toupper(uint8_t(format[0])));
  number = -1;
  const std::string_view digits = format.substr(1);
  if (digits.empty()) return true;
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
  // All of the rest must be the number, so "N2x" is refused; the bound of 30 keeps FixedText
  // within its buffer.
  return error == std::errc() && end == digits.data() + digits.size() && number >= 0 && number <= 30;
}

}  // namespace

bool FormatArgument::AppendTo(std::string& text, std::string_view format) const {
  if (const std::string* plain = std::get_if<std::string>(&value_)) {
    text += *plain;
    return true;
  }
  const bool isWhole = std::holds_alternative<int64_t>(value_) || std::holds_alternative<uint64_t>(value_);
  const double real = std::visit(
      [](const auto& value) -> double {
        if constexpr (std::is_arithmetic_v<std::decay_t<decltype(value)>>)
          return double(value);
        else
          return 0;
      },
      value_);
  if (!isWhole && !std::isfinite(real)) {
    text += std::isnan(real) ? "NaN" : real > 0 ? "Infinity" : "-Infinity";
    return true;
  }
  // Whole numbers keep every digit, also those that a double would lose.
  const auto fixed = [&](int decimals) {
    if (!isWhole) return FixedText(real, decimals);
    const int64_t* whole = std::get_if<int64_t>(&value_);
    std::string number = whole ? std::to_string(*whole) : std::to_string(std::get<uint64_t>(value_));
    return decimals > 0 ? number + "." + std::string(size_t(decimals), '0') : number;
  };

  if (format.empty()) {
    text += isWhole ? fixed(0) : ShortestText(real, std::holds_alternative<float>(value_) ? 7 : 15);
    return true;
  }
  if (const auto picture = DigitPicture::Read(format)) {
    std::string number = fixed(picture->decimals);
    // Zeros go only as far as the # places reach: by "0.##", 2.5 is first "2.50" and then "2.5",
    // while 2 shrinks from "2.00" to "2." and loses its point below.
    for (int extra = picture->decimals - picture->sureDecimals; extra > 0 && number.back() == '0'; extra--) {
      number.pop_back();
    }
    if (number.back() == '.') number.pop_back();
    // Without a sure digit before the point the lone zero goes too: 0.5 by "#.#" is ".5".
    if (picture->whole == 0 && number.starts_with("0.")) number.erase(0, 1);
    PadWithZeros(number, picture->whole);
    text += number;
    return true;
  }
  char letter = 0;
  int number = 0;
  if (!ReadLetterFormat(format, letter, number)) return false;
  std::string out;
  if (letter == 'N' || letter == 'F') {
    out = fixed(number < 0 ? 2 : number);
    if (letter == 'N') InsertThousands(out);
  } else if (letter == 'D' && isWhole) {
    out = fixed(0);
    PadWithZeros(out, size_t(std::max(number, 0)));
  } else {
    return false;
  }
  text += out;
  return true;
}

std::string FormatList(std::string_view text, const FormatArguments& arguments) {
  std::string out;
  out.reserve(text.size() + 16);
  while (!text.empty()) {
    const size_t open = std::min(text.find_first_of("{}"), text.size());
    out += text.substr(0, open);
    text.remove_prefix(open);
    if (text.empty()) break;
    if (text.size() > 1 && text[1] == text[0]) {  // {{ and }} stand for single braces
      out += text[0];
      text.remove_prefix(2);
      continue;
    }
    size_t index = 0;
    // In "{0:N0}" the number ends at 2 and close is 5, so the format is the "N0" between them. An
    // index beyond the arguments, or something other than a colon or the closing brace after it,
    // makes this no placeholder.
    const auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), index);
    const size_t close = text.find('}');
    const size_t after = size_t(end - text.data());
    const bool isPlaceholder = text[0] == '{' && close != text.npos && error == std::errc() &&
                               index < arguments.size() && (after == close || text[after] == ':');
    const std::string_view format =
        isPlaceholder && after < close ? text.substr(after + 1, close - after - 1) : "";
    if (isPlaceholder && arguments[index].AppendTo(out, format)) {
      text.remove_prefix(close + 1);
    } else {
      out += text[0];
      text.remove_prefix(1);
    }
  }
  return out;
}

std::string NumberText(const FormatArgument& value, std::string_view format) {
  std::string text;
  // A refused format has added nothing, and the empty one is never refused, so the value appears
  // exactly once.
  if (!value.AppendTo(text, format)) value.AppendTo(text, "");
  return text;
}

std::string TimeText(int64_t seconds) {
  // 90061 seconds are one day and 3661 seconds, which gives "01:01:01"; the sign of the remainder
  // is dropped.
  const int64_t ofDay = std::abs(seconds % 86400);
  return Format("{0:00}:{1:00}:{2:00}", ofDay / 3600, ofDay / 60 % 60, ofDay % 60);
}

}  // namespace engine
