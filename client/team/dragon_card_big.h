// The big cards of super dragons.
#pragma once
#include "client/core/mem_table.h"
#include "client/team/level_up_run.h"
#include "client/ui/progress_bars.h"
#include "client/ui/touch_controller.h"

namespace VelGame {

// What every big card shows: the whole dragon with its name, camp, best star, level and power.
class BigCardFace : public engine::Component {
  COMPONENT(BigCardFace)
 public:
  engine::Ref<engine::Text> dragonName, textBattlePower;
  engine::Ref<engine::Image> imageCardBg, imageQuality, imageQualityLevel, imageCampIco, imageHead;
  std::vector<engine::PictureName> sprCardBgQuality, sprQuality, sprQualityLevel;  // by quality
  engine::Ref<engine::Object> panelStar;
  engine::Ref<UILevelProgressController> uiLevel;
  engine::Ref<TouchController> panelTouch;

  int32_t dragonID = -1, dragonPower = 0;

 protected:
  bool ShowFace(int32_t id);  // false: that is a little dragon, and the card has destroyed itself
};

// Template team/card_big: a cell of the collection. It listens to no table: its host fills it anew, listens
// to panelTouch and sets the badges.
class UIDragonCardBig : public BigCardFace {
  COMPONENT(UIDragonCardBig)
 public:
  engine::Ref<engine::Image> imageTeamMark;
  engine::Ref<engine::Image> imageUpgrade;             // the level-up button, with a TouchController
  engine::Ref<engine::Image> imageLevelUpLine;         // lit while that is held
  std::vector<engine::Ref<engine::Object>> imageLine;  // the second and the third copy, behind the card
  std::vector<engine::Ref<engine::Shine>> shinys;
  engine::Ref<engine::Object> imageEmpty;
  engine::Ref<engine::Object> canLevelUp, canAddStar, canBreak;

  void InitData(int32_t id);
  void InitEmpty(bool isEmpty);
  void UpdateDragonPower();

  void PointDown();
  void PointUp();
  bool UILevelUp();
  void ClickLevelUp() { run_.Report(); }

 protected:
  void OnStarted() override;
  void OnDisabled() override { DropPress(); }

 private:
  void DropPress();  // what was paid for is reported while the card still shows that dragon
  void EndPress();

  HoldRepeat hold_;
  LevelUpRun run_;
  engine::Tween seqLine_;
};

// Template team/card_main: one dragon, kept up to date from InitData until the card is disabled.
class UIDragonCardBigMainCard : public BigCardFace {
  COMPONENT(UIDragonCardBigMainCard)
 public:
  engine::Ref<engine::Image> imageCancel;

  void InitData(int32_t id);

 private:
  void OnPlayerEvent(EEventType type, const GEventArg& arg);
};

}  // namespace VelGame
