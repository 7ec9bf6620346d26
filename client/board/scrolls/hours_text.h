#pragma once
#include "engine/system/text_format.h"

namespace VelGame {

// "hh:mm:ss" of a wait. Unlike a time of the day, its hours go on beyond 23.
inline std::string HoursText(int64_t seconds) {
  if (seconds < 0) seconds = 0;
  return engine::Format("{0:00}:{1:00}:{2:00}", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

}  // namespace VelGame
