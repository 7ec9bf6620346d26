/*
 * Computes a dragon's stats and follows it through damage, death and revival. The Init methods
 * bind the config record, then settle side, aura and level; base values from the level are
 * multiplied by additions in ApplyAdditions, and the auras come on top. Player dragons take their
 * figures from DataSystem unless they are passed in, and enemies use formulas of their own.
 * DamageEvent lowers the hit points and reports death once, until Relive clears it.
 */
#include "client/data/mem_dragon_map.h"

#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/data/dragon_figures.h"
#include "client/data/dragon_system.h"
#include "client/data/mem_stage_chapter.h"
#include "client/data/scene_hooks.h"

namespace VelGame {

using DragonScene = DragonSystem::DragonSceneType;

int32_t MemDragonMap::GetBattlePower(int32_t id, int32_t level) { return DragonFigures::Of(id, level).power; }
engine::Ref<MemDragonMap> MemDragonMap::Create(int32_t dragonID) {
  CfgMgr::GetRecordById<Config::dragon_map>(dragonID);  // an unknown id throws before there is a table
  const auto dragon = CreateTable<MemDragonMap>("DefaultMemName");
  dragon->InitSTData(dragonID, false);
  return dragon;
}

// Rounds up to whole hundreds: levels 1 to 100 give 3, and 101 gives 4.
int32_t MemDragonMap::GetPlayerDragonStarByLevel(int32_t level) { return (level + 99) / 100 + 2; }

// --- stats ---

void MemDragonMap::Bind(int32_t id) {
  stData = CfgMgr::GetRecordById<Config::dragon_map>(id);
  dragonName = TableText(stData->name());
  // A dragon that is bound again, as on revival, keeps its buff table and what is in it.
  if (buffManager) return;
  buffManager = CreateTable<MemBuffManager>(dragonName + "_BuffManager");
  buffManager->InitByCreater(this);
}

void MemDragonMap::InitSTData(int32_t id, bool isMerge) {
  Bind(id);
  InitStats(isMerge);
}
void MemDragonMap::InitStats(bool isMerge) {
  if (stData->character() == "player") charater = EBattleUnitCharacter::Player;
  if (isMerge) charater = EBattleUnitCharacter::MergeDragon;
  // Once set, the flag stays, even when Relive initialises again with isMerge false.
  isMergeDragon |= isMerge;
  // Enemy stats are computed from the level that is set by now, so it has to be filled in before
  // InitSTData.
  if (charater == EBattleUnitCharacter::NPC) InitEnemyStats();
  const int32_t ownLevel = DataSystem::Instance().GetDragonNowLv(stData->id());
  InitAura(charater);
  // The aura comes first because InitLevel computes a player's hit points and damage with it. -1
  // means that DataSystem has no level for this dragon, and the present one is kept.
  InitLevel(ownLevel == -1 ? level : ownLevel);
}

void MemDragonMap::InitEnemyStats() {
  const auto stage = MemStageChapter::running;
  const bool boss = stage && stage->IsBoss();
  // Bosses are multiplied by entry 0 for damage, 1 for armour and 2 for hit points; others by 1.
  const auto times = [&](size_t which) { return boss ? DragonFormula::BossLevelAddition[which] : 1.f; };
  const auto body = ENPCBodyType(stData->npcbodytype());
  baseHP_ = DragonFormula::GetNPCHp(level, body) * times(2);
  baseBasicDPS_ = DragonFormula::GetNPCBasicDPS(level) * times(0);
  baseArmor_ = DragonFormula::GetNPCArmor(level, body) * times(1);
  dpsAddition_ = hpAddition_ = armorAddition_ = 1;
  ApplyAdditions();
}

void MemDragonMap::InitFighter(int32_t id, int32_t newLevel, int32_t star, int32_t gridIdx,
                               EBattleUnitCharacter character, int32_t breakLv) {
  Bind(id);
  GridId = gridIdx;
  // InitLevel computes stats only for Player, so an opponent passes as one until it is done. The
  // aura still goes by the real side, which is put back last.
  charater = EBattleUnitCharacter::Player;  // for the stats
  InitAura(character);
  // A missing break level is derived from the level here; passed on as -1 it would become the
  // player's own.
  InitLevel(newLevel, star, breakLv == -1 ? DataSystem::GetDragonFakeBreakLv(newLevel) : breakLv);
  charater = character;
}
void MemDragonMap::InitSTDataForBattleDragon(int32_t id, int32_t newLevel, int32_t star, int32_t gridIdx,
                                             EBattleUnitCharacter character, int32_t breakLv) {
  isBattleDragon = true;
  InitFighter(id, newLevel, star, gridIdx, character, breakLv);
}
void MemDragonMap::InitSTDataForArenaDragon(int32_t id, int32_t newLevel, int32_t star, int32_t gridIdx,
                                            EBattleUnitCharacter character, int32_t breakLv) {
  isArenaDragon = true;
  InitFighter(id, newLevel, star, gridIdx, character, breakLv);
}

void MemDragonMap::InitLevel(int32_t newLevel, int32_t fakeStar, int32_t fakeBreakLv) {
  level = newLevel;
  // Enemies and cards on the merge board only take over the level; their stats aren't touched
  // here.
  if (charater != EBattleUnitCharacter::Player) return;
  if (IsLitDragon()) {
    criticalChance = 0.033333f;
    cirticalDamage = 2;
  }
  const int32_t id = stData->id();
  nowStar = fakeStar == -1 ? DataSystem::Instance().GetHasDragonMaxStar(id) : fakeStar;
  nowBreakLv = fakeBreakLv == -1 ? DataSystem::Instance().GetDragonBreakLv(id) : fakeBreakLv;
  const StatAddition addition = DragonFormula::GetPlayerDragonAddition(id, nowBreakLv, nowStar);
  dpsAddition_ = addition.dps;
  hpAddition_ = addition.hp;
  armorAddition_ = addition.armor;
  baseHP_ = DragonFormula::GetPlayerDragonHp(level, stData->quality(), stData->step());
  baseBasicDPS_ = DragonFormula::GetPlayerDragonBasicDPS(level, stData->quality(), stData->step());
  baseArmor_ = DragonFormula::GetPlayerDragonArmor(level, stData->quality(), stData->step());
  ApplyAdditions();
}

void MemDragonMap::ApplyAdditions() {
  HP = baseHP_ * hpAddition_;
  armor = baseArmor_ * armorAddition_;
  SetHpAura(hpAura);
  UpdateDPSAddition();
}
float MemDragonMap::Buffs(MemBuffManager::EBuffType type) const {
  return buffManager ? buffManager->GetBuffAddition(type) : 0;
}
void MemDragonMap::UpdateDPSAddition() {
  // Additions and buffs are summed before multiplying: base 100, addition 1.2 and buff 0.2 give
  // 140, and an aura of 0.1 makes that 154.
  basicDPS = baseBasicDPS_ * (dpsAddition_ + Buffs(MemBuffManager::EBuffType::DPS));
  SetDPSAura(dpsAura);
}
void MemDragonMap::UpdateHPAddition() {
  HP = baseHP_ * (hpAddition_ + Buffs(MemBuffManager::EBuffType::HP));
  SetHpAura(hpAura);
}
void MemDragonMap::UpdateArmorAddition() {
  armor = baseArmor_ * (armorAddition_ + Buffs(MemBuffManager::EBuffType::Armor));
}

void MemDragonMap::InitAura(EBattleUnitCharacter side) {
  const DragonSystem& scene = DragonSystem::Instance();
  // Enemies get an aura in the battle and arena scenes only, players in the play scene, too.
  // Elsewhere the present auras stay.
  const bool fight =
      scene.sceneType == DragonScene::BattleScene || scene.sceneType == DragonScene::ArenaScene;
  if (side == EBattleUnitCharacter::Player && (fight || scene.sceneType == DragonScene::PlayScene)) {
    SetHpAura(scene.playDragonHPAura);
    SetDPSAura(scene.playDragonDPSAura);
  } else if (side == EBattleUnitCharacter::NPC && fight) {
    SetHpAura(scene.npcDragonHPAura);
    SetDPSAura(scene.npcDragonDPSAura);
  }
}
void MemDragonMap::SetHpAura(float per, bool /*initData*/) {
  hpAura = per;
  // The fraction is cut off, and the current hit points are set to the new maximum: 1000 with 0.25
  // gives 1250 for both.
  nowHp = nowMaxHp = int64_t((1 + per) * HP);
}
void MemDragonMap::SetDPSAura(float per, bool /*initData*/) {
  dpsAura = per;
  nowDPS = (1 + per) * basicDPS;
}

void MemDragonMap::InitStar(int32_t star) {
  nowStar = std::min(star, stData->max_star());
  InitLevel(level);
  if (SceneHooks::dragons) SceneHooks::dragons->ReloadDragon(this);
}
void MemDragonMap::DragonBreakLv(int32_t newBreakLv) {
  // The stats use the break level that DataSystem holds by now; newBreakLv only decides whether
  // the model is reloaded.
  InitLevel(level);
  if (SceneHooks::dragons && DataSystem::DragonNeedChangeWeaponSkillByBreak(stData->id(), newBreakLv))
    SceneHooks::dragons->ReloadDragon(this);
}

// --- life ---

void MemDragonMap::DamageEvent(int64_t value) {
  SubHp(value);
  // The event carries the full damage, even beyond what was left: 50 against 30 reports 0 and 50.
  SendEvent(EEventType::UpdateHp, nowHp, value, engine::Ref<MemDragonMap>(this));
  CheckDeadEvent();
}
void MemDragonMap::CheckDeadEvent() {
  if (nowHp > 0 || GetIsDead()) return;
  // Set before the event, so a listener that deals damage again can't cause a second death.
  isDead = true;
  SendEvent(EEventType::DragonMapDead, engine::Ref<MemDragonMap>(this));
}
bool MemDragonMap::Relive() {
  if (!stData || foreverDead) return false;
  // Initialising again also refills the hit points, so the dragon is whole before it counts as
  // alive.
  InitSTData(stData->id(), false);
  isDead = false;
  return true;
}
void MemDragonMap::ReLiveEvent() {
  if (Relive()) SendEvent(EEventType::ReliveDragon, engine::Ref<MemDragonMap>(this));
}
void MemDragonMap::OnDestroyed() {
  // The buff table was created in Bind for this dragon alone and has to go with it.
  if (buffManager) buffManager->Delete();
}

int32_t MemDragonMap::GetCamp() const { return fakeDragonCamp != -1 ? fakeDragonCamp : stData->camp(); }

std::optional<Msg::DragonPosEntity> MemDragonMap::ToDragonPosEn() const {
  // Before a record is bound there is no id to send.
  if (!stData) return std::nullopt;
  Msg::DragonPosEntity entity;
  entity.set_id(stData->id());
  entity.set_x(DataSystem::ServerPosValue(x));
  entity.set_y(DataSystem::ServerPosValue(y));
  entity.set_gridindex(GridId);
  return entity;
}

FIELDS(MemDragonMap)

}  // namespace VelGame
