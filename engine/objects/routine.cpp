/*
 * Steps routines once per phase of a frame. Begin lists a Run and takes its first step at once;
 * each co_await leaves its Wait in the Run, and ResumeRoutines tests it and resumes the coroutine
 * when it is over. Stop only marks a routine that is in the midst of a step, since a running frame
 * can't be destroyed; Resume or ResumeRoutines then finishes it.
 */
#include "engine/objects/routine.h"

namespace engine {

namespace {
std::vector<std::shared_ptr<Run>> runs;
bool inEndOfFrame = false;
}  // namespace

void Run::Resume() {
  wait = nullptr;
  stepping = true;
  frame.resume();
  stepping = false;
  if (stopped || frame.done()) Finish();
}
void Run::Stop() {
  if (!frame) return;
  stopped = true;
  if (!stepping) Finish();
}
void Run::Finish() {
  endedIn = Now().frame;
  wait = nullptr;
  // Cleared before it is destroyed: the frame's locals may call Stop on this run again, which then
  // finds nothing to do.
  if (auto ended = std::exchange(frame, nullptr)) ended.destroy();
}
std::string Run::Where() const { return host ? "routine of " + host->Where() : "routine"; }

void Promise::unhandled_exception() {
  run->failed = true;
  Log::Caught(run->Where());
}

Routine::~Routine() {
  if (frame_) frame_.destroy();
}
std::shared_ptr<Run> Routine::Begin(Ref<Component> host) && {
  const auto handle = std::exchange(frame_, nullptr);
  auto run = handle.promise().run;
  run->frame = handle;
  run->host = host;
  if (host) Run::Flag(*host);
  if (run->self) Run::Flag(*run->self);
  runs.push_back(run);
  run->Resume();
  return run;
}

void Wait::await_suspend(std::coroutine_handle<Promise> handle) {
  Run& run = *handle.promise().run;
  run.wait = this;
  // Twice the frame number, plus one in the end phase. A wait begun in frame 7 holds 14, or 15 at
  // its end: an end-of-frame wait with 14 is still tested in frame 7, one with 15 not before frame
  // 8.
  run.since = 2 * Now().frame + inEndOfFrame;
}

Join::~Join() {
  if (owned_ && other_) other_->Stop();
}
void Join::await_suspend(std::coroutine_handle<Promise> handle) {
  Wait::await_suspend(handle);
  Run& outer = *handle.promise().run;
  if (owned_ && !outer.stopped) other_ = std::move(fresh_).Begin(outer.host);
}
bool Join::IsOver() { return !other_ || (!other_->frame && other_->endedIn < Now().frame); }

Running Component::Start(Routine routine) {
  if (!object_->IsActive()) {
    Log::Warning(Where() + ": a routine was started on an inactive object; it doesn't run");
    return {};
  }
  return Running(std::move(routine).Begin(this));
}
void Component::StopRoutines() {
  for (size_t i = 0; i < runs.size(); ++i)
    if (const auto run = runs[i]; run->host.Get() == this || run->self.Get() == this) run->Stop();
}

void ResumeRoutines(bool endOfFrame) {
  inEndOfFrame = endOfFrame;
  const int64_t frame = Now().frame;
  // Routines started during this pass land behind this count and are first tested in the next one.
  const size_t count = runs.size();
  for (size_t i = 0; i < count; ++i) {
    Run& run = *runs[i];  // stays: ended ones leave the list below
    if (!run.wait || run.wait->AtEndOfFrame() != endOfFrame) continue;
    if (endOfFrame ? run.since > 2 * frame : run.since >= 2 * frame) continue;
    bool over = false;
    run.stepping = true;  // a condition may stop its own routine
    try {
      over = run.wait->IsOver();
    } catch (...) {
      Log::Caught(run.Where() + ", in its condition");
      run.failed = run.stopped = true;
    }
    run.stepping = false;
    if (run.stopped)
      run.Finish();
    else if (over)
      run.Resume();
  }
  std::erase_if(runs, [](auto& run) { return !run->frame; });
  inEndOfFrame = false;
}

void EndRoutines() {
  for (const auto all = std::exchange(runs, {}); auto& run : all) run->Stop();
}
size_t RoutineCount() { return runs.size(); }

}  // namespace engine
