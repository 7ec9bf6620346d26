#include "client/tutorial/guide_controller.h"

#include "client/core/game_cfg.h"
#include "client/data/mem_game_define.h"
#include "client/ui/panel_dialog_controller.h"
#include "client/ui/ui_system.h"

namespace VelGame {

void GuideController::Init() { sevenDayGuideStageNum = GameCfg::memDefine->GetSevenDayGuideStageNum(); }

bool GuideController::HasGuideActive() const {
  return std::any_of(guideMaskList.begin(), guideMaskList.end(),
                     [](auto& mask) { return mask && mask->IsActive(); });
}

bool GuideController::HasDialog() const {
  const auto panel = UISystem::Instance().panelDlg;
  if (!panel) return false;
  if (const auto failure = panel->GetDlg("DlgFailureStage")) failure->object().Hide();
  return !panel->GetOpenDlgArr({"DlgNewRecord", "DlgPassStage"}).empty();
}

FIELDS(GuideController, guideMaskList, mergeArea)

}  // namespace VelGame
