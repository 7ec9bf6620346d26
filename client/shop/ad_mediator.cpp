/*
 * Sends a wish to watch an advert to a network that is ready, and runs the cycle of offers. A tick
 * each second compares CurTime with the start and end of the offer's window: the start is
 * announced to the listeners, the end asks the server for the next offer. The reply sets a new
 * window and stores it in the preferences, from which InitRadomAd takes up the cycle after a
 * restart.
 */
#include "client/shop/ad_mediator.h"

#include "client/core/game_cfg.h"
#include "client/core/notification_center.h"
#include "client/data/data_system.h"
#include "client/data/mem_game_define.h"
#include "client/net/requests.h"
#include "client/shop/advert_networks.h"
#include "client/shop/dlg_shop_mediator.h"
#include "client/ui/ui_system.h"
#include "engine/objects/scene.h"
#include "engine/system/clock.h"
#include "engine/system/device.h"
#include "engine/system/preferences.h"

namespace VelGame {

using engine::Preferences;

static int64_t NearestSecond() { return std::llround(engine::Clock::Now()); }

engine::Routine EverySecond(std::function<void()> call) {
  // The target moves on by exactly one second, whatever the call took: after a call of 0.2 seconds
  // the wait is 0.8.
  for (double next = engine::Now().real + 1;; ++next) {
    call();
    co_await engine::RealSeconds(float(next - engine::Now().real));
  }
}

void AdMediator::OnCreated() {
  if (!instance) {
    instance = this;
    return engine::Scenes::Get().KeepForever(object());
  }
  object().Hide();  // the networks beside it must not start a second time
  engine::Destroy(object());
}

// --- watching ---

void AdMediator::AfterAdvert(std::function<void()> claim) {
  if (engine::Device::Get().platform == engine::Platform::other) return claim();
  if (!instance) return UISystem::Instance().ShowAlertTableText("TEXT_ADS_NOREADY");
  // claim is copied, because the callback is kept until the advert has closed, long after this
  // function has returned.
  instance->DoPlayAd([claim](bool isReward) {
    if (isReward) claim();
  });
}
void AdMediator::DoPlayAd(std::function<void(bool)> callback) {
  if (const auto first = AdMobScript::instance; first && first->IsReady()) return first->ShowAd(callback);
  // Asked only when the first network is absent or has nothing loaded. IsReady(0) also picks the
  // placement that ShowAd plays, so it has to come first.
  if (const auto second = ADVideo::instance; second && second->IsReady(0)) return second->ShowAd(callback);
  UISystem::Instance().ShowAlertTableText("TEXT_ADS_NOREADY");
}

// --- the clock of the offers ---

bool AdMediator::IsViewAdListEnd() {
  // With a list of five, an index of 0 to 4 still has an advert to come; 5 is the end.
  return Player().AdsIndex >= std::ssize(GameCfg::memDefine->GetAdRewardList());
}

void AdMediator::Init() {
  if (IsViewAdListEnd()) InitRadomAd();
}
void AdMediator::DoWaitInitRadomAd() { Start(IEWaitInitRadomAd()); }
engine::Routine AdMediator::IEWaitInitRadomAd() {
  // Has to precede the wait below, which would otherwise last the 100001 seconds of notLoaded.
  InitConstNum();
  UINotificationCenter::Instance().PostNotification(DlgShopMediator::EvnAdListAllOk, this);
  co_await engine::RealSeconds(float(KAdRandomResetTime));
  InitRadomAd();
}

void AdMediator::InitRadomAd() {
  InitConstNum();
  CurType = Preferences::GetInt("AdCurType", -1);
  CurIndex = Preferences::GetInt("AdCurIndex", -1);
  CurTime = NearestSecond();
  // Further ahead than a pause, it was stored by a clock that was wrong.
  AdBeginTime = std::min<int64_t>(Preferences::GetInt("AdBeginTime", 0), CurTime + KAdRandomResetTime);
  // With nothing stored, the start is 0 and the window long past, so this asks the server at once
  // for the first offer.
  CheckTime();
  // Two ticks at a time would move CurTime on by two each second.
  tick_.Stop();
  tick_ = Start(EverySecond([this] { OnPer1Sec(); }));
}
void AdMediator::InitConstNum() {
  if (KAdRandomResetTime != notLoaded) return;
  const auto& define = *GameCfg::memDefine;
  for (int32_t type = 0; auto& list : AdRandomAry) list = define.AdRandomAry(type++);
  KAdRandomResetTime = define.GetAdRandomResetTime();
  KAdRandomShowTime = define.GetAdRandomShowTime();
}

void AdMediator::OnPer1Sec() {
  ++CurTime;
  // CurTime grows in steps of one, so equality meets each border once, and CheckTime isn't
  // repeated through the whole window.
  if (CurTime == AdBeginTime || CurTime == AdEndTime()) CheckTime();
}
// The end is tested first, as a time past it is also past the start. With a start of 1000 and a
// window of 60, 999 does nothing, 1000 to 1059 announces the offer and 1060 asks for the next.
void AdMediator::CheckTime() {
  if (CurTime >= AdEndTime())
    SendMsgAdsRadomView(CurType, CurIndex, true);
  else if (CurTime >= AdBeginTime)
    UINotificationCenter::Instance().PostNotification(DlgShopMediator::EvnAdRandomShow, this);
}

void AdMediator::GetCurAdInfo(int32_t& type, int32_t& index, std::string& reward) const {
  type = CurType;
  index = CurIndex;
  // Cast to size_t, -1 becomes a huge number, so one comparison rejects both negative and too
  // large values.
  if (size_t(type) < AdRandomAry.size() && size_t(index) < AdRandomAry[size_t(type)].size())
    reward = AdRandomAry[size_t(type)][size_t(index)];
}

void AdMediator::SendMsgAdsRadomView(int32_t type, int32_t index, bool isOnlyRefresh) {
  if (std::exchange(IsSending, true)) return;
  Msg::MsgAdsRadomView request;
  request.set_isonlyrefresh(isOnlyRefresh);
  request.set_curadabc(type);
  request.set_curadindex(index);
  Request(request, &OnOfferReply).Then(this, [this, isOnlyRefresh](auto reply) {
    IsSending = false;
    // A refusal is shown only for a request that was more than a refresh; the clock's own requests
    // fail silently.
    if (reply && reply->reterr() != 0 && !isOnlyRefresh) DlgShopMediator::ShowRefusal(reply->execret());
  });
}
// Whatever its RetErr, every reply names the next offer, and the cycle must go on.
void AdMediator::OnOfferReply(const Msg::MsgAdsRadomViewResponse& reply) {
  DlgShopMediator::ExecItemByShop(reply.execret());
  const auto isGain = [](const auto& result) { return result.ret() != Msg::Err && result.num() > 0; };
  if (std::ranges::any_of(reply.execret(), isGain)) DlgShopMediator::ShowGains(reply.execret());
  if (instance) instance->TakeOffer(reply.nextadabc(), reply.nexadindex());
}
void AdMediator::TakeOffer(int32_t type, int32_t index) {
  // Read before CurType is overwritten. At 1000 with a pause of 300, the first offer starts at
  // 1000, a later one at 1300.
  const bool isFirst = CurType == -1;
  CurType = type;
  CurIndex = index;
  CurTime = NearestSecond();
  AdBeginTime = CurTime + (isFirst ? 0 : KAdRandomResetTime);
  Preferences::SetInt("AdCurType", CurType);
  Preferences::SetInt("AdCurIndex", CurIndex);
  Preferences::SetInt("AdBeginTime", int32_t(AdBeginTime));
  Preferences::Save();
  // Posted at once even if a pause comes first; CheckTime posts it again when the window opens.
  UINotificationCenter::Instance().PostNotification(DlgShopMediator::EvnAdRandomShow, this);
}

FIELDS(AdMediator)

}  // namespace VelGame
