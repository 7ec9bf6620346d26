// From the start of the program to the play scene.
#include "client/core/lang_system.h"
#include "client/core/quality_controller.h"
#include "client/core/sound_effect_controller.h"
#include "client/data/data_system.h"
#include "client/net/client_system.h"
#include "client/stages/stage_system.h"
#include "client/startup/game_loading_scene.h"
#include "client/startup/game_main_scene.h"
#include "client/startup/game_system.h"
#include "client/ui/curtain_controller.h"
#include "engine/system/device.h"
#include "platform/stand_ins.h"
#include "tests/startup/start.h"

using testing::ElementsAre;
using testing::HasSubstr;

TEST_F(Start, LeadsANewPlayerAndAReturningOneToThePlayScene) {
  BeNewcomer();
  Launch();
  Run(1);
  EXPECT_THAT(server.Received(), ElementsAre()) << "nothing is sent before the player has agreed";
  Tap("Consent/Question/Panel/No");
  Tap("Consent/Again");  // he has thought about it
  Tap("Consent/Question/Panel/Ok");
  Reach("StorySetScene");
  Frame();
  Tap("Skip");
  Reach("GamePlayScene");
  EXPECT_THAT(visited, ElementsAre("GameMainScene", "StorySetScene", "GameLoadingScene", "GamePlayScene"));
  EXPECT_TRUE(engine::Scenes::Get().Find("CanyonScene")) << "the map of the first stages";
  EXPECT_EQ(DataSystem::Instance().memPlayer->playerID, server.State().player().id());
  EXPECT_TRUE(StageSystem::Instance().memData->StageStepRes);
  const std::string device = GameSystem::Instance().GetUDID();

  Launch();
  Reach("GamePlayScene");
  EXPECT_THAT(visited, ElementsAre("GameMainScene", "GameLoadingScene", "GamePlayScene"));
  EXPECT_EQ(GameSystem::Instance().GetUDID(), device);

  GameLoadingScene::LoadType = EGameLoadingType::ArenaBackScene;  // back from another fight
  engine::Scenes::Get().Load("GameLoadingScene");
  Reach("GameLoadingScene");
  Reach("GamePlayScene");
  EXPECT_TRUE(engine::Scenes::Get().Find("CanyonScene"));
  EXPECT_EQ(GameSystem::Instance().loginNum, 2);
}

TEST_F(Start, KeepsThePlayersSettings) {
  Launch();
  Reach("GamePlayScene");
  world->Root().FindBelow<QualityController>()->SetQualityIndex(1);
  EXPECT_EQ(engine::Material::Find("model")->Shader(), "Unlit/Texture");
  engine::Preferences::SetFloat("SoundVolume", 0);
  engine::Preferences::SetFloat("MusicVolume", 0);

  Launch();
  Frame();
  auto& quality = world->Root().AddChild("quality").Add<QualityController>();
  Frame();
  EXPECT_EQ(quality.qualityIndex, 1);
  EXPECT_EQ(SoundEffectController::instance->volume, 0);
  EXPECT_EQ(BGMController::instance->soundAudio->Volume(), 0);
  EXPECT_TRUE(BGMController::instance->soundAudio->IsPlaying());
  EXPECT_EQ(engine::Preferences::GetText("Lang"), "English");
}

TEST_F(Start, ComesBackToTheTitleWhereverTheConnectionIsCut) {
  struct Cut {
    Msg::MsgType message;
    server::Fault fault;
    size_t bytes;
  };
  std::vector<Cut> cuts;
  for (auto message :
       {Msg::TheDeviceLogin, Msg::ThePlayerLogin1, Msg::ThePlayerLogin2, Msg::TheStageChapterStepInfo})
    cuts.push_back({message, server::Fault::cut, 0});
  for (size_t bytes = 1; bytes < 11; ++bytes)  // between any two of them
    cuts.push_back({Msg::TheDeviceLogin, server::Fault::cutInFrame, bytes});

  Launch();
  const auto touch =
      engine::Scenes::Get().Find("GameMainScene")->Follow("Canvas/Sky")->Find<TouchController>();
  for (auto& cut : cuts) {
    SCOPED_TRACE(Msg::MsgType_Name(cut.message) + " after " + std::to_string(cut.bytes) + " bytes");
    server.On(cut.message, cut.fault, cut.bytes);
    if (&cut != &cuts[0]) TapAt(screen / 2.f);
    Run(0.5f);
    ASSERT_TRUE(touch->IsEnabled());
    EXPECT_EQ(Alert(), TableText("TEXT_CONNECT_SERVER"));
    EXPECT_FALSE(UISystem::Instance().dlgLocked->object().IsActive());
  }
  server.On(Msg::TheVersionCheck, server::Fault::cut);
  TapAt(screen / 2.f);
  Reach("GamePlayScene");
  EXPECT_THAT(visited, ElementsAre("GameMainScene", "GameLoadingScene", "GameMainScene", "GameLoadingScene",
                                   "GamePlayScene"));
}

TEST_F(Start, TellsWhyALoginFailedAndLetsThePlayerTryAgain) {
  ExpectError("is damaged");
  ExpectError("Not Set Server ip&port");
  auto games = std::make_unique<platform::StandInGames>();
  games->installed = games->accepts = true;
  games->userId = "somebody";
  platform::OutsideServices::Get().games = std::move(games);
  Refuse<Msg::DeviceLogin>();
  Launch();
  const auto touch =
      engine::Scenes::Get().Find("GameMainScene")->Follow("Canvas/Sky")->Find<TouchController>();
  Run(1);
  EXPECT_TRUE(touch->IsEnabled());
  EXPECT_EQ(Alert(), TableFormat("TEXT_NET_ERROR", TableText("TEXT_REFUSED"))) << "the server's own words";

  server.On(Msg::TheDeviceLogin, server::Fault::brokenBody);
  TapAt(screen / 2.f);
  EXPECT_TRUE(touch->IsEnabled());
  EXPECT_EQ(Alert(), TableText("TEXT_CONNECT_SERVER"));

  GameServerConfig::mySeverConfig->port = 0;
  server.CutConnections();
  RunUntil([] { return !ClientSystem::Instance().Connected(); });
  TapAt(screen / 2.f);
  EXPECT_TRUE(touch->IsEnabled()) << "without an address there is nothing to wait for";

  GameServerConfig::mySeverConfig->port = server.Port();
  server.Answer<Msg::DeviceLogin>([](server::Game& game, const Msg::DeviceLogin& login) {
    EXPECT_EQ(login.channelaccount(), "somebody");
    Msg::DeviceLoginResponse reply;
    reply.set_playerid(game.Player().id());
    return reply;
  });
  TapAt(screen / 2.f);
  RunUntil([&] { return Alert() == TableText("TEXT_CHANNEL_LOGIN_FAIL1"); });
  Reach("GamePlayScene");  // the player plays as a guest
  platform::OutsideServices::Get().games = std::make_unique<platform::StandInGames>();
}

TEST_F(Start, OpensTheCurtainAgainWhenTheConnectionIsLostBehindIt) {
  server.Answer<Msg::StageChapterStepInfo>([](server::Game&, const auto&) {
    return Msg::StageChapterStepInfoResponse();  // no map is chosen yet
  });
  Launch();
  RunUntil([&] { return Sent<Msg::StageChapterStepInfo>() == 1; });
  Run(0.5f);
  server.CutConnections();
  Run(3);
  EXPECT_EQ(CurtainController::instance->object().Find<engine::Image>()->colour->a, 0);
  EXPECT_TRUE(Sees("Tap"));
  Look("title_failed");
  Stall<Msg::DeviceLogin>();
  TapAt(screen / 2.f);
  EXPECT_FALSE(Sees("Tap")) << "a tap does nothing now";
}

TEST_F(Start, NeverEntersThePlaySceneWithoutAConnection) {
  Launch();
  Reach("GameLoadingScene");
  Run(1);
  Look("loading");
  RunUntil([&] { return *Get<UILevelProgressController>("Front/Bar").imageBar->fill == 1; });
  ClientSystem::Instance().Disconnect();
  Run(0.1f);
  EXPECT_THAT(visited, ElementsAre("GameMainScene", "GameLoadingScene", "GameMainScene"));
}

TEST_F(Start, CallsOffAPlaySceneThatIsOnItsWayWhenTheConnectionIsLost) {
  Launch();
  Reach("GameLoadingScene");
  RunUntil([] { return GameLoadingScene::LoadType == EGameLoadingType::Null; });
  ClientSystem::Instance().Disconnect();
  Run(0.1f);
  EXPECT_THAT(visited, ElementsAre("GameMainScene", "GameLoadingScene", "GameMainScene"));
}

TEST_F(Start, WritesTheAnswersToItsTestRequestsToTheLog) {
  BeNewcomer();  // the title waits for his consent, without a connection
  Launch();
  Run(1);
  std::vector<std::string> lines;
  const bool wasEnabled = std::exchange(engine::Log::enabled, true);
  const int receiver = engine::Log::AddReceiver([&](engine::LogKind, const std::string& line) {
    if (line.starts_with("Test")) lines.push_back(line);
  });
  engine::Scenes::Get().FindFirst<GameMainScene>()->TestReq2Res();
  Run(1);
  ClientSystem::Instance().TestReq2Res();
  Run(1);
  engine::Log::RemoveReceiver(receiver);
  engine::Log::enabled = wasEnabled;
  EXPECT_THAT(lines, ElementsAre("TestRes:0", R"(Test Response:{"resID":100})"));
}

TEST_F(Start, ShowsTheServersNoticeAtTheTitleAndNotAtTheBoard) {
  Msg::NoteServerInfo notice;
  notice.set_notetext("Back at noon.");
  notice.set_notetime(int64_t(Calendar() + 2.5 * hour));
  Refuse<Msg::DeviceLogin>();
  Launch();
  Run(1);
  server.Push(notice);
  Await("DlgNote", 1);
  Run(0.5f);
  EXPECT_THAT(Text("DlgNote"), testing::AllOf(HasSubstr("Back at noon."), HasSubstr("02:29:5")));

  Enter();
  server.Push(notice);
  Run(1);
  EXPECT_FALSE(Sees("DlgNote"));
}

TEST_F(Start, HangsUpWhenTheServerSaysSo) {
  Enter();
  visited.clear();
  server.Push(Msg::NotifyDisconnected());
  Run(0.2f);
  EXPECT_THAT(visited, ElementsAre("GameMainScene"));
}

TEST_F(Start, AsksForATapInTheDevicesLanguageAtFirst) {
  const std::string before = std::exchange(engine::Device::Get().language, "Chinese");
  BeNewcomer();
  Launch();
  Run(0.2f);
  engine::Device::Get().language = before;
  EXPECT_EQ(*engine::Scenes::Get().FindObject("Tap")->Find<engine::Text>()->text, "点击重试");
}
