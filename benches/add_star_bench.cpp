/*
 * Measures what a dialog costs to open and to scroll when the player owns 300 dragons. Collector
 * fills the player's data before it loads the play scene, then Open brings up the dialog whose
 * scroll list both figures use. A frame here is a world tick and then a layout pass, so arranging
 * the interface is part of the measured time.
 */
#include "benches/bench.h"
#include "client/battle/scenes/npc_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/data/data_system.h"
#include "client/team/dlg_add_star.h"
#include "engine/objects/scene.h"
#include "engine/ui/layout.h"

using namespace VelGame;

namespace {

// The play scene, at peace, of a player with 300 super dragons.
struct Collector {
  engine::World world;

  Collector() {
    Player().extInfo.Clear();
    Player().dragons.Clear();
    for (int i = 0; i < 300; ++i) {
      const auto copy = std::make_shared<Msg::DragonEntity>();
      // Ids run from 21 to 55 and stars from 3 to 6: for i = 36 the copy has id 22 and star 3.
      copy->set_id(21 + i % 35);
      copy->set_star(3 + i % 4);
      copy->set_num(1);
      Player().AddDragonEntity(copy);
    }
    engine::Scenes::Get().Load("GamePlayScene");
    for (int i = 0; i < 3; ++i) Frame();
    GamePlayScene::Instance->object().Find<NPCController>()->SetEnabled(false);
  }
  void Frame() {
    world.Tick();
    engine::Layout::ArrangeAll();
  }
  engine::Ref<DlgAddStar> Open() {
    DlgAddStar::defaultMainDragonID = 21;
    const auto dialog = OpenDlg<DlgAddStar>();
    for (int i = 0; i < 3; ++i) Frame();
    return dialog;
  }
};

}  // namespace

FIGURE("add-star dialog: the three frames of its first opening, 300 dragons", 8) {
  for (auto _ : state) {
    // Building and destroying the scene stay out of the time. The unique_ptr lets the old world go
    // inside the pause, before the next pass makes another.
    state.PauseTiming();
    auto player = std::make_unique<Collector>();
    state.ResumeTiming();
    const size_t listed = player->Open()->turScrollList->Count();
    state.PauseTiming();
    player.reset();
    state.ResumeTiming();
    if (listed != 300) return state.SkipWithError("not all dragons are listed");
  }
}

FIGURE("add-star dialog: a frame of fast scrolling, 300 dragons", 1) {
  Collector player;
  const auto list = player.Open()->turScrollList;
  for (auto _ : state) {  // a new line of cards in each
    // Adds 184 to the offset and wraps at the end of the range: with a range of 1000, 920 becomes
    // 104. The range must be above zero, as fmod by zero gives NaN.
    list->ScrollTo({0, std::fmod(list->Scrolled().y + 184, list->Range().y)});
    player.Frame();
  }
}
