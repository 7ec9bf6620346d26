// Who plays, and how far he came.
#pragma once
#include "client/data/mem_player.h"
#include "client/data/mem_stage_chapter.h"
#include "client/ui/small_widgets.h"
#include "client/ui/touch_controller.h"
#include "engine/ui/ui_tweens.h"

namespace VelGame {

// The player's level, head and best stage. While the boss of a stage waits to be challenged, it also shows
// the button for that.
class PanelGamePlayTopInfo : public engine::InterfacePart {
  COMPONENT(PanelGamePlayTopInfo)
 public:
  engine::Ref<engine::Text> textPlayerLevel, textStageRecord;
  engine::Ref<PlayerHeadIcon> HeadIcon;
  engine::Ref<TouchController> touchPlayerInfo;
  engine::Ref<engine::Object> challengeBoss;  // the button and its ripples
  engine::Ref<TouchController> challengeBossBtn;
  engine::Ref<engine::Image> btnBg, btnBg2, btnBg3;  // the ripples

  void InitMemPlayer(engine::Ref<MemPlayer> memData);
  void InitMemStage(engine::Ref<MemStageChapter> memData);
  void InitHeadIcon();
  void SetStageInfo(engine::Ref<MemStageChapter> memData);
  void ShowChallengeBossBtn();
  void HiddenChallengeBossBtn() { challengeBoss->Hide(); }

 protected:
  void OnStarted() override;

 private:
  void OnPlayerEvent(EEventType type, const GEventArg& arg);
  void OnStageEvent(EEventType type, const GEventArg& arg);
  void OnChallengeBoss();

  engine::Ref<MemPlayer> memPlayer_;
  engine::Ref<MemStageChapter> memStage_;
  bool ripples_ = false;
};

}  // namespace VelGame
