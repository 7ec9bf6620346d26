/*
 * Registers sample contents for three scroll dialogs; the ten draws contain 3 and 4 twice, so the
 * list shows repeated results as well.
 */
#include "client/board/scrolls/dlg_merge_scroll.h"
#include "client/board/scrolls/draw_results.h"
#include "tests/play/samples.h"

namespace VelGame {

DIALOG_SAMPLE(DlgMergeScroll) {
  dialog.SetViewMergeScrollId(25);
  dialog.Common().Open();
}
DIALOG_SAMPLE(DlgGetOneScroll) { dialog.InitView(25); }
DIALOG_SAMPLE(DlgGetTenScroll) {
  std::vector<Msg::ItemEntity> drawn;
  for (const int32_t dragon : {3, 5, 26, 4, 7, 6, 25, 3, 4, 31}) drawn.emplace_back().add_paramint(dragon);
  dialog.SetView2(drawn);
}

}  // namespace VelGame
