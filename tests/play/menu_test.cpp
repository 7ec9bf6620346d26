/*
 * Plays the menu of the board through real taps. One test opens an entry at a time and expects a
 * dialog behind it; the other unlocks functions one after the other and compares where the entries
 * stand. Both go through the same button, which must be tapped before an entry can be.
 */
#include "client/board/hud/panel_game_play_menu_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/data/data_system.h"
#include "tests/support/player.h"

namespace VelGame {

class Menu : public PlayTest {};

TEST_F(Menu, EveryButtonLeadsToADialog) {
  BeRich();
  Enter();
  const auto buttons =
      GamePlayScene::Instance->panelMenu->menuObjects->FindAllBelow<MenuItemController>(true);
  ASSERT_FALSE(buttons.empty());
  for (const auto& button : buttons) {
    SCOPED_TRACE(button->Name());
    Tap("Hud/Menu/Open/Button");
    Run(0.5f);
    Tap(button);
    Run(0.5f);
    EXPECT_THAT(OpenDialogs(), testing::Not(testing::IsEmpty()));
    CloseDialogs();
  }
}

// Else a finger that knows its way taps beside it.
TEST_F(Menu, NoEntryMovesWhenAnotherOpens) {
  // The account starts with nothing unlocked, so that the loop decides when an entry appears.
  Change([](auto& all) { all.mutable_player()->clear_unlockfunctypes(); });
  Enter();
  const auto& menu = *GamePlayScene::Instance->panelMenu;
  std::map<std::string, Vec2> places;
  for (const auto function : {Msg::EUFMergeBoard, Msg::EUFDragon, Msg::EUFLoginAward, Msg::EUFMergeScroll,
                              Msg::EUFGraduate, Msg::EUFIAP, Msg::EUFMarketShop, Msg::EUFDailyQeust,
                              Msg::EUFAchievement, Msg::EUFTower, Msg::EUFArena, Msg::EUFRetrun}) {
    DataSystem::Instance().UnlockFunc(function);
    Tap("Hud/Menu/Open/Button");
    Run(0.5f);
    for (const auto& entry : menu.menuObjects->FindAllBelow<MenuItemController>()) {
      // emplace keeps the first place seen under a name, so later rounds are compared with that
      // one and slow drifting adds up to a failure.
      const Vec2 place = places.emplace(entry->Name(), Middle(entry)).first->second;
      EXPECT_LT(glm::distance(place, Middle(entry)), 1) << entry->Name() << ", by function " << function;
    }
    Tap("Hud/Menu/Open/Button");
  }
  EXPECT_EQ(places.size(), 16u);
}

}  // namespace VelGame
