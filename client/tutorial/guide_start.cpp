/*
 * Answers whether the scroll lesson can start, and opens the shop in the course of asking, so that
 * a later call can say yes.
 */
#include "client/tutorial/guide_start.h"

#include "client/board/scene/game_play_scene.h"
#include "client/board/scrolls/scroll_draw_panel.h"
#include "client/shop/offer_shops.h"

namespace VelGame {

bool GSActiveScroll::CanStart() const {
  const auto scene = GamePlayScene::Instance;
  if (scene->IsBoardBusy() || ClientSystem::Instance().HasWaitRes(Msg::TheDrawOneScrollResponse))
    return false;
  if (!scene->panelDlg->GetOpenDlgArr({DlgIAPShopNew::DlgName}).empty()) return false;
  // This is asked again and again until it holds, so a shop that is already open is reused.
  const auto shop = IsDlgOpen<DlgIAPShopNew>() ? GetDlg<DlgIAPShopNew>() : OpenDlg<DlgIAPShopNew>();
  return shop && shop->draws->isInitOver;
}

FIELDS(GuideStartBase, id)
FIELDS(GSActiveScroll)
FIELDS(GuideStartController, gStart, isRead)

}  // namespace VelGame
