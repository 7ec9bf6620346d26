// What a quest pays.
#pragma once
#include "client/config/cfg_mgr.h"
#include "client/ui/dialog.h"

namespace VelGame {

// What both dialogs have in common: cells, which whoever opens them fills, and which go when they close. Both
// close without a sound, by hiding.
class QuestRewardDialog : public Dialog {
  COMPONENT(QuestRewardDialog)
 public:
  engine::Ref<engine::Object> panelReward, itemGrid;  // the cells' parent and their pattern

  void ClearItem();
  void CreateItem(int32_t id, int32_t num) { AddCell({id, num}); }
  void CreateItem(const Msg::ItemExecRet& itemRet) { AddCell(itemRet); }
  virtual void ShowReward(const Config::guide_step::Record& step);

 protected:
  void OnDisabled() override { ClearItem(); }
  void Claim();  // it stays open until the reward is there
  virtual void BeforeClear() {}

 private:
  void AddCell(const ShownItem& item);
};

// Tells what the quest asks for and what it will pay.
class DlgQuestReward : public QuestRewardDialog {
  COMPONENT(DlgQuestReward)
 public:
  static constexpr std::string_view DlgName = "DlgQuestReward";
  engine::Ref<engine::Object> mainObject, imageClose;
  engine::Ref<engine::Text> textInfo;
  std::vector<engine::Ref<engine::Object>> btnReward;  // 0 claims, 1 only closes
  bool isPlayShowTween = true;                         // each opening undoes what an animation has left
  bool isCanGetAward = false;

  void BtnAward(bool isCanUse);
  void CloseDlg();  // claims first, if it can

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void BeforeClear() override { engine::Log::Info("清除奖励"); }

 private:
  engine::Vec3 beginPos_{0};
  engine::Colour oldBgColor_;
};

// Hands over the reward of a quest that is done.
class DlgQuestReward2 : public QuestRewardDialog {
  COMPONENT(DlgQuestReward2)
 public:
  static constexpr std::string_view DlgName = "DlgQuestReward2";
  engine::Ref<engine::Object> getAward;
  engine::Ref<engine::Image> imageIcon;
  engine::Ref<engine::Text> textQuest;

  void ShowReward(const Config::guide_step::Record& step) override;  // and names the quest

 protected:
  void OnCreated() override { OnTap(getAward, this, &DlgQuestReward2::Claim); }
  void OnEnabled() override;
  void OnLateFrame() override;

 private:
  engine::Tween fade_;
};

}  // namespace VelGame
