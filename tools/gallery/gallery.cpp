/*
 * Runs a gallery screen in which a dragon can be chosen, animated, renamed, resized and
 * celebrated. Open loads the scene and puts a Gallery into it; OnStarted then connects the
 * controls to the methods, fills the heads and the list, and starts the endless movements. Heads
 * and list rows both end in Choose, which swaps the mesh of the one model, dragon_. Controls are
 * found by their paths in the scene, so those names must match.
 */
#include "tools/gallery/gallery.h"

#include "engine/objects/scene.h"
#include "engine/scene/line.h"
#include "engine/scene/particles.h"
#include "engine/system/text_format.h"
#include "engine/ui/ui_tweens.h"

namespace engine {

static constexpr int dragonCount = 20;
static std::string NameOfDragon(int dragon) { return Format("little_{0:D2}", dragon); }
static std::string HeadOfDragon(int dragon) {
  return "SpriteAtlas/s_headSpriteAtlas/s_" + NameOfDragon(dragon);
}

void Gallery::Open() {
  auto& scenes = Scenes::Get();
  scenes.Load("Gallery");
  scenes.loaded.Add(World::Get().Root(), [](const std::string& name) {
    const auto scene = Scenes::Get().Find(name);
    // The check keeps a scene that already holds a Gallery from getting another, since each call
    // of Open adds a handler.
    if (name == "Gallery" && !scene->Find<Gallery>()) scene->Add<Gallery>();
  });
}
Ref<Object> Gallery::At(std::string_view path) const { return object().Child("Canvas")->Follow(path); }

void Gallery::OnStarted() {
  dragon_ = object().Follow("Stage/Dragon")->Find<Model>();
  // The name of a tab is the state that the model plays, so renaming a tab in the scene changes
  // what it starts. The tab being switched off is ignored.
  for (auto& tab : At("Panel/Tabs")->FindAllBelow<Toggle>())
    tab->changed.Add(this, [this, state = tab->Name()](bool on) {
      if (on) dragon_->Play(state);
    });
  Get<InputField>("Panel/Field")->ended.Add(this, &Gallery::Rename);
  Get<Slider>("Panel/Size")->changed.Add(this, &Gallery::Resize);
  Get<Button>("Panel/Celebrate")->clicked.Add(this, &Gallery::Celebrate);

  for (int dragon = 1; dragon <= dragonCount; ++dragon) {
    const auto head = Create("gallery/head", *At("Panel/Heads/Window/Content"));
    head->Child("Head")->Find<Image>()->sprite = HeadOfDragon(dragon);
    head->Find<Button>()->clicked.Add(this, [this, dragon] { Choose(dragon); });
  }
  const auto list = Get<ScrollList>("Panel/List");
  list->SetRow(this, &Gallery::DrawRow);
  for (int number = 1; number <= rowCount; ++number) list->Add(number);

  const auto comet = At("Comet");
  const Vec3 start = comet->WorldPosition();
  // Distances in world space follow the scale of the canvas, so the orbit keeps its proportion to
  // the screen.
  const float step = At(".")->Find<Canvas>()->ScaleFactor() * 420;
  std::vector<Vec3> ring;
  // 48 steps of 7.5 degrees make a full turn, so the last point is the start again and the loop
  // has no jump. Counting from 1 leaves out the start, where the comet already is.
  for (int i = 1; i <= 48; ++i) {
    const float turn = glm::radians(float(i) * 7.5f);
    ring.push_back(start + Vec3(1 - std::cos(turn), 0.72f * std::sin(turn), 0) * step);
  }
  MovePath(comet, ring, 4).With(Ease::linear).Loops(-1);
  RotateBy(comet, {0, 0, 360}, 2).With(Ease::linear).Loops(-1);
  Sequence(At("Clouds"))
      .Append(MoveBy(At("Clouds"), {60, 0, 0}, 6).With(Ease::inOutSine))
      .Append(MoveBy(At("Clouds"), {-60, 0, 0}, 6).With(Ease::inOutSine))
      .Loops(-1);
}

void Gallery::DrawRow(Object& row, int number, bool isRefresh) {
  if (!isRefresh) return;
  // Numbers count from 1 and the dragons repeat: row 20 shows dragon 20, row 21 dragon 1.
  const int dragon = (number - 1) % dragonCount + 1;
  row.Child("Head")->Find<Image>()->sprite = HeadOfDragon(dragon);
  row.Child("Name")->Find<Text>()->text = Format("Dragon {0:N0}", number);
  row.Child("Note")->Find<Text>()->text = Format("第 {0:N0} 条小龙", number);
  auto& clicked = row.Child("Call")->Find<Button>()->clicked;
  // A row may be drawn again for another number; without this its button would also choose the
  // earlier dragon.
  clicked.RemoveAll();
  clicked.Add(this, [this, dragon] { Choose(dragon); });
}

void Gallery::Choose(int dragon) {
  dragon_->SetMesh(NameOfDragon(dragon));
  PunchScale(dragon_->object(), Vec3(0.12f), 0.4f, 8);
}
void Gallery::Rename(std::string name) {
  Typewrite(Get<Text>("Name"), name.empty() ? "?" : std::move(name), 0.4f);
}
void Gallery::Resize(float size) { At("View")->SetScale(size); }

// The dragon jumps, the ribbon nods, coins fly to their counter.
void Gallery::Celebrate() {
  // A second start during the jump would mix two sets of moves, and the view might not come back
  // to its place.
  if (party_) return;
  const auto view = At("View"), title = At("Title");
  party_ = Sequence(this);
  party_.Append(MoveBy(view, {0, 90, 0}, 0.22f))
      .Join(ScaleTo(title, 1.12f, 0.22f))
      .Call([this] {
        for (auto& colour : At("Confetti")->FindAllBelow<Particles>()) {
          colour->SetEnabled(true);
          colour->Play();
        }
      })
      .Append(MoveBy(view, {0, -90, 0}, 0.3f).With(Ease::outBounce))
      .Join(ScaleTo(title, 1, 0.3f).With(Ease::outBack))
      .Interval(0.1f);
  Start(FlyCoins(8));
}
Routine Gallery::FlyCoins(int count) {
  const auto counter = At("Coins/Icon");
  for (int i = 0; i < count; ++i) {
    Object& coin = Clone(*counter, *At("."));
    const Vec3 from = At("Panel/Celebrate")->WorldPosition(), to = counter->WorldPosition();
    coin.SetWorldPosition(from);
    // The sideways bend goes through -120, -60, 0 and 60, so that coins in a row take different
    // ways.
    const Vec3 bend = Mix(from, to, 0.4f) + Vec3(float(i % 4 - 2) * 60, 0, 0);
    // The flight outlasts this turn of the loop, so the callback holds its own Ref to the coin
    // that it destroys.
    MovePath(coin, {bend, to}, 0.6f).With(Ease::inQuad).Then(coin, [coin = Ref<Object>(coin)] {
      Destroy(coin);
    });
    co_await Seconds(0.05f);
  }
  // With 8 coins the count starts rolling after about 0.8 seconds: the first has landed at 0.6,
  // the last is due at 0.95.
  co_await Seconds(0.4f);
  RollTo(Get<Text>("Coins/Count"), coins_, coins_ + 100 * count, 0.5f, "{0:N0}");
  // Raised after RollTo has been given the old count as its start.
  coins_ += 100 * count;
  co_await PunchScale(counter, Vec3(0.25f), 0.4f, 8);
}

FIELDS(Gallery)

}  // namespace engine
