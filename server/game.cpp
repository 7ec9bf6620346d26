#include "server/game.h"

#include <algorithm>
#include <charconv>

#include "server/board.h"
#include "server/scrolls.h"

namespace server {

static constexpr int topPlayerLevel = 10;

std::string Frame(const google::protobuf::Message& message) {
  const std::string content = message.SerializeAsString();
  const size_t length = content.size() + 2;
  const int id = message.GetDescriptor()->index();
  std::string frame;
  for (int shift = 0; shift < 32; shift += 8) frame += char(length >> shift);
  frame += char(id);
  frame += char(id >> 8);
  return frame + content;
}

std::vector<int> Numbers(const std::string& text) {
  std::vector<int> numbers;
  const char* end = text.data() + text.size();
  for (const char* at = text.data(); at < end;) {
    int number = 0;
    const auto parsed = std::from_chars(at, end, number);
    if (parsed.ec == std::errc()) numbers.push_back(number);
    at = std::max(parsed.ptr, at + 1);
  }
  return numbers;
}

Game::Game(std::filesystem::path tableFolder, std::function<double()> seconds)
    : tables(std::move(tableFolder)), clock(std::move(seconds)) {}

// The dragon that a stack of scrolls or shards belongs to, 0 for other items.
static int DragonOf(const Msg::ItemEntity& item) { return item.paramint().empty() ? 0 : item.paramint(0); }

int Game::Held(int item, int dragon) {
  for (const auto& stack : Extra().items())
    if (stack.id() == item && DragonOf(stack) == dragon) return stack.num();
  return 0;
}

void Game::ChangeHeld(int item, int change, int dragon) {
  auto& bag = *Extra().mutable_items();
  auto stack = std::find_if(bag.begin(), bag.end(), [&](const Msg::ItemEntity& held) {
    return held.id() == item && DragonOf(held) == dragon;
  });
  if (stack == bag.end()) {
    if (change <= 0) return;
    auto& added = *bag.Add();
    added.set_id(item);
    added.set_num(change);
    if (dragon != 0) added.add_paramint(dragon);
  } else if (stack->num() + change <= 0) {
    bag.erase(stack);
  } else {
    stack->set_num(stack->num() + change);
  }
  if (item == drawScrollItem) Player().set_gachamergescroll(Held(item));
}

int Game::ItemOfKind(Msg::EItemType kind) {
  for (const auto& item : tables.All<Config::item>().records())
    if (item.item_type() == kind) return item.id();
  return 0;
}

static Msg::ItemExecRet Result(Msg::EItemExecRetType kind, int item, int64_t num, int dragon) {
  Msg::ItemExecRet result;
  result.set_ret(kind);
  result.set_staticid(item);
  result.set_num(int32_t(num));
  if (dragon != 0) result.add_paramint(dragon);
  return result;
}

Msg::ItemExecRet Game::Give(int item, int64_t num, int dragon) {
  const auto* record = tables.Find<Config::item>(item);
  const bool isHeld =
      record && (record->exec_type() == Msg::Initiative || record->item_type() == Msg::GachaMergeScroll);
  if (!isHeld) return Use(item, num, dragon);
  ChangeHeld(item, int(num), dragon);
  if (record->item_type() == Msg::SupDragonMergeScroll) BeginSmallScroll(*this);
  return Result(Msg::Add, item, num, dragon);
}

void Game::Give(Results* results, const std::vector<int>& pairs) {
  for (size_t i = 0; i + 1 < pairs.size(); i += 2) *results->Add() = Give(pairs[i], pairs[i + 1]);
}

Msg::ItemExecRet Game::Charge(int item, int64_t num) {
  auto& player = Player();
  const auto pay = [&](int64_t owned, const char* lack) {
    if (owned < num) throw Refused(lack);
    return owned - num;
  };
  if (item == goldItem)
    player.set_gold(pay(player.gold(), "TEXT_GOLD_NUM_ERR"));
  else if (item == gemItem)
    player.set_gem(int32_t(pay(player.gem(), "TEXT_MERGESCROLL_NUM_ERR")));
  else if (item == arenaScrollItem)
    player.set_acscrollnum(int32_t(pay(player.acscrollnum(), "TEXT_NOT_ENOUGH_CHALLENGE_NUM")));
  else if (item == higherArenaScrollItem)
    player.set_senioracscrollnum(int32_t(pay(player.senioracscrollnum(), "TEXT_NOT_ENOUGH_CHALLENGE_NUM")));
  else if (pay(Held(item), "TEXT_MERGESCROLL_NUM_ERR") >= 0)
    ChangeHeld(item, int(-num));
  auto result = Result(Msg::Exec, item, -num, 0);
  if (item == gemItem) result.add_retparam(player.gem());
  return result;
}

Msg::ItemExecRet Game::Use(int item, int64_t num, int dragon, bool joinsTeam) {
  const auto* record = tables.Find<Config::item>(item);
  auto result = Result(record ? Msg::Exec : Msg::Err, item, num, dragon);
  if (!record) {
    result.set_err("TEXT_REFUSED");
    return result;
  }
  auto& player = Player();
  const int first = record->exec_param().empty() ? 0 : record->exec_param(0);
  const auto grantSuperDragon = [&](int id) {
    const auto* kind = tables.Find<Config::dragon_map>(id);
    ChangeDragons(id, kind ? kind->min_star() : 3, 1);
    result.set_num(std::max(result.num(), 1));
    result.add_retparam(id);
    result.add_retparam(joinsTeam && kind ? JoinTeam(*this, id) : -1);  // its cell there
  };

  switch (record->item_type()) {
    case Msg::Gold:
      player.set_gold(player.gold() + num);
      break;
    case Msg::Gem:
      player.set_gem(int32_t(player.gem() + num));
      result.add_retparam(player.gem());
      break;
    case Msg::PlayerExp: {
      player.set_exp(int32_t(player.exp() + num));
      while (player.lv() < topPlayerLevel) {
        const auto* level = tables.Find<Config::player_lv_exp>(player.lv());
        if (!level || player.exp() < level->exp()) break;
        player.set_exp(player.exp() - level->exp());
        player.set_lv(player.lv() + 1);
      }
      result.add_retparam(player.lv());
      result.add_retparam(player.exp());
      break;
    }
    case Msg::LitDragonMap: {
      // The client puts them on the board and reports each; those without a place wait to be hatched.
      const int taken = Extra().stagelitdragons_size() + littleGiven;
      const int64_t places = std::max(0, player.maxlitdragonnum() - taken);
      result.add_retparam(int32_t(std::min(num, places)));
      littleGiven += result.retparam(0);
      for (int64_t i = places; i < num; ++i) Extra().add_waitgetlitdragonids(first);
      break;
    }
    case Msg::Egg:
      player.set_nowegg(int32_t(player.nowegg() + num));
      player.set_nowhatcheggnm(
          int32_t(std::min<int64_t>(player.nowhatcheggnm() + num, player.maxhatcheggnum())));
      break;
    case Msg::GraduateCoin:
      player.set_graduatecoin(int32_t(player.graduatecoin() + num));
      result.add_retparam(player.graduatecoin());
      break;
    case Msg::DragonLvExp:
      player.set_dragonlvexp(player.dragonlvexp() + num);
      result.add_retparam2(player.dragonlvexp());
      break;
    case Msg::DragonBreakStone:
      player.set_dragonbreakstone(player.dragonbreakstone() + num);
      result.add_retparam2(player.dragonbreakstone());
      break;
    case Msg::TimeExchangeRes: {
      // Turns into so many hours of idle income, six wins an hour.
      const int hours = record->exec_param_size() > 1 ? record->exec_param(1) : 0;
      const auto loot = IdleLoot(std::max(1, player.stagechapterid() / 1000), player.stagechapternum());
      for (size_t i = 0; i + 1 < loot.size(); i += 2)
        if (loot[i] == first && first != item) return Use(first, num * hours * 6 * loot[i + 1]);
      break;
    }
    case Msg::AddAutoMergeCount:
      player.set_automergelimitcount(int32_t(player.automergelimitcount() + num));
      result.add_retparam(player.automergelimitcount());
      break;
    case Msg::ACScrollNum:
      player.set_acscrollnum(int32_t(player.acscrollnum() + num));
      break;
    case Msg::SeniorACScrollNum:
      player.set_senioracscrollnum(int32_t(player.senioracscrollnum() + num));
      break;
    case Msg::GachaMergeScroll:
      result.add_retparam2(Held(item));
      break;
    case Msg::DragonQualityShard:
      grantSuperDragon(PickSuperDragon(first));
      break;
    default:  // one super dragon: named by the item, its parameters, or drawn
      grantSuperDragon(dragon != 0 ? dragon : first ? first : PickSuperDragon());
  }
  return result;
}

void Game::ChangeDragons(int64_t id, int star, int change) {
  auto& dragons = *Player().mutable_dragons();
  auto owned = std::find_if(dragons.begin(), dragons.end(), [&](const Msg::DragonEntity& dragon) {
    return dragon.id() == id && dragon.star() == star;
  });
  if (owned == dragons.end()) {
    if (change <= 0) return;
    auto& added = *dragons.Add();
    added.set_id(id);
    added.set_star(star);
    added.set_num(change);
  } else {
    owned->set_num(std::max(0, owned->num() + change));
  }
  auto& levels = *Player().mutable_dragonlvs();
  if (std::any_of(levels.begin(), levels.end(), [&](const auto& level) { return level.id() == id; })) return;
  auto& level = *levels.Add();
  level.set_id(id);
  level.set_lv(1);
  level.set_breaklv(30);
}

int Game::PickSuperDragon(int quality) {
  const auto& loot = tables.All<Config::loot_player_merge_dragon>().records();
  const auto weight = [&](const auto& entry) {
    const auto* dragon = tables.Find<Config::dragon_map>(entry.dragon_id());
    return dragon && (quality == 0 || dragon->quality() == quality) ? entry.weight() : 0;
  };
  int total = 0;
  for (const auto& entry : loot) total += weight(entry);
  if (total == 0) throw Refused("TEXT_REFUSED");
  int drawn = Random(total);
  for (const auto& entry : loot)
    if ((drawn -= weight(entry)) < 0) return entry.dragon_id();
  return 0;
}

void Game::Did(Deed deed, int times) {
  const int id = int(deed);
  int& ever = (*account.mutable_deeds())[id];
  int& today = (*account.mutable_today()->mutable_deeds())[id];
  // True when these times reach the target.
  const auto reaches = [&](int done, int target) { return done < target && done + times >= target; };
  if (const auto* task = tables.Find<Config::daily_task_rewards>(id); task && reaches(today, task->count()))
    Push(Msg::NewFinishDailyTask());
  if (const auto* goal = tables.Find<Config::achievement_rewards>(id);
      goal && reaches(ever, goal->count() * ((*account.mutable_achievementstaken())[id] + 1)))
    Push(Msg::NewFinishAchievement());
  ever += times;
  today += times;
}

}  // namespace server
