// What the tests of the battle stand on: a camera over a small board, a bullet layer, and dragons that stand
// where a test wants them. No window; time passes frame by frame, and chance is seeded.
#pragma once
#include "client/battle/weapons/bullet_object_controller.h"
#include "client/battle/weapons/bullet_system.h"
#include "client/battle/weapons/fire_point_controller.h"
#include "client/board/scene/dragon_controller.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/ui/ui_system.h"
#include "engine/objects/scene.h"
#include "engine/scene/camera.h"
#include "engine/scene/display.h"
#include "engine/system/random.h"
#include "tests/support/rules.h"

namespace VelGame {

inline constexpr const char* fieldScene = R"({ "children": {
  "Root": {
    "DragonController": { "dragonMapRoot": "/DragonMapRoot", "dragonUIRoot": "/Canvas/Dragons" },
    "BulletController": {
      "bulletUIRoot": "/Canvas/Shots/Bullets", "bulletHitEffectRoot": "/Canvas/Shots/Effects",
      "damageParentNode": "/Canvas/Shots/DamageParentNode", "bulletDamagePb": "@battle/damage_number"
    }
  },
  "Camera": { "position": [0, 15.5, 0], "rotation": [90, 0, 0], "Camera": { "main": true } },
  "DragonMapRoot": {},
  "Canvas": { "Canvas": {}, "children": {
    "Dragons": { "anchor": "stretch" }, "Shots": { "anchor": "stretch", "template": "battle/bullet_layer" }
  } }
} })";

class Field : public Rules {
 protected:
  using Overlay = engine::Ref<PanelDragonMapController>;
  engine::Object* root = nullptr;
  engine::Ref<DragonController> dragons;

  Field() {
    engine::Random::Shared().Seed(3);
    engine::Display::size = engine::Canvas::designSize;
    EnterPlayScene();
    Login("maxSupDragonNum:6 dragonLvs{id:25 lv:1 breakLv:30} dragonLvs{id:32 lv:1 breakLv:30}");
    root = &Build(fieldScene);
    dragons = root->FindBelow<DragonController>();
    SceneHooks::dragons = static_cast<SceneDragons*>(dragons.Get());
    DragonSystem::Instance().dragonCtrl = dragons;
    UISystem::Instance().Init();
    UISystem::Instance().dragonCameraHeight = 15.5f;
    Frames(1);
  }
  engine::Object& Build(const std::string& json) {
    std::vector<std::string> errors;
    const engine::Document document("field.json", json);
    engine::Object& made = BuildObjects(document, world.Root(), errors);
    EXPECT_THAT(errors, testing::IsEmpty());
    return made;
  }

  // Dragons at a place of the screen, in design pixels. They fire once they are told to.
  Overlay Player(int32_t id, engine::Vec2 at) {
    const Dragon dragon = table->CreateNewPlayerDragon(id, 0, 0, 0);
    return Place(dragons->CreateDragon(dragon).ui, at);
  }
  Overlay Enemy(engine::Vec2 at, int64_t hp) {
    const Dragon enemy = table->CreateNPCDragonEvent(1004, "", 3, 0, 0, nullptr);  // of dragon 1's camp
    enemy->nowHp = enemy->nowMaxHp = hp;
    enemy->armor = 0;
    return Place(dragons->GetDragonUI(enemy), at);
  }
  static Overlay Place(Overlay overlay, engine::Vec2 at) {
    overlay->isInitFire = false;
    overlay->SetUIPos({at, 0});
    return overlay;
  }

  std::vector<engine::Ref<BulletObjectController>> Flying() const {
    auto all = root->FindAllBelow<BulletObjectController>();
    std::erase_if(all, [](auto& bullet) { return !bullet->IsFlying(); });
    return all;
  }
  void Frames(int count) {
    while (count-- > 0) world.Tick();
  }
};

}  // namespace VelGame
