/*
 * Shows both sides of one tower floor and starts the fight between them. For each slot, the
 * InitOne methods append an entry to their side's list, draw its card and return its power, so the
 * total, the aura and the data given to the scene all come from the same entries. InitData must
 * run before the dialog opens. The player's side is drawn again after a save, whether the team was
 * filled in here or edited in DlgChangeFormation.
 */
#include "client/arena/dlg_challenge_tower_info.h"

#include "client/arena/dlg_challenge_tower.h"
#include "client/arena/dlg_change_formation.h"
#include "client/battle/scenes/game_battle_scene.h"
#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/data/dragon_figures.h"
#include "client/data/tower.h"
#include "client/team/dlg_team_info.h"
#include "client/team/formation_slots.h"
#include "client/ui/ui_system.h"

namespace VelGame {

void DlgChallengeTowerInfo::OnCreated() {
  OnTap(startBtn, this, &DlgChallengeTowerInfo::StartBtnClickListener);
  OnTap(editBtn, this, &DlgChallengeTowerInfo::EditBtnClickListener);
  for (const auto& aura : {uiAuraItemEnemy, uiAuraItemPlayer})
    OnTap(aura, this, [] { OpenDlg<DlgTeamBuffInfo>(); });
}

void DlgChallengeTowerInfo::InitData(int32_t level) {
  currLevel = level;
  titleTxt->text = TableFormat("TEXT_TOWER_FLOOR_N", level);
  InitEnemyCards(level);
  InitPlayerCards();
}

// The id -1 stands for an empty slot on both sides.
static void ShowCard(UIDragonCardSmall& card, const BattleDragonInfo& dragon) {
  if (dragon.id == -1) return card.Emtpy();
  card.ShowDragon();
  card.InitData(dragon.id, dragon.star);
}
static int32_t AuraOf(const std::vector<BattleDragonInfo>& team) {
  return DataSystem::Instance().CampTeamBuff(CampsOf(IdsOf(team))).pattern;
}

// --- the guards ---

void DlgChallengeTowerInfo::InitEnemyCards(int32_t level) {
  // The correction changes only the total on show, not the guards: a sum of 12000 with a fix of
  // -500 reads as 11500.
  const int64_t fix = CfgMgr::GetRecordById<Config::challenge_tower>(level)->battlepowerfix();
  enemyDragonPowerTxt->text = engine::NumberText(TestGetChallengeTowerLevelPower(level) + fix, "N0");
  SetEnemyAuraInfo();
}

int32_t DlgChallengeTowerInfo::TestGetChallengeTowerLevelPower(int32_t level) {
  // The cards below append to this list, so without clearing it the guards of the floor shown
  // before would join the fight.
  enemyDragonCfg.clear();
  int64_t power = 0;
  for (const auto& guard : Tower::GuardsOf(level))
    power += InitOneEnemyCard(enemyDragonCards.at(size_t(guard.index)), guard.id, guard.level, guard.index);
  return int32_t(std::min<int64_t>(power, INT32_MAX));
}

int32_t DlgChallengeTowerInfo::InitOneEnemyCard(Card card, int32_t id, int32_t level, int32_t index) {
  // An empty slot is appended too, but adds no power. A guard's star isn't given, so it is derived
  // from its level, as is the break level in GetOneNPCDragonPower.
  BattleDragonInfo guard{index};
  if (id != -1) guard = {index, id, level, MemDragonMap::GetPlayerDragonStarByLevel(level)};
  enemyDragonCfg.push_back(guard);
  ShowCard(*card, guard);
  return id == -1 ? 0 : GetOneNPCDragonPower(id, level, guard.star);
}

int32_t DlgChallengeTowerInfo::GetOneNPCDragonPower(int32_t id, int32_t level, int32_t star) {
  return DragonFigures::Of(id, level, star, DataSystem::GetDragonFakeBreakLv(level)).power;
}
void DlgChallengeTowerInfo::SetEnemyAuraInfo() { uiAuraItemEnemy->SetAuraImg(AuraOf(enemyDragonCfg)); }

// --- the player's team ---

void DlgChallengeTowerInfo::InitPlayerCards() {
  // With no team stored, the cards, the list and the total stay as they are. AutoFillFormation
  // calls this again once its save is answered.
  if (Player().extInfo.challengetowersupdragons().empty()) return;
  playerDragonCfg.clear();
  int64_t power = 0;
  for (int32_t index = 0; index < towerSlots; ++index) power += InitOnePlayerCard(index);
  playerDragonPowerTxt->text = engine::NumberText(power, "N0");
  SetPlayerAuraInfo();
}

int32_t DlgChallengeTowerInfo::InitOnePlayerCard(int32_t index) {
  const auto& rules = DataSystem::Instance();
  const auto id = int32_t(Tower::SavedTeam().at(size_t(index)).id());
  // A dragon that IsUsable refuses leaves the entry without one, so it is drawn as an empty slot
  // and counts for nothing.
  BattleDragonInfo dragon{index};
  if (FormationList::IsUsable(id))
    dragon = {index, id, FormationList::GetPlayerDragonLv(id), rules.GetHasDragonMaxStar(id),
              rules.GetDragonBreakLv(id)};
  playerDragonCfg.push_back(dragon);
  ShowCard(*playerDragonCards.at(size_t(index)), dragon);
  return dragon.id == -1 ? 0 : GetOnePlayerDragonPower(id, dragon.level, dragon.star);
}

// The star is ignored, which is why DlgChangeFormation can pass -1 for it.
int32_t DlgChallengeTowerInfo::GetOnePlayerDragonPower(int32_t id, int32_t level, int32_t) {
  return DragonFigures::Of(id, level).power;
}
void DlgChallengeTowerInfo::SetPlayerAuraInfo() { uiAuraItemPlayer->SetAuraImg(AuraOf(playerDragonCfg)); }

bool DlgChallengeTowerInfo::FormationIsEmpty() {
  return std::ranges::none_of(Tower::SavedTeam(), [](auto& slot) { return slot.id() > 0; });
}

void DlgChallengeTowerInfo::AutoFillFormation() {
  // Only a team without a single dragon is replaced. If the stage team is empty as well, the start
  // button still refuses, and the next opening tries again.
  if (FormationIsEmpty()) Tower::Save(Tower::StageTeam()).Then(this, [this](auto) { InitPlayerCards(); });
}

// --- the buttons ---

void DlgChallengeTowerInfo::EditBtnClickListener() { OpenDlg<DlgChangeFormation>(); }

void DlgChallengeTowerInfo::StartBtnClickListener() {
  if (FormationIsEmpty()) return UISystem::Instance().ShowAlertTableText("TEXT_SET_CHALLENGE_DRAGONS");
  // Both are static and must be set before either path below, as the scene is loaded or reloaded
  // for this fight. Within a running battle scene this dialog and the floor list are closed first,
  // and the scene is reused.
  GameBattleScene::LoadType = GameBattleScene::EGameBatleType::ChallengeTower;
  GameBattleScene::LoadData = {
      .challengeLevel = currLevel, .playerCfg = playerDragonCfg, .enemyCfg = enemyDragonCfg};
  if (!GameBattleScene::Instance) return GameBattleScene::Load();
  Close();
  if (const auto list = GetDlg<DlgChallengeTower>()) list->Close();
  GameBattleScene::Instance->ReloadChallengeTower();
}

FIELDS(DlgChallengeTowerInfo, enemyDragonCards, playerDragonCards, titleTxt, enemyDragonPowerTxt,
       playerDragonPowerTxt, startBtn, editBtn, uiAuraItemEnemy, uiAuraItemPlayer)

}  // namespace VelGame
