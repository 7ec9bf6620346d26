// The dragon team's dialog.
#pragma once
#include "engine/objects/object.h"

namespace VelGame {

class DlgTeamInfo : public engine::Component {
  COMPONENT(DlgTeamInfo)
 public:
  static constexpr std::string_view DlgName = "DlgTeamInfo";
  void ActionTab(int32_t) {}  // 0: the team, 1: the shards
};

}  // namespace VelGame
