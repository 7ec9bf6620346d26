// Texts with numbers in them, as the tables write them: "{0:N0} of {1}". The same in every country.
//
//   {0}        the value itself; a float with up to 7 digits
//   {0:N0}     thousands: 1,234,567            {0:D2}    at least two digits: 07
//   {0:f1}     one decimal: 2.5                {0:0.00}, {0:00}, {0:#0}   digits by a picture
//
// Halves are rounded to the even neighbour. A placeholder that makes no sense stays in the text as it is.
#pragma once
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

#include "engine/system/utf8.h"

namespace engine {

// One value to be put into a text.
class FormatArgument {
 public:
  template <class T>
    requires(std::is_arithmetic_v<T> || std::is_enum_v<T>)
  FormatArgument(T value) {
    if constexpr (std::is_same_v<T, bool>)
      value_ = std::string(value ? "True" : "False");
    else if constexpr (std::is_floating_point_v<T>)
      value_ = value;
    else if constexpr (std::is_same_v<T, uint64_t>)
      value_ = value;
    else
      value_ = int64_t(value);
  }
  FormatArgument(std::string text) : value_(std::move(text)) {}
  FormatArgument(std::string_view text) : value_(std::string(text)) {}
  FormatArgument(const char* text) : value_(std::string(text)) {}

  // False when the format makes no sense for this value; text is then left alone.
  bool AppendTo(std::string& text, std::string_view format) const;

 private:
  std::variant<int64_t, uint64_t, float, double, std::string> value_;
};

using FormatArguments = std::vector<FormatArgument>;

std::string FormatList(std::string_view text, const FormatArguments& arguments);

template <class... Arguments>
std::string Format(std::string_view text, const Arguments&... arguments) {
  return FormatList(text, FormatArguments{FormatArgument(arguments)...});
}

// One value alone: NumberText(0.5f, "0.00") is "0.50".
std::string NumberText(const FormatArgument& value, std::string_view format = "");

// "hh:mm:ss"; whole days are left out.
std::string TimeText(int64_t seconds);

}  // namespace engine
