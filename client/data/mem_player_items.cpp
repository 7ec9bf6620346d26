// The player's bag and the graduate school.
#include "client/config/cfg_mgr.h"
#include "client/core/game_cfg.h"
#include "client/data/mem_player.h"
#include "engine/system/text_format.h"

namespace VelGame {

static constexpr int32_t mergeScrollItem = 43;  // one that the player may activate

// Length and order count too: 1, 2 and 2, 1 are different parameters.
bool MemPlayer::IsSameParam(const Msg::ItemEntity& a, const Msg::ItemEntity& b) {
  return std::ranges::equal(a.paramint(), b.paramint());
}
// Id and parameters together decide what shares a stack in the bag; the lookups for adding and
// spending go by this.
bool MemPlayer::IsSameItemWithoutNum(const Msg::ItemEntity& a, const Msg::ItemEntity& b) {
  return a.id() == b.id() && IsSameParam(a, b);
}
bool MemPlayer::IsSameItem(const Msg::ItemEntity& a, const Msg::ItemEntity& b) {
  return a.num() == b.num() && IsSameItemWithoutNum(a, b);
}

// The count must match as well, so a stack that has changed since the item was copied gives -1.
// FindItemEntity is the search that ignores the count.
int32_t MemPlayer::FindItemIndex(const Msg::ItemEntity& item) const {
  for (size_t i = 0; i < items.size(); ++i)
    if (IsSameItem(*items[i], item)) return int32_t(i);
  return -1;
}
ItemEntityPtr MemPlayer::FindItemEntity(const Msg::ItemEntity& target) const {
  for (auto& held : items)
    if (IsSameItemWithoutNum(*held, target)) return held;
  return nullptr;
}

// If a stack exists, only the count of the new item is taken. Otherwise the bag keeps the given
// record itself, and later changes to either are seen by both.
void MemPlayer::AddItem(ItemEntityPtr newItem) {
  ItemEntityPtr held = FindItemEntity(*newItem);
  if (held)
    held->set_num(held->num() + newItem->num());
  else
    items.push_back(held = std::move(newItem));
  // The resource repeats the stack's full count, not the amount that was added.
  if (held->id() == GameCfg::ItemRandomMS) SetRes(EPlayerResType::GachaMergeScroll, held->num());
}

// Spending more than the stack holds removes it: 5 from a stack of 3 leaves -2, which is below 1.
// The GachaMergeScroll resource isn't changed here; SetTickets sets it after its call.
void MemPlayer::CostItem(const Msg::ItemEntity& costItem) {
  const ItemEntityPtr held = FindItemEntity(costItem);
  if (!held)
    return engine::Log::Error(
        engine::Format("Cost Item Error!costItem id{0}, num{1}", costItem.id(), costItem.num()));
  held->set_num(held->num() - costItem.num());
  // Erasing compares pointers, so exactly this record goes, not others with the same id.
  if (held->num() < 1) std::erase(items, held);
}

// Searches from the end of the bag. The index holds only until the bag changes.
std::pair<ItemEntityPtr, int32_t> MemPlayer::FindItem(const Msg::ItemEntity& target) const {
  for (size_t i = items.size(); i-- > 0;)
    if (IsSameItemWithoutNum(*items[i], target)) return {items[i], int32_t(i)};
  return {nullptr, -1};
}
std::vector<ItemEntityPtr> MemPlayer::FindItemByID(int32_t itemID) const {
  std::vector<ItemEntityPtr> found;
  for (auto& held : items)
    if (held->id() == itemID) found.push_back(held);
  return found;
}
// An active scroll also gives -1, so the answer means that none can be started now, not that the
// bag has none.
int32_t MemPlayer::FindMSCount() const {
  if (GetRes(EPlayerResType::MergeScroll) > 0) return -1;
  for (size_t i = 0; i < items.size(); ++i)
    if (items[i]->id() == mergeScrollItem) return int32_t(i);
  return -1;
}

// --- the graduate school ---

float MemPlayer::GetGraduateSchoolData(int32_t id, int32_t level) const {
  // School ids count from 0 and the rows of the table from 1.
  const auto record = CfgMgr::GetRecordById<Config::graduate>(id + 1);
  if (level == 0) return record->quantitymin();
  if (level >= record->splitcount()) return record->quantitymax();
  // The levels in between have their own rows, starting at costmoneyindex: if that is 101, level 3
  // reads row 103.
  return CfgMgr::GetRecordById<Config::graduate_level>(level + record->costmoneyindex() - 1)->quantity();
}
float MemPlayer::GetGraduateSchoolData(int32_t id) const {
  const auto entry = graduateSchoolData.find(id);  // one that the server left out has no level yet
  return GetGraduateSchoolData(id, entry == graduateSchoolData.end() ? 0 : entry->second.level());
}
// A school without an entry counts as locked.
bool MemPlayer::IsGraduateSchoolUnlock(int32_t id) const {
  const auto entry = graduateSchoolData.find(id);
  return entry != graduateSchoolData.end() && !entry->second.lock();
}
// What the step from the level before to currLv brings. Levels run from 1 to splitcount; one above
// that is logged, and the result is 0 because both values are the maximum.
float MemPlayer::GetGraduateSchoolDelta(int32_t id, int32_t currLv) const {
  if (currLv < 1)
    engine::Log::Error(
        engine::Format("GetGraduateSchoolDelta,上个等级<0,graduate={0},lv = {1}", id, currLv - 1));
  if (currLv > CfgMgr::GetRecordById<Config::graduate>(id + 1)->splitcount())
    engine::Log::Error(
        engine::Format("GetGraduateSchoolDelta,等级>data.SplitCount,graduate={0},lv = {1}", id, currLv));
  return GetGraduateSchoolData(id, currLv) - GetGraduateSchoolData(id, currLv - 1);
}

}  // namespace VelGame
