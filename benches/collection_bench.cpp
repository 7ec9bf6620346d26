/*
 * Measures two dialogs that list the dragons of a player who owns 300: their first opening and
 * fast scrolling. Collector fills the player's data and loads the scene; its Open shows a dialog
 * of the given type and hands back its scroll list. The two function templates hold the measuring
 * loops, so the figures differ just in the dialog, the number of cards and the height of a line.
 */
#include "benches/bench.h"
#include "client/battle/scenes/npc_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/data/data_system.h"
#include "client/team/dlg_add_star.h"
#include "client/team/dlg_team_info.h"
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
      // 300 copies over 35 kinds: ids 21 to 40 come nine times and 41 to 55 eight times. As 35 and
      // 4 have no common factor, the copies of a kind go through the stars 3 to 6.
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
  template <class Dialog>
  engine::Ref<engine::ScrollList> Open() {
    // Must be set before the dialog opens. 21 is an id that the collection surely has, as i = 0
    // gives it.
    DlgAddStar::defaultMainDragonID = 21;
    const auto dialog = OpenDlg<Dialog>();
    for (int i = 0; i < 3; ++i) Frame();
    return dialog->turScrollList;
  }
};

template <class Dialog>
void FirstOpening(benchmark::State& state, size_t cells) {
  for (auto _ : state) {
    state.PauseTiming();
    auto player = std::make_unique<Collector>();
    state.ResumeTiming();
    const size_t listed = player->Open<Dialog>()->Count();
    state.PauseTiming();
    player.reset();
    state.ResumeTiming();
    // A dialog that lists too little would look fast, so a wrong number of cards ends the figure
    // with an error.
    if (listed != cells) return state.SkipWithError("not all dragons are listed");
  }
}

// A new line of cards in each frame.
template <class Dialog>
void FastScrolling(benchmark::State& state, float lineHeight) {
  Collector player;
  const auto list = player.Open<Dialog>();
  for (auto _ : state) {
    // Wraps to the top at the end of the range, so the loop can run for as many frames as the
    // library asks for. The range must be above zero, else fmod gives NaN.
    list->ScrollTo({0, std::fmod(list->Scrolled().y + lineHeight, list->Range().y)});
    player.Frame();
  }
}

}  // namespace

FIGURE("add-star dialog: the three frames of its first opening, 300 dragons", 8) {
  FirstOpening<DlgAddStar>(state, 300);
}
FIGURE("add-star dialog: a frame of fast scrolling, 300 dragons", 1) {
  FastScrolling<DlgAddStar>(state, 184);
}

FIGURE("team dialog: the three frames of its first opening, 300 dragons", 8) {
  FirstOpening<DlgTeamInfo>(state, 35);  // a card for each kind
}
FIGURE("team dialog: a frame of fast scrolling, 300 dragons", 1) { FastScrolling<DlgTeamInfo>(state, 408); }
