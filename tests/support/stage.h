// What the tests of the interface share: a world with one canvas on a screen of the design's size.
#pragma once
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/objects/scene.h"
#include "engine/scene/display.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointer.h"
#include "tests/support/finger.h"
#include "tests/support/log_watch.h"

struct Stage : VelGame::Finger {
  engine::World world;
  engine::Object* canvas = nullptr;

  // The children of the canvas, as content would give them.
  explicit Stage(const std::string& children) {
    engine::Display::size = engine::Canvas::designSize;
    std::vector<std::string> errors;
    const engine::Document document("test.json", "{ \"Canvas\": {}, \"children\": " + children + " }");
    canvas = &BuildObjects(document, world.Root(), errors);
    EXPECT_THAT(errors, testing::IsEmpty());
  }
  // By the whole path from the canvas, shown or not.
  engine::Object& At(std::string_view path) { return *canvas->Follow(path); }
  template <class T>
  T& Get(std::string_view path) {
    return *At(path).Find<T>();
  }

  void Frame() override { world.Tick(); }
  void Tick(int frames = 1) {
    while (frames-- > 0) world.Tick();
  }
  static engine::Vec2 Middle(engine::Object& object) { return engine::Vec2(object.WorldPosition()); }
  // Also where something else lies in front.
  void Tap(std::string_view path) { TapAt(Middle(At(path))); }
  void Tap(engine::Vec2 point) { TapAt(point); }
  // At an even pace; the finger stays down.
  void Drag(engine::Vec2 from, engine::Vec2 by, int frames = 5) {
    engine::Pointer::Get().Press(from);
    MoveTo(from, from + by, frames);
  }
};
