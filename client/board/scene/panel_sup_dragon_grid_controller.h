// The formation of the super dragons in the play scene.
#pragma once
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"

namespace VelGame {

class MemDragonMap;

// Six cells, of which as many are open as the player's super dragons need. Keeps every dragon of the
// formation on its cell, except the one that is held; moves and swaps them, and writes that to the player's
// stage data. Copies of board cards may stand here, too.
class PanelSupDragonGridController : public engine::InterfacePart {
  COMPONENT(PanelSupDragonGridController)
 public:
  using Dragon = engine::Ref<MemDragonMap>;

  std::vector<engine::Ref<engine::Object>> gridList;  // the cells, by number

  void InitSupDragonPos();  // everybody to his cell, after dragons were made or the team was reset

  void UpdateGrid(Dragon memData, int32_t newGridIndex);  // moves it there and tells of it
  // Swaps it with who stands there. False: nobody else does.
  bool ChangeGrid(Dragon memData, int32_t newGridIdx);

  // Lights the open cell nearest to the object and answers its number; -1 when none is open.
  int32_t CheckGrid(engine::Ref<engine::Object> obj, engine::Vec3 offset = engine::Vec3(0));
  int32_t InRect(engine::Vec3 point) const;
  void ShowGrid(bool isShow);
  void ShowOneGrid(bool isShow, int32_t index);

  void PushGrid(Dragon memData);  // its overlay to its cell
  int32_t GetEmptyGrid() const;   // -1: none
  Dragon GetSupDragon(int32_t gridIndex) const;
  void UpdateMemPlayerData();

 protected:
  void OnStarted() override;
  void OnLateFrame() override { LastSupDragonPos(); }

 private:
  void LastSupDragonPos();
  engine::Ref<engine::Image> Light(int32_t index) const;
};

}  // namespace VelGame
