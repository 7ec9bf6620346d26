#include "client/data/item_system.h"

#include "client/data/data_system.h"
#include "client/data/mem_game_play.h"
#include "client/data/scene_hooks.h"
#include "engine/system/text_format.h"

namespace VelGame {

// What the server left out counts as none.
template <class T>
static T ValueAt(const std::vector<T>& values, size_t index, T none) {
  return index < values.size() ? values[index] : none;
}

void ItemSystem::ExecItem(const Msg::ItemExecRet& result) {
  if (result.ret() == Msg::Err) return SceneHooks::ShowAlert(result.err());
  const auto item = MemTableBase::CreateTable<MemItem>("tmpMemItem" + std::to_string(result.staticid()));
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
    Run(*item);
  }
}

void ItemSystem::ExecItem(engine::Ref<MemItem> item) {
  if (!item || !item->stData || !item->IsCanUse() || !Run(*item)) return;
  if (item && item->num < 1) item->DeleteEvent();
}

engine::Ref<MemItem> ItemSystem::CreateItem(int32_t itemID, int32_t num) {
  const auto item = MemTableBase::CreateTable<MemItem>("MemItem" + std::to_string(itemID));
  item->InitSTData(itemID);
  item->id = itemID;
  item->num = num;
  return item;
}
engine::Ref<MemItem> ItemSystem::CreateItem(const Msg::ItemExecRet& result) {
  const auto item = MemTableBase::CreateTable<MemItem>("MemItem" + std::to_string(result.staticid()));
  item->InitData(result);
  return item;
}

// The effect of one item, by its kind. False: it has none.
bool ItemSystem::Run(MemItem& item) {
  using enum EPlayerResType;
  const int64_t total = ValueAt<int32_t>(item.retParam, 0, -1);
  switch (item.stData->item_type()) {
    case Msg::Gold:
      AddResource(item, Gold);
      break;
    case Msg::Gem:
      AddResource(item, Gem);
      Compare("Item Add Gem Err!Player Gem {0} != Server Gem {1}", Gem, total);
      break;
    case Msg::PlayerExp:
      AddResource(item, Exp);
      if (Compare("Item Add Exp Err!Player Lv {0} != Server Lv {1}", Level, total))
        Compare("Item Add Exp Err!Player Exp {0} != Server Exp {1}", Exp, ValueAt(item.retParam, 1, -1));
      break;
    case Msg::LitDragonMap:
      AddLittleDragons(item);
      break;
    case Msg::Egg:
      Player().AddRes(NowEgg, item.num);
      AddResource(item, NowHatchEggNum);  // stops at its maximum
      break;
    case Msg::GraduateCoin:
      AddResource(item, GraduateCoin);
      Compare("Item Add Gem Err!Player GraduateCoin {0} != Server GraduateCoin {1}", GraduateCoin, total);
      break;
    case Msg::GachaMergeScroll: {
      const auto held = Player().FindItemEntity(item.ToEntity());
      Player().SetRes(GachaMergeScroll, held ? held->num() : 0);
      Compare("Item Use GachaMergeScroll Err!Player GachaMergeScroll {0} != Server GachaMergeScroll {1}",
              GachaMergeScroll, ValueAt<int64_t>(item.retParam2, 0, -1));
      break;
    }
    case Msg::DragonLvExp:
      AddResource(item, DragonLvExp);
      Compare("Item Add DragonLvExp Err!Player DragonLvExp {0} != Server DragonLvExp {1}", DragonLvExp,
              ValueAt<int64_t>(item.retParam2, 0, -1));
      break;
    case Msg::DragonBreakStone:
      AddResource(item, DragonBreakStone);
      Compare("Item Add DragonBreakStone Err!Player DragonBreakStone {0} != Server DragonBreakStone {1}",
              DragonBreakStone, ValueAt<int64_t>(item.retParam2, 0, -1));
      break;
    case Msg::AddAutoMergeCount:
      if (total >= 0) Player().SetRes(AutoMergeLimitCount, total);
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
      GrantSuperDragon(item, int32_t(total), true);
      break;
    case Msg::DynamicSupDragon:
      GrantSuperDragon(item, int32_t(total), false);
      break;
    case Msg::SupDragonMergeScroll:
      GrantSuperDragon(item, ValueAt(item.paramInt, 0, int32_t(total)), true);
      break;
    case Msg::DynamicDMS: {  // one of several that may be held
      const int32_t before = item.num;
      GrantSuperDragon(item, ValueAt(item.paramInt, 0, -1), true);
      item.num = std::max(before - 1, 0);
      break;
    }
    default:
      return false;
  }
  return true;
}

void ItemSystem::AddResource(MemItem& item, EPlayerResType type) {
  Player().AddRes(type, item.num);
  item.CostNumEvent(item.num);
}

// The server's own total, when it sent one. A difference is only told: the next login sets it right.
bool ItemSystem::Compare(const char* line, EPlayerResType type, int64_t server) {
  const int64_t ours = Player().GetRes(type);
  if (server < 0 || ours == server) return true;
  engine::Log::Error(engine::Format(line, ours, server));
  return false;
}

// --- dragons ---

void ItemSystem::AddLittleDragons(MemItem& item) {
  const auto table = MemGamePlay::OfPlayScene();
  const int64_t here = table ? table->GetPlayerLitDragonCount() : 0;
  if (here + item.num > Player().GetRes(EPlayerResType::MaxLitDragonNum))
    item.SendEvent(EEventType::ErrItemDragonMapNumMax, engine::Ref<MemItem>(&item));
  constexpr int32_t most = 100;  // far more than a board holds; a greater number is nonsense
  const int32_t count = std::min(ValueAt(item.retParam, 0, 0), most);
  if (count < 1 || item.stData->exec_param_size() < 1) return;
  for (int32_t i = 0; i < count; ++i) Place({item.stData->exec_param(0), -1});
  item.CostNumEvent(count);
}

void ItemSystem::GrantSuperDragon(MemItem& item, int32_t dragonID, bool announce) {
  const auto record = CfgMgr::GetRecordById<Config::dragon_map>(dragonID);
  if (announce) SceneHooks::OpenDlg<NewDragonDialog>([&](auto& dialog) { dialog.InitData(dragonID); });
  auto entity = std::make_shared<Msg::DragonEntity>();
  entity->set_id(dragonID);
  entity->set_star(record->min_star());
  entity->set_num(1);
  Player().AddDragonEntity(std::move(entity));
  const int32_t cell = ValueAt(item.retParam, 1, -1);
  if (cell != -1) Place({dragonID, cell});
  item.num = 0;
}

void ItemSystem::Place(Waiting dragon) {
  const auto table = MemGamePlay::OfPlayScene();
  if (!table || !SceneHooks::board) return waiting_.push_back(dragon);
  engine::Vec3 position(0);
  if (MemDragonMap::IsLitDragon(dragon.id))
    SceneHooks::board->GetOneEmptyId(dragon.cell, position);
  else
    position = SceneHooks::board->GetSupDragonPos();
  table->CreateNewItemDragonEvent(dragon.id, position.x, position.z, dragon.cell);
}
void ItemSystem::PlaceWaitingDragons() {
  const auto table = MemGamePlay::OfPlayScene();
  for (const Waiting& dragon : std::exchange(waiting_, {}))
    if (!table || MemDragonMap::IsLitDragon(dragon.id) || !table->HasSupDragonGrid(dragon.cell))
      Place(dragon);  // else a new login has brought it in the meantime
}

}  // namespace VelGame
