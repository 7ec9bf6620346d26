// What the tests of the interface share: a world with one canvas on a screen of the design's size.
#pragma once
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/objects/scene.h"
#include "engine/scene/display.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointer.h"

struct Stage {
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
  engine::Object& At(std::string_view path) { return *canvas->Follow(path); }
  template <class T>
  T& Get(std::string_view path) {
    return *At(path).Find<T>();
  }

  void Tick(int frames = 1) {
    while (frames-- > 0) world.Tick();
  }
  static engine::Vec2 Middle(engine::Object& object) { return engine::Vec2(object.WorldPosition()); }
  void Tap(std::string_view path) { Tap(Middle(At(path))); }
  void Tap(engine::Vec2 point) {
    engine::Pointer::Get().Press(point);
    engine::Pointer::Get().Release(point);
    Tick();
  }
  void Drag(engine::Vec2 from, engine::Vec2 by, int frames = 5) {
    auto& pointer = engine::Pointer::Get();
    pointer.Press(from);
    for (int i = 1; i <= frames; ++i) {
      pointer.Move(from + by * (float(i) / float(frames)));
      Tick();
    }
  }
};
