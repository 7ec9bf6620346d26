#pragma once
#include "client/config/cfg_mgr.h"
#include "client/core/mem_table.h"

namespace VelGame {

class MemEnemyWave;

// Who sends the waves, NPCController, with its choice for the wave at hand.
struct WaveSender {
  virtual ~WaveSender() = default;
  virtual void RemoveOneWave(engine::Ref<MemEnemyWave> wave) = 0;  // its last enemy is out

  int32_t enemyID = 0, chapterId = -1;  // the latter: the map, 1 to 5
  std::string enemySkin;
};

// One wave that is being sent: it releases its enemies one by one. Its sender makes it, moves its time, and
// deletes it.
class MemEnemyWave : public MemTableBase {
  COMPONENT(MemEnemyWave)
 public:
  void initData(RecordPtr<Config::stage_wave> cfg, engine::Ref<WaveSender> ctrl);
  void tick(float time);  // one frame
  void LoadOneEnemy();

  RecordPtr<Config::stage_wave> waveCfg;
  int32_t enemyIdx = 0;  // released so far

 private:
  int32_t EndPoint() const;

  engine::Ref<WaveSender> sender_;
  float sinceLast_ = 0;
  int32_t enemyID_ = 0, chapterIdx_ = 0;
  std::string skin_;
};

}  // namespace VelGame
