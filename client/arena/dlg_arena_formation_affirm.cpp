/*
 * Shows both sides of an arena fight before it starts. The caller sets the opponent and the kind
 * of arena first; enabling then runs InitView, which starts a routine that requests the opponent's
 * defence, reads the player's stored attack and draws both. The two formations are kept as maps
 * from a key, made of group and slot, to a dragon, and the tabs only choose which keys the cards
 * show. The start button hands these same maps to the arena's scene.
 */
#include "client/arena/dlg_arena_formation_affirm.h"

#include "client/arena/dlg_arena.h"
#include "client/arena/dlg_arena_formation_edit.h"
#include "client/arena/opponent_dialogs.h"
#include "client/battle/scenes/game_arena_scene.h"
#include "client/data/data_system.h"
#include "client/net/requests.h"
#include "client/ui/ui_system.h"

namespace VelGame {

void DlgArenaFormationAffirm::OnCreated() {
  // Each side has its own tabs and its own group, so the player can compare any group with any
  // other.
  EnemyTabs().Bind(
      this, [this](bool isLeft) { EnemyTabClickListener(isLeft); },
      [this](int32_t group) { EnemyTabBtnJump(group); });
  PlayerTabs().Bind(
      this, [this](bool isLeft) { PlayerTabClickListener(isLeft); },
      [this](int32_t group) { PlayerTabBtnJump(group); });
  OnTap(editBtn, this, &DlgArenaFormationAffirm::PlayerFormationEditClickListener);
  OnTap(startBtn, this, &DlgArenaFormationAffirm::StartBtnClickListener);
}

void DlgArenaFormationAffirm::SetFormationInfo(int64_t id, const std::string& region, const std::string& name,
                                               bool revenge) {
  enemyID = id;
  isRevenge = revenge;
  PlayerParts::ShowName(enemyCountryImg, enemyNameTxt, region, name);
  PlayerParts::ShowOwnName(playerCountryImg, playerNameTxt);
}

Arena::EArenaFormationType DlgArenaFormationAffirm::AttackType() const {
  return IsHigher() ? Arena::EArenaFormationType::HigherAttack : Arena::EArenaFormationType::Attack;
}

// --- the two sides ---

void DlgArenaFormationAffirm::InitView() {
  RefreshTabChangeView();
  // The formation editor calls InitView as well after saving an attack, and a closed dialog must
  // not send a request then.
  if (IsOpen()) Start(IE_SetFormation());
}

engine::Routine DlgArenaFormationAffirm::IE_SetFormation() {
  if (IsHigher())
    co_await IE_GetEnemyHigherDefenseFormation();
  else
    co_await IE_GetEnmeyNormalDefenseFormation();
  // Read only now, after the wait, so that it is the attack stored at the moment of drawing. Both
  // sides then change together.
  playerFormationDic = Arena::Stored(AttackType());
  RefreshEnemyFormation();
  RefreshPlayerFormation();
}

// Without a reply there is no fight: it would be fought against the dragons of the opponent before.
template <class Message>
engine::Routine DlgArenaFormationAffirm::IE_GetDefense() {
  Message request;
  request.set_playerid(enemyID);
  const auto reply = co_await Request(request);
  // A failed request leaves an empty formation, which clears the opponent's cards and brings the
  // power to 0 instead of keeping the figures of the one before.
  enemyFormationDic = reply ? Arena::ByIndex(reply->dragons()) : ArenaFormation();
  SetUsable(startBtn, bool(reply));
}
engine::Routine DlgArenaFormationAffirm::IE_GetEnmeyNormalDefenseFormation() {
  return IE_GetDefense<Msg::ArenaDefense>();
}
engine::Routine DlgArenaFormationAffirm::IE_GetEnemyHigherDefenseFormation() {
  return IE_GetDefense<Msg::HigherArenaDefense>();
}

// Draws one group: the card at position 2 shows the dragon under firstKey + 2. A key that is
// missing, or whose dragon isShown turns down, is drawn from a default entity, so a card never
// keeps its former dragon. There must be a label for each card, since labels.at throws otherwise.
// Own cards pass -1 in place of a star.
static void ShowGroup(const ArenaFormation& formation, int32_t firstKey, const auto& cards,
                      const auto& labels, bool isOwn, bool (*isShown)(int64_t id)) {
  for (size_t slot = 0; slot < cards.size(); ++slot) {
    const auto found = formation.find(firstKey + int32_t(slot));
    const auto dragon =
        found != formation.end() && isShown(found->second.id()) ? found->second : Msg::ArenaDragonEntity();
    PlayerParts::ShowDragon(*cards[slot], *labels.at(slot), dragon.id(), dragon.level(),
                            isOwn ? -1 : Arena::PossibleStar(dragon.star()));
  }
}

void DlgArenaFormationAffirm::RefreshEnemyFormation() {
  ShowGroup(enemyFormationDic, GetEnemyGroupCurrId(0), enemyCardList, enemyLvTextList, false,
            [](int64_t id) { return !MemDragonMap::IsLitDragon(int32_t(id)); });
  // Sums up all groups and not just the one on show, so the figure stays the same when the tab
  // changes. The sum is kept in 64 bits.
  int64_t power = 0;
  for (const auto& [key, dragon] : enemyFormationDic)
    power += Arena::PowerOfAnothers(dragon.id(), dragon.level(), dragon.star());
  enemyPowerTxt->text = engine::NumberText(power, "N0");
}

void DlgArenaFormationAffirm::RefreshPlayerFormation() {
  ShowGroup(playerFormationDic, GetPlayerGroupCurrId(0), playerCardList, playerLvTextList, true,
            FormationList::IsUsable);
  playerPowerTxt->text = engine::NumberText(Arena::PowerOf(playerFormationDic), "N0");
}

// --- the groups ---

void DlgArenaFormationAffirm::RefreshTabChangeView() {
  // The tabs are only shown in the higher arena. In the normal one the remembered group has no
  // effect on the cards, because KeyOf takes group 1 there whatever the index says.
  EnemyTabs().Show(IsHigher());
  EnemyTabs().Select(enemyGroupIdx);
  PlayerTabs().Show(IsHigher());
  PlayerTabs().Select(playerGroupIdx);
}

void DlgArenaFormationAffirm::EnemyTabBtnJump(int32_t idx) {
  // The index has to change before the refresh, which works out the first key from it.
  enemyGroupIdx = idx;
  EnemyTabs().Select(idx);
  RefreshEnemyFormation();
}

void DlgArenaFormationAffirm::PlayerTabBtnJump(int32_t idx) {
  playerGroupIdx = idx;
  PlayerTabs().Select(idx);
  RefreshPlayerFormation();
}

// --- the buttons ---

void DlgArenaFormationAffirm::PlayerFormationEditClickListener() {
  // The editor has to know which attack it is for before it opens. After a save it calls InitView
  // here, which brings the new formation onto the cards.
  GetDlg<DlgArenaFormationEdit>()->SetArenaFormationType(AttackType());
  OpenDlg<DlgArenaFormationEdit>();
}

bool DlgArenaFormationAffirm::HasGroup(int32_t group) const {
  return !GroupOf(playerFormationDic, group).empty();
}

void DlgArenaFormationAffirm::StartBtnClickListener() {
  auto& ui = UISystem::Instance();
  if (playerFormationDic.empty()) return ui.ShowAlertTableText("TEXT_ARENA_NEED_DRAGON");
  if (IsHigher() && HasGroup(1) && HasGroup(2) && !HasGroup(3))
    return ui.ShowAlertTableText("TEXT_ARENA_ALL_GROUP_NEED_DRAGON");

  // Set before the scene is loaded or reloaded, so that both ways lead to a fight with this
  // opponent and these formations.
  GameArenaScene::SetArenaData({.arenaType = IsHigher() ? EGameArenaType::AdcPvp : EGameArenaType::NorPVP,
                                .opponentID = enemyID,
                                .revengeance = isRevenge,
                                .playerDragons = playerFormationDic,
                                .enemyDragons = enemyFormationDic});
  if (!GameArenaScene::Instance) return GameArenaScene::Load();
  // The arena's scene is already running, so it is used again, and the dialogs over it are closed
  // first. The lobby gets Close and not CloseDlg, which would return to the board.
  GetDlg<DlgArena>()->Close();
  GetDlg<DlgArenaChallenge>()->Close();
  Close();
  GetDlg<DlgArenaBattleRecords>()->Close();
  GameArenaScene::Instance->ReloadArena();
}

FIELDS(DlgArenaFormationAffirm, enemyTabBtnL, enemyTabBtnR, playerTabBtnL, playerTabBtnR, editBtn, startBtn,
       enemyCountryImg, playerCountryImg, enemyPowerTxt, enemyNameTxt, playerPowerTxt, playerNameTxt,
       enemyCardList, playerCardList, enemyTabBtnList, playerTabBtnList, enemyLvTextList, playerLvTextList)

}  // namespace VelGame
