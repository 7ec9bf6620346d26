/*
 * Keeps the player's four arena formations in step with the server, and works out the power of
 * dragons. ByIndex() turns the dragons of a message into a formation, and Stored() tells where the
 * player's data holds it. Save() picks the message for a type at run time, and Send() stores the
 * server's answer, not the formation it was given. The power functions check ids and clamp levels
 * before they ask DragonFigures.
 */
#include "client/data/arena.h"

#include "client/data/data_system.h"
#include "client/data/dragon_figures.h"

namespace VelGame::Arena {

using enum EArenaFormationType;

// --- formations ---

ArenaFormation ByIndex(const google::protobuf::RepeatedPtrField<Msg::ArenaDragonEntity>& dragons) {
  ArenaFormation formation;
  for (const auto& dragon : dragons) formation[dragon.index()] = dragon;
  return formation;
}

ArenaFormation& Stored(EArenaFormationType type) {
  auto& player = Player();
  if (type == Attack) return player.arenaAttackFormation;
  if (type == Defense) return player.arenaDefenseFormation;
  return type == HigherAttack ? player.arenaHigherAttackFormation : player.arenaHigherDefenseFormation;
}

Pending<Msg::ArenaPlayerInfoResponse> Standing() {
  // Only the two ordinary formations are replaced here; the higher ones stay as they were.
  return Request(Msg::ArenaPlayerInfo(), [](auto& reply) {
    Stored(Attack) = ByIndex(reply.attacks());
    Stored(Defense) = ByIndex(reply.defences());
  });
}

// Pairs Attack with Defense and HigherAttack with HigherDefense. Null means that there is nothing
// to fill: the type is itself a defence, or its defence already has dragons.
static ArenaFormation* EmptyDefenceBehind(EArenaFormationType attack) {
  if (attack != Attack && attack != HigherAttack) return nullptr;
  auto& defence = Stored(attack == Attack ? Defense : HigherDefense);
  return defence.empty() ? &defence : nullptr;
}

template <EArenaFormationType type, class Message>
static void Send(const ArenaFormation& formation, engine::Ref<engine::Entity> owner,
                 std::function<void(Saved)> done) {
  Message save;
  // An id of -1 marks an empty slot. The key isn't sent, so each dragon's own index() must name
  // its slot.
  for (const auto& [key, dragon] : formation)
    if (dragon.id() != -1) *save.add_supdragons() = dragon;
  Request(save, [](const ReplyOf<Message>& reply, const Message& sent) {
    Stored(type) = ByIndex(reply.supdragons());
    // The empty defence takes the dragons that were sent, while the attack above takes those of
    // the reply.
    if (auto* defence = EmptyDefenceBehind(type)) *defence = ByIndex(sent.supdragons());
  }).Then(owner, [done, defendsToo = bool(EmptyDefenceBehind(type))](auto reply) {
    if (!reply) return;
    // defendsToo was captured along with the request, because the handler above fills the defence
    // and it would no longer look empty here.
    Saved saved{.defendsToo = defendsToo};
    // Decided at compile time, so the replies to the other three messages need no such field.
    if constexpr (type == Defense) saved.newDefensePower = reply->newdefensepower();
    done(saved);
  });
}

void Save(EArenaFormationType type, const ArenaFormation& formation, engine::Ref<engine::Entity> owner,
          std::function<void(Saved)> done) {
  switch (type) {
    case Attack:
      return Send<Attack, Msg::SaveArenaAttackDragons>(formation, owner, done);
    case Defense:
      return Send<Defense, Msg::SaveArenaDefenseDragons>(formation, owner, done);
    case HigherAttack:
      return Send<HigherAttack, Msg::SaveHigherArenaAttackDragons>(formation, owner, done);
    case HigherDefense:
      return Send<HigherDefense, Msg::SaveHigherArenaDefenseDragons>(formation, owner, done);
  }
}

// --- challenges ---

int64_t Scrolls(bool isHigher) {
  return Player().GetRes(isHigher ? EPlayerResType::SeniorACScrollNum : EPlayerResType::ACScrollNum);
}
int32_t FreeFights(const Msg::ArenaPlayerInfoResponse& info, bool isHigher) {
  return isHigher ? info.senioracnum() : info.acnum();
}

// --- dragons ---

bool IsKnown(int64_t dragonID) {
  const auto record = CfgMgr::FindRecord<Config::dragon_map>(int32_t(dragonID));
  // A record alone isn't enough: dragons in the table with another character count as unknown too.
  return record && record->character() == "player";
}

int32_t PowerOf(int64_t dragonID, int32_t level, int32_t star, int32_t breakLv) {
  // Unknown ids end here, before their figures are asked for.
  if (!IsKnown(dragonID)) return 0;
  level = std::clamp(level, 1, GameCfg::MaxSupDragonLevel);
  return DragonFigures::Of(int32_t(dragonID), level, star, breakLv).power;
}

int64_t PowerOf(const ArenaFormation& formation) {
  int64_t power = 0;
  // Star and break level are left at -1, so this sum suits only the local player's dragons.
  for (const auto& [key, dragon] : formation) power += PowerOf(dragon.id(), dragon.level());
  return power;
}

int32_t PossibleStar(int32_t star) { return std::clamp(star, 0, 10); }

int32_t PowerOfAnothers(int64_t dragonID, int32_t level, int32_t star) {
  // Clamped here as well because the break level is derived from it, before PowerOf() does its own
  // clamping.
  level = std::clamp(level, 1, GameCfg::MaxSupDragonLevel);
  // PossibleStar() also turns -1 into 0; passed on as it is, it would stand for the local player's
  // star.
  return PowerOf(dragonID, level, PossibleStar(star), DataSystem::GetDragonFakeBreakLv(level));
}

}  // namespace VelGame::Arena
