// What answers where an outside service is missing: "not available". A test writes other answers into the
// fields.
#pragma once
#include "platform/services.h"

namespace platform {

// Answers from its fields, so a test plays a player by setting them. With the defaults nothing is
// installed and each sign-in fails.
struct StandInGames : GamesService {
  bool installed = false, signedIn = false, accepts = false;
  std::string userId, userName, email;

  bool IsInstalled() const override { return installed; }
  void Configure(const Configuration&) override {}
  void Start() override {}
  bool IsSignedIn() const override { return signedIn; }
  // Calls back before it returns. A refusal also ends a sign-in that held before.
  void SignIn(std::function<void(bool)> then) override {
    signedIn = accepts;
    then(accepts);
  }
  void Authenticate(Outcome then) override {
    // Capturing by reference works only because SignIn calls back before it returns; in a later
    // call `then` would be gone.
    SignIn([&](bool success) { then(success, success ? "" : "not available"); });
  }
  void AuthenticateLocalUser(Outcome then) override { Authenticate(then); }
  void SignOut() override { signedIn = false; }
  std::string UserId() const override { return userId; }
  std::string UserName() const override { return userName; }
  std::string Email() const override { return email; }
};

// Takes each call and keeps nothing, so a test can't read back what was reported.
struct StandInAnalytics : Analytics {
  void Start() override {}
  void SetUserId(const std::string&) override {}
  void Report(const Purchase&) override {}
};

struct StandInSocial : Social {
  std::optional<std::string> userId;   // who signs in; none: nobody can
  // Empty until WatchOverlay fills it, so it can't be called before that. A second watcher
  // replaces the first.
  std::function<void(bool)> showGame;  // as its overlay would

  bool IsStarted() const override { return userId.has_value(); }
  void Start(std::function<void()> then) override { then(); }
  void ReportActivation() override {}
  void SwitchOffEventLogging() override {}
  void SignIn(const std::vector<std::string>& permissions,
              std::function<void(std::optional<std::string>)> then) override {
    // The state is set before the callback, so that whoever is called can already ask IsSignedIn()
    // and Permissions().
    signedIn_ = userId.has_value();
    permissions_ = permissions;
    then(userId);
  }
  void SignOut() override { signedIn_ = false; }
  bool IsSignedIn() const override { return signedIn_; }
  std::string UserId() const override { return userId.value_or(""); }
  std::vector<std::string> Permissions() const override { return permissions_; }
  std::optional<std::string> LastOutcome() const override {
    return userId ? std::optional("signed in as " + *userId) : std::nullopt;
  }
  void WatchOverlay(std::function<void(bool)> changed) override { showGame = std::move(changed); }
  void ReportPurchase(float, const std::string&, const std::string&) override {}

 private:
  bool signedIn_ = false;
  std::vector<std::string> permissions_;
};

struct StandInStore : Store {
  // The failure comes while Start is still running, so the listener must be ready for it before
  // the call.
  void Start(const std::vector<std::string>&, Listener& listener) override {
    listener.OnInitializeFailed(StartFailure::PurchasingUnavailable);
  }
  std::optional<Product> Find(const std::string&) const override { return {}; }
  void Buy(const std::string&) override {}
  void Confirm(const std::string&) override {}
  void RestorePurchases(std::function<void(bool)> then) override { then(false); }
};

// Each advert is over as soon as it is shown.
struct StandInRewardedAdverts : RewardedAdverts {
  // Adverts read both at the moment of Load and Show, so a change also reaches those created
  // earlier.
  bool loads = false, rewards = true;
  int created = 0;

  struct Film : Advert {
    // A reference and no copy, so the network must outlive its adverts.
    const StandInRewardedAdverts& network;
    bool ready = false;

    explicit Film(const StandInRewardedAdverts& of) : network(of) {}
    void Load(const std::string&) override {
      ready = network.loads;
      // When nothing loads there is no callback, and only IsLoaded() tells. The callbacks must be
      // set before Load and Show, as calling an empty std::function throws.
      if (ready) loaded();
    }
    bool IsLoaded() const override { return ready; }
    void Show() override {
      // The advert is used up before the callbacks, so a listener that asks IsLoaded() gets false.
      ready = false;
      if (network.rewards) earned();
      closed();
    }
  };
  void Start(std::function<void()> then) override { then(); }
  std::shared_ptr<Advert> Create(const std::string&) override {
    ++created;
    return std::make_shared<Film>(*this);
  }
};

// With the defaults the network is supported but has no advert ready. Unlike a Film, showing
// doesn't use anything up: `ready` stays as it was set.
struct StandInVideoAdverts : VideoAdverts {
  bool ready = false;
  Result result = Result::Finished;

  bool IsSupported() const override { return true; }
  void Start(const std::string&, bool) override {}
  bool IsReady(const std::string&) const override { return ready; }
  void Show(const std::string&, std::function<void(Result)> closed) override {
    // `result` counts only while `ready` is set; otherwise the answer is Failed, even with the
    // default of Finished.
    closed(ready ? result : Result::Failed);
  }
};

// Never calls its Listener, neither with data nor with an error, so callers must not wait for an
// answer.
struct StandInAttribution : Attribution {
  void SetDeveloperKey(const std::string&) override {}
  void SetAppId(const std::string&) override {}
  void Start(const std::string&, const std::string&, Listener&) override {}
  void Report(const std::string&, const std::map<std::string, std::string>&) override {}
};

// Throws at each patch until `available` is set. After that it still runs nothing: it keeps a copy
// of the patch for a test to compare, and `tell` is never called.
struct StandInPatches : PatchRuntime {
  bool available = false;
  std::string loaded;  // the last patch

  void Load(std::string_view patch, const std::function<void(const std::string&)>&) override {
    if (!available) throw std::runtime_error("patches can't be run here");
    loaded = patch;
  }
};

}  // namespace platform
