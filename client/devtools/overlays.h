// Two overlays that any code may put over every scene. They outlast scene loads. Main thread only.
#pragma once
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"

namespace Zero {

// The last lines that were given to it, the newest on top. A touch closes it; the lines stay.
class GUILog : public engine::Component, public engine::PointerDownHandler {
  COMPONENT(GUILog)
 public:
  static constexpr size_t RECORD_COUNT = 30;

  engine::Ref<engine::Text> text;

  static void Show(std::string line);
  static void Close();
  static void Clear();

  void SetContent(std::string line);
  void RefreshText();
  void OnPointerDown(engine::PointerEvent&) override { Close(); }

 private:
  static inline engine::Ref<GUILog> ins_;
  static inline std::vector<std::string> logRecords_;
};

// How many frames the last second had.
class GUIDeviceInfo : public engine::Component {
  COMPONENT(GUIDeviceInfo)
 public:
  engine::Ref<engine::Text> text;

  static void Show();
  static void Close();

 protected:
  void OnFrame() override;

 private:
  static inline engine::Ref<GUIDeviceInfo> ins_;
  int32_t frameCount_ = 0;
  float cd_ = 1;  // what is left of the running second
};

}  // namespace Zero
