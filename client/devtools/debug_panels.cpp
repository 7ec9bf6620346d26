/*
 * Changes the running game from panels in the play scene. One entry in the menu opens a dialog of
 * tabs; other panels restart a stage with a chosen team, set up the egg button or overwrite the
 * player's egg resources. They write directly into the objects that the game itself uses, such as
 * StageSystem, the player's data and GameCfg, so a change holds beyond the panel that made it.
 * Typed numbers go through WholeNumberIn, which throws on a bad one.
 */
#include "client/devtools/debug_panels.h"

#include <charconv>

#include "client/board/drawer/btn_egg_controller.h"
#include "client/board/hud/panel_game_play_menu_controller.h"
#include "client/board/hud/panel_game_play_top_info.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scene/panel_sup_dragon_grid_controller.h"
#include "client/core/game_cfg.h"
#include "client/data/data_system.h"
#include "client/stages/level_bar_controller.h"
#include "client/stages/stage_system.h"
#include "client/ui/ui_system.h"
#include "client/ui/widgets.h"

namespace VelGame {

// Throws for anything else, which ends the tap that asked and goes to the log.
static int32_t WholeNumberIn(const engine::InputField& input) {
  const std::string& text = input.Content();
  const char* end = text.data() + text.size();
  int32_t number = 0;
  // The reading must succeed and must use up the whole text: "-5" is taken, while "12a", "+5", "
  // 5" and an empty text are refused.
  if (const auto read = std::from_chars(text.data(), end, number); read.ec != std::errc() || read.ptr != end)
    throw std::invalid_argument(input.Name() + " needs a whole number, not '" + text + "'");
  return number;
}

// --- the way to the panels ---

void DebugMenu::InitData() {
  const auto menu = object().Find<PanelGamePlayMenuController>();
  const auto group = menu->menuObjects->FindBelow<PanelGamePlayMenuItemController>();
  // A menu without a group of items gets no entry.
  if (!group) return;
  auto& entry = engine::Clone(*item, *group->items);
  entry.Find<MenuItemController>()->uiText->text = "调试";
  OnTap(entry.Need<TouchController>().object(), this, [this, menu] {
    menu->CloseMenuAndOpenDlg("");
    dlg->Show();
  });
}

void DlgDebug::OnStarted() {
  OnTap(btn, this, [this] { object().Hide(); });
  // The index is captured by value, so each tab keeps its own number after the loop has moved on.
  for (int32_t index = 0; index < std::ssize(tabList); ++index)
    OnTap(tabList[size_t(index)], this, [this, index] { ActionIndex(index); });
}

void DlgDebug::ActionIndex(int32_t index) {
  // Tabs and pages are separate lists, so the index must fit both. The tab already shown is left
  // alone.
  if (index < 0 || index >= std::ssize(tabList) || index >= std::ssize(objList) || index == actindex) return;
  // actindex is -1 until the first tab is shown, and then there is nothing to hide.
  if (actindex >= 0) ShowSelected(actindex, false);
  ShowSelected(actindex = index, true);
}

void DlgDebug::ShowSelected(int32_t index, bool isSelected) {
  // Counted from 0, so at(1) is the second image. A tab with fewer than three images throws before
  // its page is touched.
  const auto images = tabList[size_t(index)]->FindAllBelow<engine::Image>(true);
  SetShown(images.at(1), !isSelected);
  SetShown(images.at(2), isSelected);
  SetShown(objList[size_t(index)], isSelected);
}

// --- the stage ---

void DebugChapterStage::OnBtnBegin() {
  if (!co_btnBegin_) co_btnBegin_ = Start(IE_InitData());
}

// Stops the current stage, clears its enemies, moves to the wanted stage, swaps the team and only
// then begins. The waits spread this over several frames, and co_btnBegin_ keeps a second press
// from starting it again meanwhile.
engine::Routine DebugChapterStage::IE_InitData() {
  auto& stages = StageSystem::Instance();
  const auto stage = stages.memData;
  const auto scene = GamePlayScene::Instance;
  while (stage->isEnd) co_await engine::NextFrame();
  stages.StopStage();
  stage->SendEvent(EEventType::CleanNPCWave);
  co_await engine::Seconds(1);

  // levelNum is the number as shown, so stage 1 is passed on as 0.
  stages.JumpToStageChapterEvent(std::nullopt, levelNum - 1);
  scene->levelBarController->InitMemStage(stage);
  scene->uiTopGPInfo->SetStageInfo(stage);
  constexpr int32_t cells = 6;
  // The old team has to go first, so that GetEmptyGrid finds room for the new one below.
  for (int32_t cell = 0; cell < cells; ++cell)
    if (const auto old = scene->memData->GetSupDragonGridData(cell)) scene->memData->RemoveMemDataEvent(old);

  // Walks a copy, because the routine waits inside the loop and testDragons may be edited
  // meanwhile, which could invalidate the iterators.
  for (const SupDragonData& wanted : std::vector(testDragons)) {
    const int32_t cell = scene->supDragonGrid->GetEmptyGrid();
    const auto dragon = scene->memData->CreateDebugDragonEvent(wanted.dragonID, 0, 0, cell, 1);
    // InitLevel takes a star as well, here -1, so the wanted star is set after it.
    dragon->InitLevel(wanted.level, -1, -1);
    dragon->InitStar(wanted.start);
    // Also waits after the last dragon: a team of six delays the start by 1.5 seconds.
    co_await engine::Seconds(0.25f);
  }
  stages.BeginStage();
}

// --- eggs ---

void DebugHattchEgg::Apply() {
  auto& egg = *GamePlayScene::Instance->btnEgg;
  // From here on a tap on the egg button uses these values while isEggDebug is on.
  egg.eDragonID = WholeNumberIn(*dragonID);
  egg.eDragonLevel = WholeNumberIn(*dragonLevel);
  egg.eDragonStar = WholeNumberIn(*dragonStar);
  egg.isEggDebug = debug->IsOn();
  UISystem::Instance().ShowAlertTableText("孵化龙调试信息更新");
}

void PanelDebugEggController::OnClickOK() {
  for (int32_t type = 0; type < int32_t(EInputType::Count); ++type)
    if (const auto input = inputs.at(size_t(type)); !input->Content().empty())
      SetData(type, WholeNumberIn(*input));
  constexpr int32_t topStep = 9;
  // At most 9 is taken, and the limit is stored one higher: 5 gives 6, and 12 gives 10.
  if (!inputDragonID->Content().empty())
    GameCfg::MaxDragonStep = std::min(WholeNumberIn(*inputDragonID), topStep) + 1;
  Clear();
}

void PanelDebugEggController::SetData(int32_t type, int32_t num) {
  using enum EPlayerResType;
  // Indexed by EInputType, so the rows must keep the order of that enum. Refills are typed in
  // seconds and stored in hundredths: 30 becomes 3000.
  static constexpr std::pair<EPlayerResType, int64_t> byType[] = {
      {NowEgg, 1}, {MaxEgg, 1}, {EggCD, 100}, {NowHatchEggNum, 1}, {MaxHatchEggNum, 1}, {HatchEggCD, 100}};
  if (type >= 0 && type < std::ssize(byType)) {
    const auto [resource, factor] = byType[type];
    Player().SetRes(resource, num * factor);
  }
  // Runs for a type outside the table too, which sets no resource.
  Player().ResetAllCD();
}

void PanelDebugEggController::Clear() {
  for (const auto& input : inputs) input->SetContent("");
  inputDragonID->SetContent("");
}

FIELDS(DebugMenu, item, dlg, InitData)
FIELDS(DlgDebug, tabList, objList, btn)
FIELDS(DebugChapterStage::SupDragonData, dragonID, level, start)
FIELDS(DebugChapterStage, levelNum, testDragons, OnBtnBegin)
FIELDS(DebugHattchEgg, dragonID, dragonLevel, dragonStar, debug, btn)
FIELDS(PanelDebugEggController, inputs, btnOk, inputDragonID)

}  // namespace VelGame
