#pragma once
#include <array>

#include "engine/objects/routine.h"

namespace Msg {
class MsgAdsRadomViewResponse;
}

namespace VelGame {

// The one way to a rewarded advert, and the clock of the offers that follow the day's list: each is shown for
// a while, then comes a pause. The server chooses them. The first mediator lives as long as the program.
class AdMediator : public engine::Component {
  COMPONENT(AdMediator)
 public:
  static constexpr int32_t notLoaded = 100001;
  static inline engine::Ref<AdMediator> instance;

  int64_t CurTime = 0, AdBeginTime = -1;                                  // Unix seconds
  int32_t KAdRandomResetTime = notLoaded, KAdRandomShowTime = notLoaded;  // the pause; the window
  int32_t CurType = -1, CurIndex = -1;  // the offer's list and its place there
  std::array<std::vector<std::string>, 3> AdRandomAry;
  bool IsSending = false;

  // On a phone, claim() is called if an advert was watched to its end; elsewhere at once. The advert may
  // outlast the caller.
  static void AfterAdvert(std::function<void()> claim);
  // When no network has an advert, the player is told and the callback is never called.
  void DoPlayAd(std::function<void(bool isReward)> callback);

  static bool IsViewAdListEnd();
  void Init();               // starts the clock, if the list is finished
  void DoWaitInitRadomAd();  // the list was finished just now
  // Leaves reward as it is when there is no such offer.
  void GetCurAdInfo(int32_t& type, int32_t& index, std::string& reward) const;
  int64_t AdEndTime() const { return AdBeginTime + KAdRandomShowTime; }
  void SendMsgAdsRadomView(int32_t type, int32_t index, bool isOnlyRefresh);  // dropped while one is out

 protected:
  void OnCreated() override;

 private:
  engine::Routine IEWaitInitRadomAd();
  void InitRadomAd();
  void InitConstNum();
  void CheckTime();
  void OnPer1Sec();
  static void OnOfferReply(const Msg::MsgAdsRadomViewResponse& reply);
  void TakeOffer(int32_t type, int32_t index);
  engine::Running tick_;
};

// Calls at once and then every second of real time, without drifting.
engine::Routine EverySecond(std::function<void()> call);

}  // namespace VelGame
