/*
 * Fills dialogs with the reward of a guide step and claims it through the player's guide record.
 * Old rows are cleared before new ones are added, so a dialog can be used again for another step.
 * The quest dialog turns every way of closing it into a claim while the award can be taken. The
 * reward dialog hides itself once it has no rows.
 */
#include "client/tutorial/quest_reward_dialogs.h"

#include "client/board/scene/game_play_scene.h"
#include "client/core/lang_system.h"
#include "client/tutorial/guide_system.h"
#include "client/tutorial/quest_tips.h"
#include "client/tutorial/side_effects.h"

namespace VelGame {

void QuestRewardDialog::ClearItem() {
  // Runs while the old rows still exist.
  BeforeClear();
  ClearRows(panelReward);
}
void QuestRewardDialog::AddCell(const ShownItem& item) { ShowItem(AddRow(panelReward, itemGrid), item); }
void QuestRewardDialog::ShowReward(const Config::guide_step::Record& step) {
  ClearItem();
  for (const auto& item : ItemsOfPairs(step.reward_item())) AddCell(item);
}

void QuestRewardDialog::Claim() {
  auto& quest = *GuideSystem::Instance().memData;
  if (!quest.isGuideStepFish) return object().Hide();  // the tutorial has moved on, to a goal that isn't met
  // The dialog stays until GetReward calls back; the callback holds a reference to the object, not
  // to this component.
  quest.GetReward([dialog = engine::Ref<engine::Object>(object())] { SetShown(dialog, false); });
}

// --- the quest ---

void DlgQuestReward::OnCreated() {
  // Place and colour are noted at creation, so that each enabling can restore them after they were
  // changed.
  beginPos_ = object().WorldPosition();
  oldBgColor_ = object().Need<engine::Image>().colour;
  for (auto& button : btnReward) OnTap(button, this, &DlgQuestReward::CloseDlg);
  OnTap(imageClose, this, &DlgQuestReward::CloseDlg);
  OnTap(object(), this, &DlgQuestReward::CloseDlg);
}
void DlgQuestReward::OnEnabled() {
  if (isPlayShowTween) {
    object().Need<engine::Image>().colour = oldBgColor_;
    mainObject->SetWorldPosition(beginPos_);
  }
  GuideAutoMergeStop::PauseWhileEnabled(*this);
}

void DlgQuestReward::BtnAward(bool isCanUse) {
  isCanGetAward = isCanUse;
  // The list needs two buttons, first the one for claiming and then the other; at() throws if one
  // is lacking.
  btnReward.at(0)->SetActive(isCanUse);
  btnReward.at(1)->SetActive(!isCanUse);
}
void DlgQuestReward::CloseDlg() {
  if (isCanGetAward) return Claim();
  object().Hide();
  if (const auto tips = GamePlayScene::Instance->uiQuestTips) tips->CloseTips();
}

// --- the reward ---

void DlgQuestReward2::ShowReward(const Config::guide_step::Record& step) {
  QuestRewardDialog::ShowReward(step);
  // The target is the second parameter: {5, 3} gives 3, and a shorter list gives 0.
  const int32_t target = step.guaid_param_size() > 1 ? step.guaid_param(1) : 0;
  textQuest->text = step.guaid_type() == Msg::Quest ? TableFormat(step.tips_text(), target, target) : "";
}
void DlgQuestReward2::OnEnabled() {
  // A fade still running from an earlier showing would work against the new one, which waits half
  // a second at alpha 0.
  fade_.Kill();
  imageIcon->SetAlpha(0);
  fade_ = engine::Fade(imageIcon, 1, 0.5f).After(0.5f);
}
// An opening that waited for an idle board may come after the reward was taken through the quest panel.
void DlgQuestReward2::OnLateFrame() {
  // A step without reward items leaves no rows either, so the dialog hides for it too.
  if (panelReward->ChildCount() == 0) object().Hide();
}

FIELDS(QuestRewardDialog, panelReward, itemGrid)
FIELDS(DlgQuestReward, mainObject, imageClose, textInfo, btnReward, isPlayShowTween)
FIELDS(DlgQuestReward2, getAward, imageIcon, textQuest)

}  // namespace VelGame
