// The two gifts that the play scene offers at its start.
#pragma once
#include "client/board/scene/entry_dialog.h"
#include "engine/objects/object.h"

namespace VelGame {

// Bought once.
class DlgIAPFirstGift : public engine::Component, public EntryDialog {
  COMPONENT(DlgIAPFirstGift)
 public:
  static constexpr std::string_view DlgName = "DlgIAPFirstGift";
  static bool IsCanGetAward();  // not bought yet, and the first time in this run
  bool IsDue() override { return IsCanGetAward(); }
};

// Bought once, then one reward a day for seven days.
class DlgIAPSevenDay : public engine::Component, public EntryDialog {
  COMPONENT(DlgIAPSevenDay)
 public:
  static constexpr std::string_view DlgName = "DlgIAPSevenDay";
  static bool IsCanGetAward();  // a day's reward waits
  static bool IsCanShow();      // the same, the first time in this run
  bool IsDue() override { return IsCanShow(); }
};

}  // namespace VelGame
