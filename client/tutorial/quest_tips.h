// The quest at hand, on the play scene.
#pragma once
#include "client/core/mem_table.h"
#include "client/ui/widgets.h"
#include "engine/ui/ui_tweens.h"

namespace VelGame {

// A strip at the left edge with the quest's first reward; its text unfolds to the right. A tap shows the
// whole quest or, once that is done, offers the reward. Early quests keep their text unfolded.
class UIQuestTips : public engine::Component {
  COMPONENT(UIQuestTips)
 public:
  engine::Ref<engine::Text> textQuest;
  engine::Colour questFinishColor, normalColor;
  engine::Ref<engine::Object> mainRoot, panelQuestInfo, lightObject;
  engine::Ref<UIItemGridController> itemGrid;
  engine::Ref<TouchController> panelTouch;  // grows with the text

  void InitGuidData();  // shows the step at hand
  void ShowTween();
  void CloseTips();  // folds a text that stays by itself
  engine::Routine ShowLight();

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnStarted() override;
  void OnLateFrame() override;

 private:
  void HideWhenOver();
  void OnPanelTap();
  engine::Routine IE_OfferReward();
  void AppendTextMove(bool unfolds);

  engine::Vec2 stripPlace_{0}, textPlace_{0}, touchSize_{0};  // as content has them
  engine::Sequence seq_;
};

// The banner that announces a new quest each time it is shown, and hides itself.
class UIQuestTips2 : public engine::Component {
  COMPONENT(UIQuestTips2)
 public:
  engine::Ref<engine::Object> imageText, imageIcon;
  engine::Ref<engine::Text> textQuest;

  void ShowTween();

 protected:
  void OnEnabled() override { ShowTween(); }

 private:
  engine::Sequence seq_;
};

}  // namespace VelGame
