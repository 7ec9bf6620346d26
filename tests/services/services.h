#pragma once
#include "client/data/data_system.h"
#include "client/startup/game_system.h"
#include "client/ui/pages.h"
#include "client/ui/ui_popup_windows.h"
#include "client/ui/ui_system.h"
#include "tests/support/player.h"

namespace VelGame {

using testing::ElementsAre;
using testing::HasSubstr;

class ServicesTest : public PlayTest {
 protected:
  using Popup = UIPopupItem::UIPopupEnum;

  void OpenFromMenu(const std::string& item) {
    Tap("Menu/Open/Button");
    Run(0.5f);
    Tap("Menu/" + item);
    Run(0.6f);
  }
  bool HasDot(const std::string& item) {
    for (auto& button : world->Root().FindAllBelow<MenuItemController>(true))
      if (button->Name() == item) return button->IsMarked();
    throw std::runtime_error("the menu has no " + item);
  }
  static bool HasPopup(Popup kind) { return UISystem::Instance().uiPopupWindows->HasPopup(kind); }
  static int64_t Gems() { return Player().GetRes(EPlayerResType::Gem); }
  // The program ends, the time passes, and the player comes back to whatever greets him.
  void ComeBackAfter(double seconds) {
    Settle();
    Quit();
    Skip(seconds);
    Launch();
    GameSystem::Instance().loginNum = 1;  // the shop greets only at the first loading
    Reach("GamePlayScene");
    Run(0.7f);
  }
};

}  // namespace VelGame
