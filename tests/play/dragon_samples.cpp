/*
 * Registers how two dialogs are filled with sample data; the second changes the player and sets
 * its id before it opens.
 */
#include "client/data/data_system.h"
#include "client/team/dlg_dragon_map_info.h"
#include "client/team/dlg_get_new_dragon.h"
#include "tests/play/samples.h"

namespace VelGame {

DIALOG_SAMPLE(DlgGetNewDragon) { dialog.InitData(25); }
DIALOG_SAMPLE(DlgDragonMapInfo) {
  Player().AddDragonLv(25);
  dialog.SetDragonId(25);
  dialog.Common().Open();
}

}  // namespace VelGame
