/*
 * Scales each canvas to the screen and keeps the list of enabled ones, which All sorts by order
 * whenever it is asked.
 */
#include "engine/ui/canvas.h"

#include "engine/scene/display.h"

namespace engine {

void Canvas::Fit() {
  // On a screen of 1080 x 1920 the factors are 1 and 0.8; the smaller one wins, and the rectangle
  // becomes 1350 x 2400 units.
  fitted_ = Display::size;
  const Vec2 fit = Display::size / designSize;
  const float factor = std::min(fit.x, fit.y);
  object().SetScale(factor);
  object().SetWorldPosition(Vec3(rect().pivot * Display::size, 0));
  rect().SetSize(Display::size / factor);
}
void Canvas::OnFrame() {
  if (fitted_ != Display::size) Fit();
}

namespace {
struct ShownCanvases : WorldPart {
  std::vector<Ref<Canvas>> all;
};
std::vector<Ref<Canvas>>& ShownList() { return World::Get().Part<ShownCanvases>().all; }
}  // namespace

void Canvas::OnEnabled() { ShownList().push_back(this); }
void Canvas::OnDisabled() { std::erase(ShownList(), Ref<Canvas>(this)); }
const std::vector<Ref<Canvas>>& Canvas::All() {
  auto& all = ShownList();
  // The strict comparison leaves equal orders in the sequence in which they were enabled.
  for (size_t i = 1; i < all.size(); ++i)  // nearly always in order already
    for (size_t j = i; j > 0 && all[j]->order < all[j - 1]->order; --j) std::swap(all[j], all[j - 1]);
  return all;
}

FIELDS(Canvas, order)
FIELDS(CanvasGroup, alpha, interactable, takesHits)
FIELDS(Mask)

}  // namespace engine
