/*
 * Follows mail from its arrival to its deletion, and checks that a refused list doesn't block the
 * screen. Mails are put straight into the running server's game, and the client's dialogs are then
 * tapped as a player would.
 */
#include "server/services.h"
#include "tests/services/services.h"

namespace VelGame {
namespace {

class Mail : public ServicesTest {
 protected:
  void Send(const std::string& title, const std::vector<int>& items = {}) {
    // Moves the clock on so that no two mails share a time and the newest comes first.
    Skip(minute);
    // The items are a flat list of id and number in turn: 2, 20 is what raises the gems from 1 to
    // 21.
    server.WithGame([&](server::Game& game) { server::SendMail(game, title, "One\\n<b>two", items); });
    Run(0.1f);
  }
};

TEST_F(Mail, IsReadCollectedAndDeleted) {
  Enter("player { gem: 1 }");
  Send("Gold", {1, 500});
  Send("A gift from a later version of the game", {999, 1, 2, 20, 13, 5});
  Send("Only words");
  EXPECT_TRUE(HasDot("Mail") && HasPopup(Popup::Email));
  OpenFromMenu("Mail");
  EXPECT_FALSE(HasPopup(Popup::Email));

  const std::string written = Text("mail_row[0]/Time");
  Skip(hour);
  Tap("mail_row[0]");
  EXPECT_EQ(Text("DlgMailInfo/Time"), written);
  EXPECT_THAT(Text("DlgMailInfo/Body"), testing::StartsWith("One\n"));
  EXPECT_FALSE(Sees("DlgMailInfo/Take"));
  Back();
  Look("mails");
  // The mail just read has moved down, so the first row is now the gift.
  Tap("mail_row[0]");
  Look("mail");
  Tap("DlgMailInfo/Take");
  EXPECT_EQ(Gems(), 21);
  Tap("DlgAwardInfo/Take");
  EXPECT_TRUE(HasDot("Mail"));

  Tap("DlgMailList/TakeAll");
  EXPECT_EQ(Gems(), 121);
  EXPECT_FALSE(HasDot("Mail"));
  Tap("DlgMailList/Delete");
  Look("mails_empty");
  EXPECT_TRUE(Sees("DlgMailList/Empty"));
  EXPECT_EQ(Account().mails_size(), 0);
  ExpectSameAfterLogin();
  EXPECT_FALSE(HasDot("Mail") || HasPopup(Popup::Email));
}

TEST_F(Mail, ARefusedListLeavesNoWaitScreen) {
  Enter();
  Refuse<Msg::MailList>();
  OpenFromMenu("Mail");
  Tap("DlgMailList/Close");
  EXPECT_THAT(OpenDialogs(), ElementsAre());
}

}  // namespace
}  // namespace VelGame
