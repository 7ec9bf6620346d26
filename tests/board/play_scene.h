// The scripted player on the board, with the dragons at hand. A pixel is a unit of the design.
#pragma once
#include "client/battle/weapons/fire_point_controller.h"
#include "client/board/boosters/dark_filter_controller.h"
#include "client/board/boosters/panel_tap_tap_controller.h"
#include "client/board/drawer/btn_egg_controller.h"
#include "client/board/drawer/ui_auto_merge_controller.h"
#include "client/board/scene/dragon_map_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scene/grid_controller.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/board/scene/panel_sup_dragon_grid_controller.h"
#include "client/data/data_system.h"
#include "client/net/client_system.h"
#include "client/stages/stage_system.h"
#include "client/startup/game_system.h"
#include "client/tutorial/guide_merge_dragon.h"
#include "engine/objects/scene.h"
#include "engine/ui/canvas.h"
#include "tests/support/player.h"

namespace VelGame {

class PlaySceneTest : public PlayTest {
 protected:
  using Dragon = engine::Ref<MemDragonMap>;
  using Res = EPlayerResType;

  PlaySceneTest() { screen = engine::Canvas::designSize; }

  // stage: what stands on the board, as text of Msg::PlayerExtendInfo.
  void Enter(const std::string& stage = "") {
    Change([&](server::Account& account) {
      auto& unlocked = *account.mutable_player()->mutable_unlockfunctypes();
      if (!autoMerge)
        unlocked.erase(std::remove(unlocked.begin(), unlocked.end(), Msg::EUFGuideAutoMerge), unlocked.end());
    });
    PlayTest::Enter("extra {" + stage + "}");
    scene = GamePlayScene::Instance;
    player = DataSystem::Instance().memPlayer;
  }
  void LoadScene() {  // once more, without a login
    engine::Scenes::Get().Load("GamePlayScene");
    Run(0.7f);  // everybody is in his place
    scene = GamePlayScene::Instance;
  }

  std::vector<int> Ids(const MemGamePlay::DragonList& list) const {
    std::vector<int> ids;
    for (auto& dragon : list) ids.push_back(dragon->stData->id());
    return ids;
  }
  // Steps by slot or cell: as text for Enter, and as they stand.
  static std::string Stored(const std::map<int, int>& places, const std::string& list = "stageLitDragons") {
    std::string text;
    for (auto& [slot, step] : places)
      text += list + " { id: " + std::to_string(step) + " gridIndex: " + std::to_string(slot) + " } ";
    return text;
  }
  static std::map<int, int> ByPlace(const MemGamePlay::DragonList& list) {
    std::map<int, int> places;
    for (auto& dragon : list)
      EXPECT_TRUE(places.emplace(dragon->GridId, dragon->stData->id()).second) << "two on " << dragon->GridId;
    return places;
  }
  std::vector<int> Little() const { return Ids(scene->memData->playerLitDragonList); }
  engine::Ref<PanelDragonMapController> Overlay(Dragon dragon) const {
    return scene->Dragon->GetDragonUI(dragon);
  }
  engine::Vec2 PlaceOf(Dragon dragon) const {
    return engine::Vec2(Overlay(dragon)->object().WorldPosition());
  }

  // The dragon ends where `to` is, above the finger.
  void Drag(Dragon dragon, engine::Vec2 to) { DragAt(PlaceOf(dragon), to - Overlay(dragon)->dragOffset); }

  engine::Ref<MemPlayer> player;
  engine::Ref<GamePlayScene> scene;
  bool autoMerge = false;  // the board merges by itself
};

}  // namespace VelGame
