/*
 * Measures two calculations of the game's rules without a scene: the damage of a hit and the
 * battle power of a dragon. The limits allow 200 ns for a hit and about 3.3 µs for a power.
 */
#include "benches/bench.h"
#include "client/data/data_system.h"
#include "client/data/mem_game_play.h"

using namespace VelGame;

// With the listeners that a fight has: the scene's table passes every event on.
FIGURE("10,000 hits", 2) {
  engine::World world;
  const auto table = MemTableBase::CreateTable<MemGamePlay>("MemGamePlay");
  const auto source = table->CreateNewPlayerDragon(25, 0, 0, 0);
  const auto target = table->CreateNewPlayerDragon(22, 0, 0, 1);
  auto& rules = DataSystem::Instance();
  // DoNotOptimize keeps the compiler from dropping calls whose results nobody uses.
  for (auto _ : state)
    for (int i = 0; i < 10000; ++i) benchmark::DoNotOptimize(rules.SkillDamage(source, target, 0.1f));
}

FIGURE("power of 100 teams of six", 2) {
  engine::World world;
  DataSystem::Instance();
  for (auto _ : state)
    for (int i = 0; i < 100; ++i)
      for (int id = 21; id < 27; ++id) benchmark::DoNotOptimize(MemDragonMap::GetBattlePower(id));
}
