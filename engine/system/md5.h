// MD5, to compare downloads with what the server says of them. It protects nothing against a forger.
#pragma once
#include <string>
#include <string_view>

namespace engine {

// 32 hexadecimal digits in upper case.
std::string Md5(std::string_view bytes);

}  // namespace engine
