// What the server makes of the player's actions, with the sample game's tables.
#include <gmock/gmock.h>

#include <atomic>

#include "server/purchases.h"
#include "server/rules.h"
#include "tests/server/client.h"

using server::GameServer;

// Runs a server on a clock that the tests move by hand, with one client connected to it. The order
// of the members matters: the server's clock reads now, and the client needs the server's port, so
// each is built after what it uses and destroyed before it.
class Play : public testing::Test {
 protected:
  // A whole number of days, 1,728,000,000 seconds, so adding day * 86400 lands on the start of a
  // day again.
  static constexpr int64_t midnight = 20000 * 86400;
  std::atomic<double> now{midnight};
  GameServer server{{.data = {}, .tables = BAKED_FOLDER "/Config", .clock = [this] { return now.load(); }}};
  Client client{server};

  static Msg::DragonPosEntity Place(int64_t id, int slot) {
    Msg::DragonPosEntity place;
    place.set_id(id);
    place.set_gridindex(slot);
    return place;
  }
  // Reports a hatch as the client does, with the charge that is left after it. The message has no
  // reply, so Settle makes sure that it has been handled before a test reads the state.
  void Hatch(int64_t id, int slot) {
    Msg::HatchEgg egg;
    *egg.mutable_newentity() = Place(id, slot);
    egg.set_hatcheggnum(server.State().player().nowhatcheggnm() - 1);
    client.Send(egg);
    client.Settle();
  }
  // The ids repeat every ten stages: stage 999 has the id 1009 and stage 1000 the id 1000.
  Msg::NextStageChapter Stage(int last, int result, int next) {
    Msg::NextStageChapter stage;
    stage.set_laststageid(1000 + last % 10);
    stage.set_laststagenum(last);
    stage.set_laststageresult(result);
    stage.set_laststagetime(30);
    stage.set_newstageid(1000 + next % 10);
    stage.set_newstagenum(next);
    return stage;
  }
};

TEST_F(Play, HatchedAndMergedDragonsStandThereAtTheNextLogin) {
  const int eggs = server.State().player().nowegg();
  Hatch(1, 2);
  Hatch(1, 6);
  Msg::MergeDragon merge;
  *merge.mutable_posentity1() = Place(1, 2);
  *merge.mutable_posentity2() = Place(1, 6);
  merge.set_newid(2);
  client.Send(merge);
  client.Send(merge);                         // told again, it gives nothing
  *merge.mutable_posentity2() = Place(1, 8);  // the server hasn't heard of these two
  client.Send(merge);
  client.Settle();

  // Asks for the login's reply instead of the stored state, since that is what a returning player
  // sees. The merged dragon takes the second entity's cell: 6 from the first merge and 8 from the
  // last, while the repeat adds no third.
  const auto board = client.Ask<Msg::PlayerLogin1Response>(Msg::PlayerLogin1()).playerextinfo();
  ASSERT_EQ(2, board.stagelitdragons_size());
  for (const int i : {0, 1}) {
    EXPECT_EQ(2, board.stagelitdragons(i).id());
    EXPECT_EQ(i == 0 ? 6 : 8, board.stagelitdragons(i).gridindex());
  }
  // Only the two hatches cost an egg; the merge of unknown dragons is not charged for any.
  EXPECT_EQ(eggs - 2, server.State().player().nowegg());
}

TEST_F(Play, AHatchKeepsTheChargeThatTheClientHasYetToCount) {
  server.Change([](server::Account& account) { account.mutable_player()->set_nowhatcheggnm(50); });
  client.Send(Msg::NotifyReqAddHatchEgg());
  client.Receive<Msg::NotifyResAddHatchEgg>();
  Msg::HatchEgg egg;
  *egg.mutable_newentity() = Place(1, 0);
  egg.set_hatcheggnum(49);
  client.Send(egg);
  client.Settle();
  // The client's 49 doesn't include the charge it has just asked for. The server counts 50 + 1 - 1
  // itself; taking over the reported number would lose one.
  EXPECT_EQ(50, server.State().player().nowhatcheggnm());
}

TEST_F(Play, TheDragonThatHatchesIsTheOneThatLeavesTheEgg) {
  server.Change([](server::Account& account) {
    for (const int id : {3, 5, 4, 5}) account.mutable_extra()->add_waitgetlitdragonids(id);
  });
  Msg::HatchCustomEgg egg;
  *egg.mutable_newentity() = Place(5, 0);
  client.Send(egg);
  client.Settle();
  // The first 5 leaves and the others keep their order. Removing the last 5 would give 3, 5, 4.
  EXPECT_THAT(server.State().extra().waitgetlitdragonids(), testing::ElementsAre(3, 4, 5));
}

TEST_F(Play, OneReplyFillsAPlaceOnTheBoardOnce) {
  server.Change([](server::Account& account) { account.mutable_player()->set_maxlitdragonnum(3); });
  // Both gifts are made within one call, before the client can place anything. With room for
  // three, the first gift places 2 and the second only 1, so places already handed out must count
  // as taken.
  server.WithGame([](server::Game& game) {
    const int item = game.ItemOfKind(Msg::LitDragonMap);
    EXPECT_EQ(2, game.Give(item, 2).retparam(0));
    EXPECT_EQ(1, game.Give(item, 2).retparam(0));
  });
  EXPECT_EQ(1, server.State().extra().waitgetlitdragonids_size()) << "the fourth is still to be hatched";
}

TEST_F(Play, APairOfTheTopStepGivesASuperDragonForTheTeam) {
  Hatch(9, 0);
  Hatch(9, 1);
  Msg::MergeGetSupDragon pair;
  *pair.mutable_posentity1() = Place(9, 0);
  *pair.mutable_posentity2() = Place(9, 1);
  const auto drawn = client.Ask<Msg::MergeGetSupDragonResponse>(pair);
  ASSERT_EQ(1, drawn.execret_size());
  const auto& result = drawn.execret(0);
  EXPECT_EQ(Msg::Exec, result.ret());
  ASSERT_EQ(2, result.retparam_size());
  // The result holds the new dragon's id and its cell. Ids from 21 on are super dragons, as in the
  // swap test below, and the dragon must show up both on the board and last in the player's own
  // list.
  EXPECT_GE(result.retparam(0), 21);

  const auto account = server.State();
  EXPECT_EQ(0, account.extra().stagelitdragons_size());
  ASSERT_EQ(1, account.extra().stagesupdragons_size());
  EXPECT_EQ(result.retparam(0), account.extra().stagesupdragons(0).id());
  EXPECT_EQ(result.retparam(1), account.extra().stagesupdragons(0).gridindex());
  EXPECT_EQ(result.retparam(0), account.player().dragons().rbegin()->id());
}

TEST_F(Play, ASwapThatIsCutInTheMiddleLeavesEachACell) {
  server.Change([](server::Account& account) {
    *account.mutable_extra()->add_stagesupdragons() = Place(21, 0);
    *account.mutable_extra()->add_stagesupdragons() = Place(22, 4);
  });
  // A swap is told as two moves. The first, 21 from 0 to 4, must already send 22 to cell 0, so
  // that losing the second leaves no two dragons in one cell. The second then finds 22 at home and
  // must change nothing, which is why both calls expect the same cells.
  const auto expectSwapped = [&](int dragon, int from, int to) {
    Msg::NotifySupDragonGridData move;
    move.set_dragonid(dragon);
    move.set_oldgrididx(from);
    move.set_newgrididx(to);
    move.set_targetgrididx(-1);
    client.Send(move);
    client.Settle();
    EXPECT_EQ(4, server.State().extra().stagesupdragons(0).gridindex());
    EXPECT_EQ(0, server.State().extra().stagesupdragons(1).gridindex());
  };
  expectSwapped(21, 0, 4);
  expectSwapped(22, 4, 0);
}

TEST_F(Play, EggsGrowBackByTheClock) {
  const int eggs = server.State().player().nowegg();
  const double period = server.State().player().eggcd();
  Hatch(1, 0);
  now = now + period / 2;  // the client asks too early and has to wait
  // One egg is missing and half its period has passed, so the reply names the other half as the
  // wait and the number stays at eggs - 1.
  auto answer = client.Ask<Msg::NotifyResAddEgg>(Msg::NotifyReqAddEgg());
  EXPECT_NEAR(period / 2, answer.time(), 0.01);
  EXPECT_EQ(eggs - 1, answer.nownum());

  for (int slot = 1; slot <= 5; ++slot) Hatch(1, slot);
  // The five hatches bring the number to eggs - 6. With the half period from before, 4.1 periods
  // have passed since the first hatch, so four eggs are back: eggs - 2. The odd tenth keeps
  // rounding from deciding the result.
  now = now + 3.6 * period;  // half a period is still to come of the egg above
  client.Ask<Msg::PlayerLogin1Response>(Msg::PlayerLogin1());
  EXPECT_EQ(eggs - 2, server.State().player().nowegg());

  now = now - 3600;  // a clock that is set back neither takes eggs nor holds up the next
  client.Ask<Msg::PlayerLogin1Response>(Msg::PlayerLogin1());
  EXPECT_EQ(eggs - 2, server.State().player().nowegg());
  now = now - 3600;
  EXPECT_LE(client.Ask<Msg::NotifyResAddEgg>(Msg::NotifyReqAddEgg()).time(), 2 * period);
}

TEST_F(Play, AWonStageBringsItsLootOnceAndCountsAsBest) {
  const auto gold = [&] { return server.State().player().gold(); };
  const auto before = gold();
  client.Send(Stage(0, Msg::Win, 1));
  const auto loot = client.Receive<Msg::NotifyStageChaperWinLoot>();
  // The loot may name gold more than once and hold other items too, so the gold is summed before
  // it is compared with the balance.
  int64_t granted = 0;
  for (const auto& item : loot.itemexecret())
    if (item.staticid() == server::goldItem) granted += item.num();
  EXPECT_GT(granted, 0);
  EXPECT_EQ(before + granted, gold());
  EXPECT_EQ(0, server.State().player().mapmaxstagenum(0));

  // The win of a loop stage is reported twice.
  client.Send(Stage(8, Msg::Win, 8));
  client.Receive<Msg::NotifyStageChaperWinLoot>();
  const auto after = gold();
  client.Send(Stage(8, Msg::Win, 8));
  // Settle expects its own reply as the next frame, so a second loot notice would fail here as
  // well as in the gold.
  client.Settle();
  EXPECT_EQ(after, gold());
  client.Send(Stage(9, Msg::Lost, 8));
  client.Settle();
  EXPECT_EQ(after, gold());
  // Stage 9 was reached but lost, so the best stays at 8, the last one won.
  EXPECT_EQ(8, server.State().player().mapmaxstagenum(0));
  EXPECT_EQ(8, server.State().player().stagechapternum());
}

TEST_F(Play, NoWinIsDropped) {
  client.Ask<Msg::NotifyStageChaperWinLoot>(Stage(8, Msg::Win, 8));
  // The login ends the pair that the first report began. The equal report after it therefore
  // counts as a new win and brings loot, which Ask waits for; the one after that is its repeat.
  client.Ask<Msg::PlayerLogin1Response>(Msg::PlayerLogin1());  // the player quit before the second report
  client.Ask<Msg::NotifyStageChaperWinLoot>(Stage(8, Msg::Win, 8));
  client.Send(Stage(8, Msg::Win, 8));
  client.Ask<Msg::NotifyStageChaperWinLoot>(Stage(999, Msg::Win, 1000));
  EXPECT_EQ(1000, server.State().player().stagechapternum());
}

TEST_F(Play, TheIdleBoxPaysAWaitAtTheStageWhereItWasSpent) {
  const auto goldInBox = [&] {
    const auto reply = client.Ask<Msg::SRBoxInfoResponse>(Msg::SRBoxInfo());
    for (const auto& item : reply.srbox().items())
      if (item.id() == server::goldItem) return int(item.num());
    return 0;
  };
  // Returns the gold in a box that starts empty, after a wait at stage 90 and then a move. Each
  // call restores the stage and the quick battle, because a move may change or use them up.
  const auto goldAfter = [&](int wait, const std::function<void()>& move) {
    server.Change([](server::Account& account) {
      account.mutable_player()->set_stagechapterid(1000);
      account.mutable_player()->set_stagechapternum(90);
      account.mutable_player()->set_mapmaxstagenum(0, 200);
      account.mutable_player()->set_quickbattlecount(1);
      account.mutable_extra()->clear_srbox();
    });
    // The answer isn't needed; asking sets up the fresh box, so that the wait falls between two
    // looks at it.
    goldInBox();
    now = now + wait;
    move();
    return goldInBox();
  };
  Msg::EnterNewStage enter;
  enter.set_stageid(2000);
  const std::pair<const char*, std::function<void()>> moves[] = {
      {"return", [&] { client.Ask<Msg::StageReturnResponse>(Msg::StageReturn()); }},
      {"new map", [&] { client.Ask<Msg::EnterNewStageResponse>(enter); }},
      {"quick battle", [&] { client.Ask<Msg::QuickBattleResponse>(Msg::QuickBattle()); }},
      {"loss", [&] { client.Send(Stage(90, Msg::Lost, 89)); }}};
  // Ask takes the very next frame for its reply, so a notice pushed by the return would fail the
  // test. The counts of all time and of today are both raised, as either can bring one.
  server.Change([](server::Account& account) {  // no medal is announced between the replies
    (*account.mutable_deeds())[int(server::Deed::stageReturn)] = 1'000'000;
    (*account.mutable_today()->mutable_deeds())[int(server::Deed::stageReturn)] = 1'000'000;
  });
  const int due = goldAfter(3600, [] {});
  ASSERT_GT(due, 0);
  // A move may put gold into the box by itself. Taking away the same move without a wait leaves
  // what the hour paid, which must equal the hour without a move, whatever stage the player ends
  // on.
  for (const auto& [name, move] : moves) EXPECT_EQ(due, goldAfter(3600, move) - goldAfter(0, move)) << name;
}

TEST_F(Play, ABossPaysNobodyWhoWaitsBeforeHim) {
  // Returns the box's items and dragon experience after a wait, or after a quick battle when the
  // wait is 0. Both stages start with the same best stage and the same seed, so only the stage can
  // make a difference.
  const auto boxAfter = [&](int stage, int wait) {
    server.WithGame([&](server::Game& game) {
      game.Player().set_stagechapterid(1000 + stage % 10);
      game.Player().set_stagechapternum(stage);
      game.Player().set_mapmaxstagenum(0, 148);
      game.Player().set_quickbattlecount(1);
      game.Extra().clear_srbox();
      game.random.seed(1);  // for the box's finds
    });
    client.Ask<Msg::SRBoxInfoResponse>(Msg::SRBoxInfo());
    now = now + wait;
    if (wait == 0) client.Ask<Msg::QuickBattleResponse>(Msg::QuickBattle());
    std::map<int, int> items;
    const auto reply = client.Ask<Msg::SRBoxInfoResponse>(Msg::SRBoxInfo());
    for (const auto& item : reply.srbox().items()) items[item.id()] = item.num();
    return std::pair(items, reply.srbox().adddragonexp());
  };
  // Stage 149, the boss, must pay exactly what 148 pays, both for eight hours and for a quick
  // battle.
  for (const int wait : {8 * 3600, 0}) EXPECT_EQ(boxAfter(148, wait), boxAfter(149, wait)) << wait;
}

TEST_F(Play, AClockThatWasAheadHoldsNothingBackAndPaysNoDayTwice) {
  const auto takeAll = [&] {  // returns how many of the day's things there were
    // Five things can add one each: the free draw, the quick battle, the login gift, the advert
    // and the free daily purchase. Most are looked at just before they are taken, so that the
    // request can't hide what was there.
    int taken = 0;
    server.WithGame([&](server::Game& game) {
      const server::Rules rules;
      const auto ask = [&](const google::protobuf::Message& message) {
        // An empty body parses as a message with all fields at their defaults.
        rules.Answer(game, message.GetDescriptor()->index(), "");
      };
      ask(Msg::PlayerLogin1());
      taken += game.account.today().freedraws() == 0;
      ask(Msg::DrawOneScroll());
      taken += game.Player().quickbattlecount();
      ask(Msg::QuickBattle());
      const int gifts = game.Player().loginres().firstsevenrewardindex();
      ask(Msg::GetFirstSevenReward());
      taken += game.Player().loginres().firstsevenrewardindex() - gifts;
      taken += game.Player().adsindex() == 0;
      ask(Msg::MsgAdsView());
      Grant::Claim gift;
      gift.set_productid("android.dailygift.free");
      taken += GrantPurchase(game, gift).reterr() == 0;
      ask(Msg::ReceiveSRBox());
      // Notices left here could reach the client ahead of the box reply that it asks for at the
      // end.
      game.pushes.clear();
    });
    return taken;
  };
  Grant::Claim card;
  card.set_productid("android.monthlycard");
  card.set_receipt("paid");
  server.WithGame([&](server::Game& game) { GrantPurchase(game, card); });
  constexpr int all = 5, pastTheCard = 40;
  // Day 40 comes first, as if the clock had been far ahead; going back to day 0 must still pay in
  // full. Days 0 and 1 pay nothing when they come round again, and day 2 is new.
  const std::pair<int, int> days[] = {{pastTheCard, all}, {0, all}, {1, all}, {0, 0}, {1, 0}, {2, all}};
  for (const auto& [day, due] : days) {
    now = midnight + day * 86400 + 3600;
    EXPECT_EQ(due, takeAll()) << "on day " << day;
  }
  // The visit to day 40 must not have cost the player the card, which is still bought once the
  // clock is right.
  EXPECT_THAT(server.State().player().iapinfores().order(),
              testing::Contains(testing::Property(&Msg::IAPProductEntity::productid, card.productid())));
  // The box was last touched on day 2. Set back to midnight of day 0, it must start to fill from
  // there and not wait until day 2 returns.
  now = midnight;
  client.Ask<Msg::SRBoxInfoResponse>(Msg::SRBoxInfo());
  now = now + 3600;
  EXPECT_GT(client.Ask<Msg::SRBoxInfoResponse>(Msg::SRBoxInfo()).srbox().items_size(), 0);
}

TEST_F(Play, NoRivalOfTheArenaRanksAboveAFarStrongerOne) {
  for (int day = 0; day < 7; ++day, now = now + server::secondsOfDay) {
    client.Ask<Msg::ArenaCombatseListResponse>(Msg::ArenaCombatseList());
    // Each request brings three frames in this order. All are read, or the next day's Ask would
    // meet a leftover.
    const auto leaders = client.Receive<Msg::NotifyArenaCombatseList>();
    client.Receive<Msg::NotifyArenaPlayerInfo>();
    double weakestAbove = INT32_MAX, worst = 0;
    for (const auto& rival : leaders.records()) {
      if (rival.id() == server.State().player().id()) continue;
      // Compares each rival with the weakest one above him. With 900, 400 and 800 in this order
      // the last gives 800 / 400 = 2, which is still allowed; 1100 in his place would give 2.75
      // and fail. INT32_MAX lets the first one pass.
      worst = std::max(worst, rival.defensenum() / weakestAbove);
      weakestAbove = std::min<double>(weakestAbove, rival.defensenum());
    }
    EXPECT_LT(worst, 2.5) << "day " << day;
  }
}

TEST_F(Play, ABeatenRivalOfTheArenaComesBackTheNextDay) {
  const auto weakest = [&] {
    return client.Ask<Msg::NormalArenaCombatseListResponse>(Msg::NormalArenaCombatseList()).records(0).id();
  };
  Msg::ArenaCombatse fight;
  fight.set_opponentid(weakest());
  fight.set_result(1);
  client.Ask<Msg::ArenaCombatseResponse>(fight);
  // The list is asked for anew: on the same day someone else stands first, and a day later the
  // beaten one is back.
  EXPECT_NE(fight.opponentid(), weakest());
  now = now + server::secondsOfDay;
  EXPECT_EQ(fight.opponentid(), weakest());
}

TEST_F(Play, ANewPlayerHasTheFlagOfTheMachinesLocale) {
  for (const auto& [locale, flag] :
       {std::pair{"de_AT.UTF-8", "AT"}, {"pt_BR", "BR"}, {"xx_XX@euro", "ZZ"}, {"C", "ZZ"}}) {
    // LC_ALL outranks the other locale variables, so the machine's own settings don't matter. It
    // is set before BeginAnew, which chooses the region. What follows the underscore counts, up to
    // a dot or an at sign; XX is no country and "C" has none, so both give ZZ.
    setenv("LC_ALL", locale, 1);
    server.WithGame([](server::Game& game) { server::Rules().BeginAnew(game); });
    EXPECT_EQ(flag, server.State().player().region()) << locale;
  }
}

TEST_F(Play, AShopTakesItsPriceAndSellsEachOfferOnceADay) {
  Msg::MsgShopBuy buy;
  buy.set_shopid(101);
  server.Change([](server::Account& account) { account.mutable_player()->set_gold(0); });
  EXPECT_EQ("TEXT_GOLD_NUM_ERR", client.Ask<Msg::OprateFailed>(buy).errcode());
  server.Change([](server::Account& account) { account.mutable_player()->set_gold(5000); });
  const auto bought = client.Ask<Msg::MsgShopBuyResponse>(buy);
  ASSERT_EQ(2, bought.execret_size());
  // The first result is the price, as a negative number that can be added to the balance; the
  // second is what was bought.
  EXPECT_LT(bought.execret(0).num(), 0);
  EXPECT_EQ(5000 + bought.execret(0).num(), server.State().player().gold());
  client.Ask<Msg::OprateFailed>(buy);
  now = midnight + 86400;
  Msg::MsgShopReset restock;  // from a client whose clock is behind
  restock.set_shoptype(Msg::BlackShop);
  restock.set_ispaygem(true);
  const int gems = server.State().player().gem();
  client.Ask<Msg::MsgShopResetResponse>(restock);
  // The new day has restocked the shop already, so the late client's paid reset must cost no gems.
  // The offer refused a moment ago can then be bought again.
  EXPECT_EQ(gems, server.State().player().gem());
  client.Ask<Msg::MsgShopBuyResponse>(buy);
}

TEST_F(Play, OnlyShardsAreSpliced) {
  server.WithGame([](server::Game& game) { game.Give(server::drawScrollItem, 60); });
  const int held = server.State().player().gachamergescroll();
  // With 60 scrolls in hand the refusal can't come from having too few; it is the kind of item
  // that is refused.
  ASSERT_GE(held, 60);
  Msg::SpliceDragonShard splice;
  splice.mutable_item()->set_id(server::drawScrollItem);
  EXPECT_EQ("TEXT_REFUSED", client.Ask<Msg::OprateFailed>(splice).errcode());
  EXPECT_EQ(held, server.State().player().gachamergescroll());
}
