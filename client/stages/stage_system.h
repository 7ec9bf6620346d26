// The service that moves the player from stage to stage.
#pragma once
#include <array>

#include "client/core/singleton.h"
#include "client/data/mem_stage_chapter.h"
#include "client/data/scene_hooks.h"
#include "engine/objects/routine.h"

namespace VelGame {

class NPCController;

// Owns the running stage, watches deaths and time, and decides: on after a win, once more after a won loop
// stage, one stage back after a loss, again from the start with a changed team. Fights themselves are the
// battle's. A stage is decided only while the play scene lives; a player who leaves in between finds the
// stage at its start when he comes back, and after a win the next one: the server hears of that at once.
//
// Its stage events carry Ref<MemStageChapter>; StageOver also an EStageLostType; CleanNPCWave nothing.
class StageSystem : public Singleton<StageSystem>, public StageJudge {
 public:
  engine::Ref<MemStageChapter> memData;      // a new one after each login: listen to it anew
  engine::Ref<NPCController> npcController;  // set by each scene to which enemies come
  engine::Vec3 lastDeathNPCPos{0};           // of the last enemy's overlay; its gold flies from there
  std::vector<int32_t> mapMaxStageNum;       // the player's best stage on each map; -1: none

  void Init() override;

  // --- login, and the way back from another fight ---
  void InitST(int32_t stageChapterId, int32_t stageChapterNum);
  void InitData(int32_t stageChapterId, int32_t stageChapterNum,
                const Msg::StageChapterStepInfoResponse& stepRes);
  void InitMapMaxStage(const Msg::PlayerLogin2Response& res);
  void ClearData();  // forgets an outcome that is being played out
  // Back to the start of the stage; of the next one when the player has left just after a win.
  void ReInitData();

  // Stages are fetched in steps of ten: the first and the last one of a stage's step.
  static std::pair<int32_t, int32_t> GetStageChapterStep(int32_t stageNum);
  Msg::StageChapterStepInfo StepRequest(int32_t stepOf) const;  // of the step with that stage

  // --- how it goes ---
  void OnGamePlayEvent(EEventType type, const GEventArg& arg);  // on the play scene's dragons
  bool CheckStageEnd(bool& allWaveNPCDie);
  bool CheckStageTime(MemStageChapter& stage) override;
  bool StageOver();  // plays the outcome; false: that has begun already
  void StageOverEvent() { StageOver(); }
  void NextNPC();                      // the next wave, at once
  bool StageDragonLoadFinish() const;  // the last wave is on its way
  void MainSupDragonDead();            // leaves the stage 15 seconds at most

  // --- what screens ask for ---
  void ChallengeBoss();   // from a loop stage on to its boss
  void RestarNowStage();  // once a changed team is known to the server
  void StopStage();       // and no enemy comes until BeginStage
  void BeginStage();
  void JumpToStageChapterEvent(const std::optional<Msg::StageChapterStepInfoResponse>& step,
                               int32_t stageNum);
  // Asks for a stage's step until it comes; then goes on, unless another stage has begun meanwhile.
  engine::Routine IE_FetchStep(int32_t stepOf, std::function<void()> then);

  // --- how an outcome is played out ---
  engine::Routine IE_StageOverByWin();
  engine::Routine IE_StageOverByLost();
  engine::Routine IE_LoopRestarNowStage();
  engine::Routine IE_RestarNowStage();

  // --- the next stage begins ---
  void NextStageChapterEvent();
  void ChallengeBossEvent() { NextStageChapterEvent(); }
  void LoopStageChapterEvent();
  void GoBackFiveStageChapterEvent();  // one back

  void CheckLevelData();
  static void RemoveAllNpc();
  static void ReliveAllPlayerDragon();

 private:
  void Enter(int32_t stageNum, EEventType how);
  void NoteBestStage();

  engine::Running co_StageOverByWin_, co_StageOverByLost_, co_LoopRestarNowStage_;
  int32_t entered_ = 0;  // counts the stages begun: a reply that comes too late moves nobody
};

}  // namespace VelGame
