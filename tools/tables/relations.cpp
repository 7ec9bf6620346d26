#include "tools/tables/relations.h"

#include <google/protobuf/struct.pb.h>
#include <google/protobuf/util/json_util.h>

#include <algorithm>
#include <charconv>
#include <filesystem>
#include <fstream>
#include <map>
#include <optional>
#include <set>
#include <sstream>

#include "client/proto/msg.pb.h"

namespace tables {
namespace {

using google::protobuf::Message;
using Numbers = google::protobuf::RepeatedField<std::int32_t>;

bool IsLittle(int dragon) { return dragon > 0 && dragon <= 20; }
bool IsEnemy(int dragon) { return dragon >= 1000; }

std::vector<std::string> Parts(const std::string& text, char separator) {
  std::vector<std::string> parts;
  std::istringstream stream(text);
  for (std::string part; std::getline(stream, part, separator);) parts.push_back(part);
  return parts;
}

std::optional<double> Number(const std::string& text) {
  double number;
  const char* end = text.data() + text.size();
  const auto [rest, error] = std::from_chars(text.data(), end, number);
  return error == std::errc{} && rest == end ? std::optional(number) : std::nullopt;
}

bool IsNumber(const std::string& text) { return Number(text).has_value(); }

std::string KeyOf(const Message& row) {
  const auto* key = row.GetDescriptor()->field(0);
  if (key->cpp_type() == key->CPPTYPE_STRING) return row.GetReflection()->GetString(row, key);
  return std::to_string(row.GetReflection()->GetInt32(row, key));
}

google::protobuf::Struct ReadJson(const std::string& path) {
  google::protobuf::Struct json;
  std::ifstream file(path);
  if (!file) return json;
  std::stringstream text;
  text << file.rdbuf();
  const auto read = google::protobuf::util::JsonStringToMessage(text.str(), &json);
  if (!read.ok()) throw std::runtime_error(path + ": " + read.ToString());
  return json;
}

class Checker {
 public:
  Checker(Workbook& book, std::string content) : book_(book), content_(std::move(content)) {}

  void CheckAll() {
    CheckKeys();
    CheckDragons();
    CheckGrowth();
    CheckSkills();
    CheckItems();
    CheckSchool();
    CheckStages();
    CheckTower();
    CheckRivals();
    CheckScrolls();
    CheckRewards();
    CheckTutorial();
    CheckTuning();
  }

 private:
  // Looks at each row of a table; a breach found meanwhile is reported with the place of the row.
  template <class T>
  void ForRows(auto check) {
    const T& table = book_.Get<T>();
    table_ = &table;
    for (row_ = 0; row_ < table.records_size(); ++row_) check(table.records(row_));
  }

  void Must(bool holds, const std::string& column, const std::string& breach) {
    if (!holds) book_.Report(*table_, row_, column, breach);
  }

  template <class T>
  const std::set<std::string>& Keys() {
    auto [entry, isNew] = keys_.try_emplace(T::descriptor()->name());
    if (isNew)
      for (const auto& row : book_.Get<T>().records()) entry->second.insert(KeyOf(row));
    return entry->second;
  }

  // The row names a row of another table.
  template <class T>
  void Refers(const std::string& column, const std::string& key) {
    Must(Keys<T>().contains(key), column, "there is no " + key + " in the table " + T::descriptor()->name());
  }
  template <class T>
  void Refers(const std::string& column, int key) {
    Refers<T>(column, std::to_string(key));
  }

  // The game reads these rows of a table by itself.
  template <class T>
  void Needs(const std::string& key) {
    if (!Keys<T>().contains(key))
      book_.Report(book_.Get<T>(), -1, T::Record::descriptor()->field(0)->name(),
                   "there is no " + key + ", which the game reads");
  }
  template <class T>
  void Needs(int first, int last) {
    for (int key = first; key <= last; ++key) Needs<T>(std::to_string(key));
  }

  void IsText(const std::string& column, const std::string& key) {
    if (texts_.empty())
      for (const auto& row : book_.Get<Config::string_resource>().records()) texts_.insert(row.name());
    Must(texts_.contains(key), column, "there is no text '" + key + "'");
  }

  void IsModel(const std::string& column, const std::string& name) {
    if (models_.fields().empty())
      models_ = (*ReadJson(content_ + "/models/dragons.json").mutable_fields())["dragons"].struct_value();
    Must(models_.fields().contains(name), column, "models/dragons.json has no " + name);
  }

  // Heads are drawn from the models at build time, all else lies in the folder.
  void IsPicture(const std::string& column, const std::string& name) {
    for (const std::string head : {"SpriteAtlas/s_headSpriteAtlas/s_", "SpriteAtlas/l_headSpriteAtlas/l_"})
      if (name.starts_with(head)) return IsModel(column, name.substr(head.size()));
    const std::string file = content_ + "/pictures/" + name;
    Must(std::filesystem::exists(file + ".svg") || std::filesystem::exists(file + ".png"), column,
         "there is no picture '" + name + "'");
  }

  // So many of an item are given at once. Of some, each gift is one dragon, whatever its count says.
  void IsGift(const std::string& column, int item, int count) {
    Refers<Config::item>(column, item);
    constexpr int dragons[] = {Msg::SupDragonMap, Msg::DynamicSupDragon, Msg::RandomMergeDragonPack,
                               Msg::RandomMergeDragonScroll};
    for (const auto& row : book_.Get<Config::item>().records())
      if (row.id() == item && std::ranges::count(dragons, row.item_type()))
        Must(count == 1, column, "item " + std::to_string(item) + " is one dragon: name it once for each");
  }
  void ArePairs(const std::string& column, const Numbers& list) {
    Must(list.size() % 2 == 0, column, "an item has no count");
    for (int i = 0; i + 1 < list.size(); i += 2) IsGift(column, list[i], list[i + 1]);
  }
  void ArePairs(const std::string& column, const std::string& list) {
    Numbers numbers;
    for (const std::string& part : Parts(list, ',')) {
      Must(IsNumber(part), column, "'" + part + "' is not a number");
      numbers.Add(int(Number(part).value_or(0)));
    }
    ArePairs(column, numbers);
  }

  int Define(const std::string& key, int otherwise) {
    for (const auto& row : book_.Get<Config::game_define>().records())
      if (row.game_key() == key) return int(Number(row.game_value()).value_or(otherwise));
    return otherwise;
  }

  void CheckKeys();
  void CheckDragons();
  void CheckGrowth();
  void CheckSkills();
  void CheckItems();
  void CheckSchool();
  void CheckStages();
  void CheckTower();
  void CheckRivals();
  void CheckScrolls();
  void CheckRewards();
  void CheckTutorial();
  void CheckTuning();
  int EndPoints(const std::string& track);

  Workbook& book_;
  const std::string content_;
  const Message* table_ = nullptr;
  int row_ = 0;
  std::map<std::string, std::set<std::string>> keys_;
  std::set<std::string> texts_;
  google::protobuf::Struct models_;
};

void Checker::CheckKeys() {
  const auto* schema = Config::item::descriptor()->file();
  for (int i = 0; i < schema->message_type_count(); ++i) {
    const Message& table = book_.At(i);
    const auto* records = table.GetDescriptor()->field(0);
    std::set<std::string> seen;
    for (int row = 0; row < table.GetReflection()->FieldSize(table, records); ++row) {
      const Message& record = table.GetReflection()->GetRepeatedMessage(table, records, row);
      if (!seen.insert(KeyOf(record)).second)
        book_.Report(table, row, record.GetDescriptor()->field(0)->name(),
                     KeyOf(record) + " is taken already");
    }
  }
  std::set<std::string> names;
  ForRows<Config::string_resource>([&](const auto& text) {
    Must(names.insert(text.name()).second, "name",
         text.name() + " is taken already, in this sheet or another");
    Must(!text.english().empty(), "English", "the text is empty");
  });
  ForRows<Config::country>([&](const auto& country) { IsPicture("flag", "NationalFlag/" + country.flag()); });
  Needs<Config::country>("CN");  // its flag stands in for those of unknown countries
}

void Checker::CheckDragons() {
  const auto skins = ReadJson(content_ + "/models/skins.json");
  const auto isSkin = [&](const std::string& column, const std::string& name) {
    Must(skins.fields().contains(name), column, "models/skins.json has no " + name);
  };
  auto weapons =
      (*ReadJson(content_ + "/templates/battle/weapons.json").mutable_fields())["children"].struct_value();
  std::map<int, int> weaponLevels;
  for (const auto& skills : book_.Get<Config::dragon_skill>().records())
    weaponLevels[skills.id()] = skills.weapon_skill_upgrade_size();
  Needs<Config::dragon_map>(1, 9);
  ForRows<Config::dragon_map>([&](const auto& dragon) {
    IsText("name", dragon.name());
    Must(dragon.camp() >= 0 && dragon.camp() <= 4, "camp", "camps go from 0 to 4");
    isSkin("file_name", dragon.file_name());
    IsModel("file_name", dragon.file_name());
    auto& weapon = *(*weapons.mutable_fields())[dragon.file_name()].mutable_struct_value();
    for (int level = 1; level <= std::max(1, weaponLevels[dragon.id()]); ++level)
      Must((*weapon.mutable_fields())["children"].struct_value().fields().contains(std::to_string(level)),
           "file_name",
           "templates/battle/weapons.json has no " + dragon.file_name() + "/" + std::to_string(level));
    if (IsEnemy(dragon.id())) {
      Must(dragon.character() != "player", "character", "dragons from 1000 on are enemies");
      Must(dragon.npcbodytype() >= 0 && dragon.npcbodytype() <= 3, "npcBodyType", "bodies go from 0 to 3");
      return;
    }
    Must(dragon.character() == "player", "character", "dragons below 1000 are the player's");
    IsPicture("s_head_icon", "SpriteAtlas/s_headSpriteAtlas/" + dragon.s_head_icon());
    IsPicture("l_head_icon", "SpriteAtlas/l_headSpriteAtlas/" + dragon.l_head_icon());
    if (IsLittle(dragon.id())) {
      Must(dragon.step() == dragon.id(), "step", "the step of a little dragon is its id");
      Must(dragon.quality() == 0, "quality", "little dragons have quality 0");
    } else {
      Must(dragon.quality() >= 1 && dragon.quality() <= 3, "quality", "super dragons have quality 1 to 3");
      Must(dragon.min_star() >= 3, "min_star", "super dragons begin with three stars");
      Must(dragon.max_star() >= dragon.min_star() && dragon.max_star() <= 10, "max_star",
           "the stars end between the first ones and ten");
      Refers<Config::dragon_skill>("id", dragon.id());
      Refers<Config::merger_dragon_scroll>("id", dragon.id());
    }
  });
  ForRows<Config::npc_dragon_map>([&](const auto& enemy) {
    Refers<Config::dragon_map>("id", enemy.id());
    const std::string* const colours[] = {&enemy.map_skin1(), &enemy.map_skin2(), &enemy.map_skin3(),
                                          &enemy.map_skin4(), &enemy.map_skin5()};
    for (int map = 0; map < 5; ++map)
      if (!colours[map]->empty()) isSkin("map_skin" + std::to_string(map + 1), *colours[map]);
  });
}

void Checker::CheckGrowth() {
  const int top = Define("MaxSupDragonLevel", 100);
  Needs<Config::playerdragon_prop>(1, top);
  Needs<Config::playerdragon_prop>(10001, 10009);
  // Enemies of higher stages share rows: five for each ten stages.
  Needs<Config::npcdragon_prop>(1, std::max(11, Define("StageMaxLevel", 1000) / 2 + 5));
  Needs<Config::dragon_lv_exp>(1, std::min(top, 500));
  Needs<Config::dragon_lv_coin>(1, std::min(top, 500));
  for (int hundred = 0; hundred < top; hundred += 100)
    for (int level : {30, 60, 100})
      if (hundred + level <= top) Needs<Config::dragon_break_exp>(hundred + level, hundred + level);
  Needs<Config::player_lv_exp>(1, 9);
  ForRows<Config::player_lv_exp>(
      [&](const auto& level) { Must(level.exp() > 0, "exp", "a level costs nothing"); });
  Needs<Config::supdragon_add_star>(3, 10);
  ForRows<Config::supdragon_add_star>([&](const auto& star) {
    Must(star.material_type() == 0 || star.material_type() == 1, "material_type",
         "0: same dragon, 1: same camp");
    Must(star.material_param_size() > 0, "material_param", "the star of the material is missing");
  });
}

void Checker::CheckSkills() {
  std::map<int, int> highest;  // by skill: its most levels
  ForRows<Config::dragon_skill>([&](const auto& dragon) {
    Refers<Config::dragon_map>("id", dragon.id());
    const auto check = [&](const std::string& slot, int skill, const Numbers& upgrades,
                           const std::string* args) {
      if (skill == -1) return;
      Refers<Config::dragon_skill_item>(slot + "_skill_id", skill);
      highest[skill] = std::max(highest[skill], upgrades.size());
      const std::string column = slot + "_skill_upgrade";
      Must(!upgrades.empty() && upgrades.size() <= 4, column, "skills have one to four levels");
      Must(std::is_sorted(upgrades.begin(), upgrades.end()), column, "the levels must rise");
      if (args && *args != "NULL")
        Must(int(Parts(*args, ';').size()) >= upgrades.size(), slot + "_skill_lv_args",
             "a level has no arguments; write NULL when none has any");
    };
    check("weapon", dragon.weapon_skill_id(), dragon.weapon_skill_upgrade(), &dragon.weapon_skill_lv_args());
    check("character", dragon.character_skill_id(), dragon.character_skill_upgrade(), nullptr);
    check("property", dragon.property_skill_id(), dragon.property_skill_upgrade(),
          &dragon.property_skill_lv_args());
    check("belief", dragon.belief_skill_id(), dragon.belief_skill_upgrade(), nullptr);
  });
  ForRows<Config::dragon_skill_item>([&](const auto& skill) {
    IsText("skill_name", skill.skill_name());
    IsPicture("skill_img", skill.skill_img());
    const int levels = highest[skill.id()];
    if (levels >= 1) IsText("skill_describe_l1", skill.skill_describe_l1());
    if (levels >= 2) IsText("skill_describe_l2", skill.skill_describe_l2());
    if (levels >= 3) IsText("skill_describe_l3", skill.skill_describe_l3());
    if (levels >= 4) IsText("skill_describe_l4", skill.skill_describe_l4());
  });
}

void Checker::CheckItems() {
  for (int known : {1, 2, 13, 28, 37, 38, 39, 40, 41, 42, 44}) Needs<Config::item>(known, known);
  ForRows<Config::item>([&](const auto& item) {
    IsText("item_name", item.item_name());
    IsText("text_info", item.text_info());
    IsPicture("icon", item.icon());
    Must(Msg::EItemType_IsValid(item.item_type()), "item_type", "there is no such kind of item");
    const Numbers& params = item.exec_param();
    const auto param = [&](int index) { return index < params.size() ? params[index] : 0; };
    switch (item.item_type()) {
      case Msg::LitDragonMap:
      case Msg::SupDragonMap:
        return Refers<Config::dragon_map>("exec_param", param(0));
      case Msg::DragonQualityShard:
        return Must(param(0) >= 1 && param(0) <= 3, "exec_param", "the quality of a shard is 1 to 3");
      case Msg::TimeExchangeRes:
        Must(params.size() >= 2, "exec_param", "the item and the time are needed");
        return Refers<Config::item>("exec_param", param(0));
    }
  });
}

void Checker::CheckSchool() {
  Needs<Config::graduate>(1, 11);
  std::set<int> prices, places;
  int shown = 0;
  ForRows<Config::graduate>([&](const auto& entry) {
    IsText("text", entry.text());
    Must(entry.splitcount() > 0, "splitCount", "the entry has no levels");
    for (int level = 0; level < entry.splitcount(); ++level) {
      const int price = entry.costmoneyindex() + level;
      Refers<Config::graduate_level>("costMoneyIndex", price);
      Must(prices.insert(price).second, "costMoneyIndex",
           "another entry has the price " + std::to_string(price));
    }
    if (entry.hide() == 1) return;
    ++shown;
    Must(places.insert(entry.uiindex()).second, "uiIndex", "the place is taken already");
  });
  ForRows<Config::graduate>([&](const auto& entry) {
    if (entry.hide() != 1)
      Must(entry.uiindex() >= 1 && entry.uiindex() <= shown, "uiIndex",
           "the places must follow each other from 1 on");
  });
}

// How many places a flight path leads to; 0 when there is no such path.
int Checker::EndPoints(const std::string& track) {
  auto path = ReadJson(content_ + "/JsonCfg/track" + track + ".json");
  return (*path.mutable_fields())["pointQueue"].list_value().values_size();
}

void Checker::CheckStages() {
  Needs<Config::stage_map>(1, 1);
  ForRows<Config::stage_map>([&](const auto& map) {
    Must(std::filesystem::exists(content_ + "/scenes/" + map.scene_name() + ".json"), "scene_name",
         "there is no scene '" + map.scene_name() + "'");
    for (int stage = 0; stage < 10; ++stage) Refers<Config::stage_chapter>("id", map.id() * 1000 + stage);
  });
  ForRows<Config::stage_chapter>(
      [&](const auto& stage) { Refers<Config::stage_map>("id", stage.id() / 1000); });

  std::set<int> waveSets;
  std::map<std::string, int> endPoints;
  ForRows<Config::stage_wave>([&](const auto& wave) {
    waveSets.insert(wave.wave_methon());
    Refers<Config::enemy_type>("enemy_type", wave.enemy_type());
    Must(wave.enemy_num() > 0, "enemy_num", "the wave has no enemies");
    auto [track, isNew] = endPoints.try_emplace(wave.track_id());
    if (isNew) track->second = EndPoints(wave.track_id());
    const int places = track->second;
    Must(places > 0, "track_id", "there is no flight path " + wave.track_id());
    const Numbers& chosen = wave.end_point_id();
    if (!chosen.empty() && chosen[0] == 999) {
      Must(places >= wave.enemy_num(), "enemy_num",
           "the path has only " + std::to_string(places) + " places");
    } else {
      Must(chosen.size() >= wave.enemy_num(), "end_point_id", "an enemy has no place");
      for (int place : chosen)
        Must(place >= 1 && place <= places, "end_point_id", "the path has no place " + std::to_string(place));
    }
  });
  const auto hasWaves = [&](int set) { return waveSets.contains(set); };
  Needs<Config::early_map>(1, 23);
  ForRows<Config::early_map>([&](const auto& stage) {
    Must(hasWaves(stage.method()), "method", "the table stage_wave has no such set");
  });
  for (int set : {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 26, 27})
    if (!hasWaves(set))
      book_.Report(book_.Get<Config::stage_wave>(), -1, "wave_methon",
                   "there is no set " + std::to_string(set) + ", which later stages play");

  Needs<Config::enemy_type>(1, 11);
  ForRows<Config::enemy_type>([&](const auto& group) {
    Must(group.enemy_count() >= 1 && group.enemy_count() <= group.enemy_id_size(), "enemy_count",
         "it must count enemies of the list");
    for (int enemy : group.enemy_id()) {
      Must(IsEnemy(enemy), "enemy_id", std::to_string(enemy) + " is no enemy");
      Refers<Config::dragon_map>("enemy_id", enemy);
      Refers<Config::npc_dragon_map>("enemy_id", enemy);
    }
  });
}

void Checker::CheckTower() {
  Needs<Config::challenge_tower>(1, 600);
  ForRows<Config::challenge_tower>([&](const auto& floor) {
    ArePairs("rewards", floor.rewards());
    Must(floor.rewards_size() <= 6, "rewards", "only three rewards are shown");
    int enemies = 0;
    const auto check = [&](const std::string& column, int dragon, int level) {
      if (dragon == -1) return;
      ++enemies;
      Refers<Config::dragon_map>(column, dragon);
      Refers<Config::playerdragon_prop>(column, level);
    };
    check("frontL", floor.frontl(), floor.frontlevell());
    check("frontC", floor.frontc(), floor.frontlevelc());
    check("frontR", floor.frontr(), floor.frontlevelr());
    check("backL", floor.backl(), floor.backlevell());
    check("backC", floor.backc(), floor.backlevelc());
    check("backR", floor.backr(), floor.backlevelr());
    Must(enemies > 0, "frontL", "nobody defends the floor");
  });
}

void Checker::CheckRivals() {
  ForRows<Config::robot>([&](const auto& rival) {
    Refers<Config::country>("region", rival.region());
    const auto check = [&](const std::string& column, const std::string& dragon) {
      if (dragon != "0") Refers<Config::dragon_map>(column, dragon);
    };
    check("dragon1ID", std::to_string(rival.dragon1id()));
    check("dragon2ID", std::to_string(rival.dragon2id()));
    check("dragon3ID", std::to_string(rival.dragon3id()));
    int place = 0;
    for (const auto* dragon :
         {&rival.hdragon1(), &rival.hdragon2(), &rival.hdragon3(), &rival.hdragon4(), &rival.hdragon5(),
          &rival.hdragon6(), &rival.hdragon7(), &rival.hdragon8(), &rival.hdragon9()}) {
      const std::string column = "hDragon" + std::to_string(++place);
      const auto parts = Parts(*dragon, ',');
      Must(parts.size() == 3 && std::ranges::all_of(parts, IsNumber), column,
           "'" + *dragon + "' is not id,level,star");
      if (!parts.empty()) check(column, parts[0]);
    }
  });
}

void Checker::CheckScrolls() {
  const auto check = [&](const Numbers& parts) {
    Must(!parts.empty(), "merge_card_param", "the scroll has no parts");
    for (int part : parts)
      Must(IsLittle(part), "merge_card_param", std::to_string(part) + " is no little dragon");
  };
  ForRows<Config::merge_scroll>([&](const auto& scroll) {
    Must(scroll.id() >= 1 && scroll.id() <= 9, "id", "scrolls from 10 on stand in merger_dragon_scroll");
    check(scroll.merge_card_param());
    if (scroll.hatch_dragon() != -1) Refers<Config::dragon_map>("hatch_dragon", scroll.hatch_dragon());
  });
  ForRows<Config::merger_dragon_scroll>([&](const auto& scroll) {
    Must(scroll.id() >= 10, "id", "scrolls up to 9 stand in merge_scroll");
    check(scroll.merge_card_param());
    Refers<Config::dragon_map>("id", scroll.id());
  });
}

void Checker::CheckRewards() {
  ForRows<Config::achievement_rewards>([&](const auto& row) { ArePairs("rewards", row.rewards()); });
  ForRows<Config::battle_win_rewards>([&](const auto& row) { ArePairs("rewards", row.rewards()); });
  ForRows<Config::loot_time_dragon>([&](const auto& row) { Refers<Config::item>("item_id", row.item_id()); });
  ForRows<Config::loot_player_merge_dragon>(
      [&](const auto& row) { Refers<Config::dragon_map>("dragon_id", row.dragon_id()); });
  ForRows<Config::arena_rank_rewards>([&](const auto& band) {
    ArePairs("rewards", band.rewards());
    const bool isLast = row_ + 1 == book_.Get<Config::arena_rank_rewards>().records_size();
    if (band.start() == -1 || band.end() == -1)
      Must(isLast && row_ > 0, "end", "only the last band may be open");
  });
  Needs<Config::daily_task_box>(1, 4);
  ForRows<Config::daily_task_box>([&](const auto& box) {
    Must(!box.items().empty(), "items", "the box is empty");
    ArePairs("items", box.items());
  });
  ForRows<Config::shop>([&](const auto& offer) {
    Must(offer.shop_type() >= 1 && offer.shop_type() <= 3, "shop_type", "shops go from 1 to 3");
    IsGift("item_id", offer.item_id(), offer.item_num());
    Must(offer.item_num() > 0, "item_num", "nothing is sold");
    IsPicture("item_icon", "SpriteAtlas/ShopSpriteAtlas/" + offer.item_icon());
    const Numbers& cost = offer.cost_item();
    Must(cost.size() == 2 && (cost[0] == 1 || cost[0] == 2) && cost[1] > 0, "cost_item",
         "a price is 1 (gold) or 2 (gems) and an amount");
    Must(cost.size() < 2 || offer.discount() <= cost[1], "discount", "it is above the price");
    if (offer.exec_param_size() && offer.exec_param(0))
      Refers<Config::dragon_map>("exec_param", offer.exec_param(0));
  });
}

void Checker::CheckTutorial() {
  int last = 0;
  bool followsLesson = false;
  ForRows<Config::guide_step>([&](const auto& step) {
    Must(step.id() > last, "id", "the steps must rise");
    Must(!followsLesson || step.id() == last + 1, "id", "after a lesson the game goes on with the next id");
    last = step.id();
    ArePairs("reward_item", step.reward_item());
    const bool isQuest = step.guaid_type() == Msg::Quest;
    followsLesson = !isQuest;
    Must(step.guaid_param_size() >= (isQuest ? 2 : 1), "guaid_param",
         isQuest ? "a quest needs its kind and its target" : "the mask is missing");
    if (!isQuest) return;
    IsText("tips_text", step.tips_text());
    IsText("reward_text", step.reward_text());
    Must(step.reward_item_size() > 0, "reward_item", "without a reward the player can't leave the quest");
  });
}

void Checker::CheckTuning() {
  static const char* const numbers[] = {
      "MaxSupDragonLevel",   "StageMaxLevel",       "AutoMergeGuideID",    "UIQuestTipsLongTimeGuideID",
      "SevenDayStageNum",    "PowerMSNum",          "AutoMergeGCD",        "AutoMergeADCD",
      "AutoHatchCD",         "MaxClickSpeed",       "AddClickSpeed",       "SubClickSpeed1",
      "SubClickSpeed2",      "SubClickSpeed3",      "StepClickSpeed1",     "StepClickSpeed2",
      "StepClickSpeed3",     "ClickSpeedFireScale", "ClickSpeedFireFix",   "AdRandomResetTime",
      "AdRandomShowTime",    "BlackShopRestMaxCnt", "ArenaShopRestMaxCnt", "GuildhopRestMaxCnt",
      "BlackShopResetPrice", "ArenaShopResetPrice", "GuildShopResetPrice", "CloseGuideMergeDragonID",
      "GoldDragonCostNum",   "AddAutoMergeGem",     "AddAutoMergeCount",   "AddAutoMergeEgg"};
  static const char* const rewards[] = {"AdRewardList", "AdRandomA", "AdRandomB", "AdRandomC"};
  for (const char* key : numbers) Needs<Config::game_define>(key);
  for (const char* key : rewards) Needs<Config::game_define>(key);
  ForRows<Config::game_define>([&](const auto& define) {
    const auto is = [&](const char* key) { return define.game_key() == key; };
    if (std::ranges::any_of(numbers, is))
      Must(Number(define.game_value()).value_or(-1) >= 0, "game_value", "a number from 0 on is needed");
    if (std::ranges::any_of(rewards, is))
      for (const std::string& entry : Parts(define.game_value(), ';'))
        for (const std::string& reward : Parts(entry, ',')) {
          const auto parts = Parts(reward, '_');
          Must(parts.size() == 3 && std::ranges::all_of(parts, IsNumber), "game_value",
               "'" + reward + "' is not item_count_parameter");
          if (parts.size() > 1 && IsNumber(parts[0]) && IsNumber(parts[1]))
            IsGift("game_value", int(*Number(parts[0])), int(*Number(parts[1])));
        }
  });

  static const std::map<std::string, int> constants = {
      // the numbers that each needs
      {"AddStarAddition", 1},   {"AuraAddition1", 2},       {"AuraAddition2", 2},     {"AuraAddition3", 2},
      {"AuraAddition4", 2},     {"AuraAddition5", 2},       {"FixLevelStart", 1},     {"CampAddition", 1},
      {"BossLevelAddition", 3}, {"EnemyFireDelayScale", 1}, {"PropSkillAddition", 4}, {"BreakAddition", 3}};
  ForRows<Config::battle_define>([&](const auto& define) {
    const auto constant = constants.find(define.def_key());
    Must(constant != constants.end(), "def_key", "there is no such constant");
    if (constant != constants.end())
      Must(define.def_val_size() >= constant->second, "def_val",
           std::to_string(constant->second) + " numbers are needed");
  });
}

}  // namespace

void CheckRelations(Workbook& book, const std::string& content) { Checker(book, content).CheckAll(); }

}  // namespace tables
