/*
 * Runs the dialog in which a super dragon gains a star by using up other copies. Opening it builds
 * a sorted grid one frame later; taps then change the choice held in mainItemData and
 * materialItemData, from which cards, marks and button are redrawn. The request carries the chosen
 * entries to the server, and GrantStar applies an agreeing reply to the player's data. The dialog
 * learns of the new star through the DragonAddStar event, which refills the grid and shows the
 * raised dragon.
 */
#include "client/team/dlg_add_star.h"

#include "client/board/hud/panel_game_play_menu_controller.h"
#include "client/board/hud/panel_game_play_money_info.h"
#include "client/board/scene/game_play_scene.h"
#include "client/core/sound_effect_controller.h"
#include "client/data/data_system.h"
#include "client/data/star_materials.h"
#include "client/net/requests.h"
#include "client/team/card_parts.h"
#include "client/team/dlg_dragon_map_info.h"
#include "client/team/dragon_3d_image.h"
#include "client/team/dragon_card_small.h"
#include "client/team/dragon_info_nums.h"
#include "client/ui/drag_controller.h"
#include "client/ui/dt_tweens.h"
#include "client/ui/ui_system.h"

namespace VelGame {

namespace {

constexpr int32_t topStar = 10, starsInRow = 5;
constexpr engine::Vec2 starSize{63, 60};

int32_t IdOf(const Msg::DragonEntity& en) { return int32_t(en.id()); }
int32_t CampOf(const Msg::DragonEntity& en) {
  return CfgMgr::GetRecordById<Config::dragon_map>(IdOf(en))->camp();
}
// The rule is looked up by the star the dragon has now, not by the one it is to get.
auto RuleOf(const Msg::DragonEntity& en) {
  return CfgMgr::GetRecordById<Config::supdragon_add_star>(en.star());
}

// unknownKind: the answer for a rule that asks neither for the same dragon nor for the same camp.
bool Fits(const Msg::DragonEntity& main, const Msg::DragonEntity& material, bool unknownKind) {
  const auto rule = RuleOf(main);
  // The first parameter is the exact star a material must have: with 5 there, a copy at star 6 is
  // refused too. A rule without parameters takes any star.
  if (rule->material_param_size() && material.star() != rule->material_param(0)) return false;
  if (rule->material_type() == Msg::MySelf) return material.id() == main.id();
  return rule->material_type() == Msg::MyCamp ? CampOf(material) == CampOf(main) : unknownKind;
}

DragonEntityPtr OwnEntry(const Msg::DragonEntity& named) {
  // Entries are kept by dragon id, and within one id the star tells them apart. The answer is null
  // when the player has no entry with both.
  if (const DragonEntities* owned = Player().dragons.Find(IdOf(named)))
    for (auto& entry : *owned)
      if (entry->star() == named.star()) return entry;
  return nullptr;
}

void GrantStar(const Msg::DragonAddStarResponse& reply, const Msg::DragonAddStar& asked) {
  // Works from the reply and the request alone, so it doesn't matter what the dialog has chosen by
  // now.
  const auto &told = reply.materialdragone(), &sent = asked.materialdragone();
  const DragonEntityPtr main = OwnEntry(asked.maindragone());
  // The request holds copies of the entries, so the player's own ones are looked up again. Two
  // materials of the same dragon and star give the same pointer twice, one for each copy used up.
  DragonEntities materials;
  for (auto& material : sent) materials.push_back(OwnEntry(material));
  // The reply has to name the same main dragon, and its materials must match the request's from
  // the start, in the same order. It may list fewer; the size test keeps std::equal from reading
  // past the end of the sent list.
  const bool isEcho =
      reply.maindragone().id() == asked.maindragone().id() && told.size() <= sent.size() &&
      std::equal(told.begin(), told.end(), sent.begin(), [](auto& a, auto& b) { return a.id() == b.id(); });
  if (!isEcho || !main || std::ranges::count(materials, nullptr))
    return engine::Log::Error("Add Star ID Error!");
  DataSystem::Instance().DragonAddStar(main, materials);
}

}  // namespace

void DlgAddStar::OnCreated() {
  // The resting place of the dialog. The landing of a new star shakes the whole dialog, and
  // ClearStarLevel returns it to this point.
  beginPos_ = object().rect()->Anchored();
  OnTap(imageAddStar, this, &DlgAddStar::AddStar);
  OnTap(imageNumsBtn, this, &DlgAddStar::OnClickNumsBtn);
  OnTap(numsObject, this, &DlgAddStar::OnClickNumsBtn);
  OnTap(touchLevelUp, this, &DlgAddStar::GoToDetails);
  turScrollList->SetRow(this, &DlgAddStar::OnItemRender);
}
void DlgAddStar::OnEnabled() {
  Player().ListenWhileEnabled(this, &DlgAddStar::OnPlayerEvent);
  InitData();
  if (GamePlayScene::Instance) GamePlayScene::Instance->uiMoneyInfo->ShowGold();
}
void DlgAddStar::OnDisabled() {
  const auto scene = GamePlayScene::Instance;
  if (!scene) return;
  scene->uiMoneyInfo->ShowGoldGem();
  scene->panelMenu->CheckDragonAddStarPoint(nullptr);
}

// --- the grid ---

void DlgAddStar::InitData() {
  ClearMainCard();
  turScrollList->Clear();  // its cells may stand for copies that are gone
  Start(IE_InitList());
}
// The copies are collected at once, but the grid is filled a frame later. A dragon asked for by
// defaultMainDragonID is chosen at its best star; with no wish, id and star are both -1 and no
// cell matches.
engine::Routine DlgAddStar::IE_InitList() {
  const DragonEntities copies = SortDragonEntity();
  co_await engine::NextFrame();
  const int32_t wanted = defaultMainDragonID;
  FillGrid(copies, wanted, wanted >= 1 ? DataSystem::Instance().GetHasDragonMaxStar(wanted) : -1);
  if (!mainItemData) co_return;
  turScrollList->ScrollToRow(
      mainItemData->idx);  // at once, or the cells of its start would be built for nothing
  // During this frame a tap on the chosen cell can clear the main card again, hence the second
  // test of mainItemData below.
  co_await engine::NextFrame();
  defaultMainDragonID = -1;
  if (mainItemData) InitMainCard(false);
}
void DlgAddStar::FillGrid(const DragonEntities& copies, int32_t mainID, int32_t mainStar) {
  // Sets mainItemData anew from the list, so an earlier choice doesn't survive a refill. When
  // several copies match, the last one wins: equal copies at positions 4, 5 and 6 leave number 6
  // chosen.
  mainItemData.reset();
  turScrollList->Clear();
  for (int32_t idx = 0; auto& en : copies) {
    // The position belongs to the identity of a copy. Copies that share an entry differ only by
    // it, so without it choosing one would mark them all.
    const TurItemData item{idx++, en};
    turScrollList->Add(item);
    if (en->id() == mainID && en->star() == mainStar) mainItemData = item;
  }
}

DragonEntities DlgAddStar::SortDragonEntity() {
  // The full list is kept, because the red points are worked out from it and not from the shorter
  // list the grid shows.
  supDragons_ = Player().GetAllSuperDragonEntity();
  DragonEntities copies = supDragons_;
  // Lit dragons and copies with a star below MinSupDragonStar or above topStar don't appear in the
  // grid.
  std::erase_if(copies, [](auto& en) {
    return MemDragonMap::IsLitDragon(en->id()) || en->star() < GameCfg::MinSupDragonStar ||
           en->star() > topStar;
  });
  // Falling by star, then quality, then id: star 7 of quality 2 stands before star 6 of quality 4.
  // Equal copies end up side by side.
  std::ranges::sort(copies, std::greater(), [](auto& en) {
    return std::tuple(en->star(), CardParts::QualityOf(IdOf(*en)), en->id());
  });
  return copies;
}

void DlgAddStar::OnItemRender(engine::Object& cell, const TurItemData& data, bool isRefresh) {
  auto& card = *cell.Find<UIDragonCardSmall>();
  // A cell gets its dragon, tap and marks only on a refresh. The state of the choice is set each
  // time, as it changes without the data changing.
  if (isRefresh) {
    const int32_t id = IdOf(*data.en);
    card.InitData(id, data.en->star());
    card.ShowDragon();
    card.panelTouch->object().Find<DragController>()->SetEnabled(false);  // a drag belongs to the grid
    // The handler keeps its own copy of the item, so a tap means the copy this cell was filled
    // with.
    OnTap(card.panelTouch, this, [this, data] { OnClickSmallCard(data); });
    card.inTeamMark->SetActive(DataSystem::Instance().SupDragonInTeam(id));
    SetShown(card.redPoint, DataSystem::CheckAddStarState(*data.en, supDragons_));
  }
  ResetNowItemState(card, data);
}
void DlgAddStar::ResetNowItemState(UIDragonCardSmall& card, const TurItemData& data) {
  // Without a main card this is false for every cell, since an empty optional equals no item.
  const bool isMain = mainItemData == data;
  SetShown(card.imageSelected1, isMain);
  SetShown(card.imageSelected2, IsMaterial(data));
  // A tap on the main card is the only way to choose another one.
  card.CanUse(!mainItemData || isMain || Fits(*mainItemData->en, *data.en, false));
}
void DlgAddStar::ResetNowItemListState() {
  // Only rows that are built have a card to change; the others get their state in OnItemRender.
  for (auto& row : turScrollList->BuiltRows())
    if (const auto* data = turScrollList->Data<TurItemData>(row.index))
      ResetNowItemState(*row.object->Find<UIDragonCardSmall>(), *data);
}

// --- choosing ---

void DlgAddStar::OnClickSmallCard(TurItemData item) {
  // The order of the cases matters. The first tap chooses the main card, and a tap on that card
  // gives up the whole choice, materials included. A tap on a chosen material takes it back, and
  // only then is a card considered as a new material. The item comes by value, because a tap in
  // the material panel leads to InitMaterialCard, which clears the card whose handler holds it.
  if (!mainItemData) {
    mainItemData = item;
    InitMainCard(false);
  } else if (item == *mainItemData) {
    ClearMainCard();
  } else if (std::erase(materialItemData, item)) {
    InitMaterialCard();
  } else if (IsCanAddMaterialCard(*item.en)) {
    materialItemData.push_back(item);
    InitMaterialCard();
  }
  // Needed after a change of materials, which alone touches neither the button nor the cells of
  // the grid.
  InitBtnAddStar();
  ResetNowItemListState();
}
bool DlgAddStar::IsMaterial(const TurItemData& item) const {
  // Compares position and entry, so a second copy of the same dragon and star doesn't count as
  // chosen.
  return std::ranges::count(materialItemData, item);
}
bool DlgAddStar::IsCanAddMaterialCard(const Msg::DragonEntity& en) const {
  // When two cards are needed and two are chosen, a third is refused even if it fits.
  return mainItemData && std::ssize(materialItemData) < GetNeedCardNum(*mainItemData->en) &&
         Fits(*mainItemData->en, en, true);
}
int32_t DlgAddStar::GetNeedCardNum(const Msg::DragonEntity& en) {
  return MaterialsOfAStar(*RuleOf(en), CampOf(en));
}
bool DlgAddStar::MainCardIsMax() const {
  // The limit is the dragon's own, which can be lower than topStar.
  return mainItemData && mainItemData->en->star() >= DataSystem::GetDragonMaxStar(IdOf(*mainItemData->en));
}

void DlgAddStar::InitBtnAddStar() {
  // With three cards needed and two chosen, the grey button shows its usual text. At the highest
  // star it shows the other text, whatever is chosen.
  const bool isMax = MainCardIsMax();
  const bool ready =
      mainItemData && !isMax && std::ssize(materialItemData) >= GetNeedCardNum(*mainItemData->en);
  imageAddStar->SetActive(ready);
  imageAddStarGray->SetActive(!ready);
  imageAddStarGray->Child("Text")->SetActive(!isMax);
  imageAddStarGray->Child("TextMax")->SetActive(isMax);
}

// --- the main card ---

void DlgAddStar::InitMainCard(bool isAddStar) {
  // Needs a main card: mainItemData is used unchecked. The button is set here too, so callers that
  // don't come from a tap get it right.
  const auto& ui = UISystem::Instance();
  const Msg::DragonEntity& en = *mainItemData->en;
  const int32_t id = IdOf(en), quality = CardParts::QualityOf(id);
  panelMain->Show();
  panelMaterial->Show();
  panelEmpty->Hide();
  ShowTypeList(en);
  dragon3D->InitData(id);
  InitStarLevel(en.star(), id, isAddStar);
  InitBtnAddStar();

  textName->text = UISystem::GetDragonName(id);
  textQuality->text = ui.GetDragonQualityName(id);
  textQuality->colour = imageQualityLine->colour = ui.GetDragonQualityColor(id);
  CardParts::ShowQuality(imageQualityBg, ui.uiCfg->dragonQualityBg4, quality);
  CardParts::ShowQuality(imageStage, stageList, quality);
  shinyQuality->SetEnabled(CardParts::Shines(quality));
  textCamp->text = ui.GetDragonCampName(id);
  imageCamp->sprite = ui.GetDragonCampIco(id);
  battlePower->text = engine::NumberText(numsObject->SetDragonDataInfo(id, -1), "N0");
  teamMark->SetActive(DataSystem::Instance().SupDragonInTeam(id));
}
void DlgAddStar::ClearMainCard() {
  // Emptied before InitBtnAddStar runs, which then finds no main card and shows the grey button
  // without the text for the highest star.
  mainItemData.reset();
  InitBtnAddStar();
  ClearMaterial();
  dragon3D->ClearData();
  ClearStarLevel();
  ShowNumbers(false);
  panelMain->Hide();
  panelMaterial->Hide();
  panelEmpty->Show();
}

void DlgAddStar::OnClickNumsBtn() { ShowNumbers(!numsObject->object().ActiveSelf()); }
void DlgAddStar::ShowNumbers(bool on) {
  SetShown(numsObject, on);
  imageNumsBtn->SetRotation({0, 0, on ? 180 : 0});
}
void DlgAddStar::GoToDetails() {
  // The id is handed over before the dialog opens, because its opening draws the dragon set by
  // then. The tap area lies in panelMain, which is hidden while no main card is chosen, so there
  // is one to read here.
  const auto details = GetDlg<DlgDragonMapInfo>();
  if (!details) return;
  details->SetDragonId(IdOf(*mainItemData->en));
  Close();
  OpenDlg<DlgDragonMapInfo>();
}

// --- materials ---

UIDragonCardSmall& DlgAddStar::AddCard(engine::Object& panel, int32_t id, int32_t star) {
  auto& card = *AddRow(panel, cardSmall1).Find<UIDragonCardSmall>();
  card.InitData(id, star);
  card.ShowDragon();
  return card;
}
void DlgAddStar::ShowTypeList(const Msg::DragonEntity& en) {
  constexpr int32_t mostCards = 10;  // whatever a table says
  ClearRows(panelTypeList);
  // No cards are drawn when no further star can follow, nor below for a rule of another kind.
  if (MainCardIsMax() || en.star() >= topStar) return;
  const auto rule = RuleOf(en);
  if (rule->material_type() != Msg::MySelf && rule->material_type() != Msg::MyCamp) return;
  for (int32_t i = 0; i < std::min(GetNeedCardNum(en), mostCards); ++i) {
    // A rule for the camp also starts from the main dragon's id: this gives the card the right
    // camp icon, which then takes the place of the portrait.
    auto& card = AddCard(*panelTypeList, IdOf(en), rule->material_param_size() ? rule->material_param(0) : 0);
    card.object().Need<engine::CanvasGroup>().alpha = 0.5f;
    if (rule->material_type() == Msg::MySelf) continue;
    // It stands for any dragon of that camp.
    card.imageHead->sprite = card.imageCampIco->sprite;
    card.imageStar->SetEnabled(false);
    SetShown(card.imageCamp, false);
    SetShown(card.imageQualityBg, false);
  }
}
void DlgAddStar::InitMaterialCard() {
  // Built anew from materialItemData at each change. A tap on one of these cards takes the same
  // way as a tap on its cell in the grid and so removes it.
  ClearRows(panelList);
  for (auto& item : materialItemData) {
    auto& card = AddCard(*panelList, IdOf(*item.en), item.en->star());
    card.SetTouch(true);
    OnTap(card.panelTouch, this, [this, item] { OnClickSmallCard(item); });
  }
}
void DlgAddStar::ClearMaterial() {
  materialItemData.clear();
  ClearRows(panelTypeList);
  ClearRows(panelList);
}

// --- stars ---

void DlgAddStar::InitStarLevel(int32_t starlevel, int32_t dragonID, bool isAddStar) {
  ClearStarLevel();
  // The slots come first, since InitEmptyStar empties the panel in which the icons are then made.
  // Each icon moves into the slot of its number.
  const auto slots = InitEmptyStar(starlevel, dragonID);
  const auto icons = UISystem::Instance().GetDragonStarIco(starlevel, *panelStarEmpty);
  for (size_t i = 0; i < icons.size() && i < slots.size(); ++i) {
    icons[i]->SetParent(slots[i], false);
    icons[i]->rect()->SetSize(starSize);
  }
  // The last icon stands for the star just gained, so it alone lands with the effect.
  if (isAddStar && !icons.empty()) AddStarLevelTween(*icons.back());
}
std::vector<engine::Ref<engine::Object>> DlgAddStar::InitEmptyStar(int32_t starlevel, int32_t dragonID) {
  // AddStarLevelTween hangs starfx below a star in this panel. It has to leave before the children
  // are destroyed, or it would go with them.
  starfx->SetParent(object(), false);
  engine::DestroyChildren(*panelStarEmpty);
  const int32_t most = DataSystem::GetDragonMaxStar(dragonID);
  // Dividing by 6 puts stars 1 to 5 in row 0 and stars 6 to 10 in row 1. With a maximum of 8, a
  // dragon at star 7 is in the last row and gets 8 % 5 = 3 slots, while one at star 4 gets five. A
  // maximum of 5 or 10 leaves no remainder and also gives five.
  const bool isLastRow = starlevel / 6 == most / 6 && most % starsInRow != 0;
  std::vector<engine::Ref<engine::Object>> slots;
  for (int32_t i = 0; i < (isLastRow ? most % starsInRow : starsInRow); ++i) {
    auto& slot = panelStarEmpty->AddChild("new empty star");
    auto& image = slot.Add<engine::Image>();
    image.sprite = UISystem::Instance().uiCfg->dragonStarIco.at(0);
    image.takesHits = false;
    image.rect().SetSize(starSize);
    slots.push_back(slot);
  }
  return slots;
}
void DlgAddStar::ClearStarLevel() {
  // Both sequences end before anything is hidden or moved back. Otherwise the delayed call could
  // show the effects again, and the shake could move the dialog away from beginPos_.
  seqInitStar_.Kill();
  seqAddStarFBX_.Kill();
  dragonfx->Hide();
  starfx->Hide();
  starfx->SetParent(object(), false);
  engine::DestroyChildren(*panelStarEmpty);
  object().rect()->SetAnchored(beginPos_);
}

void DlgAddStar::AddStarLevelTween(engine::Object& star) {
  dragonfx->Hide();
  starfx->Hide();
  starfx->SetParent(star, false);
  starfx->SetPosition(engine::Vec3(0));
  // The star carries the tween, but what it shakes is the whole dialog.
  auto& landing = star.Need<DTStarShake>();
  landing.shakeObject = object();
  landing.maxScale = 5;
  seqInitStar_ = landing.PlayTween();
  seqAddStarFBX_.Kill();
  seqAddStarFBX_ = engine::Sequence(this);
  // The effects and the sound wait half a second after the start of the star's tween.
  seqAddStarFBX_.Interval(0.5f).Call([this] {
    dragonfx->Show();
    starfx->Show();
    SoundEffectController::PlaySound(starClip);
  });
  engine::Clone(*addStarEffect1, star);
}
void DlgAddStar::FallStarLevelTween() {
  for (auto& slot : panelStarEmpty->Children()) {
    // The copies hang beside the panel and not in it, so emptying the panel doesn't cut their
    // fading short.
    auto& copy = engine::Clone(*slot, *panelStarEmpty->Parent());
    copy.SetWorldPosition(slot->WorldPosition());
    copy.Need<DTStarFade>().PlayTween();
  }
}

// --- the star itself ---

void DlgAddStar::AddStar() {
  if (!mainItemData) return;
  // Before any login there is no server to ask.
  if (Player().isPlaceholder) return DataSystem::Instance().DragonAddStar(mainItemData->en, {});
  Msg::DragonAddStar request;
  *request.mutable_maindragone() = *mainItemData->en;
  // The order of choosing is kept, as GrantStar compares the reply with it place by place.
  for (auto& item : materialItemData) *request.add_materialdragone() = *item.en;
  Request(request, &GrantStar);
}

void DlgAddStar::OnPlayerEvent(EEventType type, const GEventArg& arg) {
  const auto* raised = arg.Get<DragonEntityPtr>(0);
  if (type != EEventType::DragonAddStar || !raised) return;
  // Read before FillGrid clears the list, so the player finds the grid where it was.
  const engine::Vec2 scrolled = turScrollList->Scrolled();
  ClearMaterial();
  // The choice follows the raised dragon to its new star. If the grid has no such copy,
  // mainItemData stays empty and the main card is cleared.
  FillGrid(SortDragonEntity(), IdOf(**raised), (*raised)->star());
  turScrollList->ScrollTo(scrolled);
  if (mainItemData)
    InitMainCard(true);
  else
    ClearMainCard();
}

FIELDS(DlgAddStar, turScrollList, content, cardSmall1, panelTypeList, panelList, panelMaterial, panelEmpty,
       imageAddStar, imageAddStarGray, panelMain, dragon3D, textName, textQuality, textCamp, battlePower,
       imageCamp, imageQualityBg, imageQualityLine, imageStage, stageList, shinyQuality, numsObject,
       imageNumsBtn, teamMark, touchLevelUp, panelStarEmpty, addStarEffect1, dragonfx, starfx, starClip)

}  // namespace VelGame
