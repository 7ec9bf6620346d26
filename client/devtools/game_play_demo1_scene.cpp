/*
 * Plays the board's dragons as a snake: a head that a drag moves, and a tail in litDragon. The
 * dragons themselves belong to the GamePlayScene's table, through which they are created, removed
 * and merged; its events come back to OnGamePlayerEvent, which keeps litDragon in step. After an
 * append or a merge, InitTail links the overlays anew, and a routine goes on merging equal dragons
 * until a pass finds no more. The menu reaches the scene through Instance, so the scene must have
 * started first.
 */
#include "client/devtools/game_play_demo1_scene.h"

#include "client/battle/scenes/movers.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/ui/widgets.h"
#include "engine/objects/scene.h"
#include "engine/system/random.h"

namespace VelGame {

using Dragon = MemGamePlay::Dragon;

static MemGamePlay& Table() { return *GamePlayScene::Instance->memData; }
static PanelDragonMapController& OverlayOf(Dragon dragon) {
  return *GamePlayScene::Instance->Dragon->GetDragonUI(dragon);
}
static SnakeMoveController& LinkOf(Dragon dragon) {
  return OverlayOf(dragon).object().Need<SnakeMoveController>();
}

void GamePlayDemo1Scene::OnStarted() {
  Instance = this;
  Table().AddListener(this, &GamePlayDemo1Scene::OnGamePlayerEvent);
  OnTap(touchEgg, this, &GamePlayDemo1Scene::CreateLitDragon);
  OnTap(touchReset, this, &GamePlayDemo1Scene::Reset);
  CreateSupDragon();
}

void GamePlayDemo1Scene::Reset() {
  // A copy, since a RemoveDragon event erases from litDragon and would invalidate the iterators of
  // a loop over the member itself.
  const auto tail = litDragon;
  for (auto dragon = tail.rbegin(); dragon != tail.rend(); ++dragon) Table().RemoveMemDataEvent(*dragon);
  engine::Scenes::Get().Load("GamePlayScene2");
}

// --- the head ---

void GamePlayDemo1Scene::CreateSupDragon() {
  const int32_t id = engine::Random::Shared().Int(21, 50);
  engine::Vec2 place(0);
  // The old head's place is read before its removal, so the new one appears there; the first head
  // starts at (0, 0).
  if (mainDragon) {
    place = {mainDragon->x, mainDragon->y};
    Table().RemoveMemDataEvent(mainDragon);
  }
  mainDragon = Table().CreateDebugDragonEvent(id, place.x, place.y, -1, 1);
  auto& overlay = OverlayOf(mainDragon);
  overlay.SetTouch(false);
  overlay.isOpenFire = overlay.isCanMerge = false;
  LinkOf(mainDragon).maxLen = 250;
  // This runs for each new head. Clearing first leaves one handler, so a drag's delta counts once.
  dragMoveDragon->RemoveAllListener();
  dragMoveDragon->dragEvent.Add(this, &GamePlayDemo1Scene::OnDragMoveDragon);
}

void GamePlayDemo1Scene::OnDragMoveDragon(engine::PointerEvent& event) {
  // Looked up at each event, so that the same handler also serves a head that has replaced an
  // earlier one.
  auto& head = OverlayOf(mainDragon).rect();
  head.SetAnchored(head.Anchored() + event.delta);
}

// --- the tail ---

void GamePlayDemo1Scene::CreateLitDragon() {
  // TailEnd() is dereferenced, so a head must exist by now; OnStarted creates it.
  const Dragon dragon = Table().CreateDebugDragonEvent(1, TailEnd()->x, TailEnd()->y, -1, 1);
  LinkOf(dragon).maxLen = 150;
  Append(dragon);
  MergeDragon();
}

void GamePlayDemo1Scene::Append(Dragon dragon) {
  OverlayOf(dragon).SetTouch(false);
  // Must come before push_back: afterwards TailEnd() could be the new dragon itself instead of the
  // one it joins.
  OverlayOf(dragon).SetUIPos(OverlayOf(TailEnd()).object().WorldPosition());
  litDragon.push_back(dragon);
  InitTail();
}

void GamePlayDemo1Scene::OnGamePlayerEvent(EEventType type, const GEventArg& arg) {
  const auto* dragon = arg.Get<Dragon>(0);
  if (dragon && type == EEventType::RemoveDragon) std::erase(litDragon, *dragon);
  if (dragon && type == EEventType::MergeNewPlayerDragon) Append(*dragon);
}

void GamePlayDemo1Scene::InitTail() {
  std::ranges::sort(litDragon, std::greater(), [](Dragon dragon) { return dragon->stData->id(); });
  // Goes from the last dragon forward, handing each one its follower. With ids 5, 3, 1: 1 gets
  // none, 3 gets 1, 5 gets 3 and the head gets 5. With no tail the head's link is emptied.
  engine::Ref<engine::Object> follower;
  for (auto dragon = litDragon.rbegin(); dragon != litDragon.rend(); ++dragon) {
    LinkOf(*dragon).tailObject = follower;
    follower = OverlayOf(*dragon).object();
  }
  if (mainDragon) LinkOf(mainDragon).tailObject = follower;
}

// --- merging ---

void GamePlayDemo1Scene::MergeDragon() {
  // A dragon added while the routine waits is found by its next pass, so one routine is enough.
  if (!co_MergeDragon_) co_MergeDragon_ = Start(IE_MergeDragon());
}

engine::Routine GamePlayDemo1Scene::IE_MergeDragon() {
  for (bool merged = true; merged;) {
    co_await engine::Seconds(0.5f);
    merged = false;
    // The size is read at each step because a merge can change the list. An entry that the index
    // skips thereby gets its turn in the next pass, which follows any merge.
    for (size_t index = 0; index < litDragon.size(); ++index)
      if (MergeWithLater(index)) {
        InitTail();
        merged = true;
      }
  }
}

bool GamePlayDemo1Scene::MergeWithLater(size_t index) {
  constexpr int32_t lastMerging = 8;
  const Dragon first = litDragon[index];
  // Two dragons of id 8 may still merge; from id 9 on they stay as they are.
  if (first->toDel || first->stData->id() > lastMerging) return false;
  for (size_t later = index + 1; later < litDragon.size(); ++later) {
    const Dragon second = litDragon[later];
    if (second->toDel || !OverlayOf(second).isCanMerge || second->stData->id() != first->stData->id())
      continue;
    // A refused pair leads on to the next candidate. After a merge it returns at once, as the
    // positions may no longer hold.
    if (Table().MergeDragonEvent(first, second, Msg::EMDTNormal)) return true;
  }
  return false;
}

// --- the menu ---

void PanelDemo1Debug::OnStarted() {
  OnTap(showTouch, this, [this] { Slide(!isShow); });
  OnTap(btnCreateSupDragon, this, [this] {
    GamePlayDemo1Scene::Instance->CreateSupDragon();
    CloseMenu();
  });
  OnTap(btnCreateLitDragon, this, [this] {
    GamePlayDemo1Scene::Instance->CreateLitDragon();
    CloseMenu();
  });
}

void PanelDemo1Debug::Slide(bool opens) {
  // Stores the new state and compares the old one, so closing a closed menu starts no movement.
  if (std::exchange(isShow, opens) == opens) return;
  for (size_t i = 0; i < showImage.size(); ++i) SetShown(showImage[i], i == size_t(opens));
  engine::MoveAnchoredTo(object(), {opens ? rect().Width() : 0, 0}, 0.5f);
}

FIELDS(GamePlayDemo1Scene, touchEgg, touchReset, dragMoveDragon)
FIELDS(PanelDemo1Debug, showImage, showTouch, btnCreateSupDragon, btnCreateLitDragon)

}  // namespace VelGame
