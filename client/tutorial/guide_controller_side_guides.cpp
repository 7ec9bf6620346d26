// The guides outside the numbered steps. They come whether or not the tutorial is over.
#include "client/board/hud/panel_game_play_top_info.h"
#include "client/board/scene/game_play_scene.h"
#include "client/data/data_system.h"
#include "client/data/mem_guide.h"
#include "client/data/mem_stage_chapter.h"
#include "client/services/dlg_seven_day_award.h"
#include "client/stages/stage_result_dialogs.h"
#include "client/tutorial/guide_controller.h"
#include "client/tutorial/guide_targets.h"
#include "client/ui/widgets.h"

namespace VelGame {

static bool IsLocked(Msg::EUnlockFuncType function) { return !DataSystem::Instance().IsUnlockFunc(function); }
static void Unlock(Msg::EUnlockFuncType function) { DataSystem::Instance().UnlockFunc(function); }
static PanelDialogController& Dialogs() { return *GamePlayScene::Instance->panelDlg; }

// --- what starts them ---

void GuideController::OnGameStageEvent(EEventType type, const GEventArg& arg) {
  const auto* stage = arg.Get<engine::Ref<MemStageChapter>>(0);
  if (type != EEventType::StageOver || !stage || !*stage) return;
  const int32_t number = (*stage)->StageNum;
  if ((*stage)->result == Msg::Win) {
    if (number == 8 || number == 18 || number == 28) {  // before each of the first three bosses
      if (!IsLocked(Msg::EUFBoosBtn)) return;
      if (number == 28) Unlock(Msg::EUFBoosBtn);
      if (!co_guideBossBtn_) co_guideBossBtn_ = Start(IE_GuideBossBtn());
    }
    if (number > 80) StartReturnGuide();
    if (number + 1 > 19 && IsLocked(Msg::EUFADAward)) {
      Unlock(Msg::EUFADAward);
      SetShown(GamePlayScene::Instance->adAwardObj, true);
    }
  }
  if (number + 1 >= sevenDayGuideStageNum && IsLocked(Msg::EUFLoginAward)) {
    Unlock(Msg::EUFLoginAward);
    OfferSevenDayAward();
  }
}

void GuideController::OfferSevenDayAward() {
  const auto dialog = Dialogs().GetDlg(DlgSevenDayAward::DlgName);
  if (!dialog) return;
  dialog->isUserCanClose = false;
  if (const auto background = dialog->object().Find<TouchCloseDlgController>()) {
    background->clickEvent.RemoveAll();
    background->interactable = false;  // one that was never shown has yet to add its listener
  }
  Dialogs().ToOpenDlg(dialog->Name(), 1.5f);
}

void GuideController::StartReturnGuide() {
  if (IsLocked(Msg::EUFRetrun) && !co_guideReturn_) co_guideReturn_ = Start(IE_SideGuide(guideReturn));
}

void GuideController::OnGameDataEvent(EEventType type, const GEventArg& arg) {
  if (const auto* added = arg.Get<DragonEntityPtr>(0); added && type == EEventType::AppendNewDragon)
    CheckAddStart((*added)->id());
}
bool GuideController::CheckAddStart(int32_t dragonID) {
  if (!IsLocked(Msg::EUFAddStar) || MemDragonMap::IsLitDragon(dragonID) || co_guideAddStar_) return false;
  const auto isCopy = [dragonID](auto& unit) { return unit->id() == dragonID; };
  if (std::ranges::count_if(Player().GetAllSuperDragonEntity(), isCopy) < 2) return false;
  co_guideAddStar_ = Start(IE_SideGuide(guideAddStar));
  return true;
}

void GuideController::CheckSupDragonNum() {
  const size_t owned = Player().GetAllSuperDragonEntity().size();
  const auto from = [&](size_t count, Msg::EUnlockFuncType function, Mask guide) {
    if (owned >= count && IsLocked(function)) Start(IE_StartCommonGuide(guide));
  };
  from(1, Msg::EUFDragon, guideTeam);
  from(2, Msg::EUFGuideTeam2, guideTeam2);
  from(3, Msg::EUFGraduate, guideSchool);
  from(4, Msg::EUFMarketShop, guideMarketShop);
  from(6, Msg::EUFTower, guideTower);
}

// --- what they wait for ---

engine::Routine GuideController::IE_SideGuide(Mask mask) {
  co_await engine::Until([this] { return HasRoom(); });
  ShowMask(mask);
}
engine::Routine GuideController::IE_GuideBossBtn() {
  const auto button = GamePlayScene::Instance->uiTopGPInfo->challengeBossBtn;
  co_await engine::Until([&] { return button->object().IsActive() && HasRoom(); });
  ShowMask(guideBossBtn);
}
engine::Routine GuideController::IE_StartCommonGuide(Mask guideObject) {
  co_await engine::Until([this] { return HasRoom() && CanBeginGuide(); });
  SetShown(guideObject, true);
}
engine::Routine GuideController::IE_StartGuideFail() {
  co_await engine::Until(
      [] { return Dialogs().GetOpenDlgArr({DlgNewRecord::DlgName, DlgPassStage::DlgName}).empty(); });
  ShowMask(guideFail);
}
engine::Routine GuideController::IE_GuideMergeSupDragon() {
  co_await engine::Seconds(1);
  while (!CanBeginGuide()) co_await engine::NextFrame();
  SetShown(guideMergeSupDragon, true);
}

engine::Routine GuideController::IE_StartGuideMergeScroll() {
  if (nowGuideMS_ && guideMSIndex_ >= nowGuideMS_->size()) {
    nowGuideMS_ = nullptr;
    guideMSIndex_ = 0;
    co_return;
  }
  const int32_t step = GuideTargets::Steps().nowGuideStepID;
  co_await engine::Until([] {
    if (const auto open = Dialogs().GetOpenDlg(); open && open->name == DlgFailureStage::DlgName)
      open->Find<DialogCommon>()->Close();
    return !Dialogs().GetOpenDlg();
  });
  if (step != 10 && step != 13) co_return;
  nowGuideMS_ = step == 10 ? &guideMergeScrollList1 : &guideMergeScrollList2;
  if (guideMSIndex_ < nowGuideMS_->size()) SetShown((*nowGuideMS_)[guideMSIndex_++], true);
}

}  // namespace VelGame
