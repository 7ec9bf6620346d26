// The idle-reward box in the play scene: a button, and the box that stands on it.
#pragma once
#include "client/core/mem_table.h"
#include "engine/objects/routine.h"

namespace VelGame {

// Opens the box's dialog, and hides the box for five minutes after each use.
class BtnSRBoxController : public engine::Component {
  COMPONENT(BtnSRBoxController)
 public:
  engine::Ref<engine::Object> box;            // its model
  engine::Ref<engine::Object> imageGold;      // template of a coin, and where they start
  engine::Vec2 offsetPosX{0}, offsetPosY{0};  // from and to: how far the coins' ways bend
  bool isResetPath = false;

  void BeginTime();  // hides both now; counts anew while they are hidden
  void Show();
  static int32_t CoinCount(int32_t gold) {
    return gold < 1000 ? 5 : gold < 10000 ? 10 : gold <= 50000 ? 15 : 30;
  }

 protected:
  void OnStarted() override;
  void OnEnabled() override;
  void OnLateFrame() override;

 private:
  void SetShown(bool on);
  static engine::Routine IE_Show(engine::Ref<BtnSRBoxController> button);
  void InitBoxPos();
  void InitGoldPath();
  void OnGameEvent(EEventType type, const GEventArg& arg);

  engine::Running co_showBox_;
  std::vector<std::vector<engine::Vec3>> paths_;
};

// On the box: shows whether it is still filling or full.
class UISaveRewardBoxController : public engine::Component {
  COMPONENT(UISaveRewardBoxController)
 public:
  std::vector<engine::Ref<engine::Object>> boxFBX;  // what is always there; filling; full

 protected:
  void OnStarted() override;
  void OnLateFrame() override;
};

}  // namespace VelGame
