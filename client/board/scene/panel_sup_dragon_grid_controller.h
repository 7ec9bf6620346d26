// The formation of the super dragons.
#pragma once
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"

namespace VelGame {

class MemDragonMap;

// The cells on which the super dragons of the live scene stand. Puts dragons on them, moves and swaps them,
// and writes that to the player's stage data. Copies of board cards may stand here, too.
class SupDragonGridBase : public engine::InterfacePart {
  COMPONENT(SupDragonGridBase)
 public:
  using Dragon = engine::Ref<MemDragonMap>;

  std::vector<engine::Ref<engine::Object>> gridList;  // the cells, by number

  virtual void InitSupDragonPos();  // everybody to his cell, after dragons were made or the team was reset

  void UpdateGrid(Dragon memData, int32_t newGridIndex);  // moves it there and tells of it
  // Swaps it with who stands there. False: nobody else does.
  virtual bool ChangeGrid(const engine::PointerEvent& event, Dragon memData, int32_t newGridIdx);

  // Lights the open cell nearest to the object and answers its number; -1 when none is open.
  int32_t CheckGrid(engine::Ref<engine::Object> obj, engine::Vec3 offset = engine::Vec3(0));
  int32_t InRect(engine::Vec3 point) const;
  void ShowGrid(bool isShow);
  void ShowOneGrid(bool isShow, int32_t index);

  void PushGrid(Dragon memData);  // its overlay to its cell
  Dragon GetSupDragon(int32_t gridIndex) const;
  void UpdateMemPlayerData();

 protected:
  virtual std::vector<int32_t> OpenCells() const = 0;  // of two equally near ones the earlier is taken
  virtual void OnMoved() = 0;                          // a dragon has another cell; nobody was told yet
  void LastSupDragonPos();                             // all but the one that is held
  void Light(int32_t index, bool isOn) const;
};

// In the play scene: six cells, of which as many are open as the player's super dragons need. Keeps every
// dragon on its cell in every frame, except the one that is held.
class PanelSupDragonGridController : public SupDragonGridBase {
  COMPONENT(PanelSupDragonGridController)
 public:
  void InitSupDragonPos() override;
  bool ChangeGrid(const engine::PointerEvent& event, Dragon memData, int32_t newGridIdx) override;
  int32_t GetEmptyGrid() const;  // -1: none

 protected:
  void OnStarted() override;
  void OnLateFrame() override { LastSupDragonPos(); }
  std::vector<int32_t> OpenCells() const override;
  void OnMoved() override;
};

}  // namespace VelGame
