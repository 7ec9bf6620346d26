// The last seconds of a fight.
#pragma once
#include "client/core/mem_table.h"
#include "engine/ui/ui_tweens.h"

namespace VelGame {

// Lets each of the last seconds of the running stage, or of a fight in the tower or the arena, pop up once.
class PanelStageCDController : public engine::InterfacePart {
  COMPONENT(PanelStageCDController)
 public:
  engine::Ref<engine::Text> textNum;  // carries a CanvasGroup

  void ShowTime(bool isShow, int32_t seconds);  // it goes by itself, whatever isShow says

 protected:
  void OnStarted() override;

 private:
  void OnGameEvent(EEventType type, const GEventArg& arg);

  engine::Ref<MemTableBase> table_;  // that it listens to
  int32_t nowNum_ = -1;              // shown last
  engine::Sequence tweenNum_;
};

}  // namespace VelGame
