#pragma once
#include <optional>

#include "client/config/cfg_mgr.h"
#include "client/core/mem_table.h"
#include "client/proto/msg.pb.h"

namespace VelGame {

// What follows a lost stage; the second value of StageOver then.
enum class EStageLostType { Stop, Restart, BackFiveNum };

// The running stage: which one it is, its waves, its clock, and what kind of stage it is. StageSystem owns
// the one table, decides how a stage ends, and raises the stage events on it; each carries
// Ref<MemStageChapter> first.
//
// A map has the id 1000, 2000, ... 5000. Its stages are numbered from 0, shown from 1, and come in steps of
// ten.
class MemStageChapter : public MemTableBase {
  COMPONENT(MemStageChapter)
 public:
  using Waves = std::vector<RecordPtr<Config::stage_wave>>;

  static inline engine::Ref<MemStageChapter> running;  // the table made last

  RecordPtr<Config::stage_chapter> stData;  // none until the first InitSTData
  int32_t StageNum = 0;
  Waves stWaveData;
  int32_t waveIdx = 0;  // the wave being sent
  int32_t totalEnemyCount = 0;
  Msg::EStageState result = Msg::Run;
  bool isEnd = false;       // over, its outcome is being played out
  bool isNextTold = false;  // the server knows of the win already, and that the next stage follows

  int32_t lastStageNum = -1, lastStageID = -1, lastTime = -1;  // the stage before
  Msg::EStageState lastResult = Msg::Run;

  bool isRecord = false;
  float stageRecordTime = 0;
  int32_t maxStageRecordTime = 180;          // seconds that a stage may take
  static constexpr int32_t fakeLevel = 117;  // what the story set shows, whatever waves it sends

  std::optional<Msg::StageChapterStepInfoResponse> StageStepRes;  // of the current step

  void Init() override { running = this; }

  // Switches to a stage: by id and number, or by number on the same map.
  void InitSTData(int32_t stageChapterId, int32_t stageChapterNum);
  void JumpStage(int32_t stageNum) { InitSTData(CreateStaticID(stageNum), stageNum); }
  void NextStage() { JumpStage(StageNum + 1); }
  void LoopNowStage() { JumpStage(StageNum); }
  void BackStage(int32_t num) { JumpStage(std::max(StageNum - num, 0)); }
  void InitSTInfo();  // the same stage from its start, with the waves of the present tables
  void ReInitSTData() { InitSTInfo(); }

  // The wave set of a stage as shown, beyond those that have their own row. The same on every device.
  static int32_t getRandomMethon(int32_t stage);
  static int32_t WaveSetOf(int32_t stage);  // of any stage as shown

  void StartNewRecord();
  void LateUpdateRecordTime();  // one frame of the clock
  void PauseRecord() { isRecord = false; }

  int32_t GetChapterID() const { return stData ? stData->id() / 1000 * 1000 : 0; }
  static int32_t GetStageStep(int32_t stageNum) { return stageNum % 10; }
  int32_t CreateStaticID(int32_t stageNum) const { return GetChapterID() + GetStageStep(stageNum); }

  bool IsStepOver() const;
  bool IsBoss() const { return (StageNum + 1) % 10 == 0; }
  bool IsLoopStage() const { return IsLoopStage(StageNum); }
  bool IsLoopStage(int32_t stageNum) const;  // repeats after a win until the player asks for the boss
  bool IsFirstClear() const;                 // won for the first time on this map
  bool IsFirstBreak() const;                 // won beyond the player's best on any map
  bool IfShowChallengeBossBtn() const;

 protected:
  void OnLateFrame() override { LateUpdateRecordTime(); }
};

}  // namespace VelGame
