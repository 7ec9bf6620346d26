/*
 * Prepares the server's accounts for tests and turns what a player owns into counts that can be
 * compared. The first functions change the account within a server::Game. Holdings then flattens
 * either the client's memory or a server account into a map from a readable text to a number. Both
 * sides build their shared texts with the same small Count functions, because a comparison matches
 * entries by text alone. Valuables cuts the client's map down to what ValuablesOf takes from an
 * account, and ChangesTo lists the differences between two maps.
 */
#include "tests/support/accounts.h"

#include "client/data/data_system.h"
#include "client/data/mem_stage_chapter.h"
#include "engine/system/text_format.h"
#include "server/game.h"

namespace VelGame {

using engine::Format;

// From this id on, dragons are counted by id and stars. Those below it appear only through the
// places they stand in.
static constexpr int firstSuperDragon = 21;

// The list of unlocked functions is cleared before it is filled, so a second call adds no
// duplicates.
void EndTutorial(server::Game& game) {
  auto& player = game.Player();
  player.set_guideid(1000000);                              // above the last step
  player.mutable_loginres()->set_firstsevenrewardindex(7);  // or each entry would bring a gift
  player.clear_unlockfunctypes();
  for (int function = 0; function < Msg::EUFCount; ++function)
    if (function != Msg::EUFChangePlayerName)  // this one marks the free rename as used up
      player.add_unlockfunctypes(function);
}

void ForgetAbsence(server::Game& game) {
  game.account.clear_lastseenminute();
  // Asks first, because mutable_srbox() would create a box for an account that has none.
  if (game.Extra().has_srbox()) game.Extra().mutable_srbox()->set_lastupdategoldtime(game.Now());
}

// Builds on the account as it is. Merging the text overwrites single values but appends to lists,
// so a second call would put the four board dragons and the team in twice.
void MakeRich(server::Game& game) {
  constexpr int teamSize = 6, level = 25;
  EXPECT_TRUE(google::protobuf::TextFormat::MergeFromString(R"(
    player { name: "Wilhelmina" lv: 42 gold: 987654321 gem: 123456 graduateCoin: 54321 dragonLvExp: 87654321
             dragonBreakStone: 65432 MSPower: 1500 ACScrollNum: 25 SeniorACScrollNum: 25 challengeTowerLevel: 37
             stageChapterID: 1004 stageChapterNum: 24 }
    extra { stageLitDragons { id: 3 gridIndex: 0 } stageLitDragons { id: 5 gridIndex: 1 }
            stageLitDragons { id: 6 gridIndex: 2 } stageLitDragons { id: 8 gridIndex: 5 } })",
                                                            &game.account));
  for (auto& best : *game.Player().mutable_mapmaxstagenum()) best = 299;
  for (auto& lesson : *game.Player().mutable_graduateschool()) lesson.set_lock(false);
  // The board only names its dragons by id and place. Here each of the four, 3, 5, 6 and 8, is
  // added to the dragons as well.
  for (auto& little : game.Extra().stagelitdragons()) game.ChangeDragons(little.id(), 1, 1);

  for (auto& dragon : game.tables.All<Config::dragon_map>().records()) {
    // Only the player's own kinds, and of these only the ones with a quality.
    if (dragon.character() != "player" || dragon.quality() == 0) continue;
    // A dragon that starts with 2 stars comes six times with 2 and four times with 3.
    game.ChangeDragons(dragon.id(), dragon.min_star(), 6);
    game.ChangeDragons(dragon.id(), dragon.min_star() + 1, 4);
  }
  // Raises only the entries that the account has by now, and leaves the little dragons' levels
  // alone.
  for (auto& growth : *game.Player().mutable_dragonlvs())
    if (growth.id() >= firstSuperDragon) growth.set_lv(level);
  // Puts dragons 21 to 26 into cells 0 to 5.
  for (int cell = 0; cell < teamSize; ++cell) {
    auto& member = *game.Extra().add_stagesupdragons();
    member.set_id(firstSuperDragon + cell);
    member.set_gridindex(cell);
  }

  constexpr int drawScroll = 37, shardsOfAQuality[] = {40, 41, 42}, mergeScroll = 43, shardOfADragon = 44;
  game.Give(drawScroll, 30);
  for (const int shards : shardsOfAQuality) game.Give(shards, 130);
  // The last argument names the dragon that the item is for: the shards go to 21, the merge
  // scrolls to 22.
  game.Give(shardOfADragon, 70, firstSuperDragon);
  game.Give(mergeScroll, 2, firstSuperDragon + 1);
  // Drops everything that waits there, including what was there before the call.
  game.pushes.clear();
}

// In the order of EPlayerResType.
static constexpr const char* resourceNames[] = {"Gold",
                                                "Gem",
                                                "Level",
                                                "Exp",
                                                "NowEgg",
                                                "MaxEgg",
                                                "EggCD",
                                                "HatchEggCD",
                                                "NowHatchEggNum",
                                                "MaxHatchEggNum",
                                                "MaxSupDragonNum",
                                                "MaxLitDragonNum",
                                                "RewardDragonCD",
                                                "MergeScroll",
                                                "GraduateCoin",
                                                "SmallDragonLimit",
                                                "AutoMergeSmallDragonLimit",
                                                "QuickBattleCount",
                                                "ChallengeTowerLevel",
                                                "DragonLvExp",
                                                "DragonBreakStone",
                                                "MSPower",
                                                "GachaMergeScroll",
                                                "AutoHatchEggCd",
                                                "AutoMergeLimitCount",
                                                "ACScrollNum",
                                                "SeniorACScrollNum"};
// The index into the names is the enum's value. A type added without a name stops the build, but
// two names in the wrong order would pass.
static_assert(std::size(resourceNames) == size_t(EPlayerResType::Count));

using Counts = std::map<std::string, int64_t>;

// Adds up, since one item may come in several entries: 30 and 20 of the same item and dragon make
// 50. An item without a parameter counts for dragon 0.
static void CountItem(Counts& counts, const Msg::ItemEntity& item) {
  counts[Format("item {0} of dragon {1}", item.id(), item.paramint_size() ? item.paramint(0) : 0)] +=
      item.num();
}
static void CountDragons(Counts& counts, const Msg::DragonEntity& units) {
  if (units.id() >= firstSuperDragon)  // little ones count by their places
    counts[Format("dragon {0} with {1} stars", units.id(), units.star())] += units.num();
}
static void CountGrowth(Counts& counts, const Msg::DragonLvEntity& growth) {
  // Level 1 is treated like no entry at all, so it makes no difference whether a side keeps an
  // entry for a dragon that hasn't grown.
  if (growth.lv() <= 1) return;
  counts[Format("level of dragon {0}", growth.id())] = growth.lv();
  counts[Format("next break of dragon {0}", growth.id())] = growth.breaklv();
}
static void CountLesson(Counts& counts, int place, const Msg::GraduateItem& lesson) {
  counts[Format("level of lesson {0}", place)] = lesson.level();
}

// Reads the running client's memory, so memPlayer must be there already. Values that aren't
// numbers, such as the name, become part of the text with a count of 1. A new name therefore shows
// up as two changes, the old one from 1 to 0 and the new one from 0 to 1.
Holdings Holdings::OfClient() {
  Holdings all;
  auto& counts = all.counts_;
  const MemPlayer& player = *DataSystem::Instance().memPlayer;
  const auto& extra = player.extInfo;
  for (size_t type = 0; type < std::size(resourceNames); ++type)
    counts[resourceNames[type]] = player.GetRes(EPlayerResType(type));
  counts.erase("AutoHatchEggCd");  // the client's own
  counts[Format("name {0} of {1}", player.playerName, player.playerRegion)] = 1;
  counts["head"] = extra.headiconid();
  counts["active scroll " + player.mergescrollInfo] = 1;
  for (const int32_t function : player.unlockTypes) counts[Format("unlocked function {0}", function)] = 1;
  for (auto& item : player.items) CountItem(counts, *item);
  for (auto& [id, stars] : player.dragons)
    for (auto& units : stars) CountDragons(counts, *units);
  for (auto& [id, growth] : player.dragonLvs) CountGrowth(counts, *growth);
  for (auto& [place, lesson] : player.graduateSchoolData) CountLesson(counts, place, lesson);
  // The first row's std::pair fixes the type for the other rows, so all four lists must hold the
  // same kind of message. Places with id 0 are empty and don't count.
  for (auto& [where, places] : {std::pair("board", &extra.stagelitdragons()),
                                {"team", &extra.stagesupdragons()},
                                {"tower team", &extra.challengetowersupdragons()},
                                {"gold dragons", &extra.goldlitdragonids()}})
    for (auto& place : *places)
      if (place.id() > 0)
        ++counts[Format("{0}: dragon {1} in place {2}", where, place.id(), place.gridindex())];
  for (auto& [which, formation] : {std::pair("arena attack", &player.arenaAttackFormation),
                                   {"arena defence", &player.arenaDefenseFormation},
                                   {"higher arena attack", &player.arenaHigherAttackFormation},
                                   {"higher arena defence", &player.arenaHigherDefenseFormation}})
    for (auto& [place, dragon] : *formation)
      if (dragon.id() > 0) ++counts[Format("{0}: dragon {1} in place {2}", which, dragon.id(), place)];
  for (auto& copy : extra.stagevdragons())
    ++counts[Format("copy of card {0}: dragon {1} in cell {2}", copy.targetgridindex(), copy.id(),
                    copy.gridindex())];
  for (const int32_t id : extra.waitgetlitdragonids()) ++counts[Format("dragon {0}, still to hatch", id)];
  if (const auto stage = MemStageChapter::running) {
    // A stage that is won counts as the next one: 24 becomes 25 after a victory, but stays 24
    // after a defeat or when it is a loop stage. Without a running stage there is no entry.
    const bool isBehindHim = stage->result == Msg::Win && !stage->IsLoopStage();
    counts["stage"] = stage->StageNum + (isBehindHim ? 1 : 0);
  }
  return all;
}

Holdings Holdings::ValuablesOf(const server::Account& account) {
  const auto& player = account.player();
  Holdings all;
  // These names must be spelled as in resourceNames, or the two sides would not meet. Valuables
  // also takes its list of resources from here.
  auto& counts = all.counts_ = {{"Gold", player.gold()},
                                {"Gem", player.gem()},
                                {"GraduateCoin", player.graduatecoin()},
                                {"DragonLvExp", player.dragonlvexp()},
                                {"DragonBreakStone", player.dragonbreakstone()},
                                {"MSPower", player.mspower()},
                                {"ChallengeTowerLevel", player.challengetowerlevel()}};
  for (auto& item : account.extra().items()) CountItem(counts, item);
  for (auto& units : player.dragons()) CountDragons(counts, units);
  for (auto& growth : player.dragonlvs()) CountGrowth(counts, growth);
  // The position in the list, from 0, stands for the key that the client's map has for the lesson.
  for (int place = 0; auto& lesson : player.graduateschool()) CountLesson(counts, place++, lesson);
  return all;
}

Holdings Holdings::Valuables() const {
  // An empty account yields the resource names, which then serve as the filter. The other entries
  // are known by how their texts begin or end, so a change to a text in the Count functions has to
  // be repeated below.
  Holdings some = ValuablesOf({});
  for (auto& [what, count] : counts_)
    if (some.counts_.contains(what) || what.starts_with("item ") || what.ends_with(" stars") ||
        what.starts_with("level of ") || what.starts_with("next break "))
      some.counts_[what] = count;
  return some;
}

std::string Holdings::ChangesTo(const Holdings& later) const {
  constexpr int64_t grownDuringLogin = 4;
  // Holds the names from both sides. A new pair starts as 0 and 0, so a thing that only one side
  // has is compared with 0.
  std::map<std::string, std::pair<int64_t, int64_t>> both;
  for (auto& [what, count] : counts_) both[what].first = count;
  for (auto& [what, count] : later.counts_) both[what].second = count;
  std::string changes;
  for (auto& [what, counts] : both) {
    const int64_t gain = counts.second - counts.first;
    const bool grows = what == "NowEgg" || what == "NowHatchEggNum";
    // Any loss is a change. A gain is one too, except up to 4 for the two that grow: NowEgg from
    // 10 to 14 passes, while 15 or 9 gives a line.
    if (gain < 0 || gain > (grows ? grownDuringLogin : 0))
      changes += Format("  {0}: was {1}, is {2}\n", what, counts.first, counts.second);
  }
  return changes;
}

}  // namespace VelGame
