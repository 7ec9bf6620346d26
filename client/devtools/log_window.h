// The log on the screen (template devtools/log_window).
#pragma once
#include <deque>

#include "engine/ui/graphic.h"

namespace VelGame {

// Hears the log from its start to its end, also while its object is hidden. Lines may be logged on any
// thread; it gets them on the main one, before the next frame.
class LogListener : public engine::Component {
  COMPONENT(LogListener)
 public:
  virtual void HandleLog(const std::string& message, engine::LogKind type) = 0;

 protected:
  void Listen();
  void OnDestroyed() override { engine::Log::RemoveReceiver(receiver_); }

 private:
  int receiver_ = 0;
};

// Shows the last lines of the log, which it switches on.
class LogWindow : public LogListener {
  COMPONENT(LogWindow)
 public:
  engine::Ref<engine::Object> panel;
  engine::Ref<engine::Text> text;

  void SetShowWindow(bool isShow) { panel->SetActive(isShow); }
  void HandleLog(const std::string& message, engine::LogKind type) override;

 protected:
  void OnCreated() override;

 private:
  std::deque<std::string> lines_;
};

// Opens the window beside it when an error is logged. It never closes it.
class ShowLogController : public LogListener {
  COMPONENT(ShowLogController)
 public:
  void HandleLog(const std::string& message, engine::LogKind type) override;
  void OpenLogWindows(bool isOpen);

 protected:
  void OnStarted() override { Listen(); }
};

}  // namespace VelGame
