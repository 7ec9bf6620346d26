#include "client/startup/game_main_scene.h"

#include "client/core/game_cfg.h"
#include "client/core/lang_system.h"
#include "client/core/sound_effect_controller.h"
#include "client/data/data_system.h"
#include "client/data/dragon_system.h"
#include "client/net/game_server_config.h"
#include "client/net/requests.h"
#include "client/stages/select_stage_scene.h"
#include "client/stages/stage_system.h"
#include "client/startup/game_loading_scene.h"
#include "client/startup/game_system.h"
#include "client/startup/hot_fix_system.h"
#include "client/ui/curtain_controller.h"
#include "client/ui/dialog.h"
#include "client/ui/dlg_locked_screen.h"
#include "client/ui/dlg_note.h"
#include "client/ui/touch_controller.h"
#include "client/ui/ui_system.h"
#include "engine/objects/scene.h"
#include "engine/system/preferences.h"
#include "platform/services.h"

namespace VelGame {

using engine::Log;
using platform::OutsideServices;

// --- the scene's start ---

void GameMainScene::OnEnabled() {
  ClientSystem::Instance().Init();
  ClientSystem::Instance().memData->ListenWhileEnabled(this, &GameMainScene::OnGameNetEvent);
  GDPR->answered.Add(this, &GameMainScene::GDPR_onGDPRAgreeEvent);
}
void GameMainScene::OnDisabled() {
  if (GDPR) GDPR->answered.Remove(this, &GameMainScene::GDPR_onGDPRAgreeEvent);
}

void GameMainScene::OnStarted() {
  HotFixSystem::Instance().LoadPatch();
  GDPR->Ask();
  OutsideServices::Get().analytics->Start();
  auto& social = *OutsideServices::Get().social;
  if (social.IsStarted())
    social.ReportActivation();
  else
    social.Start([&social] {
      if (!social.IsStarted()) return Log::Warning("The social service is not available.");
      social.ReportActivation();
      social.SwitchOffEventLogging();
    });
  GameSystem::Instance().Reset();
  DragonSystem::Instance().Reset();

  const auto lang = engine::Preferences::GetText("Lang", LangSystem::GetSysLang());
  LangSystem::Instance().ResetTableLang(lang);
  Log::Info(std::string(30, '>') + "设置语言:" + lang);
  engine::Preferences::SetText("Lang", LangSystem::Instance().nowLang);
  dtTextTap->object().Find<LangTextController>()->InitText(lang);
}

void GameMainScene::OnLateFrame() {
  const auto music = BGMController::instance;
  if (music && !music->soundAudio->IsPlaying()) music->Play(0);
}

void GameMainScene::GDPR_onGDPRAgreeEvent(bool isAgree) {
  if (isAgree)
    InitGame();
  else
    Log::Info("GDPR is not agree!Cant initGame");
}

void GameMainScene::InitGame() {
  InitGooglePlay();
  const auto touch = imageBg->object().Find<TouchController>();
  touch->onClick.Add(this, &GameMainScene::UserLogin);
  touch->SetEnabled(false);  // until a login fails
  Start(IE_AutoLogin());
}

bool GameMainScene::CheckGooglePlayInstall() { return OutsideServices::Get().games->IsInstalled(); }
void GameMainScene::InitGooglePlay() {
  if (!CheckGooglePlayInstall()) return Log::Info("NotInstall GooglePlay");
  Log::Info("Init GooglePlay");
  OutsideServices::Get().games->Start();
  Log::Info("Init GooglePlay End");
}

engine::Routine GameMainScene::IE_AutoLogin() {
  co_await engine::Seconds(0.25f);
  // A login of its own might throw out the very player who came in this one's place.
  if (TellWhyThrownOut()) co_await engine::Until([] { return !IsDlgOpen(DlgNote::DlgName); });
  co_await GoolgeLogin();
}

// An alert would be gone before it was read.
bool GameMainScene::TellWhyThrownOut() {
  const auto reason = std::exchange(ClientSystem::Instance().expulsion, {});
  if (!reason.empty()) UISystem::Instance().OpenDlgNote(0, reason);
  return !reason.empty();
}

// Signs in to the games service where there is one. Whatever comes of it, the login goes on.
engine::Routine GameMainScene::GoolgeLogin() {
  co_await engine::NextFrame();
  if (!CheckGooglePlayInstall()) {
    Log::Info("NotInstall GooglePlay!");
    co_return UserLogin();
  }
  if (const auto locked = UISystem::Instance().dlgLocked) locked->OpenCount();
  co_await engine::NextFrame();
  auto& games = *OutsideServices::Get().games;
  if (games.IsSignedIn()) {
    Log::Info("Has Authenticate GooglePlay");
    co_return OnSignedIn(true);
  }
  Log::Info("Authenticate GooglePlay");
  games.SignIn([self = engine::Ref<GameMainScene>(this)](bool success) {
    Log::Info("Authenticate GooglePlay Back");
    Log::Info(success ? "Google登录成功" : "Google登录失败");
    if (self) self->OnSignedIn(success);  // the answer may take longer than the scene lasts
  });
  Log::Info("Authenticate GooglePlay End");
}
void GameMainScene::OnSignedIn(bool success) {
  googleLoginSuccess = success;
  if (const auto locked = UISystem::Instance().dlgLocked) locked->CloseCount();
  UserLogin();
}

// --- the login ---

void GameMainScene::UserLogin() {
  dtTextTap->Kill();
  dtTextTap->object().Hide();  // it asks for a tap
  imageBg->object().Find<TouchController>()->SetEnabled(false);
  if (const auto locked = UISystem::Instance().dlgLocked) locked->OpenCount();
  if (ClientSystem::Instance().Connected()) return StartLogin();
  const engine::Ref<GameMainScene> self = this;
  const bool isTrying = ClientSystem::Instance().Config->Connet([self](bool success) {
    if (!self) return;
    if (success)
      self->StartLogin();
    else
      self->LoginFail(true);
  });
  if (!isTrying) LoginFail(true);
}

void GameMainScene::StartLogin() {
  if (co_login_) return;
  co_login_ = Start(IE_UserLogin());
  // Lost with its first message, before there was anything that OnGameNetEvent could stop.
  if (!ClientSystem::Instance().Connected()) co_login_.Stop();
}

engine::Routine GameMainScene::IE_UserLogin() {
  const auto data = std::make_shared<GameMainLoginMsgData>();
  isRefused_ = false;

  Msg::DeviceLogin device;
  device.set_deviceid(GameSystem::Instance().GetUDID());
  if (googleLoginSuccess) {
    device.set_channeltype(GameCfg::channelType);
    device.set_channelaccount(OutsideServices::Get().games->UserId());
  }
  const auto known = co_await Request(device);
  if (!known) co_return LoginFail(!isRefused_);
  if (!known->channelret() && device.channeltype())
    UISystem::Instance().ShowAlertTableText(device.channeltype() == 1 ? "TEXT_CHANNEL_LOGIN_FAIL1"
                                                                      : "TEXT_CHANNEL_LOGIN_FAIL0");
  if (known->ret()) co_return LoginFail(false);

  Msg::PlayerLogin1 first;
  first.set_playerid(known->playerid());
  data->loginRes1 = co_await Request(first);
  if (!data->loginRes1) co_return LoginFail(!isRefused_);
  Log::Info("Res ThePlayerLogin1");
  OutsideServices::Get().analytics->SetUserId(std::to_string(known->playerid()));

  Msg::PlayerLogin2 second;
  second.set_playerid(known->playerid());
  data->loginRes2 = co_await Request(second);
  if (!data->loginRes2) co_return LoginFail(!isRefused_);
  Log::Info("Res ThePlayerLogin2");

  Msg::StageChapterStepInfo step;
  const auto [begin, end] = StageSystem::GetStageChapterStep(data->loginRes2->stagechapternum());
  step.set_stageid(data->loginRes2->stagechapterid());
  step.set_beginstagenum(begin);
  step.set_endstagenum(end);
  data->stageStepInfo = co_await Request(step);
  if (!data->stageStepInfo) co_return LoginFail(!isRefused_);

  if (const auto locked = UISystem::Instance().dlgLocked) locked->CloseCount();
  GameLoadingScene::LoadData = data;
  auto& scenes = engine::Scenes::Get();
  if (engine::Preferences::GetInt("EnterStorySet", 1) == 1 && GameLoadingScene::nextScene.empty()) {
    Log::Info("进入游戏设定场景");
    EnterStorySetScene();
  } else if (data->stageStepInfo->stageid() < 1) {
    isCurtainDrawn_ = true;
    if (const auto curtain = CurtainController::instance) co_await curtain->IE_PlayFadeIn();
    SelectStageScene::LoadData = data;
    scenes.Load("SelectStageScene");
  } else {
    GameLoadingScene::LoadType = EGameLoadingType::EnterGame;
    scenes.Load("GameLoadingScene");
  }
}

void GameMainScene::EnterStorySetScene() { engine::Scenes::Get().Load("StorySetScene"); }

void GameMainScene::LoginFail(bool isShowErr) {
  if (isShowErr) UISystem::Instance().ShowAlertTableText("TEXT_CONNECT_SERVER");
  imageBg->object().Find<TouchController>()->SetEnabled(true);
  dtTextTap->object().Show();
  dtTextTap->PlayTween();
  if (const auto locked = UISystem::Instance().dlgLocked) locked->CloseCount();
}

void GameMainScene::OnGameNetEvent(EEventType type, const GEventArg& arg) {
  auto& ui = UISystem::Instance();
  if (type == EEventType::NetDisConnet) {
    ClientSystem::Instance().Init();
    if (co_login_) {
      co_login_.Stop();
      if (ui.dlgLocked) ui.dlgLocked->Clear();
    }
    if (std::exchange(isCurtainDrawn_, false) && CurtainController::instance)
      CurtainController::instance->FadeOut();
    LoginFail(!TellWhyThrownOut());
    ClientSystem::Instance().memData->ListenWhileEnabled(this, &GameMainScene::OnGameNetEvent);
    dtTextTap->Kill();
  } else if (type == EEventType::NetMsgFail) {
    if (const auto* failed = arg.Get<std::shared_ptr<Msg::OprateFailed>>(0)) {
      isRefused_ = true;
      ui.ShowAlterText(TableFormat("TEXT_NET_ERROR", (*failed)->errcode()));
    }
  } else if (type == EEventType::NetNoteInfo) {
    if (const auto* note = arg.Get<std::shared_ptr<Msg::NoteServerInfo>>(0)) {
      ui.OpenDlgNote((*note)->notetime(), (*note)->notetext());
      dtTextTap->Kill();
    }
  }
}

// --- for a developer ---

void GameMainScene::TestReq2Res() {
  const auto ask = [self = engine::Ref<GameMainScene>(this)](bool) {
    Request(Msg::TestRequest()).Then(self, [](auto reply) {
      if (reply) Log::Info("TestRes:" + std::to_string(reply->resid()));
    });
  };
  if (auto& client = ClientSystem::Instance(); client.Connected())
    ask(true);
  else
    client.Config->Connet(ask);
}

void GameMainScene::TestTeamBuff() {
  const std::vector<int32_t> lineUps[] = {{0, 0, 0, 1, 2, 3}, {0, 0, 1, 1, 2, 2}, {0, 0, 0, 1, 1, 1},
                                          {0, 0, 0, 0, 1, 1}, {0, 0, 0, 0, 0, 0}, {0, 0, 1, 2, 3, 4}};
  for (auto& lineUp : lineUps) {
    TeamCampNum camps;
    for (const int32_t camp : lineUp) camps.Add(camp);
    const auto aura = DataSystem::Instance().CampTeamBuff(camps);
    Log::Info(
        engine::Format("######index:{0} addAtk:{1} addHp:{2}", aura.pattern, aura.addAtkPer, aura.addHpPer));
  }
}

FIELDS(GameMainScene, imageBg, dtTextTap, GDPR)

}  // namespace VelGame
