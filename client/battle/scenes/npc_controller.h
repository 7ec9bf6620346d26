// Sends the enemies of a stage.
#pragma once
#include "client/data/mem_enemy_wave.h"
#include "client/data/mem_stage_chapter.h"

namespace VelGame {

// Starts the waves of the running stage, one after another, and picks their enemies. On the root of the play
// scene and of the story set. While it is switched off no enemy comes.
class NPCController : public engine::Component, public WaveSender {
  COMPONENT(NPCController)
 public:
  // No wave starts before this is true. The loading routine clears it; the scene sets it when its opening
  // dialogs are gone, and then calls InitCurrGroup.
  static inline bool playNPCWave = true;

  void InitCurrGroup();  // the stage's wave at hand, if it isn't on its way
  int32_t WaveCount() const { return int32_t(waves_.size()); }  // waves that still have enemies to send
  void AutoAddNextWave(float waitTime);
  void setWaveEnemyID(const Config::stage_wave::Record& wave);  // and its skin, for the running stage
  void RemoveOneWave(engine::Ref<MemEnemyWave> wave) override;

  void OnGameEvent(EEventType type, const GEventArg& arg);

 protected:
  void OnStarted() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  void NextWave();
  void DropWaves();

  engine::Ref<MemStageChapter> stage_;
  std::vector<engine::Ref<MemEnemyWave>> waves_;
  float firstWaveWait_ = 0;                       // before any wave of the stage sends its first enemy
  float waveDelayTime_ = -1;                      // to the next wave; below 0: none is due
  bool isStopAddWave_ = false;                    // a boss is being announced
  int32_t startedStage_ = -1, startedWave_ = -1;  // the last wave that was started
};

}  // namespace VelGame
