// Rows in which a dragon is levelled up for gold. No list of the game holds them at present.
#pragma once
#include "client/core/mem_table.h"
#include "client/team/level_up_run.h"
#include "client/ui/progress_bars.h"
#include "engine/ui/controls.h"

namespace VelGame {

// Template team/little_row: a little dragon, whose button may be held.
class UIDlgTeamInfoItem1 : public engine::Component {
  COMPONENT(UIDlgTeamInfoItem1)
 public:
  engine::Ref<engine::Image> imageHead, imageQuality, imageGold;
  engine::Ref<engine::Image> btnUpgrade;  // with a TouchController
  engine::Ref<engine::Text> textName, textGold, textBattlePower;
  engine::Ref<UILevelProgressController> uiLevel;
  engine::Ref<engine::Object> panelGold, panelMaxLevel;

  void InitData(int32_t id);  // destroys the row when the player has no such dragon
  void UpdateDragonPower();

  void PointDown();
  void PointUp();
  bool UILevelUp();
  void ClickLevelUp();

 protected:
  void OnStarted() override;
  void OnEnabled() override;
  void OnDisabled() override { DropPress(); }

 private:
  void DropPress();
  void OnPlayerEvent(EEventType type, const GEventArg& arg);

  HoldRepeat hold_;
  LevelUpRun run_;
};

enum class ETeamListBaseIndex { NameLevel, Exp, BattleNum, Cost, Count };
enum class ETeamListMoreIndex { BaseDPS, CritChange, CritDamage, DefP, TypeDamage, Hp, Def, Immunity };

// Template team/figures_row: all numbers of a dragon as plain texts. Each tap buys a third of a level.
class PanelTeamListItemController : public engine::Component {
  COMPONENT(PanelTeamListItemController)
 public:
  std::vector<engine::Ref<engine::Text>> textBaseList, textMoreList;  // in the order of the two enumerations
  engine::Ref<engine::Button> btnLeveUp;

  void InitID(int32_t id, int32_t level);
  void InitLevelData(int32_t level);
  void ClickLevelUp();

 protected:
  void OnStarted() override;

 private:
  int32_t dragonID_ = -1;
};

}  // namespace VelGame
