// The model of a play test, which docs/adding.md quotes.
#include "client/core/lang_system.h"
#include "tests/support/player.h"

namespace VelGame {

using testing::ElementsAre;

// Buys more automatic merges with gems, in three situations: enough gems, none, and a refusal by
// the server.
class MoreMerges : public PlayTest {
 protected:
  void OpenAndPay() {
    Tap("AutoMerge/None");
    Look("more_merges");
    Tap("DlgAddAutoMerge/Gem");
  }
};

TEST_F(MoreMerges, CostGems) {
  BeRich();
  Enter("player { gem: 500 }");
  OpenAndPay();
  EXPECT_FALSE(Sees("DlgAddAutoMerge"));
  // This reads the server's account, so a price taken only on the screen isn't enough.
  EXPECT_LT(Account().player().gem(), 500);
  ExpectSameAfterLogin();
}

// The client itself must say no: the alert appears and no request is sent.
TEST_F(MoreMerges, AreNotSoldToThePoor) {
  Enter("player { gem: 0 }");
  OpenAndPay();
  EXPECT_THAT(Alerts(), ElementsAre(TableText("TEXT_MERGESCROLL_NUM_ERR")));
  EXPECT_EQ(Sent<Msg::AddAutoMergeNum>(), 0);
}

// The client may not keep a deduction that the server never made; comparing with a fresh login
// would show it.
TEST_F(MoreMerges, CostNothingWhenTheServerRefuses) {
  Enter("player { gem: 500 }");
  Refuse<Msg::AddAutoMergeNum>();
  OpenAndPay();
  ExpectSameAfterLogin();
}

}  // namespace VelGame
