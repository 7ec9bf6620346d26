// What the server tells the player's table unasked, and the refills of eggs and hatch charges.
#include "client/data/item_system.h"
#include "client/data/mem_player.h"
#include "client/net/requests.h"

namespace VelGame {

static constexpr float patience = 30;       // seconds that a refill waits for its answer
static constexpr float mostFixTime = 3600;  // a longer correction is nonsense

void MemPlayer::RegisterMessage() {
  OnPush<Msg::NotifyNewMail>(this, [this](auto push) {
    ++newMailNum;
    SendEvent(EEventType::NotifyNewMail, push->mailnum());
  });
  OnPush<Msg::NotifyHatchJumpEgg>(this, [this](auto push) { nextHatchDragonId = push->nextdragonid(); });
  OnPush<Msg::NotifyMergeJumpDragon>(this, [this](auto push) {
    const int32_t step = push->step();
    if (step >= 0 && size_t(step) < mergeJumpState.size())
      mergeJumpState[size_t(step)] = push->mergejumpstate();
  });
  OnPush<Msg::NotifyActiveMergeScroll>(this, [this](auto push) {
    // The progress belongs to one scroll, whose id stands first.
    const std::string id = push->id() > 0 ? std::to_string(push->id()) : "";
    if (mergescrollInfo.substr(0, mergescrollInfo.find(',')) != id) mergescrollInfo = id;
    SetRes(EPlayerResType::MergeScroll, push->id());
  });
  OnPush<Msg::NotifyStageChaperWinLoot>(
      this, [](auto push) { ItemSystem::Instance().ExecItems(push->itemexecret()); });

  // The server's count is not taken over: it only says whether its own unit is already there.
  OnPush<Msg::NotifyResAddEgg>(this, [this](auto push) { egg_.Answer(*this, push->nownum(), push->time()); });
  OnPush<Msg::NotifyResAddHatchEgg>(
      this, [this](auto push) { hatchEgg_.Answer(*this, push->nownum(), push->time()); });

  OnPush<Msg::NotifyArenaCombatseList>(this, [this](auto push) {
    SendEvent(EEventType::NotifyArenaList, std::vector(push->records().begin(), push->records().end()));
  });
  OnPush<Msg::NotifyArenaPlayerInfo>(
      this, [this](auto push) { SendEvent(EEventType::NotifyArenaPlayerInfo, push->rank()); });
  OnPush<Msg::NotifyRankRecords>(this, [this](auto push) {
    SendEvent(EEventType::NotifyRankRecords, std::vector(push->records().begin(), push->records().end()));
  });
  OnPush<Msg::NotifyPlayerCurrentSRank>(this, [this](auto push) {
    SendEvent(EEventType::NotifyPlayerCurrentSRank, push->rank(), push->currentstage());
  });
}

void MemPlayer::Refill::Answer(const MemPlayer& player, int32_t serverNum, float seconds) {
  if (player.GetRes(now) >= serverNum) fixTime = seconds > 0 ? std::min(seconds, mostFixTime) : 0;
  answered = true;
}

void MemPlayer::ResetAllCD() {
  StartRecoverEggNum();
  StartRecoverHatchEggNum();
}
void MemPlayer::StartRecover(Refill& refill) {
  refill.running.Stop();
  refill.running = Start(IE_Recover(&refill == &hatchEgg_));
}

bool MemPlayer::IsFull(const Refill& refill) const {
  if (&refill == &hatchEgg_ && GetRes(refill.now) >= GetRes(EPlayerResType::NowEgg)) return true;
  return GetRes(refill.now) >= GetRes(refill.max);
}

engine::Routine MemPlayer::IE_Recover(bool hatchCharges) {
  Refill& refill = hatchCharges ? hatchEgg_ : egg_;
  for (;; co_await engine::NextFrame()) {
    if (IsFull(refill)) continue;
    const float seconds = float(GetRes(refill.cooldown)) / 100;
    SendEvent(refill.begins, seconds);
    co_await engine::RealSeconds(seconds);

    refill.answered = false;
    if (hatchCharges)
      Notify(Msg::NotifyReqAddHatchEgg());
    else
      Notify(Msg::NotifyReqAddEgg());
    const double end = engine::Now().real + patience;
    co_await engine::Until([&refill, end] { return refill.answered || engine::Now().real >= end; });
    if (!refill.answered) continue;  // refused, or its answer was unreadable: the time is counted anew
    if (refill.fixTime != 0) co_await engine::RealSeconds(refill.fixTime);
    refill.fixTime = 0;
    AddRes(refill.now, 1);
  }
}

}  // namespace VelGame
