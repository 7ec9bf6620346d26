// The rules of the board: hatching, merging, and the formation of the super dragons.
#include "client/core/game_cfg.h"
#include "client/data/data_system.h"
#include "client/data/dragon_system.h"
#include "client/data/mem_game_play.h"
#include "client/data/scene_hooks.h"

namespace VelGame {

// --- hatching ---

bool MemGamePlay::IsCanHatch(bool /*showUI*/, bool showAlert) {
  // Answers false in any case, so a caller can return it directly; show only decides whether the
  // player is told why.
  const auto refuse = [&](std::string_view key, bool show) {
    if (show) SceneHooks::ShowAlert(key);
    return false;
  };
  // One limit holds for the scene and for the board, each counted by itself: with room for 12, 11
  // little dragons and 11 cards still allow a hatch. A full scene is reported even when showAlert
  // is false.
  const int64_t room = Player().GetRes(EPlayerResType::MaxLitDragonNum);
  if (GetPlayerLitDragonCount() >= room) return refuse("TEXT_DRAGON_NUM", true);
  if (GetPlayerMergeDragonCount() >= room) return refuse("TEXT_DRAGON_NUM", showAlert);
  if (!Player().EnoughRes(EPlayerResType::NowEgg, 1)) {
    // The result is not returned at once, because the tip may follow. exchange clears tipsEggEmpty
    // as it is read, so the dialog does not open again until the flag is set anew.
    refuse("TEXT_EGG_NUM_ERR", showAlert);
    if (std::exchange(DataSystem::Instance().tipsEggEmpty, false)) SceneHooks::OpenDlg("DlgTipsEggEmpty");
    return false;
  }
  if (!Player().EnoughRes(EPlayerResType::NowHatchEggNum, 1)) return refuse("TEXT_HATCH_EGG_NUM", showAlert);
  return true;
}

// IsCanHatch has checked both the egg and the charge before either is taken, so a refused hatch
// costs nothing.
bool MemGamePlay::PayHatch() {
  if (!IsCanHatch(false, true)) return false;
  Player().CostRes(EPlayerResType::NowHatchEggNum, 1);
  Player().CostRes(EPlayerResType::NowEgg, 1);
  return true;
}
MemGamePlay::Dragon MemGamePlay::HatchCreateNewDragonEvent(int32_t id, float x, float y, int32_t gridIndex) {
  if (!PayHatch()) return nullptr;
  const auto dragon = CreateNewPlayerDragon(id, x, y, gridIndex);
  // The new dragon was just added at the end, so its index is the size less one: with five in the
  // list it is 4.
  SendEvent(EEventType::HatchNewPlayerDragon, dragon, int32_t(playerDragonList.size()) - 1);
  return dragon;
}
MemGamePlay::Dragon MemGamePlay::HatchCreateNewDragonEvent(int32_t id, int32_t gridIndex) {
  if (!PayHatch()) return nullptr;
  const auto card = CreateNewPlayerMergeDragon(id, gridIndex);
  SendEvent(EEventType::HatchNewPlayerMergeDragon, card, false);
  return card;
}

// These eggs wait in the player's own list and need neither egg nor charge. Only the cards are
// counted against the room, not the little dragons in the scene.
bool MemGamePlay::IsCanHatchCustomEgg() {
  if (GetPlayerMergeDragonCount() >= Player().GetRes(EPlayerResType::MaxLitDragonNum)) {
    SceneHooks::ShowAlert("TEXT_DRAGON_NUM");
    return false;
  }
  if (Player().extInfo.waitgetlitdragonids().empty()) {
    SceneHooks::ShowAlert("TEXT_HATCH_EGG_NUM");
    return false;
  }
  return true;
}
void MemGamePlay::HatchCreateNewCustomDragonEvent(int32_t id, float x, float y, int32_t gridIndex) {
  if (!IsCanHatchCustomEgg()) return;
  // The check above has made sure that the list is not empty, so there is a first entry to compare
  // and to remove.
  auto& waiting = *Player().extInfo.mutable_waitgetlitdragonids();
  if (waiting[0] != id)
    engine::Log::Error("HatchCreateNewCustomDragonEvent id error,id=" + std::to_string(id) +
                       ",list ID = " + std::to_string(waiting[0]));
  waiting.erase(waiting.begin());
  SendEvent(EEventType::HatchNewPlayerDragon, CreateNewPlayerDragon(id, x, y, gridIndex), true);
}

// Costs nothing and doesn't ask for room; whoever calls it has to do that.
MemGamePlay::Dragon MemGamePlay::CreateNewItemDragonEvent(int32_t id, float x, float y, int32_t gridIndex) {
  const auto dragon = CreateNewPlayerDragon(id, x, y, gridIndex);
  SendEvent(EEventType::ItemNewPlayerDragon, dragon);
  return dragon;
}

// --- merging. A little dragon's id is its step. ---

int32_t MemGamePlay::GetNewMergeDragonID(int32_t nowStep) {
  // mergeJumpState is indexed by step. A mark other than 0 makes the next merge of that step skip
  // one: step 4 gives 6 instead of 5. Steps outside the list have no mark.
  auto& jumps = Player().mergeJumpState;
  const bool jump = nowStep >= 0 && size_t(nowStep) < jumps.size() && jumps[size_t(nowStep)] != 0;
  const int32_t next = nowStep + (jump ? 2 : 1), top = GameCfg::MaxDragonStep - 1;
  // The result never passes the top step. The mark is cleared only below this line, so a jump that
  // is cut short here keeps it.
  if (next > top) return top;
  if (jump) jumps[size_t(nowStep)] = 0;
  return next;
}

bool MemGamePlay::MergeDragonEvent(Dragon first, Dragon second, Msg::EMergeDragonType mType) {
  const int32_t step = first->stData->step(), top = GameCfg::MaxDragonStep - 1;
  if (step != second->stData->step()) return false;
  if (step > top) {
    SceneHooks::ShowAlert("TEXT_MERGE_OVER_LIMIT");
    return false;
  }
  // toDel shuts out a dragon that another merge has already used up but that may still be around.
  const auto isFree = [](const MemDragonMap& dragon) {
    return dragon.charater != EBattleUnitCharacter::NPC && !dragon.toDel;
  };
  if (step < 1 || first == second || !isFree(*first) || !isFree(*second)) return false;

  Dragon merged;
  const auto board = SceneHooks::board;
  const auto leaveSlot = [&](Dragon dragon) {  // the drawer frees a card's slot itself
    if (board && !dragon->isMergeDragon) board->ResetOnePosInGridState(dragon->GridId);
  };
  if (step < top) {
    // Asked only after all refusals, because the call may use up a jump mark.
    const int32_t newId = GetNewMergeDragonID(step);
    if (newId - step > 1 && board) board->AddMergeJumpEffect(second);
    const auto place = board ? board->GetPosInDragonRoot(second->GridId) : engine::Vec3(0);
    // The result takes the cell of the second dragon and is of its kind, a card or a dragon in the
    // scene. Without a board it starts at 0, 0.
    merged = second->isMergeDragon ? CreateNewPlayerMergeDragon(newId, second->GridId)
                                   : CreateNewPlayerDragon(newId, place.x, place.z, second->GridId);
    merged->x = place.x;
    merged->y = place.z;
    // Marked before the event, so that no listener can merge the two again. Both are still in the
    // lists while it is handled.
    first->toDel = second->toDel = true;
    SendEvent(EEventType::MergeNewPlayerDragon, merged, first, second, mType);
    if (mType == Msg::EMDTLimitCount) CountLimitedMerge();
    // Only the first one's slot becomes free, since the merged dragon now stands on the second
    // one's.
    leaveSlot(first);
  } else {
    // Two of the top step have no next one. Both slots become free, RandomDragon takes the place
    // of a new dragon, and merged stays none for the last event below.
    leaveSlot(first);
    leaveSlot(second);
    first->toDel = second->toDel = true;
    SendEvent(EEventType::RandomDragon, first, second);
  }
  RemoveMemDataEvent(first);
  RemoveMemDataEvent(second);
  Player().SendEvent(EEventType::FinishMergeNewPlayerDragon, merged);
  return true;
}

void MemGamePlay::CountLimitedMerge() {
  auto& info = Player().extInfo;
  info.set_hasautomergelimitcount(info.hasautomergelimitcount() + 1);
  // With a limit of 10, the first nine merges return here; the tenth sets both the count and the
  // limit back to 0.
  if (info.hasautomergelimitcount() < Player().GetRes(EPlayerResType::AutoMergeLimitCount)) return;
  info.set_hasautomergelimitcount(0);
  Player().SetRes(EPlayerResType::AutoMergeLimitCount, 0);
}

// The table is flat: its y is the z of the scene. GridId is not changed here, only the old cell is
// passed on.
void MemGamePlay::MoveDragonMap(const engine::Vec3& position, Dragon dragon, int32_t oldGridIdx) {
  dragon->x = position.x;
  dragon->y = position.z;
  SendEvent(EEventType::DragonMove, dragon, oldGridIdx);
}

// --- the formation ---

void MemGamePlay::InitGridNum(int32_t superDragonUnits) {
  // Up to two units use cells 4, 3 and 5 alone; from three on all six are given away.
  gridIndexs = superDragonUnits > 2 ? std::vector<int32_t>{1, 4, 0, 3, 2, 5} : std::vector<int32_t>{4, 3, 5};
}

// A copy is not put in playerLitDragonList, so it takes none of the room for hatching. It does
// take its formation cell, see GetSupDragonGridData.
MemGamePlay::Dragon MemGamePlay::CreateVStageLitDragon(int32_t id, int32_t supGridIndex,
                                                       int32_t /*mergeGridIndex*/) {
  const auto copy = NewDragon("MemVPlayerDragon", [&](auto& made) { made.InitSTData(id, false); });
  copy->GridId = supGridIndex;
  copy->isVStageLitDragon = true;
  playerDragonList.push_back(copy);
  playerVLitDragonList.push_back(copy);
  return copy;
}
void MemGamePlay::CreateVStageLitDragonEvent(int32_t id, int32_t supGridIndex, int32_t mergeGridIndex) {
  SendEvent(EEventType::PlayerVStageLitDragon, CreateVStageLitDragon(id, supGridIndex, mergeGridIndex),
            mergeGridIndex);
}

// Where the scene has a drawer, the deletion is left to it. Otherwise the table is deleted here,
// so that it does not stay behind.
void MemGamePlay::DeleteFromScene(Dragon dragon) {
  std::erase(playerDragonList, dragon);
  if (SceneHooks::dragons)
    SceneHooks::dragons->DelDragonMap(dragon);
  else
    dragon->Delete();
}

void MemGamePlay::DelVMemDragon() {
  if (!VMemDragon) return;
  VMemDragon->toDel = true;
  // The member is emptied before the deletion starts, so nothing called on the way finds the
  // preview any more.
  DeleteFromScene(std::exchange(VMemDragon, nullptr));
}

void MemGamePlay::DelVStageLitDragon(int32_t supGridIndex) {
  const auto copy = std::find_if(playerVLitDragonList.begin(), playerVLitDragonList.end(),
                                 [&](auto& one) { return one && one->GridId == supGridIndex; });
  if (copy != playerVLitDragonList.end()) {
    // Kept by value because the erase in the next line makes the iterator invalid.
    const Dragon dragon = *copy;
    playerVLitDragonList.erase(copy);
    DeleteFromScene(dragon);
  }
  // The saved entry is removed even if no copy stood on the cell.
  auto& entries = *Player().extInfo.mutable_stagevdragons();
  const auto entry = std::find_if(entries.begin(), entries.end(),
                                  [&](auto& one) { return one.gridindex() == supGridIndex; });
  if (entry != entries.end()) entries.erase(entry);
}

void MemGamePlay::ResetStageSupDragon(const std::vector<Msg::DragonPosEntity>& newSupDragon) {
  // A copy, because RemoveMemData shortens the list during the loop. The former dragons are not
  // deleted here but handed to the listeners with the event.
  const DragonList former = playerSupDragonList;
  for (auto& dragon : former)
    if (dragon) RemoveMemData(dragon);
  playerSupDragonList.clear();

  TeamCampNum camps;
  for (auto& place : newSupDragon)
    if (place.id() > 0) camps.Add(CfgMgr::GetRecordById<Config::dragon_map>(int32_t(place.id()))->camp());
  ApplyTeamAura(camps);

  auto& team = *Player().extInfo.mutable_stagesupdragons();
  team.Clear();
  for (auto& place : newSupDragon) {
    if (place.id() <= 0) continue;
    // -1 asks for the next free cell. The dragons placed earlier in this loop already count, so
    // with the full order three such entries on an empty formation get 1, 4 and 0.
    const int32_t cell = place.gridindex() == -1 ? GetFreeSupDragonGridIndex() : place.gridindex();
    PlaceStageDragon(place)->GridId = cell;
    *team.Add() = place;
  }
  Player().IsUpdateStageDragons = true;
  SendEvent(EEventType::ResetStageSupDragon, former, newSupDragon);
}

MemGamePlay::Dragon MemGamePlay::CreateSceneDragon(int32_t dragonID, float x, float y, int32_t grid) {
  const auto dragon = CreateNewPlayerDragon(dragonID, x, y, grid);
  SendEvent(EEventType::NewSceneDragon, dragon);
  return dragon;
}
void MemGamePlay::LevelSceneDragonEvent(int32_t uiIdx, int32_t sceneIdx) {
  const Dragon old = GetLitDragon(sceneIdx);
  if (!old) return;
  // A little dragon's id is its step, so one more is the next step. The old one is not taken out
  // here; the event carries both.
  const Dragon next = CreateNewPlayerDragon(old->stData->id() + 1, old->x, old->y, sceneIdx);
  SendEvent(EEventType::LevelUpSceneDragon, next, old, uiIdx);
}

}  // namespace VelGame
