/*
 * Runs the drawer in which little dragons lie as cards in numbered slots. Records come in from the
 * scene's data, each gets a card and marks its slot as taken, and a merge frees slots again only
 * when its effect has landed. Two loops, one hatching and one merging, run while autoMergeState is
 * on and wait whenever a drag or a boss fight asks them to rest. The same class slides the drawer
 * open and shut, shows the waiting egg or drawn card, and points the tutorial's fingers. InitData
 * has to run before enabling the object restarts the loops.
 */
#include "client/board/drawer/ui_merge_view.h"

#include "client/board/drawer/btn_egg_controller.h"
#include "client/board/drawer/ui_auto_merge_controller.h"
#include "client/board/hud/panel_game_play_menu_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/core/game_cfg.h"
#include "client/data/data_system.h"
#include "client/data/graduate_school.h"
#include "client/data/mem_game_define.h"
#include "client/data/mem_stage_chapter.h"
#include "client/stages/stage_system.h"
#include "client/tutorial/guide_system.h"
#include "client/ui/widgets.h"
#include "engine/scene/display.h"

namespace VelGame {

using engine::Vec2;
using engine::Vec3;
using enum EPlayerResType;

// Also handed to the scene for moving its formation panel, so that both take equally long.
static constexpr float slideTime = 0.5f;

static GamePlayScene& Scene() { return *GamePlayScene::Instance; }

// Index 0 is the picture for off, 1 the one for on. A list too short for the state leaves the
// image as it is.
static void ShowState(engine::Ref<engine::Image> image, const std::vector<std::string>& pictures, bool on) {
  if (size_t(on) < pictures.size()) image->sprite = pictures[on];
}

// --- setting it up ---

void UIMergeView::OnStarted() {
  Player().AddListener(this, &UIMergeView::OnPlayerEvent);
  if (const auto stage = StageSystem::Instance().memData)
    stage->AddListener(this, &UIMergeView::OnStageEvent);
  OnTap(ctrlBtnTouch, this, &UIMergeView::ChangeBoardState);
  OnTap(autoBtnImg, this, [this] { AutoBtnCLickListener(!autoMergeState); });
  // Records that were there before the drawer need their cards made here.
  for (auto& record : Scene().memData->playerMergeDragonList) Scene().Dragon->CreateMergeDragon(record);
}

void UIMergeView::InitData() {
  autoHatchEggCD_ = GameCfg::memDefine->GetAutoHatchCD();
  autoMergeCD_ = GameCfg::memDefine->GetAutoMergeGCD();
  Scene().InitTweenMovePanelSupDragon(this, slideTime);
  SetShown(panelEggTime, GuideSystem::Instance().IsCanShowEggTime());
  BtnEggBase::Pulse(imageFinger);
  CheckFingerImage(true);
  imageFinger->Hide();
  InitShowBtnText();
  UpdateEggView();
  // Replaces the hatching pause set above once the graduate school has unlocked its own.
  UpdateAutoHatchEggCD();
  // Comes before the object may be switched off below, since the call does nothing on an inactive
  // object.
  AutoBtnCLickListener(autoMergeState);
  // From now on OnEnabled may start the loops; before this the pauses wouldn't have been read.
  isStartEnd_ = true;
  object().SetActive(DataSystem::Instance().IsUnlockFunc(Msg::EUFMergeBoard));
}

// Its loops have ended with its last hiding.
void UIMergeView::OnEnabled() {
  if (isStartEnd_) AutoBtnCLickListener(autoMergeState);
}

// --- open and closed ---

void UIMergeView::SetY(float y) { rect().SetAnchored({rect().Anchored().x, y + away_}); }

// Height 0 is open and drawerHeight is closed. The slide starts from the present height, so a tap
// halfway turns the drawer round without a jump.
void UIMergeView::ChangeBoardState() {
  const bool opens = boardShowState_ = !boardShowState_;
  slide_.Kill();
  slide_ = engine::Count(this, rect().Anchored().y - away_, opens ? 0 : drawerHeight, slideTime,
                         [this](float y) { SetY(y); });
  // The handle's pictures change only when the slide arrives, while the battle panel sets off at
  // once.
  slide_.Then(this, [this, opens] { SetEggBtnState(!opens); });
  Scene().MovePanelBattle(opens);
  if (!opens) return CheckFingerImage(true);
  // Must be read before the check is stopped, because that hides the finger. Stopping and starting
  // also begins the ten seconds anew.
  const bool pointed = imageFinger->ActiveSelf();  // the finger moves on from the handle to the egg
  CheckFingerImage(false);
  CheckFingerImage(true);
  btnEgg->imageFinger->SetActive(pointed);
  if (Scene().panelMenu) Scene().panelMenu->CloseMenu();
}
// Goes through the handle's own click, so it slides just as a tap does, and does nothing if the
// drawer already stands as asked.
void UIMergeView::ShowByClickBtn(bool isShow) {
  if (isShow != boardShowState_) ctrlBtnTouch->onClick();
}
// Opens at once without a slide; the running one is killed, or it would go on moving the drawer.
void UIMergeView::ShowMerge() {
  boardShowState_ = true;
  slide_.Kill();
  SetY(0);
  SetEggBtnState(false);
  Scene().MovePanelBattle(true);
}
// Kept apart from its height, so that a slide meanwhile doesn't lose it.
void UIMergeView::FakeShow(bool isShow) {
  // Takes the height without the offset, changes the offset and puts the height back. At height 0
  // a call with true leads to 10000, and a slide still reads 0. The offset adds up, so each true
  // needs one false.
  const float y = rect().Anchored().y - away_;
  away_ += isShow ? 10000 : -10000;
  SetY(y);
}
void UIMergeView::SetEggBtnState(bool show) {
  ShowState(ctrlBtnImg, ctrlBtnSprList, !show);
  SetShown(ctrlBtnAutoStateSpr, show);
}

// It makes way for a boss, and rests until that fight is over.
void UIMergeView::OnStageEvent(EEventType type, const GEventArg& arg) {
  // A boss stage that begins closes the drawer and halts the loops; its end opens the drawer, even
  // if the player had closed it before, and lets them go on. Stages without a boss change nothing.
  const auto* stage = arg.Get<engine::Ref<MemStageChapter>>(0);
  const bool begins = type == EEventType::NextStage || type == EEventType::GoBackFiveStage;
  if (!begins && type != EEventType::StageOver) return;
  if (!stage || !*stage || !(*stage)->IsBoss()) return;
  ShowByClickBtn(!begins);
  SetStopAutoMergeIE(begins);
}

// --- cards and slots ---

void UIMergeView::AddOneMergeCard(Dragon record) {
  const auto card = engine::Clone(uiMergeItem, *mergeDragonView);
  cards_.push_back(card);
  // The record must have its slot by now: both the place and the mark of the slot are taken from
  // GridId.
  card->object().SetWorldPosition(GetPosById(record->GridId));
  SetOneEmptyId(record->GridId);
  card->SetView(record, true);
}
// Leaves the slot marked as taken. AddMergeEffect releases it when its flight lands, so no new
// card drops into a slot that is still part of the effect.
void UIMergeView::DelMergeDragonObj(Dragon record) {
  const auto card = GetmergeDragonObj(record);
  if (!card) return;
  std::erase(cards_, card->Find<UIMergeItem>());
  card->Hide();
  engine::Destroy(card);
}
UIMergeView::Thing UIMergeView::GetmergeDragonObj(Dragon record) const {
  for (auto& card : cards_)
    if (card->memDragonMap == record) return card->object();
  return nullptr;
}
void UIMergeView::UpdateBattleMark() {
  for (auto& card : cards_)
    card->ShowBattleMark(Player().IsVStageDragonMergeGridIdx(card->memDragonMap->GridId));
}

Vec3 UIMergeView::GetPosById(int32_t id) const {
  // An id without a slot gives the origin, so callers that need a true place check the id first,
  // as ShowMergeGuide does.
  return Exists(id) ? circleList[size_t(id)]->WorldPosition() : Vec3(0);
}
// Gives the lowest empty slot, or false with idx at -1 when all are taken.
bool UIMergeView::GetOneEmptyId(int32_t& idx) const {
  for (idx = 0; Exists(idx); ++idx)
    if (IsEmptyId(idx)) return true;
  idx = -1;
  return false;
}
int32_t UIMergeView::GetNearestPos(float x, float y, int32_t GridId) const {
  int32_t nearest = GridId;
  float best = INFINITY;
  for (int32_t id = 0; Exists(id); ++id) {
    const float distance = glm::distance(Vec2(GetPosById(id)), Vec2(x, y));
    // The slot GridId is marked as taken by the card itself, hence the exception. If nothing
    // qualifies, that same slot is returned.
    if ((!IsEmptyId(id) && id != GridId) || distance >= best) continue;
    best = distance;
    nearest = id;
  }
  return nearest;
}
// Frees the slot only if no card lies in it, since the merged dragon or a newcomer may have
// settled there during the flight.
void UIMergeView::ReleaseSlot(int32_t slot) {
  if (std::ranges::none_of(cards_, [&](auto& card) { return card->memDragonMap->GridId == slot; }))
    ResetOneEmptyId(slot);
}

// The limit is included: with 8 a pair of step 8 is found and a pair of step 9 is not. The
// earliest fitting record in the list wins, and without a pair both members are empty.
UIMergeView::Pair UIMergeView::FirstPair(int32_t topStep) {
  const auto& records = Scene().memData->playerMergeDragonList;
  for (auto& source : records) {
    if (!source->IsLitDragon() || source->toDel || source->stData->step() > topStep) continue;
    for (auto& target : records)
      if (!(target == source) && !target->toDel && target->stData->step() == source->stData->step())
        return {source, target};
  }
  return {};
}

// --- effects ---

engine::Object& UIMergeView::CopyCard(Dragon record, Vec3 place) {
  // Made without touch and on the effects' own layer, so it can't be dragged and doesn't depend on
  // the real card, which may vanish meanwhile.
  const auto copy = engine::Clone(uiMergeItem, *mergeDragonEffectView);
  copy->SetView(record, false);
  copy->object().SetWorldPosition(place);
  return copy->object();
}
void UIMergeView::ShowJumpEffect(int32_t slot) {
  auto& effect = engine::Clone(*mergeJumpEffect, *mergeDragonEffectView);
  effect.SetWorldPosition(GetPosById(slot));
  engine::Destroy(effect, 1);
}
void UIMergeView::AddMergeJumpEffect(Dragon target) {
  // A dragon that isn't in the drawer has no slot here to show the effect on.
  if (target->isMergeDragon) ShowJumpEffect(target->GridId);
}

void UIMergeView::AddMergeEffect(Dragon source, Dragon target) {
  AddMergeEffect(source, target, GetPosById(source->GridId));
}
void UIMergeView::AddMergeEffect(Dragon source, Dragon target, Vec3 sourcePos) {
  // The slot numbers are copied now, because by the landing the records may have been merged away
  // or moved.
  const int32_t from = source->GridId, to = target->GridId;
  const Thing standing = CopyCard(target, GetPosById(to)), flying = CopyCard(source, sourcePos);
  // Gives a steady speed rather than a steady time. With a display 1000 wide and
  // autoMergeTweenTime at 0.5 it is 1500 a second, so a distance of 300 takes 0.2 seconds.
  const float speed = engine::Display::size.x * 0.75f / autoMergeTweenTime;
  MoveTo(flying, standing->Position(), glm::distance(sourcePos, GetPosById(to)) / speed)
      .With(engine::Ease::inBack)
      .Then(this, [=, this] {
        engine::Destroy(standing);
        engine::Destroy(flying);
        ShowJumpEffect(to);
        ReleaseSlot(from);
        ReleaseSlot(to);  // a pair of the top step leaves no card
      });
}

// Purely a show, changing no record or slot. The copy grows for half a second, flies and shrinks
// for another, fades for a third, and is then destroyed.
void UIMergeView::AddDergeCardToMSEffect(Dragon source, Vec3 sourcePos, Vec3 targetPos) {
  ShowByClickBtn(true);
  const Thing copy = CopyCard(source, sourcePos);
  engine::Sequence(this)
      .Append(engine::ScaleTo(copy, 1.75f, 0.5f).With(engine::Ease::outElastic))
      .Append(MoveTo(copy, mergeDragonEffectView->ToLocal(targetPos), 0.5f))
      .Join(engine::ScaleTo(copy, 0.75f, 0.5f))
      .Append(engine::Fade(copy, 0, 0.5f))
      .Call([copy] { engine::Destroy(copy); });
}

// --- the egg ---

void UIMergeView::UpdateEggView() {
  // Drawn dragons that still wait go before the ordinary egg, the first in the list foremost.
  if (const auto& drawn = Player().extInfo.waitgetlitdragonids(); drawn.empty())
    ShowNormalEggView();
  else
    ShowCustomEggView(drawn[0]);
}
void UIMergeView::ShowNormalEggView() {
  eggViews->Show();
  customEggViews->Hide();
  isCustomEgg_ = false;
}
void UIMergeView::ShowCustomEggView(int32_t id) {
  eggViews->Hide();
  customEggViews->Show();
  // The id is used directly as the step on the card.
  customEggCard->SetStep(id);
  isCustomEgg_ = true;
  nextCustomEggId_ = id;
}

// --- the tutorial's fingers ---

void UIMergeView::CheckFingerImage(bool isCheck) {
  // An inactive object can't run the check, so nothing is begun or hidden.
  if (!object().IsActive()) return;
  const auto& tutorial = GuideSystem::Instance();
  if (!tutorial.IsGuideStep() || !tutorial.IsCanShowMergeArea(-1)) return imageFinger->Hide();
  if (!isCheck) {
    checkFI_.Stop();
    imageFinger->Hide();
    btnEgg->imageFinger->Hide();
  } else if (!checkFI_) {
    // Started only when none runs, so repeated calls don't keep putting off the finger.
    checkFI_ = Start(IE_CheckFinger());
  }
}
// After each ten seconds it waits until no guide is active, then points at the egg in an open
// drawer or at the handle of a closed one. With 8 eggs or fewer the same line hides the finger
// again.
engine::Routine UIMergeView::IE_CheckFinger() {
  while (true) {
    co_await engine::Seconds(10);
    co_await engine::Until([] { return !Scene().IsGuideActive(); });
    (boardShowState_ ? btnEgg->imageFinger : imageFinger)->SetActive(Player().GetRes(NowHatchEggNum) > 8);
    co_await engine::NextFrame();
  }
}

void UIMergeView::ShowMergeGuide(bool isShow) {
  IsShowMergeGuide = isShow;
  if (!isShow) {
    seqMergeGuide_.Kill();
    return finger->Hide();
  }
  // No limit on the step here: the finger may point at a pair that the loop would leave alone.
  const auto [source, target] = FirstPair(INT32_MAX);
  if (!source || source->GridId < 0 || target->GridId < 0) return;
  finger->SetPosition(object().ToLocal(GetPosById(source->GridId)));
  finger->Show();
  // The previous animation is ended first, or two would pull at the same finger.
  seqMergeGuide_.Kill();
  seqMergeGuide_ = engine::Sequence(this);
  seqMergeGuide_.Append(MoveTo(finger, object().ToLocal(GetPosById(target->GridId)), 2))
      .Interval(0.5f)
      .Loops(-1);
}

// --- hatching and merging by itself ---

void UIMergeView::AutoBtnCLickListener(bool state) {
  // Leaves autoMergeState untouched too, so a hidden drawer has to be shown before it can be
  // switched.
  if (!object().IsActive()) return;
  autoMergeState = state;
  ShowState(autoBtnImg, autoImgList, state);
  autoBtnTxt->SetActive(state);
  autoBtnTxt2->SetActive(!state);
  if (state) {
    // Each loop is started only if it isn't running, so a repeated call with true doesn't begin
    // its waits again.
    if (!autoHatchEggIE_) autoHatchEggIE_ = Start(IE_AutoHatchEgg());
    if (!autoMergeIE_) autoMergeIE_ = Start(IE_AutoMerge());
  } else {
    autoHatchEggIE_.Stop();
    autoMergeIE_.Stop();
  }
  ShowState(ctrlBtnAutoStateSpr, ctrlBtnAutoStateSprList, state);
  // Comes after the new state is stored, because InitBar reads it from autoMergeState.
  if (autoCount) autoCount->InitBar();
}

void UIMergeView::UpdateAutoHatchEggCD() {
  constexpr auto schoolItem = int32_t(EGraduateSchoolType::AutoHatchEgg);
  if (Player().IsGraduateSchoolUnlock(schoolItem))
    autoHatchEggCD_ = Player().GetGraduateSchoolData(schoolItem);
}

// The pause is read anew each round, so a new value counts from the next wait. When a rest ends
// after the pause has run out, the hatching follows without a further wait.
engine::Routine UIMergeView::IE_AutoHatchEgg() {
  co_await engine::Seconds(1);
  while (true) {
    co_await engine::Seconds(autoHatchEggCD_);
    co_await engine::Until([this] { return !IsStopAutoMergeIE(); });
    if (Scene().memData->IsCanHatch(false, false)) engine::Guarded("hatch", [&] { btnEgg->AutoHatchEgg(); });
  }
}

engine::Routine UIMergeView::IE_AutoMerge() {
  constexpr int32_t topStep = 8;  // the last pair is the player's
  while (true) {
    // Asked before the pair is chosen, so no pair is looked for while a card is held.
    co_await engine::Until([this] { return !IsStopAutoMergeIE(); });
    const Pair pair = FirstPair(topStep);
    // Also kept for InitShowBtnText, which tells by it whether the loop found work.
    isCanMerge_ = bool(pair.source);
    if (isCanMerge_) MergeByItself(pair);
    InitShowBtnText();
    co_await engine::Seconds(autoMergeCD_);
  }
}
// The effect copies both cards before the merge is asked for, as the records and cards may be gone
// afterwards. Only the source's card is hidden ahead of the answer, and a refusal brings it back.
void UIMergeView::MergeByItself(Pair pair) {
  const auto card = GetmergeDragonObj(pair.source);
  SetShown(card, false);
  AddMergeEffect(pair.source, pair.target);
  if (!Scene().memData->MergeDragonEvent(pair.source, pair.target, Msg::EMDTAuto)) SetShown(card, true);
}

void UIMergeView::OnPlayerEvent(EEventType type, const GEventArg&) {
  if (type == EEventType::UpdatePlayerRes) InitShowBtnText();
}
// Shows "Auto" only while the loop has work and the eggs are neither used up nor full. At 0 or 20
// of 20 the numbers return, as "0/20" or "20/20"; with auto merge off the egg button's own text is
// used.
void UIMergeView::InitShowBtnText() {
  const int64_t now = Player().GetRes(NowHatchEggNum), max = Player().GetRes(MaxHatchEggNum);
  if (autoMergeState && isCanMerge_ && now > 0 && now < max)
    txtEggCountInfo->text = "Auto";
  else
    txtEggCountInfo->text = autoMergeState ? engine::Format("{0}/{1}", now, max) : BtnEggBase::CountText();
}

FIELDS(UIMergeView, drawerHeight, boardView, mergeDragonView, mergeDragonEffectView, circleList, ctrlBtnTouch,
       ctrlBtnImg, ctrlBtnAutoStateSpr, ctrlBtnSprList, ctrlBtnAutoStateSprList, uiMergeItem, mergeJumpEffect,
       autoMergeTweenTime, panelEggTime, eggViews, customEggViews, customEggCard, btnEgg, imageFinger, finger,
       autoCount, autoBtnImg, autoImgList, autoBtnTxt, autoBtnTxt2, txtEggCountInfo, ChangeBoardState)

}  // namespace VelGame
