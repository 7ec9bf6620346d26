// The two advert networks in one shape: IsReady, and ShowAd with one answer. They sit beside AdMediator and
// live as long.
#pragma once
#include "engine/objects/routine.h"
#include "platform/services.h"

namespace VelGame {

using AdCallback = std::function<void(bool isReward)>;

// Answers whoever showed an advert last, a moment after it has closed: never inside the network's own event.
class AdvertNetwork : public engine::Component {
  COMPONENT(AdvertNetwork)
 public:
  engine::Routine DelayCall(bool isReward);

 protected:
  AdCallback CompleteCallback;
};

// Keeps one advert loaded, and loads the next when that closes. A load that fails is not tried again.
class AdMobScript : public AdvertNetwork {
  COMPONENT(AdMobScript)
 public:
  static inline engine::Ref<AdMobScript> instance;
  // Settings of the delivery. The network's test unit is loaded in the name of the test device.
  std::vector<std::string> ad_type_ary{""};
  std::string testUnit, testDevice;

  bool IsReady() const { return rewardvideo1_ && rewardvideo1_->IsLoaded(); }
  void ShowAd(AdCallback callback);  // nothing, and no answer, unless it is ready

 protected:
  void OnCreated() override;
  void OnStarted() override;

 private:
  void CreateAndLoadRewardedAd();
  void HandleRewardedAdClosed();
  std::shared_ptr<platform::RewardedAdverts::Advert> rewardvideo1_;
  bool isReWard_ = false;
};

// Its network does the loading by itself.
class ADVideo : public AdvertNetwork {
  COMPONENT(ADVideo)
 public:
  static inline engine::Ref<ADVideo> instance;
  static inline const std::vector<std::string> ad_type_ary{"rewardedVideo"};
  static inline std::string cur_ad_type;  // the placement that IsReady was last asked for
  std::string gameId;                     // a setting of the delivery

  bool IsReady(int32_t index);
  void ShowAd(AdCallback callback);

 protected:
  void OnCreated() override;
  void OnStarted() override;

 private:
  void HandleShowResult(platform::VideoAdverts::Result result);
};

}  // namespace VelGame
