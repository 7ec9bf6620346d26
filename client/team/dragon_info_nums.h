// A dragon's combat numbers.
#pragma once
#include "engine/ui/graphic.h"

namespace VelGame {

// Template team/numbers. The detail and the add-star dialog each fold one out.
class UIDragonInfoNums : public engine::Component {
  COMPONENT(UIDragonInfoNums)
 public:
  engine::Ref<engine::Text> textDPS, textDefence, textBasicDPS, textCritRate, textCritDamage,
      textIgnoreDefense, textAttributeDamage, textPhysicalStrength, textDefensePower, textIgnoreInjury;

  int32_t SetDragonDataInfo(int32_t dragonID, int32_t level);  // below 1: its own. Answers its power
};

}  // namespace VelGame
