/*
 * Checks the camera's projection, the number of live particles and the length of a trail. Each
 * test builds its own World, adds one component to a child of the root, and reads the component's
 * state after setting fields or ticking. Results are compared with a tolerance where they come
 * from float arithmetic or whole frames.
 */
#include <gtest/gtest.h>

#include "engine/scene/camera.h"
#include "engine/scene/display.h"
#include "engine/scene/line.h"
#include "engine/scene/particles.h"

using namespace engine;

namespace {

bool Near(Vec3 a, Vec3 b) { return glm::distance(a, b) < 0.01f; }

TEST(Camera, ScreenAndWorldMeet) {
  World world;
  Display::size = {1000, 2000};
  auto& object = world.Root().AddChild("Camera");
  auto& camera = object.Add<Camera>();
  camera.main = true;
  ASSERT_TRUE(Camera::Main());
  // Straight down on the board: x goes right, z goes up the screen.
  object.SetPosition({3, 20, 5});
  object.SetRotation({90, 0, 0});
  for (const bool flat : {false, true}) {
    camera.orthographic = flat;
    // The point lies 20 below the camera, so it falls on the middle of the display, and z carries
    // that depth. ScreenToWorld needs it to find the way back.
    EXPECT_TRUE(Near(camera.WorldToScreen({3, 0, 5}), {500, 1000, 20}));
    EXPECT_GT(camera.WorldToScreen({4, 0, 5}).x, 500);
    EXPECT_GT(camera.WorldToScreen({3, 0, 6}).y, 1000);
    for (const Vec3 point : {Vec3(1, 2, 3), Vec3(4, -7, 9)})
      EXPECT_TRUE(Near(camera.ScreenToWorld(camera.WorldToScreen(point)), point));
  }
  camera.pictureSize = {100, 100};
  // The picture's size takes the place of the display's, so the middle moves to 50, 50.
  EXPECT_TRUE(Near(camera.WorldToScreen({3, 0, 5}), {50, 50, 20}));
  object.Hide();
  EXPECT_FALSE(Camera::Main());
}

TEST(Particles, BurnOutAndStayFew) {
  World world;
  auto& particles = world.Root().AddChild("Sparks").Add<Particles>();
  particles.rate = 30;
  particles.duration = 1;
  particles.life = {0.5f, 0.5f};
  particles.Play();
  size_t most = 0;
  for (int frame = 0; frame < 60; frame++) {
    world.Tick();
    most = std::max(most, particles.Current().size());
  }
  // 30 a second that live 0.5 s each make 15 at once.
  EXPECT_NEAR(float(most), 15, 2);
  EXPECT_TRUE(particles.Current().empty());
  EXPECT_FALSE(particles.IsPlaying());
  // Nobody looked for an hour: no time is lost on what can't be seen any more.
  particles.duration = 0;
  particles.Play();
  // With a duration of 0 it goes on without end; still only the last half second's particles may
  // remain.
  world.Tick(3600);
  EXPECT_NEAR(float(particles.Current().size()), 15, 2);
}

TEST(Trail, FollowsAndForgets) {
  World world;
  auto& object = world.Root().AddChild("Bullet");
  auto& trail = object.Add<Trail>();
  trail.seconds = 0.2f;
  for (int frame = 1; frame <= 30; frame++) {
    object.SetPosition({float(frame), 0, 0});
    world.Tick();
  }
  EXPECT_EQ(trail.Points().front(), Vec3(30, 0, 0));
  // 0.2 s are 6 frames of one unit each, so the tail is near 30 - 6 = 24.
  EXPECT_NEAR(trail.Points().back().x, 24, 1);
  for (int frame = 0; frame < 10; frame++) world.Tick();
  EXPECT_LE(trail.Points().size(), 2u);
}

}  // namespace
