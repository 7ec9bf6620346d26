// The slots of the little dragons.
#pragma once
#include "engine/ui/graphic.h"

namespace VelGame {

// Knows where the play scene's slots are and which are taken. It moves no dragon, except when it starts: then
// it puts every stored one on its slot. Whoever moves a dragon later marks and frees the slots.
class GridController : public engine::Component {
  COMPONENT(GridController)
 public:
  engine::Ref<engine::Object> gridShow;        // its children mark the slots; a drag shows one of them
  engine::Ref<engine::Object> superDragonPos;  // new super dragons enter above it

  // The first free slot, which is taken with that. False, with -1 and zero, when there is none.
  bool GetOneEmptyId(int32_t& id, engine::Vec3& pos);
  engine::Vec3 GetPosInDragonRoot(int32_t id) const;  // in the scene; zero for a slot that doesn't exist
  engine::Vec3 GetPosByGridId(int32_t id) const;      // on the screen; likewise
  engine::Vec3 GetSupDragonPos() const;

  // The free slot nearest to a point on the screen; the dragon's own one counts as free.
  int32_t GetNearestPos(float x, float y, int32_t GridId) const;
  // Takes the slot that a point of the screen lies on. False, with zero and -1, when it is used or there is
  // none.
  bool currPosCanUse(engine::Vec3 pos, engine::Vec3& newPos, int32_t& newId);
  // Ids that don't exist are ignored.
  void SetOnePosLock(int32_t id);
  void ResetOnePosInGridState(int32_t id);

  void StartShowGird();
  void StopShowGrid();
  void ShowOneGrid(int32_t id);  // lights this one alone
  void HideOneGrid(int32_t id);

 protected:
  void OnCreated() override;
  void OnStarted() override;

 private:
  struct GridSlot {
    engine::Ref<engine::Object> marker;
    bool used = false;
  };
  bool Exists(int32_t id) const { return id >= 0 && size_t(id) < slots_.size(); }
  void InitGridIndex();

  std::vector<GridSlot> slots_;
  int32_t currShowId_ = -1;
};

}  // namespace VelGame
