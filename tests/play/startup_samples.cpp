#include "client/ui/dlg_note.h"
#include "client/ui/ui_system.h"
#include "engine/system/clock.h"
#include "engine/system/files.h"
#include "tests/play/samples.h"

namespace VelGame {

// It waits for the player's consent then, instead of logging in.
SCENE_SAMPLE(GameMainScene) { engine::Files::Delete(engine::Files::DataFolder() + "/consent"); }

DIALOG_SAMPLE(DlgNote) {
  UISystem::Instance().OpenDlgNote(engine::Clock::UnixSeconds() + 5400,
                                   "The server rests for an hour tonight.");
}

}  // namespace VelGame
