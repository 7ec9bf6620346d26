/*
 * Fields the dragons of an arena match round by round and turns the judge's verdict into a further
 * round or a report. The match comes in through the static LoadData, while the round number and
 * the tallies live in ArenaSystem's table; Reset or NextWave must therefore run before BeginRound,
 * which reads them. BattleFinish starts a coroutine: IE_NextRound leads back to BeginRound,
 * IE_Outcome sends the report, shows the result and opens the lobby.
 */
#include "client/battle/scenes/game_arena_scene.h"

#include "client/arena/dlg_arena.h"
#include "client/arena/fight_result_dialogs.h"
#include "client/battle/scenes/fight_system.h"
#include "client/board/scene/dragon_controller.h"
#include "client/core/lang_system.h"
#include "client/data/item_system.h"
#include "client/net/requests.h"

namespace VelGame {

static constexpr int32_t higherRounds = 3;

static MemArena& Match() { return *ArenaSystem::Instance().memArena; }
FightJudge& GameArenaScene::Judge() const { return ArenaSystem::Instance(); }

void GameArenaScene::OnCreated() {
  Instance = this;
  Publish(DragonSystem::DragonSceneType::ArenaScene);
  memData->AddListener(&ArenaSystem::Instance(), &ArenaSystem::OnGameArenaEvent);
}

void GameArenaScene::OnStarted() {
  FightScene::OnStarted();
  ReloadArena();
}

void GameArenaScene::DebugSetDragon() {
  const auto formation = [](std::initializer_list<int32_t> ids) {
    ArenaFormation made;
    for (const int32_t id : ids) {
      auto& dragon = made[int32_t(made.size()) + 1];
      dragon.set_id(id);
      dragon.set_star(3);
      dragon.set_level(30);
      // The key above was computed before the entry was added, this index after it, so both come
      // out as 1, 2 and 3.
      dragon.set_index(int32_t(made.size()));
    }
    return made;
  };
  SetArenaData({.arenaType = EGameArenaType::NorPVP,
                .playerDragons = formation({25, 32, 50}),
                .enemyDragons = formation({21, 22, 23})});
}

// --- the rounds ---

void GameArenaScene::ReloadArena() {
  if (!LoadData) return;
  // Sets the step back to 1 first, because auras, dragons and title are all picked by it.
  ArenaSystem::Instance().Reset();
  BeginRound();
}

void GameArenaScene::InitAuraInfo(const ArenaFormationData& data) {
  const auto ids = [](const ArenaFormation& formation) {
    return IdsOf(GroupOf(formation, Match().arenaStep));
  };
  SetAuras(ids(data.playerDragons), ids(data.enemyDragons));
}

void GameArenaScene::BeginRound() {
  InitAuraInfo(*LoadData);
  // On a reload or in a later round the dragons of the last fight are still there, and have to go
  // before the new ones are set up.
  RemoveAllOldDragons();
  memData->InitGameArenaDragons(*LoadData, Match().arenaStep);
  Dragon->InitArenaDragon();
  // Finish() switched the fire off when the last round ended.
  Dragon->SetDragonFire(true);
  ShowTitle(
      LoadData->arenaType == EGameArenaType::AdcPvp
          ? TableFormat("TEXT_FIGHT_ROUND", Match().arenaStep, Match().successCount, Match().failedCount)
          : TableText("TEXT_MENU_ARENA"));
}

void GameArenaScene::BattleFinish(bool allNPCDie, bool allPlayerDie) {
  if (!LoadData) return;
  // Running out of time arrives as (false, true) and a double knockout as (true, true); both count
  // as lost.
  const bool won = allNPCDie && !allPlayerDie;
  if (LoadData->arenaType == EGameArenaType::NorPVP) {
    Start(IE_Outcome(won));
  } else if (LoadData->arenaType == EGameArenaType::AdcPvp) {
    auto& match = Match();
    ++(won ? match.successCount : match.failedCount);
    // All three rounds are fought, even after two wins. With two won and one lost, 1 < 2 makes the
    // match a win.
    Start(match.arenaStep < higherRounds ? IE_NextRound()
                                         : IE_Outcome(match.failedCount < match.successCount));
  }
}

engine::Routine GameArenaScene::IE_NextRound() {
  co_await engine::Seconds(pauseAfterFight);
  // The match may have gone with the scene during the pause.
  if (!LoadData) co_return;
  // Raises the step before BeginRound reads it; the tallies stay.
  ArenaSystem::Instance().NextWave();
  BeginRound();
}

// --- the outcome ---

static Msg::ArenaCombatse ReportOf(const ArenaFormationData& data, bool won) {
  Msg::ArenaCombatse report;
  report.set_opponentid(data.opponentID);
  report.set_result(won ? 1 : 2);
  report.set_revengeance(data.revengeance);
  report.set_arenatype(data.arenaType == EGameArenaType::AdcPvp);
  // The fraction is cut off: 61.9 is reported as 61.
  report.set_battletime(int32_t(Match().battleTime));
  return report;
}

// The others are errors, and the scrolls that the fight has cost.
static bool IsReward(const Msg::ItemExecRet& result) {
  constexpr int32_t arenaScroll = 52, higherArenaScroll = 53;
  return result.ret() != Msg::Err && result.staticid() != arenaScroll &&
         result.staticid() != higherArenaScroll;
}

// After a defeat the rewards are skipped, but errors and used scrolls are still carried out. Each
// item has a guard of its own, so that one which fails doesn't keep the rest from being booked.
static void TakeItems(const Msg::ArenaCombatseResponse& reply, const Msg::ArenaCombatse& report) {
  auto& items = ItemSystem::Instance();
  for (const auto& result : reply.itemret())
    if (!IsReward(result) || report.result() == 1)
      engine::Guarded("item result", [&] { items.ExecItem(result); });
}

// A refused report shows no result, and leads to the lobby all the same.
engine::Routine GameArenaScene::IE_Outcome(bool won) {
  co_await engine::Seconds(pauseAfterFight);
  const auto reply = co_await Request(ReportOf(*LoadData, won), TakeItems);
  if (reply && won) {
    std::vector<ShownItem> rewards;
    // The dialog lists the rewards alone, by the same test that TakeItems uses.
    for (const auto& result : reply->itemret())
      if (IsReward(result)) rewards.push_back(result);
    GetDlg<DlgArenaSuccess>()->InitData(reply->integral(), rewards);
    co_await IE_ShowResult(GetDlg<DlgArenaSuccess>());
  } else if (reply) {
    GetDlg<DlgArenaFailed>()->InitData(reply->integral());
    co_await IE_ShowResult(GetDlg<DlgArenaFailed>());
  }
  co_await engine::EndOfFrame();
  JumpToLoadingScene(-1);
}

// The index has no use here, unlike in the tower, where it marks a floor of the list.
void GameArenaScene::JumpToLoadingScene(int32_t) {
  ShowTitle("");
  OpenDlg<DlgArena>();
}

FIELDS(GameArenaScene)

}  // namespace VelGame
