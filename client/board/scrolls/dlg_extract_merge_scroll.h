// The scrolls that the player owns.
#pragma once
#include "client/team/dragon_card_small.h"
#include "client/ui/dialog.h"

namespace VelGame {

class ScrollDrawPanel;

// Template scrolls/cell: the scrolls of one dragon, or an empty place. A tap unrolls the scroll.
class ExtractMergeScrollItem : public engine::Component {
  COMPONENT(ExtractMergeScrollItem)
 public:
  engine::Ref<engine::Object> empytText, filled, viewBtnTouch, activedBtnTouch, activePro;
  engine::Ref<UIDragonCardSmall> card;
  engine::Ref<engine::Text> DragonNameText, ScrollNum, activeBtnText;
  int32_t dragonId = -1;

  void SetView(int32_t id, int32_t star, int32_t count);  // a count below 0: empty
  void SetIsActive(int32_t collected, int32_t total);
  void ShowShiny(bool isShow) { card->ShowShiny(isShow); }

 protected:
  void OnCreated() override;

 private:
  void Unroll();
};

// Lists the player's scrolls, best first, below the panel that draws them.
class DlgExtractMergeScroll : public Dialog {
  COMPONENT(DlgExtractMergeScroll)
 public:
  static constexpr std::string_view DlgName = "DlgExtractMergeScroll";
  engine::Ref<ScrollDrawPanel> drawPanel;
  engine::Ref<engine::Object> scrollviewContent, scrollviewBar, scrollviewItem;

  void SetListviewData(const google::protobuf::RepeatedPtrField<Msg::ItemEntity>& entries);
  static std::vector<Msg::ItemEntity> SetScrollSrot(const std::vector<Msg::ItemEntity>& entries);  // by camp

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace VelGame
