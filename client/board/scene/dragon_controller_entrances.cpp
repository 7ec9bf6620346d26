// How new dragons come onto the board.
#include "client/board/boosters/dark_filter_controller.h"
#include "client/board/boosters/panel_lit_dragon_controller.h"
#include "client/board/scene/dragon_controller.h"
#include "client/board/scene/dragon_map_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/board/scene/panel_sup_dragon_grid_controller.h"
#include "client/data/data_system.h"
#include "client/data/dragon_system.h"
#include "client/net/client_system.h"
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
  return panel ? At(panel->arrUIGrid, index) : nullptr;
}

// --- little dragons ---

void DragonController::CloseLitDragon(Dragon memData) {
  const auto overlay = GetDragonUI(memData);
  if (!overlay || !memData->IsLitDragon() || memData->charater == EBattleUnitCharacter::NPC ||
      memData->isVStageLitDragon ||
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
void DragonController::FlyIn(Standing dragon, engine::Ref<engine::Object> from, bool jumps) {
  CloseLitDragon(dragon.dragon);
  dragon.ui->ResetPosByDragonMap();
  dragon.ui->object().Hide();
  const engine::Ref<engine::Object> model = dragon.map->object();
  const Vec3 goal = model->Position();
  const auto& ui = UISystem::Instance();
  const Vec3 start = ui.UIAnchoredPos2Scene(from, ui.dragonCameraHeight);
  model->SetPosition({start.x, goal.y, start.z});
  dragon.map->Pop();
  const Vec3 from3D = model->Position();
  // Up means up the screen, too: seen from above, height alone would only make it larger.
  const Vec3 arc = jumps ? Vec3(0, 1, 1.4f) : Vec3(0);
  engine::Count(model, 0, 1, 1,
                [model, from3D, goal, arc](float t) {
                  model->SetPosition(engine::Mix(from3D, goal, t) + arc * (4 * t * (1 - t)));
                })
      .With(engine::Ease::outCubic)
      .Then(this, [this, dragon] {
        if (!dragon.dragon || !dragon.ui) return;
        OpenLitDragon(dragon.dragon);
        dragon.ui->object().Show();
      });
}
void DragonController::TweenDragonHatch(Standing dragon) {
  FlyIn(dragon, GamePlayScene::Instance->UIEgg, true);
}
void DragonController::TweenEnterSceneDragon(Standing dragon, int32_t uiIdx) {
  FlyIn(dragon, GoldCell(uiIdx), false);
}

// A gold little dragon flies onto one in the scene, and the two become the next step.
engine::Routine DragonController::IE_GoldDragonEnterScene(Dragon oldDragon, Dragon newDragon, int32_t uiIdx) {
  auto& player = *DataSystem::Instance().memPlayer;
  const auto table = table_;
  co_await Seconds(0.5f);
  const auto* gold = player.GetGoldDragon(uiIdx);
  const auto goal = GetDragonMap(oldDragon);
  if (!gold || !goal) {  // it has gone elsewhere: all stays as it was
    if (oldDragon) oldDragon->toDel = false;
    table->RemoveMemData(newDragon);
    newDragon->Delete();
    co_return;
  }
  Msg::NotifyMergeSceneLitDragon notice;
  notice.mutable_newdragon()->set_id(gold->id() + 1);
  notice.mutable_newdragon()->set_gridindex(newDragon->GridId);
  *notice.mutable_golddragon() = *gold;
  *notice.mutable_scenedragon() = oldDragon->ToDragonPosEn().value_or(Msg::DragonPosEntity());

  const Map flying = DragonMapController::Create(oldDragon->stData->id(), *dragonMapRoot);
  flying->SetPlayerLayer();
  flying->PlaceUnder(OnScreen(GoldCell(uiIdx)));
  MoveWorldTo(flying->object(), goal->object().WorldPosition(), 0.5f);
  ClientSystem::Instance().NotifyMsg(Msg::TheNotifyMergeSceneLitDragon, notice);
  if (const auto panel = GamePlayScene::Instance->goldDragon) panel->RemoveUILitDragon(uiIdx);
  co_await Seconds(0.5f);

  if (oldDragon) table->RemoveMemDataEvent(oldDragon);
  engine::Destroy(flying->object());
  Welcome(newDragon).ui->SetTouch(false);
  AddToPlayer(newDragon);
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

// Shows itself in the middle of the screen, then takes its cell.
engine::Routine DragonController::IE_CreateEnterDragon(Dragon dragonData) {
  const auto scene = GamePlayScene::Instance;
  const int32_t before = EnterDragonNum;
  const Entering entering(*this, 1);
  const auto blocker = At(scene->touchList, 0);  // keeps fingers off
  const auto lighten = [dark = darkFilterController, this] {
    const bool isLast = EnterDragonNum == 1;  // else the next one has the stage already
    if (isLast && dark && dark->showDrakFilterState()) dark->StopDraken();
  };
  co_await engine::Until([] { return !GamePlayScene::Guide || !GamePlayScene::Guide->HasDialog(); });
  if (before) co_await Seconds(float(before) * 5);
  if (blocker) blocker->Show();
  co_await engine::NextFrame();
  if (dragonData) {
    const Map map = CreateDragonMap(dragonData);
    map->SetTopLayer();
    map->PlaceUnder(OnScreen(playEnterDragonTransform));
    map->object().SetScale(2);
    map->Pop();
    map->PlayAnimation("debut");
    if (darkFilterController) darkFilterController->StartDarken();
    co_await Seconds(6);
    lighten();
    if (map && dragonData) {
      const Vec2 cell = OnScreen(At(scene->supDragonGrid->gridList, dragonData->GridId));
      const auto& ui = UISystem::Instance();
      MoveWorldTo(map->object(), ui.UIAnchoredPos2Scene(Vec3(cell, 0), ui.dragonCameraHeight), 0.8f)
          .With(engine::Ease::inOutCubic);
      engine::ScaleTo(map->object(), 1, 0.8f).With(engine::Ease::inOutCubic);
      co_await Seconds(2.3f);
    }
    if (map && dragonData) {
      map->SetPlayerLayer();
      CreateDragonUI(dragonData, map);
      UpdateListDragonBulletA();
      MergeEffect(map);
      co_await Seconds(1);
    }
  }
  lighten();
  if (blocker && EnterDragonNum == 1) blocker->Hide();
}

// --- the story ---

engine::Routine DragonController::IE_CreateEnterDragonForStroySetMain(Dragon dragonData,
                                                                      engine::Ref<engine::Object> cell) {
  const Entering entering(*this, 1);
  co_await engine::NextFrame();
  const Map map = CreateDragonMap(dragonData);
  map->PlaceUnder(OnScreen(playEnterDragonTransform));
  map->PlayAnimation("debut");
  co_await Seconds(6);
  map->PlaceUnder(OnScreen(cell));
  co_await Seconds(2.3f);
  CreateDragonUI(dragonData, map);
}

engine::Routine DragonController::IE_CreateEnterDragonForStroySetOther(
    MemGamePlay::DragonList dragonMaps, std::vector<engine::Ref<engine::Object>> cells) {
  const Entering entering(*this, int32_t(dragonMaps.size()));
  co_await engine::NextFrame();
  for (auto& dragon : dragonMaps) {
    const Map map = CreateDragonMap(dragon);
    map->PlaceUnder(OnScreen(At(cells, dragon->GridId)));
    map->PlayAnimation("debut_01");
  }
  co_await Seconds(2);
  for (auto& dragon : dragonMaps)
    if (const auto map = GetDragonMap(dragon)) CreateDragonUI(dragon, map);
}

}  // namespace VelGame
