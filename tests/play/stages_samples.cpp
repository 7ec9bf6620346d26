/*
 * Registers sample results for the dialogs around a stage: records, failures, an unlocked map and
 * rewards.
 */
#include "client/stages/dlg_unlock_map.h"
#include "client/stages/quick_battle_dialogs.h"
#include "client/stages/stage_result_dialogs.h"
#include "tests/play/samples.h"
#include "tests/support/parse.h"

namespace VelGame {

DIALOG_SAMPLE(DlgNewRecord) { dialog.ShowNewRecord(42); }
DIALOG_SAMPLE(DlgFailStage) { dialog.Show(EStageLostType::Restart); }
DIALOG_SAMPLE(DlgUnlockMap) { dialog.InitData(1); }
DIALOG_SAMPLE(DlgQuickBattleResult) {
  // The result must be handed over before InitData, which takes no arguments and so has to find it
  // in the dialog.
  dialog.SetResutl(Parse<Msg::QuickBattleResponse>(R"(
      offlineReward { offStageNum: 40 nowStageNum: 65 }
      srBox { items { id: 1 num: 17100 } items { id: 38 num: 1710 } items { id: 13 num: 75 }
              items { id: 39 num: 12 } items { id: 28 num: 140 } items { id: 40 num: 1 } })"));
  dialog.InitData();
}
DIALOG_SAMPLE(DlgFailureStage) { dialog.Show(); }
DIALOG_SAMPLE(DlgPassStage) {
  // Passed by address as a second, separate reward; it lives only until this function returns.
  const auto first = Parse<Msg::LootEntity>("items { id: 2 num: 20 }");
  dialog.AddReward(Parse<Msg::LootEntity>("items { id: 1 num: 1250 } items { id: 38 num: 300 }"), &first);
}

}  // namespace VelGame
