#pragma once
#include "client/config/cfg_mgr.h"
#include "client/core/mem_table.h"

namespace VelGame {

// One wave that is being sent: it releases its enemies one by one. NPCController makes it, moves its time,
// and deletes it when its last enemy is out.
class MemEnemyWave : public MemTableBase {
  COMPONENT(MemEnemyWave)
 public:
  // The controller chose enemy, skin and map (1 to 5) for this wave.
  void initData(RecordPtr<Config::stage_wave> cfg, int32_t enemyID, std::string enemySkin, int32_t chapterId);
  // One frame. True once the last enemy is out.
  bool tick(float time);
  void LoadOneEnemy();

  RecordPtr<Config::stage_wave> waveCfg;
  int32_t enemyIdx = 0;  // released so far

 private:
  int32_t EndPoint() const;

  float sinceLast_ = 0;
  int32_t enemyID_ = 0, chapterIdx_ = 0;
  std::string skin_;
};

}  // namespace VelGame
