/*
 * Judges the running stage and moves the player to the one that follows. A death or the clock
 * leads to CheckStageEnd, which writes the result into memData; StageOver then starts the routine
 * for that result, which waits, fetches a step from the server where one is needed, and ends in
 * Enter. Two marks keep late work from moving the player: isEnd lets an outcome begin once, and
 * entered_, raised when Enter or ReInitData starts a stage, makes routines that remember an older
 * count give up. InitST must have made memData before a stage can be judged.
 */
#include "client/stages/stage_system.h"

#include "client/battle/scenes/npc_controller.h"
#include "client/board/scene/dragon_controller.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/data/data_system.h"
#include "client/data/dragon_system.h"
#include "client/data/mem_game_play.h"
#include "client/net/requests.h"
#include "client/tutorial/guide_system.h"

namespace VelGame {

static constexpr int32_t farthestStage = 1'000'000;  // a server that names a later one talks nonsense

void StageSystem::Init() {
  SceneHooks::stages = this;
  // Five maps without a best stage, until the login's list replaces them, whatever its length.
  mapMaxStageNum.assign(5, -1);
}

// --- login, and the way back from another fight ---

void StageSystem::InitST(int32_t stageChapterId, int32_t stageChapterNum) {
  // The outcome routines are stopped while the table they run on still exists.
  if (memData) {
    ClearData();
    memData->Delete();
  }
  memData = MemTableBase::CreateTable<MemStageChapter>("StageChapter");
  // A chapter below the first is raised to it, and a stage number of 2'000'000 is lowered to
  // 1'000'000.
  memData->InitSTData(std::max(stageChapterId, GameCfg::StageChapterBeginID),
                      std::min(stageChapterNum, farthestStage));
}
void StageSystem::InitData(int32_t stageChapterId, int32_t stageChapterNum,
                           const Msg::StageChapterStepInfoResponse& stepRes) {
  InitST(stageChapterId, stageChapterNum);
  memData->StageStepRes = stepRes;
}
void StageSystem::InitMapMaxStage(const Msg::PlayerLogin2Response& res) {
  mapMaxStageNum.assign(res.mapmaxstagenum().begin(), res.mapmaxstagenum().end());
}

// Stops the three outcome routines, which have handles. A restart or a step fetch has none; it is
// turned away by entered_ once another stage has begun.
void StageSystem::ClearData() {
  co_StageOverByWin_.Stop();
  co_StageOverByLost_.Stop();
  co_LoopRestarNowStage_.Stop();
}
void StageSystem::ReInitData() {
  if (!memData) return;
  // Asked before the result: a stage with this mark may also stand at Win, and would then be taken
  // for a loop stage and begun again.
  if (memData->isNextTold) return NextStageChapterEvent();
  if (memData->result == Msg::Win) {  // a loop stage: the server waits to hear that it begins anew
    LoopStageChapterEvent();
    return DataSystem::Instance().OnGameStageEvent(EEventType::LoopNowStage, GEventArg(memData));
  }
  memData->ReInitSTData();
  memData->result = Msg::Run;
  // This start doesn't pass through Enter, so it raises the count itself. Otherwise a step still
  // being fetched would move the player out of the fresh stage.
  ++entered_;
}

std::pair<int32_t, int32_t> StageSystem::GetStageChapterStep(int32_t stageNum) {
  // Integer division drops the rest: with steps of ten, stage 37 gives 30 and so {30, 39}, while
  // 40 opens {40, 49}.
  const int32_t begin =
      std::min(stageNum, farthestStage) / GameCfg::StageChapterStep * GameCfg::StageChapterStep;
  return {begin, begin + GameCfg::StageChapterStep - 1};
}

// --- when a stage is over ---

// Answers whether it is, and writes down how. allWaveNPCDie: nobody is left to fight for the moment.
bool StageSystem::CheckStageEnd(bool& allWaveNPCDie) {
  allWaveNPCDie = false;
  if (memData->result != Msg::Run) return true;
  // The clock is asked before the dead, so an enemy who falls last when the time is already up
  // doesn't save the stage.
  if (memData->stageRecordTime >= float(memData->maxStageRecordTime)) {
    memData->result = Msg::Lost;
    return true;
  }
  const auto dragons = MemGamePlay::OfPlayScene();
  if (!dragons) return true;
  const auto allDead = [](const MemGamePlay::DragonList& list) {
    // Empty slots count as dead, and all_of is true for an empty list, so a side without dragons
    // has fallen too.
    return std::all_of(list.begin(), list.end(), [](auto& dragon) { return !dragon || dragon->GetIsDead(); });
  };
  const bool allPlayerDead = allDead(dragons->playerDragonList);
  allWaveNPCDie = allDead(dragons->npcDragonList) && (!npcController || npcController->WaveCount() == 0);
  // A cleared field wins with the last wave loaded. Before that the flag alone is set, and
  // OnGamePlayEvent calls the next wave.
  if (allWaveNPCDie && StageDragonLoadFinish()) memData->result = Msg::Win;
  if (allPlayerDead) memData->result = Msg::Lost;  // who falls with the last enemy has lost
  return memData->result != Msg::Run;
}

void StageSystem::OnGamePlayEvent(EEventType type, const GEventArg& arg) {
  const auto* dead = arg.Get<engine::Ref<MemDragonMap>>(0);
  if (type != EEventType::DragonMapDead || !dead || !*dead || !memData) return;
  bool allWaveNPCDie;
  if (!CheckStageEnd(allWaveNPCDie)) {
    if (allWaveNPCDie) NextNPC();
    return;
  }
  // Taken before StageOver sends its event, so that whoever hears it finds this enemy's place and
  // not an earlier one.
  if ((*dead)->charater == EBattleUnitCharacter::NPC)
    if (const auto dragons = DragonSystem::Instance().dragonCtrl)
      if (const auto overlay = dragons->GetDragonUI(*dead))
        lastDeathNPCPos = overlay->object().WorldPosition();
  StageOver();
}

void StageSystem::NextNPC() { memData->SendEvent(EEventType::NextWaveGroup, memData); }

// Answers false when the running stage's clock was looked at, and true when there was nothing to
// judge: another table, a guide that holds enemies back, a decided stage or a fight not yet begun.
bool StageSystem::CheckStageTime(MemStageChapter& stage) {
  if (&stage != memData.Get() || !GuideSystem::Instance().IsCanAddNpc() || stage.result != Msg::Run)
    return true;
  if (!NPCController::playNPCWave) {  // the dialogs of the scene's entry still hold the enemies back
    stage.stageRecordTime = 0;
    return true;
  }
  // With a limit of 60, calls from 55 on send the warning; at 60 CheckStageEnd makes it a loss and
  // StageOver plays it.
  constexpr float warning = 5;
  bool allWaveNPCDie;
  if (stage.stageRecordTime >= float(stage.maxStageRecordTime) && CheckStageEnd(allWaveNPCDie)) StageOver();
  if (stage.stageRecordTime + warning >= float(stage.maxStageRecordTime))
    stage.SendEvent(EEventType::StageTimeWarning, memData);
  return false;
}

bool StageSystem::StageOver() {
  // A death and the clock can both report the same end. The first call sets the mark and later
  // ones are turned away, so the outcome isn't played twice.
  if (memData->isEnd) return false;
  memData->isEnd = true;
  memData->PauseRecord();
  if (memData->result == Msg::Lost)
    co_StageOverByLost_ = memData->Start(IE_StageOverByLost());
  else if (memData->result == Msg::Win && memData->IsLoopStage())
    co_LoopRestarNowStage_ = memData->Start(IE_LoopRestarNowStage());
  else if (memData->result == Msg::Win)
    co_StageOverByWin_ = memData->Start(IE_StageOverByWin());
  return true;
}

bool StageSystem::StageDragonLoadFinish() const {
  // waveIdx counts from zero: with five waves this holds from index 4. The size is made signed
  // before the subtraction, so no waves gives -1 and not a huge number.
  return memData && memData->waveIdx >= int32_t(memData->stWaveData.size()) - 1;
}
void StageSystem::MainSupDragonDead() {
  if (memData && memData->stageRecordTime > GameCfg::MainSupDragonDeadTime)
    memData->stageRecordTime = float(memData->maxStageRecordTime) - GameCfg::MainSupDragonDeadTime;
}

// --- what follows. Each routine runs on the stage's table and ends with it. ---

engine::Routine StageSystem::IE_StageOverByWin() {
  memData->SendEvent(EEventType::StageOver, memData, EStageLostType::Stop);
  NoteBestStage();
  co_await engine::Seconds(2);
  if (!SceneHooks::board) co_return;
  // When the step is used up, the one with the next stage has to come first; within a step the
  // next stage begins at once.
  if (memData->IsStepOver())
    memData->Start(IE_FetchStep(memData->StageNum + 1, [this] {
      // The fresh step brings the server's own maximum, so the best stage is noted a second time.
      NoteBestStage();
      NextStageChapterEvent();
    }));
  else
    NextStageChapterEvent();
  CheckLevelData();
}

engine::Routine StageSystem::IE_LoopRestarNowStage() {
  memData->SendEvent(EEventType::StageOver, memData, EStageLostType::Stop);
  memData->SendEvent(EEventType::LoopUpdateStage, memData);
  NoteBestStage();
  co_await engine::Seconds(2);
  if (!SceneHooks::board) co_return;
  memData->Start(IE_FetchStep(memData->StageNum, [this] { LoopStageChapterEvent(); }));
}

engine::Routine StageSystem::IE_StageOverByLost() {
  memData->SendEvent(EEventType::StageOver, memData, EStageLostType::BackFiveNum);
  co_await engine::Seconds(3.5f);
  if (!SceneHooks::board) co_return;
  // Stage 30 falls back to 29, which lies in the step before, hence the fetch. From stage 0 the
  // player stays at 0.
  const int32_t before = std::max(memData->StageNum - 1, 0);
  memData->Start(IE_FetchStep(before, [this] { GoBackFiveStageChapterEvent(); }));
}

engine::Routine StageSystem::IE_RestarNowStage() {
  co_await DataSystem::UpdateStageDragons();
  // If the stage was decided while the team was on its way, that outcome is left to play out.
  if (memData->isEnd || !SceneHooks::board) co_return;
  // Marked by hand and not through StageOver, so that no step back is played.
  memData->result = Msg::Lost;
  memData->isEnd = true;
  memData->SendEvent(EEventType::StageOver, memData, EStageLostType::Restart);
  RemoveAllNpc();
  const int32_t before = entered_;
  co_await engine::Seconds(2);
  if (before != entered_ || !SceneHooks::board || !memData->StageStepRes) co_return;
  const auto restart = [this] { Enter(memData->StageNum, EEventType::RetarStage); };
  memData->Start(IE_FetchStep(memData->StageStepRes->beginstagenum(), restart));
}

Msg::StageChapterStepInfo StageSystem::StepRequest(int32_t stepOf) const {
  const auto [begin, end] = GetStageChapterStep(stepOf);
  Msg::StageChapterStepInfo request;
  request.set_stageid(memData->GetChapterID());
  request.set_beginstagenum(begin);
  request.set_endstagenum(end);
  return request;
}
// Without its step no stage begins, so a refusal is asked again, ever less often.
engine::Routine StageSystem::IE_FetchStep(int32_t stepOf, std::function<void()> then) {
  const Msg::StageChapterStepInfo request = StepRequest(stepOf);
  // The count is copied before the waiting starts, so it belongs to the stage that asked.
  const auto isAwaited = [this, before = entered_] { return before == entered_ && SceneHooks::board; };
  // The pauses run 2, 4, 8, 16 and then 30 seconds from there on.
  for (float pause = 2; isAwaited(); pause = std::min(pause * 2, 30.f)) {
    if (const auto reply = co_await Request(request)) {
      // Asked again, since another stage may have begun while the reply was on its way.
      if (!isAwaited()) break;
      memData->StageStepRes = *reply;
      RemoveAllNpc();  // some may have come while the outcome was played out
      co_return then();
    }
    co_await engine::Seconds(pause);
  }
}

// After a win, which the step at hand doesn't know of.
void StageSystem::NoteBestStage() {
  const int32_t known = memData->StageStepRes ? memData->StageStepRes->maxstagenum() : -1;
  // Chapter 3000 gives index 2. An ID below 1000 gives -1, which as size_t is huge and fails the
  // bound, as does a map beyond the login's list.
  if (const auto map = size_t(memData->GetChapterID() / 1000 - 1); map < mapMaxStageNum.size())
    mapMaxStageNum[map] = std::max({mapMaxStageNum[map], known, memData->StageNum});
}

void StageSystem::NextStageChapterEvent() { Enter(memData->StageNum + 1, EEventType::NextStage); }
void StageSystem::LoopStageChapterEvent() { Enter(memData->StageNum, EEventType::LoopNowStage); }
void StageSystem::GoBackFiveStageChapterEvent() {
  RemoveAllNpc();
  Enter(std::max(memData->StageNum - 1, 0), EEventType::GoBackFiveStage);
}
void StageSystem::Enter(int32_t stageNum, EEventType how) {
  // Raised first, so fetches for the former stage are stale before a listener runs. The result is
  // back at Run before the event, while isNextTold keeps its old value until the event has been
  // sent.
  ++entered_;
  memData->JumpStage(stageNum);
  memData->result = Msg::Run;
  memData->SendEvent(how, memData);
  memData->isNextTold = false;
}

void StageSystem::CheckLevelData() {
  // With a step whose maximum is 41, stage 42 is reported and stage 41 isn't.
  if (!memData->StageStepRes || memData->StageNum <= memData->StageStepRes->maxstagenum()) return;
  Msg::LevelDataCheck notice;
  notice.set_level(memData->StageNum);
  Notify(notice);
}

// --- what screens ask for ---

void StageSystem::ChallengeBoss() {
  if (!memData) return;
  // A won loop may be waiting to begin the same stage again, so it is stopped first. A fetch it
  // has already started is overtaken by the count that Enter raises.
  ClearData();
  RemoveAllNpc();
  memData->SendEvent(EEventType::CleanNPCWave);
  memData->SendEvent(EEventType::StageOver, memData, EStageLostType::Stop);
  ChallengeBossEvent();
}

void StageSystem::RestarNowStage() {
  if (memData) memData->Start(IE_RestarNowStage());
}

void StageSystem::StopStage() {
  if (!memData || memData->isEnd) return;
  ClearData();
  // Set directly, so the loss isn't played out and no stage is taken from the player.
  memData->result = Msg::Lost;
  memData->isEnd = true;
  if (npcController) npcController->SetEnabled(false);
  memData->SendEvent(EEventType::StageOver, memData, EStageLostType::Stop);
  RemoveAllNpc();
  ReliveAllPlayerDragon();
}
void StageSystem::BeginStage() {
  if (npcController) npcController->SetEnabled(true);
}
void StageSystem::JumpToStageChapterEvent(const std::optional<Msg::StageChapterStepInfoResponse>& step,
                                          int32_t stageNum) {
  if (!memData) return;
  ClearData();
  // Put in place before Enter sends its event. An empty step replaces the old one too, and
  // CheckLevelData then returns at once.
  memData->StageStepRes = step;
  Enter(stageNum, EEventType::JumpStage);
}

void StageSystem::RemoveAllNpc() {
  const auto dragons = MemGamePlay::OfPlayScene();
  if (!dragons) return;
  // Walks a copy, because a removal may change the scene's own list and upset its iterators.
  const auto enemies = dragons->npcDragonList;
  for (auto enemy = enemies.rbegin(); enemy != enemies.rend(); ++enemy)
    if (*enemy) dragons->RemoveMemDataEvent(*enemy);
}
void StageSystem::ReliveAllPlayerDragon() {
  const auto dragons = MemGamePlay::OfPlayScene();
  if (!dragons) return;
  for (auto& dragon : MemGamePlay::DragonList(dragons->playerDragonList))
    if (dragon) dragon->ReLiveEvent();
}

}  // namespace VelGame
