/*
 * Keeps the level, the head, the stage record and the boss button in step with two records.
 * InitMemPlayer and InitMemStage each fill the widgets once and subscribe to their record, so
 * later changes arrive as events. Both the first fill and the stage events go through
 * SetStageInfo, which chooses the record text and decides whether the boss button is seen.
 */
#include "client/board/hud/panel_game_play_top_info.h"

#include "client/core/lang_system.h"
#include "client/services/profile_dialogs.h"
#include "client/stages/stage_system.h"
#include "client/ui/ui_system.h"

namespace VelGame {

void PanelGamePlayTopInfo::OnStarted() {
  challengeBossBtn->onClick.Add(this, &PanelGamePlayTopInfo::OnChallengeBoss);
  OnTap(touchPlayerInfo, this, [] { OpenDlg<DlgPlayerInfo>(); });
}
void PanelGamePlayTopInfo::OnChallengeBoss() {
  auto& stages = StageSystem::Instance();
  // With any result but Run the stage is already decided, so the tap gives an alert and no
  // challenge is started.
  if (stages.memData->result != Msg::Run)
    UISystem::Instance().ShowAlertTableText("TEXT_STAGE_ENDING");
  else
    stages.ChallengeBoss();
}

void PanelGamePlayTopInfo::InitMemPlayer(engine::Ref<MemPlayer> memData) {
  memPlayer_ = memData;
  memPlayer_->AddListener(this, &PanelGamePlayTopInfo::OnPlayerEvent);
  textPlayerLevel->text = std::to_string(memPlayer_->GetRes(EPlayerResType::Level));
  InitHeadIcon();
}
void PanelGamePlayTopInfo::InitHeadIcon() {
  HeadIcon->InitHeadIcon(memPlayer_->extInfo.headiconid(), memPlayer_->extInfo.headiconstar());
}
void PanelGamePlayTopInfo::OnPlayerEvent(EEventType type, const GEventArg& arg) {
  const auto* changed = arg.Get<EPlayerResType>(0);
  const auto* level = arg.Get<int64_t>(1);
  // Both pointers are tested before they are read, so an event with other arguments leaves the
  // level as it was.
  if (type == EEventType::UpdatePlayerRes && changed && *changed == EPlayerResType::Level && level)
    textPlayerLevel->text = std::to_string(*level);
}

void PanelGamePlayTopInfo::InitMemStage(engine::Ref<MemStageChapter> memData) {
  memStage_ = memData;
  memStage_->AddListener(this, &PanelGamePlayTopInfo::OnStageEvent);
  SetStageInfo(memData);
}
void PanelGamePlayTopInfo::OnStageEvent(EEventType type, const GEventArg& arg) {
  const auto* stage = arg.Get<engine::Ref<MemStageChapter>>(0);
  // This compares places in the enum: the stage events must stay together between NextStage and
  // GoBackFiveStage, and a value put between them would refresh the panel too.
  if (stage && type >= EEventType::NextStage && type <= EEventType::GoBackFiveStage) SetStageInfo(*stage);
}

void PanelGamePlayTopInfo::SetStageInfo(engine::Ref<MemStageChapter> memData) {
  // Without this data the text and the button stay as they were.
  if (!memData->StageStepRes) return;
  // A best of 4 on stage 5 is a new record. A best of 5 on stage 5 isn't, and the text then shows
  // 5 + 1 = 6.
  const int64_t best = memData->StageStepRes->maxstagenum();
  const bool isNew = best < memData->StageNum;
  textStageRecord->text = isNew ? TableText("TEXT_NEW_RECORD") : TableFormat("TEXT_BEST_RECORD", best + 1);
  textStageRecord->colour = isNew ? engine::Colour{0.95f, 1, 0.85f, 1} : engine::Colour{};
  if (memData->IfShowChallengeBossBtn())
    ShowChallengeBossBtn();
  else
    HiddenChallengeBossBtn();
}

void PanelGamePlayTopInfo::ShowChallengeBossBtn() {
  challengeBoss->Show();
  // The ripples loop for ever, so they are started at the first showing; a second start would lay
  // another set of tweens over the same images.
  if (std::exchange(ripples_, true)) return;
  // The pauses add up to one second whatever the lead is, so all three rounds last equally long
  // and the ripples stay 0.2 seconds apart.
  const auto ripple = [this](engine::Ref<engine::Image> image, float lead) {
    engine::Sequence(this)
        .Interval(lead)
        .Append(engine::ScaleTo(image->object(), {1.5f, 2, 1}, 0.5f))
        .Join(engine::Fade(engine::Ref<engine::Graphic>(image), 0, 0.8f))
        .Interval(1 - lead)
        .Loops(-1);
  };
  ripple(btnBg, 0);
  ripple(btnBg3, 0.2f);
  ripple(btnBg2, 0.4f);
}

FIELDS(PanelGamePlayTopInfo, textPlayerLevel, textStageRecord, HeadIcon, touchPlayerInfo, challengeBoss,
       challengeBossBtn, btnBg, btnBg2, btnBg3)

}  // namespace VelGame
