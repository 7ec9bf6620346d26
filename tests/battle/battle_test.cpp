// Fights: from the first shot to the last enemy.
#include "client/battle/scenes/movers.h"
#include "client/battle/scenes/npc_controller.h"
#include "client/battle/scenes/track_system.h"
#include "client/battle/ui/carmera_shock_controllr.h"
#include "client/battle/ui/dragon_blood_bar.h"
#include "client/battle/ui/ui_boss_warning.h"
#include "client/board/scene/dragon_map_controller.h"
#include "client/stages/stage_system.h"
#include "tests/battle/field.h"

namespace VelGame {

using engine::Vec2;
using E = EEventType;

TEST_F(Field, ADragonKillsAnEnemyInItsWay) {
  const auto dragon = Player(25, {540, 900});
  const Dragon enemy = Enemy({540, 1800}, 40)->MemData;
  // Listens from before the first shot, so that the whole order is known: damage comes first and
  // death last.
  enemy->AddListener(&ear, &Ear::OnEvent);
  Frames(10);
  EXPECT_TRUE(ear.heard.empty());  // nobody has told it to fire
  dragon->SetFirePoint(true, true);
  // Three seconds at 30 frames each; the loop ends early when the enemy has left the table.
  for (int i = 0; i < 90 && table->npcDragonList.size() > 0; ++i) Frames(1);
  ASSERT_FALSE(ear.heard.empty());
  EXPECT_EQ(E::UpdateHp, ear.heard.front());
  EXPECT_EQ(E::DragonMapDead, ear.heard.back());
}

// --- what one bullet does ---

// A fire point on its own, for a dragon whose damage per second is 3,000.
class Shots : public Field {
 protected:
  engine::Ref<FirePointController> firePoint;
  Overlay shooter = Player(1, {540, 600});

  // Below zero, so that no hit is critical and the damage can be reckoned exactly.
  Shots() { shooter->MemData->criticalChance = -1; }
  // Builds a fire point from pieces of JSON, places it at the dragon and lets it fire. It doesn't
  // remove the one before: a test that arms again must destroy that first, or both would shoot.
  void Arm(const std::string& fields) {
    shooter->MemData->nowDPS = 3000;
    // A test that brings its own bullet must name it first in its fields. Only then is the usual
    // dart left out, and the key doesn't appear twice.
    const bool namesBullet = fields.starts_with(R"("bulletObject")");
    const std::string bullet = namesBullet ? "" : R"("bulletObject": "@battle/weapons/dart_0", )";
    firePoint =
        Build(R"({ "FirePointController": { )" + bullet + fields + " } }").Find<FirePointController>();
    firePoint->object().SetWorldPosition(shooter->object().WorldPosition());
    firePoint->Init(shooter->MemData, shooter);
    firePoint->SetFireState(true, true);
  }
};

TEST_F(Shots, AreUsedUpOnceWhenTheyMeetTwoEnemiesAtOnce) {
  Arm(R"("bulletCfg": { "BulletMoveLineCfg": { "speed": 1000 } },
         "fireSchedule": { "NormalFireSchedule": { "fireCD": 100 } })");
  // Both stand at the same distance on either side of the line of fire, and the long pause allows
  // a single bullet. One enemy must keep all its health and the other lose some.
  const Dragon left = Enemy({520, 900}, 1000000)->MemData, right = Enemy({560, 900}, 1000000)->MemData;
  Frames(30);
  EXPECT_EQ(1000000, std::max(left->nowHp, right->nowHp));
  EXPECT_GT(1000000, std::min(left->nowHp, right->nowHp));
  // Had it gone back twice, one bullet would have to be in two places.
  EXPECT_NE(firePoint->GetFreeBullet(), firePoint->GetFreeBullet());
}

TEST_F(Shots, HitAsOftenAsTheirBehaviourSays) {
  struct {
    const char* flight;
    // From the nearest enemy to the farthest. The fourth bullet hurts nobody because it lives 0.4
    // seconds: at a speed of 1000 it gets from 600 to 1000, and the nearest enemy is at 1200.
    std::vector<bool> hurt;
  } const cases[] = {
      {R"({ "BulletMoveLineCfg": { "speed": 1000, "hitMaxCount": 2 } })", {true, true, false}},
      {R"({ "BulletMoveLineCfg": { "speed": 1000, "unDestructible": true } })", {true, true, true}},
      {R"({ "BulletMoveLineCfg": { "speed": 1000, "unDestructible": true, "hitMaxCount": 1 } })",
       {true, false, false}},
      {R"({ "BulletMoveLineCfg": { "speed": 1000, "liveMaxTime": 0.4 } })", {false, false, false}},
      {R"({ "BulletFollowCfg": { "speed": 1000, "startRotation": 60, "liveMaxTime": 4 } })",
       {true, false, false}},
      {R"({ "BulletChangeCfg": { "endScale": 36 } })", {true, false, false}},
  };
  for (auto& one : cases) {
    std::vector<Dragon> enemies;
    for (float y : {1200.f, 1500.f, 1800.f}) enemies.push_back(Enemy({540, y}, 1000000)->MemData);
    Arm(R"("fireSchedule": { "NormalFireSchedule": { "fireCD": 100 } }, "bulletCfg": )" +
        std::string(one.flight));
    // Four seconds, enough for a bullet to pass all three or to reach the end of its life. None
    // may be left in the air.
    Frames(120);
    std::vector<bool> hurt;
    for (auto& enemy : enemies) hurt.push_back(enemy->nowHp < enemy->nowMaxHp);
    EXPECT_EQ(one.hurt, hurt) << one.flight;
    EXPECT_TRUE(Flying().empty()) << one.flight;
    engine::Destroy(firePoint->object());
    // Enemies and fire point are taken away and a frame goes by, so the next case meets only its
    // own.
    for (auto& enemy : enemies) table->RemoveMemDataEvent(enemy);
    Frames(1);
  }
}

TEST_F(Shots, DamageOverTimeAddsUpToTheNumberShown) {
  Arm(R"("bulletObject": "@battle/weapons/light_column", "fireSchedule": { "RayFireSchedule": { "fireCD": 1 } })");
  const Dragon enemy = Enemy({540, 1800}, 1000000)->MemData;
  BulletSystem::Instance().ChangeDamageInfoShow(0);
  while (enemy->nowHp == enemy->nowMaxHp) Frames(1);
  // Counted from the first frame that hurts, so the time the light needs to arrive doesn't matter.
  // 30 frames are one second, and the dragon's damage per second is 3,000.
  const int64_t before = enemy->nowHp;
  Frames(30);
  EXPECT_EQ(3000, before - enemy->nowHp);
  EXPECT_EQ("3,000", *root->FindBelow<BulletDamageController>()->text->text);
  firePoint->SetFireState(true, true);  // told again while it shines
  Frames(3);
  // The second order to fire must not add another column, which would double the damage.
  EXPECT_EQ(1u, Flying().size());
  firePoint->SetFireState(false, false);
  Frames(1);
  EXPECT_TRUE(Flying().empty());  // the light goes out at once
}

TEST_F(Shots, OfARayHitAgainAndAgain) {
  Arm(R"("bulletObject": "@battle/weapons/dark_ray", "fireSchedule": { "RayFireSchedule": { "fireCD": 0.5 } })");
  const Dragon near = Enemy({540, 1200}, 1000000)->MemData, far = Enemy({540, 1800}, 1000000)->MemData;
  near->AddListener(&ear, &Ear::OnEvent);
  Frames(50);
  EXPECT_EQ(3u, ear.heard.size());
  EXPECT_EQ(far->nowMaxHp, far->nowHp);  // hidden behind the other
  // Kills the one in front, which opens the way to the one behind it.
  near->DamageEvent(near->nowHp);
  Frames(20);
  EXPECT_GT(far->nowMaxHp, far->nowHp);
}

TEST_F(Shots, OfALinkHitOnceAndShareTheirTarget) {
  std::vector<Dragon> enemies;
  for (float x : {200.f, 500.f, 800.f}) enemies.push_back(Enemy({x, 1500}, 1000000)->MemData);
  // All five aim at random, but at one shared target: five hits are heard, and a single enemy has
  // lost health.
  Arm(R"("bulletObject": "@battle/weapons/prism", "fireSchedule": { "HeapFireSchedule": { "bulletCount": 5, "fireCD": 100 } },
         "bulletCfg": { "BulletLinkCfg": { "randomAim": true, "aimConverge": true, "liveMaxTime": 1 } })");
  for (auto& enemy : enemies) enemy->AddListener(&ear, &Ear::OnEvent);
  Frames(20);
  EXPECT_EQ(5u, ear.heard.size());
  EXPECT_EQ(
      1, std::count_if(enemies.begin(), enemies.end(), [](auto& one) { return one->nowHp < one->nowMaxHp; }));
  // The links hit once and stay visible for their second of life: still there after 20 frames,
  // gone after 35.
  EXPECT_EQ(5u, Flying().size());
  Frames(15);
  EXPECT_TRUE(Flying().empty());
}

// --- when and where to ---

TEST_F(Shots, LeaveAsTheirScheduleSays) {
  // Awaited because of the last schedule, which has no bullets at all.
  ExpectError("never shoots");
  // The shots of the first seconds: when, and how many degrees to the left of straight ahead.
  const auto run = [&](const std::string& schedule, float seconds) {
    // With such a long life no bullet leaves the air during the run, so each shot can be found and
    // is noted once by its identity.
    Arm(R"("bulletCfg": { "BulletMoveLineCfg": { "liveMaxTime": 1000 } }, "fireSchedule": )" + schedule);
    std::set<uint64_t> known;
    std::string told;
    for (int frame = 0; frame < std::lround(seconds * 30); ++frame) {
      Frames(1);
      std::string angles;
      for (auto& bullet : Flying())
        if (known.insert(bullet.Identity()).second)
          angles += " " + engine::NumberText(bullet->Config().Rotation() - 90, "0.#");
      // Frame 6 of 30 a second is written as "0.2:", followed by the angles of all shots new in
      // that frame. In the first case a cycle takes 0.5 + 3 * 0.1 = 0.8 seconds, so the shots of
      // 0.2 come again at 1.0; the delay counts only once.
      if (!angles.empty()) told += engine::NumberText(float(frame) / 30, "0.0") + ":" + angles + ", ";
    }
    engine::Destroy(firePoint->object());
    Frames(1);
    return told;
  };
  struct {
    const char* schedule;
    float seconds;
    const char* shots;
  } const cases[] = {
      {R"({ "NormalFireSchedule": { "shootTimes": 3, "shootCd": 0.1, "fireDelay": 0.2 } })", 1.3f,
       "0.2: 0, 0.3: 0, 0.4: 0, 1.0: 0, 1.1: 0, 1.2: 0, "},
      {R"({ "OnOffFireSchedule": { "shootTimes": 3, "returnStep": true, "fireCD": 0.3 } })", 1,
       "0.0: 0, 0.1: 4 -4, 0.2: 8 -8, 0.3: 8 -8, 0.4: 4 -4, 0.5: 0, 0.9: 0, "},
      {R"({ "OnOffFireSchedule": { "shootTimes": 2, "rmSingleBullet": true } })", 0.5f,
       "0.0: 2 -2, 0.1: 6 -6, "},
      {R"({ "SwingFireSchedule": {} })", 1.5f,
       "0.0: 0, 0.1: 10, 0.2: 20, 0.3: 30, 0.4: 40, 0.5: 30, 0.6: 20, 0.7: 10, 0.8: 0, 0.9: -10, 1.0: -20, "
       "1.1: -30, 1.2: -40, "},
      {R"({ "HeapFireSchedule": { "heapFireScheduleType": "FireCircle", "bulletCount": 4 } })", 0.6f,
       "0.0: -135 -45 45 135, 0.5: -135 -45 45 135, "},
      {R"({ "HeapFireSchedule": { "heapFireScheduleType": "FireArc", "bulletCount": 3, "intervalRotation": 15 } })",
       0.2f, "0.0: -15 0 15, "},
      {R"({ "FormantionFireSchedule": { "bulletCount": 2, "pointCfg": [[0, 0], [9, 9]], "angleCfg": [5, -7] } })",
       0.2f, "0.0: 5 -7, "},
      {R"({ "CustomFireSchedule1": { "shootTimes": 2 } })", 0.7f, "0.0: -6 6 0, 0.1: -6 6 0, "},
      {R"({ "RayFireSchedule": {} })", 2, "0.0: 0, "},
      {R"({ "NormalFireSchedule": { "fireCD": 0 } })", 0.1f,
       "0.0: 0, 0.0: 0, 0.1: 0, "},  // one a frame at most
      {R"({ "HeapFireSchedule": { "bulletCount": 0 } })", 0.5f, ""},
  };
  for (auto& one : cases) EXPECT_EQ(one.shots, run(one.schedule, one.seconds)) << one.schedule;
}

TEST_F(Shots, OfACycleAreSpreadOverTheWholeRange) {
  Arm(R"("bulletCfg": { "BulletMoveLineCfg": { "liveMaxTime": 0.1 } }, "fireSchedule": { "HeapFireSchedule": {
         "bulletCount": 4, "randomMin": 0, "randomMax": 40, "uniformRandom": true, "fireCD": 0.5 } })");
  // Every cycle takes 15 frames, half a second. The bullets live 0.1 seconds, so those of the last
  // cycle are gone before the next four are looked at.
  for (int cycle = 0; cycle < 20; ++cycle) {
    std::set<int> quarters;
    Frames(1);
    // The range of 40 degrees has four quarters of ten, and each of the four bullets must fall
    // into another one: an angle of 27 is in quarter 2.
    for (auto& bullet : Flying()) quarters.insert(int(bullet->Config().Rotation() - 90) / 10);
    EXPECT_EQ((std::set{0, 1, 2, 3}), quarters);
    Frames(14);
  }
}

TEST_F(Shots, LookForAnEnemyInFront) {
  // Gives the angle of the first shot, or -1000 if none leaves within two seconds. Enemy and fire
  // point are removed afterwards, so that the calls don't disturb each other.
  const auto shotAt = [&](std::optional<Vec2> enemy) {
    const Dragon target = enemy ? Enemy(*enemy, 1000000)->MemData : nullptr;
    Frames(1);
    Arm(R"("fireSchedule": { "FanShapedSchedule": {} }, "bulletCfg": { "BulletMoveLineCfg": {} })");
    float angle = -1000;
    for (int i = 0; i < 60 && angle == -1000; ++i) {
      Frames(1);
      for (auto& bullet : Flying()) angle = bullet->Config().Rotation() - 90;
    }
    engine::Destroy(firePoint->object());
    if (target) table->RemoveMemDataEvent(target);
    Frames(1);
    return angle;
  };
  EXPECT_EQ(0, shotAt(Vec2(540, 1600)));   // ahead
  // The enemy stands 220 aside and 1000 ahead, about 12 degrees. The look at 10 degrees finds it,
  // and that is where the shot goes.
  EXPECT_EQ(10, shotAt(Vec2(320, 1600)));  // found by a look aside
  // About 77 degrees aside, more than the dragon turns, so it fires at its limit of 45. Positive
  // angles are to the left.
  EXPECT_EQ(45, shotAt(Vec2(100, 700)));   // too far aside: towards that side
  EXPECT_EQ(-45, shotAt(Vec2(1000, 700)));
  EXPECT_EQ(-1000, shotAt({}));  // nobody there
}

TEST_F(Shots, CarryTheDamageOfTheirPause) {
  ExpectError("never shoots");
  struct {
    const char* schedule;
    // One cycle divided by its bullets. The first case takes 0.5 + 3 * 0.1 = 0.8 seconds for 3
    // shots; the heap takes 0.5 + 2 * 0.25 = 1 second for 2 * 5 bullets, which is 0.1 each.
    // Without any shots it is 0, not a division by zero.
    float seconds;  // of the dragon's damage, in one bullet
  } const cases[] = {
      {R"({ "NormalFireSchedule": { "shootTimes": 3, "shootCd": 0.1 } })", 0.8f / 3},
      {R"({ "OnOffFireSchedule": { "returnStep": true } })", (0.5f + 1.6f) / 16 / 2},
      {R"({ "SwingFireSchedule": {} })", (0.5f + 1.3f) / 13},
      {R"({ "HeapFireSchedule": { "shootTimes": 2, "shootCd": 0.25, "bulletCount": 5 } })", 0.1f},
      {R"({ "CustomFireSchedule1": {} })", (0.5f + 1.6f) / 16 / 3},
      {R"({ "RayFireSchedule": { "fireCD": 0.4 } })", 0.4f},
      {R"({ "HeapFireSchedule": { "shootTimes": 0 } })", 0},
  };
  for (auto& one : cases) {
    // The fixed share of 1 takes the place of the 0.5, which therefore appears in none of the
    // expected numbers.
    Arm(R"("dpsPercent": 0.5, "dpsPercentFix": 1, "fireSchedule": )" + std::string(one.schedule));
    EXPECT_FLOAT_EQ(one.seconds, firePoint->fireSchedule->GetDPSPercent()) << one.schedule;
  }
}

TEST_F(Shots, OfLittleDragonsComeFasterWhileThePlayerTaps) {
  const auto count = [&](float bonus) {
    BulletSystem::Instance().SetDragonBullsetSpeedScale(bonus);
    Arm(R"("bulletCfg": { "BulletMoveLineCfg": { "liveMaxTime": 1000 } }, "fireSchedule": { "NormalFireSchedule": {} })");
    Frames(60);
    const size_t shots = Flying().size();
    engine::Destroy(firePoint->object());
    Frames(1);
    return shots;
  };
  // In two seconds, one shot every half second makes 4. A bonus of 1 doubles the pace.
  EXPECT_EQ(4u, count(0));
  EXPECT_EQ(8u, count(1));
  EXPECT_EQ(4u, count(-1));  // a table without the bonus' figures must not stop them
  // The system outlives the test, and a bonus left in it would change the shots of others.
  BulletSystem::Instance().SetDragonBullsetSpeedScale(0);
}

TEST_F(Shots, MayShootAgainOnTheirWayAndAtTheirEnd) {
  const auto fire = [&](const std::string& carried, int frames = 29) {
    // The carrying bullet flies for 15 frames and the next one leaves after 30, so 29 frames show
    // what a single flight has left behind.
    auto& overlay = shooter->object();
    const engine::Document document("carried.json", R"({ "active": false, "BulletFirePointController": {
        "bulletObject": "@battle/weapons/dart_1", "bulletCfg": { "BulletMoveLineCfg": { "liveMaxTime": 1000 } }, )" +
                                                        carried + "} }");
    std::vector<std::string> errors;
    // The number bound in the fields below, bindFirePointId 0, is a place in this list.
    shooter->bulletFirePointList = {
        BuildObjects(document, overlay, errors).Find<BulletFirePointController>()};
    EXPECT_THAT(errors, testing::IsEmpty());
    // The bullet keeps 0.6 of the damage, and 0.4 is left for what it fires on its way.
    Arm(R"("bindFirePointId": 0, "bulletSplitDpsPercent": 0.6, "fireSchedule": { "NormalFireSchedule": { "fireCD": 1 } },
           "bulletCfg": { "BulletMoveLineCfg": { "speed": 600, "liveMaxTime": 0.5 } })");
    Frames(frames);
    std::vector<int> places;
    float share = 0;
    for (auto& bullet : Flying()) {
      places.push_back(int(bullet->object().WorldPosition().y) - 600);
      share = bullet->FirePoint()->fireSchedule->GetDPSPercent();
    }
    engine::Destroy(firePoint->object());
    Frames(1);
    return std::pair(places, share);
  };
  const auto end =
      fire(R"("startType": "StartInTheEnd", "fireSchedule": { "HeapFireSchedule": { "bulletCount": 2 } })");
  // 600 a second for 14 frames are 280. The carried bullets stay where they were fired, so their
  // places tell when that was.
  EXPECT_THAT(end.first, testing::ElementsAre(280, 280));
  EXPECT_FLOAT_EQ(0.4f / 2, end.second);
  const auto way = fire(R"("fireSchedule": { "NormalFireSchedule": { "fireCD": 0.2 } })");
  // Every 0.2 seconds the bullet is 120 farther on. A flight lasts 0.5 seconds, so each of these
  // shots gets 0.2 / 0.5 of the share of 0.4.
  EXPECT_THAT(way.first, testing::ElementsAre(0, 120, 240));
  EXPECT_FLOAT_EQ(0.4f * 0.2f / 0.5f, way.second);
  // No flight is as long as the delay: not the first, nor the next one of the same bullet.
  EXPECT_THAT(fire(R"("fireSchedule": { "NormalFireSchedule": { "fireDelay": 0.7 } })", 59).first,
              testing::IsEmpty());
}

TEST_F(Shots, SwingWithTheirFirePoint) {
  Arm(R"("fireSchedule": { "NormalFireSchedule": {} })");
  firePoint->object().Add<FirePointRotationController>();
  // One swing to both sides and back takes two seconds, looked at every half second. The angle
  // that is set is added to the swing and doesn't replace it.
  for (const float angle : {30.f, 0.f, -30.f, 0.f, 30.f}) {
    Frames(15);
    firePoint->SetFireAngle(5);
    EXPECT_NEAR(5 + angle, firePoint->fireAngle, 1) << angle;
  }
}

TEST_F(Shots, ShowNumbersAsThePlayerWishes) {
  const auto numbers = [&](int32_t mode, int32_t dragon) {
    BulletSystem::Instance().ChangeDamageInfoShow(mode);
    const auto from = Player(dragon, {540, 600}), to = Enemy({540, 900}, 1000);
    // The hit is reported directly, without a bullet. Fractions are rounded up: 1234.2 is shown as
    // 1,235.
    BulletSystem::Instance().AddHitEfffect({}, nullptr, *from->MemData, to->MemData, {.finalAtt = 1234.2f});
    std::string shown;
    for (auto& number : root->FindAllBelow<BulletDamageController>()) shown += *number->text->text;
    // Long enough for the number to vanish, so the next call finds only its own.
    Frames(45);
    EXPECT_FALSE(root->FindBelow<BulletDamageController>());  // gone after a while
    return shown;
  };
  constexpr int32_t little = 1, super = 25;
  // Mode 0 shows every number, 1 only those of super dragons, 2 none.
  EXPECT_EQ("1,235", numbers(0, little));
  EXPECT_EQ("", numbers(1, little));
  EXPECT_EQ("1,235", numbers(1, super));
  EXPECT_EQ("", numbers(2, super));
}

TEST_F(Shots, OfAVolleyShowTheirNumbersApartAndBesideTheFace) {
  const auto from = Player(25, {540, 600}), to = Enemy({540, 1800}, 1000);
  for (int hit = 0; hit < 6; ++hit)
    BulletSystem::Instance().AddHitEfffect({}, nullptr, *from->MemData, to->MemData, {.finalAtt = 1234});
  Frames(20);
  std::vector<Vec2> seen;
  for (auto& number : root->FindAllBelow<BulletDamageController>()) {
    const Vec2 place = number->text->object().WorldPosition();
    // The enemy's middle is at 540, and no number may cover it.
    EXPECT_GT(std::abs(place.x - 540), 90);
    for (const Vec2 other : seen)
      EXPECT_TRUE(std::abs(place.x - other.x) > 70 || std::abs(place.y - other.y) > 26);
    seen.push_back(place);
  }
  EXPECT_EQ(6u, seen.size());
}

// --- enemies ---

class Raid : public Field {
 protected:
  StageSystem& stages = StageSystem::Instance();
  NPCController* waves = nullptr;

  // Enemies come as in the play scene.
  void Begin(int32_t stageNum) {
    // The chapter follows from the last digit of the stage: stage 119 belongs to chapter 1009.
    stages.InitST(1000 + stageNum % 10, stageNum);
    table->AddListener(&stages, &StageSystem::OnGamePlayEvent);
    waves = &root->Child("Root")->Add<NPCController>();
    // The stages must know the controller that brings the waves before the first frame runs.
    stages.npcController = waves;
    Player(25, {540, 600});
  }
  // Returns at once if an enemy is already there. To see new ones come, a test must first remove
  // the old.
  bool ComeWithin(float seconds) {
    while (seconds > 0 && table->npcDragonList.empty()) {
      Frames(1);
      seconds -= engine::World::stepLength;
    }
    return !table->npcDragonList.empty();
  }
  // Takes away those that have reached their place.
  void KillArrived() {
    // Goes through a copy, because a death takes the enemy out of the table's own list during the
    // loop. Those still flying in are spared.
    for (auto& enemy : MemGamePlay::DragonList(table->npcDragonList))
      if (const auto map = dragons->GetDragonMap(enemy))
        if (map->object().Find<NPCMoveController>()->HasArrived()) enemy->DamageEvent(enemy->nowHp);
  }
};

TEST_F(Raid, ComesInWavesUntilTheStageIsWon) {
  Begin(0);
  const int32_t all = stages.memData->totalEnemyCount;
  ASSERT_EQ(3u, stages.memData->stWaveData.size());
  int32_t came = 0;
  table->AddListener(&ear, &Ear::OnEvent);
  // At most a minute. The stage number moves on when the last wave is beaten, and that ends the
  // loop.
  for (int i = 0; i < 30 * 60 && stages.memData->StageNum == 0; ++i) {
    KillArrived();
    Frames(1);
  }
  for (auto type : ear.heard) came += type == E::CreateNewNPCDragon;
  // Every enemy that the stage announces must come once, none missing and none twice.
  EXPECT_EQ(all, came);
  EXPECT_EQ(1, stages.memData->StageNum);
  EXPECT_EQ(0, dragons->waitEndTrackNum);
  EXPECT_TRUE(ComeWithin(3));  // the next stage's
}

TEST_F(Raid, ComesAgainWhenAStageWasLostInItsFirstWave) {
  Begin(0);
  ASSERT_TRUE(ComeWithin(3));
  // Taken off the table instead of killed, so the wave isn't won. The jump to the same stage must
  // still start its waves from the beginning.
  for (auto& enemy : MemGamePlay::DragonList(table->npcDragonList)) table->RemoveMemDataEvent(enemy);
  stages.JumpToStageChapterEvent({}, 0);
  EXPECT_TRUE(ComeWithin(3));
}

TEST_F(Raid, WaitsForItsBossToBeAnnounced) {
  Begin(8);
  ASSERT_TRUE(ComeWithin(3));
  for (auto& enemy : MemGamePlay::DragonList(table->npcDragonList)) table->RemoveMemDataEvent(enemy);
  stages.memData->SendEvent(E::CleanNPCWave);
  EXPECT_FALSE(ComeWithin(20));
  // Stage 9, the tenth, has a boss: until the end of the warning is reported, nobody may come,
  // however long it takes.
  stages.JumpToStageChapterEvent({}, 9);
  EXPECT_FALSE(ComeWithin(20));
  stages.memData->SendEvent(E::StageBossWarningEnd, stages.memData);
  stages.StopStage();  // a quick battle begins before he is there, and leads to another boss
  stages.JumpToStageChapterEvent({}, 19);
  stages.BeginStage();
  // The warning that ended before belonged to the boss of stage 9. It must not count for this one,
  // which needs its own.
  EXPECT_FALSE(ComeWithin(20));
  stages.memData->SendEvent(E::StageBossWarningEnd, stages.memData);
  EXPECT_TRUE(ComeWithin(3));
}

TEST_F(Raid, BringsOtherEnemiesAsThePlayerAdvances) {
  Begin(119);
  const auto records = CfgMgr::GetTable<Config::stage_wave>();
  const std::pair<int32_t, int32_t> cases[] = {{1, 1018}, {7, 1014}, {2, 1016}, {11, 1001}};
  for (auto [type, enemy] : cases) {
    // Puts the first wave of the wanted type in place of the stage's own waves, starts at wave 0
    // and reports the warning as over, since this is a boss stage.
    stages.memData->stWaveData.clear();
    for (auto& wave : records->records())
      if (wave.enemy_type() == type && stages.memData->stWaveData.empty())
        stages.memData->stWaveData.emplace_back(records, &wave);
    stages.memData->waveIdx = 0;
    stages.memData->SendEvent(E::StageBossWarningEnd, stages.memData);
    ASSERT_TRUE(ComeWithin(20)) << type;
    EXPECT_EQ(enemy, table->npcDragonList[0]->stData->id()) << type;
    for (auto& one : MemGamePlay::DragonList(table->npcDragonList)) table->RemoveMemDataEvent(one);
  }
}

TEST(Track, RunsItsRoundsAndEndsAtAPlaceOfItsOwn) {
  TrackCfg cfg;
  // One round goes from 0 to 1 in half a second, so steps of 0.25 give 0, 0.5 and 1, and two
  // rounds give that twice.
  cfg.mainTrack = {{{{0, 0}, {1, 0}}, 0.5f}};
  cfg.trackCycle = 2;
  cfg.pointQueue = {{0.2f, 0.8f, 0.5f}, {0.4f, 0.6f, 0}};
  TrackEngine engine(std::make_shared<TrackCfg>(cfg));
  // Places are counted from one, so this is the first of the queue. The way there takes 0.5
  // seconds, and its middle lies between (1, 0) and (0.2, 0.8), at (0.6, 0.4).
  engine.SetEndPointInfo(1);
  std::string told;
  int arrivals = 0;
  // Nine of the twelve calls give a step. After the arrival there are no more, and the arrival is
  // told once.
  for (int i = 0; i < 12; ++i)
    if (const auto step = engine.UpdatePosition(0.25f)) {
      told += engine::Format("{0} {1}, ", step->pos.x, step->pos.y);
      arrivals += step->trackFinish;
    }
  EXPECT_EQ("0 0, 0.5 0, 1 0, 0 0, 0.5 0, 1 0, 1 0, 0.6 0.4, 0.2 0.8, ", told);
  EXPECT_EQ(1, arrivals);
}

TEST_F(Raid, FliesStraightInWhenItsPathIsMissing) {
  ExpectError("its enemies fly straight in");
  ExpectError("Refused the resource name");
  // One path doesn't exist, and the name of the other is refused. Either way there must be a track
  // that ends, or the wave would never be complete.
  for (const char* name : {"NoSuchPath", "../../secret"}) {
    engine::Vec2 start;
    const auto track = TrackSystem::Instance().StartTrack(name, 99, start);
    std::optional<TrackEngine::Step> last;
    while (const auto step = track->UpdatePosition(0.1f)) last = step;
    EXPECT_TRUE(last->trackFinish);
    EXPECT_GT(last->pos.y, 0.5f);
  }
}

TEST_F(Field, ATailFollowsAtALength) {
  engine::Object &head = world.Root().AddChild("head"), &tail = world.Root().AddChild("tail");
  head.Add<SnakeMoveController>().tailObject = &tail;
  head.Add<MoveController>().moveSpeed = {3000, 0, 0};
  // In two seconds the head gets 6000 ahead. The tail must still be at its own distance, however
  // fast the head moves.
  Frames(60);
  EXPECT_NEAR(149, head.WorldPosition().x - tail.WorldPosition().x, 0.1f);
}

// --- what is seen of a fight ---

TEST_F(Field, ABarShowsWhoWasHurt) {
  // Set before the dragons are made, as they get their bars from it.
  dragons->dragonBloodBar = engine::Template("battle/blood_bar");
  const auto ours = Player(25, {540, 600}), enemy = Enemy({540, 1800}, 1000);
  const auto barOf = [](Overlay overlay) { return overlay->object().FindBelow<DragonBloodBar>(true); };
  const auto isShown = [&](Overlay overlay) { return barOf(overlay)->bloodObj->IsActive(); };
  Frames(1);
  EXPECT_FALSE(isShown(ours) || isShown(enemy));
  ours->MemData->DamageEvent(1);
  enemy->MemData->DamageEvent(250);
  const auto trail = barOf(enemy)->damageBar->object().Find<engine::Image>();
  Frames(6);
  // 250 of 1000 are gone. The bar itself falls within these six frames, while the lighter one
  // behind it waits and follows later.
  EXPECT_FLOAT_EQ(0.75f, *barOf(enemy)->ImgBlood->fill);
  EXPECT_FLOAT_EQ(1, *trail->fill);  // what the hit took stays for a moment
  ours->MemData->DamageEvent(1);     // doesn't keep it longer
  Frames(12);
  EXPECT_FLOAT_EQ(0.75f, *trail->fill);
  EXPECT_TRUE(isShown(ours));
  Frames(14);
  // The player's bar was hurt last, 26 frames ago, and is hidden again. The enemy's was hurt
  // earlier and stays.
  EXPECT_FALSE(isShown(ours));
  EXPECT_TRUE(isShown(enemy));
}

TEST_F(Field, ABossIsAnnouncedForFourSeconds) {
  StageSystem::Instance().InitST(1009, 9);
  const auto stage = StageSystem::Instance().memData;
  stage->AddListener(&ear, &Ear::OnEvent);
  const auto banner = engine::Create("battle/boss_warning", *root->Follow("Canvas"))->Find<UIBossWarning>();
  banner->object().Hide();
  banner->Open(stage);
  Frames(60);
  banner->Open(stage);  // it is there already
  // 115 frames in all, just short of the 120 that make four seconds.
  Frames(55);
  EXPECT_TRUE(ear.heard.empty());
  EXPECT_TRUE(banner->object().IsActive());
  Frames(120);
  // Opened twice, but the end may be reported only once, or the boss would be let in twice.
  EXPECT_EQ(std::vector{E::StageBossWarningEnd}, ear.heard);
  EXPECT_FALSE(banner->object().IsActive());
}

TEST_F(Field, ABossBarFollowsItsBossUntilHeOrTheStageEnds) {
  StageSystem::Instance().InitST(1009, 9);
  const auto stage = StageSystem::Instance().memData;
  auto& bar =
      *engine::Create("battle/boss_bar", *root->Follow("Canvas"))->Find<UIBossBloodProgressbarController>();
  // The bar is made of two halves that must always be filled alike.
  const auto halves = [&] { return Vec2(*bar.mProgressBarLeft->fill, *bar.mProgressBarRight->fill); };
  const auto boss = Enemy({540, 1800}, 1000)->MemData;
  bar.SetCurrBoss(boss);
  boss->DamageEvent(250);
  Frames(9);
  EXPECT_EQ(Vec2(0.75f), halves());
  boss->DamageEvent(750);
  // Hidden with the death itself, before another frame runs.
  EXPECT_FALSE(bar.object().IsActive());

  bar.SetCurrBoss(Enemy({540, 1800}, 1000)->MemData);
  EXPECT_TRUE(bar.object().IsActive());
  // A new boss starts with a full bar, without anything left from the one before.
  EXPECT_EQ(Vec2(1), halves());
  stage->SendEvent(E::StageOver, stage);
  EXPECT_FALSE(bar.object().IsActive());
}

TEST_F(Field, AShakeEndsWhereItBegan) {
  auto& rig = *root->Child("Camera");
  auto& shock = rig.AddChild("lens").Add<CarmeraShockControllr>();
  shock.cameraRoot = root->Child("DragonMapRoot");
  // This shake has no end of its own, so only another one can stop it.
  shock.ReturnBackShockLoop();
  Frames(40);
  EXPECT_NE(engine::Vec3(0), shock.cameraRoot->WorldPosition());
  shock.Shock();  // takes the place of the endless one
  Frames(40);
  // Exactly zero, not nearly: a small remainder would add up from shake to shake and move the
  // picture away.
  EXPECT_EQ(engine::Vec3(0), shock.cameraRoot->WorldPosition());
}

}  // namespace VelGame
