/*
 * Lists the tower's floors from the highest down to 1, each drawn as passed, current or higher by
 * its distance from Tower::CurrentFloor(). Whenever the dialog is enabled, Init rebuilds the list
 * in a routine and asks separately for the best three players. A row's button fills the floor's
 * info dialog and then opens it. Inside a battle scene the dialog also gets an exit, which returns
 * to the board.
 */
#include "client/arena/dlg_challenge_tower.h"

#include "client/arena/dlg_challenge_tower_info.h"
#include "client/arena/fight_result_dialogs.h"
#include "client/battle/scenes/game_battle_scene.h"
#include "client/core/game_cfg.h"
#include "client/data/tower.h"
#include "client/ui/dt_tweens.h"
#include "engine/ui/plain_text.h"

namespace VelGame {

// --- a row ---

void ChallengeTowerItem::InitData(int32_t level) {
  // Exactly one of three states holds: with 12 as the current floor, 11 is passed, 12 is current
  // and 13 is higher. btnList and bgList order these states differently, so they can't share an
  // index.
  const int32_t current = Tower::CurrentFloor();
  const bool isPassed = level < current;
  const bool isHigher = level > current;
  linkProgressStart->SetActive(level == 1);
  linkProgressCenter->SetActive(level != 1);
  (level == 1 ? linkProgressStartInside : linkProgressCenterInside)->SetActive(isPassed);

  btnList.at(0)->SetActive(level == current);
  btnList.at(1)->SetActive(isHigher);
  btnList.at(2)->SetActive(isPassed);
  levelTxtKey->colour = levelColorList.at(isPassed ? 0 : 1);
  bgImg->sprite = bgList.at(isPassed ? 1 : isHigher ? 2 : 0);
  itemsCG->alpha = isPassed ? 0.3f : 1;
  // Bound at each draw, since a reused row may have stood for another floor before.
  OnTap(goBtn, this, [this, level] { GoBtnClickListener(level); });

  ShowRewardCells(itemList, itemCountList, RewardsOfFloor(level));
  levelTxt->text = std::to_string(level);
}

void ChallengeTowerItem::GoBtnClickListener(int32_t level) {
  // The level has to be handed over here: opening the info dialog by itself only looks after the
  // player's team.
  if (const auto floor = GetDlg<DlgChallengeTowerInfo>()) floor->InitData(level);
  OpenDlg<DlgChallengeTowerInfo>();
}

// --- the list ---

// Shown first, it makes the current floor the fourth.
static int32_t FirstRowToShow() {
  // Floor n is row top - n. With a top of 100 and floor 40 current, the list starts at row 57 and
  // floor 40 is row 60. Above floor 97 the clamp keeps the start at row 0, so the current floor
  // stands higher than fourth.
  constexpr int32_t top = GameCfg::ChallengeTowerLevelMax, above = 3;
  return top - above - std::clamp(Tower::CurrentFloor(), 0, top - above);
}

void DlgChallengeTower::OnCreated() {
  turScrollList->pattern = challengeTowerItem->object();
  turScrollList->SetRow(this, &DlgChallengeTower::OnItemRender);
}
void DlgChallengeTower::OnStarted() {
  if (GameBattleScene::Instance) FightScene::MakeExit(*this, [this] { CloseDlg(); });
}
void DlgChallengeTower::CloseDlg() {
  if (GameBattleScene::Instance) GameBattleScene::Instance->ReturnToBoard();
}

void DlgChallengeTower::Init() {
  Start(InitList());
  GetTopThreePlayerInfo();
}

engine::Routine DlgChallengeTower::InitList() {
  const auto fade = turScrollList->object().Find<DTFade>();
  fade->Kill();  // unseen until it stands at the player's floor
  turScrollList->Clear();
  for (int32_t level = GameCfg::ChallengeTowerLevelMax; level >= 1; --level) turScrollList->Add(level);
  co_await engine::NextFrame();
  co_await engine::EndOfFrame();
  turScrollList->ScrollToRow(FirstRowToShow());
  fade->PlayTween();
  // Taken and reset in one step, so the extra redraw serves a single opening.
  const int64_t middle = std::exchange(forceUpdateIdx, -1);
  if (middle == -1) co_return;
  for (int64_t level = middle - 1; level <= middle + 1; ++level)
    turScrollList->Refresh(size_t(GameCfg::ChallengeTowerLevelMax - level));
}

void DlgChallengeTower::OnItemRender(engine::Object& row, int32_t level, bool isRefresh) {
  if (isRefresh) row.Find<ChallengeTowerItem>()->InitData(level);
}

void DlgChallengeTower::updateListPosition() {
  constexpr float rowPitch = 246;
  scrollviewContent->SetPosition({0, float(FirstRowToShow()) * rowPitch, 0});
  turScrollList->ScrollToRow(333);
}

// --- the best ---

void DlgChallengeTower::GetTopThreePlayerInfo() {
  Request(Msg::ChallengeTowerTopThree()).Then(this, [this](auto best) {
    // The shorter list decides, and no reply counts as none: three names with two levels fill two
    // places and leave dashes in the third.
    const int known = best ? std::min(best->namelist_size(), best->levellist_size()) : 0;
    for (int i = 0; i < int(topThreeUserName.size()); ++i) {
      topThreeUserName[size_t(i)]->text = i < known ? engine::PlainLine(best->namelist(i)) : "       ---";
      topThreeLevel.at(size_t(i))->text = i < known ? std::to_string(best->levellist(i)) : "    --";
    }
  });
}

void DlgChallengeTower::GetTopPlayerInfo() {
  Request(Msg::ChallengeTowerTop()).Then(this, [](auto best) {
    if (!best) return;
    for (const auto& one : best->list())
      engine::Log::Info(engine::Format("{0}>>>{1}>>>{2}", one.playerid(), one.name(), one.level()));
  });
}

FIELDS(ChallengeTowerItem, levelTxt, levelTxtKey, levelColorList, bgImg, bgList, btnList, goBtn, itemsCG,
       linkProgressStart, linkProgressCenter, linkProgressStartInside, linkProgressCenterInside, itemList,
       itemCountList)
FIELDS(DlgChallengeTower, topThreeUserName, topThreeLevel, scrollviewContent, challengeTowerItem,
       turScrollList)

}  // namespace VelGame
