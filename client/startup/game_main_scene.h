// The title scene: where the program starts, and where it starts over.
#pragma once
#include "client/core/mem_table.h"
#include "client/proto/msg.pb.h"
#include "client/startup/consent_dialog.h"
#include "client/ui/dt_tweens.h"
#include "engine/objects/routine.h"
#include "engine/system/clock.h"

namespace VelGame {

// Prepares the services, asks for consent, and logs the player in. When that fails, or when a connection is
// lost, it says so and a tap on the background tries again. Every other scene comes back here after a lost
// connection.
class GameMainScene : public engine::Component {
  COMPONENT(GameMainScene)
 public:
  // What the login brought: handed to the scene that comes next, which may change it.
  struct GameMainLoginMsgData {
    int64_t time = engine::Clock::UnixSeconds();  // before the replies
    std::shared_ptr<Msg::PlayerLogin1Response> loginRes1;
    std::shared_ptr<Msg::PlayerLogin2Response> loginRes2;
    std::shared_ptr<Msg::StageChapterStepInfoResponse> stageStepInfo;
  };

  engine::Ref<engine::Image> imageBg;  // with the TouchController for another try
  engine::Ref<DTFade> dtTextTap;
  engine::Ref<ConsentDialog> GDPR;
  bool googleLoginSuccess = false;

  void UserLogin();

  // For a developer; both answer in the log.
  void TestReq2Res();
  static void TestTeamBuff();

 protected:
  void OnEnabled() override;
  void OnStarted() override;
  void OnLateFrame() override;
  void OnDisabled() override;

 private:
  void GDPR_onGDPRAgreeEvent(bool isAgree);
  void InitGame();
  static bool CheckGooglePlayInstall();
  static void InitGooglePlay();
  engine::Routine IE_AutoLogin();
  static bool TellWhyThrownOut();  // false: the server hasn't
  engine::Routine GoolgeLogin();
  void OnSignedIn(bool success);
  void StartLogin();
  engine::Routine IE_UserLogin();
  static void EnterStorySetScene();
  void LoginFail(bool isShowErr);
  void OnGameNetEvent(EEventType type, const GEventArg& arg);

  engine::Running co_login_;
  bool isCurtainDrawn_ = false;  // for the map selection, which comes once all is black
  bool isRefused_ = false;       // the server has said why it doesn't answer
};

}  // namespace VelGame
