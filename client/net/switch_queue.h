// Hands values from any thread to one consumer.
#pragma once
#include <mutex>
#include <vector>

namespace VelGame {

// Two queues: producers fill one while the consumer, without a lock, empties the other.
template <class T>
class SwitchQueue {
 public:
  explicit SwitchQueue(size_t capacity = 16) {
    consume_.items.reserve(capacity);
    produce_.items.reserve(capacity);
  }

  void Push(T value) {
    std::lock_guard lock(mutex_);
    produce_.items.push_back(std::move(value));
  }

  // All below is for the consumer alone.
  bool Empty() const { return consume_.items.empty(); }
  T Pop() {  // never when Empty()
    T value = std::move(consume_.items[consume_.first++]);
    if (consume_.first == consume_.items.size()) consume_.Clear();
    return value;
  }
  void Switch() {
    std::lock_guard lock(mutex_);
    std::swap(consume_, produce_);
  }
  void Clear() {
    std::lock_guard lock(mutex_);
    consume_.Clear();
    produce_.Clear();
  }

 private:
  struct Queue {
    std::vector<T> items;
    size_t first = 0;
    void Clear() {
      items.clear();
      first = 0;
    }
  };
  Queue consume_, produce_;
  std::mutex mutex_;
};

}  // namespace VelGame
