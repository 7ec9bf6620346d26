// The veil over the board, the spotlight of a camera, and the badge of a locked place.
#include "client/board/scenery/camera_controller.h"
#include "engine/ui/graphic.h"
#include "tests/board/play_scene.h"

using namespace VelGame;
using engine::Vec4;
using testing::ElementsAre;

using Darkness = PlaySceneTest;

TEST_F(Darkness, FallsAndLiftsFromWhereItIs) {
  Enter();
  auto& veil = *scene->Dragon->darkFilterController;
  veil.StartDarken();
  Run(0.9f);
  EXPECT_TRUE(veil.showDrakFilterState() && veil.object().IsActive());
  EXPECT_FLOAT_EQ(veil.darkFilter->colour.a, 0.7f);

  veil.darkFilter->colour.a = 0.35f;  // half the way takes half the time
  veil.StopDraken();
  Run(0.3f);
  // The state drops as soon as the lifting starts, but the object stays active until the fade is
  // over: from 0.35 that is later than 0.3 and no later than 0.5 seconds.
  EXPECT_TRUE(!veil.showDrakFilterState() && veil.object().IsActive());
  Run(0.2f);
  EXPECT_FALSE(veil.object().IsActive());
  EXPECT_EQ(veil.darkFilter->colour.a, 0);
}

TEST_F(Darkness, SparesItsTargetsAndSharesItsCamera) {
  LaunchEmpty();
  auto& camera = world->Root().AddChild("Camera").Add<engine::Camera>();
  auto& target = world->Root().AddChild("Target");
  target.SetWorldPosition(camera.ScreenToWorld({300, 2000, 10}));
  auto& colours = camera.object().Add<CameraEffect>();
  auto& dark = camera.object().Add<DarkEffect>();
  dark.items.emplace_back().target = target;
  dark.items.back().radius = 80;

  // Both effects write to the one filter of the camera, so with one of them disabled the filter
  // must carry the other's shader.
  colours.SetEnabled(false);
  Frame();
  ASSERT_TRUE(camera.filter);
  EXPECT_EQ(camera.filter->Shader(), "Gloam/DarkEffect");
  const auto& values = camera.filter->Values();
  EXPECT_EQ(std::get<int>(values.at("_ItemCnt")), 1);
  // The entry holds x, y and radius: 300 and 80 arrive unchanged, while the screen's y of 2000
  // turns into 400. Rounding removes what the way through world coordinates adds.
  EXPECT_EQ(glm::round(std::get<std::vector<Vec4>>(values.at("_Item")).at(0)), Vec4(300, 400, 80, 0));

  colours.SetEnabled(true);
  dark.SetEnabled(false);
  Frame();
  ASSERT_TRUE(camera.filter);
  EXPECT_EQ(camera.filter->Shader(), colours.shader);
}

TEST_F(Darkness, ALockedPlaceShowsItsSignOnItsGround) {
  LaunchEmpty();
  auto& badge = world->Root().AddChild("Badge").Add<SmallDragonLockIndicator>();
  badge.mIndicatorBg = "panel/inset";
  badge.mIndicator = "sign/lock";
  // The names of the pictures are set before the first frame, after which the images must exist.
  Frame();
  std::vector<std::string> pictures;
  for (auto& image : badge.object().FindAllBelow<engine::Image>()) {
    pictures.push_back(image->ShownSprite());
    EXPECT_EQ(image->rect().Size(), engine::Sprites::Find(pictures.back())->size);
  }
  // The ground comes first, so the sign is drawn over it.
  EXPECT_THAT(pictures, ElementsAre("panel/inset", "sign/lock"));
}
