// The dragon team's dialog.
#pragma once
#include "client/ui/dialog.h"
#include "client/ui/tabbed_dialog.h"

namespace VelGame {

class DlgTeamInfo : public Dialog, public TabbedDialog {
  COMPONENT(DlgTeamInfo)
 public:
  static constexpr std::string_view DlgName = "DlgTeamInfo";
  void ActionTab(int32_t) override {}  // 0: the team, 1: the shards
};

}  // namespace VelGame
