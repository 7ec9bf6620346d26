// Plays the first hour of the game coarsely and prints it stage by stage, for two players: one who only
// hatches, merges and fights, and one who also raises super dragons. The game server's account and the built
// tables give eggs, loot, prices and strength; aiming and dodging are replaced by a fixed share of hits.
//
//   balance TABLES [MINUTES]
#include <algorithm>
#include <array>
#include <cstdio>
#include <cstdlib>
#include <vector>

#include "server/rules.h"

namespace {

constexpr double frame = 0.1;
constexpr double playerHits = 0.65, enemyHits = 0.5;  // shots that meet a target
constexpr double tapTime = 1.2;                       // between two taps on the egg
constexpr double flight = 2.5;                        // from an enemy's appearance to its first shot
constexpr double timeLimit = 180;
constexpr double armorScale = 15997.5;
constexpr int topStep = 9, teamSize = 6, map = 1;
constexpr int firstGrowth = 10;  // the stage that opens the dragon screen
constexpr std::array easySets{6, 8, 9, 10, 11}, hardSets{1, 2, 4, 5, 7};
constexpr std::array bossSets{3, 26, 27};

struct Fighter {
  int id = 0, level = 1;
  double dps = 0, hp = 0, maxHp = 0, armor = 0;
  double age = 0;
};

struct Wave {
  const Config::stage_wave::Record* row;
  int sent = 0;
  double wait = 0;
};

// What the table prints about a stage when it is beaten for the first time.
struct Line {
  double minute, seconds;
  int losses;
  double littleDamage = 0, superDamage = 0;
  int superDragons = 0, topLevel = 0;
};

class Player {
 public:
  Player(const char* tables, bool raises)
      : raises_(raises), game_(tables, [this] { return clock_; }), tables_(game_.tables) {
    server::Rules().BeginAnew(game_);
    game_.random.seed(1);
    eggs_ = game_.Player().nowegg();
    charges_ = game_.Player().nowhatcheggnm();
  }

  std::vector<Line> Play(double minutes) {
    std::vector<Line> lines;
    int stage = 1, losses = 0;
    while (clock_ < minutes * 60) {
      double start = clock_;
      bool won = Fight(stage);
      if (won) Take(game_.WinLoot(map, stage - 1));
      if (won && stage > int(lines.size())) {
        Take(game_.FirstWinLoot(map, stage - 1));
        lines.push_back(Describe({.minute = start / 60, .seconds = clock_ - start, .losses = losses}));
        losses = 0;
      }
      if (!won) ++losses;
      if (raises_ && stage >= firstGrowth) RaiseLevels();
      Wait(won ? 2 : 3.5);
      stage = won ? stage + 1 : std::max(stage - 1, 1);
    }
    return lines;
  }

 private:
  int WaveSet(int stage) {
    if (stage <= 23) return tables_.Find<Config::early_map>(stage)->method();
    int pick = stage * (stage - 1) + 181981;
    if (stage % 10 == 0) return bossSets[(pick >> 2) % 3];
    return (stage % 10 <= 5 ? easySets : hardSets)[(pick >> 5) % 5];
  }

  template <class Table>
  const typename Table::Record& OfLevel(int level) {
    const auto& rows = tables_.All<Table>().records();
    return *std::ranges::find(rows, level, &Table::Record::level);
  }

  Fighter MakeEnemy(int stage, int group) {
    int level = stage <= 11 ? stage : (stage - 1) % 10 + 5 * ((stage + 9) / 10) - 4;
    const auto& row = OfLevel<Config::npcdragon_prop>(level);
    int id = tables_.Find<Config::enemy_type>(group)->enemy_id(0);
    Fighter enemy{.id = id, .level = level, .dps = row.npcdps()};
    switch (tables_.Find<Config::dragon_map>(id)->npcbodytype()) {
      case 0:
        enemy.hp = row.smallnpchp(), enemy.armor = row.smallnpcarmor();
        break;
      case 1:
        enemy.hp = row.normalnpchp(), enemy.armor = row.normalnpcarmor();
        break;
      case 2:
        enemy.hp = row.bignpchp(), enemy.armor = row.bignpcarmor();
        break;
      default:
        enemy.hp = row.bosshp(), enemy.armor = row.bossnpcarmor();
    }
    if (stage % 10 == 0) enemy.hp *= 2, enemy.armor *= 1.2, enemy.dps *= 1.8;
    return enemy;
  }

  // With the breaks that the level implies. Stars, skills and camps are left out.
  Fighter MakeDragon(int id, int level = 1) {
    const auto& kind = *tables_.Find<Config::dragon_map>(id);
    const auto& row = OfLevel<Config::playerdragon_prop>(kind.quality() ? level : 10000 + kind.step());
    Fighter dragon{
        .id = id, .level = level, .dps = row.raredps(), .hp = row.rarehp(), .armor = row.rarearmor()};
    if (kind.quality() == 2)
      dragon.dps = row.legenddps(), dragon.hp = row.legendhp(), dragon.armor = row.legendarmor();
    if (kind.quality() == 3)
      dragon.dps = row.herodps(), dragon.hp = row.herohp(), dragon.armor = row.heroarmor();
    double breaks = level > 60 ? 1.12 : level > 30 ? 1.06 : 1;
    dragon.dps *= breaks;
    dragon.maxHp = dragon.hp *= breaks;
    return dragon;
  }

  Line Describe(Line line) {
    for (const auto& dragon : littles_) line.littleDamage += dragon.dps;
    for (const auto& dragon : team_) {
      line.superDamage += dragon.dps;
      line.topLevel = std::max(line.topLevel, dragon.level);
    }
    line.superDragons = int(team_.size());
    return line;
  }

  bool Fight(int stage) {
    std::vector<const Config::stage_wave::Record*> rows;
    for (const auto& row : tables_.All<Config::stage_wave>().records())
      if (row.wave_methon() == WaveSet(stage)) rows.push_back(&row);
    for (auto* side : {&littles_, &team_})
      for (auto& dragon : *side) dragon.hp = dragon.maxHp;

    std::vector<Fighter> enemies;
    std::vector<Wave> waves;
    std::size_t next = 0;
    double countdown = rows[0]->enter_delay();
    for (double time = 0; time < timeLimit; time += frame) {
      countdown -= frame;
      bool beaten = next > 0 && enemies.empty() && waves.empty();
      if (beaten && next == rows.size()) return true;
      while (next < rows.size() && (countdown <= 0 || beaten)) {
        waves.push_back({rows[next++]});
        countdown = next < rows.size() ? rows[next]->enter_delay() : 0;
        beaten = false;
      }
      for (auto& wave : waves) {
        if ((wave.wait -= frame) > 0) continue;
        enemies.push_back(MakeEnemy(stage, wave.row->enemy_type()));
        wave.wait = wave.row->enemy_delay();
        ++wave.sent;
      }
      std::erase_if(waves, [](const Wave& wave) { return wave.sent >= wave.row->enemy_num(); });
      Wait(frame);
      if (!Fire(enemies)) return false;
    }
    return false;
  }

  // One frame of fire. Dragons aim at what is near, so that
  // their damage is spread. False when all have fallen.
  bool Fire(std::vector<Fighter>& enemies) {
    std::vector<Fighter*> dragons;
    for (auto* side : {&littles_, &team_})
      for (auto& dragon : *side)
        if (dragon.hp > 0) dragons.push_back(&dragon);
    auto hit = [](Fighter& target, double damage) {
      target.hp -= damage * frame * armorScale / (target.armor + armorScale);
    };
    for (std::size_t i = 0; i < dragons.size() && !enemies.empty(); ++i) {
      auto target = enemies.begin() + i % std::min<std::size_t>(enemies.size(), 3);
      hit(*target, dragons[i]->dps * playerHits);
      if (target->hp <= 0) enemies.erase(target);
    }
    for (auto& enemy : enemies)
      if ((enemy.age += frame) > flight && !dragons.empty())
        hit(*dragons[game_.Random(int(dragons.size()))], enemy.dps * enemyHits);
    return !dragons.empty() || littles_.empty();
  }

  // Time passes: eggs come back, the player taps and merges.
  void Wait(double seconds) {
    const auto& account = game_.Player();
    for (; seconds > 0; seconds -= frame) {
      clock_ += frame;
      if (eggs_ < account.maxegg()) eggs_ += frame / account.eggcd();
      if (charges_ < std::min<double>(account.maxhatcheggnum(), eggs_))
        charges_ += frame / account.hatcheggcd();
      tap_ -= frame;
      if (tap_ > 0 || charges_ < 1 || eggs_ < 1) continue;
      --charges_, --eggs_;
      tap_ = tapTime;
      AddLittle(1);
    }
  }

  void AddLittle(int step) {
    auto twin = std::ranges::find(littles_, step, &Fighter::id);
    if (twin == littles_.end()) {
      littles_.push_back(MakeDragon(step));
      return;
    }
    littles_.erase(twin);
    if (step < topStep) return AddLittle(step + 1);
    int drawn = game_.PickSuperDragon();
    if (team_.size() < teamSize && std::ranges::find(team_, drawn, &Fighter::id) == team_.end())
      team_.push_back(MakeDragon(drawn));
  }

  void Take(const std::vector<int>& loot) {
    server::Results results;
    game_.Give(&results, loot);
    for (std::size_t i = 0; i < loot.size(); i += 2)
      if (loot[i] == server::eggItem) eggs_ += loot[i + 1];
  }

  // Spends what there is, always on the lowest of the three strongest.
  void RaiseLevels() {
    auto& account = game_.Player();
    std::ranges::sort(team_, std::greater(),
                      [this](const Fighter& dragon) { return MakeDragon(dragon.id).dps; });
    while (!team_.empty()) {
      auto end = team_.begin() + std::min<std::ptrdiff_t>(team_.size(), 3);
      auto& dragon =
          *std::min_element(team_.begin(), end, [](auto& a, auto& b) { return a.level < b.level; });
      int quality = tables_.Find<Config::dragon_map>(dragon.id)->quality();
      const auto& coin = *tables_.Find<Config::dragon_lv_coin>(dragon.level);
      const auto& effort = *tables_.Find<Config::dragon_lv_exp>(dragon.level);
      int gold = quality == 1 ? coin.rarecoin() : quality == 2 ? coin.legendcoin() : coin.herocoin();
      int experience = quality == 1 ? effort.rarelv() : quality == 2 ? effort.legendlv() : effort.herolv();
      int stones = 0;
      if (const auto* pause = tables_.Find<Config::dragon_break_exp>(dragon.level)) {
        stones = pause->stone();
        experience += pause->exp();
      }
      if (account.gold() < gold || account.dragonlvexp() < experience ||
          account.dragonbreakstone() < stones || dragon.level >= 100)
        return;
      account.set_gold(account.gold() - gold);
      account.set_dragonlvexp(account.dragonlvexp() - experience);
      account.set_dragonbreakstone(account.dragonbreakstone() - stones);
      dragon = MakeDragon(dragon.id, dragon.level + 1);
    }
  }

  bool raises_;
  double clock_ = 0, tap_ = 0, eggs_ = 0, charges_ = 0;
  server::Game game_;
  server::Tables& tables_;
  std::vector<Fighter> littles_, team_;
};

}  // namespace

int main(int count, char** words) {
  if (count < 2) return std::fputs("usage: balance FOLDER_OF_TABLES [MINUTES]\n", stderr), 2;
  double minutes = count > 2 ? std::atof(words[2]) : 60;
  for (bool raises : {false, true}) {
    std::puts(raises ? "\nRaises super dragons, too" : "Only hatches, merges and fights");
    std::puts("stage  minute seconds losses | damage a second: little  super | super dragons  level");
    int stage = 0;
    for (const Line& line : Player(words[1], raises).Play(minutes))
      std::printf("%5d %7.1f %7.0f %6d %24.0f %6.0f %15d %6d\n", ++stage, line.minute, line.seconds,
                  line.losses, line.littleDamage, line.superDamage, line.superDragons, line.topLevel);
  }
}
