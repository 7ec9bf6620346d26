/*
 * Picks the targets of four lessons from the state of the game and cuts the mask's holes around
 * them. Each lesson calls Reset to find and empty the overlay and pass-through, then Show to add
 * holes, hint and finger. It ends through GuideOver, set off by a game event, a tap or a missing
 * target. Reset has to come before each Show, since Show judges success by the number of holes.
 */
#include "client/tutorial/scripted_masks.h"

#include "client/board/scene/game_play_scene.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/board/scene/panel_sup_dragon_grid_controller.h"
#include "client/data/data_system.h"
#include "client/data/mem_guide.h"
#include "client/shop/offer_shops.h"
#include "client/tutorial/event_permeate.h"
#include "client/tutorial/guide_mask_data_controller.h"
#include "client/tutorial/guide_targets.h"

namespace VelGame {

using Targets = GuideTargets;

static constexpr float dragonRadius = 300, buttonRadius = 200;

void GuideScript::GuideOver() {
  if (!object().ActiveSelf()) return;  // a second end would finish the next step of the tutorial
  // Hidden before the step is finished, so a call that came back here meanwhile would stop at the
  // check above.
  object().Hide();
  Targets::Steps().FinishGuide();
}

bool GuideScript::Reset() {
  overlay_ = object().Find<UIGuideMoreMaskController>();
  permeate_ = object().Find<EventPermeate>();
  if (!overlay_ || !permeate_) return false;
  permeate_->ResetData();
  overlay_->StopFinger();
  // Holes left from an earlier target would be counted by Show and could stand in for one that is
  // missing.
  overlay_->items.clear();
  return true;
}

bool GuideScript::Show(const Holes& holes, float radius, const std::string& textKey, bool withFinger) {
  for (auto& target : holes) overlay_->AddHole(target, radius);
  // A target without a hole leaves the count short: two wanted and one added gives 1 < 2, and the
  // lesson ends.
  if (overlay_->items.size() < holes.size()) {
    GuideOver();
    return false;
  }
  overlay_->ResetEvent();
  overlay_->ShowHint(textKey, withFinger);
  if (withFinger) overlay_->PlayFingerMove();
  return true;
}

// --- the formation ---

void GuideGridChangeTeam::OnEnabled() {
  if (!Reset()) return;
  auto copies = Targets::Dragons().playerVLitDragonList;
  // Works on a copy of the list, so the player's own stays as it is. With fewer than two entries
  // the rest become null, which keeps both indices below valid.
  copies.resize(2);
  // Listens only when both holes are there; otherwise Show has already ended the lesson.
  if (Show({Targets::OverlayArea(copies[0]), Targets::OverlayArea(copies[1])}, dragonRadius, text, true))
    Targets::Dragons().ListenWhileEnabled(this, &GuideGridChangeTeam::OnSwapped,
                                          {EEventType::ChangeSupDragonGridData});
}

void GuideMoveLitDragonToScene::OnEnabled() {
  if (!Reset()) return;
  const auto& cards = Targets::Dragons().playerMergeDragonList;
  if (cards.empty()) return GuideOver();
  // Looks for a card that isn't on the stage yet and has the wanted id, if one is set. If none
  // fits, the first card of the list is used.
  const auto wanted = std::ranges::find_if(cards, [this](auto& card) {
    return !Player().IsVStageDragonMergeGridIdx(card->GridId) &&
           (dragonID == -1 || Targets::IdOf(card) == dragonID);
  });
  const auto grid = GamePlayScene::Instance->supDragonGrid;
  // Stored in the field, so OnFrame and later openings use the same cell. Without a free cell it
  // is cell 0.
  if (supDragonIdx == -1) supDragonIdx = std::max(grid->GetEmptyGrid(), 0);
  // The cast turns a negative index into a huge one, so this one comparison catches both ends. The
  // null cell then makes Show end the lesson.
  const auto cell =
      size_t(supDragonIdx) < grid->gridList.size() ? grid->gridList[size_t(supDragonIdx)] : nullptr;
  if (Show({Targets::CardArea(wanted != cards.end() ? *wanted : cards[0]), cell}, dragonRadius, text, true))
    Targets::Dragons().ListenWhileEnabled(this, &GuideMoveLitDragonToScene::OnPlaced,
                                          {EEventType::UpdateSupDragonGridData});
}
void GuideMoveLitDragonToScene::OnFrame() {
  GamePlayScene::Instance->supDragonGrid->ShowOneGrid(true, supDragonIdx);
}

void GuideAutoInScene::OnStarted() {
  if (touchOver) OnTap(touchOver, this, &GuideAutoInScene::GuideOver);
}
void GuideAutoInScene::OnEnabled() {
  if (!Reset()) return;
  // Takes the first card whose formation cell also holds a copy; -1 means the card has no cell.
  // There is nothing to drag, so no finger is shown, and if no pair is found the lesson ends.
  for (auto& card : Targets::Dragons().playerMergeDragonList)
    for (auto& copy : Targets::Dragons().playerVLitDragonList)
      if (const int32_t cell = Player().GetVStageDragonSupGrid(card->GridId);
          cell != -1 && copy->GridId == cell) {
        Show({Targets::Card(card), Widget(Targets::Overlay(copy))}, dragonRadius, text, false);
        return;
      }
  GuideOver();
}

// --- the scroll ---

engine::Routine GuideActiveScroll::InitGuide1() {
  if (!Reset()) co_return GuideOver();
  // Any open dialog is left as it is; the shop is opened only when there is none.
  if (!GamePlayScene::Instance->panelDlg->GetOpenDlg()) OpenDlg<DlgIAPShopNew>();
  if (opener) Show({opener}, buttonRadius, openerText, true);
  // The scroll may not exist yet, so context is searched once a frame until it does.
  engine::Ref<engine::Object> view;
  while (!(view = GuideMaskDataController::GetChild(*context, viewName))) co_await engine::NextFrame();
  // Takes away the opener's hole and finger, so that only the scroll is pointed at.
  Reset();
  permeate_->eventOnClickOk = [this] { InitGuide2(); };
  Show({view}, buttonRadius, text1, true);
}
void GuideActiveScroll::InitGuide2() {
  if (!Reset()) return GuideOver();
  // The second tap finishes the lesson, where the first one led here.
  permeate_->eventOnClickOk = [this] { GuideOver(); };
  Show({btn}, buttonRadius, text2, true);
}

FIELDS(GuideScript)
FIELDS(GuideGridChangeTeam, text)
FIELDS(GuideMoveLitDragonToScene, dragonID, supDragonIdx, text)
FIELDS(GuideAutoInScene, text, touchOver)
FIELDS(GuideActiveScroll, context, btn, viewName, text1, text2, opener, openerText)

}  // namespace VelGame
