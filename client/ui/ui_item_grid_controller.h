// The cell that shows one item wherever items are shown.
#pragma once
#include "client/data/mem_item.h"
#include "engine/ui/graphic.h"

namespace VelGame {

// Icon, count and name of an item, and the marks of its type. Follows the item until that is gone, and goes
// with it.
class UIItemGridController : public engine::Component {
  COMPONENT(UIItemGridController)
 public:
  // Which parts of a cell are to be seen, for one type of item.
  class GridShowInfo : public engine::Asset {
    ASSET(GridShowInfo)
   public:
    Msg::EItemType itemType = Msg::Gold;
    bool isShowBg = true, isShowNum = true, isShowName = true;
  };

  engine::Ref<engine::Image> imageIco, imageBg, imageTime, imageShard;
  engine::Ref<engine::Text> textNum, textName, textTime;
  engine::Ref<engine::Object> lightObject;
  std::vector<engine::Ref<engine::Shine>> uiShinys;
  std::vector<GridShowInfo> showInfos;
  bool isUseGlobalShow = false;  // for types that have no entry of their own
  GridShowInfo globalShow;
  int32_t itemID = 0;            // of what it shows
  std::string strName, strInfo;  // of the bubble that explains it

  void InitData(engine::Ref<MemItem> memData);
  void InitItemType(const MemItem& item);
  void InitShowInfo(const MemItem& item);
  const GridShowInfo* GetShowInfo(int32_t itemType) const;  // none: that type has no entry of its own
  void ShowTween(float delayTime);                          // it pops up

 private:
  void OnGameEvent(EEventType type, const GEventArg& arg);
  void ShowAsDragon(int32_t dragonID);
  void Glow(bool on);
};

}  // namespace VelGame
