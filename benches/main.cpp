// Measures every figure and prints a line for each. An argument chooses those whose names contain it.
#include <cstdio>
#include <cstdlib>
#include <new>

#include "benches/bench.h"
#include "engine/system/log.h"

size_t bench::allocations = 0;
void* operator new(size_t size) {
  ++bench::allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace {

class Lines : public benchmark::BenchmarkReporter {
 public:
  bool ReportContext(const Context&) override { return true; }

  void ReportRuns(const std::vector<Run>& runs) override {
    for (const Run& run : runs) {
      if (run.error_occurred)
        Print(run.run_name.function_name, "can't be measured: " + run.error_message, false);
      if (run.aggregate_name != "median") continue;
      const bench::Figure& figure = bench::Figures()[run.family_index];
      double measured = run.GetAdjustedRealTime();
      std::string unit = "ms";
      for (const auto& [name, counter] : run.counters) {
        measured = counter;
        unit = name;
      }
      char text[100];
      std::snprintf(text, sizeof text, "%10.3f %s, to reach %.3g %s", measured, unit.c_str(), figure.limit,
                    unit.c_str());
      Print(figure.name, text, measured <= figure.limit, run.report_label);
    }
  }

  bool allHold = true;

 private:
  void Print(const std::string& name, const std::string& text, bool holds, const std::string& remark = "") {
    std::printf("%-50s %-40s %s %s\n", name.c_str(), text.c_str(), holds ? "holds" : "short", remark.c_str());
    std::fflush(stdout);
    allHold = allHold && holds;
  }
};

}  // namespace

int main(int count, char** arguments) {
  engine::Log::enabled = false;
  auto& figures = bench::Figures();
  if (count > 1)
    std::erase_if(figures,
                  [&](const auto& figure) { return figure.name.find(arguments[1]) == figure.name.npos; });
  for (const auto& figure : figures)
    benchmark::RegisterBenchmark(figure.name.c_str(), figure.measure)
        ->Unit(benchmark::kMillisecond)
        ->MinTime(0.05)
        ->Repetitions(9)
        ->ReportAggregatesOnly();
  Lines lines;
  benchmark::RunSpecifiedBenchmarks(&lines);
  return lines.allHold ? 0 : 1;
}
