/*
 * Two kinds of rows that level a dragon up for gold. The first takes steps in a LevelUpRun while
 * its button is held, shows each at once, and reports them together when the press ends, whether
 * by release, by disabling or by a new InitData. The second books each click immediately and uses
 * a LevelUpRun for its checks and price only. Both redraw from the level they have reached.
 */
#include "client/team/level_up_items.h"

#include "client/data/data_system.h"
#include "client/data/dragon_figures.h"
#include "client/team/card_parts.h"
#include "client/ui/ui_system.h"
#include "client/ui/widgets.h"

namespace VelGame {

using engine::Format;

// --- UIDlgTeamInfoItem1 ---

void UIDlgTeamInfoItem1::OnStarted() {
  const auto button = btnUpgrade->object().Find<TouchController>();
  button->onPointerDown.Add(this, &UIDlgTeamInfoItem1::PointDown);
  button->onPointerUp.Add(this, &UIDlgTeamInfoItem1::PointUp);
}
void UIDlgTeamInfoItem1::OnEnabled() {
  Player().ListenWhileEnabled(this, &UIDlgTeamInfoItem1::OnPlayerEvent);
}
void UIDlgTeamInfoItem1::OnPlayerEvent(EEventType type, const GEventArg& arg) {
  // Of these two events, a level-up reloads the row's own dragon, and does nothing before the
  // first InitData, when the id is still -1.
  if (const auto* id = arg.Get<int32_t>(0); id && type == EEventType::DragonMapBreak) InitData(*id);
  if (type == EEventType::DragonMapLevelUp && run_.dragonID != -1) InitData(run_.dragonID);
}

void UIDlgTeamInfoItem1::InitData(int32_t id) {
  // Must come before Begin, which clears the run: steps already taken in a press would be lost
  // unreported.
  DropPress();
  run_.Begin(id);
  if (!Player().dragonLvs.Has(id)) return engine::Destroy(object());
  if (!MemDragonMap::IsLitDragon(id)) return;
  textName->text = UISystem::GetDragonName(id);
  imageHead->sprite = UISystem::GetDragonSHead(id);
  imageQuality->sprite = UISystem::Instance().GetDragonQualityBG(id);
  uiLevel->SetLevel(run_.nowLevel);
  uiLevel->InitProgress(run_.Progress());
  const bool isMax = DataSystem::Instance().DragonIsMaxLv(id);
  uiLevel->MaxLevel(isMax);
  SetShown(panelMaxLevel, isMax);
  SetShown(btnUpgrade, !isMax);
  SetShown(panelGold, !isMax);
  CardParts::ShowPrice(*textGold, EPlayerResType::Gold, run_.NextGold());
  UpdateDragonPower();
}
void UIDlgTeamInfoItem1::UpdateDragonPower() {
  // Uses the level of the run, so the power rises with each step, before anything is booked.
  textBattlePower->text = engine::NumberText(DragonFigures::Of(run_.dragonID, run_.nowLevel).power, "N0");
}

void UIDlgTeamInfoItem1::PointDown() {
  // The answer of UILevelUp decides whether the repeating goes on: the first step that fails ends
  // it, though the press lasts until the finger is lifted.
  hold_.Press(*this, [this] { return UILevelUp(); });
}
void UIDlgTeamInfoItem1::PointUp() {
  // Release takes the single step of a short tap itself, so the report that follows includes it.
  if (hold_.Release()) ClickLevelUp();
}
void UIDlgTeamInfoItem1::DropPress() {
  // A press that is broken off takes no tap step, but steps made by holding have been shown
  // already and are still reported.
  if (hold_.Cancel()) ClickLevelUp();
}
bool UIDlgTeamInfoItem1::UILevelUp() {
  if (!run_.StepForGold()) return false;
  uiLevel->SetLevel(run_.nowLevel);
  uiLevel->SetProgress(run_.Progress());
  CardParts::ShowPrice(*textGold, EPlayerResType::Gold, run_.NextGold());
  UpdateDragonPower();
  return true;
}
void UIDlgTeamInfoItem1::ClickLevelUp() {
  // Report would tell the server even about an empty run, for instance when the only step was
  // refused.
  if (run_.HasSteps()) run_.Report();
}

// --- PanelTeamListItemController ---

void PanelTeamListItemController::OnStarted() {
  OnTap(btnLeveUp, this, &PanelTeamListItemController::ClickLevelUp);
}

void PanelTeamListItemController::InitID(int32_t id, int32_t level) {
  dragonID_ = id;
  InitLevelData(level);
}

void PanelTeamListItemController::InitLevelData(int32_t level) {
  const auto& rules = DataSystem::Instance();
  if (!Player().dragonLvs.Has(dragonID_)) return;
  // Figures and cost follow the level passed in; the name line and the experience are read from
  // the stored record.
  const auto figures = DragonFigures::Of(dragonID_, level);
  // The enumerators are the indices into the text lists, so the order of the calls below is free,
  // but the lists must follow the enumerations; at() throws when one is too short.
  const auto base = [this](ETeamListBaseIndex line, std::string text) {
    textBaseList.at(size_t(line))->text = text;
  };
  const auto more = [this](ETeamListMoreIndex line, std::string text) {
    textMoreList.at(size_t(line))->text = text;
  };
  using enum ETeamListBaseIndex;
  using enum ETeamListMoreIndex;
  base(NameLevel,
       Format("{0}    LV {1}", UISystem::GetDragonName(dragonID_), rules.GetDragonNowLv(dragonID_)));
  base(Exp, Format("{0}/{1}", rules.GetDragonNowExp(dragonID_), DataSystem::GetDragonMaxExp(dragonID_)));
  base(Cost, Format("{0}    {1}", "花费", rules.GetDragonLvCost(dragonID_, level)));
  base(BattleNum, Format("{0}    {1}", "战斗力", figures.power));
  more(BaseDPS, Format("{0}:{1:#0}", "基本每秒攻击力", figures.basicDPS));
  // Chances and shares are kept as fractions: 0.25 is shown as 25.00%. The critical damage is kept
  // as the part above the normal hit, so 0.5 is shown as X1.5.
  more(CritChange, Format("{0}:{1:f2}%", "致命概率", figures.criticalChance * 100));
  more(CritDamage, Format("{0}:X{1:f1}", "致命伤倍数", figures.cirticalDamage + 1));
  more(DefP, Format("{0}:{1:#0}%", "无视防御", figures.defensePenetration * 100));
  more(TypeDamage, Format("{0}:{1:#0}%", "强化属性伤害", figures.typeDamage * 100));
  more(Hp, Format("{0}:{1}", "体力", figures.HP));
  more(Def, Format("{0}:{1}", "防御力", figures.armor));
  more(Immunity, Format("{0}:{1}", "无视防御力", figures.immunity));
}

void PanelTeamListItemController::ClickLevelUp() {
  LevelUpRun run;
  run.Begin(dragonID_);
  // The checks stop at the first that fails, so the player sees one alert and not three.
  if (!run.IsOwned() || !run.IsBelow(GameCfg::MaxLitDragonLevel) || !run.CanPayGold()) return;
  const int32_t gold = run.NextGold();
  int32_t newLevel = 0;
  // Gold is taken only once the level-up has been accepted; a refusal leaves both the stock and
  // the row as they were.
  if (!DataSystem::Instance().LevelUpDragon(gold, 1, dragonID_, newLevel)) return;
  Player().CostRes(EPlayerResType::Gold, gold);  // as the server does on hearing of it
  InitLevelData(newLevel);
}

FIELDS(UIDlgTeamInfoItem1, imageHead, imageQuality, imageGold, btnUpgrade, textName, textGold,
       textBattlePower, uiLevel, panelGold, panelMaxLevel)
FIELDS(PanelTeamListItemController, textBaseList, textMoreList, btnLeveUp)

}  // namespace VelGame
