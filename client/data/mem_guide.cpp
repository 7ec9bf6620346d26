/*
 * Leads the player through the rows of guide_step and tells listeners about each change. InitNowID
 * begins a step and sends BeginGuide; FinishGuide marks its goal as met, after which a lesson goes
 * straight to NextGuide, while a quest stays until its reward has been dealt with. The three
 * listeners compare what happens in the game with the kind and target in stData and end the quest
 * when they match. The count of hatched eggs lives in nowNum and in a preference, and the two are
 * written together.
 */
#include "client/data/mem_guide.h"

#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/data/item_system.h"
#include "client/data/mem_game_play.h"
#include "client/data/mem_stage_chapter.h"
#include "client/data/scene_hooks.h"
#include "client/net/requests.h"
#include "engine/system/preferences.h"

namespace VelGame {

static constexpr const char* countKey = "MemGuideNowNum";

void MemGuide::InitSTData(int32_t id, bool isFinish) {
  nowGuideStepID = id;
  isGuideStepFish = isFinish;
  InitSTData(id);
  // Brings back the eggs counted in an earlier session; ChangeNowNum and FinishGuide write the
  // same key.
  nowNum = engine::Preferences::GetInt(countKey);
}
void MemGuide::InitSTData(int32_t id) {
  // An id beyond the last row is the normal end of the tutorial, so it leaves before the lookup
  // that would log an error.
  if (id > GuideMaxStep()) return;
  stData = CfgMgr::FindRecord<Config::guide_step>(id);
  if (!stData) engine::Log::Error("The tutorial has no step " + std::to_string(id) + ": it rests.");
}

// Takes the id of the last row as the highest, so it relies on records that are ordered by id. An
// empty table gives 0, and every id from 1 on then counts as over.
int32_t MemGuide::GuideMaxStep() {
  const auto steps = CfgMgr::GetTable<Config::guide_step>();
  return steps->records().empty() ? 0 : steps->records().rbegin()->id();
}
bool MemGuide::GuideOver() const {
  const int32_t last = GuideMaxStep();
  // With 40 as the last step, 41 is over at once, but 40 only when its goal is met.
  return nowGuideStepID > last || (nowGuideStepID == last && isGuideStepFish);
}

// --- from step to step ---

void MemGuide::InitNowID(int32_t id, bool isFinish) {
  nowGuideStepID = id;
  isGuideStepFish = isFinish;
  // Asked only after both fields are set, because GuideOver reads them.
  if (GuideOver()) return AllGuideOver();
  InitSTData(id);
  SendEvent(EEventType::BeginGuide, engine::Ref<MemGuide>(this));
}
void MemGuide::NextGuide(const Msg::GetGuideRewardResponse* res) {
  // The server's reply may name any step; without one the ids must follow each other without a
  // gap.
  InitNowID(res ? res->nextguidestepid() : nowGuideStepID + 1, false);
}

void MemGuide::FinishGuide() {
  isGuideStepFish = true;
  SendEvent(EEventType::FinishGuideStep, engine::Ref<MemGuide>(this));
  nowNum = 0;
  // The preference is cleared too, or the next quest that counts eggs would start from the old
  // number after a restart.
  engine::Preferences::SetInt(countKey, 0);
  // A quest stays the current step here, and so does a step without a record.
  if (stData && stData->guaid_type() != Msg::Quest) NextGuide();
}

void MemGuide::AllGuideOver() {
  const auto dragons = MemGamePlay::OfPlayScene();
  // The listeners belong to the play scene: without one there is nothing to take off, and
  // AllGuideOver isn't sent either.
  if (!dragons) return;
  dragons->RmListener(this, &MemGuide::OnGamePlayEvent);
  if (MemStageChapter::running) MemStageChapter::running->RmListener(this, &MemGuide::OnGameStageEvent);
  Player().RmListener(this, &MemGuide::OnGameDataEvent);
  SendEvent(EEventType::AllGuideOver);
}

// --- the goals of quests ---

bool MemGuide::IsQuest() const { return stData && stData->guaid_type() == Msg::Quest; }
bool MemGuide::IsQuest(EGuideQuestType kind) const {
  return IsQuest() && stData->guaid_param_size() > 0 && stData->guaid_param(0) == int32_t(kind);
}
// Reads stData without a check, so callers ask for the kind of quest first. A missing second
// number gives 0, which any count reaches.
int32_t MemGuide::Target() const { return stData->guaid_param_size() > 1 ? stData->guaid_param(1) : 0; }

void MemGuide::CheckGuideState() {
  if (IsQuest(EGuideQuestType::StageNum)) {
    // A boss who has only been called isn't beaten.
    const auto stage = MemStageChapter::running;
    // With a target of 10, stage 10 is enough while no boss is there (10 - 0), but not while its
    // boss stands (10 - 1 = 9).
    if (stage && stage->StageNum - (stage->IsBoss() ? 1 : 0) >= Target()) FinishGuide();
  } else if (IsQuest(EGuideQuestType::MergeNumSupDragon)) {
    CheckGuideSupDragonNum(Target());
  } else if (IsHatchNumQuest() && nowNum >= Target()) {
    FinishGuide();
  }
}
void MemGuide::CheckGuideSupDragonNum(int32_t num) {
  if (int32_t(Player().GetAllSuperDragonEntity().size()) >= num) FinishGuide();
}
void MemGuide::CheckDragonStep(engine::Ref<MemDragonMap> dragonData) {
  // A higher step meets the goal as well: a target of 5 is also met by a merge to step 6.
  if (IsQuest(EGuideQuestType::MergeLitDragon) && dragonData && dragonData->stData &&
      dragonData->stData->step() >= Target())
    FinishGuide();
}
void MemGuide::ChangeNowNum(int32_t num) {
  nowNum = num;
  engine::Preferences::SetInt(countKey, num);
  SendEvent(EEventType::GuideUpdateNowNum, num);
}

void MemGuide::OnGamePlayEvent(EEventType type, const GEventArg& arg) {
  if (type == EEventType::HatchNewPlayerDragon && IsHatchNumQuest()) {
    // Counted first and checked afterwards, so the egg that makes 2 into 3 already meets a target
    // of 3.
    ChangeNowNum(nowNum + 1);
    CheckGuideState();
  } else if (type == EEventType::MergeNewPlayerDragon) {
    if (const auto* dragon = arg.Get<engine::Ref<MemDragonMap>>(0)) CheckDragonStep(*dragon);
  }
}
void MemGuide::OnGameStageEvent(EEventType type, const GEventArg& arg) {
  if (type != EEventType::StageOver || !IsQuest(EGuideQuestType::StageNum)) return;
  const auto* stage = arg.Get<engine::Ref<MemStageChapter>>(0);
  // The stage has ended here, so its number counts in full, with no unit taken off for a boss as
  // in CheckGuideState.
  if (stage && *stage && (*stage)->result != Msg::Lost && (*stage)->StageNum >= Target()) FinishGuide();
}
void MemGuide::OnGameDataEvent(EEventType type, const GEventArg& arg) {
  if (type == EEventType::FinishMergeScroll) return CheckMergeScroll();
  const auto* added = arg.Get<DragonEntityPtr>(0);
  if (type != EEventType::AppendNewDragon || !added || MemDragonMap::IsLitDragon((*added)->id())) return;
  if (IsQuest(EGuideQuestType::MergeAnySupDragon))
    FinishGuide();
  else if (IsQuest(EGuideQuestType::MergeNumSupDragon))
    CheckGuideSupDragonNum(Target());
}
void MemGuide::CheckMergeScroll() {
  const auto scroll = DataSystem::Instance().CheckMergeScrollState();
  // Without the test of maxNum, 0 of 0 would pass for a completed scroll.
  if (scroll.maxNum > 0 && scroll.nowNum == scroll.maxNum) SendEvent(EEventType::GuideMergeScroll);
}

// --- the reward ---

// A player holds one merge scroll at a time.
bool MemGuide::CheckCanGetReward() {
  if (!stData || Player().GetRes(EPlayerResType::MergeScroll) <= 0) return true;
  // The list holds pairs that begin with an item id. The bound i + 1 drops a last number without a
  // partner: of five numbers, only those at 0 and 2 are read as ids.
  for (int i = 0; i + 1 < stData->reward_item_size(); i += 2) {
    const int32_t type = CfgMgr::GetRecordById<Config::item>(stData->reward_item(i))->item_type();
    if (type != Msg::RandomMergeDragonScroll && type != Msg::SupDragonMergeScroll) continue;
    SendEvent(EEventType::GetGuideStepRewardFail, TableText("TEXT_HAS_MS_ITEM"));
    return false;
  }
  return true;
}

void MemGuide::GetReward(std::function<void()> handler) {
  // While a claim runs, a further call does nothing and its handler is never called. A step
  // without a full pair in its reward list has nothing to claim.
  if (!claim_ && stData && stData->reward_item_size() >= 2 && CheckCanGetReward())
    claim_ = Start(IE_GetReward(std::move(handler)));
}
engine::Routine MemGuide::IE_GetReward(std::function<void()> handler) {
  // Held in a local across the wait, so the board that was stopped is also the one that is
  // released.
  const auto board = SceneHooks::board;
  if (board) board->SetStopAutoMergeIE(true);
  Msg::GetGuideReward request;
  request.set_guidestepid(nowGuideStepID);
  const auto reply =
      co_await Request(request, [](auto& paid) { ItemSystem::Instance().ExecItems(paid.itemexecret()); });
  // Listeners run inside Guarded so that a failure in one of them can't keep the board from
  // merging again below. The handler needs both the reply and this event to have gone well.
  const bool isPaid = reply && engine::Guarded("a quest's reward", [&] {
                        SendEvent(EEventType::GetGuideStepReward, engine::Ref<MemGuide>(this), reply);
                      });
  if (board) board->SetStopAutoMergeIE(false);  // however it has ended
  if (isPaid && handler) handler();
}

FIELDS(MemGuide)

}  // namespace VelGame
