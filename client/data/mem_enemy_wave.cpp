/*
 * Releases the enemies of one wave along a track, at most one per tick. The sender's choice of
 * enemy is copied at the start, so initData must precede the first tick. After the last enemy the
 * sender is told to remove the wave.
 */
#include "client/data/mem_enemy_wave.h"

#include "client/data/dragon_system.h"
#include "client/data/mem_game_play.h"
#include "client/data/scene_hooks.h"

namespace VelGame {

void MemEnemyWave::initData(RecordPtr<Config::stage_wave> cfg, engine::Ref<WaveSender> ctrl) {
  waveCfg = std::move(cfg);
  sender_ = ctrl;
  enemyID_ = ctrl->enemyID;
  skin_ = ctrl->enemySkin;
  chapterIdx_ = ctrl->chapterId;
}

void MemEnemyWave::tick(float time) {
  sinceLast_ += time;
  // The first enemy doesn't wait for the delay.
  if (enemyIdx == 0) {
    if (auto* dragons = SceneHooks::dragons.Get())
      dragons->waitEndTrackNum = std::max(dragons->waitEndTrackNum, 0);
    LoadOneEnemy();
  } else if (sinceLast_ > waveCfg->enemy_delay()) {
    LoadOneEnemy();
  }
}

int32_t MemEnemyWave::EndPoint() const {
  constexpr int32_t inOrder = 999;
  const auto& points = waveCfg->end_point_id();
  // Without a list, enemies take the points 1, 2, 3 and so on. With the list 4, 7 the third and
  // later ones stay at 7.
  if (points.empty() || points[0] == inOrder) return enemyIdx + 1;
  return points[std::min(enemyIdx, points.size() - 1)];
}

void MemEnemyWave::LoadOneEnemy() {
  engine::Vec2 start(0);
  std::shared_ptr<TrackEngine> track;
  if (auto* dragons = SceneHooks::dragons.Get()) {
    ++dragons->waitEndTrackNum;
    track = dragons->StartTrack(waveCfg->track_id(), EndPoint(), start);
  }
  const auto scene = DragonSystem::Instance().sceneType;
  const bool story = scene == DragonSystem::DragonSceneType::StorySetScene;
  if (story) engine::Log::Info("enemyID=" + std::to_string(enemyID_));
  if (story && (enemyID_ == 1017 || enemyID_ == 1006)) {  // the story has an actor of its own for these
    enemyID_ = 1999;
    skin_.clear();
  }
  if ((story || scene == DragonSystem::DragonSceneType::PlayScene) && MemGamePlay::live) {
    const bool made = engine::Guarded("enemy", [&] {
      MemGamePlay::live->CreateNPCDragonEvent(enemyID_, skin_, chapterIdx_, start.x, start.y, track);
    });
    if (!made && SceneHooks::dragons) --SceneHooks::dragons->waitEndTrackNum;  // nobody is on the way
  }
  sinceLast_ = 0;
  // An enemy that failed counts as released, too, so the wave still ends. This comes last because
  // the sender may delete the wave.
  if (++enemyIdx >= waveCfg->enemy_num() && sender_) sender_->RemoveOneWave(this);
}

FIELDS(MemEnemyWave)

}  // namespace VelGame
