// The special ways to paint: a dark layer with holes, filters over what a camera sees.
#include "engine/scene/material.h"

#include <gtest/gtest.h>

#include "engine/draw/window.h"
#include "engine/scene/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

using namespace engine;

namespace {

constexpr Vec2 size{200, 400}, middle = size / 2.f, corner{5, 5};

// At draws a new frame before it reads, so a value set just before is already in the picture.
struct Painted {
  Window window{{.size = size}};
  World world;
  Camera& camera = world.Root().AddChild("Camera").Add<Camera>();
  // Red is full in the background, so the red that is read tells directly how much light gets
  // through.
  Painted() { camera.background = {1, 0.5f, 0}; }
  Colour At(Vec2 place) {
    window.Frame(world);
    return window.PixelAt(place);
  }
};

}  // namespace

TEST(Materials, ADarkLayerHasSoftHoles) {
  Painted scene;
  auto& canvas = scene.world.Root().AddChild("Canvas");
  canvas.Add<Canvas>();
  auto& layer = canvas.AddChild("Layer").Add<Image>();
  // Far larger than the window, so the layer covers the corners at any scale of the canvas.
  layer.rect().SetSize({5000, 5000});
  const auto material = std::make_shared<Material>("Gloam/DarkEffect2");
  layer.material = material;
  material->Set("_DarkColor", Colour{0, 0, 0, 0.8f});
  material->Set("_SmoothLength", 20.f);
  material->Set("_ItemCnt", 1);
  // One hole of radius 50 lies around the middle. Outside it a darkness of 0.8 leaves 1 - 0.8 =
  // 0.2 of the red. At 60 the point is within the soft 20 behind the rim, so it lies between the
  // two.
  material->Set("_Item", std::vector{Vec4(middle, 50, 0)});
  // A name that the shader does not know has to be passed over without harm.
  material->Set("_NoSuchValue", 1.f);
  EXPECT_NEAR(scene.At(middle).r, 1, 0.02f);
  EXPECT_NEAR(scene.At(corner).r, 0.2f, 0.02f);
  const float edge = scene.At(middle + Vec2(60, 0)).r;
  EXPECT_TRUE(edge > 0.3f && edge < 0.9f) << edge;
  material->Set("_ItemCnt", 0);
  EXPECT_NEAR(scene.At(middle).r, 0.2f, 0.02f) << "no need to touch the image";
}

TEST(Materials, FiltersChangeWhatACameraSees) {
  Painted scene;
  scene.camera.filter = std::make_shared<Material>("Camera/Colours");
  scene.camera.filter->Set("_Brightness", 0.5f);
  scene.camera.filter->Set("_Saturation", 1);
  scene.camera.filter->Set("_Contrast", 1.f);
  // Half the brightness turns the red of 1 into 0.5, with saturation and contrast left at 1.
  EXPECT_NEAR(scene.At(middle).r, 0.5f, 0.02f);
  scene.camera.filter->Set("_Saturation", 0.f);
  const Colour grey = scene.At(middle);
  // Red and blue start out as 1 and 0, so they can be equal only if the colour is gone.
  EXPECT_NEAR(grey.r, grey.b, 0.01f);
}
