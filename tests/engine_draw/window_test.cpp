// What the window does for every scene: room for pictures, soft edges, a portrait column.
#include "engine/draw/window.h"

#include <gtest/gtest.h>

#include "engine/scene/camera.h"
#include "engine/scene/display.h"
#include "engine/scene/material.h"
#include "engine/scene/model.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

using namespace engine;

namespace {

Image& AddImage(World& world, Vec2 size) {
  auto& canvas = world.Root().AddChild("Canvas");
  canvas.Add<Canvas>();
  auto& image = canvas.AddChild("Image").Add<Image>();
  image.rect().SetSize(size);
  return image;
}

}  // namespace

TEST(Windows, HoldThePicturesThatAreShownAndNoOthers) {
  Window window({.size = {90, 200}});
  World world;
  auto& image = AddImage(world, {1080, 2400});
  const auto show = [&](const std::string& picture) {
    image.sprite = picture;
    window.Frame(world);
    return window.PixelAt({45, 100});
  };
  const Colour before = show("button/orange");
  // The memory is measured with just this one picture loaded, as the mark to which it must return.
  const size_t bytes = window.GraphicsBytes();

  std::vector<Ref<Image>> all;
  // Pictures are numbered from 1, so the count itself is the last valid number.
  for (uint16_t number = 1; number <= Sprites::Count(); number++) {
    all.push_back(image.object().Parent()->AddChild("Other").Add<Image>());
    all.back()->sprite = Sprites::Numbered(number).path;
    all.back()->rect().SetSize({10, 10});
  }
  // The small pictures were added later and lie on top, so the large one is brought to the front
  // before its pixel is read.
  image.object().SetAsLastSibling();
  EXPECT_EQ(show("button/orange"), before) << "the pages have grown, and it lies elsewhere";
  EXPECT_GT(window.GraphicsBytes(), 2 * bytes);

  for (auto& other : all) other->object().Hide();
  // Pictures that are no longer shown are let go only after a while, and 70 frames are enough for
  // that. The one still in use has to survive it.
  for (int frame = 0; frame < 70; frame++) window.Frame(world);
  EXPECT_EQ(show("button/orange"), before);
  EXPECT_EQ(window.GraphicsBytes(), bytes);
}

TEST(Windows, GiveModelsSoftEdgesAtFullQualityAlsoAboveACanvas) {
  Window window({.size = {90, 200}});
  World world;
  auto& ground = AddImage(world, {1080, 2400});
  // The canvas goes below the model, and the camera clears depth only, so the picture behind stays
  // and the model's edges are seen against it.
  ground.object().Parent()->Find<Canvas>()->order = -1;
  world.Root().AddChild("Camera").Add<Camera>().clears = Camera::Clears::depth;
  auto& model = world.Root().AddChild("Dragon").Add<Model>();
  model.SetMesh("little_01");
  model.object().SetPosition({0, 0, 5});
  // A black model without light, outline or shadow has no grey of its own. Grey can then come only
  // from softened edges.
  model.colour = {0, 0, 0, 1};
  model.outline = false;
  model.shadow = 0;
  Material::Find("model")->SetShader("Unlit/Texture");
  const auto greyPixels = [&](int quality) {
    Display::quality = quality;
    window.Frame(world);
    int count = 0;
    // The index is split into column and row: 95 is column 5 of row 1. Red between 0.1 and 0.9
    // counts as grey.
    for (int i = 0; i < 90 * 200; i++) count += std::abs(window.PixelAt({i % 90, i / 90}).r - 0.5f) < 0.4f;
    return count;
  };
  // Quality 0 is the full one, and only there are the edges softened.
  EXPECT_EQ(greyPixels(1), 0);
  EXPECT_GT(greyPixels(0), 20);
  // The material is found by name and shared, so the shader is put back for whoever uses it next.
  Material::Find("model")->SetShader("Standard");
}

TEST(Windows, KeepAPhonesColumnWhenTheyAreWideOrNarrow) {
  struct {
    // The column stays between 9:16 and 9:20. A window of 300 by 160 gets 90 by 160 with (300 -
    // 90) / 2 = 105 beside it, and one of 90 by 300 gets 90 by 200 with 50 below.
    Vec2 window, column, corner;
  } const cases[] = {{{300, 160}, {90, 160}, {105, 0}}, {{90, 300}, {90, 200}, {0, 50}}};
  for (auto& one : cases) {
    Window window({.size = one.window});
    World world;
    // The image is larger than any of the windows, so where it ends the column ends.
    AddImage(world, {9000, 9000});
    window.Frame(world);
    EXPECT_EQ(Display::size, one.column);
    const auto isInside = [&](Vec2 pixel) { return window.PixelAt(pixel).g > 0.9f; };
    // The last pixel inside is one less than corner plus column, so both sides of the border are
    // tested to the pixel.
    EXPECT_TRUE(isInside(one.corner) && isInside(one.corner + one.column - 1.f));
    EXPECT_FALSE(isInside(one.corner - 1.f) || isInside(one.corner + one.column));
  }
}
