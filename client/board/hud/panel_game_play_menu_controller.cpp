/*
 * Builds the play scene's menu from a table of buttons, dialogs and unlock rules, and counts the
 * dragons on the stage in two rows of marks. Player events lead to the Check methods, which set a
 * button's red point and for some also a notice; the button's markChanged then leads to
 * MarkMenuButtons, which sums the points up on the menu buttons. OpenMenu is the one switch for
 * both directions and keeps picture, shade, drawer and animation in step with isOpen_. The rows
 * need InitMemPlayer before they can show a count.
 */
#include "client/board/hud/panel_game_play_menu_controller.h"

#include "client/arena/dlg_arena.h"
#include "client/arena/dlg_challenge_tower.h"
#include "client/arena/dlg_ranking_list.h"
#include "client/board/drawer/ui_merge_view.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scrolls/dlg_extract_merge_scroll.h"
#include "client/board/scrolls/dlg_merge_scroll.h"
#include "client/core/sound_effect_controller.h"
#include "client/data/data_system.h"
#include "client/data/mem_item.h"
#include "client/services/dlg_achievement_list.h"
#include "client/services/dlg_daily_task.h"
#include "client/services/dlg_setup.h"
#include "client/services/dlg_seven_day_award.h"
#include "client/services/mail_dialogs.h"
#include "client/shop/dlg_shop.h"
#include "client/shop/iap_system.h"
#include "client/shop/offer_shops.h"
#include "client/stages/dlg_affirm_back.h"
#include "client/team/dlg_add_star.h"
#include "client/team/dlg_graduate_school.h"
#include "client/team/dlg_team_info.h"
#include "client/ui/dialog.h"
#include "client/ui/panel_dialog_controller.h"
#include "client/ui/ui_popup_windows.h"
#include "client/ui/ui_system.h"
#include "client/ui/widgets.h"

namespace VelGame {

// The drawer of board cards; none in a scene without one.
static UIMergeView* Drawer() {
  auto* scene = GamePlayScene::Instance.Get();
  return scene ? scene->uiMergeView.Get() : nullptr;
}

using Popup = UIPopupItem::UIPopupEnum;

// --- the buttons and what lies behind them ---

struct PanelGamePlayMenuController::Entry {
  // A pointer to the member, not the button itself, so that one static table serves whichever menu
  // asks; it is resolved with this->*entry.button and may give none.
  Item PanelGamePlayMenuController::* button;
  std::string_view dialog;
  std::optional<Msg::EUnlockFuncType> unlock = {};  // none: always there
  bool clearsPoint = false;                         // a tap takes its red point away
};
const std::vector<PanelGamePlayMenuController::Entry>& PanelGamePlayMenuController::Entries() {
  using Menu = PanelGamePlayMenuController;
  // Built once and not changed afterwards, which the tap handlers rely on: they keep references to
  // its entries. A button that is missing here gets no dialog, no lock and no part in
  // MarkItemCount. Two buttons may name the same dialog, as iapShop and drawMSMenuItem do.
  static const std::vector<Entry> entries{
      {&Menu::teamMenuItem, DlgTeamInfo::DlgName, Msg::EUFDragon, true},
      {&Menu::backMenuItem, DlgAffirmBack::DlgName, Msg::EUFRetrun, true},
      {&Menu::addStarMenuItem, DlgAddStar::DlgName, {}, true},
      {&Menu::setupMenuItem, DlgSetup::DlgName},
      {&Menu::addRankingItem, DlgRankingList::DlgName},
      {&Menu::addMailItem, DlgMailList::DlgName},
      {&Menu::graduateItem, DlgGraduateSchool::DlgName, Msg::EUFGraduate, true},
      {&Menu::addAchievementMenuItem, DlgAchievementList::DlgName, Msg::EUFAchievement},
      {&Menu::addMergeScroll, DlgMergeScroll::DlgName},
      {&Menu::challengeTower, DlgChallengeTower::DlgName, Msg::EUFTower},
      {&Menu::sevenDay, DlgSevenDayAward::DlgName, Msg::EUFLoginAward},
      {&Menu::addDailyTask, DlgDailyTask::DlgName, Msg::EUFDailyQeust},
      {&Menu::iapShop, DlgIAPShopNew::DlgName, Msg::EUFIAP},
      {&Menu::drawMSMenuItem, DlgIAPShopNew::DlgName, Msg::EUFMergeScroll},
      {&Menu::shopMenuItem, DlgShop::DlgName, Msg::EUFMarketShop},
      {&Menu::arenaMenuItem, DlgArena::DlgName, Msg::EUFArena},
  };
  return entries;
}

// No scroll is active, so there is none to unroll: the player may choose one.
static void OfferScrolls() {
  if (DataSystem::Instance().IsUnlockFunc(Msg::EUFMergeScroll))
    OpenDlg<DlgExtractMergeScroll>();
  else
    UISystem::Instance().ShowAlertTableText("TEXT_NO_SCROLL_YET");
}

void PanelGamePlayMenuController::OnStarted() {
  if (imageMenuBg) OnTap(imageMenuBg, this, [this] { CloseMenu(); });
  if (btnMenu) OnTap(btnMenu, this, [this] { OpenMenu(); });
  if (btnMenu2Click)
    OnTap(btnMenu2Click, this, [this] {
      // While the drawer counts as open, the menu waits in IE_PlayTween, which looks at the drawer
      // again before it opens anything. With the drawer closed or absent the tap switches the menu
      // at once.
      if (auto* drawer = Drawer(); drawer && drawer->IsBoardShowState())
        Start(IE_PlayTween());
      else
        OpenMenu();
    });
  for (auto& entry : Entries()) {
    const Item item = this->*entry.button;
    if (!item) continue;
    // Each change of a point recounts them all, so the Check methods needn't care about the menu
    // buttons.
    item->markChanged.Add(this, &PanelGamePlayMenuController::MarkMenuButtons);
    // The item is captured by value, the entry by reference into the static table.
    OnTap(item, this, [this, item, &entry] {
      if (entry.clearsPoint) RemoveButtonTag(item);
      CloseMenuAndOpenDlg(std::string(entry.dialog));
      // Must follow the attempt to open: only a dialog that is still not open afterwards shows
      // that there was nothing to unroll.
      if (item == addMergeScroll && !IsDlgOpen(entry.dialog)) OfferScrolls();
    });
  }
  Player().AddListener(this, &PanelGamePlayMenuController::GameDataEvent);
  InitLockState();
}

// --- opening and closing ---

void PanelGamePlayMenuController::OpenMenu() {
  // Flips the state first; everything below follows the local copy. A closed menu gives open =
  // true and picture 0, an open one gives false and picture 1. A list with too few pictures leaves
  // the button as it is.
  const bool open = isOpen_ = !isOpen_;
  if (const size_t picture = open ? 0 : 1; btnMenu && picture < btnImages.size())
    btnMenu->object().Find<engine::Image>()->sprite = btnImages[picture];
  menuObjects->SetActive(open);
  imageMenuBg->SetActive(open);
  if (const auto shade = object().Find<engine::Image>()) shade->SetEnabled(open);
  // Has to come before PlayTween, which passes over inactive children: a function unlocked since
  // the last opening would otherwise miss its fade.
  InitLockState();
  if (open) {
    SoundEffectController::PlaySound(openMenuAudioClip);
    PlayTween();
  } else {
    CloseTween();
  }
  // The drawer is moved out of sight while the menu is open and comes back when it closes, without
  // a change to its own open or closed state.
  if (auto* drawer = Drawer()) drawer->FakeShow(!open);
}
void PanelGamePlayMenuController::CloseMenu() {
  // OpenMenu is a toggle, so without this check closing a closed menu would open it.
  if (isOpen_) OpenMenu();
}
void PanelGamePlayMenuController::CloseMenuAndOpenDlg(const std::string& dlgName) {
  // Closes first, so that the drawer is back and the shade is gone before the dialog appears. An
  // empty name just closes the menu.
  CloseMenu();
  if (!dlgName.empty()) UISystem::Instance().OpenDlg(dlgName);
}
// The drawer needs that long to close.
engine::Routine PanelGamePlayMenuController::IE_PlayTween() {
  co_await engine::Seconds(0.55f);
  // If the drawer is still open, or open again, after the wait, the menu stays as it is.
  if (auto* drawer = Drawer(); !drawer || !drawer->IsBoardShowState()) OpenMenu();
}

void PanelGamePlayMenuController::CloseTween() {
  if (seq_) imageMenuBg->SetScale(backdropScale_);  // or the next opening would end half grown
  seq_.Kill();
}
void PanelGamePlayMenuController::PlayTween() {
  // Has to come before the scale is read below: it ends an animation that is still running and
  // gives the backdrop its full size back.
  CloseTween();
  backdropScale_ = imageMenuBg->Scale();
  imageMenuBg->SetScale(0);
  seq_ = engine::Sequence(this);
  // The backdrop grows for 0.25 seconds; the interval then keeps the sequence going until 0.45.
  seq_.Append(engine::ScaleTo(imageMenuBg, backdropScale_, 0.25f)).Interval(0.2f);
  // Counts only the children that fade, so hidden ones leave no gap in the rhythm.
  int32_t shown = 0;
  for (size_t i = 0; i < menuObjects->ChildCount(); ++i) {
    const auto child = menuObjects->Child(i);
    const auto group = child->Find<engine::CanvasGroup>();
    if (!group || !child->IsActive()) continue;
    group->alpha = 0;
    // Each fade starts 0.005 seconds after the one before, once the backdrop has grown. The first
    // runs from 0.25 to 0.375 seconds, the eleventh, with shown at 10, from 0.3 to 0.425.
    seq_.Insert(0.25f, engine::Fade(group, 1, 0.125f).After(float(shown++) * 0.005f));
  }
}

void PanelGamePlayMenuController::InitLockState() {
  for (auto& entry : Entries()) {
    const Item item = this->*entry.button;
    if (!item) continue;
    // An entry without an unlock rule keeps whatever state it already has.
    if (entry.unlock) item->object().SetActive(DataSystem::Instance().IsUnlockFunc(*entry.unlock));
  }
  // The groups come last because they judge by the active flags that the loop above has just set.
  for (auto& group : menuObjects->FindAllBelow<PanelGamePlayMenuItemController>(true)) group->InitShowData();
}
void PanelGamePlayMenuItemController::InitShowData() {
  const auto buttons = items->FindAllBelow<MenuItemController>(true);
  // A group without any buttons is hidden too, since any_of over nothing is false.
  object().SetActive(std::any_of(buttons.begin(), buttons.end(),
                                 [](auto& button) { return button->object().ActiveSelf(); }));
}

// --- red points ---

// Answers whether the button has its point now.
static bool ShowPoint(engine::Ref<MenuItemController> button, bool on) {
  // A missing button is passed over, but the answer is still the condition itself. A caller can
  // therefore hand it straight to ShowNotice, and the notice doesn't depend on the button.
  if (button && on) button->ShowCircleTag();
  if (button && !on) button->HideCircleTag();
  return on;
}
int32_t PanelGamePlayMenuController::MarkItemCount() const {
  // The menu buttons aren't in the table, so their own points are not counted; otherwise a point
  // there would keep itself alive.
  const auto isMarked = [this](auto& entry) {
    const Item item = this->*entry.button;
    return item && item->IsMarked();
  };
  return int32_t(std::count_if(Entries().begin(), Entries().end(), isMarked));
}
void PanelGamePlayMenuController::MarkMenuButtons() {
  const bool any = MarkItemCount() > 0;
  ShowPoint(btnMenu, any);
  ShowPoint(btnMenu2, any);
}

// A notice slides in with a new point and goes with it.
static void ShowNotice(Popup kind, bool on) {
  const auto notices = UISystem::Instance().uiPopupWindows;
  // AddPopupWindowsOnlyOne is used because the checks run again and again while the reason for the
  // notice still holds.
  if (notices && on) notices->AddPopupWindowsOnlyOne(kind);
  if (notices && !on) notices->RemvePopupWindows(kind);
}

void PanelGamePlayMenuController::CheckGraduateSchoolUpdatePoint() {
  ShowPoint(graduateItem, DlgGraduateSchool::IfItemCanUpdate());
}

// The order of the questions matters. A dragon at its highest level is out at once, and one that
// needs a break is judged by the break alone, even if IsCanLevel would say yes.
static bool CanGrow(const Msg::DragonPosEntity& dragon) {
  const auto& rules = DataSystem::Instance();
  const int32_t id = dragon.id();
  if (rules.DragonIsMaxLv(id)) return false;
  if (rules.DragonNeedBreak(id)) return rules.DragonCanBreak(id) && rules.IsCanBreak(id);
  return rules.IsCanLevel(id);
}
// Looks only at the super dragons on the stage; with none there the answer is false.
static bool CanTeamGrow() { return std::ranges::any_of(Player().extInfo.stagesupdragons(), CanGrow); }
// The team's button has one point for two reasons. Each has its own notice.
void PanelGamePlayMenuController::CheckDragonUpdatePoint() {
  const bool can = CanTeamGrow();
  ShowNotice(Popup::UpgradeDragon, can);
  // Growth alone settles the point, so the shards are left unasked here. Otherwise the shard check
  // decides, and it also clears the point when neither reason holds.
  if (can)
    ShowPoint(teamMenuItem, true);
  else
    CheckDragonShardPoint();
}
void PanelGamePlayMenuController::CheckDragonShardPoint() {
  const auto& player = Player();
  // Each kind of shard has to reach the number by itself, as amounts of different kinds aren't
  // added up. Only the first item found for the id counts, and holding none is a plain no.
  const auto canSplice = [&](int32_t shard) {
    const auto held = player.FindItemByID(shard);
    return !held.empty() && held[0]->num() >= GameCfg::SpliceDragonShardMaxNum;
  };
  const bool can = canSplice(GameCfg::ItemDragonQualityShard1) ||
                   canSplice(GameCfg::ItemDragonQualityShard2) || canSplice(GameCfg::ItemDragonQualityShard3);
  ShowNotice(Popup::DragonShard, can);
  // Growth is asked again here because an ItemAdd event comes straight to this method: too few
  // shards must not take away a point that a growing dragon has earned.
  ShowPoint(teamMenuItem, can || CanTeamGrow());
}

void PanelGamePlayMenuController::CheckMSUpdatePoint() {
  if (!DataSystem::Instance().IsUnlockFunc(Msg::EUFIAP)) return;
  const auto shop = GetDlg<DlgIAPShopNew>();
  // Without a shop dialog to ask, the result is false, which takes both the point and the notice
  // away.
  const bool can = shop && shop->CheckMSRedPoint();
  ShowNotice(Popup::MergeScroll, ShowPoint(drawMSMenuItem, can));
}
// For a scroll item that has just been added: sets point and notice without asking the shop
// dialog.
void PanelGamePlayMenuController::AddMSUpdatePoint() {
  if (DataSystem::Instance().IsUnlockFunc(Msg::EUFIAP))
    ShowNotice(Popup::MergeScroll, ShowPoint(drawMSMenuItem, true));
}
void PanelGamePlayMenuController::CheckMailUpdatePoint() {
  ShowPoint(addMailItem, DataSystem::Instance().CheckMailNotReceive());
}
void PanelGamePlayMenuController::CheckDailyQuestUpdatePoint() {
  ShowPoint(addDailyTask, Player().hasDailyQuest);
}
void PanelGamePlayMenuController::CheckAchievementUpdatePoint() {
  const auto& player = Player();
  const auto notices = UISystem::Instance().uiPopupWindows;
  // This notice carries the number of rewards, so it goes through AddPopupWindows instead of
  // ShowNotice when it is added. Only the removal can use the common way.
  if (!ShowPoint(addAchievementMenuItem, player.hasAchievementRewards))
    ShowNotice(Popup::Achievement, false);
  else if (notices)
    notices->AddPopupWindows(Popup::Achievement, player.achievementRewardsNum);
}
void PanelGamePlayMenuController::CheckDragonAddStarPoint(DragonEntityPtr en) {
  const auto all = Player().GetAllSuperDragonEntity();
  // Each dragon is judged against the player's whole list, so the list is fetched once and shared
  // by all the checks.
  const auto canRise = [&](auto& dragon) { return DataSystem::CheckAddStarState(*dragon, all); };
  // The given dragon is tried first and spares the search when it is enough. If it isn't, or there
  // is none, the others can still keep the point.
  ShowPoint(addStarMenuItem, (en && canRise(en)) || std::ranges::any_of(all, canRise));
}
void PanelGamePlayMenuController::CheckIAPShopUpdatePoint() {
  const auto& shop = IAPSystem::Instance();
  ShowPoint(iapShop, shop.IsCanGetDailyFreeGift() || shop.IsCanGetMonthlyCard() ||
                         shop.IsCanGetBigMonthlyCard() || shop.IsCanGetIAPSeventDay());
}

void PanelGamePlayMenuController::CheckAllRedPoint() {
  // A round that is still running is not started a second time; a call during it is dropped, not
  // queued.
  if (object().IsActive() && !co_checkRedPoint_) co_checkRedPoint_ = Start(IE_CheckAllRedPoint());
}
engine::Routine PanelGamePlayMenuController::IE_CheckAllRedPoint() {
  CheckGraduateSchoolUpdatePoint();
  CheckMailUpdatePoint();
  CheckDailyQuestUpdatePoint();
  CheckAchievementUpdatePoint();
  CheckMSUpdatePoint();
  CheckDragonUpdatePoint();
  co_await engine::NextFrame();
  // The search through all super dragons gets a frame of its own, apart from the checks above and
  // the shop's below. It has no dragon to begin with here.
  CheckDragonAddStarPoint({});
  co_await engine::NextFrame();
  CheckIAPShopUpdatePoint();
}

void PanelGamePlayMenuController::GameDataEvent(EEventType type, const GEventArg& arg) {
  // Each event repeats only the checks that it can affect. Get gives null when the argument is
  // absent or of another type, and such an event is ignored.
  switch (type) {
    case EEventType::UpdatePlayerRes:
      if (const auto* changed = arg.Get<EPlayerResType>(0)) switch (*changed) {
          case EPlayerResType::Gold:
          case EPlayerResType::DragonLvExp:
          case EPlayerResType::DragonBreakStone:
            return CheckDragonUpdatePoint();
          case EPlayerResType::GraduateCoin:
            return CheckGraduateSchoolUpdatePoint();
          case EPlayerResType::GachaMergeScroll:
            return CheckMSUpdatePoint();
          default:
            return;
        }
      return;
    case EEventType::ItemAdd:
      // Two things can be missing: the argument itself, or the item that its reference should
      // hold.
      if (const auto* item = arg.Get<engine::Ref<MemItem>>(0); !item || !*item)
        return;
      else if ((*item)->IsDragonShard())
        return CheckDragonShardPoint();
      else if ((*item)->IsGachaMergeScroll())
        return AddMSUpdatePoint();
      return;
    case EEventType::AppendNewDragon:
      if (const auto* dragon = arg.Get<DragonEntityPtr>(0);
          dragon && !MemDragonMap::IsLitDragon((*dragon)->id()))
        CheckDragonAddStarPoint(*dragon);
      return;
    case EEventType::GetMailAttach:
    case EEventType::NotifyNewMail:
      return CheckMailUpdatePoint();
    case EEventType::CheckMSMenu:
      return CheckMSUpdatePoint();
    case EEventType::CheckDailyQuestMenu:
      return CheckDailyQuestUpdatePoint();
    case EEventType::CheckAchievementMenu:
      return CheckAchievementUpdatePoint();
    default:
      return;
  }
}

// --- PanelGamePlayBottomInfo ---

void PanelGamePlayBottomInfo::InitMemPlayer(engine::Ref<MemPlayer> memPlayer, engine::Ref<MemGamePlay>) {
  // Taking the listener off first lets this be called again, with another player or the same one,
  // without counting a change twice. The new player must not be none.
  if (memPlayer_) memPlayer_->RmListener(this, &PanelGamePlayBottomInfo::OnGameEvent);
  memPlayer_ = memPlayer;
  memPlayer_->AddListener(this, &PanelGamePlayBottomInfo::OnGameEvent);
  // The rows are built before the counts are shown, because ShowCounts and Count take the number
  // of places from the row's children.
  BuildRow(*smallDragonIndicator, int32_t(memPlayer_->GetRes(EPlayerResType::MaxLitDragonNum)));
  BuildRow(*superDragonIndicator, int32_t(memPlayer_->GetRes(EPlayerResType::MaxSupDragonNum)));
  smallDragonCount_ = memPlayer_->extInfo.stagelitdragons_size();
  superDragonCount_ = memPlayer_->extInfo.stagesupdragons_size();
  ShowCounts();
}

void PanelGamePlayBottomInfo::BuildRow(engine::Object& row, int32_t maximum) {
  engine::DestroyChildren(row);
  // Every child needs an Image, as ShowCounts uses it without a check.
  for (int32_t i = 0; i < maximum; ++i) row.AddChild("mark").Add<engine::Image>();
}
void PanelGamePlayBottomInfo::ShowCounts() {
  const auto show = [](engine::Object& row, int32_t count, const std::string& full,
                       const std::string& empty) {
    for (size_t i = 0; i < row.ChildCount(); ++i) {
      const auto mark = row.Child(i)->Find<engine::Image>();
      // The marks fill from the front: with a count of 2 and five marks, 0 and 1 are full and 2 to
      // 4 are empty.
      mark->sprite = int32_t(i) < count ? full : empty;
      // The size is taken anew after each change, since the two pictures may differ in size.
      mark->SetNativeSize();
    }
  };
  show(*smallDragonIndicator, smallDragonCount_, samllDragonIndicatorIco, smallDragonIndicatorBg);
  show(*superDragonIndicator, superDragonCount_, superDragonIndicatorIco, superDragonIndicatorBg);
}

void PanelGamePlayBottomInfo::OnGameEvent(EEventType type, const GEventArg& arg) {
  const auto* change = arg.Get<std::string>(0);
  const auto* id = arg.Get<int32_t>(1);
  // The event carries a word and then the dragon's id. Without both of them, or with a word other
  // than the two below, nothing is counted.
  if (type != EEventType::PlayerDragonChange || !change || !id) return;
  if (*change == "Add") AddDragonCount(*id);
  if (*change == "Remove") ReduceDragonCount(*id);
}
void PanelGamePlayBottomInfo::Count(int32_t id, int32_t change) {
  // The id alone tells the rows apart: up to and including MaxDragonStep it is a little dragon,
  // above that a super one.
  const bool isSuper = id > GameCfg::MaxDragonStep;
  int32_t& count = isSuper ? superDragonCount_ : smallDragonCount_;
  const int32_t places = int32_t((isSuper ? superDragonIndicator : smallDragonIndicator)->ChildCount());
  // Keeps the count between zero and the number of marks. In a row of five, adding to 5 leaves 5,
  // and removing from 0 leaves 0.
  count = std::clamp(count + change, 0, places);
  ShowCounts();
}

FIELDS(PanelGamePlayMenuController, btnImages, menuObjects, imageMenuBg, btnMenu, btnMenu2, btnMenu2Click,
       teamMenuItem, backMenuItem, addStarMenuItem, setupMenuItem, addRankingItem, addMailItem, graduateItem,
       addAchievementMenuItem, addMergeScroll, challengeTower, sevenDay, addDailyTask, iapShop,
       drawMSMenuItem, shopMenuItem, arenaMenuItem, openMenuAudioClip, OpenMenu, CloseMenu)
FIELDS(PanelGamePlayMenuItemController, items)
FIELDS(PanelGamePlayBottomInfo, smallDragonIndicator, superDragonIndicator, smallDragonIndicatorBg,
       samllDragonIndicatorIco, superDragonIndicatorBg, superDragonIndicatorIco)

}  // namespace VelGame
