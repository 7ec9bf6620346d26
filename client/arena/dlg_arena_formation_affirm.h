// The last look before an arena fight.
#pragma once
#include "client/arena/player_parts.h"
#include "client/data/arena.h"
#include "client/ui/dialog.h"

namespace VelGame {

// The opponent's defence against the player's attack, in the higher arena group by group. It hands both to
// the arena's scene and starts the fight; it pays and reports nothing.
class DlgArenaFormationAffirm : public Dialog {
  COMPONENT(DlgArenaFormationAffirm)
 public:
  static constexpr std::string_view DlgName = "DlgArenaFormationAffirm";
  enum class EArenaFormationAffirmType : int { Normal, Higher };

  engine::Ref<engine::Object> enemyTabBtnL, enemyTabBtnR, playerTabBtnL, playerTabBtnR, editBtn, startBtn;
  engine::Ref<engine::Image> enemyCountryImg, playerCountryImg;
  engine::Ref<engine::Text> enemyPowerTxt, enemyNameTxt, playerPowerTxt, playerNameTxt;
  std::vector<engine::Ref<UIDragonCardSmall>> enemyCardList, playerCardList;
  std::vector<engine::Ref<ArenaFormationTabBtn>> enemyTabBtnList, playerTabBtnList;
  std::vector<engine::Ref<engine::Text>> enemyLvTextList, playerLvTextList;

  int32_t enemyGroupIdx = 1, playerGroupIdx = 1;  // of the higher arena; they outlast a closing
  ArenaFormation enemyFormationDic, playerFormationDic;
  int64_t enemyID = 0;
  bool isRevenge = false;
  EArenaFormationAffirmType formationAffirmType = EArenaFormationAffirmType::Normal;

  // --- before it opens ---
  void SetFormationInfo(int64_t id, const std::string& region, const std::string& name, bool revenge);
  void SetArenaFormationAffirmType(EArenaFormationAffirmType t) { formationAffirmType = t; }

  // --- the two sides ---
  void InitView();
  engine::Routine IE_SetFormation();
  engine::Routine IE_GetEnmeyNormalDefenseFormation();
  engine::Routine IE_GetEnemyHigherDefenseFormation();
  void RefreshEnemyFormation();
  void RefreshPlayerFormation();
  static int32_t GetOneDragonPower(int32_t id, int32_t level, int32_t /*star: the local player's counts*/) {
    return Arena::PowerOf(id, level);
  }

  // --- the groups ---
  void RefreshTabChangeView();
  int32_t GetEnemyGroupCurrId(int32_t idInList) const { return KeyOf(enemyGroupIdx, idInList); }
  int32_t GetPlayerGroupCurrId(int32_t idInList) const { return KeyOf(playerGroupIdx, idInList); }
  void EnemyTabClickListener(bool isLeft) { EnemyTabBtnJump(GroupTabs::Beside(enemyGroupIdx, isLeft)); }
  void PlayerTabClickListener(bool isLeft) { PlayerTabBtnJump(GroupTabs::Beside(playerGroupIdx, isLeft)); }
  void EnemyTabBtnJump(int32_t idx);
  void PlayerTabBtnJump(int32_t idx);

  // --- the buttons ---
  void PlayerFormationEditClickListener();
  void StartBtnClickListener();

 protected:
  void OnCreated() override;
  void OnEnabled() override { InitView(); }

 private:
  bool IsHigher() const { return formationAffirmType == EArenaFormationAffirmType::Higher; }
  Arena::EArenaFormationType AttackType() const;
  int32_t KeyOf(int32_t group, int32_t slot) const { return Arena::KeyOf(IsHigher() ? group : 1, slot); }
  GroupTabs EnemyTabs() const { return {enemyTabBtnList, enemyTabBtnL, enemyTabBtnR}; }
  GroupTabs PlayerTabs() const { return {playerTabBtnList, playerTabBtnL, playerTabBtnR}; }
  template <class Message>
  engine::Routine IE_GetDefense();
  bool HasGroup(int32_t group) const;
};

}  // namespace VelGame
