/*
 * Sends reward icons flying towards the counters of the play scene and fills the dialogs that show
 * items. RewardPlace turns an item id into a target object; FlyReward uses it for one icon,
 * DlgAwardInfo for its cells when it is disabled. InitData has to run before that, since the cells
 * kept in uiItems_ are the ones that fly. Both give up quietly when there is no play scene.
 * FlyAlong works apart from them, on paths that its caller has made.
 */
#include "client/services/award_dialogs.h"

#include "client/board/hud/panel_game_play_menu_controller.h"
#include "client/board/hud/show_loot_item_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/core/common_utils.h"
#include "client/core/game_cfg.h"
#include "client/ui/ui_system.h"

namespace VelGame {

static engine::Ref<engine::Object> RewardPlace(const GamePlayScene& scene, int32_t itemID) {
  switch (itemID) {
    case GameCfg::ItemGoldID:
      return scene.GetMainUIGold();
    case GameCfg::ItemGemID:
      return scene.GetMainUIGem();
    case GameCfg::ItemRandomMS:
      return scene.GetMainUIMS();
    case GameCfg::ItemEggID:
      return scene.flyEggPos;
    case GameCfg::ItemGraduateCoin:
    case GameCfg::ItemDragonLvExp:
    case GameCfg::ItemDragonBreakStone:
    case GameCfg::ItemDragonQualityShard1:
    case GameCfg::ItemDragonQualityShard2:
    case GameCfg::ItemDragonQualityShard3:
      return Widget(scene.panelMenu ? scene.panelMenu->btnMenu : nullptr);
    default:
      return nullptr;
  }
}
void FlyReward(int32_t itemID, engine::Ref<engine::Object> icon, int32_t copies, float delay, bool pops,
               engine::Ref<ShowUILootItemController> layer) {
  const auto scene = GamePlayScene::Instance;
  if (!scene || !scene->showUILoot) return;
  const auto place = RewardPlace(*scene, itemID);
  if (!layer) layer = scene->showUILoot;
  if (pops)
    layer->CreateObject(icon, place, copies, delay);
  else
    layer->CreateObjectWithoutScale(icon, place, copies, delay);
}

void FlyAlong(const std::vector<std::vector<engine::Vec3>>& paths, const engine::Object& picture,
              engine::Object& parent, int32_t copies, float delay) {
  // Starts lie 0.02 s apart: with 5 copies and no delay the last one sets off at 0.08 s. An empty
  // list of paths ends the loop at once, as there would be no index to draw.
  for (int32_t i = 0; i < copies && !paths.empty(); ++i) {
    // The copies are made during this call, so the caller may destroy the picture as soon as it
    // returns. They stay hidden until their turn, or they would lie in a pile at the start.
    const engine::Ref<engine::Object> copy = engine::Clone(picture, parent);
    copy->Hide();
    copy->SetWorldPosition(picture.WorldPosition());
    engine::Sequence(copy)
        .Interval(0.02f * float(i) + delay)
        .Call([copy] { copy->Show(); })
        .Append(
            engine::MovePath(copy, paths[size_t(engine::Random::Shared().Int(0, int32_t(paths.size())))], 2))
        .Append(engine::Fade(copy, 0, 0.5f))
        .Call([copy] { engine::Destroy(copy); });
  }
}

bool ShowItemIcon(engine::Ref<engine::Image> image, int32_t itemID) {
  const bool known = bool(CfgMgr::FindRecord<Config::item>(itemID));
  // An unknown item leaves the old sprite in place, unseen; a later call with a known id shows the
  // image again.
  SetShown(image, known);
  if (known) image->sprite = UISystem::GetItemIcon(itemID);
  return known;
}

// --- what was received ---

void DlgAwardInfo::InitData(const std::vector<Msg::ItemExecRet>& itemList) {
  uiItems_ = ShowItems(content, itemGrid, itemList);
}

void DlgAwardInfo::OnReward() {
  // The callback is taken out of the member before it runs, so a new one that it sets itself is
  // kept for the next press.
  if (const auto then = std::exchange(rewardBtnDelegate_, nullptr)) then();
  object().Hide();  // taking the reward is no closing: dlgClose is not raised
}
void DlgAwardInfo::OnDisabled() {
  // Emptied before the flights begin: being disabled again without a new InitData sends nothing
  // twice.
  const auto cells = std::exchange(uiItems_, {});
  const auto scene = GamePlayScene::Instance;
  if (scene && !showUI) showUI = scene->showUILoot;
  if (!scene || !showUI) return;
  for (auto& cell : cells) {
    // Graduate coins have a place in RewardPlace but are left out here, so they don't fly from
    // this dialog.
    if (!cell || cell->itemID == GameCfg::ItemGraduateCoin) continue;
    const auto place = RewardPlace(*scene, cell->itemID);
    if (!place) continue;
    cell->imageIco->rect().SetSize(engine::Vec2(60));
    showUI->CreateObject(cell->imageIco->object(), place, 5, 0);
  }
}

// --- what something holds ---

void ShowUnlessDragon(const std::vector<Msg::ItemExecRet>& results) {
  // Has to come before the look at results[0]. An id without a record doesn't count as a dragon,
  // and the dialog opens.
  if (results.empty()) return;
  const auto first = CfgMgr::FindRecord<Config::item>(results[0].staticid());
  if (first && first->item_type() == Msg::SupDragonMap) return;
  if (const auto award = OpenDlg<DlgAwardInfo>()) award->InitData(results);
}

void DlgAwardPreview::InitData(const std::vector<Msg::ItemEntity>& itemList) {
  ShowItems(content, itemGrid, itemList);
}

void DlgNewReward::AddReward(int32_t value) {
  rewardText->text = CommonUtils::SplitStringWithComma(int64_t(value));
  ShowForAWhile();
}

FIELDS(DlgAwardInfo, content, itemGrid, btnReward, showUI)
FIELDS(DlgAwardPreview, content, itemGrid)
FIELDS(DlgNewReward, rewardText)

}  // namespace VelGame
