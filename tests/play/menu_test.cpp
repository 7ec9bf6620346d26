#include "client/board/hud/panel_game_play_menu_controller.h"
#include "client/board/scene/game_play_scene.h"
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

}  // namespace VelGame
