#include "client/tutorial/guide_mask_data_controller.h"

#include <ranges>

#include "client/board/boosters/panel_tap_tap_controller.h"
#include "client/board/drawer/ui_merge_view.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/data/mem_guide.h"
#include "client/team/dlg_team_info.h"
#include "client/tutorial/event_permeate.h"
#include "client/tutorial/guide_targets.h"

namespace VelGame {

using Holes = GuidMaskDataType;
using Action = GuidMaskOverType;
using Targets = GuideTargets;

// --- from step to step ---

void GuideMaskDataController::OnEnabled() {
  overlay_ = object().Find<UIGuideMoreMaskController>();
  permeate_ = object().Find<EventPermeate>();
  nowIndex = -1;
  Next();
}

const GuidMaskData* GuideMaskDataController::Step() const {
  return size_t(nowIndex) < data.size() ? &data[size_t(nowIndex)] : nullptr;
}

void GuideMaskDataController::Next() {
  if (!overlay_ || !permeate_ || !object().IsActive()) return;
  StopWaiting();
  permeate_->ResetData();
  overlay_->StopFinger();
  ++nowIndex;
  stepFrame_ = engine::Now().frame;
  const auto* step = Step();
  if (!step) return GuideOver();
  overlay_->items.clear();
  CutHoles(*step);
  WaitForAction(*step);
  if (step->dataType != Holes::FindGuideObject) ShowHint(*step);
}

void GuideMaskDataController::GuideOver() {
  if (!object().ActiveSelf()) return;  // a second end would finish the next step of the tutorial
  object().Hide();
  if (isAutoFinish) Targets::Steps().FinishGuide();
  myGuideOver();
}

void GuideMaskDataController::ShowHint(const GuidMaskData& step) {
  overlay_->ResetEvent();
  permeate_->cantOnClick = step.cantOnClick;
  overlay_->panelInfo->Show();
  if (step.textPos) overlay_->panelInfo->SetWorldPosition(step.textPos->WorldPosition());
  if (const auto follow = overlay_->imageFinger->object().Find<GuideFixPanelTextPos>())
    follow->SetEnabled(!step.textPos);
  overlay_->ShowHint(step.strText, step.isShowFingerMark);
}

// --- the holes ---

void GuideMaskDataController::CutHoles(const GuidMaskData& step) {
  const float radius = step.target.radius;
  switch (step.dataType) {
    case Holes::UI:
      return overlay_->AddHole(step.target.target, radius);
    case Holes::AnySupDragon:
      for (auto& dragon : Targets::Dragons().playerDragonList)
        if (dragon && dragon->stData && !dragon->IsLitDragon())
          overlay_->AddHole(Targets::OverlayArea(dragon), radius);
      return;
    case Holes::VirDragon:
      return overlay_->AddHole(Targets::OverlayArea(Targets::Dragons().VMemDragon), radius);
    case Holes::UIList:
      for (auto& target : step.uiList) overlay_->AddHole(target, radius);
      return overlay_->PlayFingerMove();
    case Holes::FindGuideObject:
      finding_ = Start(IE_FindGuideObject(step));
      return;
    default:  // searched for, step by step
      return;
  }
}

engine::Routine GuideMaskDataController::IE_FindGuideObject(GuidMaskData step) {
  overlay_->ShowFingerAndMark(false);
  overlay_->panelInfo->Hide();
  permeate_->targets.clear();  // a second tap on those of the step before is not this step's
  const auto root = step.target.target;
  if (const auto finder = root ? root->Find<IGuideFindObject>() : nullptr) {
    auto found = finder->FindObject();
    for (int32_t retries = 5; found.empty();) {
      co_await engine::Seconds(0.25f);
      found = finder->FindObject();
      if (--retries == 0) co_return GuideOver();
    }
    for (auto& target : found) overlay_->AddHole(target, step.target.radius);
    overlay_->PlayFingerMove();
  }
  ShowHint(step);
}

void GuideMaskDataController::OnStep() {
  const auto* step = Step();
  if (!step || !overlay_->items.empty()) return;
  if (step->dataType == Holes::UIName) UpdateFindChild(*step);
  if (step->dataType == Holes::LitDragon || step->dataType == Holes::AnyLitDragon ||
      step->dataType == Holes::LitDragonCount)
    UpdateFindDragon(*step);
}

engine::Ref<engine::Object> GuideMaskDataController::GetChild(engine::Object& root, std::string_view name) {
  for (auto& child : root.Children())
    if (child->IsActive())
      if (const auto found = child->FindBelow(name)) return found;
  return nullptr;
}

void GuideMaskDataController::UpdateFindChild(const GuidMaskData& step) {
  if (!step.target.target) return;
  IGuideFindObject::Found found;
  for (const auto name : std::views::split(step.uiName, ','))
    if (!found.emplace_back(GetChild(*step.target.target, {name.begin(), name.end()}))) return;
  for (auto& target : found) overlay_->AddHole(target, step.target.radius);
  overlay_->ResetEvent();
  overlay_->PlayFingerMove();
}

void GuideMaskDataController::UpdateFindDragon(const GuidMaskData& step) {
  if (const auto drawer = Targets::Drawer(); drawer && drawer->boardView && !drawer->boardView->IsActive())
    drawer->ShowMerge();
  const auto preview = Targets::Dragons().VMemDragon;
  const auto cut = [&](auto& dragons, int32_t id, int32_t most, auto areaOf) {
    const size_t enough = overlay_->items.size() + size_t(std::max(most, 0));
    for (auto& dragon : dragons)
      if (overlay_->items.size() < enough && Targets::IdOf(dragon) == id && !dragon->toDel &&
          (dragon != preview || step.dataType == Holes::AnyLitDragon))
        overlay_->AddHole(areaOf(dragon), step.target.radius);
  };
  if (step.dataType == Holes::LitDragonCount) {
    cut(Targets::Dragons().playerMergeDragonList, step.Param(0), step.Param(1), &Targets::CardArea);
  } else {
    for (const int32_t id : step.param) {
      if (Targets::IdOf(preview) == id) overlay_->AddHole(Targets::OverlayArea(preview), step.target.radius);
      cut(Targets::Dragons().playerLitDragonList, id, 2, &Targets::OverlayArea);
    }
  }
  overlay_->ResetEvent();
  if (step.dataType != Holes::AnyLitDragon) overlay_->PlayFingerMove();
}

// --- what ends a step ---

void GuideMaskDataController::WaitForAction(const GuidMaskData& step) {
  const auto next = [this] { Next(); };
  awaited_ = step.overType;
  switch (awaited_) {
    case Action::Null:
      return;
    case Action::OnClick:
      permeate_->eventOnClickOk = next;
      return;
    case Action::OnDown:
      permeate_->eventDownOk = next;
      return;
    case Action::OnDragEnd:
      permeate_->eventOnDragEnd = next;
      return;
    case Action::OnClickScreen:
    case Action::TapPower: {
      auto& touch = object().Need<TouchController>();
      touch.RemoveAllListeners();
      return touch.onClick.Add(this, &GuideMaskDataController::OnScreenTap);
    }
    case Action::LitDragonCount:
    case Action::LitDragonGoldModCount:
      maxNum = step.Param(0);
      [[fallthrough]];
    case Action::MergeLitDragon:
    case Action::MergeSupDragon:
      return Targets::Dragons().ListenWhileEnabled(this, &GuideMaskDataController::OnGamePlayEvent);
    case Action::EventChangeTeam:
      DlgTeamInfo::isGuide = true;
      return Targets::Steps().ListenWhileEnabled(this, &GuideMaskDataController::OnGuideEvent);
    case Action::EventMoveVirDragon:
      watched_ = Targets::Overlay(Targets::Dragons().VMemDragon);
      if (watched_) watched_->guideMoveDragon = &Targets::Steps();
      permeate_->SetEnabled(false);
      return Targets::Steps().ListenWhileEnabled(this, &GuideMaskDataController::OnGuideEvent);
  }
}

void GuideMaskDataController::StopWaiting() {
  if (std::exchange(awaited_, Action::Null) == Action::EventChangeTeam) DlgTeamInfo::isGuide = false;
  if (const auto overlay = std::exchange(watched_, nullptr)) overlay->guideMoveDragon = nullptr;
  finding_.Stop();
}

void GuideMaskDataController::OnGamePlayEvent(EEventType type, const GEventArg&) {
  using enum EEventType;
  if ((awaited_ == Action::MergeLitDragon && type == MergeNewPlayerDragon) ||
      (awaited_ == Action::MergeSupDragon && type == RandomDragon) ||
      (awaited_ == Action::LitDragonCount && type == HatchNewPlayerDragon &&
       Targets::FirstStepDragonCount() >= maxNum) ||
      (awaited_ == Action::LitDragonGoldModCount && type == HatchGoldPlayerDragon &&
       Targets::LitAndGoldDragonCount() >= maxNum))
    Next();
}

void GuideMaskDataController::OnGuideEvent(EEventType type, const GEventArg& arg) {
  using enum EEventType;
  if (awaited_ != Action::EventChangeTeam && awaited_ != Action::EventMoveVirDragon) return;
  if (type == GuideChangeTeam || type == GetGuideStepReward ||
      (type == GuideMoveDragon && arg.Get<engine::Ref<PanelDragonMapController>>(0)))
    Next();
}

void GuideMaskDataController::OnScreenTap() {
  if (engine::Now().frame == stepFrame_) return;  // this tap has ended the step before
  if (awaited_ == Action::OnClickScreen) return Next();
  if (awaited_ != Action::TapPower) return;
  const auto taps = GamePlayScene::Instance->panelTapTap;
  taps->OnClick();
  if (taps->NowClickSpeed() >= 2 * float(taps->AddClickSpeed())) Next();
}

FIELDS(GuidMaskData, target, dataType, param, uiName, uiList, overType, strText, textPos, cantOnClick,
       isShowFingerMark)
FIELDS(GuideFinderBase)
FIELDS(GuideMaskDataController, data, isAutoFinish)

}  // namespace VelGame
