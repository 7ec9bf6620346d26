#include "client/team/dlg_graduate_school.h"

#include "client/board/drawer/ui_merge_view.h"
#include "client/board/hud/panel_game_play_money_info.h"
#include "client/board/scene/game_play_scene.h"
#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/data/graduate_school.h"
#include "client/net/requests.h"
#include "client/team/card_parts.h"

namespace VelGame {

// --- a row ---

bool GraduateSchoolItem::CanUpdate(int32_t id, int32_t level, bool locked) {
  const auto price = GraduateSchool::NextPrice(id, level);
  return !locked && price && GraduateSchool::Record(id)->hide() == 0 &&
         Player().EnoughRes(EPlayerResType::GraduateCoin, *price);
}

void GraduateSchoolItem::OnStarted() {
  OnTap(upgradeBtn, this, &GraduateSchoolItem::ClickListener);
  lockImgTouch->onPointerDown.Add(this, [this] {
    isLockHeld_ = true;
    ShowPopInfo();
  });
  lockImgTouch->onPointerUp.Add(this, [this] { isLockHeld_ = false; });
}

void GraduateSchoolItem::InitView(engine::Ref<DlgGraduateSchool> school, int32_t id, int32_t level,
                                  bool locked) {
  graduateSchool_ = school;
  graduateItemId = id;
  currLv = level;
  isLock = locked;
  progressController->SetLevel(level);
  titleText->text = TableText(GraduateSchool::Record(id)->text());
  if (size_t(id) < icons.size()) imageIcon->sprite = icons[size_t(id)];
  SetChangeView();
  SetLockView();
  UpdateCoinAndLockInfo();
}

void GraduateSchoolItem::UpdateView(int32_t level) {
  currLv = level;
  progressController->SetLevel(level);
  progressController->InitProgress(1);
  progressController->SetProgress(0);
  SetChangeView();
}

void GraduateSchoolItem::SetChangeView() {
  const bool isPercent = GraduateSchool::Record(graduateItemId)->quantitytype() == 2;
  const auto valueAt = [&](int32_t level) {
    const float value = Player().GetGraduateSchoolData(graduateItemId, level);
    return isPercent ? engine::Format("{0}%", value * 100) : engine::Format("{0}", value);
  };
  const auto price = GraduateSchool::NextPrice(graduateItemId, currLv);
  progressController->MaxLevel(!price);
  upgradeView->SetActive(price.has_value());
  maxLevelView->SetActive(!price);
  levelText->text = price ? valueAt(currLv) + "  -->  " + valueAt(currLv + 1) : valueAt(currLv);
  costCoin = price.value_or(0);
  ShowPrice();
}

void GraduateSchoolItem::ShowPrice() {
  const bool canPay = CardParts::ShowPrice(*coinText, EPlayerResType::GraduateCoin, costCoin);
  SetGrey(upgradeBtn, !isLock && !canPay);
}

void GraduateSchoolItem::SetLockView() {
  coinView->SetActive(!isLock);
  lockImg->SetActive(isLock);
  upgradeBtn->colour = isLock ? engine::Colour{0.78f, 0.78f, 0.78f, 0.5f} : engine::Colour{1, 1, 1, 1};
}

void GraduateSchoolItem::UpdateCoinAndLockInfo() {
  ShowPrice();
  if (!isLock) return;
  const int32_t remaining =
      GraduateSchool::Record(graduateItemId)->unlockcondition() - graduateSchool_->updateCount;
  if (remaining > 0) {
    popWindowTxt->text = TableFormat("TEXT_REQUIRE_SCHEDULE_LEVEL", remaining);
    return;
  }
  Msg::GraduateLock unlock;
  unlock.set_id(graduateItemId);
  Request(unlock, [](auto&, auto& request) {
    Player().graduateSchoolData[int32_t(request.id())].set_lock(false);
    LockGraduateItem(int32_t(request.id()));
  }).Then(this, [this](auto reply) {
    if (!reply) return;
    isLock = false;
    SetLockView();
    ShowPrice();
  });
}

void GraduateSchoolItem::ClickListener() {
  if (isLock) return ShowPopInfo();
  if (!Player().EnoughRes(EPlayerResType::GraduateCoin, costCoin))
    return SceneHooks::ShowAlert("TEXT_GRADUATECOIN_NUM_ERR");
  ShowUpdateEffect();
  Msg::LevelUpGraduate buy;
  buy.set_id(graduateItemId);
  buy.set_costgold(costCoin);
  buy.set_newlevel(currLv + 1);
  Request(buy, [](auto&, auto& request) {
    // The level first: who hears of the coins asks what else they could buy.
    Player().graduateSchoolData[int32_t(request.id())].set_level(request.newlevel());
    Player().CostRes(EPlayerResType::GraduateCoin, request.costgold());
    UpdatePlayerRes(int32_t(request.id()), request.newlevel());
  }).Then(this, [this, level = buy.newlevel()](auto reply) {
    if (!reply) return;
    ++graduateSchool_->updateCount;
    UpdateView(level);
    graduateSchool_->UpdateItemsLockInfo();
  });
}

void GraduateSchoolItem::UpdatePlayerRes(int32_t id, int32_t newLevel) {
  GraduateSchool::AddGain(id, newLevel);
  LockGraduateItem(id);
}
void GraduateSchoolItem::LockGraduateItem(int32_t id) {
  const auto scene = GamePlayScene::Instance;
  if (EGraduateSchoolType(id) == EGraduateSchoolType::AutoHatchEgg && scene && scene->uiMergeView)
    scene->uiMergeView->UpdateAutoHatchEggCD();
}

void GraduateSchoolItem::ShowUpdateEffect() {
  const engine::Ref<engine::Graphic> flash = uiBlinkImg;
  seq_.Kill();
  flash->object().Show();
  seq_ = engine::Sequence(this);
  seq_.Append(engine::Fade(flash, 1, 0.2f)).Append(engine::Fade(flash, 0, 0.2f)).Call([flash] {
    flash->object().Hide();
  });
}

void GraduateSchoolItem::ShowPopInfo() {
  ieShowPopInfo_.Stop();
  ieShowPopInfo_ = Start(IE_AutoShowPopInfo());
}
engine::Routine GraduateSchoolItem::IE_AutoShowPopInfo() {
  lockPopWindow->Show();
  co_await engine::Seconds(1);
  co_await engine::Until([this] { return !isLockHeld_; });
  lockPopWindow->Hide();
}

// --- the dialog ---

bool DlgGraduateSchool::IfItemCanUpdate() {
  return std::ranges::any_of(Player().graduateSchoolData, [](auto& item) {
    return GraduateSchoolItem::CanUpdate(item.first, item.second.level(), item.second.lock());
  });
}

void DlgGraduateSchool::InitView() {
  std::multimap<int32_t, int32_t> shown;  // items by their place in the list
  updateCount = 0;
  for (const auto& [id, state] : Player().graduateSchoolData)
    if (const auto record = GraduateSchool::Record(id); record && record->hide() != 1) {
      shown.emplace(record->uiindex(), id);
      updateCount += state.level();
    }
  itemDic.clear();
  FillRows<GraduateSchoolItem>(content, graduateSchoolItem, shown, [this](auto& row, auto& entry) {
    const auto& state = Player().graduateSchoolData.at(entry.second);
    row.InitView(this, entry.second, state.level(), state.lock());
    itemDic[entry.second] = &row;
  });
  if (const auto scene = GamePlayScene::Instance) scene->uiMoneyInfo->ShowGraduateCoin();
}

void DlgGraduateSchool::OnDisabled() {
  if (const auto scene = GamePlayScene::Instance) scene->uiMoneyInfo->ShowGoldGem();
}

void DlgGraduateSchool::UpdateItemsLockInfo() {
  for (auto& [id, row] : itemDic) row->UpdateCoinAndLockInfo();
}

FIELDS(GraduateSchoolItem, progressController, titleText, levelText, coinText, popWindowTxt, upgradeView,
       maxLevelView, coinView, lockImg, lockPopWindow, upgradeBtn, uiBlinkImg, imageIcon, lockImgTouch, icons)
FIELDS(DlgGraduateSchool, graduateSchoolItem, content)

}  // namespace VelGame
