/*
 * Creates the player's table and keeps the rules closest to play: opened functions, the stage team
 * and its aura, hits, and stage news for the server. Unlocks and the team are read from memPlayer,
 * so Init must have run first. CampTeamBuff turns a team's camp counts into a pattern, and that
 * number selects both the buff and its text. Changes leave through Notify, and no reply is used.
 */
#include "client/data/data_system.h"

#include "client/core/lang_system.h"
#include "client/data/mem_stage_chapter.h"
#include "client/data/scene_hooks.h"
#include "client/net/requests.h"

namespace VelGame {

void DataSystem::Init() {
  if (memPlayer) memPlayer->Delete();
  DragonFormula::InitBattleDefene();
  memPlayer = MemTableBase::CreateTable<MemPlayer>("MemPlayer");
}

int32_t DataSystem::MapChapterIndex(int32_t index) {
  static constexpr std::array<int32_t, 5> camps = {2, 1, 0, 4, 3};
  // at() throws for an index outside 0 to 4; a negative one becomes a huge size_t and throws too.
  // Index 3 gives camp 4.
  return camps.at(size_t(index));
}

// --- functions that open during play ---

bool DataSystem::IsUnlockFunc(Msg::EUnlockFuncType funcType) const {
  const auto& open = memPlayer->unlockTypes;
  return std::find(open.begin(), open.end(), int32_t(funcType)) != open.end();
}

void DataSystem::UnlockFunc(Msg::EUnlockFuncType funcType) {
  // Keeps a type from being listed, or told to the server, twice. Without a client system nothing
  // is recorded either.
  if (IsUnlockFunc(funcType) || !ClientSystem::Exists()) return;
  memPlayer->unlockTypes.push_back(funcType);
  Msg::NotifyUnlockFunc notice;
  notice.set_functype(funcType);
  Notify(notice);
}

// --- the stage team ---

TeamCampNum TeamCampNum::CreateMyTeam() {
  TeamCampNum camps;
  for (auto& place : Player().extInfo.stagesupdragons())
    if (!MemDragonMap::IsLitDragon(place.id()))
      if (const auto record = CfgMgr::FindRecord<Config::dragon_map>(int32_t(place.id())))
        camps.Add(record->camp());
  return camps;
}

int32_t DataSystem::GetSupDragonIndex(int32_t id) const {
  const auto& team = memPlayer->extInfo.stagesupdragons();
  for (int i = 0; i < team.size(); ++i)
    if (team[i].id() == id) return i;
  return -1;
}

DataSystem::Aura DataSystem::CampTeamBuff(const TeamCampNum& camps) const {
  // Three zeros pad the list, so counts[0] to counts[2] exist even for an empty team. Camps with
  // 3, 2 and 1 dragons sort to 3, 2, 1, 0, 0, 0 and give pattern 0. Counts are compared exactly: 5
  // and 1 give no aura.
  std::vector<int32_t> counts = {0, 0, 0};
  for (auto& [camp, count] : camps) counts.push_back(count);
  std::sort(counts.begin(), counts.end(), std::greater<>());
  Aura aura;
  if (counts[0] == 3)
    aura.pattern = counts[1] == 3 ? 2 : 0;
  else if (counts[0] == 2 && counts[1] == 2 && counts[2] == 2)
    aura.pattern = 1;
  else if (counts[0] == 4 && counts[1] == 2)
    aura.pattern = 3;
  else if (counts[0] == 6)
    aura.pattern = 4;
  if (aura.pattern < 0) return aura;
  const TeamBuff& buff = teamBuff[size_t(aura.pattern)];
  return {aura.pattern, buff.attack, buff.hp};
}

static std::string PatternInWords(int32_t pattern) {
  switch (pattern) {
    case 0:
      return TableFormat("TEXT_TEAMBUFF_INFO1", 3);
    case 1:
      return TableFormat("TEXT_TEAMBUFF_INFO2", 3, 2);
    case 2:
      return TableFormat("TEXT_TEAMBUFF_INFO3", 3, 3);
    case 3:
      return TableFormat("TEXT_TEAMBUFF_INFO3", 4, 2);
    case 4:
      return TableFormat("TEXT_TEAMBUFF_INFO1", 6);
    default:
      return "";
  }
}
const std::string& DataSystem::GetTeamBuffInfo(int32_t pattern) {
  const auto [text, isNew] = teamBuffInfo_.try_emplace(pattern);
  // Formatted once per pattern, then kept. Map nodes stay in place, so a reference returned
  // earlier survives later insertions.
  if (isNew) text->second = PatternInWords(pattern);
  return text->second;
}

// --- hits ---

std::optional<AttackInfo> DataSystem::Hit(engine::Ref<MemDragonMap> source, engine::Ref<MemDragonMap> target,
                                          float percent, bool isDotDamage) {
  if (!source || !target) return std::nullopt;
  AttackInfo hit;
  hit.finalAtt = source->nowDPS * percent;
  DragonFormula::GetBulletFinalAttack(hit, *source, *target);
  if (isDotDamage) {
    hit.isDotDamage = true;
    hit.dotShowAttack = hit.finalAtt;
    // Damage over time is split by frame: 600 at a frame rate of 60 becomes 10 a hit, while
    // dotShowAttack keeps the 600.
    hit.finalAtt /= engine::World::frameRate;
  }
  constexpr float most = 9e18f;  // what a count holds
  // Rounded up, so 0.2 still costs 1; a negative result costs 0. The upper bound stays below the
  // int64_t limit, since casting a larger float is undefined.
  target->DamageEvent(int64_t(std::clamp(std::ceil(hit.finalAtt), 0.f, most)));
  return hit;
}

// --- the stage ---

// A win is told as soon as it is seen: the player may be gone before the next stage begins.
void DataSystem::OnGameStageEvent(EEventType type, const GEventArg& arg) {
  const auto* first = arg.Get<engine::Ref<MemStageChapter>>(0);
  if (!first || !*first) return;
  MemStageChapter& stage = **first;
  const bool wins = type == EEventType::StageOver && stage.result == Msg::Win && !stage.IsLoopStage();
  const bool moved = (type == EEventType::NextStage && !stage.isNextTold) ||
                     type == EEventType::LoopNowStage || type == EEventType::GoBackFiveStage;
  if (!wins && !moved && type != EEventType::LoopUpdateStage) return;
  // Once a win is told, a NextStage event for this stage is dropped by the test of isNextTold
  // above.
  stage.isNextTold |= wins;
  const int32_t id = stage.stData ? stage.stData->id() : 0;
  const int32_t next = stage.StageNum + (wins ? 1 : 0);
  Msg::NextStageChapter notice;
  // After a move the stage already holds its new numbers, so the one it left is read from the
  // last* fields. A win at stage 12 reports 12 as last and 13 as new.
  notice.set_laststageid(moved ? stage.lastStageID : id);
  notice.set_laststagenum(moved ? stage.lastStageNum : stage.StageNum);
  notice.set_laststagetime(moved ? stage.lastTime : int32_t(stage.stageRecordTime));
  notice.set_laststageresult(moved ? stage.lastResult : stage.result);
  notice.set_newstageid(wins ? stage.CreateStaticID(next) : id);
  notice.set_newstagenum(next);
  notice.set_isloop(type == EEventType::LoopUpdateStage || stage.IsLoopStage(next));
  Notify(notice);
}

engine::Routine DataSystem::UpdateStageDragons() {
  MemPlayer& player = *Instance().memPlayer;
  // Reading the flag also clears it, so one change is sent once.
  if (std::exchange(player.IsUpdateStageDragons, false)) {
    Msg::UpdateStageDragons notice;
    *notice.mutable_supdragons() = player.extInfo.stagesupdragons();
    *notice.mutable_vdragons() = player.extInfo.stagevdragons();
    Notify(notice);
  }
  while (SceneHooks::dragons && SceneHooks::dragons->IsRandomEffectShown()) co_await engine::NextFrame();
  co_await engine::RealSeconds(1);
  co_await engine::NextFrame();
}

}  // namespace VelGame
