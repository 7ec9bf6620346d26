/*
 * Tells the parts and reward of a merge scroll, keeps the progress of the active one, and books
 * what draws bring. Progress is a text in the player's data, the scroll id followed by the
 * collected ids: Activate begins it, Collect appends to it, and PartsOf reads it back. The draw
 * requests change the player in their reply handlers, through Take and ExecItems.
 */
#include "client/data/merge_scrolls.h"

#include "client/config/cfg_mgr.h"
#include "client/core/game_cfg.h"
#include "client/data/data_system.h"
#include "client/data/item_system.h"
#include "client/data/mem_dragon_map.h"
#include "client/data/mem_game_define.h"
#include "client/data/mem_game_play.h"
#include "client/data/text_values.h"

namespace VelGame::MergeScrolls {

using Res = EPlayerResType;

int32_t ActiveId() { return int32_t(Player().GetRes(Res::MergeScroll)); }

// Ids below 10 look up their dragon in merge_scroll, while greater ones are dragon ids themselves.
// Either must exist in dragon_map, or the egg is returned.
int32_t RewardOf(int32_t scrollID) {
  int32_t dragon = scrollID;
  if (scrollID < 10) {
    const auto small = CfgMgr::FindRecord<Config::merge_scroll>(scrollID);
    dragon = small ? small->hatch_dragon() : egg;
  }
  return CfgMgr::FindRecord<Config::dragon_map>(dragon) ? dragon : egg;
}

std::vector<Part> PartsOf(int32_t scrollID) {
  std::vector<Part> parts;
  for (const int32_t step : DataSystem::GetMergeScrollParts(scrollID)) parts.push_back({step, false});
  if (scrollID != ActiveId()) return parts;
  const auto fields = Split(Player().mergescrollInfo, ',');
  // Starts at 1, as the first field is the scroll id. Each entry ticks off one open part, so with
  // parts 5, 5, 7 the text "12,5" marks a single 5 and "12,5,5" both. An entry that fits no open
  // part is passed over.
  for (size_t i = 1; i < fields.size(); ++i) {
    const auto open = std::ranges::find_if(parts, [&](const Part& part) {
      return !part.isCollected && ToNumber<int32_t>(fields[i]) == part.step;
    });
    if (open != parts.end()) open->isCollected = true;
  }
  return parts;
}
std::vector<Part> SortedPartsOf(int32_t scrollID) {
  auto parts = PartsOf(scrollID);
  // False sorts before true, so within a step the collected parts come first.
  std::ranges::sort(parts, {}, [](const Part& part) { return std::pair(part.step, !part.isCollected); });
  return parts;
}

// The text is reset to the bare id, which drops the progress of the scroll before. Both values are
// set before ActiveMS, so its listeners read the new scroll.
Pending<Msg::ActiveMergeScrollResponse> Activate(int32_t scrollID) {
  Msg::ActiveMergeScroll request;
  request.set_id(scrollID);
  return Request(request, [](auto& reply) {
    Player().SetRes(Res::MergeScroll, reply.id());
    Player().mergescrollInfo = std::to_string(reply.id());
    Player().SendEvent(EEventType::ActiveMS);
  });
}

// The dragon must have table data and yield a position entity. The progress is extended first,
// because the notice carries the whole text with this part in it.
void Collect(const MemGamePlay& table, engine::Ref<MemDragonMap> dragon) {
  const int32_t id = dragon->stData->id();
  Player().mergescrollInfo += "," + std::to_string(id);
  Msg::NotifyMergeScrollUnlockPart notice;
  notice.set_dragonid(id);
  notice.mutable_scroll()->set_index(table.GetPlayerIndex(dragon));
  *notice.mutable_scroll()->mutable_posentity() = *dragon->ToDragonPosEn();
  notice.set_mergescrollinfo(Player().mergescrollInfo);
  Notify(notice);
}

// --- the draws ---

int32_t PowerOfASureDraw() { return GameCfg::memDefine->GetPowerMSNum() * powerOfOne; }

// Tickets are a resource and a stack in the bag. The next one that is gained counts on from the stack.
static void SetTickets(int64_t count) {
  const auto change = std::make_shared<Msg::ItemEntity>();
  change->set_id(GameCfg::ItemRandomMS);
  const auto held = Player().FindItemEntity(*change);
  // Turns the wanted total into a difference from the stack: with 4 held, a count of 7 adds 3 and
  // a count of 2 spends 2. A count of 0 spends all, and CostItem then removes the stack.
  const int64_t more = std::clamp<int64_t>(count, 0, INT32_MAX) - (held ? held->num() : 0);
  change->set_num(int32_t(std::abs(more)));
  if (more > 0) Player().AddItem(change);
  if (more < 0) Player().CostItem(*change);
  // Needed even after the calls above, as CostItem leaves the resource alone and an equal count
  // makes no call.
  Player().SetRes(Res::GachaMergeScroll, count);
}

void ExecItems(const google::protobuf::RepeatedPtrField<Msg::ItemExecRet>& results) {
  constexpr int32_t gemItem = 2;
  for (const auto& result : results) {
    const bool isTicket = result.staticid() == GameCfg::ItemRandomMS;
    const bool isRefused = result.ret() == Msg::Err && !result.err().empty();  // a price may come without ret
    // Only tickets and gems that weren't refused are booked below; everything else goes to
    // ItemSystem.
    if (isRefused || !(isTicket || result.staticid() == gemItem)) {
      engine::Guarded("item of a draw", [&] { ItemSystem::Instance().ExecItem(result); });
      continue;
    }
    // The number is a signed change: -300 on 500 gems leaves 200.
    const int64_t left = Player().GetRes(isTicket ? Res::GachaMergeScroll : Res::Gem) + result.num();
    if (left < 0) continue;  // the next login sets it right
    isTicket ? SetTickets(left) : Player().SetRes(Res::Gem, left);
  }
}

// Notes the little dragons among the drawn scrolls as waiting to be fetched, then books the items.
// The test for empty parameters must stay first, since DragonOf reads the first one.
static void Take(const auto& draw) {
  for (const auto& drawn : draw.scrolls())
    if (!drawn.paramint().empty() && MemDragonMap::IsLitDragon(DragonOf(drawn)))
      Player().extInfo.add_waitgetlitdragonids(DragonOf(drawn));
  ExecItems(draw.itemret());
}

Pending<Msg::GetPlayerScrollsResponse> List() {
  return Request(Msg::GetPlayerScrolls(), [](auto& reply) { SetTickets(reply.scrollnum()); });
}
// Power is added for each scroll in the reply, so a reply without scrolls adds none.
Pending<Msg::DrawOneScrollResponse> DrawOne() {
  return Request(Msg::DrawOneScroll(), [](auto& reply) {
    Player().AddRes(Res::MSPower, int64_t(powerOfOne) * reply.scrolls_size());
    Take(reply);
  });
}
Pending<Msg::DrawTenScrollResponse> DrawTen() {
  return Request(Msg::DrawTenScroll(), [](auto& reply) {
    Player().AddRes(Res::MSPower, 10 * powerOfOne);
    Take(reply);
  });
}
// Here the reply states the power that is left, so it is set and not added. Without a scroll the
// old value stays.
Pending<Msg::DrawOneScrollUsePowerResponse> DrawByPower() {
  return Request(Msg::DrawOneScrollUsePower(), [](auto& reply) {
    if (!reply.scrolls().empty()) Player().SetRes(Res::MSPower, reply.nowpower());
    Take(reply);
  });
}

// Keeps the order of the entries. Those with no parameters are sorted out before DragonOf is
// asked, so callers may use it on all that is returned.
std::vector<Msg::ItemEntity> Known(const google::protobuf::RepeatedPtrField<Msg::ItemEntity>& entries) {
  std::vector<Msg::ItemEntity> known;
  for (const auto& entry : entries)
    if (!entry.paramint().empty() && CfgMgr::FindRecord<Config::dragon_map>(DragonOf(entry)))
      known.push_back(entry);
    else
      engine::Log::Warning("A scroll names no dragon that this version knows; it isn't shown");
  return known;
}

}  // namespace VelGame::MergeScrolls
