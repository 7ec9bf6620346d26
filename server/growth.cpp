// Growing dragons and the player: levels, breaks, stars, shards, the graduate school and held items.
#include "server/growth.h"

#include <algorithm>

#include "server/rules.h"

namespace server {

static constexpr int shardsOfADragon = 60;
// Stands in for the level when LevelPrice looks for a row, so the table needs no rows past this
// one.
static constexpr int topPricedLevel = 500;  // later levels cost as much

// The growth of a dragon that the player owns.
static Msg::DragonLvEntity& Growth(Game& game, int64_t dragon) {
  // The result refers to the entry in the player's own list, so whatever a handler sets on it
  // changes the account.
  for (auto& level : *game.Player().mutable_dragonlvs())
    if (level.id() == dragon) return level;
  throw Refused("TEXT_REFUSED");
}

// Dragon experience from one level to a later one.
static int64_t LevelPrice(Game& game, int64_t dragon, int from, int to) {
  const auto* kind = game.tables.Find<Config::dragon_map>(dragon);
  int64_t price = 0;
  // Row N prices the step from level N to N + 1: a rise from 10 to 13 adds up rows 10, 11 and 12,
  // and one from 499 to 502 adds row 499 once and row 500 twice. An unknown dragon or a missing
  // row costs nothing.
  for (int level = from; kind && level < to; ++level)
    if (const auto* row = game.tables.Find<Config::dragon_lv_exp>(std::min(level, topPricedLevel)))
      price += std::array{0, row->rarelv(), row->legendlv(),
                          row->herolv()}[size_t(std::clamp(kind->quality(), 0, 3))];
  return price;
}

static int Copies(Game& game, int64_t dragon, int star) {
  for (const auto& owned : game.Player().dragons())
    if (owned.id() == dragon && owned.star() == star) return owned.num();
  return 0;
}

int BestStar(Game& game, int64_t dragon) {
  int best = 0;
  for (const auto& owned : game.Player().dragons())
    if (owned.id() == dragon && owned.num() > 0) best = std::max(best, owned.star());
  return best;
}

// Whether the materials are just those that the main dragon's next star uses up.
static bool AreMaterials(Game& game, const Msg::DragonAddStar& request) {
  const auto& main = request.maindragone();
  const auto* kind = game.tables.Find<Config::dragon_map>(main.id());
  const auto* rule = game.tables.Find<Config::supdragon_add_star>(main.star());
  if (!kind || !rule || main.star() >= kind->max_star()) return false;
  // Dark and Bright dragons take one material whatever number the table gives. The number must
  // match exactly, since all the materials sent are used up.
  const bool rareCamp = kind->camp() == Msg::Dark || kind->camp() == Msg::Bright;
  if (request.materialdragone_size() != (rareCamp ? 1 : rule->material_num())) return false;
  // The conditions add up: the star must match if the table gives one, MySelf asks for the main
  // dragon's own kind, and MyCamp for its camp.
  return std::ranges::all_of(request.materialdragone(), [&](const Msg::DragonEntity& material) {
    const auto* other = game.tables.Find<Config::dragon_map>(material.id());
    return other && (rule->material_param().empty() || material.star() == rule->material_param(0)) &&
           (rule->material_type() != Msg::MySelf || other == kind) &&
           (rule->material_type() != Msg::MyCamp || other->camp() == kind->camp());
  });
}
// All of these copies, or none when the player lacks one.
static void UseUp(Game& game, const std::vector<Msg::DragonEntity>& copies) {
  // Counts repeats, so that one copy can't serve twice: with two copies in hand, a third entry of
  // the same dragon and star fails, as 3 > 2.
  std::map<std::pair<int64_t, int>, int> wanted;
  for (const auto& copy : copies)
    if (++wanted[{copy.id(), copy.star()}] > Copies(game, copy.id(), copy.star()))
      throw Refused("TEXT_NOT_FIND_DRAGON");
  // Comes after all the checks, so a refusal has used up nothing.
  for (const auto& copy : copies) game.ChangeDragons(copy.id(), copy.star(), -1);
}
// Takes a dragon out of every team, as the client does.
static void Dismiss(Game& game, int64_t dragon) {
  // This list closes up, while the other teams keep their places and mark an empty one with -1, so
  // the dragons left there don't move.
  auto& team = *game.Extra().mutable_stagesupdragons();
  team.erase(std::remove_if(team.begin(), team.end(), [&](auto& place) { return place.id() == dragon; }),
             team.end());
  for (auto& place : *game.Extra().mutable_challengetowersupdragons())
    if (place.id() == dragon) place.set_id(-1);
  auto& player = game.Player();
  for (auto* formation : {player.mutable_attackdragons(), player.mutable_defensedragons(),
                          player.mutable_higherattackdragons(), player.mutable_higherdefensedragons()})
    for (auto& place : *formation)
      if (place.id() == dragon) place.set_id(-1);
}

static bool IsShard(Game& game, int item) {
  const auto* record = game.tables.Find<Config::item>(item);
  return record && (record->item_type() == Msg::DynamicDS || record->item_type() == Msg::DragonQualityShard);
}

static void AddDragonRules(Rules& rules) {
  rules.OnNewPlayer([](Game& game) { game.Player().set_dragonlvexp(100); });

  // The level is there already on the client. Some of its screens leave out what the level cost in
  // experience.
  rules.On<Msg::LevelUpDragon>([](Game& game, const Msg::LevelUpDragon& up) {
    auto& player = game.Player();
    auto& growth = Growth(game, up.id());
    // Never below the level known here. The inner max keeps the upper bound from falling under the
    // lower one, which std::clamp forbids, should a dragon already stand above the top.
    const int level = std::clamp(up.newlevel(), growth.lv(), std::max(growth.lv(), topDragonLevel));
    // The table's price depends on the old level, so it has to be found before set_lv. It is used
    // only when the client sends no positive cost.
    const int64_t experience =
        up.costdragonlvexp() > 0 ? up.costdragonlvexp() : LevelPrice(game, up.id(), growth.lv(), level);
    player.set_gold(std::max<int64_t>(0, player.gold() - std::max<int64_t>(0, up.costgold())));
    player.set_dragonlvexp(std::max<int64_t>(0, player.dragonlvexp() - experience));
    if (level > growth.lv()) game.Did(Deed::levelUp, level - growth.lv());
    growth.set_lv(level);
    growth.set_exp(up.newexp());
  });
  // The break level is the one that the dragon must have reached to break again, and it also picks
  // the row of prices. With a best star of 3 the limit is (3 - 2) * 100 = 100, so the breaks at 30
  // and 60 pass, and the one at 100 waits for a fourth star.
  rules.On<Msg::BreakDragon>([](Game& game, const Msg::BreakDragon& request) {
    auto& player = game.Player();
    auto& growth = Growth(game, request.id());
    const auto* price = game.tables.Find<Config::dragon_break_exp>(growth.breaklv());
    if (!price || growth.lv() < growth.breaklv() || request.costbreakstone() != price->stone() ||
        request.costdragonlvexp() != price->exp())
      throw Refused("TEXT_REFUSED");
    // Three stars carry a dragon to level 100, and each further one by another hundred.
    if (growth.breaklv() >= (BestStar(game, request.id()) - 2) * 100)
      throw Refused("TEXT_LEVEL_UP_NEED_STAR");
    if (player.dragonbreakstone() < price->stone()) throw Refused("TEXT_DRAGON_BREAK_STONE_ERR");
    if (player.dragonlvexp() < price->exp()) throw Refused("TEXT_DRAGON_EXP_ERR");
    // Both stores have been checked by now, so the two costs are taken together or not at all.
    player.set_dragonbreakstone(player.dragonbreakstone() - price->stone());
    player.set_dragonlvexp(player.dragonlvexp() - price->exp());
    // Breaks are due at 30, 60 and 100 of every hundred levels.
    growth.set_breaklv(growth.breaklv() + (growth.breaklv() % 100 == 60 ? 40 : 30));
    // The level has moved on by now: 130 has become 160, and 160, with its remainder of 60, has
    // become 200.
    Msg::BreakDragonResponse reply;
    reply.set_newbreaklv(growth.breaklv());
    return reply;
  });

  rules.On<Msg::DragonAddStar>([](Game& game, const Msg::DragonAddStar& request) {
    const auto& main = request.maindragone();
    if (!AreMaterials(game, request)) throw Refused("TEXT_REFUSED");
    // The main dragon is counted with its materials, so a material of the same dragon and star
    // needs a further copy.
    std::vector copies{main};
    copies.insert(copies.end(), request.materialdragone().begin(), request.materialdragone().end());
    UseUp(game, copies);
    game.ChangeDragons(main.id(), main.star() + 1, 1);
    // Must follow the arrival of the raised copy: a material of the main dragon's own kind still
    // has that copy and keeps its places in the teams.
    for (const auto& material : request.materialdragone())
      if (BestStar(game, material.id()) == 0) Dismiss(game, material.id());
    Msg::DragonAddStarResponse reply;
    *reply.mutable_maindragone() = main;
    *reply.mutable_materialdragone() = request.materialdragone();
    reply.set_nowgold(game.Player().gold());
    return reply;
  });
  rules.On<Msg::SpliceDragonShard>([](Game& game, const Msg::SpliceDragonShard& request) {
    const auto& shards = request.item();
    if (!IsShard(game, shards.id())) throw Refused("TEXT_REFUSED");
    // The dragon is the first parameter of the shards, or 0 without one. It goes along into the
    // count, the removal and the use, so that all three speak of the same shards.
    const int dragon = shards.paramint().empty() ? 0 : shards.paramint(0);
    if (game.Held(shards.id(), dragon) < shardsOfADragon) throw Refused("TEXT_ERR_SHARD_NUM");
    game.ChangeHeld(shards.id(), -shardsOfADragon, dragon);
    Msg::SpliceDragonShardResponse reply;
    *reply.add_itemret() = game.Use(shards.id(), shardsOfADragon, dragon);
    return reply;
  });
}

// The value of a school item at a level.
static float SchoolValue(Game& game, const Config::graduate::Record& item, int level) {
  if (level <= 0) return item.quantitymin();
  if (level >= item.splitcount()) return item.quantitymax();
  // An item's rows follow one another from costmoneyindex on, beginning with level 1. With an
  // index of 200, level 3 reads row 202, the same row that LevelUpGraduate charges for the step
  // from 2 to 3.
  const auto* row = game.tables.Find<Config::graduate_level>(item.costmoneyindex() + level - 1);
  return row ? row->quantity() : item.quantitymin();
}

float LessonValue(Game& game, int index) {
  // Positions in the player's list count from 0 and table ids from 1, hence index + 1. A lesson
  // beyond the end of the list counts as level 0.
  const auto& school = game.Player().graduateschool();
  const auto* item = game.tables.Find<Config::graduate>(index + 1);
  return item ? SchoolValue(game, *item, index < school.size() ? school[index].level() : 0) : 0;
}

// In all the lessons that the player sees.
static int LevelsBought(Game& game) {
  int levels = 0;
  // The id moves on for hidden lessons too, which keeps it in step with the position in the list.
  for (int id = 1; const auto& lesson : game.Player().graduateschool())
    if (const auto* item = game.tables.Find<Config::graduate>(id++); item && item->hide() != 1)
      levels += lesson.level();
  return levels;
}

static void AddSchoolRules(Rules& rules) {
  // What the lessons improve begins at their lowest values.
  rules.OnNewPlayer([](Game& game) {
    auto& player = game.Player();
    // The numbers passed here are table ids, counted from 1: lesson 7 is position 6 in LessonValue
    // and LevelUpGraduate. The second figure serves when the table lacks the record.
    const auto lowest = [&](int lesson, float otherwise) {
      const auto* record = game.tables.Find<Config::graduate>(lesson);
      return record ? record->quantitymin() : otherwise;
    };
    player.set_smalldragonlimit(int32_t(lowest(1, 10)));
    player.set_automergesmalldragonlimit(int32_t(lowest(2, 4)));
    player.set_hatcheggcd(lowest(6, 2));
    player.set_eggcd(lowest(7, 10));
    player.set_maxegg(int32_t(lowest(8, 200)));
    player.set_nowegg(player.maxegg());
    // Entry i is later looked up under id i + 1, so the table's ids must run from 1 without gaps
    // and in order.
    for (const auto& item : game.tables.All<Config::graduate>().records())
      player.add_graduateschool()->set_lock(item.unlockcondition() > 0);
  });

  // The table may have changed since the last lesson, and the next one must not make eggs slower.
  rules.OnLogin([](Game& game) {
    // An unknown lesson is worth 0, and then the stored time stays as it is.
    if (const float seconds = LessonValue(game, 6); seconds > 0) game.Player().set_eggcd(seconds);
  });

  rules.On<Msg::LevelUpGraduate>([](Game& game, const Msg::LevelUpGraduate& request) {
    auto& player = game.Player();
    if (request.id() < 0 || request.id() >= player.graduateschool_size()) throw Refused("TEXT_REFUSED");
    const int index = int(request.id());
    const auto* item = game.tables.Find<Config::graduate>(index + 1);
    if (!item) throw Refused("TEXT_REFUSED");
    auto& state = *player.mutable_graduateschool(index);
    const auto* price = game.tables.Find<Config::graduate_level>(item->costmoneyindex() + state.level());
    // Only the very next level is accepted, so a request sent twice is charged once: after the
    // rise to 3 the next one must ask for 4.
    if (state.lock() || state.level() >= item->splitcount() || !price ||
        request.newlevel() != state.level() + 1)
      throw Refused("TEXT_REFUSED");
    if (player.graduatecoin() < price->cost()) throw Refused("TEXT_GRADUATECOIN_NUM_ERR");
    player.set_graduatecoin(player.graduatecoin() - price->cost());
    state.set_level(state.level() + 1);

    const float gain = SchoolValue(game, *item, state.level()) - SchoolValue(game, *item, state.level() - 1);
    // The limits grow by the gain, which keeps whatever else was added to them, while the two
    // times are set to the lesson's value outright. Lessons without a case only gain their level.
    switch (index) {  // as the client does it
      case 0:
        player.set_smalldragonlimit(player.smalldragonlimit() + int(gain));
        break;
      case 1:
        player.set_automergesmalldragonlimit(player.automergesmalldragonlimit() + int(gain));
        break;
      case 5:
        player.set_hatcheggcd(LessonValue(game, index));
        break;
      case 6:
        player.set_eggcd(LessonValue(game, index));
        break;
      case 7:
        // Has to come before the new maximum: 200 eggs of 200 are a full store, but measured
        // against a raised maximum of 210 they would not be.
        if (player.nowegg() >= player.maxegg())
          game.Extra().set_lastupdateeggtime(int64_t(game.clock() * 1000));
        player.set_maxegg(player.maxegg() + int(gain));
        break;
      case 9:
        player.set_quickbattlecount(player.quickbattlecount() + 1);
        break;
    }
    Msg::LevelUpGraduateResponse reply;
    reply.set_id(request.id());
    return reply;
  });
  rules.On<Msg::GraduateLock>([](Game& game, const Msg::GraduateLock& request) {
    auto& school = *game.Player().mutable_graduateschool();
    if (request.id() < 0 || request.id() >= school.size()) throw Refused("TEXT_REFUSED");
    const auto* item = game.tables.Find<Config::graduate>(request.id() + 1);
    // The condition counts levels over all the visible lessons together: for 20, ten levels in
    // each of two lessons will do. Unlocking uses none of them up.
    if (!item || LevelsBought(game) < item->unlockcondition()) throw Refused("TEXT_REFUSED");
    school[int(request.id())].set_lock(false);
    Msg::GraduateLockResponse reply;
    reply.set_id(request.id());
    return reply;
  });
}

// Scrolls are filled or drawn with, and shards spliced. Merely used, they would be lost or give too much.
static bool HasItsOwnUse(Game& game, int item) {
  constexpr std::array kinds{Msg::DynamicDMS, Msg::SupDragonMergeScroll, Msg::GachaMergeScroll};
  const auto* record = game.tables.Find<Config::item>(item);
  return IsShard(game, item) || (record && std::ranges::count(kinds, record->item_type()) > 0);
}

static void AddItemRules(Rules& rules) {
  rules.On<Msg::UseItem>([](Game& game, const Msg::UseItem& request) {
    Msg::UseItemResponse reply;
    for (const auto& use : request.useentity()) {
      const auto& bag = game.Extra().items();
      if (use.useindex() < 0 || use.useindex() >= bag.size()) throw Refused("TEXT_REFUSED");
      // A copy, because ChangeHeld changes the bag while the id and the parameter are still
      // needed.
      const Msg::ItemEntity held = bag[use.useindex()];
      if (HasItsOwnUse(game, held.id())) throw Refused("TEXT_REFUSED");
      // Asking for 0 uses one, and asking for 5 when 3 are held uses 3.
      const int num = std::clamp(use.item().num(), 1, held.num());
      const int dragon = held.paramint().empty() ? 0 : held.paramint(0);
      game.ChangeHeld(held.id(), -num, dragon);
      *reply.add_execret() = game.Use(held.id(), num, dragon);
    }
    return reply;
  });
}

void AddGrowthRules(Rules& rules) {
  AddDragonRules(rules);
  AddSchoolRules(rules);
  AddItemRules(rules);
}

}  // namespace server
