/*
 * Fills two reward dialogs from the same guide_step record, number 13; the first gets its text
 * after ShowReward.
 */
#include "client/core/lang_system.h"
#include "client/tutorial/quest_reward_dialogs.h"
#include "tests/play/samples.h"

namespace VelGame {

static RecordPtr<Config::guide_step> BossQuest() { return CfgMgr::GetRecordById<Config::guide_step>(13); }

DIALOG_SAMPLE(DlgQuestReward) {
  dialog.ShowReward(*BossQuest());
  dialog.textInfo->text = TableText(BossQuest()->reward_text());
}
DIALOG_SAMPLE(DlgQuestReward2) { dialog.ShowReward(*BossQuest()); }

}  // namespace VelGame
