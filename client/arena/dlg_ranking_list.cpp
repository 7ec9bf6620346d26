/*
 * Shows the ranking of the selected tab and the player's own place in it. Opening the dialog or
 * tapping a tab starts GetRanking, and OnGameDataEvent fills the texts and the list when the
 * matching pushes arrive. Tapping a row fetches that player's team for the same board and opens it
 * in DlgPlayerTeamSet.
 */
#include "client/arena/dlg_ranking_list.h"

#include "client/arena/team_previews.h"
#include "client/data/data_system.h"
#include "client/data/mem_stage_chapter.h"
#include "client/net/requests.h"

namespace VelGame {

// Stages count from 0 but are shown from 1. Widening before the addition keeps the largest int32_t
// from overflowing.
static int64_t ShownStage(int32_t stage) { return int64_t(stage) + 1; }

void DlgRankingList::OnCreated() {
  for (int32_t id = 0; const auto& tab : bannerItemList) {
    tab->object().Need<TouchController>();
    OnTap(tab, this, [this, own = id++] { ClickTab(own); });
  }
  // Matches the initial currSelStageId of 0; ClickTab relies on that field naming the highlighted
  // tab.
  bannerItemList.at(0)->SetSelectState();
  turScrollList->SetRow(this, &DlgRankingList::OnItemRender);
}

void DlgRankingList::Init() {
  const auto stage = MemStageChapter::running;
  // A first value from local data, replaced when the player's rank is pushed.
  levelText->text =
      std::to_string(ShownStage(stage && stage->StageStepRes ? stage->StageStepRes->maxstagenum() : 0));
  PlayerParts::ShowOwnName(countryImg, userName);
  Start(GetRanking());
  Player().ListenWhileEnabled(this, &DlgRankingList::OnGameDataEvent);
}

void DlgRankingList::ClickTab(int32_t id) {
  // Deselecting comes first, so tapping the current tab leaves it selected and simply asks again.
  bannerItemList.at(size_t(currSelStageId))->SetNorState();
  currSelStageId = id;
  bannerItemList.at(size_t(id))->SetSelectState();
  Start(GetRanking());
}

engine::Routine DlgRankingList::GetRanking() {
  Msg::PlayerCurrentSRank own;
  // Tabs count from 0 and stage ids from 1, so the first tab asks for stage 1.
  own.set_stageid(currSelStageId + 1);
  co_await Request(own);
  Msg::RankRecords all;
  all.set_stageid(currSelStageId + 1);
  co_await Request(all);
}

void DlgRankingList::OnGameDataEvent(EEventType type, const GEventArg& arg) {
  if (type == EEventType::NotifyPlayerCurrentSRank) {
    const auto *rank = arg.Get<int32_t>(0), *stage = arg.Get<int32_t>(1);
    if (rank && stage) SetRankAndLevelText(*rank, *stage);
  } else if (type == EEventType::NotifyRankRecords) {
    if (const auto* records = arg.Get<std::vector<Msg::RankInfoEntity>>(0)) SetListviewData(*records);
  }
}

void DlgRankingList::SetRankAndLevelText(int32_t rank, int32_t stage) {
  // Below stage 1 there is no place to show. Stage 0 gives "-" and level 1; -1 and anything lower
  // give "-" and level 0.
  rankText->text = stage < 1 ? "-" : PlayerParts::PlaceText(rank);
  levelText->text = std::to_string(ShownStage(std::max(stage, -1)));
}

// --- the list ---

void DlgRankingList::SetListviewData(const std::vector<Msg::RankInfoEntity>& records) {
  turScrollList->Clear();
  // The rank is the record's position, so the order of the push is the order of the board.
  for (int32_t rank = 0; const auto& player : records) turScrollList->Add(TurItemData{++rank, player});
}

void DlgRankingList::InitList() {
  turScrollList->Clear();
  for (int32_t rank = 600; rank > 0; --rank) turScrollList->Add(TurItemData{rank, {}});
}

void DlgRankingList::OnItemRender(engine::Object& row, const TurItemData& entry, bool isRefresh) {
  if (!isRefresh) return;
  const auto& player = entry.rankInfo;
  row.Find<RankingListItem>()->InitView(entry.idx, player.change(), player.location(), player.name(),
                                        ShownStage(player.maxstage()));
  OnTap(row, this, [this, entry] { Start(ShowPlayerTeamset(entry)); });
}

// The entry is taken by value because the routine still needs it after the wait, when the caller's
// may be gone.
engine::Routine DlgRankingList::ShowPlayerTeamset(TurItemData entry) {
  Msg::PCDragonData request;
  request.set_playerid(entry.rankInfo.id());
  request.set_stageid(currSelStageId + 1);
  const auto team = co_await Request(request);
  if (!team) co_return;
  GetDlg<DlgPlayerTeamSet>()->InitTeamset(entry.rankInfo, *team);
  OpenDlg<DlgPlayerTeamSet>();
}

FIELDS(DlgRankingList, levelText, rankText, countryImg, userName, bannerItemList, turScrollList)
FIELDS(DlgRaskListBannerItem, image, normalBg, selectBg)
FIELDS(RankingListItem)

}  // namespace VelGame
