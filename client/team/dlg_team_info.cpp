#include "client/team/dlg_team_info.h"

namespace VelGame {

FIELDS(DlgTeamInfo)

}  // namespace VelGame
