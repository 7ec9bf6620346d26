// Where the dragons stand in the tower and the arena.
#pragma once
#include "client/data/mem_game_play.h"

namespace VelGame {

// Keeps the dragons of one side of the live FightScene on their slots, except the one that the player holds.
class FightGrid : public engine::Component {
  COMPONENT(FightGrid)
 public:
  std::vector<engine::Ref<engine::Object>> gridList;  // the slots; the front row first, from the left
  std::vector<int32_t> gridIndexs;                    // which of them a dragon's GridId means

 protected:
  virtual const MemGamePlay::DragonList& Side() const = 0;
  void OnLateFrame() override { LineUp(); }
  void LineUp();
};

class EnemyFightGrid : public FightGrid {
  COMPONENT(EnemyFightGrid)
 public:
  void InitSupDragonPos();  // they face the player, and no finger moves them

 protected:
  const MemGamePlay::DragonList& Side() const override;
};

class PlayerFightGrid : public FightGrid {
  COMPONENT(PlayerFightGrid)
 public:
  void InitSupDragonPos();

  // For a drag.
  void SetAllGridState(bool show);
  // The first slot within 100 design pixels; -1: none.
  int32_t CheckGrid(engine::Ref<engine::Object> obj, engine::Vec3 offset = engine::Vec3(0)) const;
  engine::Ref<MemDragonMap> GetOnePosDragonMap(int32_t slot) const;

 protected:
  virtual bool MayDrag() const = 0;
  const MemGamePlay::DragonList& Side() const override;
};

// Six slots a side in the tower.
class BattleDragonGridControllerForNPC : public EnemyFightGrid {
  COMPONENT(BattleDragonGridControllerForNPC)
};
class BattleDragonGridControllerForPlayer : public PlayerFightGrid {
  COMPONENT(BattleDragonGridControllerForPlayer)
 protected:
  bool MayDrag() const override { return true; }
};

// Three in the arena.
class ArenaDragonGridControllerForNPC : public EnemyFightGrid {
  COMPONENT(ArenaDragonGridControllerForNPC)
};
class ArenaDragonGridControllerForPlayer : public PlayerFightGrid {
  COMPONENT(ArenaDragonGridControllerForPlayer)
 protected:
  bool MayDrag() const override { return false; }
};

}  // namespace VelGame
