// The award for each of a new player's first seven days.
#pragma once
#include "client/board/scene/entry_dialog.h"
#include "engine/objects/object.h"

namespace VelGame {

// One award a day (UTC), seven in all. The server counts them.
class DlgSevenDayAward : public engine::Component, public EntryDialog {
  COMPONENT(DlgSevenDayAward)
 public:
  static constexpr std::string_view DlgName = "DlgSevenDayAward";

  static bool IsCanGetAward();     // and the function is open
  static bool IsCanShowByGuide();  // the tutorial opens the function
  bool IsDue() override { return IsCanGetAward(); }
};

}  // namespace VelGame
