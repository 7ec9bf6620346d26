/*
 * Chooses one scroll when the dialog opens, shows its reward and parts, and offers the button that
 * fits its state. OnEnabled calls InitData, which compares the chosen scroll with the active one
 * and then fills the two halves of the view. Starting a scroll goes through MergeScrolls and
 * closes the dialog on success; claiming is handed to DataSystem. The id set from outside lasts
 * until the dialog is disabled.
 */
#include "client/board/scrolls/dlg_merge_scroll.h"

#include "client/board/drawer/ui_merge_view.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scrolls/scroll_progress.h"
#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/team/card_parts.h"
#include "client/team/dragon_3d_image.h"
#include "client/ui/ui_system.h"

namespace VelGame {

void DlgMergeScroll::OnCreated() {
  // The index is the number of parts: none for 0, and for 1 a single place at x 0, as high as the
  // first place of two. mergeCard2Pos must therefore hold at least one place, or at(0) throws.
  mergeCardPosConfig_ = {
      {}, {{0, mergeCard2Pos.at(0).y}}, mergeCard2Pos, mergeCard3Pos, mergeCard4Pos, mergeCard5Pos};
  OnTap(obtainBtn, this, &DlgMergeScroll::ObtainClickListener);
  OnTap(activeBtn, this, &DlgMergeScroll::ActiveClickListener);
}

static void RestAutoMerge(bool rests) {
  if (GamePlayScene::Instance) GamePlayScene::Instance->SetStopAutoMergeIE(rests);
}
void DlgMergeScroll::OnEnabled() {
  RestAutoMerge(true);
  // Registered here so that automatic merging goes on again however the dialog is closed.
  WhenDisabled([] { RestAutoMerge(false); });
  InitData();
}

void DlgMergeScroll::InitData() {
  const int32_t active = MergeScrolls::ActiveId();
  mergeScrollId_ = viewMergeScrollId_ > 0 ? viewMergeScrollId_ : active;
  // Neither a chosen nor an active scroll: there is nothing to show, so the dialog closes before
  // it touches the view.
  if (mergeScrollId_ < 1) return Close();
  // With no active scroll only the start button shows. If 7 is viewed while 7 is active, only the
  // claim button does; if 3 is active instead, neither does, and the hint says so with the third
  // text.
  activeBtn->SetActive(active < 1);
  obtainBtn->SetActive(active == mergeScrollId_);
  textHint->text = TableText(active < 1                 ? "TEXT_SCROLL_HINT_BEGIN"
                             : active == mergeScrollId_ ? "TEXT_SCROLL_HINT_ACTIVE"
                                                        : "TEXT_HAS_MS_ITEM");
  ShowReward(MergeScrolls::RewardOf(mergeScrollId_));
  ShowParts();
}

void DlgMergeScroll::ShowReward(int32_t dragonID) {
  const bool isDragon = dragonID != MergeScrolls::egg;
  const int32_t quality = isDragon ? CardParts::QualityOf(dragonID) : 0;
  otherInfoObj->SetActive(isDragon);
  dragonImageObj->SetActive(isDragon);
  eggImageObj->SetActive(!isDragon);
  textName->text = isDragon ? UISystem::GetDragonName(dragonID) : "???";
  CardParts::ShowStars(*panelStar, isDragon ? 3 : 0, 35);
  CardParts::ShowQuality(imageStage, sprStageList, quality);
  // The egg hides its reward, so the camp, quality text and 3D model below are left untouched.
  if (!isDragon) return;

  const auto& ui = UISystem::Instance();
  imageCamp->sprite = ui.GetDragonCampIco(dragonID);
  textCamp->text = ui.GetDragonCampName(dragonID);
  CardParts::ShowQuality(imageQuality, sprQualityList, quality);
  textQuality->text = ui.GetDragonQualityName(dragonID);
  textQuality->colour = ui.GetDragonQualityColor(dragonID);
  const auto view = GamePlayScene::Instance->dragon3DController;
  view->InitData(dragonID);
  const auto holder = view->myDragon->Parent();
  holder->SetScale(holder->Scale() * 0.8f);
}

void DlgMergeScroll::ShowParts() {
  engine::DestroyChildren(*mergeCardsParent);
  const auto parts = MergeScrolls::SortedPartsOf(mergeScrollId_);
  // More parts than the table knows use its last entry, the places for five. The loop also stops
  // at the shorter of the two lists, so a part without a place isn't drawn.
  const auto& places = mergeCardPosConfig_[std::min(parts.size(), mergeCardPosConfig_.size() - 1)];
  for (size_t i = 0; i < std::min(parts.size(), places.size()); ++i) {
    auto& place = AddRow(mergeCardsParent, uiMaergeItemBg);
    place.rect()->SetAnchored(places[i]);
    ShowScrollParts(place.FindAllBelow<UIMergeItemStep>(), {parts[i]});  // a dark card's step is hard to read
    const auto card = AddRow(mergeCardsParent, uiMergeItem).Find<UIMergeItem>();
    card->rect().SetAnchored(places[i]);
    card->SetTouch(false);
    card->SetStep(parts[i].step);
    card->SetDark(!parts[i].isCollected);
  }
  // Counts all parts, also those that found no place. The progress is that of the active scroll,
  // which fits because obtainBtn is visible only when that scroll is the one shown.
  SetUsable(obtainBtn, DataSystem::Instance().CheckMergeScrollState().nowNum >= int32_t(parts.size()));
}

void DlgMergeScroll::ActiveClickListener() {
  // One scroll at a time: the state may have changed since InitData chose the buttons.
  if (MergeScrolls::ActiveId() > 0) return;
  MergeScrolls::Activate(mergeScrollId_).Then(this, [this](auto reply) {
    // Without a reply the dialog stays open with its buttons as they were, so the player can tap
    // again.
    if (!reply) return;
    activeBtn->Hide();
    obtainBtn->Show();
    Close();
    Player().SendEvent(EEventType::CheckMSMenu);
    if (const auto flights = GamePlayScene::Instance->showMoveLitDragonToMS) flights->ShowProgress();
  });
}
// The scroll that is shown may be over, and the server may have begun the next one.
void DlgMergeScroll::ObtainClickListener() { DataSystem::Instance().GetMergeScrollDragon(); }

FIELDS(DlgMergeScroll, textName, textCamp, textQuality, textHint, imageCamp, imageQuality, imageStage,
       sprQualityList, sprStageList, otherInfoObj, panelStar, eggImageObj, dragonImageObj, activeBtn,
       obtainBtn, mergeCardsParent, uiMaergeItemBg, uiMergeItem, mergeCard2Pos, mergeCard3Pos, mergeCard4Pos,
       mergeCard5Pos)

}  // namespace VelGame
