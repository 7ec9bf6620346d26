/*
 * Fills the player's account and keeps its resources. ResetData sets up the made-up account that
 * serves until a login; InitData then replaces it with the server's two replies, writing the
 * resources without events, and registers for pushes at the end. From then on a resource changes
 * through SetRes, which also starts or stops the refills of eggs and hatch charges and sends
 * UpdatePlayerRes. AddRes and CostRes build on it, and added experience goes on to PlayerLevelUp.
 */
#include "client/data/mem_player.h"

#include <limits>

#include "client/config/cfg_mgr.h"
#include "client/core/game_cfg.h"
#include "client/data/arena.h"
#include "client/data/item_system.h"
#include "client/data/mem_game_play.h"
#include "client/data/text_values.h"

namespace VelGame {

// --- the table as it is without an account, and the login ---

void MemPlayer::ResetData() {
  isPlaceholder = true;
  playerRes_.Clear();
  // The values follow the order of EPlayerResType, so a type put in between needs its value at the
  // same place, or all later ones shift.
  for (const int64_t value :
       {0, 10, 1, 50, 200, 200, 72, 200, 100, 100, 6, 12, 5, 0, 0, 10, 1, 1, 1, 100, 200, 0, 0, -1, 10, 0, 0})
    playerRes_.Add(value);
  extInfo.Clear();
  items.clear();
  dragons.Clear();
  dragonLvs.Clear();
  unlockTypes.clear();
  graduateSchoolData.clear();
  arenaAttackFormation.clear();
  arenaDefenseFormation.clear();
  arenaHigherAttackFormation.clear();
  arenaHigherDefenseFormation.clear();
  // Sets the size for good: InitData fills these ten places and never adds one.
  mergeJumpState.assign(10, 0);
  mergescrollInfo.clear();
  // What another account has waiting is none of this one's.
  hasAchievementRewards = false;
  achievementRewardsNum = -1;
  egg_.fixTime = hatchEgg_.fixTime = 0;
  ItemSystem::Instance().ForgetWaitingDragons();
  StartRecoverHatchEggNum();
  StartRecoverEggNum();

  // Ids 21 to 50, both included, with five units each at the lowest star.
  for (int32_t id = 21; id <= 50; ++id) {
    auto entity = std::make_shared<Msg::DragonEntity>();
    entity->set_id(id);
    entity->set_star(GameCfg::MinSupDragonStar);
    entity->set_num(5);
    AddDragonEntity(std::move(entity));
  }
  for (int32_t type = 0; type <= Msg::EUFCount; ++type) unlockTypes.push_back(type);
  for (const int32_t id : {GameCfg::ItemDragonQualityShard1, GameCfg::ItemRandomMS}) {
    items.push_back(std::make_shared<Msg::ItemEntity>());
    items.back()->set_id(id);
    items.back()->set_num(100);
  }
  // These two replace the values from the list above and, going through SetRes, are announced to
  // listeners.
  SetRes(EPlayerResType::DragonLvExp, 10000);
  SetRes(EPlayerResType::Gold, 10000);
  for (int32_t i = 0; i < 13; ++i) {
    graduateSchoolData[i].set_level(1);
    graduateSchoolData[i].set_lock(true);
  }
}

// The highest level that has figures. Beyond all levels, the table has the little dragons.
static constexpr int32_t beyondAllLevels = 10000;
// With rows for levels 1 to 200 and one for 10000 the answer is 200. It is never below 1, even for
// an empty table.
static int32_t TopLevel() {
  int32_t top = 1;
  for (auto& row : CfgMgr::GetTable<Config::playerdragon_prop>()->records())
    if (row.level() < beyondAllLevels) top = std::max(top, row.level());
  return top;
}

void MemPlayer::InitData(const Msg::PlayerLogin1Response& login1, const Msg::PlayerLogin2Response& login2) {
  isPlaceholder = false;
  playerID = login2.id();
  playerName = login2.name();
  playerRegion = login2.region();
  AdsIndex = login2.adsindex();
  FBAccountName = login2.fbaccountname();
  FBCount = login2.fbcount();

  // Written straight into their places: nobody is told before the whole table is filled.
  using enum EPlayerResType;
  const auto hundredths = [](float seconds) {
    // Resources are whole numbers, so 1.5 seconds are kept as 150. The upper bound keeps the
    // product within 32 bits, and NaN fails both comparisons and gives 0.
    return seconds > 0 && seconds < 1e7f ? int32_t(seconds * 100) : 0;  // all else is nonsense
  };
  playerRes_[Gold] = login2.gold();
  playerRes_[Gem] = login2.gem();
  playerRes_[Level] = login2.lv();
  playerRes_[Exp] = login2.exp();
  playerRes_[NowEgg] = login2.nowegg();
  playerRes_[MaxEgg] = login2.maxegg();
  playerRes_[EggCD] = hundredths(login2.eggcd());
  playerRes_[HatchEggCD] = hundredths(login2.hatcheggcd());
  playerRes_[NowHatchEggNum] = login2.nowhatcheggnm();
  playerRes_[MaxHatchEggNum] = login2.maxhatcheggnum();
  playerRes_[MaxSupDragonNum] = login2.maxsupdragonnum();
  playerRes_[MaxLitDragonNum] = login2.maxlitdragonnum();
  playerRes_[RewardDragonCD] = hundredths(login2.rewarddragoncd());
  playerRes_[GraduateCoin] = login2.graduatecoin();
  playerRes_[SmallDragonLimit] = login2.smalldragonlimit();
  playerRes_[AutoMergeSmallDragonLimit] = login2.automergesmalldragonlimit();
  playerRes_[QuickBattleCount] = login2.quickbattlecount();
  playerRes_[ChallengeTowerLevel] = login2.challengetowerlevel();
  playerRes_[DragonLvExp] = login2.dragonlvexp();
  playerRes_[DragonBreakStone] = login2.dragonbreakstone();
  playerRes_[MSPower] = login2.mspower();
  playerRes_[GachaMergeScroll] = login2.gachamergescroll();
  playerRes_[AutoMergeLimitCount] = login2.automergelimitcount();
  playerRes_[ACScrollNum] = login2.acscrollnum();
  playerRes_[SeniorACScrollNum] = login2.senioracscrollnum();
  mergescrollInfo = login2.mergescroll();
  const std::string_view scroll = mergescrollInfo;
  // Takes the number before the first comma: "12,5,7" gives 12. Without a comma the whole text is
  // read, and an empty one gives 0.
  playerRes_[MergeScroll] = ToNumber<int32_t>(scroll.substr(0, scroll.find(','))).value_or(0);

  extInfo = login1.playerextinfo();
  items = Share(extInfo.items());
  // The bag lives in items alone from here on; a second list in extInfo would fall out of step
  // with it.
  extInfo.clear_items();
  // A count above the limit starts again from 0: with a limit of 5, 7 becomes 0 and 5 stays.
  if (login2.automergelimitcount() < extInfo.hasautomergelimitcount()) extInfo.set_hasautomergelimitcount(0);

  // Removes the made-up dragons too, which would otherwise mix with the player's own.
  dragons.Clear();
  for (auto& entity : Share(login2.dragons()))
    if (const auto id = int32_t(entity->id()); CfgMgr::FindRecord<Config::dragon_map>(id)) {
      entity->set_star(std::min(entity->star(), GameCfg::MaxSupDragonStar));
      dragons[id].push_back(entity);
    } else {  // every question about the collection looks its dragons up
      engine::Log::Error("The server knows a dragon that this version doesn't: " + std::to_string(id));
    }
  dragonLvs.Clear();
  // Levels above the highest one with figures are cut down to it, since a lookup would find no row
  // for them. The loop's first part reads the table once, not once per record.
  for (const int32_t top = TopLevel(); auto& record : Share(login2.dragonlvs())) {
    record->set_lv(std::min(record->lv(), top));
    record->set_breaklv(std::min(record->breaklv(), beyondAllLevels));
    dragonLvs[int32_t(record->id())] = record;
  }
  unlockTypes.assign(login2.unlockfunctypes().begin(), login2.unlockfunctypes().end());
  graduateSchoolData.clear();
  for (int i = 0; i < login2.graduateschool_size(); ++i) graduateSchoolData[i] = login2.graduateschool(i);

  // A 0 changes nothing, so after ResetData the number stays at -1, not known.
  if (login2.hasachievement() > 0) {
    hasAchievementRewards = true;
    achievementRewardsNum = login2.hasachievement();
  }
  hasDailyQuest = login2.hasdailyquest() > 0;
  newMailNum = login2.newmailnum();
  // Emptied first, so a login without a reward doesn't keep the one from an earlier login.
  loginRewardRes.reset();
  if (login2.has_loginres()) loginRewardRes = login2.loginres();

  nextHatchDragonId = login2.hatchjumpdragonid();
  // Bounded by both lists: of twelve values sent, the first ten are used; with eight, the last two
  // places keep what they had.
  for (size_t i = 0; i < mergeJumpState.size() && int(i) < login2.mergejumpstate_size(); ++i)
    mergeJumpState[i] = login2.mergejumpstate(int(i));

  arenaHigherAttackFormation = Arena::ByIndex(login2.higherattackdragons());
  arenaHigherDefenseFormation = Arena::ByIndex(login2.higherdefensedragons());
  arenaAttackFormation = Arena::ByIndex(login2.attackdragons());
  arenaDefenseFormation = Arena::ByIndex(login2.defensedragons());
  // Comes last, so that a push finds the account already filled.
  RegisterMessage();
}

// --- resources ---

static bool IsResource(EPlayerResType type) {
  return type >= EPlayerResType::Gold && type < EPlayerResType::Count;
}

int64_t MemPlayer::GetRes(EPlayerResType type) const { return IsResource(type) ? playerRes_[type] : -1; }

void MemPlayer::SetRes(EPlayerResType type, int64_t value) {
  if (!IsResource(type)) return;
  // Hatch charges never exceed their maximum as it is now. When both rise, the maximum has to be
  // set first, or the new number is cut to the old limit.
  if (type == EPlayerResType::NowHatchEggNum) value = std::min(value, GetRes(EPlayerResType::MaxHatchEggNum));
  // A number set to exactly its maximum stops its refill; any other change of the number or the
  // maximum starts one unless it is running. With a maximum of 10, setting 10 stops it and setting
  // 9 starts it.
  for (Refill* refill : {&egg_, &hatchEgg_})
    if (type == refill->now && value == GetRes(refill->max))
      refill->running.Stop();
    else if ((type == refill->now || type == refill->max) && !refill->running)
      StartRecover(*refill);
  // Keeps the former value, so that the event can carry the new and the old one.
  const int64_t before = std::exchange(playerRes_[type], value);
  SendEvent(EEventType::UpdatePlayerRes, type, value, before);
}

// A fortune beyond what can be counted stays the largest one.
static int64_t Sum(int64_t a, int64_t b) {
  int64_t sum;
  if (!__builtin_add_overflow(a, b, &sum)) return sum;
  // A sum can only overflow when both numbers have the same sign, so the sign of b alone tells
  // which end was passed.
  return b > 0 ? std::numeric_limits<int64_t>::max() : std::numeric_limits<int64_t>::min();
}

void MemPlayer::AddRes(EPlayerResType type, int64_t addNum) {
  // For a type that doesn't exist GetRes gives -1, but SetRes then ignores the call.
  SetRes(type, Sum(GetRes(type), addNum));
  if (type == EPlayerResType::Exp) PlayerLevelUp();
}

bool MemPlayer::CostRes(EPlayerResType type, int64_t costNum) {
  // With nothing left, even a cost of 0 is refused, and so is a type that doesn't exist, whose
  // amount reads as -1.
  if (!EnoughRes(type, costNum) || GetRes(type) < 1) return false;
  SetRes(type, Sum(GetRes(type), -costNum));
  return true;
}

// Experience counts from the current level, and each step up uses up its part. If levels 1 and 2
// need 100 and 150, a player at level 1 with 300 reaches level 3 and keeps 50. At the highest
// level it just adds up.
void MemPlayer::PlayerLevelUp() {
  int64_t level = GetRes(EPlayerResType::Level), exp = GetRes(EPlayerResType::Exp);
  while (level < GameCfg::MaxPlayerLevel) {
    const int64_t need = CfgMgr::GetRecordById<Config::player_lv_exp>(int32_t(level))->exp();
    if (exp < need) break;
    exp -= need;
    ++level;
  }
  // Written once after the loop, so several levels at a time make one event, not one per level.
  // SetRes rather than AddRes keeps the experience from starting this method again.
  if (level != GetRes(EPlayerResType::Level)) SetRes(EPlayerResType::Level, level);
  if (exp != GetRes(EPlayerResType::Exp)) SetRes(EPlayerResType::Exp, exp);
}

FIELDS(MemPlayer)

}  // namespace VelGame
