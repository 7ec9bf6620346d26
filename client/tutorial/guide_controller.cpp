/*
 * Runs the tutorial from events: a step that begins shows either a quest banner or a lesson's
 * mask, and a finished one is reported to the server and may open a reward dialog. Both wait in
 * routines, frame by frame, until the board and the dialogs leave room. co_InitGuide_ holds the
 * start that is pending and co_award_ the reward, so a newer one replaces the older.
 * TouchController::isCanTouch is shared by the whole game, and each path that switches it off has
 * to see that it comes on again.
 */
#include "client/tutorial/guide_controller.h"

#include "client/board/drawer/ui_merge_view.h"
#include "client/board/hud/panel_game_play_menu_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/data/mem_game_define.h"
#include "client/data/mem_stage_chapter.h"
#include "client/net/requests.h"
#include "client/shop/purchase_gifts.h"
#include "client/stages/stage_result_dialogs.h"
#include "client/tutorial/guide_mask_data_controller.h"
#include "client/tutorial/guide_merge_dragon.h"
#include "client/tutorial/guide_start.h"
#include "client/tutorial/guide_system.h"
#include "client/tutorial/quest_reward_dialogs.h"
#include "client/tutorial/quest_tips.h"
#include "client/ui/ui_system.h"

namespace VelGame {

static constexpr size_t giftShopLesson = 35;  // the first gift is offered after it

static void LogStep(const std::string& what, int32_t id) { engine::Log::Info(what + std::to_string(id)); }

void GuideController::Init() { sevenDayGuideStageNum = GameCfg::memDefine->GetSevenDayGuideStageNum(); }

void GuideController::OnEnabled() {
  // The steps are listened to only while some are left; the player's events are needed in either
  // case.
  if (auto& tutorial = GuideSystem::Instance(); tutorial.IsGuideStep())
    tutorial.memData->ListenWhileEnabled(this, &GuideController::OnGameGuideEvent);
  Player().ListenWhileEnabled(this, &GuideController::OnGameDataEvent);
}
void GuideController::OnStarted() {
  // A shorter list, an empty entry or a mask without the script simply leaves the offer out.
  const Mask lesson = giftShopLesson < guideMaskList.size() ? guideMaskList[giftShopLesson] : nullptr;
  const Mask first = lesson ? lesson->Child(0) : nullptr;
  if (const auto mask = first ? first->Find<GuideMaskDataController>() : nullptr)
    mask->myGuideOver.Add(this,
                          [] { UISystem::Instance().panelDlg->ToOpenDlg(DlgIAPFirstGift::DlgName, 0); });
}
void GuideController::OnDisabled() {
  // A reward may still be on its way with touch switched off. The flag is static and outlives this
  // component, so it is restored here.
  if (co_award_) TouchController::isCanTouch = true;
}

// --- is there room? ---

bool GuideController::HasGuideActive() const {
  const auto anyShown = [](const auto& masks) {
    // Entries without a mask count as not shown.
    return std::ranges::any_of(masks, [](auto& mask) { return mask && mask->IsActive(); });
  };
  return anyShown(guideMaskList) || anyShown(guideMergeScrollList1) || anyShown(guideMergeScrollList2) ||
         anyShown(std::array{guideBossBtn, guideReturn, guideFail, guideAddStar});
}

bool GuideController::HasDialog() const {
  const auto panel = UISystem::Instance().panelDlg;
  if (!panel) return false;
  // This query has a side effect: it hides the failure dialog. The waiting routines ask again each
  // frame, so it is hidden again if it reappears meanwhile.
  if (const auto failure = panel->GetDlg(DlgFailureStage::DlgName)) failure->object().Hide();
  return !panel->GetOpenDlgArr({DlgNewRecord::DlgName, DlgPassStage::DlgName}).empty();
}

bool GuideController::CanBeginGuide() const {
  const auto scene = GamePlayScene::Instance;
  const auto stage = MemStageChapter::running;
  // Stage numbers 9, 19, 29 and so on hold a guide back, as 19 + 1 is divisible by 10. Without a
  // running stage that test is skipped.
  if (scene->Dragon->EnterDragonNum > 0 || (stage && (stage->StageNum + 1) % 10 == 0)) return false;
  return !HasDialog() && !scene->IsBoardBusy() && !HasGuideActive();
}
// Looser than CanBeginGuide: a visible mask or the stage number does not delay a reward.
bool GuideController::CanShowAward() const { return !GamePlayScene::Instance->IsBoardBusy() && !HasDialog(); }

// --- the numbered steps ---

void GuideController::OnGameGuideEvent(EEventType type, const GEventArg& arg) {
  // Slot 0 carries a guide or a text, depending on the event, so each branch below tests the
  // pointers that it uses.
  const auto* steps = arg.Get<engine::Ref<MemGuide>>(0);
  const auto* reply = arg.Get<std::shared_ptr<Msg::GetGuideRewardResponse>>(1);
  const auto* text = arg.Get<std::string>(0);
  if (type == EEventType::BeginGuide && steps) InitGuide(*steps);
  if (type == EEventType::FinishGuideStep && steps) OnStepFinished(*steps);
  if (type == EEventType::GetGuideStepReward && steps && reply) (*steps)->NextGuide(reply->get());
  if (type == EEventType::GetGuideStepRewardFail && text) UISystem::Instance().ShowAlterText(*text);
  if (type == EEventType::GuideReturn) StartReturnGuide();
  if (type == EEventType::AllGuideOver) {
    GuideSystem::Instance().memData->RmListener(this, &GuideController::OnGameGuideEvent);
    // A start that still waits for room would otherwise show its mask or banner after the tutorial
    // has ended.
    co_InitGuide_.Stop();
    ClearState();
  }
}

void GuideController::InitGuide(engine::Ref<MemGuide> memData) {
  // The earlier step may still be waiting for its turn; it must not show up on top of the new one.
  co_InitGuide_.Stop();
  LogStep("启动引导：", memData->nowGuideStepID);
  ClearState();
  // Without step data the type is -1, which is neither of the two kinds, so such a step ends after
  // the cleanup.
  const int32_t type = memData->stData ? memData->stData->guaid_type() : -1;
  if (type != Msg::Quest && type != Msg::Force) return LogStep("启动结束：", memData->nowGuideStepID);
  // A lesson that is skipped has begun the next step before this returns: that one's handle must stay.
  if (const auto start = Start(type == Msg::Quest ? IE_StartQuest(memData) : IE_StartLesson(memData)))
    co_InitGuide_ = start;
}

void GuideController::ClearState() {
  for (auto& mask : guideMaskList) SetShown(mask, false);
  SetShown(questTips, false);
  CloseMenu();
}

engine::Routine GuideController::IE_StartQuest(engine::Ref<MemGuide> memData) {
  // Kept for the log, because the guide may have moved on to another step during the waits below.
  const int32_t id = memData->nowGuideStepID;
  while (!CanBeginGuide()) co_await engine::NextFrame();
  questTips->object().Show();
  questTips->InitGuidData();
  questTips2->textQuest->text = TableText(memData->stData->reward_text());
  questTips2->object().Hide();  // the banner of the quest before may still be there
  questTips2->object().Show();
  co_await engine::Seconds(5);
  // The step is read afresh after the five seconds; past the last one there is nothing left to
  // check.
  if (memData->nowGuideStepID <= MemGuide::GuideMaxStep()) memData->CheckGuideState();
  LogStep("启动结束：", id);
}

engine::Routine GuideController::IE_StartLesson(engine::Ref<MemGuide> memData) {
  const auto step = memData->stData;
  // The first parameter is the index of the mask. A missing one becomes the list's size and a
  // negative one a huge number, so both end at the range check below.
  const size_t index = step->guaid_param().empty() ? guideMaskList.size() : size_t(step->guaid_param(0));
  if (index >= guideMaskList.size() || !guideMaskList[index]) co_return;
  const Mask mask = guideMaskList[index];
  const auto condition = mask->Find<GuideStartController>();
  // A mask with its own start condition is bound by that and by other visible guides alone; the
  // general rules on stage, dialogs and board apply to masks that have none.
  while (condition ? HasGuideActive() || !condition->CanStart() : !CanBeginGuide())
    co_await engine::NextFrame();
  SetShown(questTips, false);
  ShowMask(mask);
  LogStep("启动结束：", step->id());
}

void GuideController::ShowMask(Mask mask) {
  SetShown(mask, true);
  const auto scene = GamePlayScene::Instance;
  if (scene->uiMergeView) {
    scene->uiMergeView->CheckFingerImage(false);
    scene->uiMergeView->CheckFingerImage(true);
  }
  if (scene->guideMergeDragon) scene->guideMergeDragon->ClearGuide();
}

void GuideController::OnStepFinished(engine::Ref<MemGuide> memData) {
  Msg::FinishGuide finished;
  finished.set_guidestepid(memData->nowGuideStepID);
  Notify(finished);
  // Fewer than two reward entries count as no reward: the step is still reported, but no dialog
  // follows.
  const bool hasReward = memData->stData && memData->stData->reward_item_size() >= 2;
  // Set in both cases: when there is no reward this also frees the touch that an earlier reward,
  // stopped on the next line, may have left off.
  TouchController::isCanTouch = !hasReward;
  co_award_.Stop();  // a goal may be met again while its reward waits
  if (hasReward) co_award_ = Start(ShowQuestAward(memData));
}

engine::Routine GuideController::ShowQuestAward(engine::Ref<MemGuide> memData) {
  // The step's data is held for the whole routine, since the guide may go on to the next step
  // while this waits.
  const auto step = memData->stData;
  LogStep("启动展示奖励：", step->id());
  if (!CanShowAward()) {
    // The player must be able to finish the move or close the dialog that is in the way; with
    // touch off the wait could not end.
    TouchController::isCanTouch = true;
    co_await engine::Until([this] { return CanShowAward(); });
    // Touch is already on here, so leaving early needs no further cleanup. Only quests are dropped
    // this way; a lesson still shows its reward when the step has changed.
    if (step->guaid_type() == Msg::Quest && memData->nowGuideStepID != step->id())
      co_return;  // claimed meanwhile
  }
  if (const auto dialog = GetDlg<DlgQuestReward2>()) {
    UISystem::Instance().panelDlg->ToOpenDlg(dialog->Name(), 0);
    dialog->ShowReward(*step);
  }
  LogStep("启动展示奖励结束：", memData->nowGuideStepID);
  // Touch stays off for one more frame after the dialog has been opened, when there was room at
  // once.
  co_await engine::NextFrame();
  TouchController::isCanTouch = true;
}

// --- for the masks' scripts ---

void GuideController::SetActiveScrollRead(bool isRead) {
  if (const auto start = guideActiveScroll ? guideActiveScroll->Find<GuideStartController>() : nullptr)
    start->isRead = isRead;
}
void GuideController::CloseMenu() {
  // ClearState also comes through here, possibly with no game scene loaded, hence the tests for
  // both.
  if (const auto scene = GamePlayScene::Instance; scene && scene->panelMenu) scene->panelMenu->CloseMenu();
}

FIELDS(GuideController, guideMaskList, guideFail, guideAddStar, guideBossBtn, guideReturn, guideTeam,
       guideTeam2, guideSchool, guideMarketShop, guideTower, guideMergeSupDragon, guideMergeScrollList1,
       guideMergeScrollList2, guideActiveScroll, questTips, questTips2, mergeArea)

}  // namespace VelGame
