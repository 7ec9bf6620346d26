// Routines: functions that wait without holding up the game. A component starts one with Start(Opening());
// its first step runs inside that call, each later step on the first frame after its wait ended. It ends with
// its host's deactivation or destruction, through its handle, or when its function is over; an exception ends
// and logs that routine only.
//
//   Routine Shop::Opening() {
//     co_await Seconds(0.5f);                       // also RealSeconds, NextFrame, EndOfFrame
//     co_await Until([this] { return loaded; });    // tested once a frame
//     if (auto reply = co_await Request(...)) ...   // an Answer: none when the connection was lost
//     co_await Fade(panel, 0, 0.25f);               // a tween
//     co_await Closing();                           // another routine, hosted by the same component
//   }
//
// Across a wait keep Refs and values, never pointers or references to objects.
#pragma once
#include <coroutine>

#include "engine/objects/object.h"

namespace engine {

class Wait;

// One routine that was started. Its coroutine frame goes away with its end, this record with its last handle.
struct Run {
  std::coroutine_handle<> frame;
  Ref<Component> host, self;  // whom it ends with; whose member function it is
  Wait* wait = nullptr;       // lives in the frame
  int64_t since = 0, endedIn = 0;
  bool stepping = false, stopped = false, failed = false;

  void Resume();
  void Stop();  // from its own step: it runs on to its next wait
  void Finish();
  std::string Where() const;  // for the log
  static void Flag(Component& component) { component.routines_ = true; }
};

struct Promise;

// Base of all that a routine can wait for. None ends in the frame in which it began.
class Wait {
 public:
  bool await_ready() const noexcept { return false; }
  void await_suspend(std::coroutine_handle<Promise> handle);
  void await_resume() const noexcept {}
  virtual bool IsOver() = 0;
  virtual bool AtEndOfFrame() const { return false; }

 protected:
  ~Wait() = default;
};

class [[nodiscard("Start(...) it or co_await it")]] Routine {
 public:
  using promise_type = Promise;
  explicit Routine(std::coroutine_handle<Promise> handle) : frame_(handle) {}
  Routine(Routine&& other) noexcept : frame_(std::exchange(other.frame_, nullptr)) {}
  ~Routine();
  auto operator co_await() &&;
  std::shared_ptr<Run> Begin(Ref<Component> host) &&;

 private:
  std::coroutine_handle<Promise> frame_;
};

struct Promise {
  std::shared_ptr<Run> run = std::make_shared<Run>();

  Promise() = default;
  template <class C, class... A>
  explicit Promise(C& self, const A&...) {
    if constexpr (std::derived_from<std::remove_cvref_t<C>, Component>)
      run->self = const_cast<std::remove_cvref_t<C>*>(&self);
  }
  Routine get_return_object() { return Routine(std::coroutine_handle<Promise>::from_promise(*this)); }
  std::suspend_always initial_suspend() noexcept { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception();
};

// The handle of a started routine. True while it runs; forgetting it doesn't stop the routine.
class Running {
 public:
  Running() = default;
  explicit Running(std::shared_ptr<Run> run) : run_(std::move(run)) {}
  explicit operator bool() const { return run_ && run_->frame && !run_->stopped; }
  void Stop() {
    if (auto run = std::exchange(run_, nullptr)) run->Stop();
  }
  auto operator co_await() const;

 private:
  std::shared_ptr<Run> run_;
};

// Goes on in the first frame after the other routine ended. Answers whether that one ran to its end.
class Join final : public Wait {
 public:
  Join(Routine&& fresh, std::shared_ptr<Run> other)
      : fresh_(std::move(fresh)), other_(std::move(other)), owned_(!other_) {}
  Join(Join&&) = default;
  ~Join();
  void await_suspend(std::coroutine_handle<Promise> handle);
  bool IsOver() override;
  bool await_resume() const noexcept { return other_ && !other_->stopped && !other_->failed; }

 private:
  Routine fresh_;
  std::shared_ptr<Run> other_;
  bool owned_;
};
inline auto Routine::operator co_await() && { return Join(std::move(*this), nullptr); }
inline auto Running::operator co_await() const {
  return Join(Routine(nullptr), run_ ? run_ : std::make_shared<Run>());
}

struct FrameWait final : Wait {
  bool IsOver() override { return true; }
};
struct EndOfFrameWait final : Wait {
  bool IsOver() override { return true; }
  bool AtEndOfFrame() const override { return true; }
};
struct TimeWait final : Wait {
  const double* clock;
  double end;
  TimeWait(const double& running, float seconds)
      : clock(&running),
        end(running + seconds - 1e-4) {}  // else rounding makes 3 frames of 1/30 s a fourth one
  bool IsOver() override { return *clock >= end; }
};
template <class F>
struct ConditionWait final : Wait {
  F test;
  explicit ConditionWait(F f) : test(std::move(f)) {}
  bool IsOver() override { return test(); }
};

inline FrameWait NextFrame() { return {}; }
inline EndOfFrameWait EndOfFrame() { return {}; }
inline TimeWait Seconds(float seconds) { return {Now().time, seconds}; }
inline TimeWait RealSeconds(float seconds) { return {Now().real, seconds}; }
template <std::predicate F>
ConditionWait<F> Until(F condition) {
  return ConditionWait<F>(std::move(condition));
}

// A reply that will come. The network keeps one end, the
// routine awaits the other; none when it was lost or refused.
template <class T>
class Answer final : public Wait {
 public:
  void Arrive(std::shared_ptr<T> value) const {
    state_->value = std::move(value);
    state_->over = true;
  }
  void Lose() const { state_->over = true; }
  bool IsOver() override { return state_->over; }
  std::shared_ptr<T> await_resume() const noexcept { return state_->value; }

 private:
  struct State {
    std::shared_ptr<T> value;
    bool over = false;
  };
  std::shared_ptr<State> state_ = std::make_shared<State>();
};

void ResumeRoutines(bool endOfFrame);
void EndRoutines();
size_t RoutineCount();

// What a routine may take: values. References, views and pointers may die before its second step.
template <class A>
constexpr bool Lasting() {
  using V = std::remove_cvref_t<A>;
  if constexpr (!std::is_reference_v<A>)
    return !std::is_pointer_v<V> && !std::same_as<V, std::string_view>;
  else if constexpr (requires { sizeof(V); })
    return std::derived_from<V, Entity>;  // the component or service whose member function it is
  else
    return false;
}

}  // namespace engine

template <class... A>
struct std::coroutine_traits<engine::Routine, A...> {
  static_assert(
      (engine::Lasting<A>() && ...),
      "a routine is a component's or a free function that takes values: no references, views or pointers");
  using promise_type = engine::Promise;
};
