// What the editors of the stage team, the tower team and the arena's formations have in common.
#pragma once
#include <optional>

#include "client/team/dragon_card_small.h"

namespace VelGame {

// Makes a small card a slot of a formation: it can be tapped, or carried by a finger, and goes home when it
// is let go. It knows no team: the editor keeps that, and says what a tap and a drop mean.
class FormationSlot : public engine::Component {
  COMPONENT(FormationSlot)
 public:
  using Card = engine::Ref<UIDragonCardSmall>;
  static constexpr float changeDis = 100;  // design pixels

  // In place of what was bound before. The cards must not stand in a layout: a carried one comes to the
  // front.
  static void Bind(Card card, engine::Ref<engine::Entity> owner, std::function<void()> tapped,
                   std::function<void()> dropped);

  // For `dropped`: the card's slot, and the nearest other one within changeDis; of two as near, the later.
  struct Swap {
    size_t from, to;
  };
  static std::optional<Swap> FindSwap(const std::vector<Card>& slots, Card dropped);

  static void Show(Card card, int64_t id);  // with its cancel mark, so that it takes fingers; below 1: empty

 protected:
  void OnDisabled() override { GoHome(); }

 private:
  void Carry(engine::PointerEvent& event);
  void GoHome();

  engine::Ref<TouchController> touch_;
  std::optional<engine::Vec3> home_;  // while it is carried
};

// The dragons to choose from, below the slots in the tower and the arena.
namespace FormationList {

struct ItemDragonData {
  int32_t level, id, star, quality;  // level -1: it has no record of one; star: the most that it can reach
};

std::vector<ItemDragonData> SortDragons();    // all usable super dragons, by quality, star and level
int32_t GetPlayerDragonLv(int32_t dragonID);  // 1 without a record
bool IsUsable(int64_t dragonID);  // a super dragon that this game knows and the player has at its best star

// A new cell (team/card_formation) for each of SortDragons().
void Fill(engine::Ref<engine::Object> content, engine::Ref<UIDragonCardSmallEditFormation> pattern,
          engine::Ref<engine::Entity> owner, std::function<void(const ItemDragonData&)> tapped);
// Those in the team bear its mark and take no taps.
void Mark(engine::Ref<engine::Object> content, const std::function<bool(int32_t id)>& isInTeam);

}  // namespace FormationList
}  // namespace VelGame
