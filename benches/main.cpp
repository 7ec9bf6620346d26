// Measures every figure and prints a line for each. An argument chooses those whose names contain it.
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <new>

#include "benches/bench.h"
#include "engine/system/log.h"

size_t bench::allocations = 0;
// Replaces the global operator new for the whole program, libraries that use it included. Memory
// taken directly with malloc isn't counted.
void* operator new(size_t size) {
  ++bench::allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
// Has to match the malloc above: a replaced new needs a delete that frees in the same way.
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace {

// Why it can't be measured, or nothing. The library's newer versions call it otherwise.
std::string Fault(const auto& run) {
  if constexpr (requires { run.skip_message; })
    return run.skip_message;
  else
    return run.error_message;
}

class Lines : public benchmark::BenchmarkReporter {
 public:
  explicit Lines(const bench::Figure& figure) : figure_(figure) {}
  bool ReportContext(const Context&) override { return true; }

  void ReportRuns(const std::vector<Run>& runs) override {
    for (const Run& run : runs) {
      if (const std::string fault = Fault(run); !fault.empty())
        Print(run.run_name.function_name, "can't be measured: " + fault, false);
      // The nine repetitions arrive as aggregates, of which the median is the one to judge.
      if (run.aggregate_name != "median") continue;
      double measured = run.GetAdjustedRealTime();
      std::string unit = "ms";
      // A counter takes the place of the time, and its name becomes the unit. With several
      // counters the last one in the order of names would win.
      for (const auto& [name, counter] : run.counters) {
        measured = counter;
        unit = name;
      }
      char text[100];
      std::snprintf(text, sizeof text, "%10.3f %s, to reach %g %s", measured, unit.c_str(), figure_.limit,
                    unit.c_str());
      // Reaching the limit exactly is enough, which lets a limit of 0 hold for a count of 0.
      Print(figure_.name, text, measured <= figure_.limit, run.report_label);
    }
  }

  bool allHold = true;

 private:
  void Print(const std::string& name, const std::string& text, bool holds, const std::string& remark = "") {
    std::printf("%-50s %-40s %s %s\n", name.c_str(), text.c_str(), holds ? "holds" : "short", remark.c_str());
    std::fflush(stdout);
    allHold = allHold && holds;
  }

  const bench::Figure& figure_;
};

// In a process of its own: no figure inherits the memory, the caches or the driver's settings of another.
bool Holds(const bench::Figure& figure) {
  // The parent gets the child's id and waits here; the child gets 0 and goes on to measure below.
  // An exit code other than 0 and a crash both make the status differ from 0.
  if (const pid_t child = fork()) {
    int status = 1;
    waitpid(child, &status, 0);
    if (WIFSIGNALED(status)) std::fprintf(stderr, "%s: the measuring crashed\n", figure.name.c_str());
    return status == 0;
  }
  benchmark::RegisterBenchmark(figure.name.c_str(), figure.measure)
      ->Unit(benchmark::kMillisecond)
      ->MinTime(0.05)
      ->Repetitions(9)
      ->ReportAggregatesOnly();
  Lines lines(figure);
  benchmark::RunSpecifiedBenchmarks(&lines);
  // The child must end here: if it returned, it would carry on with the loop in main and measure
  // the remaining figures too.
  std::exit(lines.allHold ? 0 : 1);
}

}  // namespace

int main(int count, char** arguments) {
  engine::Log::enabled = false;
  bool allHold = true;
  // Holds stands before the && so that a figure is still measured after an earlier one has failed.
  for (const auto& figure : bench::Figures())
    if (count < 2 || figure.name.find(arguments[1]) != figure.name.npos) allHold = Holds(figure) && allHold;
  return allHold ? 0 : 1;
}
