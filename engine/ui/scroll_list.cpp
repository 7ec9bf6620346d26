#include "engine/ui/scroll_list.h"

namespace engine {

static constexpr size_t noRow = ~size_t{0};  // the index of a row whose data is gone

void ScrollList::SetRow(Ref<Entity> owner, Draw draw) {
  owner_ = owner;
  draw_ = std::move(draw);
}
void ScrollList::Clear() {
  data_.clear();
  for (auto& row : rows_) row.index = noRow;
  changed_ = true;
  StopMovement();
  ScrollTo(Vec2(0));
}
void ScrollList::Add(std::any data) {
  data_.push_back(std::move(data));
  changed_ = true;
}
void ScrollList::SetData(size_t index, std::any data) {
  if (index >= data_.size()) return;
  data_[index] = std::move(data);
  Refresh(index);
}
void ScrollList::Refresh(size_t index) {
  for (size_t i = 0; i < rows_.size(); ++i)
    if (rows_[i].index == index && index < data_.size()) Call(rows_[i], true);
}
void ScrollList::RefreshAll() {
  for (size_t i = 0; i < rows_.size(); ++i)
    if (rows_[i].index < data_.size()) Call(rows_[i], true);
}
void ScrollList::ScrollToRow(int index) {
  Build();
  StopMovement();
  if (!data_.empty()) ScrollTo(RowPlace(std::min(size_t(std::max(index, 0)), data_.size() - 1)));
  Build();
}
const std::vector<ScrollList::Row>& ScrollList::BuiltRows() {
  Build();
  return rows_;
}
Ref<Object> ScrollList::RowOf(size_t index) {
  Build();
  for (auto& row : rows_)
    if (row.index == index) return row.object;
  return nullptr;
}
void ScrollList::OnLateFrame() {
  ScrollView::OnLateFrame();
  Build();
}

Vec2 ScrollList::RowPlace(size_t index) const {
  const size_t across = size_t(std::max(1, columns));
  Vec2 cell{float(index % across), float(index / across)};
  if (horizontal) std::swap(cell.x, cell.y);
  return cell * pitch_;
}

void ScrollList::Call(const Row& row, bool isRefresh) {
  if (draw_ && owner_ && row.object)
    Guarded("list", [&] { draw_(*row.object, std::any(data_[row.index]), isRefresh); });
}
void ScrollList::Show(Row& row, size_t index) {
  const bool same = row.index == index;
  row.index = index;
  const Rect& inner = *ContentRect();
  const Rect& rect = *row.object->rect();
  const Vec2 at = RowPlace(index) + Vec2(padding.x, padding.w);
  row.object->SetPosition({inner.Min().x + at.x - rect.Min().x, inner.Max().y - at.y - rect.Max().y, 0});
  row.object->Show();
  Call(row, !same);
}

void ScrollList::Build() {
  Rect* inner = ContentRect();
  if (!inner || building_) return;  // a row that is being drawn asks for another one
  const Vec2 at = Scrolled();
  if (!changed_ && at == builtAt_) return;
  building_ = true;
  if (!pattern) pattern = inner->object().Child(0);
  if (!pattern || !pattern->rect()) {
    building_ = changed_ = false;
    return Log::Error(object().Path() + ": a list needs a row as its content's first child");
  }
  if (pattern->Parent() == inner->object()) pattern->Hide();
  pitch_ = pattern->rect()->Size() + spacing;

  const int along = Along();
  const size_t across = size_t(std::max(1, columns)), lines = (data_.size() + across - 1) / across;
  if (changed_) {
    Vec2 size = inner->Size();
    const float edges = along ? padding.y + padding.w : padding.x + padding.z;
    size[along] = std::max(0.f, float(lines) * pitch_[along] - spacing[along]) + edges;
    inner->SetSize(size);
    Put(at);  // growing happened about the pivot
  }
  changed_ = false;
  builtAt_ = Scrolled();

  const float pitch = std::max(1.f, pitch_[along]), start = builtAt_[along] - (along ? padding.w : padding.x);
  const auto line = [&](float place) { return size_t(std::clamp(place / pitch, 0.f, float(lines))); };
  const size_t first = line(start) * across;
  const size_t last = std::min(data_.size(), (line(start + rect().Size()[along]) + 1) * across);

  const auto inView = [&](const Row& row) { return row.index >= first && row.index < last; };
  std::erase_if(rows_, [](auto& row) { return !row.object; });
  for (auto& row : rows_)
    if (!inView(row)) row.object->Hide();
  for (size_t index = first; index < last; ++index) {
    Row* row = nullptr;  // its own, else one that is not needed
    for (auto& one : rows_) {
      if (one.index == index) {
        row = &one;
        break;
      }
      if (!row && !inView(one)) row = &one;
    }
    if (row && row->index == index && row->object->ActiveSelf()) continue;
    if (!row) {
      Object& made = Clone(*pattern, inner->object());
      row = &rows_.emplace_back(noRow, Ref<Object>(made));
    }
    Show(*row, index);
  }
  building_ = false;
}

FIELDS(ScrollList, pattern, columns, spacing, padding)

}  // namespace engine
