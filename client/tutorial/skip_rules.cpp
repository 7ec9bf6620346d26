/*
 * Decides whether a lesson still makes sense and closes it if not. Most rules look once, when the
 * mask is enabled; the sibling rule and the dead end rule go on looking every frame. Side guides
 * are merely hidden, while lessons go through EndLesson, so that their own GuideOver runs.
 */
#include "client/tutorial/skip_rules.h"

#include "client/board/scene/game_play_scene.h"
#include "client/board/scrolls/scroll_draw_panel.h"
#include "client/data/data_system.h"
#include "client/shop/offer_shops.h"
#include "client/tutorial/guide_mask_data_controller.h"
#include "client/tutorial/scripted_masks.h"
#include "engine/ui/pointer.h"

namespace VelGame {

// A mask is run either by a GuideMaskDataController or by a GuideScript, and the object passed in
// must carry one of them.
static void EndLesson(engine::Object& mask) {
  if (const auto steps = mask.Find<GuideMaskDataController>())
    steps->GuideOver();
  else
    mask.Find<GuideScript>()->GuideOver();
}

void GuideSkipByFunc::OnEnabled() {
  if (DataSystem::Instance().IsUnlockFunc(funcType)) object().Hide();
}

void GuideSkipByRunGuide::OnLateFrame() {
  const auto isShown = [](auto& sibling) { return sibling->IsActive(); };
  // The count includes this object, which is shown itself while this runs, so a second one means
  // that a sibling is up.
  if (std::ranges::count_if(object().Parent()->Children(), isShown) > 1) object().Hide();
}

void GuideSkipGaScroll::OnEnabled() {
  if (Player().EnoughRes(EPlayerResType::GachaMergeScroll, 1)) return;
  EndLesson(object());
  GamePlayScene::Guide->SetActiveScrollRead(true);
}

void GuideSkipMergeSup::OnEnabled() {
  // Only ids above this count as the top step, and it takes two: ids 9 and 9 keep the lesson, 9
  // and 8 end it.
  constexpr int32_t lastBelowTop = 8;
  const auto& stage = Player().extInfo;
  if (std::ranges::any_of(stage.stagesupdragons(), [](auto& dragon) { return dragon.id() >= 1; }) ||
      std::ranges::count_if(stage.stagelitdragons(),
                            [](auto& dragon) { return dragon.id() > lastBelowTop; }) < 2)
    EndLesson(object());
}

void GuideSkipActiveScroll::OnEnabled() {
  const auto shop = GetDlg<DlgIAPShopNew>();
  // The shop has to be open before this mask is enabled, or the lesson ends. It is tested before
  // its draws are read.
  if (!Player().mergescrollInfo.empty() || !shop || shop->draws->scrollNum == 0) EndLesson(object());
}

void GuideSkipByDeadEnd::OnFrame() {
  // What is held may be anywhere. The wait only pauses, for whoever goes on tapping at nothing.
  if (engine::Pointer::Get().IsPressed()) return;
  // One frame with something to touch sets the wait back to 0, while a press only holds it. With
  // patience 5, 3 s of waiting and a 2 s press leave 2 s to go.
  waited_ = IsDeadEnd() ? waited_ + engine::Now().delta : 0;
  if (waited_ < patience) return;
  engine::Log::Warning("The lesson " + object().Path() + " has nothing to point at and is left out.");
  EndLesson(object());
}

bool GuideSkipByDeadEnd::IsDeadEnd() const {
  using enum GuidMaskOverType;
  const auto steps = object().Find<GuideMaskDataController>();
  // A scripted lesson has no steps, so it counts as a plain click and needs one hole that can be
  // touched.
  const auto action = steps && steps->Step() ? steps->Step()->overType : OnClick;
  // These actions don't depend on a hole, so they can't run into a dead end.
  if (action == Null || action == OnClickScreen || action == TapPower) return false;
  const auto canBeTouched = [](auto& hole) {
    if (!hole.target || !hole.target->rect()) return false;
    // Opposite corners average to the centre, and the target must be among what a pointer would
    // hit there. One that is inactive or blocked thus doesn't count, though its hole remains.
    const auto corners = hole.target->rect()->WorldCorners();
    return std::ranges::count(engine::Pointer::Hits((corners[0] + corners[2]) / 2.f), hole.target) > 0;
  };
  const bool needsPair = action == MergeLitDragon || action == MergeSupDragon || action == EventChangeTeam;
  // A merge or swap with only one end left gives 1 < 2 and is a dead end.
  return std::ranges::count_if(object().Find<UIGuideMoreMaskController>()->items, canBeTouched) <
         (needsPair ? 2 : 1);
}

FIELDS(GuideSkipByFunc, funcType)
FIELDS(GuideSkipByRunGuide)
FIELDS(GuideSkipGaScroll)
FIELDS(GuideSkipMergeSup)
FIELDS(GuideSkipActiveScroll)
FIELDS(GuideSkipByDeadEnd, patience)

}  // namespace VelGame
