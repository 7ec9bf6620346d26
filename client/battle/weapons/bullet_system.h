// The bullet layer of a fighting scene, and the service that finds it.
#pragma once
#include <array>
#include <optional>
#include <unordered_map>

#include "client/core/singleton.h"
#include "client/data/dragon_formula.h"
#include "engine/ui/ui_tweens.h"

namespace VelGame {

class BulletDamageController;

// Holds what flies and flashes over a fight: bullets, hit effects, damage numbers. Every fighting scene has
// one (template battle/bullet_layer), which enters itself in BulletSystem. Effects and numbers are used again
// and again.
class BulletController : public engine::Component {
  COMPONENT(BulletController)
 public:
  engine::Ref<engine::Object> bulletUIRoot, bulletHitEffectRoot, damageParentNode;
  engine::Ref<engine::Object> bulletDamagePb;  // template of a damage number

  float bulletUIScale = 1;              // pixels of the screen to a design pixel
  bool debugBulletHitCCEffect = false;  // every number looks like a critical one

  // Where bullets of that dragon fly: those of enemies lie lowest, those of super dragons on top.
  engine::Object& GetBulletRoot(const MemDragonMap& dragon);
  // Makes the little dragons' bullets fainter, so that many of them don't hide the super dragons'.
  void SetLitDragonBulletAlpha(float alpha);

  engine::Object& GetFreeHitEffect(engine::Ref<engine::Object> effect);  // a copy that is seen for a moment
  BulletDamageController& GetOneBulletDamage();
  void ShowDamage(const AttackInfo& attack, engine::Vec2 screenPoint, engine::Ref<engine::Object> target);
  void SetOneBulletDamage(BulletDamageController& number);  // it has been seen
  const std::vector<engine::Ref<BulletDamageController>>& Numbers() const {
    return numbers_;
  }  // free ones too

 protected:
  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;

 private:
  struct Effect {
    engine::Ref<engine::Object> object;
    double end;  // of its time; it is free after that
  };
  struct Effects {
    std::vector<Effect> all;
    size_t next = 0;
  };

  std::array<engine::Ref<engine::CanvasGroup>, 3> groups_;
  std::unordered_map<uint64_t, Effects> effects_;  // by template
  std::vector<engine::Ref<BulletDamageController>> numbers_, freeDamage_;
};

// A damage number: pops up, and goes back to the layer. It stands where the hit was; its digits lie beside
// that, so that they cover neither the face nor the digits of other hits.
class BulletDamageController : public engine::InterfacePart {
  COMPONENT(BulletDamageController)
 public:
  engine::Colour outline, criticalOutline;  // red digits need a light one
  engine::Ref<engine::Text> text;           // on a child
  float size = 40, criticalSize = 20;       // of the font: a critical number is blown up far more
  std::vector<engine::Vec2> places;         // for the digits; of equally free ones the first is taken
  float faceLeft = 0, faceRight = 0;        // of who was hit, across the layer

  void SetDamageInfo(const AttackInfo& attack);
  void startAnim(bool critical);
  void AnimFinishCb();

 protected:
  void OnFrame() override;

 private:
  void Pose();
  float Rise(float time) const;
  float Overlap(engine::Vec2 place, const BulletDamageController& other) const;
  float OutOfPlace(engine::Vec2 place) const;
  engine::Vec2 FreestPlace() const;

  bool critical_ = false;
  float time_ = 0;
  engine::Vec2 start_{0}, place_{0};
  float width_ = 0;  // of the digits, roughly
};

// What all bullets share: the layer of the live scene, the pace that tapping gives the little dragons, and
// which hits show a number.
class BulletSystem : public Singleton<BulletSystem> {
 public:
  engine::Ref<BulletController> bullet;
  float dragonBulletSpeedScale = 1;
  int32_t damageInfoShowType = 1;  // 0: all hits of the player's dragons, 1: not the little ones', else none

  void Init() override;
  void ChangeDamageInfoShow(int32_t typeID) { damageInfoShowType = typeID; }

  void SetDragonBullsetSpeedScale(float bonus) { dragonBulletSpeedScale = 1 + bonus; }
  bool DragonBullsetSpeedScaleChanged(const MemDragonMap& dragon) const;

  // Flags that a boosting tap raises, each for whoever asks for it by its name: "FFS", "HFS", "NFS".
  void FireKeyEvent();
  bool IsFireKey(std::string_view key) const;
  void ClearFireKey(std::string_view key);

  // The effect and the number of a hit. Without a point they appear on the target.
  void AddHitEfffect(std::optional<engine::Vec2> point, engine::Ref<engine::Object> effect,
                     const MemDragonMap& source, engine::Ref<MemDragonMap> target, const AttackInfo& attack);

 private:
  bool ShowsNumber(const MemDragonMap& source) const;
  std::map<std::string, bool, std::less<>> dicKeyFire_;
};

}  // namespace VelGame
