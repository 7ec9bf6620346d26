#include "client/core/common_utils.h"

#include "engine/system/text_format.h"

namespace VelGame {

std::string CommonUtils::SplitStringWithComma(int64_t value) { return engine::NumberText(value, "N0"); }

static std::string WithOneComma(std::string digits) {
  if (digits.size() > 3) digits.insert(digits.size() - 3, ",");
  return digits;
}
std::string CommonUtils::AbbreviateNumber1(std::string digits) {
  static const char* const suffixes[] = {"K", "M", "B", "T", "aa", "ab", "ac", "ad"};
  if (digits.size() < 7) return WithOneComma(std::move(digits));
  const size_t unit = std::min<size_t>((digits.size() - 6) / 3, std::size(suffixes) - 1);
  const size_t kept = digits.size() - 3 * (unit + 1);
  int64_t leading = std::stoll(digits.substr(0, std::min<size_t>(kept, 18)));
  if (digits[kept] >= '5') ++leading;
  return WithOneComma(std::to_string(leading)) + suffixes[unit];
}

std::optional<engine::Vec2> BezierUtils::Bezier(const std::vector<engine::Vec2>& points, float t) {
  if (points.size() < 2 || points.size() > 4) return {};
  engine::Vec2 left[4];
  std::copy(points.begin(), points.end(), left);
  for (size_t count = points.size(); count > 1; --count)  // between neighbours, until one point is left
    for (size_t i = 0; i + 1 < count; ++i) left[i] = left[i] * (1 - t) + left[i + 1] * t;
  return left[0];
}
engine::Vec3 BezierUtils::CalculateCubicBezierPoint(float t, engine::Vec3 p0, engine::Vec3 p1,
                                                    engine::Vec3 p2) {
  return (1 - t) * (1 - t) * p0 + 2 * (1 - t) * t * p1 + t * t * p2;
}
std::vector<engine::Vec3> BezierUtils::GetBeizerList(engine::Vec3 startPoint, engine::Vec3 controlPoint,
                                                     engine::Vec3 endPoint, int segmentNum) {
  std::vector<engine::Vec3> points;
  for (int i = 1; i <= segmentNum; ++i)
    points.push_back(
        CalculateCubicBezierPoint(float(i) / float(segmentNum), startPoint, controlPoint, endPoint));
  return points;
}

}  // namespace VelGame
