// The camp aura of a team, as an icon and as a row.
#pragma once
#include "engine/ui/graphic.h"

namespace VelGame {

// Template team/aura.
class UIAuraItem : public engine::Component {
  COMPONENT(UIAuraItem)
 public:
  engine::Ref<engine::Image> auraImg;
  engine::PictureName auraImgDefault;
  std::vector<engine::PictureName> auraImgList;

  void SetAuraImg(int32_t id);  // a pattern of DataSystem::CampTeamBuff; -1: no aura
};

// Template team/aura_row: one pattern and what it gives.
class UIAuraListItem : public engine::Component {
  COMPONENT(UIAuraListItem)
 public:
  engine::Ref<UIAuraItem> uiAuraItme;
  engine::Ref<engine::Text> attackTxt, defenceTxt, infoTxt;

  // attack and defence: in hundredths of a percent.
  void InitView(int32_t auraId, int32_t attack, int32_t defence, const std::string& info);
};

}  // namespace VelGame
