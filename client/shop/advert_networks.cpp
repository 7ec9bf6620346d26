/*
 * Wraps two advert services so that the end of a showing leads to one callback with the reward's
 * yes or no. ShowAd stores the callback, the service's closing event or result starts DelayCall,
 * and that hands over the answer. The first network also has to load a new advert after each
 * closing.
 */
#include "client/shop/advert_networks.h"

namespace VelGame {

static platform::RewardedAdverts& Rewarded() { return *platform::OutsideServices::Get().adverts; }
static platform::VideoAdverts& Videos() { return *platform::OutsideServices::Get().moreAdverts; }

engine::Routine AdvertNetwork::DelayCall(bool isReward) {
  co_await engine::Seconds(0.3f);
  // Taken out first: it may show the next advert.
  if (const auto callback = std::exchange(CompleteCallback, nullptr)) callback(isReward);
}

// --- the first network ---

void AdMobScript::OnCreated() {
  if (!instance) instance = this;
}
void AdMobScript::OnStarted() {
  Rewarded().Start([] {});
  CreateAndLoadRewardedAd();
}

void AdMobScript::CreateAndLoadRewardedAd() {
  const std::string& unit = ad_type_ary.at(0);
  const engine::Ref<AdMobScript> self = this;
  rewardvideo1_ = Rewarded().Create(unit);
  rewardvideo1_->loaded = [] { engine::Log::Info("A rewarded advert is loaded"); };
  // Only notes the reward; the answer waits until the advert is closed.
  rewardvideo1_->earned = [self] {
    if (self) self->isReWard_ = true;
  };
  rewardvideo1_->closed = [self] {
    if (self) self->HandleRewardedAdClosed();
  };
  rewardvideo1_->Load(unit == testUnit ? testDevice : "");
}

void AdMobScript::ShowAd(AdCallback callback) {
  if (!IsReady()) return;
  CompleteCallback = std::move(callback);
  const auto advert = rewardvideo1_;  // its closing replaces the member
  advert->Show();
}
void AdMobScript::HandleRewardedAdClosed() {
  // The flag is reset as it is read, so a reward can't carry over to the next advert if that one
  // is closed early.
  Start(DelayCall(std::exchange(isReWard_, false)));
  CreateAndLoadRewardedAd();
}

// --- the second ---

void ADVideo::OnCreated() {
  if (!instance) instance = this;
}
void ADVideo::OnStarted() {
  if (Videos().IsSupported()) Videos().Start(gameId, /*testMode=*/false);
}

// Also remembers the placement for ShowAd, which takes no index, so ask this before each showing.
// An index outside the list leaves the remembered one alone.
bool ADVideo::IsReady(int32_t index) {
  if (index < 0 || index >= int32_t(ad_type_ary.size())) return false;
  cur_ad_type = ad_type_ary[size_t(index)];
  return Videos().IsReady(cur_ad_type);
}
void ADVideo::ShowAd(AdCallback callback) {
  CompleteCallback = std::move(callback);
  Videos().Show(cur_ad_type, [self = engine::Ref<ADVideo>(this)](auto result) {
    if (self) self->HandleShowResult(result);
  });
}
void ADVideo::HandleShowResult(platform::VideoAdverts::Result result) {
  using enum platform::VideoAdverts::Result;
  if (result == Finished) engine::Log::Info("Video completed - Offer a reward to the player");
  if (result == Skipped) engine::Log::Warning("Video was skipped - Do NOT reward the player");
  // Whatever the result, the caller gets an answer; it is true only for a video that finished.
  Start(DelayCall(result == Finished));
}

FIELDS(AdvertNetwork)
FIELDS(AdMobScript, ad_type_ary, testUnit, testDevice)
FIELDS(ADVideo, gameId)

}  // namespace VelGame
