// Lists of any length in which only the rows that are to be seen exist.
#pragma once
#include <any>

#include "engine/ui/scroll_view.h"

namespace engine {

// Lays out one row for each piece of data: downwards, or to the right when it
// moves horizontally. With more than one column it is a grid. Its rows are copies
// of a pattern, and are used again for other data when they have left the view.
//
//   list->SetRow(this, &DlgArena::OnRow);  // void OnRow(Object& row, const Player& player, bool isRefresh)
//   list->Add(player);
class ScrollList : public ScrollView {
  COMPONENT(ScrollList)
 public:
  Ref<Object> pattern;  // when none is named: the content's first child
  int columns = 1;
  Vec2 spacing{0};
  Vec4 padding{0};  // left, bottom, right, top

  // isRefresh: the row was given other or changed data. False: it came back into view as it was.
  using Draw = std::function<void(Object& row, const std::any& data, bool isRefresh)>;
  void SetRow(Ref<Entity> owner, Draw draw);
  template <class C, class T>
  void SetRow(C* owner, void (C::*method)(Object&, T, bool)) {
    SetRow(Ref<Entity>(owner), [owner, method](Object& row, const std::any& data, bool isRefresh) {
      (owner->*method)(row, std::any_cast<const std::remove_cvref_t<T>&>(data), isRefresh);
    });
  }

  void Clear();  // and back to the start
  void Add(std::any data);
  size_t Count() const { return data_.size(); }
  template <class T>
  const T* Data(size_t index) const {  // none when there is no such row, or it is of another type
    return index < data_.size() ? std::any_cast<T>(&data_[index]) : nullptr;
  }
  void SetData(size_t index, std::any data);
  void Refresh(size_t index);  // draws a row anew, if it is built
  void RefreshAll();
  void ScrollToRow(int index);  // to the upper end of the view; below 0: the first, kept at the end

  // The rows that exist. One that is out of view is inactive and keeps its last data.
  struct Row {
    size_t index;
    Ref<Object> object;
  };
  const std::vector<Row>& BuiltRows();
  Ref<Object> RowOf(size_t index);  // none when it is not built

 protected:
  void OnLateFrame() override;

 private:
  void Build();
  void Show(Row& row, size_t index);
  void Call(const Row& row, bool isRefresh);
  int Along() const { return horizontal ? 0 : 1; }
  Vec2 RowPlace(size_t index) const;  // from the content's upper left corner, y downwards

  std::vector<std::any> data_;
  std::vector<Row> rows_;
  Ref<Entity> owner_;
  Draw draw_;
  Vec2 pitch_{0}, builtAt_{-1};
  bool changed_ = false, building_ = false;
};

}  // namespace engine
