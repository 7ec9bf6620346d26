// The maps pass by below the dragons without an end and without a seam.
#include <gtest/gtest.h>

#include "client/board/scenery/map_block_move_controller.h"
#include "engine/objects/scene.h"
#include "engine/scene/picture.h"

namespace VelGame {

class Map : public testing::TestWithParam<std::string> {};

TEST_P(Map, NeverEndsAndNeverJumps) {
  engine::World world;
  engine::Scenes::Get().Load(GetParam());
  world.Tick(0);
  world.Tick(0);
  const auto map = engine::Scenes::Get().FindFirst<MapBlockMoveController>();
  ASSERT_TRUE(map);
  std::vector<engine::Ref<engine::ScenePicture>> grounds;
  for (auto& picture : map->object().FindAllBelow<engine::ScenePicture>())
    if (picture->picture.starts_with("ground/")) grounds.push_back(picture);

  map->targetSpeed = map->moveSpeed * 400.f;  // so fast that it passes a block in less than a frame
  float before = map->object().WorldPosition().z;
  for (int frame = 0; frame < 150; ++frame) {
    const float step = map->moveSpeed.z * engine::World::stepLength;
    world.Tick();
    const float now = map->object().WorldPosition().z;
    EXPECT_NEAR(0, std::remainder(now - before - step, map->blockLength), 0.01f);
    before = now;

    float low = 0, high = 0;  // what is covered around the middle of the view
    for (int round = 0; round < 2; ++round)
      for (auto& ground : grounds) {
        const float middle = ground->object().WorldPosition().z, half = ground->size.y / 2;
        if (middle - half > high + 0.01f || middle + half < low - 0.01f) continue;
        low = std::min(low, middle - half);
        high = std::max(high, middle + half);
      }
    EXPECT_LT(low, -14.5f);
    EXPECT_GT(high, 14.5f);
  }
}

INSTANTIATE_TEST_SUITE_P(All, Map,
                         testing::Values("CanyonScene", "ForestScene", "GlacierScene", "VolcanoScene",
                                         "SkyIslandScene", "StarrySkyScene"));

}  // namespace VelGame
