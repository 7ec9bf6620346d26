// Pages to leaf through, tabs, and the red marks of a menu.
#pragma once
#include "engine/ui/controls.h"
#include "engine/ui/scroll_view.h"

namespace VelGame {

// Beside a horizontal ScrollView: lets it stop at whole pages. A drag over a third of a page turns it; so do
// the two buttons, which go on from the last page to the first. A row of dots shows where one is.
class PageListController : public engine::Component,
                           public engine::PointerDownHandler,
                           public engine::EndDragHandler {
  COMPONENT(PageListController)
 public:
  engine::Ref<engine::Object> content;  // its children are the pages
  engine::Ref<engine::Button> btnLeft, btnRight;
  std::vector<engine::Ref<engine::Object>> imageDot;  // templates outside dotPanel: 0 this page, 1 others
  engine::Ref<engine::Object> dotPanel;
  int32_t maxChildCount = 0;  // above 0: so many pages, which others fill; the content stays in its place
  engine::Event<int32_t> switchPageEvent;

  enum class ETouchMoveType { Null, Left, Right, Reset };
  ETouchMoveType touchMoveType = ETouchMoveType::Null;  // what the end of the drag will do

  int32_t NowIndex() const { return nowIndex_; }
  int32_t GetMax() const;
  void LeftSwitchPage();
  void RightSwtichPage();
  void SwtichPage(int32_t index);
  void AddContent(engine::Object& newObject) { newObject.SetParent(content); }
  void InitDot();  // after a change of the number of pages

  void OnScrollValueChange(engine::Vec2 position);  // from 0 at the first page to 1 at the last
  void OnPointerDown(engine::PointerEvent& event) override;
  void OnEndDrag(engine::PointerEvent& event) override;

 protected:
  void OnStarted() override;

 private:
  void SlideTo(float x);
  int32_t nowIndex_ = 0;
  engine::Ref<engine::Object> seleteDot_;
  engine::Tween moveTween_;
};

// Tabs ("ui/tab") and their pages. None is shown until a tap or ShowPage().
class BtnPageController : public engine::Component {
  COMPONENT(BtnPageController)
 public:
  class PageData : public engine::Asset {
    ASSET(PageData)
   public:
    engine::Ref<engine::Button> btn;
    engine::Ref<engine::Object> content;
  };
  std::vector<PageData> dataList;
  engine::Event<int32_t> pageShown;

  void ShowPage(int32_t index);
  int32_t ShownPage() const { return shown_; }  // -1: none, as at the start
  static void SetDataShow(const PageData& data, bool isShow);
  int32_t GetIndex(const PageData& data) const;  // -1: not one of its own
  void Clear();

 protected:
  void OnStarted() override;

 private:
  int32_t shown_ = -1;
};

// A button of the play scene's menu with its red mark. The menu marks the buttons that open it while anything
// in it is marked.
class MenuItemController : public engine::Component {
  COMPONENT(MenuItemController)
 public:
  engine::Ref<engine::Text> uiText;
  engine::Ref<engine::Image> imgTagCircle;
  engine::Event<> markChanged;

  // Not on a button that is switched off. One in a closed menu is marked all the same.
  void ShowCircleTag() {
    if (object().ActiveSelf()) Mark(true);
  }
  void HideCircleTag() { Mark(false); }
  bool IsMarked() const { return imgTagCircle && imgTagCircle->object().ActiveSelf(); }

 private:
  void Mark(bool on);
};

}  // namespace VelGame
