#include "client/ui/pages.h"

namespace VelGame {

// --- PageListController ---

void PageListController::OnStarted() {
  if (btnLeft) btnLeft->clicked.Add(this, &PageListController::LeftSwitchPage);
  if (btnRight) btnRight->clicked.Add(this, &PageListController::RightSwtichPage);
  InitDot();
}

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
  moveTween_.Kill();
  if (maxChildCount) {
    scroll->ScrollTo({0, scroll->Scrolled().y});
  } else {
    if (index < 0 || index >= int32_t(content->ChildCount())) return;
    float x = 0;
    for (int32_t i = 0; i < index; ++i) x += content->Child(size_t(i))->rect()->Width();
    SlideTo(x);
  }
  if (seleteDot_) seleteDot_->SetSiblingIndex(size_t(index));
  nowIndex_ = index;
  switchPageEvent(index);
}
void PageListController::SlideTo(float x) {
  const auto scroll = object().Find<engine::ScrollView>();
  scroll->StopMovement();
  moveTween_ = engine::Change<float>(
      scroll, [scroll] { return scroll->Scrolled().x; },
      [scroll](float at) { scroll->ScrollTo({at, scroll->Scrolled().y}); }, x, 1);
}

void PageListController::OnPointerDown(engine::PointerEvent&) { moveTween_.Kill(); }
void PageListController::OnEndDrag(engine::PointerEvent&) {
  const float x = object().Find<engine::ScrollView>()->NormalisedPosition().x;
  if (maxChildCount) return x != 0 ? RightSwtichPage() : LeftSwitchPage();
  const float steps = float(std::max<size_t>(content->ChildCount(), 2) - 1);
  const float moved = x * steps - float(nowIndex_);  // in pages
  if (moved >= 1 / 3.f)
    RightSwtichPage();
  else if (moved <= -1 / 3.f)
    LeftSwitchPage();
  else
    SwtichPage(nowIndex_);
}

// --- BtnPageController ---

void BtnPageController::OnStarted() {
  for (size_t i = 0; i < dataList.size(); ++i)
    dataList[i].btn->clicked.Add(engine::Ref<engine::Entity>(this), [this, i] { ShowPage(int32_t(i)); });
}
void BtnPageController::ShowPage(int32_t index) {
  if (index < 0 || size_t(index) >= dataList.size()) return;
  SetDataShow(shown_, false);
  SetDataShow(shown_ = index, true);
  pageShown(index);
}
void BtnPageController::SetDataShow(int32_t index, bool isShow) {
  if (index < 0) return;
  const PageData& page = dataList[size_t(index)];
  if (const auto image = page.btn->object().Find<engine::Image>())
    image->colour = engine::Colour{1, 1, 1, isShow ? 1.f : 0.f};
  if (page.content) page.content->SetActive(isShow);
}
void BtnPageController::Clear() {
  for (size_t i = 0; i < dataList.size(); ++i) SetDataShow(int32_t(i), false);
  shown_ = -1;
}

// --- MenuItemController ---

void MenuItemController::SetLocked(bool locked) {
  isLocked_ = locked;
  if (lockCover) lockCover->SetActive(locked);
  if (locked) Mark(false);
}
void MenuItemController::Mark(bool on) {
  if (!imgTagCircle || on == IsMarked()) return;
  imgTagCircle->object().SetActive(on);
  markChanged();
}

FIELDS(PageListController, content, btnLeft, btnRight, imageDot, dotPanel, maxChildCount, switchPageEvent)
FIELDS(PageData, btn, content)
FIELDS(BtnPageController, dataList, pageShown)
FIELDS(MenuItemController, uiText, imgTagCircle, lockCover)

}  // namespace VelGame
