#include "client/data/mem_enemy_wave.h"
#include "client/devtools/design_ctrl_system.h"
#include "engine/system/random.h"
#include "tests/support/rules.h"

namespace VelGame {

class Fight : public Rules {
 protected:
  void SetUp() override {
    // Rows of the game's own tables.
    Install<Config::playerdragon_prop>(R"(
      records{level:1 rareHP:4061 HeroHP:12183 rareArmor:544.166687 heroArmor:783.6 rareDPS:170 heroDPS:510}
      records{level:10003 rareHP:512 rareDPS:25.92})");
    Install<Config::npcdragon_prop>(R"(
      records{level:1 smallNPCHP:26.666666 bossHP:400 bossNPCArmor:1400 npcDPS:3}
      records{level:10 smallNPCHP:400 bossHP:6000 smallNPCArmor:150 bossNPCArmor:1856.75 npcDPS:13.8})");
    Install<Config::dragon_skill>(
        "records{id:25 weapon_skill_id:-1 character_skill_id:-1 property_skill_id:-1 belief_skill_id:-1} "
        "records{id:22 weapon_skill_id:-1 character_skill_id:-1 property_skill_id:-1 belief_skill_id:-1}");
    Login("dragons{id:25 star:4 num:1} dragonLvs{id:25 lv:1 breakLv:30} dragonLvs{id:22 lv:1 breakLv:30}");
    EnterPlayScene();
  }
};

// A bright hero at level 1 with four stars: 510 damage a second x (1 + 0.06 for its break level + 0.2 for the
// star).
TEST_F(Fight, AHitIsWhatTheFormulaSays) {
  const auto hero = table->CreateNewPlayerDragon(25, 0, 0, 1);
  EXPECT_FLOAT_EQ(hero->basicDPS, 642.6f);
  EXPECT_EQ(hero->nowHp, 15350) << "12183 x 1.26 = 15350.58";
  const auto rare = table->CreateNewPlayerDragon(22, 0, 0, 2);
  rare->fakeDragonCamp = Msg::Dark;
  hero->criticalChance = -1;

  struct Tenth {
    float GetDPSPercent() const { return 0.1f; }
  };
  const struct {
    std::optional<Tenth> fireSchedule = Tenth();
  } gun;
  // A tenth of it: 64.26, less 544.17 / (544.17 + 15997.5) for armour, 0.3 more for bright against dark.
  const float expected = 64.26f * (15997.5f / 16541.6667f) * 1.3f;
  const auto hit = rules.NormalDamage(hero, rare, gun, false);
  EXPECT_NEAR(hit->finalAtt, expected, 1e-4f);
  EXPECT_NEAR(expected, 80.79f, 0.01f);
  EXPECT_EQ(rare->nowMaxHp - rare->nowHp, 81) << "rounded up";

  hero->criticalChance = 1;
  const auto critical = rules.SkillDamage(hero, rare, 0.1f);
  EXPECT_TRUE(critical->isCC);
  EXPECT_NEAR(critical->finalAtt, expected * 1.3f, 1e-4f);

  hero->criticalChance = -1;
  const auto overTime = rules.NormalDamage(hero, rare, gun, true);
  EXPECT_NEAR(overTime->dotShowAttack, expected, 1e-4f);
  EXPECT_NEAR(overTime->finalAtt, expected / 30, 1e-5f);
  EXPECT_FALSE(rules.NormalDamage(hero, nullptr, gun, false));
}

TEST_F(Fight, PowerWeighsDamageAndDefence) {
  // 642.6 x (0.95 + 0.05 x 1.3) / 2 + 15350.58 x (783.6 + 15997.5) / 15997.5 / 50
  EXPECT_EQ(MemDragonMap::GetBattlePower(25), 648);
  const size_t before = world.ObjectCount();
  MemDragonMap::GetBattlePower(25, 1);
  EXPECT_EQ(world.ObjectCount(), before) << "leaves nothing behind";
}

TEST_F(Fight, LittleDragonsAndEnemiesHaveTheirOwnRows) {
  const auto little = table->CreateNewPlayerDragon(3, 0, 0, 1);
  EXPECT_FLOAT_EQ(little->basicDPS, 25.92f * 1.06f);
  EXPECT_EQ(little->cirticalDamage, 2);

  const auto stage = MemTableBase::CreateTable<MemStageChapter>("StageChapter");
  stage->StageNum = 9;  // the tenth: a boss stage
  const auto enemy = table->CreateNPCDragonEvent(1001, "", 3, 0, 0, nullptr);
  EXPECT_EQ(enemy->nowHp, 800);
  EXPECT_FLOAT_EQ(enemy->nowDPS, 13.8f * 1.8f);
  EXPECT_FLOAT_EQ(enemy->armor, 150 * 1.2f);
  EXPECT_EQ(enemy->GetCamp(), 2) << "the camp of the third map";
  const std::pair<int32_t, int32_t> levels[] = {{11, 11}, {12, 7}, {20, 15}, {21, 11}, {100, 55}};
  for (auto& [level, row] : levels) EXPECT_EQ(DragonFormula::GetNPCDragonFixLevel(level), row);
}

TEST_F(Fight, BuffsAddUpOnceAndStay) {
  using Buffs = MemBuffManager;
  const auto hero = table->CreateNewPlayerDragon(25, 0, 0, 1);
  const auto buff = [&](Buffs::EBuffMixType mix, const char* name, float value) {
    hero->buffManager->CreateNewBuffItem(25, Buffs::EBuffType::DPS, mix, name, value);
    return hero->basicDPS / 510;
  };
  EXPECT_FLOAT_EQ(buff(Buffs::EBuffMixType::Halo, "song", 0.1f), 1.36f);
  EXPECT_FLOAT_EQ(buff(Buffs::EBuffMixType::Halo, "song", 0.1f), 1.36f);
  EXPECT_FLOAT_EQ(buff(Buffs::EBuffMixType::Overlay, "drum", 0.1f), 1.46f);
  EXPECT_FLOAT_EQ(buff(Buffs::EBuffMixType::Replace, "drum", 0.3f), 1.66f);
  hero->ReLiveEvent();
  EXPECT_FLOAT_EQ(hero->basicDPS / 510, 1.66f);
  hero->buffManager->RemoveBuff({25, Buffs::EBuffMixType::Halo, Buffs::EBuffType::DPS, "song", 0.1f}, true);
  EXPECT_FLOAT_EQ(hero->basicDPS / 510, 1.56f);
}

TEST_F(Fight, AnUnknownDragonLeavesNothingBehind) {
  const auto tables = table->object().Parent();
  const size_t before = tables->ChildCount();
  EXPECT_ANY_THROW(table->CreateNewArenaDragon(999, 1, 3, 0, EBattleUnitCharacter::Player, -1));
  EXPECT_ANY_THROW(table->CreateNewNPCDragon(98765, "", 1, 0, 0, nullptr));
  EXPECT_ANY_THROW(ItemSystem::Instance().CreateItem(99999, 1));
  world.Tick();
  EXPECT_TRUE(table->playerDragonList.empty());
  EXPECT_EQ(tables->ChildCount(), before);
}

TEST_F(Fight, ABulletDiesOnce) {
  const auto bullet = MemTableBase::CreateTable<MemBullet>("MemBullet");
  bullet->AddListener(&ear, &Ear::OnEvent);
  bullet->maxHp = 5;
  bullet->AddHp(9);
  bullet->DamageEvent(5);
  bullet->DamageEvent(7);
  EXPECT_EQ(bullet->nowHp, 0);
  EXPECT_EQ(ear.heard, (std::vector{EEventType::UpdateHp, EEventType::DragonMapDead, EEventType::UpdateHp}));
}

TEST_F(Fight, HighStatsCountLess) {
  EXPECT_FLOAT_EQ(DragonFormula::GetFinalCriticalChance(0.3f), 0.3f);
  EXPECT_FLOAT_EQ(DragonFormula::GetFinalCriticalChance(1),
                  0.45f + 0.15f * (0.75f + 0.5f + 0.25f) + 0.1f * 0.2f);
  EXPECT_EQ(DragonFormula::GetFinalTypeDamage(-1), 0);
}

TEST_F(Fight, ADragonDiesOnceAndComesBack) {
  const auto hero = table->CreateNewPlayerDragon(25, 0, 0, 1);
  const auto enemy = table->CreateNPCDragonEvent(1001, "", 1, 0, 0, nullptr);
  const auto stage = MemTableBase::CreateTable<MemStageChapter>("StageChapter");
  table->AddListener(&ear, &Ear::OnEvent);
  hero->DamageEvent(99999);
  hero->DamageEvent(5);
  using enum EEventType;
  EXPECT_EQ(ear.heard, (std::vector{UpdateHp, DragonMapDead, UpdateHp}));
  stage->AddListener(&ear, &Ear::OnEvent);
  enemy->DamageEvent(99999);
  EXPECT_EQ(ear.heard[4], AddStageProgress);
  EXPECT_TRUE(table->npcDragonList.empty());

  table->OnGameStageEvent(NextStage, GEventArg(stage));
  EXPECT_EQ(hero->nowHp, hero->nowMaxHp);
  EXPECT_FALSE(hero->GetIsDead());
  EXPECT_EQ(scene.asked, "fire ");
}

TEST_F(Fight, TheTowerGivesBothSidesTheirAura) {
  auto& dragons = DragonSystem::Instance();
  dragons.sceneType = DragonSystem::DragonSceneType::BattleScene;
  dragons.playDragonHPAura = 0.25f;
  dragons.npcDragonDPSAura = 0.1f;
  ChallengeTowerData tower;
  tower.playerCfg = {{0, 25, 1, 3, -1}, {1, -1, 0, 0, -1}};
  tower.enemyCfg = {{2, 22, 1, 3, 30}};
  table->InitGameBattleDragons(tower);
  ASSERT_EQ(table->playerSupDragonList.size(), 1u);
  EXPECT_EQ(table->playerSupDragonList[0]->nowHp, 16142) << "12183 x 1.06 x 1.25 = 16142.475";
  EXPECT_FLOAT_EQ(table->npcDragonList[0]->nowDPS, 170 * 1.06f * 1.1f);
}

TEST_F(Fight, ATableOverridesTheBalanceValues) {
  const float perStar = DragonFormula::AddStarAddition;
  Install<Config::battle_define>(R"(
    records{id:1 def_key:"AddStarAddition" def_val:0.5} records{id:2 def_key:"Unknown" def_val:1}
    records{id:3 def_key:"BreakAddition" def_val:9} records{id:4 def_key:"AuraAddition2" def_val:[0.25,0.5]})");
  ExpectError("BreakAddition needs 3 values");
  DragonFormula::InitBattleDefene();
  EXPECT_FLOAT_EQ(table->CreateNewPlayerDragon(25, 0, 0, 1)->basicDPS, 510 * (1 + 0.06f + 0.5f));
  const auto [attack, health] = rules.teamBuff[1];
  EXPECT_EQ(std::pair(attack, health), std::pair(2500, 5000));

  DragonFormula::AddStarAddition = perStar;
  rules.Init();
  EXPECT_EQ(DragonFormula::AddStarAddition, 0.5f) << "the game's start reads the table";
  DragonFormula::AddStarAddition = perStar;  // it outlasts the world
}

TEST_F(Fight, DesignersMayTryCurves) {
  auto& curves = world.Root().AddChild("DesignerCtrl").Add<DragonFormulaCtrl>();
  EXPECT_EQ(DragonFormula::GetPlayerDragonBasicDPS(1, 3, 0), 510);
  EXPECT_FLOAT_EQ(DragonFormula::GetNPCHp(2, ENPCBodyType::Boss), 210);
  curves.debugMode = false;
  EXPECT_EQ(DragonFormula::GetNPCHp(1, ENPCBodyType::Boss), 400);
}

class Sender : public engine::Component, public WaveSender {
  COMPONENT(Sender)
 public:
  int retired = 0;
  void RemoveOneWave(engine::Ref<MemEnemyWave>) override { ++retired; }
};
FIELDS(Sender)

TEST_F(Fight, WavesReleaseTheirEnemiesInTime) {
  ExpectError("no record 98765");
  const auto wave = MemTableBase::CreateTable<MemEnemyWave>("Stage[1]_Wave[0]");
  const auto config = std::make_shared<const Config::stage_wave::Record>(
      Parse<Config::stage_wave::Record>("track_id:\"Top\" enemy_num:3 enemy_delay:2 end_point_id:[2,1]"));
  Sender& sender = world.Root().AddChild("sender").Add<Sender>();
  const auto isLast = [&](float time) {
    wave->tick(time);
    return std::exchange(sender.retired, 0) == 1;
  };
  sender.enemyID = 1001;
  wave->initData(config, &sender);
  scene.waitEndTrackNum = -3;
  EXPECT_FALSE(isLast(0));
  EXPECT_EQ(scene.waitEndTrackNum, 1);
  EXPECT_FALSE(isLast(2));
  EXPECT_EQ(table->npcDragonList.size(), 1u) << "only after more than two seconds";
  EXPECT_FALSE(isLast(0.5f));
  EXPECT_FALSE(isLast(1.9f)) << "time left over is not carried on";
  EXPECT_TRUE(isLast(0.2f));
  EXPECT_EQ(table->npcDragonList.size(), 3u);
  EXPECT_EQ(table->npcDragonList[0]->x, 3);
  EXPECT_EQ(scene.asked, "Top:2 Top:1 Top:1 ") << "a short list ends with its last point";

  sender.enemyID = 98765;
  wave->initData(config, &sender);
  wave->enemyIdx = 2;
  EXPECT_TRUE(isLast(3)) << "one that the tables don't know is left out";
  EXPECT_EQ(scene.waitEndTrackNum, 3);
}

TEST_F(Fight, AStageKnowsItsWavesAndItsKind) {
  Install<Config::early_map>("records{id:23 method:5}");
  Install<Config::stage_wave>(
      "records{id:1 wave_methon:5 enemy_num:3} records{id:2 wave_methon:11 enemy_num:4} "
      "records{id:3 wave_methon:5 enemy_num:2}");
  const auto stage = MemTableBase::CreateTable<MemStageChapter>("StageChapter");
  stage->InitSTData(1002, 22);
  EXPECT_EQ(stage->lastStageNum, -1);
  EXPECT_EQ(stage->stWaveData.size(), 2u);
  EXPECT_EQ(stage->totalEnemyCount, 5);
  for (int i = 0; i < 3; ++i) world.Tick(1);
  stage->result = Msg::Win;
  stage->NextStage();
  EXPECT_EQ(stage->stData->id(), 1003);
  EXPECT_EQ(stage->lastTime, 3);
  EXPECT_EQ(stage->lastResult, Msg::Win);
  EXPECT_EQ(stage->totalEnemyCount, 4);
  const std::pair<int32_t, int32_t> sets[] = {{24, 11}, {26, 4}, {30, 26}, {40, 3}};
  for (auto& [shown, set] : sets) EXPECT_EQ(MemStageChapter::getRandomMethon(shown), set) << shown;

  stage->StageNum = 28;
  EXPECT_TRUE(stage->IsLoopStage());
  EXPECT_FALSE(stage->IfShowChallengeBossBtn());
  stage->StageStepRes = Parse<Msg::StageChapterStepInfoResponse>("maxStageNum:28 playerMaxStageNum:28");
  EXPECT_TRUE(stage->IfShowChallengeBossBtn());
  for (int i = 0; i < 4; ++i) world.Tick(60);
  EXPECT_EQ(stage->stageRecordTime, 180);
}

}  // namespace VelGame
