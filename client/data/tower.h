// The challenge tower: its floors, and the player's team for it.
#pragma once
#include "client/data/formations.h"
#include "client/net/requests.h"

namespace VelGame::Tower {

using Team = std::vector<Msg::DragonPosEntity>;  // one entry for each slot; an empty one has the id -1

int32_t CurrentFloor();  // the one to fight next; above the top when all are passed
std::vector<BattleDragonInfo> GuardsOf(int32_t floor);  // slot, id and level

Team SavedTeam();
Team StageTeam();  // slot for slot
// What the server answers becomes the saved team.
Pending<Msg::SaveChallengeTowerSupDragonResponse> Save(const Team& team);

}  // namespace VelGame::Tower
