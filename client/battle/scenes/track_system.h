// The paths on which enemies fly in.
#pragma once
#include <memory>

#include "client/core/singleton.h"

namespace VelGame {

// One curve of a path, through 2 to 4 points. Points count from 0 to 1 over the view, the upper right corner
// is (1, 1).
struct TrackInfo {
  std::vector<engine::Vec2> points;
  float time = 1;           // seconds
  std::string script = {};  // carried along
};
struct EndPointInfo {
  float x = 0.5f, y = 0.8f;
  float time = 0;  // of the way there from the path's end
};

// A file JsonCfg/track<name>.json. Shared by all enemies that fly it.
struct TrackCfg {
  std::vector<TrackInfo> enterTrack;  // read, but nobody flies it
  std::vector<TrackInfo> mainTrack, leaveTrack;
  int32_t trackCycle = 1;  // how often mainTrack is flown
  std::vector<EndPointInfo> pointQueue;
};

enum class TrackStage { Enter, Main, Leave, ToEnd };

// Where one enemy is on its path. It ends at a place of its own, where the enemy stays and fights.
class TrackEngine {
 public:
  explicit TrackEngine(std::shared_ptr<const TrackCfg> cfg) : cfg_(std::move(cfg)) {}

  TrackStage CurrStage = TrackStage::Enter;  // Leave: flies leaveTrack before it goes to its end point
  const TrackCfg& Cfg() const { return *cfg_; }

  void SetEndPointInfo(int32_t endIdx);  // from 1; beyond the last one it is the last
  engine::Vec2 GetStartPos() const;      // in the dragons' root

  struct Step {
    engine::Vec2 pos;          // from 0 to 1 over the view
    bool trackFinish = false;  // it has arrived; said once
  };
  std::optional<Step> UpdatePosition(float dt);  // none once it has arrived

 private:
  std::shared_ptr<const TrackCfg> cfg_;
  TrackInfo toEnd_;
  size_t index_ = 0;
  float time_ = 0;
  int32_t loops_ = 0;
  bool finished_ = false;
};

// Reads each path once.
class TrackSystem : public Singleton<TrackSystem> {
 public:
  void Init() override {}
  // A missing or broken file gives, with an error in the log, a straight way in from the top.
  std::shared_ptr<TrackEngine> getTrackEngine(const std::string& trackName);
  // The same with its end point chosen; start: where it begins, in the dragons' root.
  std::shared_ptr<TrackEngine> StartTrack(const std::string& trackName, int32_t endPoint,
                                          engine::Vec2& start);

 private:
  std::map<std::string, std::shared_ptr<const TrackCfg>> trackCache_;
};

}  // namespace VelGame
