/*
 * Feeds made-up popups, resource updates and scroll draws to the real interface. Two of the trials
 * are routines of GamePlayScene and PanelGamePlayMoneyInfo; the others hang on the buttons of
 * GamePlayUIView, which fill the draw dialog before they open it.
 */
#include "client/devtools/play_scene_trials.h"

#include "client/board/hud/panel_game_play_money_info.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scrolls/draw_results.h"
#include "client/ui/ui_popup_windows.h"
#include "client/ui/ui_system.h"

namespace VelGame {

engine::Routine GamePlayScene::TestPopWin() {
  using enum UIPopupItem::UIPopupEnum;
  static constexpr std::pair<float, UIPopupItem::UIPopupEnum> series[] = {
      {1.1f, Email}, {1.5f, Email}, {1.1f, Achievement}, {5.1f, Email}, {1.5f, Email}, {1.1f, Achievement}};
  // Each wait precedes its own popup and adds to those before, so they come about 1.1, 2.6, 3.7,
  // 8.8, 10.3 and 11.4 seconds after the start.
  for (const auto& [wait, kind] : series) {
    co_await engine::Seconds(wait);
    UISystem::Instance().uiPopupWindows->AddPopupWindows(kind, 0);
  }
}

engine::Routine PanelGamePlayMoneyInfo::Test() {
  using enum EPlayerResType;
  static constexpr std::pair<EPlayerResType, int32_t> round[] = {{Exp, 1}, {Gem, 1}, {Exp, 0}, {Gold, 0}};
  // Never ends by itself. One round has four updates, five seconds apart, and so takes 20 seconds.
  for (;;)
    for (const auto& [resource, slot] : round) {
      co_await engine::Seconds(5);
      UpdateResType(resource, slot);
    }
}

void GamePlayUIView::OnStarted() {
  if (TestGetScrollBtn) TestGetScrollBtn->clicked.Add(this, &GamePlayUIView::TestGetScrollEvent);
  if (TestGetScrollBtnLit) TestGetScrollBtnLit->clicked.Add(this, &GamePlayUIView::TestGetScrollEvent2);
}

void GamePlayUIView::TestGetScrollEvent() {
  constexpr int32_t mergeScroll = 43;
  std::vector<Msg::ItemEntity> scrolls(10);
  // Each scroll carries one dragon's id as its parameter, from 21 in the first to 30 in the tenth.
  for (int32_t dragon = 21; auto& scroll : scrolls) {
    scroll.set_id(mergeScroll);
    scroll.set_num(1);
    scroll.add_paramint(dragon++);
  }
  GetDlg<DlgGetOneScroll>()->SetShowNoGetDragonList(scrolls, scrolls);
  OpenDlg<DlgGetOneScroll>();
}

void GamePlayUIView::TestGetScrollEvent2() {
  const auto result = GetDlg<DlgGetOneScroll>();
  result->SetShowOneTime();
  result->InitView(6, 3);
  OpenDlg<DlgGetOneScroll>();
}

FIELDS(GamePlayUIView, TestGetScrollBtn, TestGetScrollBtnLit)

}  // namespace VelGame
