// Rewards that fly to where they are counted.
#pragma once
#include "client/core/mem_table.h"
#include "engine/objects/routine.h"

namespace VelGame {

// Lets copies of a picture burst out of one object of the interface and fly to another one on curved ways.
// The copies are its children and go away when they arrive; nobody waits for them.
class ShowUILootItemController : public engine::Component {
  COMPONENT(ShowUILootItemController)
 public:
  using Object = engine::Ref<engine::Object>;
  using Path = std::vector<engine::Vec3>;  // in the world; from after the source to the target

  // All lengths are in design pixels.
  engine::Vec2 offsetPosX{-500, 1000};  // how far the curves bend to the side
  engine::Vec2 offsetPosY{500, 1500};   // x: how far up or down, towards the target

  std::vector<Path> CreatePath(Object source, Object target) const;  // ten of them
  static float LenPath(const Path& path);

  // With a pop at the start. Without a flyObj, copies of the source fly.
  void CreateObject(Object source, Object target, Object flyObj, int32_t num, float delayTime);
  void CreateObject(Object source, Object target, int32_t num, float delayTime) {
    CreateObject(source, target, source, num, delayTime);
  }
  void CreateObjectWithoutScale(Object source, Object target, Object flyObj, int32_t num, float delayTime);
  void CreateObjectWithoutScale(Object source, Object target, int32_t num, float delayTime) {
    CreateObjectWithoutScale(source, target, source, num, delayTime);
  }

 private:
  void Burst(Object source, Object target, Object flyObj, int32_t num, float delayTime, bool pops);
  void Fly(Object source, const engine::Object& flyObj, const Path& path, float wait, bool pops);
};

// Gold that lies where an enemy died and is gathered into the reward box when the stage is won.
class ShowLootItemController : public engine::Component {
  COMPONENT(ShowLootItemController)
 public:
  engine::Ref<engine::Object> goldItem;  // template
  engine::Ref<engine::Object> lootItemRoot;

  engine::Ref<engine::Object> CreateSceneGold(engine::Ref<engine::Object> posObject);  // below that object
  void CreateDeadGold(int32_t num);  // where the last enemy died
  engine::Routine IE_TweenToBox();
  void DelAllItem();
  void OnGameStageEvent(EEventType type, const GEventArg& arg);

 private:
  engine::Ref<engine::Object> DropGold(engine::Vec2 screenPoint);
};

}  // namespace VelGame
