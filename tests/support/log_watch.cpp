/*
 * Listens to the engine's log and fails a test for errors that weren't announced, and for expected
 * ones that didn't come. Hear sorts each line on arrival, and the watch's destructor draws up the
 * account and empties the lists for the next test.
 */
#include "tests/support/log_watch.h"

#include <deque>
#include <mutex>

namespace VelGame {

namespace {

constexpr size_t linesKept = 12;

struct Announced {
  std::string part;
  bool missing;
};

std::mutex lock;  // any thread may log
std::vector<Announced> announced;
std::map<std::string, int> surprises;  // how often each came
std::deque<std::string> lastLines;

void Announce(Announced error) {
  std::lock_guard hold(lock);
  announced.push_back(std::move(error));
}

void Hear(engine::LogKind kind, const std::string& line) {
  std::lock_guard hold(lock);
  lastLines.push_back(line);
  if (lastLines.size() > linesKept) lastLines.pop_front();
  if (kind != engine::LogKind::error) return;
  bool meant = false;
  // Goes through all of them, as one line may fulfil several announcements.
  for (auto& error : announced)
    if (line.find(error.part) != line.npos) {
      meant = true;
      error.missing = false;
    }
  // At once, too: a crash may follow.
  if (!meant && surprises[line]++ == 0) std::fprintf(stderr, "error: %s\n", line.c_str());
}

}  // namespace

// Counts as missing until a matching line comes. An allowed error starts as not missing, so its
// absence is no failure.
void ExpectError(std::string part) { Announce({std::move(part), true}); }
void AllowError(std::string part) { Announce({std::move(part), false}); }

void ReportErrors() {
  std::lock_guard hold(lock);
  // Emptied while reading, so a later call doesn't report the same errors again.
  for (auto& [line, times] : std::exchange(surprises, {}))
    ADD_FAILURE() << "An error in the log (" << times << "x). Mend it, or announce it with ExpectError:\n"
                  << line;
}

LogWatch::LogWatch() : receiver_(engine::Log::AddReceiver(Hear)) {}

LogWatch::~LogWatch() {
  engine::Log::RemoveReceiver(receiver_);
  ReportErrors();
  for (auto& error : std::exchange(announced, {}))
    if (error.missing) ADD_FAILURE() << "The announced error never came: " << error.part;
  // Asked only after the failures above are added, so they bring out the log too.
  if (testing::Test::HasFailure() && !lastLines.empty()) {
    std::puts("The log ended with:");
    for (auto& line : lastLines) std::printf("  %s\n", line.c_str());
  }
  lastLines.clear();
}

}  // namespace VelGame
