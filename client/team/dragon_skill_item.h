// One skill of a dragon.
#pragma once
#include "client/ui/touch_controller.h"
#include "engine/ui/graphic.h"

namespace VelGame {

// Template team/skill: a slot of the detail dialog. It shows the skill's icon and level, and writes the texts
// that the dialog shows for it. Level -1: not learned yet.
class DragonSkillItem : public engine::Component {
  COMPONENT(DragonSkillItem)
 public:
  engine::Ref<engine::Image> skillImg, skillBox, skillLevel, blinkImg, blinkBox;
  engine::Ref<engine::Text> lockTxt;
  engine::Ref<TouchController> touchCtrl;
  std::vector<engine::PictureName> skillLevelList;  // from level 1
  std::vector<engine::PictureName> skillBoxList;    // locked, then by level

  std::string SkillName, SkillDes, SkillNextUpGrade;

  // nextUpgradeLv: the break that raises it; -1: none does.
  void SetSkillInfo(int32_t dragonID, int32_t skillId, int32_t maxLv, int32_t skillIdx, int32_t skillLv,
                    int32_t nextUpgradeLv);
  void SetLevel(int32_t level);
  void SetLock(bool);
  void SkillOpenLater();

  bool IsSkillLevelUp(int32_t skillId, int32_t skillLv) const;  // against what it shows now
  void ShowLevelUpEffect();

 private:
  void ShowLocked(bool locked);

  int32_t skillId_ = -1, currSkillLv_ = -1;
  engine::Sequence seqBlink_, seqScale_;
};

}  // namespace VelGame
