// What has happened lately, for whoever has to read a failure. With TRACE=1 all of it is printed at once.
#pragma once
#include <deque>
#include <set>

#include "engine/system/text_format.h"
#include "tests/support/settings.h"

namespace VelGame {

class Diary {
 public:
  int day = 0;
  double second = 0;  // of that day's play

  void Note(const std::string& what) {
    lines_.push_back(engine::Format("  day {0}, {1:0.0} s: {2}\n", day, second, what));
    if (isTraced_) std::fputs(lines_.back().c_str(), stdout);
    if (lines_.size() > 25) lines_.pop_front();
  }
  // Fails the test, once for each complaint. The game goes on: there may be more to find.
  void Complain(const std::string& what) {
    if (!complaints_.insert(what).second) return;
    std::string before;
    for (auto& line : lines_) before += line;
    ADD_FAILURE() << what << "\nBefore that:\n" << before;
  }

 private:
  const bool isTraced_ = !Setting("TRACE").empty();
  std::deque<std::string> lines_;
  std::set<std::string> complaints_;
};

}  // namespace VelGame
