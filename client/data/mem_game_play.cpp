// The dragons of a scene: filling it, finding them, and what happens to all of them.
#include "client/data/mem_game_play.h"

#include "client/core/game_cfg.h"
#include "client/data/data_system.h"
#include "client/data/dragon_system.h"
#include "client/data/mem_stage_chapter.h"
#include "client/data/scene_hooks.h"

namespace VelGame {

using Dragon = MemGamePlay::Dragon;
using Side = EBattleUnitCharacter;

// Init puts a new table in live while memType is still Null, so this answers none until the scene
// has set the type.
engine::Ref<MemGamePlay> MemGamePlay::OfPlayScene() {
  return live && live->memType == MemGamePlayType::PlayScene ? live : nullptr;
}

// --- making dragons ---

// init throws for an id or a level that the tables lack; nothing is left of the dragon then.
Dragon MemGamePlay::NewDragon(std::string_view name, const std::function<void(MemDragonMap&)>& init) {
  // CreateTable only gives an empty table; init fills it from the game's tables. The listener is
  // added after that, so nothing the dragon raises while it is being filled reaches OnGameEvent.
  const auto dragon = CreateTable<MemDragonMap>(name);
  try {
    init(*dragon);
  } catch (...) {
    dragon->Delete();
    // Thrown on so that the makers below never reach their push_back: the lists hold only dragons
    // whose init went through.
    throw;
  }
  dragon->AddListener(this, &MemGamePlay::OnGameEvent);
  return dragon;
}

// Sends no event itself. The callers do, each with its own type, once the dragon is complete and
// listed.
Dragon MemGamePlay::CreateNewPlayerDragon(int32_t id, float x, float y, int32_t gridIndex) {
  const auto dragon =
      NewDragon("MemPlayerDragon" + std::to_string(id), [&](auto& made) { made.InitSTData(id, false); });
  dragon->x = x;
  dragon->y = y;
  dragon->GridId = gridIndex;
  // Each dragon goes into two lists: this one for the whole scene, and one by size. RemoveMemData
  // takes it out of both.
  playerDragonList.push_back(dragon);
  (dragon->IsLitDragon() ? playerLitDragonList : playerSupDragonList).push_back(dragon);
  return dragon;
}

// A card goes into the board's list alone. So it is not found by GetMemPlayerDargon, and the
// level, break and star changes in OnGameDataEvent pass it by.
Dragon MemGamePlay::CreateNewPlayerMergeDragon(int32_t id, int32_t gridIndex) {
  const auto card =
      NewDragon("MemPlayerMergeDragon" + std::to_string(id), [&](auto& made) { made.InitSTData(id, true); });
  card->GridId = gridIndex;
  playerMergeDragonList.push_back(card);
  return card;
}

// Tower, arena and story dragons are all made here and differ only in init. On the player's side
// size is not asked: each fighter counts as a super dragon, so the lookups by formation cell find
// it.
Dragon MemGamePlay::NewFighter(int32_t id, Side character, const std::function<void(MemDragonMap&)>& init) {
  const auto dragon = NewDragon((character == Side::NPC ? "MemNPC" : "MemPlayer") + std::to_string(id), init);
  if (character == Side::NPC) {
    npcDragonList.push_back(dragon);
  } else {
    playerDragonList.push_back(dragon);
    playerSupDragonList.push_back(dragon);
  }
  return dragon;
}
Dragon MemGamePlay::CreateNewBattleDragon(int32_t id, int32_t level, int32_t star, int32_t index,
                                          Side character, int32_t breakLv) {
  return NewFighter(id, character, [&](auto& made) {
    made.InitSTDataForBattleDragon(id, level, star, index, character, breakLv);
  });
}
Dragon MemGamePlay::CreateNewArenaDragon(int32_t id, int32_t level, int32_t star, int32_t index,
                                         Side character, int32_t breakLv) {
  return NewFighter(id, character, [&](auto& made) {
    made.InitSTDataForArenaDragon(id, level, star, index, character, breakLv);
  });
}

// With a chapter running, an enemy is one level above the stage number: on stage 7 it gets level
// 8, as long as StageMaxLevel is not lower. Without one, the level stays as the new table has it.
Dragon MemGamePlay::CreateNewNPCDragon(int32_t id, const std::string& skin, int32_t chapterIdx, float x,
                                       float y, std::shared_ptr<TrackEngine> trackEngine) {
  const auto enemy = NewDragon("MemNPCDragon" + std::to_string(id), [&](auto& made) {
    if (MemStageChapter::running)  // a map goes on when its enemies have stopped growing
      made.level = std::min(MemStageChapter::running->StageNum + 1, GameCfg::StageMaxLevel);
    made.InitSTData(id, false);
  });
  enemy->x = x;
  enemy->y = y;
  enemy->dragonSkin = skin;
  enemy->trackEngine = std::move(trackEngine);
  // Chapters 1 to 5 become camps 0 to 4, so chapter 3 gives camp 2. Any other chapter leaves
  // fakeDragonCamp as it was.
  if (chapterIdx >= 1 && chapterIdx <= 5) enemy->fakeDragonCamp = chapterIdx - 1;
  npcDragonList.push_back(enemy);
  return enemy;
}
Dragon MemGamePlay::CreateNPCDragonEvent(int32_t id, const std::string& skin, int32_t chapterIdx, float x,
                                         float y, std::shared_ptr<TrackEngine> trackEngine) {
  const auto enemy = CreateNewNPCDragon(id, skin, chapterIdx, x, y, std::move(trackEngine));
  // Sent when the enemy already has its skin, track and place in npcDragonList, so a listener may
  // look it up.
  SendEvent(EEventType::CreateNewNPCDragon, enemy);
  return enemy;
}

// debugUIIdx is set before the event goes out, so that listeners can read it from the dragon.
Dragon MemGamePlay::CreateDebugDragonEvent(int32_t id, float x, float y, int32_t gridIndex, int32_t uiIdx) {
  const auto dragon = CreateNewPlayerDragon(id, x, y, gridIndex);
  dragon->debugUIIdx = uiIdx;
  SendEvent(EEventType::DebugCreateNewDragon, dragon);
  return dragon;
}

// --- filling the scene ---

void MemGamePlay::ApplyTeamAura(const TeamCampNum& camps) {
  // The buffs come as whole numbers in hundredths of a percent: 1500 is 15 percent and becomes
  // 0.15. The cast comes first because an integer division would cut that to 0. Both factors live
  // in DragonSystem, so each call replaces those of the team before.
  const auto aura = DataSystem::Instance().CampTeamBuff(camps);
  DragonSystem::Instance().playDragonDPSAura = float(aura.addAtkPer) / 100 / 100;
  DragonSystem::Instance().playDragonHPAura = float(aura.addHpPer) / 100 / 100;
}

Dragon MemGamePlay::PlaceStageDragon(const Msg::DragonPosEntity& place) {
  return CreateNewPlayerDragon(int32_t(place.id()), DataSystem::ServerPos2Client(place.x()),
                               DataSystem::ServerPos2Client(place.y()), place.gridindex());
}

// Fills the play scene from the player's saved lists. As in ResetStageSupDragon, the aura is
// renewed before the super dragons are made.
void MemGamePlay::InitGamePlayDragons() {
  const auto& info = Player().extInfo;
  // One entry that the tables don't know must not keep the others away.
  const auto placeAll = [&](const auto& places) {
    // Counts the entries tried, not the dragons made. An empty entry with id 0 costs nothing
    // because the id is tested first, but one that fails in Guarded uses up one of the
    // mostStanding places. The count starts anew for each of the two sizes.
    size_t tried = 0;
    for (auto& place : places)
      if (place.id() > 0 && tried++ < mostStanding)
        engine::Guarded("stage dragon", [&] { PlaceStageDragon(place); });
  };
  placeAll(info.stagelitdragons());
  ApplyTeamAura(TeamCampNum::CreateMyTeam());
  engine::Log::Info("Player StageSupDragons count:" + std::to_string(info.stagesupdragons_size()));
  placeAll(info.stagesupdragons());
  engine::Log::Info("PlayerDragonList End Count:" + std::to_string(playerDragonList.size()));
}

// An id of 0 or less marks an empty place and is skipped. Nothing is guarded here: an id that init
// refuses throws out of this method, and the fighters made before it stay listed until the table
// is deleted.
void MemGamePlay::InitGameBattleDragons(const ChallengeTowerData& data) {
  for (auto& one : data.playerCfg)
    if (one.id > 0) CreateNewBattleDragon(one.id, one.level, one.star, one.index, Side::Player, one.breakLv);
  for (auto& one : data.enemyCfg)
    if (one.id > 0) CreateNewBattleDragon(one.id, one.level, one.star, one.index, Side::NPC, -1);
}

// arenaStep picks the group of one round from both formations. Every entry of a group is made,
// with no test for empty places as in the tower.
void MemGamePlay::InitGameArenaDragons(const ArenaFormationData& data, int32_t arenaStep) {
  for (auto& one : GroupOf(data.enemyDragons, arenaStep))
    CreateNewArenaDragon(one.id, one.level, one.star, one.index, Side::NPC, -1);
  for (auto& one : GroupOf(data.playerDragons, arenaStep))
    CreateNewArenaDragon(one.id, one.level, one.star, one.index, Side::Player, -1);
}

Dragon MemGamePlay::InitOneStroySetDragons(const StorySetPlayerDragon& dragon) {
  return CreateNewBattleDragon(dragon.id, dragon.level, dragon.star, dragon.index, Side::Player, -1);
}
// One dragon for each entry and in the same order, so the result can be matched to the input by
// index.
MemGamePlay::DragonList MemGamePlay::InitStroySetDragons(const std::vector<StorySetPlayerDragon>& dragons) {
  DragonList made;
  for (auto& dragon : dragons) made.push_back(InitOneStroySetDragons(dragon));
  return made;
}

// --- leaving ---

bool MemGamePlay::RemoveMemData(Dragon dragon) {
  if (!dragon) return false;
  // The side decides which lists are searched. A dragon that is in none of them is no error: erase
  // then does nothing, and the answer is still true.
  switch (dragon->charater) {
    case Side::Player:
      std::erase(playerDragonList, dragon);
      // This is the test by which CreateNewPlayerDragon chose the list, so the answer of
      // IsLitDragon must not change while such a dragon is listed.
      std::erase(dragon->IsLitDragon() ? playerLitDragonList : playerSupDragonList, dragon);
      break;
    case Side::MergeDragon:
      std::erase(playerMergeDragonList, dragon);
      break;
    case Side::NPC:
      std::erase(npcDragonList, dragon);
      break;
  }
  // From here on nothing the dragon raises is passed on. OnGameEvent itself calls this for the
  // dead and still sends their last event afterwards.
  dragon->RmListener(this, &MemGamePlay::OnGameEvent);
  return true;
}
// The lists are already up to date when the event goes out, so listeners that count dragons get
// the new number.
void MemGamePlay::RemoveMemDataEvent(Dragon dragon) {
  if (RemoveMemData(dragon)) SendEvent(EEventType::RemoveDragon, dragon);
}

// The lists of little dragons, super dragons and copies are left out on purpose: whatever enters
// them also enters playerDragonList, and going through them too would delete the same table twice.
void MemGamePlay::OnDestroyed() {
  const auto deleteAll = [](const auto& tables) {
    for (auto table : tables)
      if (table) table->Delete();
  };
  deleteAll(playerDragonList);
  deleteAll(npcDragonList);
  deleteAll(bulletList);
  deleteAll(mergeRandomItem);
  deleteAll(playerMergeDragonList);
}

// --- looking up ---

static int32_t IndexWhere(const MemGamePlay::DragonList& list, auto test) {
  // Empty references in a list are skipped, so test may use the dragon without asking. With
  // several matches the first one counts.
  const auto found =
      std::find_if(list.begin(), list.end(), [&](auto& dragon) { return dragon && test(*dragon); });
  return found == list.end() ? -1 : int32_t(found - list.begin());
}
static Dragon FirstWhere(const MemGamePlay::DragonList& list, auto test) {
  const int32_t index = IndexWhere(list, test);
  return index == -1 ? nullptr : list[size_t(index)];
}
static Dragon OnCell(const MemGamePlay::DragonList& list, int32_t cell) {
  return FirstWhere(list, [&](auto& dragon) { return dragon.GridId == cell; });
}
static Dragon WithUid(const MemGamePlay::DragonList& list, int64_t uid) {
  return FirstWhere(list, [&](auto& dragon) { return dragon.object().Id() == uid; });
}

Dragon MemGamePlay::GetMemPlayerDargon(int64_t uid) const { return WithUid(playerDragonList, uid); }
Dragon MemGamePlay::GetMemNPCDragon(int64_t uid) const { return WithUid(npcDragonList, uid); }
// Searches the player's side first, then the enemies. Cards of the merge board are in neither list
// and give none.
Dragon MemGamePlay::GetMemDragon(int64_t uid) const {
  const Dragon own = GetMemPlayerDargon(uid);
  return own ? own : GetMemNPCDragon(uid);
}
Dragon MemGamePlay::GetMainDragon() const { return OnCell(playerSupDragonList, 0); }

// Needs a dragon, not none. A super dragon is looked for in the formation, a little one among the
// cards, so a little one that stands in the scene gives -1. Addresses are compared, because
// several dragons may share an id.
int32_t MemGamePlay::GetPlayerIndex(Dragon dragon) const {
  return IndexWhere(dragon->IsLitDragon() ? playerMergeDragonList : playerSupDragonList,
                    [&](auto& one) { return &one == dragon.Get(); });
}
// The result is a position in playerSupDragonList, not a formation cell. If the id is there twice,
// the first one is meant.
int32_t MemGamePlay::GetSupDragonIndex(int32_t id) const {
  return IndexWhere(playerSupDragonList, [&](auto& dragon) { return dragon.stData->id() == id; });
}
Dragon MemGamePlay::GetLitDragon(int32_t gridID) const { return OnCell(playerLitDragonList, gridID); }
bool MemGamePlay::HasSupDragonGrid(int32_t gridIdx) const {
  return bool(OnCell(playerSupDragonList, gridIdx));
}
// A copy of a card fills a cell just as a super dragon does, unlike in HasSupDragonGrid, which
// sees only the real ones. Where both are on one cell the real one wins.
Dragon MemGamePlay::GetSupDragonGridData(int32_t supGridIdx) const {
  const Dragon real = OnCell(playerSupDragonList, supGridIdx);
  return real ? real : OnCell(playerVLitDragonList, supGridIdx);
}
// Goes through the cells in the order of gridIndexs, not by number: with 1, 4, 0, 3, 2, 5 and
// cells 1 and 4 taken, the answer is 0.
int32_t MemGamePlay::GetFreeSupDragonGridIndex() const {
  for (const int32_t cell : gridIndexs)
    if (!GetSupDragonGridData(cell)) return cell;
  return -1;
}
bool MemGamePlay::IsVLitDragon(Dragon dragon) const {
  return std::find(playerVLitDragonList.begin(), playerVLitDragonList.end(), dragon) !=
         playerVLitDragonList.end();
}

// --- listening ---

void MemGamePlay::OnGameEvent(EEventType type, const GEventArg& arg) {
  // UpdateHp carries the dragon as its third value, the others handled here as their first. If one
  // of the three is missing, nothing is passed on.
  if (type == EEventType::UpdateHp) {
    const auto* hp = arg.Get<int64_t>(0);
    const auto* damage = arg.Get<int64_t>(1);
    const auto* dragon = arg.Get<Dragon>(2);
    if (hp && damage && dragon) SendEvent(type, *hp, *damage, *dragon);
    return;
  }
  const auto* dragon = arg.Get<Dragon>(0);
  if (!dragon || (type != EEventType::ReliveDragon && type != EEventType::DragonMapDead)) return;
  if (type == EEventType::DragonMapDead) {
    // In the play scene only dead enemies leave the lists. The player's dragons stay, because the
    // next stage revives what is in playerDragonList. A story scene drops the dead of both sides,
    // a battle scene none.
    const bool enemy = (*dragon)->charater == Side::NPC;
    if (memType == MemGamePlayType::StorySetScene || (memType == MemGamePlayType::PlayScene && enemy))
      RemoveMemData(*dragon);
    // The stage hears of the kill after the enemy has left npcDragonList, and before this table's
    // own listeners do.
    if (memType == MemGamePlayType::PlayScene && enemy && MemStageChapter::running)
      MemStageChapter::running->SendEvent(EEventType::AddStageProgress, *dragon);
  }
  SendEvent(type, *dragon);
}

void MemGamePlay::OnGameDataEvent(EEventType type, const GEventArg& arg) {
  // Changes every dragon of that id in playerDragonList, copies in the formation included. Enemies
  // and cards are not touched.
  const auto each = [&](int64_t id, auto change) {  // over a copy: a change may reload the dragon
    for (auto& dragon : DragonList(playerDragonList))
      if (dragon && dragon->stData->id() == id) change(*dragon);
  };
  if (type == EEventType::DragonMapLevelUp) {
    if (const auto* record = arg.Get<DragonLvPtr>(0))
      each((*record)->id(), [&](auto& dragon) { dragon.InitLevel((*record)->lv()); });
  } else if (type == EEventType::DragonMapBreak) {
    const auto* id = arg.Get<int32_t>(0);
    const auto* breakLv = arg.Get<int32_t>(1);
    if (id && breakLv) each(*id, [&](auto& dragon) { dragon.DragonBreakLv(*breakLv); });
  } else if (type == EEventType::DragonAddStar) {
    if (const auto* entity = arg.Get<DragonEntityPtr>(0))
      each((*entity)->id(), [&](auto& dragon) { dragon.InitStar((*entity)->star()); });
  } else if (type == EEventType::UpdatePlayerRes) {
    // Only a change of gold makes a sound, and only while a board is there to play it.
    const auto* resource = arg.Get<EPlayerResType>(0);
    if (resource && *resource == EPlayerResType::Gold && SceneHooks::board)
      SceneHooks::board->PlayGoldSound();
  }
}

static void SetFire(bool on) {
  if (SceneHooks::dragons) SceneHooks::dragons->SetDragonFire(on);
}

void MemGamePlay::OnGameStageEvent(EEventType type, const GEventArg& arg) {
  // Each stage event must carry its stage first. One without it is dropped.
  const auto* first = arg.Get<engine::Ref<MemStageChapter>>(0);
  if (!first || !*first) return;
  const auto stage = *first;
  switch (type) {
    // The fire stops whatever the result. The failure dialog comes for one kind of defeat only,
    // BackFiveNum; other defeats show nothing here.
    case EEventType::StageOver:
      SetFire(false);
      if (stage->result == Msg::Win) ShowWonStage(*stage);
      if (const auto* lost = arg.Get<EStageLostType>(1);
          lost && stage->result == Msg::Lost && *lost == EStageLostType::BackFiveNum)
        SceneHooks::OpenDlg<FailureStageDialog>([](auto& dialog) { dialog.Show(); });
      break;
    case EEventType::NextStage:
    case EEventType::JumpStage:
    case EEventType::LoopNowStage:
    case EEventType::RetarStage:
    case EEventType::GoBackFiveStage:
      ApplyTeamAura(TeamCampNum::CreateMyTeam());  // some may have joined or left since the last one
      // This reaches the fallen too, since OnGameEvent leaves the player's dead in the list. It
      // runs over a copy, so the list may change during a revival.
      for (auto& dragon : DragonList(playerDragonList))
        if (dragon) dragon->ReLiveEvent();
      // Against a boss the fire waits for StageBossWarningEnd. Without a board no warning would
      // open and that event could not be counted on, so the dragons fire at once.
      if (stage->IsBoss() && SceneHooks::board)
        SceneHooks::board->OpenBossWarning(stage);  // the dragons fire when it is over
      else
        SetFire(true);
      break;
    case EEventType::StageBossWarningEnd:
      if (stage->result == Msg::Run) SetFire(true);  // a quick battle may have stopped it meanwhile
      break;
    default:
      break;
  }
}

void MemGamePlay::ShowWonStage(const MemStageChapter& stage) {
  const int position = MemStageChapter::GetStageStep(stage.StageNum);
  const auto* step = stage.StageStepRes ? &*stage.StageStepRes : nullptr;
  // -1 stands for no earlier time, also when the record has no entry for this step. Any time is
  // then a new record. Otherwise it must be shorter: with a best of 40, 39.5 counts and 40 does
  // not.
  const int32_t best = step && position < step->times_size() ? step->times(position) : -1;
  if (best == -1 || stage.stageRecordTime < float(best))
    SceneHooks::OpenDlg<NewRecordDialog>([&](auto& dialog) { dialog.ShowNewRecord(stage.stageRecordTime); });

  // The dialog opens after every win, but gets rewards only if the step has loot at this position.
  // The extra loot is added on the first clear alone; otherwise a null pointer says there is none.
  SceneHooks::OpenDlg<PassStageDialog>([&](auto& dialog) {
    if (!step || position >= step->stageloots_size()) return;
    const bool first = stage.IsFirstBreak() && position < step->firstclearloots_size();
    dialog.AddReward(step->stageloots(position), first ? &step->firstclearloots(position) : nullptr);
  });

  auto& rules = DataSystem::Instance();
  constexpr int32_t lastWithoutTasks = 28;
  // Winning stage 28 still returns here; 29 is the first that unlocks. Only the achievements are
  // asked about, because the two functions are unlocked together, so the dialog does not come
  // again on later wins.
  if (stage.StageNum <= lastWithoutTasks || rules.IsUnlockFunc(Msg::EUFAchievement)) return;
  rules.UnlockFunc(Msg::EUFAchievement);
  rules.UnlockFunc(Msg::EUFDailyQeust);
  SceneHooks::OpenDlg<FunctionUnlockDialog>([](auto& dialog) {
    dialog.SetShowFuncs({Msg::EUFAchievement, Msg::EUFDailyQeust});
    dialog.Show(Msg::EUFAchievement);
  });
}

FIELDS(MemGamePlay)

}  // namespace VelGame
