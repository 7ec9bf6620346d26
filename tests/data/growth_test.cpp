/*
 * Checks the rules by which dragons grow (breaks, levels, skills, stars, camps), and the tuning
 * and shop tables. A test first puts small tables of its own in place with Install, then fills the
 * account with Login, and then asks DataSystem, whose static functions take plain numbers while
 * those called on rules look at the logged-in player. Rows of cases share one body, and the text
 * after << tells which row failed. Where a rule also reports to the server, Connect comes before
 * the call and Told reads what arrived.
 */
#include "client/core/game_cfg.h"
#include "client/core/lang_system.h"
#include "client/data/mem_game_define.h"
#include "client/data/mem_iap.h"
#include "engine/system/clock.h"
#include "tests/support/rules.h"

namespace VelGame {

TEST_F(Rules, BreaksLieAtThirtySixtyAndAHundred) {
  // Breaks lie at 30, 60 and 100 and then repeat in each hundred. The near one may be the level
  // itself (60 gives 60), the fake one lies strictly above (60 gives 100). The server's number is
  // the break below when the level is a break (100 gives 60), otherwise the level less 30 (99
  // gives 69), and 0 up to level 30.
  struct {
    int32_t level, near, fake, forServer;
  } cases[] = {{0, 0, 30, 0},       {1, 30, 30, 0},       {29, 30, 30, 0},     {30, 30, 60, 0},
               {31, 60, 60, 1},     {60, 60, 100, 30},    {99, 100, 100, 69},  {100, 100, 130, 60},
               {101, 130, 130, 71}, {130, 130, 160, 100}, {200, 200, 230, 160}};
  for (auto& one : cases) {
    EXPECT_EQ(DataSystem::GetDragonNearBreakLv(one.level), one.near) << one.level;
    EXPECT_EQ(DataSystem::GetDragonFakeBreakLv(one.level), one.fake) << one.level;
    EXPECT_EQ(DataSystem::ConvertBreakLv2BreakLvForDB(one.level), one.forServer) << one.level;
  }
  // 160 is 100 + 60 and so a break; 150 lies between two of them.
  EXPECT_TRUE(DataSystem::DragonLvIsBreakLv(160));
  EXPECT_FALSE(DataSystem::DragonLvIsBreakLv(150));

  // Need and can are separate answers: at level 30 with breakLv 60 nothing is due, yet a break
  // would be allowed. From level 100 on three stars no longer do, so 100 with breakLv 100 is
  // refused at three stars and allowed at four.
  struct {
    int32_t level, breakLv, star;
    bool need, can;
  } dragons[] = {{30, 30, 3, true, true},    {30, 60, 3, false, true},  {45, 30, 3, true, true},
                 {100, 100, 3, true, false}, {100, 100, 4, true, true}, {100, 130, 4, false, true},
                 {130, 130, 3, true, false}, {130, 160, 3, true, false}};  // its fourth star was used up
  for (auto& one : dragons) {
    // The text format takes angle brackets for messages as well as braces; they are used here
    // because Format reads braces as its own places. A fresh login for each row keeps the rows
    // apart.
    Login(engine::Format("dragons<id:25 star:{0} num:1> dragonLvs<id:25 lv:{1} breakLv:{2}>", one.star,
                         one.level, one.breakLv));
    EXPECT_EQ(rules.DragonNeedBreak(25), one.need) << one.level << " " << one.breakLv;
    EXPECT_EQ(rules.DragonCanBreak(25), one.can) << one.level << " " << one.breakLv;
  }
  EXPECT_FALSE(rules.DragonNeedBreak(26)) << "not owned";
}

TEST_F(Rules, ALevelCostsWhatThePlayerHas) {
  // Leaving level 5 costs 100 gold and 10 experience, leaving level 6 costs 150 and 20. The row
  // 500 is the last one and also serves for higher levels.
  Install<Config::dragon_lv_coin>(
      "records{id:5 heroCoin:100} records{id:6 heroCoin:150} records{id:500 heroCoin:9}");
  Install<Config::dragon_lv_exp>("records{id:5 heroLv:10} records{id:6 heroLv:20} records{id:500 heroLv:7}");
  Login("gold:200 dragonLvExp:25 dragonLvs{id:25 lv:5 breakLv:30}");
  EXPECT_EQ(rules.GetDragonLvCost(25, 700), 9) << "beyond 500 the price stays";
  // 26 has no entry in dragonLvs, so there is no level to price.
  EXPECT_EQ(rules.GetDragonLvCost(26), -1);
  DataSystem::LevelStock stock{1000, 0, 5, 1000};  // an old number on the screen
  // The step pays from the player and lowers the stock alongside: the stock shows 1000 - 100 =
  // 900, while the player really goes from 200 to 100. The next step is judged by the player's
  // 100, so the 900 on the screen don't help.
  EXPECT_TRUE(rules.TryStepLevelUpDragon(25, stock));
  EXPECT_EQ(stock.level, 6);
  EXPECT_EQ(stock.gold, 900);
  EXPECT_FALSE(rules.TryStepLevelUpDragon(25, stock)) << "150 gold are not there";
  EXPECT_EQ(player.GetRes(Res::Gold), 100);
  EXPECT_EQ(player.GetRes(Res::DragonLvExp), 15);

  Connect();
  player.AddListener(&ear, &Ear::OnEvent);
  int32_t newLevel = 0;
  // The costs are handed in by the caller and travel on unchanged: 100 as costgold, 10 as
  // costdragonlvexp, with 7 as the new level.
  EXPECT_TRUE(rules.LevelUpDragon(100, 7, 10, 25, newLevel));
  EXPECT_EQ(newLevel, 7);
  const auto told = server.Told<Msg::LevelUpDragon>();
  EXPECT_EQ(told.newlevel(), 7);
  EXPECT_EQ(told.newexp(), 1);
  EXPECT_EQ(told.costgold(), 100);
  EXPECT_EQ(told.costdragonlvexp(), 10);
  // The listener gets the level entry already raised, not the one from before.
  EXPECT_EQ((*ear.values.back().Get<DragonLvPtr>(0))->lv(), 7);
  EXPECT_FALSE(rules.LevelUpDragon(0, 3, 26, newLevel));
  EXPECT_FALSE(server.HasMore());
}

TEST_F(Rules, SkillsGrowWithBreaks) {
  // A skill id of -1 leaves the slot empty. The upgrade lists hold the breaks at which a skill
  // gains a level: with 100 reached, the weapon skill has passed 0 and 60 and stands at 2, with
  // 130 next. Before the first entry the level is -1, after the last one the next break is -1.
  Install<Config::dragon_skill>(
      R"(records{id:25 weapon_skill_id:1001 character_skill_id:-1 property_skill_id:3003
    belief_skill_id:-1 weapon_skill_lv_args:"NULL" property_skill_lv_args:"5;10"
    weapon_skill_upgrade:[0,60,130] property_skill_upgrade:[30,60]})");
  struct {
    int32_t reached, slot, lv, next;
  } cases[] = {{0, 0, 1, 60}, {100, 0, 2, 130}, {160, 0, 3, -1}, {0, 2, -1, 30}, {60, 2, 2, -1}};
  for (auto& one : cases) {
    const auto skill = DataSystem::GetDragonOneSkillInfo(25, one.reached, one.slot);
    ASSERT_TRUE(skill);
    EXPECT_EQ(skill->lv, one.lv) << one.reached << " " << one.slot;
    EXPECT_EQ(skill->nextUpGrade, one.next) << one.reached << " " << one.slot;
  }
  EXPECT_FALSE(DataSystem::GetDragonOneSkillInfo(25, 0, 1)) << "an empty slot";
  // The word NULL in the table counts as no parameters, not as a text.
  EXPECT_FALSE(DataSystem::GetDragonSkillParams(25, 0));
  EXPECT_EQ(DataSystem::GetDragonSkillParams(25, 2), "5;10");
  // 130 is the break that follows 100 and is in the weapon list; nothing in the list comes after
  // 130.
  EXPECT_TRUE(DataSystem::DragonNeedChangeWeaponSkillByBreak(25, 100));
  EXPECT_FALSE(DataSystem::DragonNeedChangeWeaponSkillByBreak(25, 130));

  Login("dragonLvs{id:25 breakLv:100}");
  EXPECT_EQ(rules.GetDragonWeaponSkillLv(25), 2);
  EXPECT_EQ(rules.GetDragonWeaponSkillLv(26), 1) << "not owned";
  // At 100 both property steps, 30 and 60, are passed, so the second parameter, 10, applies: a
  // tenth, halved to 0.05.
  EXPECT_FLOAT_EQ(rules.GetDragonPropertySkillAdd(25, 100)->dps, 0.05f) << "half of a tenth, for either";
  // 130: 0.2 for the full hundred and 0.06; the skill stands at its second level; two stars above three.
  const auto sum = DragonFormula::GetPlayerDragonAddition(25, 130, 5);
  // The shares are added to a base of 1 and not multiplied with each other, which makes 1.71.
  EXPECT_FLOAT_EQ(sum.dps, 1 + 0.2f + 0.06f + 0.4f + 0.05f);
}

TEST_F(Rules, AStarTakesOtherDragons) {
  // The row's id is the star to be raised. Three stars take two more units of three stars; the
  // unit being raised is not its own material, so num:3 is enough and num:2 is not. Four stars
  // take one unit of three stars and 100 gold, and a spare of four stars doesn't serve.
  Install<Config::supdragon_add_star>(R"(records{id:3 material_param:3 material_num:2}
    records{id:4 material_type:1 material_param:3 material_num:1 cost_num:100} records{id:5})");
  struct {
    const char* units;
    bool enough;
  } cases[] = {{"dragons{id:25 star:3 num:3}", true},
               {"dragons{id:25 star:3 num:2}", false},
               {"dragons{id:25 star:4 num:1} dragons{id:30 star:3 num:1}", true},  // 30 is of the same camp
               {"dragons{id:25 star:4 num:2}", false}};
  Install<Config::dragon_map>(
      "records{id:25 camp:2 min_star:3 max_star:10} records{id:30 camp:2 min_star:3}");
  for (auto& one : cases) {
    Login(std::string(one.units) + "gold:100 unlockFuncTypes:1");
    const auto units = player.GetAllSuperDragonEntity();
    // The static check judges one unit against a list, the other one the whole account; they must
    // agree.
    EXPECT_EQ(DataSystem::CheckAddStarState(*units[0], units), one.enough) << one.units;
    EXPECT_EQ(rules.CheckDragonAddStarState(), one.enough) << one.units;
  }

  Login("dragons{id:25 star:3 num:1} dragons{id:30 star:3 num:1}");
  EnterPlayScene();
  player.AddListener(&ear, &Ear::OnEvent);
  const auto units = player.GetAllSuperDragonEntity();
  // The same unit is handed in twice although there is just one of it: the first takes it to 0 and
  // the second must not make it -1.
  rules.DragonAddStar(units[0], {units[1], units[1]});
  EXPECT_EQ(units[1]->num(), 0) << "never below none";
  EXPECT_EQ(rules.GetHasDragonMaxStar(25), 4);
  EXPECT_EQ(rules.GetHasDragonMaxStar(30), 3) << "used up: as one never owned";
  EXPECT_EQ((*ear.values.back().Get<DragonEntityPtr>(0))->star(), 4);
}

TEST_F(Rules, CampsGiveTheTeamItsAura) {
  // The order of the camps doesn't matter, their sizes do: {1, 3, 2} counts as three of a kind.
  // Larger groups need not contain the smaller pattern, so {4, 1, 1} and {5, 1} give nothing, like
  // an empty team.
  struct {
    std::vector<int32_t> counts;
    int32_t pattern, attack, hp;
  } cases[] = {{{3}, 0, 1000, 1000},    {{2, 2, 2}, 1, 1500, 1500}, {{3, 3}, 2, 1500, 2000},
               {{2, 4}, 3, 2500, 2500}, {{6}, 4, 4000, 4000},       {{1, 3, 2}, 0, 1000, 1000},
               {{4, 1, 1}, -1, 0, 0},   {{5, 1}, -1, 0, 0},         {{}, -1, 0, 0}};
  for (auto& one : cases) {
    TeamCampNum camps;
    for (size_t camp = 0; camp < one.counts.size(); ++camp)
      for (int32_t i = 0; i < one.counts[camp]; ++i) camps.Add(int32_t(camp));
    const auto aura = rules.CampTeamBuff(camps);
    EXPECT_EQ(aura.pattern, one.pattern) << testing::PrintToString(one.counts);
    EXPECT_EQ(aura.addAtkPer, one.attack);
    EXPECT_EQ(aura.addHpPer, one.hp);
  }
}

TEST_F(Rules, TuningValuesOutliveASlipInTheirTable) {
  ExpectError("StageMaxLevel twice");
  // Spaces around a number are ignored, a word in its place gives -1 like a missing row, and empty
  // pieces between semicolons are dropped from a list.
  Install<Config::game_define>(R"(records{game_key:"StageMaxLevel" game_value:"5"}
    records{game_key:"StageMaxLevel" game_value:" 700 "} records{game_key:"AutoMergeGCD" game_value:"0.5"}
    records{game_key:"AdRewardList" game_value:"2_5_0;;1_500_0;"} records{game_key:"PowerMSNum" game_value:"ten"})");
  const auto define = MemTableBase::CreateTable<MemGameDefine>("MemGameDefine");
  define->ResetData();
  EXPECT_EQ(GameCfg::StageMaxLevel, 700) << "the later one counts";
  EXPECT_EQ(GameCfg::MaxSupDragonLevel, -1) << "missing";
  EXPECT_EQ(define->GetAutoMergeGCD(), 0.5f);
  EXPECT_EQ(define->GetPowerMSNum(), -1);
  EXPECT_THAT(define->GetAdRewardList(), testing::ElementsAre("2_5_0", "1_500_0"));
  // GameCfg's values are static and outlive the test. The missing row left -1 here, which later
  // tests in this process would read.
  GameCfg::MaxSupDragonLevel = 800;
}

TEST_F(Rules, OffersEndWithTheirTimeOrNumber) {
  engine::Clock::Replace([] { return 1000.5; });
  const auto shop = MemTableBase::CreateTable<MemIAP>("MemIAP");
  EXPECT_FALSE(shop->CanBuy("a"));
  // The time is 1000.5. Product a has no order, so its own end at 1000 decides; b has used up 3 of
  // 3; c has just an order, without an end or a limit on its number.
  shop->iapRes = Parse<Msg::IAPInfoResponse>(R"(products{productID:"a" deathTime:1000} products{productID:"b"}
    order{productID:"b" num:3 deathNum:3 productType:1 deathTime:1000} order{productID:"c" productType:2})");
  EXPECT_FALSE(shop->CanBuy("a"));
  EXPECT_FALSE(shop->CanBuy("b"));
  EXPECT_TRUE(shop->CanBuy("c"));
  EXPECT_FALSE(shop->IsTimeOut("b")) << "runs to the end of that second";
  EXPECT_TRUE(shop->IsTimeOut("c"));
  // The replaced clock is static too, and would stand at 1000.5 for later tests.
  engine::Clock::Replace(nullptr);
}

}  // namespace VelGame
