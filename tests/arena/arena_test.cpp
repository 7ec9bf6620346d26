// The arena from the board's menu to the fight and back, and the ranking.
#include "client/arena/dlg_arena.h"
#include "client/arena/dlg_arena_formation_affirm.h"
#include "client/arena/opponent_dialogs.h"
#include "client/board/hud/panel_game_play_menu_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/team/formation_slots.h"
#include "engine/objects/scene.h"
#include "tests/tower/fights.h"

namespace VelGame {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Pair;

// Tests hand this protobuf text to Enter or Change and lengthen it with more, as in threeDragons +
// "today { arenaFights: 5 }", so its braces must be closed at the end. The one defender isn't
// among the attackers, which lets a test tell the two teams apart.
const std::string threeDragons = R"(player {
  attackDragons { id: 25 index: 1 } attackDragons { id: 32 index: 2 } attackDragons { id: 38 index: 3 }
  defenseDragons { id: 21 index: 1 } })";

// The helpers follow a player's way through the arena, and each stops where the next can go on:
// OpenFromMenu in the lobby, ChallengeFirst at the question about the team, Begin in the fight,
// Win in the lobby again. Out of that order they would tap what isn't on the screen.
class ArenaTest : public FightTest {
 protected:
  ArenaTest() { BeRich(); }

  // Works from the board alone, as the button is taken from GamePlayScene::Instance. The wait at
  // the end gives the chosen dialog time to open before a test reads it.
  void OpenFromMenu(const std::string& item) {
    Tap(GamePlayScene::Instance->panelMenu->btnMenu);
    Tap("Menu/" + item);
    Run(0.6f);
  }
  // Takes the opponent in row 0. With "Paid" the challenge costs a scroll; the tests that use it
  // enter with five fights already made today.
  void ChallengeFirst(const std::string& button = "Free") {
    Tap("DlgArena/Challenge");
    Tap("DlgArenaChallenge/opponent_row[0]/" + button);
  }
  void Begin() {
    Run(0.5f);  // the dialog has popped up
    Tap("DlgArenaFormationAffirm/Start");
    Reach("GameArenaScene");
    Run(0.1f);
    // A dialog that stayed open would lie over the fight, so the way in must have closed every
    // one.
    EXPECT_THAT(OpenDialogs(), testing::IsEmpty());
  }
  // After the result the lobby returns without a tap. Where a fight has several groups, this suits
  // only the last one, since the result is awaited right after the kill.
  void Win() {
    Kill(Enemies());
    Await("DlgArenaSuccess");
    Await("DlgArena");
    Run(0.6f);
  }
  // The dragon in that place of the editor's list.
  int64_t Place(int place) {
    const std::string cell = "DlgArenaFormationEdit/card_formation[" + std::to_string(place) + "]";
    // Read before the tap, so that the id is that of the dragon the cell showed when it was
    // chosen. It is returned even if the team had no slot left for it.
    const int64_t id = Get<UIDragonCardSmall>(cell).GetDragonID();
    Tap(cell + "/Touch");
    return id;
  }
  // Sorts a team by its slots, so the order in which the server stores the dragons doesn't matter:
  // index 3 saved before index 2 still gives {2, 3}. Two dragons with one index would shrink to
  // the later one, and the comparison would fail.
  static std::map<int32_t, int64_t> Ids(const auto& dragons) {
    std::map<int32_t, int64_t> ids;
    for (const auto& dragon : dragons) ids[dragon.index()] = dragon.id();
    return ids;
  }
  // Unless a test sets ACScrollNum, the expected counts start from 25: 26 after a first win, 24
  // after one paid fight, 5 after twenty.
  static int64_t Scrolls() { return Arena::Scrolls(false); }

  template <class Request, class Reply>
  void Answer(const std::string& reply) {
    // The text is captured by value, as the function runs when a request arrives, after Answer has
    // returned.
    server.Answer<Request>([reply](server::Game&, auto&) { return Parse<Reply>(reply); });
  }
};

TEST_F(ArenaTest, ANewcomerFightsWithTheStrongestOfHisStageTeam) {
  Enter();
  // Strongest first; dragons of equal power stay in the order of the stage team. The expected team
  // is worked out before the arena opens, so it can't be copied from the result.
  std::multimap<int32_t, int64_t, std::greater<>> byPower;
  for (const auto& place : Player().extInfo.stagesupdragons())
    byPower.emplace(Arena::PowerOf(place.id(), FormationList::GetPlayerDragonLv(int32_t(place.id()))),
                    place.id());
  // With three dragons or fewer there would be nothing to choose, and the test would prove little.
  ASSERT_GT(byPower.size(), 3u);
  auto best = byPower.begin();
  const auto team = ElementsAre(Pair(1, best->second), Pair(2, std::next(best)->second),
                                Pair(3, std::next(best, 2)->second));
  // Opening the lobby must be enough: both teams are in the account before anything is saved by
  // hand.
  OpenFromMenu("Arena");
  EXPECT_THAT(Ids(Account().player().attackdragons()), team);
  EXPECT_THAT(Ids(Account().player().defensedragons()), team);
  ChallengeFirst();
  Look("affirm_first");
  Begin();
}

TEST_F(ArenaTest, AFirstTeamIsSavedFightsAndLeadsBackToTheBoard) {
  // Without a stage team there is nothing to fill the arena's team from, so the player must put it
  // together himself.
  Change([](server::Account& account) { account.mutable_extra()->clear_stagesupdragons(); });
  Enter();
  OpenFromMenu("Arena");
  Look("lobby");
  EXPECT_EQ(Text("DlgArena/Own/Power/Value"), "0");
  Tap("DlgArena/Challenge");
  Look("opponents");
  const int64_t opponent = Get<ArenaChallengeItem>("opponent_row[0]").cfgData.id();
  // The id needs more than 32 bits. If it were cut short on its way, the record of the fight below
  // would name someone else.
  EXPECT_GT(opponent, UINT32_MAX);
  Tap("opponent_row[0]/Free");
  Tap("DlgArenaFormationAffirm/Start");
  EXPECT_THAT(Alerts(), ElementsAre(HasSubstr("at least one dragon")));

  Tap("DlgArenaFormationAffirm/Edit");
  // Each dragon takes the first free slot, so they stand in 0 and 1. The drag moves the first to
  // slot 2 and leaves slot 0 empty. The account counts from 1, so slot 1 is saved as index 2 and
  // slot 2 as index 3, and the gap stays.
  const int64_t first = Place(0), second = Place(1);
  Drag("DlgArenaFormationEdit/Team/0", "DlgArenaFormationEdit/Team/2");
  Look("editor");
  // The tabs for rounds belong to the higher arena.
  EXPECT_FALSE(Sees("DlgArenaFormationEdit/Round1"));
  const auto power = Text("DlgArenaFormationEdit/Power/Value");
  Tap("DlgArenaFormationEdit/Save");
  Run(0.2f);
  Look("affirm");
  EXPECT_THAT(Ids(Account().player().attackdragons()), ElementsAre(Pair(2, second), Pair(3, first)));
  EXPECT_EQ(Text("DlgArenaFormationAffirm/Team/Power/Value"), power);
  EXPECT_NE(Text("DlgArena/Own/Power/Value"), "0");  // it defends, too

  Begin();
  Run(2);
  Look("fight");
  Win();
  Look("lobby_after");
  const auto account = Account();
  EXPECT_EQ(account.fights(0).id(), opponent);
  // A season starts at 1000 points, so a win must end above that and a defeat below it.
  EXPECT_GT(account.arenapoints(), 1000);
  EXPECT_EQ(Text("DlgArena/Own/Points/Value"), std::to_string(account.arenapoints()));
  EXPECT_EQ(Scrolls(), 26);  // for the day's first win
  Back();
  Reach("GamePlayScene");
  ExpectSameAfterLogin();
}

TEST_F(ArenaTest, ATeamThatWasEmptiedIsChosenAnew) {
  Enter(threeDragons);
  OpenFromMenu("Arena");
  ChallengeFirst();
  Tap("DlgArenaFormationAffirm/Edit");
  // A touch on a filled slot takes its dragon out, so an empty team is what gets saved. Afterwards
  // Begin must work without another visit to the editor.
  for (const char* slot : {"0", "1", "2"}) Tap(std::string("DlgArenaFormationEdit/Team/") + slot + "/Touch");
  Tap("DlgArenaFormationEdit/Save");
  while (!CanTap("DlgArena/Challenge")) Back();
  ChallengeFirst();
  Begin();
}

TEST_F(ArenaTest, ScrollsCanBeBoughtBetweenTwoFights) {
  Enter(threeDragons);
  OpenFromMenu("Arena");
  ChallengeFirst();
  Begin();
  Win();
  const int64_t before = Scrolls();
  Tap("DlgArena/Challenge");
  // The shop opens over the list of opponents, and the list isn't opened again before its label is
  // read. The label must follow the purchase by itself.
  Tap("DlgArenaChallenge/Shop");
  Tap("DlgShop/Panel/2");
  Tap("DlgShop/201/Buy");
  Tap("DlgAwardInfo/Take");
  Tap("DlgShop/Close");
  EXPECT_EQ(Scrolls(), before + 2);
  EXPECT_EQ(Text("DlgArenaChallenge/Scrolls/Value"), std::to_string(before + 2));
}

TEST_F(ArenaTest, ADefenceChangesOnlyWithItsSave) {
  Enter(threeDragons);
  OpenFromMenu("Arena");
  const auto before = Text("DlgArena/Own/Power/Value");
  Tap("DlgArena/Defence");
  Place(0);
  // The refusal leaves the editor open, hence the Back. The player's own copy must still hold the
  // single defender he entered with, not the dragon that was placed and refused.
  Refuse<Msg::SaveArenaDefenseDragons>();
  Tap("DlgArenaFormationEdit/Save");
  Back();
  EXPECT_EQ(Player().arenaDefenseFormation.size(), 1u);

  Tap("DlgArena/Defence");
  // Empties slot 0, so that three slots are free for the four tries below. The braces of the array
  // guarantee that the calls of Place run from left to right.
  Tap("DlgArenaFormationEdit/Team/0/Touch");
  const int64_t ids[] = {Place(0), Place(1), Place(2), Place(3)};  // the last finds no slot
  Tap("DlgArenaFormationEdit/Save");
  EXPECT_THAT(Ids(Account().player().defensedragons()),
              ElementsAre(Pair(1, ids[0]), Pair(2, ids[1]), Pair(3, ids[2])));
  EXPECT_THAT(OpenDialogs(), ElementsAre("DlgArena"));
  EXPECT_NE(Text("DlgArena/Own/Power/Value"), before);
}

// The board's name leads to another scene, and all else is as in ArenaTest: the tests go through
// the same menu and the same dialogs.
class HigherArena : public ArenaTest {
  void OnLaunch() override { engine::Scenes::Get().Redirect("GamePlayScene", "HigherArenaScene"); }
};

// Three groups of three share one list of indices: index = 3 * group + slot + 1, both counted from
// zero. The first slots of the groups are therefore 1, 4 and 7.
TEST_F(HigherArena, IsFoughtGroupByGroup) {
  Enter();
  OpenFromMenu("Arena");
  ChallengeFirst();
  Tap("DlgArenaFormationAffirm/Edit");
  EXPECT_FALSE(Get<TouchController>("DlgArenaFormationEdit/Left").interactable);
  const int64_t first = Place(0);
  Tap("DlgArenaFormationEdit/Right");
  // A dragon fights in one group only. What was placed in round 1 can't be touched in round 2, so
  // the next pick is cell 1.
  EXPECT_FALSE(Sees("DlgArenaFormationEdit/card_formation[0]/Touch"));
  const int64_t second = Place(1);
  Look("editor_higher");
  Tap("DlgArenaFormationEdit/Save");
  // Two of three groups are filled, and the empty third one must hold back the start.
  Tap("DlgArenaFormationAffirm/Start");
  EXPECT_THAT(Alerts(), ElementsAre(HasSubstr("Round 3")));

  Tap("DlgArenaFormationAffirm/Edit");
  Tap("DlgArenaFormationEdit/Round3");
  const int64_t third = Place(2);
  Tap("DlgArenaFormationEdit/Save");
  EXPECT_THAT(Ids(Account().player().higherattackdragons()),
              ElementsAre(Pair(1, first), Pair(4, second), Pair(7, third)));
  Tap("DlgArenaFormationAffirm/Team/Round2");
  Look("affirm_higher");
  EXPECT_EQ(Get<UIDragonCardSmall>("DlgArenaFormationAffirm/Team/0").GetDragonID(), second);

  Begin();
  // The first group is lost, the second wins, and the third decides. Each pause gives the next
  // groups time to come; after the second one it is the third team that stands there.
  Kill(Team());
  Run(2.2f);
  Kill(Enemies());
  Run(2.2f);
  EXPECT_EQ(Team()[0]->stData->id(), third);
  Win();
  EXPECT_TRUE(GetDlg<DlgArena>()->isHigherArena);
  EXPECT_EQ(Account().today().higherarenafights(), 1);
  EXPECT_EQ(Account().fights(0).result(), 1);
  ExpectSameAfterLogin();
}

TEST_F(ArenaTest, APaidChallengeTakesOneScrollAndNeedsOne) {
  // One scroll, and the day's fights are already made. The fight is lost on purpose: the scroll is
  // gone all the same, and the second challenge must end in a message instead of the question
  // about the team.
  Enter(threeDragons + "player { ACScrollNum: 1 } today { arenaFights: 5 }");
  OpenFromMenu("Arena");
  ChallengeFirst("Paid");
  Begin();
  Kill(Team());
  Await("DlgArena");
  EXPECT_EQ(Scrolls(), 0);
  EXPECT_LT(Account().arenapoints(), 1000);
  ChallengeFirst("Paid");
  Look("opponents_paid");
  EXPECT_THAT(Alerts(), ElementsAre(HasSubstr("arena ticket")));
  EXPECT_FALSE(Sees("DlgArenaFormationAffirm"));
  ExpectSameAfterLogin();
}

TEST_F(ArenaTest, ANightsAttackIsAvengedOnce) {
  Change(threeDragons);
  // The team is in the account before the day passes, so others can attack it while the player is
  // away.
  Skip(day);
  Enter();
  OpenFromMenu("Arena");
  ChallengeFirst();
  Begin();
  Await("DlgArenaSuccess", 120);  // the dragons beat the weakest by themselves
  Await("DlgArena");
  Run(0.6f);

  Tap("DlgArena/Records");
  Look("records");
  ASSERT_EQ(Count("record_row"), 3u);
  // The newest fight comes first: 0 is the one just won, 1 an attack from the night. The revenge
  // adds another at the front, so the avenged attack is in row 2 at the end.
  const auto attacker = Account().fights(1);
  ASSERT_EQ(attacker.revengeance(), 1);
  Tap("record_row[1]/Name");
  Look("preview");
  EXPECT_EQ(Text("DlgArenaTeamPreview/Name"), attacker.name());
  EXPECT_THAT(Text("DlgArenaTeamPreview/0"), HasSubstr("Lv."));
  Back();
  Tap("record_row[1]/Revenge");
  Begin();  // without a load
  Win();
  EXPECT_EQ(Account().fights(0).id(), attacker.id());
  EXPECT_EQ(Scrolls(), 27);
  Tap("DlgArena/Records");
  EXPECT_FALSE(Sees("record_row[2]/Revenge"));
}

TEST_F(ArenaTest, ASeasonThatEndsInTheLobbyPaysByMailAndBeginsAnew) {
  Change([](server::Account& account) { account.mutable_extra()->clear_stagesupdragons(); });  // no defence
  // The highest number an int32 can hold puts him in first place, and points at that limit must
  // not overflow.
  Enter("arenaPoints: 2147483647 foughtInSeason: true");
  const int mails = Account().mails_size();
  OpenFromMenu("Arena");
  EXPECT_THAT(Text("leader_row[0]"), HasSubstr("Wilhelmina"));
  Tap("DlgArena/Rewards");
  Look("rewards");
  EXPECT_EQ(Text("DlgArenaAward/Rank/Value"), "1");
  EXPECT_EQ(Text("award_row[1]"), "2. ~ 3.|300");
  EXPECT_EQ(Text("award_row[4]"), "50+|30");
  Back();

  // Jumps to the end of the season with the lobby still open. The list must then be asked for a
  // second time, the first having been when the lobby opened.
  Skip(double(GetDlg<DlgArena>()->playerData->refreshtime()));
  Run(3);
  EXPECT_EQ(Sent<Msg::ArenaCombatseList>(), 2);
  EXPECT_EQ(Text("DlgArena/Own/Points/Value"), "1000");
  Skip(7 * day);  // a season without a fight pays nothing
  Enter();
  const auto account = Account();
  ASSERT_EQ(account.mails_size(), mails + 1);
  // Counts the mails whose first item has the number 500. It must be one, so the reward was paid
  // once even though two seasons ended.
  EXPECT_EQ(std::ranges::count_if(account.mails(), [](auto& mail) { return mail.items(0).num() == 500; }), 1);
}

TEST_F(ArenaTest, OpponentsFitThePlayersStrength) {
  // The same must hold for a beginner and for a strong player. The break is set together with the
  // level, so that no dragon has a level its break doesn't allow.
  for (const int level : {1, 60, 400}) {
    Change([&](server::Account& account) {
      for (auto& growth : *account.mutable_player()->mutable_dragonlvs()) {
        growth.set_lv(level);
        growth.set_breaklv(DataSystem::GetDragonFakeBreakLv(level));
      }
    });
    Enter(threeDragons);
    OpenFromMenu("Arena");
    const double own = double(Arena::PowerOf(Player().arenaAttackFormation));
    Tap("DlgArena/Challenge");
    ASSERT_EQ(Count("opponent_row"), 5u);
    // Between 0.3 and 1.0 of his own power: the first opponent is never stronger than he is.
    EXPECT_NEAR(std::stod(Text("opponent_row[0]/Power/Value")) / own, 0.65, 0.35) << level;
    EXPECT_LT(std::stod(Text("opponent_row[4]/Power/Value")) / own, 2.5) << level;
  }
}

TEST_F(ArenaTest, ATeamHasOnePowerWhereverItIsShown) {
  const auto number = [&](const std::string& path) {
    auto text = Text(path + "/Power/Value");
    // The label has commas between the thousands, and stoll would stop at the first: "1,234" would
    // be read as 1.
    std::erase(text, ',');
    return std::stoll(text);
  };
  // Before the first break, at a break that is due, and with skills; of the odd dragons the player has none.
  for (const auto& [level, nextBreak] : {std::pair{25, 30}, {60, 60}, {145, 160}, {420, 430}}) {
    SCOPED_TRACE(level);
    Change([&](server::Account& account) {
      auto& growths = *account.mutable_player()->mutable_dragonlvs();
      auto& owned = *account.mutable_player()->mutable_dragons();
      // Above 38 the odd ids are taken away: 41 would go, 42 stays. The defenders 21, 25 and 32
      // are all below that limit. Growth and ownership are thinned by the same rule, so they still
      // agree.
      const auto isLacking = [](auto& dragon) { return dragon.id() > 38 && dragon.id() % 2; };
      growths.erase(std::remove_if(growths.begin(), growths.end(), isLacking), growths.end());
      owned.erase(std::remove_if(owned.begin(), owned.end(), isLacking), owned.end());
      for (auto& growth : growths) {
        growth.set_lv(level);
        growth.set_breaklv(nextBreak);
      }
    });
    Enter(R"(player { defenseDragons { id: 21 index: 1 } defenseDragons { id: 25 index: 2 }
                      defenseDragons { id: 32 index: 3 } })");
    OpenFromMenu("Arena");
    const int64_t inLobby = number("DlgArena/Own");
    Tap("DlgArena/Defence");
    EXPECT_EQ(number("DlgArenaFormationEdit"), inLobby);
    Back();
    Tap("DlgArena/Challenge");
    // The number in the list and the number in the question about the team must be the same for
    // weak, middling and strong opponents.
    for (const std::string row : {"opponent_row[0]", "opponent_row[2]", "opponent_row[4]"}) {
      const int64_t inList = number(row);
      Tap(row + "/Free");
      Run(0.2f);
      EXPECT_EQ(number("DlgArenaFormationAffirm/Enemy"), inList);
      Back();
    }
  }
}

TEST_F(ArenaTest, ACutConnectionLeadsBackAndPaysNothingTwice) {
  Enter(threeDragons + "today { arenaFights: 5 }");
  for (const bool arrives : {false, true}) {
    OpenFromMenu("Arena");
    ChallengeFirst("Paid");
    Begin();
    // Either the report is lost on its way, or the server books the fight and its answer is lost.
    // In both cases the client sees only a cut connection.
    arrives ? CutReply<Msg::ArenaCombatse>() : Cut<Msg::ArenaCombatse>();
    Kill(Team());
    Reach("GameMainScene");
    Reach("GamePlayScene");
    Run(3);
    // The next round opens the menu again, so the board must be clear.
    CloseDialogs();
    // A report that never arrived costs nothing: 25 - 0 = 25, and no fight is recorded. One that
    // did arrive is booked once, which makes 24 scrolls and one fight.
    EXPECT_EQ(Scrolls(), 25 - arrives);
    EXPECT_EQ(Account().fights_size(), int(arrives));
  }
}

TEST_F(ArenaTest, WithoutTheOpponentsDefenceNoFightBegins) {
  Enter(threeDragons);
  OpenFromMenu("Arena");
  ChallengeFirst();
  Back();
  Refuse<Msg::ArenaDefense>();
  // Row 1, because the defence of row 0 was opened before the refusal was set up.
  Tap("opponent_row[1]/Free");
  Run(0.2f);
  EXPECT_EQ(Text("DlgArenaFormationAffirm/Enemy/Power/Value"), "0");
  EXPECT_FALSE(Get<TouchController>("DlgArenaFormationAffirm/Start").interactable);
}

TEST_F(ArenaTest, OddListsAreShownWithoutAnError) {
  // Markup, a placeholder for formatting, a line break and a long word in one name. The doubled
  // backslash leaves \n in the protobuf text, whose parser turns it into a line break.
  const std::string name = "<size=900>{0}\\n</b>WWWWWWWWWWWWWWWWWWWWWWWWWWWWWW";
  const std::string odd = "name: '" + name + "' region: 'XX' integral: -2147483648 defenseNum: 2147483647 ";
  Answer<Msg::ArenaCombatseList, Msg::ArenaCombatseListResponse>("");
  Answer<Msg::NormalArenaCombatseList, Msg::NormalArenaCombatseListResponse>("");
  Answer<Msg::PlayerArenaRewards, Msg::PlayerArenaRewardsResponse>(
      "records {" + odd +
      "result: 3 revengeance: 1 time: -5 } records { integral: 15 result: 1 time: 86399 }");
  Answer<Msg::ArenaDefense, Msg::ArenaDefenseResponse>(R"(
      dragons { id: 777 index: 1 } dragons { id: 25 level: 2147483647 star: -9 index: 2 }
      dragons { id: 101 level: -4 index: 3 } dragons { id: 22 index: -2147483648 })");
  Enter(threeDragons);
  OpenFromMenu("Arena");
  EXPECT_EQ(Count("leader_row"), 0u);
  // The lists may also be pushed by the server later, and the open lobby must show the new row.
  server.Push(Parse<Msg::NotifyArenaCombatseList>("records {" + odd + "change: -2147483648 }"));
  server.Push(Parse<Msg::NotifyArenaPlayerInfo>("rank: 1000"));
  Look("lobby_odd");
  EXPECT_EQ(Text("DlgArena/Own/Rank/Value"), "999+");
  // An unknown region gets this flag instead of none.
  EXPECT_EQ(Get<engine::Image>("leader_row/Flag").sprite, "NationalFlag/cn");
  // The tag must be readable as text; were it taken for markup, it would be gone from the label.
  EXPECT_THAT(Text("leader_row/Name"), HasSubstr("size=900"));
  Tap("leader_row");
  EXPECT_FALSE(Get<UIDragonCardSmall>("DlgArenaTeamPreview/0").HasDragonData());
  Back();

  Tap("DlgArena/Challenge");
  Look("opponents_none");
  EXPECT_TRUE(Sees("DlgArenaChallenge/Empty"));
  Back();
  Tap("DlgArena/Records");
  Look("records_odd");
  // 86399 seconds are one short of a day, so whole hours are shown, rounded down: 23.
  EXPECT_THAT(Text("record_row[1]"), testing::AllOf(HasSubstr("+15"), HasSubstr("23 h")));
  Tap("record_row[0]/Revenge");
  Look("affirm_odd");
  Begin();
  // The answer above names four dragons, and only one of them may take the field. The others must
  // not keep the fight from starting.
  EXPECT_EQ(Enemies().size(), 1u);
}

TEST_F(ArenaTest, TwentyTripsLeaveNoMoreThanOne) {
  Enter(threeDragons + "today { arenaFights: 5 }");
  // Each trip must end where it began, on the board with the lobby closed, or the next couldn't
  // open the menu.
  ExpectNothingLeftBy([&] {
    OpenFromMenu("Arena");
    ChallengeFirst("Paid");
    Begin();
    Run(0.5f);
    Kill(Team());
    Await("DlgArena");
    Run(0.6f);
    Tap("DlgArena/Close");
  });
  // 25 scrolls less one for each of twenty paid trips, so every trip really had its fight.
  EXPECT_EQ(Scrolls(), 5);
}

using RankingTest = ArenaTest;

TEST_F(RankingTest, EachMapHasItsBoardAndEachPlayerATeam) {
  Change([](server::Account& account) {
    // Stages are stored from zero and shown from one: 999 becomes a score of 1000, and -1 becomes
    // stage 0 on a map he has never entered.
    account.mutable_player()->set_mapmaxstagenum(0, 999);
    account.mutable_player()->set_mapmaxstagenum(1, -1);
  });
  Enter();
  OpenFromMenu("Ranking");
  Look("ranking");
  EXPECT_EQ(Text("DlgRankingList/Own/Rank/Value"), "1");
  EXPECT_EQ(Text("ranking_row[0]/Score/Value"), "1000");
  Tap("ranking_row[0]");
  Look("ranking_team");
  EXPECT_EQ(Text("DlgPlayerTeamSet/5"), "Lv.25");
  Back();

  Tap("DlgRankingList/Tabs/1");
  Run(0.2f);
  Back();
  OpenFromMenu("Ranking");  // on the same tab
  EXPECT_EQ(Text("DlgRankingList/Own/Rank/Value"), "-");
  EXPECT_EQ(Text("DlgRankingList/Own/Stage/Value"), "0") << "never there, as the profile says";
  // Far down the list the rows in view have no medals left, though they still show how far a
  // player has moved.
  ScrollTo("DlgRankingList/List", "DlgRankingList/List/=30.");
  Look("ranking_scrolled");
  EXPECT_FALSE(Sees("ranking_row/Medal"));
  EXPECT_TRUE(Sees("ranking_row/Moved"));
}

TEST_F(RankingTest, OddListsAreShownWithoutAnError) {
  Answer<Msg::RankRecords, Msg::RankRecordsResponse>("");
  Answer<Msg::PCDragonData, Msg::PCDragonDataResponse>(
      "records { id: 777 } records { id: 25 level: 2147483647 star: 2147483647 } records { id: 3 level: -1 "
      "}");
  Enter();
  OpenFromMenu("Ranking");
  EXPECT_EQ(Count("ranking_row"), 0u);
  server.Push(
      Parse<Msg::NotifyRankRecords>("records { name: '<color=red>' maxStage: 2147483647 change: -4 }"));
  Run(0.2f);
  // The change is -4, and its label shows the distance without a sign.
  EXPECT_EQ(Text("ranking_row/Places"), "4");
  // The highest int32 plus one, so the score has to be reckoned in a wider type.
  EXPECT_EQ(Text("ranking_row/Score/Value"), "2147483648");
  Tap("ranking_row");
  Look("ranking_team_odd");
  // Place 0 holds an id that no table knows, and place 3 has no record at all. Both are shown the
  // same way.
  EXPECT_EQ(Text("DlgPlayerTeamSet/0"), "???");
  EXPECT_EQ(Text("DlgPlayerTeamSet/3"), "???");
}

}  // namespace
}  // namespace VelGame
