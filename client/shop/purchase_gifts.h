// The two gifts that the play scene offers at its start.
#pragma once
#include "engine/objects/object.h"

namespace VelGame {

// Bought once.
class DlgIAPFirstGift : public engine::Component {
  COMPONENT(DlgIAPFirstGift)
 public:
  static constexpr std::string_view DlgName = "DlgIAPFirstGift";
  static bool IsCanGetAward();  // not bought yet, and the first time in this run
};

// Bought once, then one reward a day for seven days.
class DlgIAPSevenDay : public engine::Component {
  COMPONENT(DlgIAPSevenDay)
 public:
  static constexpr std::string_view DlgName = "DlgIAPSevenDay";
  static bool IsCanGetAward();  // a day's reward waits
  static bool IsCanShow();      // the same, the first time in this run
};

}  // namespace VelGame
