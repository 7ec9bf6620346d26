// The active skills of a dragon, and their casts.
#pragma once
#include "client/battle/weapons/skill_cast_config.h"
#include "client/battle/weapons/skill_object_config.h"

namespace VelGame {

class MemDragonMap;

// One skill of one dragon. The dragon's model names its template; the overlay hangs a copy below itself, but
// only while its debugOpenSkill is on. Its configuration says when it casts.
class SkillController : public engine::Component {
  COMPONENT(SkillController)
 public:
  engine::Ref<SkillCastController> skillCastObject;  // template
  engine::Data<SkillObjectConfig> skillCfg;

  bool isUpdate = false;                              // the dragon fires
  engine::Ref<MemDragonMap> MemDragon;                // who casts
  engine::Ref<PanelDragonMapController> Panel;        // its overlay, the parent of the casts
  engine::Ref<SkillCastController> currSkillFreeObj;  // the latest cast

  void Init(engine::Ref<MemDragonMap> memData, engine::Ref<PanelDragonMapController> ctrl);
  void SetUpdateState(bool isFire) { isUpdate = isFire; }
  engine::Ref<SkillCastController> CreateNewSkill();  // none, with an error in the log, for lack of content
  void FreeSkill();                                   // destroys the latest cast

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override { StopRoutines(); }
  void OnDestroyed() override { FreeSkill(); }
};

// One cast, made anew each time. Its configuration says what it does. Its effect goes with it.
class SkillCastController : public engine::Component {
  COMPONENT(SkillCastController)
 public:
  engine::Data<SkillCastConfig> skillCastCfg;
  engine::Ref<SkillController> skillController;

  void InitSkill(SkillController& skill);
  // It is over. A cast that is over as soon as it is set up stays, hidden, and its effect is still seen.
  void RemoveCastSkill();
  // A copy among the bullets of the caster's side; none in a scene without bullets.
  engine::Ref<engine::Object> CreateParticleEffect(engine::Ref<engine::Object> effect) const;

 protected:
  void OnLateFrame() override;
  void OnDestroyed() override;

 private:
  bool isSetUp_ = false;
};

}  // namespace VelGame
