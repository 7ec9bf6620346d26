// One floor of the tower, before its fight.
#pragma once
#include "client/data/formations.h"
#include "client/team/aura_items.h"
#include "client/team/dragon_card_small.h"
#include "client/ui/dialog.h"

namespace VelGame {

// Shows the floor's guards over the player's tower team, and hands both to the tower's scene. A player who
// has no such team yet gets a copy of his stage team.
class DlgChallengeTowerInfo : public Dialog {
  COMPONENT(DlgChallengeTowerInfo)
 public:
  static constexpr std::string_view DlgName = "DlgChallengeTowerInfo";
  using Card = engine::Ref<UIDragonCardSmall>;

  std::vector<Card> enemyDragonCards, playerDragonCards;  // by slot
  engine::Ref<engine::Text> titleTxt, enemyDragonPowerTxt, playerDragonPowerTxt;
  engine::Ref<engine::Object> startBtn, editBtn;
  engine::Ref<UIAuraItem> uiAuraItemEnemy, uiAuraItemPlayer;

  int32_t currLevel = 0;
  std::vector<BattleDragonInfo> enemyDragonCfg, playerDragonCfg;  // what the cards show

  void InitData(int32_t level);  // before it is opened
  void InitEnemyCards(int32_t level);
  void InitPlayerCards();
  // Each adds its slot to the side's list, and answers its power.
  int32_t InitOneEnemyCard(Card card, int32_t id, int32_t level, int32_t index);
  int32_t InitOnePlayerCard(int32_t index);
  void SetEnemyAuraInfo();
  void SetPlayerAuraInfo();
  static int32_t GetOneNPCDragonPower(int32_t id, int32_t level, int32_t star);
  static int32_t GetOnePlayerDragonPower(int32_t id, int32_t level, int32_t star);  // at his own star
  int32_t TestGetChallengeTowerLevelPower(int32_t level);  // fills the guards' cards; without battlepowerFix

  static bool FormationIsEmpty();
  void AutoFillFormation();
  void StartBtnClickListener();
  void EditBtnClickListener();

 protected:
  void OnCreated() override;
  void OnEnabled() override { AutoFillFormation(); }
};

}  // namespace VelGame
