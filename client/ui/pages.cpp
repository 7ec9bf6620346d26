/*
 * Turns drags, button presses and calls into one page index, tab or red mark, and raises an event
 * about it. In the page list, scroll events only note in touchMoveType where the drag is heading,
 * and OnEndDrag acts on that. Drags and buttons both end in SwtichPage, which scrolls, moves the
 * dot and tells the listeners. Tabs pass through ShowPage in the same way, with shown_ as their
 * state.
 */
#include "client/ui/pages.h"

namespace VelGame {

// --- PageListController ---

void PageListController::OnStarted() {
  if (btnLeft) btnLeft->clicked.Add(this, &PageListController::LeftSwitchPage);
  if (btnRight) btnRight->clicked.Add(this, &PageListController::RightSwtichPage);
  object().Find<engine::ScrollView>()->moved.Add(this, &PageListController::OnScrollValueChange);
  InitDot();
}

// Three pages give one marked dot, cloned first, and two plain ones from the loop that starts at
// 1. Without a panel or both templates nothing is built.
void PageListController::InitDot() {
  if (!dotPanel || imageDot.size() < 2) return;
  for (auto& dot : imageDot) dot->Hide();
  engine::DestroyChildren(*dotPanel);
  seleteDot_ = engine::Clone(*imageDot[0], *dotPanel);
  seleteDot_->Show();
  for (size_t i = 1; i < content->ChildCount(); ++i) engine::Clone(*imageDot[1], *dotPanel).Show();
}

int32_t PageListController::GetMax() const {
  return maxChildCount ? maxChildCount : int32_t(content->ChildCount());
}
void PageListController::LeftSwitchPage() {
  SwtichPage(nowIndex_ > 0 ? nowIndex_ - 1 : int32_t(content->ChildCount()) - 1);
}
void PageListController::RightSwtichPage() { SwtichPage(nowIndex_ + 1 < GetMax() ? nowIndex_ + 1 : 0); }

void PageListController::SwtichPage(int32_t index) {
  const auto scroll = object().Find<engine::ScrollView>();
  if (maxChildCount) {
    scroll->ScrollTo({0, scroll->Scrolled().y});
  } else {
    if (index < 0 || index >= int32_t(content->ChildCount())) return;
    // The target is the summed width of the pages before it, so widths may differ: after pages of
    // 700 and 600, index 2 lies at 1300.
    float x = 0;
    for (int32_t i = 0; i < index; ++i) x += content->Child(size_t(i))->rect()->Width();
    SlideTo(x);
  }
  if (seleteDot_) seleteDot_->SetSiblingIndex(size_t(index));
  // Stored before the event, so that a listener reads the new page from NowIndex().
  nowIndex_ = index;
  switchPageEvent(index);
}
void PageListController::SlideTo(float x) {
  const auto scroll = object().Find<engine::ScrollView>();
  scroll->StopMovement();
  // Two slides at once would both write the scroll position.
  moveTween_.Kill();
  moveTween_ = engine::Change<float>(
      scroll, [scroll] { return scroll->Scrolled().x; },
      [scroll](float at) { scroll->ScrollTo({at, scroll->Scrolled().y}); }, x, 1);
  moveTween_.Then(this, [this] { touchMoveType = ETouchMoveType::Null; });
}

void PageListController::OnPointerDown(engine::PointerEvent&) { moveTween_.Kill(); }
void PageListController::OnScrollValueChange(engine::Vec2 position) {
  using enum ETouchMoveType;
  // Counting at least 2 pages keeps steps at 1 or more; with no child, 0 - 1 would wrap round.
  // With 5 pages, position 0.35 on page 1 gives 0.35 * 4 - 1 = 0.4, more than a third, so Right.
  const float steps = float(std::max<size_t>(content->ChildCount(), 2) - 1);
  const float moved = position.x * steps - float(nowIndex_);  // in pages
  if (maxChildCount)
    touchMoveType = position.x != 0 ? Right : Left;
  else
    touchMoveType = moved >= 1 / 3.f ? Right : moved <= -1 / 3.f ? Left : Reset;
}
void PageListController::OnEndDrag(engine::PointerEvent&) {
  // A copy, because turning the page scrolls and may rewrite the field; this way just one branch
  // acts.
  const ETouchMoveType move = touchMoveType;
  if (move == ETouchMoveType::Reset) SwtichPage(nowIndex_);
  if (move == ETouchMoveType::Right) RightSwtichPage();
  if (move == ETouchMoveType::Left) LeftSwitchPage();
  touchMoveType = ETouchMoveType::Null;
}

// --- BtnPageController ---

void BtnPageController::OnStarted() {
  for (size_t i = 0; i < dataList.size(); ++i)
    dataList[i].btn->clicked.Add(engine::Ref<engine::Entity>(this), [this, i] { ShowPage(int32_t(i)); });
}
void BtnPageController::ShowPage(int32_t index) {
  if (index < 0 || size_t(index) >= dataList.size()) return;
  // Hiding comes first, so that a second tap on the shown tab leaves it visible.
  if (shown_ >= 0) SetDataShow(dataList[size_t(shown_)], false);
  shown_ = index;
  SetDataShow(dataList[size_t(index)], true);
  pageShown(index);
}
void BtnPageController::SetDataShow(const PageData& data, bool isShow) {
  if (const auto image = data.btn->object().Find<engine::Image>())
    image->colour = engine::Colour{1, 1, 1, isShow ? 1.f : 0.f};
  if (data.content) data.content->SetActive(isShow);
}
int32_t BtnPageController::GetIndex(const PageData& data) const {
  for (size_t i = 0; i < dataList.size(); ++i)
    if (dataList[i].btn == data.btn) return int32_t(i);
  return -1;
}
void BtnPageController::Clear() {
  for (auto& data : dataList) SetDataShow(data, false);
  shown_ = -1;
}

// --- MenuItemController ---

void MenuItemController::Mark(bool on) {
  // The image's own active flag is the state, and markChanged is raised only when it really
  // changes.
  if (!imgTagCircle || on == IsMarked()) return;
  imgTagCircle->object().SetActive(on);
  markChanged();
}

FIELDS(PageListController, content, btnLeft, btnRight, imageDot, dotPanel, maxChildCount, switchPageEvent)
FIELDS(BtnPageController::PageData, btn, content)
FIELDS(BtnPageController, dataList, pageShown)
FIELDS(MenuItemController, uiText, imgTagCircle)

}  // namespace VelGame
