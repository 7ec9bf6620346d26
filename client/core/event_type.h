// The codes of all events that data tables raise. Listeners and the order of delivery depend on the numbers.
#pragma once
#include <cstdint>

namespace VelGame {

// Beside each stands what travels with it, in the exact types that arg.Get<T>(i) wants. Dragon is a
// Ref<MemDragonMap>, Stage a Ref<MemStageChapter>.
enum class EEventType : int32_t {
  NetConnetRet = 0,               // nothing
  NetDisConnet = 1,               // nothing
  NetRequest = 2,                 // Msg::MsgType, shared_ptr<const google::protobuf::Message>
  NetResponse = 3,                // Msg::MsgType, string body (empty after a refusal)
  NetMsgFail = 4,                 // shared_ptr<Msg::OprateFailed>, or string
  NetNoteInfo = 5,                // shared_ptr<Msg::NoteServerInfo>
  NetCloseServer = 6,             // shared_ptr<Msg::NotifyCloseServer>
  HatchNewPlayerDragon = 7,       // Dragon, int32_t index; from a granted egg: Dragon, true
  HatchNewPlayerMergeDragon = 8,  // Dragon, false
  MergeNewPlayerDragon = 9,       // Dragon merged, Dragon, Dragon, Msg::EMergeDragonType
  CreateNewNPCDragon = 10,        // Dragon
  ItemNewPlayerDragon = 11,       // Dragon
  DebugCreateNewDragon = 12,      // Dragon
  VirtualPlayerDragon = 13,
  FinishMergeNewPlayerDragon = 14,  // Dragon; none for a pair of the top step
  PlayerVStageLitDragon = 15,       // Dragon, int32_t cell
  HatchGoldPlayerDragon = 16,       // GamePlay: the Msg::DragonPosEntity of the card
  RemoveDragon = 17,                // Dragon
  RandomDragon = 18,                // Dragon, Dragon
  MergeNewSupDragon = 19,           // Ref<MemItem>
  MergeScrollNewSupDragon = 20,     // shared_ptr<Msg::MergeScrollResponse>
  UpdateHp = 21,                    // int64_t now, int64_t change, Dragon
  DragonMapDead = 22,               // Dragon
  DragonMapLevelUp = 23,            // DragonLvPtr
  DragonMapBreak = 24,              // int32_t dragon id, int32_t break level
  DragonMove = 25,                  // Dragon, int32_t old cell
  StageOver = 26,                   // Stage, EStageLostType
  NextWaveGroup = 27,               // Stage
  NextStage = 28,                   // Stage
  JumpStage = 29,                   // Stage
  LoopNowStage = 30,                // Stage
  RetarStage = 31,                  // Stage
  GoBackFiveStage = 32,             // Stage
  StageTimeWarning = 33,            // Stage
  StageBossWarningEnd = 34,         // Stage
  ReliveDragon = 35,                // Dragon
  UpdatePlayerRes = 36,             // EPlayerResType, int64_t now, int64_t before
  HatchEggInCD = 37,                // float seconds
  EggInCD = 38,                     // float seconds
  ItemAdd = 39,                     // Ref<MemItem>, gone after the event
  ItemDelete = 40,                  // Ref<MemItem>
  ItemCostNum = 41,                 // Ref<MemItem>
  ErrItemNotEnough = 42,            // Ref<MemItem>
  ErrItemDragonMapNumMax = 43,      // Ref<MemItem>
  PlayerDragonChange = 44,          // string "Add" or "Remove", int32_t dragon id
  DragonAddStar = 45,               // DragonEntityPtr raised, DragonEntities used up
  AppendNewDragonLv = 46,           // DragonLvPtr
  AppendNewDragon = 47,             // DragonEntityPtr
  FinishGuideStep = 48,             // Ref<MemGuide>
  FinishGuideMSStep = 49,
  GetGuideStepReward = 50,      // Ref<MemGuide>, shared_ptr<Msg::GetGuideRewardResponse>
  GetGuideStepRewardFail = 51,  // string
  BeginGuide = 52,              // Ref<MemGuide>
  GetSaveRewardBox = 53,        // Ref<MemItem>
  GetMailAttach = 54,           // shared_ptr<Msg::GetMailAttachResponse>, vector<int64_t> mails
  DelReadMail = 55,             // vector<int64_t> mails
  NotifyNewMail = 56,           // int32_t count
  NotifyNewDragon = 57,         // nothing
  NotifyNewAchievement = 58,
  AddStageProgress = 59,  // Dragon
  LoopUpdateStage = 60,   // Stage
  CleanNPCWave = 61,      // nothing
  ChallengeBoss = 62,
  ResetStageSupDragon = 63,      // DragonList before, vector<Msg::DragonPosEntity>
  UpdateSupDragonGridData = 64,  // Dragon, int32_t old slot, int32_t new slot
  ChangeSupDragonGridData = 65,  // int32_t slot, int32_t other slot, Dragon, Dragon other
  FinishMergeScroll = 66,        // nothing
  GuideMergeScroll = 67,         // nothing
  GuideChangeTeam = 68,          // nothing
  GuideMoveDragon = 69,          // Ref<PanelDragonMapController>
  GuideDragonAddStar = 70,
  AllGuideOver = 71,          // nothing
  GuideReturn = 72,           // nothing
  GuideUpdateNowNum = 73,     // int32_t
  IAPInitBillingFailed = 74,  // int32_t reason
  IAPPurchaseFailed = 75,     // int32_t reason
  IAPBuyFinish = 76,          // IAPGrantResult
  NotifyNewDailyTask = 77,    // shared_ptr<Msg::NewFinishDailyTask>, or none
  RemoveMSLitDragon = 78,     // Dragon
  ActiveMS = 79,              // nothing
  CheckDailyQuestMenu = 80,   // nothing
  CheckAchievementMenu = 81,  // nothing
  CheckMSMenu = 82,           // nothing
  CloseDlg = 83,              // nothing
  ResetPopNum = 84,           // UIPopupItem::UIPopupEnum, int32_t count
  UpdateAutoMergeLimiTime = 85,
  DragonStarFire = 86,
  ShopBuyOK = 87,
  ShopResetOK = 88,
  NewSceneDragon = 89,            // Dragon
  LevelUpSceneDragon = 90,        // Dragon new, Dragon old, int32_t index
  MergeAllSceneDragon = 91,       // nothing
  NotifyArenaList = 92,           // vector<Msg::ArenaPlayerEntity>
  NotifyArenaPlayerInfo = 93,     // int32_t rank
  NotifyRankRecords = 94,         // vector<Msg::RankInfoEntity>
  NotifyPlayerCurrentSRank = 95,  // int32_t rank, int32_t stage
};

}  // namespace VelGame
