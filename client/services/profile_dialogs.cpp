/*
 * Fills the player's profile and carries the two changes that start there, name with country and
 * the head. The profile draws what Player() holds. The change panel keeps a draft of its own,
 * sends the fields that differ and has the profile drawn again once the reply grants them. In the
 * head dialog a cell posts its dragon as a notification, the dialog previews it, and only the
 * confirmation writes it into Player() and tells the server. Closing either one without confirming
 * leaves Player() as it was.
 */
#include "client/services/profile_dialogs.h"

#include "client/arena/dlg_ranking_list.h"
#include "client/board/hud/panel_game_play_top_info.h"
#include "client/board/scene/game_play_scene.h"
#include "client/core/lang_system.h"
#include "client/core/notification_center.h"
#include "client/data/data_system.h"
#include "client/data/dragon_figures.h"
#include "client/net/requests.h"
#include "client/shop/dlg_shop_mediator.h"
#include "client/shop/offer_shops.h"
#include "client/stages/stage_system.h"
#include "client/ui/ui_system.h"
#include "engine/ui/plain_text.h"

namespace VelGame {

// --- the profile ---

void DlgPlayerInfo::OnCreated() {
  OnTap(imageEdit, this, [this] { SetShown(dlg, true); });
  OnTap(imageViewRank, this, [this] {
    Close();
    OpenDlg<DlgRankingList>();
  });
}
void DlgPlayerInfo::OnEnabled() {
  SetShown(dlg, false);  // it may have been closed in the middle of a change
  InitData();
}

// Runs at each opening and again from ReqSend after a granted change, so it has to work on a
// dialog that is already in view.
void DlgPlayerInfo::InitData() {
  playerName->text = engine::PlainLine(Player().playerName);
  playerID->text = TableFormat("TEXT_PLAYER_NAME", Player().playerID);
  playerCountry->sprite = UISystem::GetPlayerFlag();
  InitHead();
  ShowTeam();
  ShowMaps();
}
// Apart from InitData so that the head dialog can have the picture alone redrawn after a
// confirmation.
void DlgPlayerInfo::InitHead() {
  HeadIcon->InitHeadIcon(Player().extInfo.headiconid(), Player().extInfo.headiconstar());
}
void DlgPlayerInfo::OnClickHeadIcon() { OpenDlg<DlgPlayerInfoHead>(); }

// Goes by the card slots, not by the team. With five cards and a team of three, slots 3 and 4 are
// only emptied. A dragon without a record in dragon_map also leaves its slot empty and adds
// nothing to the power.
void DlgPlayerInfo::ShowTeam() {
  const auto& team = Player().extInfo.stagesupdragons();
  int64_t power = 0;
  for (int i = 0; i < int(teamCard.size()); ++i) {
    auto& card = *teamCard[size_t(i)];
    // Comes before the check, so that a slot skipped below doesn't keep the dragon of an earlier
    // showing.
    card.Emtpy();
    if (i >= team.size() || !CfgMgr::FindRecord<Config::dragon_map>(team[i].id())) continue;
    card.InitData(team[i].id());
    card.ShowDragon();
    power += DragonFigures::Of(team[i].id()).power;
  }
  teamPower->text = engine::NumberText(power, "N0");
}

// The bests count from zero, and a map past their end has none yet. With bests of 11 and 4 and
// three maps, the texts read 12, 5 and 0.
void DlgPlayerInfo::ShowMaps() {
  const auto& bests = StageSystem::Instance().mapMaxStageNum;
  for (size_t map = 0; map < textMapStageNum.size(); ++map) {
    const size_t camp = size_t(DataSystem::MapChapterIndex(int32_t(map)));
    imageMapCampIcon.at(map)->sprite = UISystem::Instance().uiCfg->dragonCampIco.at(camp);
    textMapStageNum[map]->text = std::to_string(map < bests.size() ? int64_t(bests[map]) + 1 : 0);
  }
}

// --- name and country ---

static bool IsFreeChangeUsed() { return DataSystem::Instance().IsUnlockFunc(Msg::EUFChangePlayerName); }
static bool CanPayChange() { return Player().EnoughRes(EPlayerResType::Gem, DlgPlayerInfoChange::costNum); }

void DlgPlayerInfoChange::OnCreated() {
  tScroll->SetRow(this, &DlgPlayerInfoChange::OnRenderItem);
  // With each letter: the tap that ends the typing may be the very one that pays.
  inputPName->changed.Add(this, &DlgPlayerInfoChange::OnNameTyped);
  // For an emptied field the draft is the current name, so that name reappears here when the
  // typing ends.
  inputPName->ended.Add(this, [this](std::string) { inputPName->SetContent(playerName_); });
  OnTap(btnTouch, this, &DlgPlayerInfoChange::ReqSend);
  OnTap(closeTouch, this, [this] { object().Hide(); });
}

// The draft starts out equal to the player's values, so nothing is to be paid until something is
// altered. OnEnabled starts this at each opening, which drops a draft that was never sent.
engine::Routine DlgPlayerInfoChange::InitData() {
  seletedIdx_ = Player().playerRegion;
  playerName_ = Player().playerName;
  inputPName->SetContent(playerName_);
  ShowCost();

  const bool chinese = LangSystem::Instance().txtData->nowLang == "Chinese";
  // Stays 0 when the player's region isn't in the table; the list then opens at its top.
  int own = 0;
  tScroll->Clear();
  for (const auto countries = CfgMgr::GetTable<Config::country>(); auto& country : countries->records()) {
    // Read before the Add below, the count is the index that this country's row is about to get.
    if (country.id() == seletedIdx_) own = int(tScroll->Count());
    tScroll->Add(ItemCountryData{country.id(), chinese ? country.chinese() : country.english()});
  }
  co_await engine::NextFrame();  // until the list has its size
  tScroll->ScrollToRow(own);
}

void DlgPlayerInfoChange::OnRenderItem(engine::Object& row, const ItemCountryData& data, bool isFresh) {
  auto& item = *row.Find<DlgPlayerCountryItem>();
  item.Selected(data.id == seletedIdx_);  // the choice may have changed while it was out of view
  // Name, flag and tap depend on the data alone, so a row that still shows the same country keeps
  // them. The mark above also depends on the choice and is set each time.
  if (!isFresh) return;
  item.itemName->text = data.name;
  item.itemCountry->sprite = UISystem::GetCountryFlag(data.id);
  // The id is copied into the handler, because data is a reference that the tap can't rely on
  // later.
  OnTap(item.touch, this, [this, id = data.id] {
    seletedIdx_ = id;
    ResetShowItem();
    ShowCost();
  });
}

void DlgPlayerInfoChange::OnNameTyped(std::string name) {
  // To the server, an empty name is none that was sent.
  playerName_ = name.empty() ? Player().playerName : name;
  ShowCost();
}
// Compares with the live values, so typing the old name back or picking the old country again
// counts as no change.
bool DlgPlayerInfoChange::IsChanged() const {
  return playerName_ != Player().playerName || seletedIdx_ != Player().playerRegion;
}

// Once the free change is used, picking another country shows 200 and the gems. Going back to the
// player's own shows 0 and the free label again.
void DlgPlayerInfoChange::ShowCost() {
  const bool costs = IsFreeChangeUsed() && IsChanged();
  textCostGem->text = std::to_string(costs ? costNum : 0);
  textCostGem->colour = CanPayChange() ? engine::Colour{0, 0, 0, 1} : engine::Colour{1, 0, 0, 1};
  SetShown(gemObj, costs);
  SetShown(freeObj, !costs);
}

// The reply may leave out what wasn't asked for.
static bool IsGranted(const Msg::NewPlayerNameResponse& reply, const Msg::NewPlayerName& asked) {
  // A name that was asked for decides alone. If a name and a country were sent and the reply
  // repeats only the name, the change is granted. The country is compared only when no name was
  // sent.
  return asked.newplayername().empty() ? reply.newcountry() == asked.newcountry()
                                       : reply.newplayername() == asked.newplayername();
}
// Runs on the reply and brings Player() up to date, which the profile's InitData then reads. The
// price is booked only for a granted change: the first one sets the flag, and each later one takes
// 200 gems.
static void BookChange(const Msg::NewPlayerNameResponse& reply, const Msg::NewPlayerName& asked) {
  auto& player = Player();
  if (!reply.newplayername().empty()) player.playerName = reply.newplayername();
  if (!reply.newcountry().empty()) player.playerRegion = reply.newcountry();
  if (!IsGranted(reply, asked)) return;
  if (IsFreeChangeUsed())
    player.CostRes(EPlayerResType::Gem, DlgPlayerInfoChange::costNum);
  else
    DataSystem::Instance().UnlockFunc(Msg::EUFChangePlayerName);
}

void DlgPlayerInfoChange::ReqSend() {
  // A second tap before the reply would send, and perhaps pay for, the same change twice.
  if (isAsking_) return;
  if (!IsChanged()) return object().Hide();
  if (IsFreeChangeUsed() && !CanPayChange()) {
    OpenDlg<DlgLackDiamond>();
    return dlg->Close();
  }
  Msg::NewPlayerName request;
  // A field left unset tells both the server and IsGranted that this part wasn't asked for.
  if (playerName_ != Player().playerName) request.set_newplayername(playerName_);
  if (seletedIdx_ != Player().playerRegion) request.set_newcountry(seletedIdx_);
  isAsking_ = true;
  // The request is copied, since the reply must be judged by what was sent; the draft may have
  // been edited meanwhile.
  Request(request, BookChange).Then(this, [this, request](auto reply) {
    isAsking_ = false;
    // After a failure or a refusal the panel stays open with its draft, so the player can try
    // another name.
    if (!reply || !IsGranted(*reply, request)) return;
    dlg->InitData();
    object().Hide();
  });
}

// --- the head ---

void DlgPlayerInfoHeadItem::Init(int32_t dragonId, int32_t dragonStar) {
  const auto dragon = CfgMgr::FindRecord<Config::dragon_map>(dragonId);
  if (!dragon) return;
  head_ = {dragonId, dragonStar, dragon->quality()};
  dragon_icon->InitData(dragonId, dragonStar);
  dragon_icon->ShowShiny(false);
  dragon_icon->ShowDragon();
}
void DlgPlayerInfoHeadItem::OnSelect() {
  if (head_.dragon_id == 0) return;  // a dragon that this version doesn't know
  engine::Object& mark = *dlg->SelectSpr;
  // There is a single mark for all cells, so moving it here also takes it from the cell chosen
  // before.
  mark.SetParent(object(), false);
  mark.SetPosition(engine::Vec3(0));
  mark.SetSiblingIndex(1);
  mark.Show();
  UINotificationCenter::Instance().PostNotification(DlgShopMediator::EvnHeadSelect, {}, engine::Args(head_));
}

void DlgPlayerInfoHead::OnCreated() {
  UINotificationCenter::Instance().AddEventHandler(DlgShopMediator::EvnHeadSelect, this,
                                                   &DlgPlayerInfoHead::OnHeadSelect);
}
// Takes the same event, owner and method as the registration; a handler left behind would be
// called on a destroyed dialog.
void DlgPlayerInfoHead::OnDestroyed() {
  UINotificationCenter::Instance().RemoveEventHandler(DlgShopMediator::EvnHeadSelect, this,
                                                      &DlgPlayerInfoHead::OnHeadSelect);
}

void DlgPlayerInfoHead::InitData() {
  InitHead();
  SelectSpr->Hide();
  // The cells are used again: the mark lives in one of them.
  for (size_t i = 0; i < IconGrid->ChildCount(); ++i) IconGrid->Child(i)->Hide();
  size_t count = 0;
  for (auto& [id, level] : Player().dragonLvs) {
    if (!level) continue;
    // Cells are added only when those of earlier openings run out: with 8 cells and 10 dragons,
    // two are added. With fewer dragons, the rest stay hidden.
    if (count == IconGrid->ChildCount()) AddRow(IconGrid, DragonIconPrefab);
    auto& cell = *IconGrid->Child(count++)->Find<DlgPlayerInfoHeadItem>();
    cell.object().Show();
    cell.object().name = std::to_string(id);
    // Needed before OnSelect, which reaches the mark through it.
    cell.dlg = this;
    cell.Init(id, DataSystem::Instance().GetHasDragonMaxStar(id));
    // The current head is chosen the same way as by a tap. It has to follow Init, which fills the
    // data that OnSelect posts.
    if (id == Player().extInfo.headiconid()) cell.OnSelect();
  }
  SetShown(emptyNote, count == 0);
}
void DlgPlayerInfoHead::InitHead() {
  CurDragonId = Player().extInfo.headiconid();
  CurDragonStar = Player().extInfo.headiconstar();
  HeadIcon->InitHeadIcon(CurDragonId, CurDragonStar);
}

void DlgPlayerInfoHead::OnHeadSelect(engine::Ref<engine::Entity>, const engine::Args& e) {
  const auto* head = e.Get<EventHeadSelect>(0);
  if (!head) return;
  CurDragonId = head->dragon_id;
  CurDragonStar = head->dragon_star;
  HeadIcon->InitHeadIcon(CurDragonId, CurDragonStar);
}

void DlgPlayerInfoHead::OnClickConfirm() {
  // Confirming the head the player already has sends nothing and just closes the dialog.
  if (auto& info = Player().extInfo; info.headiconid() != CurDragonId) {
    engine::Log::Info(engine::Format("New head: dragon {0}, star {1}", CurDragonId, CurDragonStar));
    Msg::NotifyHeadIcon notice;
    notice.set_dragonid(CurDragonId);
    notice.set_dragonstar(CurDragonStar);
    // No reply is awaited, so Player() is updated right below, and then the views that may be
    // showing the old head.
    Notify(notice);
    info.set_headiconid(CurDragonId);
    info.set_headiconstar(CurDragonStar);
    if (const auto profile = GetDlg<DlgPlayerInfo>()) profile->InitHead();
    if (const auto scene = GamePlayScene::Instance; scene && scene->uiTopGPInfo)
      scene->uiTopGPInfo->InitHeadIcon();
  }
  Close();
}

FIELDS(DlgPlayerInfo, playerName, playerID, teamPower, playerCountry, HeadIcon, teamCard, imageMapCampIcon,
       textMapStageNum, imageEdit, imageViewRank, dlg, OnClickHeadIcon)
FIELDS(DlgPlayerCountryItem, itemName, itemBg, itemCountry, bgList, touch)
FIELDS(DlgPlayerInfoChange, tScroll, inputPName, btnTouch, closeTouch, textCostGem, gemObj, freeObj, dlg)
FIELDS(DlgPlayerInfoHeadItem, dragon_icon, OnSelect)
FIELDS(DlgPlayerInfoHead, HeadIcon, IconGrid, DragonIconPrefab, SelectSpr, emptyNote, OnClickConfirm)

}  // namespace VelGame
