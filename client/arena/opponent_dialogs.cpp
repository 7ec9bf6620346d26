/*
 * Offers arena fights from two lists: the opponents of the day's choice and the records of past
 * fights, where a revenge may be open. Each dialog fetches its records and builds rows that keep
 * their own copy of the opponent. A tap on a row previews that player's team, while its fight
 * buttons lead through Challenge to the formation dialog. Whether a fight is free comes from the
 * player's standing in the first list, and from the caller of Init in the second.
 */
#include "client/arena/opponent_dialogs.h"

#include "client/arena/dlg_arena.h"
#include "client/arena/dlg_arena_formation_affirm.h"
#include "client/arena/team_previews.h"
#include "client/battle/scenes/game_arena_scene.h"
#include "client/core/lang_system.h"
#include "client/data/arena.h"
#include "client/data/data_system.h"
#include "client/net/requests.h"
#include "client/shop/dlg_shop.h"
#include "client/ui/ui_system.h"

namespace VelGame {

// Takes both kinds of record, since each has an id, a region and a name. A free fight skips the
// check for scrolls; any other needs at least one of that arena's.
static void Challenge(const auto& opponent, bool isHigher, bool isFree, bool isRevenge) {
  if (!isFree && Arena::Scrolls(isHigher) < 1)
    return UISystem::Instance().ShowAlertTableText("TEXT_NOT_ENOUGH_CHALLENGE_NUM");
  using enum DlgArenaFormationAffirm::EArenaFormationAffirmType;
  const auto affirm = GetDlg<DlgArenaFormationAffirm>();
  // The opponent and the arena are set before the dialog opens.
  affirm->SetFormationInfo(opponent.id(), opponent.region(), opponent.name(), isRevenge);
  affirm->SetArenaFormationAffirmType(isHigher ? Higher : Normal);
  OpenDlg<DlgArenaFormationAffirm>();
}

// --- the opponents ---

void DlgArenaChallenge::OnCreated() {
  OnTap(badgeAddBtn, this, &DlgArenaChallenge::OpenShop);
  // A refresh asks for the standing too, so the rows also learn how many free fights are left.
  OnTap(refreshBtn, this, [this] { Start(GetPlayerInfoAndChallengeList()); });
}

void DlgArenaChallenge::OnEnabled() {
  Player().ListenWhileEnabled(this, &DlgArenaChallenge::ShowScrolls, {EEventType::UpdatePlayerRes});
  Init();
}

void DlgArenaChallenge::Init() {
  // The scrolls are known locally, so they show without waiting for the requests.
  ShowScrolls();
  Start(GetPlayerInfoAndChallengeList());
}

void DlgArenaChallenge::ShowScrolls() {
  challengeNumTxt->text = std::to_string(Arena::Scrolls(isHigherArena));
}

engine::Routine DlgArenaChallenge::GetPlayerInfoAndChallengeList() {
  const auto info = co_await Arena::Standing();
  if (!info) co_return;  // without it, no row could say what a fight costs
  // This has to come before the list, because each row reads playerInfo to choose between its free
  // and its paid button.
  ShowPlayerData(*info);
  // The two arenas have separate requests. If no list comes back, the old rows stay.
  if (isHigherArena) {
    if (const auto list = co_await Request(Msg::HigherArenaCombatseList())) ShowListData(list->records());
  } else {
    if (const auto list = co_await Request(Msg::NormalArenaCombatseList())) ShowListData(list->records());
  }
}

void DlgArenaChallenge::ShowListData(
    const google::protobuf::RepeatedPtrField<Msg::ArenaPlayerEntity>& records) {
  SetShown(emptyNote, records.empty());
  FillRows<ArenaChallengeItem>(
      scrollviewContent, arenaChallengeItem, records,
      [this](auto& row, auto& opponent) { row.Init(opponent, playerInfo, isHigherArena); });
}

// In the arena's scene the lobby stays: it is the only way out.
void DlgArenaChallenge::OpenShop() {
  if (!GameArenaScene::Instance) {
    Close();
    GetDlg<DlgArena>()->Close();
  }
  OpenDlg<DlgShop>();
}

FIELDS(DlgArenaChallenge, badgeAddBtn, refreshBtn, scrollviewContent, arenaChallengeItem, emptyNote,
       challengeNumTxt)

void ArenaChallengeItem::OnCreated() {
  // The handlers read cfgData when tapped, so binding them once is enough even if Init gives the
  // row another opponent.
  OnTap(object(), this, [this] { DlgArenaTeamPreview::OpenFor(cfgData); });
  OnTap(btnCost, this, [this] { BattleBtnClick(false); });
  OnTap(btnFree, this, [this] { BattleBtnClick(true); });
}

void ArenaChallengeItem::Init(const Msg::ArenaPlayerEntity& cfg,
                              const Msg::ArenaPlayerInfoResponse& playerInfo, bool isHigherArena) {
  cfgData = cfg;
  isHieger = isHigherArena;
  PlayerParts::ShowName(countryImg, userNameTxt, cfg.region(), cfg.name());
  powerTxt->text = std::to_string(cfg.defensenum());
  rankLevelTxt->text = std::to_string(cfg.integral());
  // One button shows at a time: the free one with one or more free fights left, the paid one with
  // none.
  const bool isFree = Arena::FreeFights(playerInfo, isHigherArena) >= 1;
  SetShown(btnFree, isFree);
  SetShown(btnCost, !isFree);
}

void ArenaChallengeItem::BattleBtnClick(bool isFree) { Challenge(cfgData, isHieger, isFree, false); }

FIELDS(ArenaChallengeItem, countryImg, userNameTxt, powerTxt, rankLevelTxt, btnCost, btnFree)

// --- the records ---

void DlgArenaBattleRecords::Init(bool higher, int32_t freeCount) {
  // These are only kept for the rows, so they must be set before the records are drawn.
  isHigher = higher;
  freeBattleCount = freeCount;
}

engine::Routine DlgArenaBattleRecords::IE_GetBattleRecords() {
  // The request names no arena; isHigher only decides which arena a revenge is fought in.
  if (const auto reply = co_await Request(Msg::PlayerArenaRewards())) ShowListData(reply->records());
}

void DlgArenaBattleRecords::ShowListData(
    const google::protobuf::RepeatedPtrField<Msg::ArenaRewardsEntity>& records) {
  SetShown(emptyNote, records.empty());
  FillRows<ArenaBattleRecordItem>(
      scrollviewContent, arenaBattleRecordItem, records,
      [this](auto& row, auto& fight) { row.Init(isHigher, fight, freeBattleCount); });
}

FIELDS(DlgArenaBattleRecords, scrollviewContent, arenaBattleRecordItem, emptyNote)

static std::string AgeText(int32_t seconds) {
  constexpr int32_t minute = 60, hour = 60 * minute, day = 24 * hour;
  // The largest unit that fits is used, and the rest is dropped: 90000 seconds give 1 day, 7199
  // give 1 hour. A negative age reads as 0 seconds.
  if (seconds >= day) return TableFormat("TEXT_DAYS_AGO", seconds / day);
  if (seconds >= hour) return TableFormat("TEXT_HOURS_AGO", seconds / hour);
  if (seconds >= minute) return TableFormat("TEXT_MINUTES_AGO", seconds / minute);
  return TableFormat("TEXT_SECONDS_AGO", std::max(seconds, 0));
}

void ArenaBattleRecordItem::OnCreated() {
  OnTap(object(), this, [this] { DlgArenaTeamPreview::OpenFor(cfgData); });
  OnTap(btnRevenge, this, &ArenaBattleRecordItem::RevengeBtnClick);
}

void ArenaBattleRecordItem::Init(bool higher, const Msg::ArenaRewardsEntity& cfg, int32_t freeCount) {
  isHigher = higher;
  cfgData = cfg;
  freeBattleCount = freeCount;
  PlayerParts::ShowName(countryImg, userNameTxt, cfg.region(), cfg.name());
  // Any result other than 1 or 2 shows neither tag.
  SetShown(winTag, cfg.result() == 1);
  SetShown(failedTag, cfg.result() == 2);
  powerTxt->text = std::to_string(cfg.defensenum());
  // A loss brings its own minus sign and zero gets none: 15 reads "+15", 0 reads "0" and -8 reads
  // "-8".
  rankChangeTxt->text = (cfg.integral() >= 1 ? "+" : "") + std::to_string(cfg.integral());
  SetShown(btnRevenge, cfg.revengeance() == 1);
  SetShown(txtRevenge, cfg.revengeance() == 1);
  // The value is used as an age in seconds, not as a point in time.
  timeBefore->text = AgeText(int32_t(cfg.time()));
}

// There is one button for both cases, so the count given to Init decides whether the revenge is
// free.
void ArenaBattleRecordItem::RevengeBtnClick() { Challenge(cfgData, isHigher, freeBattleCount >= 1, true); }

FIELDS(ArenaBattleRecordItem, countryImg, userNameTxt, powerTxt, rankChangeTxt, timeBefore, winTag, failedTag,
       btnRevenge, txtRevenge)

}  // namespace VelGame
