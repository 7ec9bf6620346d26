/*
 * Starts the waves of the running stage and chooses enemy and skin for each. InitCurrGroup starts
 * the wave at waveIdx and sets a wait for the following one; OnFrame ticks the started waves,
 * counts that wait down and calls NextWave, which leads back to InitCurrGroup. Stage events drop
 * all waves and begin again, and a boss stage holds its waves back until its warning has ended.
 */
#include "client/battle/scenes/npc_controller.h"

#include "engine/system/log.h"

namespace VelGame {

void NPCController::OnStarted() {
  stage_ = MemStageChapter::running;
  if (stage_) stage_->AddListener(this, &NPCController::OnGameEvent);
  InitCurrGroup();
}

void NPCController::OnDestroyed() { DropWaves(); }

void NPCController::InitCurrGroup() {
  if (!playNPCWave) return engine::Log::Info("no wave starts: the scene still holds them back");
  if (!stage_ || isStopAddWave_) return;
  MemStageChapter& stage = *stage_;
  // Goes round again when a wave can't be set up or when the next one has no delay, so that
  // several waves can start in one call.
  for (;; ++stage.waveIdx) {
    const int32_t index = stage.waveIdx;
    if (index < 0 || size_t(index) >= stage.stWaveData.size()) return;
    // Scene, events and timer may all ask for the same wave; it starts once.
    if (stage.StageNum == startedStage_ && index == startedWave_) return;
    // Noted before the set-up, so a wave that fails isn't tried again.
    startedStage_ = stage.StageNum;
    startedWave_ = index;

    const auto record = stage.stWaveData[size_t(index)];
    // Has to come before initData, since the wave is given this object as its sender, with the
    // enemy and skin chosen here.
    if (!engine::Guarded("stage_wave", [&] { setWaveEnemyID(*record); })) continue;
    const auto wave = MemTableBase::CreateTable<MemEnemyWave>("Stage[" + std::to_string(stage.StageNum + 1) +
                                                              "]_Wave[" + std::to_string(index) + "]");
    wave->initData(record, static_cast<WaveSender*>(this));
    waves_.push_back(wave);
    if (index == 0) firstWaveWait_ = record->enter_delay();

    if (size_t(index) + 1 >= stage.stWaveData.size()) return;
    const float delay = stage.stWaveData[size_t(index) + 1]->enter_delay();
    // The wait for the second wave runs from now, alongside the first wave's own wait, and so
    // includes it: delays of 3 and 5 make the second wave due after 8.
    if (delay != 0) return AutoAddNextWave(index == 0 ? delay + firstWaveWait_ : delay);
  }
}

void NPCController::AutoAddNextWave(float waitTime) { waveDelayTime_ = waitTime; }

// Every enemy type is a list of dragons that take turns as the player advances. Bosses change with every
// tenth stage; the others move on once in a hundred stages, each type at its own time within them.
void NPCController::setWaveEnemyID(const Config::stage_wave::Record& wave) {
  const MemStageChapter& stage = *stage_;
  constexpr int32_t boss = 1, stagesPerBoss = 10, stagesPerStep = 20, stepsPerChange = 5;
  // Pairs of an enemy type and the step, out of five, at which it changes. A 5 is never reached by
  // the remainder, so types 5 and 6 change with the full hundred.
  constexpr std::pair<int32_t, int32_t> changesAtStep[] = {{2, 4}, {3, 3}, {4, 3}, {5, 5}, {6, 5},
                                                           {7, 1}, {8, 1}, {9, 2}, {10, 2}};
  const int32_t shown = stage.StageNum + 1, step = shown / stagesPerStep;
  int32_t turn = 0;
  if (wave.enemy_type() == boss) turn = shown / stagesPerBoss;
  // For StageNum 119, shown is 120 and step 6, which is one full change and a remainder of 1. Type
  // 7 changes at 1 and gets turn 2, type 2 changes at 4 and gets turn 1; a boss would get 12. A
  // type that isn't listed stays at 0.
  for (auto [type, at] : changesAtStep)
    if (type == wave.enemy_type()) turn = step / stepsPerChange + (step % stepsPerChange >= at ? 1 : 0);

  const auto type = CfgMgr::GetRecordById<Config::enemy_type>(wave.enemy_type());
  // The configured count may be larger than the list, and must not lead past its end.
  const int32_t count = std::min(type->enemy_count(), type->enemy_id_size());
  // Thrown before the list is read; InitCurrGroup catches it through Guarded and skips the wave.
  if (type->enemy_id_size() == 0)
    throw std::runtime_error("enemy_type " + std::to_string(type->id()) + " names no enemy");
  enemyID = type->enemy_id(count > 0 ? turn % count : 0);

  // Stage id 3012 belongs to chapter 3. Without a stage step the first skin is used and chapterId
  // stays.
  if (stage.StageStepRes) chapterId = stage.StageStepRes->stageid() / 1000;
  const auto skins = CfgMgr::GetRecordById<Config::npc_dragon_map>(enemyID);
  switch (stage.StageStepRes ? chapterId : 1) {
    case 1:
      enemySkin = skins->map_skin1();
      break;
    case 2:
      enemySkin = skins->map_skin2();
      break;
    case 3:
      enemySkin = skins->map_skin3();
      break;
    case 4:
      enemySkin = skins->map_skin4();
      break;
    case 5:
      enemySkin = skins->map_skin5();
      break;
    default:  // keeps that of the wave before
      break;
  }
}

void NPCController::OnFrame() {
  const float delta = engine::Now().delta;
  // Holds back every started wave, while the wait for the next one below goes on.
  if (firstWaveWait_ > 0) {
    firstWaveWait_ -= delta;
  } else {
    for (size_t i = 0; i < waves_.size(); ++i)
      if (waves_[i]) waves_[i]->tick(delta);
    // RemoveOneWave empties places rather than erasing them, so no wave is skipped in the loop
    // above.
    std::erase_if(waves_, [](auto& wave) { return !wave; });
  }
  if (waveDelayTime_ < 0) return;
  waveDelayTime_ -= delta;
  if (waveDelayTime_ < 0) NextWave();
}

// Called while the waves are ticked: its place in the list is closed after that.
void NPCController::RemoveOneWave(engine::Ref<MemEnemyWave> wave) {
  std::replace(waves_.begin(), waves_.end(), wave, engine::Ref<MemEnemyWave>());
  wave->Delete();
}

void NPCController::NextWave() {
  if (!stage_) return;
  // Cleared before InitCurrGroup, which may set a new wait.
  waveDelayTime_ = -1;
  ++stage_->waveIdx;
  InitCurrGroup();
}

void NPCController::DropWaves() {
  for (auto& wave : waves_)
    if (wave) wave->Delete();
  waves_.clear();
  waveDelayTime_ = -1;
  startedStage_ = startedWave_ = -1;  // a stage that begins anew sends its first wave again
}

void NPCController::OnGameEvent(EEventType type, const GEventArg& arg) {
  switch (type) {
    case EEventType::NextWaveGroup:
      return NextWave();
    case EEventType::NextStage:
    case EEventType::JumpStage:
    case EEventType::LoopNowStage:
    case EEventType::RetarStage:
    case EEventType::GoBackFiveStage: {
      const auto* stage = arg.Get<engine::Ref<MemStageChapter>>(0);
      // Must be set before InitCurrGroup, which starts nothing while it is true.
      isStopAddWave_ = stage && *stage && (*stage)->IsBoss();
      DropWaves();
      return InitCurrGroup();
    }
    case EEventType::StageBossWarningEnd:
      // Forgetting the started wave is what lets wave 0 start here.
      DropWaves();
      isStopAddWave_ = false;
      stage_->waveIdx = 0;
      return InitCurrGroup();
    case EEventType::CleanNPCWave:
      return DropWaves();
    default:
      return;
  }
}

FIELDS(NPCController)

}  // namespace VelGame
