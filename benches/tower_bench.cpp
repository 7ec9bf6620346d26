#include "benches/bench.h"
#include "client/arena/dlg_challenge_tower.h"
#include "client/battle/scenes/game_battle_scene.h"
#include "client/board/scene/dragon_controller.h"
#include "client/data/data_system.h"
#include "client/data/tower.h"
#include "engine/objects/scene.h"

using namespace VelGame;

namespace {

// The tower's scene without a fight: all the work of its frames is the list's.
struct EmptyTower {
  engine::World world;

  void Enter() {
    Player().SetRes(EPlayerResType::ChallengeTowerLevel, 300);
    engine::Scenes::Get().Load("GameBattleScene");
    Tick(3);
  }
  engine::Ref<DlgChallengeTower> OpenList() {
    const auto list = OpenDlg<DlgChallengeTower>();
    Tick(3);  // until it has scrolled to the player's floor
    return list;
  }
  void Tick(int frames) {
    for (int i = 0; i < frames; ++i) world.Tick();
  }
};

}  // namespace

// Each time in a new scene, where no row exists yet.
FIGURE("the tower's list of 600 floors opens", 8) {
  EmptyTower tower;
  for (auto _ : state) {
    state.PauseTiming();
    tower.Enter();
    state.ResumeTiming();
    if (!tower.OpenList()->turScrollList->RowOf(300)) state.SkipWithError("the player's floor isn't shown");
  }
}

FIGURE("a frame of the tower's list, a new row in each", 1) {
  EmptyTower tower;
  tower.Enter();
  const auto list = tower.OpenList()->turScrollList;
  int row = 0;
  for (auto _ : state) {
    list->ScrollToRow(++row % 590);
    tower.Tick(1);
  }
  const auto last = list->RowOf(size_t(row % 590))->Find<ChallengeTowerItem>();
  if (*last->levelTxt->text != std::to_string(600 - row % 590)) state.SkipWithError("the rows aren't drawn");
}

// In a new world each time, which has built no template yet.
FIGURE("the tower's scene loads, with twelve dragons", 150) {
  for (auto _ : state) {
    state.PauseTiming();
    auto tower = std::make_unique<EmptyTower>();
    auto guards = Tower::GuardsOf(300);
    for (auto& guard : guards) guard.star = 5;
    Player();
    state.ResumeTiming();
    GameBattleScene::LoadType = GameBattleScene::EGameBatleType::ChallengeTower;
    GameBattleScene::LoadData = {.challengeLevel = 300, .playerCfg = guards, .enemyCfg = guards};
    GameBattleScene::Load();
    tower->Tick(3);
    state.PauseTiming();
    if (FightScene::live->Dragon->All().size() != 12) state.SkipWithError("not everybody is there");
    tower.reset();
    state.ResumeTiming();
  }
}
