// A server that says things which this version of the game doesn't expect.
#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/ui/small_widgets.h"
#include "client/ui/ui_system.h"
#include "engine/objects/scene.h"
#include "engine/ui/scroll_view.h"
#include "tests/support/player.h"

namespace VelGame {

using testing::ElementsAre;

// Pushes odd messages or replaces replies on the test server, then looks at what the player gets
// to see.
class StrangeServer : public PlayTest {};

// The note is far too long and asks for a giant font: 5000 times 23 characters make 115,000. It
// must stay below a height of 5000, scroll, and leave its close button within reach.
TEST_F(StrangeServer, CannotCoverTheScreenWithItsNote) {
  Enter();
  Msg::NotifyCloseServer note;
  note.set_notetext("We close <size=9999>soon.");
  for (int i = 0; i < 5000; ++i) *note.mutable_notetext() += " Your dragons are safe.";
  server.Push(note);
  Await("DlgNote");
  Look("long_note");
  EXPECT_LT(At("DlgNote/Note").rect()->Height(), 5000);
  EXPECT_GT(Get<engine::ScrollView>("DlgNote/View").Range().y, 0);
  Tap("DlgNote/Close");
}

// The error code is the key of a text that has a placeholder itself. The alert must fill that gap
// with the general refusal instead of showing it.
TEST_F(StrangeServer, GivesNoReasonWithAGapInIt) {
  ExpectError("OprateFailed");
  Enter();
  Msg::OprateFailed failed;
  failed.set_errcode("TEXT_NET_ERROR");
  server.Push(failed);
  Run(0.2f);
  EXPECT_THAT(Alerts(), ElementsAre(TableFormat("TEXT_NET_ERROR", TableText("TEXT_REFUSED"))));
}

// Three ways to lose the connection. After a reason was given, the note waits for the player;
// after a bare cut the game finds its own way back; at the title the reason must be shown too.
TEST_F(StrangeServer, IsHeardOutByWhomItThrowsOut) {
  ExpectError("OprateFailed");
  Enter();
  const int logins = Sent<Msg::DeviceLogin>();
  const auto out = Parse<Msg::OprateFailed>("errCode: 'You play on another phone.' disconnet: true");
  server.Push(out);
  Await("DlgNote");
  Run(10);
  Look("thrown_out");
  EXPECT_THAT(Text("DlgNote"), testing::HasSubstr("You play on another phone."));
  // Ten seconds have passed without a new login. Logging in at once would take the account back
  // from the other phone, and the two would throw each other out in turn.
  EXPECT_EQ(Sent<Msg::DeviceLogin>(), logins);
  Tap("DlgNote/Close");
  Reach("GamePlayScene");

  server.CutConnections();  // that has no reason to give
  Reach("GameMainScene");
  Reach("GamePlayScene");

  // The held login keeps the game at the title, so the message arrives before anybody is logged
  // in.
  Stall<Msg::DeviceLogin>();
  Launch();
  Run(1);
  server.Push(out);  // he is turned away at the title
  Await("DlgNote");
}

TEST_F(StrangeServer, NamesAHeadThatNobodyKnows) {
  Enter();
  auto& head = *engine::Scenes::Get().FindFirst<PlayerHeadIcon>();
  // Emptied first, so that the picture from before can't be mistaken for the fallback to head 1.
  head.CurIcon->sprite = "";
  head.InitHeadIcon(999, 3);
  EXPECT_EQ(*head.CurIcon->sprite, UISystem::GetDragonSHead(1));
}

// Puts the largest 32-bit number where the client calculates or looks up tables, then opens the
// team to see that it still runs.
TEST_F(StrangeServer, SendsNumbersBeyondAllSense) {
  BeRich();
  Change([](server::Account& account) { account.mutable_extra()->set_headiconstar(INT32_MAX); });
  server.Answer<Msg::PlayerLogin2>([](server::Game& game, const auto&) {
    auto player = game.Player();
    player.set_stagechapternum(INT32_MAX);
    for (int& best : *player.mutable_mapmaxstagenum()) best = INT32_MAX;
    for (auto& dragon : *player.mutable_dragons()) dragon.set_star(INT32_MAX);
    for (auto& level : *player.mutable_dragonlvs()) {
      level.set_lv(INT32_MAX);
      level.set_breaklv(INT32_MAX);
    }
    return player;
  });
  server.Answer<Msg::StageChapterStepInfo>([](server::Game&, const auto&) {
    return Parse<Msg::StageChapterStepInfoResponse>(
        "stageID: 1000 maxStageNum: 2147483647 playerMaxStageNum: 2147483647");
  });
  Enter();
  // One more than INT32_MAX. Added in 32 bits, 2147483647 + 1 would not fit, so this shows that
  // the sum is made in a wider type.
  EXPECT_THAT(Text("Hud/Top"), testing::HasSubstr("2147483648"));
  Tap("Menu/Open/Button");
  Tap("Menu/Items/Team");
  Run(1);
  Look("beyond_sense");
}

// The unknown item comes first in the reply, so stopping there would lose the gold behind it. The
// error is logged, 0 + 5 gold arrive, and the mail counts as read.
TEST_F(StrangeServer, LosesNoMailOverOneUnknownItem) {
  ExpectError("99999");
  server.Answer<Msg::GetMailAttach>([](server::Game&, const auto&) {
    return Parse<Msg::GetMailAttachResponse>(
        "itemExecRet{ret:Exec staticID:99999 num:1} "
        "itemExecRet{ret:Exec staticID:1 num:5}");
  });
  Enter("player { gold: 0 }");
  const auto mail = std::make_shared<Msg::PlayerMailEntity>();
  Player().mailsRes = {mail};
  DataSystem::Instance().GetMailAttach(mail);
  Await("DlgAwardInfo");
  EXPECT_EQ(Player().GetRes(EPlayerResType::Gold), 5);
  EXPECT_EQ(mail->readstate(), 1);
}

}  // namespace VelGame
