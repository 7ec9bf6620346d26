// The play scene's estimates of the balance. They are appended to files in the data folder's SteamPrint.
#include "client/arena/dlg_challenge_tower_info.h"
#include "client/board/scene/game_play_scene.h"
#include "client/core/lang_system.h"
#include "client/data/dragon_formula.h"
#include "client/data/mem_stage_chapter.h"
#include "client/ui/ui_system.h"
#include "engine/system/files.h"
#include "engine/system/text_format.h"

namespace VelGame {

// The name may come from a downloaded text: it must not lead out of the folder.
static std::string PrintFile(std::string name) {
  // Separators go first, then each pair of dots until none is left: "a/../b" becomes "a_.._b" and
  // then "a___b". Every replacement shortens the name, so the loop ends.
  std::ranges::replace_if(name, [](char c) { return c == '/' || c == '\\' || c == '\0'; }, '_');
  for (size_t at; (at = name.find("..")) != name.npos;) name.replace(at, 2, "_");
  return engine::Files::DataFolder() + "/SteamPrint/" + name;
}

// Throws when the line can't be written, which ends the whole print at its first failure instead
// of letting the loops above it go on for nothing.
static void PrintLine(const std::string& file, const std::string& line) {
  if (!engine::Files::Append(file, line + '\n')) throw std::runtime_error("the print has stopped");
}

// The power is a format argument rather than a float, since the tower's print passes an empty text
// when it has no number.
static void PrintPower(const std::string& file, int32_t level, const engine::FormatArgument& power) {
  PrintLine(file, engine::Format("第{0}关, 战斗力是:{1}", level, power));
}

// --- enemies ---

float GamePlayScene::GetAllNPCInfo(int32_t level, int32_t method, float& dps) {
  // Waves are summed by body type first, so the formulas run once for each type and not once for
  // each wave. Each wave counts as if it were made up of the first enemy of its group alone.
  std::map<ENPCBodyType, int32_t> counts;
  const auto waves = CfgMgr::GetTable<Config::stage_wave>();
  for (const auto& wave : waves->records()) {
    if (wave.wave_methon() != method) continue;
    const auto group = CfgMgr::GetRecordById<Config::enemy_type>(wave.enemy_type());
    // enemy_id(0) below must not be asked of an empty list, so a faulty row stops the print and is
    // named.
    if (group->enemy_id().empty())
      throw std::runtime_error(engine::Format("enemy_type {0} needs an enemy_id", group->id()));
    const auto enemy = CfgMgr::GetRecordById<Config::dragon_map>(group->enemy_id(0));
    counts[ENPCBodyType(enemy->npcbodytype())] += wave.enemy_num();
  }

  // The caller's dps may come in without a value, as from GetOneLevelNPCPower, so it has to be
  // cleared before the loop adds to it.
  float defense = dps = 0;
  for (const auto& [body, count] : counts) {
    // Body types outside the range from SmallNPC to Boss add nothing to either sum.
    if (count <= 0 || body < ENPCBodyType::SmallNPC || body > ENPCBodyType::Boss) continue;
    const float hp = DragonFormula::GetNPCHp(level, body), armor = DragonFormula::GetNPCArmor(level, body);
    // Hp counts double and armor 1.2 times, and the result is per enemy. The DPS below depends on
    // the level alone, not on the body: ten enemies of a type add 18 times the basic DPS.
    defense += DragonFormula::GetDragonDefense(2 * hp, 1.2f * armor, 0) * float(count);
    dps += DragonFormula::GetNPCBasicDPS(level) * 1.8f * float(count);
  }
  return defense;
}

float GamePlayScene::GetOneLevelNPCInfo(int32_t stage, float& dps) {
  return GetAllNPCInfo(stage, MemStageChapter::WaveSetOf(stage), dps);
}

float GamePlayScene::GetOneLevelNPCPower(int32_t level, int32_t method) {
  float dps;
  const float defense = GetAllNPCInfo(level, method, dps);
  // With a dps of 100 and a defense of 5000 this gives 50 + 100 = 150.
  return dps * 0.5f + defense * 0.02f;
}

float GamePlayScene::GetOneBossPower(int32_t level) {
  return GetOneLevelNPCPower(level, MemStageChapter::WaveSetOf(level));
}

void GamePlayScene::PrintBossPower() {
  const std::string file = PrintFile("boss战斗力.txt");
  // Every tenth level, a hundred lines in all. They are appended, so a second run adds them again
  // below the first.
  for (int32_t level = 10; level <= 1000; level += 10) PrintPower(file, level, GetOneBossPower(level));
  engine::Log::Info("printed " + file);
}

void GamePlayScene::PrintChallengeTowerBattlePower() {
  const std::string file = PrintFile("挑战塔信息3");
  const auto tower = FindDlg<DlgChallengeTowerInfo>();
  // The dialog is looked up once, before the loop. Without it each of the 200 floors still gets
  // its line, with the power left blank.
  for (int32_t floor = 401; floor <= 600; ++floor)
    if (tower)
      PrintPower(file, floor, tower->TestGetChallengeTowerLevelPower(floor));
    else
      PrintPower(file, floor, "");
  engine::Log::Info("printed " + file);
}

// --- the team that beats them ---

float GamePlayScene::GetPlayerDragonInfoByLevel(int32_t level, int32_t star, int32_t quality,
                                                float& defense) {
  constexpr int32_t anySuperDragon = 21;
  constexpr float team = 6;
  const StatAddition factors = DragonFormula::GetPlayerDragonAddition(anySuperDragon, level, star);
  const float hp = DragonFormula::GetPlayerDragonHp(level, quality, 0) * factors.hp;
  const float armor = DragonFormula::GetPlayerDragonArmor(level, quality, 0) * factors.armor;
  // Hp and armor are those of one dragon. Only the finished defense and the DPS are multiplied by
  // six, for a team of equals.
  defense = DragonFormula::GetDragonDefense(hp, armor, 0) * team;
  return DragonFormula::GetPlayerDragonBasicDPS(level, quality, 0) * factors.dps * team;
}

int32_t GamePlayScene::GetOneLevelMinPlayerInfo(int32_t stage, int32_t star, int32_t quality,
                                                int32_t playerStartLevel, const std::string& file) {
  float enemyDPS;
  const float enemyDefense = GetOneLevelNPCInfo(stage, enemyDPS);
  // Climbs from playerStartLevel to the first level that wins, prints that one line and returns
  // the level.
  for (int32_t level = playerStartLevel;; ++level) {
    float defense;
    const float dps = GetPlayerDragonInfoByLevel(level, star, quality, defense);
    // The time in which the enemies wear down half of the team's defense. With a defense of 1000
    // against a dps of 50 it is 10, and a team dps of 100 then wins against an enemyDefense below
    // 100 * 10 * 3 = 3000.
    const float time = defense * 0.5f / enemyDPS;
    const bool wins = dps * time * 3 > enemyDefense;
    // The search also ends at the last level that the table has, so a line for that level may show
    // a team that still loses.
    if (!wins && CfgMgr::FindRecord<Config::playerdragon_prop>(level + 1)) continue;
    // The last value is the time for the whole defense, divided by 60: a defense of 6000 against a
    // dps of 50 gives a time of 60 and prints 2.
    PrintLine(file, engine::Format("挑战第{0}关,敌人Defense={1},dps={2},玩家Defense={3},DPS={4},"
                                   "玩家星级={5},玩家等级={6},战斗时间={7}",
                                   stage, enemyDefense, enemyDPS, defense, dps, star, level, 2 * time / 60));
    return level;
  }
}

void GamePlayScene::PrintOneBossInfo(int32_t quality, int32_t star) {
  const std::string name = TableText(UISystem::Instance().uiCfg->dragonQualityName.at(size_t(quality)));
  const std::string file = PrintFile(engine::Format("{0}_{1}星", name, star));
  // Each stage starts from the level that the one before it needed, which spares trying the lower
  // levels again. The printed levels therefore never fall from one stage to the next.
  for (int32_t stage = 10, level = 1; stage < 1000; stage += 10)
    level = GetOneLevelMinPlayerInfo(stage, star, quality, level, file);
  engine::Log::Info("printed " + file);
}

void GamePlayScene::PrintBossInfo() {
  for (const int32_t quality : {1, 2})
    for (int32_t star = 3; star <= 10; ++star) PrintOneBossInfo(quality, star);
}

}  // namespace VelGame
