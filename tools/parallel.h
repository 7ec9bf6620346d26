// One task for each of many things, on all processors, for the programs that make content.
#pragma once
#include <algorithm>
#include <atomic>
#include <exception>
#include <mutex>
#include <thread>
#include <vector>

// Calls task(0) to task(count - 1), several at a time. Throws what one of those that failed threw.
template <class Task>
void RunForEach(size_t count, Task task) {
  std::atomic<size_t> next = 0;
  std::exception_ptr failure;
  std::mutex lock;
  auto work = [&] {
    for (size_t i; (i = next++) < count;) try {
        task(i);
      } catch (...) {
        std::lock_guard hold(lock);
        failure = std::current_exception();
      }
  };
  std::vector<std::jthread> threads;
  for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); i++) threads.emplace_back(work);
  threads.clear();  // waits for them
  if (failure) std::rethrow_exception(failure);
}
