// Turns a glyph's picture into distances from its edge, so
// that one picture serves every size, outline and shadow.
#pragma once
#include <cstdint>
#include <vector>

namespace engine {

class DistanceField {
 public:
  // coverage: one value for each pixel, 0 outside, 255 inside. The result is wider by reach on every side;
  // 128 is the edge, and the values fall to 0 reach pixels outside of it.
  const std::vector<uint8_t>& Make(const std::vector<uint8_t>& coverage, int width, int height, int reach);

 private:
  void Spread(std::vector<float>& squares, int width, int height);
  void SpreadRow(float* row, int step, int count);

  std::vector<float> outside_, inside_, values_, borders_;
  std::vector<int> lowest_;
  std::vector<uint8_t> field_;
};

}  // namespace engine
