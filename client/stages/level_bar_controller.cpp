/*
 * Shows the stages around the current one as a row of items that slides by one slot when the stage
 * changes. Slot now belongs to currLevel_, and itemList_ holds the items by slot, null where there
 * is none. InitMemStage comes first: it supplies the stage data and the events that move the row
 * or count deaths. GoNextLevel and GoBackFiveLevel only queue steps, which OnFrame plays one by
 * one, each after the last slide_ has ended.
 */
#include "client/stages/level_bar_controller.h"

#include "client/core/game_cfg.h"

namespace VelGame {

void LevelBarItemController::init(int32_t stage) {
  level_ = stage;
  levelTxt->text = levelTexBg->text = std::to_string(stage);
  // The last stage gets its own icon even if it is a multiple of ten.
  const bool isLast = stage == GameCfg::StageMaxLevel, isBoss = !isLast && stage % 10 == 0;
  FinalLevelIco->SetActive(isLast);
  bossBg->SetActive(isBoss);
  bossIco->SetActive(isBoss);
}

void LevelBarController::InitMemStage(engine::Ref<MemStageChapter> memData) {
  if (memStage_) memStage_->RmListener(this, &LevelBarController::OnGameEvent);  // or each death counts twice
  memStage_ = memData;
  memStage_->AddListener(this, &LevelBarController::OnGameEvent);
  InitLevelItems(memData);
}

void LevelBarController::InitLevelItems(engine::Ref<MemStageChapter> memData) {
  // Its tweens move the items that are destroyed next.
  slide_.Kill();
  for (auto& item : itemList_)
    if (item) engine::Destroy(item->object());
  itemList_ = {};
  currLevel_ = memData->StageNum + 1;
  // The outermost slots are left to the slides. With StageNum 0 the current level is 1, so the
  // slots before now would get 0 or less and stay empty.
  for (size_t slot = 1; slot + 1 < slotCount; ++slot)
    AddOneItem(currLevel_ + int32_t(slot) - int32_t(now), slot);
  InitStagePercent(false);
  InitSetStagePercent(1);
  InitSetStagePercent(2);
}
void LevelBarController::AddOneItem(int32_t level, size_t slot) {
  // The slot can be taken already: a step forward moves the item of slot 1 to slot 0, where a
  // following step back finds it.
  if (itemList_[slot] || level < 1 || level > GameCfg::StageMaxLevel) return;
  const auto item = engine::Clone(itemController, *itemParent);
  item->object().SetPosition({itemPosConfig.at(slot), 0});
  item->object().name = "level" + std::to_string(level) + ",idx=" + std::to_string(slot);
  item->SetScale(itemScaleConfig.at(slot));
  item->init(level);
  item->SetProgress(0);
  item->object().Show();
  if (slot == 0) item->object().SetAsFirstSibling();  // each has its road to the next, below that one
  itemList_[slot] = item;
}

void LevelBarController::SetProgress(size_t slot, float part) {
  if (itemList_[slot]) itemList_[slot]->SetProgress(part);
}
void LevelBarController::InitStagePercent(bool ifShowBar) {
  if (ifShowBar) HideStagePercent(now);
  dieEnemyCount_ = 0;
  totalEnemyCount_ = memStage_->totalEnemyCount;
}
void LevelBarController::UpdateStagePercent() {
  // Deaths during a slide are counted, but drawn only with the next one after it. 3 of 12 give
  // 0.25; a total of 0 gives a full bar without a division.
  ++dieEnemyCount_;
  if (slide_) return;
  SetProgress(now, dieEnemyCount_ < totalEnemyCount_ ? float(dieEnemyCount_) / float(totalEnemyCount_) : 1);
}

void LevelBarController::LevelNextAnim() {
  if (slide_) return;
  // Before Slide, which moves the new item in together with the others.
  AddOneItem(currLevel_ + 3, slotCount - 1);
  InitStagePercent(false);
  InitSetStagePercent(now);  // the stage that is left behind
  Slide(-1);
}
void LevelBarController::LevelPrevAnim() {
  if (slide_ || currLevel_ <= 1) return;
  AddOneItem(currLevel_ - 3, 0);
  InitSetStagePercent(0);
  InitStagePercent(true);
  HideStagePercent(now - 1);  // the stage that is fought again
  Slide(1);
}

// All items by one slot; the one that has none to go to is gone.
void LevelBarController::Slide(int32_t by) {
  ShowRootView();
  currLevel_ -= by;
  slide_ = engine::Sequence(this);
  const float seconds = actionTime * actionTimeScale_;
  // Writing straight into itemList_ would overwrite items that haven't been moved yet.
  Items moved;
  for (size_t i = 0; i < slotCount; ++i) {
    const auto item = itemList_[i];
    // A step of -1 wraps round as size_t: slot 1 goes to 0, while slot 0 becomes a huge number and
    // loses its item. With a step of 1 the last slot does.
    const size_t slot = i + size_t(by);
    if (!item) continue;
    if (slot >= slotCount) {
      engine::Destroy(item->object());
      continue;
    }
    moved[slot] = item;
    const engine::Ref<engine::Object> object = item->object();
    slide_.Insert(
        0, engine::MoveTo(object, engine::Vec3(itemPosConfig[slot], 0), seconds).With(engine::Ease::linear));
    slide_.Insert(0, engine::ScaleTo(object, itemScaleConfig[slot], seconds).With(engine::Ease::linear));
  }
  itemList_ = moved;
}

void LevelBarController::GoNextLevel(int32_t count) {
  // At most twenty steps are played and the rest is skipped at once: from level 5, a count of 50
  // sets currLevel_ to 35, and the slides lead on to 55.
  autoMoveNextCount_ = std::clamp(count, 0, 20);
  currLevel_ += std::max(count, 0) - autoMoveNextCount_;
  if (count > 10) actionTimeScale_ = 0.4f;
}
// Queues the whole way to the first stage: from 12, eleven steps.
void LevelBarController::GoBackFiveLevel() { autoMoveBackCount_ = std::max(currLevel_ - 1, 0); }

void LevelBarController::OnFrame() {
  if (slide_) return;
  if (autoMoveBackCount_ > 0) {
    --autoMoveBackCount_;
    LevelPrevAnim();
  } else if (autoMoveNextCount_ > 0) {
    --autoMoveNextCount_;
    LevelNextAnim();
  } else {
    // Only once both queues are empty, so a long run keeps its speed to the end.
    actionTimeScale_ = 1;
  }
}

void LevelBarController::OnGameEvent(EEventType type, const GEventArg& arg) {
  switch (type) {
    case EEventType::StageOver:
      if (const auto* lost = arg.Get<EStageLostType>(1); lost && *lost == EStageLostType::Restart) {
        InitStagePercent(true);
      }
      break;
    case EEventType::NextStage:
      return LevelNextAnim();
    case EEventType::GoBackFiveStage:
      if (currLevel_ > 1) return LevelPrevAnim();
      InitStagePercent(true);  // there is nothing before the first stage: it is fought again
      break;
    case EEventType::StageBossWarningEnd:
      return HideRootView();  // the sky belongs to the boss
    case EEventType::AddStageProgress:
      return UpdateStagePercent();
    default:
      break;
  }
}

FIELDS(LevelBarItemController, bossBg, bossIco, FinalLevelIco, levelTxt, levelTexBg, stageProgressBg)
FIELDS(LevelBarController, itemController, itemParent, viewRoot, itemPosConfig, itemScaleConfig, test1, test2,
       test3)

}  // namespace VelGame
