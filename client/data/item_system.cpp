/*
 * Carries out the item results that the server sends, turning them into changes of the player's
 * stock, resources or dragons. A result becomes a MemItem first; an added one goes into the stock,
 * while for the others ExecRetItem picks the effect by item type. Some totals are then compared
 * with the server's, and a difference is only logged. Dragons go onto the board through Place, or
 * into waiting_ while there is no board, until PlaceWaitingDragons tries them again.
 */
#include "client/data/item_system.h"

#include "client/data/data_system.h"
#include "client/data/mem_game_play.h"
#include "client/data/scene_hooks.h"
#include "client/net/server_words.h"

namespace VelGame {

template <class T>
static std::optional<T> ValueAt(const std::vector<T>& values, size_t index) {
  // An index past the end, as with an empty list, gives no value instead of a read outside the
  // vector.
  return index < values.size() ? std::optional(values[index]) : std::nullopt;
}
// A value that the result must carry. Without it the player still gets what can be told from the rest.
static std::optional<int32_t> Needed(const MemItem& item, const std::vector<int32_t>& values, size_t index) {
  if (index >= values.size())
    engine::Log::Error(engine::Format("The result for item {0} lacks its parameter {1}", item.id, index));
  return ValueAt(values, index);
}

// The record is looked up first: an unknown id throws, and must leave no table behind.
static engine::Ref<MemItem> NewItem(const std::string& prefix, int32_t id) {
  const auto record = CfgMgr::GetRecordById<Config::item>(id);
  // The id is part of the table's name: 7 with the prefix MemItem gives MemItem7.
  const auto item = MemTableBase::CreateTable<MemItem>(prefix + std::to_string(id));
  item->stData = record;
  item->id = id;
  return item;
}

void ItemSystem::ExecItem(const Msg::ItemExecRet& result) {
  if (result.ret() == Msg::Err) return SceneHooks::ShowAlert(ReasonKey(result.err()));
  const auto item = NewItem("tmpMemItem", result.staticid());
  // Deletes the temporary table on each way out, also when InitData or an effect throws, so it
  // must be set up before them.
  struct Deleter {
    engine::Ref<MemItem> item;
    ~Deleter() {
      if (item) item->Delete();
    }
  } deleter{item};
  item->InitData(result);
  if (result.ret() == Msg::Add) {
    Player().AddItem(std::make_shared<Msg::ItemEntity>(item->ToEntity()));
    Player().SendEvent(EEventType::ItemAdd, item);
  } else if (result.ret() == Msg::Exec && item->stData->exec_type() == Msg::Initiative) {
    Player().CostItem(item->ToEntity());
    ExecItem(item);
  } else {
    // No stock is charged here and IsCanUse isn't asked: the effect alone is applied.
    ExecRetItem(item);
  }
}

void ItemSystem::ExecItem(engine::Ref<MemItem> item) {
  if (!item || !item->stData || !item->IsCanUse() || !ExecRetItem(item)) return;
  // The effect may change the count, so it is read only afterwards; an item with a unit left
  // stays.
  if (item && item->num < 1) item->DeleteEvent();
}

engine::Ref<MemItem> ItemSystem::CreateItem(int32_t itemID, int32_t num) {
  // Unlike the temporary one in ExecItem, this table isn't deleted here but handed to the caller.
  const auto item = NewItem("MemItem", itemID);
  item->num = num;
  return item;
}
engine::Ref<MemItem> ItemSystem::CreateItem(const Msg::ItemExecRet& result) {
  const auto item = NewItem("MemItem", result.staticid());
  item->InitData(result);
  return item;
}

bool ItemSystem::IsSameItem(const MemItem& item1, const MemItem& item2) {
  return MemPlayer::IsSameItem(item1.ToEntity(), item2.ToEntity());
}

bool ItemSystem::ExecRetItem(engine::Ref<MemItem> which) {
  if (!which || !which->stData) return false;
  using enum EPlayerResType;
  MemItem& item = *which;
  // For values that the server has to send: a missing one is logged. The cases that call ValueAt
  // directly accept a missing total silently.
  const auto answer = [&](size_t index) { return Needed(item, item.retParam, index); };
  switch (item.stData->item_type()) {
    case Msg::Gold:
      AddResource(item, Gold);
      break;
    case Msg::Gem:
      AddResource(item, Gem);
      Compare("Item Add Gem Err!Player Gem {0} != Server Gem {1}", Gem, answer(0));
      break;
    case Msg::PlayerExp:
      AddResource(item, Exp);
      // When the levels differ, say 5 against 6, only that is logged. A missing level counts as
      // agreement, so the experience is still looked at.
      if (Compare("Item Add Exp Err!Player Lv {0} != Server Lv {1}", Level, answer(0)))
        Compare("Item Add Exp Err!Player Exp {0} != Server Exp {1}", Exp, answer(1));
      break;
    case Msg::LitDragonMap:
      AddLittleDragons(item);
      break;
    case Msg::Egg:
      // Comes before AddResource, which hands the whole count to CostNumEvent; both resources must
      // grow by the same number.
      Player().AddRes(NowEgg, item.num);
      AddResource(item, NowHatchEggNum);  // stops at its maximum
      break;
    case Msg::GraduateCoin:
      AddResource(item, GraduateCoin);
      Compare("Item Add Gem Err!Player GraduateCoin {0} != Server GraduateCoin {1}", GraduateCoin, answer(0));
      break;
    case Msg::GachaMergeScroll: {
      const auto held = Player().FindItemEntity(item.ToEntity());
      // The resource mirrors the stock entry instead of being added to, so running this twice does
      // no harm; without an entry it is 0.
      Player().SetRes(GachaMergeScroll, held ? held->num() : 0);
      Compare("Item Use GachaMergeScroll Err!Player GachaMergeScroll {0} != Server GachaMergeScroll {1}",
              GachaMergeScroll, ValueAt(item.retParam2, 0));
      break;
    }
    case Msg::DragonLvExp:
      AddResource(item, DragonLvExp);
      Compare("Item Add DragonLvExp Err!Player DragonLvExp {0} != Server DragonLvExp {1}", DragonLvExp,
              ValueAt(item.retParam2, 0));
      break;
    case Msg::DragonBreakStone:
      AddResource(item, DragonBreakStone);
      Compare("Item Add DragonBreakStone Err!Player DragonBreakStone {0} != Server DragonBreakStone {1}",
              DragonBreakStone, ValueAt(item.retParam2, 0));
      break;
    case Msg::AddAutoMergeCount:
      // The server sends the new total, not a difference, so it is set. Without it the old limit
      // stays, but the item is used up all the same.
      if (const auto total = answer(0)) Player().SetRes(AutoMergeLimitCount, *total);
      item.num = 0;
      break;
    case Msg::ACScrollNum:
      AddResource(item, ACScrollNum);
      break;
    case Msg::SeniorACScrollNum:
      AddResource(item, SeniorACScrollNum);
      break;

    case Msg::SupDragonMap:
    case Msg::RandomMergeDragonPack:
    case Msg::RandomMergeDragonScroll:
    case Msg::DragonQualityShard:
    case Msg::DynamicDS:
      GrantSuperDragon(item, answer(0).value_or(-1), true);
      break;
    case Msg::DynamicSupDragon:
      GrantSuperDragon(item, answer(0).value_or(-1), false);
      break;
    case Msg::SupDragonMergeScroll:
      // A dragon id carried by the item itself wins; the server's first value is asked for, and
      // its absence logged, only when there is none.
      GrantSuperDragon(item, item.paramInt.empty() ? answer(0).value_or(-1) : item.paramInt[0], true);
      break;
    case Msg::DynamicDMS: {  // one of several that may be held
      // GrantSuperDragon sets the count to 0, so it is kept here and one unit taken off: 3 held
      // leave 2, and 0 stays 0.
      const int32_t before = item.num;
      GrantSuperDragon(item, Needed(item, item.paramInt, 0).value_or(-1), true);
      item.num = std::max(before - 1, 0);
      break;
    }
    default:
      // ExecItem stops at false, so an item without an effect is not deleted there.
      return false;
  }
  return true;
}

void ItemSystem::AddResource(MemItem& item, EPlayerResType type) {
  // The resource is added while item.num is still whole: a pile of 5 adds 5, then passes 5 to
  // CostNumEvent.
  Player().AddRes(type, item.num);
  item.CostNumEvent(item.num);
}

// The server's own total, when it sent one. A difference is only told: the next login sets it right.
bool ItemSystem::Compare(const char* line, EPlayerResType type, std::optional<int64_t> server) {
  const int64_t ours = Player().GetRes(type);
  if (!server || ours == *server) return true;
  // Levels are paid for while the finger is down, and the server hears of them afterwards.
  const bool isAhead = type == EPlayerResType::DragonLvExp && ours < *server;
  engine::Log::Write(isAhead ? engine::LogKind::warning : engine::LogKind::error,
                     engine::Format(line, ours, *server));
  return false;
}

// --- dragons ---

void ItemSystem::AddLittleDragons(MemItem& item) {
  const auto table = MemGamePlay::OfPlayScene();
  const int64_t here = table ? table->GetPlayerLitDragonCount() : 0;
  // The event only tells of the full board. The dragons are still granted below, as the server has
  // already counted them.
  if (here + item.num > Player().GetRes(EPlayerResType::MaxLitDragonNum))
    item.SendEvent(EEventType::ErrItemDragonMapNumMax, engine::Ref<MemItem>(&item));
  constexpr int32_t most = 100;  // far more than a board holds; a greater number is nonsense
  int32_t count = Needed(item, item.retParam, 0).value_or(0);
  if (count > most) engine::Log::Error(engine::Format("Of {0} little dragons, {1} come now", count, most));
  // A count of 250 is logged and cut to 100, and CostNumEvent gets 100 as well. With 0 or a
  // missing count nothing is placed or charged.
  count = std::min(count, most);
  if (count < 1 || item.stData->exec_param_size() < 1) return;
  for (int32_t i = 0; i < count; ++i) Place({item.stData->exec_param(0), std::nullopt});
  item.CostNumEvent(count);
}

void ItemSystem::GrantSuperDragon(MemItem& item, int32_t dragonID, bool announce) {
  // Stands first because an unknown id throws: then no dialog opens, no dragon is booked and the
  // item keeps its count.
  const auto record = CfgMgr::GetRecordById<Config::dragon_map>(dragonID);
  if (announce) SceneHooks::OpenDlg<NewDragonDialog>([&](auto& dialog) { dialog.InitData(dragonID); });
  auto entity = std::make_shared<Msg::DragonEntity>();
  entity->set_id(dragonID);
  entity->set_star(record->min_star());
  entity->set_num(1);
  Player().AddDragonEntity(std::move(entity));
  // The dragon is already the player's at this point. A cell of -1, sent or put in for a missing
  // one, only means that it isn't placed in the scene.
  const int32_t cell = Needed(item, item.retParam, 1).value_or(-1);
  if (cell != -1) Place({dragonID, cell});
  item.num = 0;
}

void ItemSystem::Place(Waiting dragon) {
  const auto table = MemGamePlay::OfPlayScene();
  // Both the table and the board are needed; until then the dragon is kept with its cell, if it
  // has one.
  if (!table || !SceneHooks::board) return waiting_.push_back(dragon);
  engine::Vec3 position(0);
  int32_t cell = dragon.cell.value_or(-1);
  if (dragon.cell) {
    // The team may have been changed since the server chose the cell.
    if (table->HasSupDragonGrid(cell)) cell = table->GetFreeSupDragonGridIndex();
    // No free cell, or the same dragon already standing there: nothing is placed, and it isn't
    // queued again either.
    if (cell == -1 || table->GetSupDragonIndex(dragon.id) != -1) return;
    position = SceneHooks::board->GetSupDragonPos();
  } else {
    // Little dragons come without a cell; the board fills in both the slot and its position.
    SceneHooks::board->GetOneEmptyId(cell, position);
  }
  table->ItemCreateNewPlayerDragon(dragon.id, position.x, position.z, cell);
}
void ItemSystem::PlaceWaitingDragons() {
  // The list is emptied before the loop, since Place may append to waiting_ again when the board
  // is missing; looping over waiting_ itself would then break.
  for (const Waiting& dragon : std::exchange(waiting_, {})) Place(dragon);
}

}  // namespace VelGame
