/*
 * Pairs little dragons of equal step in the play scene on a timer, flies a copy of one onto the
 * other and then asks the scene's data to merge them. The foreverDead flag holds a pair between
 * choice and merge: it is set as the flight starts and taken back when the merge is refused.
 * Whether the player holds counted merges decides the pause, the highest step and the kind of
 * merge. The rest draws how much of that count is used up and offers more of it for gems or an
 * advert.
 */
#include "client/board/drawer/ui_auto_merge_controller.h"

#include "client/board/drawer/ui_merge_view.h"
#include "client/board/scene/dragon_map_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/core/common_utils.h"
#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/data/mem_game_define.h"
#include "client/shop/ad_mediator.h"
#include "client/ui/panel_dialog_controller.h"
#include "client/ui/ui_system.h"
#include "engine/scene/display.h"

namespace VelGame {

using engine::Vec3;
using Dragon = UIAutoMergeController::Dragon;

// The whole count, not what is left of it: the used part is a separate number, which the bar and
// the text take off themselves.
static int64_t CountTotal() { return Player().GetRes(EPlayerResType::AutoMergeLimitCount); }

// --- merging ---

void UIAutoMergeController::OnCreated() { autoCount_ = object().Find<UIAutoMergeCount>(); }
// Until this has run, enabling the object starts no loop. While the function is locked the object
// is switched off, and BeginMerge then starts nothing either.
void UIAutoMergeController::OnStarted() {
  isInit_ = true;
  object().SetActive(DataSystem::Instance().IsUnlockFunc(Msg::EUFGuideAutoMerge));
}
void UIAutoMergeController::OnEnabled() {
  if (isInit_) BeginMerge();  // the first time the scene begins it, once its dialogs are closed
}

// Can be called again at any time: the old loop is stopped first, so two of them never pick pairs
// side by side.
void UIAutoMergeController::BeginMerge() {
  StopMerge();
  if (object().IsActive()) co_autoMerge_ = Start(IE_AutoMerge());
}
void UIAutoMergeController::StopMerge() { co_autoMerge_.Stop(); }

// Tries a pair at once, then after each pause. Both pauses are read when the loop begins, but
// which one applies is asked anew each round, so a change of the count sets the pace from the next
// wait on. The wait doesn't depend on the flight, so a second pair may leave while the first is
// still on its way.
engine::Routine UIAutoMergeController::IE_AutoMerge() {
  const auto& define = *GameCfg::memDefine;
  const float pause = define.GetAutoMergeGCD(), countedPause = define.GetAutoMergeADCD();
  while (true) {
    MergeOnePair();
    co_await engine::Seconds(CountTotal() > 0 ? countedPause : pause);
  }
}

// Starts one pair at most: the first in list order whose steps are equal.
void UIAutoMergeController::MergeOnePair() {
  const bool isCounted = CountTotal() > 0;
  constexpr int32_t schoolItem = 1, top = 9;
  // The cap itself is excluded below. With a school value of 5 a pair of step 4 goes and a pair of
  // step 5 stays; with counted merges the cap is 9, so step 8 is the last to go.
  const int32_t cap = isCounted ? top : std::min(top, int32_t(Player().GetGraduateSchoolData(schoolItem)));
  const auto scene = GamePlayScene::Instance;
  // Leaves out the dragon under the player's finger and, by foreverDead, those already in flight.
  const auto isFree = [&](Dragon dragon) {
    return dragon && dragon->IsLitDragon() && !dragon->toDel && !dragon->foreverDead &&
           !(dragon == scene->Dragon->CurrTouchDragonData);
  };
  const auto& all = scene->memData->playerLitDragonList;
  for (auto& first : all) {
    if (!isFree(first) || first->stData->step() >= cap) continue;
    // The second needs no check against the cap, since its step equals the first one's.
    for (auto& second : all) {
      if (second == first || !isFree(second) || second->stData->step() != first->stData->step()) continue;
      return DragonMergeFlyTween(first, second, isCounted ? Msg::EMDTLimitCount : Msg::EMDTAuto);
    }
  }
}

// A copy of the first one flies onto a copy of the second. The two themselves are hidden meanwhile.
void UIAutoMergeController::DragonMergeFlyTween(Dragon data1, Dragon data2, Msg::EMergeDragonType mergeType) {
  const auto dragons = GamePlayScene::Instance->Dragon;
  const auto map1 = dragons->GetDragonMap(data1), map2 = dragons->GetDragonMap(data2);
  // Leaves before any flag is set, so a pair without its objects stays as it was and can be chosen
  // later.
  if (!map1 || !map2) return;
  const auto copy1 = engine::Clone(map1, *map1->object().Parent());
  const auto copy2 = engine::Clone(map2, *map2->object().Parent());
  // From here on neither can be picked again until IE_FinishFlight has merged or released them.
  for (auto& dragon : {data1, data2}) {
    dragon->foreverDead = true;
    dragons->GetDragonMap(dragon)->object().Hide();
    dragons->GetDragonUI(dragon)->object().Hide();
  }
  const Vec3 from = map1->object().WorldPosition(), to = map2->object().WorldPosition();
  // Makes the time grow with the distance. On a display 1080 wide half is 540, so a distance of
  // 2.7 with autoMergeFlyTime at 1 takes 270 / 540 = 0.5 seconds.
  const float halfScreen = std::floor(engine::Display::size.x / 2);
  const float seconds = glm::distance(from, to) * 100 * autoMergeFlyTime / halfScreen;
  MoveWorldTo(copy1->object(), to, seconds).With(engine::Ease::inBack);
  // The copies last exactly as long as the flight, the same time that IE_FinishFlight waits before
  // it merges.
  for (auto& copy : {copy1, copy2}) engine::Destroy(copy->object(), seconds);
  dragons->Start(IE_FinishFlight(autoCount_, data1, data2, mergeType, seconds));  // also when this one stops
}

// Static, with all it needs handed in, because it runs on the scene's dragon controller and may
// outlast the one that started it.
engine::Routine UIAutoMergeController::IE_FinishFlight(engine::Ref<UIAutoMergeCount> count, Dragon data1,
                                                       Dragon data2, Msg::EMergeDragonType mergeType,
                                                       float seconds) {
  co_await engine::Seconds(seconds);
  const auto scene = GamePlayScene::Instance;
  // The merge is asked for only now, after the flight, so either dragon may have gone or changed
  // meanwhile and the answer has to be checked.
  if (data1 && data2 && scene->memData->MergeDragonEvent(data1, data2, mergeType)) {
    if (mergeType == Msg::EMDTLimitCount && count) count->ShowCostTween();
    co_return;
  }
  for (auto& left : {data1, data2}) {  // one of the two has gone elsewhere
    // One that is marked for deletion stays hidden; the other gets its flag and both its objects
    // back, so it can be picked again.
    if (!left || left->toDel) continue;
    left->foreverDead = false;
    if (const auto map = scene->Dragon->GetDragonMap(left)) map->object().Show();
    if (const auto overlay = scene->Dragon->GetDragonUI(left)) overlay->object().Show();
  }
}

// --- the count ---

void UIAutoMergeCount::OnStarted() {
  InitBar();
  // Only a player who holds a count at the start gets the tip later, when ShowTween fades this
  // out.
  isTipsDlg_ = CountTotal() >= 1;
  if (imageIcon) OnTap(imageIcon, this, &UIAutoMergeCount::OnCount);
  if (imageIconNormal) OnTap(imageIconNormal, this, &UIAutoMergeCount::OnNoCount);
  if (imageAd) OnTap(imageAd, this, &UIAutoMergeCount::OnAd);
}
// UIMergeView calls this at each switch of its auto merge. A picture list too short for the state
// leaves the old picture standing.
void UIAutoMergeCount::InitBar() {
  const size_t state = UIMergeView::autoMergeState ? 1 : 0;
  if (state < sprBar.size()) imageBar->sprite = sprBar[state];
  if (state < sprIcon.size()) imageIcon->sprite = sprIcon[state];
}
void UIAutoMergeCount::OnLateFrame() {
  // The bar shows what is left: 3 used of 10 fills 0.7. Taking the smaller of the two keeps it at
  // 0 when more is used than held, and a total of 0 is never divided by.
  const int64_t total = CountTotal(), used = Player().extInfo.hasautomergelimitcount();
  imageBar->fill = total > 0 ? 1 - float(std::min(total, used)) / float(total) : 0;
  imageIcon->object().SetActive(total > 0);
  imageIconNormal->object().SetActive(total <= 0);
}
void UIAutoMergeCount::ShowTween(bool isShow) {
  const engine::Ref<engine::CanvasGroup> group = object().Need<engine::CanvasGroup>();
  // Already there, so no new fade starts, and no tip is shown either.
  if (const float alpha = group->alpha; isShow ? alpha >= 0.99f : alpha <= 0.01f) return;
  showTween_.Kill();
  showTween_ = engine::Fade(group, isShow ? 1 : 0, 1);
  // The tip comes as the fade begins, and the exchange clears the flag so that it comes once.
  if (!isShow && dlgTips && std::exchange(isTipsDlg_, false)) dlgTips->Show();
}
void UIAutoMergeCount::ShowCostTween() {
  // A shake still under way is left to finish rather than joined by a second one.
  if (shake_ || !UIMergeView::autoMergeState) return;
  shake_ = engine::ShakePosition(imageIcon->object(), 1, Vec3(5));
}

void UIAutoMergeCount::OnCount() {
  const int64_t left = CountTotal() - Player().extInfo.hasautomergelimitcount();
  if (CountTotal() >= 1) UISystem::Instance().ShowGreenText(TableFormat("TEXT_TITLE_AUTO_MERGE_NUM", left));
}
void UIAutoMergeCount::OnNoCount() { OpenDlg<DlgAddAutoMerge>(); }
// The merges are added in the callback. Its argument 0 stands for the advert, where OnGem passes
// 1.
static void AddMergesForAdvert() {
  AdMediator::AfterAdvert([] { DataSystem::Instance().AddFullAutoMergeNum(0); });
}
void UIAutoMergeCount::OnAd() { AddMergesForAdvert(); }

// --- the dialog ---

void DlgAddAutoMerge::OnCreated() {
  OnTap(btnGem, this, &DlgAddAutoMerge::OnGem);
  OnTap(btnFree, this, &DlgAddAutoMerge::OnFree);
}
// Filled at each opening, because the eggs held may have changed since the last one.
void DlgAddAutoMerge::OnEnabled() {
  const auto& define = *GameCfg::memDefine;
  const int64_t eggs = Player().GetRes(EPlayerResType::NowEgg);
  textNowNum->text = TableFormat("TEXT_ADD_AUTO_MERGE_CHANGE_NUM", 0);
  textAddNum->text = TableFormat("TEXT_ADD_AUTO_MERGE_CHANGE_NUM", define.GetAddAutoMergeCount());
  textGem->text = CommonUtils::SplitStringWithComma(int64_t(define.GetAddAutoMergeGem()));
  textNowEgg->text = CommonUtils::SplitStringWithComma(eggs);
  textAddegg->text = CommonUtils::SplitStringWithComma(eggs + define.GetAddAutoMergeEgg());
}
void DlgAddAutoMerge::OnGem() {
  // With too few gems the dialog stays open below the alert.
  if (!Player().EnoughRes(EPlayerResType::Gem, GameCfg::memDefine->GetAddAutoMergeGem()))
    return UISystem::Instance().ShowAlertTableText("TEXT_MERGESCROLL_NUM_ERR");
  DataSystem::Instance().AddFullAutoMergeNum(1);
  object().Hide();
}
void DlgAddAutoMerge::OnFree() {
  AddMergesForAdvert();
  object().Hide();
}

FIELDS(UIAutoMergeController, autoMergeFlyTime)
FIELDS(UIAutoMergeCount, sprBar, sprIcon, imageBar, imageIcon, imageIconNormal, imageAd, dlgTips)
FIELDS(DlgAddAutoMerge, btnGem, btnFree, textNowNum, textAddNum, textGem, textNowEgg, textAddegg)

}  // namespace VelGame
