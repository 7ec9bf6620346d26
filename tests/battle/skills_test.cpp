// Active skills: when they cast, and what a cast does.
#include "client/battle/weapons/skill_controller.h"
#include "client/board/scene/dragon_map_controller.h"
#include "tests/battle/field.h"

namespace VelGame {
namespace {

// Casts active skills from a dragon built around a given configuration, and checks their timing,
// damage, halo and response to bad numbers. Caster splices two snippets into a model, has Player
// create a dragon from it and turns its fire on. The tests then let frames pass or call
// CreateNewSkill themselves, and read hit points, buffs or the cast objects that remain.
class Skills : public Field {
 protected:
  // A dragon whose damage per second is 2,400, and whose only weapon is this skill.
  Overlay Caster(const std::string& skill, const std::string& cast = R"("SkillCast_Character1_1": {})") {
    auto& model = Build(R"({ "active": false, "children": {
      "Model": { "template": "board/dragon/super", "DragonMapController": {
        "dragonUI": "@devtools/skills/overlay", "characterSkillController": "../Skill" } },
      "Skill": { "SkillController": { "skillCastObject": "../Cast", "skillCfg": { )" +
                        skill + R"( } } },
      "Cast": { "SkillCastController": { "skillCastCfg": { )" +
                        cast + " } } } } }");
    dragons->superDragonModels = {model.Child("Model")};
    const Overlay caster = Player(25, {540, 600});
    // The model serves this one dragon; cleared, it isn't there for a later Player call.
    dragons->superDragonModels.clear();
    caster->isOpenFire = false;
    caster->MemData->nowDPS = 2400;
    caster->MemData->criticalChance = -1;
    Frames(1);
    caster->SetFirePoint(true, false);
    return caster;
  }
  static size_t Casts(Overlay caster) {
    return caster->object().FindAllBelow<SkillCastController>(true).size();
  }
};

TEST_F(Skills, CastByTheirLoopWhileTheDragonFires) {
  // Each case pairs a skill with the seconds at which its casts appear. The second waits 2, casts
  // for 4 and waits 2 again: 2 and 8. The third has skillLv 2 and so uses the second entries, a
  // wait of 4 and a cast of 1: 4 and 9.
  const std::pair<std::string, std::vector<int>> cases[] = {
      {R"("SkillObject_Character5_2": { "skillType": "Circulation", "skillCDArr": [3], "skillDPSPercent": [1] })",
       {3, 6, 9, 12}},
      {R"("SkillObject_Character5_1": { "skillType": "Circulation", "skillCDArr": [2], "skillTime": [4], "skillDPSPercent": [1] })",
       {2, 8}},
      {R"("SkillObject_Character4_2": { "skillType": "Trigger", "skillMaxLv": 2, "skillLv": 2, "skillCD": [9, 4], "skillDuration": [9, 1] })",
       {4, 9}},
      {R"("SkillObject_Character6_2": { "skillCD": [1], "hpVal": [1] })", {}},
      {R"("SkillObject_Belief1_1": { "skillType": "Circulation", "skillVal": [1] })", {}}};
  for (const auto& [config, expected] : cases) {
    const auto caster = Caster(config);
    std::vector<int> seconds;
    engine::Ref<SkillCastController> last;
    for (int frame = 1; frame <= 16 * 30; ++frame) {
      Frames(1);
      // Fire stops at 9.5 seconds. The first skill, cast at 9, is already waiting, so 12 still
      // comes but 15 doesn't.
      if (frame == 285) caster->SetFirePoint(false, false);  // a wait that has begun still ends in a cast
      const auto cast = caster->characterSkillController->currSkillFreeObj;
      // Only a cast object that differs from the last one counts. Whole division forgives a few
      // late frames: frame 95 still gives 3.
      if (cast && std::exchange(last, cast) != cast) seconds.push_back(frame / 30);
    }
    EXPECT_EQ(seconds, expected) << config;
  }
}

TEST_F(Skills, OverlappingCastsEachDealAllTheirDamageAndGo) {
  const Dragon enemies[] = {Enemy({300, 1800}, 100'000)->MemData, Enemy({700, 1800}, 100'000)->MemData};
  const auto caster =
      Caster(R"("SkillObject_Character5_2": { "skillCDArr": [3], "skillDPSPercent": [0.5] })");
  const float camp =
      1 + DragonFormula::GetDragonTypeAdditional(caster->MemData->GetCamp(), enemies[0]->GetCamp());
  for (int cast = 0; cast < 2; ++cast) {
    caster->characterSkillController->CreateNewSkill();
    Frames(15);
  }
  Frames(20);
  // Before the camp factor this is 1,200, or 600 a cast, and each enemy must lose it in full, give
  // or take 8.
  for (const auto& enemy : enemies) EXPECT_NEAR(100'000 - enemy->nowHp, 2 * 2400 * 0.5 * 3 / 6 * camp, 8);
  EXPECT_EQ(Casts(caster), 0u);
}

TEST_F(Skills, AHaloIsGivenOnceToThoseWhoAreThere) {
  const auto halo = [](Overlay dragon) {
    return dragon->MemData->buffManager->GetBuffAddition(MemBuffManager::EBuffType::DPS);
  };
  const auto early = Player(32, {200, 600});
  const auto caster = Caster(
      R"("SkillObject_Belief1_1": { "skillType": "Permanent", "skillVal": [0.25] })",
      R"("SkillCast_Belief1_1": { "hasEffect": true, "particleEffect": "@devtools/skills/halo_effect" })");
  // Placed after the caster, this dragon gets nothing, while the early one has the halo.
  EXPECT_EQ(halo(Player(21, {800, 600})), 0);
  EXPECT_FALSE(early->characterSkillController);
  EXPECT_EQ(root->FindBelow("devtools/skills/halo_effect")->WorldPosition(), engine::Vec3(540, 1200, 0));
  caster->characterSkillController->CreateNewSkill();
  // The extra cast by hand must not stack: 0.25, not 0.5.
  EXPECT_EQ(halo(early), 0.25f);
  dragons->DelDragonMap(caster->MemData);
  Frames(2);
  EXPECT_FALSE(root->FindBelow("devtools/skills/halo_effect"));
}

TEST_F(Skills, FaultyNumbersAreLoggedAndHurtNobody) {
  ExpectError("skill configuration error");
  ExpectError("damageSplitCount must be");
  const Dragon enemy = Enemy({540, 1800}, 100)->MemData;
  const auto caster = Caster(R"("SkillObject_Character5_1": { "skillType": "Circulation", "skillLv": 4 })",
                             R"("SkillCast_Character1_1": { "damageSplitCount": 0 })");
  Frames(10);
  EXPECT_EQ(enemy->nowHp, 100);
  EXPECT_LE(Casts(caster), 1u);
}

}  // namespace
}  // namespace VelGame
