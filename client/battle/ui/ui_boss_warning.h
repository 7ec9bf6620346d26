// What announces a boss, and his bar of life.
#pragma once
#include "client/data/mem_dragon_map.h"
#include "client/data/mem_stage_chapter.h"
#include "engine/sound/sound.h"
#include "engine/ui/ui_tweens.h"

namespace VelGame {

// Lies over the board for four seconds before a boss comes. Its end starts the boss stage. Inactive
// otherwise.
class UIBossWarning : public engine::InterfacePart {
  COMPONENT(UIBossWarning)
 public:
  std::vector<engine::Ref<engine::RawImage>> imageLine;  // two stripes that run against each other
  engine::NameOf<engine::SoundKind> showClip;
  std::vector<engine::Ref<engine::Text>> texts;  // they pulse

  void Open(engine::Ref<MemStageChapter> stage);  // does nothing while it is shown

 protected:
  void OnStarted() override;
  void OnFrame() override;
};

// The large bar of one boss, which empties from both ends. Inactive until SetCurrBoss, which no stage calls
// so far: bosses carry a bar of their own like everybody.
class UIBossBloodProgressbarController : public engine::InterfacePart {
  COMPONENT(UIBossBloodProgressbarController)
 public:
  engine::Ref<engine::Image> mProgressBarLeft, mProgressBarRight;

  void SetCurrBoss(engine::Ref<MemDragonMap> boss);
  void ResetProgress();
  void SetProgress(float amount);  // a value under way gives way to the new one
  void ShowBloodProgressBar() { object().Show(); }
  void HideBloodProgressBar() { object().Hide(); }

 protected:
  void OnEnabled() override;

 private:
  void OnStageEvent(EEventType type, const GEventArg& arg);
  void OnBossEvent(EEventType type, const GEventArg& arg);

  engine::Ref<MemDragonMap> bossDragonMap_;
  engine::Ref<MemStageChapter> stage_;  // the one it listens to
  engine::Tween left_, right_;
};

}  // namespace VelGame
