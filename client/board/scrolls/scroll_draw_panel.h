// Where scrolls are drawn.
#pragma once
#include "client/core/mem_table.h"
#include "client/ui/widgets.h"
#include "engine/ui/ui_tweens.h"

namespace VelGame {

// Template scrolls/draw_panel, in the shop and above the list of scrolls: the three draws, the draw power and
// the time until the next free draw. It asks the server whenever it is shown, and never takes a price itself.
class ScrollDrawPanel : public engine::Component {
  COMPONENT(ScrollDrawPanel)
 public:
  engine::Ref<engine::Object> Draw1TimeBtn, Draw10TimeBtn, PointBtn, PointProgramBar, offImageObj;
  engine::Ref<engine::Object> listBtn;  // leads from the shop to the player's scrolls
  engine::Ref<engine::Image> Draw1TimeBtnImage, Draw10TimeBtnImage;
  engine::Ref<engine::Text> Draw1TimeBtnText, Draw10TimeBtnText, FreeTimeStr, FreeTime, PointText,
      PointInfoText;
  bool presentsLittleDragons = true;  // of ten draws; the super dragons are always shown one by one

  int32_t FreeNum = 0;      // free draws, as last told; kept while it is hidden
  bool isInitOver = false;  // the server has told what the player holds:
  int32_t scrollNum = 0;    // scrolls of so many dragons
  engine::Event<const Msg::GetPlayerScrollsResponse&> listed;

  void Init();
  engine::Routine GetScorlls();
  void SetBtnInfo();
  void InitPowerData();
  void DrawOneScrollEvent();
  void DrawTenScrollEvent();
  void DrawOneScrollUsePowerEvent();
  void ExecItem(const google::protobuf::RepeatedPtrField<Msg::ItemExecRet>& itemRet);
  bool CheckMSRedPoint() const;  // something can be drawn or begun without gems; also while it is hidden

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;

 private:
  void PresentEach(const google::protobuf::RepeatedPtrField<Msg::ItemEntity>& scrolls);
  void PresentTen(const google::protobuf::RepeatedPtrField<Msg::ItemEntity>& scrolls);
  void AfterDraw();

  double freeAt_ = 0;  // Unix seconds of the next free draw
  int32_t pause_ = 0;  // seconds after which it asks again for a free draw that is late
  bool isShowTime_ = false, canGetScrollOne_ = false, canGetScrollTen_ = false, canGetScrollUsePower_ = false;
  engine::Running asking_;
  engine::Sequence seq_;
};

void CloseShopOfDraws();  // it lies in front of the dialogs of scrolls

}  // namespace VelGame
