#include "client/team/dlg_team_info.h"

#include "client/board/hud/panel_game_play_menu_controller.h"
#include "client/board/hud/panel_game_play_money_info.h"
#include "client/board/scene/game_play_scene.h"
#include "client/data/data_system.h"
#include "client/data/formations.h"
#include "client/stages/stage_system.h"
#include "client/team/aura_items.h"
#include "client/team/dlg_dragon_map_info.h"
#include "client/team/dragon_card_big.h"
#include "client/tutorial/guide_system.h"
#include "client/ui/dt_tweens.h"

namespace VelGame {

static void Shake(engine::Object& card, bool on) {
  const auto shake = card.FindBelow<DTShake>(true);
  on ? shake->PlayTween() : shake->KillTween();
}

// The stored team by slot. What stands in no unlocked slot, or is no super dragon of this game, is left out.
static std::vector<Msg::DragonPosEntity> StoredTeam(size_t mostSlots) {
  const int64_t unlocked = Player().GetRes(EPlayerResType::MaxSupDragonNum);
  std::vector<Msg::DragonPosEntity> team(size_t(std::clamp<int64_t>(unlocked, 0, int64_t(mostSlots))));
  for (int32_t slot = 0; auto& place : team) {
    place.set_id(-1);
    place.set_gridindex(slot++);
  }
  for (const auto& place : Player().extInfo.stagesupdragons())
    if (const auto id = int32_t(place.id()); size_t(place.gridindex()) < team.size() &&
                                             !MemDragonMap::IsLitDragon(id) &&
                                             CfgMgr::FindRecord<Config::dragon_map>(id))
      team[size_t(place.gridindex())] = place;
  return team;
}

void DlgTeamInfo::OnCreated() {
  OnTap(btnClose, this, &DlgTeamInfo::OnClose);
  OnTap(panelEditor, this, [this] { SwitchMode(true); });
  OnTap(panelConfirm, this, [this] { SwitchMode(false); });
  OnTap(uiAuraItem, this, [] { OpenDlg<DlgTeamBuffInfo>(); });
  for (int32_t index = 0; auto& tab : tabTouch) OnTap(tab, this, [this, at = index++] { ActionTab(at); });
  for (size_t slot = 0; slot < teamList.size(); ++slot)
    FormationSlot::Bind(
        teamList[slot], this, [this, slot] { SetSlot(slot, -1); },
        [this, slot] { ChangeTeamController(teamList[slot]); });
  turScrollList->SetRow(this, &DlgTeamInfo::OnRenderItem);
}

void DlgTeamInfo::OnEnabled() {
  Player().ListenWhileEnabled(
      this, &DlgTeamInfo::ResetTeamInfo,
      {EEventType::DragonMapLevelUp, EEventType::DragonMapBreak, EEventType::DragonAddStar});
  Init();
}
void DlgTeamInfo::OnDisabled() {
  if (const auto scene = GamePlayScene::Instance; scene && scene->object().IsActive()) {
    scene->uiMoneyInfo->ShowGoldGem();
    scene->panelMenu->CheckDragonUpdatePoint();
  }
}

void DlgTeamInfo::Init() {
  ActionTab(0);
  ShowMode(false);
  ResetTeamInfo();
}

void DlgTeamInfo::ActionTab(int32_t index) {
  actIndex = index;
  for (size_t tab = 0; tab < tabContext.size(); ++tab) {
    tabImage[tab]->SetActive(int32_t(tab) == index);
    tabContext[tab]->SetActive(int32_t(tab) == index);
  }
}

void DlgTeamInfo::ResetTeamInfo() {
  InitSupDragon();
  SetDragonPowers();
  SetAuraInfo();
}

// --- the team ---

void DlgTeamInfo::InitSupDragon() {
  nowStageSupDragon = StoredTeam(teamList.size());
  for (size_t slot = 0; slot < teamList.size(); ++slot) ShowSlot(slot, false);
  if (IsOpen() && !co_AllSupDragons_) co_AllSupDragons_ = Start(IE_InitAllSupDragons());
}

void DlgTeamInfo::ShowSlot(size_t slot, bool isEditing) {
  const auto card = teamList[slot];
  if (slot < nowStageSupDragon.size())
    FormationSlot::Show(card, nowStageSupDragon[slot].id());
  else
    card->Lock();
  const bool isLoose = isEditing && card->HasDragonData();
  card->ShowCancel(isLoose);
  Shake(card->object(), isLoose);
}

void DlgTeamInfo::SetDragonPowers() {
  int64_t power = 0;
  for (const auto& place : nowStageSupDragon)
    if (place.id() > 0) power += MemDragonMap::GetBattlePower(int32_t(place.id()));
  powerText->text = engine::NumberText(power, "N0");
}

void DlgTeamInfo::SetAuraInfo() {
  std::vector<int32_t> ids;
  for (const auto& place : nowStageSupDragon) ids.push_back(int32_t(place.id()));
  uiAuraItem->SetAuraImg(DataSystem::Instance().CampTeamBuff(CampsOf(ids)).pattern);
}

bool DlgTeamInfo::HasInNowTeam(int32_t dragonID) const {
  return std::ranges::count(nowStageSupDragon, dragonID, &Msg::DragonPosEntity::id) > 0;
}

// --- the collection ---

std::vector<DlgTeamInfo::ItemDragonData> DlgTeamInfo::SortDragons() {
  const auto& rules = DataSystem::Instance();
  auto dragons = FormationList::SortDragons();
  for (auto& dragon : dragons) dragon.star = rules.GetHasDragonMaxStar(dragon.id);
  std::ranges::sort(dragons, std::greater(), [&](auto& one) {
    return std::tuple(rules.SupDragonInTeam(one.id), one.quality, one.star, one.level, -one.id);
  });
  return dragons;
}

engine::Routine DlgTeamInfo::IE_InitAllSupDragons() {
  const auto dragons = SortDragons();
  co_await engine::NextFrame();
  emptyHint->SetActive(dragons.empty());
  turScrollList->Clear();
  for (int32_t idx = 0; const auto& dragon : dragons) turScrollList->Add(TurItemData{idx++, dragon});
  for (int32_t idx = 0; int32_t(turScrollList->Count()) < maxFillItemNum; ++idx)
    turScrollList->Add(TurItemData{idx, std::nullopt});
  co_await engine::NextFrame();
  turScrollList->ScrollToRow(0);
}

void DlgTeamInfo::OnRenderItem(engine::Object& cell, const TurItemData& item, bool isFresh) {
  if (!isFresh) return;
  auto& card = *cell.Find<UIDragonCardBig>();
  InitCardTips(card, item.data ? item.data->id : -1);
  if (item.data) {
    card.InitData(item.data->id);
    OnTap(card.panelTouch, this, [this, id = item.data->id] { OnDragonTapped(id); });
  } else {
    card.InitEmpty(true);
    card.panelTouch->RemoveAllListeners();
  }
  InitBigCardState(card, item);
}

void DlgTeamInfo::InitCardTips(UIDragonCardBig& card, int32_t dragonID) {
  const auto& rules = DataSystem::Instance();
  const bool grows = dragonID > 0 && !rules.DragonIsMaxLv(dragonID);
  const bool isAtBreak = grows && rules.DragonNeedBreak(dragonID);
  card.canAddStar->Hide();
  card.canBreak->SetActive(isAtBreak && rules.DragonCanBreak(dragonID) && rules.IsCanBreak(dragonID));
  card.canLevelUp->SetActive(grows && !isAtBreak && rules.IsCanLevel(dragonID));
}

void DlgTeamInfo::InitBigCardState(UIDragonCardBig& card, const TurItemData& item) {
  SetShown(card.imageTeamMark, item.data && HasInNowTeam(item.data->id));
  Shake(card.object(), item.data && IsConfirm());
}

void DlgTeamInfo::InitBigCardListState() {
  for (const auto& row : turScrollList->BuiltRows())
    if (const auto* item = turScrollList->Data<TurItemData>(row.index))
      InitBigCardState(*row.object->Find<UIDragonCardBig>(), *item);
}

// --- editing ---

void DlgTeamInfo::ShowMode(bool isEditing) {
  panelEditor->SetActive(!isEditing);
  panelConfirm->SetActive(isEditing);
  teamEditorBg->SetActive(isEditing);
}

void DlgTeamInfo::SwitchMode(bool isEditing) {
  ShowMode(isEditing);
  if (isEditing) {  // a dragon may have joined behind the dialog
    nowStageSupDragon = StoredTeam(teamList.size());
    SetDragonPowers();
    SetAuraInfo();
  }
  for (size_t slot = 0; slot < teamList.size(); ++slot) ShowSlot(slot, isEditing);
  if (!isEditing) SaveTeam();
  InitBigCardListState();
}

void DlgTeamInfo::OnDragonTapped(int32_t dragonID) {
  if (!IsConfirm()) {
    if (const auto details = GetDlg<DlgDragonMapInfo>()) details->SetDragonId(dragonID);
    OpenDlg<DlgDragonMapInfo>();
  } else if (!HasInNowTeam(dragonID)) {
    const auto empty = std::ranges::find(nowStageSupDragon, -1, &Msg::DragonPosEntity::id);
    SetSlot(size_t(empty - nowStageSupDragon.begin()), dragonID);
  }
}

void DlgTeamInfo::SetSlot(size_t slot, int32_t dragonID) {
  if (slot >= nowStageSupDragon.size()) return;
  nowStageSupDragon[slot].set_id(dragonID);
  ShowSlot(slot, true);
  SetDragonPowers();
  SetAuraInfo();
  InitBigCardListState();
}

bool DlgTeamInfo::ChangeTeamController(FormationSlot::Card dropped) {
  const auto swap = FormationSlot::FindSwap(teamList, dropped);
  if (!swap || std::max(swap->from, swap->to) >= nowStageSupDragon.size()) return false;
  if (const auto guide = GuideSystem::Instance().memData; isGuide && guide)
    guide->SendEvent(EEventType::GuideChangeTeam);
  auto &from = nowStageSupDragon[swap->from], &to = nowStageSupDragon[swap->to];
  const int64_t carried = from.id();
  from.set_id(to.id());
  to.set_id(carried);
  ShowSlot(swap->from, true);
  ShowSlot(swap->to, true);
  return true;
}

void DlgTeamInfo::SaveTeam() {
  constexpr auto id = &Msg::DragonPosEntity::id;
  const auto scene = MemGamePlay::OfPlayScene();
  if (!scene || std::ranges::equal(nowStageSupDragon, StoredTeam(teamList.size()), {}, id, id)) return;
  scene->ResetStageSupDragon(nowStageSupDragon);
  StageSystem::Instance().RestarNowStage();
}

// Saves nothing: what was confirmed is stored already, and a dragon may have joined that team since.
void DlgTeamInfo::OnClose() { Close(); }

// --- DlgTeamBuffInfo ---

void DlgTeamBuffInfo::InitView() {
  auto& rules = DataSystem::Instance();
  int32_t pattern = 0;
  FillRows<UIAuraListItem>(content, auraListItem, rules.teamBuff, [&](auto& row, auto& bonus) {
    row.InitView(pattern, bonus.attack, bonus.hp, rules.GetTeamBuffInfo(pattern));
    ++pattern;
  });
}

FIELDS(DlgTeamInfo, teamList, panelEditor, panelConfirm, teamEditorBg, powerText, btnClose, uiAuraItem,
       tabImage, tabTouch, tabContext, turScrollList, content2, emptyHint, maxFillItemNum)
FIELDS(DlgTeamBuffInfo, content, auraListItem)

}  // namespace VelGame
