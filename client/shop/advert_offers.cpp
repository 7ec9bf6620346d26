#include "client/shop/advert_offers.h"

#include "client/board/scrolls/hours_text.h"
#include "client/core/game_cfg.h"
#include "client/core/lang_system.h"
#include "client/core/notification_center.h"
#include "client/core/time_system.h"
#include "client/data/data_system.h"
#include "client/data/mem_game_define.h"
#include "client/data/text_values.h"
#include "client/net/requests.h"
#include "client/shop/ad_mediator.h"
#include "client/shop/dlg_shop_mediator.h"
#include "client/ui/ui_system.h"
#include "engine/objects/tween.h"
#include "engine/ui/layout.h"

namespace VelGame {

// The items of "id_count_parameter,id_count_parameter", without those that are written otherwise.
static std::vector<ShownItem> ItemsOfReward(const std::string& reward) {
  std::vector<ShownItem> items;
  for (const auto& item : Split(reward, ',')) {
    std::vector<int32_t> numbers;
    for (const auto& part : Split(item, '_')) numbers.push_back(ToNumber<int32_t>(part).value_or(0));
    if (numbers.size() < 3 || numbers[0] == 0) continue;
    items.emplace_back(numbers[0], numbers[1]);
    if (numbers[2] > 0) items.back().paramInt.push_back(numbers[2]);
  }
  return items;
}

static std::string ColouredTime(int64_t left) {
  return engine::Format("<color=#{0}>{1}</color>", left < 7200 ? "FF0000" : "FFFFFF", HoursText(left));
}

// --- the icon ---

void AdRandom::OnCreated() {
  auto& centre = UINotificationCenter::Instance();
  centre.AddEventHandler(DlgShopMediator::EvnAdRandomShow, this, &AdRandom::OnAdShow);
  centre.AddEventHandler(DlgShopMediator::EvnAdListAllOk, this, &AdRandom::OnAdListOk);
}
void AdRandom::OnDestroyed() {
  auto& centre = UINotificationCenter::Instance();
  centre.RemoveEventHandler(DlgShopMediator::EvnAdRandomShow, this, &AdRandom::OnAdShow);
  centre.RemoveEventHandler(DlgShopMediator::EvnAdListAllOk, this, &AdRandom::OnAdListOk);
}
void AdRandom::OnStarted() {
  if (!AdMediator::IsViewAdListEnd()) ShowAdIcon(false);
  if (AdMediator::instance) AdMediator::instance->Init();
}

void AdRandom::ShowAdIcon(bool isRandom) {
  HideAdIcon(!isRandom);
  const auto icon = isRandom ? RadomContainer : ListContainer;
  icon->Show();
  engine::KillTweens(icon, /*rewind=*/true);
  engine::PunchRotation(icon, {0, 0, 5}, 3, 6, 1).With(engine::Ease::outQuad).Loops(-1);
}
void AdRandom::HideAdIcon(bool isRandom) {
  const auto icon = isRandom ? RadomContainer : ListContainer;
  icon->Hide();
  engine::KillTweens(icon, /*rewind=*/true);
}

void AdRandom::InitItemRandom() {
  if (!AdMediator::IsViewAdListEnd()) return ShowAdIcon(false);
  HideAdIcon(false);
  countdown_.Stop();
  const auto& clock = *AdMediator::instance;
  int32_t type = -1, index = -1;
  std::string reward;
  clock.GetCurAdInfo(type, index, reward);
  if (reward.empty() || clock.CurTime < clock.AdBeginTime || clock.CurTime >= clock.AdEndTime())
    return HideAdIcon(true);
  ShowAdIcon(true);

  const auto items = ItemsOfReward(reward);
  SetShown(ItemIcon, !items.empty());
  TimeLabel->text = "";
  if (items.empty()) return;
  ShowItem(ItemIcon, items.front());
  countdown_ = Start(EverySecond([this] { OnPerSec(); }));
}
void AdRandom::OnPerSec() {
  const int64_t left = AdMediator::instance->AdEndTime() - AdMediator::instance->CurTime;
  if (left >= 0) {
    TimeLabel->text = ColouredTime(left);
  } else {
    HideAdIcon(true);
    countdown_.Stop();
  }
}

void AdRandom::OnClick(bool isRandom) {
  if (!isRandom) return void(OpenDlg<DlgAds>());
  AdMediator::AfterAdvert([] {
    auto& mediator = *AdMediator::instance;
    mediator.SendMsgAdsRadomView(mediator.CurType, mediator.CurIndex, false);
  });
}

// --- the list ---

void DlgAdsItem::InitItem(const std::string& reward, int32_t state) {
  if (state < 0 || state >= DlgAds::EAdType_Cnt) state = DlgAds::EAdType_Recv;
  for (int32_t i = 0; const auto& button : btn_ary) button->SetActive(i++ == state);
  ShowItems(IconCon, ItemIconPrefab, ItemsOfReward(reward));
}
void DlgAdsItem::OnClick() {
  if (const auto dialog = GetDlg<DlgAds>()) dialog->PlayAd();
}

void DlgAds::InitDds() {
  const int32_t next = Player().AdsIndex;
  const auto view = ScrollContent->FindAbove<engine::ScrollView>();
  const engine::Vec2 scrolled = view->Scrolled();
  int32_t i = 0;
  FillRows<DlgAdsItem>(
      ScrollContent, AdItem, GameCfg::memDefine->GetAdRewardList(),
      [&](DlgAdsItem& row, const std::string& reward) {
        row.InitItem(reward, i < next ? EAdType_Recv : i == next ? EAdType_View : EAdType_Lock);
        ++i;
      });
  ScrollContent->Find<engine::VerticalLayout>()->Arrange();  // the view must know how far it can go
  view->ScrollTo(next < 5 ? scrolled : engine::Vec2(0, (AdItem->rect()->Height() + 6) * float(next)));
}

void DlgAds::InitTime() {
  TimeTitleStr = TableText("TEXT_RemainingTime");
  EndTime = TimeSystem::NextUTCDayStamp();
}
void DlgAds::OnLateFrame() {
  const int64_t left = std::max<int64_t>(EndTime - TimeSystem::GetNowUTCTimeStamp(), 0), days = left / 86400;
  TimeLabel->text = days >= 2
                        ? engine::Format("<color=#EEC278>{0}/</color> {1} {2}", TimeTitleStr, days, "Days")
                        : engine::Format("<color=#EEC278>{0}</color> {1}", TimeTitleStr, ColouredTime(left));
}

void DlgAds::PlayAd() { AdMediator::AfterAdvert(&SendMsgAdsView); }
void DlgAds::SendMsgAdsView() {
  Request(Msg::MsgAdsView(), [](const Msg::MsgAdsViewResponse& reply) {
    DlgShopMediator::ExecItemByShop(reply.execret());
    if (reply.reterr() != 0)
      return DlgShopMediator::ShowRefusal(reply.execret());  // the row is still to be taken
    DlgShopMediator::ShowGains(reply.execret());
    ++Player().AdsIndex;
    if (const auto dialog = FindDlg<DlgAds>()) dialog->InitDds();
    if (AdMediator::instance && AdMediator::IsViewAdListEnd()) AdMediator::instance->DoWaitInitRadomAd();
  });
}

FIELDS(AdRandom, ItemIcon, TimeLabel, RadomContainer, ListContainer, OnClick)
FIELDS(DlgAdsItem, ItemIconPrefab, IconCon, btn_ary, OnClick)
FIELDS(DlgAds, ScrollContent, AdItem, TimeLabel)

}  // namespace VelGame
