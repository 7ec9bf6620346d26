// The main menu of the play scene.
#pragma once
#include "client/data/mem_player.h"
#include "client/data/scene_hooks.h"
#include "client/ui/pages.h"
#include "engine/ui/ui_tweens.h"

namespace VelGame {

class MemGamePlay;

// A button that opens a panel of buttons, each of which opens a dialog. Those whose function the player has
// not unlocked are hidden. Listens to the player's table and puts a red point on every button behind which
// there is something to take or to do.
class PanelGamePlayMenuController : public engine::InterfacePart {
  COMPONENT(PanelGamePlayMenuController)
 public:
  using Item = engine::Ref<MenuItemController>;

  std::vector<std::string> btnImages;         // of the menu button: 0 while it is open, 1 while closed
  engine::Ref<engine::Object> menuObjects;    // the buttons' parent
  engine::Ref<engine::Object> imageMenuBg;    // behind them; a tap on it closes the menu
  Item btnMenu, btnMenu2;                     // the second one lies on the drawer of board cards
  engine::Ref<engine::Object> btnMenu2Click;  // where that one is touched
  Item teamMenuItem, backMenuItem, addStarMenuItem, setupMenuItem, addRankingItem, addMailItem, graduateItem,
      addAchievementMenuItem, addMergeScroll, challengeTower, sevenDay, addDailyTask, iapShop, drawMSMenuItem,
      shopMenuItem, arenaMenuItem;
  std::string openMenuAudioClip;

  void OpenMenu();  // or closes it when it is open
  void CloseMenu();
  void CloseMenuAndOpenDlg(const std::string& dlgName);
  bool IsOpen() const { return isOpen_; }
  // Buttons with a red point; while there is any, the menu buttons have one, too.
  int32_t MarkItemCount() const;
  void InitLockState();  // after a function was unlocked
  void RemoveButtonTag(Item item) { item->HideCircleTag(); }
  void GameDataEvent(EEventType type, const GEventArg& arg);

  void PlayTween();  // how it opens
  void CloseTween();
  engine::Routine IE_PlayTween();  // opens once the drawer has closed

  void CheckAllRedPoint();  // over three frames
  void CheckGraduateSchoolUpdatePoint();
  void CheckDragonUpdatePoint();
  void CheckDragonShardPoint();
  void CheckMSUpdatePoint();
  void AddMSUpdatePoint();
  void CheckMailUpdatePoint();
  void CheckDailyQuestUpdatePoint();
  void CheckAchievementUpdatePoint();
  // Any of the player's super dragons is enough. en: the one to look at first; may be none.
  void CheckDragonAddStarPoint(DragonEntityPtr en);
  void CheckIAPShopUpdatePoint();

 protected:
  void OnStarted() override;

 private:
  struct Entry;
  static const std::vector<Entry>& Entries();
  engine::Routine IE_CheckAllRedPoint();
  void MarkMenuButtons();

  bool isOpen_ = false;
  engine::Sequence seq_;
  engine::Vec3 backdropScale_{1};  // what the opening grows it to
  engine::Running co_checkRedPoint_;
};

// A group of buttons in the menu. Goes away with its last button.
class PanelGamePlayMenuItemController : public engine::InterfacePart {
  COMPONENT(PanelGamePlayMenuItemController)
 public:
  engine::Ref<engine::Object> items;
  void InitShowData();
};

// Two rows of marks: how many little and super dragons stand on the stage, and how many there may be.
class PanelGamePlayBottomInfo : public engine::InterfacePart {
  COMPONENT(PanelGamePlayBottomInfo)
 public:
  engine::Ref<engine::Object> smallDragonIndicator, superDragonIndicator;
  std::string smallDragonIndicatorBg, samllDragonIndicatorIco, superDragonIndicatorBg,
      superDragonIndicatorIco;  // pictures of an empty and of a filled mark

  void InitMemPlayer(engine::Ref<MemPlayer> memPlayer, engine::Ref<MemGamePlay> memGamePlay);
  void OnGameEvent(EEventType type, const GEventArg& arg);
  void AddDragonCount(int32_t id) { Count(id, 1); }
  void ReduceDragonCount(int32_t id) { Count(id, -1); }

 private:
  void Count(int32_t id, int32_t change);
  void BuildRow(engine::Object& row, int32_t maximum);
  void ShowCounts();

  engine::Ref<MemPlayer> memPlayer_;
  int32_t smallDragonCount_ = 0, superDragonCount_ = 0;
};

}  // namespace VelGame
