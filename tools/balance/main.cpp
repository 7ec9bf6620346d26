// Says how the game goes for a player who buys nothing and plays an hour a day: his first hour, then day by
// day. Each seed is another player's luck.
//
//   balance TABLES [DAYS [SEED]]
#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "tools/balance/player.h"

// Exit code 2 means the call was wrong; a run that gets through gives 0. One Player lives through
// all the days, so each PlayDay goes on from the account the last one left.
int main(int count, char** words) {
  if (count < 2 || !std::filesystem::is_directory(words[1]))
    return std::fputs("usage: balance FOLDER_OF_TABLES [DAYS [SEED]]\n", stderr), 2;
  // Words that are no number become 0 in atoi: then no day is played, and only the headings and
  // the line of firsts appear, with -1 for what never happened.
  const int days = count > 2 ? std::atoi(words[2]) : 30;
  balance::Player player(words[1], count > 3 ? uint32_t(std::atoi(words[3])) : 1);

  // The headings are plain text, so they must be kept in step with the widths and the order of the
  // columns printed in the loop.
  std::puts(
      "                           |                   |                   |              "
      "| days of income that lie unused | minutes of idling worth | a drawn little dragon");
  std::puts(
      "day player best floors row | map stage returns | kinds level stars | lessons left "
      "| gold  exp. stones coins  eggs | a floor, an arena fight | is worth in eggs");
  for (int number = 1; number <= days; ++number) {
    const balance::Day day = player.PlayDay();
    std::printf("%3d %6d %4d %6d %3d | %3d %5d %7d | %5d %5.0f %5.1f | %7d %4d |", number, day.playerLevel,
                day.best, day.floor, day.inARow, day.map, day.stage, day.returns, day.superDragons, day.level,
                day.stars, day.lessons, day.lessonsLeft);
    for (const double unused : day.unused) std::printf(" %5.1f", unused);
    std::printf("  | %7.0f %15.0f | %16.0f\n", day.floorMinutes, day.fightMinutes, day.drawnEggs);
  }

  const auto& firsts = player.firsts();
  std::printf(
      "\nMinutes of play (-1: never) to the first super dragon: %.1f, to the first lack of eggs: %.0f,\n",
      firsts.superDragon, firsts.noEgg);
  std::printf("to the tutorial's end: %.0f, to the bosses:", firsts.tutorialOver);
  // PlayStage adds one entry for each new record, so entry boss - 1 is read as that boss. With 34
  // entries the loop prints 10, 20 and 30.
  for (size_t boss = 10; boss <= std::min<size_t>(firsts.stages.size(), 100); boss += 10)
    std::printf(" %.0f", firsts.stages[boss - 1]);
  std::puts("");
}
