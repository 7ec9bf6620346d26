/*
 * Turns path files into curves and moves an enemy along them. TrackSystem keeps one shared,
 * read-only configuration for each path name and hands out a new TrackEngine on every request, so
 * progress belongs to the engine alone. An engine flies the main segments, or the leave segments
 * if told to, and then a last one that SetEndPointInfo builds. That call must come before the
 * engine reaches this last segment; StartTrack makes it right away.
 */
#include "client/battle/scenes/track_system.h"

#include "client/core/common_utils.h"
#include "client/ui/ui_system.h"
#include "engine/system/resources.h"

namespace VelGame {

using engine::Json, engine::Vec2;

// --- files ---

// Says where a path is broken; the others go on.
struct TrackError : std::runtime_error {
  TrackError(const Json& at, const std::string& what)
      : std::runtime_error("line " + std::to_string(at.line) + ": " + what) {}
};

// A missing value is reported at the line of its record, a wrong one at its own line. Infinite
// values are refused too, so that none gets into the curves.
static float TrackNumber(const Json& record, std::string_view name) {
  const Json* value = record.Find(name);
  float number = 0;
  if (!value || value->kind != Json::number ||
      std::from_chars(value->value.data(), value->value.data() + value->value.size(), number).ec !=
          std::errc() ||
      !std::isfinite(number))
    throw TrackError(value ? *value : record, "\"" + std::string(name) + "\" must be a number");
  return number;
}

static std::vector<TrackInfo> TrackSegments(const Json& file, std::string_view name) {
  std::vector<TrackInfo> segments;
  const Json* list = file.Find(name);
  // A missing list is no error here; ReadTrack decides which lists may be empty.
  if (!list) return segments;
  for (auto& json : *list) {
    TrackInfo& segment = segments.emplace_back();
    if (const Json* points = json.Find("points"))
      for (auto& point : *points)
        segment.points.emplace_back(TrackNumber(point, "x"), TrackNumber(point, "y"));
    segment.time = TrackNumber(json, "time");
    if (const Json* script = json.Find("script")) segment.script = script->value;
    if (segment.points.size() < 2 || segment.points.size() > 4)
      throw TrackError(json, "a segment needs 2 to 4 points");
    // UpdatePosition divides by this time, so zero must not get through.
    if (segment.time <= 0) throw TrackError(json, "\"time\" must be above 0");
  }
  return segments;
}

static TrackCfg ReadTrack(const std::string& path) {
  const auto text = engine::Resources::Text(path);
  if (!text) throw std::runtime_error("there is no such file");
  const engine::Document document(path, *text);
  const Json& file = document.Root();
  TrackCfg cfg;
  cfg.enterTrack = TrackSegments(file, "enterTrack");
  cfg.mainTrack = TrackSegments(file, "mainTrack");
  cfg.leaveTrack = TrackSegments(file, "leaveTrack");
  if (file.Find("trackCycle")) cfg.trackCycle = int32_t(TrackNumber(file, "trackCycle"));
  if (const Json* points = file.Find("pointQueue"))
    for (auto& point : *points)
      cfg.pointQueue.push_back(
          {TrackNumber(point, "x"), TrackNumber(point, "y"), TrackNumber(point, "time")});
  // These two checks let SetEndPointInfo and GetStartPos call front() and back() and clamp to the
  // queue's size without looking first.
  if (cfg.mainTrack.empty()) throw TrackError(file, "\"mainTrack\" needs a segment");
  if (cfg.pointQueue.empty()) throw TrackError(file, "\"pointQueue\" needs a point");
  return cfg;
}

static TrackCfg StraightTrack() {
  TrackCfg cfg;
  // Comes in from above the upper edge, 1.15 to 1, in half a second; the end point then decides
  // where it spreads to.
  cfg.mainTrack = {{{{0.5f, 1.15f}, {0.5f, 1}}, 0.5f}};
  for (float x : {0.5f, 0.3f, 0.7f, 0.15f, 0.85f}) cfg.pointQueue.push_back({x, 0.8f, 0.7f});
  return cfg;
}

std::shared_ptr<TrackEngine> TrackSystem::getTrackEngine(const std::string& trackName) {
  auto& cfg = trackCache_[trackName];
  if (!cfg) {
    const std::string path = "JsonCfg/track" + trackName;
    try {
      cfg = std::make_shared<TrackCfg>(ReadTrack(path));
    } catch (const std::exception& error) {
      engine::Log::Error(path + ": " + error.what() + "; its enemies fly straight in");
      // The substitute goes into the cache as well, so a broken file is read and logged once, not
      // for each enemy.
      cfg = std::make_shared<TrackCfg>(StraightTrack());
    }
  }
  return std::make_shared<TrackEngine>(cfg);
}

std::shared_ptr<TrackEngine> TrackSystem::StartTrack(const std::string& trackName, int32_t endPoint,
                                                     Vec2& start) {
  auto track = getTrackEngine(trackName);
  track->SetEndPointInfo(endPoint);
  start = track->GetStartPos();
  return track;
}

// --- one enemy's way ---

void TrackEngine::SetEndPointInfo(int32_t endIdx) {
  const auto& places = cfg_->pointQueue;
  // Counts from 1 and clamps: with five places, 0 gives the first and 9 the fifth, at index 4.
  const EndPointInfo& place = places[size_t(std::clamp(endIdx, 1, int32_t(places.size())) - 1)];
  constexpr float shortest = 0.0001f;
  // A file may give a place the time 0; the tiny minimum keeps UpdatePosition from dividing by
  // zero.
  toEnd_ = {{cfg_->mainTrack.back().points.back(), {place.x, place.y}}, std::max(place.time, shortest)};
}

Vec2 TrackEngine::GetStartPos() const {
  return UISystem::Instance().ConverCfgPos2RootPos(cfg_->mainTrack.front().points.front());
}

// The position is taken before dt is added, so the first call gives the first point itself. With a
// segment of 0.5 seconds and a dt of 0.2, three calls give 0, 0.4 and 0.8 of the curve; the third
// brings the time to 0.6, and the next call begins the next segment.
std::optional<TrackEngine::Step> TrackEngine::UpdatePosition(float dt) {
  if (finished_) return {};
  const bool leaves = CurrStage == TrackStage::Leave;
  const auto& segments = leaves ? cfg_->leaveTrack : cfg_->mainTrack;
  // With an empty leaveTrack this goes on to the end point before segments[index_] could read past
  // the list.
  if (leaves && index_ >= segments.size()) CurrStage = TrackStage::ToEnd;
  const bool ends = CurrStage == TrackStage::ToEnd;
  const TrackInfo& segment = ends ? toEnd_ : segments[index_];

  const auto pos = BezierUtils::Bezier(segment.points, time_ / segment.time);
  if (!pos) return {};  // no end point was chosen
  time_ += dt;
  if (time_ <= segment.time) return Step{*pos};
  time_ = 0;  // what is left of dt is lost: each segment begins at its first point
  if (ends) {
    finished_ = true;
  } else if (++index_ == segments.size()) {
    index_ = 0;
    // The count goes up before it is compared: a trackCycle of 2 flies the main track twice, and 0
    // still flies it once.
    if (leaves || ++loops_ >= cfg_->trackCycle) CurrStage = TrackStage::ToEnd;
  }
  return Step{*pos, finished_};
}

}  // namespace VelGame
