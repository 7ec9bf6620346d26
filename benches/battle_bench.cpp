/*
 * Measures a long fight with many bullets: the time of a frame, how the price of a bullet grows
 * with their number, and the heap allocations of a frame. Fight builds a small scene from the text
 * below, places both sides and ticks until the shots are under way. Its slowness sets how long
 * bullets stay in the air, and so how many there are at a time. The figures then tick the same
 * world on and count bullets with Flying.
 */
#include <chrono>

#include "benches/bench.h"
#include "client/battle/weapons/bullet_object_controller.h"
#include "client/battle/weapons/fire_point_controller.h"
#include "client/board/scene/dragon_controller.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/core/game_cfg.h"
#include "client/data/data_system.h"
#include "client/data/dragon_system.h"
#include "client/ui/ui_system.h"
#include "engine/objects/scene.h"
#include "engine/system/random.h"

using namespace VelGame;

namespace {

constexpr const char* scene = R"({ "children": {
  "Root": {
    "DragonController": { "dragonMapRoot": "/DragonMapRoot", "dragonUIRoot": "/Canvas/Dragons",
                          "dragonBloodBar": "@battle/blood_bar" },
    "BulletController": {
      "bulletUIRoot": "/Canvas/Shots/Bullets", "bulletHitEffectRoot": "/Canvas/Shots/Effects",
      "damageParentNode": "/Canvas/Shots/DamageParentNode", "bulletDamagePb": "@battle/damage_number" }
  },
  "Camera": { "position": [0, 15.5, 0], "rotation": [90, 0, 0], "Camera": { "main": true } },
  "DragonMapRoot": {},
  "Canvas": { "Canvas": {}, "children": {
    "Dragons": { "anchor": "stretch" }, "Shots": { "anchor": "stretch", "template": "battle/bullet_layer" } } }
} })";

// 6 super and 12 little dragons against 40 enemies that don't fall. They have their own weapons, but slower
// bullets that live longer: 8 times slower, 500 are under way; 24 times, 1,000.
struct Fight {
  // Declared first, so that it is made before the two references and destroyed after them.
  engine::World world;
  engine::Ref<MemGamePlay> table;
  engine::Ref<DragonController> dragons;

  explicit Fight(float slowness) {
    // Comes before anything else draws random numbers. Fights of different slowness thus start
    // from the same sequence.
    engine::Random::Shared().Seed(1);
    DragonSystem::Instance().sceneType = DragonSystem::DragonSceneType::PlayScene;
    table = MemTableBase::CreateTable<MemGamePlay>("MemGamePlay");
    table->memType = MemGamePlay::MemGamePlayType::PlayScene;
    DataSystem::Instance();
    std::vector<std::string> errors;
    const engine::Document document("fight", scene);
    dragons = BuildObjects(document, world.Root(), errors).FindBelow<DragonController>();
    SceneHooks::dragons = static_cast<SceneDragons*>(dragons.Get());
    DragonSystem::Instance().dragonCtrl = dragons;
    UISystem::Instance().Init();
    UISystem::Instance().dragonCameraHeight = 15.5f;
    world.Tick();
    for (int i = 0; i < 40; ++i) {
      const auto enemy = table->CreateNPCDragonEvent(1004, "", 1, 0, 0, nullptr);
      // With 2^60 points nobody falls while a figure runs, so the number of shooters stays the
      // same.
      enemy->nowHp = enemy->nowMaxHp = int64_t(1) << 60;
      // Eight columns and five rows: enemy 39 stands in column 7 and row 4, at 940, 2140.
      Place(enemy, slowness, {100 + 120 * (i % 8), 1500 + 160 * (i / 8)});
    }
    for (int i = 0; i < 18; ++i) {
      static constexpr int32_t supers[] = {32, 35, 41, 46, 51, 54};
      // The first six are the supers from the table, the other twelve get the ids 1 to 12, as i =
      // 6 gives 1 and i = 17 gives 12.
      const auto dragon = table->CreateNewPlayerDragon(i < 6 ? supers[i] : i - 5, 0, 0, i);
      dragons->CreateDragon(dragon);
      dragon->nowHp = dragon->nowMaxHp = int64_t(1) << 60;
      Place(dragon, slowness, {150 + 150 * (i % 6), 900 - 200 * (i / 6)});
    }
    dragons->SetDragonFire(true);
    // These 1,800 ticks fill the air with bullets before a figure starts its measurement.
    for (int i = 0; i < 30 * 60; ++i) world.Tick();
  }
  void Place(engine::Ref<MemDragonMap> dragon, float slowness, engine::Vec2 at) {
    const auto overlay = dragons->GetDragonUI(dragon);
    overlay->SetUIPos({at, 0});
    for (auto& point : overlay->firePointList) {
      if (!point->bulletCfg) point->bulletCfg = engine::LoadData<BulletObjectConfig>("bullet/enemy");
      auto& flight = point->bulletCfg.Mine();
      // Speed falls by the factor by which the lifetime grows, so the reach stays: 600 for 2
      // seconds and, 24 times slower, 25 for 48 seconds both give 1200. The values are changed in
      // place, so a second call for the same dragon would slow its bullets again.
      flight.speed /= slowness;
      flight.liveMaxTime *= slowness;
    }
  }
  size_t Flying() const {
    size_t count = 0;
    for (auto& bullet : world.Get().Root().FindAllBelow<BulletObjectController>())
      count += bullet->IsFlying();
    return count;
  }
};

}  // namespace

FIGURE("a fight of 58 dragons with 1,000 bullets, one frame", 1) {
  Fight fight(24);
  // The figure promises 1,000 bullets, so a smaller fight is reported as an error and not as a
  // good time.
  if (fight.Flying() < 1000) return state.SkipWithError("there are fewer bullets");
  for (auto _ : state) fight.world.Tick();
}
FIGURE("how much dearer a bullet is among 1,000 than 500", 1.2) {
  const auto priceOf = [](float slowness) {
    Fight fight(slowness);
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < 300; ++i) fight.world.Tick();
    const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - start;
    // Seconds for 300 ticks, shared among the bullets that fly at the end. If 1,000 bullets take
    // 0.6 s and 500 take 0.3 s, both prices are 0.0006 and the ratio is 1. The cost of the dragons
    // themselves is in both prices.
    return taken.count() / double(fight.Flying());
  };
  double ratio = 0;
  for (auto _ : state) ratio = priceOf(24) / priceOf(8);
  state.counters["times"] = ratio;
}
FIGURE("allocations in a frame with 1,000 bullets", 0) {
  Fight fight(24);
  const size_t before = bench::allocations;
  for (auto _ : state) fight.world.Tick();
  // The sum over all measured frames, not divided by their number: with a limit of 0, one
  // allocation in one frame is too much. The right side is evaluated first, so the map entry for
  // the counter isn't counted.
  state.counters["allocations"] = double(bench::allocations - before);
}
