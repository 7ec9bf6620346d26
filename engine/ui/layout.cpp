#include "engine/ui/layout.h"

#include "engine/ui/text_measure.h"

namespace engine {

namespace {

// The layouts that are to be seen.
class Layouts : public WorldPart {
 public:
  static Layouts& Get() { return World::Get().Part<Layouts>(); }
  std::vector<Ref<Layout>> all;

  void BeforeDraw() override {
    if (arranged_ == interfaceVersion) return;
    Arrange();
    arranged_ = interfaceVersion;
  }
  void Arrange() {
    order_.clear();
    for (auto& layout : all) {
      int depth = 0;
      for (Ref<Object> at = layout->object().Parent(); at; at = at->Parent()) ++depth;
      order_.emplace_back(-depth, layout);
    }
    std::sort(order_.begin(), order_.end(), [](auto& a, auto& b) { return a.first < b.first; });
    for (size_t i = 0; i < order_.size(); ++i)
      if (auto layout = order_[i].second) layout->Arrange();
  }

 private:
  std::vector<std::pair<int, Ref<Layout>>> order_;  // kept for its memory
  uint64_t arranged_ = 0;
};

}  // namespace

void Layout::OnEnabled() { Layouts::Get().all.push_back(this); }
void Layout::OnDisabled() { std::erase(Layouts::Get().all, Ref<Layout>(this)); }
void Layout::ArrangeAll() { Layouts::Get().Arrange(); }
void Layout::ArrangeBelow(Object& object) {
  for (size_t i = 0; i < object.ChildCount(); ++i) ArrangeBelow(*object.Child(i));
  for (auto& layout : object.FindAll<Layout>()) layout->Arrange();
}

void FitText::Arrange() {
  const auto text = object().Find<Text>();
  if (!text) return;
  Vec2 size = rect().Size();
  if (width) {
    size.x = text->PreferredWidth() + margin.x;
    if (mostWidth > 0) size.x = std::min(size.x, mostWidth);
  }
  if (height) size.y = TextMeasure::Size(*text->text, text->size, size.x - margin.x + 0.5f).y + margin.y;
  rect().SetSize(size);
}

void LayoutGroup::Arrange() {
  children_.clear();
  for (size_t i = 0; i < object().ChildCount(); ++i)
    if (const auto child = object().Child(i); child->ActiveSelf() && child->rect())
      children_.push_back(child->rect());
  const Vec2 edges{padding.x + padding.z, padding.y + padding.w};
  places_.assign(children_.size(), Vec2(0));
  const Vec2 needed = Place(children_, rect().Size() - edges, places_);

  Vec2 size = rect().Size();
  if (fitsWidth) size.x = needed.x + edges.x;
  if (fitsHeight) size.y = needed.y + edges.y;
  rect().SetSize(size);
  const Vec2 part = PartOf(align), free = size - edges - needed;
  const Vec2 corner =
      Vec2(rect().Min().x + padding.x + free.x * part.x, rect().Max().y - padding.w - free.y * (1 - part.y));
  for (size_t i = 0; i < children_.size(); ++i) {
    Rect& child = *children_[i];
    const Vec2 lowerLeft = corner + Vec2(places_[i].x, -places_[i].y - child.Height());
    child.object().SetPosition(Vec3(lowerLeft - child.Min(), child.object().Position().z));
  }
}
Vec2 LayoutGroup::Place(const std::vector<Rect*>&, Vec2, std::vector<Vec2>&) { return Vec2(0); }

// A child whose size was changed arranges itself anew: its text may need more lines.
static void SetChildSize(Rect& child, int axis, float length) {
  Vec2 size = child.Size();
  if (size[axis] == length) return;
  size[axis] = length;
  child.SetSize(size);
  Layout::ArrangeBelow(child.object());
}
static Vec2 PlaceInLine(int axis, const std::vector<Rect*>& children, Vec2 room, std::vector<Vec2>& places,
                        float spacing, bool stretches, Align align) {
  Vec2 whole{0};
  const int across = 1 - axis;
  for (size_t i = 0; i < children.size(); ++i) {
    if (stretches) SetChildSize(*children[i], across, room[across]);
    places[i][axis] = whole[axis];
    whole[axis] += children[i]->Size()[axis] + (i + 1 < children.size() ? spacing : 0);
    whole[across] = std::max(whole[across], children[i]->Size()[across]);
  }
  const Vec2 part{PartOf(align).x, 1 - PartOf(align).y};
  for (size_t i = 0; i < children.size(); ++i)
    places[i][across] = (whole[across] - children[i]->Size()[across]) * part[across];
  return whole;
}
Vec2 HorizontalLayout::Place(const std::vector<Rect*>& children, Vec2 room, std::vector<Vec2>& places) {
  return PlaceInLine(0, children, room, places, spacing, stretches, align);
}
Vec2 VerticalLayout::Place(const std::vector<Rect*>& children, Vec2 room, std::vector<Vec2>& places) {
  return PlaceInLine(1, children, room, places, spacing, stretches, align);
}

Vec2 GridLayout::Place(const std::vector<Rect*>& children, Vec2 room, std::vector<Vec2>& places) {
  const Vec2 pitch = cell + spacing;
  const int fitting = pitch.x > 0 ? int((room.x + spacing.x + 0.01f) / pitch.x) : 1;
  const size_t across = size_t(std::max(1, columns > 0 ? columns : fitting));
  for (size_t i = 0; i < children.size(); ++i) {
    children[i]->SetSize(cell);
    places[i] = pitch * Vec2(float(i % across), float(i / across));
  }
  const size_t rows = (children.size() + across - 1) / across;
  return glm::max(Vec2(0), pitch * Vec2(float(std::min(across, children.size())), float(rows)) - spacing);
}

FIELDS(Layout)
FIELDS(FitText, width, height, mostWidth, margin)
FIELDS(LayoutGroup, padding, align, fitsWidth, fitsHeight)
FIELDS(HorizontalLayout, spacing, stretches)
FIELDS(VerticalLayout, spacing, stretches)
FIELDS(GridLayout, cell, spacing, columns)

}  // namespace engine
