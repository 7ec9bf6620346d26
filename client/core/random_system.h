#pragma once
#include "client/core/singleton.h"

namespace VelGame {

// Makes random codes for people to read or type. They are no secrets: never use one as a key.
class RandomSystem : public Singleton<RandomSystem> {
 public:
  void Init() override {}

  static std::string GenerateCheckCodeNum(int32_t codeCount);  // digits
  static std::string GenerateCheckCode(int32_t codeCount);     // digits and capitals
  // Items of the list "a,b,c,", joined. What follows the last comma is never drawn, and no item twice in a
  // row where there is a choice.
  static std::string GetRandomCode(std::string_view allChar, int32_t codeCount);
  static int32_t GetRandomInt(int32_t minNum, int32_t maxNum);  // maxNum is not among them
};

}  // namespace VelGame
