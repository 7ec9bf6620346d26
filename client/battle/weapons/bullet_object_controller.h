// One bullet on the bullet layer.
#pragma once
#include "client/battle/weapons/bullet_object_config.h"
#include "engine/objects/rect.h"

namespace VelGame {

class BulletFirePointController;
class BulletLinkController;
class FirePointController;

// Waits with its fire point until a schedule starts it, and goes back there when its behaviour says so. What
// is to be seen of it hangs below it: a picture, a trail, a beam. Passes on what its body touches, but never
// a dragon of its own side.
class BulletObjectController : public engine::InterfacePart, public engine::ContactHandler {
  COMPONENT(BulletObjectController)
 public:
  engine::Data<BulletObjectConfig> bulletST;               // a fire point may have another one
  engine::Ref<BulletLinkController> bulletLinkController;  // only beams have one

  bool InitBullet(FirePointController& firePoint);  // false when nobody gave it a behaviour
  void StarUp(const DynamicBulletConfig& shot);     // one shot
  void Recover();                                   // its end; does nothing when it isn't flying

  void PlaceAtFirePoint(engine::Vec2 offset);
  engine::Vec2 StartPositionOffset() const { return startPositionOffset_; }  // of the last shot that had one

  bool IsFlying() const { return isFlying_; }
  const BulletObjectConfig& Config() const { return *bulletST; }
  engine::Ref<FirePointController> FirePoint() const { return firePoint_; }
  engine::Ref<BulletFirePointController> BulletFirePoint() const { return bulletFirePoint_; }

  void OnContactEnter(const engine::Contact& contact) override;
  void OnContactStay(const engine::Contact& contact) override;
  void OnContactExit(const engine::Contact& contact) override;

 protected:
  void OnLateFrame() override;

 private:
  std::optional<BulletHit> HitOf(const engine::Contact& contact) const;

  engine::Ref<FirePointController> firePoint_;
  engine::Ref<BulletFirePointController> bulletFirePoint_;
  engine::Vec2 startPositionOffset_{0};
  bool isFlying_ = false;
};

}  // namespace VelGame
