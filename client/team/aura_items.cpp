/*
 * Puts a team's camp aura on screen: UIAuraListItem fills its texts and leaves the icon to its
 * UIAuraItem.
 */
#include "client/team/aura_items.h"

#include "client/ui/ui_system.h"
#include "engine/system/text_format.h"

namespace VelGame {

void UIAuraItem::SetAuraImg(int32_t id) {
  // An id outside the list, negative ones other than -1 included, keeps the previous picture.
  if (id == -1)
    auraImg->sprite = auraImgDefault;
  else if (size_t(id) < auraImgList.size())
    auraImg->sprite = auraImgList[size_t(id)];
}

void UIAuraListItem::InitView(int32_t auraId, int32_t attack, int32_t defence, const std::string& info) {
  uiAuraItme->SetAuraImg(auraId);
  // Whole division drops the rest: 1250 shows as +12%.
  attackTxt->text = engine::Format("{0}: +{1}%", UISystem::GetText("TEXT_ATTACK"), attack / 100);
  defenceTxt->text = engine::Format("{0}: +{1}%", UISystem::GetText("TEXT_DRAGON_DEFENCE"), defence / 100);
  infoTxt->text = info;
}

FIELDS(UIAuraItem, auraImg, auraImgDefault, auraImgList)
FIELDS(UIAuraListItem, uiAuraItme, attackTxt, defenceTxt, infoTxt)

}  // namespace VelGame
