// Tapping makes the dragons fire faster.
#pragma once
#include "client/core/mem_table.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"

namespace VelGame {

class MemStageChapter;

// A clear pane over the whole play scene. Taps that meet nothing below it raise a speed that drains again;
// taps and drags that begin on a control below it are passed on to that control. In the later game it is off.
class PanelTapTapController : public engine::InterfacePart {
  COMPONENT(PanelTapTapController)
 public:
  engine::Ref<engine::Image> uiBar;
  int32_t closeStageNum = 79;  // the player's best stage from which on it is off

  void OnClick();  // one tap
  float NowClickSpeed() const { return nowClickSpeed_; }
  int32_t AddClickSpeed() const { return addClickSpeed_; }  // of one tap

  // Which control below the pointer gets this tap, this drag; the pane itself when there is none.
  void FindTouch(const engine::PointerEvent& event);
  void FindDrag(const engine::PointerEvent& event);

  void OnGameStageEvent(EEventType type, const GEventArg& arg);

 protected:
  void OnEnabled() override;
  void OnStarted() override;
  void OnFrame() override;
  void OnDisabled() override;

 private:
  template <class Control>
  engine::Ref<engine::Object> FindBelow(engine::Vec2 point) const;
  void ShowBar(float fill);
  void SetFireSpeed(float bonus);
  void OnDown(engine::PointerEvent& event);
  void OnTap(engine::PointerEvent& event);
  void OnUp(engine::PointerEvent& event);
  void OnBeginDrag(engine::PointerEvent& event);
  void OnDrag(engine::PointerEvent& event);
  void OnEndDrag(engine::PointerEvent& event);
  bool IsOwn(engine::Ref<engine::Object> target) const { return target && target.Get() == &object(); }

  engine::Ref<MemStageChapter> stage_;                    // that it listens to
  engine::Ref<engine::Object> touchObject_, dragObject_;  // who gets this tap, this drag
  std::optional<engine::PointerEvent> press_;  // the last that was heard of a press that isn't over
  float nowClickSpeed_ = 0;
  int32_t maxClickSpeed_ = 0, addClickSpeed_ = 0;
  std::array<int32_t, 3> subClickSpeed_{}, stepClickSpeed_{};
  float clickSpeedFireScale_ = 0, clickSpeedFireFix_ = 1;
};

}  // namespace VelGame
