#pragma once
#include <map>

#include "client/core/game_cfg.h"
#include "client/core/singleton.h"
#include "client/data/dragon_formula.h"
#include "client/data/mem_player.h"
#include "engine/system/clock.h"

namespace VelGame {

class MemGamePlay;

// How many dragons of each camp a team has.
struct TeamCampNum : std::map<int32_t, int32_t> {
  void Add(int32_t camp) { ++(*this)[camp]; }
  static TeamCampNum CreateMyTeam();  // the stage team
};

enum class ESkillType { Weapon, Character, Property, Belief };

// The rules: every question about what the player has, may do and must pay is asked here. Owns the player's
// table.
class DataSystem : public Singleton<DataSystem> {
 public:
  using AttackInfo = VelGame::AttackInfo;
  using TeamCampNum = VelGame::TeamCampNum;

  engine::Ref<MemPlayer> memPlayer;
  bool tipsEggEmpty = true;  // the tip about an empty egg stock has not been shown in this run

  void Init() override;

  // --- levels. A dragon without a level record is not owned: its level is -1. ---
  int32_t GetDragonNowLv(int32_t id) const;
  int32_t GetDragonNowExp(int32_t id) const;
  static int32_t GetDragonMaxExp(int32_t) { return GameCfg::PlayerDragonLevelMaxExp; }
  static bool DragonIsMaxLv(int32_t id, int32_t level);
  bool DragonIsMaxLv(int32_t id) const;
  bool IsCanLevel(int32_t id) const;  // it can be paid; neither cap nor break is looked at
  static int32_t GetDragonLvCostExp(int32_t level, int32_t quality);
  int32_t GetDragonLvCost(int32_t id) const;  // gold of the next level
  int32_t GetDragonLvCost(int32_t id, int32_t level) const;

  // What a screen shows while its level-up button is held.
  struct LevelStock {
    int64_t gold = 0;
    int32_t exp = 0, level = 0;
    int64_t dragonLvExp = 0;
  };
  // One step: pays for it and moves the stock on. False, with nothing changed, at the cap or without means.
  bool TryStepLevelUpDragon(int32_t id, LevelStock& stock);
  // Books the steps taken, all at once, and tells the server. gold and dragonLvExp: what they have cost.
  bool LevelUpDragon(int32_t gold, int32_t exp, int32_t dragonLvExp, int32_t id, int32_t& newLevel);
  bool LevelUpDragon(int32_t gold, int32_t exp, int32_t id, int32_t& newLevel) {
    return LevelUpDragon(gold, exp, 0, id, newLevel);
  }

  // --- breaks ---
  // At level 30, 60 and 100 of each hundred a dragon must break to go on. Its break level is the
  // level that it may reach: 30 at first. Skill lists and the server count the level of the last break made:
  // 0 at first.
  int32_t GetDragonBreakLv(int32_t id) const;
  int32_t GetDragonBreakLvForDB(int32_t id) const;
  static int32_t ConvertBreakLv2BreakLvForDB(int32_t breakLv);
  static bool DragonLvIsBreakLv(int32_t level);
  static int32_t GetDragonNearBreakLv(int32_t level);  // the break at or above the level
  static int32_t GetDragonFakeBreakLv(int32_t level);  // of a dragon that has made every break so far
  // Before it can level on. Also when its level is above its stars' limit, since its best copy was used up:
  // it can't break then.
  bool DragonNeedBreak(int32_t id, int32_t level) const;
  bool DragonNeedBreak(int32_t id) const;
  int32_t GetDragonMaxLvByStar(int32_t id) const;
  bool DragonCanBreak(int32_t id) const;  // its stars carry it further
  bool DragonCanBreak(int32_t id, int32_t level) const;
  bool IsCanBreak(int32_t id) const;  // a break is due and can be paid

  // --- skills. Four slots, see ESkillType; -1: no skill, not learned yet, or no further upgrade. ---
  using SkillSlots = std::array<int32_t, 4>;
  struct SkillLv {
    int32_t lv = -1, nextUpGrade = -1;  // the latter: the break that raises it
  };
  static SkillSlots GetDragonSkillIds(int32_t id);
  static SkillSlots GetDragonSkillMaxLv(int32_t id);
  // None for a slot without a skill.
  static std::optional<SkillLv> GetDragonOneSkillInfo(int32_t id, int32_t breakLvForDB, int32_t slot);
  std::array<SkillLv, 4> GetDragonSkillLvs(int32_t id) const;
  // Arguments of the skill's descriptions, "a,b;a,b;..." by level; none when they take none.
  static std::optional<std::string> GetDragonSkillParams(int32_t id, int32_t slot);
  int32_t GetDragonWeaponSkillLv(int32_t id, int32_t breakLv = -1) const;  // breakLv -1: the dragon's own
  // None for a dragon that isn't owned, or hasn't learned one by that break.
  std::optional<StatAddition> GetDragonPropertySkillAdd(int32_t id, int32_t breakLv) const;
  static bool DragonNeedChangeWeaponSkillByBreak(int32_t id, int32_t breakLv);

  // --- stars ---
  int32_t GetHasDragonMaxStar(int32_t id) const;  // the star that the player's dragon shows
  static int32_t GetDragonMaxStar(int32_t id);
  bool CurrStarDragonExit(int32_t id, int32_t star) const;
  // Whether the units, the main dragon's own among them, hold enough material for its next star.
  static bool CheckAddStarState(const Msg::DragonEntity& mainDragon, const DragonEntities& units);
  // Books a star that the server has granted.
  void DragonAddStar(DragonEntityPtr mainDragon, const DragonEntities& materials);

  // --- the stage team and its aura ---
  bool SupDragonInTeam(int32_t id) const { return GetSupDragonIndex(id) != -1; }
  int32_t GetSupDragonIndex(int32_t id) const;
  int32_t GetSupDragonNum(int32_t id) const { return memPlayer->GetDragonNum(id); }

  struct TeamBuff {
    int32_t attack, hp;  // in hundredths of a percent
  };
  std::array<TeamBuff, 5> teamBuff{{{1000, 1000}, {1500, 1500}, {1500, 2000}, {2500, 2500}, {4000, 4000}}};
  struct Aura {
    int32_t pattern = -1;  // index in teamBuff; -1: none
    int32_t addAtkPer = 0, addHpPer = 0;
  };
  Aura CampTeamBuff(const TeamCampNum& camps) const;
  Aura CampTeamBuff() const { return CampTeamBuff(TeamCampNum::CreateMyTeam()); }
  const std::string& GetTeamBuffInfo(int32_t pattern);  // the pattern in words

  // --- hits. The target takes the damage at once. None when one of the two is gone. ---
  // By a bullet. The fire point's schedule says what share of the source's damage per second it carries.
  template <class FirePoint>
  std::optional<AttackInfo> NormalDamage(engine::Ref<MemDragonMap> source, engine::Ref<MemDragonMap> target,
                                         const FirePoint& firePoint, bool isDotDamage) {
    const auto& schedule = firePoint.fireSchedule;
    return Hit(source, target, schedule ? schedule->GetDPSPercent() : 0, isDotDamage);
  }
  std::optional<AttackInfo> SkillDamage(engine::Ref<MemDragonMap> source, engine::Ref<MemDragonMap> target,
                                        float percent) {
    return Hit(source, target, percent, false);
  }

  // --- functions that open during play ---
  bool IsUnlockFunc(Msg::EUnlockFuncType funcType) const;
  void UnlockFunc(Msg::EUnlockFuncType funcType);

  // --- mail ---
  MailPtr GetPlayerMail(int64_t mailID) const;
  void ReadMail(MailPtr mail);
  void GetMailAttach(MailPtr mail);
  void GetMailAttach();  // of all unread mails
  void DelReadMail();

  // --- what the red dots ask ---
  bool CheckMailNotReceive() const { return memPlayer->newMailNum > 0; }
  bool CheckDragonUpgradeState() const;
  bool CheckDragonAddStarState() const;
  bool CheckEggNumState() const { return memPlayer->EnoughRes(EPlayerResType::NowEgg, 1); }

  // --- the merge scroll: a set of little dragons to be fed into it ---
  struct ScrollProgress {
    int32_t nowNum = 0, maxNum = 0;
  };
  ScrollProgress CheckMergeScrollState() const;
  static std::vector<int32_t> GetMergeScrollParts(int32_t scrollID);  // empty for an unknown scroll
  void CheckMergeScroll();                                            // feeds it from the board
  void GetMergeScrollDragon();                                        // claims it when it is complete
  void ActiveMergeScrollDragon();                                     // claims it

  void AddFullAutoMergeNum(int32_t addType);  // 0: for an advert, 1: for gems

  // --- the stage: tells the server of every change ---
  void OnGameStageEvent(EEventType type, const GEventArg& arg);
  // Tells the server of a changed team; runs to its end before a stage starts again.
  static engine::Routine UpdateStageDragons();

  // --- conversions ---
  static int32_t MapChapterIndex(int32_t index);  // the camp whose picture stands for a map, from 0
  static int32_t GetNowTimeStamp() { return int32_t(engine::Clock::UnixSeconds()); }
  static engine::DateTime UnixTimeStampToDateTime(double seconds) {
    return engine::Clock::Local(int64_t(seconds));
  }
  static int32_t ServerPosValue(float value) { return int32_t(value * 100); }
  static float ServerPos2Client(int32_t value) { return float(value) / 100; }

 private:
  static std::optional<AttackInfo> Hit(engine::Ref<MemDragonMap> source, engine::Ref<MemDragonMap> target,
                                       float percent, bool isDotDamage);
  void CollectMails(std::vector<int64_t> ids, bool one);
  void FeedMergeScroll(MemGamePlay& table, engine::Ref<MemDragonMap> dragon);
  static engine::Routine IE_AddAutoMerge(int32_t addType);

  std::map<int32_t, std::string> teamBuffInfo_;
};

// The player's table.
inline MemPlayer& Player() { return *DataSystem::Instance().memPlayer; }

}  // namespace VelGame
