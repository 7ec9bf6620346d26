// Small helpers that screens, board and battle share.
#pragma once
#include "engine/objects/object.h"
#include "engine/system/random.h"

namespace VelGame {

struct CommonUtils {
  // 1234567 becomes "1,234,567"; fractions are cut off.
  static std::string SplitStringWithComma(int64_t value);
  static std::string SplitStringWithComma(double value) { return SplitStringWithComma(int64_t(value)); }

  // A count of any length in few letters: 999,999, then 1,235K, 123M, 100B, 1,000T, 9,223aa ...
  static std::string AbbreviateNumber1(std::string digits);
  static std::string AbbreviateNumber1(int64_t count) { return AbbreviateNumber1(std::to_string(count)); }
  static std::string AbbreviateNumber2(float number);  // rounded down: 999.5, 1K, 999K, 2M, 3B

  // Endless: each call of the answer draws one of the map's values, as they were at the first draw. Never
  // draw from an empty map. The map must live until then.
  template <class Map>
  static auto RandomValues(const Map& dict) {
    return [&dict, values = std::vector<typename Map::mapped_type>()]() mutable {
      if (values.empty())
        for (auto& [key, value] : dict) values.push_back(value);
      return values.at(size_t(engine::Random::Shared().Int(0, int32_t(values.size()))));
    };
  }
};

struct Utility {
  template <class T>
  static void Swap(T& t1, T& t2) {
    std::swap(t1, t2);
  }
};

// For an object and all below it, inactive ones too; nothing for none.
struct LayerUtils {
  // An unknown name: an error in the log, and nothing changes.
  static void SetLayerRecusively(engine::Ref<engine::Object> obj, std::string_view layerName);
  static void SetLayerRecusively(engine::Ref<engine::Object> obj, int layerId);
  static void SetLayerOnAll(engine::Ref<engine::Object> obj, int layerId) {
    SetLayerRecusively(obj, layerId);
  }
};
struct TagUtils {
  static void SetTagRecusively(engine::Ref<engine::Object> obj, std::string_view tagName);
};

struct BezierUtils {
  using Vec2 = engine::Vec2;
  static Vec2 Bezier(Vec2 p0, Vec2 p1, float t) { return (1 - t) * p0 + t * p1; }
  static Vec2 Bezier(Vec2 p0, Vec2 p1, Vec2 p2, float t) {
    return Bezier(Bezier(p0, p1, t), Bezier(p1, p2, t), t);
  }
  static Vec2 Bezier(Vec2 p0, Vec2 p1, Vec2 p2, Vec2 p3, float t) {
    return Bezier(Bezier(p0, p1, p2, t), Bezier(p1, p2, p3, t), t);
  }
  // A point of the curve through 2, 3 or 4 points; none for another number of them. t may lie outside 0 to 1.
  static std::optional<engine::Vec2> Bezier(const std::vector<engine::Vec2>& points, float t);
  static engine::Vec3 CalculateCubicBezierPoint(float t, engine::Vec3 p0, engine::Vec3 p1, engine::Vec3 p2);
  // segmentNum points of that curve; the last one is endPoint, startPoint is not among them.
  static std::vector<engine::Vec3> GetBeizerList(engine::Vec3 startPoint, engine::Vec3 controlPoint,
                                                 engine::Vec3 endPoint, int segmentNum);
};

}  // namespace VelGame
