/*
 * Runs the arena's lobby: enabling it leads through Init to a routine that waits for the player's
 * standing, shows it, and then asks for the leaders. The list and later changes of rank come back
 * as events through OnGameDataEvent. The last reply stays in playerData until the dialog is
 * disabled; a pushed rank, the award button and the records button do nothing while it is empty.
 */
#include "client/arena/dlg_arena.h"

#include "client/arena/dlg_arena_award.h"
#include "client/arena/dlg_arena_formation_edit.h"
#include "client/arena/opponent_dialogs.h"
#include "client/arena/team_previews.h"
#include "client/battle/scenes/game_arena_scene.h"
#include "client/core/common_utils.h"
#include "client/core/time_system.h"
#include "client/data/data_system.h"
#include "client/net/requests.h"
#include "client/ui/small_widgets.h"

namespace VelGame {

void DlgArena::OnCreated() {
  scrollRect->SetRow(this, &DlgArena::OnItemRender);
  // When the countdown ends, Init runs again and asks for the new standing.
  refreshTime->endCallBack.Add(this, &DlgArena::Init);
  OnTap(rewordBtn, this, &DlgArena::OpenAward);
  OnTap(challengeBtn, this, &DlgArena::OpenChallenge);
  OnTap(defenceBtn, this, &DlgArena::OpenDefence);
  OnTap(recordsBtn, this, &DlgArena::OpenRecords);
}

void DlgArena::OnStarted() {
  if (GameArenaScene::Instance) FightScene::MakeExit(*this, [this] { CloseDlg(); });
}
void DlgArena::CloseDlg() {
  if (GameArenaScene::Instance) GameArenaScene::Instance->ReturnToBoard();
}

void DlgArena::OnEnabled() {
  Init();
  Player().ListenWhileEnabled(this, &DlgArena::OnGameDataEvent);
}

void DlgArena::OnDisabled() {
  playerData.reset();
  if (refreshTime) refreshTime->SetEnabled(false);  // until the next reply tells the time
}

// --- what the server says ---

void DlgArena::Init() {
  // The formation editor calls this too after a save, perhaps while the lobby is closed; then only
  // the name is set and no request goes out.
  PlayerParts::ShowOwnName(countryImg, userName);
  if (IsOpen()) Start(GetArenaRanking());
}

engine::Routine DlgArena::GetArenaRanking() {
  // The standing comes first because ShowPlayerRankData drops a pushed rank as long as playerData
  // is empty. Without a reply the list is still asked for.
  if (const auto info = co_await Arena::Standing()) ShowPlayerData(*info);
  co_await Request(Msg::ArenaCombatseList());  // the leaders and the rank come as pushes
}

void DlgArena::ShowPlayerData(const Msg::ArenaPlayerInfoResponse& data) {
  // Has to be stored before ShowPlayerRankData below, which returns at once without it.
  playerData = data;
  PlayerParts::ShowOwnName(countryImg, userName);
  SetPlayerPowerTxt(data.defensenum());
  ArenaScoreTxt->text = std::to_string(data.integral());
  ShowPlayerRankData(data.rank());
  PlayerParts::CountToSeasonEnd(*refreshTime, data.refreshtime());
}

void DlgArena::ShowPlayerRankData(int32_t rank) {
  if (!playerData) return;
  // The new rank goes into the stored reply as well, so that OpenAward passes on the latest one;
  // the score stays that of the reply.
  playerData->set_rank(rank);
  rankingTxt->text = PlayerParts::ArenaPlaceText(rank, playerData->integral());
}

void DlgArena::SetPlayerPowerTxt(int32_t DefenseNum) {
  powerTxt->text = engine::NumberText(DefenseNum, "N0");
}

void DlgArena::OnGameDataEvent(EEventType type, const GEventArg& arg) {
  if (type == EEventType::NotifyArenaPlayerInfo) {
    if (const auto* rank = arg.Get<int32_t>(0)) ShowPlayerRankData(*rank);
  } else if (type == EEventType::NotifyArenaList) {
    if (const auto* list = arg.Get<std::vector<Msg::ArenaPlayerEntity>>(0)) SetRankingListData(*list);
  }
}

void DlgArena::SetRankingListData(const std::vector<Msg::ArenaPlayerEntity>& list) {
  // Each push replaces the whole list. The rank is just the place in it: the first leader gets 1,
  // the second 2.
  scrollRect->Clear();
  for (int32_t rank = 0; const auto& leader : list) scrollRect->Add(TurItemData{++rank, leader});
}

void DlgArena::OnItemRender(engine::Object& row, const TurItemData& data, bool isRefresh) {
  if (isRefresh) row.Find<ArenaItem>()->InitView(data);
}

// --- the buttons ---

void DlgArena::OpenAward() {
  if (!playerData) return;
  // The award dialog wants the time that is left, not the moment of the end: with an end at 5000
  // and a clock at 4400 it gets 600.
  const int64_t left = refreshTime->deathTime - TimeSystem::GetNowUTCTimeStamp();
  GetDlg<DlgArenaAward>()->SetPlayerInfo(left, playerData->rank(), playerData->integral());
  OpenDlg<DlgArenaAward>();
}

void DlgArena::OpenChallenge() {
  GetDlg<DlgArenaChallenge>()->SetIsHigherArena(isHigherArena);
  OpenDlg<DlgArenaChallenge>();
}

void DlgArena::OpenDefence() {
  GetDlg<DlgArenaFormationEdit>()->SetArenaFormationType(Arena::EArenaFormationType::Defense);
  OpenDlg<DlgArenaFormationEdit>();
}

void DlgArena::OpenRecords() {
  if (!playerData) return;
  GetDlg<DlgArenaBattleRecords>()->Init(isHigherArena, Arena::FreeFights(*playerData, isHigherArena));
  OpenDlg<DlgArenaBattleRecords>();
}

FIELDS(DlgArena, isHigherArena, countryImg, userName, rankingTxt, powerTxt, ArenaScoreTxt, rewordBtn,
       challengeBtn, recordsBtn, defenceBtn, refreshTime, scrollRect)

// --- a leader ---

void ArenaItem::OnCreated() {
  // The row's data is read at the tap, not at the binding, so a row that InitView has filled again
  // opens the leader it shows now.
  OnTap(object(), this, [this] { DlgArenaTeamPreview::OpenFor(data.rankInfoEntity); });
}

void ArenaItem::InitView(const DlgArena::TurItemData& shown) {
  data = shown;
  const auto& leader = data.rankInfoEntity;
  ShowRank(data.idx, leader.change(), leader.region(), leader.name(), leader.integral());
  powerText->text = CommonUtils::AbbreviateNumber1(leader.defensenum());
}

FIELDS(ArenaItem, powerText)

}  // namespace VelGame
