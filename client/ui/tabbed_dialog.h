#pragma once
#include <cstdint>

namespace VelGame {

// A dialog that a side notice opens at one of its tabs.
struct TabbedDialog {
  virtual ~TabbedDialog() = default;
  virtual void ActionTab(int32_t index) = 0;
};

}  // namespace VelGame
