// Small helpers that screens, board and battle share.
#pragma once
#include "engine/objects/object.h"

namespace VelGame {

struct CommonUtils {
  // 1234567 becomes "1,234,567"; fractions are cut off.
  static std::string SplitStringWithComma(int64_t value);
  static std::string SplitStringWithComma(double value) { return SplitStringWithComma(int64_t(value)); }

  // A count of any length in few letters: 999,999, then 1,235K, 123M, 100B, 1,000T, 9,223aa ...
  static std::string AbbreviateNumber1(std::string digits);
  static std::string AbbreviateNumber1(int64_t count) { return AbbreviateNumber1(std::to_string(count)); }
};

struct BezierUtils {
  // A point of the curve through 2, 3 or 4 points; none for another number of them. t may lie outside 0 to 1.
  static std::optional<engine::Vec2> Bezier(const std::vector<engine::Vec2>& points, float t);
  static engine::Vec3 CalculateCubicBezierPoint(float t, engine::Vec3 p0, engine::Vec3 p1, engine::Vec3 p2);
  // segmentNum points of that curve; the last one is endPoint, startPoint is not among them.
  static std::vector<engine::Vec3> GetBeizerList(engine::Vec3 startPoint, engine::Vec3 controlPoint,
                                                 engine::Vec3 endPoint, int segmentNum);
};

}  // namespace VelGame
