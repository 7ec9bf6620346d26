/*
 * Hashes the bytes with MD5Data from the system's md5.h and turns its lower-case digits into upper
 * case.
 */
#include "engine/system/md5.h"

#include <md5.h>

#include <cctype>

namespace engine {

std::string Md5(std::string_view bytes) {
  char digits[MD5_DIGEST_STRING_LENGTH];
  std::string text = MD5Data(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size(), digits);
  for (char& digit : text) digit = char(std::toupper(digit));
  return text;
}

}  // namespace engine
