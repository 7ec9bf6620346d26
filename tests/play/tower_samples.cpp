/*
 * Registers plain numbers for four tower and arena dialogs; the lost fight gets a negative one and
 * the won one two rewards.
 */
#include "client/arena/dlg_challenge_tower_info.h"
#include "client/arena/fight_result_dialogs.h"
#include "tests/play/samples.h"

namespace VelGame {

DIALOG_SAMPLE(DlgChallengeTowerInfo) { dialog.InitData(37); }
DIALOG_SAMPLE(DlgBattleSuccess) { dialog.InitData(40); }
DIALOG_SAMPLE(DlgArenaSuccess) { dialog.InitData(20, {{1, 12500}, {38, 300}}); }
DIALOG_SAMPLE(DlgArenaFailed) { dialog.InitData(-10); }

}  // namespace VelGame
