/*
 * Listens to one table, the live fight's or else the running chapter's, and turns its
 * StageTimeWarning events into a number that fades in, goes from black to red and fades out. The
 * handler takes the seconds left from the stage or fight in the event, and ShowTime drops repeats
 * before it restarts the tween.
 */
#include "client/stages/panel_stage_cd_controller.h"

#include "client/battle/scenes/fight_scene.h"
#include "client/battle/scenes/fight_system.h"
#include "client/data/dragon_system.h"
#include "client/data/mem_stage_chapter.h"

namespace VelGame {

void PanelStageCDController::OnStarted() {
  if (FightScene::live)
    table_ = FightScene::live->Judge().Table();
  else if (DragonSystem::Instance().sceneType == DragonSystem::DragonSceneType::PlayScene)
    table_ = MemStageChapter::running;
  if (table_) table_->AddListener(this, &PanelStageCDController::OnGameEvent);
}

void PanelStageCDController::OnGameEvent(EEventType type, const GEventArg& arg) {
  if (type != EEventType::StageTimeWarning) return;
  if (const auto* stage = arg.Get<engine::Ref<MemStageChapter>>(0))
    ShowTime(true, (*stage)->maxStageRecordTime - int32_t((*stage)->stageRecordTime));
  if (const auto* fight = arg.Get<engine::Ref<MemFight>>(0))
    ShowTime(true, (*fight)->MaxTime() - int32_t((*fight)->battleTime));
}

void PanelStageCDController::ShowTime(bool, int32_t seconds) {
  // The elapsed time is cut to whole seconds, so several warnings can give one number: with a
  // limit of 30, both 27.2 and 27.9 leave 3, and only the first pops up.
  if (seconds < 1 || seconds == nowNum_) return;
  nowNum_ = seconds;
  textNum->text = std::to_string(seconds);
  textNum->colour = engine::Colour{0, 0, 0, 1};
  const engine::Ref<engine::CanvasGroup> group = textNum->object().Need<engine::CanvasGroup>();
  group->alpha = 0;
  tweenNum_.Kill();
  tweenNum_ = engine::Sequence(this);
  tweenNum_.Append(engine::Fade(group, 1, 0.125f))
      .Join(engine::ColourTo(engine::Ref<engine::Graphic>(textNum), {1, 0, 0, 1}, 0.125f))
      .Interval(0.25f)
      .Append(engine::Fade(group, 0, 0.25f));
}

FIELDS(PanelStageCDController, textNum)

}  // namespace VelGame
