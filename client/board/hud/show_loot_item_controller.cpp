/*
 * Two separate controllers for loot. The first sends copies of an interface object along random
 * curves: its public calls end in Burst, which makes the paths once and starts one Fly for each
 * copy, and each copy destroys itself at the end of its sequence. The second drops gold under
 * lootItemRoot, where it stays until a StageOver event arrives. A win drops more gold, waits,
 * draws everything into the reward box and then clears the root; any other result clears it at
 * once.
 */
#include "client/board/hud/show_loot_item_controller.h"

#include "client/board/scene/game_play_scene.h"
#include "client/core/common_utils.h"
#include "client/stages/stage_system.h"
#include "engine/system/random.h"
#include "engine/ui/layout.h"
#include "engine/ui/ui_tweens.h"

namespace VelGame {

using engine::Ease;
using engine::Random;
using engine::Ref;
using engine::Sequence;
using engine::Vec3;

// --- ShowUILootItemController ---

std::vector<ShowUILootItemController::Path> ShowUILootItemController::CreatePath(Object source,
                                                                                 Object target) const {
  const Vec3 from = source->WorldPosition(), to = target->WorldPosition();
  // With offsetPosY.x at 500 the curve's middle point lies 250 to 500 design pixels above the
  // source when the target is higher, and as far below it otherwise.
  const int32_t most = int32_t(offsetPosY.x), least = most / 2;
  std::vector<Path> paths;
  for (int32_t i = 0; i < 10; ++i) {
    const int32_t x = Random::Shared().Int(int32_t(offsetPosX.x), int32_t(offsetPosX.y));
    const int32_t y = to.y > from.y ? Random::Shared().Int(least, most) : Random::Shared().Int(-most, -least);
    // The world scale turns design pixels into world lengths, so the curves keep their shape at
    // any size of the canvas.
    const Vec3 bend = Vec3(float(x), float(y), 0) * object().WorldScale().x;
    paths.push_back(BezierUtils::GetBeizerList(from, from + bend, to, 20));
  }
  return paths;
}
float ShowUILootItemController::LenPath(const Path& path) {
  float length = 0;
  // Adds up the straight pieces between neighbouring points; a path of fewer than two points has
  // length 0.
  for (size_t i = 1; i < path.size(); ++i) length += glm::distance(path[i - 1], path[i]);
  return length;
}

void ShowUILootItemController::CreateObject(Object source, Object target, Object flyObj, int32_t num,
                                            float delayTime) {
  Burst(source, target, flyObj, num, delayTime, true);
}
void ShowUILootItemController::CreateObjectWithoutScale(Object source, Object target, Object flyObj,
                                                        int32_t num, float delayTime) {
  Burst(source, target, flyObj, num, delayTime, false);
}

void ShowUILootItemController::Burst(Object source, Object target, Object flyObj, int32_t num,
                                     float delayTime, bool pops) {
  if (!source || !target || !flyObj) return;
  engine::Layout::ArrangeAll();  // a source that has just been opened doesn't stand in its place yet
  const std::vector<Path> paths = CreatePath(source, target);
  for (int32_t i = 0; i < num; ++i) {
    // The upper bound is left out of the draw, so the index stays inside the list. Several copies
    // may take the same path.
    const Path& path = paths[size_t(Random::Shared().Int(0, int32_t(paths.size())))];
    // The copies leave 0.02 seconds apart: with a delay of 0.1 the first waits 0.1 seconds and the
    // sixth 0.2.
    Fly(source, *flyObj, path, float(i) * 0.02f + delayTime, pops);
  }
}

void ShowUILootItemController::Fly(Object source, const engine::Object& flyObj, const Path& path, float wait,
                                   bool pops) {
  const Ref<engine::Object> icon = engine::Clone(flyObj, object());
  // Hidden until its wait is over, or it would be seen lying at the place where it was cloned.
  icon->Hide();
  if (icon->rect()) {  // as large as it was, whatever its place there was
    icon->rect()->anchorMin = icon->rect()->anchorMax = engine::Vec2(0.5f);
    icon->rect()->SetSize(flyObj.rect()->Size());
  }
  const auto image = icon->Find<engine::Image>();
  if (image) image->takesHits = false;
  // Read before the pop changes it, because the flight shrinks the copy back to this scale.
  const Vec3 scale = icon->Scale();
  if (pops) icon->SetScale(0.75f);

  const float unit = object().WorldScale().x;
  const Vec3 aside = Vec3(Random::Shared().Int(-20, 20), Random::Shared().Int(-20, 20), 0) * unit;
  constexpr float speed = 400;
  // The unit is in both the length and the speed and cancels out: 800 design pixels take 2 seconds
  // at every canvas scale.
  const float seconds = LenPath(path) / (speed * unit);
  Sequence flight(icon);
  // The source may be gone when the wait ends, so its present position is kept to fall back on.
  flight.Interval(wait).Call([icon, source, aside, was = source->WorldPosition()] {
    icon->SetWorldPosition((source ? source->WorldPosition() : was) + aside);
    icon->Show();
  });
  if (pops) flight.Append(engine::ScaleTo(icon, 2, 0.5f).With(Ease::outElastic));
  flight.Append(engine::MovePath(icon, path, seconds).With(Ease::inCubic));
  // Joined to the move but delayed by half of it, so the copy shrinks during the second half of
  // the flight and has its own size on arrival.
  if (pops) flight.Join(engine::ScaleTo(icon, scale, seconds / 2).After(seconds / 2));
  if (image) flight.Append(engine::Fade(Ref<engine::Graphic>(image), 0, 0.5f));
  flight.Call([icon] { engine::Destroy(icon); });
}

// --- ShowLootItemController ---

// A point of the screen on the plane z = 0, where the gold lies.
static Vec3 Below(engine::Vec2 screenPoint) {
  // The depth handed over is the camera's distance from the plane: a camera at z = -10 gives 10.
  // Without a camera the gold lands at the origin.
  const auto camera = GamePlayScene::Instance->camera3DUI;
  return camera ? camera->ScreenToWorld({screenPoint, -camera->object().WorldPosition().z}) : Vec3(0);
}
Ref<engine::Object> ShowLootItemController::DropGold(engine::Vec2 screenPoint) {
  engine::Object& gold = engine::Clone(*goldItem, *lootItemRoot);
  gold.SetWorldPosition(Below(screenPoint));
  gold.Show();
  return gold;
}
Ref<engine::Object> ShowLootItemController::CreateSceneGold(Ref<engine::Object> posObject) {
  return DropGold(engine::Vec2(posObject->WorldPosition()));
}
void ShowLootItemController::CreateDeadGold(int32_t num) {
  for (int32_t i = 0; i < num; ++i) {
    // All pieces start at the same point; the random turn and the two-second drift spread them
    // out.
    const auto gold = DropGold(engine::Vec2(StageSystem::Instance().lastDeathNPCPos));
    gold->SetRotation({0, float(Random::Shared().Int(0, 180)), 0});
    engine::MoveBy(gold, {Random::Shared().Int(-10, 10), Random::Shared().Int(-10, 10), 0}, 2);
  }
}
engine::Routine ShowLootItemController::IE_TweenToBox() {
  CreateDeadGold(10);
  // As long as the drift in CreateDeadGold, so the pieces have come to rest before they are
  // gathered.
  co_await engine::Seconds(2);
  const auto rewardBox = GamePlayScene::Instance->saveRewardBox;
  // With no box to fly to, or nothing to gather, the gold is just removed.
  if (!rewardBox || !lootItemRoot->ChildCount()) co_return DelAllItem();
  // A box with a rect belongs to the interface, so its position is a screen point and must be
  // brought onto the gold's plane. Any other box already has a usable world position.
  const Vec3 box =
      rewardBox->rect() ? Below(engine::Vec2(rewardBox->WorldPosition())) : rewardBox->WorldPosition();
  Sequence gather(this);
  for (size_t i = 0; i < lootItemRoot->ChildCount(); ++i)
    gather.Join(engine::MoveWorldTo(lootItemRoot->Child(i), box, 1));
  // Clearing waits for the end of the joined moves, since it destroys the very objects that they
  // move.
  gather.Call([this] { DelAllItem(); });
}
void ShowLootItemController::DelAllItem() { engine::DestroyChildren(*lootItemRoot); }

void ShowLootItemController::OnGameStageEvent(EEventType type, const GEventArg& arg) {
  const auto* stage = arg.Get<Ref<MemStageChapter>>(0);
  if (type != EEventType::StageOver || !stage) return;
  if ((*stage)->result == Msg::Win)
    Start(IE_TweenToBox());
  else
    DelAllItem();
}

FIELDS(ShowUILootItemController, offsetPosX, offsetPosY)
FIELDS(ShowLootItemController, goldItem, lootItemRoot)

}  // namespace VelGame
