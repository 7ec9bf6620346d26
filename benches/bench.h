// Figures that the game must reach. Each stands in a file of benches/ beside what it needs:
//
//   FIGURE("decode a login snapshot", 0.5) {   // at most 0.5 ms
//     const std::string body = Snapshot();     // not measured
//     for (auto _ : state) Decode(body);       // measured again and again; the median counts
//   }
//
// What is not a time is set by the figure itself: state.counters["MiB"] = ... after the loop.
#pragma once
#include <benchmark/benchmark.h>

#include <string>
#include <vector>

namespace bench {

struct Figure {
  std::string name;
  double limit;  // milliseconds, or the unit of its counter
  void (*measure)(benchmark::State& state);
};

// What was taken from the heap so far, to show that a steady frame takes nothing.
extern size_t allocations;

inline std::vector<Figure>& Figures() {
  static std::vector<Figure> figures;
  return figures;
}

}  // namespace bench

#define FIGURE(name, limit) FIGURE_AT(__LINE__, name, limit)
#define FIGURE_AT(line, name, limit) FIGURE_NAMED(line, name, limit)
#define FIGURE_NAMED(line, name, limit)                                                              \
  static void Measure##line(benchmark::State& state);                                                \
  static const bool figure##line = (bench::Figures().push_back({name, limit, Measure##line}), true); \
  static void Measure##line(benchmark::State& state)
