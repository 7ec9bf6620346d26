/*
 * Forwards button presses to popups, the money display, dragon panels and the log. The popup and
 * money tests are routines, each held in its own Running, so that a second press begins it afresh.
 * The other methods do their work within the call and keep nothing here.
 */
#include "client/board/hud/panel_game_play_money_info.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/data/dragon_system.h"
#include "client/devtools/overlays.h"
#include "client/devtools/panel_dragon_info.h"

namespace VelGame {

// Lets the buttons of a developer's scene reach the tools that content can't bind: routines and statics.
class ToolButtons : public engine::Component {
  COMPONENT(ToolButtons)
 public:
  void ShowPopups() { Restart(popups_, GamePlayScene::Instance->TestPopWin()); }
  void CycleMoney() { Restart(money_, GamePlayScene::Instance->uiMoneyInfo->Test()); }

  // Dragons without a ui are passed over, and so are those that already have a panel below it, so
  // a repeated press adds no second one.
  void HangDragonInfo() {
    for (const auto& dragon : DragonSystem::Instance().dragonCtrl->All())
      if (dragon.ui && !dragon.ui->object().FindBelow<DEVelGame::PanelDragonInfo>())
        DebugSystem::Instance().CreatePanelDragonInfo(dragon.ui->object());
  }

  void ShowLine() { Zero::GUILog::Show("frame " + std::to_string(engine::Now().frame)); }
  void ClearLines() { Zero::GUILog::Clear(); }
  void ShowFrameRate(bool isShow) { isShow ? Zero::GUIDeviceInfo::Show() : Zero::GUIDeviceInfo::Close(); }
  void LogError(const std::string& line) { engine::Log::Error(line); }

 private:
  void Restart(engine::Running& running, engine::Routine routine) {
    running.Stop();
    running = Start(std::move(routine));
  }

  engine::Running popups_, money_;
};
FIELDS(ToolButtons, ShowPopups, CycleMoney, HangDragonInfo, ShowLine, ClearLines, ShowFrameRate, LogError)

}  // namespace VelGame
