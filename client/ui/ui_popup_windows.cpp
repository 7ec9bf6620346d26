/*
 * Keeps up to four sliding notices on screen and a list of kinds that wait for a place.
 * AddPopupWindows() refreshes a notice already shown, else takes a free slot, else queues the
 * kind. A tapped notice opens its dialog, gives its slot back and slides out. The CloseDlg event
 * then starts ResetPositon(), which closes the gaps and fills free slots from the queue. The
 * notices reach the area through UISystem's uiPopupWindows, which OnCreated() sets.
 */
#include "client/ui/ui_popup_windows.h"

#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/ui/panel_dialog_controller.h"
#include "client/ui/tabbed_dialog.h"
#include "client/ui/ui_system.h"

namespace VelGame {

using UIPopupEnum = UIPopupItem::UIPopupEnum;

namespace {
struct PopupKind {
  const char* title;
  const char* dialog;
  std::optional<Msg::EUnlockFuncType> function;  // not shown before that one is unlocked
};
// The rows stand in the order of UIPopupEnum and are found by its number, so a new kind needs its
// row at the same place.
const PopupKind& KindOf(UIPopupEnum kind) {
  static const PopupKind kinds[] = {
      {"TEXT_NEW_ACHIEVEMENT", "DlgAchievementList", Msg::EUFAchievement},
      {"TEXT_NEW_MAIL", "DlgMailList", {}},
      {"TEXT_NEW_DAILY_TASK", "DlgDailyTask", Msg::EUFDailyQeust},
      {"TEXT_POPUP_TEXT_DRAGON", "DlgTeamInfo", Msg::EUFDragon},
      {"TEXT_POPUP_TEXT_SHARD", "DlgTeamInfo", Msg::EUFDragon},
      {"TEXT_POPUP_TEXT_IAPSHOP", "DlgIAPShopNew", Msg::EUFIAP},
      {"TEXT_POPUP_TEXT_MERGESCROLL", "DlgIAPShopNew", Msg::EUFIAP},
  };
  // Null is -1, which turns into a huge size_t and is clamped to the last row, so the index stays
  // inside the table.
  return kinds[std::clamp<size_t>(size_t(kind), 0, std::size(kinds) - 1)];
}
}  // namespace

// --- one notice ---

void UIPopupItem::InitView(UIPopupEnum kind, int32_t slot, int32_t count) {
  // A count of 0 adds one to what is there; a new notice starts from 0 and so gets 1.
  messageCount = count ? count : messageCount + 1;
  idx = slot;
  uiPopupEnum = kind;
  if (size_t(kind) < icoImages.size()) {
    icoImg->sprite = icoImages[size_t(kind)];
    icoImg->SetNativeSize();
  }
  titleTxt->text = TableText(KindOf(kind).title);
  object().Find<TouchController>()->onClick.Add(this, &UIPopupItem::OnTapped);
  playPopAnim();
}
void UIPopupItem::ShowViewAgain(int32_t count) {
  messageCount = count ? count : messageCount + 1;
  playPopAnim();
}

// In, a while in full view, then back until only its head looks out.
void UIPopupItem::playPopAnim() {
  const auto area = UISystem::Instance().uiPopupWindows;
  if (!area || isRemoved_) return;
  sequence_.Kill();
  // Back to the slot's place first, since the offsets below are measured from there; a replay from
  // where the last one ended would drift further left each time.
  object().SetPosition(engine::Vec3(area->posList.at(size_t(idx)), 0));
  const float scale = object().WorldScale().x;
  const float x = object().WorldPosition().x;
  sequence_ = engine::Sequence(this);
  // The distances grow with the world scale: at 0.5 the notice moves 220 to the left, waits two
  // seconds and comes to rest 75 left of its start.
  sequence_.Append(engine::MoveWorldTo(object(), engine::Axis::x, x - 440 * scale, 0.4f))
      .Interval(2)
      .Append(engine::MoveWorldTo(object(), engine::Axis::x, x - 150 * scale, 0.25f));
}

void UIPopupItem::OnTapped() {
  if (isRemoved_) return;
  const auto dialog = UISystem::Instance().OpenDlg(KindOf(uiPopupEnum).dialog);
  // Two kinds open DlgTeamInfo; the one for shards goes on to tab 1.
  if (dialog && uiPopupEnum == UIPopupEnum::DragonShard) dialog->Find<TabbedDialog>()->ActionTab(1);
  RemoveView();
}
void UIPopupItem::RemoveView() {
  // A second call does nothing, so the slot, which may belong to another notice by then, isn't
  // freed twice.
  if (std::exchange(isRemoved_, true)) return;
  sequence_.Kill();
  // The slot is free before the slide-out ends, and Shown() no longer finds this notice.
  if (const auto area = UISystem::Instance().uiPopupWindows) area->ResetOnePos(idx, uiPopupEnum);
  const engine::Ref<engine::Object> self = object();
  const float out = object().WorldPosition().x + 200 * object().WorldScale().x;
  engine::MoveWorldTo(self, engine::Axis::x, out, 0.5f).With(engine::Ease::inOutBack).Then(self, [self] {
    engine::Destroy(self);
  });
}

// --- the area ---

void UIPopupWindows::OnCreated() { UISystem::Instance().uiPopupWindows = this; }
void UIPopupWindows::OnEnabled() { Player().ListenWhileEnabled(this, &UIPopupWindows::OnPlayerEvent); }
void UIPopupWindows::OnStarted() {
  if (const int32_t mails = Player().newMailNum) AddPopupWindows(UIPopupEnum::Email, mails);
}
void UIPopupWindows::OnPlayerEvent(EEventType type, const GEventArg& arg) {
  // The first argument depends on the event: a number of mails here, a kind for ResetPopNum, so
  // each is read only under its own type.
  const auto* number = arg.Get<int32_t>(0);
  if (type == EEventType::NotifyNewMail && number) AddPopupWindows(UIPopupEnum::Email, *number);
  if (type == EEventType::CloseDlg) Start(ResetPositon());
  if (type != EEventType::ResetPopNum) return;
  const auto* kind = arg.Get<UIPopupEnum>(0);
  if (const auto* count = arg.Get<int32_t>(1); kind && count) ResetShowCount(*kind, *count);
}

engine::Ref<UIPopupItem> UIPopupWindows::Shown(UIPopupEnum itemEnum) const {
  for (auto& slot : slots_)
    if (slot.item && slot.item->uiPopupEnum == itemEnum) return slot.item;
  return nullptr;
}
std::vector<UIPopupWindows::Waiting>::iterator UIPopupWindows::FindWaiting(UIPopupEnum itemEnum) {
  return std::find_if(waiting_.begin(), waiting_.end(), [&](auto& one) { return one.kind == itemEnum; });
}
bool UIPopupWindows::HasPopup(UIPopupEnum itemEnum) const {
  // The cast only lets a const method use FindWaiting(); the list isn't changed.
  return Shown(itemEnum) || const_cast<UIPopupWindows*>(this)->FindWaiting(itemEnum) != waiting_.end();
}

void UIPopupWindows::AddPopupWindows(UIPopupEnum itemEnum, int32_t count) {
  const auto& function = KindOf(itemEnum).function;
  // A kind whose function is still locked is dropped, not queued.
  if (function && !DataSystem::Instance().IsUnlockFunc(*function)) return;
  // Tested before GetCurrIdx(), which takes a slot by being called; asking for one first would
  // leave it taken with no notice in it.
  if (const auto item = Shown(itemEnum)) return item->ShowViewAgain(count);
  const auto waits = FindWaiting(itemEnum);
  if (const int32_t idx = GetCurrIdx(); idx != -1) {
    if (waits != waiting_.end()) waiting_.erase(waits);
    AddNewItem(itemEnum, idx, count);
  } else if (waits != waiting_.end()) {
    waits->count += count;
  } else {
    waiting_.push_back({itemEnum, count});
  }
}
void UIPopupWindows::AddPopupWindowsOnlyOne(UIPopupEnum itemEnum) {
  if (!HasPopup(itemEnum)) AddPopupWindows(itemEnum, 0);
}
int32_t UIPopupWindows::GetCurrIdx() {
  // exchange() marks the slot as taken and tells whether it was free; slots passed over were taken
  // already and stay so.
  for (size_t i = 0; i < slotCount; ++i)
    if (!std::exchange(slots_[i].taken, true)) return int32_t(i);
  return -1;
}
void UIPopupWindows::AddNewItem(UIPopupEnum itemEnum, int32_t idx, int32_t count) {
  const auto item = engine::Clone(popupItem, object());
  item->object().Show();
  slots_.at(size_t(idx)) = {true, item};
  item->InitView(itemEnum, idx, count);
}
void UIPopupWindows::ResetOnePos(int32_t idx, UIPopupEnum /*itemEnum*/) { slots_.at(size_t(idx)) = {}; }

void UIPopupWindows::RemvePopupWindows(UIPopupEnum itemEnum) {
  if (const auto item = Shown(itemEnum)) {
    item->RemoveView();
    // A notice removed without a tap has no dialog whose closing would move the others up, so the
    // event is sent from here.
    Player().SendEvent(EEventType::CloseDlg);
  } else {
    std::erase_if(waiting_, [&](auto& one) { return one.kind == itemEnum; });
  }
}
void UIPopupWindows::ResetShowCount(UIPopupEnum itemEnum, int32_t count) {
  if (const auto item = Shown(itemEnum))
    item->ResetShowCount(count);
  else if (const auto waits = FindWaiting(itemEnum); waits != waiting_.end())
    waits->count = count;
}

engine::Routine UIPopupWindows::ResetPositon() {
  co_await engine::Seconds(0.2f);
  MoveItem2();
}
// next is the lowest place not yet filled. With slots 0 and 2 taken, the notice of slot 2 moves to
// slot 1, and slots 2 and 3 are left for those that wait.
void UIPopupWindows::MoveItem2() {
  size_t next = 0;
  for (size_t i = 0; i < slotCount; ++i) {
    if (!slots_[i].taken) continue;
    if (const auto item = slots_[i].item; item && i != next) {
      // Leaves the old slot empty, so that GetCurrIdx() can hand it out below.
      slots_[next] = std::exchange(slots_[i], {});
      item->ResetIdx(int32_t(next));
      // Only y is moved; x belongs to the slide-in, which may still be running.
      engine::MoveTo(item->object(), engine::Axis::y, posList.at(next).y, 0.5f);
    }
    ++next;
  }
  // The list is tested first, so that no slot is taken when nobody waits for it.
  for (int32_t idx; !waiting_.empty() && (idx = GetCurrIdx()) != -1;) {
    // A copy, because erase() would invalidate a reference to the first entry.
    const Waiting first = waiting_.front();
    waiting_.erase(waiting_.begin());
    AddNewItem(first.kind, idx, first.count);
  }
}

FIELDS(UIPopupItem, icoImg, markImg, titleTxt, markText, icoImages)
FIELDS(UIPopupWindows, posList, popupItem)

}  // namespace VelGame
