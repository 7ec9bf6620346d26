// What the tests of both fight scenes do.
#pragma once
#include "client/battle/scenes/fight_scene.h"
#include "client/battle/scenes/fight_system.h"
#include "client/data/data_system.h"
#include "client/data/mem_game_play.h"
#include "client/net/client_system.h"
#include "client/ui/ui_popup_windows.h"
#include "client/ui/ui_system.h"
#include "tests/support/player.h"

namespace VelGame {

class FightTest : public PlayTest {
 protected:
  static MemGamePlay::DragonList Team() { return FightScene::live->memData->playerDragonList; }
  static MemGamePlay::DragonList Enemies() { return FightScene::live->memData->npcDragonList; }
  static void Kill(const MemGamePlay::DragonList& side) {
    for (const auto& dragon : side) {
      dragon->DamageEvent(dragon->nowHp);
      dragon->CheckDeadEvent();
    }
  }

  // The trip begins on the board, and ends with the tap that leads back there.
  void ExpectNothingLeftBy(const std::function<void()>& trip) {
    const auto leftAfterTrip = [&] {
      trip();
      Reach("GamePlayScene");
      Run(1);
      size_t listeners = 0;
      for (const auto& table : world->Root().FindAllBelow<MemTableBase>(true))
        listeners += table->ListenerCount();
      // The side notices go with the scene, and there are more of them once a task is done.
      const size_t notices = CountIn(UISystem::Instance().uiPopupWindows->object());
      return std::array{world->ObjectCount() - CountIn(world->Templates()) - notices, listeners,
                        engine::RoutineCount()};
    };
    const auto first = leftAfterTrip();
    for (int more = 0; more < 18; ++more) leftAfterTrip();
    EXPECT_THAT(leftAfterTrip(), testing::Pointwise(testing::Le(), first));
  }

 private:
  // Templates are read once and kept, and each floor shows new ones.
  static size_t CountIn(const engine::Object& object) {
    size_t count = 1 + object.Components().size();
    for (const auto& child : object.Children()) count += CountIn(*child);
    return count;
  }
};

}  // namespace VelGame
