/*
 * Registers contents for award and mail dialogs, written as protobuf text and parsed into the
 * messages that the dialogs take.
 */
#include "client/data/data_system.h"
#include "client/services/award_dialogs.h"
#include "client/services/mail_dialogs.h"
#include "tests/play/samples.h"
#include "tests/support/parse.h"

namespace VelGame {

DIALOG_SAMPLE(DlgAwardInfo) {
  // One entry has the result Exec and the other Add, so both kinds are shown together.
  dialog.InitData({Parse<Msg::ItemExecRet>("ret: Exec staticID: 1 num: 12500"),
                   Parse<Msg::ItemExecRet>("ret: Add staticID: 41 num: 5")});
}
DIALOG_SAMPLE(DlgNewReward) { dialog.AddReward(250); }
DIALOG_SAMPLE(DlgAwardPreview) {
  dialog.InitData({Parse<Msg::ItemEntity>("id: 2 num: 300"), Parse<Msg::ItemEntity>("id: 37 num: 3")});
}
DIALOG_SAMPLE(DlgMailInfo) {
  // The time of the mails is set before the mail is shown.
  Player().mailsTime = engine::Clock::UnixSeconds();
  dialog.InitMailInfo(std::make_shared<Msg::PlayerMailEntity>(Parse<Msg::PlayerMailEntity>(
      R"(mailTitle: "Welcome" mailText: "A little something." readState: 1 items { id: 2 num: 100 })")));
}

}  // namespace VelGame
