// Two screens on which the sign-in of outside services is tried by hand. No token is ever shown.
#include "client/ui/widgets.h"
#include "engine/ui/controls.h"
#include "platform/services.h"

namespace VelGame {

using engine::Log, engine::Ref;

// Both accessors dereference at once, so the service must exist before a screen uses it.
static platform::Social& Social() { return *platform::OutsideServices::Get().social; }
static platform::GamesService& Games() { return *platform::OutsideServices::Get().games; }

// A service may answer when the screen is gone.
template <class Screen, class... A>
static auto WhileAlive(Screen* screen, void (Screen::*method)(A...)) {
  // The reference is tested when the answer comes, not when the call is made; an answer for a
  // destroyed screen is dropped.
  return [alive = Ref(screen), method](A... answer) {
    if (alive) (*alive.*method)(answer...);
  };
}

// The social service.
class FaceBookTest : public engine::Component {
  COMPONENT(FaceBookTest)
 public:
  Ref<engine::Button> mLoginBtn;
  Ref<engine::Text> mLogText, mUserText;

  // Runs when Start answers, which doesn't mean success, so the state is asked for again.
  void InitCallback() {
    if (Social().IsStarted())
      Social().ReportActivation();
    else
      Log::Info("The social service could not be started");
  }

  // Stops the game's clock while the service's overlay covers it: false gives scale 0, true gives
  // 1 again. Being static, it needs no screen to be alive.
  static void OnHideGame(bool isGameShown) { engine::World::Get().clock.scale = isGameShown ? 1 : 0; }

  void LoginIn() {
    // The answer itself is ignored; AuthCallback gets the service's last outcome instead.
    Social().SignIn({"public_profile", "email"}, [screen = Ref(this)](const auto&) {
      if (screen) screen->AuthCallback(Social().LastOutcome());
    });
  }

  // Tells three cases apart: no result is a failure, a result without a sign-in is a cancellation,
  // and a result with one also fills in the user. The last two both show the result's text.
  void AuthCallback(const std::optional<std::string>& result) {
    if (!result) {
      mLogText->text = "登录失败=";
      return Log::Info("登录失败=");
    }
    if (Social().IsSignedIn()) {
      std::string user = "text:" + Social().UserId() + "\n";
      for (const auto& permission : Social().Permissions()) user += "permission=   " + permission + "  ";
      mUserText->text = user;
    } else {
      Log::Info("User cancelled login");
    }
    mLogText->text = *result;
  }

 protected:
  void OnCreated() override {
    // The service outlasts this screen, so a later visit may find it started and then only reports
    // the activation.
    if (Social().IsStarted()) return Social().ReportActivation();
    // Set before Start, so the overlay is watched from the beginning.
    Social().WatchOverlay(&OnHideGame);
    Social().Start(WhileAlive(this, &FaceBookTest::InitCallback));
  }
  void OnStarted() override { OnTap(mLoginBtn, this, &FaceBookTest::LoginIn); }
};
FIELDS(FaceBookTest, mLoginBtn, mLogText, mUserText)

// The machine's games service: by its own sign-in, and by that of whichever service is active.
class AndroidTest : public engine::Component {
  COMPONENT(AndroidTest)
 public:
  Ref<engine::Button> mLoginBtn1, mLoginBtn2;
  Ref<engine::Text> mBtnText1, mInfoText, mResultText, mUserInfo;

  void btn1ClickListener() {
    // The same button signs in and out, depending on the service's state and not on its label.
    if (Games().IsSignedIn()) return SignOut();
    // Clears what an earlier attempt left, so that it isn't taken for the answer still to come.
    ShowOutcome("", "");
    Games().Authenticate(WhileAlive(this, &AndroidTest::SignInCallback));
    showUserInfo();
  }

  void btn2ClickListener() {
    if (Games().IsSignedIn()) return SignOut();
    Games().AuthenticateLocalUser(WhileAlive(this, &AndroidTest::OnLocalUser));
  }

  void SignInCallback(bool success, const std::string& message) {
    // The label names what the next tap does: sign out after a success, sign in after a failure.
    mBtnText1->text = success ? "登出" : "登录";
    if (!success) return ShowFailure(message);
    ShowOutcome("登录成功 " + Games().UserName(), "登录成功");
  }

  void showUserInfo() {
    mUserInfo->text = "name=" + Games().UserName() + ",id=" + Games().UserId() + ",email=" + Games().Email();
  }

  // Starts the service anew, with all that it offers.
  void InitGamePlayServer() {
    // OnStarted asks for the email alone; here saved games, a server code, an ID token and both
    // delegates are added. Options not named keep their defaults.
    StartService({.email = true,
                  .savedGames = true,
                  .serverCode = true,
                  .idToken = true,
                  .onInvitation = &InvitationDelegate,
                  .onMatch = &MatchDelegate});
  }
  static void MatchDelegate() { Log::Info("MatchDelegate"); }
  static void InvitationDelegate() { Log::Info("InvitationDelegate"); }

 protected:
  void OnStarted() override {
    // Comes before the taps are bound, since their handlers already ask the service for its state.
    StartService({.email = true});
    OnTap(mLoginBtn1, this, &AndroidTest::btn1ClickListener);
    OnTap(mLoginBtn2, this, &AndroidTest::btn2ClickListener);
  }

 private:
  static void StartService(platform::GamesService::Configuration configuration) {
    // Set on the by-value copy, so both configurations get it without naming it.
    configuration.debugLog = true;
    // The configuration has to be in place when the service starts.
    Games().Configure(configuration);
    Games().Start();
  }

  void OnLocalUser(bool success, const std::string& message) {
    if (!success) return ShowFailure(message);
    ShowOutcome("登录成功,登录信息:" + Games().UserName(), "登录成功");
    showUserInfo();
  }

  void SignOut() {
    ShowOutcome("", "");
    // Precedes showUserInfo, which reads the name, id and email from the service and should find
    // the state after the sign-out.
    Games().SignOut();
    mBtnText1->text = "登录";
    showUserInfo();
  }

  void ShowFailure(const std::string& message) { ShowOutcome("登录失败:" + message, "登录失败"); }
  // Writes both texts together, so they can't come from different attempts; empty strings clear
  // them.
  void ShowOutcome(const std::string& info, const std::string& result) {
    mInfoText->text = info;
    mResultText->text = result;
  }
};
FIELDS(AndroidTest, mLoginBtn1, mLoginBtn2, mBtnText1, mInfoText, mResultText, mUserInfo, InitGamePlayServer)

}  // namespace VelGame
