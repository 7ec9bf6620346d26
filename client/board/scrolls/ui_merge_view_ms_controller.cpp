#include "client/board/scrolls/ui_merge_view_ms_controller.h"

#include "client/board/drawer/ui_merge_view.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scrolls/scroll_progress.h"
#include "client/data/data_system.h"
#include "client/team/card_parts.h"
#include "client/team/dragon_card_small.h"
#include "client/ui/widgets.h"

namespace VelGame {

void UIMergeViewMSController::OnStarted() {
  Player().AddListener(this, &UIMergeViewMSController::OnGameEvent);
  GamePlayScene::Instance->memData->AddListener(this, &UIMergeViewMSController::OnGameEvent);
  InitMSInfo();
  CheckDragonAddToMergeScroll();
}
void UIMergeViewMSController::OnGameEvent(EEventType type, const GEventArg& arg) {
  if (type == EEventType::ActiveMS || type == EEventType::NotifyNewDragon) CheckDragonAddToMergeScroll();
  if (type == EEventType::RemoveMSLitDragon) SetMergeItemInfo();  // taken before it became a card
  if (IsActiveScrollChange(type, arg)) InitMSInfo();
}

// --- showing ---

void UIMergeViewMSController::InitMSInfo() {
  const int32_t scroll = MergeScrolls::ActiveId();
  SetInfoState(scroll > 0);
  if (scroll > 0) InitDragonByMergeScroll(scroll);
}
void UIMergeViewMSController::SetInfoState(bool isShow) {
  rewardCardObj->SetActive(isShow);
  for (auto& slot : mergeItemBgList) SetShown(slot, isShow);
}
void UIMergeViewMSController::InitDragonByMergeScroll(int32_t scrollID) {
  TellGuideOfScroll();
  const int32_t reward = MergeScrolls::RewardOf(scrollID);
  reward == MergeScrolls::egg ? InitEgg() : InitDragonCard(reward);
  SetMergeItemInfo(scrollID);
}
void UIMergeViewMSController::InitDragonCard(int32_t dragonID) {
  rewardCardEgg->Hide();
  SetShown(rewardCardItem, true);
  rewardCardItem->InitData(dragonID, 3);
  rewardCardItem->ShowDragon();
  SetShown(rewardCardItem->imageStar, false);
  SetShown(rewardCardItem->imageCamp, false);
  CardParts::ShowQuality(imageCardQuality, sprCardQuality, CardParts::QualityOf(dragonID) > 1 ? 1 : 0);
}
void UIMergeViewMSController::InitEgg() {
  rewardCardEgg->Show();
  SetShown(rewardCardItem, false);
}
void UIMergeViewMSController::SetMergeItemInfo(int32_t scrollID) {
  ShowScrollParts(mergeItemBgList,
                  MergeScrolls::SortedPartsOf(scrollID == -1 ? MergeScrolls::ActiveId() : scrollID));
}

// --- collecting ---

static bool LacksParts() {
  const auto progress = DataSystem::Instance().CheckMergeScrollState();
  return progress.nowNum < progress.maxNum;
}

void UIMergeViewMSController::CheckDragonAddToMergeScroll() {
  if (!LacksParts()) return;
  const auto table = GamePlayScene::Instance->memData;
  const auto drawer = GamePlayScene::Instance->uiMergeView;
  const auto parts = MergeScrolls::SortedPartsOf(MergeScrolls::ActiveId());
  for (const auto card : table->playerMergeDragonList)
    for (size_t i = 0; i < parts.size(); ++i) {
      if (parts[i].isCollected || card->toDel || parts[i].step != card->stData->step()) continue;
      const int32_t slot = card->GridId;
      const auto& goal = i < mergeItemBgList.size() ? mergeItemBgList[i]->object() : object();
      card->toDel = true;
      drawer->AddDergeCardToMSEffect(card, drawer->GetPosById(slot), goal.WorldPosition());
      Start(NotifyMergescrollUnlockPart(card));
      return table->DelVStageLitDragon(Player().GetVStageDragonSupGrid(slot));
    }
}

engine::Routine UIMergeViewMSController::NotifyMergescrollUnlockPart(engine::Ref<MemDragonMap> card) {
  const auto table = GamePlayScene::Instance->memData;
  card->toDel = true;
  MergeScrolls::Collect(*table, card);
  SetMergeItemInfo();
  if (const auto behind = GamePlayScene::Instance->showMoveLitDragonToMS) behind->ShowProgress();
  GamePlayScene::Instance->uiMergeView->ResetOneEmptyId(card->GridId);
  table->RemoveMemDataEvent(card);
  if (!LacksParts()) {
    co_await engine::Seconds(1.5f);
    Player().SendEvent(EEventType::FinishMergeScroll);
    DataSystem::Instance().GetMergeScrollDragon();  // unless its button was quicker
    co_await engine::NextFrame();
  }
  CheckDragonAddToMergeScroll();
}

FIELDS(UIMergeViewMSController, rewardCardObj, rewardCardEgg, rewardCardItem, imageCardQuality,
       sprCardQuality, mergeItemBgList)

}  // namespace VelGame
