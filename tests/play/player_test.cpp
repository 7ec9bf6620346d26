// The scripted player itself: a test that can't fail shows nothing.
#include "tests/support/player.h"

#include <gtest/gtest-spi.h>

#include "client/data/data_system.h"
#include "engine/system/clock.h"
#include "engine/system/random.h"
#include "tests/support/stage.h"

namespace VelGame {

using testing::HasSubstr;

// Each path fails for another reason. Lid comes after Ok in the same box and is larger, so it lies
// on top; Shut switches off its child Key; Box/No gets a list of what Box does hold.
TEST(Finger, SaysWhyItCannotTouch) {
  Stage stage{R"({
    "Box": { "children": { "Ok": { "size": [99, 99], "Image": {} }, "Lid": { "size": [200, 200], "Image": {} } } },
    "Shut": { "active": false, "children": { "Key": {} } },
    "Far": { "position": [5000, 0], "size": [99, 99], "Image": {}, "children": { "Ok": {} } } })"};
  stage.Tick();
  // The path "Ok" fits both Box/Ok and Far/Ok, so it must be refused instead of touching whichever
  // comes first.
  for (auto [path, why] : {std::pair("Box/Ok", "Box/Ok is covered by"),
                           {"Key", "Shut is inactive"},
                           {"Box/No", "Box holds Ok Lid"},
                           {"Ok", "names several"},
                           {"Far", "off the screen"}})
    EXPECT_THAT(Thing(path).WhyNotTouchable(), HasSubstr(why));
  // The counterpart: the thing on top can be tapped, so the finger doesn't simply refuse
  // everything.
  EXPECT_TRUE(stage.CanTap("Lid"));
}

// Name sits near the bottom of 3000 units of rows, of which the list shows 600. It can't be tapped
// until the list is scrolled, and typing must replace the old text, not add to it.
TEST(Finger, ScrollsAndTypes) {
  Stage stage{
      R"({ "List": { "size": [600, 600], "Image": {}, "Mask": {}, "ScrollView": { "content": "Rows" }, "children": {
    "Rows": { "anchor": "top", "pivot": [0.5, 1], "size": [600, 3000], "children": {
      "Name": { "anchor": "bottom", "position": [0, 100], "size": [400, 100], "Image": {},
                "InputField": { "text": "露比", "label": "Text" }, "children": { "Text": { "Text": {} } } } } } } } })"};
  stage.Tick();
  EXPECT_FALSE(stage.CanTap("Name"));
  stage.ScrollTo("List", "Name");
  stage.Type("Name", "Pip");
  EXPECT_EQ(stage.Text("Name"), "Pip");
}

class ScriptedPlayer : public PlayTest {};

// Plants two faults and expects the player to complain about both. EXPECT_NONFATAL_FAILURE passes
// only if the statement inside it fails with the given text.
TEST_F(ScriptedPlayer, NoticesWhatTheServerDoesNotKnowAndWhatIsLogged) {
  Enter("player { gem: 5 }");
  // Changes the client alone: it has 7 gems while the server still has 5, which a new login brings
  // to light.
  Player().SetRes(EPlayerResType::Gem, 7);
  EXPECT_NONFATAL_FAILURE(ExpectSameAfterLogin(), "Gem: was 7, is 5");
  engine::Log::Error("planted by this test");
  EXPECT_NONFATAL_FAILURE(ReportErrors(), "planted by this test");
}

// Client and server must agree on the day. The skip stops shortly before midnight UTC, still in
// hour 23, and the seconds played afterwards carry both over it.
TEST_F(ScriptedPlayer, MovesTheCalendarOfBothSides) {
  Enter();
  const int64_t today = Account().today().day();
  SkipToMidnight(1);
  EXPECT_EQ(engine::Clock::Utc(engine::Clock::UnixSeconds()).hour, 23);
  Run(7);  // a ping tells the server
  EXPECT_EQ(Account().today().day(), today + 1);
}

// Plays the same 15 seconds twice from the same start. Account, time and both random generators
// are put back first; a difference left in one of them could lead to another game.
TEST_F(ScriptedPlayer, PlaysTheSameGameWithTheSameSeed) {
  enemies = true;
  BeRich();
  const server::Account start = server.State();
  const double morning = Calendar();
  const auto play = [&] {
    Quit();
    // The difference is negative once time has passed, which turns the calendar back to the
    // morning.
    Skip(morning - Calendar());
    engine::Random::Shared().Seed(seed);
    server.WithGame([&](server::Game& game) {
      game.account = start;
      game.random.seed(seed);
    });
    Enter();
    Run(15);
    // The extra random number shows whether both rounds left the client's generator in the same
    // state, even where the accounts are equal.
    return std::pair(Account().player().DebugString(), engine::Random::Shared().Int(0, 1 << 30));
  };
  EXPECT_EQ(play(), play());
}

}  // namespace VelGame
