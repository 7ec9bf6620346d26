/*
 * Fills three arena dialogs with fixed names and figures, so that a tour of the dialogs can show
 * them without a server's answer.
 */
#include "client/arena/dlg_arena_award.h"
#include "client/arena/team_previews.h"
#include "tests/play/samples.h"
#include "tests/support/parse.h"

namespace VelGame {

DIALOG_SAMPLE(DlgArenaAward) { dialog.SetPlayerInfo(90000, 12, 1080); }
DIALOG_SAMPLE(DlgArenaTeamPreview) { dialog.SetInfo("Maple", "CA", 12345, 0); }
DIALOG_SAMPLE(DlgPlayerTeamSet) {
  dialog.SetInfo("CA", "Maple", Parse<Msg::PCDragonDataResponse>("records { id: 25 star: 4 level: 120 }"));
}

}  // namespace VelGame
