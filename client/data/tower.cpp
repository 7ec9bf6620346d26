/*
 * Reads the tower's floors from the config table and the player's teams from the player data. Both
 * teams pass through BySlot, so callers get a list whose index is the slot. What the server
 * answers to Save replaces the entries from which SavedTeam builds its next list.
 */
#include "client/data/tower.h"

#include "client/data/data_system.h"

namespace VelGame {

int32_t Tower::CurrentFloor() { return int32_t(Player().GetRes(EPlayerResType::ChallengeTowerLevel)); }

std::vector<BattleDragonInfo> Tower::GuardsOf(int32_t floor) {
  const auto row = CfgMgr::GetRecordById<Config::challenge_tower>(floor);
  std::vector<BattleDragonInfo> guards;
  // The slot is the number of guards added so far, so the order of the calls below decides it:
  // frontl gets 0, backr gets 5.
  const auto add = [&](int32_t id, int32_t level) { guards.push_back({int32_t(guards.size()), id, level}); };
  add(row->frontl(), row->frontlevell());
  add(row->frontc(), row->frontlevelc());
  add(row->frontr(), row->frontlevelr());
  add(row->backl(), row->backlevell());
  add(row->backc(), row->backlevelc());
  add(row->backr(), row->backlevelr());
  return guards;
}

// An entry that names no slot is left out.
static Tower::Team BySlot(const google::protobuf::RepeatedPtrField<Msg::DragonPosEntity>& entries) {
  Tower::Team team(towerSlots);
  for (int32_t slot = 0; auto& entry : team) {
    entry.set_id(-1);
    entry.set_gridindex(slot++);
  }
  // A negative index turns into a huge size_t and fails the same test as one past the end. Of two
  // entries for one slot the later wins.
  for (const auto& entry : entries)
    if (size_t(entry.gridindex()) < team.size()) team[size_t(entry.gridindex())].set_id(entry.id());
  return team;
}
Tower::Team Tower::SavedTeam() { return BySlot(Player().extInfo.challengetowersupdragons()); }
Tower::Team Tower::StageTeam() { return BySlot(Player().extInfo.stagesupdragons()); }

Pending<Msg::SaveChallengeTowerSupDragonResponse> Tower::Save(const Team& team) {
  Msg::SaveChallengeTowerSupDragon request;
  request.mutable_challengetowersupdragons()->Add(team.begin(), team.end());
  return Request(request, [](auto& reply) {
    *Player().extInfo.mutable_challengetowersupdragons() = reply.challengetowersupdragons();
  });
}

}  // namespace VelGame
