/*
 * Hatches eggs by tap or automatically, and keeps the count, the recharge bar, the finger and the
 * scene's egg in step with the player's resources. A tap enters through HatchEgg, an automatic
 * hatch through AutoHatchEgg, and both end in the button's own Hatch, which asks the rules, then
 * looks for a free place, and only then creates the dragon. The base class listens to player
 * events for count and bar. Everything reaches through GamePlayScene::Instance, which has to exist
 * before a button starts.
 */
#include "client/board/drawer/btn_egg_controller.h"

#include "client/board/boosters/panel_tap_tap_controller.h"
#include "client/board/drawer/ui_merge_view.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scene/grid_controller.h"
#include "client/data/data_system.h"
#include "engine/system/text_format.h"

namespace VelGame {

using engine::Vec3;
using enum EPlayerResType;

static MemGamePlay& Rules() { return *GamePlayScene::Instance->memData; }

// The egg moves in the units of the interface's 3D camera: design pixels to one of them.
static constexpr float eggUnit = 50;

void BtnEggBase::OnStarted() {
  // Comes first, since ShowEggAni1 uses it. The position read below is the rest position that both
  // animations return to, so it has to be taken before either has moved the egg.
  eggObject_ = GamePlayScene::Instance->UIEgg2;
  ShowEggAni1(false);
  Player().AddListener(this, &BtnEggBase::OnGameEvent);
  InitHatchEgg();
  eggPos_ = eggObject_->Position();
  imageTouch->onClick.Add(this, &BtnEggBase::HatchEgg);
  Pulse(imageFinger);
}
void BtnEggBase::Pulse(engine::Ref<engine::Object> finger) {
  engine::Sequence pulse(finger);
  pulse.Append(engine::ScaleTo(finger, 1.2f, 0.25f)).Append(engine::ScaleTo(finger, 1, 0.25f));
  pulse.Loops(-1);
}

void BtnEggBase::HatchEgg() {
  if (Hatch(true)) UpdateTouch();
}
bool BtnEggBase::HatchesForDesigner(bool byTap) {
  if (byTap && isEggDebug) DebugHatchEgg();
  return byTap && isEggDebug;
}

// A stored id of 2 or more is good for one hatch: with 5 stored, this returns 5, sets jumpDragon
// and puts 1 back, and the next call gives dragonID. Since asking uses it up, call it only when
// the hatch is certain to go ahead.
int32_t BtnEggBase::GetNextDragonId(bool& jumpDragon) {
  int32_t& next = Player().nextHatchDragonId;
  jumpDragon = next >= 2;
  return jumpDragon ? std::exchange(next, 1) : dragonID;
}

// --- the count and the time until the next hatch ---

std::string BtnEggBase::CountText() {
  // Above the maximum the count turns green: 7 of 5 shows a green "7/" and a plain 5.
  const int64_t now = Player().GetRes(NowHatchEggNum), max = Player().GetRes(MaxHatchEggNum);
  return engine::Format(now > max ? "<color=#00FF00>{0}/</color>{1}" : "{0}/{1}", now, max);
}
void BtnEggBase::FillBar(float from, float seconds) {
  // An older tween would go on writing to the fill.
  barHatchEggTween_.Kill();
  barHatchEggTime->fill = from;
  if (from < 1) barHatchEggTween_ = engine::FillTo(barHatchEggTime, 1, seconds).With(engine::Ease::linear);
}
void BtnEggBase::InitHatchEgg() {
  const bool recharges =
      Player().GetRes(NowHatchEggNum) < Player().GetRes(MaxHatchEggNum) && Player().GetRes(NowEgg);
  // HatchEggCD is in hundredths of a second: 250 fills the bar in 2.5 seconds.
  FillBar(recharges ? 0 : 1, float(Player().GetRes(HatchEggCD)) / 100);
  ShowNum();
}
void BtnEggBase::OnGameEvent(EEventType type, const GEventArg& arg) {
  if (const auto* seconds = arg.Get<float>(0); seconds && type == EEventType::HatchEggInCD)
    FillBar(0, *seconds);
  if (type != EEventType::UpdatePlayerRes) return;
  ShowNum();
  if (Player().GetRes(NowHatchEggNum) == Player().GetRes(MaxHatchEggNum)) FillBar(1, 0);
}

// --- the egg ---

void BtnEggBase::InitEggObjectPos() {
  // Moves the parent, which leaves the egg's own position to the tweens. The offset comes to 120
  // to the left and 140 up.
  eggObject_->Parent()->SetWorldPosition(object().ToWorld(Vec3(-2.4f, 2.8f, 0) * eggUnit));
}
void BtnEggBase::ShowEggAni1(bool isActive) {
  for (auto& part : GamePlayScene::Instance->UIEagg2Ani) part->SetActive(isActive);
  eggObject_->SetActive(!isActive);
}
void BtnEggBase::PlayEggAni1() {
  eggIE_.Stop();
  eggIE_ = Start(IE_PlayEggAni1());
}
engine::Routine BtnEggBase::IE_PlayEggAni1() {
  ShowEggAni1(false);  // a burst under way begins anew
  ShowEggAni1(true);
  co_await engine::Seconds(GamePlayScene::Instance->eggAniTime);
  ShowEggAni1(false);
  // A shake from ShowEggAniErr may still be running and would pull against the slide. The new egg
  // starts 40 units to the side.
  moveY_.Kill();
  eggObject_->SetPosition(eggPos_ + Vec3(0.8f * eggUnit, 0, 0));
  moveY_ = MoveTo(eggObject_, eggPos_, 0.25f);
}
void BtnEggBase::ShowEggAniErr() {
  moveY_.Kill();
  // Starts from the rest position, not from where the egg is now, so quick refusals don't push it
  // lower and lower.
  eggObject_->SetPosition(eggPos_ - Vec3(0, 2 * eggUnit, 0));
  moveY_ = MoveTo(eggObject_, eggPos_, 2).With(engine::Ease::outElastic);
}

// --- the finger: only while a tap would hatch ---

void BtnEggBase::UpdateTouch() {
  // This only ever hides the finger; once hidden, it stays so until ForceShowFinger.
  if (!imageFinger->ActiveSelf()) return;
  imageFinger->SetActive(Rules().GetPlayerLitDragonCount() < Player().GetRes(MaxLitDragonNum) &&
                         Player().GetRes(NowHatchEggNum) > 0);
}
void BtnEggBase::ForceShowFinger() { imageFinger->SetActive(Player().GetRes(NowHatchEggNum) > 0); }

// --- in the drawer ---

bool BtnEggController::Hatch(bool byTap) {
  TweenEggOutline();
  if (HatchesForDesigner(byTap)) return false;
  int32_t slot;
  // The slot is filled in only if the rules allow a hatch, and is read only after this check.
  if (!Rules().IsCanHatch(false, false) || !uiMergeView->GetOneEmptyId(slot)) {
    ShowEggAniErr();
    return false;
  }
  // A custom egg doesn't ask GetNextDragonId, so a stored jump waits for the next normal egg.
  if (uiMergeView->IsCustomEgg()) {
    Rules().HatchCreateNewCustomDragonEvent(uiMergeView->nextCustomEggId(), float(slot), 0, -1);
    uiMergeView->UpdateEggView();
  } else {
    bool jumps;
    const int32_t id = GetNextDragonId(jumps);
    const auto card = Rules().HatchCreateNewDragonEvent(id, slot);
    if (jumps && card) uiMergeView->AddMergeJumpEffect(card);
  }
  // A tap on the egg also counts as a tap for the fire speed; an automatic hatch doesn't.
  if (const auto taps = GamePlayScene::Instance->panelTapTap; byTap && taps) taps->OnClick();
  return true;
}
void BtnEggController::TweenEggOutline() {
  if (!imageEggOutline) return;
  tweenEggOutline_.Kill();
  imageEggOutline->object().Show();
  imageEggOutline->SetAlpha(1);
  tweenEggOutline_ = engine::Fade(imageEggOutline, 0, 0.85f);
}

// --- in the scene ---

// The slot is free again when nobody stands on it afterwards: the id may be one that the tables don't know.
static void HatchOnto(GridController& grid, int32_t cell, auto hatch) {
  engine::Guarded("hatch", hatch);
  if (!Rules().GetLitDragon(cell)) grid.ResetOnePosInGridState(cell);
}

bool BtnEggController2::Hatch(bool byTap) {
  if (HatchesForDesigner(byTap)) return false;
  int32_t cell = -1;
  Vec3 place;
  const bool isAllowed = Rules().IsCanHatch(false, false);
  // Asked before a cell is looked for, because a drawn dragon finds its own. True means that one
  // is waiting, even if no cell was free to place it, so a normal egg never overtakes it.
  if (isAllowed && IsHatchMSLitDragon()) {
    if (byTap) {
      // Lets the next drawn dragon grow in from nothing.
      mergeItem->object().SetScale(0);
      engine::ScaleTo(mergeItem->object(), 0.8f, 0.25f);
    }
    return true;
  }
  if (!isAllowed || !grid->GetOneEmptyId(cell, place)) {
    ShowEggAniErr();
    return false;
  }
  bool jumps;
  const int32_t id = GetNextDragonId(jumps);
  HatchOnto(*grid, cell, [&] { Rules().HatchCreateNewDragonEvent(id, place.x, place.z, cell); });
  if (byTap) PlayEggAni1();
  return true;
}

bool BtnEggController2::IsHatchMSLitDragon() {
  const auto& drawn = Player().extInfo.waitgetlitdragonids();
  if (drawn.empty()) return false;
  int32_t cell;
  Vec3 place;
  if (grid->GetOneEmptyId(cell, place))
    HatchOnto(*grid, cell,
              [&] { Rules().HatchCreateNewCustomDragonEvent(drawn[0], place.x, place.z, cell); });
  return true;
}

void BtnEggController2::OnLateFrame() {
  // Every frame, so that the egg follows the button wherever the layout moves it.
  InitEggObjectPos();
  UpdateTouch();
  UpdateEgg();
}
void BtnEggController2::UpdateEgg() {
  const auto& drawn = Player().extInfo.waitgetlitdragonids();
  // The drawn dragon and the 3D egg take turns: one is shown exactly when the other is hidden.
  mergeItem->object().SetActive(!drawn.empty());
  GamePlayScene::Instance->Egg3DRoot->SetActive(drawn.empty());
  if (!drawn.empty() && drawn[0] != mergeItem->Step()) mergeItem->SetStep(drawn[0]);
}

FIELDS(BtnEggBase, imageTouch, textHatchEggNum, barHatchEggTime, imageFinger, dragonID, isEggDebug, eDragonID,
       eDragonLevel, eDragonStar, eDragonUIIdx, showAllState, HatchEgg)
FIELDS(BtnEggController, uiMergeView, imageEggOutline)
FIELDS(BtnEggController2, grid, mergeItem)

}  // namespace VelGame
