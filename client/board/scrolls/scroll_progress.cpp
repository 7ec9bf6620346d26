#include "client/board/scrolls/scroll_progress.h"

#include "client/board/scene/dragon_map_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/core/sound_effect_controller.h"
#include "client/data/data_system.h"
#include "client/team/card_parts.h"
#include "client/team/dragon_card_small.h"
#include "client/tutorial/guide_system.h"
#include "client/ui/ui_system.h"
#include "client/ui/widgets.h"

namespace VelGame {

void ShowScrollParts(const std::vector<engine::Ref<UIMergeItemStep>>& slots,
                     const std::vector<MergeScrolls::Part>& parts) {
  for (size_t i = 0; i < slots.size(); ++i) {
    SetShown(slots[i], i < parts.size());
    if (i >= parts.size()) continue;
    slots[i]->InitData(parts[i].step);
    slots[i]->SetDark(!parts[i].isCollected);
  }
}
bool IsActiveScrollChange(EEventType type, const GEventArg& arg) {
  const auto* changed = arg.Get<EPlayerResType>(0);
  return type == EEventType::UpdatePlayerRes && changed && *changed == EPlayerResType::MergeScroll;
}
void TellGuideOfScroll() {
  if (const auto& guide = GuideSystem::Instance(); guide.IsGuideMergeScroll())
    guide.memData->CheckMergeScroll();
}

// --- the parts, and the flight into them ---

void UIMergeScrollStateControll::InitData() {
  const int32_t scroll = MergeScrolls::ActiveId();
  object().SetActive(scroll > 0);
  if (scroll <= 0) return;
  ShowScrollParts(stepList, MergeScrolls::PartsOf(scroll));
  const int32_t reward = MergeScrolls::RewardOf(scroll);
  const bool isDragon = reward != MergeScrolls::egg;
  SetShown(uiDragon, isDragon);
  if (uiDragon && isDragon) uiDragon->InitData(reward);
  CardParts::ShowQuality(imageFrame, sprFrame, isDragon ? CardParts::QualityOf(reward) : 0);
}

void ShowMoveLitDragonToMSController::OnStarted() {
  uiState->InitData();
  Player().AddListener(this, &ShowMoveLitDragonToMSController::OnGameEvent);
}
// A scroll also begins by the server's word, and ends by the button of its dialog.
void ShowMoveLitDragonToMSController::OnGameEvent(EEventType type, const GEventArg& arg) {
  if (IsActiveScrollChange(type, arg)) uiState->InitData();
}
void ShowMoveLitDragonToMSController::ShowProgress() {
  uiState->InitData();
  if (const auto tips = GamePlayScene::Instance->msTips) tips->ResetNum();
}

engine::Routine ShowMoveLitDragonToMSController::IE_UpdateMSState(engine::Ref<engine::Object> model) {
  const auto& ui = UISystem::Instance();
  const engine::Vec3 frame = ui.UIAnchoredPos2Scene(uiState->imageFrame->object(), ui.dragonCameraHeight);
  MoveWorldTo(model, frame - model->Find<DragonMapController>()->MeshCenter(), 1).With(engine::Ease::inCubic);
  ScaleTo(model, model->Scale() * 0.4f, 1).With(engine::Ease::inCubic);  // until it fits behind the card
  co_await engine::Seconds(1);
  engine::Destroy(model, 0.25f);
  SoundEffectController::PlaySound("scroll");
  ShowProgress();
  co_await engine::Seconds(0.25f);
  DataSystem::Instance().GetMergeScrollDragon();
  uiState->InitData();
}

// --- the tip ---

void UIMergeScrollTips::OnStarted() {
  InitSeqShow();
  ShowActiveScroll();
  Player().AddListener(this, &UIMergeScrollTips::OnGameEvent);
}
void UIMergeScrollTips::OnGameEvent(EEventType type, const GEventArg& arg) {
  if (IsActiveScrollChange(type, arg)) ShowActiveScroll();
}
void UIMergeScrollTips::ShowActiveScroll() {
  if (const int32_t scroll = MergeScrolls::ActiveId(); scroll > 0)
    InitDragonByMergeScroll(scroll);
  else
    object().Hide();
}

void UIMergeScrollTips::InitDragonByMergeScroll(int32_t scrollID) {
  TellGuideOfScroll();
  const int32_t reward = MergeScrolls::RewardOf(scrollID);
  reward == MergeScrolls::egg ? InitEgg() : InitDragon(reward);
  ResetNum();
}
void UIMergeScrollTips::InitDragon(int32_t dragonID) {
  imageEgg->Hide();
  SetShown(cardItem, true);
  cardItem->InitData(dragonID);
  cardItem->ShowDragon();
  PlaySeqShow();
}
void UIMergeScrollTips::InitEgg() {
  imageEgg->Show();
  SetShown(cardItem, false);
  PlaySeqShow();
}

void UIMergeScrollTips::ResetNum() {
  const auto progress = DataSystem::Instance().CheckMergeScrollState();
  SetNum(progress.nowNum, progress.maxNum);
}
void UIMergeScrollTips::SetNum(int32_t now, int32_t max) {
  textNum->text = engine::Format("{0}/{1}", now, max);
  textNum->colour = now == max ? engine::Colour{0, 1, 0, 1} : engine::Colour{1, 1, 1, 1};
}

void UIMergeScrollTips::InitSeqShow() {
  if (seqShow_) return;
  const engine::Vec2 place = panelMain->rect()->Anchored();
  seqShow_.emplace(this);
  seqShow_->Call([this, place] { panelMain->rect()->SetAnchored({-panelMain->rect()->Width(), place.y}); })
      .Append(MoveAnchoredTo(panelMain, place, 0.8f).With(engine::Ease::outCirc))
      .Pause();
}
void UIMergeScrollTips::PlaySeqShow() {
  InitSeqShow();
  object().Show();
  seqShow_->Restart();
}

void UIMergeScrollTips::OnFrame() {
  itemLight->part = engine::Vec4(-float(std::fmod(engine::Now().time, 1)), 1, 1, 1);
}

void DTBoardMergeScroll::PlayTween() {
  engine::Sequence(this)
      .Append(engine::ScaleTo(object(), 1.05f, 0.75f))
      .Append(engine::ScaleTo(object(), 1, 1))
      .Interval(2)
      .Loops(-1);
}

FIELDS(UIMergeScrollStateControll, stepList, uiDragon, imageFrame, sprFrame)
FIELDS(ShowMoveLitDragonToMSController, uiState)
FIELDS(UIMergeScrollTips, textNum, cardItem, imageEgg, panelMain, itemLight)
FIELDS(DTBoardMergeScroll)

}  // namespace VelGame
