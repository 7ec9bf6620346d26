/*
 * Builds codes piece by piece from the shared random generator; a count of zero or less gives an
 * empty code.
 */
#include "client/core/random_system.h"

#include "engine/system/random.h"

namespace VelGame {

int32_t RandomSystem::GetRandomInt(int32_t minNum, int32_t maxNum) {
  return engine::Random::Shared().Int(minNum, maxNum);
}

std::string RandomSystem::GenerateCheckCodeNum(int32_t codeCount) {
  std::string code;
  for (int32_t i = 0; i < codeCount; ++i) code += char('0' + GetRandomInt(0, 10));
  return code;
}

std::string RandomSystem::GenerateCheckCode(int32_t codeCount) {
  std::string code;
  for (int32_t i = 0; i < codeCount; ++i) {
    const int32_t n = GetRandomInt(0, INT32_MAX);
    code += char(n % 2 == 0 ? '0' + n % 10 : 'A' + n % 26);
  }
  return code;
}

std::string RandomSystem::GetRandomCode(std::string_view allChar, int32_t codeCount) {
  std::vector<std::string_view> items;
  for (size_t comma; (comma = allChar.find(',')) != allChar.npos; allChar.remove_prefix(comma + 1))
    items.push_back(allChar.substr(0, comma));
  // Without a comma the whole text is the one item, so count is at least 1 and the remainder below
  // is defined.
  if (items.empty()) items.push_back(allChar);
  const auto count = int32_t(items.size());
  std::string code;
  for (int32_t i = 0, index = 0; i < codeCount; ++i) {
    // A step of 1 to count - 1 around the list can't end where it began: from index 2 of 3, steps
    // 1 and 2 lead to 0 and 1.
    index = (i == 0 ? GetRandomInt(0, count) : index + GetRandomInt(1, count)) % count;
    code += items[size_t(index)];
  }
  return code;
}

}  // namespace VelGame
