/*
 * Fills one skill slot with its icon, level picture and frame, and composes the texts that
 * describe the skill. SetSkillInfo does the full fill and remembers the skill id and level;
 * SetLevel, SetLock and SkillOpenLater change the look or one text and leave those two as they
 * were. IsSkillLevelUp compares a newer level with the remembered one, so it has to be asked
 * before SetSkillInfo stores that level.
 */
#include "client/team/dragon_skill_item.h"

#include <ranges>

#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/ui/ui_system.h"
#include "engine/ui/ui_tweens.h"

namespace VelGame {

// The level's group of "a,b;a,b;...", from 0. Empty when there is none.
static engine::FormatArguments ArgumentsOf(std::string_view groups, int32_t index) {
  // For "5;7,2", index 1 gives the arguments 7 and 2; index 2 lies past the end and gives none.
  engine::FormatArguments arguments;
  for (const auto group : groups | std::views::split(';') | std::views::drop(index) | std::views::take(1))
    for (const auto one : group | std::views::split(','))
      arguments.emplace_back(std::string(one.begin(), one.end()));
  return arguments;
}

void DragonSkillItem::SetSkillInfo(int32_t dragonID, int32_t skillId, int32_t maxLv, int32_t skillIdx,
                                   int32_t skillLv, int32_t nextUpgradeLv) {
  skillId_ = skillId;
  currSkillLv_ = skillLv;
  skillImg->sprite = UISystem::GetDragonSkillIco(skillId);
  SetLevel(skillLv);

  const auto skill = CfgMgr::GetRecordById<Config::dragon_skill_item>(skillId);
  const std::array keys{skill->skill_describe_l1(), skill->skill_describe_l2(), skill->skill_describe_l3(),
                        skill->skill_describe_l4()};
  const std::string groups = DataSystem::GetDragonSkillParams(dragonID, skillIdx).value_or("");
  SkillName = TableText(skill->skill_name());
  SkillDes = engine::Format("<b><size=50>{0}</size></b>", SkillName);
  for (int32_t level = 1; level <= std::min(maxLv, int32_t(keys.size())); ++level)
    SkillDes += engine::Format(
        "\n<color={0}>Lv{1}.{2}</color>", level <= skillLv ? "white" : "grey", level,
        engine::FormatList(TableText(keys[size_t(level - 1)]), ArgumentsOf(groups, level - 1)));
  SkillNextUpGrade = nextUpgradeLv == -1 ? TableText("TEXT_SKILL_MAXLV")
                                         : TableText("TEXT_UPGRADE_AFTER") + std::to_string(nextUpgradeLv);
}

void DragonSkillItem::SetLevel(int32_t level) {
  ShowLocked(level == -1);
  // Level -1 is clamped to 1, so a locked slot keeps level picture 0 and box 1, in grey. A level
  // of 6 is clamped to 4: picture 3, box 4.
  const auto shown = size_t(std::clamp(level, 1, 4));
  skillLevel->sprite = skillLevelList.at(shown - 1);
  skillBox->sprite = skillBoxList.at(shown);
}
void DragonSkillItem::SetLock(bool) {
  ShowLocked(true);
  skillBox->sprite = skillBoxList.at(0);
}
void DragonSkillItem::SkillOpenLater() {
  SetLevel(-1);
  SkillDes = TableText("TEXT_SKILL_OPEN_LATER");
}
void DragonSkillItem::ShowLocked(bool locked) {
  lockTxt->object().SetActive(locked);
  for (auto& image : {skillImg, skillBox, skillLevel}) image->grey = locked;
}

bool DragonSkillItem::IsSkillLevelUp(int32_t skillId, int32_t skillLv) const {
  // Learning a skill counts too: from -1 to 1 is a rise of 2.
  const int32_t rise = skillLv - currSkillLv_;
  return skillId != 1 && skillId != 3 && skillId == skillId_ && (rise == 1 || rise == 2);
}

void DragonSkillItem::ShowLevelUpEffect() {
  // The effect may be started again while it runs; the closing Hide of the earlier sequences would
  // then cut the new one short.
  seqBlink_.Kill();
  seqScale_.Kill();
  const engine::Ref<engine::Graphic> blink = blinkImg;
  blink->object().Show();
  blink->colour = engine::Colour{1, 1, 1, 0.5f};
  seqBlink_ = engine::Sequence(this);
  seqBlink_.Append(engine::Fade(blink, 1, 0.5f)).Append(engine::Fade(blink, 0, 0.5f)).Call([blink] {
    blink->object().Hide();
  });

  const engine::Ref<engine::Object> box = blinkBox->object();
  box->Show();
  box->SetScale(1);
  seqScale_ = engine::Sequence(this);
  seqScale_.Append(engine::ScaleTo(box, 1.6f, 1)).Call([box] { box->Hide(); });
}

FIELDS(DragonSkillItem, skillImg, skillBox, skillLevel, blinkImg, blinkBox, lockTxt, touchCtrl,
       skillLevelList, skillBoxList)

}  // namespace VelGame
