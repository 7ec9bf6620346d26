// A dragon's model in the world, and the panel that a held dragon shows.
#pragma once
#include "client/core/mem_table.h"
#include "engine/scene/model.h"
#include "engine/ui/ui_tweens.h"

namespace VelGame {

class MemDragonMap;
class SkillController;

// On the root of every dragon's model. Plays and colours it; where the dragon stands is decided by others.
class DragonMapController : public engine::Component {
  COMPONENT(DragonMapController)
 public:
  static constexpr float deathEffectA = 0.6f;  // how much is seen of a dead dragon

  engine::Ref<engine::Object> body;                // all that is seen: lifted and popped, never turned
  engine::Ref<engine::Object> dragonFBX;           // the animated part of it, scaled as a little dragon grows
  engine::Ref<engine::Model> skinRanderer;         // on it
  engine::Ref<engine::Object> dragonUI;            // template of its overlay
  engine::Ref<engine::Object> dragonDieEffect;     // template; none: it just goes
  std::vector<engine::Ref<engine::Object>> auras;  // templates with a DragonAura, by quality from rare on
  float mergeEffectSize = 1;                       // grows with the step
  // Templates of a super dragon's overlay, by the level of its weapon; none: dragonUI serves for all.
  std::vector<engine::Ref<engine::Object>> superDragonUI;
  engine::Ref<SkillController> characterSkillController, beliefSkillController;  // templates, or none

  // A model of that dragon, as the table dragon_map tells it. Throws for an unknown id. Without a template it
  // takes that of its kind.
  static engine::Ref<DragonMapController> Create(int32_t dragonID, engine::Object& parent,
                                                 engine::Ref<engine::Object> original = {});

  void InitData(engine::Ref<MemDragonMap> memData);  // a little dragon's size
  void initSkin(engine::Ref<MemDragonMap> memData);  // an enemy's colours on the map of the moment

  void DamageEffect(engine::Ref<MemDragonMap> memData);  // flashes
  void SetColorA(float alpha);
  void Lift(bool isUp);  // while the player holds it
  void Pop();            // it has just appeared

  void PlayAnimation(const std::string& aniName);
  void PlayFromStart(const std::string& aniName);  // on a new model, which would begin anywhere in its own
  void PlayIdie();
  void PlayFly();
  void PlayFlyBack(float waitTime);

  void SetTopLayer();  // above the dark filter
  void SetPlayerLayer();
  void SetNPCLayer();

  engine::Vec3 MeshCenter()
      const;  // from its root to its child "CenterPos"; without one the root is its middle
  // Puts its middle under a point of the screen, at the dragons' height.
  void PlaceUnder(engine::Vec2 screenPoint);

 private:
  void JoinFight(const MemDragonMap& dragon, const std::string& stance);  // until then it poses for a picture
  engine::Routine IE_PlayIdie();
  engine::Routine IE_PlayFlyBack(float waitTime);

  engine::Running idle_;
  std::optional<engine::Sequence> seqDamageEffect_;  // made at the first hit, then only begun anew
  engine::Tween lift_;
};

// Name, power and life of a dragon that the player holds.
class DragonIndicator : public engine::Component {
  COMPONENT(DragonIndicator)
 public:
  engine::Ref<engine::Text> dragonName, dragonPower;
  engine::Ref<engine::Image> bloodBar;

  void InitData(engine::Ref<MemDragonMap> dragonData);
  void SetPercent(float p) { bloodBar->fill = p; }
  void OnGameEvent(EEventType type, const GEventArg& arg);

 private:
  engine::Ref<MemDragonMap> memData_;
  int64_t maxHp_ = 0;
};

}  // namespace VelGame
