// The player's dragons: what is owned, and what stands where in the play scene.
#include "client/core/game_cfg.h"
#include "client/data/data_system.h"
#include "client/data/mem_game_play.h"
#include "client/data/mem_player.h"

namespace VelGame {

// --- the collection ---

void MemPlayer::AddDragonEntity(engine::Ref<MemDragonMap> dragon) {
  // The id below is read from the table data, so a dragon without it can't be entered.
  if (!dragon->stData) return;
  const int32_t id = dragon->stData->id();
  auto entity = std::make_shared<Msg::DragonEntity>();
  entity->set_id(id);
  // The unit gets the star that DataSystem reports for this id, so it joins the entry of that star
  // if there is one.
  entity->set_star(DataSystem::Instance().GetHasDragonMaxStar(id));
  entity->set_num(1);
  // The collection is changed before PlayerDragonChange goes out, so a listener that counts the
  // dragon finds the new unit included.
  AddDragonEntity(std::move(entity));
  SendEvent(EEventType::PlayerDragonChange, "Add", id);
}

// Looks for the id first, then for an entry of the same star. With 2 units held at star 1, adding
// 3 of star 1 makes that entry 5 and returns it, while adding star 2 puts a second entry under the
// same id. Null is returned only when the id is new to the collection.
DragonEntityPtr MemPlayer::AddDragonEntity(DragonEntityPtr entity) {
  const int32_t id = int32_t(entity->id());
  if (DragonEntities* owned = dragons.Find(id)) {
    for (auto& entry : *owned)
      if (entry->star() == entity->star()) {
        // Only the count is taken over here. The given record itself stays outside the collection,
        // unlike in the two cases below, where it is stored and shared with the caller.
        entry->set_num(entry->num() + entity->num());
        const DragonEntityPtr holder = entry;  // a listener may change the list
        SendEvent(EEventType::AppendNewDragon, entity);
        return holder;
      }
    owned->push_back(entity);
    return entity;
  }
  dragons[id].push_back(entity);
  // The level record is made before the event, so a listener to AppendNewDragon finds one for the
  // new id.
  AddDragonLv(id);
  SendEvent(EEventType::AppendNewDragon, entity);
  return nullptr;
}

// Adding is harmless to progress: an id that has a record keeps its level and break level.
// AddStageDragon relies on this, since it calls here at each placing.
void MemPlayer::AddDragonLv(int32_t id) {
  if (dragonLvs.Has(id)) return;
  auto record = std::make_shared<Msg::DragonLvEntity>();
  record->set_id(id);
  record->set_lv(1);
  record->set_breaklv(GameCfg::DragonStartBreakLv);
  dragonLvs[id] = record;
  SendEvent(EEventType::AppendNewDragonLv, record);
}

void MemPlayer::RemoveDragonEntity(engine::Ref<MemDragonMap> dragon) {
  if (!dragon->stData) return;
  const int32_t id = dragon->stData->id();
  // The pointer is const for the list only. The records are shared, so their counts can be changed
  // through it.
  const DragonEntities* owned = dragons.Find(id);
  if (!owned) return;
  for (auto& entry : *owned)  // its last unit may have been used up already
    if (entry->star() == dragon->nowStar) entry->set_num(std::max(entry->num() - 1, 0));
  // An entry that falls to 0 isn't erased. Its id is still found afterwards, and the next unit of
  // that star counts it up from 0.
  SendEvent(EEventType::PlayerDragonChange, "Remove", id);
}

// Adds up the stars of one id: 2 units at star 1 and 3 at star 2 give 5. An unknown id gives 0.
int32_t MemPlayer::GetDragonNum(int32_t id) const {
  int32_t sum = 0;
  if (const DragonEntities* owned = dragons.Find(id))
    for (auto& entry : *owned) sum += entry->num();
  return sum;
}

// Lists an entry once for each unit: one with a count of 3 appears three times. These are pointers
// to the same record, so a change through one of them shows in all three and in the collection.
static DragonEntities AllUnits(const IdMap<DragonEntities>& dragons, bool littleToo) {
  constexpr int32_t most = 10000;  // of one entry; a greater number is nonsense, and would take all memory
  DragonEntities units;
  for (auto& [id, owned] : dragons)
    if (littleToo || !MemDragonMap::IsLitDragon(id))
      for (auto& entry : owned) {
        if (entry->num() > most)
          engine::Log::Warning("Not all units are listed of dragon " + std::to_string(id));
        // The clamp also turns a negative count into 0, which would otherwise become a huge
        // size_t.
        units.insert(units.end(), size_t(std::clamp(entry->num(), 0, most)), entry);
      }
  return units;
}
DragonEntities MemPlayer::GetAllDragonEntity() const { return AllUnits(dragons, true); }
DragonEntities MemPlayer::GetAllSuperDragonEntity() const { return AllUnits(dragons, false); }

// --- positions ---

// The first entry that the test accepts, or none.
static auto* FirstOf(auto& list, auto test) {
  // The result is the address of the element in the list, not of a copy, so callers such as
  // MoveDragon write straight into the player's data.
  const auto found = std::find_if(list.begin(), list.end(), test);
  return found == list.end() ? nullptr : &*found;
}
// Removes one match at most and tells whether there was one; RemoveGoldDragon needs that to know
// if it must renumber.
static bool EraseFirst(auto& list, auto test) {
  const auto found = std::find_if(list.begin(), list.end(), test);
  if (found == list.end()) return false;
  list.erase(found);
  return true;
}

void MemPlayer::AddStageDragon(engine::Ref<MemDragonMap> dragon) {
  if (const auto entity = dragon->ToDragonPosEn()) AddStageDragon(*entity);
}
// Little dragons are appended without a limit. The team grows up to MaxSupDragonNum places; after
// that the first place with an id of 0 or less is overwritten. With 6 places allowed and taken,
// the third holding id 0, the dragon goes into the third. If no place is empty the team stays as
// it is, but the level record is still ensured.
void MemPlayer::AddStageDragon(const Msg::DragonPosEntity& entity) {
  auto& team = *extInfo.mutable_stagesupdragons();
  if (MemDragonMap::IsLitDragon(entity.id()))
    *extInfo.add_stagelitdragons() = entity;
  else if (team.size() < GetRes(EPlayerResType::MaxSupDragonNum))
    *team.Add() = entity;
  else if (auto* empty = FirstOf(team, [](auto& place) { return place.id() <= 0; }))
    *empty = entity;
  AddDragonLv(int32_t(entity.id()));
}

void MemPlayer::RmStageDragon(engine::Ref<MemDragonMap> dragon) {
  if (const auto entity = dragon->ToDragonPosEn()) RmStageDragon(*entity);
}
// Cell and id must both match, so another dragon on the same cell isn't removed by mistake.
void MemPlayer::RmStageDragon(const Msg::DragonPosEntity& entity) {
  auto& list = MemDragonMap::IsLitDragon(entity.id()) ? *extInfo.mutable_stagelitdragons()
                                                      : *extInfo.mutable_stagesupdragons();
  EraseFirst(list, [&](auto& place) {
    return place.gridindex() == entity.gridindex() && place.id() == entity.id();
  });
}

// Searches in three steps, from the strictest to the loosest, and returns an entry that can be
// changed in place. A target of -1 stands for the dragon's own GridId. The last step goes by the
// cell alone, so the entry found may bear another id; null means that the cell has no entry
// either.
Msg::DragonPosEntity* MemPlayer::GetStageDragon(engine::Ref<MemDragonMap> dragon, int32_t targetGridIdx) {
  const int32_t cell = targetGridIdx == -1 ? dragon->GridId : targetGridIdx;
  auto& list =
      dragon->IsLitDragon() ? *extInfo.mutable_stagelitdragons() : *extInfo.mutable_stagesupdragons();
  const auto its = [&, id = dragon->stData ? dragon->stData->id() : 0](int32_t at) {
    return FirstOf(list, [&](auto& place) { return place.gridindex() == at && place.id() == id; });
  };
  if (auto* found = its(cell)) return found;  // a card and a dragon of the scene may share a number
  if (auto* found = targetGridIdx == -1 ? its(-1) : nullptr) return found;  // it had no slot so far
  return FirstOf(list, [&](auto& place) { return place.gridindex() == cell; });
}

// Call it after the dragon has got its new position and GridId, because these are copied into the
// entry. The old cell serves only to find that entry.
void MemPlayer::MoveDragon(engine::Ref<MemDragonMap> dragon, int32_t oldGridIdx) {
  Msg::DragonPosEntity* entity = GetStageDragon(dragon, oldGridIdx);
  if (!entity) return;
  entity->set_x(DataSystem::ServerPosValue(dragon->x));
  entity->set_y(DataSystem::ServerPosValue(dragon->y));
  entity->set_gridindex(dragon->GridId);
}

bool MemPlayer::IsStageSuperDragon(int32_t id) const {
  return FirstOf(extInfo.stagesupdragons(), [&](auto& place) { return place.id() == id; });
}

// In this list gridindex is the cell of the super dragon and targetgridindex the slot of its copy.
// The event goes out before the entry changes, so listeners still find the copy under the old
// slot. The entry is updated even when there is no play scene to tell.
void MemPlayer::UpdateVStageLitDragon(int32_t oldGridIndex, int32_t newGridIndex) {
  const auto copiesOld = [&](auto& copy) { return copy.targetgridindex() == oldGridIndex; };
  auto* entity = FirstOf(*extInfo.mutable_stagevdragons(), copiesOld);
  if (!entity) return;
  if (const auto table = MemGamePlay::OfPlayScene())
    if (const auto dragon = table->GetSupDragonGridData(entity->gridindex()))
      table->SendEvent(EEventType::UpdateSupDragonGridData, dragon, dragon->GridId, newGridIndex);
  // Looked for anew: a listener may have changed the list.
  if ((entity = FirstOf(*extInfo.mutable_stagevdragons(), copiesOld)))
    entity->set_targetgridindex(newGridIndex);
}

// Goes from the slot of a copy back to the cell of its super dragon, or gives -1 when no copy
// stands there.
int32_t MemPlayer::GetVStageDragonSupGrid(int32_t slot) const {
  const auto* entity =
      FirstOf(extInfo.stagevdragons(), [&](auto& copy) { return copy.targetgridindex() == slot; });
  return entity ? entity->gridindex() : -1;
}
bool MemPlayer::IsVStageDragonMergeGridIdx(int32_t slot) const {
  return FirstOf(extInfo.stagevdragons(), [&](auto& copy) { return copy.targetgridindex() == slot; });
}

const Msg::DragonPosEntity* MemPlayer::GetGoldDragon(int32_t idx) const {
  return FirstOf(extInfo.goldlitdragonids(), [&](auto& place) { return place.gridindex() == idx; });
}
void MemPlayer::RemoveGoldDragon(int32_t idx) {
  auto& all = *extInfo.mutable_goldlitdragonids();
  if (!EraseFirst(all, [&](auto& place) { return place.gridindex() == idx; })) return;
  // Numbers the rest from 0 without gaps: after 1 is removed from 0, 1, 2, the former 2 becomes 1.
  // An index that was kept for a later dragon is out of date after this.
  for (int i = 0; i < all.size(); ++i) all[i].set_gridindex(i);
}

}  // namespace VelGame
