// The small bar of life over or under a dragon.
#pragma once
#include "client/data/mem_dragon_map.h"
#include "engine/ui/ui_tweens.h"

namespace VelGame {

class PanelDragonMapController;

// Follows the bar before it with a short lag, so that each hit leaves a bright band for a moment.
class DragonBloodDamage : public engine::InterfacePart {
  COMPONENT(DragonBloodDamage)
 public:
  engine::Ref<engine::Image> bloodBar;
  bool isRun = true;

 protected:
  void OnEnabled() override;
  void OnLateFrame() override;

 private:
  engine::Ref<engine::Image> imageBar_;
  float from_ = 0, to_ = 0, time_ = -1;  // of the fall under way; below 0: none
};

// Appears when its dragon is hurt. An enemy's stays; one of the player's hides again after a second.
class DragonBloodBar : public engine::InterfacePart {
  COMPONENT(DragonBloodBar)
 public:
  engine::Ref<engine::Image> ImgBlood;
  engine::PictureName PlayerSpr;         // picture of ImgBlood for the player's dragons
  engine::Ref<engine::Object> bloodObj;  // all that is shown and hidden
  engine::Ref<DragonBloodDamage> damageBar;

  void init(engine::Ref<PanelDragonMapController> ctrl);  // the overlay that made it
  void SetPercent(float p);
  void showBloodBar();
  void hideBloodBar();
  void BloodBigger() { bloodObj->SetScale({2.5f, 1.5f, 1}); }  // for a boss

  void OnGameEvent(EEventType type, const GEventArg& arg);

 protected:
  void OnFrame() override;

 private:
  engine::Ref<MemDragonMap> dragon_;
  bool autoHide_ = false;
  float shownFor_ = 0;
};

}  // namespace VelGame
