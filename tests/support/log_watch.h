// An error in the log fails the test, unless the test has announced it.
#pragma once
#include <string>

namespace VelGame {

// From now until the test ends, errors that hold this text are meant. At least one must come.
void ExpectError(std::string part);
// The same for errors that may or may not come.
void AllowError(std::string part);
// Fails the test now for the unannounced errors so far, instead of at its end: within a SCOPED_TRACE, say.
void ReportErrors();

// Takes the log while it lives, and reports to the running test when it ends.
class LogWatch {
 public:
  LogWatch();
  ~LogWatch();
  LogWatch(const LogWatch&) = delete;

 private:
  int receiver_;
};

}  // namespace VelGame
