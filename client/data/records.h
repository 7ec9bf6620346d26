// The small records of the player's data that several tables and screens hold at once. They are shared and
// changed in place: every holder of a dragon's level record sees the new level.
#pragma once
#include <memory>
#include <utility>
#include <vector>

#include "client/proto/msg.pb.h"

namespace VelGame {

using DragonEntityPtr = std::shared_ptr<Msg::DragonEntity>;  // owned units of one dragon at one star
using DragonEntities = std::vector<DragonEntityPtr>;
using DragonLvPtr = std::shared_ptr<Msg::DragonLvEntity>;  // level, experience and break level of a dragon id
using ItemEntityPtr = std::shared_ptr<Msg::ItemEntity>;    // one kind of item in the bag
using MailPtr = std::shared_ptr<Msg::PlayerMailEntity>;

// The entries of a message's list as shared records.
template <class List>
auto Share(const List& list) {
  using Record = typename List::value_type;
  std::vector<std::shared_ptr<Record>> shared;
  shared.reserve(size_t(list.size()));
  for (auto& entry : list) shared.push_back(std::make_shared<Record>(entry));
  return shared;
}

// What the player has a count of. Cooldowns are in hundredths of a second.
enum class EPlayerResType : int32_t {
  Gold,
  Gem,
  Level,
  Exp,  // within the level
  NowEgg,
  MaxEgg,  // where the refill stops
  EggCD,
  HatchEggCD,
  NowHatchEggNum,  // hatch charges
  MaxHatchEggNum,
  MaxSupDragonNum,  // places of the stage team
  MaxLitDragonNum,
  RewardDragonCD,
  MergeScroll,  // id of the active merge scroll, 0: none
  GraduateCoin,
  SmallDragonLimit,
  AutoMergeSmallDragonLimit,
  QuickBattleCount,
  ChallengeTowerLevel,
  DragonLvExp,
  DragonBreakStone,
  MSPower,
  GachaMergeScroll,  // draw scrolls, as many as the bag holds of their item
  AutoHatchEggCd,
  AutoMergeLimitCount,
  ACScrollNum,
  SeniorACScrollNum,
  Count,
};

// A map from ids that keeps them in the order in which they were added: screens show the collection so.
template <class T>
class IdMap {
 public:
  T* Find(int32_t id) {
    for (auto& entry : all_)
      if (entry.first == id) return &entry.second;
    return nullptr;
  }
  const T* Find(int32_t id) const { return const_cast<IdMap*>(this)->Find(id); }
  bool Has(int32_t id) const { return Find(id) != nullptr; }
  T& operator[](int32_t id) {  // added when it is new
    if (T* known = Find(id)) return *known;
    return all_.emplace_back(id, T()).second;
  }
  void Clear() { all_.clear(); }
  size_t Count() const { return all_.size(); }
  auto begin() const { return all_.begin(); }
  auto end() const { return all_.end(); }

 private:
  std::vector<std::pair<int32_t, T>> all_;
};

}  // namespace VelGame
