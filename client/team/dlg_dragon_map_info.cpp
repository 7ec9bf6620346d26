/*
 * Shows one owned dragon with its stars, numbers, copies and skills, and offers the next thing to
 * do with it: a level, a break or a star. DueMode picks which is due, and SetBtnState turns that
 * into the button, its prices and the money bar. Holding the level button takes steps through
 * UILevelUp; they gather in run_ until the end of the press leads to Report. A break is asked of
 * the server directly, and the dialog is redrawn only after the reply.
 */
#include "client/team/dlg_dragon_map_info.h"

#include "client/board/hud/panel_game_play_money_info.h"
#include "client/board/scene/game_play_scene.h"
#include "client/core/sound_effect_controller.h"
#include "client/data/data_system.h"
#include "client/net/requests.h"
#include "client/team/card_parts.h"
#include "client/team/dlg_add_star.h"
#include "client/team/dlg_team_info.h"
#include "client/team/dragon_3d_image.h"
#include "client/team/dragon_card_small.h"
#include "client/team/dragon_info_nums.h"
#include "client/team/dragon_skill_item.h"
#include "client/tutorial/guide_mask_data_controller.h"
#include "client/ui/progress_bars.h"
#include "client/ui/ui_system.h"
#include "engine/ui/layout.h"

namespace VelGame {

// The number of cards in view sets both how far the row is filled up and where scrolling ends.
static constexpr int32_t cardsInView = 5;
static constexpr float cardPitch = 184;

void DlgDragonMapInfo::OnCreated() {
  OnTap(btnBreak, this, &DlgDragonMapInfo::BreakBtnClickListener);
  OnTap(btnAdvanced, this, &DlgDragonMapInfo::GoToAddStar);
  OnTap(dragonInfoCtrlBtn, this, &DlgDragonMapInfo::ToggleNumbers);
  OnTap(dragonInfoView, this, &DlgDragonMapInfo::ToggleNumbers);
  OnTap(cardBtnL, this, [this] { MoveCards(-1); });
  OnTap(cardBtnR, this, [this] { MoveCards(1); });
  // Each handler copies its number when it is made, so the items answer with 0, 1, 2 and so on in
  // the order of the list.
  for (int32_t slot = 0; auto& skill : skillItemList)
    OnTap(skill->touchCtrl, this, [this, idx = slot++] { SkillItemClickListener(idx); });
}

void DlgDragonMapInfo::SetDragonId(int32_t id) {
  // Comes before the change, while run_ still belongs to the previous dragon, so that its steps
  // are reported. A closed dialog only remembers the id; OnEnabled draws it later.
  DropPress();
  dragonID_ = id;
  if (IsOpen()) InitData();
}

void DlgDragonMapInfo::OnEnabled() {
  // An empty value equals neither true nor false, so the first SetDragonMoneyInfo after opening
  // tells the money bar in any case.
  barShowsGold_.reset();
  Player().ListenWhileEnabled(this, &DlgDragonMapInfo::OnPlayerEvent);
  InitData();
}
void DlgDragonMapInfo::OnPlayerEvent(EEventType type, const GEventArg& arg) {
  const auto* level = arg.Get<DragonLvPtr>(0);
  if (type != EEventType::DragonMapLevelUp || !level || (*level)->id() != dragonID_) return;
  // The lesson is taken out before it is ended, so it ends once even if another level follows at
  // once.
  if (const auto lesson = std::exchange(guideLevelup, nullptr)) lesson->GuideOver();
}
void DlgDragonMapInfo::OnDisabled() {
  // A press can still be held when the dialog closes; its steps are reported here.
  DropPress();
  // The team dialog puts the bar back when it closes; without that one, nobody else would.
  if (GamePlayScene::Instance && !IsDlgOpen<DlgTeamInfo>())
    GamePlayScene::Instance->uiMoneyInfo->ShowGoldGem();
}

void DlgDragonMapInfo::InitData() {
  run_.Begin(dragonID_);
  // Without an owned dragon there is nothing to draw, so the dialog closes itself.
  if (!run_.IsOwned()) return Close();
  ShowDragon();
  levelUpEffect->Hide();
  breakEffect->Hide();
  uiLevel->SetLevel(run_.nowLevel);
  uiLevel->InitProgress(run_.Progress());
  uiLevel->MaxLevel(DataSystem::Instance().DragonIsMaxLv(dragonID_));
  SetBtnState(DueMode());
  SetDragonDataInfo(-1);
  AddDragonCard();

  // Set before the skills are filled in, because InitDragonSKillInfo ends by showing the texts of
  // the selected slot.
  currSelectSkillIdx_ = 0;
  InitDragonSKillInfo(false);
  // A frame still on its way to another slot would leave the place it is given below.
  frameMove_.Kill();
  const auto& first = skillItemList.front()->object();
  // The items must be arranged before the first one's position is read, or the frame would go to
  // where it stood before.
  engine::Layout::ArrangeBelow(*first.Parent());
  skillSelectBg->SetWorldPosition(first.WorldPosition());
}

void DlgDragonMapInfo::ShowDragon() {
  const auto& ui = UISystem::Instance();
  const auto& rules = DataSystem::Instance();
  textName->text = UISystem::GetDragonName(dragonID_);
  imageCamp->sprite = ui.GetDragonCampIco(dragonID_);
  textCamp->text = ui.GetDragonCampName(dragonID_);
  CardParts::ShowStars(*panelStar, rules.GetHasDragonMaxStar(dragonID_), 60);
  const int32_t quality = CardParts::QualityOf(dragonID_);
  CardParts::ShowQuality(topBg, topBgList, quality);
  CardParts::ShowQuality(imageQuality, sprQualityList, quality);
  CardParts::ShowQuality(levelBarBg, levelBarBgList, quality);
  shinyQuality->SetEnabled(CardParts::Shines(quality));
  textQuality->text = ui.GetDragonQualityName(dragonID_);
  textQuality->colour = ui.GetDragonQualityColor(dragonID_);
  image3D->InitData(dragonID_);
  teamMark->SetActive(rules.SupDragonInTeam(dragonID_));
}

void DlgDragonMapInfo::SetDragonDataInfo(int32_t level) {
  // One call fills the numbers and returns the power. UILevelUp passes run_.nowLevel, so that both
  // follow the step just taken.
  textPower->text = engine::NumberText(numbers->SetDragonDataInfo(dragonID_, level), "N0");
}
void DlgDragonMapInfo::ToggleNumbers() {
  dragonInfoView->SetActive(!dragonInfoView->ActiveSelf());
  dragonInfoCtrlIco->SetRotation({0, 0, dragonInfoView->ActiveSelf() ? 180 : 0});
}

// --- the main button ---

DlgDragonMapInfo::Mode DlgDragonMapInfo::DueMode() const {
  const auto& rules = DataSystem::Instance();
  // As long as no break is due, levels can be bought. A break that is due but not yet allowed asks
  // for a star first.
  if (!rules.DragonNeedBreak(dragonID_, run_.nowLevel)) return Mode::levelUp;
  return rules.DragonCanBreak(dragonID_, run_.nowLevel) ? Mode::breakUp : Mode::addStar;
}

void DlgDragonMapInfo::SetBtnState(Mode mode) {
  btnLevelUp->SetActive(mode == Mode::levelUp);
  btnBreak->SetActive(mode == Mode::breakUp);
  btnAdvanced->SetActive(mode == Mode::addStar);
  imgLevelUpCoin->SetActive(mode == Mode::levelUp);
  imgBreakStone->SetActive(mode == Mode::breakUp);
  for (Widget price : {Widget(imgDragonLvExp), Widget(textLevelUpCoin), Widget(textDragonLvExp)})
    price->SetActive(mode != Mode::addStar);
  SetShown(textWhyStar, mode == Mode::addStar);
  // Has to follow the general switching above: ShowLevelPrice may hide the coin and its price
  // again. The mark appears only when what the button offers can be done now.
  btnMark->SetActive(mode == Mode::levelUp   ? ShowLevelPrice()
                     : mode == Mode::breakUp ? ShowBreakPrice()
                                             : ShowStarNeed());
  SetDragonMoneyInfo(mode);
}

// A button that can't be paid for is grey, but answers: its alert says what is lacking.
bool DlgDragonMapInfo::ShowLevelPrice() {
  const int32_t gold = run_.NextGold();
  const bool isMax = DataSystem::DragonIsMaxLv(dragonID_, run_.nowLevel);
  const bool hasGold = CardParts::ShowPrice(*textLevelUpCoin, EPlayerResType::Gold, gold);
  const bool hasExp =
      CardParts::ShowPrice(*textDragonLvExp, EPlayerResType::DragonLvExp, run_.NextDragonLvExp());
  // A level that costs no gold shows only the price in experience, and at the highest level the
  // gold price is hidden too.
  SetShown(imgLevelUpCoin, gold != 0 && !isMax);
  SetShown(textLevelUpCoin, gold != 0 && !isMax);
  const bool canPay = hasGold && hasExp && !isMax;
  SetGrey(btnLevelUp, !canPay);
  return canPay;
}
bool DlgDragonMapInfo::ShowBreakPrice() {
  // A level that was bought on a card may lie beyond the break that is due.
  const int32_t level = DataSystem::DragonLvIsBreakLv(run_.nowLevel)
                            ? run_.nowLevel
                            : DataSystem::Instance().GetDragonBreakLv(dragonID_);
  const auto price = CfgMgr::GetRecordById<Config::dragon_break_exp>(level);
  // Kept for BreakBtnClickListener, which checks these two costs and sends them with its request.
  costBreakStone_ = price->stone();
  costBreakExp_ = price->exp();
  const bool hasStones =
      CardParts::ShowPrice(*textLevelUpCoin, EPlayerResType::DragonBreakStone, costBreakStone_);
  const bool hasExp = CardParts::ShowPrice(*textDragonLvExp, EPlayerResType::DragonLvExp, costBreakExp_);
  SetGrey(btnBreak, !(hasStones && hasExp));
  return hasStones && hasExp;
}
bool DlgDragonMapInfo::ShowStarNeed() {
  // No entry of the player is needed for the question: an id and the best star owned make up the
  // dragon that is asked about.
  Msg::DragonEntity best;
  best.set_id(dragonID_);
  best.set_star(DataSystem::Instance().GetHasDragonMaxStar(dragonID_));
  const bool hasAll = best.star() >= DataSystem::GetDragonMaxStar(dragonID_);
  textWhyStar->text = UISystem::GetText(hasAll ? "TEXT_MAX_LEVEL" : "TEXT_LEVEL_UP_NEED_STAR");
  const bool canAdd = DataSystem::CheckAddStarState(best, Player().GetAllDragonEntity());
  SetUsable(btnAdvanced, canAdd);
  return canAdd;
}

void DlgDragonMapInfo::SetDragonMoneyInfo(Mode mode) {
  // Levels are paid in gold and experience, the other two modes show experience and break stones.
  // Without a scene the test stops before the exchange, so nothing is noted as shown.
  const bool gold = mode == Mode::levelUp;
  // The bar slides in anew each time it is told, which it shouldn't at every tap.
  if (!GamePlayScene::Instance || std::exchange(barShowsGold_, gold) == gold) return;
  if (gold)
    GamePlayScene::Instance->uiMoneyInfo->ShowGoldExp();
  else
    GamePlayScene::Instance->uiMoneyInfo->ShowExpBreakStone();
}

// --- levels ---

void DlgDragonMapInfo::PointDown() {
  // The press calls UILevelUp for its steps, which answers true only after a step was taken.
  hold_.Press(*this, [this] { return UILevelUp(); });
}
void DlgDragonMapInfo::PointUp() {
  if (hold_.Release()) ClickLevelUp();
}
void DlgDragonMapInfo::DropPress() {
  // Unlike PointUp this leaves the buttons alone, since the dialog is closing or about to show
  // another dragon.
  if (hold_.Cancel()) run_.Report();
}
void DlgDragonMapInfo::ClickLevelUp() {
  // The level reached may make a break due, so the button is chosen anew.
  if (run_.Report()) SetBtnState(DueMode());
}

bool DlgDragonMapInfo::UILevelUp() {
  if (!run_.IsOwned() || !run_.IsBelow(GameCfg::MaxSupDragonLevel)) return false;
  // A break due at this level stops the steps. SetBtnState hides the level button under the
  // finger, so the press is ended here through PointUp, which also leads to the report of the
  // steps before.
  if (const Mode mode = DueMode(); mode != Mode::levelUp) {
    SetBtnState(mode);
    PointUp();
    return false;
  }
  // Redraws the prices, so that the one the player can't pay turns red.
  if (!run_.CanPayGold() || !run_.CanPayDragonLvExp()) {
    SetBtnState(Mode::levelUp);
    return false;
  }
  if (!run_.Step(Player().GetRes(EPlayerResType::DragonLvExp))) return false;

  // Only what a level changes is redrawn, not the choice of button. A break that this step made
  // due is noticed by DueMode at the next step or in ClickLevelUp.
  uiLevel->SetLevel(run_.nowLevel);
  uiLevel->SetProgress(run_.Progress());
  uiLevel->MaxLevel(DataSystem::DragonIsMaxLv(dragonID_, run_.nowLevel));
  btnMark->SetActive(ShowLevelPrice());
  SetDragonDataInfo(run_.nowLevel);
  Celebrate(*levelUpEffect);
  return true;
}

// A hold takes steps faster than these end: what is under way plays on.
void DlgDragonMapInfo::Celebrate(engine::Object& effect) {
  if (powerPunch_) return;
  powerPunch_ = engine::PunchScale(textPower->object().Parent(), engine::Vec3(0.18f), 0.3f, 4);
  // Hidden first, so that an effect still shown from the last time starts again.
  effect.Hide();
  effect.Show();
}

// --- breaks and stars ---

void DlgDragonMapInfo::BreakBtnClickListener() {
  auto& ui = UISystem::Instance();
  // The costs are those ShowBreakPrice noted last. The first thing lacking gives the alert:
  // stones, then experience, then the star.
  if (!Player().EnoughRes(EPlayerResType::DragonBreakStone, costBreakStone_))
    return ui.ShowAlertTableText("TEXT_DRAGON_BREAK_STONE_ERR");
  if (!Player().EnoughRes(EPlayerResType::DragonLvExp, costBreakExp_))
    return ui.ShowAlertTableText("TEXT_DRAGON_EXP_ERR");
  if (!DataSystem::Instance().DragonCanBreak(dragonID_))
    return ui.ShowAlertTableText("TEXT_LEVEL_UP_NEED_STAR");

  Msg::BreakDragon request;
  request.set_id(dragonID_);
  request.set_breaklv(DataSystem::GetDragonNearBreakLv(run_.nowLevel));
  request.set_costdragonlvexp(costBreakExp_);
  request.set_costbreakstone(costBreakStone_);
  // Takes id and costs from the request and not from the dialog, which may show another dragon by
  // the time the reply comes. The new break level is stored before the event, so listeners already
  // find it.
  Request(request, [](const Msg::BreakDragonResponse& reply, const Msg::BreakDragon& asked) {
    const auto id = int32_t(asked.id());
    if (const auto* growth = Player().dragonLvs.Find(id)) (*growth)->set_breaklv(reply.newbreaklv());
    Player().SendEvent(EEventType::DragonMapBreak, id, reply.newbreaklv());
    Player().CostRes(EPlayerResType::DragonBreakStone, asked.costbreakstone());
    Player().CostRes(EPlayerResType::DragonLvExp, asked.costdragonlvexp());
  }).Then(this, [this, id = dragonID_](auto reply) {
    // The redraw is for the dialog alone: it is left out without a reply, after closing, or when
    // another dragon was chosen meanwhile.
    if (reply && IsOpen() && id == dragonID_) OnBroken();
  });
}
void DlgDragonMapInfo::OnBroken() {
  SetBtnState(Mode::levelUp);
  SetDragonDataInfo(run_.nowLevel);
  // True lets the skills that gained a level play their effect.
  InitDragonSKillInfo(true);
  // Celebrate does nothing while a punch is under way. Without this, a break soon after a level
  // would show no effect.
  powerPunch_.Complete();
  Celebrate(*breakEffect);
  SoundEffectController::PlaySound(breakClip);
}

void DlgDragonMapInfo::GoToAddStar() {
  if (IsDlgOpen<DlgTeamInfo>()) DialogExt::DlgCommon(DialogObject(DlgTeamInfo::DlgName))->Close();
  Close();
  // Set before the other dialog opens, as its opening reads this to choose the main card.
  DlgAddStar::defaultMainDragonID = dragonID_;
  OpenDlg<DlgAddStar>();
}

// --- copies ---

void DlgDragonMapInfo::AddDragonCard() {
  // A move still under way would pull the row away from its start, where it is put below.
  cardsMove_.Kill();
  ClearRows(objDragonCardContent);
  objDragonCardContent->rect()->SetAnchored(engine::Vec2(0));
  cardListCount_ = cardListCountIdx_ = 0;
  const auto add = [this](int32_t count, int32_t star) {
    AddRow(objDragonCardContent, dragonCardItem)
        .Find<UIDragonCardSmallWithCount>()
        ->InitData(dragonID_, count, star);
    ++cardListCount_;
  };
  // A lit dragon gets a single card with the number of its entries in stagelitdragons, and -1 in
  // place of a star. Other dragons get a card for each star at which copies are left.
  if (MemDragonMap::IsLitDragon(dragonID_)) {
    add(int32_t(std::ranges::count(Player().extInfo.stagelitdragons(), dragonID_, &Msg::DragonPosEntity::id)),
        -1);
  } else if (const DragonEntities* owned = Player().dragons.Find(dragonID_)) {
    for (auto& entry : *owned)
      if (entry->num() > 0) add(entry->num(), entry->star());
    // The empty cards count as well: two real ones are filled up to five, which leaves nothing to
    // scroll.
    for (; cardListCount_ < cardsInView; ++cardListCount_) AddRow(objDragonCardContent, dragonCardItemEmpty);
  }
  RefreshCardLRBtn();
}
void DlgDragonMapInfo::RefreshCardLRBtn() {
  SetUsable(cardBtnL, cardListCountIdx_ > 0);
  // With seven cards the index runs from 0 to 7 - 5 = 2. Fewer than five, as for a lit dragon,
  // make the limit negative and the right arrow stays off.
  SetUsable(cardBtnR, cardListCountIdx_ < cardListCount_ - cardsInView);
}
void DlgDragonMapInfo::MoveCards(int32_t by) {
  // The ends aren't tested here; RefreshCardLRBtn switches off the arrow that would lead beyond
  // them.
  cardListCountIdx_ += by;
  cardsMove_.Kill();
  // The goal comes from the index and not from the present place, so quick taps add up correctly:
  // index 2 leads to -368.
  cardsMove_ = engine::MoveAnchoredTo(objDragonCardContent, {-cardPitch * float(cardListCountIdx_), 0}, 0.2f);
  RefreshCardLRBtn();
}

// --- skills ---

void DlgDragonMapInfo::InitDragonSKillInfo(bool updateView) {
  const auto ids = DataSystem::GetDragonSkillIds(dragonID_),
             maxLvs = DataSystem::GetDragonSkillMaxLv(dragonID_);
  const auto levels = DataSystem::Instance().GetDragonSkillLvs(dragonID_);
  // Ids, highest levels and present levels go together by slot, and skillItemList needs an item
  // for each, or at() throws. An id of -1 is an empty slot and hides its item.
  for (size_t slot = 0; slot < ids.size(); ++slot) {
    auto& item = *skillItemList.at(slot);
    item.object().SetActive(ids[slot] != -1);
    if (ids[slot] == -1) continue;
    // Only these two kinds can be used yet; the others are filled in and then marked as opening
    // later.
    const bool isOpen = ESkillType(slot) == ESkillType::Weapon || ESkillType(slot) == ESkillType::Property;
    // Asked before SetSkillInfo gives the item its new level, as afterwards there would be no old
    // one to compare with.
    if (updateView && isOpen && item.IsSkillLevelUp(ids[slot], levels[slot].lv)) item.ShowLevelUpEffect();
    item.SetSkillInfo(dragonID_, ids[slot], maxLvs[slot], int32_t(slot), levels[slot].lv,
                      levels[slot].nextUpGrade);
    if (!isOpen) item.SkillOpenLater();
  }
  UpdateSkillInfo(currSelectSkillIdx_);
}
void DlgDragonMapInfo::SkillItemClickListener(int32_t idx) {
  if (idx == currSelectSkillIdx_) return;
  // The item and the frame have different parents, so the item's place is converted into the space
  // the frame moves in.
  const float x = skillSelectBg->Parent()->ToLocal(skillItemList.at(size_t(idx))->object().WorldPosition()).x;
  frameMove_.Kill();
  // A tenth of a second for each slot passed: from slot 0 to slot 3 takes 0.3 seconds. This needs
  // the old index, so the new one is stored afterwards.
  frameMove_ =
      engine::MoveTo(skillSelectBg, engine::Axis::x, x, float(std::abs(currSelectSkillIdx_ - idx)) * 0.1f);
  currSelectSkillIdx_ = idx;
  UpdateSkillInfo(idx);
}
void DlgDragonMapInfo::UpdateSkillInfo(int32_t idx) {
  const auto& item = *skillItemList.at(size_t(idx));
  const bool has = item.object().ActiveSelf();  // a hidden slot still holds the texts of another dragon
  skillSelectBg->SetActive(has);
  skillInfoTxt1->text = has ? item.SkillDes : "";
  skillInfoTxt2->text = has ? item.SkillNextUpGrade : "";
  // Back to the start, or a new text would open where the last one was left.
  skillDesView->ScrollTo(engine::Vec2(0));
}

FIELDS(DlgDragonMapInfo, textName, textCamp, textQuality, textPower, imageCamp, topBg, imageQuality,
       levelBarBg, topBgList, sprQualityList, levelBarBgList, shinyQuality, panelStar, teamMark, image3D,
       numbers, dragonInfoView, dragonInfoCtrlBtn, dragonInfoCtrlIco, uiLevel, btnLevelUp, btnBreak,
       btnAdvanced, btnMark, imgLevelUpCoin, imgBreakStone, imgDragonLvExp, textLevelUpCoin, textDragonLvExp,
       textWhyStar, levelUpEffect, breakEffect, breakClip, objDragonCardContent, dragonCardItem,
       dragonCardItemEmpty, cardBtnL, cardBtnR, skillItemList, skillSelectBg, skillInfoTxt1, skillInfoTxt2,
       skillDesView, PointDown, PointUp)

}  // namespace VelGame
