#include "client/board/drawer/drawer_keeper.h"

#include "client/board/drawer/ui_merge_view.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scene/panel_sup_dragon_grid_controller.h"
#include "client/data/data_system.h"
#include "client/data/mem_stage_chapter.h"
#include "client/stages/stage_system.h"

namespace VelGame {

using Dragon = MemGamePlay::Dragon;

static GamePlayScene& Scene() { return *GamePlayScene::Instance; }

// Late, when everything in the scene has started.
void DrawerKeeper::OnLateFrame() {
  if (isSetUp_)
    TakeInDragons();
  else
    SetUp();
}

void DrawerKeeper::SetUp() {
  auto& drawer = *Scene().uiMergeView;
  drawer.InitData();
  if (!drawer.object().IsActive()) return;  // still locked
  TakeInDragons();
  RestoreCopies();
  isSetUp_ = true;
  Player().SendEvent(EEventType::NotifyNewDragon);  // a merge scroll may want one of the cards
  const auto stage = StageSystem::Instance().memData;
  if (stage && stage->IsBoss()) return;  // the end of the boss's stage will open it
  drawer.ShowMerge();
  drawer.SetStopAutoMergeIE(false);
}

// Each keeps its slot's number if it can.
void DrawerKeeper::TakeInDragons() {
  const auto& drawer = *Scene().uiMergeView;
  for (const bool keepsSlot : {true, false})
    for (const Dragon dragon : MemGamePlay::DragonList(Scene().memData->playerLitDragonList)) {
      if (dragon->toDel || dragon->foreverDead || dragon == Scene().Dragon->CurrTouchDragonData) continue;
      if (int32_t slot = dragon->GridId; keepsSlot ? drawer.IsEmptyId(slot) : drawer.GetOneEmptyId(slot))
        TakeIn(dragon, slot);
    }
}

void DrawerKeeper::TakeIn(Dragon dragon, int32_t slot) {
  auto& table = *Scene().memData;
  const int32_t old = dragon->GridId;
  const Dragon card = table.CreateNewPlayerMergeDragon(dragon->stData->id(), slot);
  table.RemoveMemData(dragon);
  Scene().ResetOnePosInGridState(old);
  Scene().Dragon->DelDragonMap(dragon);
  Scene().uiMergeView->AddOneMergeCard(card);
  if (slot != old) table.MoveDragonMap(engine::Vec3(0), card, old);
  if (isSetUp_) Scene().uiMergeView->AddMergeJumpEffect(card);
}

// The stored copies go back to their cells, unless their card is gone or the cell is not to be had.
void DrawerKeeper::RestoreCopies() {
  auto& table = *Scene().memData;
  const auto stored = Player().extInfo.stagevdragons();
  Player().extInfo.clear_stagevdragons();
  for (auto& copy : stored) {
    const int32_t cell = copy.gridindex(), slot = copy.targetgridindex();
    const auto isItsCard = [&](Dragon card) {
      return card->GridId == slot && card->stData->id() == copy.id();
    };
    if (cell >= 0 && size_t(cell) < Scene().supDragonGrid->gridList.size() && !table.HasSupDragonGrid(cell) &&
        std::ranges::any_of(table.playerMergeDragonList, isItsCard))
      table.CreateVStageLitDragonEvent(int32_t(copy.id()), cell, slot);
  }
  Scene().uiMergeView->UpdateBattleMark();
}

FIELDS(DrawerKeeper)

}  // namespace VelGame
