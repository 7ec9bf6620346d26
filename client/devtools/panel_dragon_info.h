// A panel that a developer hangs on a dragon.
#pragma once
#include "client/core/mem_table.h"
#include "client/core/singleton.h"
#include "engine/ui/controls.h"

namespace VelGame {

class MemDragonMap;
class PanelDragonMapController;
class ProgressBarController;

class DebugSystem : public Singleton<DebugSystem> {
 public:
  void Init() override {}
  void CreatePanelDragonInfo(engine::Object& parent);  // a dragon's overlay; on anything else it stays inert
};

}  // namespace VelGame

namespace DEVelGame {

// Shows a dragon's life, takes ten points of it, and revives the dragon.
class PanelDragonInfo : public engine::Component {
  COMPONENT(PanelDragonInfo)
 public:
  engine::Ref<VelGame::PanelDragonMapController> DragonMap;
  engine::Ref<VelGame::ProgressBarController> hpBar;
  engine::Ref<engine::Text> textName;
  engine::Ref<engine::Button> btnSubHp, btnRelive;

 protected:
  void OnStarted() override;

 private:
  void OnGameEvent(VelGame::EEventType type, const VelGame::GEventArg& arg);

  engine::Ref<VelGame::MemDragonMap> memData_;
};

}  // namespace DEVelGame
