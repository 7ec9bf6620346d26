#include "client/startup/game_system.h"

#include "client/core/game_cfg.h"
#include "client/data/mem_game_define.h"
#include "client/ui/dlg_locked_screen.h"
#include "client/ui/drag_controller.h"
#include "client/ui/touch_controller.h"
#include "engine/system/device.h"
#include "engine/system/files.h"
#include "engine/system/preferences.h"
#include "engine/system/text_format.h"
#include "engine/ui/layout.h"

namespace VelGame {

void GameSystem::Init() {
  engine::Log::enabled = false;
  GameCfg::memDefine = MemTableBase::CreateTable<MemGameDefine>("MemGameDefine");
  GameCfg::memDefine->ResetData();
}

std::string GameSystem::GetUDID() {
  const std::string path = engine::Files::DataFolder() + "/UserSetting.cfg";
  if (const auto file = engine::Files::Read(path))
    if (const auto line = file->substr(0, file->find_first_of("\r\n")); !line.empty()) return line;
  const auto& device = engine::Device::Get();
  const std::string made = "a-" + device.name + "_" + device.uniqueId;
  engine::Preferences::DeleteAll();
  engine::Files::WriteSafely(path, made + "\n", engine::Files::Access::ownerOnly);
  return made;
}

void GameSystem::Reset() {
  DragController::isCanDrag = true;
  TouchController::isCanTouch = true;
  DlgLockedScreen::isShowLock = true;
}

void BuildVerController::OnStarted() {
  object().Find<engine::Text>()->text = engine::Format("Build Version:{0}.{1}.{2}", GameCfg::main_version,
                                                       GameCfg::minor_version, GameCfg::build_version);
}

void FroceUpdateCanvas::ForceUpdate() {
  if (!object().ActiveSelf()) return;
  engine::Layout::ArrangeAll();
  object().Hide();
  object().Show();
}

FIELDS(BuildVerController)
FIELDS(FroceUpdateCanvas)

}  // namespace VelGame
