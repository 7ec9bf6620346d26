/*
 * Writes a dragon's figures at a given level into ten texts and returns its power, which has no
 * text here, for the caller to use.
 */
#include "client/team/dragon_info_nums.h"

#include "client/data/dragon_figures.h"
#include "engine/system/text_format.h"

namespace VelGame {

static std::string Whole(float value) { return engine::NumberText(value, "N0"); }
static std::string Percent(float rate) { return engine::Format("{0:f2}%", std::nearbyint(rate * 100)); }

int32_t UIDragonInfoNums::SetDragonDataInfo(int32_t dragonID, int32_t level) {
  const auto figures = DragonFigures::Of(dragonID, level);
  textDPS->text = Whole(figures.dps);
  textDefence->text = Whole(figures.defence);
  textBasicDPS->text = Whole(figures.basicDPS);
  textCritRate->text = Percent(figures.criticalChance);
  // Shown as a factor and not as a percentage: 1.5 gives "x1.50".
  textCritDamage->text = engine::Format("x{0:f2}", figures.cirticalDamage);
  textIgnoreDefense->text = Percent(figures.defensePenetration);
  textAttributeDamage->text = Percent(figures.typeDamage);
  textPhysicalStrength->text = Whole(figures.HP);
  textDefensePower->text = Whole(figures.armor);
  textIgnoreInjury->text = Percent(figures.immunity);
  return figures.power;
}

FIELDS(UIDragonInfoNums, textDPS, textDefence, textBasicDPS, textCritRate, textCritDamage, textIgnoreDefense,
       textAttributeDamage, textPhysicalStrength, textDefensePower, textIgnoreInjury)

}  // namespace VelGame
