// One day of the login award or of the seven-day gift.
#pragma once
#include "engine/ui/graphic.h"

namespace VelGame {

// What a dialog shows for one day. The server decides what the day really brings.
class SevenDayItemData : public engine::Asset {
  ASSET(SevenDayItemData)
 public:
  int32_t id = 0, num = 0;
};

// Template services/day_cell. Its dialog tells it all; it knows nothing of the calendar.
class DlgSevenDayAwardItem : public engine::Component {
  COMPONENT(DlgSevenDayAwardItem)
 public:
  enum class EState : int { Open, Close };

  engine::Ref<engine::Image> imageBg, imageMarkBg, itemIcon, panelBlack, imageFrame;
  std::vector<engine::PictureName> sprImageBg, sprMarkBg;  // by state
  engine::Ref<engine::Text> textItemName, textItemNum, textQuality;
  bool UseItemData = true;                     // false, and for other items: the icon stays as it is
  std::vector<engine::PictureName> itemIcons;  // gold, gems, scrolls, rare shards, legend shards

  void SetItem(int32_t itemID, int32_t itemNum);
  void ItemState(EState state);  // takes the frame away
  void SetSelected(bool isSelect);
  void InitSprite();

 private:
  std::map<int32_t, std::string> itemIDIcons_;
};

}  // namespace VelGame
