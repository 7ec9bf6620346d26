#pragma once
#include <map>
#include <optional>

#include "client/core/mem_table.h"
#include "client/data/formations.h"
#include "client/data/records.h"
#include "engine/objects/routine.h"

namespace VelGame {

class MemDragonMap;

// The player's account in memory: what the server told at login, kept up to date by replies, pushes and the
// rules. DataSystem owns the one table; screens listen to it and never keep a copy of its numbers.
// UpdatePlayerRes comes after every SetRes, also without a change.
class MemPlayer : public MemTableBase {
  COMPONENT(MemPlayer)
 public:
  // --- the account ---
  int64_t playerID = 0;
  std::string playerName, playerRegion;
  std::string FBAccountName;
  int32_t FBCount = 0;
  std::vector<int32_t> unlockTypes;  // Msg::EUnlockFuncType
  // Until the first login the table holds made-up dragons, for scenes that are started on their own; stars
  // are then added without asking the server.
  bool isPlaceholder = true;

  // Board and team positions, gold little dragons, shop and advert state. Its items stay empty: see below.
  Msg::PlayerExtendInfo extInfo;
  std::vector<ItemEntityPtr> items;  // the bag

  IdMap<DragonEntities> dragons;  // by dragon id; one entry per star, which stays when its last unit goes
  IdMap<DragonLvPtr> dragonLvs;   // by dragon id
  std::map<int32_t, Msg::GraduateItem> graduateSchoolData;  // by position in the school, from 0

  ArenaFormation arenaAttackFormation, arenaDefenseFormation;
  ArenaFormation arenaHigherAttackFormation, arenaHigherDefenseFormation;

  // --- what waits for the player ---
  std::vector<MailPtr> mailsRes;  // the mail list as last fetched
  int64_t mailsTime = 0;          // when that was: their ages count from it
  int32_t newMailNum = 0;
  bool hasAchievementRewards = false;
  int32_t achievementRewardsNum = -1;  // -1: not known
  bool hasDailyQuest = false;
  bool isSRBoxNewMark = false;
  std::optional<Msg::LoginRewardResponse> loginRewardRes;
  int32_t AdsIndex = 0;
  int64_t shopsTime = 0;  // when extInfo's purchases in the shops were last the server's

  // --- the board ---
  int32_t nextHatchDragonId = -1;       // from 2 on: what the next egg gives
  std::vector<int32_t> mergeJumpState;  // by merge step; not 0: the next merge of that step skips one
  std::string mergescrollInfo;          // "scroll id,fed dragon id,...", empty: no active scroll
  bool IsUpdateStageDragons = false;    // the stage team has changed and the server doesn't know yet

  void Init() override { ResetData(); }
  void ResetData();
  void InitData(const Msg::PlayerLogin1Response& login1, const Msg::PlayerLogin2Response& login2);

  // --- resources ---
  int64_t GetRes(EPlayerResType type) const;  // -1 for a type that doesn't exist
  void SetRes(EPlayerResType type, int64_t value);
  void AddRes(EPlayerResType type, int64_t addNum);    // experience may raise the player's level
  bool CostRes(EPlayerResType type, int64_t costNum);  // false, and nothing taken, when there is too little
  bool EnoughRes(EPlayerResType type, int64_t enoughNum) const { return GetRes(type) >= enoughNum; }
  void PlayerLevelUp();

  // --- the collection ---
  void AddDragonEntity(engine::Ref<MemDragonMap> dragon);  // one unit, at the star that the player shows
  // The entry that holds the units now; none for a dragon that the player never had.
  DragonEntityPtr AddDragonEntity(DragonEntityPtr entity);
  void AddDragonLv(int32_t id);  // a first level record; nothing when there is one
  void RemoveDragonEntity(engine::Ref<MemDragonMap> dragon);
  int32_t GetDragonNum(int32_t id) const;
  DragonEntities GetAllDragonEntity() const;  // each entry as often as it has units
  DragonEntities GetAllSuperDragonEntity() const;

  // --- positions in the play scene. Entries are for use at once; none when there is no such one. ---
  void AddStageDragon(engine::Ref<MemDragonMap> dragon);
  void AddStageDragon(const Msg::DragonPosEntity& entity);
  void RmStageDragon(engine::Ref<MemDragonMap> dragon);
  void RmStageDragon(const Msg::DragonPosEntity& entity);
  Msg::DragonPosEntity* GetStageDragon(engine::Ref<MemDragonMap> dragon, int32_t targetGridIdx = -1);
  void MoveDragon(engine::Ref<MemDragonMap> dragon, int32_t oldGridIdx);
  bool IsStageSuperDragon(int32_t id) const;

  // Virtual dragons: copies of board cards that stand in cells of the super dragons' formation.
  void UpdateVStageLitDragon(int32_t oldGridIndex, int32_t newGridIndex);
  int32_t GetVStageDragonSupGrid(int32_t slot) const;  // -1: none
  bool IsVStageDragonMergeGridIdx(int32_t slot) const;

  const Msg::DragonPosEntity* GetGoldDragon(int32_t idx) const;
  void RemoveGoldDragon(int32_t idx);

  // --- the bag. Items are of one kind when id and parameters are equal, whatever their number. ---
  static bool IsSameParam(const Msg::ItemEntity& a, const Msg::ItemEntity& b);
  static bool IsSameItemWithoutNum(const Msg::ItemEntity& a, const Msg::ItemEntity& b);
  static bool IsSameItem(const Msg::ItemEntity& a, const Msg::ItemEntity& b);  // in their number, too
  int32_t FindItemIndex(const Msg::ItemEntity& item) const;           // of the first same one; -1: none
  ItemEntityPtr FindItemEntity(const Msg::ItemEntity& target) const;  // the first of that kind
  void AddItem(ItemEntityPtr newItem);
  void CostItem(const Msg::ItemEntity& costItem);
  // The last of that kind and its place; none and -1.
  std::pair<ItemEntityPtr, int32_t> FindItem(const Msg::ItemEntity& target) const;
  std::vector<ItemEntityPtr> FindItemByID(int32_t itemID) const;
  int32_t FindMSCount() const;  // not below 0: a merge scroll could be activated

  // --- the graduate school ---
  float GetGraduateSchoolData(int32_t id, int32_t level) const;
  float GetGraduateSchoolData(int32_t id) const;
  bool IsGraduateSchoolUnlock(int32_t id) const;
  float GetGraduateSchoolDelta(int32_t id, int32_t currLv) const;  // gain of the step to that level

  // --- pushes, and the refills of eggs and hatch charges ---
  void RegisterMessage();
  void StartRecoverEggNum() { StartRecover(egg_); }
  void StartRecoverHatchEggNum() { StartRecover(hatchEgg_); }
  void ResetAllCD();  // both refills begin anew
  // The server has answered the last question of that refill.
  bool IsNetRecoverEggNum() const { return egg_.answered; }
  bool IsNetRecoverHatchEggNum() const { return hatchEgg_.answered; }

 private:
  // The client counts the time, asks the server, waits for its correction and adds one.
  struct Refill {
    EPlayerResType now, max, cooldown;
    EEventType begins;
    engine::Running running = {};
    bool answered = false;
    float fixTime = 0;  // seconds that the server still wants to see pass
    void Answer(const MemPlayer& player, int32_t serverNum, float seconds);
  };
  bool IsFull(const Refill& refill) const;
  void StartRecover(Refill& refill);
  engine::Routine IE_Recover(bool hatchCharges);

  EnumList<int64_t, EPlayerResType> playerRes_;
  Refill egg_{EPlayerResType::NowEgg, EPlayerResType::MaxEgg, EPlayerResType::EggCD, EEventType::EggInCD};
  Refill hatchEgg_{EPlayerResType::NowHatchEggNum, EPlayerResType::MaxHatchEggNum, EPlayerResType::HatchEggCD,
                   EEventType::HatchEggInCD};
};

}  // namespace VelGame
