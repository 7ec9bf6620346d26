/*
 * Runs the quest strip at the screen's edge and the banner for a new quest. InitGuidData reads the
 * current step from the shared guide data, fills the strip and hands over to ShowTween, while
 * OnLateFrame keeps the colour and a hatching count up to date. A tap picks one of two dialogs by
 * whether the quest is done. The strip's animations start from and return to places measured in
 * OnCreated, and each component holds a single sequence, which is ended before the next one is
 * built.
 */
#include "client/tutorial/quest_tips.h"

#include "client/core/game_cfg.h"
#include "client/core/lang_system.h"
#include "client/tutorial/guide_system.h"
#include "client/tutorial/quest_reward_dialogs.h"

namespace VelGame {

using engine::Vec2;

static constexpr Vec2 foldedPlace{-10, 0};

static MemGuide& Quest() { return *GuideSystem::Instance().memData; }
// The threshold step itself still keeps its text open: were the limit 10, step 10 would stay
// unfolded and step 11 would fold.
static bool FoldsByItself() { return Quest().nowGuideStepID > GameCfg::UIQuestTipsLongTimeGuideID; }
static void SetAlpha(engine::Object& object, float alpha) {
  object.Need<engine::CanvasGroup>().alpha = alpha;
}

// The counter is back at 0 once the quest is done.
static std::string HatchProgress() {
  // With a target of 5, a finished quest would read 0 of 5 from the counter, so the target is
  // printed twice: 5 of 5.
  const auto& quest = Quest();
  return TableFormat(quest.stData->tips_text(), quest.isGuideStepFish ? quest.Target() : quest.nowNum,
                     quest.Target());
}

// --- the panel ---

void UIQuestTips::OnCreated() {
  // Measured before any tween has moved them; taken later, these could be places halfway through
  // an animation.
  stripPlace_ = mainRoot->rect()->Anchored();
  textPlace_ = panelQuestInfo->rect()->Anchored();
  touchSize_ = panelTouch->object().rect()->Size();
}
void UIQuestTips::OnEnabled() {
  Quest().ListenWhileEnabled(this, &UIQuestTips::HideWhenOver, {EEventType::GetGuideStepReward});
}
void UIQuestTips::OnStarted() {
  if (Quest().GuideOver()) return object().Hide();
  OnTap(panelTouch, this, &UIQuestTips::OnPanelTap);
  // A quest that is already done when the strip starts offers its reward without a tap.
  if (Quest().isGuideStepFish) Start(IE_OfferReward());
}
void UIQuestTips::HideWhenOver() {
  if (Quest().GuideOver()) object().Hide();
}
engine::Routine UIQuestTips::IE_OfferReward() {
  // OnPanelTap looks the quest up after the wait, so it goes by the state of that moment.
  co_await engine::Seconds(3);
  OnPanelTap();
}

void UIQuestTips::InitGuidData() {
  const auto step = Quest().stData;
  if (Quest().GuideOver() || !step) return object().Hide();
  const auto reward = ItemsOfPairs(step->reward_item());
  // Only the first reward fits on the strip; a step that pays nothing hides the cell.
  SetShown(itemGrid, !reward.empty());
  if (!reward.empty()) ShowItem(itemGrid, reward[0]);
  textQuest->text = TableText(step->tips_text());
  ShowTween();
}
// The colour is all that tells a player who has closed the reward's dialog that it still waits here.
void UIQuestTips::OnLateFrame() {
  textQuest->colour = Quest().isGuideStepFish ? questFinishColor : normalColor;
  // Replaces the text from InitGuidData each frame, because the count moves on while the step
  // stays the same.
  if (Quest().IsHatchNumQuest()) textQuest->text = HatchProgress();
}

void UIQuestTips::OnPanelTap() {
  const auto step = Quest().stData;
  // One item takes two entries, so with fewer than two there is nothing to pay and no dialog
  // opens.
  if (!step || step->reward_item_size() < 2) return;
  if (Quest().isGuideStepFish) {
    if (const auto claim = OpenDlg<DlgQuestReward2>()) claim->ShowReward(*step);
  } else if (const auto details = OpenDlg<DlgQuestReward>()) {
    details->ShowReward(*step);
    details->textInfo->text = Quest().IsHatchNumQuest() ? HatchProgress() : TableText(step->reward_text());
    // The quest isn't done in this branch, so the dialog may not offer the claim.
    details->BtnAward(false);
  }
}

void UIQuestTips::ShowTween() {
  // A killed sequence can leave everything halfway, so each property it animates is put back
  // below. The strip starts its own width left of its place: at place 0 and width 200, from -200.
  seq_.Kill();
  object().Show();
  mainRoot->rect()->SetAnchored(stripPlace_ - Vec2(mainRoot->rect()->Width(), 0));
  panelQuestInfo->Hide();
  panelQuestInfo->rect()->SetAnchored(foldedPlace);
  SetAlpha(*panelQuestInfo, 0);
  panelTouch->object().rect()->SetSize(touchSize_);

  seq_ = engine::Sequence(this);
  // The strip waits until 3 s and is in place at 3.8 s, with its text unfolded at 4.3 s. A later
  // quest folds the text again from 7.3 s to 7.8 s.
  seq_.Interval(3).Append(engine::MoveAnchoredTo(mainRoot, stripPlace_, 0.8f).With(engine::Ease::outCirc));
  AppendTextMove(true);
  if (!FoldsByItself()) return;
  seq_.Interval(3);
  AppendTextMove(false);
}
void UIQuestTips::CloseTips() {
  if (FoldsByItself() || !object().IsActive()) return;
  // Jumps to the end of the opening, so that the fold starts from the unfolded text even when this
  // is called early.
  seq_.Complete();
  seq_ = engine::Sequence(this);
  seq_.Interval(0.5f);
  AppendTextMove(false);
}
// Adds to the end of seq_, which must be set up before. The panel is shown ahead of its fade in
// and hidden only after its fade out, or neither would be seen.
void UIQuestTips::AppendTextMove(bool unfolds) {
  if (unfolds) seq_.Call([this] { panelQuestInfo->Show(); });
  // The touch area reaches to the text's right end and keeps its height: text at 40 with width 260
  // gives 300. The width is read when the sequence is built, not when it plays.
  const Vec2 toTextsEnd(textPlace_.x + panelQuestInfo->rect()->Width(), touchSize_.y);
  seq_.Append(engine::Fade(panelQuestInfo, unfolds, 0.5f))
      .Join(engine::MoveAnchoredTo(panelQuestInfo, unfolds ? textPlace_ : foldedPlace, 0.25f))
      .Join(engine::SizeTo(panelTouch->object(), unfolds ? toTextsEnd : touchSize_, 0.25f));
  if (!unfolds) seq_.Call([this] { panelQuestInfo->Hide(); });
}

engine::Routine UIQuestTips::ShowLight() {
  SetShown(lightObject, true);
  co_await engine::Seconds(5);
  SetShown(lightObject, false);
}

// --- the banner ---

void UIQuestTips2::ShowTween() {
  // Runs at each showing, so it first undoes the faded end of the last one. The whole takes 2.95
  // s: icon 0.25, text 0.25, a rest of 2 and a fade of 0.45. Hiding the object at the end lets the
  // next showing start it again.
  seq_.Kill();
  SetAlpha(*imageText, 0);
  SetAlpha(*imageIcon, 1);
  imageIcon->rect()->SetAnchored({-25, 0});
  imageText->rect()->SetAnchored({-15, 0});
  seq_ = engine::Sequence(this);
  seq_.Append(engine::MoveAnchoredTo(imageIcon, Vec2(0), 0.25f))
      .Append(engine::MoveAnchoredTo(imageText, Vec2(0), 0.25f))
      .Join(engine::Fade(imageText, 1, 0.25f))
      .Interval(2)
      .Append(engine::Fade(imageText, 0, 0.45f))
      .Join(engine::Fade(imageIcon, 0, 0.45f))
      .Then(this, [this] { object().Hide(); });
}

FIELDS(UIQuestTips, textQuest, questFinishColor, normalColor, mainRoot, panelQuestInfo, lightObject, itemGrid,
       panelTouch)
FIELDS(UIQuestTips2, imageText, imageIcon, textQuest)

}  // namespace VelGame
