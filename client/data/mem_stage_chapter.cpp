/*
 * Switches the table from stage to stage, picks the waves and runs the clock. InitSTData saves the
 * outcome of the old stage, sets the new row and number, and calls InitSTInfo, which gathers the
 * waves and restarts the record. Late frames then add to the time and let the stage system check
 * it. The queries at the end compare stage number and result with the step info.
 */
#include "client/data/mem_stage_chapter.h"

#include "client/data/dragon_system.h"
#include "client/data/scene_hooks.h"

namespace VelGame {

void MemStageChapter::InitSTData(int32_t stageChapterId, int32_t stageChapterNum) {
  const auto next = CfgMgr::GetRecordById<Config::stage_chapter>(stageChapterId);
  // This must come before the new values are set, or the old ones are lost. The first call has
  // nothing to save.
  if (stData) {
    lastResult = result;
    lastTime = int32_t(stageRecordTime);
    lastStageNum = StageNum;
    lastStageID = stData->id();
  }
  StageNum = stageChapterNum;
  stData = next;
  InitSTInfo();
  // Replaced only now, because InitSTInfo has just chosen the waves by the real number.
  if (DragonSystem::Instance().sceneType == DragonSystem::DragonSceneType::StorySetScene)
    StageNum = fakeLevel;
}

void MemStageChapter::InitSTInfo() {
  isEnd = false;
  waveIdx = 0;
  const int32_t waveSet = WaveSetOf(StageNum + 1);
  stWaveData.clear();
  totalEnemyCount = 0;
  const auto table = CfgMgr::GetTable<Config::stage_wave>();
  for (auto& wave : table->records())
    if (wave.wave_methon() == waveSet) {
      stWaveData.emplace_back(table, &wave);
      totalEnemyCount += wave.enemy_num();
    }
  if (SceneHooks::dragons) SceneHooks::dragons->waitEndTrackNum = 0;
  StartNewRecord();
}

int32_t MemStageChapter::WaveSetOf(int32_t stage) {
  constexpr int32_t lastOwnRow = 23;
  return stage <= lastOwnRow ? CfgMgr::GetRecordById<Config::early_map>(stage)->method()
                             : getRandomMethon(stage);
}

// Depends on the number alone. Stage 24 gives 182533, shifted by 5 is 5704, modulo 5 is 4: set 11
// of the easy ones. Stage 30 gives 182851, shifted by 2 is 45712, modulo 3 is 1: boss set 26.
int32_t MemStageChapter::getRandomMethon(int32_t stage) {
  static constexpr int32_t boss[] = {3, 26, 27}, easy[] = {6, 8, 9, 10, 11}, hard[] = {1, 2, 4, 5, 7};
  const int64_t a = int64_t(stage) * (stage - 1) + 181981;
  if (stage % 10 == 0) return boss[(a >> 2) % 3];
  return (stage % 10 <= 5 ? easy : hard)[(a >> 5) % 5];
}

void MemStageChapter::StartNewRecord() {
  isRecord = true;
  stageRecordTime = 0;
}
void MemStageChapter::LateUpdateRecordTime() {
  if (!isRecord || !SceneHooks::board) return;  // the player is at another fight, or hears the story
  stageRecordTime = std::min(stageRecordTime + engine::Now().delta, float(maxStageRecordTime));
  if (SceneHooks::stages) SceneHooks::stages->CheckStageTime(*this);
}

bool MemStageChapter::IsStepOver() const { return StageStepRes && StageNum >= StageStepRes->endstagenum(); }
// Stage 8, shown as 9, stands before the boss and is such a stage. Without step info it counts as
// one too.
bool MemStageChapter::IsLoopStage(int32_t stageNum) const {
  return (stageNum + 1) % 10 == 9 && (!StageStepRes || stageNum >= StageStepRes->playermaxstagenum());
}
bool MemStageChapter::IsFirstClear() const {
  return result == Msg::Win && StageStepRes && StageNum > StageStepRes->maxstagenum();
}
bool MemStageChapter::IsFirstBreak() const {
  return result == Msg::Win && StageStepRes && StageNum > StageStepRes->playermaxstagenum();
}
bool MemStageChapter::IfShowChallengeBossBtn() const {
  return IsLoopStage() && StageStepRes && StageNum == StageStepRes->maxstagenum() &&
         StageNum == StageStepRes->playermaxstagenum();
}

FIELDS(MemStageChapter)

}  // namespace VelGame
