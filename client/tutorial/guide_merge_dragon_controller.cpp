/*
 * Looks two seconds after the start and after a stage's end whether the player's dragon or merge
 * scroll calls for the mask. If another guide, a dialog or the menu is in the way, it asks again
 * every second until the way is clear. The goal is handed to the finger before the mask is shown,
 * so that the finger's listeners don't compare the board with an older goal. From then on,
 * hatches, merges and finished scrolls decide whether the mask moves on.
 */
#include "client/tutorial/guide_merge_dragon_controller.h"

#include "client/board/drawer/btn_egg_controller.h"
#include "client/board/drawer/ui_merge_view.h"
#include "client/board/hud/panel_game_play_menu_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/data/mem_guide.h"
#include "client/data/mem_stage_chapter.h"
#include "client/tutorial/guide_mask_data_controller.h"
#include "client/tutorial/guide_targets.h"

namespace VelGame {

using Targets = GuideTargets;
using Finger = GuideMergeDragonFingerController;

// FindPair fills both places or neither, so looking at the first is enough.
static bool HasCardPair() { return bool(Targets::FindPair(Targets::Dragons().playerMergeDragonList)[0]); }
static bool IsEggReady() { return Player().GetRes(EPlayerResType::NowHatchEggNum) > 0; }

// --- when it comes ---

bool GuideMergeDragonController::IsCanRun() {
  const auto& step = Targets::Steps();
  // The running stage is part of the condition because OnStarted and ShowGuide use it without a
  // check of their own.
  return !step.GuideOver() && step.nowGuideStepID <= 10 && Targets::Dragons().playerSupDragonList.empty() &&
         MemStageChapter::running;
}
bool GuideMergeDragonController::IsCanWait() {
  const auto scene = GamePlayScene::Instance;
  // A scene without a guide counts as a reason to wait, which also keeps the tests after it from
  // reading through a null.
  return !scene->Guide || scene->Guide->HasGuideActive() || scene->Guide->HasDialog() ||
         scene->panelMenu->IsOpen();
}
bool GuideMergeDragonController::PlayerData() { return HasCardPair() || IsEggReady(); }

void GuideMergeDragonController::OnStarted() {
  // Leaving here skips the listener too, so later stage ends don't reach this component.
  if (!IsCanRun()) return;
  co_checkGuide_ = Start(CheckGuide());
  MemStageChapter::running->ListenWhileEnabled(this, &GuideMergeDragonController::OnStageOver,
                                               {EEventType::StageOver});
}
void GuideMergeDragonController::OnStageOver() {
  if (!IsCanRun()) return;
  // Dropping the earlier check restarts the two seconds, so stage ends in quick succession lead to
  // a single look.
  co_checkGuide_.Stop();
  co_checkGuide_ = Start(CheckGuide());
}

engine::Routine GuideMergeDragonController::CheckGuide() {
  co_await engine::Seconds(2);
  ShowGuide();
}
engine::Routine GuideMergeDragonController::IE_WaitGuide() {
  do co_await engine::Seconds(1);
  while (IsCanWait());
  // IsCanWait has just turned false, so ShowGuide goes straight on and doesn't ask for another
  // wait from inside this one.
  ShowGuide();
}
engine::Routine GuideMergeDragonController::Test() {
  while (true) {
    co_await engine::Seconds(10);
    guideObject->Show();
  }
}

void GuideMergeDragonController::ShowGuide() {
  if (guideObject->IsActive()) return;
  if (IsCanWait()) {
    // Several checks may arrive while the way is blocked; they share one wait.
    if (!co_waitGuide_) co_waitGuide_ = Start(IE_WaitGuide());
    return;
  }
  const int32_t stage = MemStageChapter::running->StageNum;
  const auto preview = Targets::Dragons().VMemDragon;
  const int32_t step = Targets::StepOf(preview);
  // The first match wins: stage 4 with step 2 gives 3, stage 9 with step 4 gives 5, but stage 9
  // with step 2 gives 3. Stage 3, or no preview dragon, gives 0 and leaves the scroll to be tried.
  // The result is handed on as a dragon id.
  const int32_t wanted = !preview ? 0 : stage > 3 && step < 3 ? 3 : stage >= 9 && step <= 4 ? 5 : 0;
  if (wanted) {
    guideObject->Find<Finger>()->InitTargetDragonsID({wanted});
    ShowMask(TableFormat("TEXT_GUIDE_DLG_33B", wanted));
  } else if (Player().GetRes(EPlayerResType::MergeScroll) == 1 && stage >= 11) {
    guideObject->Find<Finger>()->InitMSID(1);
    ShowMask(TableText("TEXT_GUIDE_DLG_34B"));
  }
}
void GuideMergeDragonController::ShowMask(const std::string& text) {
  guideObject->Show();
  guideObject->Find<UIGuideMoreMaskController>()->textInfo->text = text;
}

// --- its finger ---

void Finger::InitTargetDragonsID(std::vector<int32_t> ids) {
  targetDragonID = std::move(ids);
  // The two goals exclude each other: -1 switches the scroll off here, and an empty list switches
  // the dragons off in InitMSID.
  msID = -1;
}
void Finger::InitMSID(int32_t id) {
  targetDragonID.clear();
  msID = id;
}

void Finger::OnEnabled() {
  using enum EEventType;
  ActiveGuide();
  Targets::Dragons().ListenWhileEnabled(
      this, &Finger::OnBoardChanged, {HatchNewPlayerDragon, HatchNewPlayerMergeDragon, MergeNewPlayerDragon});
  Player().ListenWhileEnabled(this, &Finger::OnScrollFed, {FinishMergeScroll});
}
void Finger::OnDisabled() {
  const auto drawer = Targets::Drawer();
  // The drawer may already be gone when the mask is disabled along with the scene.
  if (!drawer) return;
  drawer->btnEgg->imageFinger->Hide();
  drawer->ShowMergeGuide(false);
}

void Finger::OnBoardChanged() {
  if (HasTargetDragons())
    object().Find<GuideMaskDataController>()->Next();
  else
    ActiveGuide();
}
void Finger::OnScrollFed() {
  if (FinishScroll()) object().Find<GuideMaskDataController>()->Next();
}

bool Finger::HasTargetDragons() const {
  // An empty list has to be refused first, since all_of holds for it. With {3, 3} each id asks for
  // two cards of dragon 3 that aren't marked toDel; with {3} one is enough.
  return !targetDragonID.empty() && std::ranges::all_of(targetDragonID, [this](int32_t id) {
    const auto isOne = [id](auto& card) { return Targets::IdOf(card) == id && !card->toDel; };
    return std::ranges::count_if(Targets::Dragons().playerMergeDragonList, isOne) >=
           std::ranges::count(targetDragonID, id);
  });
}
bool Finger::FinishScroll() const {
  if (msID == -1 || Player().GetRes(EPlayerResType::MergeScroll) != msID) return false;
  const auto scroll = DataSystem::Instance().CheckMergeScrollState();
  // Without the test for more than 0, a scroll state of 0 out of 0 would count as complete.
  return scroll.maxNum > 0 && scroll.nowNum == scroll.maxNum;
}

void Finger::ActiveGuide() {
  const auto drawer = Targets::Drawer();
  if (!drawer) return;
  drawer->btnEgg->imageFinger->Hide();
  const bool isFull =
      Targets::Dragons().GetPlayerMergeDragonCount() >= Player().GetRes(EPlayerResType::MaxLitDragonNum);
  // A ready egg comes first only if there is room and the merge guide isn't already on. Otherwise
  // a pair is preferred; with 8 dragons of 8 and no pair, the merge guide goes off and the egg
  // gets the finger after all.
  if (!IsEggReady() || isFull || drawer->IsShowMergeGuide) {
    drawer->ShowMergeGuide(HasCardPair());
    if (HasCardPair()) return;
  }
  drawer->btnEgg->ForceShowFinger();
}

FIELDS(GuideMergeDragonController, guideObject)
FIELDS(GuideMergeDragonFingerController, targetDragonID, msID)
FIELDS(GuideMergeDragonMergeFingerController)

}  // namespace VelGame
