#include "engine/system/md5.h"

#include <bit>

namespace engine {

std::string Md5(std::string_view bytes) {
  static const std::array<uint32_t, 64> sines = [] {
    std::array<uint32_t, 64> all{};
    for (int i = 0; i < 64; i++)
      all[size_t(i)] = uint32_t(std::floor(std::fabs(std::sin(i + 1.0)) * 4294967296.0));
    return all;
  }();
  static constexpr int turns[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};

  // The end: a single bit, zeros, and the length in bits, so that whole blocks of 64 bytes result.
  std::string end(1, '\x80');
  end.resize(1 + (119 - bytes.size() % 64) % 64);
  for (int i = 0; i < 8; i++) end += char(uint64_t(bytes.size()) * 8 >> 8 * i);
  const std::string tail = std::string(bytes.substr(bytes.size() / 64 * 64)) + end;

  std::array<uint32_t, 4> sum = {0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476};
  const auto addBlock = [&sum](const char* block) {
    std::array<uint32_t, 16> words{};
    for (size_t i = 0; i < 64; i++) words[i / 4] |= uint32_t(uint8_t(block[i])) << 8 * (i % 4);
    auto [a, b, c, d] = sum;
    for (uint32_t i = 0; i < 64; i++) {
      uint32_t mix = 0, word = 0;
      switch (i / 16) {
        case 0:
          mix = (b & c) | (~b & d), word = i;
          break;
        case 1:
          mix = (d & b) | (~d & c), word = 5 * i + 1;
          break;
        case 2:
          mix = b ^ c ^ d, word = 3 * i + 5;
          break;
        case 3:
          mix = c ^ (b | ~d), word = 7 * i;
          break;
      }
      const uint32_t next = b + std::rotl(a + mix + sines[i] + words[word % 16], turns[i / 16][i % 4]);
      a = d, d = c, c = b, b = next;
    }
    sum[0] += a, sum[1] += b, sum[2] += c, sum[3] += d;
  };
  for (size_t i = 0; i + 64 <= bytes.size(); i += 64) addBlock(bytes.data() + i);
  for (size_t i = 0; i < tail.size(); i += 64) addBlock(tail.data() + i);

  std::string text;
  for (const uint32_t part : sum) {
    for (int i = 0; i < 4; i++) {
      const uint32_t byte = part >> 8 * i & 255;
      text += "0123456789ABCDEF"[byte >> 4];
      text += "0123456789ABCDEF"[byte & 15];
    }
  }
  return text;
}

}  // namespace engine
