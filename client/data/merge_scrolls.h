// Merge scrolls: what one asks for and gives, and what beginning and drawing them does to the player.
#pragma once
#include "client/net/requests.h"

namespace VelGame {
class MemDragonMap;
class MemGamePlay;
}  // namespace VelGame

namespace VelGame::MergeScrolls {

constexpr int32_t egg = -1;  // in place of a dragon: the reward is a surprise

int32_t ActiveId();                  // not above 0: none
int32_t RewardOf(int32_t scrollID);  // the egg also for what the tables don't know

struct Part {
  int32_t step;
  bool isCollected;  // never in a scroll that isn't the active one
};
std::vector<Part> PartsOf(int32_t scrollID);  // in the table's order
std::vector<Part> SortedPartsOf(int32_t scrollID);

Pending<Msg::ActiveMergeScrollResponse> Activate(int32_t scrollID);
// Enters a little dragon or a card as the next part and tells the server. The caller takes it off the board.
void Collect(const MemGamePlay& table, engine::Ref<MemDragonMap> dragon);

// --- the draws. The server decides what they cost and bring; all of it is booked when a request ends. ---

constexpr int32_t gemsOfOne = 300, gemsOfTen = 2400, powerOfOne = 10;
int32_t PowerOfASureDraw();

Pending<Msg::GetPlayerScrollsResponse> List();
Pending<Msg::DrawOneScrollResponse> DrawOne();
Pending<Msg::DrawTenScrollResponse> DrawTen();
Pending<Msg::DrawOneScrollUsePowerResponse> DrawByPower();
void ExecItems(const google::protobuf::RepeatedPtrField<Msg::ItemExecRet>& results);

// The entries that name a dragon of the tables, which DragonOf() answers. The others are told in the log.
std::vector<Msg::ItemEntity> Known(const google::protobuf::RepeatedPtrField<Msg::ItemEntity>& entries);
inline int32_t DragonOf(const Msg::ItemEntity& known) { return known.paramint(0); }

}  // namespace VelGame::MergeScrolls
