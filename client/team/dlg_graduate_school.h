// The graduate school, where coins buy lasting improvements.
#pragma once
#include <map>

#include "client/ui/dialog.h"
#include "client/ui/progress_bars.h"

namespace VelGame {

class DlgGraduateSchool;

// Template team/lesson: one item with its level, its value now and next, and the price. Level, lock and coins
// change only when the server has agreed.
class GraduateSchoolItem : public engine::Component {
  COMPONENT(GraduateSchoolItem)
 public:
  engine::Ref<UILevelProgressController> progressController;
  engine::Ref<engine::Text> titleText, levelText, coinText, popWindowTxt;
  engine::Ref<engine::Object> upgradeView, maxLevelView, coinView, lockImg, lockPopWindow;
  engine::Ref<engine::Image> upgradeBtn, uiBlinkImg, imageIcon;
  engine::Ref<TouchController> lockImgTouch;
  std::vector<engine::PictureName> icons;  // by item

  int32_t graduateItemId = 0, currLv = 0, costCoin = 0;
  bool isLock = true;

  static bool CanUpdate(int32_t id, int32_t level, bool locked);

  void InitView(engine::Ref<DlgGraduateSchool> school, int32_t id, int32_t level, bool locked);
  void UpdateView(int32_t level);  // after a level was bought
  void UpdateCoinAndLockInfo();    // asks for the unlock when that is due
  void ClickListener();

  // What a new level and an unlock do to the game. They take the item, since a reply may outlive its row.
  static void UpdatePlayerRes(int32_t id, int32_t newLevel);
  static void LockGraduateItem(int32_t id);

 protected:
  void OnStarted() override;

 private:
  void SetChangeView();
  void ShowPrice();  // grey while the player can't pay it
  void SetLockView();
  void ShowUpdateEffect();
  void ShowPopInfo();  // what the lock waits for: for a second, and as long as the lock is held
  engine::Routine IE_AutoShowPopInfo();

  engine::Ref<DlgGraduateSchool> graduateSchool_;
  engine::Sequence seq_;
  engine::Running ieShowPopInfo_;
  bool isLockHeld_ = false;
};

// Lists the items that the table doesn't hide, and counts the levels bought, by which further ones unlock.
class DlgGraduateSchool : public Dialog {
  COMPONENT(DlgGraduateSchool)
 public:
  static constexpr std::string_view DlgName = "DlgGraduateSchool";
  engine::Ref<engine::Object> graduateSchoolItem, content;

  int32_t updateCount = 0;
  std::map<int32_t, engine::Ref<GraduateSchoolItem>> itemDic;

  static bool IfItemCanUpdate();
  void InitView();
  void UpdateItemsLockInfo();

 protected:
  void OnEnabled() override { InitView(); }
  void OnDisabled() override;
};

}  // namespace VelGame
