/*
 * Carries out what lessons do to the rest of the game: unlock functions, show objects, stop
 * merging and keep counts in hints. Most of it hangs on a component being enabled or disabled, so
 * showing or hiding the mask sets it off. Whatever is held for the length of a lesson, such as the
 * touch lock, the merge pause or the dialog's pointer to its mask, is given back on disabling. As
 * that can also happen while the play scene goes away, scene objects are checked again at that
 * point.
 */
#include "client/tutorial/side_effects.h"

#include "client/board/drawer/ui_merge_view.h"
#include "client/board/scene/game_play_scene.h"
#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/data/scene_hooks.h"
#include "client/services/dlg_function_unlock.h"
#include "client/services/dlg_seven_day_award.h"
#include "client/team/dlg_dragon_map_info.h"
#include "client/team/dlg_get_new_dragon.h"
#include "client/tutorial/guide_mask_data_controller.h"
#include "client/tutorial/guide_merge_dragon.h"
#include "client/tutorial/guide_system.h"
#include "client/tutorial/guide_targets.h"

namespace VelGame {

// --- opening functions ---

void GuideOverUnlockFunc::OnStarted() {
  const auto mask = object().Find<GuideMaskDataController>();
  if (mask) mask->myGuideOver.Add(this, &GuideOverUnlockFunc::GuideOver);
  // Overwrites the value set in the fields: with a mask its end unlocks, without one the hiding
  // does, so only one of the two paths is in use.
  isDisableOver = !mask;
}
void GuideOverUnlockFunc::OnDisabled() {
  if (isDisableOver) GuideOver();
}
void GuideOverUnlockFunc::GuideOver() {
  if (const auto mask = object().Find<GuideMaskDataController>())
    mask->myGuideOver.Remove(this, &GuideOverUnlockFunc::GuideOver);
  DataSystem::Instance().UnlockFunc(funType);
}

engine::Routine GuideUnlockController::IE_PlayUI() {
  // Keeps OnLateFrame from taking the guide, which isn't shown yet, for one that has ended.
  UpdateClose = false;
  holdsTouch_ = true;
  TouchController::isCanTouch = false;
  GuideController::CloseMenu();
  DataSystem::Instance().UnlockFunc(funcType);
  if (const auto notice = GetDlg<DlgFunctionUnlock>()) notice->Show(funcType);
  co_await engine::Seconds(3.5f);
  AllowTouch();
  // Only a guide that ends the tutorial's step itself is waited for. With no guide, or with
  // isShowAndOver set, this component ends at once through GuideOver.
  UpdateClose = guide && !isShowAndOver;
  if (guide) guide->Show();
  if (!UpdateClose) GuideOver();
}
void GuideUnlockController::AllowTouch() {
  // Both the routine and OnDisabled come here, and the exchange lets only the first of them act.
  // Hidden after 1 of the 3.5 seconds, the component still gives touch back; when it holds
  // nothing, it leaves the shared flag alone.
  if (std::exchange(holdsTouch_, false)) TouchController::isCanTouch = true;
}
void GuideUnlockController::OnLateFrame() {
  if (!UpdateClose || !guide || guide->IsActive()) return;
  UpdateClose = false;
  // Hides without finishing the step, which the guide has done itself.
  object().Hide();
}
void GuideUnlockController::GuideOver() {
  object().Hide();
  if (isAutoFinish) GuideTargets::Steps().FinishGuide();
}

// --- showing things ---

void GuideSevenDay::OnDisabled() {
  if (GamePlayScene::Guide && DlgSevenDayAward::IsCanShowByGuide()) GuideController::OfferSevenDayAward();
}
void GuideShowObject::OnEnabled() {
  for (auto& shown : showObject) SetShown(shown, true);
}
void GuideShowObjectByDis::OnDisabled() {
  if (GamePlayScene::Instance) SetShown(showObject, true);
}
void GuideMergeViewController::OnEnabled() { GuideController::CloseMenu(); }

void GuideMakeWayForNewDragon::OnLateFrame() {
  // The group is made invisible and lets hits through instead of being hidden. Hiding would stop
  // this very check and set off what the masks do when they are disabled.
  auto& masks = object().Need<engine::CanvasGroup>();
  masks.takesHits = !IsDlgOpen<DlgGetNewDragon>();
  masks.alpha = masks.takesHits ? 1 : 0;
}

void GuideInitDlgMapDragon::OnEnabled() {
  DlgDragonMapInfo::guideLevelup = object().Find<GuideMaskDataController>();
}
// The pointer is static and outlives this object, so it must not stay set after the mask has gone.
void GuideInitDlgMapDragon::OnDisabled() { DlgDragonMapInfo::guideLevelup = nullptr; }

// --- the drawer ---

void GuideAutoMergeStop::PauseWhileEnabled(engine::Component& owner) {
  // Stops the drawer if there is one, otherwise the board, and on disabling starts again the same
  // kind that it stopped. Each is checked once more then, because it may have gone during the
  // lesson.
  if (const auto drawer = GuideTargets::Drawer()) {
    drawer->SetStopAutoMergeIE(true);
    owner.WhenDisabled([drawer] {
      if (drawer) drawer->SetStopAutoMergeIE(false);
    });
  } else if (SceneHooks::board) {
    SceneHooks::board->StopMerge();
    owner.WhenDisabled([] {
      if (SceneHooks::board) SceneHooks::board->BeginMerge();
    });
  }
}

void GuideEggTimeController::OnStarted() {
  const auto drawer = GuideTargets::Drawer();
  if (!drawer) return;
  SetShown(drawer->panelEggTime, GuideSystem::Instance().IsCanShowEggTime());
  drawer->ShowMerge();
}

// --- counting ---

void GuideEggTextUpdate::OnStarted() { maxNum = object().Find<GuideMaskDataController>()->maxNum; }
void GuideEggTextUpdate::OnLateFrame() {
  // Written each frame, as nothing here listens for a hatched dragon; 3 of 5 hatched fills {0}
  // with 3 and {1} with 5.
  text->text = TableFormat(strText, GuideTargets::FirstStepDragonCount(), maxNum);
}
void GuideEggTextUpdate::OnDisabled() {
  if (const auto scene = GamePlayScene::Instance; scene && scene->guideMergeDragon)
    scene->guideMergeDragon->BeginGuide();
}

void GuideGoldEggTextUpdate::OnLateFrame() {
  // Read each frame, unlike in the egg hint, so the total follows the mask if it changes.
  maxNum = object().Find<GuideMaskDataController>()->maxNum;
  text->text = TableFormat(strText, GuideTargets::LitAndGoldDragonCount(), maxNum);
}

FIELDS(GuideOverUnlockFunc, funType, isDisableOver)
FIELDS(GuideUnlockController, funcType, guide, isShowAndOver, isAutoFinish)
FIELDS(GuideSevenDay)
FIELDS(GuideShowObject, showObject)
FIELDS(GuideShowObjectByDis, showObject)
FIELDS(GuideMakeWayForNewDragon)
FIELDS(GuideInitDlgMapDragon)
FIELDS(GuideAutoMergeStop)
FIELDS(GuideEggTimeController)
FIELDS(GuideEggTextUpdate, text, maxNum, strText)
FIELDS(GuideGoldEggTextUpdate, text, maxNum, strText)
FIELDS(GuideMergeViewController)

}  // namespace VelGame
