/*
 * Shows amounts of the player's resources in slots that slide in. Show and UpdateResType choose a
 * slot's resource and remember it in showResType_, by which OnPlayerEvent finds the texts to
 * renew. OnStarted has to run first, as it prepares one paused slide for each slot.
 * MoneyBarInFront moves the bar between its two parents as dialogs open and close.
 */
#include "client/board/hud/panel_game_play_money_info.h"

#include "client/board/scene/game_play_scene.h"
#include "client/core/common_utils.h"
#include "client/data/data_system.h"
#include "client/ui/ui_system.h"

namespace VelGame {

void PanelGamePlayMoneyInfo::OnStarted() {
  // Count stands for no resource yet. Until this line the list is empty, which is how
  // UpdateResType notices a call that comes too early.
  showResType_.assign(items.size(), EPlayerResType::Count);
  for (size_t i = 0; i < items.size(); ++i) {
    const auto item = items[i];
    const engine::Vec2 place = item->rect()->Anchored();
    const engine::Vec2 outside{place.x + item->rect()->Width(), place.y};
    engine::Sequence slide(item);
    // Later slots wait longer: slot 0 starts after 0.125 seconds, slot 1 after 0.25.
    slide.Interval(float(i + 1) * 0.125f)
        .Call([item, outside] { item->rect()->SetAnchored(outside); })
        .Append(engine::MoveAnchoredTo(item, {-33.5f, place.y}, 0.25f));
    // Kept paused for reuse; UpdateResType restarts it each time.
    slide.Pause();
    showSeqs_.push_back(slide);
  }
  Player().AddListener(this, &PanelGamePlayMoneyInfo::OnPlayerEvent);
  ShowGoldGem();
}

void PanelGamePlayMoneyInfo::ShowGoldGem() { Show(EPlayerResType::Gold, EPlayerResType::Gem); }
void PanelGamePlayMoneyInfo::ShowGold() { Show(EPlayerResType::Gold); }
void PanelGamePlayMoneyInfo::ShowGraduateCoin() { Show(EPlayerResType::GraduateCoin); }
void PanelGamePlayMoneyInfo::ShowMergeScrollGem() {
  Show(EPlayerResType::GachaMergeScroll, EPlayerResType::Gem);
}
void PanelGamePlayMoneyInfo::ShowGoldExp() { Show(EPlayerResType::Gold, EPlayerResType::DragonLvExp); }
void PanelGamePlayMoneyInfo::ShowExpBreakStone() {
  Show(EPlayerResType::DragonLvExp, EPlayerResType::DragonBreakStone);
}
void PanelGamePlayMoneyInfo::Show(EPlayerResType first, EPlayerResType second) {
  UpdateResType(first, 0);
  if (second != EPlayerResType::Count)
    UpdateResType(second, 1);
  else if (items.size() > 1)
    items[1]->Hide();
}

void PanelGamePlayMoneyInfo::UpdateResType(EPlayerResType resType, int32_t index) {
  const size_t slot = size_t(index);
  // A negative index becomes a huge size_t and is turned away here as well.
  if (slot >= showResType_.size()) return;  // not started yet, or no such slot
  items[slot]->Show();
  showResType_[slot] = resType;
  textNums[slot]->text = CommonUtils::AbbreviateNumber1(Player().GetRes(resType));
  imageIcons[slot]->sprite = UISystem::GetPlayerResIcon(resType);
  showSeqs_[slot].Restart();
}

void PanelGamePlayMoneyInfo::SetInedx0Num(int32_t num) {
  // Leaves showResType_ alone, so the next change of that slot's resource replaces this number.
  // There must be a first slot.
  textNums[0]->text = CommonUtils::SplitStringWithComma(int64_t(num));
}

void PanelGamePlayMoneyInfo::OnPlayerEvent(EEventType type, const GEventArg& arg) {
  const auto* changed = arg.Get<EPlayerResType>(0);
  if (type != EEventType::UpdatePlayerRes || !changed) return;
  // Goes through all slots, since two may show the same resource.
  for (size_t i = 0; i < showResType_.size(); ++i)
    if (showResType_[i] == *changed)
      textNums[i]->text = CommonUtils::SplitStringWithComma(Player().GetRes(*changed));
}

engine::Ref<PanelGamePlayMoneyInfo> MoneyBar() {
  return GamePlayScene::Instance ? GamePlayScene::Instance->uiMoneyInfo : nullptr;
}

void MoneyBarInFront::Raise(int32_t by) {
  const auto bar = MoneyBar();
  if (!bar || !bar->front) return;
  (inFront ? bar->raisedCount : bar->coveredCount) += by;
  // One covering dialog outweighs any number of raising ones. Raised 1 and covered 0 puts the bar
  // in front; a covering dialog on top makes it 1 and 1 and sends it home, until that one closes.
  // inFront must not change while its dialog is open, or the closing would lower the wrong
  // counter.
  bar->object().SetParent(bar->raisedCount > 0 && bar->coveredCount == 0 ? bar->front : bar->home);
}

FIELDS(PanelGamePlayMoneyInfo, imageIcons, textNums, items, home, front)
FIELDS(MoneyBarInFront, inFront)

}  // namespace VelGame
