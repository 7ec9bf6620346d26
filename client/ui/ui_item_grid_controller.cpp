/*
 * Fills an item cell from a MemItem and keeps it in step with that item. InitData() sets the
 * common parts, subscribes to the item and clears the marks; InitItemType() then sets what the
 * item's type asks for and ends with InitShowInfo(), whose visibility settings have the last word.
 * Later events rerun the type step or destroy the cell.
 */
#include "client/ui/ui_item_grid_controller.h"

#include "client/core/common_utils.h"
#include "client/core/lang_system.h"
#include "client/ui/dlg_note.h"
#include "client/ui/ui_system.h"
#include "client/ui/widgets.h"

namespace VelGame {

void UIItemGridController::InitData(engine::Ref<MemItem> memData) {
  if (!memData || !memData->stData) return;
  const MemItem& item = *memData;
  itemID = item.id;
  if (lightObject) lightObject->Hide();
  imageIco->sprite = item.stData->icon();
  if (textNum) textNum->text = "x" + CommonUtils::SplitStringWithComma(int64_t(item.num));
  strName = TableText(item.stData->item_name());
  strInfo = item.stData->text_info();
  if (textName) textName->text = strName;
  memData->AddListener(this, &UIItemGridController::OnGameEvent);
  // Marks are cleared before the type step because most branches there only turn on what they
  // need; a cell filled a second time would otherwise keep those of its former item.
  for (auto& shine : uiShinys) shine->SetEnabled(false);
  SetShown(imageTime, false);
  SetShown(imageShard, false);
  InitItemType(item);
  // Comes after InitItemType(), which may replace strName with a name that contains the dragon's.
  if (const auto details = object().Find<ShowDlgDetailsController>()) {
    details->strTitle = strName;
    details->strInfo = strInfo;
  }
}

// 0 for an empty list, so a missing parameter fails a test such as "> 2" instead of reading past
// the end.
static int32_t FirstOf(const auto& list) { return list.size() > 0 ? int32_t(list[0]) : 0; }

void UIItemGridController::InitItemType(const MemItem& item) {
  const auto& param = item.stData->exec_param();
  const auto type = Msg::EItemType(item.stData->item_type());
  switch (type) {
    case Msg::SupDragonMap:
    case Msg::LitDragonMap:
      ShowAsDragon(FirstOf(param));
      break;
    case Msg::DynamicDS: {
      // The dragon comes from the item's own paramInt, not from the parameters of its table record
      // as in the map cases above.
      const int32_t dragon = FirstOf(item.paramInt);
      ShowAsDragon(dragon);
      SetShown(imageShard, true);
      if (const auto record = CfgMgr::FindRecord<Config::dragon_map>(dragon)) {
        // The item's name is a pattern here, into which the dragon's translated name is put.
        strName = TableFormat(item.stData->item_name(), TableText(record->name()));
        if (textName) textName->text = strName;
        if (lightObject) lightObject->SetActive(record->quality() > 2);
      }
      break;
    }
    case Msg::DragonQualityShard:
      SetShown(imageBg, false);
      Glow(FirstOf(param) > 2);
      break;
    case Msg::TimeExchangeRes:
      SetShown(imageBg, false);
      SetShown(imageTime, true);
      // The icon is that of another item. With parameters {5, 60} the cell shows the icon of item
      // 5, and 60 goes into the time text.
      if (const auto other = CfgMgr::FindRecord<Config::item>(FirstOf(param)))
        imageIco->sprite = other->icon();
      if (textTime && param.size() > 1) textTime->text = TableFormat("TEXT_HANG_UP_RES_TIME", param[1]);
      break;
    case Msg::Gold:
    case Msg::Gem:
    case Msg::Egg:
    case Msg::DragonLvExp:
    case Msg::DragonBreakStone:
    case Msg::GraduateCoin:
    case Msg::GachaMergeScroll:
    case Msg::SupDragonMergeScroll:
    case Msg::RandomMergeDragonScroll:
    case Msg::ACScrollNum:
    case Msg::SeniorACScrollNum:
      SetShown(imageBg, false);
      break;
    default:
      break;
  }
  // Has to stay last: it overrides the background that the switch has just shown or hidden.
  InitShowInfo(item);
}
void UIItemGridController::ShowAsDragon(int32_t dragonID) {
  // For an unknown id the plain item icon set by InitData() stays.
  if (!CfgMgr::FindRecord<Config::dragon_map>(dragonID)) return;  // one that this version doesn't know
  SetShown(imageBg, true);
  if (imageBg) imageBg->sprite = UISystem::Instance().GetDragonQualityBG(dragonID);
  imageIco->sprite = UISystem::GetDragonSHead(dragonID);
}
void UIItemGridController::Glow(bool on) {
  for (auto& shine : uiShinys) shine->SetEnabled(on);
  if (lightObject) lightObject->SetActive(on);
}

const UIItemGridController::GridShowInfo* UIItemGridController::GetShowInfo(int32_t itemType) const {
  for (auto& info : showInfos)
    if (int32_t(info.itemType) == itemType) return &info;
  return nullptr;
}
void UIItemGridController::InitShowInfo(const MemItem& item) {
  const GridShowInfo* own = GetShowInfo(item.stData->item_type());
  // Without an entry and without the global setting, the parts stay as the type step left them.
  if (!own && !isUseGlobalShow) return;
  const GridShowInfo& info = own ? *own : globalShow;
  SetShown(imageBg, info.isShowBg);
  SetShown(textName, info.isShowName);
  SetShown(textNum, info.isShowNum);
}

void UIItemGridController::ShowTween(float delayTime) {
  object().SetScale({0.8f, 0.8f, 1});
  // Hidden during the delay, then shown at 0.8 of its size and sprung to 1.
  object().Hide();
  engine::Sequence(this)
      .Interval(delayTime)
      .Call([this] { object().Show(); })
      .Append(engine::ScaleTo(object(), 1, 0.5f).With(engine::Ease::outElastic));
}

void UIItemGridController::OnGameEvent(EEventType type, const GEventArg& arg) {
  if (type == EEventType::ItemDelete) return engine::Destroy(object());
  const auto* item = arg.Get<engine::Ref<MemItem>>(0);
  // Events other than a changed count, or without an item, are ignored.
  if (type != EEventType::ItemCostNum || !item || !*item) return;
  if (textNum) textNum->text = "x" + std::to_string((*item)->num);
  InitItemType(**item);
}

FIELDS(UIItemGridController::GridShowInfo, itemType, isShowBg, isShowNum, isShowName)
FIELDS(UIItemGridController, imageIco, imageBg, imageTime, imageShard, textNum, textName, textTime,
       lightObject, uiShinys, showInfos, isUseGlobalShow, globalShow)

}  // namespace VelGame
