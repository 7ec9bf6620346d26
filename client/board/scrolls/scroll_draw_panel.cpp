#include "client/board/scrolls/scroll_draw_panel.h"

#include "client/board/drawer/ui_merge_view.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scrolls/dlg_extract_merge_scroll.h"
#include "client/board/scrolls/draw_results.h"
#include "client/board/scrolls/hours_text.h"
#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/data/merge_scrolls.h"
#include "client/shop/offer_shops.h"
#include "client/ui/ui_system.h"
#include "engine/system/clock.h"

namespace VelGame {

using Res = EPlayerResType;
using Entries = google::protobuf::RepeatedPtrField<Msg::ItemEntity>;

void CloseShopOfDraws() {
  if (IsDlgOpen<DlgIAPShopNew>()) GetDlg<DlgIAPShopNew>()->Close();
}
static void OfferGems() { OpenDlg<DlgLackDiamond>(); }

void ScrollDrawPanel::OnCreated() {
  OnTap(Draw1TimeBtn, this, [this] { canGetScrollOne_ ? DrawOneScrollEvent() : OfferGems(); });
  OnTap(Draw10TimeBtn, this, [this] { canGetScrollTen_ ? DrawTenScrollEvent() : OfferGems(); });
  OnTap(PointBtn, this, [this] {
    if (canGetScrollUsePower_) return DrawOneScrollUsePowerEvent();
    UISystem::Instance().ShowAlertTableText("TEXT_MERGESCROLL_POWER_NUM_ERR");
  });
  OnTap(listBtn, this, [] {
    CloseShopOfDraws();
    OpenDlg<DlgExtractMergeScroll>();
  });
}
void ScrollDrawPanel::OnEnabled() {
  // Gems and tickets are sold right below it.
  Player().ListenWhileEnabled(this, &ScrollDrawPanel::SetBtnInfo, {EEventType::UpdatePlayerRes});
  Init();
}
void ScrollDrawPanel::OnDisabled() {
  isInitOver = false;
  scrollNum = 0;
  seq_.Kill();
}

void ScrollDrawPanel::Init() {
  isInitOver = false;
  PointInfoText->text = TableFormat("TEXT_MERGESCROLL_PRO_INFO", MergeScrolls::PowerOfASureDraw());
  SetBtnInfo();
  InitPowerData();
  asking_ = Start(GetScorlls());
}

engine::Routine ScrollDrawPanel::GetScorlls() {
  const auto reply = co_await MergeScrolls::List();
  if (!reply) co_return;
  listed(*reply);
  FreeNum = reply->freenum();
  const int64_t wait = std::max<int64_t>(reply->seconds(), 0);
  freeAt_ = engine::Clock::Now() + double(wait);
  if (FreeNum > 0 || wait > 0) pause_ = 0;
  FreeTime->text = HoursText(wait);
  SetBtnInfo();
  InitPowerData();
  Player().SendEvent(EEventType::CheckMSMenu);
  isInitOver = true;
  scrollNum = reply->items_size();
}

// In tickets when there are enough, else in gems. Answers whether the player can pay.
static bool ShowPrice(engine::Text& text, engine::Image& icon, int32_t tickets, int32_t gems) {
  const bool byTickets = Player().GetRes(Res::GachaMergeScroll) >= tickets;
  text.text = engine::NumberText(byTickets ? tickets : gems, "N0");
  icon.sprite = UISystem::GetPlayerResIcon(byTickets ? Res::GachaMergeScroll : Res::Gem);
  return byTickets || Player().GetRes(Res::Gem) >= gems;
}
void ScrollDrawPanel::SetBtnInfo() {
  isShowTime_ = FreeNum < 1;
  SetShown(FreeTime, isShowTime_);
  SetShown(FreeTimeStr, isShowTime_);
  canGetScrollOne_ =
      !isShowTime_ || ShowPrice(*Draw1TimeBtnText, *Draw1TimeBtnImage, 1, MergeScrolls::gemsOfOne);
  if (!isShowTime_) {
    Draw1TimeBtnText->text = TableText("TEXT_FREE");
    Draw1TimeBtnImage->sprite = UISystem::GetPlayerResIcon(Res::GachaMergeScroll);
  }
  canGetScrollTen_ = ShowPrice(*Draw10TimeBtnText, *Draw10TimeBtnImage, 10, MergeScrolls::gemsOfTen);
  offImageObj->SetActive(Player().GetRes(Res::GachaMergeScroll) < 10);
}

void ScrollDrawPanel::InitPowerData() {
  const int64_t power = Player().GetRes(Res::MSPower), needed = MergeScrolls::PowerOfASureDraw();
  const bool isFull = canGetScrollUsePower_ = power >= needed;
  PointText->text = engine::Format(isFull ? "<color=#00FF01FF>{0:N0}</color>/{1}" : "{0}/{1}", power, needed);
  PointProgramBar->SetScale({isFull ? 1 : power > 0 ? float(power) / float(needed) : 0, 1, 1});
  seq_.Kill();
  PointBtn->SetRotation(engine::Vec3(0));
  SetGrey(PointBtn, !isFull);
  if (!isFull) return;
  seq_ = engine::Sequence(this);
  seq_.Append(RotateTo(PointBtn, {0, 0, 5}, 0.15f))
      .Append(RotateTo(PointBtn, {0, 0, -5}, 0.3f))
      .Append(RotateTo(PointBtn, {0, 0, 0}, 0.15f))
      .Interval(1)
      .Loops(-1);
}

void ScrollDrawPanel::OnFrame() {
  if (!isShowTime_ || !isInitOver) return;
  const double now = engine::Clock::Now();  // frames lose time when the machine is slow or asleep
  FreeTime->text = HoursText(int64_t(std::ceil(freeAt_ - now)));
  if (now < freeAt_ + pause_ || asking_) return;
  // A server may grant no free draws, and the wait screen takes the taps: it is asked ever less often.
  freeAt_ = now;
  pause_ = std::min(pause_ * 2 + 1, 30);
  asking_ = Start(GetScorlls());
}

// --- drawing. What was paid for is presented even if the panel was closed meanwhile. ---

void ScrollDrawPanel::DrawOneScrollEvent() {
  MergeScrolls::DrawOne().Then(this, [this](auto reply) {
    if (!reply || reply->scrolls().empty()) return;
    FreeNum = std::max(FreeNum, 1) - 1;
    PresentEach(reply->scrolls());
  });
}
void ScrollDrawPanel::DrawOneScrollUsePowerEvent() {
  MergeScrolls::DrawByPower().Then(this, [this](auto reply) {
    if (reply && !reply->scrolls().empty()) PresentEach(reply->scrolls());
  });
}
void ScrollDrawPanel::DrawTenScrollEvent() {
  MergeScrolls::DrawTen().Then(this, [this](auto reply) {
    if (reply) PresentTen(reply->scrolls());
  });
}

void ScrollDrawPanel::PresentEach(const Entries& scrolls) {
  if (const auto dialog = GetDlg<DlgGetOneScroll>())
    for (const auto& drawn : MergeScrolls::Known(scrolls)) {
      dialog->SetShowOneTime();
      dialog->InitView(MergeScrolls::DragonOf(drawn));
      OpenDlg<DlgGetOneScroll>();
    }
  AfterDraw();
}
void ScrollDrawPanel::PresentTen(const Entries& scrolls) {
  const auto all = MergeScrolls::Known(scrolls);
  auto singly = all;
  if (!presentsLittleDragons)
    std::erase_if(singly,
                  [](auto& drawn) { return MemDragonMap::IsLitDragon(MergeScrolls::DragonOf(drawn)); });
  if (singly.empty()) {
    if (const auto ten = OpenDlg<DlgGetTenScroll>()) ten->SetView(scrolls);
  } else if (const auto one = GetDlg<DlgGetOneScroll>()) {
    one->SetShowNoGetDragonList(singly, all);
    OpenDlg<DlgGetOneScroll>();
  }
  AfterDraw();
}
void ScrollDrawPanel::AfterDraw() {
  const auto drawer = GamePlayScene::Instance ? GamePlayScene::Instance->uiMergeView : nullptr;
  if (drawer && !Player().extInfo.waitgetlitdragonids().empty()) drawer->UpdateEggView();
  if (!IsActiveAndEnabled()) return;
  SetBtnInfo();  // the list may be refused
  InitPowerData();
  asking_ = Start(GetScorlls());
}

void ScrollDrawPanel::ExecItem(const google::protobuf::RepeatedPtrField<Msg::ItemExecRet>& itemRet) {
  MergeScrolls::ExecItems(itemRet);
}

bool ScrollDrawPanel::CheckMSRedPoint() const {
  return FreeNum >= 1 || Player().GetRes(Res::GachaMergeScroll) >= 1 ||
         Player().GetRes(Res::MSPower) >= MergeScrolls::PowerOfASureDraw() || Player().FindMSCount() >= 0;
}

FIELDS(ScrollDrawPanel, Draw1TimeBtn, Draw10TimeBtn, PointBtn, PointProgramBar, offImageObj, listBtn,
       Draw1TimeBtnImage, Draw10TimeBtnImage, Draw1TimeBtnText, Draw10TimeBtnText, FreeTimeStr, FreeTime,
       PointText, PointInfoText, presentsLittleDragons)

}  // namespace VelGame
