/*
 * Creates two overlays on demand, one for given lines and one for the frame rate, each with at
 * most one live instance in its static ins_. Show and Close go through Open and Shut, and the
 * lines are static too, so they don't depend on an instance.
 */
#include "client/devtools/overlays.h"

#include "engine/objects/scene.h"
#include "engine/system/text_format.h"

namespace Zero {

template <class Overlay>
static void Open(engine::Ref<Overlay>& live, std::string_view templatePath) {
  if (live) return;
  live = engine::Create(templatePath, engine::Scenes::Get().Kept())->Find<Overlay>();
  live->object().name = live->Type().name;
}
template <class Overlay>
static void Shut(engine::Ref<Overlay>& live) {
  // Emptied before the destruction, so a second call does nothing and a following Open creates a
  // new overlay.
  if (const auto overlay = std::exchange(live, nullptr)) engine::Destroy(overlay->object());
}

void GUILog::Show(std::string line) {
  Open(ins_, "devtools/gui_log");
  ins_->SetContent(std::move(line));
}
void GUILog::Close() { Shut(ins_); }
void GUILog::Clear() {
  logRecords_.clear();
  if (ins_) ins_->RefreshText();
}

void GUILog::SetContent(std::string line) {
  logRecords_.insert(logRecords_.begin(), std::move(line));
  RefreshText();
}

void GUILog::RefreshText() {
  // New lines enter at the front, so this cuts off the oldest.
  if (logRecords_.size() > RECORD_COUNT) logRecords_.resize(RECORD_COUNT);
  std::string all;
  for (const auto& line : logRecords_) all += line + '\n';
  text->text = all;
}

void GUIDeviceInfo::Show() { Open(ins_, "devtools/gui_device_info"); }
void GUIDeviceInfo::Close() { Shut(ins_); }

void GUIDeviceInfo::OnFrame() {
  constexpr float rounding = 1e-4f;  // else 30 frames of 1/30 s need a 31st
  ++frameCount_;
  cd_ -= engine::Now().delta;
  if (cd_ > rounding) return;
  // Starts a full second and drops any overrun: frames of 0.3 s show 4 after 1.2 s.
  cd_ = 1;
  text->text = engine::Format("FPS:{0}", std::exchange(frameCount_, 0));
}

FIELDS(GUILog, text)
FIELDS(GUIDeviceInfo, text)

}  // namespace Zero
