/*
 * Shows the log on the screen and reacts to errors in it. Listen registers a receiver that merely
 * queues each line under a lock; before each frame LogRelay empties the queue and passes the lines
 * to their listeners' HandleLog. LogWindow turns them into coloured text, while ShowLogController
 * opens the window.
 */
#include "client/devtools/log_window.h"

#include <mutex>

#include "engine/ui/plain_text.h"

namespace VelGame {

using engine::LogKind;

namespace {

// Carries lines from the thread that logged them to the main one.
class LogRelay : public engine::WorldPart {
 public:
  engine::Log::Receiver To(engine::Ref<LogListener> listener) const {
    return [queue = queue_, listener](LogKind type, const std::string& message) {
      const std::lock_guard hold(queue->lock);
      queue->lines.push_back({listener, message, type});
    };
  }

  void BeforeFrame() override {
    std::unique_lock hold(queue_->lock);
    // Taken out under the lock, which is released before the handlers run: one that logs would
    // otherwise block on the mutex its own thread holds. Its line waits for the next frame.
    const auto lines = std::exchange(queue_->lines, {});
    hold.unlock();
    for (const auto& line : lines)
      if (line.listener) line.listener->HandleLog(line.message, line.type);
  }

 private:
  struct Line {
    engine::Ref<LogListener> listener;
    std::string message;
    LogKind type;
  };
  struct Queue {
    std::mutex lock;
    std::vector<Line> lines;
  };
  std::shared_ptr<Queue> queue_ = std::make_shared<Queue>();  // a thread may still log while the world ends
};

}  // namespace

void LogListener::Listen() {
  receiver_ = engine::Log::AddReceiver(engine::World::Get().Part<LogRelay>().To(this));
}

void LogWindow::OnCreated() {
  engine::Log::enabled = true;
  Listen();
}

void LogWindow::HandleLog(const std::string& message, LogKind type) {
  constexpr size_t mostLines = 20;
  const char* colour = type == LogKind::error ? "#FF7A7A" : type == LogKind::warning ? "#FFE27A" : "#FFFFFF";
  lines_.push_back(std::string("\n<color=") + colour + ">" + engine::PlainText(message) + "</color>");
  // The 21st line pushes out the oldest.
  if (lines_.size() > mostLines) lines_.pop_front();
  std::string all;
  for (const auto& line : lines_) all += line;
  text->text = all;
}

void ShowLogController::HandleLog(const std::string&, LogKind type) {
  if (type == LogKind::error) OpenLogWindows(true);
}

void ShowLogController::OpenLogWindows(bool isOpen) {
  object().SetActive(isOpen);
  if (const auto window = object().Find<LogWindow>()) window->SetShowWindow(isOpen);
}

FIELDS(LogListener)
FIELDS(LogWindow, panel, text, SetShowWindow)
FIELDS(ShowLogController, OpenLogWindows)

}  // namespace VelGame
