#pragma once
#include "client/core/singleton.h"
#include "client/proto/msg.pb.h"

namespace VelGame {

// The place for the player's side in an A/B test. No test is in force: nobody asks the server, and an answer
// changes nothing.
class ABTestSystem : public Singleton<ABTestSystem> {
 public:
  enum class EABType { A, B };

  bool isABTest = false;
  EABType testType = EABType::B;
  std::optional<Msg::ABTestDataResponse> res;

  void Init() override {}
  void InitRes(const Msg::ABTestDataResponse&) {}
};

}  // namespace VelGame
