// Levels, breaks, skills and stars of the player's dragons.
#include "client/data/data_system.h"
#include "client/data/mem_game_play.h"
#include "client/data/star_materials.h"
#include "client/net/requests.h"

namespace VelGame {

// Null for a dragon that isn't owned. Otherwise it points at the record in the table itself, so
// what LevelUpDragon writes through it changes the player's data.
static DragonLvPtr LevelOf(const MemPlayer& player, int32_t id) {
  const DragonLvPtr* record = player.dragonLvs.Find(id);
  return record ? *record : nullptr;
}

// --- levels ---

int32_t DataSystem::GetDragonNowLv(int32_t id) const {
  const auto record = LevelOf(*memPlayer, id);
  return record ? record->lv() : -1;
}
int32_t DataSystem::GetDragonNowExp(int32_t id) const {
  const auto record = LevelOf(*memPlayer, id);
  return record ? record->exp() : -1;
}
bool DataSystem::DragonIsMaxLv(int32_t id, int32_t level) {
  // The two kinds of dragon have separate caps, and a level above the cap counts as capped too.
  return level >= (MemDragonMap::IsLitDragon(id) ? GameCfg::MaxLitDragonLevel : GameCfg::MaxSupDragonLevel);
}
bool DataSystem::DragonIsMaxLv(int32_t id) const {
  const auto record = LevelOf(*memPlayer, id);
  return record && DragonIsMaxLv(id, record->lv());
}

int32_t DataSystem::GetDragonLvCostExp(int32_t level, int32_t quality) {
  // Levels past the lit dragons' cap use that cap's row, so the lookup stays within the table. A
  // quality other than 1, 2 or 3 costs nothing.
  const auto row = CfgMgr::GetRecordById<Config::dragon_lv_exp>(std::min(level, GameCfg::MaxLitDragonLevel));
  return quality == 1 ? row->rarelv() : quality == 2 ? row->legendlv() : quality == 3 ? row->herolv() : 0;
}
int32_t DataSystem::GetDragonLvCost(int32_t id, int32_t level) const {
  // -1 means not owned, not a price: callers must rule it out before comparing it with what the
  // player has, since any stock would cover it.
  if (!LevelOf(*memPlayer, id)) return -1;
  const auto dragon = CfgMgr::GetRecordById<Config::dragon_map>(id);
  return DragonFormula::GetPlayerDragonLevelUpCoin(level, dragon->quality(), dragon->step());
}
int32_t DataSystem::GetDragonLvCost(int32_t id) const {
  const auto record = LevelOf(*memPlayer, id);
  return record ? GetDragonLvCost(id, record->lv()) : -1;
}

bool DataSystem::IsCanLevel(int32_t id) const {
  const auto record = LevelOf(*memPlayer, id);
  if (!record) return false;
  const int32_t quality = CfgMgr::GetRecordById<Config::dragon_map>(id)->quality();
  return memPlayer->EnoughRes(EPlayerResType::Gold, GetDragonLvCost(id)) &&
         memPlayer->EnoughRes(EPlayerResType::DragonLvExp, GetDragonLvCostExp(record->lv(), quality));
}

// Called once per step while the button is held. It takes the means from the player at once but
// moves only the stock's level and exp; the dragon's own record changes later, in LevelUpDragon.
// Breaks are not looked at here, so the caller must stop at them.
bool DataSystem::TryStepLevelUpDragon(int32_t id, LevelStock& stock) {
  if (DragonIsMaxLv(id, stock.level)) return false;
  const auto dragon = CfgMgr::GetRecordById<Config::dragon_map>(id);
  const int32_t gold =
      DragonFormula::GetPlayerDragonLevelUpCoin(stock.level, dragon->quality(), dragon->step());
  const int32_t dragonExp = GetDragonLvCostExp(stock.level, dragon->quality());
  // Both prices are tested against both the stock and the player before anything is taken, so a
  // refused step leaves no half payment.
  if (stock.gold < gold || stock.dragonLvExp < dragonExp) return false;
  // The screen's numbers may be old: what counts is what the player has.
  if (!memPlayer->EnoughRes(EPlayerResType::Gold, gold) ||
      !memPlayer->EnoughRes(EPlayerResType::DragonLvExp, dragonExp))
    return false;
  memPlayer->CostRes(EPlayerResType::Gold, gold);
  memPlayer->CostRes(EPlayerResType::DragonLvExp, dragonExp);
  stock.gold -= gold;
  stock.dragonLvExp -= dragonExp;
  stock.exp += GameCfg::DragonLevelupStep;
  // The rest carries over. If a level took 100 and a step gave 30, 90 would become 120: one level
  // up with 20 left. A single check is enough as long as a step is smaller than a level.
  if (stock.exp >= GameCfg::PlayerDragonLevelMaxExp) {
    stock.exp -= GameCfg::PlayerDragonLevelMaxExp;
    ++stock.level;
  }
  return true;
}

// Gold and dragonLvExp are only passed on to the server, because TryStepLevelUpDragon has already
// taken them; charging them here would make the player pay twice. On failure newLevel still gets a
// usable value: the present level, or 1 for a dragon that isn't owned.
bool DataSystem::LevelUpDragon(int32_t gold, int32_t exp, int32_t dragonLvExp, int32_t id,
                               int32_t& newLevel) {
  const auto record = LevelOf(*memPlayer, id);
  newLevel = record ? record->lv() : 1;
  if (!record) {
    engine::Log::Info("Lv ERROR!Not Find Dragon:" + std::to_string(id));
    return false;
  }
  if (DragonIsMaxLv(id, record->lv())) {
    engine::Log::Info("Lv ERROR!Max Lv!");
    return false;
  }
  record->set_exp(record->exp() + exp);
  // The steps booked together may span several levels. If a level took 100, 50 exp plus 270 would
  // give three levels and leave 20. At the cap the loop stops and the surplus stays in exp.
  while (record->exp() >= GameCfg::PlayerDragonLevelMaxExp && !DragonIsMaxLv(id, record->lv())) {
    record->set_exp(record->exp() - GameCfg::PlayerDragonLevelMaxExp);
    record->set_lv(record->lv() + 1);
  }
  newLevel = record->lv();
  // Sent after the record has its final level and exp, so listeners read the new state.
  memPlayer->SendEvent(EEventType::DragonMapLevelUp, record);
  Msg::LevelUpDragon notice;
  notice.set_id(id);
  notice.set_addexp(exp);
  notice.set_costgold(gold);
  notice.set_costdragonlvexp(dragonLvExp);
  notice.set_newlevel(record->lv());
  notice.set_newexp(record->exp());
  Notify(notice);
  return true;
}

// --- breaks ---

int32_t DataSystem::GetDragonBreakLv(int32_t id) const {
  const auto record = LevelOf(*memPlayer, id);
  return record ? record->breaklv() : GameCfg::DragonStartBreakLv;
}
int32_t DataSystem::GetDragonBreakLvForDB(int32_t id) const {
  return ConvertBreakLv2BreakLvForDB(GetDragonBreakLv(id));
}
int32_t DataSystem::ConvertBreakLv2BreakLvForDB(int32_t breakLv) {
  // Steps back to the previous break. The gap is 40 below a full hundred and 30 elsewhere: 60
  // gives 30, 100 gives 60, 130 gives 100. The first limit, 30, gives 0, and max keeps smaller
  // values from going negative.
  return std::max(breakLv - (breakLv % 100 == 0 ? 40 : 30), 0);
}
bool DataSystem::DragonLvIsBreakLv(int32_t level) {
  const int32_t rest = level % 100;
  return rest == 0 || rest == 30 || rest == 60;
}
int32_t DataSystem::GetDragonNearBreakLv(int32_t level) {
  const int32_t rest = level % 100;
  // A level that is itself a break stays as it is: 45 gives 60, 60 gives 60, 61 gives 100 and 200
  // gives 200.
  return level - rest + (rest == 0 ? 0 : rest <= 30 ? 30 : rest <= 60 ? 60 : 100);
}
int32_t DataSystem::GetDragonFakeBreakLv(int32_t level) {
  const int32_t rest = level % 100;
  // Differs from GetDragonNearBreakLv only on a break level, which here counts as already broken:
  // 30 gives 60, 60 gives 100 and 100 gives 130.
  return level - rest + (rest < 30 ? 30 : rest < 60 ? 60 : 100);
}

bool DataSystem::DragonNeedBreak(int32_t id, int32_t level) const {
  const auto record = LevelOf(*memPlayer, id);
  // With a break level of 30, a dragon at 30 needs a break because it stands on its limit, and one
  // at 45 because the next break, 60, is above what it has. With a break level of 60, a dragon at
  // 30 may go on. A dragon that isn't owned never needs one.
  return record && (record->breaklv() < GetDragonNearBreakLv(level) || record->breaklv() == level ||
                    level > GetDragonMaxLvByStar(id));
}
bool DataSystem::DragonNeedBreak(int32_t id) const { return DragonNeedBreak(id, GetDragonNowLv(id)); }
// Star 3 allows level 100, star 4 level 200. The star comes from the copies still held, so using
// up the best copy lowers this limit.
int32_t DataSystem::GetDragonMaxLvByStar(int32_t id) const { return 100 * GetHasDragonMaxStar(id) - 200; }
bool DataSystem::DragonCanBreak(int32_t id, int32_t level) const {
  // Strictly below: a dragon standing at its stars' limit gains nothing from a break until it gets
  // another star.
  return LevelOf(*memPlayer, id) && level < GetDragonMaxLvByStar(id);
}
bool DataSystem::DragonCanBreak(int32_t id) const { return DragonCanBreak(id, GetDragonNowLv(id)); }

// Answers whether a break is due and affordable. Stars are not weighed here; that is
// DragonCanBreak's part.
bool DataSystem::IsCanBreak(int32_t id) const {
  if (!DragonNeedBreak(id)) return false;
  const auto price = CfgMgr::GetRecordById<Config::dragon_break_exp>(GetDragonNowLv(id));
  return memPlayer->EnoughRes(EPlayerResType::DragonBreakStone, price->stone()) &&
         memPlayer->EnoughRes(EPlayerResType::DragonLvExp, price->exp());
}

// --- skills ---

static const auto& UpgradesOf(const Config::dragon_skill::Record& record, int32_t slot) {
  // Each list holds the breaks at which the slot's skill rises. Any slot outside the first three
  // ends at the belief list, so callers check the range themselves.
  switch (ESkillType(slot)) {
    case ESkillType::Weapon:
      return record.weapon_skill_upgrade();
    case ESkillType::Character:
      return record.character_skill_upgrade();
    case ESkillType::Property:
      return record.property_skill_upgrade();
    case ESkillType::Belief:
      break;
  }
  return record.belief_skill_upgrade();
}

DataSystem::SkillSlots DataSystem::GetDragonSkillIds(int32_t id) {
  // Only these dragons are looked up in the skill table; the others get -1 in every slot.
  if (!MemDragonMap::IsSupDragon(id)) return {-1, -1, -1, -1};
  const auto record = CfgMgr::GetRecordById<Config::dragon_skill>(id);
  return {record->weapon_skill_id(), record->character_skill_id(), record->property_skill_id(),
          record->belief_skill_id()};
}
DataSystem::SkillSlots DataSystem::GetDragonSkillMaxLv(int32_t id) {
  SkillSlots levels = {-1, -1, -1, -1};
  if (!MemDragonMap::IsSupDragon(id)) return levels;
  const auto record = CfgMgr::GetRecordById<Config::dragon_skill>(id);
  // Each entry in an upgrade list is worth one level, so its length is the highest level. An empty
  // list gives 0, not -1.
  for (int32_t slot = 0; slot < 4; ++slot) levels[size_t(slot)] = UpgradesOf(*record, slot).size();
  return levels;
}

std::optional<DataSystem::SkillLv> DataSystem::GetDragonOneSkillInfo(int32_t id, int32_t breakLvForDB,
                                                                     int32_t slot) {
  if (MemDragonMap::IsLitDragon(id) || slot < 0 || slot > 3) return std::nullopt;
  if (GetDragonSkillIds(id)[size_t(slot)] == -1) return std::nullopt;
  SkillLv skill;
  const auto record = CfgMgr::GetRecordById<Config::dragon_skill>(id);
  const auto& upgrades = UpgradesOf(*record, slot);
  // Relies on ascending upgrades, since the first one not reached ends the search. With 0, 60, 130
  // and a last break of 60, the level is 2 and the next upgrade 130. With 30 first and no break
  // made, lv stays -1 and the next is 30. When all are reached, nextUpGrade stays -1.
  for (int i = 0; i < upgrades.size(); ++i) {
    if (upgrades[i] > breakLvForDB) {
      skill.nextUpGrade = upgrades[i];
      break;
    }
    skill.lv = i + 1;
  }
  return skill;
}

std::array<DataSystem::SkillLv, 4> DataSystem::GetDragonSkillLvs(int32_t id) const {
  std::array<SkillLv, 4> skills;
  if (!LevelOf(*memPlayer, id)) {
    // A dragon that isn't owned is shown with its weapon skill at level 1 and the other slots
    // unlearned.
    skills[0].lv = 1;
    return skills;
  }
  for (int32_t slot = 0; slot < 4; ++slot)
    skills[size_t(slot)] = GetDragonOneSkillInfo(id, GetDragonBreakLvForDB(id), slot).value_or(SkillLv());
  return skills;
}

std::optional<std::string> DataSystem::GetDragonSkillParams(int32_t id, int32_t slot) {
  const bool weapon = slot == int32_t(ESkillType::Weapon), property = slot == int32_t(ESkillType::Property);
  if (!MemDragonMap::IsSupDragon(id)) return std::nullopt;
  // A slot out of range gives an empty text, while the character and belief slots, which take no
  // arguments, give none.
  if (slot < 0 || slot > 3) return "";
  if (!weapon && !property) return std::nullopt;
  const auto record = CfgMgr::GetRecordById<Config::dragon_skill>(id);
  const std::string& text = weapon ? record->weapon_skill_lv_args() : record->property_skill_lv_args();
  return text == "NULL" ? std::nullopt : std::optional(text);
}

int32_t DataSystem::GetDragonWeaponSkillLv(int32_t id, int32_t breakLv) const {
  const auto record = LevelOf(*memPlayer, id);
  if (!record) return 1;
  // The argument is a limit, as in the dragon's record, and is converted to the last break made
  // before the skill is looked up. A caller can thus ask about a break not made yet.
  const int32_t reached = ConvertBreakLv2BreakLvForDB(breakLv == -1 ? record->breaklv() : breakLv);
  const auto skill = GetDragonOneSkillInfo(id, reached, int32_t(ESkillType::Weapon));
  // A weapon skill counts as level 1 at least, even when no upgrade has been reached.
  return skill ? std::max(skill->lv, 1) : 1;
}

std::optional<StatAddition> DataSystem::GetDragonPropertySkillAdd(int32_t id, int32_t breakLv) const {
  constexpr int32_t slot = int32_t(ESkillType::Property);
  if (!LevelOf(*memPlayer, id)) return std::nullopt;
  const auto skill = GetDragonOneSkillInfo(id, ConvertBreakLv2BreakLvForDB(breakLv), slot);
  // A skill whose first upgrade is still ahead has level -1 and adds nothing, so the formula isn't
  // asked for it.
  if (!skill || skill->lv == -1) return std::nullopt;
  return DragonFormula::GetDragonPropSkillAdd(GetDragonSkillIds(id)[slot], skill->lv);
}

bool DataSystem::DragonNeedChangeWeaponSkillByBreak(int32_t id, int32_t breakLv) {
  if (!MemDragonMap::IsSupDragon(id)) return false;
  const auto record = CfgMgr::GetRecordById<Config::dragon_skill>(id);
  const auto& upgrades = record->weapon_skill_upgrade();
  // Looks for the break just made, not the new limit: for a breakLv of 100 the list must contain
  // 60.
  return std::find(upgrades.begin(), upgrades.end(), ConvertBreakLv2BreakLvForDB(breakLv)) != upgrades.end();
}

// --- stars ---

int32_t DataSystem::GetHasDragonMaxStar(int32_t id) const {
  const auto record = CfgMgr::GetRecordById<Config::dragon_map>(id);
  if (MemDragonMap::IsLitDragon(id)) return record->max_star();
  int32_t star = -1;
  if (const DragonEntities* owned = memPlayer->dragons.Find(id))
    for (auto& entry : *owned)
      if (entry->num() > 0) star = std::max(star, entry->star());
  return star == -1 ? record->min_star() : star;
}
int32_t DataSystem::GetDragonMaxStar(int32_t id) {
  return CfgMgr::GetRecordById<Config::dragon_map>(id)->max_star();
}
bool DataSystem::CurrStarDragonExit(int32_t id, int32_t star) const {
  if (const DragonEntities* owned = memPlayer->dragons.Find(id))
    for (auto& entry : *owned)
      if (entry->star() == star) return entry->num() > 0;
  return false;
}

// Every unit counts as one piece, whatever its num says, so copies must be listed separately. The
// rule is the one for the star the main dragon has now; without a rule, or at its highest star,
// the answer is false.
bool DataSystem::CheckAddStarState(const Msg::DragonEntity& mainDragon, const DragonEntities& units) {
  const auto rule = CfgMgr::FindRecord<Config::supdragon_add_star>(mainDragon.star());
  if (!rule || mainDragon.star() >= GetDragonMaxStar(int32_t(mainDragon.id()))) return false;
  const auto campOf = [](const Msg::DragonEntity& unit) {
    return CfgMgr::GetRecordById<Config::dragon_map>(int32_t(unit.id()))->camp();
  };
  const int32_t mainCamp = campOf(mainDragon);
  bool mainSeen = false;
  int32_t count = 0;
  for (auto& unit : units) {
    // Only the first match is left out. For a rule of type MySelf, the main dragon and two equal
    // copies give a count of 2.
    if (!mainSeen && unit->id() == mainDragon.id() && unit->star() == mainDragon.star()) {
      mainSeen = true;  // it can't be its own material
      continue;
    }
    // The rule's first parameter, when present, is the star a material must have; without it any
    // star will do.
    if (rule->material_param_size() && unit->star() != rule->material_param(0)) continue;
    if (rule->material_type() == Msg::MySelf)
      count += unit->id() == mainDragon.id();
    else if (rule->material_type() == Msg::MyCamp)
      count += campOf(*unit) == mainCamp;
  }
  return count >= MaterialsOfAStar(*rule, mainCamp);
}

// A dragon whose last copy is gone leaves its places in the tower and the arena empty.
static void LeaveFormations(MemPlayer& player, int64_t id) {
  for (auto& place : *player.extInfo.mutable_challengetowersupdragons())
    if (place.id() == id) place.set_id(-1);
  for (auto* formation : {&player.arenaAttackFormation, &player.arenaDefenseFormation,
                          &player.arenaHigherAttackFormation, &player.arenaHigherDefenseFormation})
    for (auto& [slot, place] : *formation)
      if (place.id() == id) place.set_id(-1);
}

// The materials and the main copy are taken first, then one copy of the next star is added. The
// order matters: the checks further down ask for the copies left, and must see the raised one,
// which shares the main dragon's id.
void DataSystem::DragonAddStar(DragonEntityPtr mainDragon, const DragonEntities& materials) {
  const auto takeOne = [](Msg::DragonEntity& entry) { entry.set_num(std::max(entry.num() - 1, 0)); };
  for (auto& material : materials) takeOne(*material);
  takeOne(*mainDragon);
  auto raised = std::make_shared<Msg::DragonEntity>();
  raised->set_id(mainDragon->id());
  raised->set_star(mainDragon->star() + 1);
  raised->set_num(1);
  // When the player's table returns an entry of its own, that one goes out with the event instead
  // of the one built here.
  if (auto holder = memPlayer->AddDragonEntity(raised)) raised = holder;

  // Dragons on the board without a copy left are removed, since they may have been used up as
  // materials.
  if (const auto table = MemGamePlay::OfPlayScene())
    for (auto& dragon : MemGamePlay::DragonList(table->playerSupDragonList))
      if (dragon && memPlayer->GetDragonNum(dragon->stData->id()) < 1) table->RemoveMemDataEvent(dragon);
  for (auto& material : materials)
    if (memPlayer->GetDragonNum(int32_t(material->id())) < 1) LeaveFormations(*memPlayer, material->id());
  // Sent last, so listeners find the counts, the board and the formations already updated.
  memPlayer->SendEvent(EEventType::DragonAddStar, raised, materials);
}

}  // namespace VelGame
