// How new dragons come onto the board.
#include "client/board/boosters/panel_lit_dragon_controller.h"
#include "client/board/scene/dragon_controller.h"
#include "client/board/scene/dragon_map_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/board/scene/panel_sup_dragon_grid_controller.h"
#include "client/data/data_system.h"
#include "client/data/dragon_system.h"
#include "client/net/requests.h"
#include "client/stages/panel_stroy_set_dragon_grid_controller.h"
#include "client/stages/story_set_scene.h"
#include "client/ui/ui_system.h"

namespace VelGame {

using engine::Seconds;
using engine::Vec2;
using engine::Vec3;
using Dragon = DragonController::Dragon;

static Vec2 OnScreen(engine::Ref<engine::Object> place) {
  return place ? Vec2(place->WorldPosition()) : Vec2(0);
}
static engine::Ref<engine::Object> At(const std::vector<engine::Ref<engine::Object>>& list, int32_t index) {
  return index >= 0 && size_t(index) < list.size() ? list[size_t(index)] : nullptr;
}

static engine::Ref<engine::Object> GoldCell(int32_t index) {
  const auto panel = GamePlayScene::Instance->goldDragon;
  return panel ? panel->CardAt(index) : nullptr;
}

// --- little dragons ---

void DragonController::CloseLitDragon(Dragon memData) {
  const auto overlay = GetDragonUI(memData);
  if (!overlay || !memData->IsLitDragon() || memData->charater == EBattleUnitCharacter::NPC ||
      memData->isVStageLitDragon || memData == MemGamePlay::live->VMemDragon ||
      DragonSystem::Instance().sceneType != DragonSystem::DragonSceneType::PlayScene)
    return;
  overlay->isOpenFire = false;
  overlay->SetFirePoint(false, false);
  overlay->SetCollider(false);
  memData->foreverDead = true;
}
void DragonController::OpenLitDragon(Dragon memData) {
  const auto overlay = GetDragonUI(memData);
  if (!overlay || !memData->IsLitDragon()) return;
  overlay->isOpenFire = true;
  overlay->SetFirePoint(isAllDragonFire, false);
  overlay->SetCollider(true);
  memData->foreverDead = false;
}

// Lets it fly to where it stands. Its overlay is there already, hidden until it arrives.
void DragonController::FlyIn(Standing dragon, engine::Ref<engine::Object> from, float jumpHeight) {
  CloseLitDragon(dragon.dragon);
  dragon.ui->ResetPosByDragonMap();
  dragon.ui->object().Hide();
  const engine::Ref<engine::Object> model = dragon.map->object();
  const Vec3 goal = model->WorldPosition();
  const auto& ui = UISystem::Instance();
  const Vec3 start = ui.UIAnchoredPos2Scene(from, ui.dragonCameraHeight);
  model->SetWorldPosition({start.x, goal.y, start.z});
  dragon.map->Pop();
  engine::Jump(model, goal, jumpHeight, 1, 1).With(engine::Ease::outCubic).Then(this, [this, dragon] {
    if (!dragon.dragon || !dragon.ui) return;
    OpenLitDragon(dragon.dragon);
    dragon.ui->object().Show();
  });
}
void DragonController::TweenDragonHatch(Map dragonMap, Overlay dragonUI, Dragon memData) {
  FlyIn({memData, dragonMap, dragonUI}, GamePlayScene::Instance->UIEgg, 5);
}
void DragonController::TweenEnterSceneDragon(Map dragonMap, Overlay dragonUI, Dragon memData, int32_t uiIdx) {
  FlyIn({memData, dragonMap, dragonUI}, GoldCell(uiIdx), 0);
}

// A gold little dragon flies onto one in the scene, and the two become the next step.
engine::Routine DragonController::IE_GoldDragonEnterScene(Dragon oldDragon, Dragon newDragon, int32_t uiIdx) {
  auto& player = Player();
  const auto table = table_;
  newDragon->toDel = true;  // until it has a body, no scroll and no merge may take it
  const auto panel = GamePlayScene::Instance->goldDragon;
  const auto card = GoldCell(uiIdx);
  if (const auto overlay = GetDragonUI(oldDragon)) overlay->SetTouch(false);  // it must keep its slot
  co_await Seconds(0.5f);
  if (panel) uiIdx = panel->SlotOf(card);  // the row may have moved up
  const auto* gold = player.GetGoldDragon(uiIdx);
  const auto goal = GetDragonMap(oldDragon);
  if (!newDragon || !gold || !goal) {  // it has gone elsewhere: all stays as it was
    if (oldDragon) oldDragon->toDel = false;
    if (const auto overlay = GetDragonUI(oldDragon)) overlay->SetTouch(true);
    if (panel) panel->Release(card);
    if (table->RemoveMemData(newDragon)) newDragon->Delete();
    co_return;
  }
  Msg::NotifyMergeSceneLitDragon notice;
  notice.mutable_newdragon()->set_id(gold->id() + 1);
  notice.mutable_newdragon()->set_gridindex(newDragon->GridId);
  *notice.mutable_golddragon() = *gold;
  *notice.mutable_scenedragon() = oldDragon->ToDragonPosEn().value_or(Msg::DragonPosEntity());

  const Map flying = CreateDragonMap(oldDragon->stData->id());
  flying->PlaceUnder(OnScreen(GoldCell(uiIdx)));
  MoveWorldTo(flying->object(), goal->object().WorldPosition(), 0.5f);
  Notify(notice);
  if (panel) panel->RemoveUILitDragon(uiIdx);
  // The account changes together with the server's: the scene may be left before the flight ends.
  player.RemoveDragonEntity(oldDragon);
  player.RmStageDragon(oldDragon);
  AddToPlayer(newDragon);
  co_await Seconds(0.5f);

  if (table->RemoveMemData(oldDragon)) DelDragonMap(oldDragon);
  engine::Destroy(flying->object());
  if (!newDragon) co_return;
  newDragon->toDel = false;
  Welcome(newDragon).ui->SetTouch(false);
}

// --- super dragons ---

namespace {
// Counts one entrance for as long as its routine lives, however that ends.
struct Entering {
  engine::Ref<DragonController> scene;
  int32_t count;
  Entering(DragonController& controller, int32_t dragons) : scene(&controller), count(dragons) {
    scene->EnterDragonNum += count;
  }
  ~Entering() {
    if (scene) scene->EnterDragonNum -= count;
  }
};
}  // namespace

// Its model alone, under that place of the screen, with a movement that plays from its beginning.
DragonController::Map DragonController::Debut(Dragon dragon, engine::Ref<engine::Object> place,
                                              const std::string& movement) {
  const Map map = CreateDragonMap(dragon);
  map->PlaceUnder(OnScreen(place));
  map->PlayFromStart(movement);
  return map;
}

// Shows itself in the middle of the screen, then takes its cell.
engine::Routine DragonController::IE_CreateEnterDragon(Dragon dragonData) {
  const auto scene = GamePlayScene::Instance;
  const int32_t before = EnterDragonNum;
  const Entering entering(*this, 1);
  const auto blocker = At(scene->touchList, 0);  // keeps fingers off
  co_await engine::Until([] { return !GamePlayScene::Guide || !GamePlayScene::Guide->HasDialog(); });
  if (before) co_await Seconds(float(before) * 5);
  if (blocker) blocker->Show();
  co_await engine::NextFrame();
  if (dragonData) {  // a new team may send it away at any step
    const Map map = Debut(dragonData, playEnterDragonTransform, "debut");
    map->SetTopLayer();
    co_await Seconds(6);
    if (map && dragonData) map->PlaceUnder(OnScreen(At(scene->supDragonGrid->gridList, dragonData->GridId)));
    co_await Seconds(2.3f);
    if (map) map->object().Hide();
    co_await engine::NextFrame();
    if (map && dragonData) {
      map->SetPlayerLayer();
      CreateDragonUI(dragonData, map);
      UpdateListDragonBulletA();
      map->object().Show();
      MergeEffect(map);
    }
    co_await Seconds(1);
  }
  if (blocker && EnterDragonNum == 1) blocker->Hide();  // else the next entrance needs it
}

// --- the story ---

static engine::Ref<engine::Object> StoryCell(Dragon dragon) {
  return At(StorySetScene::Instance->supDragonGrid->gridList, dragon->GridId);
}

engine::Routine DragonController::IE_CreateEnterDragonForStroySetMain(Dragon dragonData) {
  const Entering entering(*this, 1);
  co_await engine::NextFrame();
  const Map map = Debut(dragonData, playEnterDragonTransform, "debut");
  co_await Seconds(6);
  map->PlaceUnder(OnScreen(StoryCell(dragonData)));
  co_await Seconds(2.3f);
  map->object().Hide();
  co_await engine::NextFrame();
  CreateDragonUI(dragonData, map);
  map->object().Show();
}
engine::Routine DragonController::InitStroySetMainPlayerDragon(Dragon dragonMap) {
  Start(IE_CreateEnterDragonForStroySetMain(dragonMap));
  co_await Seconds(6.5f);
}

engine::Routine DragonController::IE_CreateEnterDragonForStroySetOther(MemGamePlay::DragonList dragonMaps) {
  const Entering entering(*this, int32_t(dragonMaps.size()));
  co_await engine::NextFrame();
  for (auto& dragon : dragonMaps) Debut(dragon, StoryCell(dragon), "debut_01");
  co_await Seconds(2);
  for (auto& dragon : dragonMaps)
    if (const auto map = GetDragonMap(dragon)) CreateDragonUI(dragon, map);
}

}  // namespace VelGame
