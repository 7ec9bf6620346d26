#include "client/board/hud/show_loot_item_controller.h"

#include "client/board/scene/game_play_scene.h"
#include "client/core/common_utils.h"
#include "client/stages/stage_system.h"
#include "engine/system/random.h"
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
  const int32_t most = int32_t(offsetPosY.x), least = most / 2;
  std::vector<Path> paths;
  for (int32_t i = 0; i < 10; ++i) {
    const int32_t x = Random::Shared().Int(int32_t(offsetPosX.x), int32_t(offsetPosX.y));
    const int32_t y = to.y > from.y ? Random::Shared().Int(least, most) : Random::Shared().Int(-most, -least);
    const Vec3 bend = Vec3(float(x), float(y), 0) * object().WorldScale().x;
    paths.push_back(BezierUtils::GetBeizerList(from, from + bend, to, 20));
  }
  return paths;
}
float ShowUILootItemController::LenPath(const Path& path) {
  float length = 0;
  for (size_t i = 1; i < path.size(); ++i) length += glm::distance(path[i - 1], path[i]);
  return length;
}

void ShowUILootItemController::CreateObject(Object source, Object target, Object flyObj, int32_t num,
                                            float delayTime) {
  Start(Burst(source, target, flyObj, num, delayTime, true));
}
void ShowUILootItemController::CreateObjectWithoutScale(Object source, Object target, Object flyObj,
                                                        int32_t num, float delayTime) {
  Start(Burst(source, target, flyObj, num, delayTime, false));
}

// Waits for a frame at least: then a source that has just been opened stands in its place.
engine::Routine ShowUILootItemController::Burst(Object source, Object target, Object flyObj, int32_t num,
                                                float delayTime, bool pops) {
  co_await engine::Seconds(delayTime);
  if (!source || !target || !flyObj) co_return;
  const std::vector<Path> paths = CreatePath(source, target);
  for (int32_t i = 0; i < num; ++i) {
    const Path& path = paths[size_t(Random::Shared().Int(0, int32_t(paths.size())))];
    Fly(*flyObj, source->WorldPosition(), path, float(i) * 0.02f, pops);
  }
}

void ShowUILootItemController::Fly(const engine::Object& flyObj, Vec3 from, const Path& path, float wait,
                                   bool pops) {
  const Ref<engine::Object> icon = engine::Clone(flyObj, object());
  icon->Hide();
  if (icon->rect()) {  // as large as it was, whatever its place there was
    icon->rect()->anchorMin = icon->rect()->anchorMax = engine::Vec2(0.5f);
    icon->rect()->SetSize(flyObj.rect()->Size());
  }
  const auto image = icon->Find<engine::Image>();
  if (image) image->takesHits = false;
  const Vec3 scale = icon->Scale();
  if (pops) icon->SetScale(0.75f);

  const float unit = object().WorldScale().x;
  from += Vec3(Random::Shared().Int(-20, 20), Random::Shared().Int(-20, 20), 0) * unit;
  const float seconds = LenPath(path) / (speed * unit);
  Sequence flight(icon);
  flight.Interval(wait).Call([icon, from] {
    icon->SetWorldPosition(from);
    icon->Show();
  });
  if (pops) flight.Append(engine::ScaleTo(icon, popScale, 0.5f).With(Ease::outElastic));
  flight.Append(engine::MovePath(icon, path, seconds).With(Ease::inCubic));
  if (pops) flight.Join(engine::ScaleTo(icon, scale, seconds / 2).After(seconds / 2));
  if (image) flight.Append(engine::Fade(Ref<engine::Graphic>(image), 0, 0.5f));
  flight.Call([icon] { engine::Destroy(icon); });
}

// --- ShowLootItemController ---

Ref<engine::Object> ShowLootItemController::DropGold(engine::Vec2 screenPoint) {
  const auto camera = GamePlayScene::Instance->camera3DUI;
  const float depth = -camera->object().WorldPosition().z;  // the plane z = 0
  engine::Object& gold = engine::Clone(*goldItem, *lootItemRoot);
  gold.SetWorldPosition(camera->ScreenToWorld({screenPoint, depth}));
  gold.Show();
  return gold;
}
Ref<engine::Object> ShowLootItemController::CreateSceneGold(Ref<engine::Object> posObject) {
  return DropGold(engine::Vec2(posObject->WorldPosition()));
}
void ShowLootItemController::CreateDeadGold(int32_t num) {
  for (int32_t i = 0; i < num; ++i) {
    const auto gold = DropGold(engine::Vec2(StageSystem::Instance().lastDeathNPCPos));
    gold->SetRotation({0, float(Random::Shared().Int(0, 180)), 0});
    engine::MoveBy(gold, {Random::Shared().Int(-10, 10), Random::Shared().Int(-10, 10), 0}, 2);
  }
}
engine::Routine ShowLootItemController::IE_TweenToBox() {
  CreateDeadGold(10);
  co_await engine::Seconds(2);
  if (!lootItemRoot->ChildCount()) co_return;
  const Vec3 box = GamePlayScene::Instance->saveRewardBox->WorldPosition();
  Sequence gather(this);
  for (size_t i = 0; i < lootItemRoot->ChildCount(); ++i)
    gather.Join(engine::MoveWorldTo(lootItemRoot->Child(i), box, 1));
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

FIELDS(ShowUILootItemController, offsetPosX, offsetPosY, speed, popScale)
FIELDS(ShowLootItemController, goldItem, lootItemRoot)

}  // namespace VelGame
