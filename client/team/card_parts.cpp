/*
 * Holds the small steps by which dragon pictures and prices are drawn alike in several dialogs.
 */
#include "client/team/card_parts.h"

#include "client/config/cfg_mgr.h"
#include "client/data/data_system.h"
#include "client/ui/ui_system.h"
#include "engine/system/text_format.h"

namespace VelGame::CardParts {

int32_t QualityOf(int32_t dragonID) { return CfgMgr::GetRecordById<Config::dragon_map>(dragonID)->quality(); }

void ShowQuality(engine::Ref<engine::Image> image, const std::vector<engine::PictureName>& pictures,
                 int32_t quality) {
  // The cast turns a negative quality into a huge number, so it fails the test too.
  if (size_t(quality) < pictures.size()) image->sprite = pictures[size_t(quality)];
}

void ShowStars(engine::Object& panel, int32_t star, float size) {
  // Cleared first, since the new icons are made in the same panel.
  engine::DestroyChildren(panel);
  for (auto& icon : UISystem::Instance().GetDragonStarIco(star, panel))
    if (size > 0) icon->rect()->SetSize(engine::Vec2(size));
}

bool ShowPrice(engine::Text& text, EPlayerResType type, int32_t price) {
  const bool has = Player().EnoughRes(type, price);
  text.text = engine::NumberText(price, "N0");
  text.colour = has ? engine::Colour{1, 1, 1, 1} : engine::Colour{1, 0.42f, 0.42f, 1};
  return has;
}

}  // namespace VelGame::CardParts
