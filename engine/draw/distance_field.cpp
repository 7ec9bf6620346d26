#include "engine/draw/distance_field.h"

#include <algorithm>
#include <cmath>

namespace engine {

const std::vector<uint8_t>& DistanceField::Make(const std::vector<uint8_t>& coverage, int width, int height,
                                                int reach) {
  constexpr float far = 1e10f;
  const int fullWidth = width + 2 * reach, fullHeight = height + 2 * reach;
  outside_.assign(size_t(fullWidth) * fullHeight, far);
  inside_.assign(outside_.size(), 0);
  for (int y = 0; y < height; y++)
    for (int x = 0; x < width; x++) {
      const float cover = float(coverage[size_t(y) * width + x]) / 255;
      if (cover <= 0) continue;
      // A pixel that is half covered has the edge in its middle.
      const float toEdge = 0.5f - cover;
      const size_t at = size_t(y + reach) * fullWidth + x + reach;
      outside_[at] = cover >= 1 ? 0 : toEdge > 0 ? toEdge * toEdge : 0;
      inside_[at] = cover >= 1 ? far : toEdge < 0 ? toEdge * toEdge : 0;
    }
  Spread(outside_, fullWidth, fullHeight);
  Spread(inside_, fullWidth, fullHeight);
  field_.resize(outside_.size());
  for (size_t i = 0; i < field_.size(); i++) {
    const float distance = std::sqrt(outside_[i]) - std::sqrt(inside_[i]);
    field_[i] = uint8_t(std::clamp(127.5f * (1 - distance / float(reach)) + 0.5f, 0.f, 255.f));
  }
  return field_;
}

// The square of a distance is the sum of its squares across
// and down, so columns and rows can be done one by one.
void DistanceField::Spread(std::vector<float>& squares, int width, int height) {
  const size_t longest = size_t(std::max(width, height));
  values_.resize(longest);
  borders_.resize(longest + 1);
  lowest_.resize(longest);
  for (int x = 0; x < width; x++) SpreadRow(&squares[x], width, height);
  for (int y = 0; y < height; y++) SpreadRow(&squares[size_t(y) * width], 1, width);
}

// Each pixel throws a parabola over its row; what counts is the lowest one at each place. (Felzenszwalb and
// Huttenlocher, Distance Transforms of Sampled Functions.)
void DistanceField::SpreadRow(float* row, int step, int count) {
  int last = 0;
  lowest_[0] = 0;
  borders_[0] = -1e20f;
  borders_[1] = 1e20f;
  for (int i = 0; i < count; i++) values_[i] = row[i * step];
  for (int i = 1; i < count; i++) {
    const auto meeting = [&](int other) {
      return (values_[i] - values_[other] + float(i * i) - float(other * other)) / float(2 * (i - other));
    };
    float border = meeting(lowest_[last]);
    while (border <= borders_[last]) border = meeting(lowest_[--last]);
    lowest_[++last] = i;
    borders_[last] = border;
    borders_[last + 1] = 1e20f;
  }
  for (int i = 0, at = 0; i < count; i++) {
    while (borders_[at + 1] < float(i)) at++;
    const int from = lowest_[at];
    row[i * step] = values_[from] + float((i - from) * (i - from));
  }
}

}  // namespace engine
