// The tutorial's steps and gates, without a scene.
#include "client/tutorial/guide_system.h"
#include "engine/system/preferences.h"
#include "tests/support/rules.h"

namespace VelGame {

class Guide : public Rules {
 protected:
  GuideSystem& guide = GuideSystem::Instance();
  MemGuide& steps = *guide.memData;

  Guide() {
    // A lesson, a quest to hatch two eggs, another one to reach stage 4, and a last lesson.
    Install<Config::guide_step>(
        "records{id:1 guaid_type:1} records{id:2 guaid_param:[5,2] reward_item:[1,300]} "
        "records{id:3 guaid_param:[2,3] reward_item:[1,300]} records{id:9 guaid_type:1}");
    EnterPlayScene();
    Login();
    steps.AddListener(&ear, &Ear::OnEvent);
    table->AddListener(&steps, &MemGuide::OnGamePlayEvent);
  }
  std::vector<EEventType> Heard() { return std::exchange(ear.heard, {}); }
};

using E = EEventType;
using testing::ElementsAre;

TEST_F(Guide, LeadsFromLessonToQuestToReward) {
  Connect();
  steps.InitSTData(1, false);
  steps.FinishGuide();
  EXPECT_THAT(Heard(), ElementsAre(E::FinishGuideStep, E::BeginGuide));
  EXPECT_EQ(steps.nowGuideStepID, 2);

  table->SendEvent(E::HatchNewPlayerDragon);
  EXPECT_EQ(engine::Preferences::GetInt("MemGuideNowNum"), 1) << "it goes on from there tomorrow";
  table->SendEvent(E::HatchNewPlayerDragon);
  EXPECT_THAT(Heard(), ElementsAre(E::GuideUpdateNowNum, E::GuideUpdateNowNum, E::FinishGuideStep));
  EXPECT_EQ(steps.nowGuideStepID, 2) << "until the reward is claimed";
  EXPECT_EQ(steps.nowNum, 0);

  bool rewarded = false;
  steps.GetReward([&] { rewarded = true; });
  EXPECT_EQ(server.Told<Msg::GetGuideReward>().guidestepid(), 2);
  server.Send(Parse<Msg::GetGuideRewardResponse>("nextGuideStepID:3"));
  RunUntil([&] { return world.Tick(), rewarded; });
  EXPECT_THAT(Heard(), ElementsAre(E::GetGuideStepReward));
}

TEST_F(Guide, CountsOnlyStagesThatAreNotLost) {
  steps.InitSTData(3, false);
  const auto stage = MemTableBase::CreateTable<MemStageChapter>("StageChapter");
  stage->StageNum = 3;
  stage->result = Msg::Lost;
  steps.OnGameStageEvent(E::StageOver, GEventArg(stage));
  EXPECT_FALSE(steps.isGuideStepFish);
  stage->result = Msg::Win;
  steps.OnGameStageEvent(E::StageOver, GEventArg(stage));
  EXPECT_TRUE(steps.isGuideStepFish);
}

TEST_F(Guide, OpensItsGatesForGood) {
  ExpectError("no step 5");
  for (auto& [step, scroll, box] : {std::tuple(12, true, false), {13, false, false}, {14, false, true}}) {
    steps.InitSTData(step, false);
    EXPECT_EQ(guide.IsGuideMergeScroll(), scroll) << step;
    EXPECT_EQ(guide.IsCanShowSRBox(), box) << step;
  }
  steps.InitSTData(9, false);
  EXPECT_TRUE(guide.IsGuideStep());
  steps.FinishGuide();
  EXPECT_FALSE(guide.IsGuideStep());
  EXPECT_EQ(Heard().back(), E::AllGuideOver);
  steps.InitSTData(5, false);  // the server names a step that this table doesn't have
  steps.CheckGuideState();
  EXPECT_FALSE(steps.isGuideStepFish);
}

}  // namespace VelGame
