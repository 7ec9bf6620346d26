/*
 * Presents drawn scrolls and little dragons, singly or as a set of cards. The caller of
 * SetShowNoGetDragonList fills the queue and the first view; opening the dialog then plays the
 * effect and brings in the card. Each tap skips the effect, moves on to the next result, or ends
 * the show. After the last single result the ten-card dialog opens with the whole draw. canClose_
 * and isCloseEffect_ steer the taps, and OnEnabled resets both for every opening.
 */
#include "client/board/scrolls/draw_results.h"

#include "client/board/drawer/ui_merge_view.h"
#include "client/board/scene/game_play_scene.h"
#include "client/core/lang_system.h"
#include "client/core/sound_effect_controller.h"
#include "client/data/mem_dragon_map.h"
#include "client/data/merge_scrolls.h"
#include "client/team/card_parts.h"
#include "client/tutorial/guide_system.h"
#include "client/ui/ui_system.h"

namespace VelGame {

using engine::Ease;
using MergeScrolls::DragonOf;

void UIGetScrollItem::SetView(int32_t dragonID) { face->SetStep(UISystem::GetDragonStep(dragonID)); }

void UIGetScrollItem1::SetView(int32_t dragonID) {
  const auto& ui = UISystem::Instance();
  const int32_t quality = CardParts::QualityOf(dragonID);
  HeadImage->sprite = UISystem::GetDragonLHead(dragonID);
  Camp->sprite = ui.GetDragonCampIco(dragonID);
  imageQuality->colour = ui.GetDragonQualityColor(dragonID);
  // Quality 1 takes the first picture of mList, every other quality the second.
  CardParts::ShowQuality(imageSharder, mList, quality == 1 ? 0 : 1);
  shiny->SetEnabled(CardParts::Shines(quality));
  DragonName->text = UISystem::GetDragonName(dragonID);
}

void ScrollUnsealing::OnEnabled() {
  SoundEffectController::PlaySound("draw");
  scroll->SetScale(0.3f);
  scroll->SetRotation(engine::Vec3(0));
  light->SetScale(0.1f);
  // The scroll's steps last 0.3 + 0.6 + 0.1 = 1 s, the shaking running along with the second. The
  // light is inserted at 0 and grows for the same second, so both end together.
  seq_ = engine::Sequence(this);
  seq_.Append(ScaleTo(scroll, 1, 0.3f).With(Ease::outBack))
      .Append(ScaleTo(scroll, 1.35f, 0.6f).With(Ease::inQuad))
      .Join(PunchRotation(scroll, {0, 0, 8 * fury}, 0.6f, 16))
      .Append(ScaleTo(scroll, 0, 0.1f).With(Ease::inQuad))
      .Insert(0, ScaleTo(light, 1, 1).With(Ease::inSine));
}

// --- one result ---

void DlgGetOneScroll::SetShowOneTime() {
  noGetScrolls_.clear();
  allScrolls_.clear();
}
void DlgGetOneScroll::SetShowNoGetDragonList(std::vector<Msg::ItemEntity> singly,
                                             std::vector<Msg::ItemEntity> all) {
  // An empty list also clears what an earlier draw left, so a tap closes the dialog instead of
  // going on with old results.
  if (singly.empty()) return SetShowOneTime();
  noGetScrolls_ = std::move(singly);
  allScrolls_ = std::move(all);
  // Result 0 is shown by the next line, so ShowNext goes on with 1.
  nextIndex_ = 1;
  InitView(DragonOf(noGetScrolls_[0]));
}

void DlgGetOneScroll::InitView(int32_t dragonID, int32_t /*star*/) {
  const auto& ui = UISystem::Instance();
  const bool isLittle = isShowLitAnimal_ = MemDragonMap::IsLitDragon(dragonID);
  for (auto& effect : SpecialEffectsObjs) effect->Hide();
  SetShown(SuperDragonObj, !isLittle);
  StarObj->SetActive(!isLittle);
  SmallDragonObj->SetActive(isLittle);
  isLittle ? SmallDragonItem->SetView(dragonID) : SuperDragonObj->SetView(dragonID);
  DragonName->text = UISystem::GetDragonName(dragonID);
  textUse->text = TableText(isLittle ? "TEXT_DRAWN_LITTLE" : "TEXT_DRAWN_SCROLL");

  const int32_t ranked = isLittle ? 1 : dragonID;  // all little dragons are as rare as the first
  DragonRare->text = ui.GetDragonQualityName(ranked);
  DragonRare->colour = ui.GetDragonQualityColor(ranked);
  // Entry 0 of the effects belongs to the little dragons, the others follow the quality of the
  // scroll's dragon.
  if (const size_t quality = isLittle ? 0 : size_t(CardParts::QualityOf(dragonID));
      quality < SpecialEffectsObjs.size())
    specialEffectsObj_ = SpecialEffectsObjs[quality];
}

void DlgGetOneScroll::OnCreated() { OnTap(object(), this, &DlgGetOneScroll::OnClick); }
// The back key presses the unseen close button. It goes on as a tap does, so that no result is left out.
void DlgGetOneScroll::OnStarted() {
  Common().btnClose->clicked.RemoveAll();
  OnTap(Common().btnClose, this, &DlgGetOneScroll::OnClick);
}

// The lesson on scrolls waits until the player has seen what was drawn.
static void HoldLessonBack(bool hold) {
  if (GamePlayScene::Guide && GuideSystem::Instance().IsGuideStep())
    GamePlayScene::Guide->SetActiveScrollRead(!hold);
}

void DlgGetOneScroll::OnEnabled() {
  HoldLessonBack(true);
  WhenDisabled([] { HoldLessonBack(false); });
  // The dialog is opened again for each result, so whatever the last showing left behind is reset
  // before the effect starts.
  seq_.Kill();
  isCloseEffect_ = false;
  canClose_ = true;
  tragetObject->Hide();
  EggImage->Hide();
  Start(ShowEffect());
}

engine::Routine DlgGetOneScroll::ShowEffect() {
  SetShown(specialEffectsObj_, true);
  co_await engine::Seconds(1);
  // A tap during this second has already started the tween; without the check the card would come
  // in twice.
  if (!isCloseEffect_) PlayTween();
}
void DlgGetOneScroll::PlayTween() {
  SoundEffectController::PlaySound(isShowLitAnimal_ ? "hatch" : "super_dragon");
  // Taps are ignored for the half second of the tween, until its end sets this back.
  canClose_ = false;
  tragetObject->Show();
  tragetObject->SetScale(0.6f);
  tragetObject->Need<engine::CanvasGroup>().alpha = 0;
  seq_ = engine::Sequence(this);
  seq_.Append(ScaleTo(tragetObject, 1, 0.5f).With(Ease::outCirc))
      .Join(Fade(tragetObject, 1, 0.5f))
      .Then(this, [this] { canClose_ = true; });
}

void DlgGetOneScroll::OnClick() {
  if (!canClose_) return;
  // The first tap ends the effect. If the card isn't there yet, the tap only brings it in; if
  // ShowEffect has done so, the same tap goes on below.
  if (!std::exchange(isCloseEffect_, true)) {
    SetShown(specialEffectsObj_, false);
    if (!tragetObject->ActiveSelf()) return PlayTween();
  }
  if (!noGetScrolls_.empty()) return ShowNext();
  isShowLitAnimal_ ? FlyToEgg() : Close();
}

void DlgGetOneScroll::ShowNext() {
  // Closing and opening again makes OnEnabled run for the next result. With three results the
  // first two taps that go on show 1 and 2, and the third opens the ten-card dialog.
  Close();
  if (nextIndex_ < noGetScrolls_.size()) {
    InitView(DragonOf(noGetScrolls_[nextIndex_++]));
    return Common().Open();
  }
  if (const auto ten = OpenDlg<DlgGetTenScroll>()) ten->SetView2(allScrolls_);
  // Only now, since this also clears allScrolls_, which the line above still needs.
  SetShowOneTime();
}

// It shows the player where the little dragon waits.
void DlgGetOneScroll::FlyToEgg() {
  // No tap gets through during the flight; the next OnEnabled allows them again.
  canClose_ = false;
  const engine::Ref<engine::Object> card = engine::Clone(SmallDragonItem->GetItem(), object());
  // The copy lives outside the tweened card, so it is removed with the closing, also if the flight
  // is cut short.
  WhenDisabled([card] { engine::Destroy(card); });
  card->Child(0)->Hide();
  card->SetWorldPosition(SmallDragonObj->WorldPosition());
  tragetObject->Hide();
  EggImage->Show();
  EggImage->Need<engine::CanvasGroup>().alpha = 0;
  SoundEffectController::PlaySound("jump");
  // Half a second of flight while the egg fades in, then a quarter each for the card and the egg
  // to vanish: after 1 s the dialog closes itself.
  seq_ = engine::Sequence(this);
  seq_.Append(MoveWorldTo(card, EggShowBtn->WorldPosition(), 0.5f).With(Ease::inCubic))
      .Join(ScaleTo(card, 0.5f, 0.5f))
      .Join(Fade(EggImage, 1, 0.5f))
      .Append(Fade(card, 0, 0.25f))
      .Append(Fade(EggImage, 0, 0.25f))
      .Then(this, [this] { Close(); });
}

// --- ten results ---

void DlgGetTenScroll::SetView(const google::protobuf::RepeatedPtrField<Msg::ItemEntity>& results) {
  SetView2(MergeScrolls::Known(results));
}
void DlgGetTenScroll::SetView2(const std::vector<Msg::ItemEntity>& results) {
  ClearRows(cards);
  int32_t index = 0;
  for (const auto& result : results) {
    const int32_t id = DragonOf(result);
    const bool isLittle = MemDragonMap::IsLitDragon(id);
    auto& card = AddRow(cards, isLittle ? GetScrollItem : GetScrollItem1);
    isLittle ? card.Find<UIGetScrollItem>()->SetView(id) : card.Find<UIGetScrollItem1>()->SetView(id);
    card.rect()->SetAnchored(GetPositon(index));
    // The size is read before it is set to 0, so each card grows back to the scale it came with.
    const engine::Vec3 size = card.Scale();
    card.SetScale(0);
    // Each card starts 0.06 s after the one before: the tenth, with index 9, starts at 0.54 s and
    // is full size at 0.79 s.
    engine::ScaleTo(card, size, 0.25f).With(Ease::outBack).After(float(index++) * 0.06f);  // dealt one by one
  }
}
void DlgGetTenScroll::OnDisabled() {
  for (auto& card : cards->Children()) engine::Destroy(*card);
}

FIELDS(UIGetScrollItem, face)
FIELDS(UIGetScrollItem1, DragonName, HeadImage, Camp, imageSharder, imageQuality, mList, shiny)
FIELDS(ScrollUnsealing, scroll, light, fury)
FIELDS(DlgGetOneScroll, DragonName, DragonRare, textUse, SuperDragonObj, SmallDragonItem, StarObj,
       SmallDragonObj, tragetObject, EggImage, EggShowBtn, SpecialEffectsObjs)
FIELDS(DlgGetTenScroll, GetScrollItem, GetScrollItem1, cards)

}  // namespace VelGame
