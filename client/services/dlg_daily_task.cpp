/*
 * Shows the daily tasks and the boxes that their points open, and claims both. One reply fills the
 * two halves, tasks first: SetListviewData sets haveWaitReceivedPt_, which SetBoxImage later needs
 * for the red dot. The boxes change their look when the bar has finished its move. A task's claim
 * is followed by a new fetch, while a successful box claim redraws from boxStatus_ without one.
 */
#include "client/services/dlg_daily_task.h"

#include "client/arena/dlg_arena.h"
#include "client/arena/dlg_challenge_tower.h"
#include "client/data/data_system.h"
#include "client/data/item_system.h"
#include "client/data/text_values.h"
#include "client/net/requests.h"
#include "client/services/award_dialogs.h"
#include "client/stages/dlg_affirm_back.h"
#include "client/team/dlg_team_info.h"
#include "client/ui/ui_popup_windows.h"
#include "client/ui/ui_system.h"

namespace VelGame {

// boxCount has to agree with the size of BoxStates and with the list in Box, where a greater id
// throws.
static constexpr int32_t boxCount = 4, boxOpened = 1;

void DailyTaskItem::InitView(int32_t id, int32_t num, int32_t needNum, int32_t status, int32_t pt) {
  SetShown(goObj, status == goalRunning);
  SetShown(receiveObj, status == goalClaimable);
  SetShown(completeObj, status == goalClaimed);
  ptNum->text = std::to_string(pt);
  ShowGoal("TEXT_DAILYTASK_" + std::to_string(id), num, needNum);
}

void DailyTaskBoxLight::OnEnabled() {
  // One even turn in 20 s, repeated without end, so OnDisabled has to kill it.
  seq_ = engine::RotateBy(object(), {0, 0, 360}, 20).With(engine::Ease::linear).Loops(-1);
}

void DlgDailyTask::OnCreated() {
  for (int32_t id = 1; id <= boxCount; ++id) {
    OnTap(Box(id), this, [this, id] { ClickBoxEvent(id); });
    // A box without a record keeps the label that the layout gives it.
    if (const auto box = CfgMgr::FindRecord<Config::daily_task_box>(id))
      Box(id)->FindBelow<engine::Text>(true)->text = std::to_string(box->need_pt());
  }
}

engine::Routine DlgDailyTask::GetDailyTasks() {
  const auto reply = co_await Request(Msg::PlayerDailyTask());
  if (!reply) co_return;
  SetListviewData(reply->records());
  SetBoxesData(*reply);
}

// --- the tasks ---

void DlgDailyTask::SetListviewData(const google::protobuf::RepeatedPtrField<Msg::DailyTaskEntity>& records) {
  auto claimable = GoalsOfStatus(records, goalClaimable), running = GoalsOfStatus(records, goalRunning),
       claimed = GoalsOfStatus(records, goalClaimed);
  // Lowest count first; the other two groups keep the order in which GoalsOfStatus returns them.
  std::ranges::sort(claimable, {}, &Msg::DailyTaskEntity::num);
  haveWaitReceivedPt_ = !claimable.empty();

  ClearRows(scrollviewContent);
  int64_t totalPt = 0;
  for (const auto* group : {&claimable, &running, &claimed})
    for (auto& task : *group) {
      // A task that brings no points gets no row.
      if (task.pt() == 0) continue;
      totalPt += task.pt();
      auto& row = *AddRow(scrollviewContent, scrollviewItem).Find<DailyTaskItem>();
      row.InitView(task.id(), task.num(), task.neednum(), task.status(), task.pt());
      const auto button = row.rightObj->Find<TouchController>();
      // Running rows stay tappable, since their tap leads to GoTo. The tap goes by the status that
      // the task had when the row was built.
      button->interactable = group != &claimed;
      OnTap(button, this, [this, button, id = task.id(), status = task.status()] {
        if (status == goalRunning) return GoTo(id);
        button->interactable = false;  // one claim: the list is built anew after it
        Start(ReceiveRewards(id));
      });
    }
  const auto lastBox = CfgMgr::FindRecord<Config::daily_task_box>(boxCount);  // where the bar ends
  // If the last box has no record, the sum of the listed tasks' points is shown instead.
  totalPtText->text = engine::Format("/{0}", lastBox ? int64_t(lastBox->need_pt()) : totalPt);
}

// To where the task is done. Most are done on the board.
void DlgDailyTask::GoTo(int32_t taskId) {
  static constexpr struct {
    int32_t task;
    Msg::EUnlockFuncType function;
    std::string_view dialog;
  } ways[] = {{3, Msg::EUFDragon, DlgTeamInfo::DlgName},
              {4, Msg::EUFRetrun, DlgAffirmBack::DlgName},
              {6, Msg::EUFTower, DlgChallengeTower::DlgName},
              {7, Msg::EUFArena, DlgArena::DlgName}};
  object().Hide();  // it gives way to the next dialog: the side popups stay where they are
  // For a task outside the table, such as 5, or one whose function is still locked, the dialog
  // closes and no other opens.
  for (auto& way : ways)
    if (way.task == taskId && DataSystem::Instance().IsUnlockFunc(way.function))
      UISystem::Instance().OpenDlg(way.dialog);
}

engine::Routine DlgDailyTask::ReceiveRewards(int32_t taskId) {
  Msg::GetDailyTaskRewards claim;
  claim.set_id(taskId);
  // The reply isn't looked at: the fetch after it shows the server's state, whether the claim was
  // accepted or not.
  co_await Request(claim);
  co_await GetDailyTasks();
}

// --- the boxes ---

// A quarter for each box.
float DlgDailyTask::BarFraction(int32_t pt) {
  // The first quarter takes 40 points, a further one 20: 50 points make 1 + 10 / 20 = 1.5
  // quarters, or 0.375 of the bar. 100 points fill it, and more is clamped. The steps are fixed
  // here, not read from need_pt, so a change of the boxes' points has to be made here too.
  constexpr int32_t first = 40, further = 20;
  const float quarters = pt <= first ? float(pt) / first : 1 + float(pt - first) / further;
  return std::clamp(quarters / boxCount, 0.f, 1.f);
}

void DlgDailyTask::SetBoxesData(const Msg::PlayerDailyTaskResponse& reply) {
  nowPt_ = reply.pt();
  nowPtText->text = std::to_string(nowPt_);
  const BoxStates states{reply.box1(), reply.box2(), reply.box3(), reply.box4()};
  // An earlier move is killed, so that its end doesn't draw the boxes from an older reply.
  bar_.Kill();
  bar_ = engine::ScaleTo(programBar, engine::Axis::x, BarFraction(nowPt_), 0.5f)
             .With(engine::Ease::outCirc)
             .Then(this, [this, states] { SetBoxImage(states); });
}

void DlgDailyTask::SetBoxImage(BoxStates states) {
  // Old glows go first, since SetBoxImageDetail adds a new one for a box that is ready; they would
  // pile up with each redraw.
  engine::DestroyChildren(*LightContent);
  bool waits = haveWaitReceivedPt_;
  // The |= calls the function for all four boxes. A short-circuiting || would leave those after
  // the first ready one undrawn.
  for (int32_t id = 1; id <= boxCount; ++id) waits |= SetBoxImageDetail(*Box(id), states[size_t(id - 1)], id);
  if (const auto popups = UISystem::Instance().uiPopupWindows; popups && !waits)
    popups->RemvePopupWindows(UIPopupItem::UIPopupEnum::DailyTask);
  Player().hasDailyQuest = waits;
  Player().SendEvent(EEventType::CheckDailyQuestMenu);
}

bool DlgDailyTask::SetBoxImageDetail(engine::Object& box, int32_t boxStatus, int32_t boxIndex) {
  const auto record = CfgMgr::FindRecord<Config::daily_task_box>(boxIndex);
  // Opened wins over ready. With 60 points an unopened box that needs 40 is ready, and one that
  // needs 80 is not. A box without a record can't be ready.
  const bool opened = boxStatus == boxOpened, ready = !opened && record && nowPt_ >= record->need_pt();
  // Stored as 1 or 0, whatever other value the server sent.
  boxStatus_[size_t(boxIndex - 1)] = opened;
  box.Find<engine::Image>()->sprite = boxImages.at(opened ? 2 : ready ? 0 : 1);
  if (ready) AddRow(LightContent, LightItem).SetPosition(box.Position());
  return ready;
}

static void ShowPreview(const Config::daily_task_box::Record& box) {
  // Ids and numbers take turns: "5,10,7,1" gives 10 of item 5 and 1 of item 7. A lone part at the
  // end is dropped, and an unreadable number becomes 0.
  const auto parts = Split(box.items(), ',');
  if (parts.size() < 2) return UISystem::Instance().ShowAlertTableText("TEXT_DAILYTASK_NOT_FINISH_ERR");
  std::vector<Msg::ItemEntity> items(parts.size() / 2);
  for (size_t i = 0; i < items.size(); ++i) {
    items[i].set_id(ToNumber<int32_t>(parts[2 * i]).value_or(0));
    items[i].set_num(ToNumber<int32_t>(parts[2 * i + 1]).value_or(0));
  }
  if (const auto preview = OpenDlg<DlgAwardPreview>()) preview->InitData(items);
}

void DlgDailyTask::ClickBoxEvent(int32_t boxId) {
  if (bar_) bar_.Complete();  // or its end would show the box as it was before this tap
  int32_t& status = boxStatus_[size_t(boxId - 1)];
  if (status == boxOpened) return UISystem::Instance().ShowAlertTableText("TEXT_DAILYTASK_HAS_GET");
  const auto box = CfgMgr::GetRecordById<Config::daily_task_box>(boxId);
  if (nowPt_ < box->need_pt()) return ShowPreview(*box);
  // Marked before the request, so that a second tap during the wait gets the alert and sends no
  // second claim. If the claim fails, the fetch that follows sets the status anew.
  status = boxOpened;
  Start(ReceiveBoxRewards(boxId));
}

engine::Routine DlgDailyTask::ReceiveBoxRewards(int32_t boxId) {
  Msg::GetDailyTaskBoxRewards claim;
  claim.set_id(boxId);
  const auto reply =
      co_await Request(claim, [](auto& got) { ItemSystem::Instance().ExecItems(got.itemexecret()); });
  if (!reply) {  // a new day may have begun
    co_await GetDailyTasks();
    co_return;
  }
  // The states are passed by value, because SetBoxImage writes boxStatus_ while it reads them.
  // This also updates the red dot, as the box just opened no longer waits.
  SetBoxImage(boxStatus_);
  if (const auto award = OpenDlg<DlgAwardInfo>())
    award->InitData({reply->itemexecret().begin(), reply->itemexecret().end()});
}

FIELDS(DailyTaskItem, ptNum, goObj)
FIELDS(DailyTaskBoxLight)
FIELDS(DlgDailyTask, scrollviewContent, scrollviewItem, totalPtText, nowPtText, box10, box20, box25, box30,
       programBar, boxImages, LightContent, LightItem)

}  // namespace VelGame
