/*
 * Announces newly opened functions one after another. Show looks up the entry and starts the
 * animation, Begin fills in the dialog and opens it, and End sends the icon to the menu, hides the
 * dialog and refreshes the menu's buttons. OnDisabled then takes the next function from the list
 * given to SetShowFuncs and calls Show again, until the list is used up and cleared.
 */
#include "client/services/dlg_function_unlock.h"

#include "client/board/hud/panel_game_play_menu_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/core/lang_system.h"
#include "client/core/sound_effect_controller.h"
#include "client/data/data_system.h"
#include "client/ui/ui_popup_windows.h"
#include "client/ui/ui_system.h"

namespace VelGame {

static engine::Ref<PanelGamePlayMenuController> Menu() {
  return GamePlayScene::Instance ? GamePlayScene::Instance->panelMenu : nullptr;
}

// A function's enum value is its place in dataList, except that the market shop is looked up at 12
// and the arena at 13. The entries have to be kept in that order.
int32_t DlgFunctionUnlock::GetIdx(Msg::EUnlockFuncType lockType) {
  return lockType == Msg::EUFArena ? 13 : lockType == Msg::EUFMarketShop ? 12 : int32_t(lockType);
}

void DlgFunctionUnlock::SetShowFuncs(const std::vector<Msg::EUnlockFuncType>& functions) {
  showFuncs_ = functions;
  // With three functions, the caller shows entry 0, OnDisabled shows 1 and then 2, and at 3 it
  // clears the list.
  nowShowFuncIndex_ = 1;
}
void DlgFunctionUnlock::OnDisabled() {
  if (showFuncs_.empty() || !GamePlayScene::Instance) return;
  // The index moves on before Show runs, so the next OnDisabled already finds the entry after this
  // one.
  if (size_t(nowShowFuncIndex_) < showFuncs_.size()) return Show(showFuncs_[size_t(nowShowFuncIndex_++)]);
  showFuncs_.clear();
  nowShowFuncIndex_ = -1;
}

void DlgFunctionUnlock::Show(Msg::EUnlockFuncType lockType) {
  // A negative index turns into a huge size_t and is refused here too. The button is still
  // updated, only the notice is left out.
  if (size_t(GetIdx(lockType)) >= dataList.size()) {
    engine::Log::Warning(
        engine::Format("DlgFunctionUnlock.dataList has no entry for function {0}", lockType));
    return UpdateBtn(lockType);
  }
  const engine::Ref<engine::Object> light = imgLight->object();
  light->SetScale(0.4f);
  light->SetRotation(engine::Vec3(0));
  // A sequence left from an earlier Show would go on turning the same light and call End for its
  // own function.
  seq_.Kill();
  seq_ = engine::Sequence(this);
  // Turning takes 3 seconds and growing from 0.4 to full size takes 2, side by side, so End comes
  // after 3.
  seq_.Append(engine::RotateTo(light, {0, 0, 100}, 3))
      .Join(engine::ScaleTo(light, 1, 2))
      .Call([this, lockType] { End(lockType); });
  Begin(lockType);  // at once: whatever waits for a free board would slip into a gap
}
void DlgFunctionUnlock::Begin(Msg::EUnlockFuncType lockType) {
  const UnlockData& data = dataList[size_t(GetIdx(lockType))];
  imgIco->sprite = data.spr;
  txtName->text = TableText(data.name);
  if (!IsOpen()) Common().Open();
  SoundEffectController::PlaySound("unlock");
}
void DlgFunctionUnlock::End(Msg::EUnlockFuncType lockType) {
  // The copy is taken first: hiding may bring up the next function, whose Begin changes the sprite
  // of this same icon.
  RemoveIcoToMenu(imgIco->object());
  object().Hide();  // nobody has closed it
  UpdateBtn(lockType);
}

void DlgFunctionUnlock::RemoveIcoToMenu(engine::Object& icon) {
  const auto menu = Menu();
  if (!menu || !menu->btnMenu) return;
  // The copy belongs to the menu, not to the dialog that is about to hide. It moves and shrinks
  // for 1 second, fades for half a second and then destroys itself.
  const engine::Ref<engine::Object> copy = engine::Clone(icon, menu->object());
  copy->SetWorldPosition(icon.WorldPosition());
  engine::Sequence(copy)
      .Append(engine::MoveWorldTo(copy, menu->btnMenu->object().WorldPosition(), 1))
      .Join(engine::ScaleTo(copy, 0.5f, 1))
      .Append(engine::Fade(copy, 0, 0.5f))
      .Call([copy] { engine::Destroy(copy); });
}

void DlgFunctionUnlock::UpdateBtn(Msg::EUnlockFuncType lockType) {
  const auto menu = Menu();
  if (!menu) return;
  menu->InitLockState();  // a hidden button takes no dot
  for (auto& [function, button] : {std::pair{Msg::EUFRetrun, menu->backMenuItem},
                                   {Msg::EUFDragon, menu->teamMenuItem},
                                   {Msg::EUFGraduate, menu->graduateItem},
                                   {Msg::EUFTower, menu->challengeTower},
                                   {Msg::EUFIAP, menu->drawMSMenuItem}})
    if (function == lockType && button) button->ShowCircleTag();
  // What was earned while these two were hidden is still waiting.
  menu->CheckDailyQuestUpdatePoint();
  if (Player().hasAchievementRewards && menu->addAchievementMenuItem)
    menu->addAchievementMenuItem->ShowCircleTag();
  if (const auto popups = UISystem::Instance().uiPopupWindows) {
    if (lockType == Msg::EUFAchievement) popups->AddPopupWindows(UIPopupItem::UIPopupEnum::Achievement, 1);
    if (lockType == Msg::EUFDailyQeust) popups->AddPopupWindows(UIPopupItem::UIPopupEnum::DailyTask, 2);
  }
}

FIELDS(DlgFunctionUnlock::UnlockData, spr, name)
FIELDS(DlgFunctionUnlock, imgLight, imgIco, txtName, dataList)

}  // namespace VelGame
