// What the dragons have gathered while time passed.
#pragma once
#include "client/ui/dialog.h"

namespace VelGame {

// Shows the idle-reward box as the server has it. However the dialog is left, its contents are claimed.
class DlgSaveRewardBox : public Dialog {
  COMPONENT(DlgSaveRewardBox)
 public:
  static constexpr std::string_view DlgName = "DlgSaveRewardBox";
  engine::Ref<engine::Text> textTime, textDragonLvExpNum;
  std::vector<engine::Ref<engine::Text>> textStageNum;  // from, to
  engine::Ref<engine::Object> content, itemGrid;        // parent and template of the cells
  engine::Ref<engine::Object> emptyNote;
  engine::Ref<TouchController> btnReward;
  std::string openAudioClip;
  std::optional<Msg::SaveRewardBox> res;  // what is shown

  void InitData();
  void ClearData();
  void LateUpdateTime();
  void LateUpdateStageNum();
  void InitOfflineRewardTween();  // tells how the player fared while away
  void OnReward();
  static void TakeBox(const Msg::ReceiveSRBoxResponse& reply);  // the grant of a claim
  static int32_t GetShowLootNum(int32_t nowNum) { return nowNum <= 10000 ? 5 : nowNum <= 100000 ? 20 : 25; }

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Fly(const Msg::ItemExecRet& result);
  std::vector<engine::Ref<UIItemGridController>> uiItemGrid_;
};

}  // namespace VelGame
