// The services outside the game that it asks. Each is an interface; OutsideServices::Get() holds those in
// use. Where there are none, and in tests, stand-ins answer that they are not available: see stand_ins.h.
#pragma once
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

// Callbacks come on the main thread, at once or later.

// The account that the player has with the machine's games service.
class GamesService {
 public:
  struct Configuration {
    bool email = false, savedGames = false, serverCode = false,
         idToken = false;  // what it asks the player for
    bool debugLog = false;
    std::function<void()> onInvitation = {}, onMatch = {};
  };
  using Outcome = std::function<void(bool success, const std::string& message)>;

  virtual ~GamesService() = default;
  virtual void Configure(const Configuration& configuration) = 0;  // before Start
  virtual bool IsInstalled() const = 0;
  virtual void Start() = 0;
  virtual bool IsSignedIn() const = 0;
  virtual void SignIn(std::function<void(bool success)> then) = 0;
  virtual void Authenticate(Outcome then) = 0;           // may ask the player
  virtual void AuthenticateLocalUser(Outcome then) = 0;  // the same, as the machine does it for any service
  virtual void SignOut() = 0;
  virtual std::string UserId() const = 0;
  virtual std::string UserName() const = 0;
  virtual std::string Email() const = 0;
};

class Analytics {
 public:
  struct Purchase {
    std::string currency, itemType, itemId, cartType, receipt, signature;
    int amount = 0;  // in hundredths of the currency
  };
  virtual ~Analytics() = default;
  virtual void Start() = 0;
  virtual void SetUserId(const std::string& id) = 0;
  virtual void Report(const Purchase& purchase) = 0;
};

// The social network that a player may bind to the account.
class Social {
 public:
  virtual ~Social() = default;
  std::function<void(bool shown)> whenGameShown;  // its own screens hide the game, and show it again
  virtual bool IsStarted() const = 0;
  virtual void Start(std::function<void()> then) = 0;  // `then` also comes when it didn't work
  virtual void ReportActivation() = 0;
  virtual void SwitchOffEventLogging() = 0;
  // The user's id; none when the player changed his mind or it failed.
  virtual void SignIn(const std::vector<std::string>& permissions,
                      std::function<void(std::optional<std::string> userId)> then) = 0;
  virtual void SignOut() = 0;
  virtual bool IsSignedIn() const = 0;
  virtual std::string UserId() const = 0;
  virtual std::vector<std::string> Permissions() const = 0;  // that the user has granted
  // Its own words on the last sign-in, never with a token; none when it gave no answer.
  virtual std::optional<std::string> LastOutcome() const = 0;
  virtual void WatchOverlay(std::function<void(bool isGameShown)> changed) = 0;  // its screens cover the game
  virtual void ReportPurchase(float amount, const std::string& currency, const std::string& productId) = 0;
};

// The machine's store, where real money is paid.
class Store {
 public:
  struct Product {
    std::string id, title, description, priceText, currency, receipt;
    double price = 0;
    bool isAvailable = false;
  };
  enum class StartFailure : int { PurchasingUnavailable, NoProductsAvailable, AppNotKnown };
  struct Listener {
    virtual ~Listener() = default;
    virtual void OnInitialized() = 0;
    virtual void OnInitializeFailed(StartFailure reason) = 0;
    virtual void ProcessPurchase(const Product& product) = 0;  // pending until it is confirmed
    virtual void OnPurchaseFailed(const std::string& productId, int reason) = 0;
    virtual void OnDeferred(const std::string& productId) = 0;  // somebody else must agree to it first
  };
  virtual ~Store() = default;
  virtual void Start(const std::vector<std::string>& productIds, Listener& listener) = 0;
  virtual std::optional<Product> Find(const std::string& productId) const = 0;
  virtual void Buy(const std::string& productId) = 0;
  virtual void Confirm(const std::string& productId) = 0;
  // Reports all purchases that are still pending once more.
  virtual void RestorePurchases(std::function<void(bool success)> then) = 0;
};

// An advert network whose adverts are loaded one by one, each to be shown once.
class RewardedAdverts {
 public:
  // The network holds on to an advert while it tells of it: a listener may let it go.
  struct Advert {
    std::function<void()> loaded, earned, closed;
    virtual ~Advert() = default;
    virtual void Load(const std::string& testDevice) = 0;  // empty: none
    virtual bool IsLoaded() const = 0;
    virtual void Show() = 0;
  };
  virtual ~RewardedAdverts() = default;
  virtual void Start(std::function<void()> then) = 0;
  virtual std::shared_ptr<Advert> Create(const std::string& unit) = 0;
};

// An advert network that loads by itself. A placement is what it calls the spot where an advert is shown.
class VideoAdverts {
 public:
  enum class Result : int { Failed, Skipped, Finished };
  virtual ~VideoAdverts() = default;
  virtual bool IsSupported() const = 0;
  virtual void Start(const std::string& gameId, bool testMode) = 0;
  virtual bool IsReady(const std::string& placement) const = 0;
  virtual void Show(const std::string& placement, std::function<void(Result)> closed) = 0;
};

// Tells where players came from, and what they buy.
class Attribution {
 public:
  struct Listener {
    virtual ~Listener() = default;
    virtual void didReceiveConversionData(const std::string& data) = 0;
    virtual void didReceiveConversionDataWithError(const std::string& error) = 0;
    virtual void onAppOpenAttribution(const std::string& data) = 0;
    virtual void onAppOpenAttributionFailure(const std::string& error) = 0;
  };
  virtual ~Attribution() = default;
  virtual void SetDeveloperKey(const std::string& key) = 0;
  virtual void SetAppId(const std::string& id) = 0;
  virtual void Start(const std::string& developerKey, const std::string& listenerName,
                     Listener& listener) = 0;
  virtual void Report(const std::string& event, const std::map<std::string, std::string>& values) = 0;
};

// Runs a patch whose origin has been checked. It must never load native code.
class PatchRuntime {
 public:
  virtual ~PatchRuntime() = default;
  // An exception when the patch can't be run. `tell` gets what the runtime has to say.
  virtual void Load(std::string_view patch, const std::function<void(const std::string&)>& tell) = 0;
};

struct OutsideServices {
  std::unique_ptr<GamesService> games;
  std::unique_ptr<Analytics> analytics;
  std::unique_ptr<Social> social;
  std::unique_ptr<Store> store;
  std::unique_ptr<RewardedAdverts> adverts;
  std::unique_ptr<VideoAdverts> moreAdverts;  // asked when the first network has none
  std::unique_ptr<Attribution> attribution;
  std::unique_ptr<PatchRuntime> patches;

  static OutsideServices& Get();

 private:
  OutsideServices();
};

}  // namespace platform
