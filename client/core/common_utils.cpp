/*
 * Shortens numbers for display, gives a layer or tag to an object and those below it, and samples
 * Bezier curves, keeping no state between calls.
 */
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
  // The length picks the unit: 1234567 has 7 digits, so unit is 0 (K) and kept is 4; 123456789
  // gives unit 1 (M) and kept 3. Numbers too long for the list stay at its last suffix.
  const size_t unit = std::min<size_t>((digits.size() - 6) / 3, std::size(suffixes) - 1);
  const size_t kept = digits.size() - 3 * (unit + 1);
  int64_t leading = std::stoll(digits.substr(0, std::min<size_t>(kept, 18)));
  // The first dropped digit rounds: in 1234567 it is 5, so 1234 becomes 1235.
  if (digits[kept] >= '5') ++leading;
  return WithOneComma(std::to_string(leading)) + suffixes[unit];
}

std::string CommonUtils::AbbreviateNumber2(float number) {
  static constexpr std::pair<float, const char*> abbrevations[] = {{1e9f, "B"}, {1e6f, "M"}, {1e3f, "K"}};
  // Units go from large to small, so the first match is the largest that fits. 1999 gives 1K, and
  // -1500 gives -2K.
  for (const auto& [unit, suffix] : abbrevations)
    if (std::abs(number) >= unit) return engine::Format("{0:F0}{1}", std::floor(number / unit), suffix);
  return engine::Format("{0}", number);
}

void LayerUtils::SetLayerRecusively(engine::Ref<engine::Object> obj, std::string_view layerName) {
  // The first id without a name ends the search, so the ids before a layer must all be named.
  for (int layerId = 0; !engine::Layers::Name(layerId).empty(); ++layerId)
    if (engine::Layers::Name(layerId) == layerName) return SetLayerRecusively(obj, layerId);
  engine::Log::Error(engine::Format("{0}不存在,请再layer中添加", std::string(layerName)));
}
void LayerUtils::SetLayerRecusively(engine::Ref<engine::Object> obj, int layerId) {
  if (obj) engine::Layers::SetRecursively(*obj, layerId);
}
void TagUtils::SetTagRecusively(engine::Ref<engine::Object> obj, std::string_view tagName) {
  if (obj) engine::SetTagRecursively(*obj, tagName);
}

std::optional<engine::Vec2> BezierUtils::Bezier(const std::vector<engine::Vec2>& points, float t) {
  if (points.size() == 2) return Bezier(points[0], points[1], t);
  if (points.size() == 3) return Bezier(points[0], points[1], points[2], t);
  if (points.size() == 4) return Bezier(points[0], points[1], points[2], points[3], t);
  return std::nullopt;
}
engine::Vec3 BezierUtils::CalculateCubicBezierPoint(float t, engine::Vec3 p0, engine::Vec3 p1,
                                                    engine::Vec3 p2) {
  // With three points the curve is quadratic. The weights add up to 1: at t = 0.5 they are 0.25,
  // 0.5 and 0.25.
  return (1 - t) * (1 - t) * p0 + 2 * (1 - t) * t * p1 + t * t * p2;
}
std::vector<engine::Vec3> BezierUtils::GetBeizerList(engine::Vec3 startPoint, engine::Vec3 controlPoint,
                                                     engine::Vec3 endPoint, int segmentNum) {
  std::vector<engine::Vec3> points;
  // 4 segments give t = 0.25, 0.5, 0.75 and 1; zero or fewer give an empty list.
  for (int i = 1; i <= segmentNum; ++i)
    points.push_back(
        CalculateCubicBezierPoint(float(i) / float(segmentNum), startPoint, controlPoint, endPoint));
  return points;
}

}  // namespace VelGame
