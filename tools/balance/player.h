#pragma once
#include <filesystem>
#include <set>

#include "server/rules.h"
#include "tools/balance/fights.h"

namespace balance {

// Gold, dragon experience, break stones, school coins and eggs.
using Purse = std::array<double, 5>;

constexpr double lastTen = 0.1;  // the share of a new one in a mean of about ten

// Where a player stands when he puts the game away. Stages and maps count from 1.
struct Day {
  int best = 0, floor = 0;  // the highest ever won
  int map = 0, stage = 0, returns = 0;
  int superDragons = 0, lessons = 0, lessonsLeft = 0, playerLevel = 0;
  double level = 0, stars = 0;                // the team's mean
  Purse unused{};                             // in days of his income of late
  double nest = 0;                            // how full it is
  double drawnEggs = 0;                       // that would merge into a little dragon from his last draws
  int inARow = 0;                             // floors that fell today before one stopped him
  double floorMinutes = 0, fightMinutes = 0;  // of idling that bring as much as a floor and a won arena fight
};

// The minutes of play after which something first happened; -1: not yet.
struct Firsts {
  double superDragon = -1, noEgg = -1, tutorialOver = -1;
  std::vector<double> stages;  // were won
};

// A player who pays nothing and watches no adverts. He sends the client's messages to the real rules of the
// server, so every price and reward is the game's own; only his fights and the pace of his hand are made up.
class Player {
 public:
  Player(const std::filesystem::path& tables, uint32_t seed);

  // Logs in on the next morning and plays so long.
  Day PlayDay(double minutes = 60);

  const Firsts& firsts() const { return firsts_; }
  const server::Account& account() const { return game_.account; }
  // By his team as it is: the last boss, and the last floor, before the first that stops it.
  int BossInReach();
  int FloorInReach();

 private:
  // The places of the tutorial's lessons that open something.
  enum Lesson { team = 3, draws, autoMerge, idleBox, school, market, tower = 10, arena, gifts = 35 };

  // False when the server refuses.
  bool Send(const google::protobuf::Message& request, google::protobuf::Message* reply = nullptr);
  bool Knows(Lesson lesson) const { return firsts_.tutorialOver >= 0 || taught_.contains(lesson); }
  double Minutes() const { return played_ / 60; }
  int Best();

  // player.cpp: what he earns and has.
  Purse Held();
  Purse DailyIncome();
  void CountIncome(const Purse& before);
  double IdleMinutes(const Purse& before);

  // player.cpp: the day, the stages and the other fights.
  void PlayStage();
  void ReturnForRicherMap();
  void FollowTutorial();
  void Collect();
  void QuickBattles();
  void ClimbTower();
  void FightInArena();
  Day Describe();

  // board.cpp
  void Pass(double seconds);  // eggs grow back, and little dragons merge by themselves
  void PlayBoard(double seconds);
  bool Hatch();
  bool Merge(int belowStep);
  void FillScroll();
  Team OnBoard();

  // growth.cpp
  void Grow();
  void Shop();
  void Draw();
  void Learn();
  void AddStars(const std::vector<int>& favourites);
  bool AddStar(int id, int star, const std::vector<int>& favourites);
  void Train(std::vector<int> favourites);
  bool Raise(int id);
  const Msg::DragonLvEntity& Growth(int id);
  int Star(int id);
  Fighter AsItIs(int id);
  std::vector<int> Owned();
  std::vector<int> LineUp(size_t count, const std::function<Fighter(int)>& as, const Team& against = {});
  std::vector<int> Fighters(size_t count, const Team& against = {});
  Team TeamOf(const std::vector<int>& ids);
  Team SuperDragons(size_t count, const Team& against = {}) { return TeamOf(Fighters(count, against)); }

  double now_, played_ = 0;                      // the calendar, and the seconds of play
  double egg_ = 0, charge_ = 0, autoMerge_ = 0;  // how far the next one has come
  double lostWith_ = 0;                          // the strength of the team last beaten; 0 after a record
  int returns_ = 0, highestStep_ = 0;
  int64_t forNewcomers_ = 0;  // gold that he will spend today on dragons that don't fight yet
  std::set<int> taught_;
  std::vector<Purse> incomes_;                  // by day
  int inARow_ = 0, longestRow_ = 0;             // the latter of today
  double floorMinutes_ = 0, fightMinutes_ = 0;  // means of the last ones
  double drawnEggs_ = 0;                        // likewise
  Firsts firsts_;
  server::Rules rules_;
  server::Game game_;
  Fights fights_{game_};
};

}  // namespace balance
