// The floors of the challenge tower.
#pragma once
#include "client/ui/dialog.h"

namespace VelGame {

// One floor in the list. Rows are used again, so InitData sets every part.
class ChallengeTowerItem : public engine::Component {
  COMPONENT(ChallengeTowerItem)
 public:
  engine::Ref<engine::Text> levelTxt, levelTxtKey;
  std::vector<engine::Colour> levelColorList;  // passed, not yet
  engine::Ref<engine::Image> bgImg;
  std::vector<engine::PictureName> bgList;           // current, passed, higher
  std::vector<engine::Ref<engine::Object>> btnList;  // current, higher, passed
  engine::Ref<engine::Object> goBtn;
  engine::Ref<engine::CanvasGroup> itemsCG;
  // The way up: where it begins, a piece of it, and what of each has been climbed.
  engine::Ref<engine::Object> linkProgressStart, linkProgressCenter;
  engine::Ref<engine::Object> linkProgressStartInside, linkProgressCenterInside;
  std::vector<engine::Ref<engine::Object>> itemList;
  std::vector<engine::Ref<engine::Text>> itemCountList;

  void InitData(int32_t level);
  void GoBtnClickListener(int32_t level);
};

// All floors, the highest first, below the three best players. In the tower's own scene every fight ends
// here, and closing it leads back to the board.
class DlgChallengeTower : public Dialog {
  COMPONENT(DlgChallengeTower)
 public:
  static constexpr std::string_view DlgName = "DlgChallengeTower";
  std::vector<engine::Ref<engine::Text>> topThreeUserName, topThreeLevel;
  engine::Ref<engine::Object> scrollviewContent;
  engine::Ref<ChallengeTowerItem> challengeTowerItem;
  engine::Ref<engine::ScrollList> turScrollList;
  int32_t forceUpdateIdx = -1;  // the floor around which the next opening draws anew

  void Init();
  engine::Routine InitList();
  void OnItemRender(engine::Object& row, int32_t level, bool isRefresh);
  void AddForceUpdateIdx(int32_t id) { forceUpdateIdx = id; }
  void GetTopThreePlayerInfo();
  void CloseDlg();

  // For developers.
  void GetTopPlayerInfo();  // into the log
  void updateListPosition();

 protected:
  void OnCreated() override;
  void OnEnabled() override { Init(); }
  void OnStarted() override;
};

}  // namespace VelGame
