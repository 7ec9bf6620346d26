// How stages end and what comes next: with the rules, without a scene, against a server that does as it is
// told.
#include "client/battle/scenes/npc_controller.h"
#include "client/stages/stage_system.h"
#include "tests/support/rules.h"

namespace VelGame {

class Stages : public Rules {
 protected:
  StageSystem& stages = StageSystem::Instance();

  Stages() {
    EnterPlayScene();
    Login();
    table->AddListener(&stages, &StageSystem::OnGamePlayEvent);
    Connect();
  }
  // One dragon against one enemy in the last wave of a stage.
  void Fight(int32_t stageNum, const std::string& step) {
    stages.InitData(1000 + stageNum % 10, stageNum, Parse<Msg::StageChapterStepInfoResponse>(step));
    stages.memData->AddListener(&ear, &Ear::OnEvent);
    stages.memData->waveIdx = int32_t(stages.memData->stWaveData.size()) - 1;
    Line();
  }
  void Line() {
    table->playerDragonList.clear();
    table->npcDragonList.clear();
    ours = table->CreateNewPlayerDragon(1, 0, 0, 0);
    enemy = table->CreateNPCDragonEvent(1001, "", 0, 0, 0, nullptr);
  }
  void Kill(Dragon dragon) { dragon->DamageEvent(dragon->nowHp); }
  void Pass(float seconds) {
    for (; seconds > 0; seconds -= 0.5f) Frame(0.5f);
  }
  // The step that the client asks for next, by its first stage; it gets it with these values.
  int32_t ServeStep(const std::string& values = "") {
    const auto asked = server.Told<Msg::StageChapterStepInfo>();
    auto reply = Parse<Msg::StageChapterStepInfoResponse>(values);
    reply.set_stageid(asked.stageid());
    reply.set_beginstagenum(asked.beginstagenum());
    reply.set_endstagenum(asked.endstagenum());
    server.Send(reply);
    return asked.beginstagenum();
  }
  std::vector<EEventType> Heard() {  // since the last time; enemies' deaths are left out
    std::erase(ear.heard, EEventType::AddStageProgress);
    return std::exchange(ear.heard, {});
  }
  void WaitFor(EEventType type) {
    RunUntil([&] {
      Frame(0);  // a routine goes on with the reply
      return !ear.heard.empty() && ear.heard.back() == type;
    });
  }

  Dragon ours, enemy;
};

using E = EEventType;
using testing::ElementsAre;

TEST_F(Stages, AWinLeadsOn) {
  Fight(4, "endStageNum:9 maxStageNum:9 playerMaxStageNum:9");
  Kill(enemy);
  EXPECT_THAT(Heard(), ElementsAre(E::StageOver));
  Pass(3);
  EXPECT_THAT(Heard(), ElementsAre(E::NextStage));
  EXPECT_EQ(stages.memData->StageNum, 5);
  EXPECT_EQ(stages.memData->lastResult, Msg::Win);
  EXPECT_EQ(stages.memData->result, Msg::Run);
  EXPECT_FALSE(server.HasMore()) << "the step is at hand, and this stage is no record";
}

TEST_F(Stages, TheTenthStageEndsItsStep) {
  Fight(9, "endStageNum:9 maxStageNum:8 playerMaxStageNum:8");
  Kill(enemy);
  Pass(3);
  EXPECT_EQ(stages.memData->StageNum, 9) << "waits for the next step";
  EXPECT_EQ(ServeStep("maxStageNum:9 playerMaxStageNum:9"), 10);
  WaitFor(E::NextStage);
  EXPECT_EQ(stages.memData->StageNum, 10);
  EXPECT_EQ(stages.mapMaxStageNum[0], 9);
  EXPECT_EQ(server.Told<Msg::LevelDataCheck>().level(), 9);
}

TEST_F(Stages, ALossLeadsBack) {
  for (auto& [from, to] : {std::pair(25, 24), {10, 9}, {0, 0}}) {
    Fight(from, "endStageNum:99 maxStageNum:30 playerMaxStageNum:30");
    Kill(ours);
    Pass(4);
    EXPECT_EQ(ServeStep(), to / 10 * 10);
    WaitFor(E::GoBackFiveStage);
    EXPECT_EQ(stages.memData->StageNum, to);
    EXPECT_TRUE(table->npcDragonList.empty());
    Heard();
  }
}

TEST_F(Stages, WhoFallsWithTheLastEnemyHasLost) {
  Fight(4, "endStageNum:9");
  ours->foreverDead = true;
  Kill(enemy);
  EXPECT_EQ(stages.memData->result, Msg::Lost);
}

TEST_F(Stages, BeforeTheLastWaveTheNextOneComesAtOnce) {
  Fight(4, "endStageNum:9");
  stages.memData->waveIdx = 0;
  Kill(enemy);
  EXPECT_THAT(Heard(), ElementsAre(E::NextWaveGroup));
  EXPECT_EQ(stages.memData->result, Msg::Run);
}

TEST_F(Stages, TheNinthStageRepeatsUntilTheBossIsChallenged) {
  stages.mapMaxStageNum[0] = 7;
  Fight(8, "endStageNum:9 maxStageNum:7 playerMaxStageNum:7");
  Kill(enemy);
  EXPECT_THAT(Heard(), ElementsAre(E::StageOver, E::LoopUpdateStage));
  EXPECT_EQ(stages.mapMaxStageNum[0], 8);
  Pass(3);
  ServeStep("maxStageNum:8 playerMaxStageNum:8");
  WaitFor(E::LoopNowStage);
  EXPECT_EQ(stages.memData->StageNum, 8);

  // The challenge comes while the won stage waits for its reply, which then moves nobody.
  Line();
  stages.memData->waveIdx = 99;
  Kill(enemy);
  Pass(3);
  Heard();
  stages.ChallengeBoss();
  EXPECT_THAT(Heard(), ElementsAre(E::CleanNPCWave, E::StageOver, E::NextStage));
  EXPECT_TRUE(stages.memData->IsBoss());
  ServeStep("maxStageNum:20");
  Pass(1);
  EXPECT_EQ(stages.memData->StageNum, 9);
  EXPECT_TRUE(Heard().empty());
}

TEST_F(Stages, TimeRunsOutOnTheBoardOnly) {
  NPCController::playNPCWave = true;  // as after the entry of the play scene
  Fight(4, "endStageNum:9");
  Pass(175);
  EXPECT_EQ(Heard().front(), E::StageTimeWarning);
  SceneHooks::board = nullptr;  // off to the arena
  Pass(60);
  EXPECT_EQ(stages.memData->result, Msg::Run);
  SceneHooks::board = &scene;
  Pass(5);
  EXPECT_EQ(stages.memData->result, Msg::Lost);

  // Off again while the loss is played out: the stage waits at its start.
  SceneHooks::board = nullptr;
  Pass(5);
  stages.ClearData();
  stages.ReInitData();
  EXPECT_EQ(stages.memData->StageNum, 4);
  EXPECT_EQ(stages.memData->result, Msg::Run);
  EXPECT_FALSE(server.HasMore());
}

TEST_F(Stages, AJumpEndsWhatWasBeingPlayedOut) {
  const std::string step = "endStageNum:9 maxStageNum:9 playerMaxStageNum:9";
  for (const bool won : {true, false}) {
    Fight(4, step);
    if (won)
      Kill(enemy);
    else
      stages.RestarNowStage();
    Pass(won ? 1.5f : 2);  // a new team is told to the server first
    EXPECT_TRUE(stages.memData->isEnd);
    stages.JumpToStageChapterEvent(*stages.memData->StageStepRes, 7);
    Pass(4);
    EXPECT_EQ(stages.memData->StageNum, 7);
    EXPECT_FALSE(server.HasMore());
  }
}

TEST_F(Stages, ANewTeamStartsTheStageAgain) {
  Fight(4, "beginStageNum:0 endStageNum:9");
  player.IsUpdateStageDragons = true;
  stages.RestarNowStage();
  Pass(2);
  server.Told<Msg::UpdateStageDragons>();
  EXPECT_THAT(Heard(), ElementsAre(E::StageOver));
  Pass(3);
  table->CreateNPCDragonEvent(1001, "", 0, 0, 0, nullptr);  // waves go on in the meantime
  EXPECT_EQ(ServeStep(), 0);
  WaitFor(E::RetarStage);
  EXPECT_EQ(stages.memData->StageNum, 4);
  EXPECT_TRUE(table->npcDragonList.empty());
}

}  // namespace VelGame
